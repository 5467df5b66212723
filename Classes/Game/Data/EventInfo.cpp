/*
 * Decodes events, their rewards and the player's progress from server packets, and adds the
 * rewards that stand in tables instead. The order of the reads is the packet's layout, so a value
 * nobody needs must still be read. An EventInfo handles its extra text last, because that depends
 * on the type and may add triggers behind those of the packet.
 */
#include "Classes/Game/Data/EventInfo.h"

#include <algorithm>
#include <cstdint>

#include "engine/files/KSExcel.h"
#include "net/transport/BInPacket.h"
#include "platform/services/JsonObject.h"
#include "platform/services/Log.h"

namespace {

constexpr int rouletteSlots = 6;

int byteIn(const Json::Value& object, const char* key) {
    // Anything outside 0 to 255 counts as 0. So does NaN, for which both comparisons fail.
    const double number = platform::numberIn(object, key);
    return number >= 0 && number <= UINT8_MAX ? static_cast<int>(number) : 0;
}

// One for each field of the count column.
void addRewards(std::vector<Reward>& rewards, const KSExcel& table, int row, int countColumn, int codeColumn,
                int amountColumn) {
    // Field n of the code column belongs to field n of the amount column.
    for (int field = 0; field < table.getCountInString(row, countColumn); ++field) {
        rewards.push_back(
            {table.getIntInString(row, codeColumn, field), table.getIntInString(row, amountColumn, field)});
    }
}

std::vector<Reward> readRewards(BInPacket& packet) {
    std::vector<Reward> rewards;
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        const int code = packet.Get<int>();
        rewards.push_back({code, packet.Get<int>()});
    }
    return rewards;
}

}  // namespace

EventInfo::EventInfo(BInPacket& packet) {
    id = packet.Get<int>();
    active = packet.Get<uint8_t>();
    display = packet.Get<uint8_t>();
    start = app::ULL2FT(packet.Get<uint64_t>());
    end = app::ULL2FT(packet.Get<uint64_t>());

    // The conditions aren't kept, but skipping their bytes would shift all that follows.
    for (int conditions = packet.Get<uint8_t>(); conditions > 0; --conditions) packet.Get<uint8_t>();
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        Window& window = windows.emplace_back();
        for (int* part : {&window.startHour, &window.startMinute, &window.endHour, &window.endMinute})
            *part = packet.Get<uint8_t>();
    }

    title = packet.GetString();
    // It has to wait in a local, since the type that decides how to read it comes after it in the
    // packet.
    const std::string extra = packet.GetString();
    type = packet.Get<uint8_t>();
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        const int trigger = packet.Get<int>();
        triggers.push_back({trigger, readRewards(packet)});
    }

    readExtra(extra);
}

void EventInfo::readExtra(const std::string& json) {
    const Json::Value extra = platform::parseJsonObject(json);
    // Without a valid object the event keeps what the packet gave it, so an EVENT_NAMED keeps that
    // type.
    if (!extra.isObject()) return platform::logAssertion("Classes/Game/EventInfo", __func__, __LINE__);

    animationId = byteIn(extra, "ANI_ID");
    buttonId = byteIn(extra, "BUTTON_ID");
    link = platform::textIn(extra, "URL");
    description = platform::textIn(extra, "DESC");

    if (type == EVENT_SHOP || type == EVENT_SPECIAL_SHOP) storeCode = byteIn(extra, "IAP_CODE");
    if (type == EVENT_SPECIAL_SHOP) special = byteIn(extra, "SPECIAL");
    if (type == EVENT_CHAIN_PAY) addChainRewards();
    if (type != EVENT_NAMED) return;

    // The name replaces the type, which lets the rest of the game tell these events apart by type
    // alone. An unknown name leaves it at EVENT_NAMED.
    const std::string name = platform::textIn(extra, "TYPE");
    if (name == "TRIGGER_FIRST_PURCHASE") {
        type = EVENT_FIRST_PURCHASE;
        addFirstPurchaseRewards();
    } else if (name == "TRIGGER_NOTICE") {
        type = EVENT_NOTICE;
        linkPage = platform::textIn(extra, "URLPAGE");
    }
}

void EventInfo::addFirstPurchaseRewards() {
    // All rewards of row 0 go into one trigger with the id 0. Column 3 serves twice, for the
    // number of fields and for the codes.
    addRewards(triggers.emplace_back().rewards, KSExcel("first_paid"), 0, 3, 3, 4);
}

void EventInfo::addChainRewards() {
    const KSExcel table("chain_paid");
    for (int row = 0; row < table.rowCount(); ++row) {
        // Each row becomes a trigger of its own with exactly two rewards, so the triggers follow
        // the order of the rows.
        triggers.push_back(
            {0,
             {{table.getInt(row, 6), table.getInt(row, 7)}, {table.getInt(row, 9), table.getInt(row, 10)}}});
    }
}

void RewardEventInfo::load(std::string_view name) {
    // The rows are appended below, so a second load would otherwise pile up on the first. The
    // claimed counts stay as they are.
    release();
    const KSExcel table(name);
    for (int row = 0; row < table.rowCount(); ++row) {
        rowIds.push_back(table.getInt(row, 0));
        addRewards(normalRewards, table, row, 0, 1, 2);
        addRewards(specialRewards, table, row, 3, 4, 5);
    }
}

void RewardEventInfo::release() {
    rowIds.clear();
    normalRewards.clear();
    specialRewards.clear();
}

void RouletteEventInfo::load(BInPacket& packet) {
    value = packet.Get<int>();
    spinsLeft = packet.Get<int16_t>();
    // The packet carries no count for the slots; exactly six bytes follow.
    slots.resize(rouletteSlots);
    for (int& slot : slots) slot = packet.Get<uint8_t>();
}

void RouletteEventInfo::Reset() {
    value = spinsLeft = 0;
    // Only the values are cleared: the list keeps its length, which is 0 before the first load.
    std::ranges::fill(slots, 0);
}

UserEvent::UserEvent(BInPacket& packet) {
    key = packet.Get<uint64_t>();
    eventId = packet.Get<int>();
    claimed = packet.Get<int16_t>();
    available = packet.Get<int16_t>();
    time = app::ULL2FT(packet.Get<uint64_t>());
}

void HyperQuestEventInfo::load(BInPacket& packet) {
    id = packet.Get<int>();
    name = packet.GetString();
    animationId = packet.Get<uint8_t>();
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        Goal& goal = goals.emplace_back();
        goal.type = packet.Get<uint8_t>();
        goal.code = packet.Get<int>();
        goal.value = packet.Get<int>();
        goal.rewards = readRewards(packet);
    }
    packet.Get<uint64_t>();
}
