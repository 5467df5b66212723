/*
 * Passes touches on to the map's camera, sets its opening view, and picks and shows a building
 * worth visiting. checkGuideBuilding chooses the building and composes its text, drawGuideBuilding
 * shows that text with a button, and the button starts a timed ride. procMoveToBuilding then
 * steers the camera frame by frame and opens the building at the end. A running tutorial holds
 * back touches, the guide line and the final opening.
 */
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

// How the player moves over the map, and the guide that takes him to a building.

namespace {

enum GuideArt { ROW_GUIDE = 32, FRAME_LINE = 0, FRAME_GO = 2 };  // of "lobby"
enum Text { TEXT_CAN_UPGRADE = 720, TEXT_CAN_PRODUCE = 721 };

// Only the zoom starts apart from its target, farthestZoom; resetCamera sets place and target
// alike.
constexpr float firstZoom = 1.2f;
constexpr float buildingZoom = 1.2f;

// Of the map's origin below the screen's centre.
constexpr float firstView = 100;
// Negative, so the origin lies above the centre: at aniScale 2 it is 100 higher, where the usual
// view is 200 lower.
constexpr float tutorialView = -50;

constexpr float secondsToBuilding = 1.5f;
constexpr Vec2 guideTextPlace{-100, -5};
constexpr float guideTextWidth = 350;
constexpr float guideTextSize = 0.5f;

bool isTutorialRunning() { return DialogueManager::Instance()->isTutorialRunning(); }

}  // namespace

// ---- Touches ----

void LobbyMain::touchPressEvent(float x, float y, int touchId) {
    if (!isTutorialRunning()) camera.press({x, y}, touchId);
}

void LobbyMain::touchMoveEvent(float x, float y, int touchId) {
    // The move is handed on even when the map is covered or a tutorial runs; the last argument
    // tells the camera whether it may act on it.
    const bool isUncovered = LobbyManager::Instance()->isUncovered(LOBBY_HOME) && !isBuildingPopupOpen();
    camera.move({x, y}, touchId, isUncovered && !isTutorialRunning());
}

void LobbyMain::touchReleaseEvent(float /*x*/, float /*y*/, int touchId) {
    if (!isTutorialRunning()) camera.release(touchId);
}

// ---- Camera ----

void LobbyMain::initCamera() {
    camera.zoom = firstZoom;
    camera.targetZoom = MapCamera::farthestZoom;
    resetCamera();
}

void LobbyMain::resetCamera() {
    const bool showsBase =
        isTutorialRunning() && DialogueManager::Instance()->getDialogueId() == TUTORIAL_BASE;
    const float below = (showsBase ? tutorialView : firstView) * graphics->aniScale;
    camera.origin = camera.target = graphics->screenCentre + Vec2{0, below};
}

// ---- The guide ----

// The lowest building that may still rise to the headquarters' level, or else a producer at rest.
void LobbyMain::checkGuideBuilding() {
    guideBuilding = nullptr;
    const PlayerInfo* const headquarters = buildings[0].record();
    // The headquarters' level is the limit to begin with, and each find lowers it. With
    // headquarters at 5 and others at 4, 3 and 3, the 4 is taken first, then the first 3; the
    // second is not lower and changes nothing. Without headquarters the limit is 0, which leaves
    // the producers.
    int lowest = headquarters ? headquarters->get(PLAYER_LEVEL) : 0;
    tagBUILDINGINFO* producer = nullptr;
    for (tagBUILDINGINFO& building : std::span(buildings).subspan(1)) {
        const PlayerInfo* const record = building.record();
        if (!record || record->get(PLAYER_OWNED) == 0 || record->workState != WORK_IDLE) continue;
        if (record->get(PLAYER_LEVEL) < lowest && !record->isMaxLevel()) {
            lowest = record->get(PLAYER_LEVEL);
            guideBuilding = &building;
        }
        if (!producer && isProducer(building.code())) producer = &building;
    }

    // The text must be chosen before the producer steps in, since afterwards guideBuilding no
    // longer tells which of the two cases it was.
    const int text = guideBuilding ? TEXT_CAN_UPGRADE : TEXT_CAN_PRODUCE;
    if (!guideBuilding) guideBuilding = producer;
    if (!guideBuilding) return;
    const std::string name = "<c48ff48> Lv." + std::to_string(guideBuilding->record()->get(PLAYER_LEVEL)) +
                             " " + DesignTables::getName(guideBuilding->code()) + "</c>   ";
    guideText = formatText(graphics->getStrData(text), {name});
    // A new text starts from its beginning instead of where the last one had moved to.
    guideTextOffset = 0;
}

void LobbyMain::drawGuideBuilding(bool active) {
    if (!guideBuilding || isTutorialRunning()) return;

    const Vec2 centre = graphics->screenCentre;
    const float scale = graphics->aniScale;
    graphics->drawAniOneFrame(lobbyAni, centre, ROW_GUIDE, FRAME_LINE, nullptr);
    const Vec2 place = graphics->getObjPos(lobbyAni, ROW_GUIDE, FRAME_LINE, 0) + guideTextPlace * scale;
    graphics->setColor(0xFFFFFF);
    graphics->fntSetSize(guideTextSize);
    graphics->drawMovingString(place.x, place.y, guideTextWidth * scale, guideText, guideTextOffset,
                               ALIGN_VCENTER);
    graphics->drawButton(
        lobbyAni, ROW_GUIDE, FRAME_GO, FRAME_GO, centre, [this](int) { doButtonGuideBuilding(); }, active);
}

void LobbyMain::doButtonGuideBuilding() {
    // From here procMoveToBuilding counts the time down, and the new subState makes
    // drawBuildingMarks show the arrow over the goal.
    moveSeconds = secondsToBuilding;
    subState = MAIN_TO_BUILDING;
    guideTicker.reset(-1);
}

// Needs guideBuilding to stay set until the ride is over.
void LobbyMain::procMoveToBuilding() {
    moveSeconds -= graphics->frameTime;
    camera.targetZoom = buildingZoom;
    // Buildings are drawn at origin plus distance, so this origin brings the goal to the centre:
    // with the centre at 400 and a distance of 120 it is 280. It is worked out in each frame
    // because the distance changes with the zoom.
    camera.target = graphics->screenCentre - distanceFromOrigin(*guideBuilding);
    if (moveSeconds >= 0) return;

    subState = MAIN_NORMAL;
    if (!isTutorialRunning()) doButtonBuilding(guideBuilding->code());
}
