/*
 * Runs a screen with a menu beside either a list of records to upgrade or the tower editor.
 * setMode() fills the rows with record ids, selects the first and lays out the list, and paint()
 * draws the result and ties the buttons to their handlers. Upgrades pass through BaseWork, whose
 * replies come back without a row and act on selectedObject, so each request is preceded by
 * select(). Leaving the screen sends the tower deck to the server first if it has changed.
 */
#include "Classes/Game/Heroes/LobbyCommanderManager.h"

#include <algorithm>
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

// "raid".
enum ScreenArt {
    ROW_SCREEN = 0,
    FRAME_PANEL = 2,
    AREA_LIST = 0,
    AREA_MENU = 1,
    OBJECT_HELP = 0,
    FRAME_CURRENT = 3,
    FRAME_FIRST_ENTRY = 4,
    ROW_OBJECT = 9,
};

constexpr int rowLock = 16;  // of "lobby"

enum ScreenTicker { TICKER_BACKGROUND = 0, TICKER_CURRENT = 1 };

constexpr int textTitle = 89;
constexpr int firstTip = 26;
// The length of this array sets the number of entries, so a new one needs its tutorial here and
// its picture in the frames that follow FRAME_FIRST_ENTRY.
constexpr std::array menuTutorials{29, 5, 15};  // by entry
constexpr int menuEntries = std::ssize(menuTutorials);

constexpr float levelupSpeed = 1.5f;
constexpr float flingDivisor = 50;

// Lengths of the layout, x aniScale.
constexpr Vec2 badgeShift{100, -70};
constexpr float listGap = 5;
constexpr float listMargin = 100;

bool isListed(const PlayerInfo& record, int mode) {
    constexpr std::array standFast{OBJECT_OWN_BASE, OBJECT_BASE_WALL1, OBJECT_BASE_WALL2, OBJECT_ARTILLERY};
    if (record.get(PLAYER_KIND) != KIND_BASE_UNIT) return false;
    // Only the tower mode leaves out these four codes; any other mode that lists units keeps them.
    return mode != LobbyCommanderManager::MODE_TOWERS ||
           std::ranges::count(standFast, record.get(PLAYER_ID)) == 0;
}

std::vector<int> codesOf(int mode) {
    const UserDataManager& account = *UserDataManager::Instance();
    std::vector<int> codes;
    if (mode == LobbyCommanderManager::MODE_BUILDINGS) {
        for (const auto& building : account.bases) codes.push_back(building->get(PLAYER_ID));
    } else if (mode == LobbyCommanderManager::MODE_VEHICLES) {
        for (int i = 0; i < account.vehicleCount; ++i) codes.push_back(account.vehicles[i].get(PLAYER_ID));
    } else {
        for (const auto& unit : account.units) {
            if (isListed(*unit, mode)) codes.push_back(unit->get(PLAYER_ID));
        }
        // Units are put in order of their codes, while buildings and vehicles keep the order that
        // the account has them in.
        std::ranges::sort(codes);
    }
    return codes;
}

// A list in an area of the panel.
void layOut(SCROLL& list, KSAnimationInfo* ani, int area, int count, float itemHeight) {
    KSGraphics& graphics = *KSGraphics::Instance();
    // The area is measured from the centre of the screen, so the centre is added to get the window
    // that also clips the list.
    const Rect window{graphics.screenCentre.x + graphics.getAreaX(ani, ROW_SCREEN, FRAME_PANEL, area),
                      graphics.screenCentre.y + graphics.getAreaY(ani, ROW_SCREEN, FRAME_PANEL, area),
                      graphics.getAreaW(ani, ROW_SCREEN, FRAME_PANEL, area),
                      graphics.getAreaH(ani, ROW_SCREEN, FRAME_PANEL, area)};
    graphics.setScroll(list, count, static_cast<int>(window.y), static_cast<int>(itemHeight),
                       static_cast<int>(listGap * graphics.aniScale),
                       static_cast<int>(listMargin * graphics.aniScale), static_cast<int>(window.height),
                       flingDivisor, false, 1);
    // Puts the shown position on the target at once, so a new list doesn't glide there from where
    // the last one stood.
    list.displayed = list.target;
    list.clip = window;
}

}  // namespace

