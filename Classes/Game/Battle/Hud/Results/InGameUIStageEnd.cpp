// What a stage's victory and defeat have in common: the request, the row of keys, and
// playing it again.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_NO_PLAYS_LEFT = 56, TEXT_NO_STAMINA = 182 };

constexpr int keysRow = 0;  // of "result"

// Taken from the stage that was fought, not from the chapter's currentStage, which a first victory
// has already moved on.
int foughtRow() { return Battle::stage().get(STAGE_INFO_ROW); }

// The automatic repetition comes through doButtonRetry as well. Switching it off here makes the
// keys of the victory screen active again, so the player can choose something else.
void refuseRetry(Text reason) {
    PopupManager::tell(reason);
    lobby().autoRepeat = false;
}

}  // namespace

// The result can be null; those who use it check for that.
SubChapterInfo* InGameUI::foughtStage() { return account().getNowChapter()->getSubChapter(foughtRow()); }

// ---- The request ----

void InGameUI::sendStageEnd(bool won, const std::array<bool, 3>& missions) {
    // Only sends. The caller has to set the post action itself, because the pause and the result
    // screens continue differently after the reply.
    NetworkManager::Instance()->SendStageEndRequest(account().get(ACCOUNT_CHAPTER), foughtRow(), won,
                                                    missions, account().histories[HISTORY_STAGE_ZOMBIES]);
}

void InGameUI::reportStageEnd(bool won, const std::array<bool, 3>& missions) {
    // A victory and a defeat share both callbacks: acceptance raises the step, and refusal takes
    // the stars back and leaves for the stage selection.
    sendStageEnd(won, missions);
    NetworkManager::Instance()->setPostAction([this] { doNetGameWonOK(); },
                                              [this] { doNetFailStageBattle(); });
}

void InGameUI::doNetFailStageBattle() {
    SubChapterInfo* const stage = foughtStage();
    // reportVictory enters new stars before the server has answered, so a refusal has to write the
    // old values back. Without a stage or a copy there is nothing to restore.
    if (stage && starsBefore) {
        for (int star = 0; star < std::ssize(*starsBefore); ++star)
            stage->set(STAGE_STAR + star, (*starsBefore)[star]);
    }
    lobby().autoRepeat = false;
    leaveBattle(LOBBY_STAGE_SELECT);
}

// ---- The keys: a choice is the place of its key in the row ----

void InGameUI::drawResultKeys(std::span<const ResultKey> keys, float spacing, bool active) {
    for (int choice = 0; choice < std::ssize(keys); ++choice) {
        const Vec2 place = keyPlace(choice, keys.size(), spacing, artScaled(200));
        // The choice is captured by value, since the button is used after the loop variable is
        // gone. A retry needs checks and a request before it may go on; the other choices are just
        // remembered.
        const auto choose = [this, choice](int) {
            choice == CHOICE_RETRY ? doButtonRetry(choice) : doButtonNext(choice);
        };
        graphics->drawButton(resultAni, keysRow, keys[choice], keys[choice], place, choose, active);

        // The home key carries a badge while something about heroes or units is waiting there.
        if (keys[choice] == KEY_HOME && (account().badges.hero || account().badges.unit))
            graphics->drawAniOneFrame(Battle::manager().mainAni, place.x + Battle::scaled(60),
                                      place.y + Battle::scaled(40), COMMON_ROW_BADGE, 0, nullptr);
    }
}

void InGameUI::doButtonNext(int choice) {
    // Leaving does not happen here. The raised step makes the screen draw its keys once more,
    // inactive, and then act on selection.
    selection = choice;
    ++subState;
    playOnce(TICKER_REPLY, 3);
}

// Returns true if the battle has already been left; the caller must then stop at once.
bool InGameUI::leaveIfLobbyWaits() {
    // Cleared first, so that what is found below comes from this checkTutorial and not from an
    // earlier one.
    lobby().pendingTutorial = TUTORIAL_NONE;
    account().checkTutorial(false);
    // The flag stays until the next victory, so after a defeat it is an old one.
    const bool opensChapter = wonFlag && lobby().newChapter;
    if (!opensChapter && lobby().pendingTutorial == TUTORIAL_NONE) return false;

    lobby().autoRepeat = false;
    // A new chapter goes before a waiting tutorial if both apply.
    leaveBattle(opensChapter ? LOBBY_WORLD_MAP : LOBBY_HOME);
    return true;
}

// ---- Once more ----

void InGameUI::doButtonRetry(int choice) {
    // Comes from the retry key and from the automatic repetition. All checks stand before the
    // request, so a refused retry changes neither the selection nor the step.
    if (leaveIfLobbyWaits()) return;

    const SubChapterInfo* const stage = foughtStage();
    if (account().get(ACCOUNT_STAMINA) < Battle::stage().staminaCost) return refuseRetry(TEXT_NO_STAMINA);
    // With three plays a day, a stage with two plays used may start again and one with three may
    // not. A missing stage is refused with the same text.
    if (!stage || stage->get(STAGE_PLAYS) >= Battle::stage().dailyPlays)
        return refuseRetry(TEXT_NO_PLAYS_LEFT);

    selection = choice;
    // After a first victory currentStage may point at the following stage; it is set back to the
    // one being repeated.
    account().getNowChapter()->currentStage = foughtRow();
    account().firstClear = false;
    NetworkManager& network = *NetworkManager::Instance();
    network.SendStageStartRequest(account().get(ACCOUNT_CHAPTER), foughtRow());
    // The step is raised only in doNetRetryOK. Until then the screen stays with its choices, and
    // no action for a refusal is given.
    network.setPostAction([this] { doNetRetryOK(); });
}

void InGameUI::doNetRetryOK() {
    // Reaches the same step as doButtonNext would. As selection is already CHOICE_RETRY, that step
    // calls reloadStage.
    ++subState;
    playOnce(TICKER_AFTER_REWARDS, 3);
    tickers[TICKER_BANNER].reset(-1);
    account().setPushStamina();
}

void InGameUI::reloadStage() {
    GameManager& battle = Battle::manager();
    // Both numbers are read before anything is released, because foughtRow asks the very stage
    // data that is replaced below.
    const int chapter = account().get(ACCOUNT_CHAPTER);
    const int row = foughtRow();
    battle.releaseGameRes();
    battle.loadChapterData(chapter);
    battle.loadStageData(chapter, row, true);
    // The chapter's data is released after loadStageData, which is called while it is still
    // loaded.
    battle.freeChapterData();
    battle.setState(BATTLE_LOADING);
}
