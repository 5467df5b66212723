/*
 * Builds and sends the guild requests. Those that look for a guild or apply to one start with
 * gameRequest, while those that act on the account's own guild start with guildRequest, which adds
 * the id stored in the account's guild record. That record therefore has to be current before such
 * a call. Ending a boss battle is the one step that also changes local state and may send nothing.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

// ---- Finding one ----

void NetworkManagerBase::SendCheckGuildNameExistRequest(const std::string& name) {
    Send(gameRequest(Request::CheckGuildNameExist).text(name));
}

void NetworkManagerBase::SendCreateGuildRequest(const std::string& name, int symbol, int edge) {
    Send(gameRequest(Request::CreateGuild).text(name).u8(symbol).u8(edge));
}

void NetworkManagerBase::SendGuildListRequest(int page) { Send(gameRequest(Request::GuildList).u8(page)); }

void NetworkManagerBase::SendSearchGuildRequest(const std::string& text) {
    Send(gameRequest(Request::SearchGuild).text(text));
}

// The guild is named by the argument because it isn't the account's own yet; guildRequest would
// write the stored guild id instead.
void NetworkManagerBase::SendJoinGuildRequest(uint64_t guild) {
    Send(gameRequest(Request::JoinGuild).u64(guild));
}

void NetworkManagerBase::SendGuildWaiterInfoRequest() { Send(gameRequest(Request::GuildWaiterInfo)); }

void NetworkManagerBase::SendCancelGuildWaiterRequest(uint64_t guild) {
    Send(gameRequest(Request::CancelGuildWaiter).u64(guild));
}

// ---- Its members ----

void NetworkManagerBase::SendApproveGuildWaiterRequest(uint64_t applicant) {
    Send(guildRequest(Request::ApproveGuildWaiter).u64(applicant));
}

void NetworkManagerBase::SendWithDrawGuildRequest() { Send(guildRequest(Request::WithDrawGuild)); }

void NetworkManagerBase::SendFireGuildMemberRequest(uint64_t member) {
    Send(guildRequest(Request::FireGuildMember).u64(member));
}

void NetworkManagerBase::SendChangeGuildRoleRequest(uint64_t member, int role) {
    Send(guildRequest(Request::ChangeGuildRole).u64(member).u8(role));
}

void NetworkManagerBase::SendEntrustMasterRequest(uint64_t member) {
    Send(guildRequest(Request::EntrustMaster).u64(member));
}

// ---- The guild itself ----

void NetworkManagerBase::SendDismissGuildRequest() { Send(guildRequest(Request::DismissGuild)); }

void NetworkManagerBase::SendChangeGuildJoinTypeRequest(int type) {
    Send(guildRequest(Request::ChangeGuildJoinType).u8(type));
}

void NetworkManagerBase::SendChangeGuildJoinLevelLimitRequest(int level) {
    Send(guildRequest(Request::ChangeGuildJoinLevelLimit).u8(level));
}

void NetworkManagerBase::SendUpdateNoticeRequest(const std::string& text) {
    Send(guildRequest(Request::UpdateNotice).text(text));
}

// After the two ids and the mission comes a list: one byte with the number of units, then their
// ids. An empty vector still sends the count 0, and units after the 255th are left out.
void NetworkManagerBase::SendGuildMissionStartRequest(int mission, const std::vector<uint64_t>& units) {
    Send(guildRequest(Request::GuildMissionStart).u32(mission).list(units));
}

void NetworkManagerBase::SendGuildChatRequest(const std::string& text) {
    Send(guildRequest(Request::GuildChat).text(text));
}

void NetworkManagerBase::SendGuildPresenceRequest() { Send(guildRequest(Request::GuildPresence)); }

// ---- Its boss ----

void NetworkManagerBase::SendGuildBossSupportInfoRequest() {
    // Unlike the other boss requests here, this one carries no guild id.
    Send(gameRequest(Request::GuildBossSupportInfo));
}

void NetworkManagerBase::SendGuildBossSupportRequest(bool forJewels) {
    Send(guildRequest(Request::GuildBossSupport).flag(forJewels));
}

// Despite the name, this sends the request that starts the battle.
void NetworkManagerBase::SendGuildBossBattleStartResult() {
    Send(guildRequest(Request::GuildBossBattleStart));
}

// Passes on what Send returns, so the caller can react to it; the other guild requests drop that
// value.
bool NetworkManagerBase::SendGuildBossBattleUpdateHPRequest(unsigned int damage) {
    return Send(guildRequest(Request::GuildBossBattleUpdateHP).u32(damage));
}

void NetworkManagerBase::SendGuildBossBattleEndRequest(unsigned int damage) {
    const GuildInfo& guild = UserDataManager::Instance()->guild;
    // The flag is cleared before the check below, so it is off whether or not a request goes out.
    // The const reference doesn't prevent this, since ownMember is a pointer to a record outside
    // the const object.
    if (guild.ownMember) guild.ownMember->fighting = false;
    // The server has ended the battle already: it wouldn't answer.
    if (!guild.boss || !guild.boss->battle.running) return doNextAction();
    // Reached only while a boss is known and its battle is running. Otherwise the damage isn't
    // sent, and doNextAction() runs at once instead of waiting for a reply.
    Send(guildRequest(Request::GuildBossBattleEnd).u32(damage));
}
