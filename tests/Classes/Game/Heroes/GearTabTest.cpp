/*
 * Works through the gear tab of the hero screen: wearing, feeding, grading up, enchanting, selling
 * and enlarging the inventory. Tests look up a piece by code among those the screen lists, press
 * the screen's buttons and wait for the server's reply. Upgrades then play an animation that has
 * to be confirmed before the screen is back in its normal state. Several tests end by comparing
 * the account after a new login, so a change that was made on this side alone would be noticed.
 */
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

constexpr int weapon = 0;  // a slot

class GearTabTest : public ScreenTest {
protected:
    void open() {
        logIn();
        lobby->setState(LOBBY_HEROES, true);
        frames(2);
        screen = lobby->screen<LobbyHeroManager>();
        // The hero selected on opening. The pointer doesn't follow a later selection.
        hero = screen->selectedRecord;
    }

    int positionOf(int code, bool worn = false) const {
        // The list ends at the first null. The worn flag tells equal codes apart, as one piece may
        // be on a hero while its twin is spare.
        for (int i = 0; screen->getGear(i); ++i) {
            const ItemInfo& gear = *screen->getGear(i);
            if (gear.get(GEAR_ID) == code && (gear.wearer != nullptr) == worn) return i;
        }
        ADD_FAILURE() << code << " is not listed";
        return 0;
    }
    ItemInfo* pick(int code, bool worn = false) {
        const int position = positionOf(code, worn);
        // Fetched before the press, so the caller gets the piece that was tapped whatever the
        // press does to the list.
        ItemInfo* const gear = screen->getGear(position);
        screen->doButtonSelectGearItem(position);
        return gear;
    }

    // Waits for the reply, then confirms the result as soon as its key appears, for at most 100
    // steps of 0.1. A failed assertion here ends just this helper, and the calling test goes on.
    void finishAnimation(bool closesByKey = false) {
        ASSERT_TRUE(settles());
        ASSERT_EQ(screen->state, LobbyHeroManager::STATE_GEAR_UPGRADE);
        for (int i = 0; i < 100 && screen->state != LobbyHeroManager::STATE_NORMAL; ++i) {
            play(0.1f);
            if (label("확인")) closesByKey ? pressKey(platform::Key::Back) : tapText("확인");
        }
        ASSERT_EQ(screen->state, LobbyHeroManager::STATE_NORMAL);
    }

    // As a tutorial does: only the button of this number may fire.
    void pressNumber(int number, const std::function<void()>& press) {
        // One frame first, so that the buttons match the state the screen is in now.
        frames(1);
        graphics->tutorialMode = true;
        graphics->tutorialButton = number;
        graphics->tutorialButtonFired = false;
        press();
        EXPECT_TRUE(graphics->tutorialButtonFired) << "button " << number;
        graphics->tutorialMode = false;
    }
    void pressKeyNumber(int number, const std::string& caption) {
        pressNumber(number, [&] { tapText(caption); });
    }
    void pressFirstEntry(int number) {
        // The place of the first entry stays the same while its number depends on what the tab is
        // doing: 23 in the normal list, 14 among materials.
        pressNumber(number, [this] { tap({715, 265}); });
    }

    LobbyHeroManager* screen = nullptr;
    PlayerInfo* hero = nullptr;
};

TEST_F(GearTabTest, TheBackKeyClosesWhatIsOpenAndThenTheScreen) {
    open();
    // Some panels are a state of the screen, others a flag beside it, so all have to be asked.
    const auto isOpen = [this] {
        return screen->state != LobbyHeroManager::STATE_NORMAL || screen->sellMode || screen->detailShown ||
               screen->gearInfoShown;
    };
    const std::pair<const char*, std::function<void()>> panels[] = {
        {"order", [this] { screen->doButtonShowArrange(); }},
        {"expansion", [this] { screen->doButtonExtendInven(); }},
        {"sale", [this] { screen->doButtonSelectedGearSell(); }},
        {"comparison", [this] { screen->doButtonShowLevelupInfo(); }},
        {"stats", [this] { screen->doButtonShowHeroDetailInfo(hero); }},
        {"piece of a costume",
         [this] {
             screen->doButtonTap(LobbyHeroManager::TAB_COSTUMES);
             screen->doButtonShowGearInfo(account->gear.front().get());
         }},
    };
    // Within the loop, open is the function of the panel and hides the fixture's method of that
    // name. Back must close the one panel and leave the lobby where it is.
    for (const auto& [name, open] : panels) {
        open();
        frames(2);
        EXPECT_TRUE(isOpen()) << name;
        pressKey(platform::Key::Back);
        frames(2);
        EXPECT_FALSE(isOpen()) << name;
        ASSERT_EQ(lobby->state, LOBBY_HEROES) << name;
    }
    pressKey(platform::Key::Back);
    EXPECT_TRUE(reaches(LOBBY_HOME));
}

