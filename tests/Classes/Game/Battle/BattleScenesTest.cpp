/*
 * Plays battles from loading onwards and checks the order of states that a player would see. A
 * test chooses a stage or fills a deck, loads the battle and lets it play until a state, a step or
 * some other condition is reached; bases and bosses are felled by hand to get on. One battle
 * object serves for a whole test, so a loop has to release its resources before the next load. The
 * prologue runs through steps of its own, which are followed in the same way.
 */
#include "tests/fixtures/FightTest.h"
#include "tests/fixtures/GuildTest.h"

class BattleScenes : public FightTest {
protected:
    // The states that it goes through, up to this one.
    std::vector<int> statesUpTo(int last, int seconds = 40) {
        // The list begins with the state in force at the call and takes a state only when it
        // differs from the one before, so a state that is left and entered again shows twice. When
        // the time runs out the list simply lacks the last state, and the caller's comparison
        // shows how far it came.
        std::vector<int> states;
        playUntil(
            [&] {
                if (states.empty() || states.back() != battle->state) states.push_back(battle->state);
                return battle->state == last;
            },
            seconds);
        return states;
    }

    static void fell(Player* unit) {
        unit->set(PLAYER_HP, 0);
        // A scene may have locked the unit's motion, and then the dying would be refused.
        unit->canChangeMotion = true;
        unit->setMotion(MOTION_DIE);
    }

    std::vector<Color3B> picture() {
        std::vector<Color3B> samples;
        for (int y = 20; y < 720; y += 40) {
            for (int x = 20; x < 1280; x += 40) samples.push_back(pixel(x, y));
        }
        return samples;
    }
    // Where its middle hangs on the map.
    float sceneryX() const { return battle->map->toMap(battle->map->mapDrawPos).x; }
};

TEST_F(BattleScenes, AStageLoadsShowsItsFieldAndStarts) {
    chooseStage(0, 0);
    enterBattle();
    play(30);
    savePicture("battle_loading");
    play(19);
    ASSERT_EQ(battle->state, BATTLE_OPENING);
    EXPECT_EQ(battle->map->target, units().enemyBase);
    EXPECT_EQ(units().mainHero->motion, MOTION_OFF_SCREEN);

    EXPECT_EQ(statesUpTo(BATTLE_RUNNING), (std::vector<int>{BATTLE_OPENING, BATTLE_READY, BATTLE_RUNNING}));
    // The clock must stand during the opening and the banner, so the full limit is left when play
    // begins.
    EXPECT_EQ(battle->stage.timeLeft, battle->stage.timeLimit);
    EXPECT_TRUE(hud->autoHero);
    play(200);
    savePicture("battle_running");
    EXPECT_GT(units().mainHero->pos.x, 450);
}

TEST_F(BattleScenes, AnOpeningDialogueOrTutorialComesBeforeTheReadyBanner) {
    const struct {
        int row;
        int tutorial;
        int state;
    } cases[] = {
        {1, TUTORIAL_NONE, BATTLE_DIALOGUE},
        {0, TUTORIAL_ARTILLERY, BATTLE_TUTORIAL},
        {3, TUTORIAL_RESCUE, BATTLE_TUTORIAL},  // it has no continuation
    };
    for (const auto& c : cases) {
        if (c.tutorial != TUTORIAL_NONE) account->setTutorialFinish(c.tutorial, false);
        chooseStage(0, c.row);
        loadBattle();
        ASSERT_TRUE(until([this] { return !network->busy; }));
        EXPECT_EQ(statesUpTo(c.state), (std::vector<int>{BATTLE_OPENING, c.state})) << c.row;
        // Cancelling ends the tutorial and must still lead on to the banner. The dialogue of row 1
        // gets no such help and has to run out within the time that statesUpTo allows.
        if (c.tutorial != TUTORIAL_NONE) dialogue()->doButtonCancelTutorial();
        EXPECT_EQ(statesUpTo(BATTLE_RUNNING), (std::vector<int>{c.state, BATTLE_READY, BATTLE_RUNNING}))
            << c.row;
        battle->releaseGameRes();
    }
}

