/*
 * Runs the booth's damage stages and the hero's rescue of the civilian in it. On a normal frame
 * the booth is drawn first, then checkHero counts the wait down, and the civilian is drawn last.
 * Halfway through the wait zombies are called, and at its end open() sends the civilian off; his
 * own code then sets MOTION_REMOVE. MOTION_DIE plays the same fall and fade, but ends in a lost
 * battle.
 */
#include "Classes/Game/Battle/Units/Kinds/PlayerPhoneBooth.h"

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerEventZombieGate.h"
#include "Classes/Game/Battle/Units/Kinds/PlayerTruck.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSRandomUtility.h"

namespace {

enum Row {
    ROW_INTACT = 0,
    ROW_SHAKES = 1,
    ROW_BREAKS = 2,
    ROW_BROKEN = 3,
    ROW_BROKEN_SHAKES = 4,
    ROW_FALLS = 5
};

bool isWarigari() { return Battle::stage().type == BATTLE_WARIGARI; }

void addTutorialZombies() {
    constexpr int count = 5;
    constexpr float strength = 0.1f;

    const int level = Battle::stage().get(STAGE_INFO_ENEMY_LEVEL);
    for (int i = 0; i < count; ++i) Battle::units().addEnemy(ZOMBIE_WALKER, level, strength, {});
}

}  // namespace

// humanAni is chosen by humanIndex, which works because the class declares humanIndex first:
// members are initialised in the order of their declaration.
PlayerPhoneBooth::PlayerPhoneBooth()
    : humanIndex(randomBelow(2)),
      humanAni(Battle::units().getPlayerAni(humanIndex ? "human_01" : "human_00")) {}

// ---- The booth ----

void PlayerPhoneBooth::drawMotion() {
    switch (motion) {
        case MOTION_DIE: drawMotionDie(); break;
        case MOTION_REMOVE: drawMotionRemove(); break;
        default: drawMotionIdle(); checkHero();
    }
    drawHumanMotion();
}

void PlayerPhoneBooth::drawMotionIdle() {
    if (isWarigari()) hpBarShown = true;
    // A hit during BREAKING is left pending, so that the breaking row is not cut short; the flag
    // is dropped when that row ends.
    if (wasHit && damageState != BREAKING) {
        wasHit = false;
        shaking = true;
        ticker.reset(1);
    }

    switch (damageState) {
        case INTACT:
            drawStanding(ROW_INTACT, ROW_SHAKES);
            // With 200 maximum HP, 100 still counts as intact. The state moves forward only, so
            // healing does not mend the look.
            if (get(PLAYER_HP) >= get(PLAYER_MAXHP) / 2) break;
            damageState = BREAKING;
            ticker.reset(1);
            break;
        case BREAKING:
            if (!drawRow(ROW_BREAKS)) break;
            damageState = BROKEN;
            shaking = wasHit = false;
            ticker.reset(-1);
            break;
        case BROKEN: drawStanding(ROW_BROKEN, ROW_BROKEN_SHAKES);
    }
}

void PlayerPhoneBooth::drawStanding(int row, int shakingRow) {
    if (!shaking) {
        drawLoop(row);
    } else if (drawLoop(shakingRow)) {
        shaking = false;
    }
}

void PlayerPhoneBooth::drawMotionRemove() {
    if (motionPhase == DEATH_FALLS) {
        if (drawRow(ROW_FALLS)) motionPhase = DEATH_FADES;
        return;
    }
    if (drawFadingRow(ROW_FALLS)) removed = true;
    graphics->setAlphaF(fadeAlpha);  // the civilian fades with it
}

void PlayerPhoneBooth::drawMotionDie() {
    drawMotionRemove();
    // removed is set once the fall and the fade are over, so the loss is declared then and not at
    // the fatal hit.
    if (removed) Battle::manager().setState(BATTLE_LOST);
}

void PlayerPhoneBooth::drawHP() {
    if (isDying()) return;
    if (isWarigari()) return drawWarigariGauge();
    drawSmallBar();
}

void PlayerPhoneBooth::drawWarigariGauge() {
    enum Frame { EMPTY = 0, FULL = 1 };

    KSAnimationInfo* const set = Battle::hud().gameUiAni;
    const Vec2 place = gaugePos();
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(Battle::map().zoom);
    graphics->drawAniOneFrame(set, place, UI_ROW_BOOTH_GAUGE, EMPTY, nullptr);
    // The full bar is drawn over the empty one, cut to the share of hpLag in hpMax. The clip must
    // be reset afterwards, or it would cut later drawing too.
    graphics->setGaugeClip(set, UI_ROW_BOOTH_GAUGE, EMPTY, place, Battle::share(hpLag, hpMax));
    graphics->drawAniOneFrame(set, place, UI_ROW_BOOTH_GAUGE, FULL, nullptr);
    graphics->reSetClip();
    Battle::ease(hpLag, hpShown, 3);
}

void PlayerPhoneBooth::drawMapPos() {
    if (!isDying()) drawMapDot(DOT_CIVILIAN);
}

// ---- The rescue ----

void PlayerPhoneBooth::checkHero() {
    Player* const hero = Battle::units().mainHero;
    if (isWarigari() || opened || !hero || !Battle::manager().isPlaying()) return;

    const bool heldByTutorial =
        graphics->tutorialMode && DialogueManager::Instance()->state != DialogueManager::TUTORIAL_SCRIPTED;
    // Walking off pauses the wait and keeps what was gained, since nothing here refills it.
    if (spans(hero->pos.x) && !heldByTutorial) waitTime -= graphics->frameTime;
    drawWaitTime();

    // With a waitTotal of 10 the call comes once waitTime is under 5, and the flag keeps it from
    // coming again.
    if (!halfWayDone && waitTime < waitTotal / 2) {
        halfWayDone = true;
        callZombies(*hero);
    }
    if (waitTime < 0) open();
}

void PlayerPhoneBooth::callZombies(Player& hero) {
    if (graphics->tutorialMode) return addTutorialZombies();

    const StageInfo::Generator& wave = Battle::stage().baseWaves[0];
    // An empty first wave means that neither a truck nor a gate comes.
    if (wave.group.count == 0) return;
    if (randomBelow(100) < 50) {
        PlayerTruck::call();
    } else if (PlayerEventZombieGate::raise(pos.x + Battle::scaled(600), wave)) {
        hero.showEmoticon(EMOTICON_ALARMED);
        Battle::messages().addWarning(UI_ROW_TRUCK_BANNER);
    }
}

void PlayerPhoneBooth::open() {
    // opened ends the countdown in checkHero and keeps the civilian from being switched to dying
    // when the booth goes.
    opened = invisible = true;
    removing = true;  // or a burn could still fell it, and lose a stage that is won
    // He may be anywhere on his pacing path; the escape starts from his own spot in the booth.
    paceOffset = 0;
    setHumanState(HUMAN_ESCAPING);
    if (graphics->tutorialMode) DialogueManager::Instance()->setNextStep();
}
