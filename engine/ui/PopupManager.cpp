/*
 * Takes the one message box of the program from its opening to the action of its button.
 * setPopup() resets the box and fills it; paint() then eases the zoom, draws the panel and
 * registers the buttons anew in each frame. A press only notes the button and starts the hiding.
 * When the time is up procHide() runs the chosen action, still inside paint().
 */
#include "engine/ui/PopupManager.h"

#include <utility>

#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

enum PopupStep { POPUP_SHOWING = 0, POPUP_HIDING = 1 };

enum GeneralText { TEXT_YES = 5, TEXT_NO = 6, TEXT_OK = 7 };

// Where the "popup" animation keeps its parts.
enum PopupArt {
    ROW_POPUP = 0,
    ROW_WIDE = 11,
    FRAME_PANEL = 0,
    FRAME_YES = 4,
    FRAME_NO = 6,
    FRAME_OK = 8,
    FRAME_WIDE_BUTTON = 1,
    OBJECT_CAPTION = 3,
};

// The frame of a kind and its text objects, -1 for a text that it lacks.
struct Layout {
    int row;
    int frame;
    int title;
    int message;
    int amount;
};

// Indexed by PopupKind, so the entries keep the order of that enum: WideButton, 6, is the last one
// and has neither title nor amount.
constexpr Layout layouts[] = {
    {ROW_POPUP, 11, 0, 1, -1}, {ROW_POPUP, 14, 3, 1, 2}, {ROW_POPUP, 15, 3, 2, 1}, {ROW_POPUP, 16, 3, 2, 1},
    {ROW_POPUP, 17, 3, 2, 1},  {ROW_POPUP, 18, 3, 2, 1}, {ROW_WIDE, 0, -1, 8, -1},
};

constexpr float textWidth = 900;
constexpr float dimmed = 0.7f;
constexpr float hideSeconds = 0.3f;

}  // namespace

PopupManager* PopupManager::Instance() {
    static PopupManager* const instance = new PopupManager;
    return instance;
}

PopupManager::PopupManager() { loadArt(); }

void PopupManager::loadArt() {
    // The old art is unlocked before it is freed. On the first call, from the constructor, mainAni
    // is still null.
    graphics->lockAni(mainAni, false);
    graphics->freeAniData(mainAni, true);
    mainAni = graphics->loadAniData("popup", graphics->aniScale, true, false, true);
    graphics->lockAni(mainAni, true);
}

void PopupManager::init() {
    setState(0);
    subState = POPUP_SHOWING;
    resetTicker();
    zoom = 0;
    zoomTarget = 1;
    zoomSpeed = 10;
}

void PopupManager::tell(int text, std::function<void()> then) {
    tell(KSGraphics::Instance()->getStrData(text), std::move(then));
}

void PopupManager::tell(std::string text, std::function<void()> then) {
    Instance()->setPopup(PopupKind::Message, PopupButtons::One, std::move(text));
    Instance()->setButtonAction0(std::move(then));
}

void PopupManager::ask(int text, std::function<void()> yes) {
    ask(KSGraphics::Instance()->getStrData(text), std::move(yes));
}

void PopupManager::ask(std::string text, std::function<void()> yes) {
    Instance()->setPopup(PopupKind::Message, PopupButtons::Two, std::move(text));
    Instance()->setButtonAction0(std::move(yes));
}

void PopupManager::askToPay(PopupKind currency, int price, std::string text, std::function<void()> yes) {
    PopupManager& popup = *Instance();
    popup.setPopup(currency, PopupButtons::Two, std::move(text));
    // Not empty, or drawPanel() would write MESSAGE.
    popup.setTitle(" ");
    popup.setAmount(price);
    popup.setButtonAction0(std::move(yes));
}

void PopupManager::setPopup(PopupKind newKind, PopupButtons newButtons, std::string text) {
    // Sets the zoom back to 0 but leaves the fade alone: a popup opened over one that still shows
    // keeps its dim, since setFade() ignores a mode that holds.
    init();
    kind = newKind;
    buttons = newButtons;
    message = std::move(text);
    visible = true;
    noteOpening();
    setFade(FADE_DIM, dimmed, 4);

    title.clear();
    caption0.clear();
    caption1.clear();
    action0 = nullptr;
    action1 = nullptr;
}

void PopupManager::setCaptions(std::string first, std::string second) {
    caption0 = std::move(first);
    caption1 = std::move(second);
}

bool PopupManager::isOpen() const { return visible && subState == POPUP_SHOWING; }

