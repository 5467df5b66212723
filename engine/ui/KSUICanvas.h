#pragma once

#include <array>
#include <cstdint>

#include "engine/animation/KSAnimationInfo.h"
#include "engine/animation/KSTicker.h"
#include "engine/ui/SCROLL.h"
#include "platform/Geometry.h"

class KSGraphics;

enum FadeMode { FADE_DIM = 0, FADE_UNDIM = 1 };
enum PopupScaleMode { POPUP_CLOSING = 0, POPUP_OPENING = 1 };

// The base of every screen. Its owner drives it through the virtual operations;
// all screens share the dimming fade, the popup's pop-in, a countdown and twenty
// animation tickers. A screen that holds more than these frees it in its own
// destructor: the one of the base reaches only the base's release().
class KSUICanvas {
public:
    KSUICanvas();
    virtual ~KSUICanvas() = default;
    KSUICanvas(const KSUICanvas&) = delete;
    KSUICanvas& operator=(const KSUICanvas&) = delete;

    virtual void init();
    virtual void release() {}
    virtual void setState(int newState) { state = newState; }
    virtual void paint() {}

    // Positions with y downward.
    virtual void touchPressEvent(float /*x*/, float /*y*/, int /*touchId*/) {}
    virtual void touchReleaseEvent(float /*x*/, float /*y*/, int /*touchId*/) {}
    virtual void touchMoveEvent(float /*x*/, float /*y*/, int /*touchId*/) {}

    // A dim stays drawn at its target until an undim ends it. Asking for the mode
    // that already holds changes nothing.
    virtual void resetFade(int mode, float alpha);
    virtual void setFade(int mode, float target, float speed);
    virtual void drawFade();

    virtual void showPopup(int id);
    virtual void hidePopup(int next, bool undim);
    void openPopup();                // as if nothing had been open before
    static int64_t lastOpeningMs();  // of a popup, on any canvas
    // Dims what lies beneath the popup and takes its buttons. The next draws grow and shrink with
    // the popup, so a KSDrawGuard has to be there.
    void startPopup(float size = 1);

    void resetUiCanvas();
    void resetTicker();

    void setPopupScale(int mode, float target, float speed);
    // Moves the popup's scale on; true only on the frame in which a closing one ends.
    bool getPopupScale();

    void setTimer(float seconds) { countdown = seconds; }
    bool procTimer();  // true once the time is up

    // Draws a row and plays the sound of a frame that has just begun. True when the play ends.
    bool drawAni(KSAnimationInfo* ani, float x, float y, int row, KSTicker* ticker);
    bool drawAni(KSAnimationInfo* ani, Vec2 position, int row, KSTicker* ticker);

    // Screens read and write these on each other.
    int state = 0;
    int subState = 0;
    int returnState = 0;
    int stateAfterLoading = 0;
    int selection = -1;
    int popupIndex = 0;  // the popup that was opened last
    int nextPopup = 0;   // what the last close asked for
    bool popupShown = false;
    float popupScale = 0;
    float stateTimer = 0;  // seconds

    SCROLL scroll;  // of a screen with one list

    KSGraphics* graphics = nullptr;
    KSAnimationInfo* mainAni = nullptr;
    std::array<KSTicker, 20> tickers;

protected:
    static void noteOpening();

    bool fading = false;
    int fadeMode = FADE_UNDIM;
    float fadeSpeed = 0.1f;
    float fadeAlpha = 0;
    float fadeTarget = 0;

    bool scaleAnimating = false;
    int scaleMode = POPUP_CLOSING;
    float scaleSpeed = 1;
    float scaleTarget = 1;
    bool scaleSettled = false;
    int bounceCount = 0;

    float countdown = 0;
};
