/*
 * Builds the account's guild from one server message and keeps it current as members come, go and
 * change roles. load drops the old records, reads the blocks in the order in which they lie in the
 * packet, and at the end links the account's own member to the boss. The members vector owns the
 * members, while master, ownMember, the boss's joinMembers and the lobby screen's selection are
 * plain pointers to them. Whatever destroys a member must therefore clear those pointers too.
 */
#include "Classes/Game/Guild/Records/GuildInfo.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/files/KSExcel.h"
#include "net/transport/BInPacket.h"
#include "platform/services/Log.h"

namespace {

template <class T>
uint64_t userIdOf(const std::unique_ptr<T>& entry) {
    return entry->user->userId;
}

// Records that the account doesn't own have no uid, nor do empty slots.
PlayerInfo* findArmyUnit(uint64_t uid) {
    return uid == 0 ? nullptr : UserDataManager::Instance()->findUnitID(uid, KIND_UNIT);
}

}  // namespace

GuildInfo::GuildInfo() {
    setStat(GUILD_STATS);
    set(GUILD_LEVEL, 1);
}

// ---- From the server ----

void GuildInfo::load(BInPacket& packet) {
    // The fight is copied out before release destroys the boss. With no boss yet, bossBattle hands
    // its fight over and is left empty, so a later load can't take it twice.
    const GuildBossInfo::Battle battle = boss ? boss->battle : std::exchange(bossBattle, {});
    release();

    readGuild(packet);
    readMembers(packet);
    readWaiters(packet);
    // Follows readGuild, since it picks the missions by the guild's level, and precedes
    // readMissions, which looks them up. It also clears onGuildMission on the units;
    // readMissionUnits sets it again and loadMissionSlotData relies on it.
    initMission();
    readMissions(packet);
    readMissionUnits(packet);
    loadMissionSlotData();
    readSkills(packet);
    boss = std::make_unique<GuildBossInfo>(packet, *this);
    boss->battle = battle;
    if (!battle.running) boss->battle.pendingDamage = 0;  // nobody reports it any more
    readRecords(packet);

    findOwnMember();
    loadState = GUILD_LOADED;
}

void GuildInfo::readGuild(BInPacket& packet) {
    id = packet.Get<uint64_t>();
    name = packet.GetString();
    symbol = packet.Get<uint8_t>();
    edge = packet.Get<uint8_t>();
    notice = packet.GetString();
    set(GUILD_LEVEL, packet.Get<uint8_t>());
    set(GUILD_EXP, packet.Get<int>());
    setExp();
    joinType = packet.Get<uint8_t>();
    joinLevelLimit = packet.Get<uint8_t>();
    time = app::ULL2FT(packet.Get<uint64_t>());
}

void GuildInfo::readMembers(BInPacket& packet) {
    presenceCount = 0;
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        GuildMember& member = *members.emplace_back(std::make_unique<GuildMember>(packet));
        if (member.role == GUILD_MASTER) master = &member;
        if (member.presenceDone) ++presenceCount;
    }
    // Highest role first; equal roles keep the server's order. Sorting moves the unique_ptrs and
    // not the members, so master still points to the right one.
    std::ranges::stable_sort(members, std::ranges::greater(),
                             [](const auto& member) { return member->role; });
}

void GuildInfo::readWaiters(BInPacket& packet) {
    for (int left = packet.Get<uint8_t>(); left > 0; --left)
        waiters.push_back(std::make_unique<GuildWaiter>(packet));
}

void GuildInfo::readMissions(BInPacket& packet) {
    GuildMissionInfo unknown;  // takes what follows the number of one that the tables lack
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        GuildMissionInfo* const mission = findMission(packet.Get<int16_t>());
        if (!mission) platform::logAssertion("Classes/Game/GuildInfo", __func__, __LINE__);
        (mission ? mission : &unknown)->init(packet);
    }
}

void GuildInfo::readMissionUnits(BInPacket& packet) {
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        if (PlayerInfo* const unit = findArmyUnit(packet.Get<uint64_t>())) unit->onGuildMission = true;
    }
}

void GuildInfo::readSkills(BInPacket& packet) {
    constexpr int skillCount = 9;
    skills.resize(skillCount);
    for (GuildSkillInfo& skill : skills) {
        skill.level = packet.Get<uint8_t>();
        // The packet holds the experience only for a level other than 0. Reading it regardless
        // would shift all that follows.
        if (skill.level != 0) skill.exp = packet.Get<uint32_t>();
    }
}

void GuildInfo::readRecords(BInPacket& packet) {
    // Each count is one byte, so at most 255 + 255 = 510 records arrive. That is just maxRecords,
    // so addRecord drops none here once release has emptied the list.
    for (const GuildRecord::Kind kind : {GuildRecord::CHAT, GuildRecord::HISTORY}) {
        for (int left = packet.Get<uint8_t>(); left > 0; --left) readRecord(packet, kind);
    }
    // The two kinds arrive as separate blocks. Sorting by time mixes them and puts the oldest in
    // front, where addRecord removes.
    std::ranges::stable_sort(records, {}, [](const GuildRecord& record) { return app::FT2ULL(record.time); });
}

