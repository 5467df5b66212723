/*
 * Spawns enemies by id. addEnemy checks the id, picks the class of object, scales the record's
 * stats and sets the unit up, then lets the id decide how it enters and which attacks it has. The
 * general values come first, because setEntrance overrides some of them, such as position, side
 * and visibility. Ambushers choose their x from an escorted unit, the leading hero or the camera,
 * and pass it through onField.
 */
#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerBossMetroEscape.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerBossTruck.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerDropStone.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerFanZombie.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerGuildBoss.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerInfectionPerson.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPierrot.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerSubZombieGate.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombie65.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombieTanker.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSRandomUtility.h"

using namespace UnitSetup;
using Battle::scaled;

namespace {

constexpr int classColumn = 5;
// Values of classColumn that addEnemy treats apart: a boss is moved to the centre line, and a
// hero-like zombie becomes a PlayerHero with a hero's attacks.
enum ZombieClass { CLASS_BOSS = 3, CLASS_HERO_LIKE = 4 };

constexpr int zombieAttacks = 4;  // two attacks and two skills, each with a cooldown and a skill

constexpr int secondDigger = 10125;
constexpr int risingZombie = 10127;
constexpr int singleAttacker = 10054;
constexpr int standingBossTruck = 12001;  // the others drive in
constexpr std::array bossTrucks = {11002, 11011, 11020, standingBossTruck, 16001};
constexpr std::array tirelessZombies = {10128, 10129, 10130};
constexpr std::array openersWithSkill2 = {11004, 11012, 13004};
// These also go into enemyWalls, where they block the player's side.
constexpr std::array blockers = {10034, int{ZOMBIE_TANKER1}, int{ZOMBIE_TANKER2}, 10087, int{ZOMBIE_FAN}};

bool isAmong(int id, std::span<const int> ids) { return std::ranges::find(ids, id) != ids.end(); }

std::unique_ptr<Player> makeTruck(int level) {
    constexpr int fewestUnloaded = 5;
    constexpr int mostUnloaded = 7;

    auto truck = std::make_unique<PlayerTruck>();
    // Whole tens of the level count: level 9 unloads 5, level 10 unloads 6, and from level 20 on
    // it stays at 7.
    truck->unloadCount = std::min(level / 10 + fewestUnloaded, mostUnloaded);
    return truck;
}

// None for a plain unit.
std::unique_ptr<Player> makeZombie(int id, int level) {
    // The two lists are checked before the switch, so an id in them never reaches it.
    if (isAmong(id, bossTrucks)) return std::make_unique<PlayerBossTruck>();
    if (isAmong(id, tirelessZombies)) return std::make_unique<PlayerZombie65>();
    switch (id) {
        case ZOMBIE_TRUCK: return makeTruck(level);
        case ZOMBIE_INFECTED1:
        case ZOMBIE_INFECTED2: return std::make_unique<PlayerInfectionPerson>();
        case ZOMBIE_TANKER1:
        case ZOMBIE_TANKER2: return std::make_unique<PlayerZombieTanker>();
        case ZOMBIE_FAN: return std::make_unique<PlayerFanZombie>();
        case ZOMBIE_PIERROT: return std::make_unique<PlayerPierrot>();
        case ZOMBIE_DROP_STONE: return std::make_unique<PlayerDropStone>();
        case ZOMBIE_TRAIN: return std::make_unique<PlayerBossMetroEscape>();
        case OBJECT_ZOMBIE_GATE: return std::make_unique<PlayerSubZombieGate>();
        case OBJECT_EVENT_GATE: return std::make_unique<PlayerEventZombieGate>();
        case ZOMBIE_GUILD_BOSS: return std::make_unique<PlayerGuildBoss>();
        default: return nullptr;
    }
}

// ---- Attacks ----

void bindHeroLikeAttacks(PlayerHero& zombie) {
    bindAttack1(zombie, HeroRow::ATTACK_1);
    bindAttack2(zombie, HeroRow::ATTACK_2);
    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill) bindSkill(zombie, skill);
    // A zombie's record has its attacks in skills 0 and 1 and its real skills in 2 and 3. The
    // first two skill slots therefore point to 2 and 3, and the third borrows the second attack's.
    zombie.skillTable = {&zombie.skills[2], &zombie.skills[3], &zombie.skills[1]};
    // setAttacks starts four timers, which leaves this one out, so it is cleared here.
    zombie.setDelay(UNIT_TIMER_SKILL3, 0, false);
}

