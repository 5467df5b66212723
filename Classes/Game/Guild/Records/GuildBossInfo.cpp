/*
 * Builds the guild's boss from a packet and the guild_boss table, ranks the members by damage and
 * reports the damage of a running battle. Decode reads the changing values and then loads the
 * fixed ones by level. In battle, procDamage runs each frame and sends what battle.pendingDamage
 * has gathered.
 */
#include "Classes/Game/Guild/Records/GuildBossInfo.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "net/NetworkManager.h"
#include "net/transport/BInPacket.h"
#include "platform/services/Log.h"

namespace {

constexpr float reportInterval = 1;  // seconds

}  // namespace

GuildBossInfo::GuildBossInfo(BInPacket& packet, const GuildInfo& guild) {
    Decode(packet);
    initSlot();
    for (const auto& member : guild.members) {
        // These are plain pointers to members that the guild owns, so they hold no longer than
        // those do.
        if (member->bossDamage > 0) joinMembers.push_back(member.get());
    }
    reOderJoinMembers();
}

void GuildBossInfo::Decode(BInPacket& packet) {
    // The reads must keep the order of the packet: level and state as one byte each, then value
    // and time as eight.
    level = packet.Get<uint8_t>();
    state = packet.Get<uint8_t>();
    value = packet.Get<uint64_t>();
    time = app::ULL2FT(packet.Get<uint64_t>());
    loadGuildBossInfo();
}

// A level that the table lacks has a boss without HP, name and rewards.
void GuildBossInfo::loadGuildBossInfo() {
    const KSExcel table("guild_boss");
    const int row = table.findRow(0, level);
    if (row < 0) platform::logAssertion("Classes/Game/GuildBossInfo", __func__, __LINE__);

    supportGoal = table.getInt(row, 1);
    unitCode = table.getInt(row, 2);
    // The table counts HP in units of 10000. The product is made in 64 bits, since an entry of
    // 500000 already gives 5000000000.
    maxHp = uint64_t{10000} * table.getInt(row, 3);
    name = row < 0 ? std::string() : DesignTables::getName(unitCode);

    rewards = {};
    rewards[0] = {table.getInt(row, 5), table.getInt(row, 6)};
    std::ranges::copy(rewardsInRow(table, row, 1, 2, 2), rewards.begin() + 1);
    rewards[3] = {table.getInt(row, 8), table.getInt(row, 9)};
}

void GuildBossInfo::initSlot() {
    for (NormalBattleInfo& deck : decks) deck.clearSlots();
}

void GuildBossInfo::addJoinMember(GuildMember* member) {
    // Adds a member once and at the end; the order by damage is up to reOderJoinMembers.
    if (std::ranges::find(joinMembers, member) == joinMembers.end()) joinMembers.push_back(member);
}

// Runs with every hit of a battle, and a stable sort allocates.
void GuildBossInfo::reOderJoinMembers() {
    if (std::ranges::is_sorted(joinMembers, std::ranges::greater(), &GuildMember::bossDamage)) return;
    // Members with equal damage keep their places relative to each other.
    std::ranges::stable_sort(joinMembers, std::ranges::greater(), &GuildMember::bossDamage);
}

void GuildBossInfo::procDamage() {
    battle.reportTimer -= KSGraphics::Instance()->rawFrameTime;
    if (battle.reportTimer >= 0) return;

    // Starts over even if there is nothing to send, so the next look is a full second away.
    battle.reportTimer = reportInterval;
    if (battle.pendingDamage <= 0) return;

    // What can't be sent now is part of a later report.
    constexpr int64_t mostDamage = std::numeric_limits<uint32_t>::max();
    // The request takes 32 bits. Of 5000000000 pending, 4294967295 go out now and 705032705
    // remain. If the request isn't sent, nothing is subtracted.
    const auto damage = static_cast<uint32_t>(std::min(battle.pendingDamage, mostDamage));
    if (NetworkManager::Instance()->SendGuildBossBattleUpdateHPRequest(damage))
        battle.pendingDamage -= damage;
}

void GuildBossInfo::resetDamage() {
    // The first report comes after a full interval, not in the first frame.
    battle.reportTimer = reportInterval;
    battle.pendingDamage = 0;
}
