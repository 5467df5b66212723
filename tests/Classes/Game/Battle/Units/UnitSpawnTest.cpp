/*
 * Checks what a new unit looks like right after the unit manager has made it: place, depth, side,
 * facing, motion, stats, timers and the lists and pointers it is entered in. Tests first set up
 * whatever a spawn reads, such as the stage's type and mode, the animation scale, the deck or the
 * leading hero, and only then call one of the add methods. Those return the finished unit, or null
 * if it can't be made. Stats are compared with the account's records or the design tables, so a
 * change of balance doesn't break the tests.
 */
#include <algorithm>
#include <set>

#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/BattleTest.h"

class UnitSpawnTest : public BattleTest {
protected:
    // The only passive skill at work: one buff for its own side, one for the other.
    static void givePassive(PlayerInfo& owner, int ownType, int ownValue, int otherType, int otherValue) {
        // With skills 4 and 5 locked, nothing but the two buffs below can change a stat.
        for (const int skill : {3, 4, 5}) owner.skills[skill].set(SKILL_UNLOCKED, skill == 3);
        auto& buffs = owner.skills[3].buffs;
        buffs[0].set(BUFF_STAT_TYPE, ownType);
        buffs[0].set(BUFF_STAT_TARGET, BUFF_TARGET_OWN_SIDE);
        // Values are in ten-thousandths, so 15000 multiplies by 1.5 and 5000 halves.
        buffs[0].set(BUFF_STAT_VALUE, ownValue);
        buffs[1].set(BUFF_STAT_TYPE, otherType);
        buffs[1].set(BUFF_STAT_TARGET, BUFF_TARGET_OTHER_SIDE);
        buffs[1].set(BUFF_STAT_VALUE, otherValue);
    }

    static constexpr int zombie = 10001;
    static constexpr int boss = 11001;
    static constexpr int heroLikeZombie = 14001;
    static constexpr int soldier = 1013;
    static constexpr int tamedZombie = 1041;
};

TEST_F(UnitSpawnTest, UnitsEnterAtTheirEndOfTheField) {
    graphics->aniScale = 2;
    const PlayerInfo& hero = *account->findHero(1);
    const PlayerInfo& army = *account->findUnit(soldier);
    // A braced list is evaluated from top to bottom, so the units enter in this order. The third
    // argument differs between the calls: for addHero false makes him the leading hero, for
    // addArmy true makes the soldier the opponent's. An empty position leaves the place to the
    // manager.
    struct {
        const char* what;
        Player* unit;
        float x;
        bool enemySide;
        bool flipped;
        int motion;
    } cases[] = {
        {"leading hero", units->addHero(hero, {}, false), 600, false, false, MOTION_GEN},
        {"other hero", units->addHero(hero, {}, true), 600, false, false, MOTION_GEN},
        {"opponent's hero", units->addHero(hero, {}, true, true), 3000, true, true, MOTION_GEN},
        {"soldier", units->addArmy(army, {}, false), 0, false, false, MOTION_WALK},
        {"opponent's soldier", units->addArmy(army, {}, true), 3000, true, true, MOTION_WALK},
        {"tamed zombie", units->addArmy(*account->findUnit(tamedZombie), {}, false), 0, false, true,
         MOTION_WALK},
        {"zombie", units->addEnemy(zombie, 1, 1, {}), 3000, true, false, MOTION_WALK},
        {"zombie that fights like a hero", units->addEnemy(heroLikeZombie, 1, 1, {}), 3000, true, true,
         MOTION_WALK},
    };
    for (const auto& c : cases) {
        ASSERT_TRUE(c.unit) << c.what;
        EXPECT_EQ(c.unit->pos.x, c.x) << c.what;
        EXPECT_EQ(c.unit->enemySide, c.enemySide) << c.what;
        // A flip is relative to the kind. On the player's side a soldier is unflipped and a tamed
        // zombie flipped; on the other side it is the other way round, except for zombies that
        // fight like heroes.
        EXPECT_EQ(c.unit->facingFlipped, c.flipped) << c.what;
        EXPECT_EQ(c.unit->motion, c.motion) << c.what;
    }
    EXPECT_EQ(units->mainHero, cases[0].unit);

    // Once this base stands, zombies enter at 2900 instead of 3000.
    units->addBarricade(15001, 1, false);
    EXPECT_EQ(units->addEnemy(zombie, 1, 1, {})->pos.x, 2900) << "out of the base's gate";
    // A boss keeps the x it is given, but its depth of 80 is replaced by the ground's centre, 500.
    EXPECT_EQ(units->addEnemy(boss, 1, 1, Vec2{70, 80})->pos, (Vec2{70, 500}));
}

