#pragma once

#include "Classes/Game/Data/PlayerInfo.h"
#include "platform/ByteBuffer.h"

// A member of another player's deck, with gear of its own.
class PlayerInfoForNet : public PlayerInfo {
public:
    void copyTo(PlayerInfoForNet& other) const;
    void copyFrom(const PlayerInfo& record);

    void clientHeroInfo(BInPacket& packet);
    void cliendUnitInfo(BInPacket& packet);

    // Its entry in the camp battle log.
    void saveFile(ByteBuffer& buffer) const;
    void loadFile(const ByteBuffer& buffer);

    std::array<ItemInfo, ItemInfo::slots> ownGear;
    int totalPower = 0;

private:
    void clientObjectInfo(BInPacket& packet);
};
