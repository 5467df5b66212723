/*
 * Tracks a mission's progress and who contributed to it: init takes the state from the server, and
 * addProgress adds to it afterwards. Both cap the stored progress at the goal, so
 * GUILD_MISSION_GOAL must be set before either runs.
 */
#include "Classes/Game/Guild/Records/GuildMissionInfo.h"

#include <algorithm>

#include "net/transport/BInPacket.h"

GuildMissionInfo::GuildMissionInfo() {
    setStat(GUILD_MISSION_STATS);
    set(GUILD_MISSION_NUMBER, -1);
}

void GuildMissionInfo::init(BInPacket& packet) {
    const auto progress = packet.Get<uint32_t>();
    const auto goal = static_cast<uint32_t>(get(GUILD_MISSION_GOAL));
    completed = progress > goal;
    set(GUILD_MISSION_PROGRESS, static_cast<int>(std::min(progress, goal)));

    participants.clear();
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        Participant& participant = participants.emplace_back();
        participant.userId = packet.Get<uint64_t>();
        participant.contribution = packet.Get<uint32_t>();
    }
}

// The pointer holds only until participants grows or is cleared.
GuildMissionInfo::Participant* GuildMissionInfo::findJoinMember(uint64_t userId) {
    const auto found = std::ranges::find(participants, userId, &Participant::userId);
    return found == participants.end() ? nullptr : &*found;
}

void GuildMissionInfo::addProgress(uint64_t userId, uint32_t amount) {
    const int64_t goal = get(GUILD_MISSION_GOAL);
    // Summed in 64 bits, so a large amount can't overflow. With goal 100 and progress 90, an
    // amount of 25 stores 100 and completes the mission, while the participant is credited with
    // all 25.
    const int64_t progress = int64_t{get(GUILD_MISSION_PROGRESS)} + amount;
    if (progress >= goal) completed = true;
    set(GUILD_MISSION_PROGRESS, static_cast<int>(std::min(progress, goal)));

    if (Participant* const participant = findJoinMember(userId)) {
        participant->contribution += amount;
    } else {
        participants.push_back({userId, amount});
    }
}

void GuildMissionInfo::deleteUnit(const PlayerInfo* unit) {
    const auto found = std::ranges::find(units, unit);
    if (found != units.end()) units.erase(found);
}

bool GuildMissionInfo::isInSlot(const PlayerInfo* unit) const {
    return std::ranges::find(units, unit) != units.end();
}
