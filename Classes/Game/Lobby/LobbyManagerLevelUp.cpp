// The account rises: its new level, a page for each thing that this opens, and its gauge.

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/text/TextFormat.h"

namespace {

// Steps held in popupCanvas.subState. The methods that open these popups do not set it, so loading
// relies on a freshly opened popup standing at 0.
enum LevelUpStep { LEVEL_LOADS = 0, LEVEL_PLAYS = 1, LEVEL_WAITS = 2 };
// The last three steps repeat for each page: turnContentPage goes back to PAGE_IS_SET, while the
// set is loaded once.
enum ContentsStep { CONTENTS_LOAD = 0, PAGE_IS_SET = 1, PAGE_ENTERS = 2, PAGE_WAITS = 3 };
// Indices into popupCanvas.tickers. The background has its own, so it runs on while the main one
// is reset for each page.
enum PopupTicker { TICKER_BACKGROUND = 9, TICKER_MAIN = 10 };

// Of "msg_levelup".
enum MessageArt {
    ROW_PAGE_BACKGROUND = 0,
    ROW_LEVEL_UP = 1,
    ROW_GRADE_TITLE = 3,
    ROW_PAGE_ENTERS = 4,
    ROW_PAGE = 5,
    ROW_PAGE_TEXTS = 6,
    ROW_DIGITS = 12,

    OBJECT_GRADE = 11,
    OBJECT_LEVEL = 25,
    OBJECT_NAME = 1,
    OBJECT_DESC = 2,
    OBJECT_ENTERING_HERO = 9,
    FRAME_HERO = 3,
    OBJECT_HERO = 10,
};

// Of a hero's own set.
enum HeroRow { HERO_STANDS = 0, HERO_SHOWS_OFF = 6 };

// Of "common_mainmenu".
enum PanelArt {
    ROW_PANEL = 19,
    FRAME_ACCOUNT = 1,
    FRAME_EXP = 6,
    OBJECT_PANEL_GRADE = 0,
    OBJECT_NICKNAME = 2,
    OBJECT_PANEL_LEVEL = 4,
};

// TEXT_FIRST_GRADE is a base to which the account's grade is added: grade 3 reads text 259.
enum Text { TEXT_FIRST_GRADE = 256, TEXT_CHAPTER = 282 };

constexpr auto undrawnKind = static_cast<AniObjectKind>(218);

bool isInBattle() { return GameCanvas::Instance()->isInBattle(); }

// Of a chapter or a battle mode; empty for any other code.
std::string placeName(int code) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    // Whole hundreds above firstNormalStage count the chapters: an offset of 305 is chapter 3,
    // whose name is at index 2. Offsets below 100, negative ones included, give less than 1 and
    // fall through to the modes.
    const int chapter = (code - firstNormalStage) / 100;
    if (chapter >= 1 && chapter <= UserDataManager::chapters)
        return formatText(graphics.getStrData(TEXT_CHAPTER),
                          {chapter, account().normalChapters[chapter - 1].name});

    static constexpr struct {
        int code;
        int text;
    } modes[] = {
        {CONTENT_HERO_BATTLE, 92},  {CONTENT_BOSS_DUNGEON, 254}, {CONTENT_WORLD_BOSS, 98},
        {CONTENT_CAMP_BATTLE, 253}, {CONTENT_WARIGARI, 248},     {CONTENT_OTHER, 634},
        {CONTENT_INFINITY, 782},
    };
    // Modes are matched by their exact code, not by range.
    for (const auto& mode : modes) {
        if (mode.code == code) return graphics.getStrData(mode.text);
    }
    return "";
}

}  // namespace

// ---- What both popups share ----

bool LobbyManager::showAccountProgress() {
    // The flags are read and then cleared at once, so the same rise is announced one time. The
    // level comes before opened contents, which stay in their list for drawAccountLevelup to go on
    // to. The result tells the caller whether there was something to show.
    const bool hasRisen = account().levelUp || account().gradeUp;
    account().levelUp = account().gradeUp = false;
    if (hasRisen) {
        doShowAccountLevelup();
    } else if (!account().openContents.empty()) {
        doShowAccountOpenContents();
    }
    return hasRisen || !account().openContents.empty();
}

// Callers give a state for both cases; the battle one is used when a battle is on, the lobby one
// otherwise.
void LobbyManager::openAccountPopup(int lobbyState, int battleState) {
    popupCanvas.openPopup();
    if (isInBattle()) {
        Battle::manager().coverResult(battleState);
    } else {
        openOverlay(lobbyState);
    }
}

