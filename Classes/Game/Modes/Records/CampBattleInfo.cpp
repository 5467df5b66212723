/*
 * Sets up a camp battle and plays the opponent's side of it. setInfo turns the opponent's record
 * into a stage, base records, factors and deploy slots; procBattle then runs each frame, first
 * adding income to the storage, then placing the first units once, then handling the hero and the
 * slots. The slots pay from the storage, so income sets the pace of the enemy's units. Ranking
 * entries and the history of attacks on the own camp are read from packets here as well.
 */
#include "Classes/Game/Modes/Records/CampBattleInfo.h"

#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "net/transport/BInPacket.h"

namespace {

constexpr size_t maxHistory = 15;
constexpr int incomeTimerIndex = 0;
constexpr int income = 3;  // a tick

// Columns of "camp_battle": times in ms.
enum Column {
    COLUMN_MAP = 2,  // -1 for any
    COLUMN_TIME_LIMIT = 3,
    COLUMN_MAP_WIDTH = 4,
    COLUMN_HERO_DELAY = 5,
    COLUMN_HERO_RETURN = 6,
};

int randomMap() {
    constexpr int maps[] = {1, 2, 3, 4, 5, 7, 8, 9};
    return maps[randomBelow(std::size(maps))];
}

// Makes one record for each id from firstId on. Objects of level 0 get one too, marked as not
// owned, so that a record's index stays id - firstId, which setBase relies on.
std::vector<std::unique_ptr<PlayerInfo>> recordsOf(const ClientUserInfoEx& user, int firstId, int count,
                                                   eDataKind kind) {
    std::vector<std::unique_ptr<PlayerInfo>> records;
    for (int id = firstId; id < firstId + count; ++id) {
        PlayerInfo& record = *records.emplace_back(std::make_unique<PlayerInfo>());
        const int level = user.objectLevel(id);
        record.set(PLAYER_ID, id);
        record.set(PLAYER_KIND, kind);
        record.set(PLAYER_LEVEL, level);
        record.set(PLAYER_OWNED, level != 0);
        record.calBaseStat(1);
    }
    return records;
}

}  // namespace

void CampBattleRankerInfo::Decode(BInPacket& packet) {
    rank = packet.Get<uint32_t>();
    value1 = packet.Get<int16_t>();
    value2 = packet.Get<int16_t>();
    user.Decode(packet);
}

// One timer is enough, the one at incomeTimerIndex.
CampBattleInfo::CampBattleInfo() { incomeTimer.setDelayInfo(1); }

void CampBattleInfo::release() {
    history.clear();
    rankers.clear();
    opponentUnits.clear();
    opponentBuildings.clear();
    opponent.reset();
    resetInfo();
}

// Fresh slots have the id -1, which procSlots takes as empty. The hero's pointer is dropped, not
// deleted: the unit came from the PlayerManager.
void CampBattleInfo::resetInfo() {
    opponentHero = nullptr;
    slots = {};
}

void CampBattleInfo::setHistoryForNet(BInPacket& packet) {
    // Making room first keeps the list at 15 at most: the 16th entry pushes out the oldest.
    if (history.size() >= maxHistory) history.pop_front();

    CampBattleHistory& entry = history.emplace_back();
    entry.time = app::ULL2FT(packet.Get<uint64_t>());
    entry.userId = packet.Get<uint64_t>();
    entry.value = packet.Get<uint32_t>();
    entry.name = packet.GetString();
    entry.won = packet.Get<uint8_t>() == 1;
    // The packet carries the gains after a victory alone. Reading them in the other case would
    // take bytes that belong to what follows.
    if (!entry.won) return;
    entry.gain1 = packet.Get<uint32_t>();
    entry.gain2 = packet.Get<uint32_t>();
}

// ---- Before the battle ----

