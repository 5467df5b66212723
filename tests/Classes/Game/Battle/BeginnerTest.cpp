#include <algorithm>
#include <cmath>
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

// The sample's balance. A beginner steers his hero himself, since automatic play waits for a stage's
// first victory, and has no more than his tutorials and the stages before have given him: he
// deploys who has joined, improves nothing, and never waits for stamina.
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
        network->setPostAction(nullptr);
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
        account->setAutoHero(false);
        account->setAutoGenArmy(true);
        loadBattle();
        hud->speedLevel = 1;
        for (int look = 0; look < 600 && !battle->isDecided(); ++look) {
            steer();
            ScreenTest::play(0.5f);
        }
        EXPECT_EQ(battle->state, BATTLE_WON);
        battle->releaseGameRes();
    }

    // By his thumb, until he looks again. Where the hero stands he fights by himself.
    void steer() {
        const Vec2 centre = graphics->screenCentre;
        release(centre.x, centre.y);
        if (battle->state == BATTLE_DIALOGUE) return FightTest::tap(centre);
        const Player* const hero = units().mainHero;
        if (battle->state != BATTLE_RUNNING || !hero) return;

        const float way = wantedPlace(*hero) - hero->pos.x;
        if (std::abs(way) > Battle::scaled(30)) return press(centre.x * (way > 0 ? 1.5f : 0.5f), centre.y);
        for (const auto skill : {platform::Key::Digit1, platform::Key::Digit2, platform::Key::Digit3})
            pressKey(skill);
    }

    // With those who need him, else as far ahead as the enemies let him.
    float wantedPlace(const Player& hero) const {
        if (battle->stage.isMode(STAGE_MODE_RESCUE) && !units().escortList.empty()) {
            constexpr float home = 0;
            const Player& civilian = *units().escortList.front();
            return civilian.motion == MOTION_STUN ? civilian.pos.x : home;  // he waits to be fetched
        }
        const _HitRectF* const reach = hero.getRect(hero.areas[AREA_ATTACK_1]);
        const auto isInReach = [&](const Player* enemy) { return hero.reaches(reach, *enemy); };
        if (std::ranges::any_of(units().enemies(), isInReach)) return hero.pos.x;
        if (const Player* const bus = units().guardedUnit) return bus->pos.x;

        const Player* booth = nullptr;  // the nearest, or one that is about to fall
        for (const Player* const unit : units().all()) {
            if (unit->id() != OBJECT_RESCUE_BOOTH) continue;
            if (!booth || unit->pos.x < booth->pos.x || unit->hpPercent() < 80) booth = unit;
        }
        return booth ? booth->pos.x : battle->map->mapWidth;
    }
};

TEST_F(Beginner, WinsTheStagesOfHisTutorials) {
    expectWins(1, 5);
    for (const int learnt :
         {HISTORY_UNIT_ENCHANTS, HISTORY_UNIT_EVOLUTIONS, HISTORY_GEAR_ENCHANTS, HISTORY_GEAR_EVOLUTIONS})
        EXPECT_EQ(account->histories[learnt], 1) << "of the goal with the counter " << learnt;
}
TEST_F(Beginner, WinsUpToTheFirstBoss) { expectWins(6, 10); }
TEST_F(Beginner, WinsTheEscapeAndTheChase) { expectWins(11, 15); }
TEST_F(Beginner, WinsTheRestOfTheFirstChapterWithAFullDeck) {
    expectWins(16, 20);
    EXPECT_TRUE(account->stageDeck.getSlot(NormalBattleInfo::members));
}

using Idler = FightTest;

TEST_F(Idler, LosesWhatHeHasToGuard) {
    constexpr struct {
        int chapter;
        int row;
    } stages[] = {{0, 5}, {0, 18}, {1, 15}};
    account->setAutoHero(false);
    account->setAutoGenArmy(false);
    for (const auto& [chapter, row] : stages) {
        SCOPED_TRACE("stage " + std::to_string(chapter + 1) + "-" + std::to_string(row + 1));
        chooseStage(chapter, row);
        loadBattle();
        hud->speedLevel = 2;
        for (int look = 0; look < 600 && !battle->isDecided(); ++look) ScreenTest::play(0.5f);
        EXPECT_EQ(battle->state, BATTLE_LOST);
        battle->releaseGameRes();
    }
}

}  // namespace
