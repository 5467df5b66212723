#pragma once

#include <array>
#include <span>

#include "Classes/Game/Data/PlayerInfo.h"
#include "platform/ByteBuffer.h"

// A member of another player's deck, or a copy of one of ours: its gear is its own.
class PlayerInfoForNet : public PlayerInfo {
public:
    void copyFrom(const PlayerInfo& record);
    void copyTo(PlayerInfoForNet& other) const { other.copyFrom(*this); }

    void clientHeroInfo(BInPacket& packet);
    void cliendUnitInfo(BInPacket& packet);

    // Its entry in the camp battle log.
    void saveFile(ByteBuffer& buffer) const;
    void loadFile(const ByteBuffer& buffer);

    std::array<ItemInfo, ItemInfo::slots> ownGear;
    int totalPower = 0;

private:
    void clientObjectInfo(BInPacket& packet);
    void readSkills(BInPacket& packet, std::span<const SkillPlace> places);
    void finish();
};
