/*
 * Shows one stage over the map, with its texts, stars, deck and likely rewards on two panels that
 * slide in from the sides, and leads on to the battle, the deck, the vehicles or back to the map.
 * init loads the stage and then fills the texts and the previews from it. paint moves the panels,
 * draws everything and calls procSubState last. A button that leaves doesn't switch screens
 * itself: leave sets subState and a timer and sends the panels away, and procSubState acts when
 * the timer has run out. A change to a neighbouring stage takes the same path, but ends in init
 * again.
 */
#include "Classes/Game/Modes/Screens/LobbyModeSelect.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/Campaign.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

// "mode".
enum PanelArt {
    ROW_BANNERS = 1,
    ROW_PANELS = 2,

    FRAME_DECK = 0,  // its first objects are the places of the leader and the units
    OBJECT_PLAYS = 6,
    OBJECT_POWER = 7,
    FRAME_STAGE_TEXTS = 5,
    FRAME_STARS = 6,  // three at the title, then three at the missions
    FRAME_PREVIEW = 7,
    FRAME_PREVIOUS = 8,
    FRAME_NEXT = 9,
    FRAME_SET_ARMY = 10,
    FRAME_AUTO_START = 11,
    FRAME_START = 12,
    OBJECT_COST = 1,
    FRAME_VEHICLE = 13,
    OBJECT_VEHICLE = 1,
    FRAME_NO_VEHICLE = 19,
    FRAME_RIGHT_PANEL = 31,
    FRAME_LEFT_PANEL = 38,
};

enum PanelTicker { TICKER_DECK = 0, TICKER_NEW_UNIT = 1 };

enum Text { TEXT_UNLOCK_LEVEL = 281, TEXT_POWER = 375 };
constexpr int vehicleIdColumn = 1;
constexpr int guideFace = 0;
constexpr size_t previewPlaces = 6;

constexpr float speedIn = 8.4f;
constexpr float speedOut = 9.6f;
constexpr float secondsToLeave = 0.2f;
constexpr float secondsToDeck = 0.3f;

constexpr float leaderSize = 1.3f;
constexpr float vehicleSize = 0.5f;
constexpr float previewSize = 0.7f;

// Lengths of the layout, x aniScale.
constexpr Vec2 badgeShift{55, -55};
constexpr Vec2 newUnitShift{50, -30};
constexpr float previewStep = 75;
constexpr float previewButtonSize = 32;

// A guard stage has a banner of its own only if its marker is an escort's; otherwise it takes the
// plain one. A mode without a case gives nothing, and drawBanner then draws the panel alone.
std::optional<int> bannerFrame(int mode, int markerKind) {
    constexpr int plain = 22;
    switch (mode) {
        case STAGE_MODE_PLAIN: return plain;
        case STAGE_MODE_RESCUE: return 19;
        case STAGE_MODE_GUARD: return markerKind == SubChapterInfo::escortMarker ? 17 : plain;
        case STAGE_MODE_TARGET: return 21;
        case STAGE_MODE_ESCAPE: return 18;
        case STAGE_MODE_CHASE: return 20;
        case STAGE_MODE_ARMY_ONLY: return 23;
        default: return std::nullopt;
    }
}

// Decides two things: leave gives these ways the longer time, and procSubState doesn't run the
// auto-repeat during them.
bool leadsToDeck(int way) { return way == MODE_SELECT_TO_DECK || way == MODE_SELECT_TO_VEHICLE; }

// A tutorial has a speaker of its own.
bool showsGuide() { return !DialogueManager::Instance()->isTutorialRunning(); }

}  // namespace

LobbyModeSelect::LobbyModeSelect() : account(UserDataManager::Instance()) {
    mainAni = graphics->findAnimation("mode");
}

// procSubState releases the face on its ways to other lobby screens, but returns earlier when it
// enters the battle; this covers the end of the screen itself.
LobbyModeSelect::~LobbyModeSelect() { LobbyManager::Instance()->releaseFaceAni(); }

// The map's screen remains in use beneath this one: paint draws it, and the stage buttons make it
// walk. It has to exist as long as this screen is shown.
LobbyStageSelect& LobbyModeSelect::map() { return *LobbyManager::Instance()->screen<LobbyStageSelect>(); }

// ---- Opening ----

void LobbyModeSelect::init() {
    // Runs at the opening and again after each change of the stage. The chapter and the stage have
    // to be loaded before setModeMissionString and setPreviewItems, which both read them.
    GameManager* const game = GameManager::Instance();
    const int chapter = account->get(ACCOUNT_CHAPTER);
    subState = MODE_SELECT_IDLE;
    resetTicker();
    game->loadChapterData(chapter);
    game->loadStageData(chapter, account->getNowChapter()->currentStage, true);
    shownStage = account->getNowSubChapter();

    // hideCenterMenu is called only for its targets outside the screen, to which the panels then
    // jump, so that showCenterMenu can slide them in. With a screen 1280 wide, the left one starts
    // at -1280 and the right one at 2560, and both glide to 640.
    hideCenterMenu();
    leftPanel.x = leftPanel.target;
    rightPanel.x = rightPanel.target;
    showCenterMenu();
    setModeMissionString();
    // Has to be cleared here, or the next way out would end in init again instead of at another
    // screen.
    changesStage = false;
    setPreviewItems();
    account->checkNewObject();
}

