/*
 * Lets whole battles play themselves and checks in each frame that the units' HP and the pointers
 * between objects hold. A test brings the client to the start of a battle, and fightToItsEnd()
 * takes over from the loading on. In each frame findUnitsOnField() runs first, because checkHp()
 * and checkPointers() rely on the set it builds. Once the battle is decided, the effects, bullets
 * and messages must run out and the art loaded for the battle must be gone. One further test
 * compares two battles with the same seed frame by frame.
 */
#include <filesystem>
#include <map>
#include <set>
#include <sstream>

#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"
#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/ModeTest.h"

namespace {

// Both numbers count from 0; the printed name counts from 1.
struct Stage {
    int chapter;
    int row;
    bool elite;
};

// gtest finds this through the namespace of Stage and uses it to show the parameter. {0, 6, true}
// is printed as Elite_1_7.
void PrintTo(const Stage& stage, std::ostream* out) {
    *out << (stage.elite ? "Elite_" : "") << stage.chapter + 1 << '_' << stage.row + 1;
}

// Both difficulties of the first two chapters, with each row a chapter can have: 2 * 2 * maxStages
// battles.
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

// What must hold in each frame of any battle, and after it.
class WatchedBattle : public ModeTest {
protected:
    // The longest time, in frames, that a unit may spend without HP before it starts to die.
    static constexpr int longestMotion = 5 * framesPerSecond;

    // A removed unit is reaped in the next frame, though the battle's first keeps its place.
    void findUnitsOnField() {
        // Holds the units removed in the frame before. Some of them may be freed by now, so these
        // pointers are compared but never followed.
        const std::vector<const Player*> removedBefore = std::exchange(removed, {});
        onField.clear();
        for (const auto& place : units().units) {
            const Player* const unit = place.get();
            if (!unit) continue;
            // Those who have fallen against the world boss stay for their panels.
            const bool stays =
                unit == units().ridingHero || (battle->stage.type == BATTLE_WORLD_BOSS && !unit->enemySide);
            const bool isRemoved = unit->removed && !stays;
            if (isRemoved) removed.push_back(unit);
            // A unit is still on the field in the frame of its removal, which gives the others
            // that frame to let go of it. If it was already removed in the frame before, a pointer
            // to it is an error.
            if (!isRemoved || !std::ranges::count(removedBefore, unit)) onField.insert(unit);
        }
    }

    void checkHp() {
        // The counts are built anew in each frame. A unit that regains HP, starts to die or leaves
        // the field drops out and would begin again at 1, and no count stays behind for a freed
        // unit.
        std::map<const Player*, int> stillUp;
        for (const Player* unit : onField) {
            if (unit->neutral || unit->removed) continue;
            const int hp = unit->get(PLAYER_HP);
            ASSERT_TRUE(hp >= 0 && hp <= unit->get(PLAYER_MAXHP)) << unit->id() << " has " << hp << " HP";

            if (hp > 0 || unit->isDying() || unit->motion == MOTION_REMOVE) continue;
            // A unit without an entry yet starts from 0, as operator[] of a map creates it so.
            stillUp[unit] = framesWithoutHp[unit] + 1;
            ASSERT_LT(stillUp[unit], longestMotion) << unit->id() << " lives on in motion " << unit->motion;
        }
        framesWithoutHp = std::move(stillUp);
    }

