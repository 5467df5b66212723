#pragma once

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Heroes/LobbyRoster.h"
#include "Classes/Game/Lobby/LobbyState.h"

// The screen of the army units: their levels, skills, enchantment and evolution, and the
// unlocking of those that the account doesn't own yet.
class LobbyUnitManager : public LobbyRoster {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNITS;

    enum Tab {
        TAB_LEVELUP = 0,
        TAB_SKILLS = 1,
        TAB_ENCHANT = 2,
        TAB_EVOLUTION = 3,
        TAB_UNLOCK = 4,  // from here on of a unit that isn't owned
        TAB_LOCKED_SKILLS = 5,
    };
    enum State {
        STATE_NORMAL = 0,
        STATE_UNLOCK = 1,
        STATE_ENCHANT_RESULT = 2,
        STATE_EVOLUTION_RESULT = 3,
        STATE_LEVELUP_INFO = 6,
    };

    LobbyUnitManager();

    void init() override;
    void forgetRecords() override;

    void setUnitInfo(PlayerInfo* unit) { showRecord(unit); }
    void doButtonUnitList(int entry) { selectEntry(entry); }
    void drawBox();  // for the materials

    // The selected unit as it is, and with its next enchantment or evolution.
    PlayerInfo before;
    PlayerInfo after;

    // ---- Enchant, evolution, unlocking and skills ----
    void setScrollForSkill() {}
    void setEnchantUnitInfo() {}
    void setEvolutionUnitInfo() {}
    void stopStarTickers() {}  // another unit was selected
    void forgetUpgrades() {}   // every pointer into the account
    void drawSkill(bool /*enabled*/) {}
    void drawEnchant(bool /*enabled*/) {}
    void drawEvolution(bool /*enabled*/) {}  // or the unlocking
    void drawEnchantUpResult() {}
    void drawEvolutionResult() {}
    void drawUnlock() {}

private:
    // ---- Frame ----
    void fillList() override;
    int countAvailable() const override;
    void setSelectedInfo() override;
    void enterTab() override;
    void drawMain(bool enabled) override;
    void drawTab(bool enabled);
    void drawUnitInfo(bool enabled);
    void drawState() override;
    void procGuideQuestMove() override;
};
