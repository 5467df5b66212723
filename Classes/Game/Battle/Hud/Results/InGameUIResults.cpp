// Which screen ends a battle, the steps that all of them take, and the way back to the lobby.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Hud/Results/ModeEnding.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/KSMath.h"

namespace {

enum GuideQuest { QUEST_WIN_TARGET_STAGE = 10, QUEST_ELITE_REWARD = 28 };

bool isEliteQuestItem(const std::unique_ptr<SubChapterReward>& reward) {
    // Both bounds are excluded: 60001 and 60999 count, 60000 and 61000 do not. The entries of the
    // queue must not be null.
    return reward->code > 60000 && reward->code < 61000;
}

// Reads the reward queue, so it has to run while the rewards of the victory are still in it.
// doNetGameWonOK calls it on the reply, before the reward popup is opened.
void completeGuideQuests() {
    UserDataManager& account = *UserDataManager::Instance();
    if (Battle::stage().isMode(STAGE_MODE_TARGET)) account.doGuideQuestComplete(QUEST_WIN_TARGET_STAGE);
    if (account.eliteMode && std::ranges::any_of(LobbyManager::Instance()->rewardQueue, isEliteQuestItem))
        account.doGuideQuestComplete(QUEST_ELITE_REWARD);
}

}  // namespace

void InGameUI::drawGameResult(bool won) {
    graphics->resetButton();
    // The table of ModeEnding is asked first. Modes without an entry there, such as the hero
    // battle, the infinity battle and the stages, get null and are handled by the switch below.
    if (const ModeEnding* const ending = ModeEnding::of(battleType, won))
        return won ? drawGameModeWon(*ending) : drawGameModeLose(*ending);

    switch (battleType) {
        case BATTLE_HERO: return drawGameHeroModeWon();
        case BATTLE_INFINITY: return won ? drawGameInfinityBattleWon() : drawGameInfinityBattleLose();
        default: return won ? drawGameStageBattleWon() : drawGameStageBattleLose();
    }
}

// ---- Steps ----

void InGameUI::holdMotion(Player& unit, int motion) {
    // The victory screen calls this on every draw. Without the early return the motion would be
    // set again each time instead of playing on.
    if (unit.motion == motion) return;

    // The motion is set before further changes are locked, so the lock cannot stand in the way of
    // this one.
    unit.setMotion(motion);
    unit.canChangeMotion = false;
}

// Only starts the slow ending. The caller's next step has to run stateTimer down with
// Direction::runsOut before it goes on, and resumeRealTime is called later, for instance by
// loadResultArt.
void InGameUI::startSlowEnding(float seconds) {
    stateTimer = seconds;
    Battle::manager().setAnimationSpeed(0.3f);
}

// Whatever speed the player has chosen for the battle.
void InGameUI::resumeRealTime() { graphics->timeScale = 1; }

void InGameUI::loadResultArt(const char* title) {
    // Must come before the assignment below, which overwrites the only pointer used here to reach
    // the old set.
    graphics->freeAniData(resultAni, false);  // left by a hero battle's last wave
    resultAni = loadArt(battleType == BATTLE_HERO ? "result_heromode" : "result");
    resultTitleAni = loadArt(title);
    // The second argument is a number of tickers, not the last one: as many as the value of
    // TICKER_REPLY are reset, starting with TICKER_TITLE. Callers that want other settings have to
    // make them after loadResultArt.
    playOnce(TICKER_TITLE, TICKER_REPLY);
    countUp0 = countUp1 = {};
    resumeRealTime();
}

void InGameUI::playOnce(int firstTicker, int count) {
    // Resets the tickers from firstTicker up to, but not including, firstTicker + count. This
    // range must lie within tickers, as subspan does not allow more.
    for (KSTicker& ticker : std::span(tickers).subspan(firstTicker, count)) ticker.reset(1);
}

// Moves the shown number on by one frame and returns it without its fraction, so 12.9 still shows
// as 12. The progress is kept in number between calls, so each number needs its own CountUp and
// one call per frame. loadResultArt sets them back to zero.
int InGameUI::countUp(CountUp& number, float target) {
    number = KSMath::Constant(number, 0, target, graphics->frameTime);
    return static_cast<int>(number.first);
}

