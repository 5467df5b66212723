// The prologue: a battle that plays itself and is lost, with captions over it, then a film.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"

namespace {

using Battle::scaled;

// The order carries meaning: steps are compared with < and >=, some advance by adding 1, and the
// film's rows are counted from PROLOGUE_FILM. A new step must fit into all of that.
enum PrologueStep {
    PROLOGUE_BEGINS = 0,
    PROLOGUE_FIRST_CAPTION = 1,
    PROLOGUE_ASSAULT = 2,
    PROLOGUE_RETREAT = 3,
    PROLOGUE_STANDS = 4,
    PROLOGUE_SECOND_CAPTION = 5,
    PROLOGUE_CHARGE = 6,
    PROLOGUE_THIRD_CAPTION = 7,
    PROLOGUE_FIGHT = 8,
    PROLOGUE_LAST_CAPTION = 9,
    PROLOGUE_LAST_STAND = 10,
    PROLOGUE_DARKENS = 11,
    PROLOGUE_FILM_LOADS = 12,
    PROLOGUE_FILM = 13,  // a step for each of its rows
    PROLOGUE_FILM_FLASH = 14,
    PROLOGUE_FILM_END = 15,
    PROLOGUE_LOGO = 16,
};

constexpr int skipRow = 4;  // of both sets
constexpr int prologueBoss = 11007;
constexpr float waveSeconds = 15;
constexpr float darkeningSeconds = 10;

PlayerManager& units() { return Battle::units(); }

// The list of heroes() can also hold units that aren't heroes by isHero(), and these are left out
// here. makeLastStand() and killAll() go through the whole list instead.
template <class Action>
void forEachHero(Action action) {
    for (Player* unit : units().heroes()) {
        if (unit->isHero()) action(*unit);
    }
}

// The object takes its level from the player's own record of it. Without a record nothing is
// placed and null comes back, so callers can't count on the object. The shift is added to the
// place that addBarricade() chose.
Player* addOwnObject(int id, float shift) {
    const PlayerInfo* const record = UserDataManager::Instance()->findUnit(id);
    Player* const object = record ? units().addBarricade(id, record->get(PLAYER_LEVEL), false) : nullptr;
    if (object) object->pos.x += scaled(shift);
    return object;
}

// On one of some places before the leading hero, the first at this distance.
void addEnemyAhead(int id, int level, float distance, int places, float spacing) {
    // With a distance of 1000, 10 places and a spacing of 50, the enemy stands 1000 to 1450 ahead
    // of the leader. Without a leader it stays where addEnemy() put it.
    Player* const enemy = units().addEnemy(id, level, 1, {});
    if (enemy && units().mainHero)
        enemy->pos.x = units().mainHero->pos.x + distance + static_cast<float>(randomBelow(places)) * spacing;
}

void addFirstFighters() {
    // This has to run before the army is added: only those already on the field are moved forward
    // and marked.
    for (Player* hero : units().heroes()) {
        hero->pos.x += scaled(300);
        hero->removing = true;
        Direction::letWalk(*hero);
    }
    for (const int id : {1020, 1019, 1014, 1014, 1015, 1015, 1017, 1017})
        units().addArmy(id, 70, {}, false, 0);

    units().addEnemy(10035, 5, 1, {});
    // Sixty enemies share 15 places, from the leader's own position to 14 * 300 = 4200 ahead, so
    // the first fight starts at once and goes on along the way.
    for (int i = 0; i < 30; ++i) {
        for (const int id : {10001, 10002}) addEnemyAhead(id, 2, 0, 15, 300);
    }
}

// Thirteen enemies a time. The first seven appear at least a screen's width ahead of the leader,
// the last six wherever addEnemy() puts them.
void addWave() {
    const float distance = KSGraphics::Instance()->screenWidth;
    for (int i = 0; i < 3; ++i) addEnemyAhead(ZOMBIE_WALKER + randomBelow(20), 5, distance, 10, 50);
    for (const int id : {10030, 10001, 10030, 10001}) addEnemyAhead(id, 1, distance, 10, 50);
    for (const int id : {10021, 10021, 10023, 10026, 10027, 10036}) units().addEnemy(id, 1, 1, {});
}

void addBossOfPrologue() {
    Player* const boss = units().addEnemy(prologueBoss, 1, 1, {});
    if (!boss) return;

    boss->removing = true;
    boss->unitScale = 1.3f;
    Battle::map().setTarget(boss, false);
    Battle::map().targetTime = 5;
}

// True once all heroes are back.
bool retreat() {
    // On a map 3000 wide with a screen of 1000 the line lies at 2100, and whoever stands to the
    // right of it has to go back.
    const float line = Battle::map().mapWidth - 0.9f * KSGraphics::Instance()->screenWidth;
    // With no hero on the field this stays true, so the prologue moves on instead of waiting for
    // nobody.
    bool areBack = true;
    forEachHero([&](Player& hero) {
        // The lock set below in the frame before must be lifted first, for both the stop and the
        // walk change the motion.
        hero.canChangeMotion = true;
        if (hero.pos.x <= line) return Direction::stop(hero);

        areBack = false;
        Direction::letWalk(hero);
        hero.retreating = true;
        // Renewed in each frame until the hero has crossed the line.
        hero.retreatTime = 1;
        hero.canChangeMotion = false;
    });
    return areBack;
}

void charge() {
    forEachHero([](Player& hero) {
        hero.retreating = false;
        Direction::letWalk(hero);
    });
}

void makeLastStand() {
    for (Player* hero : units().heroes()) {
        Direction::letWalk(*hero);
        hero->removing = false;
    }
    // The cannon is null when the player has no record of it.
    if (units().cannon) units().cannon->setMotion(MOTION_ATTACK_1);
}

void killAll() {
    for (Player* hero : units().heroes()) {
        // One who is dying already keeps his motion, which would otherwise start again.
        if (hero->isDying()) continue;
        hero->set(PLAYER_HP, 0);
        // Lifted before the motion is set, in case the unit is locked in another one.
        hero->canChangeMotion = true;
        hero->setMotion(MOTION_DIE);
    }
}

}  // namespace

