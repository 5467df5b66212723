/*
 * Forms the common base of screens that show a list of records beside the selected one and its
 * tabs. Each selection goes through showEntry, which tells the lobby, recalculates the record and
 * enters a fitting tab, whose setup renews the power and stops old effects. Records may be
 * replaced while the screen exists, so forgetRecords keeps a code and restart finds the record
 * again by it. paint first makes sure that the record shown is still right, then draws in layers,
 * and the buttons are registered anew as they are drawn.
 */
#include "Classes/Game/Heroes/LobbyRoster.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "net/NetworkManager.h"

namespace {

using roster::ROW_SCREEN;

enum ScreenArt {
    FRAME_STRIP = 33,
    FRAME_TO_GRID = 34,
    FRAME_GRID = 35,
    FRAME_TO_STRIP = 36,
    OBJECT_TITLE = 2,  // of a list, and the name on the info panel

    FRAME_GAUGE_BACK = 37,
    FRAME_GAUGE = 38,
    FRAME_LEVEL = 39,
    OBJECT_LEVEL = 2,
    OBJECT_EXP = 3,
    OBJECT_CLASS = 5,
    FRAME_LOCKED = 41,
    FRAME_INFO_BACK = 42,
    OBJECT_BURST = 3,
    FRAME_DETAIL_KEY = 43,
};

constexpr Size layoutSize{1280, 720};
constexpr int listMargin = 60;
constexpr float badgeReach = 9;

constexpr float comparingDim = 0.7f;
constexpr float dimSpeed = 6;
constexpr float undimSpeed = 2;

// A list scrolls by lines: a strip's hold one entry each, a grid's lie one below the other.
struct ListLayout {
    int frame;
    int toggleFrame;
    LobbyRoster::LIST other;
    int entriesInLine;
    // Length of a line along the scroll in layout units; refillList scales it for the screen.
    float lineSize;
    // How far above the middle of an icon the mark of a new unit lies, in layout units.
    float newMarkHeight;
};

constexpr ListLayout strip{FRAME_STRIP, FRAME_TO_GRID, LobbyRoster::LIST_GRID, 1, 110, 40};
constexpr ListLayout grid{FRAME_GRID, FRAME_TO_STRIP, LobbyRoster::LIST_STRIP, 5, 130, 50};
constexpr float newMarkSize = 0.5f;

// Whatever is not a grid counts as a strip, LIST_NONE included.
const ListLayout& layoutOf(int listType) { return listType == LobbyRoster::LIST_GRID ? grid : strip; }

int entryCount() { return static_cast<int>(UserDataManager::Instance()->displayList.size()); }

PlayerInfo* recordAt(int entry) { return UserDataManager::Instance()->getPlayerInList(entry); }

}  // namespace

LobbyRoster::LobbyRoster(eDataKind recordKind, int titleText, int levelupInfoState)
    : levelup(*this, recordKind), kind(recordKind), title(titleText), comparingState(levelupInfoState) {
    mainAni = graphics->findAnimation("mode");
}

LobbyHeroManager& LobbyRoster::heroScreen() { return *LobbyManager::Instance()->screen<LobbyHeroManager>(); }

void LobbyRoster::start(PlayerInfo* record) {
    LobbyManager::Instance()->releaseHeroInfo();
    setState(0);
    heroScreen().detailShown = false;
    heroScreen().hideUpgradeStatInfo();
    selection = 0;
    showOpenedRecord(record);
}

void LobbyRoster::setState(int newState) {
    state = newState;
    // A new state starts from its first step with a fresh ticker, so setting the same state again
    // restarts it.
    subState = 0;
    resetTicker();
}

void LobbyRoster::headerBackButton() {
    levelup.reset();
    LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
}

void LobbyRoster::forgetRecords() {
    // The code is noted only while there is a record, so a second call does not wipe out the first
    // one's code.
    if (selectedRecord) forgottenCode = selectedRecord->get(PLAYER_ID);
    selectedRecord = nullptr;
}

