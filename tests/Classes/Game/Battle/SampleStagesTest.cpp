#include <map>
#include <sstream>

#include "tests/fixtures/FightTest.h"

namespace {

struct Stage {
    int chapter;
    int row;
    bool elite;
};

void PrintTo(const Stage& stage, std::ostream* out) {
    *out << (stage.elite ? "Elite_" : "") << stage.chapter + 1 << '_' << stage.row + 1;
}

std::vector<Stage> sampleStages() {
    std::vector<Stage> stages;
    for (const bool elite : {false, true}) {
        for (const int chapter : {0, 1}) {
            for (int row = 0; row < ChapterInfo::maxStages; ++row) stages.push_back({chapter, row, elite});
        }
    }
    return stages;
}

}  // namespace

class SampleStages : public FightTest, public testing::WithParamInterface<Stage> {
protected:
    static constexpr int longestMotion = 5 * framesPerSecond;

    bool isOnFieldOrNull(const Player* unit) const {
        return !unit || std::ranges::count(units().units, unit, &std::unique_ptr<Player>::get);
    }

    void checkUnits() {
        std::map<const Player*, int> stillUp;
        for (const auto& unit : units().units) {
            if (!unit || unit->neutral || unit->removed) continue;
            const int hp = unit->get(PLAYER_HP);
            ASSERT_TRUE(hp >= 0 && hp <= unit->get(PLAYER_MAXHP)) << unit->id() << " has " << hp << " HP";
            ASSERT_TRUE(isOnFieldOrNull(unit->target)) << "the target of " << unit->id();

            if (hp > 0 || unit->isDying() || unit->motion == MOTION_REMOVE) continue;
            stillUp[unit.get()] = framesWithoutHp[unit.get()] + 1;
            ASSERT_LT(stillUp[unit.get()], longestMotion)
                << unit->id() << " lives on in motion " << unit->motion;
        }
        framesWithoutHp = stillUp;
    }

    void checkPointers() const {
        const PlayerManager& all = units();
        std::vector<const Player*> held = {all.mainHero,    all.ridingHero, all.vehicle,
                                           all.enemyBase,   all.myBase,     all.boss,
                                           all.cannon,      all.subGate,    all.guardedUnit,
                                           all.chaseTarget, hud->mainHero,  battle->map->target};
        for (const auto* list : {&all.myWalls, &all.enemyWalls, &all.escortList})
            held.insert(held.end(), list->begin(), list->end());
        for (const FX& effect : battle->effects->slots) {
            if (effect.alive) held.insert(held.end(), {effect.owner, effect.genUnit});
        }
        for (const Bullet& bullet : battle->bullets->slots) {
            if (bullet.alive) held.push_back(bullet.owner);
        }
        for (size_t i = 0; i < held.size(); ++i) ASSERT_TRUE(isOnFieldOrNull(held[i])) << "pointer " << i;
    }

    // Where everybody is, and how he fares.
    std::string snapshot() const {
        std::ostringstream text;
        for (const Player* unit : units().all())
            text << unit->id() << ':' << unit->motion << ':' << unit->get(PLAYER_HP) << '@' << unit->pos.x
                 << ' ';
        return text.str();
    }

    std::map<const Player*, int> framesWithoutHp;
};

TEST_P(SampleStages, IsFoughtToItsEnd) {
    chooseStage(GetParam().chapter, GetParam().row, GetParam().elite);
    platform::Settings::Instance().setString("GAME_SPEED", "1");
    loadBattle();

    const bool ends = playUntil(
        [this] {
            checkUnits();
            checkPointers();
            // Without a hero who plays by himself, dialogues wait for the player.
            if (battle->state == BATTLE_DIALOGUE) hud->autoHero = true;
            return HasFailure() || battle->isDecided();
        },
        static_cast<int>(battle->stage.timeLimit) + 30);
    ASSERT_TRUE(ends) << "in state " << battle->state << ": " << snapshot();

    battle->releaseGameRes();
    for (const char* set : {"game_ui", "hit_fx", "cannonball", "common_hero", "zombie_gate"})
        EXPECT_FALSE(graphics->findAnimation(set)) << set;
}

INSTANTIATE_TEST_SUITE_P(, SampleStages, testing::ValuesIn(sampleStages()));

using Replay = SampleStages;

TEST_F(Replay, TheSameSeedGivesTheSameBattle) {
    const auto fight = [this](uint32_t seed) {
        KSRandomUtility::changeRandomSeed(seed);
        startStage(0, 6);
        std::vector<std::string> course;
        playUntil([&] { return course.push_back(snapshot()), battle->isDecided(); }, 25);
        battle->releaseGameRes();
        return course;
    };

    const std::vector<std::string> first = fight(7);
    EXPECT_NE(fight(8), first);
    const std::vector<std::string> again = fight(7);
    ASSERT_EQ(again.size(), first.size());
    for (size_t frame = 0; frame < first.size(); ++frame)
        ASSERT_EQ(again[frame], first[frame]) << "frame " << frame;
}
