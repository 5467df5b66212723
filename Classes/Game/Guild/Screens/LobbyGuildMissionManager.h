#pragma once

#include <vector>

#include "Classes/Game/Guild/Screens/GuildTaskScreen.h"

// The guild's missions beside the player's army. He selects a mission, picks units until their
// power fills it, and sends them off. The picks belong to the screen until the server has them.
class LobbyGuildMissionManager : public GuildTaskScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_MISSION;

    LobbyGuildMissionManager();
    void init() override;
    void setState(int newState) override;
    void drawMain(bool active) override;

    // Units go by their codes, missions by their numbers.
    void doButtonSelectMissionBar(int index);  // in the guild's list
    void doButtonSelectUnit(int unit);
    void doButtonMissionStart(int mission);

private:
    struct ListedMission {
        int number = 0;
        int progress = 0;
    };

    // ---- The selection ----
    GuildMissionInfo* selectedMission() const;  // null when there is none
    std::vector<PlayerInfo*> recordsOf(const std::vector<int>& codes) const;
    bool isPicked(int unit) const;
    int targetPower(const GuildMissionInfo& mission) const;
    void movePower(const GuildMissionInfo& mission);
    bool areMissionsRenewed() const;
    void followMissions();

    // ---- The start ----
    void doButtonMissionStartPopupOk(int mission);
    void doNetMissionStartOk(int mission, std::vector<int> sent);
    void doButtonGetRewardOk();

    // ---- Drawing ----
    void stretchUnitPanel(float width);
    void setMissionList();
    void setUnitGrid();
    void drawOneMissionBar(GuildMissionInfo& mission, Vec2 pos, bool active, int index);
    void drawMissionUnits(const std::vector<PlayerInfo*>& placed, Vec2 pos);
    void drawMissionGauge(int power, int goal, Vec2 pos);
    void drawUnitRow(int gridRow, float y, bool active);
    void drawUnit(PlayerInfo& unit, Vec2 pos, bool active);

    std::vector<ListedMission> listed;  // as the last frame saw them
    std::vector<int> units;             // of the grid
    std::vector<int> picks;             // for the selected mission, in their order
    SCROLL unitScroll;
    Vec2 missionAnchor;
    Vec2 unitAnchor;

    // The selected mission's bar, on its way to the power with the picks.
    float shownPower = 0;
    float startPower = 0;
    int endPower = 0;
    float powerTime = 0;  // 0 to 1
};
