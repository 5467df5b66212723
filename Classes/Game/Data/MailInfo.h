/*
 * Holds a mail as plain data, either empty or filled once from a packet, with a bound on the
 * presents it takes from there.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "engine/FileTime.h"

class BInPacket;

// One mail with its presents.
struct MailInfo {
    static constexpr int maxRewards = 20;

    MailInfo() = default;
    explicit MailInfo(BInPacket& packet);

    uint64_t id = 0;
    std::string title;
    std::string message;
    std::vector<Reward> rewards;
    bool received = false;
    _FILETIME time;
};