TEST_F(GearTabTest, GearIsPutOnAndTakenOff) {
    open();
    // The piece belongs to hero 2, whom the popup names, and no request may go out for it.
    screen->doButtonOneGearAddToHero(account->findGearItem(703201));
    EXPECT_NE(popup->text().find(DesignTables::getName(2)), std::string::npos);
    EXPECT_FALSE(network->isWaiting());
    answerPopup(true);

    // Kept because the slot is about to be overwritten. The piece taken off must no longer point
    // to a wearer.
    ItemInfo* const old = hero->gear[2];
    screen->doButtonOneGearAddToHero(pick(703103));
    ASSERT_TRUE(settles());
    EXPECT_EQ(hero->gear[2], screen->selectedGear);
    EXPECT_EQ(old->wearer, nullptr);
    EXPECT_TRUE(screen->gearInfoShown);

    ItemInfo* const helmet = account->findGearItem(703102);  // the first of two equals
    screen->doButtonAutoGear();
    ASSERT_TRUE(settles());
    EXPECT_EQ(hero->gear[1], helmet);
    EXPECT_EQ(hero->get(PLAYER_COSTUME), 1);
    screen->doButtonAutoGear();
    EXPECT_FALSE(network->isWaiting()) << "nothing is better now";

    // The same button takes off a piece that is already worn.
    screen->doButtonOneGearAddToHero(hero->gear[weapon]);
    ASSERT_TRUE(settles());
    EXPECT_EQ(hero->gear[weapon], nullptr);
    expectSameAfterNewLogin();
}

TEST_F(GearTabTest, AnotherHerosWeaponIsFedBeyondItsLastLevelAndGradedUp) {
    open();
    // The target is worn by a hero other than the one on the screen. That hero's attack must grow
    // too, so the upgrade has to reach the wearer's values.
    const PlayerInfo* const wearer = account->findHero(3);
    const int attack = wearer->get(PLAYER_ATT);
    ItemInfo* const target = pick(701301, true);
    // Refused at first: the popup names level 10, which the feeding below reaches.
    screen->doButtonOneGearGradeup(true);
    EXPECT_NE(popup->text().find("10"), std::string::npos);
    answerPopup(true);

    screen->doButtonOneGearLevelup(true);
    // The six pieces give more than is needed for level 10. The surplus is allowed, but nothing
    // can be added automatically after it, and exactly these six are used up.
    for (const int code : {701101, 701104, 701201, 701204, 701301, 703201}) pick(code);
    const size_t pieces = account->gear.size();
    screen->doButtonAutoAddMaterial();  // nothing more at the last level
    screen->doButtonGearLevelup();
    finishAnimation();
    EXPECT_EQ(target->get(GEAR_LEVEL), 10);
    EXPECT_EQ(account->gear.size(), pieces - 6);
    EXPECT_GT(wearer->get(PLAYER_ATT), attack);

    screen->doButtonCloseGearUpgrade();
    screen->doButtonOneGearGradeup(true);
    screen->doButtonGearGradeup();
    EXPECT_FALSE(network->isWaiting()) << "no material is chosen";
    // The one material on offer is the stone 69055, which the upgrade consumes.
    ASSERT_EQ(screen->getGearCount(), 1);
    screen->doButtonSelectGearItem(0);
    screen->doButtonGearGradeup();
    finishAnimation();
    EXPECT_EQ(target->get(GEAR_ID), 703301);
    // A higher grade changes the code within the same record, so pointers to the piece stay valid.
    EXPECT_EQ(screen->selectedGear, target);
    EXPECT_EQ(account->findItem(69055), nullptr);
    expectSameAfterNewLogin();
}

