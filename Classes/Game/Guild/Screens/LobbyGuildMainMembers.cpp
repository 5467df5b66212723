/*
 * Shows one guild member in a popup and turns its keys into requests to the server.
 * doButtonShowBuildingInfo() puts him in selectedMember, which the drawing, the choice of keys and
 * the questions share, so it must be set before a popup is drawn. furtherKeys() decides from the
 * two roles what is offered. Changes of role and the presence are sent at once, while the other
 * requests wait for the player's yes. Withdrawing from the guild or dismissing it takes effect
 * here when the reply has come.
 */
#include <algorithm>
#include <limits>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/PlainText.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

// The popups about one member, and what they can do to him.

namespace {

enum Text {
    TEXT_ASK_WITHDRAW = 752,
    TEXT_ASK_DISMISS = 753,
    TEXT_ASK_FIRE = 754,
    TEXT_ASK_ENTRUST = 756,
    TEXT_FIRED = 757,
};

enum MemberArt {
    ROW_MENU_PANELS = 40,  // a frame for each number of rows, from 1
    OBJECT_LAST_SEEN = 4,

    // The menu shares its row with the role badges, which are frame 1 there.
    ROW_MENU = ROW_ROLES,
    FRAME_DETAILS = 6,
    // Frames 7 to 9 and 11 to 13 are reached by adding a role to the first of them, so the art
    // must keep the order of the roles.
    FRAME_PROMOTE = 7,  // a soldier; the next roles follow
    FRAME_ENTRUST = 10,
    FRAME_DEMOTE = 11,  // a sub-commander; likewise
    FRAME_FIRE = 14,
    FRAME_WITHDRAW = 15,
    FRAME_CLOSE = 16,
    FRAME_PRESENCE = 17,
    FRAME_DISMISS = 18,

    ROW_DETAIL = 32,
    FRAME_UNITS = 1,
    FRAME_ANYWHERE = 2,

    FRAME_SUMMARY = 0,  // of both popups
};

constexpr int guideQuestPresence = 23;
constexpr int longestMemberName = 12;  // letters

constexpr float dimSpeed = 4;
constexpr float keyPitch = 70;  // in units of the art
constexpr float summaryLeaderSize = 0.5f;
constexpr float summaryDigitSize = 0.9f;
constexpr float detailLeaderSize = 1.1f;

}  // namespace

// The objects of a popup's first frame.
struct LobbyGuildMain::MemberPlaces {
    int row;
    int leader;
    int name;
    int level;
    int role;
    int contribution;
};

// ---- Opening and closing ----

void LobbyGuildMain::doButtonShowBuildingInfo(uint64_t userId) {
    // An unknown id changes nothing, not even a popup that is already open.
    GuildMember* const member = guild.findMember(userId);
    if (!member) return;

    selectedMember = member;
    popupIndex = POPUP_NONE;
    // Compared by address: ownMember has to point at the very record that findMember() returns,
    // not at a copy. drawMemberInfo() later tells the two popups apart by subState.
    openPopup(member == guild.ownMember ? POPUP_OWN : POPUP_MEMBER, dimSpeed);
}

void LobbyGuildMain::doButtonHideDetailInfo() {
    popupCanvas.hidePopup(0, true);
    undim();
}

void LobbyGuildMain::doButtonShowMemberDetailInfo() { popupCanvas.hidePopup(1, true); }

void LobbyGuildMain::detailInfoHide() { popupCanvas.hidePopup(0, true); }

// ---- The menu ----

// Those below the first. Nobody raises another to his own role or lowers one who has it, but a
// sub-master can fire his like.
std::vector<LobbyGuildMain::MenuKey> LobbyGuildMain::furtherKeys() const {
    if (!selectedMember || !guild.ownMember) return {};

    // Worked out anew at each call, so a role that changes while the popup is open alters the keys
    // at the next drawing.
    const int own = guild.ownMember->role;
    const int other = selectedMember->role;
    if (selectedMember == guild.ownMember) {
        if (own == GUILD_MASTER) return {{FRAME_DISMISS, &LobbyGuildMain::doButtonDismiss}};
        return {{FRAME_WITHDRAW, &LobbyGuildMain::doButtonWithDraw}};
    }
    // Beyond this line the other's role lies from GUILD_MEMBER to just below GUILD_MASTER, which
    // keeps the sums of frames below within their ranges.
    if (own > GUILD_MASTER || other < GUILD_MEMBER || other >= GUILD_MASTER) return {};

    std::vector<MenuKey> keys;
    // The role he would get must still be below the player's own: with own 3, a 1 can be raised to
    // 2, but a 2 cannot be raised to 3. The frame for role 1 is 7 + 1 = 8.
    if (other + 1 < own) keys.push_back({FRAME_PROMOTE + other, &LobbyGuildMain::doButtonUpMemberRole});
    // The lowest role has nothing beneath it, so the frames start with the sub-commander: he gets
    // 11, the role above him 12.
    if (other > GUILD_MEMBER && other < own)
        keys.push_back({FRAME_DEMOTE + other - GUILD_SUB_COMMANDER, &LobbyGuildMain::doButtonDownMemberRole});
    if (own == GUILD_MASTER) keys.push_back({FRAME_ENTRUST, &LobbyGuildMain::doButtonEntrustMaster});
    if (own >= GUILD_SUB_MASTER) keys.push_back({FRAME_FIRE, &LobbyGuildMain::doButtonFireMember});
    return keys;
}

