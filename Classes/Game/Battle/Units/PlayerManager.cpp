#include "Classes/Game/Battle/Units/PlayerManager.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Field/MapManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"

namespace {

const MapManager& map() { return *GameManager::Instance()->map; }
const StageInfo& stage() { return GameManager::Instance()->stage; }
float scaled(float virtualPixels) { return virtualPixels * KSGraphics::Instance()->aniScale; }

bool fillRecord(PlayerInfo& record, int id, int level, float factor) {
    constexpr int idColumn = 1;
    if (GameManager::getData(id, idColumn) != id) return false;

    record.set(PLAYER_ID, id);
    record.set(PLAYER_KIND, GameManager::getDataKind(id));
    record.set(PLAYER_LEVEL, level);
    record.calBaseStat(factor);
    return true;
}

void setSide(Player& unit, bool enemySide) {
    unit.enemySide = enemySide;
    unit.facingFlipped = enemySide;
    unit.knockDirection = enemySide;
    unit.shotDirection = false;
}

bool isOpen(const SkillInfo& skill) { return !skill.isEmpty() && skill.canUse(); }

// The record may be gone before the unit.
void copySkill(Player& unit, const PlayerInfo& record, int skill) {
    unit.skills[skill].paste(record.skills[skill]);
    unit.skills[skill].owner = nullptr;
}

void setHeroSkills(Player& unit, const PlayerInfo& record) {
    float reduction = 0;
    for (int passive = 3; passive < 6; ++passive) {
        copySkill(unit, record, passive);
        const SkillInfo& skill = unit.skills[passive];
        if (!isOpen(skill)) continue;
        for (int i = 0; i < 2; ++i) {
            const BuffInfo& buff = skill.buffs[i];
            if (buff.get(BUFF_STAT_TYPE) == BUFF_DE_COOLTIME) reduction = buff.get(BUFF_STAT_VALUE) / 1000.0f;
        }
    }

    for (int active = 0; active < 3; ++active) {
        copySkill(unit, record, active);
        SkillInfo& skill = unit.skills[active];
        skill.cooldown = skill.cooldownStart = std::max(skill.cooldownStart - reduction, 0.0f);
        // A hero that the player leads waits for his buttons instead.
        const bool byItself = unit.autoAdvance && isOpen(skill);
        unit.setDelay(UNIT_TIMER_SKILL1 + active, byItself ? skill.cooldownStart : 0, byItself);
    }
}

void setArmySkills(Player& unit, const PlayerInfo& record) {
    const int type = unit.get(PLAYER_SUBTYPE);
    if (type == UNIT_TYPE_HERO) {
        for (const int passive : {3, 4}) copySkill(unit, record, passive);
    }
    // A hero's skills come beside his attacks; the first one of the others is their second attack.
    const int firstTimer = type == UNIT_TYPE_HERO ? UNIT_TIMER_SKILL1 : UNIT_TIMER_ATTACK2;
    const int skills = type == UNIT_TYPE_SOLDIER ? 1 : 2;
    for (int skill = 0; skill < skills; ++skill) {
        if (!isOpen(record.skills[skill])) continue;
        copySkill(unit, record, skill);
        unit.setDelay(firstTimer + skill, unit.skills[skill].cooldownStart, true);
    }
}

// Whose passive skills work in the battle; null for the prologue and the guild's boss.
const NormalBattleInfo* deckOfBattle() {
    const UserDataManager& account = *UserDataManager::Instance();
    switch (stage().type) {
        case BATTLE_STAGE: return &account.stageDeck;
        case BATTLE_HERO: return &account.heroBattle.deck;
        case BATTLE_WORLD_BOSS: return &account.worldBoss.deck;
        case BATTLE_BOSS_DUNGEON: return &account.bossDungeon.deck;
        case BATTLE_CAMP: return &account.campBattle.deck;
        case BATTLE_WARIGARI: return &account.warigari.deck;
        case BATTLE_INFINITY: return &account.infinity.deck;
        case BATTLE_GUILD_DUNGEON: return &account.guildDungeon.deck;
        default: return nullptr;
    }
}

const ClientUserInfo* opponentOfBattle() {
    const UserDataManager& account = *UserDataManager::Instance();
    if (stage().type == BATTLE_HERO) return &account.heroBattle.opponent;
    if (stage().type == BATTLE_CAMP) return account.campBattle.opponent.get();
    return nullptr;
}

// ---- Buildings and other things that stand on the field ----

struct Structure {
    int id;
    eMotion motion = MOTION_IDLE;
    // From its side's end of the map and from the ground's centre, in virtual pixels. Those
    // without a place of their own are moved by who adds them.
    Vec2 place = {};
    float scale = 1;
    bool invisible = false;
};

constexpr Structure structures[] = {
    {OBJECT_RESCUE_BOOTH},
    {1602, MOTION_GEN},
    {OBJECT_WARIGARI_BOOTH},
    {OBJECT_OWN_BASE, MOTION_GEN, {20, -120}},
    {OBJECT_BASE_WALL1, MOTION_WALK, {950, 60}},
    {OBJECT_BASE_WALL2, MOTION_WALK, {850, -60}},
    {6004, MOTION_WALK, {}, 0.8f},
    {6005, MOTION_WALK, {}, 0.8f},
    {OBJECT_ARTILLERY, MOTION_WALK, {150, 160}},
    {6008},
    {6009, MOTION_IDLE, {}, 1, true},
    {6010, MOTION_IDLE, {}, 1, true},
    {OBJECT_ZOMBIE_WALL, MOTION_IDLE, {}, 1, true},
    {OBJECT_ZOMBIE_BASE, MOTION_WALK, {0, -100}, 1.1f},
};

}  // namespace

