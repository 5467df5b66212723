/*
 * Checks that upgrades made in the lobby reach the next battle. The same stage is fought twice
 * with the same soldier, and between the two fights the hero gains levels and the unit an
 * enchantment, so higher attack values can come from nothing else.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "tests/fixtures/FightTest.h"

namespace {

class NextBattleTest : public FightTest {
protected:
    static constexpr int infantry = 1013;

    struct Attacks {
        int leader;
        int soldier;
    };

    // As the two stand in the first stage. It ends in the lobby again.
    Attacks fight() {
        startStage(0, 0);
        const Player* const soldier = units().addArmy(*account->findUnit(infantry), std::nullopt, false);
        const Attacks attacks{units().mainHero->get(PLAYER_ATT), soldier->get(PLAYER_ATT)};

        // The attacks are already copied as plain numbers, so they outlast the battle that is
        // released here.
        battle->releaseGameRes();
        canvas->setGameState(GameState::Lobby);
        lobby->setState(LOBBY_LOADING, true);
        lobby->stateAfterLoading = LOBBY_HEROES;
        // EXPECT is needed because an ASSERT cannot be used in a function that returns a value.
        EXPECT_TRUE(ScreenTest::reaches(LOBBY_HEROES) && settles());
        return attacks;
    }
};

TEST_F(NextBattleTest, ALevelAndAnEnchantmentShowInItsNumbers) {
    const Attacks before = fight();

    lobby->screen<LobbyHeroManager>()->levelup.doButtonLevelupAuto();
    ASSERT_TRUE(settles());
    lobby->setState(LOBBY_UNITS, false);
    LobbyUnitManager& screen = *lobby->screen<LobbyUnitManager>();
    screen.setUnitInfo(account->findUnit(infantry));
    screen.doButtonEnChant();
    ASSERT_TRUE(settles());

    const Attacks after = fight();
    EXPECT_GT(after.leader, before.leader);
    EXPECT_GT(after.soldier, before.soldier);
}

}  // namespace
