#include <cstdint>
#include <string>

#include "Classes/Game/Dialogue/Taught.h"
#include "tests/fixtures/FightTest.h"

namespace {

constexpr struct Lesson {
    int stagesWon;
    eTutorial tutorial;
} lessons[] = {{1, TUTORIAL_SKILL},        {2, TUTORIAL_GEAR},       {3, TUTORIAL_ENCHANT},
               {4, TUTORIAL_HEADQUARTERS}, {5, TUTORIAL_GEAR_GRADE}, {5, TUTORIAL_EVOLUTION}};

// The sample's balance. A beginner fights in automatic play, with no more than his tutorials
// and the stages before have given him: he deploys who has joined, improves nothing, and never
// waits for stamina.
class Beginner : public FightTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        uint32_t done = ~0u;
        for (const Lesson& lesson : lessons) done &= ~(1u << lesson.tutorial);
        server.order("known beginner Player");
        server.order("tutorials " + std::to_string(done));
        battle = GameManager::Instance();
        hud = InGameUI::Instance();
        enterHome();
    }

    // Both from 1. Of the stages before the first the server only hears.
    void expectWins(int first, int last) {
        for (int stage = 1; stage <= last; ++stage) {
            SCOPED_TRACE("stage 1-" + std::to_string(stage));
            if (stage == first && first > 1) logInAgain();
            network->SendStageStartRequest(0, stage - 1);
            ASSERT_TRUE(isAccepted());
            if (stage >= first) fight(stage);
            network->SendStageEndRequest(0, stage - 1, true, {}, 0);
            ASSERT_TRUE(isAccepted());
            const bool isLogInDue = unitsJoin() + learns(stage) > 0;
            if (isLogInDue && stage >= first) logInAgain();
        }
    }

private:
    bool isAccepted() {
        network->setPostAction(nullptr, nullptr);
        return settles() && !popup->isVisible();
    }

    // As the reward popup lets them, once their orders are complete.
    bool unitsJoin() {
        for (const auto& unit : account->units) {
            if (unit->get(PLAYER_OWNED) || unit->levelUp.isEmpty() || !unit->levelUp.items[0].isMet())
                continue;
            network->SendUnitOpenRequest(unit->get(PLAYER_ID));
            return isAccepted();
        }
        return false;
    }
    // The server repeats a tutorial that it hears of, and the next login brings the result.
    bool learns(int stagesWon) {
        bool hasLearnt = false;
        for (const Lesson& lesson : lessons) {
            if (lesson.stagesWon != stagesWon) continue;
            network->SendUpdateTutorialFlagRequest(lesson.tutorial);
            hasLearnt = isAccepted();
        }
        return hasLearnt;
    }
    void logInAgain() {
        hud->leaveBattle(LOBBY_HOME);
        network->doActionDisconnect();
        enterHome();
        if (!account->getTutorialFinish(TUTORIAL_ENCHANT)) return;
        for (const auto& unit : account->units) {
            const bool isSoldier = unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_OWNED);
            if (isSoldier && !account->stageDeck.isInSlot(unit.get())) account->stageDeck.addSlot(unit.get());
        }
    }

    void fight(int stage) {
        KSRandomUtility::changeRandomSeed(stage);
        chooseStage(0, stage - 1);
        account->setAutoHero(true);
        account->setAutoGenArmy(true);
        loadBattle();
        hud->speedLevel = 1;
        for (int second = 0; second < 300 && !battle->isDecided(); ++second) ScreenTest::play(1);
        EXPECT_EQ(battle->state, BATTLE_WON);
        battle->releaseGameRes();
    }
};

TEST_F(Beginner, WinsTheStagesOfHisTutorials) { expectWins(1, 5); }
TEST_F(Beginner, WinsUpToTheFirstBoss) { expectWins(6, 10); }
TEST_F(Beginner, WinsTheEscapeAndTheChase) { expectWins(11, 15); }
TEST_F(Beginner, WinsTheRestOfTheFirstChapterWithAFullDeck) {
    expectWins(16, 20);
    EXPECT_TRUE(account->stageDeck.getSlot(NormalBattleInfo::members));
}

}  // namespace
