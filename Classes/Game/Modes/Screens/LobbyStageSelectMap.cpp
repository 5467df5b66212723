#include <algorithm>
#include <optional>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/StageInfo.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/Campaign.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "engine/drawing/KSGraphics.h"

// What moves with the map: the land, the road with its stages, and the hero.

namespace {

// "worldmap".
enum MapArt {
    ROW_TARGET = 15,
    ROW_OPEN_STAGE = 16,  // these two show the frame of their own number
    ROW_LOCKED_STAGE = 19,

    ROW_LABEL = 27,  // one to three stars in its first frames
    FRAME_LABEL = 3,
    OBJECT_LABEL_SHADOW = 0,
    OBJECT_LABEL = 1,

    ROW_ROAD = 28,
    FRAME_PLACES = 0,  // an object for each stage, and the map's extent
    FRAME_TRAIL = 6,   // likewise: the way on from a cleared stage

    ROW_THIRD_STAR = 31,

    ROW_NODE = 34,
    FRAME_CLEARED_TOP = 0,
    FRAME_LOCKED_TOP = 1,
    FRAME_LOCKED_BASE = 2,
    FRAME_CLEARED_BASE = 3,
    FRAME_LOCK = 4,

    ROW_NORMAL_DECORATION = 54,
    ROW_ELITE_DECORATION = 55,
};

enum MapTicker { TICKER_LAND = 0, TICKER_DECORATION = 1, TICKER_TARGET = 2 };

constexpr std::array<int, UserDataManager::chapters> roadFrames = {1, 2, 3, 4, 5, 1, 2, 3, 0, 3};

// The hero arrives, looks around, and then walks on the spot.
constexpr std::array heroRows = {27, 0, 1};
constexpr size_t walkingPhase = heroRows.size() - 1;

constexpr float nodeSize = 0.9f;  // x the zoom
constexpr float previewSize = 0.8f;
constexpr float eliteShare = 0.6f;  // of the map's width
constexpr float glideSpeed = 3.6f;  // parts of the way, a second

// Lengths of the layout, x aniScale.
constexpr float nodeReach = 100;       // so far outside the screen a node still shows
constexpr float lastNodeMargin = 200;  // keeps it clear of the arrow
constexpr float previewDrop = 120;
constexpr float focusDrop = 30;
constexpr float heroDrop = 20;
constexpr float heroRise = 50;

// The row of "laboratory" that tells what a stage is about.
std::optional<int> markerRow(int kind, int chapter, bool isLastStage) {
    constexpr int lastPlainKind = 10000;  // those above are the ids of bosses
    constexpr int firstBossRow = 26;      // two for each chapter
    if (kind > lastPlainKind) return firstBossRow + 2 * chapter + isLastStage;

    switch (kind) {
        case SubChapterInfo::escortMarker: return 0;
        case STAGE_MODE_ESCAPE: return 1;
        case STAGE_MODE_RESCUE: return 2;
        case STAGE_MODE_CHASE: return 3;
        case STAGE_MODE_ARMY_ONLY: return 4;
        default: return std::nullopt;
    }
}

bool isCleared(const SubChapterInfo& stage) { return stage.get(STAGE_STATE) == STAGE_CLEARED; }

bool isLocked(const SubChapterInfo& stage) { return stage.get(STAGE_STATE) == STAGE_LOCKED; }

}  // namespace

// ---- Where the map lies ----

Vec2 LobbyStageSelect::nodeOffset(int stage) const {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(zoom);
    const Vec2 origin;
    return graphics->getObjPos(mainAni, ROW_ROAD, FRAME_PLACES, stage, &origin);
}

Vec2 LobbyStageSelect::nodePos(int stage) const { return mapPos + nodeOffset(stage); }

void LobbyStageSelect::setScroll() {
    const _HitRectF* const extent = graphics->getHitRectByIdx(mainAni, ROW_ROAD, FRAME_PLACES, 0);
    extentLeft = extent ? extent->x * usualZoom : 0;
    extentWidth = extent ? extent->width * usualZoom : 0;
    if (account->eliteMode) {
        // Elite stages have the places of the normal ones, and may be as many.
        const float end =
            nodeOffset(chapter().get(CHAPTER_STAGES) - 1).x + lastNodeMargin * graphics->aniScale;
        extentWidth = std::max(extentWidth * eliteShare, end - extentLeft);
    }
    mapTarget = -extentLeft;
    mapPos = {mapTarget, graphics->screenCentre.y};
}