void LobbyModeSelect::setModeMissionString() {
    const StageInfo& stage = GameManager::Instance()->stage;
    const ChapterInfo& chapter = *account->getNowChapter();
    // drawStage uses a text's index as its object number in the frame, so the order here must
    // match the art.
    stageTexts = {
        Campaign::stageLabel(chapter.currentStage) + " " + chapter.name,
        stage.description,
        stage.subMissions[0].text,
        stage.subMissions[1].text,
        stage.subMissions[2].text,
        KSUtil::shortNumber(stage.rewards[0].amount),
        KSUtil::shortNumber(stage.rewards[1].amount),
    };
}

// A copy, since a reward that is taken under an overlay fills the lobby's queue anew.
void LobbyModeSelect::setPreviewItems() {
    previewItems.clear();
    for (const auto& reward : LobbyManager::Instance()->rewardQueue) {
        if (previewItems.size() < previewPlaces) previewItems.push_back(reward->code);
    }
    const int gear = GameManager::Instance()->getRandomGearPreview(account->getNowChapter()->currentStage);
    if (gear != 0 && previewItems.size() == previewPlaces) previewItems.back() = gear;
    // This comes after the cut to six places, so nothing moves up from the queue: with gold among
    // the first six, only five are shown.
    std::erase_if(previewItems, [](int code) { return code == -1 || code == ITEM_GOLD; });
}

void LobbyModeSelect::showCenterMenu() {
    leftPanel.target = rightPanel.target = graphics->screenCentre.x;
    slideSpeed = speedIn;
    KSSound::Instance()->playEffect("5014.mp3");
    // During a tutorial the face is left alone here and in hideCenterMenu, so the tutorial's
    // speaker isn't replaced or sent away.
    if (!showsGuide()) return;
    LobbyManager::Instance()->setFace(guideFace, false);
    LobbyManager::Instance()->setFaceScene(LobbyManager::FACE_ENTER);
}

void LobbyModeSelect::hideCenterMenu() {
    leftPanel.target = -2 * graphics->screenCentre.x;
    rightPanel.target = 2 * graphics->screenWidth;
    slideSpeed = speedOut;
    if (showsGuide()) LobbyManager::Instance()->setFaceScene(LobbyManager::FACE_LEAVE);
}

// ---- The frame ----

void LobbyModeSelect::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // The buttons are drawn but don't react while the screen is leaving or the auto-repeat is in
    // charge.
    const bool active = subState == MODE_SELECT_IDLE && !lobby->autoRepeat;
    // slide also moves the panel, so it may be called only once for each in a frame; the draw
    // methods share the two results.
    const Vec2 left = slide(leftPanel);
    const Vec2 right = slide(rightPanel);
    // While the map still zooms in, it is put back on its target stage. The rounding ends this a
    // little early: for a target of 2, a zoom of 1.4 still counts as on its way, 1.5 as there.
    if (std::round(map().zoom) < map().targetZoom) map().setMapPos(map().targetStage);
    map().drawStageSelect(false);

    // Comes after the map is drawn, so that only the buttons of this screen remain.
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonHeaderBack(); });
    drawStage(left);
    drawBanner(right);
    drawDeck(left);
    drawButtons(left, active);
    drawPreviewItems(left, active);
    Campaign::drawHeader();
    if (showsGuide()) lobby->drawFace();
    drawStageButtons(left, active);
    drawVehicleButton(left, active);  // after all others, whose numbers the tutorials know

    procSubState();  // last: the hand-over to the battle ends this screen
}

Vec2 LobbyModeSelect::slide(Panel& panel) {
    // Each frame covers a share of the distance that is left. At 8.4 and 1/60 s that is 0.14, so a
    // panel at -1280 on its way to 640 moves by 268.8 first and by less each time after. As it
    // only nears its target, leaving is timed by stateTimer and not by the panel's place.
    panel.x += (panel.target - panel.x) * slideSpeed * graphics->frameTime;
    return {panel.x, graphics->screenCentre.y};
}

