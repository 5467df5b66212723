/*
 * Takes the server's answers about guilds apart and puts them in two places: lasting data such as
 * gold, the guild and its timer goes into the account, while lists and results go to the lobby's
 * guild screens. A screen may be closed by the time an answer arrives, so it is looked up at that
 * moment, and the fields are read whether or not it is there. guildReplies() ties the messages to
 * their handlers; entries without a handler have no fields read here.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

// Where a player without a guild looks for one; null elsewhere.
LobbyGuildManager* searchScreen() { return LobbyManager::Instance()->screen<LobbyGuildManager>(); }

// ---- Without a guild ----

void OnCheckGuildNameExistResult(BInPacket& packet) {
    const bool exists = packet.Get<bool>();
    if (searchScreen()) searchScreen()->nameExists = exists;
}

// Gold comes as the new balance, not as the price, and is followed by the timer and the guild
// itself. The reads must keep this order. A founder has a guild now, so the screen's applications
// to other guilds are dropped.
void OnCreateGuildResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_GOLD, packet.Get<int>());
    account.timers[TIMER_GUILD_ACTION] = app::ULL2FT(packet.Get<uint64_t>());
    account.guild.load(packet);
    if (searchScreen()) searchScreen()->applications.clear();
}

// One of the screen's lists anew.
template <class Count, auto List>
void takeGuilds(BInPacket& packet) {
    // The element type is taken from the member pointer, so one template serves lists of different
    // classes.
    std::remove_reference_t<decltype(searchScreen()->*List)> guilds;
    // Count is the width of the number in the message: one byte, or two signed ones for a search,
    // where a negative number gives an empty list. The loop also ends when the packet runs out
    // before the count does.
    for (int left = packet.Get<Count>(); left > 0 && packet.remaining() > 0; --left) {
        guilds.emplace_back(std::make_unique<typename decltype(guilds)::value_type::element_type>());
        guilds.back()->Decode(packet);
    }
    // The list is replaced whole, so a repeated answer doesn't double the rows. Without a screen
    // it is dropped.
    if (searchScreen()) searchScreen()->*List = std::move(guilds);
}

// The result decides what follows in the packet: a guild after JOINED, one application after
// APPLIED, and nothing that is read after other results.
void OnJoinGuildResult(BInPacket& packet) {
    const int result = packet.Get<uint8_t>();
    if (searchScreen()) searchScreen()->joinResult = result;
    if (result == LobbyGuildManager::JOINED) UserDataManager::Instance()->guild.load(packet);
    if (result != LobbyGuildManager::APPLIED) return;

    auto application = std::make_unique<GuildWaiterClientInfo>();
    application->Decode(packet);
    // Adds to the list, where takeGuilds would replace it.
    if (searchScreen()) searchScreen()->applications.push_back(std::move(application));
}

// ---- In the guild ----

void OnApproveGuildWaiterResult(BInPacket& packet) {
    // The account's guild takes ownership of the new member. It changes before the screen sets its
    // list up again.
    UserDataManager::Instance()->guild.approveWaiter(std::make_unique<GuildMember>(packet));
    if (auto* const screen = LobbyManager::Instance()->screen<LobbyGuildMain>())
        screen->setMemberList(LobbyGuildMain::LIST_APPLICANTS);
}

// Writes the same timer as founding a guild does; the account's guild isn't touched here.
void OnWithDrawGuildResult(BInPacket& packet) {
    UserDataManager::Instance()->timers[TIMER_GUILD_ACTION] = app::ULL2FT(packet.Get<uint64_t>());
}

}  // namespace

// What a reply without fields confirms reaches all members through a notice.
GameReplies guildReplies() {
    // Static storage keeps the table alive after the call, so the returned value may refer to it.
    static constexpr GameReply replies[] = {
        {Message::CheckGuildNameExistResult, GameReply::CODED, OnCheckGuildNameExistResult},
        {Message::CreateGuildResult, GameReply::CODED, OnCreateGuildResult},
        {Message::GuildListResult, GameReply::CODED, takeGuilds<uint8_t, &LobbyGuildManager::guilds>},
        {Message::SearchGuildResult, GameReply::CODED,
         takeGuilds<int16_t, &LobbyGuildManager::searchResults>},
        {Message::JoinGuildResult, GameReply::CODED, OnJoinGuildResult},
        {Message::GuildWaiterInfoResult, GameReply::CODED,
         takeGuilds<uint8_t, &LobbyGuildManager::applications>},
        {Message::CancelGuildWaiterResult},
        {Message::ApproveGuildWaiterResult, GameReply::CODED, OnApproveGuildWaiterResult},
        {Message::WithDrawGuildResult, GameReply::CODED, OnWithDrawGuildResult},
        {Message::FireGuildMemberResult},
        {Message::ChangeGuildRoleResult},
        {Message::EntrustMasterResult},
        {Message::DismissGuildResult},
        {Message::ChangeGuildJoinTypeResult},
        {Message::ChangeGuildJoinLevelLimitResult},
        {Message::UpdateGuildNoticeResult},
        {Message::GuildChatResult},
        {Message::GuildPresenceResult},
    };
    return replies;
}
