/*
 * Gives the shared roster screen its army unit side: which record it opens on, what each tab
 * prepares and draws, and the info panel of the selected unit. The base class drives it through
 * its hooks: setSelectedInfo runs for a newly selected unit before its tab is opened, enterTab
 * prepares that tab, and drawMain and drawState paint. The tab picks the work in enterTab and
 * drawTab, and the state picks what drawState lays over the screen. Owned and locked units have
 * different tabs, though some of these share their code.
 */
#include "Classes/Game/Heroes/LobbyUnitManager.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Heroes/StatLines.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

using roster::ROW_SCREEN;

// "mode".
enum UnitArt {
    FRAME_FIRST_TAB = 12,
    FRAME_UNIT = 45,
    OBJECT_FIGURE = 0,
    OBJECT_STARS = 1,
    OBJECT_FIRST_STAT = 2,

    ROW_ENCHANT = 72,
    FRAME_BOX = 8,
    FRAME_STAT = 9,
};

constexpr int titleText = 120;
constexpr int allDecks = -1;
constexpr int releaseColumn = 35;  // -1: the unit can't be had
constexpr int evolutionMove = 27;  // of a guide quest

constexpr int largestUnit = 1047;
// The largest unit is in this list too, so 1047 gets figure size 1 instead of 1.3 and burst shift
// 30 instead of -10, while 1044 and 1045 differ only in the shift.
constexpr int bulkyUnits[] = {1044, 1045, largestUnit};
constexpr float figureSize = 1.3f;
constexpr float starSize = 0.7f;
constexpr float statSize = 0.8f;

// Lengths of the layout.
constexpr float statDistance = 70;
constexpr float burstShift = -10;
constexpr float bulkyBurstShift = 30;

}  // namespace

LobbyUnitManager::LobbyUnitManager() : LobbyRoster(KIND_UNIT, titleText, STATE_LEVELUP_INFO) {}

void LobbyUnitManager::init() {
    UserDataManager* const account = UserDataManager::Instance();
    const DialogueManager* const dialogue = DialogueManager::Instance();
    PlayerInfo* first = nullptr;
    if (dialogue->isTutorialRunning(TUTORIAL_ENCHANT)) first = account->findUnit(Taught::enchantedUnit);
    // Checked second, so the evolution's unit wins if both tutorials run. With neither, first
    // stays null and start() takes the list's first record.
    if (dialogue->isTutorialRunning(TUTORIAL_EVOLUTION)) first = account->findUnit(Taught::evolvedUnit);
    start(first);
}

void LobbyUnitManager::procGuideQuestMove() {
    // A reference, so that the reset below reaches the request LobbyManager holds. Any other move
    // is left as it is.
    int& move = LobbyManager::Instance()->guideQuestMove;
    if (move != evolutionMove) return;

    // A unit that isn't owned has its unlocking in that place.
    setScrollForTap(isOwned() ? TAB_EVOLUTION : TAB_UNLOCK);
    // Without this the next call would force the same tab open again, whatever the player had
    // switched to.
    move = LobbyManager::noMove;
}

// ---- The list and the tabs ----

void LobbyUnitManager::fillList() { LobbyManager::Instance()->setUnitSort(allDecks, 0, false, 0); }

int LobbyUnitManager::countAvailable() const {
    // Counts over the account's units and not the display list, leaving out other kinds, class 0
    // and units whose release column holds -1.
    return static_cast<int>(std::ranges::count_if(UserDataManager::Instance()->units, [](const auto& unit) {
        return unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_CLASS) != 0 &&
               DesignTables::getData(unit->get(PLAYER_ID), releaseColumn) != -1;
    }));
}

void LobbyUnitManager::setSelectedInfo() {
    // before stands for the selected unit in the tabs, so it has to be renewed with each
    // selection, ahead of enterTab.
    before.paste(*selectedRecord);
    UserDataManager::Instance()->checkNewObject();
}

void LobbyUnitManager::enterTab() {
    // The level tab has no case since nothing is prepared for it here. Tabs of locked units share
    // the setup of their owned counterparts.
    switch (tab) {
        case TAB_SKILLS:
        case TAB_LOCKED_SKILLS: return setScrollForSkill();
        case TAB_ENCHANT: return setEnchantUnitInfo();
        case TAB_EVOLUTION:
        case TAB_UNLOCK: return setEvolutionUnitInfo();
    }
}

