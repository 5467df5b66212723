/*
 * Keeps the list of buttons that a screen registers by drawing them, and works out which of them a
 * touch presses or releases. A draw call takes the slot at buttonCount, and that slot still has
 * its state, pressTime and ticker from the round before, so a button is known from round to round
 * by its place in the order of calls. resetButton opens a round, the draw calls fill the list, and
 * getToucButtonIdx checks it against the phase stored by setTouchInfo. A second table holds fixed
 * rectangles under ids, with hit marks of its own.
 */
#include <cmath>
#include <iterator>
#include <utility>

#include "engine/KSMath.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"

namespace {

// The sub of badgeAni that drawBadge shows, at frame 0.
constexpr int badgeRow = 53;
constexpr float pressedShift = 2;       // downward, x aniScale, when there is no picture for it
constexpr float pressedSeconds = 0.5f;  // how long a button on screen looks pressed

// Around the text of a text button, at font size 1.
constexpr float textMarginX = 30;
constexpr float textMarginY = 20;

Rect rectOf(const KSBUTTON& button) {
    return {static_cast<float>(button.x), static_cast<float>(button.y), static_cast<float>(button.w),
            static_cast<float>(button.h)};
}

}  // namespace

bool KSGraphics::isInside(Vec2 point, const Rect& rect) {
    return KSMath::isCollisionRect(point, {rect.x, rect.y, rect.width, rect.height}, 1);
}

// ---- Registration ----

void KSGraphics::resetButton() {
    for (int i = 0; i < buttonCount; i++) {
        KSBUTTON& button = buttons[i];
        // Ends the pressed look of a Drawn button whose time has run out in drawButton.
        // JustPressed stays, so the look can last over several rounds, and Held buttons stay
        // Pressed until the touch code clears them.
        if (button.kind == ButtonKind::Drawn && button.state == ButtonState::Pressed) {
            button.state = ButtonState::Normal;
        }
        button.action = nullptr;
        button.releaseType = 0;
        button.scroll = nullptr;
    }
    backButtonAction = nullptr;
    buttonCount = 0;
}

// Offers the next slot without taking it: buttonCount stays put until addButton runs, so a button
// that is drawn but can't be touched leaves the slot to the next one. With the list full, it logs
// the caller's name and line and returns null.
KSBUTTON* KSGraphics::freeButton(const char* operation, int line) {
    if (buttonCount < std::ssize(buttons)) return &buttons[buttonCount];

    platform::logAssertion("KSGraphics", operation, line);
    return nullptr;
}

// The button has to be the slot that freeButton returned, since raising the count is what
// registers it. Its state, pressTime and ticker are left alone because they carry a press over
// from the last round.
KSBUTTON* KSGraphics::addButton(KSBUTTON& button, ButtonKind kind, const Rect& rect, SCROLL* scroll) {
    // Fractions are cut toward zero: x 10.9 is stored as 10, width 20.7 as 20.
    button.x = static_cast<int>(rect.x);
    button.y = static_cast<int>(rect.y);
    button.w = static_cast<int>(rect.width);
    button.h = static_cast<int>(rect.height);
    button.kind = kind;
    button.scroll = scroll;
    button.releaseType = 0;
    button.action = nullptr;
    buttonCount++;
    return &button;
}

// Takes null as well, so the draw overloads can pass on the result of a button that was not
// registered.
void KSGraphics::setButtonAction(KSBUTTON* button, ButtonAction action) {
    if (button) button->action = std::move(action);
}

void KSGraphics::setButtonAction(int index, ButtonAction action) {
    // Slots past buttonCount may still hold an earlier button, so the count is the limit, not the
    // array size.
    if (index >= 0 && index < buttonCount) buttons[index].action = std::move(action);
}

// With enable false the action set before stays; resetButton clears it.
void KSGraphics::setBackButtonAction(ButtonAction action, bool enable) {
    if (enable) backButtonAction = std::move(action);
}

