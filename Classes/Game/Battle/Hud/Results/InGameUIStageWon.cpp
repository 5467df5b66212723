// A stage is won: the report, stars and numbers, the rewards, and where the player goes next.

#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/text/KSUtil.h"

namespace {

// Of "gamewon".
enum NumbersArt { ROW_NUMBERS = 25, OBJECT_TIME = 1, OBJECT_GOLD = 5 };

// The place in this row is the choice, so the order must agree with the choices that leaveWonStage
// distinguishes. Retry stands first here as in the row after a defeat, because drawResultKeys
// treats both alike.
constexpr std::array keys = {InGameUI::KEY_RETRY, InGameUI::KEY_MAP, InGameUI::KEY_NEXT_STAGE,
                             InGameUI::KEY_HOME};
constexpr float keySpacing = 200;

}  // namespace

void InGameUI::drawGameStageBattleWon() {
    // Runs on every draw, whatever the step; holdMotion leaves those alone who are already in
    // their motion. Zombies on the player's own side fall instead of cheering.
    for (Player* const unit : Battle::units().heroes())
        holdMotion(*unit, unit->kind() == KIND_ZOMBIE ? MOTION_DIE : MOTION_VICTORY);
    for (Player* const enemy : Battle::units().enemies()) holdMotion(*enemy, MOTION_DIE);

    switch (subState) {
        // Nothing is drawn in these two steps. The reply of the server ends the first, and
        // doPostGameWonDialogue the second.
        case WON_AWAITS_REPLY:
        case WON_DIALOGUE: return;
        case WON_REWARDS: return lobby().drawRewadCanvas();
        case WON_ACCOUNT_RISES:
            account().checkUpgrade();
            lobby().autoRepeatArmedInBattle = true;
            // Restarted as long as this step lasts, so the countdown to the next repetition begins
            // when the keys appear and not behind the account's popups.
            lobby().restartRepeatCountdown();
            // While there is progress to show, the step stays and this runs again on the next
            // draw.
            if (!lobby().showAccountProgress()) subState = WON_CHOICES;
            return;
        default: drawFade(); return procStageWon();
    }
}

void InGameUI::procStageWon() {
    switch (subState) {
        case WON_BEGINS:
            // A tutorial takes its own short path: it slows down, then goes home, without report
            // or rewards.
            subState = graphics->tutorialMode ? WON_TUTORIAL_SLOWS : WON_SLOWS;
            return startSlowEnding();
        case WON_SLOWS:
            if (Direction::runsOut(stateTimer)) reportVictory();
            return;
        case WON_CONFIRMED:
            // Set before startWonDialogue, which replaces it with WON_DIALOGUE if there is a
            // dialogue. Without one, loading follows on the next draw.
            subState = WON_LOADS;
            resumeRealTime();
            return startWonDialogue();
        case WON_LOADS: subState = WON_APPEARS; return setUpVictory();
        // A step apart from the loading, so the tickers of the stars start with the first picture
        // and not before the art is loaded. The fall-through draws that picture at once.
        case WON_APPEARS:
            subState = WON_SHOWS;
            startVictoryDisplay();
            [[fallthrough]];
        case WON_SHOWS: return drawStageVictory();
        case WON_CHOICES: return drawVictoryChoices();
        case WON_CHOSEN: drawResultKeys(keys, keySpacing, false); return leaveWonStage();

        // What a tutorial plays, the server never hears of.
        case WON_TUTORIAL_SLOWS:
            if (!Direction::runsOut(stateTimer)) return;
            subState = WON_TUTORIAL_ENDS;
            lobby().autoRepeat = false;
            return;
        case WON_TUTORIAL_ENDS: return leaveBattle(LOBBY_HOME);
    }
}

// ---- The report ----

// A star that was earned once stays, and is counted again.
void InGameUI::reportVictory() {
    GameManager& battle = Battle::manager();
    std::array<bool, 3> done{};
    // The missions are judged before the stars are touched. The request carries this result alone,
    // without stars from earlier victories.
    for (int mission = 0; mission < std::ssize(done); ++mission) done[mission] = battle.checkMission(mission);

    // Counted from the stored stars. If the first was earned before and this battle fulfils the
    // second mission only, two stars are shown. Without a stage it stays at zero.
    battle.stars = 0;
    if (SubChapterInfo* const stage = foughtStage()) {
        // Keeps the old stars, so doNetFailStageBattle can put them back if the server refuses the
        // victory.
        starsBefore.emplace();
        for (int star = 0; star < std::ssize(done); ++star) {
            (*starsBefore)[star] = stage->get(STAGE_STAR + star);
            if (done[star]) stage->set(STAGE_STAR + star, 1);
            battle.stars += stage->get(STAGE_STAR + star) != 0;
        }
    }

    // Set before the request, since the reply raises the step by one from here to WON_CONFIRMED.
    subState = WON_AWAITS_REPLY;
    reportStageEnd(true, done);
    setFade(FADE_DIM, 0.7f, 2);
    Battle::map().setZoom(1, 1.3f, 3, MapManager::noReturn);
}

