/*
 * Fills the description of one battle from rows of the design tables and steps through the enemy
 * groups in it. A mode sets type and mode, calls reset() and then loadField(), whose private
 * loaders each read a block of neighbouring columns; guards, escape and chase have tables of their
 * own. Times arrive in ms and ratios per 10000. Groups loaded through addGroup() also raise the
 * battle's enemy total, so that total has to be cleared before them.
 */
#include "Classes/Game/Battle/StageInfo.h"

#include <algorithm>

#include "Classes/Game/Battle/Units/UnitId.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"

namespace {

constexpr float waveStartDelay = 0.5f;

// The cast comes before the division, so 1500 gives 1.5 and not 1.
float seconds(int milliseconds) { return static_cast<float>(milliseconds) / 1000; }
float ratio(int per10000) { return static_cast<float>(per10000) / 10000; }

}  // namespace

int StageInfo::Generator::nextEnemy() const {
    return currentEntry < group.count ? group.entries[currentEntry].id : 0;
}

// With entries of 2 and 1 enemies, three calls return false, false and true. Further calls go on
// returning true and change nothing.
bool StageInfo::Generator::countEnemy() {
    if (currentEntry >= group.count) return true;

    EnemyGroup::Entry& entry = group.entries[currentEntry];
    if (++entry.spawned >= entry.count) ++currentEntry;
    return currentEntry >= group.count;
}

// Leaves active, countdown and roundsLeft alone: whoever starts another round has to see to those.
void StageInfo::Generator::rewind() {
    currentEntry = 0;
    spawnTimer = 0;
    for (EnemyGroup::Entry& entry : group.entries) entry.spawned = 0;
}

int StageInfo::readyVoice() const {
    switch (mode) {
        case STAGE_MODE_RESCUE: return 70039;
        // A single bus among the guards is enough to change the announcement.
        case STAGE_MODE_GUARD: return std::ranges::any_of(guards, isBus, &Guard::unitId) ? 70042 : 70038;
        case STAGE_MODE_ESCAPE: return 70041;
        case STAGE_MODE_CHASE: return 70040;
        default: return 70017;
    }
}

// Empties the enemy arrays as well as the counters, since loadField() doesn't touch guards, escape
// or chase, and a mode without them would otherwise keep those of the last battle.
void StageInfo::reset() {
    openingDialogue = 0;
    bossDialogue = 0;
    map = 0;
    enemyScale = 0;
    mapWidth = 0;
    resultStep = 0;
    rescued = 0;
    rescueTotal = 0;
    failureMarks = {};
    missionCounter = 0;
    wonByGuild.reset();
    generators = {};
    baseWaves = {};
    bossTrucks = {};
    guards = {};
    placedGroups = {};
    gates = {};
    escape = {};
    chase = {};
}

// Counted from firstColumn, the blocks are: scale, level and width at 0 to 2, gates at 3, boss
// trucks at 5 (2 x 2), base waves at 9 (2 x 3), placed groups at 15 (2 x 3) and generators at 21
// (10 x 5). The size of an array decides how many columns its loader reads, so changing one shifts
// the blocks after it.
void StageInfo::loadField(const KSExcel& table, int row, int firstColumn) {
    const auto cell = [&](int column) { return table.getInt(row, firstColumn + column); };

    enemyScale = ratio(cell(0));
    set(STAGE_INFO_ENEMY_LEVEL, cell(1));
    mapWidth = cell(2) * KSGraphics::Instance()->aniScale;
    gates = {cell(3), cell(4)};

    set(STAGE_INFO_GENERATORS, static_cast<int>(generators.size()));
    set(STAGE_INFO_ENEMIES, 0);
    set(STAGE_INFO_KILLS, 0);
    // The enemy total is 0 by now, as the loaders below add to it.
    loadBossTrucks(table, row, firstColumn + 5);
    loadBaseWaves(table, row, firstColumn + 9);
    loadPlacedGroups(table, row, firstColumn + 15);
    loadGenerators(table, row, firstColumn + 21);
}

void StageInfo::loadBossTrucks(const KSExcel& table, int row, int column) {
    for (Generator& truck : bossTrucks) {
        truck = {};
        truck.x = table.getInt(row, column);
        truck.countdown = seconds(table.getInt(row, column + 1));
        // A truck is switched on by a time above 0. It gets no group here, and so adds nothing to
        // the enemy total.
        truck.active = truck.countdown > 0;
        column += 2;
    }
}