std::optional<Rect> KSGraphics::getButtonArea(int index) const {
    if (index < 0 || index >= buttonCount) return std::nullopt;
    return rectOf(buttons[index]);
}

void KSGraphics::resetButtonTicker() {
    // Goes through the whole array, since slots beyond buttonCount keep their tickers too.
    for (KSBUTTON& button : buttons) button.ticker.reset(-1);
}

// ---- Invisible buttons ----

KSBUTTON* KSGraphics::drawEmptyButton(float x, float y, float w, float h, bool enabled, SCROLL* scroll,
                                      uint8_t releaseType) {
    // Tested before freeButton, so a disabled button logs nothing when the list is full.
    if (!enabled || buttonsHeld) return nullptr;

    KSBUTTON* const button = freeButton(__func__, __LINE__);
    if (!button) return nullptr;

    addButton(*button, ButtonKind::Held, {x, y, w, h}, scroll);
    // Has to follow addButton, which sets releaseType to 0.
    button->releaseType = releaseType;
    return button;
}

KSBUTTON* KSGraphics::drawEmptyButton(float x, float y, float w, float h, ButtonAction action, bool enabled,
                                      SCROLL* scroll, uint8_t releaseType) {
    KSBUTTON* const button = drawEmptyButton(x, y, w, h, enabled, scroll, releaseType);
    setButtonAction(button, std::move(action));
    return button;
}

KSBUTTON* KSGraphics::drawEmptyButton(KSAnimationInfo* ani, int sub, int frame, Vec2 position,
                                      ButtonAction action, bool enabled, SCROLL* scroll, bool badge,
                                      uint8_t releaseType) {
    const Rect area = placedArea(ani, sub, frame, position);
    KSBUTTON* const button = drawEmptyButton(area.x, area.y, area.width, area.height, std::move(action),
                                             enabled, scroll, releaseType);
    // The badge appears even when no button was registered.
    if (badge) drawBadge(area);
    return button;
}

// ---- Drawn buttons ----

Rect KSGraphics::placedArea(const KSAnimationInfo* ani, int sub, int frame, Vec2 position) const {
    // A frame's area is relative to the drawing position: a left edge of -20 drawn at x 100 gives
    // 80.
    return {position.x + getAreaX(ani, sub, frame, 0), position.y + getAreaY(ani, sub, frame, 0),
            getAreaW(ani, sub, frame, 0), getAreaH(ani, sub, frame, 0)};
}

// The lower edge doesn't count: lists reach below the screen.
bool KSGraphics::isOnScreen(const Rect& area) const {
    // Compares whole numbers, as addButton will store them: x 10.6 and width 20.7 count as 10 + 20
    // = 30, and x -0.4 still counts as 0.
    return std::trunc(area.x) >= 0 && std::trunc(area.x) + std::trunc(area.width) <= screenWidth &&
           std::trunc(area.y) >= 0;
}

// At the upper right corner.
void KSGraphics::drawBadge(const Rect& area) {
    if (!badgeAni) return;

    const KSDrawGuard guard(*this);
    setAniShader(AniShader::Normal);
    drawAniOneFrame(badgeAni, area.x + area.width, area.y, badgeRow, 0, nullptr);
}

