/*
 * Fires single shots from a soldier and checks whom they hurt, how much, and when they end. A test
 * prepares the attack frame and the frames of the bullet or its blast, lets the shooter strike,
 * and plays until the air is empty before it compares losses. The frames belong to a set that the
 * whole test shares, so a later preparation changes what the next strike does. A plain blow costs
 * 100, from which the expected losses follow.
 */
#include "tests/fixtures/CombatTest.h"

class BulletTest : public CombatTest {
protected:
    void SetUp() override {
        CombatTest::SetUp();
        // The bullet hits from 40 behind its place to 40 ahead of it, in whichever frame it shows.
        for (FRAMEINFO& frame : set.subs[bulletRow].frames) frame.areas = {area(HIT_PLAIN, -40, 80)};
        shooter = &addSoldier();
    }

    // From 30 over the ground, at 10 a frame.
    FRAMEINFO& letShoot(int type, int targets = 0) {
        // The frame is returned by reference so that a test can alter it further before it
        // strikes.
        FRAMEINFO& shot = letHit(type);
        shot.areas.push_back(area(HIT_ORIGIN, -5, 10));
        // A negative row is one of the test's own set; the barrage below uses positive ones for
        // the shared sets.
        shot.props[FRAME_BULLET_ROW] = -bulletRow;
        shot.props[FRAME_BULLET_SPEED] = 10;
        shot.props[FRAME_TARGETS] = targets;
        return shot;
    }
    // With a single striking frame a blast can hurt a unit only once, which keeps the losses
    // exact.
    void letBlastHit() { frameOf(blastRow, 1).areas = {area(HIT_PLAIN, -60, 120)}; }
    void playUntilGone() {
        // Effects are counted too, because a shell does its harm through a blast that is still
        // playing when the shell itself has gone.
        EXPECT_TRUE(playUntil([this] { return bulletCount() + effectCount() == 0; }));
    }

    Player* shooter = nullptr;
};

TEST_F(BulletTest, ARollingOneHitsSoManyUnitsOnceEachAndWeakens) {
    for (const int type : {ATTACK_BULLET_STRAIGHT, ATTACK_BULLET_PIERCING}) {
        const std::array row{&addEnemy(300), &addEnemy(310), &addEnemy(600), &addEnemy(610)};
        letShoot(type, 3);
        strike(*shooter);
        playUntilGone();

        std::array<int, 4> losses;
        std::ranges::transform(row, losses.begin(), [](Player* unit) { return lossOf(*unit); });
        // A hit leaves nine tenths of the strength for the next one: 100, then 90, then 81. The
        // fourth unit is spared since the shot has three targets. The bullet overlaps a unit for
        // several frames, being 80 wide at 10 a frame, yet hurts it once.
        EXPECT_EQ(losses, (std::array{100, 90, 81, 0})) << type;
        // Clears the way, or the next type would spend its three hits on the old row.
        for (Player* const unit : row) unit->removed = true;
    }
}

TEST_F(BulletTest, AShieldStopsARollingOne) {
    Player& shielded = addEnemy(300);
    const Player& behind = addEnemy(600);
    shielded.addBuff(BUFF_A_SHIELD, 5000, 2000, false);
    letShoot(ATTACK_BULLET_PIERCING);
    strike(*shooter);
    playUntilGone();
    // The shield's 5000 takes half of the 100. Without it, a piercing bullet would go on to the
    // unit at 600.
    EXPECT_EQ(lossOf(shielded), 50);
    EXPECT_EQ(lossOf(behind), 0);
}

TEST_F(BulletTest, AStraightOneFliesAsItsShooterLooksAndEndsWithTheMap) {
    letShoot(ATTACK_BULLET_STRAIGHT);
    const Bullet& bullet = battle->bullets->slots[0];
    for (const bool flipped : {false, true}) {
        for (const bool reversed : {false, true}) {
            shooter->facingFlipped = flipped;
            shooter->shotDirection = reversed;
            strike(*shooter);
            play(5);
            // Five frames at 10 move it 50 from the shooter's 100. Flipping and reversing cancel
            // each other out, so it flies right when both or neither are set.
            EXPECT_NEAR(bullet.pos.x, flipped == reversed ? 150 : 50, 0.1);
            EXPECT_NEAR(bullet.pos.y, 470, 0.1);
            // Nobody stands in its way, so only the end of the map can stop it. Once it has gone,
            // the first slot is free for the next round.
            playUntilGone();
        }
    }
}