void StageInfo::loadBaseWaves(const KSExcel& table, int row, int column) {
    for (Generator& wave : baseWaves) {
        wave = {};
        // Here the countdown is a share of HP: 7000 becomes 0.7, and startHp(5000) then gives
        // 3500.
        wave.countdown = ratio(table.getInt(row, column));
        if (wave.countdown > 0) {
            wave.active = true;
            wave.roundPause = waveStartDelay;
            wave.spawnInterval = seconds(table.getInt(row, column + 2));
            addGroup(wave.group, table.getInt(row, column + 1));
        }
        // Also steps over the columns of an unused wave, so that the next one is read from its own
        // place.
        column += 3;
    }
}

void StageInfo::loadPlacedGroups(const KSExcel& table, int row, int column) {
    for (PlacedGroup& placed : placedGroups) {
        placed = {};
        placed.x = table.getInt(row, column);
        // Without a position the group isn't loaded, and its enemies don't count.
        if (placed.x > 0) {
            placed.spacing = table.getInt(row, column + 1);
            addGroup(placed.group, table.getInt(row, column + 2));
        }
        column += 3;
    }
}

void StageInfo::loadGenerators(const KSExcel& table, int row, int column) {
    // There other events switch them on, or borrow their enemies.
    const bool keepOff = mode == STAGE_MODE_ESCAPE || mode == STAGE_MODE_CHASE;

    for (Generator& generator : generators) {
        generator = {};
        const float delay = seconds(table.getInt(row, column));
        // With keepOff even a generator without a delay is loaded, but it stays inactive. Its
        // enemies are in the total all the same.
        if (delay > 0 || keepOff) {
            generator.active = !keepOff;
            generator.countdown = delay;
            generator.roundPause = seconds(table.getInt(row, column + 2));
            generator.spawnInterval = seconds(table.getInt(row, column + 3));
            generator.rounds = generator.roundsLeft = table.getInt(row, column + 4);
            addGroup(generator.group, table.getInt(row, column + 1));
        }
        column += 5;
    }
    // The last generator of a target stage keeps its data and its share of the enemy total, but
    // doesn't start by itself.
    if (isMode(STAGE_MODE_TARGET)) generators.back().active = false;
}

void StageInfo::addGroup(EnemyGroup& group, int groupId) { add(STAGE_INFO_ENEMIES, group.load(groupId)); }

// ---- Modes of the campaign ----

void StageInfo::loadGuards(const KSExcel& table, int row) {
    int column = 3;
    for (Guard& guard : guards) {
        guard.delay = seconds(table.getInt(row, column));
        // Unlike the generators, a guard with a delay of 0 is active; only a negative one switches
        // it off.
        guard.active = guard.delay >= 0;
        guard.x = static_cast<float>(table.getInt(row, column + 1));
        guard.unitId = table.getInt(row, column + 3);
        guard.count = table.getInt(row, column + 4);
        guard.dialogue = table.getInt(row, column + 5);
        column += 6;
    }
}

void StageInfo::loadEscape(const KSExcel& table, int row) {
    escape.escortId = table.getInt(row, 2);
    escape.baseHp = table.getInt(row, 3);
    escape.baseDefence = table.getInt(row, 4);
    int column = 5;
    for (Escape::Checkpoint& checkpoint : escape.checkpoints) {
        checkpoint.hpRatio = ratio(table.getInt(row, column));
        // Already scaled to screen pixels, whereas a guard's x stays in virtual ones.
        checkpoint.x = table.getInt(row, column + 1) * KSGraphics::Instance()->aniScale;
        // Loaded directly and not through addGroup(), because these are army units and mustn't
        // raise the enemy total.
        checkpoint.captured.load(table.getInt(row, column + 2));
        column += 3;
    }
}

void StageInfo::loadChase(const KSExcel& table, int row) {
    chase.startX = table.getInt(row, 1) * KSGraphics::Instance()->aniScale;
    chase.unitId = table.getInt(row, 3);
    chase.wonDialogue = table.getInt(row, 5);
    int column = 6;
    for (Chase::Step& step : chase.steps) {
        // Steps are CHASE_DONE by default, so without this line none would be waiting to run.
        step.state = CHASE_WAITING;
        step.dialogue = table.getInt(row, column);
        step.delay = seconds(table.getInt(row, column + 1));
        step.runTime = seconds(table.getInt(row, column + 2));
        step.generator = table.getInt(row, column + 3);
        column += 4;
    }
}