void CampBattleInfo::setInfo() {
    if (!opponent) return;

    const KSExcel table("camp_battle");
    setStage(table);
    resetInfo();
    setBase();
    // This needs the cooldown and cost factors that setBase has just worked out.
    setSlots();
    GameManager::Instance()->setStorage();

    // heroTimer counts down while heroPeriod keeps the full length of the same wait. The table has
    // ms, the battle seconds: 5000 becomes 5.
    heroTimer = heroPeriod = table.getInt(0, COLUMN_HERO_DELAY) / 1000.0f;
    heroReturnDelay = table.getInt(0, COLUMN_HERO_RETURN) / 1000.0f;
    heroPresent = started = false;
}

void CampBattleInfo::setStage(const KSExcel& table) {
    StageInfo& stage = GameManager::Instance()->stage;
    stage.reset();
    stage.type = BATTLE_CAMP;
    stage.mode = STAGE_MODE_NONE;
    stage.timeLeft = stage.timeLimit = table.getInt(0, COLUMN_TIME_LIMIT) / 1000.0f;
    stage.enemyScale = 1;
    stage.set(STAGE_INFO_ENEMY_LEVEL, opponent->level);
    const int map = table.getInt(0, COLUMN_MAP);
    stage.map = static_cast<int8_t>(map == -1 ? randomMap() : map);
    stage.mapWidth = table.getInt(0, COLUMN_MAP_WIDTH) * KSGraphics::Instance()->aniScale;

    // Its deploy slots give the enemies.
    StageInfo::Generator& wave = stage.baseWaves[0];
    wave.active = true;
    wave.countdown = 0.2f;
    wave.roundPause = 0.5f;
    wave.spawnInterval = 1;
}

void CampBattleInfo::setBase() {
    opponentUnits = recordsOf(*opponent, OBJECT_OWN_BASE, DesignTables::table(TABLE_BASE_UNIT).rowCount(),
                              KIND_BASE_UNIT);
    opponentBuildings = recordsOf(*opponent, FIRST_BASE_BUILDING,
                                  DesignTables::table(TABLE_UPGRADE_BASE).rowCount(), KIND_BASE_BUILDING);

    // The production of one of the opponent's buildings, or the given default when the upgrade
    // table has no row for it.
    const auto production = [this](int building, int missing) {
        const size_t index = building - FIRST_BASE_BUILDING;
        return index < opponentBuildings.size() ? opponentBuildings[index]->get(PLAYER_PRODUCTION) : missing;
    };
    storage = 0;
    storageMax = static_cast<float>(std::max(production(BUILDING_STORAGE, 0), 0));
    // The income building's production is the time between two ticks in ms, so a smaller value
    // pays more often.
    incomeTimer.setDelay(incomeTimerIndex, production(BUILDING_INCOME, 0) / 1000.0f, true);
    // Both factors are in ten-thousandths: 8000 gives 0.8, and a missing building gives 1, which
    // changes nothing.
    cooldownFactor = production(BUILDING_COOLDOWN, 10000) / 10000.0f;
    costFactor = production(BUILDING_COST, 10000) / 10000.0f;
}

void CampBattleInfo::setSlots() {
    cursor = 0;
    for (size_t i = 0; i < slots.size(); ++i) {
        // Member 0 is the leader, who comes through addHero, so slot 0 belongs to member 1.
        const PlayerInfo* const member = opponent->member(i + 1);
        if (!member || member->get(PLAYER_ID) <= 0) continue;

        DeploySlot& slot = slots[i];
        slot.id = member->get(PLAYER_ID);
        slot.face = member->get(PLAYER_FACE);
        slot.squadSize = member->get(PLAYER_KIND) == KIND_HERO ? 1 : member->get(PLAYER_SQUAD_SIZE);
        // A member with 12000 ms and a factor of 0.8 waits 9.6 seconds. The slot starts with the
        // whole wait before it, since placeFirstUnits brings its first unit without one.
        slot.cooldown = slot.cooldownLeft = member->get(PLAYER_SUMMON_COOLDOWN) / 1000.0f * cooldownFactor;
        slot.cost = member->get(PLAYER_COST) * costFactor;
    }
}

// ---- The opponent's side, each frame ----

