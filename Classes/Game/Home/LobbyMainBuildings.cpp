/*
 * Draws the home map and turns the state of each building into a picture, marks, a button and a
 * time gauge. initBuilding prepares the camera and the tickers; after that drawBuilding is the way
 * in for a frame. It lets the camera follow, paints the ground, and then shows the overrun base,
 * the fade back from it, or the buildings with their gauges. drawOneBuilding first renews the
 * finished flags in the record, because the marks and the choice of button are read from them. A
 * building, its row in the table and its object in the places frame are tied by one index.
 */
#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Log.h"

// The map with its buildings, and what shows their state.

namespace {

// "command", but for the rows of the buildings themselves.
enum MapArt {
    ROW_PLACES = 32,
    ROW_HARVEST = 33,
    FRAME_MATERIAL1 = 0,
    FRAME_MATERIAL2 = 1,
    ROW_CLOCK = 34,
    ROW_GAUGE = 35,
    FRAME_EMPTY = 0,
    FRAME_FULL = 1,
    ROW_MAP = 36,
    FRAME_GROUND = 0,
    FRAME_MOVING = 1,
    ROW_ATTACKED = 60,
    ROW_MARKS = 63,
    ROW_CAN_UPGRADE = 64,
    ROW_GUIDE_ARROW = 65,
    // Of a building's overlay.
    FRAME_RAISED = 0,
    FRAME_LOCKED = 1,
};

// A building's picture ends with these, counted from its last object.
enum OverlayObject { OVERLAY_BADGE = 4, OVERLAY_LEVEL = 3, OVERLAY_ARROW = 2, OVERLAY_MARK = 1 };

// What is to do in a building, by its object of the marks.
enum Mark { MARK_NONE = -1, MARK_PRODUCE = 0, MARK_FINISH_UPGRADE = 1 };

// What differs from building to building in the drawing. Several codes may name the same rows, as
// 600101 to 600103 do with row 26, so nothing kept in the art itself can belong to one building.
struct BuildingRow {
    int code;
    int row;         // of "command"; a working producer has the next one
    int overlayRow;  // likewise
    const char* sound;
    // Unscaled; getBuildingGaugePostion multiplies it by the art's scale and the zoom.
    Vec2 gauge;  // from the building's place
    Vec2 popupShift;
};
// The order matters: an index here is also the object number in ROW_PLACES, and the first entry is
// the one that other code takes for the headquarters. Moving a row without the art would put
// buildings in each other's places.
constexpr BuildingRow buildingRows[] = {
    {6001, 0, 41, "70023", {-52, 0}, {10, -40}},     {20006, 4, 43, "70030", {-13, -39}, {10, -30}},
    {20005, 2, 42, "70029", {0, -52}, {0, 0}},       {20002, 6, 46, "70034", {13, -65}, {0, 0}},
    {20001, 10, 44, "70032", {0, -52}, {-5, -25}},   {20003, 8, 45, "70033", {0, -78}, {0, -15}},
    {20007, 12, 47, "70031", {-39, -39}, {40, -30}}, {20004, 14, 48, "70023", {26, -58}, {0, 0}},
    {600202, 16, 49, "70035", {0, -78}, {0, 0}},     {600201, 18, 50, "70036", {0, -78}, {0, 0}},
    {6005, 22, 54, "70026", {13, -65}, {0, 10}},     {6004, 24, 54, "70025", {13, -65}, {0, 10}},
    {600103, 26, 51, "70035", {0, -52}, {0, 20}},    {600102, 26, 51, "70035", {0, -52}, {0, 20}},
    {600101, 26, 51, "70035", {0, -52}, {0, 20}},    {600001, 28, 52, "70036", {0, -52}, {0, 20}},
    {600002, 28, 52, "70036", {0, -52}, {0, 20}},    {600003, 28, 52, "70036", {0, -52}, {0, 20}},
    {6006, 20, 53, "70027", {0, 26}, {0, 20}},       {6007, 20, 53, "70028", {0, 26}, {0, 20}},
    {6002, 30, 54, "70024", {-13, -39}, {0, 10}},    {6003, 30, 54, "70024", {-13, -39}, {0, 10}},
};

enum Tickers { TICKER_MAP = 0, TICKER_ATTACKED = 10 };

constexpr float lockedSpeed = 0.1f;
constexpr float newMarkSize = 0.8f;
constexpr float gaugeSize = 0.8f;
constexpr float guideArrowHeight = 30;
constexpr float topBarHeight = 64;

// A missing record counts as not owned, so the record may be read once this has returned true.
bool isOwned(const PlayerInfo* record) { return record && record->get(PLAYER_OWNED) != 0; }

// A finished upgrade goes before idle production. upgradeFinished is only as fresh as the last
// drawOneBuilding for this record, so ask after that has set it.
Mark markOf(const PlayerInfo& record) {
    if (record.upgradeFinished) return MARK_FINISH_UPGRADE;
    return record.workState == WORK_IDLE && isProducer(record.get(PLAYER_ID)) ? MARK_PRODUCE : MARK_NONE;
}

}  // namespace

