/*
 * Runs a climb through the floors of the "subway" table, one wave a floor. loadLevelData reads the
 * floors; addPlayer brings the deck onto the first and renews it on later ones, then adds the
 * monsters. Each floor puts its buffs on the deck's units as a burden, which setPanaltyPlayer
 * applies and refreshDeck replaces. procWaveData decides each frame whether the floor is won or
 * lost. levelIndex picks the floor, and most steps do nothing when it points outside the table.
 */
#include "Classes/Game/Modes/Records/InfinityBattleInfo.h"

#include <algorithm>

#include "Classes/Game/Battle/Field/MapManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "platform/services/Log.h"

namespace {

constexpr float timeLimit = 60;  // seconds a floor
constexpr int maxRewards = 4;

// Columns of "subway".
enum Column {
    COLUMN_LEVEL = 1,
    COLUMN_ENEMIES = 2,
    COLUMN_SINGLE = 3,
    COLUMN_SINGLE_ENEMY = 4,
    COLUMN_BUFF_VALUES = 5,
};
enum TextColumn { TEXT_REWARDS = 1, TEXT_AMOUNTS = 2, TEXT_BUFFS = 3 };

void loadMonsters(const KSExcel& table, int row, InfinityBattleInfo::INFINITY_LEVELDATA& level) {
    if (level.singleMonster) {
        const int monster = table.getInt(row, COLUMN_SINGLE_ENEMY);
        level.monsters.entries[0] = {monster, 0, 1};
        // An id of 0 or less leaves the count at 0, which procWaveData takes as a floor without
        // monsters.
        level.monsters.count = monster > 0;
    } else if (level.monsters.load(table.getInt(row, COLUMN_ENEMIES)) == 0) {
        platform::logAssertion("Classes/Game/InfinityBattleInfo", "loadLevelData", __LINE__);
    }
}

void loadBuff(const KSExcel& table, int row, int index, BuffInfo& buff) {
    // Buff types and values lie in two runs of columns with the same order: buff 1 has its type in
    // column 4 and its value in column 6.
    buff.set(BUFF_STAT_TYPE, setBuffType(table.getString(row, TEXT_BUFFS + index)));
    buff.set(BUFF_STAT_VALUE, table.getInt(row, COLUMN_BUFF_VALUES + index));
    buff.set(BUFF_STAT_SOURCE_KIND, KIND_BUFF_CARD);
    buff.set(BUFF_STAT_TARGET, BUFF_TARGET_OWN_SIDE);
    buff.calBaseStat(0);
}

// Also true when there are no heroes at all.
bool areAllDying(const PlayerManager& units) {
    for (int i = 0; i < units.heroCount(); ++i) {
        if (!units.getHero(i)->isDying()) return false;
    }
    return true;
}

// The two shown values are moved along with the HP, or they would still hold the old amount.
void setHp(Player& unit, int hp) {
    unit.set(PLAYER_HP, hp);
    unit.hpShown = unit.hpLag = static_cast<float>(hp);
}

}  // namespace

void InfinityBattleInfo::loadLevelData() {
    const KSExcel table("subway");
    // Clearing first makes resize build new floors, so nothing of an earlier load stays in them.
    levels.clear();
    levels.resize(table.rowCount());
    for (int row = 0; row < table.rowCount(); ++row) {
        INFINITY_LEVELDATA& level = levels[row];
        level.level = table.getInt(row, COLUMN_LEVEL);
        level.singleMonster = table.getInt(row, COLUMN_SINGLE) != 0;
        level.rewards = rewardsInRow(table, row, TEXT_REWARDS, TEXT_AMOUNTS, maxRewards);
        if (table.getCountInString(row, TEXT_REWARDS) > maxRewards) {
            platform::logAssertion("Classes/Game/InfinityBattleInfo", "loadLevelData", __LINE__);
        }
        for (size_t i = 0; i < level.buffs.size(); ++i) loadBuff(table, row, i, level.buffs[i]);
        loadMonsters(table, row, level);
    }
}

const InfinityBattleInfo::INFINITY_LEVELDATA* InfinityBattleInfo::currentLevel() const {
    const bool exists = levelIndex >= 0 && levelIndex < static_cast<int>(levels.size());
    return exists ? &levels[levelIndex] : nullptr;
}

void InfinityBattleInfo::setStage() {
    StageInfo& stage = GameManager::Instance()->stage;
    stage.enemyScale = 1;
    stage.timeLeft = stage.timeLimit = timeLimit;
}

// ---- Units ----

void InfinityBattleInfo::setPanaltyPlayer(Player* unit) {
    const INFINITY_LEVELDATA* const level = currentLevel();
    if (!unit || !level) return;

    // The buff is copied on purpose: the change below would otherwise reach the floor's own data
    // and be taken off again for each further unit.
    for (BuffInfo buff : level->buffs) {
        const int type = buff.get(BUFF_STAT_TYPE);
        if (type == BUFF_NONE) continue;
        // Of critical power a passive skill names the increase alone.
        if (type == BUFF_CRIPOW) buff.add(BUFF_STAT_VALUE, -10000);
        GameManager::Instance()->playerManager->calPassiveSkill(buff, *unit);
    }
}