void LobbyStageSelect::setHeroPos() { mapTarget = graphics->screenCentre.x - nodeOffset(targetStage).x; }

void LobbyStageSelect::setMapPos(int stage) {
    mapTarget = graphics->screenCentre.x - nodeOffset(stage).x;
    mapPos = {mapTarget, graphics->screenCentre.y + focusDrop * graphics->aniScale};
}

void LobbyStageSelect::moveMap() {
    mapPos.x += (mapTarget - mapPos.x) * glideSpeed * graphics->frameTime;
    const float rightEnd = graphics->screenWidth - extentLeft - extentWidth;
    if (mapPos.x < rightEnd) mapPos.x = mapTarget = rightEnd;
    if (mapPos.x > -extentLeft) mapPos.x = mapTarget = -extentLeft;
}

// ---- Land and stages ----

void LobbyStageSelect::drawLand() {
    const KSDrawGuard guard(*graphics);
    if (account->eliteMode) graphics->setAniColorF(1, 0, 0);
    graphics->setAniSize(zoom / 3 + 0.9f);
    graphics->drawAniOneFrame(landAni, mapPos, 0, 0, &tickers[TICKER_LAND]);
}

// Layer after layer, so that no part of a stage hides what lies higher on its neighbour.
void LobbyStageSelect::drawStages(bool active) {
    struct Node {
        int index;
        const SubChapterInfo& stage;
        Vec2 pos;
    };
    std::vector<Node> nodes;
    const float reach = nodeReach * graphics->aniScale;
    for (int index = 0; index < chapter().get(CHAPTER_STAGES); ++index) {
        const Vec2 pos = nodePos(index);
        if (pos.x >= -reach) nodes.push_back({index, *chapter().getSubChapter(index), pos});
        if (pos.x > graphics->screenWidth + reach) break;
    }

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(zoom);
    graphics->drawAniOneFrame(mainAni, mapPos, ROW_ROAD, roadFrames[chapterIndex()], nullptr);
    // A trail reaches into the screen from a stage that has left it.
    for (int index = 0; index < chapter().get(CHAPTER_STAGES); ++index) {
        if (isCleared(*chapter().getSubChapter(index)))
            graphics->drawAniOneObj(mainAni, mapPos, ROW_ROAD, FRAME_TRAIL, index, nullptr);
    }

    graphics->setAniSize(zoom * nodeSize);
    for (const Node& node : nodes) drawNodeBase(node.stage, node.pos);
    for (const Node& node : nodes) drawStageButton(node.index, node.pos, active);
    for (const Node& node : nodes) drawMarker(node.index, node.pos);
    for (const Node& node : nodes) drawPreviewItem(node.stage, node.pos);
    for (const Node& node : nodes) drawNodeTop(node.stage, node.pos);

    graphics->setAniSize(zoom);
    graphics->drawAniOneFrame(mainAni, mapPos,
                              account->eliteMode ? ROW_ELITE_DECORATION : ROW_NORMAL_DECORATION,
                              chapterIndex(), &tickers[TICKER_DECORATION]);

    graphics->setAniSize(zoom * nodeSize);
    graphics->drawAni(mainAni, nodePos(targetStage), ROW_TARGET, &tickers[TICKER_TARGET]);
    drawHeroAni(nodePos(targetStage));
    for (const Node& node : nodes) drawLabel(node.index, node.pos);
}

void LobbyStageSelect::drawNodeBase(const SubChapterInfo& stage, Vec2 pos) {
    if (isLocked(stage)) graphics->drawAniOneFrame(mainAni, pos, ROW_NODE, FRAME_LOCKED_BASE, nullptr);
    if (!isCleared(stage)) return;
    graphics->drawAniOneFrame(mainAni, pos, ROW_NODE, FRAME_CLEARED_BASE, nullptr);
    if (stage.get(STAGE_STAR + 2)) graphics->drawAniOneFrame(mainAni, pos, ROW_THIRD_STAR, 0, nullptr);
}

