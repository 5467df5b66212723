#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "engine/FileTime.h"

class BInPacket;
struct IAP_ITEM;

enum eEventTrigger {
    EVENT_NAMED = 0,  // its extra text says which
    EVENT_DAILY_PRESENT = 2,
    EVENT_SHOP = 3,
    EVENT_CHAIN_PAY = 9,
    EVENT_EXP_BOOST = 11,
    EVENT_GOLD_BOOST = 12,
    EVENT_SPECIAL_SHOP = 13,
    EVENT_CHAPTER_CLEAR = 15,
    EVENT_LEVEL_UP = 16,
    EVENT_FIRST_PURCHASE = 17,
    EVENT_NOTICE = 18,
    EVENT_MONTHLY_TICKET = 19,
};

// Something that goes on for a while: an offer, a notice, a reward for doing something.
class EventInfo {
public:
    struct TriggerInfo {
        int id = 0;
        std::vector<Reward> rewards;
    };
    // A daily window, in hours and minutes.
    struct Window {
        int startHour = 0;
        int startMinute = 0;
        int endHour = 0;
        int endMinute = 0;
    };

    EventInfo() = default;
    explicit EventInfo(BInPacket& packet);
    virtual ~EventInfo() = default;

    int id = 0;
    int active = 0;   // 0 off; the boosts: 2 running now
    int display = 0;  // 2: shown in the lists
    _FILETIME start;
    _FILETIME end;
    std::vector<Window> windows;
    std::string title;
    std::string description;
    int type = 0;  // eEventTrigger
    int storeCode = 0;
    int special = 0;
    int animationId = 0;
    int buttonId = 0;
    std::string link;
    std::string linkPage;
    std::vector<TriggerInfo> triggers;

    bool claimable = false;
    bool shown = false;                   // as a popup since the login, or passed over
    const IAP_ITEM* storeItem = nullptr;  // what the store sells for it

private:
    void readExtra(const std::string& json);
    void addFirstPurchaseRewards();
    void addChainRewards();
};

// An event whose steps stand in a table, a normal and a special reward for each.
class RewardEventInfo : public EventInfo {
public:
    void load(std::string_view table);
    void release();

    std::vector<int> rowIds;  // what each step asks for
    std::vector<Reward> normalRewards;
    std::vector<Reward> specialRewards;
    int normalClaimed = 0;
    int specialClaimed = 0;
    bool specialBought = false;
};

struct RouletteEventInfo {
    void load(BInPacket& packet);
    void Reset();

    int value = 0;  // kept as the server sends it
    int spinsLeft = 0;
    std::vector<int> slots;
};

// How often the player has used an event.
struct UserEvent {
    explicit UserEvent(BInPacket& packet);

    uint64_t key = 0;
    int eventId = 0;
    int claimed = 0;
    int available = 0;
    _FILETIME time;
    bool changed = false;
};

// An event with goals that the player reaches by what he owns.
struct HyperQuestEventInfo {
    enum GoalType { ALL_OTHERS = 0, OWNS_UNIT = 1, UNIT_EVOLUTION = 2, HERO_COSTUME = 3 };

    struct Goal {
        int type = ALL_OTHERS;
        int code = 0;
        int value = 0;
        std::vector<Reward> rewards;
        bool met = false;
    };

    void load(BInPacket& packet);

    int id = 0;
    std::string name;
    int animationId = 0;
    std::vector<Goal> goals;
    bool ready = false;  // one of them can be claimed
};

struct PushEventInfo {
    int id = 0;
    bool on = false;
};

// The goals of an event whose rewards have been taken, a bit for each.
struct ClaimedBits {
    static constexpr size_t goals = 32;  // later ones never count as taken
    bool has(size_t goal) const { return goal < goals && (bits >> goal & 1); }
    void add(size_t goal) { bits |= goal < goals ? 1u << goal : 0; }

    int eventId = 0;
    uint32_t bits = 0;
};