// As it was, but with the new records.
void LobbyRoster::restart() {
    // Saved because init may choose another tab, then put back before showRecord, which carries
    // the present tab over if it fits the record.
    const int formerTab = tab;
    resetFade(FADE_UNDIM, 0);
    init();
    // The code is used up here, so a later restart does not jump back to an old record.
    const int code = std::exchange(forgottenCode, 0);
    if (code == 0 || !selectedRecord) return;
    tab = formerTab;
    showRecord(UserDataManager::Instance()->findPlayer(code));
}

void LobbyRoster::doButtonShowLevelupInfo() {
    // The state makes paint draw the comparison and disables the buttons beneath it, while the
    // fade dims the rest. The detail view is closed because both use the same scroll.
    setState(comparingState);
    heroScreen().detailShown = false;
    heroScreen().setHeroLevelupInfo(selectedRecord);
    setFade(FADE_DIM, comparingDim, dimSpeed);
}

void LobbyRoster::doButtonHideLevelupInfo() {
    setState(0);
    setFade(FADE_UNDIM, 0, undimSpeed);
}

// ---- Layout ----

float LobbyRoster::fittingSize() {
    const KSGraphics& screen = *KSGraphics::Instance();
    // The tighter side counts. A screen of 1920 by 1080 has room for 1.5 times the layout; if
    // aniScale is 2, the layout is drawn at 0.75, and if it is 1 the limit keeps it at 1 rather
    // than enlarging it.
    const float room =
        std::min(screen.screenWidth / layoutSize.width, screen.screenHeight / layoutSize.height);
    return std::min(1.0f, room / screen.aniScale);
}

// The whole factor from layout units to the screen: 0.75 times an aniScale of 2 makes 1.5.
float LobbyRoster::layoutScale() { return fittingSize() * KSGraphics::Instance()->aniScale; }

Rect LobbyRoster::windowOf(int row, int frame) const {
    // The window is measured at the size used for drawing, whatever size is set at the moment, and
    // the guard puts that one back.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(fittingSize());
    return graphics->placedArea(mainAni, row, frame, graphics->screenCentre);
}

// ---- The list and its selection ----

void LobbyRoster::setScroll(int type) {
    // Filling and measuring are skipped while the type stays the same, so callers set listType to
    // LIST_NONE when they need a new list.
    if (type != listType) refillList(type);
    showEntry(selection);
    scrollToSelection();
}

// The selection follows its record, which upgrades move in the order.
void LobbyRoster::refillList(int type) {
    fillList();
    listType = type;
    // Has to follow fillList, which may have changed the order. A record that is no longer listed
    // gives -1, and the first entry is taken.
    selection = std::max(0, entryOf(selectedRecord));

    int owned = 0;
    for (int entry = 0; entry < entryCount(); ++entry) owned += recordAt(entry)->get(PLAYER_OWNED) != 0;
    listTitle = graphics->getStrData(title) + app::Format(" (%d/%d)", owned, countAvailable());

    const ListLayout& layout = layoutOf(type);
    const Rect window = windowOf(ROW_SCREEN, layout.frame);
    // Rounds up so that a last line that is not full counts too: 11 entries in a grid of 5 make 15
    // / 5 = 3 lines.
    const int lines = (entryCount() + layout.entriesInLine - 1) / layout.entriesInLine;
    graphics->setScroll(scroll, lines, 0, static_cast<int>(layout.lineSize * layoutScale()), 0, listMargin,
                        static_cast<int>(type == LIST_GRID ? window.height : window.width),
                        SCROLL::flingDivisor, false, 1);
    scroll.clip = window;
}

int LobbyRoster::entryOf(const PlayerInfo* record) const {
    for (int entry = 0; entry < entryCount(); ++entry) {
        if (recordAt(entry) == record) return entry;
    }
    return -1;
}

