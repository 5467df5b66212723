/*
 * Builds the rows of two work lists anew for every drawing from the buildings' records, then
 * stacks the lists so that the second starts where the first one ends. A row brings its own text,
 * caption, action and due mark, so the drawing code need not know what kind of work it shows. What
 * must last between frames, such as whether a list is unfolded, stays in the two WorkList members.
 * Pressing the key of one list toggles it and calls skipFade on the other.
 */
#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

// The two lists at the left edge: the upgrades that run, and the producers.

namespace {

// "lobby".
enum ListArt {
    ROW_LIST = 33,
    FRAME_LINE = 0,
    OBJECT_BACKGROUND = 0,
    OBJECT_ICON = 1,
    FRAME_KEY = 1,
    OBJECT_CAPTION = 1,
    FRAME_SHOWS_ONE = 2,
    FRAME_SHOWS_ALL = 3,
    ROW_ICONS = 34,  // an object for every second row of "command"
};

enum Text {
    TEXT_FINISH_NOW = 226,
    TEXT_DONE = 227,
    TEXT_UPGRADE_OVER = 229,
    TEXT_PRODUCTION_OVER = 719,
    TEXT_IDLE = 731,
    TEXT_PRODUCE = 732,
};

// Lengths of the layout, x aniScale.
constexpr float listLeft = 50;
constexpr float listAboveCentre = 230;
constexpr float highestStart = 116;  // on a wide screen: below the account's panel
constexpr float lineStep = 50;
constexpr float textLeft = 60;
constexpr float textWidth = 180;

constexpr float textSize = 0.4f;

// The cast drops the fraction, so 59.9 seconds left are passed on as 59.
std::string timeLeft(const PlayerInfo& record) {
    return KSUtil::TimeToString(static_cast<int64_t>(BaseWork::secondsLeft(record)), true, true);
}

}  // namespace

// The building is a reference because drawing hands the building's own marquee to
// drawMovingString, while the row itself is gone after the frame.
struct LobbyMain::WorkLine {
    tagBUILDINGINFO& building;
    std::string status;
    int caption;
    ButtonAction action;
    bool isDue;  // it waits for the player
};

// The flag upgradeFinished decides, not the time left: until it is set, a row keeps its time and
// the finish-now caption, even at zero seconds.
std::vector<LobbyMain::WorkLine> LobbyMain::upgradeLines() {
    std::vector<WorkLine> lines;
    for (tagBUILDINGINFO& building : buildings) {
        const PlayerInfo* const record = building.record();
        if (!record || record->workState != WORK_UPGRADING) continue;

        // Capturing building by reference binds the element of buildings, not the loop variable,
        // so the action outlives the loop as long as the elements stay in place.
        const auto open = [this, &building](int) { doButtonBuilding(building.code()); };
        if (record->upgradeFinished) {
            lines.push_back({building, graphics->getStrData(TEXT_UPGRADE_OVER), TEXT_DONE, open, true});
        } else {
            lines.push_back({building, timeLeft(*record), TEXT_FINISH_NOW, open, false});
        }
    }
    return lines;
}

// The order of the tests is their precedence. A finished production gets its row whatever
// workState says, so a building can stand in both lists at once. An idle building is listed when
// isProducer accepts its code.
std::vector<LobbyMain::WorkLine> LobbyMain::harvestLines() {
    std::vector<WorkLine> lines;
    for (tagBUILDINGINFO& building : buildings) {
        const PlayerInfo* const record = building.record();
        if (!record || record->get(PLAYER_OWNED) == 0) continue;

        if (record->productionFinished) {
            lines.push_back({building, graphics->getStrData(TEXT_PRODUCTION_OVER), TEXT_DONE,
                             [this, &building](int) { doButtonHarvest(building); }, true});
        } else if (record->workState == WORK_PRODUCING) {
            lines.push_back({building, timeLeft(*record), TEXT_FINISH_NOW,
                             [this, &building](int) { doButtonBuilding(building.code()); }, false});
        } else if (record->workState == WORK_IDLE && isProducer(building.code())) {
            lines.push_back({building, graphics->getStrData(TEXT_IDLE), TEXT_PRODUCE,
                             [this, &building](int) { doButtonProduceStart(building); }, true});
        }
    }
    return lines;
}