TEST_F(UnitSpawnTest, LanesAlternateAroundTheGroundsCentre) {
    for (int i = 0; i < 40; ++i) {
        // Odd rounds lie below 500, so their sign is turned: 480 becomes -20 and then 20. An
        // offset on the wrong side comes out negative and fails.
        const float offset = (units->getGenPosY() - 500) * (i % 2 ? -1 : 1);
        EXPECT_TRUE(offset == 10 || offset == 20 || offset == 30) << offset;
        // The second generator isn't symmetric, with 20 above the centre and then 30 below it.
        // Calling it between the others must not disturb their alternation.
        if (i < 2) {
            EXPECT_EQ(units->getGenPosY2(), i == 0 ? 520 : 470);
        }
    }
}

TEST_F(UnitSpawnTest, AZombieHasTheStatsOfItsRowTimesTheFactor) {
    const Player& unit = *units->addEnemy(zombie, 1, 1.5f, {});
    const int hp = DesignTables::getData(zombie, 11);
    // Whole-number arithmetic drops a half, so with a row value of 101 the unit would have 151.
    EXPECT_EQ(unit.get(PLAYER_HP), hp * 3 / 2);
    EXPECT_EQ(unit.hpMax, hp * 3 / 2);
    // The factor of 1.5 doesn't reach speed or attack delay. These are only converted, from
    // ten-thousandths and from milliseconds to seconds.
    EXPECT_FLOAT_EQ(unit.moveSpeed, DesignTables::getData(zombie, 7) / 10000.0f);
    EXPECT_FLOAT_EQ(unit.getDelay(UNIT_TIMER_ATTACK1), DesignTables::getData(zombie, 15) / 1000.0f);
}

TEST_F(UnitSpawnTest, WhatHasNoRecordOrNoPlaceIsNotMade) {
    EXPECT_FALSE(units->addEnemy(1, 1, 1, {})) << "a hero";
    EXPECT_FALSE(units->addEnemy(19999, 1, 1, {})) << "not in the table";
    EXPECT_FALSE(units->addBarricade(6007, 1, false)) << "has no place on the field";
    EXPECT_FALSE(units->addHero(999, 1, {}, false));
    EXPECT_FALSE(units->addArmy(1999, 1, {}, false, 0));
    EXPECT_FALSE(units->addVehicle(4001, 1)) << "nobody would drive it";
    // A refused spawn must not take up a place, not even the first one.
    EXPECT_FALSE(units->units[0]);

    // Fills every place, after which each way of adding a unit has to give null.
    for (int i = 0; i < PlayerManager::maxUnits; ++i) ASSERT_TRUE(units->addEnemy(zombie, 1, 1, {}));
    const PlayerInfo& hero = *account->findHero(1);
    EXPECT_FALSE(units->addEnemy(zombie, 1, 1, {}));
    EXPECT_FALSE(units->addHero(hero, {}, false));
    EXPECT_FALSE(units->addArmy(hero, {}, false));
    EXPECT_FALSE(units->addBarricade(OBJECT_OWN_BASE, 1, false));
    EXPECT_FALSE(units->addItem(ITEM_GOLD, {}, 0));
    EXPECT_FALSE(units->addGuardModePlayer(KIND_UNIT, UNIT_BUS1, 0));
    // A spawn that fails for lack of room must not touch the pointer it would have set.
    EXPECT_FALSE(units->mainHero || units->myBase || units->guardedUnit);
}

