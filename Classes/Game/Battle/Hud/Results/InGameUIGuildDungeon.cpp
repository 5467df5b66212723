// The guild dungeon's two screens. The server hears of neither.

#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/text/KSUtil.h"

namespace {

enum EndStep {
    END_BEGINS = 0,
    END_SLOWS = 1,
    END_AWAITS_REPLY = 2,
    END_CONFIRMED = 3,
    END_LOADS = 4,
    END_APPEARS = 5,
    END_AWAITS_TAP = 6,
    END_LEAVES = 8,
};

// Of "gamewon".
enum DungeonArt { ROW_REWARD = 29, OBJECT_ICON = 0, OBJECT_AMOUNT = 5 };

constexpr uint64_t longestAmount = 99999;

}  // namespace

// Up to the step in which the screen's art is loaded.
void InGameUI::procUnreportedEnd() {
    // Each call takes at most one step, and any step not named here is left untouched. Both
    // screens pass through it, won or lost.
    if (subState == END_BEGINS) {
        subState = END_SLOWS;
        startSlowEnding();
    } else if (subState == END_SLOWS && Direction::runsOut(stateTimer)) {
        Battle::manager().stars = 3;
        // With no request to wait for, the reply's handler is called directly. The step is set
        // first because the handler goes on from it.
        subState = END_AWAITS_REPLY;
        doNetGameWonOK();
    } else if (subState == END_CONFIRMED) {
        subState = END_LOADS;
    }
}

void InGameUI::drawGameGuildDungeonBattleWon() {
    drawFade();
    switch (subState) {
        case END_BEGINS:
            // The pose is asked for in the first frame only, then the fall through to default lets
            // that same frame begin the slow ending.
            for (Player* const unit : Battle::units().heroes()) {
                if (!unit->removed) holdMotion(*unit, MOTION_VICTORY);
            }
            [[fallthrough]];
        default: return procUnreportedEnd();
        case END_LOADS:
            subState = END_APPEARS;
            setUpVictory();
            return setFade(FADE_DIM, 0.7f, 2);
        case END_APPEARS:
            subState = END_AWAITS_TAP;
            startVictoryDisplay();
            // Falls through so that the display is drawn in the very frame that starts it.
            [[fallthrough]];
        case END_AWAITS_TAP:
            if (drawDungeonVictory()) subState = END_LEAVES;
            return;
        // Draws the screen once more, so that the last frame of the battle isn't bare.
        case END_LEAVES: drawDungeonVictory(); return leaveForModeScreen();
    }
}

bool InGameUI::drawDungeonVictory() {
    drawVictoryBackground();
    const KSDrawGuard guard(*graphics);
    const Vec2 place = procStarBounce();
    drawVictoryBanner(place);

    LobbyManager& lobby = *LobbyManager::Instance();
    // Only the first entry of the queue is shown, and the queue keeps ownership. With an empty
    // queue the row is drawn without setting an amount or adding an icon.
    const SubChapterReward* const reward = lobby.rewardQueue.empty() ? nullptr : lobby.rewardQueue[0].get();
    if (reward)
        graphics->setObjStr(resultTitleAni, ROW_REWARD, 0, OBJECT_AMOUNT,
                            KSUtil::addComma(reward->amount, true, longestAmount));
    graphics->drawAniOneFrame(resultTitleAni, place, ROW_REWARD, 0, nullptr);
    if (reward)
        lobby.drawItemIcon(graphics->getObjPos(resultTitleAni, ROW_REWARD, 0, OBJECT_ICON, &place),
                           reward->code, 1, true);

    drawStars(place);
    return drawTapToContinue(place);
}

void InGameUI::drawGameGuildDungeonBattleLose() {
    drawFade();
    switch (subState) {
        default: return procUnreportedEnd();
        case END_LOADS:
            subState = END_APPEARS;
            Direction::hideBars();
            return setUpDefeat();
        case END_APPEARS:
            // The title is drawn every frame until it has come in. Touches made meanwhile are then
            // discarded, so an early tap doesn't close the screen.
            if (!drawDefeatTitle(DEFEAT_SHORT)) return;
            subState = END_AWAITS_TAP;
            return graphics->resetTouchInfo();
        case END_AWAITS_TAP:
            drawDefeat(DEFEAT_SHORT);
            if (drawDefeatTap()) leaveForModeScreen();
            return;
    }
}