int LobbyMain::tagBUILDINGINFO::code() const { return buildingRows[index].code; }

int LobbyMain::tagBUILDINGINFO::artRow() const { return buildingRows[index].row; }

Vec2 LobbyMain::tagBUILDINGINFO::popupShift() const { return buildingRows[index].popupShift; }

// Looked up anew at each call and null if the account has no such building.
PlayerInfo* LobbyMain::tagBUILDINGINFO::record() const {
    return UserDataManager::Instance()->findPlayer(code());
}

void LobbyMain::initBuilding() {
    // A building indexes the table without a bounds check, so both must have the same length. An
    // entry added to one alone stops the build here.
    static_assert(std::size(buildingRows) == std::tuple_size_v<decltype(buildings)>);
    initCamera();
    for (tagBUILDINGINFO& building : buildings) {
        PlayerInfo* const record = building.record();
        for (KSTicker* ticker : {&building.picture, &building.overlay, &building.clock, &building.arrow})
            ticker->reset(-1);
        // Set once here and not while drawing: an owned building runs at full speed, a locked or
        // missing one at a tenth of it.
        building.picture.setSpeed(isOwned(record) ? 1 : lockedSpeed);
        // A missing record is logged but does not stop the loop; the building is then drawn as a
        // locked one.
        if (record) {
            record->calBaseStat(1);
        } else {
            platform::logAssertion("Classes/Game/LobbyMain", __func__, __LINE__);
        }
    }
}

LobbyMain::tagBUILDINGINFO* LobbyMain::findBuilding(int code) {
    const auto found = std::ranges::find(buildings, code, &tagBUILDINGINFO::code);
    return found == buildings.end() ? nullptr : &*found;
}

// Takes the first in table order that is owned, idle and has the upgrade badge. With none it gives
// the code of the first building, so the caller gets a code in either case.
int LobbyMain::firstUpgradableBuilding() const {
    const auto found = std::ranges::find_if(buildings, [](const tagBUILDINGINFO& building) {
        const PlayerInfo* const record = building.record();
        return record && record->get(PLAYER_OWNED) && record->workState == WORK_IDLE && record->upgradeBadge;
    });
    return (found == buildings.end() ? buildings.front() : *found).code();
}

PlayerInfo* LobbyMain::selectedRecord() const {
    return selectedBuilding ? selectedBuilding->record() : nullptr;
}

// A code that is not in the table makes no sound.
void LobbyMain::buildingSoundPlay(int code) {
    const auto* const row = std::ranges::find(buildingRows, code, &BuildingRow::code);
    if (row != std::end(buildingRows)) KSSound::Instance()->playEffect(std::string(row->sound) + ".mp3");
}

// ---- The map ----

Vec2 LobbyMain::distanceFromOrigin(const tagBUILDINGINFO& building) const {
    // The place is measured at the current zoom, so the result holds for this zoom only and must
    // be asked for again when the camera has moved on.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(camera.zoom);
    return {graphics->getObjX(commandAni, ROW_PLACES, 0, building.index),
            graphics->getObjY(commandAni, ROW_PLACES, 0, building.index)};
}

void LobbyMain::drawBuilding(bool active) {
    const KSDrawGuard guard(*graphics);
    // Comes before any drawing, since everything below is placed from camera.origin.
    camera.follow(commandAni, ROW_MAP);
    graphics->drawAniOneFrame(commandAni, camera.origin, ROW_MAP, FRAME_GROUND, nullptr);
    if (!isOverrun())
        graphics->drawAniOneFrame(commandAni, camera.origin, ROW_MAP, FRAME_MOVING, &tickers[TICKER_MAP]);

    if (subState == MAIN_FADE_IN) return drawFadeIn();
    // Returning here leaves out the buildings together with their buttons, so none can be opened
    // while the base is overrun.
    if (isOverrun()) {
        graphics->drawAni(commandAni, camera.origin, ROW_ATTACKED, &tickers[TICKER_ATTACKED]);
        return;
    }
    drawAllBuildings(active);
    // A second pass after all the buildings, so that no neighbour's picture covers a gauge.
    if (!isBuildingPopupOpen()) {
        for (tagBUILDINGINFO& building : buildings) drawOneBuildingTimeGauge(building);
    }
}