TEST_F(BattleScenes, NothingMovesInThePause) {
    startStage(0, 0);
    // The pause has to stop something that would visibly move: a live effect and a shaking map.
    // The popup gets time to settle before the first picture, so that a later difference would
    // come from the battle behind it.
    ASSERT_TRUE(playUntil([this] { return std::ranges::any_of(battle->effects->slots, &FX::alive); }));
    battle->map->setShake(20, 5);
    battle->openAutoReleasePopup();
    play(90);
    const std::vector<Color3B> before = picture();
    play(30);
    EXPECT_TRUE(picture() == before);
}

TEST_F(BattleScenes, ATargetEntersWhenTheBaseHasFallen) {
    startStage(0, 9);
    const float width = battle->map->mapWidth;
    const float scenery = sceneryX();
    fell(units().enemyBase);
    ASSERT_TRUE(reaches(BATTLE_BOSS_ENTERS));
    play(60);
    savePicture("battle_boss");
    EXPECT_EQ(statesUpTo(BATTLE_RUNNING),
              (std::vector<int>{BATTLE_BOSS_ENTERS, BATTLE_DIALOGUE, BATTLE_BOSS_ENTERS, BATTLE_RUNNING}));
    ASSERT_TRUE(units().boss);
    EXPECT_TRUE(units().boss->canChangeMotion && units().mainHero->canChangeMotion);
    EXPECT_TRUE(battle->stage.generators[9].active);
    // The map grows by 1920 for the boss, yet the scenery's middle may not move with it, or the
    // picture would jump.
    EXPECT_EQ(battle->map->mapWidth, width + 1920);
    EXPECT_NEAR(sceneryX(), scenery, 0.01f);
    EXPECT_FLOAT_EQ(graphics->timeScale, 1.2f);

    fell(units().boss);
    EXPECT_TRUE(reaches(BATTLE_WON, 1));
}

TEST_F(BattleScenes, ANewStateBreaksOffCutInAndSlowMotion) {
    const auto skyLight = [this] { return int{pixel(900, 150).r} + pixel(900, 150).g; };
    // The usual speed of 1.2 becomes 0.72 in the two scenes, a factor of 0.6, and 0.36 after a
    // victory, a factor of 0.3. The pause is left at once, so its case measures play, which must
    // be back at the full 1.2.
    const struct {
        int state;
        float speed;  // a little over a second later
    } cases[] = {
        {BATTLE_BOSS_ENTERS, 0.72f}, {BATTLE_LAST_WAVE, 0.72f}, {BATTLE_PAUSED, 1.2f}, {BATTLE_WON, 0.36f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.state);
        startStage(0, 9);
        play(10);
        const int light = skyLight();
        hud->setHeroSkillEffect();
        hud->startSlowMotion();
        play(15);
        // Makes sure that the cut-in has darkened the sky in the first place; otherwise the
        // brighter sky asked for below would prove nothing.
        ASSERT_LT(skyLight(), light * 2 / 3);

        battle->setState(c.state);
        if (c.state == BATTLE_PAUSED) battle->setState(BATTLE_RUNNING);
        play(1);
        EXPECT_GT(skyLight(), light * 3 / 4);
        play(35);
        EXPECT_FLOAT_EQ(graphics->timeScale, c.speed);
        battle->releaseGameRes();
    }
}

TEST_F(BattleScenes, ADefeatIsReportedOnce) {
    network->SendStageStartRequest(0, 0);
    ASSERT_TRUE(hears("28") && until([this] { return !network->busy; }));
    startStage(0, 0);
    battle->stage.timeLeft = 0;
    ASSERT_TRUE(reaches(BATTLE_LOST, 1));
    ASSERT_TRUE(hears("29") && until([this] { return !network->busy; }));
    savePicture("battle_lost");

    // Either fall could decide the battle again if it weren't lost already. Nothing may follow
    // from them, neither a new state nor another report to the server.
    fell(units().mainHero);
    fell(units().myBase);
    play(150);
    EXPECT_EQ(battle->state, BATTLE_LOST);
    EXPECT_EQ(server.order("received"), "");
}