// Draws one of two frames and registers the button. The area comes from normalFrame at the
// unshifted position, so neither the touch area nor the badge moves while the button is pressed.
// Returns null when the button can't be touched, though picture and badge are drawn all the same.
KSBUTTON* KSGraphics::drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame, float x,
                                 float y, bool onScreenOnly, bool active, SCROLL* scroll, bool badge,
                                 bool pressShift) {
    const Rect area = placedArea(ani, sub, normalFrame, {x, y});
    KSBUTTON* const button = freeButton(__func__, __LINE__);
    if (!button || !active || buttonsHeld || (onScreenOnly && !isOnScreen(area))) {
        // This slot stays free, so the next button drawn uses the same ticker.
        drawAniOneFrame(ani, x, y, sub, normalFrame, button ? &button->ticker : nullptr);
        if (badge) drawBadge(area);
        return nullptr;
    }

    const bool pressed = button->state != ButtonState::Normal;
    // The shift stands in for a missing pressed frame; at aniScale 1.5 it moves the picture down
    // by 3.
    const bool shifted = pressed && pressShift && pressedFrame == normalFrame;
    drawAniOneFrame(ani, x, y + (shifted ? pressedShift * aniScale : 0), sub,
                    pressed ? pressedFrame : normalFrame, &button->ticker);
    // Times the pressed look. With a frameTime of 0.125 the fourth call reaches 0.5, which is not
    // yet enough, and the fifth sets Pressed; the next resetButton then turns that into Normal.
    // Without onScreenOnly no time is counted here.
    if (onScreenOnly && button->state == ButtonState::JustPressed) {
        button->pressTime += frameTime;
        if (button->pressTime > pressedSeconds) {
            button->state = ButtonState::Pressed;
            button->pressTime = 0;
        }
    }
    if (badge) drawBadge(area);
    return addButton(*button, ButtonKind::Drawn, area, scroll);
}

KSBUTTON* KSGraphics::drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame,
                                 Vec2 position, ButtonAction action, bool active, SCROLL* scroll, bool badge,
                                 bool pressShift) {
    // The false is onScreenOnly: a button with an action is registered even where it lies off the
    // screen.
    KSBUTTON* const button = drawButton(ani, sub, normalFrame, pressedFrame, position.x, position.y, false,
                                        active, scroll, badge, pressShift);
    setButtonAction(button, std::move(action));
    return button;
}

KSBUTTON* KSGraphics::drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame,
                                 Vec2 position, bool active, ButtonAction action) {
    return drawButton(ani, sub, normalFrame, pressedFrame, position, std::move(action), active);
}

KSBUTTON* KSGraphics::drawButton(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame,
                                 Vec2 position, bool onScreenOnly, bool active, SCROLL* scroll, bool badge,
                                 bool pressShift) {
    return drawButton(ani, sub, normalFrame, pressedFrame, position.x, position.y, onScreenOnly, active,
                      scroll, badge, pressShift);
}

KSBUTTON* KSGraphics::drawButtonCenter(KSAnimationInfo* ani, int sub, int normalFrame, int pressedFrame,
                                       bool onScreenOnly, bool active, SCROLL* scroll, bool badge,
                                       bool pressShift) {
    return drawButton(ani, sub, normalFrame, pressedFrame, screenCentre, onScreenOnly, active, scroll, badge,
                      pressShift);
}

// Works like drawButton but switches between two running animations. An inactive button stands
// still at frame 0; one off the screen with onScreenOnly keeps playing, but gets no badge and is
// not registered. The area is that of frame 0 of normalSub, so it doesn't change as the animation
// runs.
KSBUTTON* KSGraphics::drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, float x, float y,
                                    bool onScreenOnly, bool active, SCROLL* scroll, bool badge) {
    const Rect area = placedArea(ani, normalSub, 0, {x, y});
    KSBUTTON* const button = freeButton(__func__, __LINE__);
    if (!button || !active || buttonsHeld) {
        drawAniOneFrame(ani, x, y, normalSub, 0, button ? &button->ticker : nullptr);
        if (badge) drawBadge(area);
        return nullptr;
    }
    if (onScreenOnly && !isOnScreen(area)) {
        drawAni(ani, x, y, normalSub, &button->ticker);
        return nullptr;
    }

    // With onScreenOnly the button is Held, and pressButton sets those straight to Pressed. A
    // Drawn one gets JustPressed, so there any state but Normal counts.
    const bool pressed =
        onScreenOnly ? button->state == ButtonState::Pressed : button->state != ButtonState::Normal;
    const bool shifted = pressed && pressedSub == normalSub;
    drawAni(ani, x, y + (shifted ? pressedShift * aniScale : 0), pressed ? pressedSub : normalSub,
            &button->ticker);
    if (badge) drawBadge(area);
    return addButton(*button, onScreenOnly ? ButtonKind::Held : ButtonKind::Drawn, area, scroll);
}

