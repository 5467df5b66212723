#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Game/Guild/Records/GuildListInfo.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"
#include "platform/widgets/EditBox.h"

class GuildInfo;

// The "guild" animation, which all screens of the guild share.
enum GuildArt {
    // The lists of guilds, and the page on which one is founded.
    ROW_GUILD_LIST = 2,
    FRAME_SEARCH_BAR = 12,
    ROW_CREATION = 38,
    FRAME_CREATION_FORM = 1,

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
enum GuildBox { BOX_SEARCH = 100000, BOX_NAME = 100001, BOX_NOTICE = 100002, BOX_CHAT = 100003 };

// For players without a guild: an adviser greets them, and they look for a guild or found
// one. It also draws the emblems and keeps the text boxes for all screens of the guild.
class LobbyGuildManager : public KSUICanvas, public platform::EditBoxDelegate {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_SEARCH;
    static constexpr int longestName = 16;   // letters
    static constexpr int longestLine = 100;  // of a notice, or in the chat

    enum State { ENTRY = 0, CREATION = 1, LISTS = 2 };
    enum SubState { IDLE = 0, LEAVING = 4, TO_LISTS = 5, TO_CREATION = 6, APPROVED = 7 };
    enum ListTab { TAB_GUILDS = 0, TAB_SEARCH = 1, TAB_APPLICATIONS = 2 };
    enum EmblemTab { TAB_EDGES = 0, TAB_SYMBOLS = 1 };
    enum JoinResult { JOINED = 0, APPLIED = 1 };

    LobbyGuildManager();
    ~LobbyGuildManager() override;
    void init() override;
    void setState(int newState) override;
    void paint() override;

    // ---- The entry ----
    void doButtonSignUp(bool toCreation);
    void doBackMain();
    void setNotifyApprove();           // the account has just got a guild
    static bool canGuildActionTime();  // not for a day after a change of guild

    // ---- The lists ----
    void setSignUpInTap(int newTab, bool selectFirst);
    void doButtonCampListSelect(int row);
    void doButtonNextGuildList();
    void doButtonPrevGuildList();
    void doButtonSearch();
    void doButtonGuildJoin(uint64_t guildId);
    void doButtonJoinCancelPopup(uint64_t guildId);
    bool isWaitGuild(uint64_t guildId) const;
    void guildListDelete();  // all three

    // ---- Founding a guild ----
    void setCampCreateInTap(int newTab);
    void doButtonCampSimbolAndFlag(int choice);
    void doButtonDuplicateName();
    void doButtonCampCreate();

    // A guild's emblem; -1 leaves that part out. The size of animations is 1 afterwards.
    static void drawCampIcon(Vec2 pos, int edge, int symbol, float scale);
    static void drawCampIcon(Vec2 pos, const GuildInfo& guild, float scale);

    // ---- Text boxes: what is typed goes to the text that the box is for ----
    void addEditBox(int tag);
    void removeEditBox(int tag);
    void totalRemoveEditBox();
    void showEditBoxes(bool visible);  // they would take the touches of whatever lies over them
    void editBoxEditingDidBegin(platform::EditBox& box) override;
    void editBoxTextChanged(platform::EditBox& box, const std::string& text) override;
    void editBoxReturn(platform::EditBox& box) override;

    KSAnimationInfo* guildAni = nullptr;

    std::string searchText;
    std::string newName;
    std::string noticeText;  // the main screen sets it before it adds the box, which starts with it

    // The server's replies write these.
    std::vector<std::unique_ptr<GuildListInfo>> guilds;  // one page
    std::vector<std::unique_ptr<GuildListInfo>> searchResults;
    std::vector<std::unique_ptr<GuildWaiterClientInfo>> applications;
    bool nameExists = false;  // of the guild to be founded
    int joinResult = JOINED;

private:
    static constexpr int none = -1;
    static constexpr int unknownPageCount = 99999;

    // ---- The entry ----
    void setNotIncludeInit();
    void drawMain(bool active);
    void drawNotIncluded(bool active);
    void drawGreeting();
    void drawBackdrop();
    void fadePageIn();
    void drawKey(int row, int frame, bool active, std::function<void()> action);
    void doHideFace(SubState next);
    void procSubState();
    void doNetCampListOk();
    void doNotifyApprovedOk();
    static bool checkGuildActionTime();  // tells the player when it is too early
    void enterGuild();

    KSAnimationInfo* dialogueAni = nullptr;
    std::string greeting;
    size_t typedLength = 0;  // bytes
    Vec2 dialoguePos;
    Vec2 dialogueTarget;
    float pageAlpha = 0;
    int tab = none;

    // ---- The lists ----
    int shownCount() const;
    const GuildListInfo& shownGuild(int row) const;
    void setScrollList();
    void drawMenuSignUp(bool active);
    void drawListTabs(bool active);
    void drawSelectedGuild();
    void drawSearchBar(bool active);
    void drawPageKeys(bool active);
    void drawListRow(int row, Vec2 pos, bool active);
    void doNetNextPageError();
    void doNetPrevPageError();
    void doNetGuildJoinOk();
    void doButtonJoinCancel(uint64_t guildId);
    void doNetJoinCancelOk(uint64_t guildId);

    int page = 0;
    int pageCount = unknownPageCount;  // until the server refuses a page
    std::optional<GuildListInfo> selectedGuild;

    // ---- Founding a guild ----
    void startCreation();
    int choiceCount() const;
    void setScrollCreateCamp();
    void drawMenuCampCreate(bool active);
    void drawChoice(int choice, Vec2 pos, bool active);
    void setNewName(const std::string& name);
    void doNetDuplicateOk(std::string checkedName);
    void doNetCampCreateOk();

    bool nameChecked = false;
    int chosenSymbol = none;
    int chosenEdge = none;

    std::string promptOf(GuildBox tag) const;
};