TEST_F(BattleScenes, ALostConnectionReleasesTheBattleAtAnyTime) {
    const std::function<bool()> moments[] = {
        [this] { return battle->subState == 11; },  // with a map and units, but no pools
        [this] { return battle->subState == 40; },
        [this] { return battle->state == BATTLE_DIALOGUE; },
    };
    for (const auto& isTime : moments) {
        chooseStage(0, 1);
        enterBattle();
        ASSERT_TRUE(playUntil(isTime));
        network->doActionDisconnect();
        // The release has to cope with a battle that is only partly built. Pause and speed belong
        // to the graphics, which go on without the battle, so they must be put back as well.
        EXPECT_FALSE(battle->map || battle->playerManager || graphics->getAniPause());
        EXPECT_EQ(graphics->timeScale, 1);
        play(2);
        enterHome();
    }
    startStage(0, 0);
}

TEST_F(BattleScenes, PopupsCloseIntoTheBattle) {
    startStage(0, 0);
    const auto close = [this](const char* name, Vec2 place) {
        play(20);
        savePicture(name);
        tap(place);
        return reaches(BATTLE_RUNNING, 1);
    };

    battle->tipId = 5;
    lobby->autoRepeat = true;
    battle->openAutoReleasePopup();
    EXPECT_TRUE(close("battle_auto_release", {480, 510}));
    EXPECT_FALSE(lobby->autoRepeat || hud->autoHero);
    // Closing the other popup must not use up the tip. Only after the tip's own popup does it
    // count as shown, and its picture is freed.
    EXPECT_TRUE(account->checkBattleTip(5));

    battle->tipPicture = 1;
    battle->openTip();
    EXPECT_TRUE(close("battle_tip", {100, 100}));
    EXPECT_FALSE(account->checkBattleTip(5) || graphics->findAnimation("tip1"));

    ASSERT_FALSE(account->newZombies.empty());
    const int id = account->newZombies.front();
    battle->newZombie = {id, {2000, 5000, 10000}, 1};
    hud->newZombieAni = units().preload(id);
    battle->openPopup(BATTLE_NEW_ZOMBIE);
    EXPECT_TRUE(close("battle_new_zombie", {100, 100}));
    battle->checkNewZomibe();
    EXPECT_EQ(std::ranges::count(account->newZombies, id), 0);
}

TEST_F(BattleScenes, TheOtherBattlesOpenWithTheirScenes) {
    // A failed ASSERT leaves just the lambda, not the test, so the loop would go on with the stage
    // as it was.
    const auto bossDungeon = [this] { ASSERT_TRUE(account->bossDungeon.loadStageData(0)); };
    const auto guildDungeon = [this] { ASSERT_TRUE(account->guildDungeon.loadStageData(0)); };
    const auto worldBoss = [this] { ASSERT_TRUE(account->worldBoss.loadStageData()); };
    const struct {
        std::function<void()> choose;
        std::vector<int> states;
    } cases[] = {
        {bossDungeon, {BATTLE_BOSS_ENTERS, BATTLE_RUNNING}},
        {guildDungeon, {BATTLE_BOSS_ENTERS, BATTLE_RUNNING}},
        {worldBoss, {BATTLE_OPENING, BATTLE_READY, BATTLE_BOSS_ENTERS, BATTLE_RUNNING}},
    };
    account->bossDungeon.stages.resize(1);
    for (const auto& c : cases) {
        c.choose();
        loadBattle();
        SCOPED_TRACE(battle->stage.type);
        EXPECT_EQ(statesUpTo(BATTLE_RUNNING), c.states);
        ASSERT_TRUE(units().boss);
        EXPECT_TRUE(units().boss->bossGauge && units().boss->canChangeMotion);
        EXPECT_FALSE(units().enemyBase);
        // A battle may come without a main hero; if there is one, he must have entered by now.
        EXPECT_TRUE(!units().mainHero || units().mainHero->motion != MOTION_OFF_SCREEN);
        battle->releaseGameRes();
    }
}

