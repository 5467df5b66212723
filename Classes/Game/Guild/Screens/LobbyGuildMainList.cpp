/*
 * Shows members or applicants as a scrolling list of rows in a popup. memberListOrder holds
 * indexes into the guild's own vectors, never pointers, and is rebuilt in each frame before the
 * rows are drawn, so that no row refers to someone who has gone. The scroll takes its row count
 * from that order, which is why the order is always made first. Taps on rows carry a user id into
 * the methods at the end.
 */
#include <algorithm>
#include <numeric>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

// The popup that lists the members in three orders, and those who want to join.

namespace {

enum Text { TEXT_APPROVED = 770 };

enum ListArt {
    ROW_LIST = 33,
    FRAME_PANEL = 0,
    FRAME_COUNTS = 1,
    FRAME_BAR = 2,
    FRAME_MEMBER = 3,
    FRAME_CLOSE = 4,
    FRAME_TABS = 5,  // two for each: current, then plain
    FRAME_APPROVE = 14,
    FRAME_WAITER = 15,
    FRAME_SHOW = 16,

    OBJECT_PRESENT_COUNT = 2,
    OBJECT_MEMBER_COUNT = 3,

    OBJECT_LEADER = 0,
    OBJECT_NAME = 1,
    OBJECT_LAST_SEEN = 2,
    OBJECT_OFFLINE = 3,
    OBJECT_LEVEL = 4,
    OBJECT_CONTRIBUTION = 6,
    OBJECT_ROLE = 7,
};

constexpr float dimSpeed = 4;
constexpr float rowGap = 5;
constexpr float memberLeaderSize = 0.8f;
constexpr float waiterLeaderSize = 0.9f;

// The greatest comes first.
uint64_t sortKey(const GuildMember& member, int list) {
    // All keys become uint64_t, so one comparison serves the three orders: most contribution,
    // highest role, latest login. Applicants never get here, as alignMemberList() returns before
    // sorting.
    switch (list) {
        case LobbyGuildMain::LIST_BY_CONTRIBUTION: return member.contribution;
        case LobbyGuildMain::LIST_BY_ROLE: return member.role;
        default: return app::FT2ULL(member.lastLogin);
    }
}

}  // namespace

void LobbyGuildMain::showMemberList() {
    // Also runs when the player comes back from a member's popup, so the list then starts again by
    // contribution, whichever tab was open before.
    setMemberList(LIST_BY_CONTRIBUTION);
    openPopup(POPUP_LIST, dimSpeed);
}

void LobbyGuildMain::setMemberList(int kind) {
    // The three steps depend on each other: the order is built for this kind, and the scroll is
    // measured by the length of that order.
    memberList = kind;
    alignMemberList();
    setScrollMemberList();
}

// The guild's own list keeps its order, which is that of the plots.
void LobbyGuildMain::alignMemberList() {
    memberListOrder.resize(memberList == LIST_APPLICANTS ? guild.waiters.size() : guild.members.size());
    std::iota(memberListOrder.begin(), memberListOrder.end(), 0);
    // Applicants keep the order in which the guild holds them.
    if (memberList == LIST_APPLICANTS) return;
    // Stable, so members with equal keys do not trade places from frame to frame. Contributions 5,
    // 9, 5 give the order 1, 0, 2.
    std::ranges::stable_sort(memberListOrder, std::ranges::greater(),
                             [this](int index) { return sortKey(*guild.members[index], memberList); });
}

void LobbyGuildMain::setScrollMemberList() {
    const KSDrawGuard guard(*graphics);
    // Measured at full size, because this may run while the popup is still growing and drawPopup()
    // has set a smaller scale.
    graphics->setAniSize(1);
    graphics->setScroll(scroll, graphics->placedArea(guildAni, ROW_LIST, FRAME_PANEL, graphics->screenCentre),
                        static_cast<int>(memberListOrder.size()),
                        graphics->getAreaH(guildAni, ROW_LIST, FRAME_BAR, 0), rowGap);
}

// Rows come and go while the player reads on where he is.
void LobbyGuildMain::followMemberList() {
    alignMemberList();
    // A mere change of order needs no new scroll; only a changed number of rows does.
    if (scroll.itemCount == std::ssize(memberListOrder)) return;

    // Copied because setting up the scroll anew loses the player's place.
    const SCROLL before = scroll;
    setScrollMemberList();
    scroll.displayed = before.displayed;
    // After rows have gone, the old target may lie past the new end. With a start of 100 and a
    // range of 300, a target of -250 is raised to -200.
    scroll.target = scroll.lastTarget =
        std::max(before.target, static_cast<float>(scroll.start - scroll.range));
    // A drag in progress then goes on from the corrected place.
    scroll.dragOrigin = static_cast<int>(scroll.target);
}

