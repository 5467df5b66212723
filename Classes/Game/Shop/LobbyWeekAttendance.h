#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/KSUICanvas.h"

// The days of the daily present in a row, only to look at: they are taken on the event screen.
// Without such a present it closes at once.
class LobbyWeekAttendance : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WEEK_ATTENDANCE;

    void init() override;
    void release() override;
    void paint() override;
    void doButtonHide();

private:
    void setScroll();
    void drawPanel();
    void drawDays();

    int eventRow = 0;  // of the present's own art
    KSGraphics::DragArea dragAreaBeneath;
};
