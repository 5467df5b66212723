/*
 * Plays the map of the guild's dungeons: dragging it, opening a dungeon's panel, editing the deck
 * and fighting. Every test starts on the map as a new member of a guild and finds a dungeon by its
 * name, whose label moves with the map. Battles run through to their end and have to lead back to
 * the map, from where the next one can start.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "tests/fixtures/ModeTest.h"

class GuildDungeonScreen : public ModeTest {
protected:
    void SetUp() override {
        logIn();
        network->SendJoinGuildRequest(1);
        ASSERT_TRUE(settles());
        lobby->setState(LOBBY_GUILD_DUNGEON, true);
        screen = lobby->screen<LobbyGuildDungeonManager>();
        look();
    }

    // Clears the quest messages, which could cover the map, and lets it draw before labels are
    // looked up or pressed.
    void look() {
        lobby->questMessages.clear();
        play(2);
    }
    std::string nameOf(int dungeon) const {
        return LobbyManager::getItemName(account->guildDungeon.dungeons[dungeon]->nameCode);
    }
    float placeOf(int dungeon) const { return label(nameOf(dungeon))->position.x; }
    // Presses and moves but never lifts the finger, so each call begins with a new press at the
    // same point.
    void drag(float way, int finger) {
        screen->touchPressEvent(600, 300, finger);
        screen->touchMoveEvent(600 + way, 300, finger);
        ScreenTest::play(6);
    }

    LobbyGuildDungeonManager* screen = nullptr;
};

TEST_F(GuildDungeonScreen, TheFirstFingerDragsTheMapUpToItsEnds) {
    savePicture("guild-dungeons");
    const float start = placeOf(0);
    // The map already stands at its left end, so the first finger cannot pull it further right,
    // and the second finger is ignored.
    drag(100, 0);
    drag(-100, 1);
    EXPECT_NEAR(placeOf(0), start, 1);
    drag(-10, 0);
    EXPECT_NEAR(placeOf(0), start - 44, 1);

    // 5000 is far more than the map is wide, so its end stops the drag, with the fifth dungeon at
    // 823.
    account->guildDungeon.dungeons[3]->state = GUILD_DUNGEON_CLEARED;
    drag(-5000, 0);
    EXPECT_NEAR(placeOf(4), 823, 1);
    savePicture("guild-dungeons-end");

    // While the panel is open the map must not follow the finger, and the keys of a locked dungeon
    // do nothing. The first step back closes the panel with the map where it was, the second
    // leaves the screen.
    tapText(nameOf(4));
    drag(100, 0);
    savePicture("guild-dungeon-locked");
    tapText("전투 시작");
    tapText("편성");
    EXPECT_FALSE(popup->isVisible());
    EXPECT_EQ(lobby->state, LOBBY_GUILD_DUNGEON);
    screen->doButtonBack();
    look();
    EXPECT_NEAR(placeOf(4), 823, 1);
    screen->doButtonBack();
    EXPECT_EQ(lobby->state, LOBBY_HOME);
}

TEST_F(GuildDungeonScreen, ADeckWithLeaderAndMemberFightsAndComesBack) {
    NormalBattleInfo& deck = account->guildDungeon.deck;
    deck.clearSlots();
    // A leader alone is not enough: the start is answered with a popup until a second unit joins.
    deck.addSlotIdx(account->findPlayer(1), 0);
    tapText(nameOf(0));
    tapText("전투 시작");
    EXPECT_TRUE(popupShows(180));
    answerPopup(true);

    look();
    tapText("편성");
    ASSERT_EQ(lobby->state, LOBBY_UNIT_SELECT);
    // The unit is added while the editor is open, and must still be in the deck after leaving it.
    deck.addSlotIdx(account->findPlayer(1013), 4);
    play(30);
    lobby->screen<LobbyUnitSelect>()->doButtonBack();
    ASSERT_TRUE(ScreenTest::reaches(LOBBY_GUILD_DUNGEON));
    account->guildDungeon.gauge = 600;
    look();
    savePicture("guild-dungeon-panel");

    tapText("전투 시작");
    ASSERT_TRUE(reaches(BATTLE_RUNNING));
    EXPECT_EQ(battle->stage.type, BATTLE_GUILD_DUNGEON);
    hud->setPause();
    hud->doButtonPause(InGameUI::PAUSE_GIVE_UP);
    EXPECT_TRUE(ScreenTest::reaches(LOBBY_GUILD_DUNGEON));
}

TEST_F(GuildDungeonScreen, VictoryAndDefeatLeadBackToTheMap) {
    for (const bool wins : {true, false}) {
        SCOPED_TRACE(wins);
        NormalBattleInfo& deck = account->guildDungeon.deck;
        deck.addSlotIdx(account->findPlayer(1), 0);
        deck.addSlotIdx(account->findPlayer(1013), 1);
        tapText(nameOf(0));
        tapText("전투 시작");
        ASSERT_TRUE(fights());
        // The boss is not there from the start, and the pointer taken below needs it.
        ASSERT_TRUE(playUntil([this] { return units().boss && battle->state == BATTLE_RUNNING; }));
        Player* const boss = units().boss;
        EXPECT_EQ(boss->get(PLAYER_ID), account->guildDungeon.dungeons[0]->nameCode);

        if (wins) {
            // This sets the HP directly instead of striking, so the death has to be started by
            // hand, after allowing the change of motion.
            boss->set(PLAYER_HP, 0);
            boss->canChangeMotion = true;
            boss->setMotion(MOTION_DIE);
        } else {
            battle->stage.timeLeft = 0;
        }
        ASSERT_TRUE(reaches(wins ? BATTLE_WON : BATTLE_LOST));
        ASSERT_TRUE(showsResult());
        savePicture(wins ? "guild-dungeon-won" : "guild-dungeon-lost");
        ASSERT_EQ(leaveResult(), LOBBY_GUILD_DUNGEON);
        look();
    }
    // After a battle the back key leads to the guild's main screen, not home as in the first test.
    pressKey(platform::Key::Back);
    EXPECT_TRUE(ScreenTest::reaches(LOBBY_GUILD_MAIN));
    expectSameAfterNewLogin();
}
