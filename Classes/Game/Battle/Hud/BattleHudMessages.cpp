// What shows over the battle for a moment: a sub-mission's progress, a skill's cut-in.

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Dialogue/DialogueManager.h"

namespace {

// The length of the fade in and of the fade out. With the hold between them a message takes about
// 2.5 seconds.
constexpr float fadeSeconds = 0.5f;
constexpr float holdSeconds = 1.5f;
constexpr int messageTextObject = 2;

// Of a hero's own set.
enum CutInRow { CUT_IN_FIGURE = 45, CUT_IN_BACK = 46 };

// The normal animation speed is 1. Whoever sets this one has to put 1 back.
constexpr float slowMotion = 0.3f;

}  // namespace

// Holds at most one message of a type. A repeat replaces the text in its place in the queue, and a
// new type that finds the queue full is dropped.
void BattleHud::setMessage(int type, const std::string& text) {
    if (DialogueManager::Instance()->isTutorialRunning()) return;

    const auto waiting = std::ranges::find(messageSlot, type, &MissionMessage::type);
    if (waiting != messageSlot.end()) {
        waiting->text = text;
        // Phase and timer belong to the message in front. The timer is not touched, so one that
        // holds with 1.2 on it passes straight through the fade and holds for the full time again.
        messagePhase = MESSAGE_FADES_IN;
    } else if (messageSlot.size() < maxMessages) {
        messageSlot.push_back({type, text});
    }
}

void BattleHud::resetMessage() {
    messageSlot.clear();
    messagePhase = MESSAGE_FADES_IN;
    messageTimer = 0;
}

void BattleHud::drawMessage() {
    if (!messageSlot.empty()) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(0.7f);
        // The timer is the opacity while fading. The cap is needed because a message renewed
        // during its hold enters the fade with more than 1 on the timer.
        graphics->setAlphaF(messagePhase == MESSAGE_HOLDS ? 1 : std::min(messageTimer, 1.0f));
        graphics->setObjStr(gameUiAni, UI_ROW_MISSION_MESSAGE, 0, messageTextObject,
                            messageSlot.front().text);
        drawFrame({graphics->screenCentre.x, headerY + Battle::scaled(160)}, UI_ROW_MISSION_MESSAGE, 0);
        // Comes last because it may erase the front message, whose text is read above.
        procMessage();
    }
    // Outside the test, so a cut-in plays with or without messages.
    drawHeroSkillEffectUpLayer();
}

// The timer counts up while fading in, and down while holding and fading out. Each phase sets the
// start value of the next.
void BattleHud::procMessage() {
    if (messagePhase == MESSAGE_FADES_IN) {
        messageTimer += graphics->frameTime;
        if (messageTimer <= fadeSeconds) return;
        messagePhase = MESSAGE_HOLDS;
        messageTimer = holdSeconds;
        return;
    }

    messageTimer -= graphics->frameTime;
    if (messageTimer >= 0) return;
    if (messagePhase == MESSAGE_HOLDS) {
        messagePhase = MESSAGE_FADES_OUT;
        messageTimer = fadeSeconds;
        return;
    }
    // The next message in the queue begins with a fade of its own.
    messageSlot.erase(messageSlot.begin());
    messagePhase = MESSAGE_FADES_IN;
    messageTimer = 0;
}

// ---- Slow motion ----

void BattleHud::setHeroSkillEffect() {
    // The prologue has no HUD to play it to its end.
    if (!mainHero || battleType == BATTLE_PROLOGUE) return;

    cutInOn = true;
    cutInTicker1.reset(1);
    cutInTicker1.setSpeed(3);
    cutInTicker2.reset(1);
    cutInTicker2.setSpeed(4);
    // The map stays dark until drawHeroSkillEffectUpLayer ends the fade, along with the slow speed
    // set below.
    Battle::map().setFade(MapManager::FADE_STAYS, 0.8f, 5);
    Battle::manager().setAnimationSpeed(slowMotion);
}

void BattleHud::drawHeroSkillEffectUpLayer() {
    if (!cutInOn) return;

    // If the hero is gone, the cut-in ends at once. Otherwise map and speed would stay as
    // setHeroSkillEffect left them.
    if (mainHero) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniCostume(mainHero->get(PLAYER_COSTUME));
        drawAni(mainHero->ani, graphics->screenCentre, CUT_IN_BACK, &cutInTicker1);
        // The figure's animation decides when the cut-in is over. The back's result is not looked
        // at.
        if (!drawAni(mainHero->ani, 0, graphics->screenHeight, CUT_IN_FIGURE, &cutInTicker2)) return;
    }
    cutInOn = false;
    Battle::map().setFade(MapManager::FADE_ENDS, 0, 0.3f);
    Battle::manager().setAnimationSpeed(1);
}

// A call during a running slow motion starts its one second again.
void BattleHud::startSlowMotion() {
    Battle::manager().setAnimationSpeed(slowMotion);
    slowMotionOn = true;
    slowMotionTimer = 1;
}

void BattleHud::breakOffSlowMotion() {
    // The speed is put back just when one of the two effects had changed it, so a speed set for
    // another reason is kept.
    if (cutInOn || slowMotionOn) Battle::manager().setAnimationSpeed(1);
    cutInOn = slowMotionOn = false;
}

void BattleHud::procSlowMotion() {
    if (!slowMotionOn) return;

    // Counts rawFrameTime, unlike the message and cooldown timers, which take frameTime.
    slowMotionTimer -= graphics->rawFrameTime;
    slowMotionOn = slowMotionTimer >= 0;
    if (!slowMotionOn) Battle::manager().setAnimationSpeed(1);
}