void PopupManager::doButton0() {
    // Only noted here; procHide() chooses the action by it once the popup has gone.
    pressedButton = 0;
    setHide();
    graphics->resetButton();
}

void PopupManager::doButton1() {
    pressedButton = 1;
    setHide();
    graphics->resetButton();
}

void PopupManager::setHide() {
    subState = POPUP_HIDING;
    stateTimer = hideSeconds;
    zoomTarget = 0;
    zoomSpeed = 12;
    setFade(FADE_UNDIM, 0, 10);
}

void PopupManager::paint() {
    if (!visible) return;

    // The lock that a tutorial or a dialogue puts on the buttons waits until the popup is gone.
    lockWaits = lockWaits || graphics->tutorialMode;
    graphics->tutorialMode = false;

    const bool enabled = subState == POPUP_SHOWING;
    // Comes before size and alpha are set, because drawFade() leaves the alpha at 1.
    drawFade();
    graphics->buttonHold(false);
    zoom += (zoomTarget - zoom) * graphics->frameTime * zoomSpeed;
    graphics->setAniSize(zoom);
    graphics->setAlphaF(zoom);
    drawPanel();
    drawButtons(enabled);
    if (subState == POPUP_HIDING) procHide();

    // Whatever is drawn after the popup would otherwise take on its size and alpha.
    graphics->setAniSize(1);
    graphics->setAlphaF(1);
    // A second time in this frame: the popup hides in half of its seconds.
    stateTimer -= graphics->frameTime;
}

void PopupManager::drawPanel() {
    const Layout& layout = layouts[static_cast<int>(kind)];
    const auto setText = [&](int object, std::string_view text) {
        graphics->setObjStr(mainAni, layout.row, layout.frame, object, text);
    };

    graphics->drawAniOneFrameCenter(mainAni, ROW_POPUP, FRAME_PANEL, nullptr);
    // This width is for the popup's texts only; it goes back to the screen's after the draw.
    graphics->fntSetLineWidth(graphics->aniScale * textWidth);
    if (layout.title >= 0) setText(layout.title, title.empty() ? "MESSAGE" : title);
    setText(layout.message, message);
    if (layout.amount >= 0) setText(layout.amount, "X" + KSUtil::shortNumber(amount));
    graphics->drawAniOneFrameCenter(mainAni, layout.row, layout.frame, nullptr);
    graphics->fntSetLineWidth(graphics->screenWidth);
}

void PopupManager::drawButtons(bool enabled) {
    const auto drawButton = [&](int row, int frame, const std::string& caption, int text, auto press) {
        graphics->setObjStr(mainAni, row, frame, OBJECT_CAPTION,
                            caption.empty() ? graphics->getStrData(text) : caption);
        graphics->drawButton(mainAni, row, frame, frame, graphics->screenCentre, enabled, press);
        graphics->setBackButtonAction(press, enabled);
    };
    const auto press0 = [this](int) { doButton0(); };
    const auto press1 = [this](int) { doButton1(); };

    // The back key presses the last one.
    graphics->resetButton();
    // The buttons registered earlier in this frame are gone by now. The wide kind gets its single
    // button whatever number was asked for.
    if (kind == PopupKind::WideButton) {
        drawButton(ROW_WIDE, FRAME_WIDE_BUTTON, caption0, TEXT_OK, press0);
    } else if (buttons == PopupButtons::Two) {
        drawButton(ROW_POPUP, FRAME_YES, caption0, TEXT_YES, press0);
        drawButton(ROW_POPUP, FRAME_NO, caption1, TEXT_NO, press1);
    } else {
        drawButton(ROW_POPUP, FRAME_OK, caption0, TEXT_OK, press0);
    }
}

void PopupManager::procHide() {
    // paint() takes the frame time off once more, so at 60 frames a second the 0.3 s end in the
    // tenth frame, where 19/60 is the first sum above them.
    stateTimer -= graphics->frameTime;
    if (stateTimer >= 0) return;

    // The rule hears whether the buttons were found locked in any frame while the popup was up.
    // Without a rule they stay unlocked.
    if (locksButtons && locksButtons(lockWaits)) graphics->tutorialMode = true;
    lockWaits = false;
    // Has to come before the action: if that opens the next popup, setPopup() makes this true
    // again, and clearing it afterwards would hide the new one.
    visible = false;

    // Its slot is empty before it runs, since it may open the next popup.
    auto action = std::exchange(pressedButton == 1 ? action1 : action0, nullptr);
    if (action) action();
}
