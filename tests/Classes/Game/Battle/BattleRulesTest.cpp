/*
 * Tries the rules of a battle one at a time on an almost empty field. A test puts units, timers or
 * stage data in place by hand, paints some frames of fixed length and looks at the state, the
 * units and the stage afterwards. Where another battle type is needed, the field is rebuilt
 * through restart, which also replaces the unit manager, so units added before it are gone.
 */
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "tests/fixtures/BattleTest.h"

// The manager's own frames, on the bare field.
class BattleRules : public BattleTest {
protected:
    static constexpr int soldierId = 1013;

    void SetUp() override {
        BattleTest::SetUp();
        stage = &battle->stage;
        stage->mode = STAGE_MODE_PLAIN;
        stage->timeLeft = stage->timeLimit = 100;
    }

    // Both frame times are set anew for each frame, so a change that painting makes to them
    // doesn't carry over into the next one. Twenty frames at the default length are one second
    // before the game speed is applied.
    void run(int count, float seconds = 0.05f) {
        for (int i = 0; i < count; ++i) {
            graphics->frameTime = graphics->rawFrameTime = seconds;
            battle->paint();
            graphics->removeUnusedSprite();
        }
    }
    bool runsTo(int state, int count = 400) {
        while (battle->state != state && count-- > 0) run(1);
        return battle->state == state;
    }
    // With nothing on the field.
    void restart(eBattleType type, int mode) {
        // The map's target may be one of the units that go with the old manager, so it is cleared,
        // and units is pointed at the new manager before anything is added. The stage is reset
        // before its type, mode and time are written, and the battle is set running last, when all
        // of this is in place.
        battle->playerManager.reset();
        battle->effects->removeAll();
        battle->bullets->removeAll();
        map->target = nullptr;
        battle->playerManager = std::make_unique<PlayerManager>();
        units = battle->playerManager.get();
        stage->reset();
        stage->type = type;
        stage->mode = mode;
        stage->enemyScale = 1;
        stage->timeLeft = 100;
        hud->init(type);
        battle->setState(BATTLE_RUNNING);
    }

    Player* addHero(float x = 100) { return units->addHero(1, 10, Vec2{x, 500}, false); }
    Player* addWalker(float x = 2500) { return units->addStageEnemy(ZOMBIE_WALKER, Vec2{x, 500}); }
    Player* addEnemyBase() { return units->addBarricade(OBJECT_ZOMBIE_BASE, 1, false); }
    static void fell(Player* unit) {
        unit->set(PLAYER_HP, 0);
        unit->setMotion(MOTION_DIE);
    }
    static void wound(Player* unit, int percent) {
        unit->set(PLAYER_HP, unit->get(PLAYER_MAXHP) * percent / 100);
    }

    int walkers() const {
        return static_cast<int>(std::ranges::count_if(
            units->units, [](const auto& unit) { return unit && unit->id() == ZOMBIE_WALKER; }));
    }
    // A count of 0 leaves the group without an entry but the generator active, which is how a wave
    // without enemies is made.
    static StageInfo::Generator walkersOf(int count, float countdown, float interval) {
        StageInfo::Generator generator{
            .active = true, .countdown = countdown, .group = {}, .spawnInterval = interval};
        generator.group.entries[0] = {ZOMBIE_WALKER, 0, count};
        generator.group.count = count > 0;
        return generator;
    }

    StageInfo* stage = nullptr;
};