// ---- Drawing ----

void LobbyUnitManager::drawMain(bool enabled) {
    const PlayerInfo& unit = *selectedRecord;
    if (isOwned()) {
        // The badges stand in the order of the Tab values. Each key takes two frames, plain and
        // selected, so the four keys begin at frames 12, 14, 16 and 18.
        drawTabKeys(ROW_SCREEN, FRAME_FIRST_TAB,
                    {LevelupTab::hasBadge(unit), unit.skillBadge, unit.enchantBadge, unit.evolutionBadge},
                    enabled);
    } else {
        // Only two keys here: unlocking, then skills, which never has a badge. Their tab values
        // start at 4, after the owned ones.
        drawTabKeys(roster::ROW_LOCKED_TABS, roster::FRAME_FIRST_LOCKED_TAB, {unit.levelUpBadge, false},
                    enabled);
    }
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, roster::FRAME_TAB_PANEL, nullptr);
    drawTab(enabled);

    // The detail view takes the place of the list and the info panel; the tab keys and the open
    // tab are already drawn by then.
    if (heroScreen().detailShown) return heroScreen().drawHeroDetailInfo(selectedRecord, enabled);
    drawList(enabled);
    // The panel is left out only while the list is a grid.
    if (listType != LIST_GRID) drawUnitInfo(enabled);
}

void LobbyUnitManager::drawTab(bool enabled) {
    switch (tab) {
        case TAB_LEVELUP: return levelup.drawLevelup(enabled);
        case TAB_SKILLS:
        case TAB_LOCKED_SKILLS: return drawSkill(enabled);
        case TAB_ENCHANT: return drawEnchant(enabled);
        case TAB_EVOLUTION:
        case TAB_UNLOCK: return drawEvolution(enabled);
    }
}

void LobbyUnitManager::drawState() {
    // The normal state and the level-up info have no case, so nothing is laid over the screen for
    // them here.
    switch (state) {
        case STATE_UNLOCK:
            graphics->setAniSize(1);  // it covers the whole screen
            return drawUnlock();
        case STATE_ENCHANT_RESULT: return drawEnchantUpResult();
        case STATE_EVOLUTION_RESULT: return drawEvolutionResult();
    }
}

void LobbyUnitManager::drawBox() {
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, FRAME_BOX, nullptr);
}

void LobbyUnitManager::drawUnitInfo(bool enabled) {
    const int code = selectedRecord->get(PLAYER_ID);
    const auto placeOf = [this](int object) {
        return graphics->getObjPos(mainAni, ROW_SCREEN, FRAME_UNIT, object);
    };
    // Both places are read before the block below sets smaller sizes, so they belong to the size
    // the panel is drawn at.
    const Vec2 stars = placeOf(OBJECT_STARS);
    Vec2 stat = placeOf(OBJECT_FIRST_STAT);

    drawInfoBack();
    graphics->drawAniOneFrameCenter(mainAni, ROW_SCREEN, FRAME_UNIT, nullptr);
    drawFigure(placeOf(OBJECT_FIGURE), code == largestUnit ? 1 : figureSize);
    drawInfoFront(enabled);
    {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(fittingSize() * starSize);
        LobbyManager::Instance()->drawHeroStar(stars, selectedRecord->get(PLAYER_EVOLUTION));

        // Sizes replace each other and don't multiply, hence fittingSize() again: the stats are at
        // 0.8 of it, not at 0.8 of the stars' 0.7.
        graphics->setAniSize(fittingSize() * statSize);
        for (const StatLines::Line& line : StatLines::summaryOf(*selectedRecord, roster::shortNumberText)) {
            StatLines::drawLine(line, mainAni, roster::ROW_STATS, FRAME_STAT, stat);
            // Moves down by 70 layout units a line: at a layout scale of 1.5 the second line is
            // 105 below the first and the third 210.
            stat.y += statDistance * layoutScale();
        }
    }
    drawPortraitBurst(std::ranges::count(bulkyUnits, code) ? bulkyBurstShift : burstShift);
}
