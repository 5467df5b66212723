/*
 * Takes the pre-battle screen from a press of start to the battle in three steps: checks on the
 * account and the stage, a request to the server, and, once it is answered, the leaving of the
 * screen. When stamina, plays or deck fall short, the player is told and any repeat ends. The
 * countdown calls the same doButtonGameStart as the button, so both ways pass the same checks. The
 * repeat's flags live in LobbyManager: autoRepeat stands for the whole series, autoRepeatArmed for
 * one start.
 */
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyModeSelect.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// From the start button, or the end of the countdown, into the battle.

namespace {

enum GeneralText {
    TEXT_OK = 7,
    TEXT_DECK_INCOMPLETE = 180,
    TEXT_NO_PLAYS_LEFT = 221,
    TEXT_REPEAT_NEEDS_STARS = 677,
    TEXT_GEAR_FULL = 849,
};

// Guide quests that ask for the start of a stage of the first chapter.
constexpr struct {
    // Counted from 0, like currentStage: {6, 1} completes quest 1 when the seventh stage of
    // chapter 0 starts.
    int stage;
    int quest;
} stageQuests[] = {{6, 1}, {15, 16}};
constexpr int repeatQuest = 17;

PopupManager& showMessage(PopupButtons buttons, GeneralText text, PopupKind kind = PopupKind::Message) {
    PopupManager& popup = *PopupManager::Instance();
    popup.setPopup(kind, buttons, KSGraphics::Instance()->getStrData(text));
    return popup;
}

}  // namespace

// ---- Checks ----

bool LobbyModeSelect::checkStamina() {
    if (account->get(ACCOUNT_STAMINA) >= GameManager::Instance()->stage.staminaCost) return true;
    account->showStaminaErrorMsg();
    return false;
}

bool LobbyModeSelect::checkPlayCount() {
    // Reaching the limit already fails: with 3 plays a day, counts of 0 to 2 pass and 3 brings the
    // popup.
    if (shownStage->get(STAGE_PLAYS) < GameManager::Instance()->stage.dailyPlays) return true;

    PopupManager& popup = showMessage(PopupButtons::Two, TEXT_NO_PLAYS_LEFT, PopupKind::Jewels);
    popup.setTitle(" ");
    popup.setAmount(LobbyManager::playCountResetPrice);
    popup.setButtonAction0(LobbyManager::actionOf(&LobbyModeSelect::doButtonResetPlayCount));
    return false;
}

void LobbyModeSelect::doButtonResetPlayCount() { LobbyManager::Instance()->doShowResetStagePlayCount(); }

bool LobbyModeSelect::checkDeck() {
    if (account->stageDeck.getLeader() && account->stageDeck.hasMember()) return true;
    showMessage(PopupButtons::One, TEXT_DECK_INCOMPLETE).setCaptions(graphics->getStrData(TEXT_OK), "");
    return false;
}

// ---- The start ----

void LobbyModeSelect::doButtonGameStart() {
    if (graphics->tutorialMode) DialogueManager::Instance()->release();
    if (!checkStamina() || !checkPlayCount() || !checkDeck()) return doButtonAutoCancel();
    // Full gear is a question, not a bar: with room for 50, 49 pieces go straight to the request,
    // while at 50 the first button sends it and the second ends the repeat.
    if (std::ssize(account->gear) < account->getMaxGearInven()) return doNetUpdateDeckOK();

    PopupManager& popup = showMessage(PopupButtons::Two, TEXT_GEAR_FULL);
    popup.setButtonAction0(LobbyManager::actionOf(&LobbyModeSelect::doNetUpdateDeckOK));
    popup.setButtonAction1(LobbyManager::actionOf(&LobbyModeSelect::doButtonCacelStart));
}

// The request carries the deck.
void LobbyModeSelect::doNetUpdateDeckOK() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendStageStartRequest(account->get(ACCOUNT_CHAPTER), account->getNowChapter()->currentStage);
    network->setPostAction(LobbyManager::actionOf(&LobbyModeSelect::doNetGameStartOK));
}

void LobbyModeSelect::doNetGameStartOK() {
    for (const auto& [stage, quest] : stageQuests) {
        if (account->get(ACCOUNT_CHAPTER) == 0 && account->getNowChapter()->currentStage == stage)
            account->doGuideQuestComplete(quest);
    }
    if (LobbyManager::Instance()->autoRepeat) account->doGuideQuestComplete(repeatQuest);

    map().undim();
    leave(MODE_SELECT_TO_BATTLE);
    graphics->resetButton();  // the back key would leave a battle that is paid for
    account->setPushStamina();
}

void LobbyModeSelect::enterBattle() {
    // The second half of the start, as doNetGameStartOK only sets the screen leaving. The lobby's
    // resources go last, when the game state is already Battle.
    account->saveForNet();
    GameCanvas::Instance()->setGameState(GameState::Battle);
    LobbyManager::Instance()->releaseLobbyRes();
}

// ---- Battles that start by themselves ----

void LobbyModeSelect::doButtonGameAutoStart() {
    // The deck is not checked yet; doButtonGameStart does that when the countdown is over.
    if (!checkStamina() || !checkPlayCount()) return doButtonAutoCancel();
    if (shownStage->starCount() < SubChapterInfo::stars) {
        showMessage(PopupButtons::One, TEXT_REPEAT_NEEDS_STARS);
        return;
    }

    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->autoRepeat = lobby->autoRepeatArmed = true;
    lobby->restartRepeatCountdown();
}

void LobbyModeSelect::procAutoRepeat() {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (subState != MODE_SELECT_IDLE) return lobby->darkenForRepeat();

    const bool isDue = lobby->drawRepeatCountdown([this](int) { doButtonAutoCancelPopup(); });
    // The state stays idle until the server answers, so isDue may hold for several frames. Taking
    // the flag in the first of them keeps it to one request; while isDue is false, && leaves the
    // flag alone.
    if (isDue && std::exchange(lobby->autoRepeatArmed, false)) doButtonGameStart();
}

void LobbyModeSelect::doButtonAutoCancelPopup() {
    LobbyManager::Instance()->askToStopRepeat(LobbyManager::actionOf(&LobbyModeSelect::doButtonAutoCancel));
}

void LobbyModeSelect::doButtonAutoCancel() { LobbyManager::Instance()->autoRepeat = false; }
