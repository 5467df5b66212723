/*
 * Puts effects into the battle's pool and checks how long they last, whom they strike and what
 * they leave behind. Most tests draw on a few rows of a shared set, mark some frames with hit
 * areas, and then play frame by frame until the pool is empty. An effect needs a blow before it
 * can hurt, given either by arming it or by letting it carry one.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "tests/fixtures/CombatTest.h"

class EffectTest : public CombatTest {
protected:
    FX& add(int type, int row, Vec2 place = {200, 500}, float seconds = FX::playOnce) {
        // The result is used unchecked, so the pool must have room and the set must have the row.
        return *battle->effects->addFX(type, &set, row, seconds, place, 1);
    }
    int framesToEnd() {
        int frames = 0;
        // The limit keeps an effect that does not end from hanging the test; a result of 1000
        // means that it was still there.
        for (; effectCount() > 0 && frames < 1000; ++frames) play(1);
        return frames;
    }
};

TEST_F(EffectTest, OneEndsWithItsRowItsTimeOrTheScreen) {
    add(FX_NORMAL, blastRow);
    // Played once, the row lasts about 16 frames. Given a second it goes on for 60, but outside
    // the screen it is dropped after one frame despite its time.
    EXPECT_NEAR(framesToEnd(), 16, 1);
    add(FX_NORMAL, blastRow, {200, 500}, 1);
    EXPECT_NEAR(framesToEnd(), 60, 1);
    add(FX_NORMAL, blastRow, {2900, 500}, 1);
    EXPECT_EQ(framesToEnd(), 1);
    add(3, blastRow);
    EXPECT_EQ(framesToEnd(), 1);
}

TEST_F(EffectTest, ThePoolRefusesMissingRowsAndMoreThanItHolds) {
    FXManager& effects = *battle->effects;
    EXPECT_FALSE(effects.addOnce(-99, &set, {}, 1));
    EXPECT_FALSE(effects.addOnce(-1, nullptr, {}, 1));
    // The row alone decides the type here, as no type is passed.
    EXPECT_EQ(effects.addOnce(FXManager::ROW_VORTEX, nullptr, {}, 1)->type, FX_SKILL_2035);

    Player& unit = addSoldier();
    // Fills the pool until it refuses. The vortex from above still holds a slot and counts toward
    // the maximum.
    while (FX* const effect = effects.addOnce(-blastRow, &set, {}, 1)) {
        effect->owner = effect->genUnit = &unit;
        effect->downLayer = true;
    }
    EXPECT_EQ(effectCount(), FXManager::maxEffects);
    // Afterwards no effect may point to the unit, neither as owner nor as the one it brings, or it
    // would outlast a unit that is deleted.
    effects.checkPlayer(&unit);
    EXPECT_TRUE(
        std::ranges::none_of(effects.slots, [](FX& effect) { return effect.owner || effect.genUnit; }));
}

TEST_F(EffectTest, ItStrikesOneSideWithEachHitFrameButNotInAPause) {
    frameOf(blastRow, 0).areas = {area(HIT_ORIGIN, -50, 100)};
    frameOf(blastRow, 1).areas = {area(HIT_PLAIN, -50, 100)};
    frameOf(blastRow, 2).areas = {area(HIT_KNOCK_DOWN, -50, 100)};
    Player& soldier = addSoldier(200);
    const Player& enemy = addEnemy(200);
    Player& weak = addEnemy(210);
    const Player& far = addEnemy(400);
    weak.set(PLAYER_HP, 1);
    soldier.set(PLAYER_HP, 500);
    soldier.absorbRatio = 0.5f;

    FX& blast = add(FX_NORMAL, blastRow);
    blast.owner = &soldier;
    blast.arm(plainBlow);
    graphics->setAniPause(true);
    playSeconds(1);
    EXPECT_EQ(lossOf(enemy), 0);

    graphics->setAniPause(false);
    // 15 frames, just short of the row's 16, which covers the hits of its second and third frame.
    playSeconds(0.25f);
    // 100 from the plain frame and 100 from the one that knocks down; the frame with only an
    // origin does no harm.
    EXPECT_EQ(lossOf(enemy), 200);
    EXPECT_EQ(enemy.motion, MOTION_DOWN);
    EXPECT_TRUE(weak.isDying());
    EXPECT_EQ(lossOf(far), 0);
    // Half of one blow of 100, although the victim had just 1 HP. The 200 that the other enemy
    // lost bring nothing.
    EXPECT_EQ(soldier.get(PLAYER_HP), 550);  // for the kill only
}

TEST_F(EffectTest, AVortexPullsAndStrikes) {
    // Around the vortex at 200 this reaches from -100 to 500, so both enemies at 400 are inside.
    frameOf(blastRow, 0).areas = {area(HIT_PULL, -300, 600)};
    frameOf(blastRow, 2).areas = {area(HIT_PLAIN, -300, 600)};
    const Player& light = addEnemy(400);
    Player& heavy = addEnemy(400);
    // Full resistance stops the pull but not the blow.
    heavy.set(PLAYER_RES_KNOCKBACK, 10000);
    add(FX_SKILL_2035, blastRow).arm(plainBlow);
    framesToEnd();
    EXPECT_LT(light.pos.x, 350);
    EXPECT_EQ(heavy.pos.x, 400);
    EXPECT_EQ(lossOf(heavy), 100);
}

TEST_F(EffectTest, TheTravellingOnesDoTheirWorkAndEnd) {
    const Player& enemy = addEnemy(350);
    frameOf(8, 2).areas = {area(HIT_PLAIN, 100, 20)};
    FRAMEINFO& salvo = frameOf(5, 2);
    salvo.areas = {area(HIT_PLAIN, 0, 20)};
    salvo.props[FRAME_ATTACK_TYPE] = ATTACK_NORMAL;
    salvo.props[FRAME_EFFECT_ROW] = FXManager::ROW_EXPLOSION;

    for (const int type : {FX_SKILL_2003, FX_SKILL_2009, FX_CANNON_JOHN}) {
        const int before = lossOf(enemy);
        FX& effect = add(type, 4);
        effect.targetPos = {340, 500};
        effect.carry(plainBlow, nullptr);
        // Fewer than 1000 frames means that it ended by itself.
        EXPECT_LT(framesToEnd(), 1000) << type;
        EXPECT_EQ(lossOf(enemy) - before, type == FX_CANNON_JOHN ? 0 : 100) << type;
    }
}

TEST_F(EffectTest, TheCannonsShellLaysAMine) {
    frameOf(7, 2).areas = {area(HIT_PLAIN, 90, 20)};
    add(FX_CANNON_MINE, 7).carry(plainBlow, nullptr);
    framesToEnd();
    // The enemy comes only after the shell has played out, so what hurts it is the mine. That lies
    // at 300: the effect's 200 plus 100, the middle of the area from 90 to 110.
    const Player& enemy = addEnemy(300);
    playSeconds(1);
    EXPECT_EQ(lossOf(enemy), 100);
}

TEST_F(EffectTest, OneBringsAUnitOverTheScreensGlass) {
    Player& zombie = addEnemy();
    // Far above the screen, so that it can stand near 500 only if the effect has set it down
    // there.
    zombie.pos.y = -10000;
    zombie.setMotion(MOTION_GEN_ON_SCREEN);
    EXPECT_TRUE(playUntil([&] { return zombie.motion == MOTION_WALK; }));
    EXPECT_NEAR(zombie.pos.y, 500, 40);
    EXPECT_NEAR(zombie.pos.x, graphics->screenCentre.x, 101);
}

TEST_F(EffectTest, APickupPaysOnceEvenFromWithinItsTurningCircle) {
    const auto fly = [this](int type, Vec2 target) {
        FX& pickup = *battle->effects->addFX(type, hud->gameUiAni, UI_ROW_ITEM_FLIES, -1, {500, 300}, 1);
        pickup.uiLayer = true;
        pickup.amount = 7;
        pickup.flyTarget = target;
        pickup.flySpeed = 700;
        // A pickup that turns so little at a time could circle a near target for ever, hence the
        // check on the frames.
        pickup.maxTurn = 0.08f;
        EXPECT_LT(framesToEnd(), 1000);
    };
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_CHAPTER, 2);
    hud->setStorage(1000);
    // Only 140 from the start, the near target; the gold has a long way to go.
    fly(FX_STORAGE, {500, 440});
    fly(FX_GOLD, {20, 50});
    EXPECT_EQ(hud->storage, 20);

    battle->stage.type = BATTLE_WARIGARI;
    account.warigari.deck.set(DECK_GOLD, 0);
    fly(FX_GOLD, {20, 50});
    // 7 is the amount of a single payment; paying again on a later frame would give 14 or more.
    EXPECT_EQ(account.warigari.deck.get(DECK_GOLD), 7);
}
