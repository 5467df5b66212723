#include <algorithm>

#include "tests/fixtures/BattleTest.h"

class UnitSpawnTest : public BattleTest {
protected:
    // The only passive skill at work: one buff for its own side, one for the other.
    static void givePassive(PlayerInfo& owner, int ownType, int ownValue, int otherType, int otherValue) {
        for (const int skill : {3, 4, 5}) owner.skills[skill].set(SKILL_UNLOCKED, skill == 3);
        auto& buffs = owner.skills[3].buffs;
        buffs[0].set(BUFF_STAT_TYPE, ownType);
        buffs[0].set(BUFF_STAT_TARGET, BUFF_TARGET_OWN_SIDE);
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
        EXPECT_EQ(c.unit->facingFlipped, c.flipped) << c.what;
        EXPECT_EQ(c.unit->motion, c.motion) << c.what;
    }
    EXPECT_EQ(units->mainHero, cases[0].unit);

    units->addBarricade(15001, 1, false);
    EXPECT_EQ(units->addEnemy(zombie, 1, 1, {})->pos.x, 2900) << "out of the base's gate";
    EXPECT_EQ(units->addEnemy(boss, 1, 1, Vec2{70, 80})->pos, (Vec2{70, 500}));
}

TEST_F(UnitSpawnTest, LanesAlternateAroundTheGroundsCentre) {
    for (int i = 0; i < 40; ++i) {
        const float offset = (units->getGenPosY() - 500) * (i % 2 ? -1 : 1);
        EXPECT_TRUE(offset == 10 || offset == 20 || offset == 30) << offset;
    }
}

TEST_F(UnitSpawnTest, AZombieHasTheStatsOfItsRowTimesTheFactor) {
    const Player& unit = *units->addEnemy(zombie, 1, 1.5f, {});
    const int hp = GameManager::getData(zombie, 11);
    EXPECT_EQ(unit.get(PLAYER_HP), hp * 3 / 2);
    EXPECT_EQ(unit.hpMax, hp * 3 / 2);
    EXPECT_FLOAT_EQ(unit.moveSpeed, GameManager::getData(zombie, 7) / 10000.0f);
    EXPECT_FLOAT_EQ(unit.getDelay(UNIT_TIMER_ATTACK1), GameManager::getData(zombie, 15) / 1000.0f);
}

TEST_F(UnitSpawnTest, WhatHasNoRecordOrNoPlaceIsNotMade) {
    EXPECT_FALSE(units->addEnemy(1, 1, 1, {})) << "a hero";
    EXPECT_FALSE(units->addEnemy(19999, 1, 1, {})) << "not in the table";
    EXPECT_FALSE(units->addBarricade(6007, 1, false)) << "has no place on the field";
    EXPECT_FALSE(units->units[0]);

    for (int i = 0; i < PlayerManager::maxUnits; ++i) ASSERT_TRUE(units->addEnemy(zombie, 1, 1, {}));
    const PlayerInfo& hero = *account->findHero(1);
    EXPECT_FALSE(units->addEnemy(zombie, 1, 1, {}));
    EXPECT_FALSE(units->addHero(hero, {}, false));
    EXPECT_FALSE(units->addArmy(hero, {}, false));
    EXPECT_FALSE(units->addBarricade(OBJECT_OWN_BASE, 1, false));
    EXPECT_FALSE(units->mainHero || units->myBase);
}

TEST_F(UnitSpawnTest, PassiveSkillsReachNewUnitsOfBothSidesOnce) {
    PlayerInfo& hero = *account->findHero(1);
    const PlayerInfo& army = *account->findUnit(soldier);
    givePassive(hero, BUFF_MAXHP, 15000, BUFF_MV_SPEED, 5000);
    account->stageDeck.setLeader(&hero);
    const int hp = army.get(PLAYER_MAXHP_BASE);
    const float speed = army.get(PLAYER_MOVE_SPEED) / 10000.0f;

    const Player& own = *units->addArmy(army, {}, false);
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(own.get(PLAYER_MAXHP), hp * 3 / 2);
        EXPECT_EQ(own.hpMax, hp * 3 / 2);
        EXPECT_FLOAT_EQ(own.moveSpeed, speed);
        EXPECT_EQ(units->updatePlayer(army, {}, true), &own);
    }
    for (const Player* other : {units->addArmy(army, {}, true), units->addHero(hero, {}, true, true)}) {
        EXPECT_EQ(other->get(PLAYER_MAXHP), other->get(PLAYER_MAXHP_BASE));
        EXPECT_FLOAT_EQ(other->moveSpeed, other->get(PLAYER_MOVE_SPEED_BASE) / 20000.0f);
    }

    battle->stage.type = BATTLE_PROLOGUE;
    EXPECT_EQ(units->addArmy(army, {}, false)->get(PLAYER_MAXHP), hp) << "no deck plays there";

    // The opponent's own deck works the other way round.
    battle->stage.type = BATTLE_CAMP;
    auto& opponent = account->campBattle.opponent = std::make_unique<ClientUserInfoEx>();
    opponent->members.push_back(std::make_unique<PlayerInfoForNet>());
    PlayerInfo& member = *opponent->members[0];
    member.skills[3].set(SKILL_ID, 3001);
    givePassive(member, BUFF_MAXHP, 20000, BUFF_MV_SPEED, 2500);
    EXPECT_EQ(units->addArmy(army, {}, true)->get(PLAYER_MAXHP), hp * 2);
    EXPECT_FLOAT_EQ(units->addArmy(army, {}, false)->moveSpeed, speed / 4);
}

TEST_F(UnitSpawnTest, UnitsAreListedBySideAndDepth) {
    const PlayerInfo& army = *account->findUnit(soldier);
    Player* const left = units->addArmy(army, Vec2{100, 520}, false);
    Player* const right = units->addArmy(army, Vec2{300, 480}, false);
    Player* const far = units->addEnemy(zombie, 1, 1, Vec2{2000, 520.5f});
    Player* const near = units->addEnemy(zombie, 1, 1, Vec2{900, 500});
    units->addEnemy(15002, 1, 1, Vec2{50, 600});  // hidden
    units->boss = far;

    units->calDrawOrder();
    ASSERT_EQ(units->heroCount(), 2);
    ASSERT_EQ(units->enemyCount(), 2);
    EXPECT_EQ(units->getHero(0), right);
    EXPECT_EQ(units->getEnemy(0), near);
    EXPECT_EQ(units->getPlayer(0), right);
    EXPECT_EQ(units->getPlayer(2), left) << "before the one that came later on the same line";

    far->removed = true;
    units->calDrawOrder();
    EXPECT_EQ(units->enemyCount(), 1);
    EXPECT_EQ(units->unitCount(), 4);
    EXPECT_FALSE(units->boss);
    EXPECT_FALSE(units->units[2]);
}