// ---- While it loads ----

void GameManager::addPrologueHeroes() {
    constexpr int level = 99;
    for (const int id : {1, 2}) {
        Player* const hero = playerManager->addHero(id, level, {}, true);
        if (!hero) continue;

        // The last hero that could be added leads: 2 as a rule, or 1 if 2 fails.
        playerManager->mainHero = hero;
        hero->initHPGauge();
        for (const int timer : {UNIT_TIMER_SKILL1, UNIT_TIMER_SKILL2, UNIT_TIMER_SKILL3}) {
            // True for all three skills of hero 1, and for hero 2 for all but the second. Each
            // timer starts at half of cooldownStart, so 20 becomes 10. The index needs the three
            // timers to have consecutive numbers.
            const bool isUsed = id == 1 || timer != UNIT_TIMER_SKILL2;
            hero->setDelay(timer, hero->skills[timer - UNIT_TIMER_SKILL1].cooldownStart / 2, isUsed);
        }
    }
}

void GameManager::addPrologueObjects() {
    addOwnObject(OBJECT_BASE_TOWER2, 400);
    playerManager->cannon = addOwnObject(OBJECT_ARTILLERY, 0);
    addOwnObject(OBJECT_BASE_TOWER1, 300);
    addOwnObject(OBJECT_OWN_BASE, 0);
    playerManager->addBarricade(OBJECT_ZOMBIE_BASE, 2, false);
}

// ---- A frame ----

void GameManager::drawGamePrologue() {
    graphics->resetButton();
    const Direction::Pace pace(1.2f);
    if (prologue.subState < PROLOGUE_FILM_LOADS) {
        drawPrologueBattle();
        procPrologueBattle();
    } else {
        drawPrologueFilm();
    }

    // The button lies in the same set as the captions or the film, so there is none before a set
    // is loaded, and none from the logo on.
    if (prologue.subState >= PROLOGUE_LOGO || !prologue.mainAni) return;
    graphics->drawAniButton(prologue.mainAni, skipRow, skipRow, {graphics->screenWidth, 0},
                            [this](int) { doButtonPrologueSkip(); });
}

// From the battle a press leads to the film, from the film to the logo. In PROLOGUE_FILM_LOADS it
// does nothing, because that step must run once to load the film's set.
void GameManager::doButtonPrologueSkip() {
    const int step = prologue.subState;
    if (step < PROLOGUE_FILM_LOADS) return setPrologueStep(PROLOGUE_FILM_LOADS);
    if (step >= PROLOGUE_FILM && step < PROLOGUE_LOGO) setPrologueStep(PROLOGUE_LOGO);
}

void GameManager::setPrologueStep(int step, float seconds) {
    prologue.subState = step;
    prologue.stateTimer = seconds;
    // All steps play their rows with this one ticker. Without the reset a row would start where
    // the last one stopped.
    prologue.tickers[0].reset(1);
    // Played here, so that it sounds both when the film runs through and when it is skipped.
    if (step == PROLOGUE_LOGO) KSSound::Instance()->playEffect("logo.mp3");
}

// Draws the row and moves it on, and is true once it has ended. A step must therefore call it in
// every frame in which its row should be seen.
bool GameManager::playPrologueRow(int row, Vec2 place) {
    return prologue.drawAni(prologue.mainAni, place, row, &prologue.tickers[0]);
}

// Each call takes a frame's time off the timer, so a step may ask only once a frame. Unlike
// procClock() it leaves out the time scale.
bool GameManager::waitInPrologue() { return (prologue.stateTimer -= graphics->rawFrameTime) < 0; }

// ---- The battle ----

void GameManager::drawPrologueBattle() {
    // Units fight in a running battle only. Whatever end they bring to it doesn't count.
    state = BATTLE_RUNNING;
    drawScene({.gauges = Gauges::Hidden, .hud = false});
    state = BATTLE_PROLOGUE_SCENE;
    decided = false;

    // Marked anew in each frame up to the third caption. makeLastStand() takes the mark away in
    // the end.
    if (prologue.subState < PROLOGUE_THIRD_CAPTION) forEachHero([](Player& hero) { hero.removing = true; });
}