TEST_F(BattleScenes, TeamsAndBoothAreReadyWhenPlayBegins) {
    PlayerInfo* const hero = account->stageDeck.getLeader();
    account->heroBattle.deck.addSlotIdx(hero, 1);
    account->warigari.deck.setLeader(hero);
    account->warigari.loadLevelData();
    ASSERT_TRUE(account->warigari.loadWaveData(0));
    GuildMessage().load();
    account->guild.boss->decks[0].addSlotIdx(hero, 1);

    const struct {
        eBattleType type;
        int opening;
    } cases[] = {
        {BATTLE_HERO, BATTLE_HERO_WAVE_START},
        {BATTLE_WARIGARI, BATTLE_READY},
        {BATTLE_GUILD_BOSS, BATTLE_BOSS_ENTERS},  // the boss itself ends that
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.type);
        // No stage is chosen here, so map and width are given by hand after the reset. The kills
        // are a leftover that loading has to clear.
        battle->stage.reset();
        battle->stage.type = c.type;
        battle->stage.map = 1;
        battle->stage.mapWidth = 3000;
        battle->stage.set(STAGE_INFO_KILLS, 7);  // of the battle before
        loadBattle();
        EXPECT_EQ(battle->stage.get(STAGE_INFO_KILLS), 0);
        EXPECT_EQ(statesUpTo(BATTLE_RUNNING), (std::vector<int>{c.opening, BATTLE_RUNNING}));
        // The same hero was put into the deck of each battle type; a count other than 1 would mean
        // a team left out or brought in twice.
        EXPECT_EQ(std::ranges::count(units().heroes(), hero->get(PLAYER_ID), &Player::id), 1);
        play(1);
        EXPECT_FALSE(battle->isDecided());
        savePicture("battle_type" + std::to_string(c.type));
        battle->releaseGameRes();
    }
}

TEST_F(BattleScenes, TheNextWaveOfAHeroBattleBringsANewTeamAndDropsTheOldSets) {
    const auto oppose = [this](const PlayerInfo& record) {
        auto& members = account->heroBattle.opponent.members;
        members.clear();
        members.emplace_back(std::make_unique<PlayerInfoForNet>())->copyFrom(record);
    };
    // These refer to the account's own heroes, not to the opponent's copies, so the resource name
    // can still be read after the members have been cleared.
    const PlayerInfo& first = *account->heroes[1];
    const PlayerInfo& second = *account->heroes[2];
    account->heroBattle.deck.clearSlots();
    account->heroBattle.deck.addSlotIdx(account->heroes[0].get(), 1);
    oppose(first);
    battle->stage.reset();
    battle->stage.type = BATTLE_HERO;
    loadBattle();
    ASSERT_TRUE(reaches(BATTLE_RUNNING));

    // The old enemy is taken off, the new opponent set and the next wave made ready without a
    // frame in between, so the rules never see the field without an enemy and can't act on it.
    units().getEnemy(0)->removed = true;
    units().calDrawOrder();
    oppose(second);
    battle->setHeroModeNextWave();
    battle->initNewGameForHeroBattle();
    battle->setState(BATTLE_HERO_WAVE_START);
    EXPECT_FALSE(graphics->findAnimation(first.resourceName));

    ASSERT_TRUE(reaches(BATTLE_RUNNING));
    savePicture("battle_next_wave");
    ASSERT_EQ(units().enemyCount(), 1);
    const Player& enemy = *units().getEnemy(0);
    EXPECT_EQ(enemy.id(), second.get(PLAYER_ID));
    EXPECT_TRUE(playUntil([&] { return enemy.get(PLAYER_HP) < enemy.get(PLAYER_MAXHP); }));
}

TEST_F(BattleScenes, ACampBattleLoadsAndTheFallOfItsBaseWins) {
    CampBattleInfo& camp = account->campBattle;
    camp.opponent = std::make_unique<ClientUserInfoEx>();
    for (const PlayerInfo* record : {account->heroes[1].get(), account->units[0].get()})
        camp.opponent->members.emplace_back(std::make_unique<PlayerInfoForNet>())->copyFrom(*record);
    camp.opponent->objects = {{OBJECT_OWN_BASE, 4}};
    camp.deck.setLeader(account->stageDeck.getLeader());
    camp.setInfo();
    loadBattle();
    EXPECT_EQ(statesUpTo(BATTLE_RUNNING), (std::vector<int>{BATTLE_OPENING, BATTLE_READY, BATTLE_RUNNING}));
    // The opposing hero comes only in the course of play. After the release the pointer must be
    // null, since the unit behind it goes with the battle.
    ASSERT_TRUE(playUntil([&] { return camp.opponentHero != nullptr; }));

    fell(units().enemyBase);
    EXPECT_TRUE(reaches(BATTLE_WON, 1));
    battle->releaseGameRes();
    EXPECT_FALSE(camp.opponentHero);
}

