#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Game/Battle/Hud/GameUiRows.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"

class BuffInfo;
class Player;
class PlayerInfo;
class SkillInfo;
class SubChapterInfo;
struct ModeEnding;

// The buttons and gauges over a battle, with its pause and result screens. It lives for the
// whole run and is set up anew for each battle.
class InGameUI : public KSUICanvas {
public:
    // The ids of its fixed button rectangles.
    enum Button {
        BUTTON_DEPLOY = 0,  // five members of the deck
        BUTTON_LEADER = 5,  // where only the army fights
        BUTTON_SPECIAL = 6,
        BUTTON_SKILL = 7,  // three
        BUTTON_VEHICLE = 10,
        BUTTON_AUTO_ARMY = 11,
        BUTTON_AUTO_HERO = 12,
        BUTTON_PAUSE = 13,
        BUTTON_SPEED = 14,
        BUTTON_NEW_ZOMBIE = 15,
        BUTTON_TIP = 16,
    };

    struct tagUIBUTTONINFO {
        void reset();
        bool isCooling() const { return cooldownLeft > 0; }
        bool isAtLimit() const { return count >= limit; }

        int id = -1;  // of what it calls
        int face = 0;
        float cooldown = 0;  // seconds
        float cooldownLeft = 0;
        float cost = 0;  // of the storage
        int count = 0;   // units on the field
        int limit = 0;
        bool readyFxShown = false;
        bool singleUse = false;  // its cooldown stands while the unit is out
        KSTicker ticker;
    };

    // One member of the team, in hero battles and against the world boss.
    struct tagHEROINFOPANELINFO {
        Player* hero = nullptr;
        Vec2 pos;  // against the world boss
    };

    static InGameUI* Instance();

    // ---- For each battle ----
    using KSUICanvas::init;
    void init(int type);  // before there are a map and units
    void loadRes();
    void releaseRes();
    void setStorage(float maximum);  // starts empty
    void setSpecialButton(const PlayerInfo& artillery);
    void lendUnit(int slot, int id);  // a deploy button gets one of these, ready and next to free

    // ---- Units ----
    void setNormalModeHeroInfo(Player* hero, bool reset);  // reset: with full HP and cooldowns
    void setHeroModeHeroInfo(int panel, Player* hero);
    void setWorldBossModeHeroInfo(int panel, Player* unit);
    // For a unit that the battle itself brought: 0 to 4.
    void setDeployed(int slot) { deployButton[slot].count = 1; }
    void setUndeployed(int unitId);   // one of the player's has left the field
    void forget(const Player* unit);  // any that leaves it

    // ---- What the battle tells it ----
    void addStorage(int amount);
    void setMessage(int type, const std::string& text);  // of a sub-mission's kind
    void resetMessage();
    void showHeaderUI();
    void hideHeaderUI();
    void showFooterUI();
    void hideFooterUI();
    void showHeroComboGaugeEffect();
    void setHeroSkillEffect();
    void startSlowMotion();     // for a second
    void breakOffSlowMotion();  // that one and the cut-in
    void setAutoHero();         // switches it on or off
    void setPause();
    void leaveBattle(int lobbyState);  // releases it: whoever draws returns at once

    // ---- Drawing. Those of the pause and of the results may release the battle ----
    void drawMessage();
    void drawGameUI();  // also counts the cooldowns down, and deploys in automatic play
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

    // ---- Touches and keys ----
    void touchPressButton(float x, float y, int touchId);
    void touchMoveEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchPressArmyButton(int slot);  // 0 to 5
    void touchPressSkillButton(int id);
    void stopHero();  // the finger or the key has let go

    KSAnimationInfo* gameUiAni = nullptr;
    KSAnimationInfo* heroUiAni = nullptr;
    KSAnimationInfo* newZombieAni = nullptr;
    KSTicker newZombieTicker;
    const _HitRectF* miniMapRect = nullptr;
    float headerY = 0;  // the top bar slides in and out

    Player* mainHero = nullptr;
    int battleType = 0;  // eBattleType
    int speedLevel = 0;  // 0 to 2
    bool autoArmy = false;
    bool autoHero = false;
    bool wonFlag = false;
    bool vehicleReady = false;  // the hero rides
    int stunTaps = 0;
    int bossGaugeCount = 0;     // panels of protected units in this frame
    Vec2 worldBossDamageShown;  // the number, and how far it has counted up