// Shared end of both popups. A close action, if set, replaces the usual way out: neither the
// result is uncovered nor the overlay closed here, so the action must see to that.
void LobbyManager::closeAccountPopup(std::function<void()>& closeAction) {
    popupCanvas.resetTicker();
    // msgAni is emptied as it is freed, since the drawing code tests it for null.
    graphics->freeAniData(std::exchange(msgAni, nullptr), false);
    // The action is taken out of its field before it runs, so it cannot run twice and may itself
    // set a new one.
    if (closeAction) return std::exchange(closeAction, nullptr)();

    if (isInBattle()) {
        Battle::manager().uncoverResult();
        return Battle::hud().doShowRewardPopup();
    }
    closeOverlay();
    startDueTutorial();
}

void LobbyManager::startDueTutorial() {
    // The mode is read after this check, and the overlay has been closed by then, so the switch to
    // the home state is not made from beneath a popup.
    account().checkTutorial(true);
    if (graphics->tutorialMode) setState(LOBBY_HOME, true);
}

// Nobody is there to tap while battles repeat.
bool LobbyManager::skipsAccountPopup() const { return isInBattle() && autoRepeat; }

// The button has no action of its own; the tap is picked up from getTouchMenuWork straight after
// it is drawn.
bool LobbyManager::takesTapAnywhere() {
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight);
    return graphics->getTouchMenuWork();
}

// ---- The new level ----

void LobbyManager::doShowAccountLevelup() { openAccountPopup(LOBBY_LEVEL_UP, BATTLE_LEVEL_UP); }

// Goes through loading, playing and waiting. The first draw just loads the set and returns; the
// closing choices are reached after the animation has ended.
void LobbyManager::drawAccountLevelup(bool drawBeneath) {
    if (drawBeneath) paintScreenBeneath();
    // Comes after the screen beneath is painted, so that its buttons are dropped and the tap
    // belongs to this popup.
    graphics->resetButton();
    if (popupCanvas.subState == LEVEL_LOADS) return startLevelup();

    popupCanvas.drawFade();
    const bool ended =
        drawAni(msgAni, graphics->screenCentre, ROW_LEVEL_UP, &popupCanvas.tickers[TICKER_MAIN]);
    drawLevelupMarks();
    if (popupCanvas.subState == LEVEL_PLAYS) {
        if (!ended) return;
        popupCanvas.subState = LEVEL_WAITS;
        // Clears touches made during the animation, which would otherwise count as the tap that
        // closes it.
        graphics->resetTouchInfo();
    }

    if (skipsAccountPopup()) return closeAccountPopup(levelUpCloseAction);
    if (!takesTapAnywhere()) return;
    // A close action takes precedence over opened contents: the pages follow from here when the
    // list has entries and no action is set.
    if (account().openContents.empty() || levelUpCloseAction) return closeAccountPopup(levelUpCloseAction);
    doShowAccountOpenContents();
}

void LobbyManager::startLevelup() {
    msgAni = loadSet("msg_levelup");
    popupCanvas.subState = LEVEL_PLAYS;
    popupCanvas.tickers[TICKER_MAIN].reset(1);
    graphics->setObjStrAllFrame(msgAni, ROW_GRADE_TITLE, 0,
                                graphics->getStrData(TEXT_FIRST_GRADE + account().get(ACCOUNT_GRADE)));

    // The art's own level and grade only lend their places.
    for (int frame = 0; msgAni && msgAni->frameAt(ROW_LEVEL_UP, frame); ++frame) {
        // A frame holds its own objects, so the marks are changed in each one until frameAt finds
        // no more. Their kind alone is replaced; drawLevelupMarks still reads position, scale and
        // alpha from them.
        for (const int object : {OBJECT_GRADE, OBJECT_LEVEL}) {
            if (KSAniObjInfo* const mark = msgAni->objectAt(ROW_LEVEL_UP, frame, object))
                mark->kind = undrawnKind;
        }
    }
}

