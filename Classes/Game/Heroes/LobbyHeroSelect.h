#pragma once

#include <vector>

#include "Classes/Game/Heroes/LobbySingleSelect.h"

// The choice of a deck's leader among the owned heroes: for the campaign, the boss dungeon, the
// camp battle and Warigari. In any other mode it only shows them.
class LobbyHeroSelect : public LobbySingleSelect {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HERO_SELECT;

    LobbyHeroSelect();
    void init() override;

    void doButtonHeroSelect(int entry);
    void doButtonEquip();  // makes the selected hero the leader, or dismisses him
    void doButtonBack() override;
    void doButtonMoveHeroManager() { leave(TO_HEROES); }

    // Grade, level and power on an entry of its list, which the camp's missions have too.
    static void drawRecordTexts(const PlayerInfo& record, Vec2 pos, float& marquee);

private:
    NormalBattleInfo* deck() const;

    // ---- The list ----
    void setScorll() override;
    const PlayerInfo* chosen() const override;
    void doButtonList(int entry) override { doButtonHeroSelect(entry); }

    // ---- The leader ----
    bool checkStorage(const PlayerInfo& hero);  // offers the way to a larger one
    void doButtonRemoveFromUnitSlotAndEquip();

    // ---- Drawing ----
    void drawKeys(Vec2 pos, bool active) override;
    void drawStartKey(Vec2 place, bool active);
    void drawEntryTexts(int entry, const PlayerInfo& hero, Vec2 pos) override;
    std::string title() const override;

    // ---- Leaving ----
    void doButtonHeaderBack() { leaveForLobby(); }
    void doButtonMoveCommandCenter() { leave(TO_COMMANDER); }
    void move(Destination where) override;
    void moveCommandCenter();

    std::vector<float> marquees;  // how far each entry's grade has scrolled
};