KSBUTTON* KSGraphics::drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, Vec2 position,
                                    ButtonAction action, bool active, SCROLL* scroll, bool badge) {
    KSBUTTON* const button =
        drawAniButton(ani, normalSub, pressedSub, position.x, position.y, false, active, scroll, badge);
    setButtonAction(button, std::move(action));
    return button;
}

KSBUTTON* KSGraphics::drawAniButton(KSAnimationInfo* ani, int normalSub, int pressedSub, Vec2 position,
                                    bool onScreenOnly, bool active, SCROLL* scroll, bool badge) {
    return drawAniButton(ani, normalSub, pressedSub, position.x, position.y, onScreenOnly, active, scroll,
                         badge);
}

KSBUTTON* KSGraphics::drawAniButtonCenter(KSAnimationInfo* ani, int normalSub, int pressedSub,
                                          bool onScreenOnly, bool active, SCROLL* scroll, bool badge) {
    return drawAniButton(ani, normalSub, pressedSub, screenCentre, onScreenOnly, active, scroll, badge);
}

KSBUTTON* KSGraphics::drawTextButton(std::string_view text, int textColor, float fontSize, int color,
                                     int pressedColor, Vec2 center, ButtonAction action, bool active) {
    KSBUTTON* const button =
        drawTextButton(text, textColor, fontSize, color, pressedColor, center, false, active);
    setButtonAction(button, std::move(action));
    return button;
}

KSBUTTON* KSGraphics::drawTextButton(std::string_view text, int textColor, float fontSize, int color,
                                     int pressedColor, Vec2 center, bool onScreenOnly, bool active) {
    const float previousSize = std::exchange(draw.fontSize, fontSize);
    const Size textSize = getStringLen(text);
    // A measured text of 100 by 20 at font size 1 gives 2 * 100 + 30 = 230 by 2 * 20 + 20 = 60;
    // centred on 300, 200 the box starts at 185, 170.
    const float w = 2 * textSize.width + textMarginX * fontSize;
    const float h = 2 * textSize.height + textMarginY * fontSize;
    const Rect box{center.x - w / 2, center.y - h / 2, w, h};

    KSBUTTON* const button = freeButton(__func__, __LINE__);
    // Here the lower edge counts as well, unlike in isOnScreen.
    const bool outside = !isOnScreen(box) || box.y + box.height > screenHeight;
    // Includes the null test, so the colour choice below can read the button's state once this is
    // true.
    const bool taken = button && active && !buttonsHeld && !(onScreenOnly && outside);

    setColor(taken && button->state != ButtonState::Normal ? pressedColor : color);
    fillRect(box.x, box.y, box.width, box.height);
    setColor(textColor);
    drawString(center.x, center.y, text, ALIGN_CENTER);

    if (!taken) {
        draw.fontSize = previousSize;
        return nullptr;
    }
    return addButton(*button, onScreenOnly ? ButtonKind::Held : ButtonKind::Drawn, box, nullptr);
}

// ---- The touch ----

void KSGraphics::setTouchInfo(TouchPhase phase, float x, float y) {
    touchPhase = phase;
    touchLast = {x, y};
    if (phase != TouchPhase::Press) return;

    // Later phases change touchLast and leave the start where the press put it.
    touchStart = touchLast;
    // Lets the next scan mark Drawn buttons again.
    pressScanned = false;
    // A release that no screen has asked for would otherwise block all buttons for ever.
    touchTaken = false;
}