void LobbyRoster::scrollToSelection() {
    const int line = selection / layoutOf(listType).entriesInLine;
    scrollTo(static_cast<float>(-line * scroll.itemSize));
}

void LobbyRoster::scrollTo(float position) {
    // The three positions are set together so that the list jumps there instead of gliding. The
    // range runs from -scroll.range at the end of the list to 0 at its start.
    scroll.target = scroll.displayed = scroll.lastTarget = std::clamp<float>(position, -scroll.range, 0);
}

void LobbyRoster::selectEntry(int entry) {
    // A tap on the entry already shown changes nothing, so its tab and its figure are left as they
    // are.
    if (recordAt(entry) && recordAt(entry) != selectedRecord) showEntry(entry);
}

void LobbyRoster::showRecord(const PlayerInfo* record) {
    const int entry = entryOf(record);
    // The entry is tested first, so the record is read only after it has been found in the list.
    if (entry < 0 || record->get(PLAYER_KIND) != kind) return;
    showEntry(entry);
    scrollToSelection();
}

void LobbyRoster::showOpenedRecord(PlayerInfo* record) {
    selectedRecord = record;
    tab = 0;
    // Forces setScroll to fill the list again, which also finds the entry of the new record.
    listType = LIST_NONE;
    setScroll(LIST_STRIP);
}

void LobbyRoster::showEntry(int entry) {
    selection = entry;
    selectedRecord = recordAt(entry);
    if (!selectedRecord) return;

    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setHeroInfo(selectedRecord);
    // The stats have to be fresh before setSelectedInfo and the tab, whose setup reads the power.
    selectedRecord->calBaseStat(1);
    setSelectedInfo();

    // Setting noTab makes setScrollForTap run even if the same tab is kept; otherwise it would
    // return early and leave the former record's contents.
    const int formerTab = std::exchange(tab, noTab);
    // Tabs below ownedTabs belong to owned records, the others to those still locked. If ownedTabs
    // were 4, tab 2 would stay for another owned record, but a locked one would start at tab 4.
    const bool tabFits = isOwned() == (formerTab < ownedTabs);
    setScrollForTap(tabFits ? formerTab : isOwned() ? 0 : ownedTabs);
    levelup.expGaugeSkip();
    lobby->setPlayerAni(LobbyManager::FIGURE_ATTACK);
}

// A shop over the screen may have unlocked and shown a unit, and a login makes all records anew.
bool LobbyRoster::keepRecordShown() {
    const LobbyManager* const lobby = LobbyManager::Instance();
    if (!selectedRecord) {
        restart();
        return selectedRecord != nullptr;
    }

    // While something lies over the list or the screen is busy with a state of its own, the
    // refresh waits.
    const bool isCovered = lobby->state != lobby->screenState() || state != 0;
    const bool isShown = lobby->selectedHero == selectedRecord && lobby->heroInfoAni;
    // The record is shown again when the lobby holds another figure or none, or when its ownership
    // no longer fits the group of the present tab.
    if (!isCovered && (!isShown || isOwned() != (tab < ownedTabs)))
        setScroll(std::exchange(listType, LIST_NONE));
    return selectedRecord != nullptr;
}

bool LobbyRoster::isOwned() const { return selectedRecord && selectedRecord->get(PLAYER_OWNED) != 0; }

// ---- Tabs ----

void LobbyRoster::doButtonTap(int key) { setScrollForTap(isOwned() ? key : key + ownedTabs); }

void LobbyRoster::setScrollForTap(int newTab) {
    if (newTab == tab || !selectedRecord) return;

    // The gauge may not have reached the last level gained, and so not have told its power.
    levelup.reset();
    heroScreen().setTotalPower(selectedRecord);
    heroScreen().clearSkillEffect();
    // Takes away the touch area of the former tab; the new one sets its own if it scrolls.
    graphics->setScrollRect(0, 0, 0, 0);

    tab = newTab;
    enterTab();
    selectedRecord->checkCanUpgrade();
}