    void checkPointers() const {
        // Null is allowed. The set is searched by address alone and the message names just the
        // holder, so a dangling pointer is reported without being read.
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
        for (const auto& panel : hud->heroPanel) check(panel.hero, "a panel");
        for (const Player* unit : account->heroBattle.opponentUnits) check(unit, "the opponent");
        check(battle->map->target, "the camera");

        // Slots are used again, so one that is not alive may still hold the pointers of its last
        // use.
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
        // Three counts: the slots in use for effects, bullets and messages.
        const auto inUse = [this] {
            return std::array{std::ranges::count(battle->effects->slots, true, &FX::alive),
                              std::ranges::count(battle->bullets->slots, true, &Bullet::alive),
                              std::ranges::count(battle->messages->slots, true, &GameMessage::alive)};
        };
        const decltype(inUse()) none{};
        // Only the painting is called, which also moves these objects on; the units get no turn
        // and so cannot fire anything new. After 30 seconds of game time the loop gives up and the
        // check below names what is left.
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
        // Goes through the files on disk and asks for each by name whether it is in memory, since
        // the extension decides where to look.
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
        // One entry for each unit, such as 10001:2:350@1200 for id, motion, HP and x. It explains
        // a battle that does not end and serves to compare two runs.
        std::ostringstream text;
        for (const Player* unit : units().all())
            text << unit->id() << ':' << unit->motion << ':' << unit->get(PLAYER_HP) << '@' << unit->pos.x
                 << ' ';
        return text.str();
    }

    // From its loading on. A run of hero battles is followed through two victories.
    void fightToItsEnd(const std::string& picture = "") {
        constexpr int longestBattle = 400;                            // real seconds
        platform::Settings::Instance().setString("GAME_SPEED", "2");  // the fewest frames
        // Taken before the loading is played, so that art which was there already is not counted
        // as left by the battle.
        std::set<std::string> mayStay = loadedArt();
        mayStay.insert({"dialogue.gap", "dialogue.gid"});  // from the first dialogue on
        ASSERT_TRUE(playUntil([this] { return battle->state != BATTLE_LOADING; }));

        int framesFought = 0;
        const bool ends = playUntil(
            [&] {
                // Counts frames of the running battle alone, without dialogues. The comparison is
                // true in just one frame, so a single picture is taken.
                if (battle->state == BATTLE_RUNNING && ++framesFought == 5 * framesPerSecond &&
                    !picture.empty())
                    savePicture("fight-" + picture);
                findUnitsOnField();
                checkHp();
                checkPointers();
                // Without a hero who plays by himself, dialogues wait for the player.
                if (battle->state == BATTLE_DIALOGUE) hud->autoHero = true;
                // Some battles ask the server for something on their way, and the reply has to
                // come in before the next frame is judged.
                if (network->isWaiting()) settles();
                // A failed check returns just from its own helper, so HasFailure() is needed to
                // stop the battle. Two victories in a row end a run of hero battles, which
                // otherwise goes on.
                return HasFailure() || battle->isDecided() || account->heroBattle.run.streak >= 2;
            },
            longestBattle);
        ASSERT_TRUE(ends) << "in state " << battle->state << ": " << snapshot();

        // Has to come before the release, which takes away the pools that are counted here.
        expectPoolsToDrain();
        battle->releaseGameRes();
        for (const std::string& file : loadedArt()) EXPECT_TRUE(mayStay.contains(file)) << file << " is left";
    }

