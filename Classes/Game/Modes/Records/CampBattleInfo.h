#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "Classes/Game/Data/ClientUserInfo.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"

class KSExcel;
class Player;

// An attack on the player's own camp.
struct CampBattleHistory {
    _FILETIME time;
    uint64_t userId = 0;
    uint32_t value = 0;
    std::string name;
    bool won = false;  // the two gains are 0 otherwise
    uint32_t gain1 = 0;
    uint32_t gain2 = 0;
};

// A place in the camp battles' ranking, the best first. What its values count is the
// server's business.
struct CampBattleRankerInfo {
    void Decode(BInPacket& packet);

    uint32_t rank = 0;
    int value1 = 0;
    int value2 = 0;
    ClientUserInfoEx user;
};

// Camp battles: the player attacks another camp, which the game defends by itself.
class CampBattleInfo {
public:
    enum LogState : uint8_t { LOG_UNUSED = 0, LOG_FOUGHT = 1, LOG_WON = 2 };

    // One of the day's ten battles.
    struct BATTLESTAGELOG {
        void reset();

        LogState state = LOG_UNUSED;
        bool won = false;
        int material1 = 0;  // plundered
        int material2 = 0;
        int gold = 0;
        ClientUserInfo opponent;
        ClientUserInfo ownDeck;
    };

    // A member of the opponent's deck that comes again and again.
    struct DeploySlot {
        int id = -1;  // none
        int face = 0;
        int squadSize = 0;
        int deployed = 0;  // of the squad, by a wave of the base since its last turn
        float cooldown = 0;
        float cooldownLeft = 0;
        float cost = 0;
    };

    CampBattleInfo();
    void release();

    // ---- The battle ----
    void setInfo();
    void procBattle();  // each frame
    void addStorage(int amount);

    void setHistoryForNet(BInPacket& packet);

    // ---- The day's battles, kept in a file ----
    void initBattleLog();
    void saveBattleLog();
    void loadBattleLog();
    BATTLESTAGELOG* currentBattle();  // null outside the day's

    NormalBattleInfo deck;
    int currentLog = 0;
    std::array<BATTLESTAGELOG, 10> logs;
    std::deque<CampBattleHistory> history;  // the newest last, at most 15
    bool newRecord = false;
    int credited = 0;  // camps today, 0 to 10
    int searchPrice = 0;
    int material1 = 0;  // plundered in the last battle
    int material2 = 0;
    int gold = 0;
    bool advance = false;  // a battle has just ended: on to the next camp
    std::vector<CampBattleRankerInfo> rankers;

    std::unique_ptr<ClientUserInfoEx> opponent;
    std::vector<std::unique_ptr<PlayerInfo>> opponentUnits;  // of its base
    std::vector<std::unique_ptr<PlayerInfo>> opponentBuildings;

    // ---- The opponent's side ----
    Player* opponentHero = nullptr;
    bool heroPresent = false;
    float heroTimer = 0;
    float heroPeriod = 0;
    std::array<DeploySlot, 5> slots;
    int cursor = 0;  // the slot whose turn it is
    float storage = 0;
    float storageMax = 0;

private:
    void resetInfo();
    void setStage(const KSExcel& table);
    void setBase();
    void setSlots();

    void addHero();
    void procHero();
    void placeFirstUnits();
    void procSlots();
    void deploy(int index);

    bool readBattleLog();
    bool readBattle(const ByteBuffer& content, BATTLESTAGELOG& log);

    DelayInfo incomeTimer;
    bool started = false;
    float heroReturnDelay = 0;
    float cooldownFactor = 1;
    float costFactor = 1;
};