    float storage = 0;  // pays for what is deployed
    float storageShown = 0;
    float storageMax = 0;

    std::array<tagUIBUTTONINFO, 6> deployButton;
    tagUIBUTTONINFO specialButton;
    std::array<tagUIBUTTONINFO, 3> skillButton;
    std::array<tagHEROINFOPANELINFO, 6> heroPanel;

private:
    enum HudTicker {
        TICKER_LOW_TIME = 0,
        TICKER_PAUSE_BUTTON = 9,
        TICKER_AUTO_ARMY = 10,
        TICKER_REPEAT = 12
    };
    enum MessagePhase { MESSAGE_FADES_IN = 0, MESSAGE_HOLDS = 1, MESSAGE_FADES_OUT = 2 };
    enum SlotFrame { SLOT_COOLING = 0, SLOT_READY = 1, SLOT_AT_LIMIT = 2, SLOT_EMPTY = 3 };
    static constexpr int deckSlots = 5;
    static constexpr size_t maxMessages = 10;

    InGameUI() = default;

    // ---- Set-up ----
    bool hasModeHud() const;              // one of its own, without deploy buttons
    float artScaled(float length) const;  // as its sets are loaded
    KSAnimationInfo* loadArt(const char* name);
    void resetForBattle();
    void placeButtons();
    void placeButton(int id, int row, Vec2 origin);  // at object 0 of the row, as large as its area
    void placeButtonAtArea(int id, int row, int frame, int area, Vec2 origin);
    void placeDeployButton(int id);
    void setDeployButtons();
    void fillButton(tagUIBUTTONINFO& button, const PlayerInfo& record);
    void setSkillButtons();
    static const PlayerInfo* deployRecord(int slot);
    static float buildingFactor(int building);  // 1 while the player lacks it
    Vec2 deployPlace(int id, float barOffset) const;
    Vec2 skillPlace(int skill, float barOffset) const;
    SkillInfo* heroSkill(int skill) const;

    // ---- Top bar ----
    void drawNormalGameUI();
    void setCampNames();
    void drawHeroStatus();
    void drawTimer();
    void drawBaseGauge();
    void drawBaseAlarm(Player& base);
    void drawSwitches();
    void drawOpponentSlots();
    void drawNewZombieAndTipButton();
    void drawVehicleButton();

    // ---- Bottom bar ----
    void drawStorage();
    void drawDeployButtons();
    void drawSlotBack(int slot, Vec2 place);
    void drawSlotGlow(int slot, Vec2 place);
    void drawSlotFace(int slot, Vec2 place);
    void drawSlotFill(int slot, Vec2 place);
    void drawSlotFilledFace(int slot, Vec2 place);
    void drawSlotPlates(int slot, Vec2 place);
    void drawSlotNumbers(int slot, Vec2 place);
    void procDeployCooldown(int slot, Vec2 place);
    void clipToCooldown(Vec2 place, float left, float cooldown);
    void drawSpecialButton();
    void drawHeroSkillUI();
    void drawSkillFace(int index, SkillInfo& skill, Vec2 place);
    void drawSkillCooldown(int index, SkillInfo& skill, Vec2 place);
    void drawSkillRim(int index, SkillInfo& skill, Vec2 place);
    void drawHeroComboGauge(Vec2 place);
    void drawComboFill(const Player& hero, Vec2 place);

    // ---- The modes with a HUD of their own: first what they share, from "hero_ui" ----
    void drawModeFrame(Vec2 place, int row, int frame);
    void drawModeBar(Vec2 place, int row, int areaFrame, int barFrame, float share);
    void drawLargeNumber(Vec2 place, int value, float size, int align);
    void drawModeClock(float x);
    void drawPauseAndSpeed(float speedOffset = 0);
    Vec2 drawMemberPanel(int index, float life);  // returns the place of his icon
    static void drawMainHeroGauge();
    static float easeLife(Player& unit);          // its gauge, moved on by a frame: 0 to 1
    static const Player* findLivingUnit(int id);  // on the player's side

    void drawHeroModeGameUI();
    void drawRunNumbers();
    void drawPlayedCards();
    void drawOpponentTeam();

    void drawWarigariModeGameUI();
    void drawWaveMark(int index, Vec2 place);
    void drawCollectedGold();
    void drawEmptyDeployBar();

