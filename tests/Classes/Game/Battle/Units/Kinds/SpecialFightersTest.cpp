/*
 * Plays units through their special attacks, stuns and deaths and checks where they and their
 * victims end up, how many hits land and which motion follows. startSecondAttack puts a zombie on
 * the field and starts its second attack at once; hitsOn then advances the battle and counts the
 * losses of hit points. The zombies started this way point at the fixture's own secondRange, so a
 * test that changes it changes their reach.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerFanZombie.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPierrot.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerWolf.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombie65.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerZombieTanker.h"
#include "tests/fixtures/FigureTest.h"

// The fighters with a move of their own.
class SpecialFightersTest : public FigureTest {
protected:
    void SetUp() override {
        FigureTest::SetUp();
        addSoldier(0);  // in the place that is never freed
    }

    // Without a cooldown, in the rows where zombies have it.
    template <class Kind>
    Player* startSecondAttack(float x) {
        Player* const zombie = add<Kind>(ZOMBIE_WALKER, KIND_ZOMBIE, x);
        // The area is stored by address, so it has to outlive the zombie. A member of the fixture
        // does; a local of this function would be gone on return.
        zombie->areas[AREA_ATTACK_2] = &secondRange;
        zombie->setAttackInfo(SLOT_ATTACK_2, UnitRow::ZOMBIE_ATTACK_2);
        zombie->setDelay(UNIT_TIMER_ATTACK2, 0, true);
        zombie->setMotion(MOTION_ATTACK_2);
        return zombie;
    }

    // Compares the hit points before and after each single frame, so two hits within one frame
    // count once and healing counts as nothing. A fraction of a frame is played in full: 2.5
    // frames become 3.
    int hitsOn(const Player& victim, float seconds) {
        int hits = 0;
        for (int i = 0; i < seconds * framesPerSecond; ++i) {
            const int hp = victim.get(PLAYER_HP);
            play(1);
            hits += victim.get(PLAYER_HP) < hp;
        }
        return hits;
    }

    AREAINFO secondRange = area(AREA_ATTACK_2, 0, 600);
};

TEST_F(SpecialFightersTest, TheFanBlowsSoldiersBackButNoTower) {
    startSecondAttack<PlayerFanZombie>(1000);
    const Player* const near = addSoldier(950);
    const Player* const far = addSoldier(500);
    const Player* const tower = add(OBJECT_BASE_TOWER1, KIND_BASE_UNIT, 920);

    // The blow comes late: at 2.9 s nobody has moved, and within the next second the soldier at
    // 950 is pushed 200 away from the fan. The tower keeps its place although it stands closer
    // than the far soldier.
    playSeconds(2.9f);
    EXPECT_EQ(near->pos.x, 950);
    playSeconds(1);
    EXPECT_NEAR(near->pos.x, 750, 10);
    EXPECT_EQ(far->pos.x, 500);
    EXPECT_EQ(tower->pos.x, 920);
}

TEST_F(SpecialFightersTest, ThePierrotLandsBesideAUnitInItsReach) {
    secondRange = area(AREA_ATTACK_2, -600, 600);  // drawn facing left
    // The pierrot comes down 200 to the right of its target: 1000 + 200 = 1200. A target 1000 away
    // leaves it where it started, and 2950 + 200 = 3150 is cut back to 2900.
    const struct {
        float start;
        float target;
        float landing;
    } cases[] = {
        {1500, 1000, 1200},
        {1500, 500, 1500},   // out of reach
        {2990, 2950, 2900},  // not beyond the map
    };
    for (const auto& c : cases) {
        Player* const pierrot = startSecondAttack<PlayerPierrot>(c.start);
        pierrot->facingFlipped = false;
        Player* const target = addSoldier(c.target);
        ASSERT_TRUE(playUntil([&] { return pierrot->motion == MOTION_WALK; }, 4 * rowSeconds));
        EXPECT_EQ(pierrot->pos.x, c.landing) << c.target;
        // The old target has to go, or it could draw the pierrot of the next case.
        pierrot->removed = target->removed = true;
    }
}

TEST_F(SpecialFightersTest, Zombie65StrikesForAsLongAsItHasATarget) {
    Player* const zombie = startSecondAttack<PlayerZombie65>(1000);
    letHit(*zombie, SLOT_ATTACK_2, UnitRow::ZOMBIE_ATTACK_2);
    Player* const victim = addSoldier(950);
    // The motion was set just once, so four hits mean that the strike repeats by itself.
    EXPECT_EQ(hitsOn(*victim, 5.3f * rowSeconds), 4);

    victim->removed = true;
    EXPECT_TRUE(playUntil([&] { return zombie->motion == MOTION_WALK; }, 3 * rowSeconds));
}

TEST_F(SpecialFightersTest, ATankerKeepsFiringWithTheRowsOfItsCostume) {
    Player* const tanker = add<PlayerZombieTanker>(ZOMBIE_TANKER2, KIND_ZOMBIE, 1000);
    const Player* const victim = addSoldier(950);
    letHit(*tanker, SLOT_ATTACK_2, 9);
    // Costume 1 moves the rows: the hits come from row 9, which letHit was given, and the death
    // below plays row 10.
    tanker->set(PLAYER_COSTUME, 1);
    tanker->setMotion(MOTION_ATTACK_1);
    // The request to fall must not interrupt the firing, as the four hits are counted after it.
    tanker->setMotion(MOTION_DOWN);
    EXPECT_EQ(hitsOn(*victim, 5.3f * rowSeconds), 4);

    tanker->setMotion(MOTION_DIE);
    play(1);
    EXPECT_EQ(tanker->aniIndex, 10);
    EXPECT_TRUE(playUntil([&] { return !isOnField(tanker); }, 1.2f * rowSeconds));
}

TEST_F(SpecialFightersTest, AStunnedTankerHoldsItsFireAndThenComesOn) {
    Player* const tanker = add<PlayerZombieTanker>(ZOMBIE_TANKER1, KIND_ZOMBIE, 1000);
    letHit(*tanker, SLOT_ATTACK_1, UnitRow::ATTACK_1);
    Player* const victim = addSoldier(950);
    tanker->addBuff(BUFF_STUN, 1000, 0, false);
    playSeconds(0.9f);
    EXPECT_EQ(tanker->motion, MOTION_STUN);

    // The stun lasts 1000 ms, so it still holds at 0.9 s and is over at 1.1 s. The victim goes
    // before that, which leaves the tanker nothing to shoot at, and it walks.
    victim->removed = true;
    playSeconds(0.2f);
    EXPECT_EQ(tanker->motion, MOTION_WALK);
}

TEST_F(SpecialFightersTest, TheWolfRisesOnceForALastAttack) {
    Player* const wolf = add<PlayerWolf>(UNIT_WOLF, KIND_UNIT, 950);
    const Player* const zombie = addZombie(1000);
    letHit(*wolf, SLOT_ATTACK_2, 14);
    wolf->setMotion(MOTION_DIE);
    ASSERT_TRUE(playUntil([&] { return wolf->motion == MOTION_AFTER_DEATH; }, 2 * rowSeconds));

    // Neither a loss of its full hit points nor a stun may cancel the last attack. The zombie is
    // still hit exactly once, and then the wolf is gone.
    wolf->addDamage(-fullHp);
    wolf->setMotion(MOTION_STUN);
    EXPECT_EQ(hitsOn(*zombie, 2 * rowSeconds), 1);
    EXPECT_FALSE(isOnField(wolf));
}