Player* PlayerManager::takePlace() {
    const auto place = std::ranges::find_if(units, [](const auto& unit) { return !unit; });
    if (place == units.end()) return nullptr;

    *place = std::make_unique<Player>();
    return place->get();
}

float PlayerManager::getGenPosY() {
    const float laneWidth = (map().laneBottom - map().laneTop) * 0.5f / 3;
    const float offset = laneWidth * (randomIndex(3) + 1);
    return map().groundCentre + (++genPosCount % 2 ? offset : -offset);
}

// ---- The player's side, and opponents with such decks ----

Player* PlayerManager::addHero(const PlayerInfo& record, Position position, bool autoPlay, bool enemySide) {
    Player* const unit = takePlace();
    if (!unit) return nullptr;

    const float entry = enemySide ? map().mapWidth : scaled(300);
    if (!position) position = Vec2{entry, autoPlay ? getGenPosY() : map().groundCentre};
    setHero(*unit, record, *position, autoPlay, enemySide);
    return unit;
}

void PlayerManager::setHero(Player& unit, const PlayerInfo& record, Vec2 position, bool autoPlay,
                            bool enemySide) {
    unit.init(record, position);
    unit.setMotion(MOTION_GEN);
    setSide(unit, enemySide);
    unit.knockable = false;
    unit.autoAdvance = autoPlay;
    if (!autoPlay) mainHero = &unit;
    setHeroSkills(unit, record);
    calHeroPassiveStat(unit);
}

Player* PlayerManager::addArmy(const PlayerInfo& record, Position position, bool enemySide) {
    Player* const unit = takePlace();
    if (!unit) return nullptr;

    if (!position) position = Vec2{enemySide ? map().mapWidth : 0, getGenPosY()};
    setArmy(*unit, record, *position, enemySide);
    return unit;
}

void PlayerManager::setArmy(Player& unit, const PlayerInfo& record, Vec2 position, bool enemySide) {
    unit.init(record, position);
    unit.setMotion(MOTION_WALK);
    setSide(unit, enemySide);
    unit.autoAdvance = true;

    const int type = unit.get(PLAYER_SUBTYPE);
    if (type != UNIT_TYPE_HERO && type != UNIT_TYPE_SOLDIER) {
        unit.shotDirection = true;
        unit.facingFlipped = !enemySide;
        unit.set(PLAYER_KIND, KIND_ZOMBIE);
    }
    setArmySkills(unit, record);
    calHeroPassiveStat(unit);
}

Player* PlayerManager::updatePlayer(const PlayerInfo& record, Vec2 position, bool autoPlay) {
    const int id = record.get(PLAYER_ID);
    const auto unit =
        std::ranges::find_if(units, [id](const auto& other) { return other && other->get(PLAYER_ID) == id; });
    if (unit == units.end()) return nullptr;

    if (record.get(PLAYER_KIND) == KIND_HERO) {
        setHero(**unit, record, position, autoPlay, false);
    } else {
        setArmy(**unit, record, position, false);
    }
    return unit->get();
}

// ---- Enemies and structures ----

Player* PlayerManager::addEnemy(int id, int level, float factor, Position position) {
    constexpr int classColumn = 5;
    constexpr int bossClass = 3;
    constexpr int heroClass = 4;

    PlayerInfo record;
    if (GameManager::getDataKind(id) != KIND_ZOMBIE || !fillRecord(record, id, level, factor)) return nullptr;
    Player* const unit = takePlace();
    if (!unit) return nullptr;

    if (!position) position = Vec2{map().mapWidth - (enemyBase ? scaled(50) : 0), getGenPosY()};
    unit->init(record, *position);
    unit->setMotion(MOTION_WALK);
    setSide(*unit, true);
    const int zombieClass = GameManager::getData(id, classColumn);
    const bool heroLike = zombieClass == heroClass;
    unit->facingFlipped = heroLike;
    unit->shotDirection = !heroLike;
    unit->autoAdvance = heroLike;
    if (zombieClass == bossClass) unit->pos.y = map().groundCentre;
    for (int skill = 0; skill < 4; ++skill) copySkill(*unit, record, skill);
    calHeroPassiveStat(*unit);
    return unit;
}