TEST_F(BulletTest, AMuzzleBeyondTheMapsEdgeHitsWhoeverStandsThere) {
    letBlastHit();
    for (const int type : {ATTACK_BULLET_STRAIGHT, ATTACK_BULLET_SHELL}) {
        for (const bool atTheLeft : {false, true}) {
            SCOPED_TRACE(testing::Message() << type << (atTheLeft ? " left" : " right"));
            const float edge = atTheLeft ? 0 : map->mapWidth;
            Player& gunner = addUnit(edge, atTheLeft);
            const Player& victim = addUnit(edge, !atTheLeft);
            FRAMEINFO& shot = letShoot(type);
            // The origin is the area that letShoot adds last, so this replaces the muzzle and puts
            // it 150 out from the gunner.
            shot.areas.back() = area(HIT_ORIGIN, 150, 10);
            strike(gunner);
            playUntilGone();
            EXPECT_GT(lossOf(victim), 0);
            gunner.removed = true;
            units->calDrawOrder();
        }
    }
}

TEST_F(BulletTest, AShellHurtsOnceThroughItsBlast) {
    letBlastHit();
    const Player& enemy = addEnemy(350);
    Player& bystander = addEnemy(2000);
    bystander.pos.y = 400;
    for (const int type : {ATTACK_BULLET_SHELL, ATTACK_BULLET_ARC}) {
        const int before = lossOf(enemy);
        letShoot(type).props[FRAME_BULLET_ANGLE] = -20;
        strike(*shooter);
        playUntilGone();
        // Losses add up over the loop, hence the difference. 200 would mean that the shell had
        // hurt by touch as well as by its blast.
        EXPECT_EQ(lossOf(enemy) - before, 100) << type;
    }
    EXPECT_EQ(lossOf(bystander), 0);
}

TEST_F(BulletTest, AZoneStrikesWithEachOfItsFrames) {
    letBlastHit();
    const Player& enemy = addEnemy(150);
    letShoot(ATTACK_BULLET_ZONE);
    strike(*shooter);
    playUntilGone();
    // Four strikes of 100, where a straight bullet would hurt the same unit once.
    EXPECT_EQ(lossOf(enemy), 400);
}

TEST_F(BulletTest, ABarrageHurtsWhoeverIsAheadWithoutNumbers) {
    // Both stand 250 from the shooter at 100, so only the direction tells them apart.
    const Player& ahead = addEnemy(350);
    const Player& behind = addEnemy(-150);
    FRAMEINFO& shot = letShoot(ATTACK_BULLET_ZONE);
    shot.props[FRAME_BULLET_ROW] = 19;  // the flare and the shells of the shared sets
    shot.props[FRAME_EFFECT_ROW] = 33;
    strike(*shooter);
    playUntilGone();
    EXPECT_GT(lossOf(ahead), 0);
    EXPECT_EQ(lossOf(behind), 0);
    EXPECT_TRUE(std::ranges::none_of(battle->messages->slots, &GameMessage::alive));
}

TEST_F(BulletTest, ItCarriesItsSkillWaitsInAPauseAndOutlivesItsShooter) {
    const Player& enemy = addEnemy(400);
    SkillInfo skill =
        skillOf({buffOf(BUFF_ATT, 20000, 9000, BUFF_TARGET_SELF), buffOf(BUFF_DEF, 5000, 9000)});
    letShoot(ATTACK_BULLET_STRAIGHT, 1);
    strike(*shooter, &skill);
    graphics->setAniPause(true);
    playSeconds(1);
    // Still at its start: a second of flight would have taken it 600 further.
    EXPECT_EQ(battle->bullets->slots[0].pos.x, 100);

    graphics->setAniPause(false);
    shooter->removed = true;
    playUntilGone();
    // The enemy gets the skill's second buff but not the first, which is meant for the one who
    // uses the skill.
    EXPECT_TRUE(enemy.hasBuff(BUFF_DEF));
    EXPECT_FALSE(enemy.hasBuff(BUFF_ATT));
}

TEST_F(BulletTest, FiftyAreInTheAirAndNoneStaysForEver) {
    // At no speed they reach neither an enemy nor the map's end, so something else has to end
    // them.
    letShoot(ATTACK_BULLET_STRAIGHT).props[FRAME_BULLET_SPEED] = 0;
    for (int i = 0; i < 51; ++i) strike(*shooter);
    EXPECT_EQ(bulletCount(), 50);
    playUntilGone();
}