// The 1 is the row with the presence or the details. A player's own popup has one further key and
// so two rows.
int LobbyGuildMain::getGuildInfoMenuLen() const { return 1 + static_cast<int>(furtherKeys().size()); }

void LobbyGuildMain::drawMemberInfo(bool active) {
    dim(dimSpeed);  // when init() has opened it, the lobby has faded the screen in since

    // Read without a test. doButtonMemberFire() therefore has to clear subState together with the
    // pointer.
    const GuildMember& member = *selectedMember;
    const int rows = getGuildInfoMenuLen();
    const float pitch = Battle::scaled(keyPitch) * popupCanvas.popupScale;
    Vec2 place = graphics->screenCentre;
    // Moves the first row up as the menu grows: not at all with two rows, by 1.5 pitches with
    // five. A single row would give -0.5 and move the other way, hence the test.
    if (rows > 1) place.y -= pitch * static_cast<float>(rows - 2) / 2;

    // The frame is drawn with the text its object holds at that moment, so the text is set first.
    // Frames count from 0: three rows use frame 2.
    graphics->setObjStr(guildAni, ROW_MENU_PANELS, rows - 1, OBJECT_LAST_SEEN,
                        member.online ? "ONLINE" : KSUtil::getTimeAgo(member.lastLogin));
    graphics->drawAniOneFrame(guildAni, place, ROW_MENU_PANELS, rows - 1, nullptr);
    drawMemberSummary(
        member, {.row = ROW_MENU, .leader = 0, .name = 1, .level = 2, .role = 3, .contribution = 5}, place);

    const auto drawMenuKey = [&](const MenuKey& key) {
        const KSDrawGuard guard(*graphics);
        // Gray is looks alone. The key can still be pressed, and doButtonPresence() ignores it.
        if (key.frame == FRAME_PRESENCE && member.presenceDone) graphics->setAniShader(AniShader::Gray);
        // The key is captured by copy, since the one passed in may be a temporary or belong to the
        // list of a single drawing.
        drawKey(ROW_MENU, key.frame, place, active, [this, key] { (this->*key.press)(); });
    };
    drawMenuKey({FRAME_CLOSE, &LobbyGuildMain::doButtonHideDetailInfo});
    drawMenuKey(subState == POPUP_OWN
                    ? MenuKey{FRAME_PRESENCE, &LobbyGuildMain::doButtonPresence}
                    : MenuKey{FRAME_DETAILS, &LobbyGuildMain::doButtonShowMemberDetailInfo});
    // furtherKeys() also gave the number of rows above, so the panel has a place for each of these
    // keys.
    for (const MenuKey& key : furtherKeys()) {
        place.y += pitch;
        drawMenuKey(key);
    }
}

void LobbyGuildMain::drawMemberDetailInfo(bool active) {
    const Vec2 centre = graphics->screenCentre;
    drawMemberSummary(
        *selectedMember,
        {.row = ROW_DETAIL, .leader = 10, .name = 11, .level = 12, .role = 13, .contribution = 15}, centre);
    graphics->drawEmptyButton(
        guildAni, ROW_DETAIL, FRAME_ANYWHERE, centre, [this](int) { detailInfoHide(); }, active);

    graphics->drawAniOneFrame(guildAni, centre, ROW_DETAIL, FRAME_UNITS, nullptr);
    // The art sets the number of units: the loop ends at the first object that is missing, and
    // without the animation it draws none.
    for (int i = 0; guildAni && guildAni->objectAt(ROW_DETAIL, FRAME_UNITS, i); ++i) {
        LobbyManager::Instance()->drawPlayerIcon(graphics->getObjPos(guildAni, ROW_DETAIL, FRAME_UNITS, i),
                                                 selectedMember->user->member(i),
                                                 i == 0 ? detailLeaderSize : 1, true, false, false);
    }
}

// ---- What tells who he is ----

void LobbyGuildMain::drawMemberSummary(const GuildMember& member, const MemberPlaces& places, Vec2 position) {
    const auto placeOf = [&](int object) {
        return graphics->getObjPos(guildAni, places.row, FRAME_SUMMARY, object, &position);
    };
    // This draws the whole frame, so it comes first; the icon, the badge and the digits would
    // otherwise lie beneath it.
    drawProfile(*member.user, places.row, FRAME_SUMMARY, places.name, places.level, position);
    drawLeader(*member.user, placeOf(places.leader), summaryLeaderSize);
    drawRole(member, placeOf(places.role));
    drawContribution(member, placeOf(places.contribution), summaryDigitSize);
}

// A frame, with his name and level in two of its objects.
void LobbyGuildMain::drawProfile(const ClientUserInfo& user, int row, int frame, int nameObject,
                                 int levelObject, Vec2 position) {
    graphics->setObjStr(guildAni, row, frame, nameObject, plainText(user.name, longestMemberName));
    graphics->setObjStr(guildAni, row, frame, levelObject, "Lv." + std::to_string(user.level));
    graphics->drawAniOneFrame(guildAni, position, row, frame, nullptr);
}