bool InGameUI::isResultTapped() { return graphics->getTouchMenuWork() && graphics->hitButton == 0; }

Vec2 InGameUI::keyPlace(int index, size_t count, float spacing, float belowCentre) const {
    // Spreads the keys evenly around the centre. Three keys with a spacing of 250 lie at -250, 0
    // and 250; four with 200 lie at -300, -100, 100 and 300. The spacing is scaled here, while
    // belowCentre must arrive already scaled.
    return graphics->screenCentre + Vec2{Battle::scaled((index - (count - 1) / 2.0f) * spacing), belowCentre};
}

// The server has accepted the report, of a defeat as well as of a victory. The step is raised by
// one, so in each screen's list the step that waits for the reply must be followed directly by the
// one that continues after it.
void InGameUI::doNetGameWonOK() {
    ++subState;
    playOnce(TICKER_REPLY, 3);
    // The new stars are now confirmed, so the copy kept for a refusal is dropped.
    starsBefore.reset();
    // After a defeat the queue still holds what the stage would have given.
    if (battleType == BATTLE_STAGE && wonFlag) completeGuideQuests();
}

// ---- Rewards ----

// The popups of the account's rise come back through here too, for the step alone.
void InGameUI::doShowRewardPopup() {
    ++subState;
    tickers[TICKER_REWARDS_OPEN].reset(1);
    LobbyManager& lobby = *LobbyManager::Instance();
    lobby.setRewardCanvas();
    // The step raised above lasts until the rewards are closed; this action then raises it once
    // more. leaveBattle clears the action again.
    lobby.rewardCloseAction = [this] { doNextGetRewardPopup(); };
}

void InGameUI::doNextGetRewardPopup() {
    ++subState;
    playOnce(TICKER_AFTER_REWARDS, 3);
    // Drops the touch that closed the popup, so the following step does not take it for its own.
    graphics->resetTouchInfo();
}

// ---- Back to the lobby ----

void InGameUI::leaveBattle(int lobbyState) {
    // The way out that the other leave functions end in. Callers must not touch the battle's
    // resources afterwards, as they are released first.
    Battle::manager().releaseGameRes();
    GameCanvas::Instance()->setGameState(GameState::Lobby);

    LobbyManager& lobby = *LobbyManager::Instance();
    // The action captures this screen. If it stayed, closing a reward in the lobby would raise the
    // steps of a battle that is over.
    lobby.rewardCloseAction = nullptr;
    lobby.setState(LOBBY_LOADING, true);
    // Set after setState, so a change made there cannot override the destination.
    lobby.stateAfterLoading = lobbyState;
}

void InGameUI::leaveForModeScreen() {
    switch (battleType) {
        case BATTLE_HERO: return leaveBattle(LOBBY_HERO_BATTLE);
        case BATTLE_WORLD_BOSS: return leaveBattle(LOBBY_WORLD_BOSS);
        case BATTLE_BOSS_DUNGEON: return leaveBattle(LOBBY_BOSS_DUNGEON);
        case BATTLE_CAMP: return leaveBattle(LOBBY_CAMP_BATTLE);
        case BATTLE_WARIGARI: return leaveBattle(LOBBY_WARIGARI);
        case BATTLE_INFINITY: return leaveBattle(LOBBY_INFINITY);
        case BATTLE_GUILD_DUNGEON: return leaveBattle(LOBBY_GUILD_DUNGEON);
        case BATTLE_GUILD_BOSS: return leaveBattle(LOBBY_GUILD_BOSS);
        // Stages and the prologue have no mode screen of their own and end up here.
        default: return leaveForStageMap();
    }
}

// A beginner goes home instead, where his next tutorials wait.
void InGameUI::leaveForStageMap() {
    // Going back to the map by choice ends the automatic repetition too.
    LobbyManager::Instance()->autoRepeat = false;
    const bool knowsTheWay = UserDataManager::Instance()->getTutorialFinish(TUTORIAL_EVOLUTION);
    leaveBattle(knowsTheWay ? LOBBY_STAGE_SELECT : LOBBY_HOME);
}
