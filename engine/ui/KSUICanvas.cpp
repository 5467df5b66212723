/*
 * Runs what the screens share: a black fade over the whole screen, the scale of a popup, a
 * countdown and the sounds of animation frames. Opening or closing a popup only sets targets;
 * drawFade() and getPopupScale() then move towards them by the frame time, so calling either twice
 * in a frame speeds it up. Dim and undim have to alternate, since setFade() ignores the mode that
 * already holds.
 */
#include "engine/ui/KSUICanvas.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Clock.h"

namespace {

constexpr float slowestFade = 0.1f;
constexpr float fadeEnd = 0.0001f;
constexpr float scaleEnd = 0.005f;

constexpr int popupBounces = 1;
constexpr float popupDim = 0.7f;

int64_t openedMs = 0;

// The overshoot of a popup: 1.025 with one bounce left, 1.05 with two.
float bouncedScale(int bounces) { return 1 + static_cast<float>(bounces) / 40; }

}  // namespace

KSUICanvas::KSUICanvas() : graphics(KSGraphics::Instance()) { resetUiCanvas(); }

void KSUICanvas::init() {
    scaleAnimating = false;
    popupScale = 0;
    scaleSpeed = 1;
    scaleTarget = 1;
    resetTicker();
}

void KSUICanvas::resetUiCanvas() {
    state = 0;
    subState = 0;
    stateTimer = 0;
    popupIndex = 0;
    fadeMode = FADE_UNDIM;
    fadeAlpha = 0;
    fadeTarget = 0;
    // Named with its class, so that a screen's own init() doesn't run here.
    KSUICanvas::init();
}

void KSUICanvas::resetTicker() {
    for (KSTicker& ticker : tickers) ticker.reset(-1);
}

void KSUICanvas::resetFade(int mode, float alpha) {
    fadeMode = mode;
    fadeAlpha = fadeTarget = fadeMode == FADE_UNDIM ? 0 : alpha;
}

void KSUICanvas::setFade(int mode, float target, float speed) {
    if (mode == fadeMode) return;
    fadeMode = mode;
    fading = true;
    // At a speed of 0 the alpha would never move and an undim never end.
    fadeSpeed = std::max(speed, slowestFade);
    // Read before the target is replaced: an undim starts from the full depth of the last dim, say
    // 0.7, even if that dim had not got there yet.
    fadeAlpha = fadeMode == FADE_DIM ? 0 : fadeTarget;
    fadeTarget = target;
}

void KSUICanvas::drawFade() {
    if (!fading) return;

    fadeAlpha += (fadeTarget - fadeAlpha) * graphics->frameTime * fadeSpeed;
    if (fadeMode == FADE_DIM) fadeAlpha = std::min(fadeAlpha, fadeTarget);

    graphics->setColor(0x000000);
    graphics->setAlphaF(fadeAlpha);
    graphics->reSetClip();
    graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    graphics->setAlphaF(1);

    // A dim stays until something fades it back; only the way back ends by itself.
    if (fadeMode == FADE_UNDIM && fadeAlpha < fadeEnd) fading = false;
}

int64_t KSUICanvas::lastOpeningMs() { return openedMs; }

void KSUICanvas::noteOpening() { openedMs = platform::Clock::now() / 1000; }

void KSUICanvas::showPopup(int id) {
    noteOpening();
    bounceCount = popupBounces;
    setFade(FADE_DIM, popupDim, 8);
    setPopupScale(POPUP_OPENING, bouncedScale(bounceCount), 20);
    popupShown = true;
    popupIndex = id;
    selection = -1;
    scaleSettled = false;
    // Starts at its overshoot, 1.025, from which getPopupScale() brings it back to 1.
    popupScale = scaleTarget;
}

void KSUICanvas::hidePopup(int next, bool undim) {
    nextPopup = next;
    setPopupScale(POPUP_CLOSING, 0, 30);
    if (undim) setFade(FADE_UNDIM, 0, 8);
    popupShown = false;
    // Already 0, so the next getPopupScale() ends the closing and returns true.
    popupScale = scaleTarget;
}

void KSUICanvas::openPopup() {
    // Puts the mode back to undim, or the dim of a popup still open would make the next setFade()
    // do nothing.
    resetUiCanvas();
    showPopup(0);
}

void KSUICanvas::startPopup(float size) {
    drawFade();
    graphics->resetButton();
    graphics->setAniSize(popupScale * size);
    graphics->setAlphaF(popupScale);
}

void KSUICanvas::setPopupScale(int mode, float target, float speed) {
    scaleMode = mode;
    scaleAnimating = true;
    scaleTarget = target;
    scaleSpeed = speed;
}

bool KSUICanvas::getPopupScale() {
    if (!scaleAnimating) return false;
    popupScale += (scaleTarget - popupScale) * std::min(graphics->frameTime * scaleSpeed, 1.0f);

    if (scaleMode == POPUP_CLOSING) {
        if (popupScale - scaleTarget >= scaleEnd) return false;
        popupScale = scaleTarget;
        scaleAnimating = false;
        return true;
    }

    if (std::abs(scaleTarget - popupScale) >= scaleEnd) return false;
    popupScale = scaleTarget;
    // The target alternates between an overshoot and 1, and each arrival at 1 uses up a bounce. A
    // count of 2 would give 1.05, 1, 1.025, 1 and then stop.
    if (!scaleSettled) {
        scaleTarget = 1;
    } else if (--bounceCount <= 0) {
        scaleAnimating = false;
    } else {
        scaleTarget = bouncedScale(bounceCount);
    }
    scaleSettled = !scaleSettled;
    return false;
}

bool KSUICanvas::procTimer() {
    // Runs on below zero, so the answer stays true until setTimer() is called again.
    countdown -= graphics->frameTime;
    return countdown < 0;
}

bool KSUICanvas::drawAni(KSAnimationInfo* ani, float x, float y, int row, KSTicker* ticker) {
    if (ticker->main.newFrame) {
        const int sound = graphics->getFrameInfo(ani, row, ticker->main.frame, FRAME_SOUND);
        if (sound > 0) KSSound::Instance()->playEffect(std::to_string(sound) + ".mp3");
    }
    return graphics->drawAni(ani, x, y, row, ticker);
}

bool KSUICanvas::drawAni(KSAnimationInfo* ani, Vec2 position, int row, KSTicker* ticker) {
    return drawAni(ani, position.x, position.y, row, ticker);
}