void KSGraphics::resetTouchInfo() {
    touchPhase = TouchPhase::None;
    touchTaken = false;
    for (KSBUTTON& button : buttons) {
        // Such a button is left to run out its pressed time in drawButton.
        const bool stays = button.kind == ButtonKind::Drawn && button.state == ButtonState::JustPressed;
        if (!stays) button.state = ButtonState::Normal;
    }
}

// Reports a release once: reading touchTaken clears it, which also lets getToucButtonIdx scan
// again. While buttonsHeld is set, the mark is kept for later.
bool KSGraphics::getTouchMenuWork() { return !buttonsHeld && std::exchange(touchTaken, false); }

// From the topmost button down to the lowest.
void KSGraphics::getToucButtonIdx() {
    if (touchTaken || buttonsHeld || buttonCount == 0) return;

    hitButton = -1;
    // Remembered now, because an action or resetTouchInfo may change touchPhase during the loop.
    const bool isLifted = touchPhase == TouchPhase::Release;
    // touchPhase is read again for each button: once releaseButton has dropped the end of a scroll
    // it is None, and the buttons below can't fire.
    for (int i = buttonCount - 1; i >= 0; i--) {
        KSBUTTON& button = buttons[i];
        if (!isTapped(button)) {
            button.state = ButtonState::Normal;
        } else if (isScrolledAway(button)) {
            button.state = ButtonState::Normal;
            hitButton = -1;
        } else if (touchPhase == TouchPhase::Press) {
            pressButton(i);
        } else if (touchPhase == TouchPhase::Release && releaseButton(i)) {
            // The action may have emptied or refilled the list, so the index can't be used any
            // further.
            break;
        }
    }
    if (touchPhase == TouchPhase::Press) pressScanned = true;
    if (!isLifted) return;

    touchPhase = TouchPhase::None;
    // The press has marked those below the one that fired, too.
    for (KSBUTTON& button : buttons) button.state = ButtonState::Normal;
}

bool KSGraphics::isTapped(const KSBUTTON& button) const { return isInside(tapPosition, rectOf(button)); }

// A button that is mostly scrolled out of its list's window can't be pressed.
bool KSGraphics::isScrolledAway(const KSBUTTON& button) const {
    if (!button.scroll) return false;

    const Rect area = rectOf(button);
    const Rect& window = button.scroll->clip;
    const Vec2 middle{area.x + area.width / 2, area.y + area.height / 2};
    // A button from y 90 to 150 has its middle at 120, so in a window that ends at 100 it can't be
    // pressed, even by a tap on its visible part.
    return !isInside(tapPosition, window) || !isInside(middle, window);
}

// Held buttons are marked again on each scan during the press. Drawn ones are marked on its first
// scan alone: marking them again would set pressTime back to 0 each time, and the pressed look
// would not run out under a resting finger.
void KSGraphics::pressButton(int index) {
    KSBUTTON& button = buttons[index];
    if (button.kind == ButtonKind::Held) {
        button.state = ButtonState::Pressed;
        hitButton = index;
    } else if (!pressScanned) {
        button.state = ButtonState::JustPressed;
        button.pressTime = 0;
    }
}

// True once an action has run: it may have changed anything, the buttons included.
bool KSGraphics::releaseButton(int index) {
    KSBUTTON& button = buttons[index];
    button.state = ButtonState::Normal;
    const bool isTutorialButton = tutorialMode && index == tutorialButton;
    // In the tutorial a release counts for tutorialButton and for buttons with a releaseType other
    // than 0; the others just lose their pressed look.
    if (tutorialMode && !isTutorialButton && button.releaseType == 0) return false;

    // The finger ended a scroll, so the release is dropped. Clearing the mark lets the next tap in
    // the list count.
    if (button.scroll && button.scroll->movedFast) {
        button.scroll->movedFast = false;
        resetTouchInfo();
        hitButton = -1;
        return false;
    }

    if (isTutorialButton) tutorialButtonFired = true;
    // Set before the action runs, so the index is there while it does. Without an action the
    // function returns with both marks set, and getTouchMenuWork can report the release.
    hitButton = index;
    touchTaken = true;
    if (!button.action) return false;

    // Out of its place first: many actions reset the buttons, and this one with them.
    const ButtonAction action = std::exchange(button.action, nullptr);
    action(-1);
    // The action has dealt with the touch, so nothing is left to report.
    hitButton = -1;
    touchTaken = false;
    return true;
}