void LobbyStageSelect::drawStageButton(int index, Vec2 pos, bool active) {
    const int row = isLocked(*chapter().getSubChapter(index)) ? ROW_LOCKED_STAGE : ROW_OPEN_STAGE;
    graphics->drawButton(
        mainAni, row, row, row, pos, [this, index](int) { doButtonStageSelect(index); }, active);
}

void LobbyStageSelect::drawMarker(int index, Vec2 pos) {
    SubChapterInfo& stage = *chapter().getSubChapter(index);
    const bool isLast = index == chapter().get(CHAPTER_STAGES) - 1;
    if (const auto row = markerRow(stage.markerKind, chapterIndex(), isLast))
        graphics->drawAni(markerAni, pos, *row, &stage.ticker);
}

// Grey once it is given: a normal stage gives it for its first victory only.
void LobbyStageSelect::drawPreviewItem(const SubChapterInfo& stage, Vec2 pos) {
    if (stage.previewItem == 0) return;

    const KSDrawGuard guard(*graphics);
    if (!account->eliteMode && isCleared(stage)) graphics->setAniShader(AniShader::Gray);
    pos.y += previewDrop * graphics->aniScale * zoom * nodeSize;
    LobbyManager::Instance()->drawItemIcon(pos, stage.previewItem, previewSize, true);
}

void LobbyStageSelect::drawNodeTop(const SubChapterInfo& stage, Vec2 pos) {
    if (isCleared(stage)) graphics->drawAniOneFrame(mainAni, pos, ROW_NODE, FRAME_CLEARED_TOP, nullptr);
    if (!isLocked(stage)) return;
    for (const int frame : {FRAME_LOCKED_TOP, FRAME_LOCK})
        graphics->drawAniOneFrame(mainAni, pos, ROW_NODE, frame, nullptr);
}

void LobbyStageSelect::drawLabel(int index, Vec2 pos) {
    const SubChapterInfo& stage = *chapter().getSubChapter(index);
    if (isCleared(stage) && stage.starCount() > 0)
        graphics->drawAniOneFrame(mainAni, pos, ROW_LABEL, stage.starCount() - 1, nullptr);

    for (const int object : {OBJECT_LABEL_SHADOW, OBJECT_LABEL})
        graphics->setObjStr(mainAni, ROW_LABEL, FRAME_LABEL, object, Campaign::stageLabel(index));
    graphics->drawAniOneFrame(mainAni, pos, ROW_LABEL, FRAME_LABEL, nullptr);
}

// ---- The hero ----

void LobbyStageSelect::setHeroAni(const PlayerInfo* leader) {
    if (!leader || heroAni) return;

    LobbyManager::Instance()->releaseHeroInfo();
    heroAni = graphics->loadAniData(DesignTables::getStrData(leader->get(PLAYER_ID), 0), graphics->aniScale,
                                    true, false, true);
    heroTicker.reset(1);
    heroPhase = 0;
}

void LobbyStageSelect::walkTo(int stage) {
    chapter().currentStage = targetStage = stage;
    setHeroPos();
    heroTicker.reset(-1);
    heroPhase = walkingPhase;
}

void LobbyStageSelect::drawHeroAni(Vec2 node) {
    const PlayerInfo* const leader = account->stageDeck.getLeader();
    if (!heroAni || !leader) return;

    const KSDrawGuard guard(*graphics);
    const float size = zoom * nodeSize * leader->get(PLAYER_SCALE) / 10000;
    graphics->setAniSize(size);
    graphics->setAniCostume(leader->get(PLAYER_COSTUME));
    graphics->setAniFlip(false);
    node.y += (heroDrop * zoom * nodeSize - heroRise * size) * graphics->aniScale;
    if (!graphics->drawAni(heroAni, node, heroRows[heroPhase], &heroTicker) || heroPhase == walkingPhase)
        return;

    ++heroPhase;
    heroTicker.reset(heroPhase == walkingPhase ? -1 : 1);
}
