#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/Game/Battle/Hud/GameUiRows.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"

class BuffInfo;
class Player;
class PlayerInfo;
class SkillInfo;

// The buttons and gauges over a battle, set up anew for each. It is the base of class InGameUI,
// which adds the pause and the result screens.
class BattleHud : public KSUICanvas {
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
        int price() const { return static_cast<int>(cost); }  // whole, as it is shown and paid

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

    // ---- For each battle ----
    using KSUICanvas::init;
    void init(int type);  // before there are a map and units
    void loadRes();
    virtual void releaseRes();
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
    void renewFooterUI();  // where it is there, it comes in anew, with the leader's skills
    void showHeroComboGaugeEffect();
    void setHeroSkillEffect();
    void startSlowMotion();     // for a second
    void breakOffSlowMotion();  // that one and the cut-in
    void setAutoHero();         // switches it on or off
    virtual void setPause() = 0;

    // ---- Drawing ----
    void drawMessage();
    void drawGameUI();  // also counts the cooldowns down, and deploys in automatic play

    // ---- Touches and keys ----
    void touchPressButton(float x, float y, int touchId);
    void touchMoveEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchPressArmyButton(int slot);  // 0 to 5
    void touchPressSkillButton(int id);
    void walkHero(bool back);
    void stopHero();  // the finger or the key has let go: he stands, or goes on by himself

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

protected:
    static constexpr int deckSlots = 5;

    BattleHud() = default;
    virtual void resetForBattle();

    float artScaled(float length) const;  // as its sets are loaded
    KSAnimationInfo* loadArt(const char* name);
    static const Player* findLivingUnit(int id);  // on the player's side

    // From "game_ui".
    void drawFrame(Vec2 place, int row, int frame) {
        graphics->drawAniOneFrame(gameUiAni, place, row, frame, nullptr);
    }
    void drawObject(Vec2 place, int row, int frame, int object);
    Vec2 objectPlace(Vec2 origin, int row, int frame, int object) const;
    void drawPenalty(const BuffInfo& penalty, int place, Vec2 origin);  // at one of three places

    // From "hero_ui".
    void drawModeFrame(Vec2 place, int row, int frame);
    void drawModeBar(Vec2 place, int row, int areaFrame, int barFrame, float share);

    float headerTargetY = 0;

private:
    enum HudTicker {
        TICKER_LOW_TIME = 0,
        TICKER_PAUSE_BUTTON = 9,
        TICKER_AUTO_ARMY = 10,
        TICKER_REPEAT = 12
    };
    enum MessagePhase { MESSAGE_FADES_IN = 0, MESSAGE_HOLDS = 1, MESSAGE_FADES_OUT = 2 };
    enum SlotFrame { SLOT_COOLING = 0, SLOT_READY = 1, SLOT_AT_LIMIT = 2, SLOT_EMPTY = 3 };
    static constexpr size_t maxMessages = 10;

    // ---- Set-up ----
    bool hasModeHud() const;  // one of its own, without deploy buttons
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

    // ---- The modes with a HUD of their own: first what they share ----
    void drawLargeNumber(Vec2 place, int value, float size, int align);
    void drawModeClock(float x);
    void drawPauseAndSpeed(float speedOffset = 0);
    Vec2 drawMemberPanel(int index, float life);  // returns the place of his icon
    static void drawMainHeroGauge();
    static float easeLife(Player& unit);  // its gauge, moved on by a frame: 0 to 1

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

    static constexpr int noFinger = -1;
    int steeringFinger = noFinger;  // the last that came down on the field

    std::array<KSTicker, 13> hudTicker;
    float footerY = 0;
    float footerTargetY = 0;
    float worldBossRankX = 0;  // the ranking slides in from the right
    std::string stageLabel;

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
};