    void drawInfinityModeGameUI();
    void drawPenalties();
    void drawPenalty(const BuffInfo& penalty, int place, Vec2 origin);  // at one of three places
    void drawFloorProgress();

    void drawWorldBossModeGameUI();
    void drawDamageCounter();
    void drawWorldBossPanel(Player& unit, Vec2 place);
    void drawWorldBossRanking();

    void drawGuildBossBattleGameUI();
    void drawGuildBossBattlePlayerUI(PlayerInfo* record, Vec2 pos, float size, int slot);

    // ---- Messages ----
    void procMessage();
    void procSlowMotion();
    void drawHeroSkillEffectUpLayer();

    // ---- Pieces ----
    void drawPortrait(Vec2 place, int face, bool grey);
    void drawCooldownPie(Vec2 place, float left, float cooldown);
    void drawCostNumber(Vec2 place, int value, int align);
    void flash(int row, Vec2 place);
    void flashOnce(tagUIBUTTONINFO& button, int row, Vec2 place);  // for each cooldown
    void drawFrame(Vec2 place, int row, int frame) {
        graphics->drawAniOneFrame(gameUiAni, place, row, frame, nullptr);
    }
    void drawObject(Vec2 place, int row, int frame, int object);
    Vec2 objectPlace(Vec2 origin, int row, int frame, int object) const;

    // ---- Buttons ----
    bool pressButton(int id);  // false when the press goes on to what lies below
    bool takesPress(int id) const;
    Player* spawn(int slot);
    void strengthen(Player& unit);
    void passCursor(int slot);  // of automatic deployment, on from this slot
    void pressSpecial();
    void pressVehicle();
    void pressAutoArmy();
    void pressAutoHero();
    void pressSpeed();
    void tapField(Vec2 place);
    void startDrag(float x);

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
    void leaveForStageMap();

    // ---- The hero battle: between two waves, and the end of the run ----
    void celebrateWave();
    void reportWave();
    void openWavePopup();
    void drawWavePopup();
    void stopRun();
    void setUpNextWave();
    void drawGameHeroModeWon();
    void setUpRunResult();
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

    // ---- The other ends ----
    void giveUp();

    // ---- The end of a battle against a boss, in a dungeon, at a camp or in Warigari ----
    void drawGameModeWon(const ModeEnding& ending);
    void drawGameModeLose(const ModeEnding& ending);
    bool procModeEnd(const ModeEnding& ending);
    void strikePoses(const ModeEnding& ending);
    void reportModeEnd(const ModeEnding& ending);
    void drawModeNumbers(const ModeEnding& ending, Vec2 place);
    bool drawModeVictory(const ModeEnding& ending);  // true when it was tapped
    void closeModeVictory(const ModeEnding& ending);

    std::array<KSTicker, 13> hudTicker;
    float headerTargetY = 0;
    float footerY = 0;
    float footerTargetY = 0;
    float worldBossRankX = 0;  // the ranking slides in from the right
    std::string stageLabel;
    std::array<std::string, 3> pauseMissions;

    bool baseAlarmArmed = false;
    KSTicker baseAlarmTicker;
    bool slowMotionOn = false;
    float slowMotionTimer = 0;  // real seconds

    int deploySlotCount = deckSlots;
    int nextAutoSlot = 0;
    KSTicker autoCursorTicker;
    KSTicker campCursorTicker;
    int lastSkillButton = -1;
    tagUIBUTTONINFO vehicleButton;
    bool vehicleUsed = false;
    Vec2 tipPlace;
    KSTicker tipTicker;

    KSTicker stunTicker;
    bool comboFxOn = false;
    KSTicker comboFxTicker;
    bool cutInOn = false;
    KSTicker cutInTicker1;
    KSTicker cutInTicker2;

    struct MissionMessage {
        int type = 0;
        std::string text;
    };
    std::vector<MissionMessage> messageSlot;  // the first one shows
    MessagePhase messagePhase = MESSAGE_FADES_IN;
    float messageTimer = 0;

    KSAnimationInfo* resultAni = nullptr;       // the keys
    KSAnimationInfo* resultTitleAni = nullptr;  // of the victory or the defeat
    CountUp countUp0;
    CountUp countUp1;
    float starBounceScale = 1;
    int enemyLifeAtDefeat = 0;  // percent
    std::array<KSTicker, 6> deckIconTicker;
    std::optional<std::array<int, 3>> starsBefore;  // the stage's, until the server confirms a victory
};
