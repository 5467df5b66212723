/*
 * Puts the leading hero through fights, skills, retreats and rides, and reads the outcome from the
 * animation rows he shows, his position and the battle's state. A test sets a motion, a skill or a
 * flag and then steps frames until it has run its course. In the vehicle tests hud->mainHero
 * passes to the vehicle once he has boarded and returns to him when it is destroyed.
 */
#include "Classes/Game/Battle/Direction.h"
#include "tests/fixtures/FigureTest.h"

using Rows = std::vector<int>;

// The leading hero stands at 500, played by hand.
class HeroTest : public FigureTest {
protected:
    void SetUp() override {
        FigureTest::SetUp();
        units->mainHero = hero = add<PlayerHero>(1, KIND_HERO, 500);
    }

    // Fills slot 1 by hand. The table points at the hero's own entry, so what a test sets through
    // the returned reference reaches the skill that doSkill(1) starts; cooldownStart is the value
    // its cooldown begins with.
    SkillInfo& giveSkill(int id) {
        SkillInfo& skill = hero->skills[1];
        skill.set(SKILL_ID, id);
        skill.cooldownStart = 8;
        hero->skillTable[1] = &skill;
        hero->setAttackInfo(SLOT_SKILL + 1, 15);
        return skill;
    }

    PlayerHero* hero = nullptr;
};

TEST_F(HeroTest, PlayedByHandHeFightsWhereHeStands) {
    letHit(*hero, SLOT_ATTACK_1, HeroRow::ATTACK_1);
    EXPECT_EQ(rowsOf(*hero, 2 * rowSeconds), Rows{HeroRow::IDLE});

    Player* const zombie = addZombie(600);
    // rowsOf lists the rows in the order shown, beginning with the present one. 1.8 rows' time
    // ends within row 6, so the next call opens with 6 and closes with idle, as the zombie is
    // gone.
    EXPECT_EQ(rowsOf(*hero, 1.8f * rowSeconds), (Rows{0, 5, 6}));
    EXPECT_LT(zombie->get(PLAYER_HP), fullHp);
    zombie->removed = true;
    EXPECT_EQ(rowsOf(*hero, 3 * rowSeconds), (Rows{6, 7, 0}));

    // The field is as empty as at the start, but with this flag he walks on by himself.
    hero->autoAdvance = true;
    EXPECT_EQ(rowsOf(*hero, 2 * rowSeconds), (Rows{HeroRow::IDLE, HeroRow::WALK}));
}

TEST_F(HeroTest, HeTurnsRoundAfterWalkingBack) {
    hero->setMotion(MOTION_WALK);
    hero->retreating = true;
    // One second isn't up after 0.9 s. After 2 s in all he has turned and stands 300 to the left
    // of his start.
    hero->retreatTime = 1;
    playSeconds(0.9f);
    EXPECT_FALSE(hero->facingFlipped);

    playSeconds(1.1f);
    EXPECT_TRUE(hero->facingFlipped && hero->turnedBack && !hero->retreating);
    EXPECT_NEAR(hero->pos.x, 200, 5);
}

TEST_F(HeroTest, TheComboGaugeDrainsAndIsSpentByTheFinisher) {
    hero->comboGauge = 3;
    hero->comboTimer = 2;
    // The timer of 2 s runs out once in this time and costs one step, from 3 to 2, not the whole
    // gauge.
    playSeconds(2.1f);
    EXPECT_EQ(hero->comboGauge, 2);

    hero->setMotion(MOTION_COMBO);
    EXPECT_EQ(rowsOf(*hero, 4 * rowSeconds), (Rows{22, 23, 24, 0}));
    // The finisher takes whatever is left, here 2, and counts once for the mission.
    EXPECT_EQ(hero->comboGauge, 0);
    EXPECT_EQ(battle->stage.missionCounter, 1);
}

