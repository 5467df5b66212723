/*
 * Runs the screen for players without a guild: it draws the page that state names and moves
 * between the entry, the lists and the founding page. A change of page mostly starts in
 * doHideFace(), which sets a timer and stores the goal in subState; procSubState(), called at the
 * end of each drawing, makes the change when the time is up. While subState is not IDLE the keys
 * are inactive. The same method notices that the account has got a guild and leads the player out.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextConversion.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// The entry with its adviser, and the ways between the pages.

namespace {

enum Text { TEXT_FIRST_TITLE = 726, TEXT_JOINED = 746, TEXT_TOO_EARLY = 775, TEXT_GREETING = 830 };

enum EntryArt { ROW_ENTRY = 0, FRAME_TO_LISTS = 1, FRAME_TO_CREATION = 2, FRAME_BACKDROP = 0 };
enum DialogueArt { ROW_BOX = 16, OBJECT_WORDS = 1 };

constexpr int adviser = 0;  // his face
constexpr float secondsToHideFace = 0.7f;
constexpr int lettersPerFrame = 2;

// Parts of the way, a second.
constexpr float dialogueSpeed = 12;
constexpr float pageFadeSpeed = 7;
constexpr float opaqueAbove = 0.95f;

}  // namespace

LobbyGuildManager::LobbyGuildManager()
    : guildAni(graphics->loadAniData("guild", graphics->aniScale, true, false, true)) {}

// The boxes lie in the layer and hold this object as their delegate, so they must not outlive it.
LobbyGuildManager::~LobbyGuildManager() { totalRemoveEditBox(); }

void LobbyGuildManager::init() {
    dialogueAni = graphics->loadAniData("dialogue", graphics->aniScale, true, false, true);
    page = 0;
    pageCount = unknownPageCount;
    selection = 0;
    // Text equal to the prompt counts as nothing typed, see addEditBox(). The prompts come from
    // guildAni, which the constructor has already loaded.
    searchText = promptOf(BOX_SEARCH);
    setNewName(promptOf(BOX_NAME));
    greeting = graphics->getStrData(TEXT_GREETING);
    setNotIncludeInit();
}

void LobbyGuildManager::setState(int newState) {
    state = newState;
    // Entering a state also cancels a way out that was still running.
    subState = IDLE;
    resetTicker();
}

void LobbyGuildManager::paint() { drawMain(subState == IDLE && !NetworkManager::Instance()->isWaiting()); }

void LobbyGuildManager::drawMain(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doBackMain(); });

    drawBackdrop();
    if (state == ENTRY) drawNotIncluded(active);
    if (state == CREATION) drawMenuCampCreate(active);
    if (state == LISTS) drawMenuSignUp(active);

    // The titles follow the numbers of State: the lists, 2, have text 728.
    lobby->drawLobbyHeader(true, graphics->getStrData(TEXT_FIRST_TITLE + state));
    drawFade();
    // Last, because it may change the state: done between the tests above, two pages could be
    // drawn at once.
    procSubState();
}

// ---- What the pages share ----

// Also beneath a page that fades in, where it hides the text boxes.
void LobbyGuildManager::drawBackdrop() {
    graphics->drawAniOneFrameCenter(guildAni, ROW_CREATION, FRAME_BACKDROP, nullptr);
}

void LobbyGuildManager::fadePageIn() {
    // Each step covers a part of what is left: with frames of 0.1 s it goes 0.7, 0.91, 0.973. It
    // would only creep towards 1, so above 0.95 it is set to 1. doHideFace() starts it at 0.
    pageAlpha += (1 - pageAlpha) * graphics->frameTime * pageFadeSpeed;
    if (pageAlpha > opaqueAbove) pageAlpha = 1;
    graphics->setAlphaF(pageAlpha);
}

void LobbyGuildManager::drawKey(int row, int frame, bool active, std::function<void()> action) {
    graphics->drawButton(guildAni, row, frame, frame, graphics->screenCentre, active,
                         [action = std::move(action)](int) { action(); });
}

bool LobbyGuildManager::canGuildActionTime() {
    // A remaining time of exactly 0 still counts as too early.
    return UserDataManager::Instance()->getRemainTime(TIMER_GUILD_ACTION) < 0;
}

bool LobbyGuildManager::checkGuildActionTime() {
    if (canGuildActionTime()) return true;

    const _FILETIME lastChange = UserDataManager::Instance()->timers[TIMER_GUILD_ACTION];
    PopupManager::tell(KSGraphics::Instance()->getStrData(TEXT_TOO_EARLY) + "\n(" +
                       app::FTDateTimeToStr(lastChange, false) + ")");
    return false;
}

// ---- The entry ----

void LobbyGuildManager::setNotIncludeInit() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setFace(adviser, true);
    lobby->setFaceScene(LobbyManager::FACE_ENTER);
    setState(ENTRY);
    typedLength = 0;
    dialogueTarget = {0, graphics->screenHeight};
    // Starts one screen's width to the right of its goal and slides in; doHideFace() sends it back
    // there.
    dialoguePos = dialogueTarget + Vec2{graphics->screenWidth, 0};
}

void LobbyGuildManager::drawNotIncluded(bool active) {
    drawKey(ROW_ENTRY, FRAME_TO_LISTS, active, [this] { doButtonSignUp(false); });
    drawKey(ROW_ENTRY, FRAME_TO_CREATION, active, [this] { doButtonSignUp(true); });
    LobbyManager::Instance()->drawFace();
    drawGreeting();
}

void LobbyGuildManager::drawGreeting() {
    dialoguePos = dialoguePos + (dialogueTarget - dialoguePos) * (graphics->frameTime * dialogueSpeed);

    std::string_view untyped = std::string_view(greeting).substr(typedLength);
    // Takes whole letters off the front, so that the text is never cut inside a UTF-8 sequence:
    // "né" moves typedLength from 0 to 3 bytes. The pace depends on the frames drawn, not on time.
    for (int i = 0; i < lettersPerFrame; ++i) XUTF8ToUCS_Convert::utf8codepoint(untyped);
    typedLength = greeting.size() - untyped.size();

    graphics->setObjStr(dialogueAni, ROW_BOX, 0, OBJECT_WORDS, greeting.substr(0, typedLength));
    graphics->drawAniOneFrame(dialogueAni, dialoguePos, ROW_BOX, 0, nullptr);
}

// ---- Ways on, and back ----

void LobbyGuildManager::doButtonSignUp(bool toCreation) {
    // Founding needs nothing from the server first. For the lists, the entry stays until the first
    // page has arrived.
    if (toCreation) return doHideFace(TO_CREATION);

    NetworkManager* const network = NetworkManager::Instance();
    page = 0;
    network->SendGuildListRequest(page);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::doNetCampListOk));
}

void LobbyGuildManager::doNetCampListOk() {
    doHideFace(TO_LISTS);
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildWaiterInfoRequest();
    network->setPostAction(nullptr);
}

void LobbyGuildManager::doBackMain() {
    totalRemoveEditBox();
    if (state == ENTRY) return doHideFace(LEAVING);
    setNotIncludeInit();
}

void LobbyGuildManager::doHideFace(SubState next) {
    LobbyManager::Instance()->setFaceScene(LobbyManager::FACE_LEAVE);
    // The goal must be one that procSubState() handles after the timer: LEAVING, TO_LISTS or
    // TO_CREATION.
    setTimer(secondsToHideFace);
    dialogueTarget.x = graphics->screenWidth;
    pageAlpha = 0;
    subState = next;
}

void LobbyGuildManager::procSubState() {
    if (!PopupManager::Instance()->isVisible()) {
        // Another message may have taken the place of the approval's, and of its way out.
        if (subState == APPROVED) return doNotifyApprovedOk();
        // Or it came while something else was shown.
        if (subState == IDLE && UserDataManager::Instance()->guild.id != 0) return setNotifyApprove();
    }
    // IDLE and APPROVED have no timer to wait for; the other values do.
    if (subState == IDLE || subState == APPROVED || !procTimer()) return;

    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->releaseFaceAni();
    graphics->resetTouchInfo();  // a tap in the meantime would press a key of the new page
    tab = none;
    if (subState == TO_CREATION) return startCreation();
    if (subState == TO_LISTS) {
        setState(LISTS);
        return setSignUpInTap(TAB_GUILDS, true);
    }
    // What remains is LEAVING. Cleared so that the way out is taken once.
    subState = IDLE;
    lobby->doButtonHeader(LobbyManager::HEADER_BACK);
}

void LobbyGuildManager::setNotifyApprove() {
    // APPROVED, set below, keeps procSubState() from putting up the message again at each drawing.
    // If the player's OK never arrives, that method calls doNotifyApprovedOk() itself.
    if (LobbyManager::Instance()->state != lobbyState) return;
    PopupManager::tell(TEXT_JOINED, LobbyManager::actionOf(&LobbyGuildManager::doNotifyApprovedOk));
    subState = APPROVED;
}

void LobbyGuildManager::doNotifyApprovedOk() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->releaseFaceAni();
    lobby->doButtonHeader(LobbyManager::HEADER_BACK);
    subState = IDLE;
    totalRemoveEditBox();
    guildListDelete();
}

void LobbyGuildManager::enterGuild() {
    // The next screen uses the same layer for boxes of its own.
    totalRemoveEditBox();
    LobbyManager::Instance()->setState(LOBBY_GUILD_MAIN, true);
}