TEST_F(BattleScenes, OneFloorOfTheInfinityBattleLeadsToTheNext) {
    account->infinity.loadLevelData();
    account->infinity.deck.setLeader(account->stageDeck.getLeader());
    battle->tempInfinityGameStart();
    EXPECT_EQ(statesUpTo(BATTLE_RUNNING),
              (std::vector<int>{BATTLE_LOADING, BATTLE_INFINITY_START, BATTLE_RUNNING}));
    play(1);
    EXPECT_GT(hud->headerY, -1) << "it has been there since the team came in";
    EXPECT_EQ(battle->map->mapWidth, 1480);
    EXPECT_GT(units().mainHero->pos.x, 0);

    for (Player* enemy : units().enemies()) fell(enemy);
    ASSERT_TRUE(reaches(BATTLE_WON));
    // The level is raised before the state changes, so that the way leads to the new floor.
    // Meanwhile the map is wider than one floor's 1480, but the scenery keeps its middle at 740,
    // half of that, and the width returns when the floor begins.
    ++account->infinity.levelIndex;
    battle->setState(BATTLE_INFINITY_NEXT);
    ASSERT_TRUE(playUntil([this] { return battle->map->mapWidth > 1480; }));
    play(1);
    EXPECT_NEAR(sceneryX(), 740, 0.01f);
    EXPECT_EQ(statesUpTo(BATTLE_RUNNING),
              (std::vector<int>{BATTLE_INFINITY_NEXT, BATTLE_INFINITY_START, BATTLE_RUNNING}));
    EXPECT_EQ(battle->map->mapWidth, 1480);
    EXPECT_GT(units().enemyCount(), 0);
    EXPECT_EQ(battle->stage.timeLeft, 60);
}

class Prologue : public BattleScenes {
protected:
    void SetUp() override {
        BattleScenes::SetUp();
        chooseStage(0, 0);
        // Overrides the type of the chosen stage, so it has to stand between the choice and the
        // load.
        battle->stage.type = BATTLE_PROLOGUE;
        loadBattle();
    }
    int step() const { return battle->prologue.subState; }
};

TEST_F(Prologue, PlaysThroughAllItsSteps) {
    std::vector<int> steps;
    float slowest = 1;
    const bool ends = playUntil(
        [&] {
            if (steps.empty() || steps.back() != step()) steps.push_back(step());
            // Step 2 waits for the fall of the enemy's base, which is brought about here at each
            // look until the step is over.
            if (step() == 2) fell(units().enemyBase);
            // Starting from 1 and keeping only lower values, this catches a slow motion seen
            // during step 10 even if it is over by the end.
            if (step() == 10) slowest = std::min(slowest, graphics->timeScale);
            return battle->state == BATTLE_LOADING;
        },
        120);
    EXPECT_TRUE(ends);
    EXPECT_EQ(slowest, 1) << "a cut-in has never ended";
    EXPECT_EQ(steps.size(), 17u) << "up to " << step();
    EXPECT_FALSE(battle->playerManager);
    EXPECT_TRUE(dialogue()->isTutorialRunning(TUTORIAL_FIRST_BATTLE));
}

TEST_F(Prologue, IsSkippedInTwoParts) {
    play(5);
    // Two presses without a frame between them count as one and lead to step 12. The units are
    // released in the frames that follow, and only a press after that goes on to 16, so an
    // impatient double tap can't skip both parts.
    battle->doButtonPrologueSkip();
    battle->doButtonPrologueSkip();
    EXPECT_EQ(step(), 12);
    play(2);
    EXPECT_FALSE(battle->playerManager);
    battle->doButtonPrologueSkip();
    EXPECT_EQ(step(), 16);
}