Player* PlayerManager::addBarricade(int id, int level, bool enemySide) {
    if (id == OBJECT_ARTILLERY && stage().type == BATTLE_CAMP) return nullptr;
    const auto structure = std::ranges::find(structures, id, &Structure::id);
    PlayerInfo record;
    if (structure == std::end(structures) || !fillRecord(record, id, level, 1)) return nullptr;
    Player* const unit = takePlace();
    if (!unit) return nullptr;

    const bool isBooth = id == OBJECT_RESCUE_BOOTH || id == OBJECT_WARIGARI_BOOTH;
    const bool isOpponents = id == OBJECT_ZOMBIE_BASE || (enemySide && !isBooth);
    // The player escapes toward his base, which then stands at the far end.
    const bool isBasePart = id >= OBJECT_OWN_BASE && id <= OBJECT_ARTILLERY;
    const bool atFarEnd = isOpponents || (isBasePart && stage().isMode(STAGE_MODE_ESCAPE));
    const float x = scaled(structure->place.x);
    unit->init(record, {atFarEnd ? map().mapWidth - x : x, map().groundCentre + scaled(structure->place.y)});
    unit->setMotion(structure->motion);
    setSide(*unit, isOpponents);
    unit->facingFlipped = atFarEnd;
    unit->knockable = false;
    unit->invisible = structure->invisible;
    unit->unitScale *= structure->scale;

    if (isBooth) unit->pos = {map().mapWidth / 2, map().laneTop + scaled(20) * randomIndex(3)};
    if (id == OBJECT_ZOMBIE_BASE) {
        unit->facingFlipped = false;
        unit->shotDirection = true;
    }
    if (id == OBJECT_ZOMBIE_BASE || id == OBJECT_OWN_BASE) {
        (isOpponents ? enemyBase : myBase) = unit;
        unit->hpBarShown = !isOpponents;
    }
    calHeroPassiveStat(*unit);
    return unit;
}

// ---- Lists ----

void PlayerManager::calDrawOrder() {
    drawList.clear();
    enemies.clear();
    heroes.clear();
    for (std::unique_ptr<Player>& unit : units) {
        if (!unit) continue;
        if (unit->removed) {
            forget(unit.get());
            unit.reset();
            continue;
        }
        drawList.push_back(unit.get());
        if (!unit->invisible) (unit->enemySide ? enemies : heroes).push_back(unit.get());
    }
    sortSides();
    std::ranges::stable_sort(drawList, {}, [](const Player* unit) { return static_cast<int>(unit->pos.y); });
}

void PlayerManager::sortSides() {
    const auto x = [](const Player* unit) { return unit->pos.x; };
    std::ranges::stable_sort(heroes, std::greater(), x);
    if (stage().type != BATTLE_WARIGARI) {
        std::ranges::stable_sort(enemies, {}, x);
    } else if (mainHero && mainHero->facingFlipped) {  // there they come from both sides
        std::ranges::stable_sort(enemies, std::greater(), x);
    } else if (mainHero) {
        std::ranges::stable_sort(enemies, {}, x);
    }
}

void PlayerManager::forget(const Player* unit) {
    for (Player** special : {&mainHero, &enemyBase, &myBase, &boss, &targetUnit, &chaseTarget, &cannon}) {
        if (*special == unit) *special = nullptr;
    }

    UserDataManager* const account = UserDataManager::Instance();
    if (account->campBattle.opponentHero == unit) account->campBattle.opponentHero = nullptr;
    for (Player*& opponent : account->heroBattle.opponentUnits) {
        if (opponent == unit) opponent = nullptr;
    }
}

// ---- Passive skills ----

void PlayerManager::calPassiveSkill(const BuffInfo& buff, Player& unit) {
    const int maxHp = unit.get(PLAYER_MAXHP);
    calPassiveSkillStat(buff, unit);
    unit.setStatFactors();
    if (unit.get(PLAYER_MAXHP) != maxHp) unit.initHPGauge();
}

void PlayerManager::calPassiveStat(const PlayerInfo& owner, bool ownerOnEnemySide, Player& unit) {
    const int target = ownerOnEnemySide == unit.enemySide ? BUFF_TARGET_OWN_SIDE : BUFF_TARGET_OTHER_SIDE;
    for (int passive = 3; passive < 6; ++passive) {
        const SkillInfo& skill = owner.skills[passive];
        if (!isOpen(skill)) continue;
        for (int i = 0; i < 2; ++i) {
            if (skill.buffs[i].get(BUFF_STAT_TARGET) == target) calPassiveSkill(skill.buffs[i], unit);
        }
    }
}

void PlayerManager::calHeroPassiveStat(Player& unit) {
    if (const NormalBattleInfo* const deck = deckOfBattle()) {
        for (int slot = 0; slot <= NormalBattleInfo::members; ++slot) {
            if (const PlayerInfo* const member = deck->getSlot(slot)) calPassiveStat(*member, false, unit);
        }
    }
    if (const ClientUserInfo* const opponent = opponentOfBattle()) {
        for (const auto& member : opponent->members) calPassiveStat(*member, true, unit);
    }
}
