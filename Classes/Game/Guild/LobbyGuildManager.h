#pragma once

#include <memory>
#include <vector>

#include "Classes/Game/Guild/GuildListInfo.h"
#include "Classes/Game/Lobby/LobbyScreen.h"

// For players without a guild: looking for one, applying, founding.
class LobbyGuildManager : public LobbyScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_SEARCH;

    enum JoinResult { JOINED = 0, APPLIED = 1 };

    // The account has just got a guild.
    void setNotifyApprove();
    void guildListDelete();  // all three

    std::vector<std::unique_ptr<GuildListInfo>> guilds;
    std::vector<std::unique_ptr<GuildListInfo>> searchResults;
    std::vector<std::unique_ptr<GuildWaiterClientInfo>> applications;
    bool nameExists = false;  // of the guild to be founded
    int joinResult = JOINED;
};
