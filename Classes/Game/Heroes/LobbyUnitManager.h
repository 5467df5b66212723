#pragma once

#include <array>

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

    void setUnitInfo(PlayerInfo* unit) { showRecord(unit); }
    void doButtonUnitList(int entry) { selectEntry(entry); }
    void drawBox();  // for the materials

    // The selected unit as it is, and with its next enchantment or evolution.
    PlayerInfo before;
    PlayerInfo after;

    // ---- Enchant, evolution, unlocking and skills ----
    void setScrollForSkill();
    void drawSkill(bool enabled);

    void setEnchantUnitInfo();
    void drawEnchant(bool enabled);
    void doButtonEnChant();
    void drawEnchantUpResult();
    void doButtonEnchantResult();

    // For a unit that isn't owned these three are about unlocking it.
    void setEvolutionUnitInfo();
    void drawEvolution(bool enabled);
    void doButtonEvolution();
    void doButtonGoItemEvolutionShop();
    void drawEvolutionResult();
    void doButtonEvolutionResult();
    void drawUnlock();
    static const UpgradeItem* firstEvolutionMaterial(const PlayerInfo& record);  // not gold; null for none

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

    // ---- Enchant, evolution and unlocking ----
    void copySelectedUnit();
    void drawComparison();
    void drawAtMost(int keyRow, int keyFrame);
    void drawEnchantCosts(bool enabled);
    void drawUnlockTab(bool enabled);
    void drawPieces(const UpgradeItem& pieces, int gaugeFrame, bool enabled);
    void drawUpgradeKey(int row, int frame, bool affordable, bool enabled,
                        void (LobbyUnitManager::*action)());
    bool selectUpgradedUnit();
    void doNetEnChantOk();
    void doNetEvolutionOk();
    void doNetUnitOpenOk();

    int upgradedCode = 0;  // of the last request
    KSTicker arrowTicker;

    // ---- Their results ----
    void showEnchantResult(bool gradeRose);
    void showEvolutionResult();
    void showResultPopup();
    bool drawResultStep(int effectRow, bool isLast, void (LobbyUnitManager::*action)());

    KSTicker resultTicker;
    KSTicker figureTicker;
    std::array<KSTicker, 7> starTickers;
};
