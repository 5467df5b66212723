#include <algorithm>
#include <cmath>
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

// How the player moves over the map, and the guide that takes him to a building.

namespace {

enum MapArt { ROW_GROUND = 36 };                                 // of "command"
enum GuideArt { ROW_GUIDE = 32, FRAME_LINE = 0, FRAME_GO = 2 };  // of "lobby"
enum Text { TEXT_CAN_UPGRADE = 720, TEXT_CAN_PRODUCE = 721 };

constexpr float firstZoom = 1.2f;
constexpr float farthestZoom = 0.7f;
constexpr float nearestZoom = 1.5f;
constexpr float buildingZoom = 1.2f;
constexpr float pinchUnits = 100;  // of distance between the fingers, for a zoom that is 1 larger
constexpr float panSpeed = 2;      // x the finger's way

// Shares of the way that is left, a second.
constexpr float zoomSpeed = 2;
constexpr float cameraSpeed = 3.6f;

// Of the map's origin below the screen's centre.
constexpr float firstView = 100;
constexpr float tutorialView = -50;

constexpr float secondsToBuilding = 1.5f;
constexpr Vec2 guideTextPlace{-100, -5};
constexpr float guideTextWidth = 350;
constexpr float guideTextSize = 0.5f;

float distance(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }

// Along one axis. The target stays there too, or the map would spring back from it.
void stopAtEdges(float& camera, float& target, float start, float length, float screen) {
    if (camera + start + length < screen) camera = target = screen - start - length;
    if (camera + start > 0) camera = target = -start;
}

bool isTutorialRunning() { return DialogueManager::Instance()->isTutorialRunning(); }

}  // namespace

// ---- Touches ----

void LobbyMain::touchPressEvent(float x, float y, int touchId) {
    if (touchId >= std::ssize(fingers) || isTutorialRunning()) return;
    fingers[touchId] = {x, y};
    touchMode = touchId + 1;
    pinchDistance = distance(fingers[0], fingers[1]);
}

void LobbyMain::touchMoveEvent(float x, float y, int touchId) {
    if (touchId >= std::ssize(fingers)) return;
    const Vec2 way = Vec2{x, y} - fingers[touchId];
    fingers[touchId] = {x, y};
    if (LobbyManager::Instance()->state != LOBBY_HOME || isBuildingPopupOpen() || isTutorialRunning()) return;

    if (touchMode == 1 && touchId == 0) cameraTarget = cameraTarget + way * panSpeed;
    if (touchMode == 2) pinch();
}

void LobbyMain::touchReleaseEvent(float /*x*/, float /*y*/, int /*touchId*/) {
    if (touchMode > 0 && !isTutorialRunning()) touchMode--;
}

void LobbyMain::pinch() {
    const float now = distance(fingers[0], fingers[1]);
    targetZoom = std::clamp(targetZoom + (now - pinchDistance) / pinchUnits, farthestZoom, nearestZoom);
    pinchDistance = now;
}

// ---- Camera ----

void LobbyMain::initCamera() {
    zoom = firstZoom;
    targetZoom = farthestZoom;
    resetCamera();
}

void LobbyMain::resetCamera() {
    const bool showsBase =
        isTutorialRunning() && DialogueManager::Instance()->getDialogueId() == TUTORIAL_BASE;
    const float below = (showsBase ? tutorialView : firstView) * graphics->aniScale;
    camera = cameraTarget = graphics->screenCentre + Vec2{0, below};
}

// From here on the map's art is drawn and measured at the new zoom.
void LobbyMain::moveCamera() {
    zoom += (targetZoom - zoom) * graphics->frameTime * zoomSpeed;
    graphics->setAniSize(zoom);

    camera = camera + (cameraTarget - camera) * (graphics->frameTime * cameraSpeed);
    stopAtEdges(camera.x, cameraTarget.x, graphics->getAreaX(commandAni, ROW_GROUND, 0, 0),
                graphics->getAreaW(commandAni, ROW_GROUND, 0, 0), graphics->screenWidth);
    stopAtEdges(camera.y, cameraTarget.y, graphics->getAreaY(commandAni, ROW_GROUND, 0, 0),
                graphics->getAreaH(commandAni, ROW_GROUND, 0, 0), graphics->screenHeight);
}

// ---- The guide ----

// The lowest building that may still rise to the headquarters' level, or else a producer at rest.
void LobbyMain::checkGuideBuilding() {
    guideBuilding = nullptr;
    const PlayerInfo* const headquarters = buildings[0].record();
    int lowest = headquarters ? headquarters->get(PLAYER_LEVEL) : 0;
    tagBUILDINGINFO* producer = nullptr;
    for (tagBUILDINGINFO& building : std::span(buildings).subspan(1)) {
        const PlayerInfo* const record = building.record();
        if (!record || record->get(PLAYER_OWNED) == 0 || record->workState != WORK_IDLE) continue;
        if (record->get(PLAYER_LEVEL) < lowest) {
            lowest = record->get(PLAYER_LEVEL);
            guideBuilding = &building;
        }
        if (!producer && isProducer(building.code())) producer = &building;
    }

    const int text = guideBuilding ? TEXT_CAN_UPGRADE : TEXT_CAN_PRODUCE;
    if (!guideBuilding) guideBuilding = producer;
    if (!guideBuilding) return;
    const std::string name = "<c48ff48> Lv." + std::to_string(guideBuilding->record()->get(PLAYER_LEVEL)) +
                             " " + GameManager::getName(guideBuilding->code()) + "</c>   ";
    guideText = formatText(graphics->getStrData(text), {name});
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
    moveSeconds = secondsToBuilding;
    subState = MAIN_TO_BUILDING;
    guideTicker.reset(-1);
}

void LobbyMain::procMoveToBuilding() {
    moveSeconds -= graphics->frameTime;
    targetZoom = buildingZoom;
    cameraTarget = graphics->screenCentre - distanceFromOrigin(*guideBuilding);
    if (moveSeconds >= 0) return;

    subState = MAIN_NORMAL;
    doButtonBuilding(guideBuilding->code());
}