void LobbyManager::drawLevelupMarks() {
    // Uses the frame the main ticker has reached, so it has to run after drawAni for that row. A
    // mark that is absent or invisible in this frame is left out, and its number or icon with it.
    const auto drawAt = [this](int object, auto draw) {
        const int frame = popupCanvas.tickers[TICKER_MAIN].main.frame;
        const KSAniObjInfo* const mark = msgAni ? msgAni->objectAt(ROW_LEVEL_UP, frame, object) : nullptr;
        if (!mark || !mark->visible) return;

        // In a row with a timeline the current values are in live; otherwise base holds the fixed
        // ones.
        const AniObjectValues& look = msgAni->row(ROW_LEVEL_UP)->timeline ? mark->live : mark->base;
        const KSDrawGuard guard(*graphics);
        graphics->setAlphaF(look.alpha);
        graphics->setAniSize(look.scaleX);
        draw(graphics->screenCentre + Vec2{look.x, look.y});
    };
    drawAt(OBJECT_LEVEL, [this](Vec2 place) {
        graphics->drawNumber(place.x, place.y, account().get(ACCOUNT_LEVEL), ALIGN_CENTER, msgAni, ROW_DIGITS,
                             -1, -1);
    });
    drawAt(OBJECT_GRADE, [this](Vec2 place) { drawGradeIcon(place, account().get(ACCOUNT_GRADE), 3); });
}

// ---- What has opened ----

void LobbyManager::doShowAccountOpenContents() {
    // Coming from the level-up popup, its overlay is closed first, so that the two do not pile up.
    if (state == LOBBY_LEVEL_UP) closeOverlay();
    openAccountPopup(LOBBY_CONTENTS_OPENED, BATTLE_CONTENTS_OPENED);
}

// Loading and setting a page take a draw each and show no page art. Then the page enters, and
// after that it waits for a tap.
void LobbyManager::drawAccountOpenContents(bool drawBeneath) {
    if (drawBeneath) paintScreenBeneath();
    popupCanvas.drawFade();
    graphics->resetButton();
    if (popupCanvas.subState == CONTENTS_LOAD) {
        msgAni = loadSet("msg_levelup");
        popupCanvas.tickers[TICKER_MAIN].reset(1);
        popupCanvas.selection = 0;
        popupCanvas.subState = PAGE_IS_SET;
        return;
    }
    if (popupCanvas.subState == PAGE_IS_SET) return setContentPage();

    KSTicker& ticker = popupCanvas.tickers[TICKER_MAIN];
    drawAni(msgAni, graphics->screenCentre, ROW_PAGE_BACKGROUND, &popupCanvas.tickers[TICKER_BACKGROUND]);
    if (popupCanvas.subState == PAGE_WAITS) return drawContentPage();

    const bool entered = drawAni(msgAni, graphics->screenCentre, ROW_PAGE_ENTERS, &ticker);
    // While the page enters, the hero follows its mark through the ticker's frames; the waiting
    // page uses one fixed frame.
    drawContentHero(ROW_PAGE_ENTERS, ticker.main.frame, OBJECT_ENTERING_HERO, HERO_STANDS);
    if (!entered) return;
    popupCanvas.subState = PAGE_WAITS;
    ticker.reset(-1);
    // The hero changes from standing to showing off, another row of its set, so its ticker starts
    // afresh.
    contentHeroTicker.reset(-1);
    graphics->resetTouchInfo();
}

void LobbyManager::setContentPage() {
    // Any reply with rewards empties the list.
    if (popupCanvas.selection >= std::ssize(account().openContents)) return turnContentPage();

    const int code = account().openContents[popupCanvas.selection];
    const int kind = DesignTables::getDataKind(code);
    // These kinds have a name and a description in the tables. A hero gets its name and its own
    // animation, and other codes are looked up as places, with no description.
    const bool isDescribed = kind == KIND_UNIT || kind == KIND_VEHICLE || kind == KIND_BASE_BUILDING ||
                             kind == KIND_BASE_UNIT || kind == KIND_GOLD_STORAGE;
    graphics->setObjStrAllFrame(
        msgAni, ROW_PAGE_TEXTS, OBJECT_NAME,
        isDescribed || kind == KIND_HERO ? DesignTables::getName(code) : placeName(code));
    graphics->setObjStrAllFrame(msgAni, ROW_PAGE_TEXTS, OBJECT_DESC,
                                isDescribed ? DesignTables::getDesc(code) : "");

    // Null for anything but a hero, which makes drawContentHero draw nothing and keeps the
    // previous page's hero from returning.
    contentHeroAni = kind == KIND_HERO ? loadSet(DesignTables::getStrData(code, 0)) : nullptr;
    contentHeroTicker.reset(-1);
    popupCanvas.subState = PAGE_ENTERS;
}