// ---- Drawing ----

void LobbyRoster::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // Comes before the drawing, since it may replace the selected record and the list.
    const bool hasRecord = keepRecordShown();
    // Drawing goes on while a reply is awaited or a state runs, but the buttons do not respond.
    const bool enabled = state == 0 && !NetworkManager::Instance()->isWaiting();
    const KSDrawGuard guard(*graphics);

    graphics->resetButton();
    lobby->drawLobbyHeaderButton(enabled, true, [this](int) { headerBackButton(); });
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, roster::FRAME_BACKGROUND, nullptr);

    // The size switches back and forth because the backgrounds and the header are drawn at full
    // size, while the layout is shrunk to fit.
    graphics->setAniSize(fittingSize());
    if (hasRecord) drawMain(enabled);
    graphics->setAniSize(1);
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, roster::FRAME_FOREGROUND, nullptr);
    graphics->setAniSize(fittingSize());
    heroScreen().drawUpgradeStatInfo();

    graphics->setAniSize(1);
    lobby->drawLobbyHeader(true, graphics->getStrData(title));
    drawFade();
    if (!hasRecord) return;

    graphics->setAniSize(fittingSize());
    // Drawn after the fade, so the comparison stays bright over the dimmed screen.
    if (state == comparingState) heroScreen().drawHeroLevelupInfo(*this);
    drawState();
    if (lobby->state == lobby->screenState() && !NetworkManager::Instance()->isWaiting())
        procGuideQuestMove();
}

void LobbyRoster::drawTabKeys(int row, int firstFrame, std::initializer_list<bool> badges, bool enabled) {
    int key = 0;
    for (const bool badge : badges) {
        // The art keeps two frames per key, the plain one and the chosen one: with a first frame
        // of 10, key 2 uses 14, or 15 when its tab is open.
        const int frame = firstFrame + 2 * key + (key == tab % ownedTabs);
        graphics->drawButton(
            mainAni, row, frame, frame, graphics->screenCentre, [this, key](int) { doButtonTap(key); },
            enabled, nullptr, badge);
        ++key;
    }
}

void LobbyRoster::drawList(bool enabled) {
    const ListLayout& layout = layoutOf(listType);
    graphics->setObjStr(mainAni, ROW_SCREEN, layout.frame, OBJECT_TITLE, listTitle);
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, layout.frame, nullptr);
    graphics->drawButton(
        mainAni, ROW_SCREEN, layout.toggleFrame, layout.toggleFrame, graphics->screenCentre,
        [this, type = layout.other](int) { doButtonChangeListType(type); }, enabled);
    // The lines are found by dividing by itemSize below, so a list without a size stops here.
    if (scroll.itemSize <= 0) return;

    const Rect& window = scroll.clip;
    const bool isGrid = listType == LIST_GRID;
    if (enabled && !graphics->areButtonsHeld())
        graphics->setScrollRect2(window.x, window.y, window.width, window.height);
    const float offset = isGrid ? graphics->getScrollPos(scroll, enabled, true)
                                : graphics->getScrollPosX(scroll, enabled, true);

    const auto lineAt = [&](float place) { return static_cast<int>((place - offset) / scroll.itemSize); };
    const int first = std::max(0, lineAt(0)) * layout.entriesInLine;
    // The line that is partly visible at the end is included: a visible length of 500 gives (500 +
    // 260) / 130 = 5, so drawing stops before entry 30 or at the end of the list.
    const int end = std::min(entryCount(), (lineAt(scroll.visibleLength) + 1) * layout.entriesInLine);

    const auto placeOf = [&](int entry) {
        const float along = offset + (entry / layout.entriesInLine + 0.5f) * scroll.itemSize;
        const float across = (entry % layout.entriesInLine + 0.5f) / layout.entriesInLine;
        return Vec2{window.x, window.y} +
               (isGrid ? Vec2{across * window.width, along} : Vec2{along, across * window.height});
    };

    // A badge lies on the upper right corner of its icon, and reaches out of the grid's window.
    const float reach = isGrid ? badgeReach * layoutScale() : 0;
    graphics->setClip(window.x, window.y - reach, window.width + reach, window.height + reach, false);
    // A null record ends the loop early, as the body dereferences it.
    for (int entry = first; entry < end && recordAt(entry); ++entry)
        drawEntry(*recordAt(entry), placeOf(entry));
    // After all icons, since a badge reaches over the next one.
    for (int entry = first; entry < end && recordAt(entry); ++entry) {
        graphics->drawEmptyButton(
            mainAni, ROW_SCREEN, roster::FRAME_ENTRY, placeOf(entry),
            [this, entry](int) { selectEntry(entry); }, enabled, &scroll, recordAt(entry)->upgradeBadge);
    }
    graphics->reSetClip();
}