// Crosses from the overrun picture to the buildings in one second, as menuAlpha grows by the
// frame's seconds. At 0.25 the buildings are drawn with alpha 0.25 and the overrun picture over
// them with 0.75. The buttons are inactive until the fade has ended.
void LobbyMain::drawFadeIn() {
    menuAlpha = std::min(menuAlpha + graphics->frameTime, 1.0f);
    graphics->setAlphaF(menuAlpha);
    drawAllBuildings(false);
    graphics->setAlphaF(1 - menuAlpha);
    graphics->drawAni(commandAni, camera.origin, ROW_ATTACKED, &tickers[TICKER_ATTACKED]);
    if (menuAlpha < 1) return;

    subState = MAIN_NORMAL;
    // The tutorial points at what can be seen from there.
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_BASE)) resetCamera();
}

void LobbyMain::drawAllBuildings(bool active) {
    for (tagBUILDINGINFO& building : buildings) drawOneBuilding(building, active);
    drawEventShopButton(active);
}

// ---- A building ----

void LobbyMain::drawOneBuilding(tagBUILDINGINFO& building, bool active) {
    const Vec2 pos = camera.origin + distanceFromOrigin(building);
    PlayerInfo* const record = building.record();
    if (!isOwned(record)) return drawLockedBuilding(building, pos, active);

    // Less than one second left counts as over. drawOneBuildingTimeGauge uses the same limit, so
    // the gauge goes when the finished mark or the harvest button comes.
    const bool isOver = account->getRemainUpgradeTime(record) < 1;
    record->upgradeFinished = record->workState == WORK_UPGRADING && isOver;
    record->productionFinished = record->workState == WORK_PRODUCING && isOver;

    const BuildingRow& art = buildingRows[building.index];
    // A producer keeps its working picture until the work state changes, even when the goods are
    // ready. The farm of row 26, for instance, then uses row 27.
    const bool produces = isProducer(art.code) && record->workState == WORK_PRODUCING;
    const int row = art.row + (produces ? 1 : 0);
    setOneBuildongInfo(record, row, markOf(*record) != MARK_NONE);
    graphics->drawAni(commandAni, pos, row, &building.picture);
    if (record->workState == WORK_UPGRADING)
        graphics->drawAniOneFrame(commandAni, pos, art.overlayRow, FRAME_RAISED, &building.overlay);
    // Both calls need the flags set above, and the marks also need the objects that
    // setOneBuildongInfo has prepared in this very row.
    drawBuildingButton(building, row, pos, active);
    drawBuildingMarks(building, *record, row, pos);
}

void LobbyMain::drawLockedBuilding(tagBUILDINGINFO& building, Vec2 pos, bool active) {
    const BuildingRow& art = buildingRows[building.index];
    setOneBuildongInfo(nullptr, art.row, false);
    // Gray is meant for the picture alone; the shader is put back before the locked overlay is
    // drawn.
    graphics->setAniShader(AniShader::Gray);
    graphics->drawAni(commandAni, pos, art.row, &building.picture);
    graphics->setAniShader(AniShader::Normal);
    graphics->drawAniOneFrame(commandAni, pos, art.overlayRow, FRAME_LOCKED, &building.overlay);
    graphics->drawEmptyButton(-99, -99, 1, 1, active);  // the next ones keep their numbers
}

// Draws the building alone at a place of the caller's choosing, without button or marks. It stays
// with the resting row even during production. The building must have a record.
void LobbyMain::drawBuildingPicture(tagBUILDINGINFO& building, Vec2 pos) {
    const PlayerInfo* const record = building.record();
    const BuildingRow& art = buildingRows[building.index];
    setOneBuildongInfo(record, art.row, false);
    graphics->drawAni(commandAni, pos, art.row, &building.picture);
    if (record->workState == WORK_UPGRADING)
        graphics->drawAniOneFrame(commandAni, pos, art.overlayRow, FRAME_RAISED, &building.overlay);
}

// A building with finished goods is harvested by a tap and does not open; any other opens. Both
// ways make one button, as drawLockedBuilding does too, so the numbering does not depend on the
// state.
void LobbyMain::drawBuildingButton(tagBUILDINGINFO& building, int row, Vec2 pos, bool active) {
    const int code = building.code();
    const int frame = code < FIRST_MATERIAL1_PRODUCER ? FRAME_MATERIAL2 : FRAME_MATERIAL1;
    // The building is captured by reference, which holds because it is an element of buildings and
    // not a local copy.
    const auto reap = [this, &building](int) { doButtonHarvest(building); };
    const auto open = [this, code](int) { doButtonBuilding(code); };
    KSBUTTON* const button =
        building.record()->productionFinished
            ? graphics->drawButton(commandAni, ROW_HARVEST, frame, frame, pos, reap, active)
            : graphics->drawEmptyButton(commandAni, row, 0, pos, open, active);
    giveWayToTopBar(button);
}