TEST_F(GearTabTest, AFailedEnchantCostsALevelWithoutProtection) {
    open();
    screen->doButtonHeroGear(weapon);
    screen->doButtonOneGearEnchant(true);
    // The rows build on one another and can't be reordered. Success raises the enchantment to 2, a
    // protected failure keeps it, and a failure without protection takes it down to 1.
    const struct {
        int choice;
        const char* luck;
        int level;
    } tries[] = {
        {LobbyHeroManager::ENCHANT_NORMAL, "luck 100", 2},
        {LobbyHeroManager::ENCHANT_PROTECTED, "luck 0", 2},
        {LobbyHeroManager::ENCHANT_NORMAL, "luck 0", 1},
    };
    for (const auto& each : tries) {
        // Settles the outcome of the next try, so it must be ordered before the key is pressed.
        server.order(each.luck);
        screen->doButtonSelectGearEnchantItem(each.choice);
        screen->doButtonGearEnchant();
        finishAnimation(each.choice == LobbyHeroManager::ENCHANT_PROTECTED);
        EXPECT_EQ(hero->gear[weapon]->get(GEAR_ENCHANT), each.level);
    }
    expectSameAfterNewLogin();
}

TEST_F(GearTabTest, TenPiecesAreSoldAtOnceAndWornOnesNever) {
    open();
    // A worn piece can't be sold, and the sale that is opened next has nothing chosen, so no
    // question may appear.
    screen->doButtonOneGearSell(hero->gear[weapon]);
    screen->doButtonSelectedGearSell();
    screen->doButtonGearSell();
    EXPECT_FALSE(popup->isVisible());

    const size_t pieces = account->gear.size();
    // Positions 0 to 9 fill the ten slots, 10 is ignored, and the second press on 0 takes that
    // piece out again: 10 - 1 = 9.
    for (const int position : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 0}) screen->doButtonSelectGearItem(position);
    screen->doButtonGearSell();
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(account->gear.size(), pieces - 9) << "the eleventh found no slot, and the first went back";

    screen->doButtonGearSellClose();
    screen->doButtonHeroGear(1);
    screen->doButtonOneGearSell(pick(703102));
    answerPopup(true);
    ASSERT_TRUE(settles());
    EXPECT_FALSE(screen->comparedGearShown);
    // With the compared piece sold, the selection falls back to the one the hero wears in that
    // slot.
    EXPECT_EQ(screen->selectedGear, hero->gear[1]);
    EXPECT_FALSE(hero->newGearBadge) << "all that was better is sold";
    expectSameAfterNewLogin();
}

TEST_F(GearTabTest, TheInventoryGrowsUpToAHundred) {
    open();
    screen->doButtonExtendInven();
    while (account->getMaxGearInven() < 100) {
        // Also ends the loop if an expansion is refused, since the size would then never reach
        // 100.
        ASSERT_FALSE(popup->isVisible());
        screen->doButtonGearInvenExtendOk();
        ASSERT_TRUE(settles());
    }
    EXPECT_TRUE(popupShows(820));
    answerPopup(true);
    EXPECT_TRUE(until([this] { return screen->state == LobbyHeroManager::STATE_NORMAL; }));
    expectSameAfterNewLogin();
}

// Its continuation would run for both replies.
TEST_F(GearTabTest, NoExpansionIsSentBehindAGuideQuest) {
    open();
    screen->doButtonExtendInven();
    play(1);
    // From here on the server doesn't answer, so the request of the guide quest stays open.
    server.order("silence");
    account->doGuideQuestComplete(account->guideQuestIndex);
    network->busy = false;  // only the unanswered request is left to hold the key
    ASSERT_TRUE(network->isWaiting());
    frames(1);
    tap({500, 510});
    // A request sent by the tap would have set this again.
    EXPECT_FALSE(network->busy);
}

TEST_F(GearTabTest, ARefusedLevelUpChangesNothing) {
    // Ordered before the login, so that the account starts without this item and the server turns
    // the level up down.
    server.order("item 300001 0");
    open();
    screen->doButtonHeroGear(weapon);
    screen->doButtonOneGearLevelup(true);
    const ItemInfo* const material = pick(701104);
    // The keys are numbered behind the list's entries, so the number depends on how many there
    // are.
    pressKeyNumber(screen->getGearCount() + 15, "레벨업");
    ASSERT_TRUE(opensPopup());
    answerPopup(false);
    EXPECT_EQ(hero->gear[weapon]->get(GEAR_LEVEL), 5);
    // The chosen material stays chosen, and the player can try again without picking it anew.
    EXPECT_TRUE(screen->isAddedMaterial(material));
    expectSameAfterNewLogin();
}

