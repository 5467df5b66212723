#pragma once

#include <cstdint>
#include <string>

#include "engine/FileTime.h"

class BInPacket;

// One guild in a list of guilds.
class GuildListInfo {
public:
    virtual ~GuildListInfo() = default;
    virtual void Decode(BInPacket& packet);

    uint64_t id = 0;
    std::string name;
    int symbol = 0;
    int edge = 0;
    int level = 0;
    int joinType = 0;
    int memberCount = 0;
};

// A guild that the account has applied to.
class GuildWaiterClientInfo : public GuildListInfo {
public:
    void Decode(BInPacket& packet) override;

    _FILETIME time;
};
