#pragma once

#include <array>
#include <string>
#include <vector>

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

class LobbyStageSelect;
class PlayerInfo;
class SubChapterInfo;
class UserDataManager;

// Where the pre-battle screen is going, once stateTimer has run out.
enum eModeSelectState {
    MODE_SELECT_IDLE = 0,
    MODE_SELECT_TO_DECK = 1,
    MODE_SELECT_LEAVING = 2,  // for the map or another stage
    MODE_SELECT_TO_VEHICLE = 3,
    MODE_SELECT_TO_BATTLE = 4,
};

// The last look at stage and deck before a battle, on two panels over the chapter's map. It
// is the campaign's way into the battle: it checks what that needs and asks the server, also
// by itself after a countdown.
class LobbyModeSelect : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_MODE_SELECT;

    LobbyModeSelect();
    ~LobbyModeSelect() override;
    void init() override;
    void setState(int) override {}
    void paint() override;

    // ---- Into the battle ----
    void doButtonGameStart();
    void doButtonGameAutoStart();
    void doButtonAutoCancelPopup();

    // ---- Elsewhere ----
    void doButtonSetArmy();
    void doButtonSetVehicle();
    void doButtonHeaderBack();
    void doButtonPrevStage();
    void doButtonNextStage();

    std::vector<int> previewItems;  // the codes of the first rewards that the stage may give

private:
    static LobbyStageSelect& map();

    // ---- Opening and leaving ----
    void setModeMissionString();
    void setPreviewItems();
    void showCenterMenu();
    void hideCenterMenu();
    void leave(eModeSelectState way);
    void changeStage(int step);
    void procSubState();

    // ---- The panels ----
    struct Panel {
        float x = 0;
        float target = 0;
    };
    Vec2 slide(Panel& panel);
    void drawStage(Vec2 pos);
    void drawBanner(Vec2 pos);
    void drawDeck(Vec2 pos);
    void drawFighter(PlayerInfo* record, Vec2 pos, float size);
    void drawButtons(Vec2 pos, bool active);
    void drawPreviewItems(Vec2 pos, bool active);
    void drawStageButtons(Vec2 pos, bool active);
    void drawVehicleButton(Vec2 pos, bool active);
    bool ownsVehicle() const;
    void drawPanelButton(int frame, Vec2 pos, void (LobbyModeSelect::*action)(), bool active);

    // ---- Starting: a check that fails tells the player why ----
    bool checkStamina();
    bool checkPlayCount();
    bool checkDeck();
    void doButtonResetPlayCount();
    void doButtonAutoCancel();
    void doButtonCacelStart() { doButtonAutoCancel(); }
    void doNetUpdateDeckOK();
    void doNetGameStartOK();
    void procAutoRepeat();
    void enterBattle();

    UserDataManager* const account;
    const SubChapterInfo* shownStage = nullptr;  // still the former one while the panels leave for another
    Panel leftPanel;
    Panel rightPanel;
    float slideSpeed = 0;       // parts of the way, a second
    bool changesStage = false;  // it opens again when the panels have left

    std::array<std::string, 7> stageTexts;  // in the order of their objects
};