TEST_F(HeroTest, ASkillCantBeInterruptedButADeathFollowsIt) {
    const SkillInfo& skill = giveSkill(2001);
    EXPECT_FALSE(hero->doSkill(0)) << "he lacks it";
    // The pause must refuse a skill he does have, so it is lifted again before the real attempt.
    graphics->setAniPause(true);
    EXPECT_FALSE(hero->doSkill(1));
    graphics->setAniPause(false);

    ASSERT_TRUE(hero->doSkill(1));
    EXPECT_EQ(skill.cooldown, 8);
    EXPECT_FALSE(hero->doSkill(1));
    // Set in the middle of the skill, the death is put off: rows 14 to 16 play out first, then the
    // DIE row, and the battle is lost.
    hero->setMotion(MOTION_DIE);
    EXPECT_EQ(rowsOf(*hero, 4 * rowSeconds), (Rows{14, 15, 16, HeroRow::DIE}));
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

TEST_F(HeroTest, NothingHurtsHimWhileHeKeepsUpASkill) {
    giveSkill(2005).set(SKILL_DURATION, 2000);
    hero->doSkill(1);
    // The duration holds him in row 15: 2 s beyond one row's time bring no further row.
    EXPECT_EQ(rowsOf(*hero, rowSeconds + 2), (Rows{14, 15}));
    EXPECT_TRUE(hero->removing);
    EXPECT_EQ(rowsOf(*hero, 3 * rowSeconds), (Rows{15, 16, 0}));
    EXPECT_FALSE(hero->removing);
}

TEST_F(HeroTest, HeCanBeHurtAgainWhenASceneHasBrokenOffThatSkill) {
    giveSkill(2005).set(SKILL_DURATION, 2000);
    hero->doSkill(1);
    ASSERT_TRUE(playUntil([&] { return hero->removing; }));

    // The scene cuts the skill off before its last row, so the flag has to be cleared on this way
    // too, or he would stay unhurt for good.
    Direction::letWalk(*hero);
    EXPECT_FALSE(hero->removing);
}

TEST_F(HeroTest, InAutomaticPlayHeWalksBackToTheBusUntilThatIsSwitchedOff) {
    units->guardedUnit = addSoldier(50);
    hero->pos.x = 1000;
    play(5);
    EXPECT_EQ(hero->motion, MOTION_IDLE);

    units->setHeroAutoPlay(true);
    playSeconds(1);
    // He covers 150 in a second on his way back to the bus at 50.
    EXPECT_NEAR(hero->pos.x, 850, 5);
    units->setHeroAutoPlay(false);
    play(1);
    EXPECT_EQ(hero->motion, MOTION_IDLE);

    units->setHeroAutoPlay(true);
    play(1);
    // The way back is a motion of its own; MOTION_WALK shows that he has come near enough, some
    // 325 from the bus, and faces the fight again.
    ASSERT_TRUE(playUntil([&] { return hero->motion == MOTION_WALK; }));
    EXPECT_NEAR(hero->pos.x, 375, 28);
    EXPECT_FALSE(hero->retreating);
}

TEST_F(HeroTest, HeStopsAtTheFarthestBoothHoweverLongHisSteps) {
    battle->stage.mode = STAGE_MODE_RESCUE;
    units->escortList = {addSoldier(700)};
    add(OBJECT_RESCUE_BOOTH, KIND_UNIT, 1010);
    hero->moveSpeed = 10;  // 25 a frame
    units->setHeroAutoPlay(true);

    play(1);
    EXPECT_EQ(hero->motion, MOTION_TO_RESCUE);
    ASSERT_TRUE(playUntil([&] { return hero->motion == MOTION_WALK; }));
    // From 500 he is at 1000 after 20 steps and at 1025 after 21. The first step beyond the booth
    // at 1010 ends the walk; he need not land on it exactly.
    EXPECT_NEAR(hero->pos.x, 1025, 1);
}

TEST_F(HeroTest, HeRidesTheVehicleUntilItIsDestroyed) {
    PlayerHero* const vehicle = add<PlayerHero>(4001, KIND_VEHICLE, 300);
    units->vehicle = vehicle;
    vehicle->driveInX = 500;
    vehicle->setMotion(MOTION_VEHICLE_ARRIVES);
    ASSERT_TRUE(playUntil([&] { return vehicle->motion == MOTION_VEHICLE_WAITS; }));
    // It has to halt over the hero, who stands at 500, or he couldn't board.
    EXPECT_TRUE(vehicle->spans(hero->pos.x));

    hero->turnedBack = hero->facingFlipped = true;  // walked back to it
    hero->setMotion(MOTION_BOARD);
    ASSERT_TRUE(playUntil([&] { return hud->vehicleReady; }));
    EXPECT_EQ(units->mainHero, vehicle);
    EXPECT_EQ(hud->mainHero, vehicle);
    // Rider and vehicle count as one hero.
    EXPECT_EQ(units->heroCount(), 1);

    vehicle->setDelay(UNIT_TIMER_STUN, 0.5f, true);
    vehicle->setMotion(MOTION_STUN);
    EXPECT_TRUE(playUntil([&] { return vehicle->motion == MOTION_IDLE; }));

    // Moved away from where he boarded, so that his place after getting off can come from the
    // vehicle alone.
    vehicle->pos.x = 900;
    hud->autoHero = true;
    vehicle->setMotion(MOTION_DIE);
    play(1);
    EXPECT_EQ(hud->mainHero, hero);
    EXPECT_EQ(hero->pos.x, 900);
    EXPECT_EQ(hero->motion, MOTION_GET_OFF);
    EXPECT_FALSE(hero->turnedBack || hero->facingFlipped);
    // The hud's automatic play, switched on during the ride, goes over to him.
    EXPECT_TRUE(hero->autoAdvance);
    EXPECT_TRUE(playUntil([&] { return !isOnField(vehicle); }));
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
}

TEST_F(HeroTest, ASecondVehicleWaitsUntilHeHasLeftTheFirst) {
    PlayerHero* const first = add<PlayerHero>(4001, KIND_VEHICLE, 500);
    units->vehicle = first;
    hero->setMotion(MOTION_BOARD);
    ASSERT_TRUE(playUntil([&] { return first->motion == MOTION_VEHICLE_STARTS; }));

    PlayerHero* const second = add<PlayerHero>(4001, KIND_VEHICLE, 500);
    units->vehicle = second;
    second->setMotion(MOTION_VEHICLE_WAITS);
    ASSERT_TRUE(playUntil([&] { return hud->vehicleReady; }));
    AREAINFO body = area(AREA_BODY, -20, 40);
    body.rect.height = 40;
    second->areas[AREA_BODY] = &body;
    const auto canBoard = [&] {
        return units->canRideVehicle(second->screenPos.x, second->screenPos.y + 20);
    };
    // The second is touched where its body is, but he still rides the first.
    EXPECT_FALSE(canBoard());

    first->setMotion(MOTION_DIE);
    play(1);
    EXPECT_TRUE(canBoard());
}

TEST_F(HeroTest, OfTwoWaitingVehiclesHeBoardsTheOneThatIsTouched) {
    AREAINFO body = area(AREA_BODY, -20, 40);
    body.rect.height = 40;
    const auto addWaiting = [&](float x) {
        PlayerHero* const vehicle = add<PlayerHero>(4001, KIND_VEHICLE, x);
        vehicle->areas[AREA_BODY] = &body;
        vehicle->setMotion(MOTION_VEHICLE_WAITS);
        return vehicle;
    };
    // The bodies reach from 465 to 505 and from 495 to 535: a touch at 460 misses both, and one at
    // 470 hits the first alone, although units->vehicle is the second.
    const PlayerHero* const first = addWaiting(485);
    units->vehicle = addWaiting(515);
    play(1);
    EXPECT_FALSE(units->canRideVehicle(460, 520));

    hud->touchPressButton(470, 520, 0);
    ASSERT_TRUE(playUntil([&] { return hud->vehicleReady; }));
    EXPECT_EQ(units->mainHero, first);
}

TEST_F(HeroTest, ABlowDoesntKeepTheVehicleFromTakingOverButItsEndDoes) {
    // The death comes first because it leaves the hero free to board the next vehicle; after the
    // other blow the vehicle has taken his place.
    for (const eMotion blow : {MOTION_DIE, MOTION_DOWN}) {
        PlayerHero* const vehicle = add<PlayerHero>(4001, KIND_VEHICLE, 500);
        units->vehicle = vehicle;
        hero->setMotion(MOTION_BOARD);
        ASSERT_TRUE(playUntil([&] { return vehicle->motion == MOTION_VEHICLE_STARTS; }));

        vehicle->setMotion(blow);
        playSeconds(1);
        EXPECT_EQ(hud->mainHero, blow == MOTION_DIE ? hero : vehicle);
        EXPECT_EQ(hud->vehicleReady, blow != MOTION_DIE);
    }
}