void LobbyModeSelect::drawStage(Vec2 pos) {
    graphics->drawAniOneFrame(mainAni, pos, ROW_PANELS, FRAME_LEFT_PANEL, nullptr);
    for (int object = 0; object < std::ssize(stageTexts); ++object)
        graphics->setObjStr(mainAni, ROW_PANELS, FRAME_STAGE_TEXTS, object, stageTexts[object]);
    graphics->drawAniOneFrame(mainAni, pos, ROW_PANELS, FRAME_STAGE_TEXTS, nullptr);

    // Each star is drawn twice, at the title and at its mission: objects 1 and 4 both ask for star
    // 1, as 4 % 3 = 1.
    for (int object = 0; object < 2 * SubChapterInfo::stars; ++object) {
        if (shownStage->get(STAGE_STAR + object % SubChapterInfo::stars))
            graphics->drawAniOneObj(mainAni, pos, ROW_PANELS, FRAME_STARS, object, nullptr);
    }
}

void LobbyModeSelect::drawBanner(Vec2 pos) {
    graphics->drawAniOneFrame(mainAni, pos, ROW_PANELS, FRAME_RIGHT_PANEL, nullptr);
    if (const auto frame = bannerFrame(GameManager::Instance()->stage.mode, shownStage->markerKind))
        graphics->drawAniOneFrame(mainAni, pos, ROW_BANNERS, *frame, nullptr);
}

void LobbyModeSelect::drawDeck(Vec2 pos) {
    NormalBattleInfo& deck = account->stageDeck;
    const int limit = GameManager::Instance()->stage.dailyPlays;
    // Shows what is left of the day's plays: one play out of three reads "2/3".
    graphics->setObjStr(mainAni, ROW_PANELS, FRAME_DECK, OBJECT_PLAYS,
                        std::to_string(limit - shownStage->get(STAGE_PLAYS)) + "/" + std::to_string(limit));
    graphics->setObjStr(mainAni, ROW_PANELS, FRAME_DECK, OBJECT_POWER,
                        graphics->getStrData(TEXT_POWER) + " " + std::to_string(deck.getTotalPower()));
    graphics->drawAniOneFrame(mainAni, pos, ROW_PANELS, FRAME_DECK, &tickers[TICKER_DECK]);

    for (int slot = 0; slot <= NormalBattleInfo::members; ++slot) {
        drawFighter(deck.getSlot(slot), graphics->getObjPos(mainAni, ROW_PANELS, FRAME_DECK, slot, &pos),
                    slot == DECK_LEADER ? leaderSize : 1);
    }
}

void LobbyModeSelect::drawFighter(PlayerInfo* record, Vec2 pos, float size) {
    if (!record) return;
    LobbyManager::Instance()->drawPlayerIcon(pos, record, size, true, false, false);
    if (!record->upgradeBadge) return;
    graphics->drawAniOneFrame(GameManager::Instance()->mainAni, pos + badgeShift * graphics->aniScale,
                              COMMON_ROW_BADGE, 0, nullptr);
}

// The action is a method of this screen, and the button's lambda keeps a pointer to the screen, so
// the buttons must not outlive it.
void LobbyModeSelect::drawPanelButton(int frame, Vec2 pos, void (LobbyModeSelect::*action)(), bool active) {
    graphics->drawButton(
        mainAni, ROW_PANELS, frame, frame, pos, [this, action](int) { (this->*action)(); }, active);
}

void LobbyModeSelect::drawButtons(Vec2 pos, bool active) {
    GameManager* const game = GameManager::Instance();
    graphics->setObjStr(mainAni, ROW_PANELS, FRAME_START, OBJECT_COST,
                        std::to_string(game->stage.staminaCost));
    drawPanelButton(FRAME_START, pos, &LobbyModeSelect::doButtonGameStart, active);
    drawPanelButton(FRAME_SET_ARMY, pos, &LobbyModeSelect::doButtonSetArmy, active);
    if (account->badges.newUnit) {
        const Vec2 key = graphics->getObjPos(mainAni, ROW_PANELS, FRAME_SET_ARMY, 0, &pos);
        graphics->drawAni(game->mainAni, key + newUnitShift * graphics->aniScale, COMMON_ROW_NEW,
                          &tickers[TICKER_NEW_UNIT]);
    }
    drawPanelButton(FRAME_AUTO_START, pos, &LobbyModeSelect::doButtonGameAutoStart, active);
}

void LobbyModeSelect::drawPreviewItems(Vec2 pos, bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    const float side = previewButtonSize * graphics->aniScale;
    // The art gives only the first place; the others follow in steps of 75 x aniScale. A place is
    // the middle of its icon, so the button starts half a side to the left and above.
    Vec2 place = graphics->getObjPos(mainAni, ROW_PANELS, FRAME_PREVIEW, 0, &pos);
    for (const int code : previewItems) {
        lobby->drawItemIcon(place, code, previewSize, true);
        graphics->drawEmptyButton(
            place.x - side / 2, place.y - side / 2, side, side,
            [lobby, code](int) { lobby->doButtonShowSmallItemInfo(code); }, active);
        place.x += previewStep * graphics->aniScale;
    }
}

