/*
 * Fits the common roster screen to heroes: it chooses the hero to open with, fills the list and
 * leads each tab to its own methods. enterTab closes what the last tab left open and prepares the
 * new one; drawMain then draws the tabs, the hero, the tab's content and the windows over them,
 * and drawState what belongs to the current state. The tab, popupIndex and the flags of the gear
 * and costume windows steer both the drawing and the back button, so a change to one must suit the
 * other.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"

#include <algorithm>
#include <numeric>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr int titleText = 105;
constexpr int firstTabFrame = 4;

// Named after the guide quests that they lead to.
enum GuideMove { MOVE_EXTEND_INVEN = 18, MOVE_SELL_GEAR = 19 };

}  // namespace

LobbyHeroManager::LobbyHeroManager() : LobbyRoster(KIND_HERO, titleText, STATE_LEVELUP_INFO) {}

void LobbyHeroManager::init() {
    costumeInfoShown = false;
    forgetGear();

    // Their lessons are for one hero, whoever leads by now.
    UserDataManager* const account = UserDataManager::Instance();
    const DialogueManager* const dialogue = DialogueManager::Instance();
    const bool isTaught =
        dialogue->isTutorialRunning(TUTORIAL_SKILL) || dialogue->isTutorialRunning(TUTORIAL_GEAR);
    start(isTaught ? account->findHero(Taught::hero) : account->stageDeck.getLeader());
}

void LobbyHeroManager::forgetRecords() {
    LobbyRoster::forgetRecords();
    previewRecord.resetGear();
    forgetGear();
    forgetSkillsAndCostumes();
}

// One press closes one layer. The gear upgrade is asked before the gear info, and the screen's own
// way back comes only when none of these windows is open.
void LobbyHeroManager::headerBackButton() {
    if (tab == TAB_GEAR && popupIndex == POPUP_GEAR_UPGRADE) return doButtonCloseGearUpgrade();
    if (gearInfoShown || comparedGearShown) {
        // Called for both windows, though perhaps only one of them is open.
        doButtonCloseGearInfo(false);
        return doButtonCloseGearInfo(true);
    }
    if (isCostumeTab() && popupIndex == POPUP_COSTUME) return doButtonCloseGearSetInfo();
    LobbyRoster::headerBackButton();
}

void LobbyHeroManager::procGuideQuestMove() {
    // A reference, so that the last line clears the lobby's own value. Moves meant for others are
    // left as they are.
    int& move = LobbyManager::Instance()->guideQuestMove;
    if (move != MOVE_EXTEND_INVEN && move != MOVE_SELL_GEAR) return;

    UserDataManager* const account = UserDataManager::Instance();
    if (move == MOVE_SELL_GEAR) {
        doButtonSelectedGearSell();
    } else if (account->getMaxGearInven() >= largestGearInven) {
        // The inventory can't grow any more, so the quest is completed without showing the window.
        account->doGuideQuestComplete(MOVE_EXTEND_INVEN);
    } else {
        doShowGearInvenExtend();
    }
    // Without this the same move would be carried out again at the next call.
    move = LobbyManager::noMove;
}

// ---- The list and the tabs ----

void LobbyHeroManager::fillList() {
    UserDataManager* const account = UserDataManager::Instance();
    std::vector<int>& list = account->displayList;
    list.resize(account->heroes.size());
    std::iota(list.begin(), list.end(), UserDataManager::firstHeroEntry);
    // Brings the owned heroes to the front, and both groups keep the account's order. If only the
    // second and third of three are owned, the list becomes second, third, first. Entries are
    // indices shifted by firstHeroEntry, hence the subtraction.
    std::ranges::stable_partition(list, [account](int entry) {
        return account->heroes[entry - UserDataManager::firstHeroEntry]->get(PLAYER_OWNED) != 0;
    });
}

int LobbyHeroManager::countAvailable() const {
    return static_cast<int>(UserDataManager::Instance()->heroes.size());
}

void LobbyHeroManager::setSelectedInfo() { selectedRecord->doSetCostumeIdx(); }

// Reads the new tab, so it has to be set before. The old windows are closed first, so that one
// which the new tab opens stays open.
void LobbyHeroManager::enterTab() {
    clearEquipEffects();
    if (costumeInfoShown) doButtonCloseGearSetInfo();
    popupIndex = POPUP_NONE;
    sellMode = gearInfoShown = comparedGearShown = false;

    switch (tab) {
        case TAB_GEAR: return openGearTab();
        case TAB_LEVELUP: return levelup.setLevelUpInfo();
        case TAB_SKILLS:
        case TAB_LOCKED_SKILLS: return setScrollForSkill();
        case TAB_COSTUMES:
        case TAB_LOCKED_COSTUMES: return setScrollForCostume();
        case TAB_SUMMON: return setSummonHeroInfo();
    }
}

// ---- Drawing ----

void LobbyHeroManager::drawMain(bool enabled) {
    const PlayerInfo& hero = *selectedRecord;
    // A hero that isn't owned has a tab row of its own, with no badges. An owned hero's tabs
    // vanish while gear is compared.
    if (!isOwned()) {
        drawTabKeys(roster::ROW_LOCKED_TABS, roster::FRAME_FIRST_LOCKED_TAB, {false, false, false}, enabled);
    } else if (!comparedGearShown) {
        drawTabKeys(roster::ROW_SCREEN, firstTabFrame,
                    {hero.newGearBadge, LevelupTab::hasBadge(hero), hero.skillBadge, false}, enabled);
    }
    graphics->drawAniOneFrameCenter(mainAni, roster::ROW_SCREEN, roster::FRAME_TAB_PANEL, nullptr);
    drawHeroInfo(enabled);
    drawTab(enabled);

    // The sale takes the place of the list, and gear info or details hide it. Under the costume
    // info it stays visible, but takes no input.
    if (sellMode) {
        drawGearSell();
    } else if (!gearInfoShown && !detailShown) {
        drawList(enabled && !costumeInfoShown);
    }
    // These two lie over the list and exclude each other, as popupIndex holds one value.
    if (isCostumeTab() && popupIndex == POPUP_COSTUME) drawGearSetInfo();
    if (isCostumeTab() && popupIndex == POPUP_COSTUME_GEAR) drawGearInfo(selectedGear, true, enabled);
}

void LobbyHeroManager::drawTab(bool enabled) {
    // Pairs the tabs as enterTab does, so a new tab needs a case in both.
    switch (tab) {
        case TAB_GEAR: return drawGear(enabled);
        case TAB_LEVELUP: return levelup.drawLevelup(enabled);
        case TAB_SKILLS:
        case TAB_LOCKED_SKILLS: return drawSkill(enabled);
        case TAB_COSTUMES:
        case TAB_LOCKED_COSTUMES: return drawCostume(enabled);
        case TAB_SUMMON: return drawSummon(enabled);
    }
}

void LobbyHeroManager::drawState() {
    // A state without a case here draws nothing in this method.
    switch (state) {
        case STATE_SUMMON:
            graphics->setAniSize(1);  // it covers the whole screen
            return drawUnlock();
        case STATE_GEAR_UPGRADE: return drawDoGearUpgrade();
        case STATE_INVEN_EXTEND: return drawGearInvenExtend();
        case STATE_ARRANGE: return drawArrange(true);
    }
}