void LobbyCommanderManager::init() {
    state = subState = 0;
    resetTicker();
    setMode(MODE_DEFENCES);
    // The menu is the same in all modes and is laid out here, whereas setScroll() lays out the
    // list for each mode.
    layOut(menuScroll, mainAni, AREA_MENU, menuEntries,
           graphics->getAreaH(mainAni, ROW_SCREEN, FRAME_FIRST_ENTRY, 0));
}

// ---- The list ----

void LobbyCommanderManager::setMode(int newMode) {
    // Has to be set before setScroll(), because getPlayerInfo() chooses between vehicles and other
    // records by it.
    mode = newMode;
    selection = 0;
    // Cleared here because select(0) does so only on a change of row, and the selection is 0
    // already.
    showsLevelup = false;
    setScroll(mode);
    if (mode == MODE_TOWERS) doButtonSelectTower(0);
}

void LobbyCommanderManager::setScroll(int listMode) {
    rows.clear();
    for (const int code : codesOf(listMode)) rows.push_back({code});
    // select() changes nothing when the list is empty, so the record of the last list is dropped
    // first.
    selectedObject = nullptr;
    select(0);
    layOut(scroll, mainAni, AREA_LIST, static_cast<int>(rows.size()),
           graphics->getAreaH(mainAni, ROW_OBJECT, 0, 0));
}

// Rows hold ids rather than pointers, so the record is looked up on every call. Null for an index
// outside the list, which the callers use as their range check.
PlayerInfo* LobbyCommanderManager::getPlayerInfo(int i) const {
    if (i < 0 || i >= std::ssize(rows)) return nullptr;
    return mode == MODE_VEHICLES ? account->findVehicle(rows[i].code) : account->findPlayer(rows[i].code);
}

PlayerInfo* LobbyCommanderManager::select(int i) {
    PlayerInfo* const record = getPlayerInfo(i);
    if (!record) return nullptr;
    // Choosing the same row again lets a running level-up effect play on.
    if (i != selection) showsLevelup = false;
    selection = i;
    return selectedObject = record;
}

void LobbyCommanderManager::showObject(const PlayerInfo* record) {
    if (!record) return;
    const auto row = std::ranges::find(rows, record->get(PLAYER_ID), &Row::code);
    // A record that isn't listed gives the index behind the last row; select() then returns null
    // and the list stays where it is.
    if (select(static_cast<int>(row - rows.begin()))) graphics->setScrollMenuPos(scroll, selection);
}

bool LobbyCommanderManager::isMenuOpen(int entry) const {
    if (entry < 0 || entry >= menuEntries) return false;
    const int tutorial = menuTutorials[entry];
    // An entry is open during its tutorial too, not just after it.
    return account->getTutorialFinish(tutorial) || DialogueManager::Instance()->isTutorialRunning(tutorial);
}

void LobbyCommanderManager::doButtonMode(int entry) {
    if (isMenuOpen(entry)) setMode(entry);
}

void LobbyCommanderManager::doButtonBack() {
    // An unchanged deck needs no request and leaves at once, through the same function that the
    // reply would call.
    if (!account->stageDeck.checkChangeSlotTower()) return doNetUpdateTowerSlotOK();

    NetworkManager* const network = NetworkManager::Instance();
    network->SendCampBattlBaseUnitDeckChangedRequest(account->stageDeck);
    network->setPostAction(LobbyManager::actionOf(&LobbyCommanderManager::doNetUpdateTowerSlotOK));
}

void LobbyCommanderManager::doNetUpdateTowerSlotOK() {
    LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
}

// ---- The frame ----

void LobbyCommanderManager::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // Any other subState turns the buttons off, while the screen is still drawn.
    const bool active = subState == 0;
    graphics->resetButton();
    graphics->drawAniCenter(graphics->findAnimation("scene"), 0, &tickers[TICKER_BACKGROUND]);
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });

    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_PANEL, nullptr);
    drawMenu(active);
    mode == MODE_TOWERS ? drawTowerEditor(active) : drawList(active);
    drawHelpButton(active);

    lobby->drawLobbyHeader(true, graphics->getStrData(textTitle));
    drawFade();
}

void LobbyCommanderManager::drawMenu(bool active) {
    RowList::draw(
        menuScroll, menuScroll.clip, active, [&](int entry, Vec2 pos) { drawMenuEntry(entry, pos, active); },
        RowList::SECOND_LIST);
}