void CampBattleInfo::procBattle() {
    const GameManager& game = *GameManager::Instance();
    // Outside a running battle nothing moves, neither income nor cooldowns.
    if (game.state != BATTLE_RUNNING || !game.playerManager || !opponent) return;

    if (incomeTimer.delayProc(incomeTimerIndex)) {
        addStorage(income);
        incomeTimer.resetDelay(incomeTimerIndex);
    }
    if (!started) placeFirstUnits();
    procHero();
    procSlots();
}

// What goes beyond the storage's size is lost: 9 of 10 and an income of 3 make 10.
void CampBattleInfo::addStorage(int amount) { storage = std::clamp(storage + amount, 0.0f, storageMax); }

// Opens the battle for both sides. The opponent's slots deploy once without paying and without
// moving the cursor, then the player's own deck joins. The HUD counts deck places from 0, hence
// slot - 1, and marks a place only if its unit was really added.
void CampBattleInfo::placeFirstUnits() {
    started = true;
    for (size_t i = 0; i < slots.size(); ++i) deploy(i);

    PlayerManager& units = *GameManager::Instance()->playerManager;
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) {
        const PlayerInfo* const record = deck.getSlot(slot);
        if (record && units.addArmy(*record, {}, false)) InGameUI::Instance()->setDeployed(slot - 1);
    }
}

void CampBattleInfo::procHero() {
    heroTimer -= KSGraphics::Instance()->frameTime;
    if (!heroPresent) {
        if (heroTimer < 0) addHero();
    } else if (!opponentHero || opponentHero->isDying()) {
        opponentHero = nullptr;
        heroPresent = false;
        heroTimer = heroPeriod = heroReturnDelay;
    }
}

void CampBattleInfo::addHero() {
    // Set before the attempt, so that procHero handles a failure like a death.
    heroPresent = true;
    const PlayerInfo* const leader = opponent->member(0);
    if (!leader) return;

    opponentHero = GameManager::Instance()->playerManager->addHero(*leader, {}, true, true);
    if (!opponentHero) return;
    opponentHero->setMotion(MOTION_WALK);
    leader->playEffect();
}

// The slots take turns. One that can't pay yet keeps the others waiting.
void CampBattleInfo::procSlots() {
    // With 12 in store and slots costing 10 and 5, the first deploys and leaves 2; the second then
    // holds the turn until income brings 5. Cooldowns run in all slots, whoever's turn it is, but
    // a slot still cooling down on its turn blocks the others too.
    const int count = static_cast<int>(slots.size());
    for (int i = 0; i < count; ++i) {
        DeploySlot& slot = slots[i];
        const bool isNext = i == cursor;
        if (slot.id == -1) {
            if (isNext) cursor = (i + 1) % count;
        } else if (slot.cooldownLeft > 0) {
            slot.cooldownLeft = std::max(slot.cooldownLeft - KSGraphics::Instance()->frameTime, 0.0f);
        } else if (isNext && slot.cost <= storage) {
            // Moving the cursor inside the loop lets the next slot deploy in the same frame if it
            // can pay. After the last slot the turn goes back to 0, which is looked at again in
            // the next frame.
            cursor = (i + 1) % count;
            storage -= slot.cost;
            slot.cooldownLeft = slot.cooldown;
            slot.deployed = 0;
            deploy(i);
        }
    }
}

void CampBattleInfo::deploy(int index) {
    const int id = slots[index].id;
    const PlayerInfo* const member = opponent->member(index + 1);
    // The slot was filled from this member; if the two no longer agree, nothing is deployed.
    if (!member || member->get(PLAYER_ID) != id) return;

    PlayerManager& units = *GameManager::Instance()->playerManager;
    const bool isHero = member->get(PLAYER_KIND) == KIND_HERO;
    // A hero is unique: while one with this id is among the enemies, no second one joins. Squads
    // have no such limit.
    for (int i = 0; isHero && i < units.enemyCount(); ++i) {
        if (units.getEnemy(i)->get(PLAYER_ID) == id) return;
    }

    Player* const unit = isHero ? units.addHero(*member, {}, true, true) : units.addArmy(*member, {}, true);
    if (unit) member->playEffect();
}