void LobbyMain::drawUpgradeInfo(bool active) {
    if (DialogueManager::Instance()->isTutorialRunning()) return;

    const float scale = graphics->aniScale;
    // At scale 1 a centre at y 360 gives 130, while a centre at 300 would give 70 and is held at
    // 116.
    const Vec2 start{listLeft * scale,
                     std::max(graphics->screenCentre.y - listAboveCentre * scale, highestStart * scale)};
    const Vec2 below = drawWorkList(
        upgradeList, upgradeLines(), start, [this](int) { doButtonShowHideUpgradeInfo(); }, active);
    drawWorkList(harvestList, harvestLines(), below, [this](int) { doButtonShowHideHavestInfo(); }, active);
}

// Returns where the next list may start. At scale 1 three unfolded rows give start + 150 and a
// folded list start + 50, while an empty one gives back start, so the list below moves up into its
// place.
Vec2 LobbyMain::drawWorkList(WorkList& list, const std::vector<WorkLine>& lines, Vec2 start,
                             ButtonAction toggle, bool active) {
    if (lines.empty()) return start;

    const int count = static_cast<int>(lines.size());
    const Vec2 down{0, graphics->aniScale};
    list.advance(count, graphics->frameTime);
    Vec2 pos = start;
    for (int i = 0; i < count; ++i) {
        // A row without a look is skipped but keeps its place in an unfolded list. In a folded one
        // the rows share the same spot, and the look decides what is seen there.
        if (const auto look = list.lookOf(i)) {
            const KSDrawGuard guard(*graphics);
            graphics->setAlphaF(menuAlpha * look->alpha);
            drawWorkLine(lines[i], pos - down * look->rise, active);
        }
        if (list.showsAll()) pos = pos + down * lineStep;
    }

    // The badge looks at every line, so a folded list still tells that a hidden row waits for the
    // player.
    const int frame = list.showsAll() ? FRAME_SHOWS_ALL : FRAME_SHOWS_ONE;
    graphics->drawButton(lobbyAni, ROW_LIST, frame, frame, start, std::move(toggle), active, nullptr,
                         std::ranges::any_of(lines, &WorkLine::isDue));
    return list.showsAll() ? pos : start + down * lineStep;
}

void LobbyMain::drawWorkLine(const WorkLine& line, Vec2 pos, bool active) {
    tagBUILDINGINFO& building = line.building;
    const float scale = graphics->aniScale;
    graphics->drawAniOneObj(lobbyAni, pos, ROW_LIST, FRAME_LINE, OBJECT_BACKGROUND, nullptr);
    // The division drops the remainder: art rows 6 and 7 both give object 3.
    graphics->drawAniOneObj(lobbyAni, graphics->getObjPos(lobbyAni, ROW_LIST, FRAME_LINE, OBJECT_ICON, &pos),
                            ROW_ICONS, 0, building.artRow() / 2, nullptr);

    const std::string text = "<c48ff48>" + DesignTables::getName(building.code()) + "</c>   " + line.status;
    graphics->setColor(0xFFFFFF);
    graphics->fntSetSize(textSize);
    graphics->drawMovingString(pos.x + textLeft * scale, pos.y, textWidth * scale, text, building.marquee,
                               ALIGN_VCENTER);

    // The rows share one caption object in the art, so the text has to be set right before its
    // button is drawn.
    graphics->setObjStr(lobbyAni, ROW_LIST, FRAME_KEY, OBJECT_CAPTION, graphics->getStrData(line.caption));
    graphics->drawButton(lobbyAni, ROW_LIST, FRAME_KEY, FRAME_KEY, pos, line.action, active, nullptr,
                         line.isDue);
}

void LobbyMain::doButtonShowHideUpgradeInfo() {
    upgradeList.toggle();
    harvestList.skipFade();
}

void LobbyMain::doButtonShowHideHavestInfo() {
    harvestList.toggle();
    upgradeList.skipFade();
}