TEST_F(UnitSpawnTest, PassiveSkillsReachNewUnitsOfBothSidesOnce) {
    PlayerInfo& hero = *account->findHero(1);
    const PlayerInfo& army = *account->findUnit(soldier);
    givePassive(hero, BUFF_MAXHP, 15000, BUFF_MV_SPEED, 5000);
    // The buffs come from the deck and not from the field: the first soldier gets them although no
    // hero has been added.
    account->stageDeck.setLeader(&hero);
    const int hp = army.get(PLAYER_MAXHP_BASE);
    const float speed = army.get(PLAYER_MOVE_SPEED) / 10000.0f;

    const Player& own = *units->addArmy(army, {}, false);
    // The second round sees the unit after an update. The buff must start from the base value
    // again: 100 stays at 150 and doesn't grow to 225.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(own.get(PLAYER_MAXHP), hp * 3 / 2);
        EXPECT_EQ(own.hpMax, hp * 3 / 2);
        EXPECT_FLOAT_EQ(own.moveSpeed, speed);
        // An update finds the unit that is already on the field and returns it instead of making
        // another.
        EXPECT_EQ(units->updatePlayer(army, {}, true), &own);
    }
    for (const Player* other : {units->addArmy(army, {}, true), units->addHero(hero, {}, true, true)}) {
        EXPECT_EQ(other->get(PLAYER_MAXHP), other->get(PLAYER_MAXHP_BASE));
        // The divisor of 20000 is the usual 10000 times two, since the buff for the other side
        // halves the speed.
        EXPECT_FLOAT_EQ(other->moveSpeed, other->get(PLAYER_MOVE_SPEED_BASE) / 20000.0f);
    }

    battle->stage.type = BATTLE_PROLOGUE;
    EXPECT_EQ(units->addArmy(army, {}, false)->get(PLAYER_MAXHP), hp) << "no deck plays there";

    // The opponent's own deck works the other way round.
    battle->stage.type = BATTLE_CAMP;
    // This is a reference to the account's own pointer, so the account keeps ownership of the
    // opponent.
    auto& opponent = account->campBattle.opponent = std::make_unique<ClientUserInfoEx>();
    opponent->members.push_back(std::make_unique<PlayerInfoForNet>());
    PlayerInfo& member = *opponent->members[0];
    member.skills[3].set(SKILL_ID, 3001);
    givePassive(member, BUFF_MAXHP, 20000, BUFF_MV_SPEED, 2500);
    // Here 20000 doubles the health of the opponent's soldiers, while 2500 leaves the player's a
    // quarter of their speed.
    EXPECT_EQ(units->addArmy(army, {}, true)->get(PLAYER_MAXHP), hp * 2);
    EXPECT_FLOAT_EQ(units->addArmy(army, {}, false)->moveSpeed, speed / 4);
}

TEST_F(UnitSpawnTest, ASpawnByIdOwesNothingToTheOneBefore) {
    EXPECT_EQ(units->addArmy(soldier, 5, {}, false, 3)->get(PLAYER_EVOLUTION), 3);
    units->addHuman(UNIT_CIVILIAN1, 1, {});
    // The two spawns before it had another evolution and another kind of unit. Asking for
    // evolution 0 gives 1; a leftover would give 3.
    const Player& unit = *units->addArmy(soldier, 5, {}, false, 0);
    EXPECT_EQ(unit.get(PLAYER_EVOLUTION), 1);
    EXPECT_EQ(unit.get(PLAYER_COSTUME), 0);
}

TEST_F(UnitSpawnTest, AHerosPassiveSkillsWaitForTheirOccasionOrShortenHisCooldowns) {
    const auto* const reborn = dynamic_cast<PlayerHero*>(units->addHero(1, 99, {}, true));
    // A cast of null gives null, so this catches both a missing unit and one of the wrong class.
    ASSERT_TRUE(reborn);
    // The pointers lead into the unit's own skills, not into the account's record, and so are
    // valid as long as the unit is.
    EXPECT_EQ(reborn->rebirthBuff, &reborn->skills[5].buffs[0]);
    EXPECT_EQ(reborn->skillTable[5], &reborn->skills[5]);
    EXPECT_EQ(reborn->comboMax, 5);
    EXPECT_FALSE(units->addHero(1, 1, {}, true)->rebirthBuff) << "not open yet";

    const Player& hasty = *units->addHero(3, 99, {}, true);
    // The passive skill takes one second off. The table holds milliseconds, so 8000 would become 8
    // - 1 = 7 seconds.
    const float cooldown = hasty.skills[0].get(SKILL_COOLDOWN) / 1000.0f - 1;
    EXPECT_FLOAT_EQ(hasty.skills[0].cooldownStart, cooldown);
    EXPECT_FLOAT_EQ(hasty.getDelay(UNIT_TIMER_SKILL1), cooldown);
    // The slots are counted from BUFF_ATT_DEF, so a type below it has no slot here.
    EXPECT_EQ(hasty.hitBuffs[BUFF_ATT_FREEZE - BUFF_ATT_DEF], &hasty.skills[5].buffs[0]);
}