// The account's own entry brings its decks for the boss and the time of its supports.
void GuildInfo::findOwnMember() {
    UserDataManager& account = *UserDataManager::Instance();
    ownMember = findMember(account.userId);
    if (!ownMember) return;

    for (size_t i = 0; i < boss->decks.size(); ++i) {
        const GuildMember::BossDeck& uids = ownMember->bossDecks[i];
        // The leader is set by uid without a lookup, whereas slots 1 to 5 are added only if the
        // account has the unit.
        if (uids[0] != 0) boss->decks[i].setLeaderID(uids[0]);
        for (size_t slot = 1; slot < uids.size(); ++slot) {
            if (PlayerInfo* const unit = findArmyUnit(uids[slot])) boss->decks[i].addSlot(unit);
        }
    }
    account.timers[TIMER_GUILD_SUPPORT] = ownMember->supportDayTime;
}

// bossBattle and the units' onGuildMission marks outlive this; load deals with both.
void GuildInfo::release() {
    removeMemberAll();
    missions.clear();
    skills.clear();
    records.clear();
    boss.reset();
    loadState = GUILD_LOADING;
}

// The boss, the skills, the records and the missions themselves remain until the next release.
void GuildInfo::leave() {
    id = 0;
    removeMemberAll();
    callUnitsBack();
}

void GuildInfo::setExp() {
    const KSExcel table("guild_level");
    const int row = table.findRow(0, get(GUILD_LEVEL));
    if (row >= 0) set(GUILD_NEXT_EXP, table.getInt(row, 1));
}

void GuildInfo::addRecord(GuildRecord record) {
    if (records.size() == maxRecords) records.erase(records.begin());
    records.push_back(std::move(record));
}

void GuildInfo::readRecord(BInPacket& packet, GuildRecord::Kind kind) {
    GuildRecord record;
    record.kind = kind;
    if (kind == GuildRecord::CHAT) record.userId = packet.Get<uint64_t>();
    record.time = app::ULL2FT(packet.Get<uint64_t>());
    record.text = packet.GetString();
    addRecord(std::move(record));
}

// ---- Members ----

GuildMember* GuildInfo::findMember(uint64_t userId) const {
    const auto found = std::ranges::find(members, userId, userIdOf<GuildMember>);
    return found == members.end() ? nullptr : found->get();
}

GuildMember* GuildInfo::memberLogin(uint64_t userId) { return setOnline(userId, true); }

void GuildInfo::memberLogOff(uint64_t userId) { setOnline(userId, false); }

GuildMember* GuildInfo::setOnline(uint64_t userId, bool online) {
    GuildMember* const member = findMember(userId);
    if (!member) return nullptr;

    member->online = online;
    member->lastLogin = app::FTGetNow();
    return member;
}

void GuildInfo::changeMemberRole(uint64_t userId, int role) {
    if (GuildMember* const member = findMember(userId)) member->role = role;
}

// Both the old and the new master must be known, or nothing changes. Demoting first matters when
// userId is already the master: the second assignment then gives the role back.
void GuildInfo::masterChange(uint64_t userId) {
    GuildMember* const member = findMember(userId);
    if (!master || !member) return platform::logAssertion("Classes/Game/GuildInfo", __func__, __LINE__);

    master->role = GUILD_MEMBER;
    member->role = GUILD_MASTER;
    master = member;
}

bool GuildInfo::isOnline(const GuildMember* member) const { return member == ownMember || member->online; }

// Appends without regard to the role; the next load sorts again.
void GuildInfo::memberAddRegistered(std::unique_ptr<GuildMember> member) {
    if (member->presenceDone) ++presenceCount;
    members.push_back(std::move(member));
}

bool GuildInfo::removeMember(uint64_t userId) {
    const auto found = std::ranges::find(members, userId, userIdOf<GuildMember>);
    if (found == members.end()) return false;

    const GuildMember* const member = found->get();
    // The plain pointers are compared and cleared while the member still exists; the erase below
    // destroys it.
    if (ownMember == member) ownMember = nullptr;
    if (master == member) master = nullptr;
    if (member->presenceDone) --presenceCount;
    if (boss) std::erase(boss->joinMembers, member);
    LobbyGuildMain* const screen = LobbyManager::Instance()->screen<LobbyGuildMain>();
    if (screen && screen->selectedMember == member) screen->selectedMember = nullptr;
    members.erase(found);
    return true;
}

void GuildInfo::removeMemberAll() {
    ownMember = master = nullptr;
    if (boss) boss->joinMembers.clear();
    if (LobbyGuildMain* const screen = LobbyManager::Instance()->screen<LobbyGuildMain>())
        screen->selectedMember = nullptr;
    members.clear();
    waiters.clear();
}

void GuildInfo::addWaiter(std::unique_ptr<GuildWaiter> waiter) { waiters.push_back(std::move(waiter)); }

void GuildInfo::removeWaiter(uint64_t userId) {
    const auto found = std::ranges::find(waiters, userId, userIdOf<GuildWaiter>);
    if (found != waiters.end()) waiters.erase(found);
}

void GuildInfo::approveWaiter(std::unique_ptr<GuildMember> member) {
    // Has to run before the move below, which leaves member empty. If no such waiter exists, the
    // member joins all the same.
    removeWaiter(member->user->userId);
    memberAddRegistered(std::move(member));
}
