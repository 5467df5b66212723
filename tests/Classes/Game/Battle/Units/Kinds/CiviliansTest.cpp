/*
 * Follows the civilians from the phone booth to the edge of the map, and with them the infected
 * and the cop. A booth counts down while the hero is near and then frees a follower, who joins
 * units->escortList, trails the hero and wins the stage once enough of them are rescued. The
 * infected turn into zombies instead. Distances and times are set just to either side of a limit,
 * so that a test shows where it lies.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerHuman.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "tests/fixtures/KindTest.h"

class CiviliansTest : public KindTest {
protected:
    PlayerPhoneBooth* addBooth(float seconds) {
        auto* const booth = static_cast<PlayerPhoneBooth*>(addObject(OBJECT_RESCUE_BOOTH, 1000));
        // waitTime runs down while waitTotal keeps the start, which gives the halfway point.
        booth->waitTime = booth->waitTotal = seconds;
        return booth;
    }
    // Makes a civilian in the state in which a booth releases one: following, marked on the
    // minimap and walking.
    PlayerHuman* addFollower(float x) {
        auto* const human = static_cast<PlayerHuman*>(units->addHuman(UNIT_CIVILIAN1, 1, {x, 500}));
        human->following = human->minimapMarked = true;
        human->setMotion(MOTION_WALK);
        return human;
    }

    // The call may bring a truck or a gate, so both count.
    int reinforcements() const { return countOf(ZOMBIE_TRUCK) + countOf(OBJECT_EVENT_GATE); }
    bool isFreed(float seconds) {
        return playUntil([&] { return !units->escortList.empty(); }, seconds);
    }
};

TEST_F(CiviliansTest, TheBoothCountsWhileTheHeroIsThereAndCallsZombiesOnceHalfway) {
    battle->stage.baseWaves[0].group = {.entries = {{{ZOMBIE_WALKER, 0, 9}}}, .count = 1};
    battle->stage.baseWaves[0].spawnInterval = 5;
    PlayerPhoneBooth* const booth = addBooth(4);
    Player* const hero = addHeroDummy(1000);
    // 1.9 of 4 s leave 2.1, just short of halfway. The 3 s without the hero change nothing; one
    // more second with him passes 2 and makes the call.
    playSeconds(1.9f);
    hero->pos.x = 500;
    playSeconds(3);
    EXPECT_NEAR(booth->waitTime, 2.1f, 0.05f);
    EXPECT_EQ(reinforcements(), 0);

    hero->pos.x = 1000;
    playSeconds(1);
    EXPECT_EQ(reinforcements(), 1);

    ASSERT_TRUE(playUntil([booth] { return booth->invisible; }, 5));
    EXPECT_FALSE(booth->addDamage(-booth->get(PLAYER_HP))) << "a burn would still lose the stage";
    ASSERT_TRUE(isFreed(5));
    const auto* const human = static_cast<PlayerHuman*>(units->escortList[0]);
    EXPECT_TRUE(human->following && human->minimapMarked);
    EXPECT_TRUE(leaves(OBJECT_RESCUE_BOOTH));
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
}

TEST_F(CiviliansTest, ATutorialSaysWhenTheBoothCountsAndGetsFiveZombies) {
    addBooth(2);
    addHeroDummy(1000);
    graphics->tutorialMode = true;
    // In this state of the dialogue the booth doesn't count, although the hero stands beside it.
    DialogueManager::Instance()->state = DialogueManager::TUTORIAL_HIGHLIGHT;
    EXPECT_FALSE(isFreed(5));

    DialogueManager::Instance()->state = DialogueManager::TUTORIAL_SCRIPTED;
    EXPECT_TRUE(isFreed(5));
    EXPECT_EQ(countOf(ZOMBIE_WALKER), 5);
    graphics->tutorialMode = false;
}

TEST_F(CiviliansTest, TheFreedOneWaitsForRoomAndHisPlaceIgnoresTheZoom) {
    std::array<float, 2> distances{};
    addHeroDummy(1000);
    for (const int zoomed : {0, 1}) {
        map->zoom = zoomed ? 0.5f : 1;
        addBooth(0);
        // addMine returns null when there is no room left, which ends the loop. On the full field
        // the freed one has to wait; he appears as soon as the mines are gone.
        std::vector<Player*> crowd;
        while (Player* const mine = units->addMine(0, nullptr, nullptr, 0, {})) crowd.push_back(mine);
        EXPECT_FALSE(isFreed(4));

        for (Player* mine : crowd) mine->removed = true;
        ASSERT_TRUE(isFreed(0.1f));
        // His distance from the booth at 1000 has to be the same at zoom 1 and 0.5.
        distances[zoomed] = units->escortList[0]->pos.x - 1000;
        units->escortList[0]->minimapMarked = false;
        units->escortList[0]->removed = true;
        ASSERT_TRUE(leaves(OBJECT_RESCUE_BOOTH));
    }
    EXPECT_EQ(distances[0], distances[1]);
}

TEST_F(CiviliansTest, TheBoothBreaksBelowHalfItsHpAndItsFallLoses) {
    Player* const booth = addBooth(10);
    // Half of 101 is taken as a whole number, 50: at 50 the booth is still intact in row 0, at 49
    // it shows row 3.
    booth->set(PLAYER_MAXHP, 101);
    booth->set(PLAYER_HP, 50);
    playSeconds(2);
    EXPECT_EQ(booth->aniIndex, 0);
    booth->set(PLAYER_HP, 49);
    playSeconds(2);
    EXPECT_EQ(booth->aniIndex, 3);

    booth->setMotion(MOTION_DOWN);
    booth->setMotion(MOTION_DIE);
    EXPECT_TRUE(leaves(OBJECT_RESCUE_BOOTH));
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

TEST_F(CiviliansTest, OneLeftBehindWaitsUntilTheHeroHasStayedWithHim) {
    PlayerHuman* const human = addFollower(1000);
    // Standing still, he keeps the distances exact: 649 is still near enough, 651 is not.
    human->moveSpeed = 0;
    Player* const hero = addHeroDummy(1649);
    EXPECT_FALSE(reaches(human, MOTION_STUN, 0.1f));
    hero->pos.x = 1651;
    ASSERT_TRUE(reaches(human, MOTION_STUN, 0.1f));
    // No length of time frees him while the hero stays away.
    EXPECT_FALSE(reaches(human, MOTION_WALK, 10));

    // At 199 the hero is with him, but he must stay: 4.9 s are too short, and the walk resumes
    // before 9.1 s are over.
    hero->pos.x = 1199;
    EXPECT_FALSE(reaches(human, MOTION_WALK, 4.9f));
    EXPECT_TRUE(reaches(human, MOTION_WALK, 4.2f));
}

TEST_F(CiviliansTest, WhoeverCheersIsNotLeftBehind) {
    PlayerHuman* const human = addFollower(1000);
    addHeroDummy(1651);
    ASSERT_TRUE(reaches(human, MOTION_STUN, 0.1f));
    human->setMotion(MOTION_VICTORY);
    human->canChangeMotion = false;
    // The hero is still 651 away. Were the cheering man left behind again, the next frame would
    // set a new wait.
    human->waitTime = 0;
    play(1);
    EXPECT_EQ(human->waitTime, 0) << "he would worry the hero in each frame";
}

TEST_F(CiviliansTest, TheRescuedWalkOffTheMapAndTheLastOneWins) {
    battle->stage.rescueTotal = 2;
    addHeroDummy(400);
    Player* const first = addFollower(310);
    ASSERT_TRUE(playUntil([&] { return battle->stage.rescued == 1; }));
    // Once rescued he can't be stopped any more and keeps walking off.
    first->setMotion(MOTION_STUN);
    EXPECT_EQ(first->motion, MOTION_WALK);

    const float x = first->pos.x;
    graphics->setAniPause(true);
    play(5);
    graphics->setAniPause(false);
    EXPECT_EQ(first->pos.x, x);
    EXPECT_TRUE(leaves(UNIT_CIVILIAN1, 30));
    // Leaving the map this way must not pass for the loss of a guarded person.
    EXPECT_FALSE(battle->stage.failureMarks[FAILURE_GUARDED_LOST]);
    EXPECT_EQ(battle->state, BATTLE_RUNNING);

    addFollower(310);
    EXPECT_TRUE(playUntil([&] { return battle->state == BATTLE_WON; }));
}

TEST_F(CiviliansTest, OnlyAFollowersDeathLoses) {
    // Added without following anyone, so his death costs nothing; the follower's below loses the
    // battle.
    units->addHuman(UNIT_CIVILIAN1, 1, {800, 500})->setMotion(MOTION_DIE);
    ASSERT_TRUE(leaves(UNIT_CIVILIAN1));
    EXPECT_EQ(battle->state, BATTLE_RUNNING);

    addFollower(800)->setMotion(MOTION_DIE);
    ASSERT_TRUE(leaves(UNIT_CIVILIAN1));
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

TEST_F(CiviliansTest, TheInfectedComeIntoPlayInViewAndTurnWithoutAKill) {
    battle->stage.set(STAGE_INFO_KILLS, 0);
    // Each infected is paired with the zombie it must become.
    for (const auto& [id, zombie] :
         {std::pair{ZOMBIE_INFECTED1, 10002}, {ZOMBIE_INFECTED2, ZOMBIE_MUTATING}}) {
        const Player* const person = addEnemy(id, 1500);
        ASSERT_TRUE(playUntil([person] { return !person->invisible; }, 20));
        // They start at 1500, beyond the right edge of a 1280 wide screen, and show themselves
        // once inside it.
        EXPECT_LT(person->pos.x, 1280);
        ASSERT_TRUE(leaves(id, 200));
        ASSERT_EQ(countOf(zombie), 1);
        find(zombie)->removed = true;
    }
    EXPECT_EQ(battle->stage.get(STAGE_INFO_KILLS), 0);
}

TEST_F(CiviliansTest, NoZombieComesOfTheInfectedOnceTheBattleIsDecided) {
    addEnemy(ZOMBIE_INFECTED2, 800)->setMotion(MOTION_DIE);
    // The dying has already begun, so the outcome has to be looked at when the zombie would
    // appear, not when the death starts.
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(leaves(ZOMBIE_INFECTED2));
    EXPECT_EQ(countOf(ZOMBIE_MUTATING), 0);
}

TEST_F(CiviliansTest, TheCopKeepsHittingStaggersWhenHitAndWalksOnAfterwards) {
    Player* const cop = units->addArmy(UNIT_COP, 1, Vec2{300, 500}, false, 0);
    Player* const victim = addZombieDummy(500);
    for (int hit = 0; hit < 12; ++hit) ASSERT_TRUE(isHurt(victim, 3)) << hit;

    const float x = cop->pos.x;
    cop->addDamage(-1);
    cop->setKnockBack(100, 1);
    // Row 13 is the stagger. It plays within MOTION_ATTACK_1, so he goes on hitting afterwards,
    // and the knock-back doesn't move him.
    EXPECT_TRUE(playUntil([cop] { return cop->aniIndex == 13; }));
    EXPECT_EQ(cop->motion, MOTION_ATTACK_1);
    EXPECT_TRUE(isHurt(victim, 3));
    EXPECT_EQ(cop->pos.x, x);

    victim->setMotion(MOTION_DIE);
    EXPECT_TRUE(reaches(cop, MOTION_WALK));
}

TEST_F(CiviliansTest, OnlyTheCopsSecondAttackStuns) {
    units->addArmy(UNIT_COP, 1, Vec2{300, 500}, false, 0);
    const Player* const victim = addZombieDummy(500);
    constexpr int frames = 30 * framesPerSecond;
    int stunned = 0;
    for (int i = 0; i < frames; ++i) {
        play(1);
        // Counts the frames the victim spends stunned in 30 s: some, but less than half, which
        // tells the second attack from the first without watching single blows.
        stunned += victim->motion == MOTION_STUN;
    }
    EXPECT_GT(stunned, 0);
    EXPECT_LT(stunned, frames / 2);
}