TEST_F(UnitSpawnTest, AutomaticPlayWalksAndCastsForTheLeadingHero) {
    Player& hero = *units->addHero(1, 99, {}, false);
    // He enters with his entrance motion, so he is set to idle before the switch is tried.
    hero.setMotion(MOTION_IDLE);
    EXPECT_EQ(hero.getDelay(UNIT_TIMER_SKILL1), 0);

    units->setHeroAutoPlay(true);
    EXPECT_EQ(hero.motion, MOTION_WALK);
    EXPECT_EQ(hero.getDelay(UNIT_TIMER_SKILL3), hero.skills[2].cooldownStart);

    units->setHeroAutoPlay(false);
    EXPECT_EQ(hero.motion, MOTION_IDLE);
    EXPECT_EQ(hero.getDelay(UNIT_TIMER_SKILL3), 0);
    // A delay of 0 means that no timer runs, which must not be taken for one that has run out.
    EXPECT_FALSE(hero.getDoneDelay(UNIT_TIMER_SKILL3));
}

TEST_F(UnitSpawnTest, SomeZombiesEnterInTheMiddleOfTheField) {
    graphics->aniScale = 1;
    units->addHero(1, 1, Vec2{1000, 500}, false);
    // The digger comes up about 213 or 426 ahead of the hero's 1000, the airborne one in steps of
    // 256 from 616 to 1640.
    const struct {
        int id;
        int motion;
        std::set<int> places;
    } cases[] = {
        {ZOMBIE_DIGGER, MOTION_GEN_UNDERGROUND, {1213, 1426}},
        {ZOMBIE_AIRBORNE, MOTION_GEN_AIRBORNE, {616, 872, 1128, 1384, 1640}},
        {ZOMBIE_DIVER, MOTION_GEN_AIRBORNE, {250, 500, 750, 1000, 1250, 1500, 1750}},
        {ZOMBIE_ON_SCREEN, MOTION_GEN_ON_SCREEN, {10000}},
        {ZOMBIE_TRUCK, MOTION_WALK, {1920}},
        {11002, MOTION_WALK, {3100}},
        {12001, MOTION_WALK, {3000}},
    };
    for (const auto& c : cases) {
        // The place can differ from one spawn to the next, so each kind is tried ten times. Any
        // listed place will do, and the cast drops the fraction.
        for (int i = 0; i < 10; ++i) {
            const Player& unit = *units->addStageEnemy(c.id);
            EXPECT_EQ(unit.motion, c.motion) << c.id;
            EXPECT_TRUE(c.places.contains(static_cast<int>(unit.pos.x))) << c.id << " at " << unit.pos.x;
        }
    }

    // The bus stands at 2800, and a digger now comes up beyond it instead of just ahead of the
    // hero.
    units->addGuardModePlayer(KIND_UNIT, UNIT_BUS1, 0);
    EXPECT_GT(units->addStageEnemy(ZOMBIE_DIGGER)->pos.x, 2800) << "ahead of the bus";
    for (const auto& [level, count] : {std::pair{9, 5}, {15, 6}, {45, 7}}) {
        // A cast to a reference throws if the unit isn't a truck, so a wrong class fails the test.
        EXPECT_EQ(dynamic_cast<PlayerTruck&>(*units->addEnemy(ZOMBIE_TRUCK, level, 1, {})).unloadCount,
                  count);
    }
}

TEST_F(UnitSpawnTest, NobodyLandsBehindTheHeadquartersOrOffTheMap) {
    graphics->aniScale = 1;
    Player& hero = *units->addHero(1, 1, {}, false);
    for (const eStageMode mode : {STAGE_MODE_PLAIN, STAGE_MODE_ESCAPE}) {
        battle->stage.mode = mode;
        const Player& base = *units->addBarricade(OBJECT_OWN_BASE, 1, false);
        const _HitRectF& body = *base.getHitRect();
        // The body's x is relative to the base, so this is its left edge. In plain mode the base
        // is at the left and landings start at its right edge; in escape mode it is at the right
        // and they end at this one. With a position of 100, an x of -50 and a width of 200, the
        // plain limit would be 250.
        const float front = base.pos.x + body.x;
        const bool atLeft = mode == STAGE_MODE_PLAIN;
        for (const int id : {ZOMBIE_DIGGER, ZOMBIE_AIRBORNE, ZOMBIE_DIVER}) {
            for (int i = 0; i < 20; ++i) {
                // Moves the hero between the two ends, where a place reckoned from him would be
                // most likely to fall outside.
                hero.pos.x = i % 2 == 0 ? 200 : 2800;
                const float x = units->addStageEnemy(id)->pos.x;
                EXPECT_GE(x, atLeft ? front + body.width : 0) << id;
                EXPECT_LE(x, atLeft ? 3000 : front) << id;
            }
        }
        // Frees the places and takes away the first mode's base before the next round. The hero
        // stays, because the loop still uses the reference to him.
        for (const auto& unit : units->units) {
            if (unit && unit.get() != &hero) unit->removed = true;
        }
        units->calDrawOrder();
    }
}