TEST_F(BattleRules, EachBattleEndsByItsOwnRule) {
    // The events are kept as functions and called after restart, since units made earlier would
    // have gone with the old manager.
    const auto timeIsUp = [&] { stage->timeLeft = 0.01f; };
    const auto enemyBaseFalls = [&] { fell(addEnemyBase()); };
    const auto ownBaseFalls = [&] { fell(units->addBarricade(OBJECT_OWN_BASE, 1, false)); };
    const auto bossFalls = [&] { fell(units->boss = addWalker()); };
    // A world boss counts as beaten by the HP that is shown; its PLAYER_HP stays as it was.
    const auto worldBossFalls = [&] { (units->boss = addWalker())->hpShown = 0; };
    // Order matters in the guild cases: the one that comes anew sets the guild's id and its
    // running battle in the account, which restart doesn't touch, and the next case builds on that
    // until leave ends it. The way out of an escape lies between x 2700 and 2850. When both bases
    // fall before the same frame, the player wins.
    const struct {
        const char* what;
        eBattleType type;
        int mode;
        std::function<void()> event;
        int end;
    } cases[] = {
        {"time", BATTLE_STAGE, STAGE_MODE_PLAIN, timeIsUp, BATTLE_LOST},
        {"own base", BATTLE_STAGE, STAGE_MODE_PLAIN, ownBaseFalls, BATTLE_LOST},
        {"enemy base", BATTLE_STAGE, STAGE_MODE_PLAIN, enemyBaseFalls, BATTLE_WON},
        {"both bases", BATTLE_STAGE, STAGE_MODE_PLAIN, [&] { ownBaseFalls(), enemyBaseFalls(); }, BATTLE_WON},
        {"base before a target", BATTLE_STAGE, STAGE_MODE_TARGET, enemyBaseFalls, BATTLE_RUNNING},
        {"target", BATTLE_STAGE, STAGE_MODE_TARGET, bossFalls, BATTLE_WON},
        {"not yet out", BATTLE_STAGE, STAGE_MODE_ESCAPE, [&] { addHero(2700); }, BATTLE_RUNNING},
        {"escape", BATTLE_STAGE, STAGE_MODE_ESCAPE, [&] { addHero(2850); }, BATTLE_WON},
        {"caught", BATTLE_STAGE, STAGE_MODE_CHASE, [&] { fell(units->chaseTarget = addWalker()); },
         BATTLE_WON},
        {"got away", BATTLE_STAGE, STAGE_MODE_CHASE, [&] { units->chaseTarget = addWalker(2950); },
         BATTLE_LOST},
        {"dungeon's boss", BATTLE_BOSS_DUNGEON, STAGE_MODE_NONE, bossFalls, BATTLE_WON},
        {"base in a dungeon", BATTLE_GUILD_DUNGEON, STAGE_MODE_NONE, ownBaseFalls, BATTLE_LOST},
        {"camp", BATTLE_CAMP, STAGE_MODE_NONE, enemyBaseFalls, BATTLE_WON},
        {"time in a camp", BATTLE_CAMP, STAGE_MODE_NONE, timeIsUp, BATTLE_LOST},
        {"world boss", BATTLE_WORLD_BOSS, STAGE_MODE_NONE, [&] { addHero(), worldBossFalls(); }, BATTLE_WON},
        {"and all heroes with it", BATTLE_WORLD_BOSS, STAGE_MODE_NONE, worldBossFalls, BATTLE_LOST},
        {"guild without a team", BATTLE_GUILD_BOSS, STAGE_MODE_NONE, [] {}, BATTLE_LOST},
        {"guild that comes anew", BATTLE_GUILD_BOSS, STAGE_MODE_NONE,
         [&] { account->guild.id = 1, account->guild.bossBattle.running = true; }, BATTLE_RUNNING},
        {"and never does", BATTLE_GUILD_BOSS, STAGE_MODE_NONE, timeIsUp, BATTLE_LOST},
        {"guild that is lost by then", BATTLE_GUILD_BOSS, STAGE_MODE_NONE, [&] { account->guild.leave(); },
         BATTLE_LOST},
        {"wave", BATTLE_HERO, STAGE_MODE_NONE, [&] { hud->setHeroModeHeroInfo(0, addHero()); },
         BATTLE_HERO_NEXT_WAVE},
        {"a run ends as won", BATTLE_HERO, STAGE_MODE_NONE, [&] { addWalker(); }, BATTLE_WON},
    };
    for (const auto& c : cases) {
        restart(c.type, c.mode);
        c.event();
        units->calDrawOrder();
        run(1);
        EXPECT_EQ(battle->state, c.end) << c.what;
    }
    // The last case, a hero battle without a hero in the panel, ends in BATTLE_WON while this flag
    // stays down, so the state alone is no proof of a victory.
    EXPECT_FALSE(hud->wonFlag);
}