void GameManager::procPrologueBattle() {
    const Vec2 lowerLeft = {0, graphics->screenHeight};
    const Vec2 lowerRight = {graphics->screenWidth, graphics->screenHeight};

    switch (prologue.subState) {
        case PROLOGUE_BEGINS:
            Direction::cover(0x000000, 1);
            prologue.mainAni = Battle::findOrLoad("scene0");
            addFirstFighters();
            return setPrologueStep(PROLOGUE_FIRST_CAPTION);
        case PROLOGUE_FIRST_CAPTION:
            if (playPrologueRow(0, graphics->screenCentre)) setPrologueStep(PROLOGUE_ASSAULT);
            if (mainHero() && mainHero()->motion == MOTION_IDLE) mainHero()->setMotion(MOTION_WALK);
            return;
        case PROLOGUE_ASSAULT:
            // A new wave comes every 15 seconds for as long as the enemy base stands.
            if (waitInPrologue()) {
                addWave();
                prologue.stateTimer = waveSeconds;
            }
            // A base that was never placed counts as fallen, so the prologue can't get stuck here.
            if (playerManager->enemyBase && !playerManager->enemyBase->isDying()) return;
            addBossOfPrologue();
            return setPrologueStep(PROLOGUE_RETREAT);
        case PROLOGUE_RETREAT:
            if (retreat()) setPrologueStep(PROLOGUE_STANDS);
            return;
        case PROLOGUE_STANDS: return setPrologueStep(PROLOGUE_SECOND_CAPTION);
        case PROLOGUE_SECOND_CAPTION:
            // The heroes wait until the caption has ended, and only then charge.
            if (!playPrologueRow(1, lowerLeft)) return;
            charge();
            return setPrologueStep(PROLOGUE_CHARGE, 5);
        case PROLOGUE_CHARGE:
        case PROLOGUE_FIGHT:
            // Leads from 6 to 7 and from 8 to 9, the caption that follows each of the two fights.
            if (waitInPrologue()) setPrologueStep(prologue.subState + 1);
            return;
        case PROLOGUE_THIRD_CAPTION:
            if (playPrologueRow(2, lowerLeft)) setPrologueStep(PROLOGUE_FIGHT, 5);
            return;
        case PROLOGUE_LAST_CAPTION:
            if (!playPrologueRow(3, lowerRight)) return;
            makeLastStand();
            return setPrologueStep(PROLOGUE_LAST_STAND, 10);
        case PROLOGUE_LAST_STAND:
            if (!waitInPrologue()) return;
            killAll();
            return setPrologueStep(PROLOGUE_DARKENS, darkeningSeconds);
        case PROLOGUE_DARKENS:
            // With 10 seconds left the cover is clear, with 5 it is half black. It is drawn before
            // the timer is lowered, which keeps the value from passing 1.
            Direction::cover(0x000000, 1 - prologue.stateTimer / darkeningSeconds);
            if (waitInPrologue()) setPrologueStep(PROLOGUE_FILM_LOADS);
            return;
    }
}

// ---- The film ----

void GameManager::drawPrologueFilm() {
    const int step = prologue.subState;
    if (step == PROLOGUE_FILM_LOADS) {
        // Black for this one frame, since neither the battle nor the film is drawn while the sets
        // change.
        Direction::cover(0x000000, 1);
        releaseGameRes();
        KSSound::Instance()->playMusic("bg1.mp3", true);
        prologue.mainAni = Battle::findOrLoad("scene1");
        prologueFlash = 0;
        return setPrologueStep(PROLOGUE_FILM);
    }

    // Step 13 plays row 0 and the logo, step 16, plays row 3. Row 4 is the skip button.
    const bool hasEnded = playPrologueRow(step - PROLOGUE_FILM, graphics->screenCentre);
    const int frame = prologue.tickers[0].main.frame;
    const bool brightens =
        (step == PROLOGUE_FILM_FLASH && frame >= 3) || (step == PROLOGUE_FILM_END && frame >= 4);
    const bool clears = step == PROLOGUE_FILM_END && frame < 2;
    // The white rises or falls by 2 a second, half a second from end to end. It rises late in the
    // flash row, so the end row starts under it and clears it in frames 0 and 1. In frames 2 and 3
    // no cover is drawn, then it rises again towards the logo.
    if (brightens || clears) {
        prologueFlash =
            std::clamp(prologueFlash + (brightens ? 2.0f : -2.0f) * graphics->rawFrameTime, 0.0f, 1.0f);
        Direction::cover(0xFFFFFF, prologueFlash);
    }
    if (!hasEnded) return;
    if (step < PROLOGUE_LOGO) return setPrologueStep(step + 1);

    // With mainAni null the skip button isn't drawn any more in this frame either.
    graphics->freeAniData(std::exchange(prologue.mainAni, nullptr), false);
    setBattleTutorial();
}