TEST_F(UnitSpawnTest, ATamedZombiesFaceIsAmongTheArmys) {
    const int army = GameManager::faceRowOf(*units->addArmy(1013, 1, {}, false, 0));
    for (const int id : {1041, 1042, 1050}) {
        EXPECT_EQ(GameManager::faceRowOf(*units->addArmy(id, 1, {}, false, 0)), army) << id;
    }
    // Without this check a function that gave one row for everybody would pass.
    EXPECT_NE(GameManager::faceRowOf(*units->addStageEnemy(ZOMBIE_WALKER)), army);
}

TEST_F(UnitSpawnTest, StructuresBlockTheOtherSide) {
    const struct {
        int id;
        bool enemySide;
        int mode;
        bool inMyWalls;
        bool inEnemyWalls;
    } cases[] = {
        {OBJECT_OWN_BASE, false, STAGE_MODE_PLAIN, true, false},
        {OBJECT_BASE_WALL1, true, STAGE_MODE_PLAIN, false, true},
        {OBJECT_BASE_TOWER1, false, STAGE_MODE_PLAIN, false, false},
        {OBJECT_BASE_TOWER1, false, STAGE_MODE_ESCAPE, true, false},
        {OBJECT_BASE_TOWER2, true, STAGE_MODE_PLAIN, false, true},
        {OBJECT_TURRET, false, STAGE_MODE_PLAIN, true, false},
        {OBJECT_GAS_ZONE, false, STAGE_MODE_PLAIN, false, false},
        {OBJECT_HERO_WALL, false, STAGE_MODE_PLAIN, false, false},
        {OBJECT_ZOMBIE_WALL, false, STAGE_MODE_PLAIN, true, true},
    };
    for (const auto& c : cases) {
        // The mode has to be set before the spawn, since it decides whether the first tower blocks
        // in escape mode or not in plain mode.
        battle->stage.mode = c.mode;
        const Player* const unit = units->addBarricade(c.id, 1, c.enemySide);
        ASSERT_TRUE(unit) << c.id;
        // The count is compared with true or false as 1 or 0, so a structure entered twice fails
        // as well.
        EXPECT_EQ(std::ranges::count(units->myWalls, unit), c.inMyWalls) << c.id;
        EXPECT_EQ(std::ranges::count(units->enemyWalls, unit), c.inEnemyWalls) << c.id;
    }
}

TEST_F(UnitSpawnTest, AGuardStageBringsWhatItAsksFor) {
    graphics->aniScale = 1;
    const Player& leader = *units->addHero(1, 30, Vec2{700, 500}, false);

    // The requested x of 55 is not used for the bus, which has a fixed place.
    const Player& bus = *units->addGuardModePlayer(KIND_UNIT, UNIT_BUS1, 55);
    EXPECT_EQ(bus.pos, (Vec2{2800, 480}));
    EXPECT_EQ(units->guardedUnit, &bus);
    EXPECT_EQ(map->target, &bus);
    EXPECT_TRUE(bus.guardMode);

    // The helper's health is set to the leader's maximum, and he doesn't take the leader's place
    // as main hero.
    const Player& helper = *units->addGuardModePlayer(KIND_HERO, 2, 900);
    EXPECT_EQ(helper.id(), 2);
    EXPECT_EQ(helper.pos.x, 900);
    EXPECT_EQ(helper.hpMax, leader.get(PLAYER_MAXHP));
    EXPECT_EQ(units->mainHero, &leader);

    EXPECT_EQ(units->addGuardModePlayer(KIND_UNIT, soldier, 800)->get(PLAYER_EVOLUTION), 2);
    EXPECT_EQ(units->addGuardModePlayer(KIND_BASE_UNIT, OBJECT_GAS_ZONE, 600)->pos, (Vec2{600, 500}));
    const Player* const vehicle = units->addGuardModePlayer(KIND_VEHICLE, 4001, 0);
    EXPECT_EQ(units->vehicle, vehicle);
    // It drives in as far as the leader's x of 700, although 0 was asked for.
    EXPECT_EQ(dynamic_cast<const PlayerHero&>(*vehicle).driveInX, 700);
    // Zombies can't be guarded, tamed or not, and the call gives null.
    EXPECT_FALSE(units->addGuardModePlayer(KIND_UNIT, tamedZombie, 0));
    EXPECT_FALSE(units->addGuardModePlayer(KIND_ZOMBIE, zombie, 0));
}