    std::set<const Player*> onField;
    std::vector<const Player*> removed;
    std::map<const Player*, int> framesWithoutHp;
};

// ---- The campaign ----

class SampleStages : public WatchedBattle, public testing::WithParamInterface<Stage> {
protected:
    // Logs in straight away as FightTest does, whereas the tests of the modes call logIn()
    // themselves.
    void SetUp() override { FightTest::SetUp(); }
};

TEST_P(SampleStages, IsFoughtToItsEnd) {
    chooseStage(GetParam().chapter, GetParam().row, GetParam().elite);
    // A row without data would have no time limit, and the battle could not be fought.
    ASSERT_GT(battle->stage.timeLimit, 0) << "there is no such stage";
    enterBattle();
    fightToItsEnd();
}

// A test of its own for each, so that they run side by side.
INSTANTIATE_TEST_SUITE_P(, SampleStages, testing::ValuesIn(sampleStages()));

using Replay = SampleStages;

// Being a TEST_F, this has no parameter, so GetParam() must not be called in it.
TEST_F(Replay, TheSameSeedGivesTheSameBattle) {
    const auto fight = [this](uint32_t seed) {
        // Set before the start, so that what is drawn by chance during the loading is repeated
        // too.
        KSRandomUtility::changeRandomSeed(seed);
        startStage(0, 6);
        std::vector<std::string> course;
        // The comma records the frame first and then answers whether the battle is over. It need
        // not be: 25 seconds of its course are enough to compare.
        playUntil([&] { return course.push_back(snapshot()), battle->isDecided(); }, 25);
        battle->releaseGameRes();
        return course;
    };

    const std::vector<std::string> first = fight(7);
    // Shows that the snapshots do reflect chance; otherwise the comparison below could not fail.
    EXPECT_NE(fight(8), first);
    const std::vector<std::string> again = fight(7);
    // Must hold before the loop, which uses one index for both courses.
    ASSERT_EQ(again.size(), first.size());
    for (size_t frame = 0; frame < first.size(); ++frame)
        ASSERT_EQ(again[frame], first[frame]) << "frame " << frame;
}

// ---- The other modes, each from its lobby ----

namespace {

// An entry without a request, such as Infinity, is entered by its screen alone.
struct Mode {
    const char* name;
    void (NetworkManagerBase::*enter)();
    eLobbyState screen;
    const char* search = nullptr;  // a key that leads to the one for the start
};

void PrintTo(const Mode& mode, std::ostream* out) { *out << mode.name; }

const Mode modes[] = {
    {"HeroBattle", &NetworkManagerBase::SendEnterMuhanWarRequest, LOBBY_HERO_BATTLE},
    {"WorldBoss", &NetworkManagerBase::SendEnterShareBossRequest, LOBBY_WORLD_BOSS},
    {"BossDungeon", &NetworkManagerBase::SendEnterBossDungeonRequest, LOBBY_BOSS_DUNGEON},
    {"CampBattle", &NetworkManagerBase::SendEnterCampBattleRequest, LOBBY_CAMP_BATTLE, "상대 찾기"},
    {"Warigari", &NetworkManagerBase::SendEnterWariGariRequest, LOBBY_WARIGARI},
    {"Infinity", nullptr, LOBBY_INFINITY},
};

}  // namespace

class SampleModes : public WatchedBattle, public testing::WithParamInterface<Mode> {};

TEST_P(SampleModes, IsFoughtToItsEnd) {
    logIn();
    enter(GetParam().enter, GetParam().screen);
    // The cast gives null on the other modes' screens, so just the hero battle has its league's
    // type shown and done with.
    if (auto* const league = dynamic_cast<LobbyHeroBattleManager*>(lobby->currentScreen))
        league->doButtonShowLeagueType();
    if (GetParam().search) {
        // The key for the search can be tapped once the screen has come to its first step.
        ASSERT_TRUE(playUntil([this] { return lobby->currentScreen->subState == 0; }));
        play(1);
        tapText(GetParam().search);
        ASSERT_TRUE(settles());
    }
    // Gives the screen a second to show the key for the start.
    play(framesPerSecond);
    tapText("전투 시작");
    ASSERT_TRUE(until([this] { return canvas->isInBattle(); }));
    fightToItsEnd(GetParam().name);
}

INSTANTIATE_TEST_SUITE_P(, SampleModes, testing::ValuesIn(modes));

using SampleGuildBoss = WatchedBattle;

TEST_F(SampleGuildBoss, IsFoughtToItsEnd) {
    logIn();
    // Comes first because the boss and its decks belong to the guild's data, which the next line
    // dereferences.
    GuildMessage().load();
    GuildBossInfo& record = *account->guild.boss;
    // The boss starts with full HP, and with little enough for the battle to be decided in time.
    record.value = record.maxHp = 20'000;
    // The decks get the team of the stages, so that whichever of them is used has fighters.
    for (NormalBattleInfo& deck : record.decks) copyStageDeck(deck);
    prepare(BATTLE_GUILD_BOSS);
    enterBattle();
    fightToItsEnd();
}