// The top bar lies over the map, though its buttons come before the map's.
void LobbyMain::giveWayToTopBar(KSBUTTON* button) const {
    if (!button) return;
    // Cuts off the part of the button under the bar. With aniScale 1, a button at y 40 with height
    // 100 loses 24 and becomes y 64 with height 76. One at y 64 or lower loses nothing, and one
    // wholly under the bar ends with height 0.
    const int hidden = std::max(static_cast<int>(topBarHeight * graphics->aniScale) - button->y, 0);
    button->y += hidden;
    button->h = std::max(button->h - hidden, 0);
}

// Buildings share their art, so each sets these objects right before it is drawn.
void LobbyMain::setOneBuildongInfo(const PlayerInfo* record, int row, bool isMarked) {
    // Without a record the badge and the level are hidden. The arrow object is hidden in both
    // cases, as it only marks the place where drawBuildingMarks puts the moving arrow.
    for (const auto& [object, visible] : {std::pair{OVERLAY_BADGE, record != nullptr},
                                          {OVERLAY_LEVEL, record != nullptr},
                                          {OVERLAY_ARROW, false},
                                          {OVERLAY_MARK, isMarked}}) {
        KSAniObjInfo* const found =
            commandAni ? commandAni->objectAt(row, 0, overlayObject(row, object)) : nullptr;
        if (found) found->visible = visible;
    }
    if (record)
        graphics->setObjStr(commandAni, row, 0, overlayObject(row, OVERLAY_LEVEL),
                            std::to_string(record->get(PLAYER_LEVEL)));
}

// Counting from the end lets pictures have different numbers of objects. In a frame of 12 the
// badge is object 8, the level 9, the arrow 10 and the mark 11. Without a frame the result is -1.
int LobbyMain::overlayObject(int row, int fromEnd) const {
    const FRAMEINFO* const frame = commandAni ? commandAni->frameAt(row, 0) : nullptr;
    return frame ? static_cast<int>(frame->objects.size()) - fromEnd : -1;
}

void LobbyMain::drawBuildingMarks(tagBUILDINGINFO& building, const PlayerInfo& record, int row, Vec2 pos) {
    // The hidden objects of the picture serve as anchors, so the marks follow the art of each row.
    const auto placeOf = [&](int fromEnd) {
        return graphics->getObjPos(commandAni, row, 0, overlayObject(row, fromEnd), &pos);
    };
    if (record.workState == WORK_IDLE && record.upgradeBadge)
        graphics->drawAni(commandAni, placeOf(OVERLAY_ARROW), ROW_CAN_UPGRADE, &building.arrow);
    if (const int mark = markOf(record); mark != MARK_NONE)
        graphics->drawAniOneObj(commandAni, placeOf(OVERLAY_MARK), ROW_MARKS, 0, mark, nullptr);
    // The new sign lies on the same anchor as the mark and is drawn after it. It runs on the
    // clock's ticker, which the time gauge uses too.
    if (record.isNew) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(camera.zoom * newMarkSize);
        graphics->drawAni(GameManager::Instance()->mainAni, placeOf(OVERLAY_MARK), COMMON_ROW_NEW,
                          &building.clock);
    }
    // Only during the ride that doButtonGuideBuilding starts, and only over its goal.
    if (subState == MAIN_TO_BUILDING && &building == guideBuilding) {
        const Vec2 above{0, -guideArrowHeight * graphics->aniScale * camera.zoom};
        graphics->drawAni(commandAni, pos + above, ROW_GUIDE_ARROW, &guideTicker);
    }
}

Vec2 LobbyMain::getBuildingGaugePostion(const tagBUILDINGINFO& building) const {
    // distanceFromOrigin is already scaled but the table's shift is not. At aniScale 1 and zoom
    // 1.2 a shift of -52 becomes -62.4.
    const Vec2 shift = buildingRows[building.index].gauge * (graphics->aniScale * camera.zoom);
    return camera.origin + distanceFromOrigin(building) + shift;
}

void LobbyMain::drawOneBuildingTimeGauge(tagBUILDINGINFO& building) {
    const PlayerInfo* const record = building.record();
    if (!isOwned(record) || record->workState == WORK_IDLE) return;
    if (account->getRemainUpgradeTime(record) < 1) return;

    const Vec2 pos = getBuildingGaugePostion(building);
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(camera.zoom * gaugeSize);
    graphics->drawAniOneFrame(commandAni, pos, ROW_GAUGE, FRAME_EMPTY, nullptr);
    // The full gauge is drawn over the empty one and clipped to the share of the work done. The
    // clip must be taken off before the clock, or the clock would be cut as well.
    graphics->setGaugeClip(commandAni, ROW_GAUGE, FRAME_EMPTY, pos, BaseWork::shareDone(*record));
    graphics->drawAniOneFrame(commandAni, pos, ROW_GAUGE, FRAME_FULL, nullptr);
    graphics->reSetClip();
    graphics->drawAni(commandAni, pos, ROW_CLOCK, &building.clock);
}
