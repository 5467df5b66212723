/*
 * Opens the lobby's small information popups over other screens and checks that closing them leads
 * back to whatever was beneath, be it the inventory, another popup, a shop or a battle's result.
 * Popups are given 60 frames to open before they are tapped. The remaining tests check the texts
 * that go with items: the name of the place a code stands for and the description of gear.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "tests/fixtures/LobbyTest.h"
#include "tests/fixtures/RecordTest.h"

using InfoPopupsTest = LobbyTest;

TEST_F(InfoPopupsTest, ClosingUncoversWhatWasBeneath) {
    const UpgradeItem material{60013, 5};
    SkillInfo& skill = account->heroes[0]->skills[0];
    struct {
        const char* name;
        std::function<void()> open;
        int state;
        Vec2 close;  // from the middle of the screen
    } cases[] = {
        {"small", [&] { lobby->doButtonShowSmallItemInfo(703101); }, LOBBY_SMALL_ITEM_INFO, {500, 0}},
        {"material", [&] { lobby->doButtonShowMetarialItemInfo(&material); }, LOBBY_ITEM_INFO, {500, 0}},
        {"skill", [&] { lobby->initSkillInfo(&skill, nullptr); }, LOBBY_SKILL_INFO, {470, -260}},
    };
    // Something other than the home screen has to lie beneath, or a popup that always went home
    // would pass.
    lobby->openOverlay(LOBBY_INVENTORY);
    for (const auto& c : cases) {
        c.open();
        EXPECT_EQ(lobby->state, c.state) << c.name;
        frames(60);
        savePicture(std::string("info-") + c.name);
        // The offsets count from the centre at 640, 360, so {500, 0} taps 1140, 360 and {470,
        // -260} taps 1110, 100.
        tap(640 + c.close.x, 360 + c.close.y);
        frames(5);
        EXPECT_EQ(lobby->state, LOBBY_INVENTORY) << c.name;

        c.open();
        frames(60);
        pressKey(platform::Key::Back);
        frames(5);
        EXPECT_EQ(lobby->state, LOBBY_INVENTORY) << c.name << ", by the back key";
    }
}

TEST_F(InfoPopupsTest, OneBeneathAnotherOpensAgain) {
    // In the second round the shop lies between the two popups. Closing the item then uncovers the
    // shop, which is closed by hand before the skill can show again.
    for (const bool isShopBetween : {false, true}) {
        SCOPED_TRACE(isShopBetween);
        lobby->initSkillInfo(&account->heroes[0]->skills[0], nullptr);
        if (isShopBetween) lobby->openOverlay(LOBBY_SHOP);
        lobby->doButtonShowSmallItemInfo(703101);
        frames(60);
        tap(100, 360);
        frames(5);
        if (isShopBetween) lobby->closeOverlay();
        ASSERT_EQ(lobby->state, LOBBY_SKILL_INFO);

        frames(60);
        tap(640 + 470, 360 - 260);  // its close button is there at full size only
        frames(5);
        ASSERT_EQ(lobby->state, Screen::lobbyState);
    }
}

TEST_F(InfoPopupsTest, AMaterialTellsItsStages) {
    const UpgradeItem material{60013, 5};
    // The popup is reached by tapping the drawn icon, so the tap below has to hit the same 200,
    // 200.
    screen->draw = [&] { lobby->drawMaterialItem({200, 200}, &material, 1, true, true, true); };
    frames(1);
    tap(200, 200);
    ASSERT_EQ(lobby->state, LOBBY_ITEM_INFO);
    frames(60);

    tap(896, 370);  // the second stage isn't open
    EXPECT_TRUE(popup->isVisible());
    EXPECT_EQ(lobby->state, LOBBY_ITEM_INFO);
}

// The skill's owner may be gone, as after a new login.
TEST_F(InfoPopupsTest, ASkillThatIsGoneIsNotShown) {
    lobby->initSkillInfo(&account->heroes[0]->skills[0], [] {});
    frames(20);
    // Sets up the account anew while the popup still refers to a skill of the old one. It has to
    // close within two frames.
    account->init();
    frames(2);
    EXPECT_EQ(lobby->state, Screen::lobbyState);
}

// Entering the result screen's state anew would report its battle once more.
TEST_F(InfoPopupsTest, ItemsOfABattlesResultLeadBackToIt) {
    GameManager* const battle = GameManager::Instance();
    // With a battle as the game state, the popup is recorded in the battle's state and the lobby's
    // own state must not move.
    canvas->setGameState(GameState::Battle);
    battle->state = BATTLE_WON;
    lobby->doButtonShowSmallItemInfo(60013);
    EXPECT_EQ(battle->state, BATTLE_ITEM_INFO);
    EXPECT_EQ(lobby->state, Screen::lobbyState);

    // Drawn before and after hiding; the battle's state is checked after the second drawing.
    lobby->drawSmallItemInfo();
    lobby->doHideSmallItemInfo();
    lobby->drawSmallItemInfo();
    EXPECT_EQ(battle->state, BATTLE_WON);
}

TEST_F(InfoPopupsTest, PlacesByTheirCode) {
    // The last four digits are chapter and stage: 170312 is chapter 3, stage 12. With stage 00 the
    // chapter stands alone, and with both at 00 just the kind of stage is named. 99999 and 140000
    // give an empty text.
    struct {
        int place;
        const char* text;
    } cases[] = {
        {99999, ""},          {100000, "영웅 전투"},     {125000, "보스 던전"},   {130000, "캠프 전투"},
        {140000, ""},         {170000, "일반 스테이지"}, {170300, "일반 챕터 3"}, {170312, "일반 3-12"},
        {180101, "정예 1-1"},
    };
    for (const auto& c : cases) EXPECT_EQ(LobbyManager::getItemGetStageInfo(c.place), c.text);
}

using ItemDescTest = RecordTest;

TEST_F(ItemDescTest, GearTellsItsGrownMainOption) {
    constexpr int gear = 701101;
    writePackage("res/Data/string_buff_name_kr.dat",
                 TableFile::texts({"HP", "ATT", "", "", "", "DEF", "CRI", "", "DODGE"}));
    writeTable("hero_gear", {{{1, gear}, {10, 50}, {11, 5}}, {{1, gear + 1}, {10, 50}, {11, 5}}},
               {{"CRI"}, {"ATT"}});
    loadTables();
    // The base of 50 grows by 5 a level, so level 3 gives 65, written as 6.5% for CRI and as 65
    // for ATT. Level -20 would come to -50 and is held at 0.
    EXPECT_EQ(LobbyManager::getItemDesc(gear, 3), "CRI +6.5%\n");
    EXPECT_EQ(LobbyManager::getItemDesc(gear, -20), "CRI +0.0%\n");
    EXPECT_EQ(LobbyManager::getItemDesc(gear + 1, 3), "ATT +65\n");
}
