#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Guild/Records/GuildListInfo.h"
#include "Classes/Game/Lobby/LobbyScreen.h"
#include "platform/widgets/EditBox.h"

class GuildInfo;

// The "guild" animation, which all screens of the guild share.
enum GuildArt {
    ROW_BASES = 30,  // of the members, by role and level
    ROW_ROLES = 31,
    FRAME_ROLE_BADGES = 1,  // an object for each role

    // The chat panel. A line lies at the panel's right edge.
    ROW_CHAT = 43,
    FRAME_CHAT_PANEL = 0,
    FRAME_CHAT_SEND = 1,
    FRAME_CHAT_CLOSE = 2,
    FRAME_CHAT_OPEN = 3,
    FRAME_CHAT_LINE = 4,
    AREA_CHAT_INPUT = 0,
    AREA_CHAT_LIST = 1,
    AREA_CHAT_PANEL = 2,
    OBJECT_CHAT_BOX = 2,
    OBJECT_CHAT_INPUT = 3,
    OBJECT_CHAT_BASE = 1,
    OBJECT_CHAT_NAME = 2,
    OBJECT_CHAT_AGE = 3,
    OBJECT_CHAT_BADGE = 4,
    OBJECT_CHAT_TEXT = 5,
};

// The tags of the guild's text boxes in the layer.
enum GuildBox { BOX_CHAT = 100003 };

// For players without a guild: looking for one, applying, founding. It also keeps the text
// boxes of all screens of the guild.
class LobbyGuildManager : public LobbyScreen, public platform::EditBoxDelegate {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_SEARCH;

    enum JoinResult { JOINED = 0, APPLIED = 1 };

    LobbyGuildManager();
    ~LobbyGuildManager() override;
    void init() override;
    void paint() override;

    // A guild's emblem; -1 leaves that part out. The size of animations is 1 afterwards.
    static void drawCampIcon(Vec2 pos, int edge, int symbol, float scale);
    static void drawCampIcon(Vec2 pos, const GuildInfo& guild, float scale);

    // What is typed goes to the text that the box is for.
    void addEditBox(int tag);
    void removeEditBox(int tag);
    void editBoxEditingDidBegin(platform::EditBox& box) override;
    void editBoxTextChanged(platform::EditBox& box, const std::string& text) override;
    void editBoxReturn(platform::EditBox& box) override;

    // The account has just got a guild.
    void setNotifyApprove();
    void guildListDelete();  // all three

    KSAnimationInfo* guildAni = nullptr;

    std::vector<std::unique_ptr<GuildListInfo>> guilds;
    std::vector<std::unique_ptr<GuildListInfo>> searchResults;
    std::vector<std::unique_ptr<GuildWaiterClientInfo>> applications;
    bool nameExists = false;  // of the guild to be founded
    int joinResult = JOINED;
};
