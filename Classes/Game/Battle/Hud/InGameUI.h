#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>

#include "Classes/Game/Battle/Hud/BattleHud.h"

class SubChapterInfo;
struct ModeEnding;

// The HUD of a battle with its pause and result screens. It lives for the whole run and is set
// up anew for each battle.
class InGameUI : public BattleHud {
public:
    static InGameUI* Instance();

    void releaseRes() override;
    void setPause() override;
    void leaveBattle(int lobbyState);  // releases it: whoever draws returns at once

    // ---- Drawing. Each may release the battle ----
    void drawGamePause();
    void drawGameResult(bool won);  // the screen of the battle's type
    void drawGameHeroModeNextWave();

    // ---- Keys of the pause and of the results ----
    enum PauseChoice { PAUSE_RESUME = 0, PAUSE_GIVE_UP = 1, PAUSE_HOME = 2 };
    // After a defeat the third one leads home.
    enum ResultChoice { CHOICE_RETRY = 0, CHOICE_MAP = 1, CHOICE_NEXT_STAGE = 2, CHOICE_HOME = 3 };
    enum ResultKey { KEY_RETRY = 2, KEY_NEXT_STAGE = 3, KEY_HOME = 4, KEY_MAP = 8 };  // frames of "result"
    void doButtonPause(int choice);
    void doButtonRetry(int choice);
    void doButtonNext(int choice);
    void doButtonAutoCancelPopup();
    void doButtonAutoCancel();
    void doButtonHeroBattleStop();
    void doButtonHeroModeSelectBuff(int card);
    void doCampBattleResultFinish();
    enum FloorChoice { FLOOR_LEAVE = 0, FLOOR_GO_ON = 1 };
    void doButtonInfinityBattleNext(int choice);

    // ---- Continuations. Most take the result screen to its next step, its subState ----
    void doNetGameWonOK();  // of a defeat as well
    void doNetRetryOK();
    void doNetPauseOk(int choice);
    void doShowRewardPopup();
    void doNextGetRewardPopup();
    void doPostGameWonDialogue();
    void doNetGameInfinityBattleLoseOk();
    void doNetInfinityBattleNextOk(int choice);
    void doNetSendHeroBattleEnd();  // these three are sent again after a refusal
    void doNetSendHeroBattleStop();
    void doNetSendHeroBattleContinue();
    void doNetHeroBattleEndOk();
    void doNetHeroBattleStopOk();
    void doNetHeroBattleContinueOk();
    void doNetHeroModeEndOk();
    // The server has refused the battle's end: back to where it was started.
    void doNetFailStageBattle();
    void doNetFailGuildBossBattle();
    void doNetFailWorldBossBattle();
    void doNetFailBossDungeonBattle();
    void doNetFailCampBattle();
    void doNetFailWarigariBattleWon();

    bool wonFlag = false;

private:
    InGameUI() = default;
    void resetForBattle() override;

    void giveUp();  // in the pause

    // ---- What all result screens share ----
    // Of the canvas's twenty. Those of stars, replies and rewards are three each.
    enum ResultTicker {
        TICKER_TITLE = 0,
        TICKER_STARS = 1,  // or the parts around a defeat's title
        TICKER_REWARDS_OPEN = 5,
        TICKER_REPLY = 10,
        TICKER_TAP_LINE = 13,
        TICKER_AFTER_REWARDS = 15,
        TICKER_BANNER = 18,
        TICKER_BACKGROUND = 19,
    };
    enum DefeatLayout { DEFEAT_FULL, DEFEAT_CENTRED, DEFEAT_SHORT };
    using CountUp = std::pair<float, float>;  // the number, and how far it has counted

    static void holdMotion(Player& unit, int motion);  // for good
    void startSlowEnding(float seconds = 1.5f);
    void resumeRealTime();
    void loadResultArt(const char* title);
    void playOnce(int firstTicker, int count);
    int countUp(CountUp& number, float target);  // within a second
    bool isResultTapped();                       // on its first button, which has no action
    Vec2 keyPlace(int index, size_t count, float spacing, float belowCentre) const;  // in a centred row
    // These release the battle: whoever draws returns at once.
    void leaveForModeScreen();
    void leaveForStageMap();

