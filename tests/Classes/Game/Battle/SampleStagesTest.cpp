#include <filesystem>
#include <map>
#include <set>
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

    // A removed unit is reaped in the next frame, though the battle's first keeps its place.
    void findUnitsOnField() {
        const std::vector<const Player*> removedBefore = std::exchange(removed, {});
        onField.clear();
        for (const auto& place : units().units) {
            const Player* const unit = place.get();
            if (!unit) continue;
            const bool isRemoved = unit->removed && unit != units().ridingHero;
            if (isRemoved) removed.push_back(unit);
            if (!isRemoved || !std::ranges::count(removedBefore, unit)) onField.insert(unit);
        }
    }

    void checkHp() {
        std::map<const Player*, int> stillUp;
        for (const Player* unit : onField) {
            if (unit->neutral || unit->removed) continue;
            const int hp = unit->get(PLAYER_HP);
            ASSERT_TRUE(hp >= 0 && hp <= unit->get(PLAYER_MAXHP)) << unit->id() << " has " << hp << " HP";

            if (hp > 0 || unit->isDying() || unit->motion == MOTION_REMOVE) continue;
            stillUp[unit] = framesWithoutHp[unit] + 1;
            ASSERT_LT(stillUp[unit], longestMotion) << unit->id() << " lives on in motion " << unit->motion;
        }
        framesWithoutHp = std::move(stillUp);
    }

    void checkPointers() const {
        const auto check = [this](const Player* unit, const char* holder) {
            if (unit && !onField.contains(unit)) ADD_FAILURE() << holder << " points to a reaped unit";
        };
        const PlayerManager& all = units();
        for (const Player* unit : {all.mainHero, all.ridingHero, all.vehicle, all.enemyBase, all.myBase,
                                   all.boss, all.cannon, all.subGate, all.guardedUnit, all.chaseTarget})
            check(unit, "a role");
        for (const std::span<Player* const> list : std::initializer_list<std::span<Player* const>>{
                 all.all(), all.heroes(), all.enemies(), all.myWalls, all.enemyWalls, all.escortList}) {
            for (const Player* unit : list) check(unit, "a list");
        }
        for (const Player* unit : onField) check(unit->target, "a target");
        check(hud->mainHero, "the HUD");
        check(battle->map->target, "the camera");

        for (const FX& effect : battle->effects->slots) {
            if (!effect.alive) continue;
            check(effect.owner, "an effect");
            check(effect.genUnit, "an entrance");
        }
        for (const Bullet& bullet : battle->bullets->slots) {
            if (bullet.alive) check(bullet.owner, "a bullet");
        }
    }

    // With the units standing still, all that is in the air ends and gives its slot back.
    void expectPoolsToDrain() {
        const auto inUse = [this] {
            return std::array{std::ranges::count(battle->effects->slots, true, &FX::alive),
                              std::ranges::count(battle->bullets->slots, true, &Bullet::alive),
                              std::ranges::count(battle->messages->slots, true, &GameMessage::alive)};
        };
        const decltype(inUse()) none{};
        for (float time = 0; time < 30 && inUse() != none; time += graphics->frameTime) {
            battle->effects->downLayerFXPaint();
            battle->bullets->paint();
            battle->effects->paint();
            battle->messages->paint();
            battle->effects->uILayerFXPaint();
            battle->messages->postPaint();
            graphics->removeUnusedSprite();
        }
        EXPECT_EQ(inUse(), none) << "effects, bullets and messages";
    }

    // The sets and image groups in memory, by their files.
    std::set<std::string> loadedArt() const {
        std::set<std::string> loaded;
        for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "res/Ani")) {
            const std::string name = file.path().stem();
            const std::string kind = file.path().extension();
            if ((kind == ".gap" && graphics->findAnimation(name)) ||
                (kind == ".gid" && graphics->findGID(name) >= 0))
                loaded.insert(name + kind);
        }
        return loaded;
    }

    // Where everybody is, and how he fares.
    std::string snapshot() const {
        std::ostringstream text;
        for (const Player* unit : units().all())
            text << unit->id() << ':' << unit->motion << ':' << unit->get(PLAYER_HP) << '@' << unit->pos.x
                 << ' ';
        return text.str();
    }

    std::set<const Player*> onField;
    std::vector<const Player*> removed;
    std::map<const Player*, int> framesWithoutHp;
};

TEST_P(SampleStages, IsFoughtToItsEnd) {
    chooseStage(GetParam().chapter, GetParam().row, GetParam().elite);
    ASSERT_GT(battle->stage.timeLimit, 0) << "there is no such stage";
    platform::Settings::Instance().setString("GAME_SPEED", "2");  // the fewest frames
    enterBattle();
    std::set<std::string> mayStay = loadedArt();
    mayStay.insert({"dialogue.gap", "dialogue.gid"});  // from the first dialogue on
    ASSERT_TRUE(playUntil([this] { return battle->state != BATTLE_LOADING; }));

    const bool ends = playUntil(
        [this] {
            findUnitsOnField();
            checkHp();
            checkPointers();
            // Without a hero who plays by himself, dialogues wait for the player.
            if (battle->state == BATTLE_DIALOGUE) hud->autoHero = true;
            return HasFailure() || battle->isDecided();
        },
        static_cast<int>(battle->stage.timeLimit) + 30);
    ASSERT_TRUE(ends) << "in state " << battle->state << ": " << snapshot();

    expectPoolsToDrain();
    battle->releaseGameRes();
    for (const std::string& file : loadedArt()) EXPECT_TRUE(mayStay.contains(file)) << file << " is left";
}

// A test of its own for each, so that they run side by side.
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
