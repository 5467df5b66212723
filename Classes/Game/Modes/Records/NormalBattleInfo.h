#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "Classes/Game/Data/Stat.h"

class BInPacket;
class ClientUserInfo;
class PlayerInfo;

// Indexes into the account's lists, -1 for an empty slot.
enum eDeckStat {
    DECK_LEADER = 0,  // a hero; members follow in 1 to 5
    DECK_KIND = 6,    // of the leader; of the members in 7 to 11
    DECK_GOLD = 12,   // collected in a Warigari battle
    DECK_VEHICLE = 13,
    DECK_STATS = 14,
};

// Where the player stands in the league of hero battles.
struct MuhanWarUserInfo {
    int league = 0;
    uint32_t rank = 0;  // the best has 0
    uint32_t score = 0;
};

// The player's choice for one kind of battle: a leading hero, up to five members, a
// vehicle. It keeps list indexes, which outlive the lists, and the records they mean.
class NormalBattleInfo : public Stat {
public:
    static constexpr int members = 5;

    struct Ranker {
        uint32_t score = 0;
        std::unique_ptr<ClientUserInfo> user;
    };

    NormalBattleInfo();
    ~NormalBattleInfo();

    PlayerInfo* getSlot(int slot) const;  // 0 leader, 1 to 5 members, 13 vehicle
    int getSlotType(int slot) const;
    PlayerInfo* getLeader() const { return leader; }
    PlayerInfo* getHeroSlot() const { return leader; }
    PlayerInfo* getVehicle() const { return vehicle; }
    bool isInSlot(const PlayerInfo* record) const;
    bool isInHeroSlot(const PlayerInfo* record) const { return record && record == leader; }
    bool isInVehicleSlot(const PlayerInfo* record) const { return record && record == vehicle; }
    std::vector<PlayerInfo*> fighters() const;     // the leader and the members that there are
    PlayerInfo* findRecord(int id) const;          // among them
    bool hasMember(int lastSlot = members) const;  // beside the leader, up to this slot

    int setSlot();         // finds the records of all indexes and returns the total power
    void clearSlots();     // all but the gold
    void forgetRecords();  // the lists are about to go
    bool addSlotIdx(PlayerInfo* record, int slot);
    bool addSlot(PlayerInfo* record);  // into the first free one
    void removeSlot(const PlayerInfo* record);
    void setLeader(PlayerInfo* record);
    void setLeaderID(uint64_t uid);
    void addVehicleSlot(PlayerInfo* record);
    void removeVehicleSlot();

    int getTotalPower();
    void setClassNum();
    int copyTo(ClientUserInfo& user);  // returns the total power

    // Whether the choice differs from the one at the last call.
    bool checkChangeSlot();
    bool checkChangeSlotTower();
    PlayerInfo* getSavedLeader() const { return savedLeader; }  // the one at that call

    void setSlotInfoForNet(BInPacket& packet);
    static void setUserInfoForNet(MuhanWarUserInfo& info, BInPacket& packet);
    void setTopRankerInfoForNet(BInPacket& packet);
    void rankPlayer(int rank, uint32_t score);  // among them, as far as they go

    int totalPower = 0;
    std::array<int, 4> classCounts{};
    std::array<PlayerInfo*, 3> towers{};  // of the stage deck; the camp is defended by them too

    MuhanWarUserInfo league;
    std::vector<Ranker> rankers;

private:
    int slotOf(const PlayerInfo* record) const;  // -1 for none
    void putSlot(int slot, const PlayerInfo* record);

    PlayerInfo* leader = nullptr;
    PlayerInfo* vehicle = nullptr;
    std::array<PlayerInfo*, members> member{};
    PlayerInfo* savedLeader = nullptr;
    std::array<PlayerInfo*, members> savedMember{};
    std::array<PlayerInfo*, 3> savedTowers{};
};