TEST_F(BattleRules, ABattleIsDecidedOnce) {
    Player* const enemy = addWalker();
    units->calDrawOrder();
    battle->setState(BATTLE_WON);
    EXPECT_TRUE(enemy->isDying());

    for (const int state : {BATTLE_WON, BATTLE_ITEM_INFO, BATTLE_DIALOGUE}) {
        battle->coverResult(state);
        // The 3 is a marker: if one of the two calls below entered a state anew, it would not be
        // expected to survive.
        hud->subState = 3;
        battle->setState(BATTLE_LOST);
        battle->setState(BATTLE_WON);
        EXPECT_EQ(battle->state, state);
        EXPECT_EQ(hud->subState, 3) << state;
    }

    // Going on to the next floor makes the battle undecided again. A dialogue opened by setState
    // then covers no result, so the defeat is accepted, unlike after coverResult.
    battle->setState(BATTLE_INFINITY_NEXT);
    battle->setState(BATTLE_DIALOGUE);
    battle->setState(BATTLE_LOST);
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

TEST_F(BattleRules, ClockAndStorageFollowTheGameSpeedAndStandOutsidePlay) {
    // Six frames of 0.05 make 0.3 seconds, and level 2 runs at 1.8, so 0.54 seconds leave the
    // clock. The storage grows by the income: two payments of 3 give 6, and the next would give 9
    // but stops at 7.
    hud->speedLevel = 2;
    battle->setAnimationSpeed(1);
    hud->setStorage(7);
    stage->set(STAGE_INFO_INCOME, 3);
    battle->setDelay(0, 0.12f, true);
    run(6);
    EXPECT_NEAR(stage->timeLeft, 100 - 0.3f * 1.8f, 0.001f);
    EXPECT_EQ(hud->storage, 6);
    run(6);
    EXPECT_EQ(hud->storage, 7);

    const float left = stage->timeLeft;
    for (const int state : {BATTLE_PAUSED, BATTLE_READY, BATTLE_LAST_WAVE, BATTLE_DIALOGUE}) {
        battle->setState(state);
        run(1);
        EXPECT_EQ(stage->timeLeft, left) << state;
        EXPECT_EQ(graphics->frameTime, 0.05f) << state;
        EXPECT_FALSE(graphics->getAniPause()) << state;
    }
}

TEST_F(BattleRules, AGeneratorRunsItsRounds) {
    StageInfo::Generator& generator = stage->generators[3] = walkersOf(2, 0.5f, 0.1f);
    generator.roundPause = 1;
    generator.rounds = generator.roundsLeft = 3;
    stage->generators[4] = walkersOf(0, 0, 0);  // without enemies

    // Nine frames are 0.45 seconds, just short of the countdown of 0.5. By the twentieth, at 1.0,
    // both walkers of the first round are out, due at 0.5 and 0.6. The further rounds wait for the
    // pause of 1 second, and after three rounds of two the generator switches itself off.
    run(9);
    EXPECT_EQ(walkers(), 0);
    run(11);
    EXPECT_EQ(walkers(), 2);
    run(100);
    EXPECT_EQ(walkers(), 6);
    EXPECT_FALSE(generator.active);
}

TEST_F(BattleRules, ACrowdSlowsTheGenerators) {
    for (int i = 0; i < 25; ++i) addWalker();
    units->calDrawOrder();
    stage->generators[0] = walkersOf(1, 10, 0);
    run(6);
    // With 25 enemies on the field, the 0.3 seconds of these frames take only 0.1 from the
    // countdown, a third of the time that passed.
    EXPECT_NEAR(stage->generators[0].countdown, 9.9f, 0.001f);
}

TEST_F(BattleRules, TheFirstWaveComesInPlayAndTheLastWithOneScene) {
    Player* const hero = addHero(1500);
    Player* const base = addEnemyBase();
    base->set(PLAYER_DEF, 100);
    stage->baseWaves = {walkersOf(2, 0.7f, 0.1f), walkersOf(6, 0.3f, 2)};

    hero->setMotion(MOTION_IDLE);
    run(1);
    // At 69 percent the first wave starts while play goes on, and the hero is knocked back. The
    // base comes out of it with its defence raised from 100 to 150; the last wave, here at 29
    // percent, raises it to 1500.
    wound(base, 69);
    run(2);
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
    EXPECT_TRUE(base->removing);
    EXPECT_TRUE(hero->knockActive);
    run(10);
    EXPECT_EQ(walkers(), 2);
    EXPECT_FALSE(base->removing);
    EXPECT_EQ(base->get(PLAYER_DEF), 150);
    EXPECT_EQ(base->aniIndex, 1);

    Player* const fallen = units->addArmy(soldierId, 1, Vec2{100, 500}, false, 0);
    wound(base, 29);
    run(1);
    ASSERT_EQ(battle->state, BATTLE_LAST_WAVE);
    fell(fallen);
    run(1);
    EXPECT_FLOAT_EQ(graphics->timeScale, 0.72f);
    EXPECT_TRUE(fallen->isDying());
    ASSERT_TRUE(runsTo(BATTLE_RUNNING));
    EXPECT_EQ(base->get(PLAYER_DEF), 1500);

    // The rest of it outlasts the scene.
    ASSERT_TRUE(stage->baseWaves[1].active);
    // Six walkers at intervals of 2 seconds need about ten seconds, more than the scene lasts. The
    // wave must go on in play without bringing the scene back, hence the look at the state after
    // each frame.
    for (int i = 0; i < 200 && stage->baseWaves[1].active; ++i) {
        run(1);
        ASSERT_EQ(battle->state, BATTLE_RUNNING);
    }
    EXPECT_EQ(stage->baseWaves[1].group.entries[0].spawned, 6);
    EXPECT_FALSE(base->removing);
}

TEST_F(BattleRules, AHitPastAWaveStartsItHoweverGreatTheBase) {
    Player* const base = addEnemyBase();
    for (const int fullHp : {100, 1000, 20'000'001, 33'333'333, 2'000'000'000}) {
        stage->baseWaves = {walkersOf(1, 0.7f, 0.1f), walkersOf(1, 0.3f, 0.1f)};
        base->removing = false;
        base->set(PLAYER_MAXHP, fullHp);
        base->set(PLAYER_HP, fullHp);
        // Dividing first keeps the largest case within an int: 2,000,000,000 / 10 * 9 is
        // 1,800,000,000. The hit would leave about 10 percent, but the loss is held near 69, at
        // the first wave's mark, so that this wave isn't skipped.
        base->addDamage(-(fullHp / 10 * 9));
        run(1);
        EXPECT_TRUE(stage->baseWaves[0].announced) << fullHp;
        EXPECT_NEAR(base->hpPercent(), 69, 1) << fullHp;
    }
}

// Until its end the base can't be hurt.
TEST_F(BattleRules, AWaveGoesOnWhenItsBaseIsHealed) {
    Player* const base = addEnemyBase();
    stage->baseWaves = {walkersOf(2, 0.7f, 0.1f), walkersOf(1, 0.3f, 0.1f)};
    wound(base, 69);
    run(1);
    ASSERT_TRUE(base->removing);

    // Lifts the base back above the mark while its wave runs. If the wave still depended on the HP
    // after its start, it would stop here and leave the base closed for good.
    wound(base, 80);
    run(20);
    EXPECT_EQ(walkers(), 2);
    EXPECT_FALSE(base->removing);
}

TEST_F(BattleRules, ALastWaveWithoutEnemiesLeavesTheBaseOpen) {
    wound(addEnemyBase(), 10);
    stage->baseWaves[0] = walkersOf(0, 0.5f, 1);
    ASSERT_TRUE(runsTo(BATTLE_LAST_WAVE));
    ASSERT_TRUE(runsTo(BATTLE_RUNNING));
    EXPECT_FALSE(units->enemyBase->removing);
}

TEST_F(BattleRules, ACampsWaveSendsTheSquadsThatWereDeployed) {
    restart(BATTLE_CAMP, STAGE_MODE_NONE);
    CampBattleInfo& camp = account->campBattle;
    camp.opponent = std::make_unique<ClientUserInfoEx>();
    for (const int id : std::array<int, 3>{1, soldierId, UNIT_MEDIC}) {
        PlayerInfo& member = *camp.opponent->members.emplace_back(std::make_unique<PlayerInfoForNet>());
        member.paste(*account->findPlayer(id));
    }
    // The hero's timer and the cooldowns stand at 100, far beyond these 17 frames, so the
    // opponent's usual arrivals don't add to the count and the three new enemies come from the
    // wave.
    camp.heroTimer = 100;
    camp.slots[0] = {.id = soldierId, .squadSize = 3, .deployed = 0, .cooldownLeft = 100};
    camp.slots[1] = {.id = UNIT_MEDIC, .squadSize = 2, .deployed = 2, .cooldownLeft = 100};
    Player* const base = units->addBarricade(OBJECT_OWN_BASE, 1, true);
    stage->baseWaves[0] = walkersOf(0, 0.2f, 0.5f);
    run(2);
    const int before = units->enemyCount();

    wound(base, 10);
    run(5);
    EXPECT_EQ(units->enemyCount(), before + 3);
    EXPECT_TRUE(base->removing);
    run(10);
    EXPECT_FALSE(base->removing);
}

TEST_F(BattleRules, TheChasedOneTurnsCallsAGateAndRunsOn) {
    restart(BATTLE_STAGE, STAGE_MODE_CHASE);
    Player* const chased = units->chaseTarget = addWalker(1500);
    chased->facingFlipped = true;
    // After 4 frames, at least 0.2 seconds, the delay of 0.1 is over: the target has turned round
    // and the gate stands. The run time of 0.5 ends within the next 12 frames, at least 0.6
    // seconds, and the target turns again to run on.
    stage->chase.steps[0] = {
        .state = StageInfo::CHASE_WAITING, .delay = 0.1f, .runTime = 0.5f, .generator = 11};

    run(4);
    EXPECT_FALSE(chased->facingFlipped);
    EXPECT_EQ(std::ranges::count(units->all(), OBJECT_EVENT_GATE, &Player::id), 1);
    run(12);
    EXPECT_TRUE(chased->facingFlipped);
    EXPECT_EQ(stage->chase.steps[0].state, StageInfo::CHASE_DONE);

    chased->addBuff(BUFF_CONFUSE, 10000, 5000, false);
    // Starting at CHASE_TURNED leaves only the turn back, which now falls into the confusion.
    // Clearing the buffs must then give the direction of flight, not the one from before the turn.
    stage->chase.steps[1] = {.state = StageInfo::CHASE_TURNED, .delay = 0, .runTime = 0.1f, .generator = 11};
    run(4);
    chased->initBuff();
    EXPECT_TRUE(chased->facingFlipped) << "after his confusion";
}

// One that counts as running would keep the lobby's tutorials from starting.
TEST_F(BattleRules, ADefeatEndsTheDialogueOfAChase) {
    restart(BATTLE_STAGE, STAGE_MODE_CHASE);
    units->chaseTarget = addWalker(1500);
    stage->chase.steps[0] = {.state = StageInfo::CHASE_WAITING, .dialogue = 101};
    ASSERT_TRUE(runsTo(BATTLE_DIALOGUE, 4));
    ASSERT_TRUE(DialogueManager::Instance()->isDialogueRunning());

    // The manager is a single instance that outlives the battle, so the defeat itself has to end
    // the dialogue there.
    battle->setState(BATTLE_LOST);
    EXPECT_FALSE(DialogueManager::Instance()->isDialogueRunning());
}

TEST_F(BattleRules, GuardsComeInTimeAndTheirDialogueStopsTheBattle) {
    restart(BATTLE_STAGE, STAGE_MODE_GUARD);
    stage->subMissions[1] = {MISSION_GUARD, UNIT_CIVILIAN1, ""};
    stage->guards[0] = {
        .active = true, .delay = 0.1f, .count = 2, .unitId = UNIT_CIVILIAN1, .x = 600, .dialogue = 101};
    Player* const enemy = addWalker();

    ASSERT_TRUE(runsTo(BATTLE_DIALOGUE, 4));
    EXPECT_EQ(std::ranges::count(units->all(), true, &Player::minimapMarked), 2);
    const float x = enemy->pos.x;
    run(20);
    EXPECT_EQ(enemy->pos.x, x);

    hud->autoHero = true;
    canvas->setGameState(GameState::Battle);
    // The field is written directly, so the dialogue under way goes on and isn't entered a second
    // time. With the hero on automatic it must come to its end without a tap.
    battle->state = BATTLE_DIALOGUE;
    EXPECT_TRUE(runsTo(BATTLE_RUNNING, 2000));
}

TEST_F(BattleRules, SubMissions) {
    addHero();
    // With a limit of 100 this makes 30 seconds of play. The time missions compare milliseconds
    // and want less than the goal: 30000 passes against 30001 and fails against 30000. Of the two
    // deaths below only the walker's counts, so a goal of one kill is reached and one of two is
    // not.
    stage->timeLeft = 70;
    stage->missionCounter = 4;
    stage->rescueTotal = 1;
    stage->failureMarks[FAILURE_SKILL_USED] = true;
    battle->procEnemyDie(*addWalker());
    battle->procEnemyDie(*units->addArmy(UNIT_PIERROT, 1, {}, false, 0));  // a zombie of the player's

    const struct {
        int kind;
        int goal;
        bool done;
    } cases[] = {
        {MISSION_TIME, 30001, true},
        {MISSION_TIME3, 30000, false},
        {MISSION_KILLS, 1, true},
        {MISSION_KILLS, 2, false},
        {MISSION_COMBO, 4, true},
        {MISSION_RESCUE, 0, false},
        {MISSION_NO_ARMY, 0, true},
        {MISSION_NO_SKILL, 0, false},
        {MISSION_LEADER, 1, true},
        {MISSION_LEADER, 2, false},
        {6, 0, false},
    };
    for (const auto& c : cases) {
        stage->subMissions[2] = {c.kind, c.goal, ""};
        EXPECT_EQ(battle->checkMission(2), c.done) << c.kind << " " << c.goal;
    }
}

TEST_F(BattleRules, ABossThatCannotBeMadeLosesTheBattle) {
    // The boss's id is one above this parameter, as the next test shows with ZOMBIE_WALKER - 1.
    // When no such unit can be made, the entrance has nobody to wait for, so the battle is lost at
    // once.
    stage->modeParameter = 19998;
    battle->setState(BATTLE_BOSS_ENTERS);
    run(1);
    EXPECT_EQ(battle->state, BATTLE_LOST);
}

TEST_F(BattleRules, AHeroKilledWhileABossHoldsHimDiesAfterwards) {
    restart(BATTLE_STAGE, STAGE_MODE_TARGET);
    stage->modeParameter = ZOMBIE_WALKER - 1;
    Player* const soldier = units->addArmy(soldierId, 1, Vec2{1000, 500}, false, 0);
    battle->setState(BATTLE_BOSS_ENTERS);
    run(3);
    ASSERT_FALSE(soldier->canChangeMotion);

    // The soldier's HP is gone, but the scene has locked his motion, so the dying can't start
    // here. It has to be made up for when play resumes, or he would stand on the field with 0 HP.
    fell(soldier);
    ASSERT_TRUE(runsTo(BATTLE_RUNNING));
    EXPECT_TRUE(soldier->isDying());
}

TEST_F(BattleRules, WaitingMembersOfAHeroBattleEnterOneByOne) {
    restart(BATTLE_HERO, STAGE_MODE_NONE);
    hud->setHeroModeHeroInfo(0, addHero());
    const std::array waiting = {addWalker(), addWalker()};
    for (Player* unit : waiting) unit->invisible = true;
    battle->initNewGameForHeroBattle();
    battle->setState(BATTLE_HERO_WAVE_START);
    ASSERT_TRUE(runsTo(BATTLE_RUNNING));

    run(90);  // 5.4 seconds
    EXPECT_EQ(battle->state, BATTLE_RUNNING);
    EXPECT_EQ(std::ranges::count(waiting, true, &Player::invisible), 1);
}

TEST_F(BattleRules, AWolfInItsLastAttackIsNoWaitingMember) {
    restart(BATTLE_HERO, STAGE_MODE_NONE);
    hud->setHeroModeHeroInfo(0, addHero());
    Player* const wolf = addWalker();
    wolf->invisible = true;
    wolf->motion = MOTION_AFTER_DEATH;
    const float x = wolf->pos.x;
    battle->initNewGameForHeroBattle();
    battle->setState(BATTLE_RUNNING);
    units->calDrawOrder();

    // Called directly, so nothing else in a frame can move the wolf. An invisible unit otherwise
    // counts as waiting and is brought in; in MOTION_AFTER_DEATH it is neither moved nor taken for
    // an opponent still to come, so the wave is over.
    battle->procHeroBattle();
    EXPECT_EQ(wolf->pos.x, x);
    EXPECT_EQ(battle->state, BATTLE_HERO_NEXT_WAVE);
}

TEST_F(BattleRules, ItemsOfAHeroBattle) {
    restart(BATTLE_HERO, STAGE_MODE_NONE);
    Player* const hero = addHero();
    units->calDrawOrder();
    const auto use = [this](int id) {
        EtcItemInfo item;
        item.set(ETC_ITEM_ID, id);
        battle->doEtcItemHeroMode(&item);
        return item.get(ETC_ITEM_ID) == -1;
    };

    hero->set(PLAYER_MAXHP, 1000);
    hero->set(PLAYER_HP, 100);
    // Each item has to be used up, which shows in its id becoming -1; a refused one would stop the
    // chain. Together they lift the HP from 100 to 900 of 1000.
    EXPECT_TRUE(use(399902) && use(399903) && use(399905));
    EXPECT_EQ(hero->get(PLAYER_HP), 900);
    EXPECT_TRUE(hero->hasBuff(BUFF_DEF));
    EXPECT_FALSE(use(399901));

    hud->setHeroModeHeroInfo(0, hero);
    account->findHero(2)->set(PLAYER_OWNED, 1);
    ASSERT_TRUE(account->heroBattle.deck.addSlotIdx(account->findHero(2), 2));
    EXPECT_TRUE(use(399907));
    ASSERT_TRUE(hud->heroPanel[1].hero);
    EXPECT_EQ(hud->heroPanel[1].hero->id(), 2);
}

TEST_F(BattleRules, CooldownsGoWithTheLead) {
    auto* const first = dynamic_cast<PlayerHero*>(addHero());
    auto* const second = dynamic_cast<PlayerHero*>(units->addHero(2, 10, {}, true));
    first->skillTable[0]->cooldown = 3;
    second->setDelayLeft(UNIT_TIMER_SKILL1, 4);

    // The leading hero's cooldown is kept in the skill table, that of a hero on automatic in a
    // unit timer. Handing over the lead has to carry both across: the first hero's 3 goes into the
    // timer, the second's 4 into the table. Otherwise a change of lead would forget them.
    battle->setPlayableHero(second);
    EXPECT_EQ(hud->mainHero, second);
    EXPECT_TRUE(first->autoAdvance && !second->autoAdvance);
    EXPECT_EQ(first->getDelay(UNIT_TIMER_SKILL1), 3);
    EXPECT_EQ(second->skillTable[0]->cooldown, 4);
}