void LobbyManager::drawContentPage() {
    drawAni(msgAni, graphics->screenCentre, ROW_PAGE, &popupCanvas.tickers[TICKER_MAIN]);
    graphics->fntSetLineWidth(graphics->screenWidth);
    for (const int text : {OBJECT_NAME, OBJECT_DESC})
        graphics->drawAniOneObjCenter(msgAni, ROW_PAGE_TEXTS, 0, text, nullptr);
    drawContentHero(ROW_PAGE, FRAME_HERO, OBJECT_HERO, HERO_SHOWS_OFF);

    // While battles repeat, the popup closes at the first waiting page without turning to the
    // others.
    if (skipsAccountPopup()) return closeAccountPopup(openContentsCloseAction);
    if (takesTapAnywhere()) turnContentPage();
}

void LobbyManager::drawContentHero(int row, int frame, int object, int heroRow) {
    if (!contentHeroAni) return;

    // The mark's place is moved down by 100 layout units to get the point where the hero's set is
    // drawn.
    const Vec2 feet = graphics->getObjPos(msgAni, row, frame, object) + Vec2{0, graphics->aniScale * 100};
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1.3f);
    graphics->drawAni(contentHeroAni, feet, heroRow, &contentHeroTicker);
}

// Moves on before comparing: with three contents, selection goes 0, 1, 2 and closes at 3. A list
// emptied meanwhile also ends here, since 1 is already past its size of 0.
void LobbyManager::turnContentPage() {
    if (++popupCanvas.selection >= std::ssize(account().openContents)) {
        account().resetOpenContentsIdx();
        return closeAccountPopup(openContentsCloseAction);
    }
    popupCanvas.subState = PAGE_IS_SET;
    popupCanvas.tickers[TICKER_MAIN].reset(1);
}

// ---- The gauge ----

// It starts where the account stood before, and each level takes it a second.
float LobbyManager::procResultAccountInfo() {
    // References into the account, so the progress lasts from one draw to the next.
    float& level = account().levelBefore;
    float& exp = account().expBefore;
    float& rate = account().expPerSecond;
    const auto neededFor = [](float shown) { return account().getExp(static_cast<int>(shown)); };
    // Taken before the level can rise and returned as it was. In the draw where it rises, exp is 0
    // and the gauge shows empty.
    const float needed = neededFor(level);

    exp += rate * graphics->frameTime;
    if (level >= account().get(ACCOUNT_LEVEL)) {
        // At the final level the gauge stops at the account's real experience.
        exp = std::min<float>(exp, account().get(ACCOUNT_EXP));
    } else if (exp >= needed) {
        // What ran over is dropped and the new level starts at 0. The rate becomes the whole
        // distance still to fill, hence one second per level: 500 a second if the level needs 500,
        // or 120 if it is the last one and the account holds 120.
        ++level;
        exp = 0;
        rate = level == account().get(ACCOUNT_LEVEL) ? account().get(ACCOUNT_EXP) : neededFor(level);
    }
    return needed;
}

// Also advances the gauge by one frame's time, so a second call in the same draw would make it run
// twice as fast. A level that needs nothing shows as full, which avoids dividing by 0.
float LobbyManager::procAccountGauge() {
    const float needed = procResultAccountInfo();
    return needed > 0 ? Battle::share(account().expBefore, needed) : 1;
}

void LobbyManager::drawResultAccountInfo() {
    // The level shown is the one the gauge has reached, not yet the account's own. It is written
    // before procAccountGauge moves on, so a rise appears in the next draw.
    graphics->setObjStr(mainMenuAni, ROW_PANEL, FRAME_ACCOUNT, OBJECT_PANEL_LEVEL,
                        std::to_string(static_cast<int>(account().levelBefore)));
    graphics->setObjStr(mainMenuAni, ROW_PANEL, FRAME_ACCOUNT, OBJECT_NICKNAME, account().nickname);
    graphics->drawAniOneFrameCenter(mainMenuAni, ROW_PANEL, FRAME_ACCOUNT, nullptr);
    drawGradeIcon(graphics->getObjPos(mainMenuAni, ROW_PANEL, FRAME_ACCOUNT, OBJECT_PANEL_GRADE),
                  account().get(ACCOUNT_GRADE), 1);

    // The experience bar is drawn as a whole frame and cut to the filled share by this clip, which
    // must be lifted afterwards or later drawing would be cut as well.
    graphics->setGaugeClip(mainMenuAni, ROW_PANEL, FRAME_ACCOUNT, graphics->screenCentre, procAccountGauge());
    graphics->drawAniOneFrameCenter(mainMenuAni, ROW_PANEL, FRAME_EXP, nullptr);
    graphics->reSetClip();
}