void LobbyRoster::drawEntry(PlayerInfo& record, Vec2 position) {
    const bool showsLevel = record.get(PLAYER_OWNED) != 0;
    LobbyManager::Instance()->drawPlayerIcon(position, &record, 1, showsLevel, false,
                                             &record == selectedRecord);
    if (kind != KIND_UNIT || !record.isNew) return;

    // The mark is drawn at half size, and the guard keeps that from the icons that follow.
    const KSDrawGuard guard(*graphics);
    const Vec2 place = position - Vec2{0, layoutOf(listType).newMarkHeight * layoutScale()};
    graphics->draw.size *= newMarkSize;
    graphics->drawAni(GameManager::Instance()->mainAni, place, COMMON_ROW_NEW, &record.ticker);
}

void LobbyRoster::drawInfoBack() {
    graphics->setObjStr(mainAni, ROW_SCREEN, FRAME_INFO_BACK, OBJECT_TITLE, selectedRecord->text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_INFO_BACK, nullptr);
}

// Beneath a shop the lobby may hold the figure of a unit that was just unlocked.
void LobbyRoster::drawFigure(Vec2 position, float size) {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (lobby->selectedHero == selectedRecord) lobby->drawHeroAni(position, size * fittingSize());
}

void LobbyRoster::drawInfoFront(bool enabled) {
    const Vec2 centre = graphics->screenCentre;
    // A locked record gets this one frame in place of the gauge, the level and the detail key.
    if (!isOwned()) return graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_LOCKED, nullptr);

    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_GAUGE_BACK, nullptr);
    // The gauge is drawn whole and cut to the share reached, so the clip has to be reset before
    // the texts.
    graphics->setGaugeClip(mainAni, ROW_SCREEN, FRAME_GAUGE, centre, levelup.shownShare());
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_GAUGE, nullptr);
    graphics->reSetClip();

    graphics->setObjStr(mainAni, ROW_SCREEN, FRAME_LEVEL, OBJECT_LEVEL,
                        app::Format("%02d", levelup.shownLevel()));
    graphics->setObjStr(mainAni, ROW_SCREEN, FRAME_LEVEL, OBJECT_EXP, levelup.expText(2));
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_LEVEL, nullptr);
    LobbyManager::Instance()->drawPlayerClass(
        graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_LEVEL, OBJECT_CLASS),
        selectedRecord->get(PLAYER_CLASS), true);

    graphics->drawButton(
        mainAni, ROW_SCREEN, FRAME_DETAIL_KEY, FRAME_DETAIL_KEY, centre,
        [this](int) { heroScreen().doButtonShowHeroDetailInfo(selectedRecord); }, enabled);
}

void LobbyRoster::drawPortraitBurst(float shift) {
    const Vec2 place = graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_INFO_BACK, OBJECT_BURST);
    // The shift is in layout units and moves the burst down from its place in the art; the hero
    // panel passes 0.
    levelup.drawPortraitBurst(place + Vec2{0, shift * layoutScale()});
}