void LobbyGuildMain::drawMemberList(bool active) {
    const Vec2 centre = graphics->screenCentre;
    const std::string members = std::to_string(guild.members.size());
    graphics->drawAniOneFrame(guildAni, centre, ROW_LIST, FRAME_PANEL, nullptr);
    // The texts are put into the frame's objects first and appear when the frame is drawn below.
    graphics->setObjStr(guildAni, ROW_LIST, FRAME_COUNTS, OBJECT_MEMBER_COUNT,
                        "(" + members + "/" + std::to_string(plots) + ")");
    graphics->setObjStr(guildAni, ROW_LIST, FRAME_COUNTS, OBJECT_PRESENT_COUNT,
                        std::to_string(guild.presenceCount) + "/" + members);
    graphics->drawAniOneFrame(guildAni, centre, ROW_LIST, FRAME_COUNTS, nullptr);
    drawKey(ROW_LIST, FRAME_CLOSE, centre, active, [this] { doButtonHideDetailInfo(); });
    for (int list = 0; list < LISTS; ++list) {
        // With the tab by role current, the frames are 6, 7, 10 and 12: the odd offset picks the
        // plain look.
        const int frame = FRAME_TABS + 2 * list + (list == memberList ? 0 : 1);
        drawKey(ROW_LIST, frame, centre, active, [this, list] { doButtonMemberListTap(list); });
    }

    // Must come before the rows, since the guild may have changed since the last frame and old
    // indexes could point past its end.
    followMemberList();
    RowList::draw(scroll, scroll.clip, active, [&](int row, Vec2 place) {
        const int index = memberListOrder[row];
        graphics->drawAniOneFrame(guildAni, place, ROW_LIST, FRAME_BAR, nullptr);
        if (memberList == LIST_APPLICANTS) return drawWaiterRow(*guild.waiters[index], place, active);
        drawMemberRow(row, *guild.members[index], place, active);
    });
}

void LobbyGuildMain::drawMemberRow(int rank, const GuildMember& member, Vec2 position, bool active) {
    // Rows count from 0, ranks from 1; the rank is the place in the order now shown, not only by
    // contribution.
    drawGuildRankMark(guildAni, position, rank + 1);

    const bool isOnline = guild.isOnline(&member);
    // The mark belongs to the animation data that all rows share, so it has to be set for each
    // row, both on and off, or a row would inherit the state of the one before.
    if (KSAniObjInfo* const mark =
            guildAni ? guildAni->objectAt(ROW_LIST, FRAME_MEMBER, OBJECT_OFFLINE) : nullptr)
        mark->visible = !isOnline;
    graphics->setObjStr(guildAni, ROW_LIST, FRAME_MEMBER, OBJECT_LAST_SEEN,
                        isOnline ? "ONLINE" : KSUtil::getTimeAgo(member.lastLogin));
    drawProfile(*member.user, ROW_LIST, FRAME_MEMBER, OBJECT_NAME, OBJECT_LEVEL, position);

    const auto placeOf = [&](int object) {
        return graphics->getObjPos(guildAni, ROW_LIST, FRAME_MEMBER, object, &position);
    };
    drawLeader(*member.user, placeOf(OBJECT_LEADER), memberLeaderSize);
    drawRole(member, placeOf(OBJECT_ROLE));
    drawContribution(member, placeOf(OBJECT_CONTRIBUTION), 1);
    // The id is copied into the action, because the member may be gone by the time it runs.
    graphics->drawButton(
        guildAni, ROW_LIST, FRAME_SHOW, FRAME_SHOW, position,
        [this, userId = member.user->userId](int) { doButtonShowMember(userId); }, active, &scroll);
}

void LobbyGuildMain::drawWaiterRow(const GuildWaiter& waiter, Vec2 position, bool active) {
    drawProfile(*waiter.user, ROW_LIST, FRAME_WAITER, OBJECT_NAME, OBJECT_LEVEL, position);
    // The place is taken from the member's frame, so leaders stand at the same spot in both kinds
    // of row.
    drawLeader(*waiter.user, graphics->getObjPos(guildAni, ROW_LIST, FRAME_MEMBER, OBJECT_LEADER, &position),
               waiterLeaderSize);
    graphics->drawButton(
        guildAni, ROW_LIST, FRAME_APPROVE, FRAME_APPROVE, position,
        [this, userId = waiter.user->userId](int) { doButtonWaiterApprove(userId); }, active, &scroll);
}

void LobbyGuildMain::doButtonShowMember(uint64_t userId) {
    doButtonShowBuildingInfo(userId);
    // Set after the call, so that nothing in it can overwrite the mark that procPopupClosed()
    // reads to come back here.
    popupIndex = POPUP_LIST;
}

void LobbyGuildMain::doButtonWaiterApprove(uint64_t userId) {
    const auto isHe = [userId](const auto& waiter) { return waiter->user->userId == userId; };
    // The applicant may have gone in the meantime; then nothing is sent.
    if (std::ranges::none_of(guild.waiters, isHe)) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendApproveGuildWaiterRequest(userId);
    network->setPostAction(doNetWaiterApproveOk);
}

// Leaves the list alone: followMemberList() picks up any change to the guild's record in the next
// frame.
void LobbyGuildMain::doNetWaiterApproveOk() { PopupManager::tell(TEXT_APPROVED); }
