/*
 * Applies what the server tells about the guild without being asked: joining or losing it, the
 * doings of its members, mission progress, and lines of chat and history. The state goes into the
 * GuildInfo behind guild(); screens are told only if they are open. OnGuildNotify() reads a code
 * and hands the rest of the packet to the matching step, which knows its layout. What other
 * members give to the guild or its boss is also announced to the player.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/PlainText.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

GuildInfo& guild() { return UserDataManager::Instance()->guild; }

// ---- The whole guild ----

void OnGuildApprovedNotify(BInPacket& packet) {
    guild().load(packet);
    // The time follows the guild's data, so load() has to read its part first.
    UserDataManager::Instance()->timers[TIMER_GUILD_ACTION] = app::ULL2FT(packet.Get<uint64_t>());
    if (auto* const screen = LobbyManager::Instance()->screen<LobbyGuildManager>())
        screen->setNotifyApprove();
}

// Being fired and the guild's end differ only in the screen method passed as tell. The guild is
// left before the screen hears of it, and the time is stored even if no screen is open.
void loseGuild(BInPacket& packet, void (LobbyGuildMain::*tell)()) {
    guild().leave();
    UserDataManager::Instance()->timers[TIMER_GUILD_ACTION] = app::ULL2FT(packet.Get<uint64_t>());
    if (LobbyGuildMain* const screen = LobbyManager::Instance()->screen<LobbyGuildMain>()) (screen->*tell)();
}

void OnGuildFiredNotify(BInPacket& packet) { loseGuild(packet, &LobbyGuildMain::setNotifyFired); }

void OnGuildDismissNotify(BInPacket& packet) { loseGuild(packet, &LobbyGuildMain::setNotifyDismiss); }

// ---- What its members do ----

enum GuildChange {
    // These numbers are sent by the server, so they can't be renumbered. 109 has no name here and
    // falls through OnGuildNotify() without effect.
    MEMBER_CAME = 100,
    MEMBER_WENT = 101,
    MEMBER_JOINED = 102,
    WAITER_GONE = 103,
    WAITER_CAME = 104,
    WAITER_APPROVED = 105,
    MEMBER_LEFT = 106,
    ROLE_CHANGED = 107,
    MASTER_CHANGED = 108,
    JOIN_TYPE_CHANGED = 110,
    JOIN_LEVEL_CHANGED = 111,
    MEMBER_PRESENT = 112,
    BOSS_SUPPORTED = 113,
    BOSS_JOINED = 114,
    NOTICE_CHANGED = 115,
};

// Numbers of strings, passed to getStrData() as they are.
enum Text { TEXT_PRESENT = 862, TEXT_SUPPORTED = 863 };

// Tells the player what another member has done.
void announce(const GuildMember& member, Text text, uint32_t points = 0) {
    // Compares addresses, so ownMember must point to the very object that findMember() returns.
    if (&member == guild().ownMember) return;

    auto message = std::make_unique<BROADCAST_MSG>();
    // The points are passed for either text; for TEXT_PRESENT they are the default 0.
    message->text = formatText(KSGraphics::Instance()->getStrData(text),
                               {plainText(member.user->name, LobbyGuildManager::longestName), points});
    LobbyManager::Instance()->setBroadCastMessage(std::move(message));
}

void onMemberCame(BInPacket& packet) {
    const GuildMember* const member = guild().memberLogin(packet.Get<uint64_t>());
    // The flag tells whether the user's data follow.
    if (!packet.Get<bool>()) return;

    const ClientUserInfo user(packet);
    // Copied into the user the member already has, so pointers to that user stay valid.
    if (member) user.copyTo(*member->user);
}

void onRoleChanged(BInPacket& packet) {
    // Read on a line of its own because the order in which function arguments are evaluated is not
    // fixed; as two reads in one call, id and role could be swapped.
    const auto userId = packet.Get<uint64_t>();
    guild().changeMemberRole(userId, packet.Get<uint8_t>());
}

void onMemberPresent(BInPacket& packet) {
    GuildMember* const member = guild().findMember(packet.Get<uint64_t>());
    // Belongs to the guild, so it is stored even when the member is unknown.
    guild().presenceCount = packet.Get<uint8_t>();
    const auto contribution = packet.Get<uint32_t>();
    if (!member) return;

    // Here the contribution is a new total and replaces the old one, whereas onBossSupported()
    // gets an amount to add.
    member->contribution = contribution;
    member->presenceDone = true;
    announce(*member, TEXT_PRESENT);
}

// Null for what a boss can't be supported with.
int* supportCount(GuildMember& member, int asset) {
    // Gives the address of the counter, so that the caller can raise it in place.
    switch (asset) {
        case ASSET_GOLD: return &member.supportCounts[GuildMember::SUPPORT_GOLD];
        case ASSET_JEWEL: return &member.supportCounts[GuildMember::SUPPORT_JEWEL];
        case ASSET_MATERIAL1: return &member.supportCounts[GuildMember::SUPPORT_MATERIAL1];
        case ASSET_MATERIAL2: return &member.supportCounts[GuildMember::SUPPORT_MATERIAL2];
        default: return nullptr;
    }
}

void onBossSupported(BInPacket& packet) {
    GuildMember* const member = guild().findMember(packet.Get<uint64_t>());
    const int asset = packet.Get<uint8_t>();
    const auto count = packet.Get<uint32_t>();
    const auto points = packet.Get<uint32_t>();
    const auto contribution = packet.Get<uint32_t>();

    // Jewels count for their own offer, anything else for the other one. A support of 30 points in
    // jewels raises jewelOffer.points by 30, even if the member is unknown. The player's own
    // support passes through here too; just the announcement is left out for it.
    if (GuildBossInfo* const boss = guild().boss.get())
        (asset == ASSET_JEWEL ? boss->jewelOffer : boss->otherOffer).points += points;
    if (!member) return;

    member->contribution += contribution;
    member->supportPoints += points;
    if (int* const supports = supportCount(*member, asset)) *supports += count;
    announce(*member, TEXT_SUPPORTED, points);
}

void onBossJoined(BInPacket& packet) {
    GuildMember* const member = guild().findMember(packet.Get<uint64_t>());
    const auto contribution = packet.Get<uint32_t>();
    if (!member) return;

    member->contribution = contribution;
    // The contribution is stored even without a boss; only the list of those who joined needs one.
    if (!guild().boss) return;
    guild().boss->addJoinMember(member);
    guild().boss->reOderJoinMembers();
}

void OnGuildNotify(BInPacket& packet) {
    // The code takes two bytes. One without a case is ignored together with the rest of its
    // packet.
    switch (packet.Get<uint16_t>()) {
        case MEMBER_CAME: return onMemberCame(packet);
        case MEMBER_WENT: return guild().memberLogOff(packet.Get<uint64_t>());
        // The member is built from the packet and handed over to the guild, as are the waiter and
        // the approved member below.
        case MEMBER_JOINED: return guild().memberAddRegistered(std::make_unique<GuildMember>(packet));
        case WAITER_GONE: return guild().removeWaiter(packet.Get<uint64_t>());
        case WAITER_CAME: return guild().addWaiter(std::make_unique<GuildWaiter>(packet));
        case WAITER_APPROVED: return guild().approveWaiter(std::make_unique<GuildMember>(packet));
        case MEMBER_LEFT: guild().removeMember(packet.Get<uint64_t>()); return;
        case ROLE_CHANGED: return onRoleChanged(packet);
        case MASTER_CHANGED: return guild().masterChange(packet.Get<uint64_t>());
        case JOIN_TYPE_CHANGED: guild().joinType = packet.Get<uint8_t>(); return;
        case JOIN_LEVEL_CHANGED: guild().joinLevelLimit = packet.Get<uint8_t>(); return;
        case MEMBER_PRESENT: return onMemberPresent(packet);
        case BOSS_SUPPORTED: return onBossSupported(packet);
        case BOSS_JOINED: return onBossJoined(packet);
        case NOTICE_CHANGED: guild().notice = packet.GetString(); return;
    }
}

void OnGuildMissionChangedNotify(BInPacket& packet) {
    const auto userId = packet.Get<uint64_t>();
    const int mission = packet.Get<int>();
    const auto progress = packet.Get<uint32_t>();
    const auto contribution = packet.Get<uint32_t>();
    guild().set(GUILD_LEVEL, packet.Get<uint8_t>());
    guild().set(GUILD_EXP, packet.Get<int>());
    // Called once level and experience are both in place.
    guild().setExp();
    const bool isRenewed = packet.Get<bool>();

    // The contribution is stored in either case, also when the missions are renewed.
    if (GuildMember* const member = guild().findMember(userId)) member->contribution = contribution;
    if (isRenewed) {
        // On a renewal the progress sent along is dropped. Otherwise it is added to its mission,
        // and a mission not found is passed over.
        guild().initMission();
    } else if (GuildMissionInfo* const changed = guild().findMission(mission)) {
        changed->addProgress(userId, progress);
    }
}

void addLine(BInPacket& packet, GuildRecord::Kind kind) {
    // The line is stored before the lobby is told to scroll, so that the new line is already
    // there.
    guild().readRecord(packet, kind);
    LobbyManager::Instance()->setScrollChat();
}

void OnGuildChatNotify(BInPacket& packet) { addLine(packet, GuildRecord::CHAT); }

void OnGuildHistoryNotify(BInPacket& packet) { addLine(packet, GuildRecord::HISTORY); }

}  // namespace

GameReplies guildNotices() {
    // These rows are notices, which can come on any screen and in battle; hence the null checks on
    // the screens above.
    static constexpr GameReply notices[] = {
        {Message::GuildNotify, GameReply::NOTICE, OnGuildNotify},
        {Message::GuildApprovedNotify, GameReply::NOTICE, OnGuildApprovedNotify},
        {Message::GuildFiredNotify, GameReply::NOTICE, OnGuildFiredNotify},
        {Message::GuildDismissNotify, GameReply::NOTICE, OnGuildDismissNotify},
        {Message::GuildMissionChangedNotify, GameReply::NOTICE, OnGuildMissionChangedNotify},
        {Message::GuildChatNotify, GameReply::NOTICE, OnGuildChatNotify},
        {Message::GuildHistoryNotify, GameReply::NOTICE, OnGuildHistoryNotify},
    };
    return notices;
}
