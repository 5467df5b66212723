#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSBUTTON.h"
#include "engine/ui/KSUICanvas.h"

// The window in which the player chooses how many cells that fit any unit go towards the next
// evolution of the lobby's selected one. Confirming only tells the choice: the server knows
// no such exchange.
class LobbyUniversalCell : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNIVERSAL_CELL;

    LobbyUniversalCell();
    void init() override;
    void paint() override;

    void doExchangeAdd(int cells);
    void doSendExchange() { doNetExchangeOk(); }
    void doButtonHide() { hidePopup(-1, true); }

private:
    struct tagGAUGE {
        float shown = 0;  // pieces of the material
    };

    void takeTarget();
    void checkExchangeButtonsWork();
    void doNetExchangeOk();
    void drawWindow();
    void drawProgress();
    void drawCellGauge(tagGAUGE& gauge, int value);
    void drawKey(int frame, bool active, ButtonAction action);

    // The material of the evolution; all 0 when there is none.
    int targetItem = 0;
    int required = 0;
    int held = 0;
    int evolution = 0;
    int titleText = 0;

    int cellsOwned = 0;
    int chosen = 0;
    int shownAmount = 0;  // counts up to the chosen cells
    bool canConfirm = false;
    bool canAddOne = false;
    bool canAddTen = false;
    tagGAUGE heldGauge;
    tagGAUGE previewGauge;
};