void LobbyModeSelect::drawStageButtons(Vec2 pos, bool active) {
    ChapterInfo& chapter = *account->getNowChapter();
    const int next = chapter.currentStage + 1;
    if (chapter.currentStage > 0)
        drawPanelButton(FRAME_PREVIOUS, pos, &LobbyModeSelect::doButtonPrevStage, active);
    // The bound is tested first, so the chapter is never asked for a stage beyond its last one.
    if (next < chapter.get(CHAPTER_STAGES) && chapter.getSubChapter(next)->get(STAGE_STATE) != STAGE_LOCKED)
        drawPanelButton(FRAME_NEXT, pos, &LobbyModeSelect::doButtonNextStage, active);
}

void LobbyModeSelect::drawVehicleButton(Vec2 pos, bool active) {
    const KSDrawGuard guard(*graphics);
    // The button is grey without a vehicle but can still be tapped: doButtonSetVehicle then names
    // the level that unlocks one.
    if (!ownsVehicle()) graphics->setAniShader(AniShader::Gray);
    drawPanelButton(FRAME_VEHICLE, pos, &LobbyModeSelect::doButtonSetVehicle, active);

    const PlayerInfo* const vehicle = account->stageDeck.getVehicle();
    if (!vehicle) return graphics->drawAniOneFrame(mainAni, pos, ROW_PANELS, FRAME_NO_VEHICLE, nullptr);
    LobbyManager::Instance()->drawSmallFace(
        graphics->getObjPos(mainAni, ROW_PANELS, FRAME_VEHICLE, OBJECT_VEHICLE, &pos), vehicle, vehicleSize);
}

// ---- Leaving ----

void LobbyModeSelect::leave(eModeSelectState way) {
    // Only sets the course. The panels slide out during the timer, and the buttons are dead from
    // the next frame on, since subState is no longer idle.
    subState = way;
    stateTimer = leadsToDeck(way) ? secondsToDeck : secondsToLeave;
    hideCenterMenu();
}

void LobbyModeSelect::doButtonSetArmy() {
    leave(MODE_SELECT_TO_DECK);
    // Otherwise the auto-repeat would go on as soon as the player is back from the deck.
    LobbyManager::Instance()->autoRepeat = false;
}

bool LobbyModeSelect::ownsVehicle() const {
    // Only the first vehicleCount entries are in use, so the search stops there.
    return std::ranges::any_of(std::span(account->vehicles).first(account->vehicleCount),
                               [](const PlayerInfo& each) { return each.get(PLAYER_OWNED); });
}

void LobbyModeSelect::doButtonSetVehicle() {
    if (ownsVehicle()) return leave(MODE_SELECT_TO_VEHICLE);
    const int first = DesignTables::table(TABLE_ARMOR_CAR).getInt(0, vehicleIdColumn);
    PopupManager::tell(
        formatText(graphics->getStrData(TEXT_UNLOCK_LEVEL), {PlayerInfo::findUnlockLevel(first)}));
}

void LobbyModeSelect::doButtonHeaderBack() {
    map().undim();
    leave(MODE_SELECT_LEAVING);
    changesStage = false;
}

void LobbyModeSelect::doButtonPrevStage() { changeStage(-1); }

void LobbyModeSelect::doButtonNextStage() { changeStage(1); }

void LobbyModeSelect::changeStage(int step) {
    // The order matters: doButtonHeaderBack clears changesStage and takes the dimming away, so
    // both have to be set after it.
    doButtonHeaderBack();
    changesStage = true;
    map().walkTo(account->getNowChapter()->currentStage + step);
    map().dim();
}

void LobbyModeSelect::procSubState() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // Also runs on while the screen is idle, which does no harm, as leave sets it anew and the
    // idle state returns below.
    stateTimer -= graphics->frameTime;
    if (!leadsToDeck(subState) && lobby->autoRepeat) procAutoRepeat();
    if (subState == MODE_SELECT_IDLE || stateTimer >= 0) return;
    if (subState == MODE_SELECT_TO_BATTLE) return enterBattle();
    // Has to be asked before the states below: a change of the stage also leaves with
    // MODE_SELECT_LEAVING, which would lead back to the map.
    if (changesStage) return init();

    if (subState == MODE_SELECT_TO_DECK) {
        // The deck's screen serves several modes, so it is told which one before it opens.
        lobby->screen<LobbyUnitSelect>()->deckMode = DECK_MODE_CAMPAIGN;
        lobby->setState(LOBBY_UNIT_SELECT, true);
    } else if (subState == MODE_SELECT_TO_VEHICLE) {
        lobby->setState(LOBBY_VEHICLE_SELECT, true);
    } else {
        lobby->setState(LOBBY_STAGE_SELECT, false);
    }
    lobby->releaseFaceAni();
}