void LobbyGuildMain::drawLeader(const ClientUserInfo& user, Vec2 position, float scale) {
    LobbyManager::Instance()->drawPlayerIcon(position, user.member(0), scale, false, false, false);
}

void LobbyGuildMain::drawRole(const GuildMember& member, Vec2 position) {
    // The role itself is the object's number, so a new role needs a badge at the matching place in
    // the art.
    graphics->drawAniOneObj(guildAni, position, ROW_ROLES, FRAME_ROLE_BADGES, member.role, nullptr);
}

void LobbyGuildMain::drawContribution(const GuildMember& member, Vec2 position, float scale) {
    // Limited before the cast, as the number is drawn from a signed int: 3000000000 shows as
    // 2147483647, where a bare cast would make it negative.
    const auto points =
        static_cast<int>(std::min<uint32_t>(member.contribution, std::numeric_limits<int>::max()));
    const KSDrawGuard guard(*graphics);
    // Follows the popup's scale, so the digits grow together with the panel around them.
    graphics->setAniSize(scale * popupCanvas.popupScale);
    graphics->drawNumber(position.x, position.y, points, ALIGN_LEFT | ALIGN_VCENTER,
                         Battle::manager().mainAni, COMMON_ROW_DIGITS, -1, -1);
}

// ---- About another member: a notice brings what has changed ----

void LobbyGuildMain::doButtonUpMemberRole() { changeRole(1); }

void LobbyGuildMain::doButtonDownMemberRole() { changeRole(-1); }

void LobbyGuildMain::changeRole(int step) {
    if (!selectedMember) return;
    NetworkManager* const network = NetworkManager::Instance();
    // The request names the new role, not the step: role 2 with step -1 asks for 1. The record
    // here stays as it is. That the result is a permitted role rests on furtherKeys(), which
    // offers the key.
    network->SendChangeGuildRoleRequest(selectedMember->user->userId, selectedMember->role + step);
    network->setPostAction(nullptr);
}

void LobbyGuildMain::askAboutSelected(int text, void (LobbyGuildMain::*yes)(uint64_t)) {
    if (!selectedMember) return;
    const ClientUserInfo& user = *selectedMember->user;
    // The question keeps the id, not the pointer, because the member may be gone from the guild
    // before the player answers.
    PopupManager::ask(formatText(graphics->getStrData(text), {plainText(user.name, longestMemberName)}),
                      LobbyManager::actionOf(yes, user.userId));
}

void LobbyGuildMain::doButtonEntrustMaster() {
    askAboutSelected(TEXT_ASK_ENTRUST, &LobbyGuildMain::doEntrustMaster);
}

void LobbyGuildMain::doEntrustMaster(uint64_t userId) {
    // Looks him up again for that reason; if he has left meanwhile, nothing is sent.
    if (!guild.findMember(userId)) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendEntrustMasterRequest(userId);
    network->setPostAction(nullptr);
}

void LobbyGuildMain::doButtonFireMember() {
    askAboutSelected(TEXT_ASK_FIRE, &LobbyGuildMain::doButtonMemberFire);
}

void LobbyGuildMain::doButtonMemberFire(uint64_t userId) {
    if (!guild.findMember(userId)) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendFireGuildMemberRequest(userId);
    // Passed as a plain function, so it must stay static: the message needs nothing of this
    // screen.
    network->setPostAction(doNetMemberFireOk);

    // The popup is given up at once, without waiting for the reply, so that nothing draws or acts
    // on a member who is about to go.
    selectedMember = nullptr;
    subState = POPUP_NONE;
    undim();
}

void LobbyGuildMain::doNetMemberFireOk() { PopupManager::tell(TEXT_FIRED); }

// ---- About the player himself ----

void LobbyGuildMain::doButtonPresence() {
    if (!selectedMember || selectedMember->presenceDone) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildPresenceRequest();
    network->setPostAction(doNetPresenceOk);
}

void LobbyGuildMain::doNetPresenceOk() {
    UserDataManager::Instance()->doGuideQuestComplete(guideQuestPresence);
}

void LobbyGuildMain::doButtonWithDraw() {
    PopupManager::ask(TEXT_ASK_WITHDRAW, LobbyManager::actionOf(&LobbyGuildMain::doWithDraw));
}

void LobbyGuildMain::doWithDraw() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendWithDrawGuildRequest();
    // Shared with doDismission(), since either way the player ends up without a guild. Until the
    // reply comes, the guild stays as it was.
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildMain::doNetWithDrawOk));
}

void LobbyGuildMain::doButtonDismiss() {
    PopupManager::ask(TEXT_ASK_DISMISS, LobbyManager::actionOf(&LobbyGuildMain::doDismission));
}

void LobbyGuildMain::doDismission() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendDismissGuildRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildMain::doNetWithDrawOk));
}

void LobbyGuildMain::doNetWithDrawOk() {
    guild.leave();
    doButtonBackMain();
}