    void setUpVictory();
    void startVictoryDisplay();
    Vec2 procStarBounce();  // sets the size of the next draws, and returns their place
    void drawVictoryBackground();
    void drawVictoryBanner(Vec2 place);
    bool drawStars(Vec2 place);          // true once all have landed
    bool drawTapToContinue(Vec2 place);  // true when it was tapped
    void drawResultAccountInfo();
    void drawDeckPlayer(bool showLevel, bool showGauge);

    void setUpDefeat();
    bool drawDefeatTitle(DefeatLayout layout);  // true at its end
    void drawDefeat(DefeatLayout layout);
    bool drawDefeatHeadline(DefeatLayout layout, int row);
    bool drawDefeatTap();  // true when it was tapped

    // ---- A stage's end ----
    enum StageWonStep {
        WON_BEGINS = 0,
        WON_SLOWS = 1,
        WON_AWAITS_REPLY = 2,
        WON_CONFIRMED = 3,
        WON_LOADS = 4,
        WON_APPEARS = 5,
        WON_SHOWS = 6,
        WON_REWARDS = 7,
        WON_ACCOUNT_RISES = 8,
        WON_CHOICES = 9,
        WON_CHOSEN = 10,
        WON_DIALOGUE = 9999,
        WON_TUTORIAL_SLOWS = 99999,
        WON_TUTORIAL_ENDS = 100000,
    };

    void drawGameStageBattleWon();
    void procStageWon();
    void reportVictory();
    void startWonDialogue();
    void drawStageNumbers(Vec2 place);
    void drawStageVictory();
    void drawVictoryChoices();
    void leaveWonStage();
    void goToNextStage();
    void drawGameStageBattleLose();
    void drawDefeatChoices();
    void leaveLostStage();
    void drawResultKeys(std::span<const ResultKey> keys, float spacing, bool active);
    void sendStageEnd(bool won, const std::array<bool, 3>& missions);
    void reportStageEnd(bool won, const std::array<bool, 3>& missions);  // with the screen's continuations
    static SubChapterInfo* foughtStage();  // after a first victory it isn't the current one
    bool leaveIfLobbyWaits();              // with a new chapter or a tutorial
    void reloadStage();

    // ---- The hero battle: between two waves, and the end of the run ----
    void celebrateWave();
    void reportWave();
    void openWavePopup();
    void drawWavePopup();
    void stopRun();
    void setUpNextWave();
    void drawGameHeroModeWon();
    void setUpRunResult();
    void setUpRunDefeat();
    void drawRunResult();

    // ---- The end of a floor of the infinity mode ----
    void drawGameInfinityBattleWon();
    void procFloorWon();
    void climbFloor();
    void drawFloorKeys(bool active);
    void leaveWonFloor();
    void drawInfinityNextStageInfo();
    void drawFloorRewards();
    void drawSurvivors();
    void drawGameInfinityBattleLose();
    static int enemyLifePercent();
    static void reportFloor(bool won, int enemyLife, std::function<void()> accepted,
                            std::function<void()> refused);

    // ---- The end of a battle against a boss, in a dungeon, at a camp or in Warigari ----
    void drawGameModeWon(const ModeEnding& ending);
    void drawGameModeLose(const ModeEnding& ending);
    bool procModeEnd(const ModeEnding& ending);
    void strikePoses(const ModeEnding& ending);
    void reportModeEnd(const ModeEnding& ending);
    void drawModeNumbers(const ModeEnding& ending, Vec2 place);
    bool drawModeVictory(const ModeEnding& ending);  // true when it was tapped
    void closeModeVictory(const ModeEnding& ending);

    std::array<std::string, 3> pauseMissions;
    KSAnimationInfo* resultAni = nullptr;       // the keys
    KSAnimationInfo* resultTitleAni = nullptr;  // of the victory or the defeat
    CountUp countUp0;
    CountUp countUp1;
    float starBounceScale = 1;
    int enemyLifeAtDefeat = 0;  // percent
    std::array<KSTicker, 6> deckIconTicker;
    std::optional<std::array<int, 3>> starsBefore;  // the stage's, until the server confirms a victory
};
