/*
 * Plays the Warigari mode from its lobby: the choice of a level, a battle won over five waves, one
 * that is lost, the change of hero and the return of used entries. A level is chosen by tapping
 * the text of its reward. The tests compare the screen's selection with the battle record in the
 * account, which has to outlast a visit to another screen.
 */
#include <set>
#include <vector>

#include "Classes/Game/Modes/Screens/LobbyWarigariBattleManager.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/ModeTest.h"

namespace {

// Levels count from 0. The text X9,000 selects this one and X12,000 the next, 3, which is locked
// until this one is won.
constexpr int highestLevel = 2;  // of the sample account

class WarigariLobby : public ModeTest {
protected:
    void SetUp() override {
        logIn();
        enter(&NetworkManagerBase::SendEnterWariGariRequest, LOBBY_WARIGARI);
    }

    WarigariBattleInfo& record() const { return account->warigari; }
    // Looked up at each call and dereferenced, so it may be used only while the lobby has this
    // screen.
    LobbyWarigariBattleManager& screen() const { return *lobby->screen<LobbyWarigariBattleManager>(); }
};

TEST_F(WarigariLobby, FiveWavesOpenTheNextLevel) {
    tapText("X9,000");
    tapText("X12,000");
    EXPECT_EQ(screen().selection, highestLevel) << "the next one is locked";
    savePicture("warigari-lobby");
    record().deck.set(DECK_GOLD, 500);  // of a former battle
    platform::Settings::Instance().setString("GAME_SPEED", "2");
    tapText("전투 시작");
    ASSERT_TRUE(fights());
    EXPECT_EQ(record().deck.get(DECK_GOLD), 0);

    // Whoever comes falls, but for those who are in the picture.
    std::set<int> waves;
    bool hasPicture = false;
    // Runs at each step until the battle is decided. In wave 1 nobody is struck down until five
    // enemies stand together for the picture; in the other waves they fall at once. A wave is
    // noted only when it has enemies, so the set 0 to 4 shows that all five came.
    const auto fight = [&] {
        if (units().enemyCount() > 0) waves.insert(record().waveIndex);
        if (record().waveIndex == 1 && !hasPicture) {
            hasPicture = units().enemyCount() >= 5;
            if (!hasPicture) return battle->isDecided();
            savePicture("warigari-battle");
        }
        for (Player* const enemy : units().enemies()) enemy->setMotion(MOTION_DIE);
        return battle->isDecided();
    };
    ASSERT_TRUE(playUntil(fight, 300));
    EXPECT_EQ(battle->state, BATTLE_WON);
    EXPECT_EQ(waves, (std::set{0, 1, 2, 3, 4}));

    ASSERT_TRUE(showsResult());
    ASSERT_EQ(leaveResult(), LOBBY_WARIGARI);
    // The selection starts again at the first level, and the one that was locked can now be
    // chosen.
    EXPECT_EQ(screen().selection, 0);
    tapText("X12,000");
    EXPECT_EQ(screen().selection, highestLevel + 1);
    expectSameAfterNewLogin();
}

TEST_F(WarigariLobby, ItIsLostWithTheBooth) {
    platform::Settings::Instance().setString("GAME_SPEED", "2");
    tapText("X9,000");
    tapText("전투 시작");
    ASSERT_TRUE(fights());
    // With 1 HP left the heroes can't hold out, so the loss comes within the time limit.
    for (Player* const own : units().heroes()) own->set(PLAYER_HP, 1);
    ASSERT_TRUE(reaches(BATTLE_LOST, 60));
    ASSERT_TRUE(showsResult());
    EXPECT_EQ(leaveResult(), LOBBY_WARIGARI);
    EXPECT_EQ(account->get(ACCOUNT_WARIGARI_STAGE), highestLevel);
}

TEST_F(WarigariLobby, TheChoiceOfTheHeroKeepsTheLevelAndItsEnemies) {
    tapText("X9,000");
    // A copy, since a reference would compare the list with itself after the way back.
    const std::vector<int> enemies = record().preload;
    tapText("영웅 선택");
    // The base is named because the plain name waits for a state of the battle here, as with
    // BATTLE_LOST above.
    ASSERT_TRUE(ScreenTest::reaches(LOBBY_UNIT_SELECT));
    play(framesPerSecond);
    savePicture("warigari-hero");
    ModeDeck::setWarigariHero(account->heroes[1].get());
    graphics->backButtonAction(-1);
    ASSERT_TRUE(ScreenTest::reaches(LOBBY_WARIGARI));
    EXPECT_EQ(screen().selection, highestLevel);
    EXPECT_EQ(record().levelIndex, highestLevel);
    EXPECT_EQ(record().preload, enemies);
    EXPECT_EQ(record().deck.getLeader(), account->heroes[1].get());

    account->heroes[1]->set(PLAYER_OWNED, 0);
    screen().init();
    EXPECT_EQ(record().deck.getLeader(), account->heroes[0].get()) << "the first that is owned";
}

TEST_F(WarigariLobby, EntriesComeBackWhenTheirTimeIsUp) {
    account->set(ACCOUNT_WARIGARI_LEFT, 0);
    play(2);
    EXPECT_TRUE(label("0/3"));
    EXPECT_TRUE(label("충전까지"));
    savePicture("warigari-no-entries");

    // An empty timer counts as run out, which brings all three entries back.
    account->timers[TIMER_WARIGARI] = {};
    play(2);
    EXPECT_TRUE(label("3/3"));
    EXPECT_FALSE(label("충전까지"));
}

}  // namespace
