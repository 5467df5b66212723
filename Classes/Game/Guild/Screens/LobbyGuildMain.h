#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/ui/PopupManager.h"

// The home of the account's guild: a map with a building for each member and one for the
// boss, the ways to the guild's other screens, and popups about members and options.
// Notices change the guild at any time, so every frame is drawn from its record, and
// whatever runs later knows a member only by his user id.
class LobbyGuildMain : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_MAIN;

    // Its subState. The popupIndex is POPUP_LIST while a member's popup leads back there.
    enum Popup {
        POPUP_NONE = 0,
        POPUP_MEMBER = 1,
        POPUP_OWN = 2,
        POPUP_DETAIL = 3,
        POPUP_OPTIONS = 4,
        POPUP_LIST = 5,
    };
    enum Content {  // from the right
        CONTENT_LANDS = 0,
        CONTENT_DUNGEON = 1,
        CONTENT_SHOP = 2,
        CONTENT_MISSIONS = 3,
        CONTENT_MEMBERS = 4,
        CONTENTS = 5,
    };
    enum MemberList {
        LIST_BY_CONTRIBUTION = 0,
        LIST_BY_ROLE = 1,
        LIST_BY_ACCESS = 2,
        LIST_APPLICANTS = 3,
        LISTS = 4,
    };
    enum Arrow { LEVEL_DOWN = 0, LEVEL_UP = 1, TYPE_PREVIOUS = 2, TYPE_NEXT = 3, ARROWS = 4 };

    LobbyGuildMain();
    void init() override;
    void paint() override;

    // ---- Ways on, and back ----
    void doButtonBackMain();
    void doButtonContents(int content);
    void doButtonBossBattle();
    void doButtonBossSupport();
    // For the end of paint() of a screen for members: without a guild it gives way to the home base,
    // as soon as no message is up.
    static void leaveWithoutGuild(const KSUICanvas& screen);
    // The account has just lost its guild.
    void setNotifyFired();
    void setNotifyDismiss();

    // The picture tells his role and level. The size of animations stays as it is.
    void drawMemberBuildingIcon(const GuildMember& member, Vec2 position, float scale);

    // ---- A member's popup: its buttons are about the selected one ----
    void doButtonShowBuildingInfo(uint64_t userId);
    void doButtonShowMemberDetailInfo();
    void doButtonHideDetailInfo();
    void doButtonUpMemberRole();
    void doButtonDownMemberRole();
    void doButtonEntrustMaster();
    void doButtonFireMember();
    void doButtonPresence();
    void doButtonWithDraw();
    void doButtonDismiss();
    int getGuildInfoMenuLen() const;  // its rows of buttons

    // ---- The list of members and applicants ----
    void setMemberList(int kind);
    void doButtonMemberListTap(int kind) { setMemberList(kind); }
    void doButtonShowMember(uint64_t userId);
    void doButtonWaiterApprove(uint64_t userId);

    // ---- The master's options ----
    void doButtonOption();
    void doButtonUpDown(int arrow);
    void doButtonConfigConfirm();
    void doButtonHideOption();

    int memberList = LIST_BY_CONTRIBUTION;
    GuildMember* selectedMember = nullptr;  // the guild clears it when he goes

private:
    static constexpr int plots = 30;  // and so many members at most

    void drawMain(bool active);
    void drawGuildInfo(bool active);
    void drawContents(bool active);
    void drawNotice();
    void procGuideQuestMove();
    void doNetBossSupportOk();
    void doNetGoGuildCoinShopOk();
    void showLoss(int text);
    void doNotifyFiredOk();  // or dismissed

    GuildInfo& guild;
    KSAnimationInfo* const guildAni;
    bool bossBadge = false;
    bool missionBadge = false;
    float noticeOffset = 0;

    // ---- The map ----
    void initMap();
    void moveMap();
    void drawMap(bool active);
    void drawClouds();
    void drawBoss(bool active);
    void drawBossGauge(double whole, const std::string& remark);
    void drawAllMemberBuildings(bool active);
    void drawMemberBuilding(const GuildMember& member, Vec2 position, bool active);
    void drawrBuildingInfo(const GuildMember& member, Vec2 position);

    KSAnimationInfo* const worldMapAni;
    Vec2 mapPos;
    Vec2 mapTarget;
    float zoom = 1;
    std::array<int, plots> plotOrder{};  // from the top down
    KSTicker introTicker;
    bool introDone = false;

    // ---- What the popups share ----
    void openPopup(Popup popup, float dimSpeed);
    void drawPopup(bool active);
    void procPopupClosed();
    void dim(float speed);
    void undim();
    void drawKey(int row, int frame, Vec2 position, bool active, std::function<void()> action);

    KSUICanvas popupCanvas;  // only for their size

    // ---- A member's popup ----
    struct MenuKey {
        int frame;
        void (LobbyGuildMain::*press)();
    };
    struct MemberPlaces;
    std::vector<MenuKey> furtherKeys() const;
    void drawMemberInfo(bool active);
    void drawMemberDetailInfo(bool active);
    void drawMemberSummary(const GuildMember& member, const MemberPlaces& places, Vec2 position);
    void drawProfile(const ClientUserInfo& user, int row, int frame, int nameObject, int levelObject,
                     Vec2 position);
    void drawLeader(const ClientUserInfo& user, Vec2 position, float scale);
    void drawRole(const GuildMember& member, Vec2 position);
    void drawContribution(const GuildMember& member, Vec2 position, float scale);
    void detailInfoHide();
    void changeRole(int step);
    void askAboutSelected(int text, void (LobbyGuildMain::*yes)(uint64_t));
    void doEntrustMaster(uint64_t userId);
    void doButtonMemberFire(uint64_t userId);
    static void doNetMemberFireOk();
    static void doNetPresenceOk();
    void doWithDraw();
    void doDismission();
    void doNetWithDrawOk();  // also after the dismissal

    // ---- The list ----
    void showMemberList();
    void alignMemberList();
    void setScrollMemberList();
    void followMemberList();
    void drawMemberList(bool active);
    void drawMemberRow(int rank, const GuildMember& member, Vec2 position, bool active);
    void drawWaiterRow(const GuildWaiter& waiter, Vec2 position, bool active);
    static void doNetWaiterApproveOk();

    std::vector<int> memberListOrder;  // indexes of the guild's members or waiters, for one frame

    // ---- The options ----
    enum Option { OPTION_JOIN_TYPE = 0, OPTION_LEVEL_LIMIT = 1, OPTION_NOTICE = 2 };
    struct Options {
        int joinType = 0;
        int levelLimit = 0;
        std::string notice;
    };
    void drawOption(bool active);
    void sendChangedOption();
    void doNetConfigOk(Option option, Options sent);

    int joinTypeCopy = 0;  // that of the notice is with the text boxes
    int levelLimitCopy = 0;
};
