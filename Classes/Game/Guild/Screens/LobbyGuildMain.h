#pragma once

#include "Classes/Game/Lobby/LobbyScreen.h"

class GuildMember;

// The account's guild.
class LobbyGuildMain : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_MAIN;

    enum MemberList { LIST_APPLICANTS = 3 };

    void init() override;
    void paint() override;

    // The picture tells his role and level.
    void drawMemberBuildingIcon(const GuildMember& member, Vec2 position, float scale);

    void setMemberList(int kind) { memberList = kind; }
    // The account has just lost its guild.
    void setNotifyFired();
    void setNotifyDismiss();

    int memberList = 0;  // shown by its popup
    GuildMember* selectedMember = nullptr;

private:
    void showLoss(int text);
};