void InGameUI::startWonDialogue() {
    const StageInfo& stage = Battle::stage();
    // A dialogue needs both the chase mode and a positive number; in all other cases the step set
    // by the caller stands.
    if (!stage.isMode(STAGE_MODE_CHASE) || stage.chase.wonDialogue <= 0) return;

    Battle::manager().coverResult(BATTLE_DIALOGUE);
    subState = WON_DIALOGUE;
    DialogueManager& dialogue = *DialogueManager::Instance();
    dialogue.init(stage.chase.wonDialogue, false);
    // Set after init, so that the value given here is the one that counts.
    dialogue.pauseBattle = false;
    dialogue.setPostAction([this] { doPostGameWonDialogue(); });
}

void InGameUI::doPostGameWonDialogue() {
    DialogueManager::Instance()->pauseBattle = false;
    Battle::manager().uncoverResult();
    // Goes back to the step that startWonDialogue replaced, so a victory with a dialogue continues
    // like one without.
    subState = WON_LOADS;
}

// ---- Stars and numbers ----

void InGameUI::drawStageVictory() {
    drawVictoryBackground();
    bool starsLanded = false;
    {
        // Created before procStarBounce changes the drawing size, and ended with the block, so the
        // tap hint below is drawn outside it.
        const KSDrawGuard guard(*graphics);
        const Vec2 place = procStarBounce();
        drawVictoryBanner(place);
        drawStageNumbers(place);
        drawResultAccountInfo();
        starsLanded = drawStars(place);
        drawDeckPlayer(true, true);
    }
    // The hint to tap is not even drawn until all stars have landed. The automatic repetition then
    // goes on without a tap.
    if (!starsLanded || !(drawTapToContinue(graphics->screenCentre) || lobby().autoRepeat)) return;

    for (const int ticker : {TICKER_TITLE, TICKER_BANNER, TICKER_BACKGROUND}) tickers[ticker].reset(-1);
    doShowRewardPopup();
}

void InGameUI::drawStageNumbers(Vec2 place) {
    const GameManager& battle = Battle::manager();
    const int gold = countUp(countUp1, static_cast<float>(battle.resultReward.amount));
    // Shows the time used, not the time left: with a limit of 180 seconds and 60 left it counts up
    // to 120.
    const int seconds = countUp(countUp0, battle.stage.timeLimit - battle.stage.timeLeft);
    graphics->setObjStr(resultTitleAni, ROW_NUMBERS, 0, OBJECT_GOLD, std::to_string(gold));
    graphics->setObjStr(resultTitleAni, ROW_NUMBERS, 0, OBJECT_TIME,
                        KSUtil::TimeToString(seconds, true, true));
    graphics->drawAniOneFrame(resultTitleAni, place, ROW_NUMBERS, 0, nullptr);
}

// ---- What comes next ----

void InGameUI::drawVictoryChoices() {
    // The keys are inactive while the repetition is on; the player first has to stop it through
    // the countdown.
    drawResultKeys(keys, keySpacing, !lobby().autoRepeat);
    if (!lobby().autoRepeat) return;

    const bool isDue = lobby().drawRepeatCountdown([this](int) { doButtonAutoCancelPopup(); });
    // The countdown may stay due over several draws while the request is under way. The exchange
    // clears the flag at the first of them, so one retry is sent; it is not touched before the
    // countdown is due.
    if (isDue && std::exchange(lobby().autoRepeatArmedInBattle, false)) doButtonRetry(CHOICE_RETRY);
}

void InGameUI::doButtonAutoCancelPopup() {
    lobby().askToStopRepeat([this] { doButtonAutoCancel(); });
}

void InGameUI::doButtonAutoCancel() { lobby().autoRepeat = false; }

void InGameUI::leaveWonStage() {
    // Asked here for every choice, because doButtonNext remembers a choice without looking at what
    // waits in the lobby.
    if (leaveIfLobbyWaits()) return;

    switch (selection) {
        case CHOICE_RETRY: return reloadStage();
        case CHOICE_MAP: return leaveBattle(LOBBY_STAGE_SELECT);
        case CHOICE_NEXT_STAGE: return goToNextStage();
        default: return leaveBattle(LOBBY_HOME);
    }
}

void InGameUI::goToNextStage() {
    ChapterInfo& chapter = *account().getNowChapter();
    const int stages = chapter.get(CHAPTER_STAGES);
    // The rows count from zero. In a chapter of ten stages, 10 is past the end and leads to the
    // world map.
    if (chapter.currentStage >= stages) return leaveBattle(LOBBY_WORLD_MAP);

    // A first victory has moved on already.
    if (!lobby().autoRepeat && !account().firstClear)
        chapter.currentStage = std::min(chapter.currentStage + 1, stages - 1);
    lobby().focusStageOnReturn = true;
    leaveBattle(LOBBY_STAGE_SELECT);
}
