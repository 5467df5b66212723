// A stage is lost: the report, the title, and three ways to go on.

#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Lobby/LobbyManager.h"

namespace {

// The order matters, because doNetGameWonOK, doButtonNext and doNetRetryOK just add one:
// LOST_CONFIRMED must follow LOST_AWAITS_REPLY, and LOST_CHOSEN must follow LOST_CHOICES.
// LOST_AWAITS_REPLY has no case below, so nothing but the fade is drawn until the reply.
enum LostStep {
    LOST_BEGINS = 0,
    LOST_AWAITS_REPLY = 1,
    LOST_CONFIRMED = 2,
    LOST_SLOWS = 3,
    LOST_TITLE_ENTERS = 4,
    LOST_AWAITS_TAP = 5,
    LOST_CHOICES = 6,
    LOST_CHOSEN = 7,
};

constexpr std::array keys = {InGameUI::KEY_RETRY, InGameUI::KEY_MAP, InGameUI::KEY_HOME};
constexpr float keySpacing = 250;

}  // namespace

void InGameUI::drawGameStageBattleLose() {
    drawFade();
    switch (subState) {
        case LOST_BEGINS:
            for (Player* const unit : Battle::units().heroes()) unit->showEmoticon(EMOTICON_WORRIED);
            // Set before the request, so that it is sent once and the reply raises the right step.
            subState = LOST_AWAITS_REPLY;
            return reportStageEnd(false, {});
        case LOST_CONFIRMED:
            subState = LOST_SLOWS;
            Direction::hideBars();
            LobbyManager::Instance()->autoRepeat = false;
            return startSlowEnding();
        case LOST_SLOWS:
            // The title is not loaded until the slow ending has run out.
            if (!Direction::runsOut(stateTimer)) return;
            subState = LOST_TITLE_ENTERS;
            return setUpDefeat();
        case LOST_TITLE_ENTERS:
            if (drawDefeatTitle(DEFEAT_CENTRED)) subState = LOST_AWAITS_TAP;
            return;
        case LOST_AWAITS_TAP:
            drawDefeat(DEFEAT_CENTRED);
            if (drawDefeatTap()) subState = LOST_CHOICES;
            return;
        case LOST_CHOICES: return drawDefeatChoices();
        case LOST_CHOSEN: drawDefeatChoices(); return leaveLostStage();
    }
}

void InGameUI::drawDefeatChoices() {
    drawDefeat(DEFEAT_CENTRED);
    // In LOST_CHOSEN the same keys are drawn inactive, so no second choice can be made while the
    // first is carried out.
    drawResultKeys(keys, keySpacing, subState == LOST_CHOICES);
}

void InGameUI::leaveLostStage() {
    switch (selection) {
        case CHOICE_RETRY: return reloadStage();
        case CHOICE_MAP: return leaveForStageMap();
        // The last key, home, has no case of its own.
        default: return leaveBattle(LOBBY_HOME);
    }
}