void LobbyCommanderManager::drawMenuEntry(int entry, Vec2 pos, bool active) {
    // The tower entry appears locked whatever its tutorial says. Entries and modes share their
    // numbers, so the two can be compared.
    const bool isOpen = entry != MODE_TOWERS && isMenuOpen(entry);
    const int frame = FRAME_FIRST_ENTRY + entry;
    graphics->setAniShader(isOpen ? AniShader::Normal : AniShader::Gray);
    graphics->drawButton(
        mainAni, ROW_SCREEN, frame, frame, pos, [this, entry](int) { doButtonMode(entry); }, active && isOpen,
        &menuScroll);
    // The shader stays set until it is changed, so without this the lock, the badge and what
    // follows would be gray after a closed entry.
    graphics->setAniShader(AniShader::Normal);

    if (entry == mode)
        graphics->drawAniOneFrame(mainAni, pos, ROW_SCREEN, FRAME_CURRENT, &tickers[TICKER_CURRENT]);
    if (!isOpen) return graphics->drawAniOneFrame(graphics->findAnimation("lobby"), pos, rowLock, 0, nullptr);
    // Locked entries have returned above, so only open ones can carry a badge.
    if (entry == MODE_DEFENCES ? account->badges.baseUnitFinished : account->badges.buildingFinished) {
        graphics->drawAniOneFrame(GameManager::Instance()->mainAni, pos + badgeShift * graphics->aniScale,
                                  COMMON_ROW_BADGE, 0, nullptr);
    }
}

void LobbyCommanderManager::drawHelpButton(bool active) {
    if (mode == MODE_VEHICLES) return;
    graphics->drawButton(
        GameManager::Instance()->mainAni, COMMON_ROW_HELP, 0, 0,
        graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_PANEL, OBJECT_HELP),
        [tip = firstTip + mode](int) { LobbyManager::Instance()->doShowTip(tip); }, active);
}

// ---- Upgrades ----

void LobbyCommanderManager::doButtonList(int i) {
    // Selects the row even if no upgrade can follow, as a tap is also how the player chooses one.
    // Beyond that, the record must be owned and below its last level; one that is already
    // upgrading gets the offer to finish now.
    const PlayerInfo* const record = select(i);
    if (!record || record->get(PLAYER_OWNED) == 0 || record->isMaxLevel()) return;
    if (record->upgrading) return doShowFinishUpgradeNow(i);

    BaseWork::requestUpgrade(*record, LobbyManager::actionOf(&LobbyCommanderManager::doNetLevelupStart),
                             LobbyManager::actionOf(&LobbyCommanderManager::doNetError));
}

void LobbyCommanderManager::doNetLevelupStart() {
    // Relies on the selection that doButtonList() made before it sent the request.
    if (selectedObject) BaseWork::startUpgrade(*selectedObject);
}

void LobbyCommanderManager::doButtonFinishUpgrade(int i) {
    if (const PlayerInfo* const record = select(i)) {
        BaseWork::requestFinish(*record, LobbyManager::actionOf(&LobbyCommanderManager::doNetLevelupOK),
                                LobbyManager::actionOf(&LobbyCommanderManager::doNetError));
    }
}

void LobbyCommanderManager::doShowFinishUpgradeNow(int i) {
    // The row must be valid, which doButtonList() has just made sure of. The answer may come after
    // the screen has closed, so it is looked up again then, and the row is selected and checked
    // anew.
    BaseWork::offerFinishNow(*getPlayerInfo(i), [i] {
        if (auto* const screen = LobbyManager::Instance()->screen<LobbyCommanderManager>())
            screen->doButtonFinishUpgradeNow(i);
    });
}

void LobbyCommanderManager::doButtonFinishUpgradeNow(int i) {
    if (const PlayerInfo* const record = select(i)) {
        BaseWork::requestFinishNow(*record, LobbyManager::actionOf(&LobbyCommanderManager::doNetLevelupOK),
                                   LobbyManager::actionOf(&LobbyCommanderManager::doNetError));
    }
}

// Both ways of finishing, the ordinary one and the immediate one, end here. The effect restarts
// from its beginning, and subState 0 makes the buttons work again.
void LobbyCommanderManager::doNetLevelupOK() {
    if (!selectedObject) return;
    BaseWork::finishUpgrade(*selectedObject, false);
    levelupTicker.reset(1);
    levelupTicker.setSpeed(levelupSpeed);
    showsLevelup = true;
    subState = 0;
}