void InfinityBattleInfo::addPlayer(bool firstWave) {
    // addMonsters uses the current floor without asking again, so it has to be checked here.
    if (!GameManager::Instance()->playerManager || !currentLevel()) return;

    firstWave ? addDeck() : refreshDeck();
    addMonsters();
}

void InfinityBattleInfo::addDeck() {
    PlayerManager& units = *GameManager::Instance()->playerManager;
    // The main hero is already in the field and needs the burden alone; the members are added
    // first. A member that could not be added comes back as null, which setPanaltyPlayer ignores.
    setPanaltyPlayer(units.mainHero);
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) {
        const PlayerInfo* const record = deck.getSlot(slot);
        if (record) setPanaltyPlayer(units.addArmy(*record, {}, false));
    }
}

// The last floor's burden ends with its units' stats; wounds and cooldowns stay.
void InfinityBattleInfo::refreshDeck() {
    PlayerManager& units = *GameManager::Instance()->playerManager;
    for (int i = 0; i < units.heroCount(); ++i) {
        Player* const unit = units.getHero(i);
        const PlayerInfo* const record = deck.findRecord(unit->id());
        if (!record || unit->isDying()) continue;

        // HP and cooldowns are saved before updatePlayer builds the unit anew from its record.
        const int hp = unit->get(PLAYER_HP);
        // Copies just the DelayInfo part of the unit, which is put back the same way below.
        const DelayInfo cooldowns = *unit;
        const bool leads = record == deck.getLeader();
        units.updatePlayer(*record, unit->pos, !leads);
        static_cast<DelayInfo&>(*unit) = cooldowns;
        if (leads) unit->setMotion(MOTION_WALK);
        setPanaltyPlayer(unit);
        // This comes after the burden, which may lower the maximum: a unit with 900 HP and a new
        // maximum of 800 goes on with 800.
        setHp(*unit, std::min(hp, unit->get(PLAYER_MAXHP)));
    }
}

void InfinityBattleInfo::addMonsters() {
    GameManager& game = *GameManager::Instance();
    const INFINITY_LEVELDATA& level = *currentLevel();
    const float scale = KSGraphics::Instance()->aniScale;

    // Sums up the full HP of the monsters that really came, not what hpShare leaves them.
    enemyHp = 0;
    for (const EnemyGroup::Entry& entry : level.monsters.entries) {
        for (int i = 0; i < entry.count; ++i) {
            Player* const monster = game.playerManager->addEnemy(entry.id, level.level, 1, {});
            // Ends this entry alone; the next kind of monster is still tried.
            if (!monster) break;  // no room for more, or no such monster

            // Places the monster 100 to 300 units from the right edge, in steps of 50, so that
            // they don't all stand on one spot.
            monster->pos.x = game.map->mapWidth - (100 + 50 * randomBelow(5)) * scale;
            const int maxHp = monster->get(PLAYER_MAXHP);
            enemyHp += maxHp;
            // Rounded up, since the report of a defeat cuts its percentage.
            setHp(*monster, static_cast<int>((int64_t{maxHp} * hpShare + 99) / 100));
        }
    }
}

// ---- Each frame ----

void InfinityBattleInfo::procWaveData() {
    GameManager& game = *GameManager::Instance();
    if (game.state != BATTLE_RUNNING || !game.playerManager) return;

    const KSGraphics& graphics = *KSGraphics::Instance();
    // The clock follows the battle's speed: at a timeScale of 2 the 60 seconds pass in 30.
    game.stage.timeLeft -= graphics.rawFrameTime * graphics.timeScale;

    // A floor without monsters is a fault of the tables, no victory.
    const INFINITY_LEVELDATA* const level = currentLevel();
    if (!level || level->monsters.count == 0) return game.setState(BATTLE_LOST);

    const PlayerManager& units = *game.playerManager;
    // While a monster is left, the floor can only be lost, by time or by the whole team dying.
    // Once none is left it is won, even if the time ran out in this very frame.
    if (units.enemyCount() > 0) {
        if (game.stage.timeLeft < 0 || areAllDying(units)) game.setState(BATTLE_LOST);
        return;
    }

    // A confused hero would turn against the others on the next floor.
    for (int i = 0; i < units.heroCount(); ++i) {
        Player* const hero = units.getHero(i);
        // It has to die before the state changes, since refreshDeck passes over dying units and so
        // won't renew it.
        if (!hero->isDying() && hero->hasBuff(BUFF_CONFUSE)) hero->setMotion(MOTION_DIE);
    }
    game.setState(BATTLE_WON);
}
