#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Heroes/LobbyRoster.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSBUTTON.h"

// The screen of the heroes: their gear, levels, skills and costumes. The screen of the units
// borrows its power values, its detail panel, its popups and its skill rows.
class LobbyHeroManager : public LobbyRoster {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HEROES;

    enum Tab {
        TAB_GEAR = 0,
        TAB_LEVELUP = 1,
        TAB_SKILLS = 2,
        TAB_COSTUMES = 3,
        TAB_SUMMON = 4,  // from here on of a hero who isn't owned
        TAB_LOCKED_SKILLS = 5,
        TAB_LOCKED_COSTUMES = 6,
    };
    enum State {
        STATE_NORMAL = 0,
        STATE_SUMMON = 1,
        STATE_GEAR_UPGRADE = 6,
        STATE_INVEN_EXTEND = 7,
        STATE_ARRANGE = 8,
        STATE_LEVELUP_INFO = 10,
    };
    enum Popup {
        POPUP_NONE = 0,
        POPUP_GEAR_UPGRADE = 1,  // on the gear tab
        POPUP_COSTUME = 1,       // on the costume tabs
        POPUP_COSTUME_GEAR = 2,
    };

    LobbyHeroManager();

    void init() override;
    void paint() override;
    void forgetRecords() override;

    void setHeroInfo(PlayerInfo* hero) { showRecord(hero); }
    void headerBackButton();

    // ---- Power, now and a level higher ----
    void setTotalPower(const PlayerInfo* record);

    PlayerInfo previewRecord;
    int currentPower = 0;
    int nextPower = 0;

    // ---- All stats of a record, alone or beside those of its next level ----
    void doButtonShowHeroDetailInfo(const PlayerInfo* record);
    void doButtonHideHeroDetailInfo() { detailShown = false; }
    void drawHeroDetailInfo(const PlayerInfo* record, bool enabled);
    void setHeroLevelupInfo(const PlayerInfo* record);
    void drawHeroLevelupInfo(const PlayerInfo* now, const PlayerInfo* next, bool enabled);
    void doButtonHideLevelupInfo();

    bool detailShown = false;

    // ---- The popup that tells how a stat has changed ----
    void doShowUpgradeStatInfo(int value, int delta);  // the power
    void doShowGearLevelUpStatInfo(int type, int value, int delta);
    void drawUpgradeStatInfo();
    static std::string getBuffTypeAddValue(int type, int value);

    // ---- Gear ----
    ItemInfo* selectedGear = nullptr;
    ItemInfo* comparedGear = nullptr;
    int enchantResult = 0;  // levels that the gear has gained, 0 when it failed
    bool gearInfoShown = false;
    bool comparedGearShown = false;
    bool sellMode = false;

    void openGearTab() {}  // no upgrade, nothing selected, and the list of all kinds
    void forgetGear() {}   // every pointer to gear, and the list
    void drawGear(bool /*enabled*/) {}
    void drawGearInfo(ItemInfo* /*gear*/, bool /*mainPanel*/, bool /*enabled*/) {}
    void drawGearSell() {}
    void drawDoGearUpgrade() {}  // the animation of the upgrade's kind
    void drawGearInvenExtend() {}
    void drawArrange(bool /*enabled*/) {}
    void doButtonHeroGear(int /*slot*/) {}
    void doButtonCloseGearUpgrade() {}
    void doButtonSelectedGearSell() {}
    void doShowGearInvenExtend() {}

    // ---- Skills, costumes and summoning ----
    SkillInfo* levelledSkill = nullptr;  // of the last request
    bool costumeInfoShown = false;

    void setScrollForSkill() {}
    void clearSkillEffect() {}  // the burst's flag and its ticker
    void setScrollForCostume() {}
    void setSummonHeroInfo() {}
    void forgetSkillsAndCostumes() {}  // every pointer into the account
    void drawSkill(bool /*enabled*/) {}
    void drawCostume(bool /*enabled*/) {}
    void drawGearSetInfo() {}
    void drawSummon(bool /*enabled*/) {}
    void drawUnlock() {}
    void doButtonCloseGearSetInfo() {}

private:
    // ---- Frame ----
    void fillList() override;
    void setSelectedInfo() override;
    void leaveTab() override;
    void enterTab() override;

    // ---- Info panel ----
    void startEquipEffect(int slot);  // a burst on that gear slot
};