// ---- Fixed button rectangles ----

KSGraphics::ButtonRect* KSGraphics::findButtonRect(int id) {
    for (int i = 0; i < buttonRectCount; i++) {
        if (buttonRects[i].id == id) return &buttonRects[i];
    }
    return nullptr;
}

// Takes the centre and stores the corner: centre 100, 50 with size 40 by 20 gives 80, 40. A known
// id is changed in place and keeps its hitState; a new one is left out when the table is full.
void KSGraphics::setButtonRect(int id, float cx, float cy, float w, float h) {
    ButtonRect* entry = findButtonRect(id);
    if (!entry) {
        if (buttonRectCount == std::ssize(buttonRects)) return;
        entry = &buttonRects[buttonRectCount++];
        entry->id = id;
    }
    entry->rect = {cx - w / 2, cy - h / 2, w, h};
    entry->pressed = false;
}

void KSGraphics::setButtonRectPos(int id, float cx, float cy) {
    if (const ButtonRect* entry = findButtonRect(id)) {
        // Goes through setButtonRect, so moving a rectangle also clears its pressed mark.
        setButtonRect(id, cx, cy, entry->rect.width, entry->rect.height);
    }
}

// Sets hitState on the way. The pointer leads into the table, so later calls of setButtonRect and
// resetButtonRect change what it shows.
const Rect* KSGraphics::getButtonRect(int id, int hitState) {
    ButtonRect* const entry = findButtonRect(id);
    if (!entry) return nullptr;

    entry->hitState = hitState;
    return &entry->rect;
}

const KSGraphics::ButtonRect* KSGraphics::getButtonRectByIdx(int index) const {
    return index >= 0 && index < buttonRectCount ? &buttonRects[index] : nullptr;
}

std::optional<Rect> KSGraphics::getFixedButtonArea(int id) const {
    for (int i = 0; i < buttonRectCount; i++) {
        if (buttonRects[i].id == id) return buttonRects[i].rect;
    }
    return std::nullopt;
}

void KSGraphics::resetButtonRect() {
    buttonRects.fill({});
    buttonRectCount = 0;
}

// Notes which touch hit the rectangle. hitState holds touch + 1 so that 0 can mean none: touch 0
// is stored as 1. In tutorial mode the answer is true for tutorialButton alone, which is compared
// with the id here but with the list index in releaseButton.
bool KSGraphics::getButtonHit(int id, float x, float y, int touch) {
    ButtonRect* const entry = findButtonRect(id);
    if (!entry || !isInside({x, y}, entry->rect)) return false;

    entry->hitState = touch + 1;
    entry->pressed = true;
    return !tutorialMode || id == tutorialButton;
}

bool KSGraphics::takeButtonPress(int id) {
    ButtonRect* const entry = findButtonRect(id);
    return entry && std::exchange(entry->pressed, false);
}

// Returns the id of the first rectangle marked by this touch and clears that mark, so another call
// finds the next one or gives -1.
int KSGraphics::getButtonReleaseTypeByTouchIdx(int touch) {
    for (int i = 0; i < buttonRectCount; i++) {
        if (buttonRects[i].hitState != touch + 1) continue;
        buttonRects[i].hitState = 0;
        return buttonRects[i].id;
    }
    return -1;
}

// Where rectangles overlap, the one earlier in the table wins. No mark is changed.
int KSGraphics::checkButtonHit(float x, float y) const {
    for (int i = 0; i < buttonRectCount; i++) {
        if (isInside({x, y}, buttonRects[i].rect)) return buttonRects[i].id;
    }
    return -1;
}