void bindAttacks(Player& zombie) {
    switch (zombie.id()) {
        case singleAttacker:
            bindAttack1(zombie, UnitRow::ATTACK_1);
            // A null area marks the attack that this zombie lacks; the heavy bomber below lacks
            // the other one.
            zombie.areas[AREA_ATTACK_2] = nullptr;
            break;
        case ZOMBIE_HEAVY_BOMBER:
            bindAttack2(zombie, UnitRow::ZOMBIE_ATTACK_2);
            zombie.areas[AREA_ATTACK_1] = nullptr;
            break;
        case ZOMBIE_GUILD_BOSS: break;  // it binds each attack as that starts
        default:
            bindAttack1(zombie, UnitRow::ATTACK_1);
            bindAttack2(zombie, UnitRow::ZOMBIE_ATTACK_2);
            for (const int skill : {0, 1}) bindSkill(zombie, skill);
    }
}

void setAttacks(Player& zombie, const PlayerInfo& record) {
    auto* const heroLike = dynamic_cast<PlayerHero*>(&zombie);
    // The cast relies on addEnemy having made a PlayerHero for the hero-like class.
    heroLike ? bindHeroLikeAttacks(*heroLike) : bindAttacks(zombie);
    for (int attack = 0; attack < zombieAttacks; ++attack) {
        copySkill(zombie, record, attack);
        // The four cooldowns lie side by side in the record, in the order of the timers and in
        // milliseconds: 2500 at index 2 makes the first skill wait 2.5 seconds.
        zombie.setDelay(UNIT_TIMER_ATTACK1 + attack, record.get(PLAYER_COOLDOWN + attack) / 1000.0f, true);
    }
    // Has to follow the loop, which has just started the full wait. These open with their second
    // skill.
    if (!heroLike && isAmong(zombie.id(), openersWithSkill2)) zombie.setDelayLeft(UNIT_TIMER_SKILL2, 0);
}

// ---- Entrances in the middle of the field ----

float screenWidth() { return KSGraphics::Instance()->screenWidth; }

// There may be no leading hero, for instance once he has been reaped, and then the camera stands
// in.
float heroOrCameraX() {
    const Player* const hero = Battle::units().mainHero;
    return hero ? hero->pos.x : Battle::map().cameraPos.x;
}

// Those whom the player escorts draw ambushes first.
float ambushX(float withoutEscorts) {
    const std::vector<Player*>& escorts = Battle::units().escortList;
    // With several escorts, one is picked at random for each ambush.
    return escorts.empty() ? withoutEscorts : escorts[randomBelow(static_cast<int>(escorts.size()))]->pos.x;
}

void digOut(Player& zombie) {
    const float from = ambushX(heroOrCameraX());
    // One or two sixths of a screen to the right: 200 or 400 on a screen 1200 wide.
    zombie.pos.x = Battle::units().onField(from + screenWidth() / 6 * (randomBelow(2) + 1));
    zombie.setMotion(MOTION_GEN_UNDERGROUND);
}

void dropFromTheAir(Player& zombie) {
    // Starting half a screen behind the hero spreads the landings around him. On a screen 1000
    // wide with the hero at 3000, from is 2500 and the landing lies between 2700 and 3500. An
    // escort's x is used without that shift, so there the landing is always to its right.
    const float from = ambushX(heroOrCameraX() - screenWidth() / (Battle::units().mainHero ? 2 : 4));
    zombie.pos.x = Battle::units().onField(from + screenWidth() / 5 * (randomBelow(5) + 1));
    zombie.setMotion(MOTION_GEN_AIRBORNE);
    // One screen height above the lane that initUnit has already put it on.
    zombie.savedY = zombie.pos.y - KSGraphics::Instance()->screenHeight;
}

