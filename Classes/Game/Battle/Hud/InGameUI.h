#pragma once

#include <array>
#include <string>

#include "Classes/Game/Battle/Hud/GameUiRows.h"
#include "Classes/Game/Lobby/LobbyMessages.h"
#include "engine/ui/KSUICanvas.h"

class Player;
class PlayerInfo;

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

        int id = -1;  // of what it calls
        int face = 0;
        float cooldown = 0;  // seconds
        float cooldownLeft = 0;
        float cost = 0;  // of the storage
        int count = 0;   // units on the field
        int limit = 0;
        bool readyFxShown = false;
        bool singleUse = false;  // its cooldown stands while the unit is out
        Vec2 pos;                // on a hero's panel
        KSTicker ticker;
    };

    // One member of the team, in hero battles and against the world boss.
    struct tagHEROINFOPANELINFO {
        void reset();

        Player* hero = nullptr;
        Vec2 pos;
        std::array<tagUIBUTTONINFO, 3> button;  // his skills
        KSTicker ticker;
        bool shown = false;
        bool bound = false;
        bool autoSkill = false;
    };

    static InGameUI* Instance();

    // ---- For each battle ----
    using KSUICanvas::init;
    void init(int type);  // before there are a map and units
    void loadRes();
    void releaseRes();
    void setStorage(float maximum);  // starts empty
    void setSpecialButton(const PlayerInfo& artillery);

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
    void startSlowMotion();  // for a second
    void setAutoHero();      // switches it on or off
    void setPause();

    // ---- Drawing. Those of the pause and of the results may release the battle ----
    void drawMessage();
    void drawGameUI();
    void drawGamePause();
    void drawGameResult(bool won);  // the screen of the battle's type
    void drawGameHeroModeNextWave();

    // ---- Touches and keys ----
    void touchPressButton(float x, float y, int touchId);
    void touchPressArmyButton(int slot);  // 0 to 5
    void touchPressSkillButton(int id);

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
    InGameUI() = default;

    float headerTargetY = 0;
    float footerY = 0;
    float footerTargetY = 0;
};