TEST_F(GearTabTest, ButtonsHaveTheNumbersThatTutorialsPress) {
    open();
    // Few enough that all have a button.
    std::vector<ItemInfo*> others;
    for (const auto& gear : account->gear) {
        if (gear->get(GEAR_ID) != 703102) others.push_back(gear.get());
    }
    // Removed in a loop of its own, because removing during the first one would change the
    // container it walks through.
    for (ItemInfo* const gear : others) account->removeGearItem(gear);

    pressFirstEntry(23);
    // The first term of each sum is the number of entries listed: the two pieces of 703102 here,
    // and further down the one that can serve as material.
    pressKeyNumber(2 + 23, "장착");
    ASSERT_TRUE(settles());
    pressKeyNumber(2 + 20, "강화");
    screen->doButtonCloseGearUpgrade();
    pressKeyNumber(2 + 19, "레벨업");
    pressNumber(1 + 14, [this] { tap({577, 119}); });  // closes it
    pressKeyNumber(2 + 21, "승급");
    pressFirstEntry(14);
    pressNumber(1 + 15, [this] { tap({315, 528}); });
    finishAnimation();
    // One of the twins was used up for the other, which is still worn and now has the higher
    // grade's code.
    EXPECT_EQ(account->gear.size(), 1U);
    EXPECT_EQ(hero->gear[1]->get(GEAR_ID), 705102);
}

TEST_F(GearTabTest, KeysBehindAFullListStillWork) {
    open();
    // 300 pieces are more than the list can hold. The sale key comes after the entries and must
    // still take a tap.
    for (int uid = 1; account->gear.size() < 300; ++uid) account->addGearItem(701101, uid);
    frames(1);
    EXPECT_EQ(screen->getGearCount(), GearList::capacity);
    tapText("판매");
    EXPECT_TRUE(screen->sellMode);
}

TEST_F(GearTabTest, ATutorialUpgradesItsOwnPiecesWithoutTheServer) {
    open();
    // Both pieces carry the number 0. While the tutorial runs, the list shows these two and none
    // of the account's other gear.
    ItemInfo* const target = account->addGearItem(701101, 0);
    account->addGearItem(701101, 0);
    dialogue()->init(TUTORIAL_GEAR, true);
    screen->doButtonGearTap(GearList::allTypes);
    ASSERT_EQ(screen->getGearCount(), 2);

    screen->doButtonSelectGearItem(0);
    screen->doButtonOneGearLevelup(true);
    // A press on the target must not count as choosing it, otherwise it would be fed to itself.
    screen->doButtonSelectGearItem(0);  // the target itself
    screen->doButtonSelectGearItem(1);
    screen->doButtonGearLevelup();
    screen->doButtonOneGearEnchant(true);
    // There is no wait after either upgrade: in the tutorial the result is there as soon as the
    // handler returns.
    screen->doButtonGearEnchant();

    EXPECT_FALSE(network->isWaiting());
    EXPECT_EQ(screen->selectedGear, target);
    EXPECT_EQ(target->get(GEAR_EXP), 2450);
    EXPECT_EQ(target->get(GEAR_ENCHANT), 1);
}

TEST_F(GearTabTest, ANewLoginLeavesNoPointerToGear) {
    open();
    screen->doButtonHeroGear(weapon);
    screen->doButtonOneGearLevelup(true);
    screen->doButtonAutoAddMaterial();
    screen->doButtonGearLevelup();
    ASSERT_TRUE(settles());

    // Clears the account in the middle of an upgrade, while the screen still holds the target and
    // its materials. It has to let go of them within the next frames, before anything uses the old
    // records.
    account->init();
    frames(2);
    EXPECT_EQ(screen->state, LobbyHeroManager::STATE_NORMAL);
    EXPECT_EQ(screen->selectedGear, nullptr);
    EXPECT_EQ(screen->getGearCount(), 0);
}

}  // namespace