void dive(Player& zombie) {
    // 0, 250, 500 or 750 before scaling, to either side.
    const float distance = scaled(250) * randomBelow(4);
    zombie.pos.x = Battle::units().onField(heroOrCameraX() + (randomBelow(2) > 0 ? distance : -distance));
    zombie.setMotion(MOTION_GEN_AIRBORNE);
    // Keeps it out of the lists by side, since calDrawOrder skips invisible units there.
    zombie.invisible = true;
}

// Most just walk in.
void setEntrance(Player& zombie) {
    constexpr Vec2 offTheMap = {10000, -10000};

    const MapManager& map = Battle::map();
    const int id = zombie.id();
    zombie.setMotion(MOTION_WALK);
    // Replaces even a position that the caller gave, as do several cases below.
    if (isAmong(id, bossTrucks) && id != standingBossTruck)
        zombie.pos = {map.mapWidth + scaled(100), map.groundCentre};

    switch (id) {
        case ZOMBIE_DIGGER:
        case secondDigger: return digOut(zombie);
        case ZOMBIE_AIRBORNE: return dropFromTheAir(zombie);
        case ZOMBIE_DIVER: return dive(zombie);
        case risingZombie:
        case ZOMBIE_DROP_STONE: return zombie.setMotion(MOTION_GEN);
        case ZOMBIE_ON_SCREEN: zombie.pos = offTheMap; return zombie.setMotion(MOTION_GEN_ON_SCREEN);
        case ZOMBIE_TRUCK: zombie.pos = {map.cameraPos.x + screenWidth(), map.groundCentre}; break;
        // Overrides the false that addEnemy wrote, one reason why the entrance comes after the
        // flags.
        case ZOMBIE_TRAIN: zombie.removing = Battle::stage().isMode(STAGE_MODE_ESCAPE); break;
        case ZOMBIE_INFECTED1:
        case ZOMBIE_INFECTED2:  // not turned yet, and nobody's target
            zombie.enemySide = false;
            zombie.invisible = true;
            zombie.set(PLAYER_COSTUME, randomBelow(2));
            break;
    }
}

}  // namespace

Player* PlayerManager::addEnemy(int id, int level, float factor, Position position) {
    PlayerInfo record;
    // Both checks come before a place is taken, so a wrong id uses none up.
    if (DesignTables::getDataKind(id) != KIND_ZOMBIE || !nameRecord(record, id, KIND_ZOMBIE, level))
        return nullptr;
    const int zombieClass = DesignTables::getData(id, classColumn);
    const bool heroLike = zombieClass == CLASS_HERO_LIKE;
    Player* const zombie = heroLike ? takePlace<PlayerHero>() : takePlace(makeZombie(id, level));
    if (!zombie) return nullptr;

    // Must precede initUnit, which sets the unit up from this record.
    record.calBaseStat(factor);
    // enemyEntry runs just for a missing position, so a given one uses up no lane.
    initUnit(*zombie, record, position ? *position : enemyEntry());
    setSide(*zombie, true, heroLike ? Drawn::FacingRight : Drawn::FacingLeft);
    zombie->removing = false;
    zombie->knockable = true;
    zombie->autoAdvance = heroLike;
    zombie->captionOff = !heroLike;
    setEntrance(*zombie);
    setAttacks(*zombie, record);
    // After setEntrance, so that a boss ends on the centre line however it came in.
    if (zombieClass == CLASS_BOSS) zombie->pos.y = Battle::map().groundCentre;

    calHeroPassiveStat(*zombie);
    if (Battle::manager().state == BATTLE_RUNNING) record.playEffect();
    // The pointer stays there until checkTarget erases it when the unit is reaped.
    if (isAmong(id, blockers)) enemyWalls.push_back(zombie);
    return zombie;
}

Player* PlayerManager::addStageEnemy(int id, Position position) {
    const StageInfo& stage = Battle::stage();
    return addEnemy(id, stage.get(STAGE_INFO_ENEMY_LEVEL), stage.enemyScale, position);
}

Vec2 PlayerManager::enemyEntry() {
    // With the base standing, they start a little in front of the map's end. An open sub gate
    // takes precedence over both.
    const float farEnd = Battle::map().mapWidth - (enemyBase ? scaled(50) : 0);
    return {subGate ? subGate->pos.x : farEnd, getGenPosY()};
}
