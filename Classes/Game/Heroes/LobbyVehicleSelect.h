#pragma once

#include "Classes/Game/Heroes/LobbySingleSelect.h"

// The choice of the campaign's vehicle, and the way to the base's management, where vehicles are
// upgraded. Only the phone keeps the choice: no request carries it.
class LobbyVehicleSelect : public LobbySingleSelect {
public:
    static constexpr eLobbyState lobbyState = LOBBY_VEHICLE_SELECT;

    LobbyVehicleSelect();
    void init() override;
    // After init, for a player who comes back. The vehicle that he has seen last goes before the entry.
    void resume(const PlayerInfo* lastSeen, int entry, float listPosition);

    void doButtonList(int entry) override;
    void doButtonEquip();  // puts the selected vehicle into the deck, or takes it out
    void doButtonPrev() { leaveForLobby(); }
    void doButtonMoveCommandCenter() { leave(TO_COMMANDER); }

private:
    void setScorll() override;
    void setSlotUnitInfo();
    PlayerInfo* entryAt(int entry) const override;
    const PlayerInfo* chosen() const override;

    void drawKeys(Vec2 pos, bool active) override;
    void drawEntryTexts(int entry, const PlayerInfo& vehicle, Vec2 pos) override;
    std::string title() const override;

    void doButtonBack() override { doButtonPrev(); }
    void move(Destination) override { moveCommandCenter(); }
    void moveCommandCenter();
};
