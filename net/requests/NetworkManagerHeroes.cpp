/*
 * Builds and sends the requests that open, improve and equip heroes, gear and army units. Heroes
 * and units have the same layout for level-ups and for skill level-ups, so two local helpers write
 * those and only the request id differs. Owned records go by 64-bit ids and kinds to be opened by
 * 32-bit codes.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

namespace {

// Each material is a 64-bit id with a 16-bit count. Three of A and one of B go out as 2, A, 3, B,
// 1, where the leading 2 is the number of entries and not of items.
RequestPacket levelUp(Request::Id id, uint64_t record, const std::vector<UsedItem>& materials) {
    const auto write = [](RequestPacket& packet, const UsedItem& item) {
        packet.u64(item.uid).u16(item.count);
    };
    return gameRequest(id).u64(record).list(materials, write);
}

// The flags stand on either side of the skill number. Both are bool, so swapping active and second
// would compile and ask for a different skill.
RequestPacket skillLevelUp(Request::Id id, uint64_t record, bool active, int skill, bool second) {
    return gameRequest(id).u64(record).flag(active).u8(skill).flag(second);
}

}  // namespace

// ---- Heroes ----

void NetworkManagerBase::SendHeroOpenRequest(int code, bool forJewels) {
    SEND(gameRequest(Request::HeroOpen).u32(code).flag(forJewels));
}

void NetworkManagerBase::SendHeroLevelUpRequest(uint64_t hero, const std::vector<UsedItem>& materials) {
    SEND(levelUp(Request::HeroLevelUp, hero, materials));
}

void NetworkManagerBase::SendHeroSkillLevelUpRequest(uint64_t hero, bool active, int skill, bool second) {
    SEND(skillLevelUp(Request::HeroSkillLevelUp, hero, active, skill, second));
}

void NetworkManagerBase::SendHeroGearChangeRequest(uint64_t hero, const std::vector<GearChange>& changes) {
    // Each change is written as a pair, the slot in one byte and then the gear's id, so one
    // request can cover several slots.
    const auto write = [](RequestPacket& packet, const GearChange& change) {
        packet.u8(change.slot).u64(change.gear);
    };
    Send(gameRequest(Request::HeroGearChange).u64(hero).list(changes, write));
}

// ---- Gear ----

void NetworkManagerBase::SendGearInvenExpandRequest() { Send(gameRequest(Request::GearInvenExpand)); }

void NetworkManagerBase::SendSellGearRequest(const std::vector<uint64_t>& gear) {
    Send(gameRequest(Request::SellGear).list(gear));
}

// The gear to improve comes first and stays outside the list, whose count covers the materials
// alone.
void NetworkManagerBase::SendGearLevelUpRequest(uint64_t gear, const std::vector<uint64_t>& materials) {
    Send(gameRequest(Request::GearLevelUp).u64(gear).list(materials));
}

void NetworkManagerBase::SendGearEnchantRequest(uint64_t gear, bool isProtected) {
    Send(gameRequest(Request::GearEnchant).u64(gear).flag(isProtected));
}

// One 64-bit field serves both sorts of material, and the flag before it says whether the id
// belongs to an item.
void NetworkManagerBase::SendGearGradeUpRequest(uint64_t gear, bool materialIsItem, uint64_t material) {
    Send(gameRequest(Request::GearGradeUp).u64(gear).flag(materialIsItem).u64(material));
}

// ---- Army units ----

void NetworkManagerBase::SendUnitOpenRequest(int code) { SEND(gameRequest(Request::UnitOpen).u32(code)); }

void NetworkManagerBase::SendUnitLevelUpRequest(uint64_t unit, const std::vector<UsedItem>& materials) {
    SEND(levelUp(Request::UnitLevelUp, unit, materials));
}

void NetworkManagerBase::SendUnitSkillLevelUpRequest(uint64_t unit, bool active, int skill, bool second) {
    Send(skillLevelUp(Request::UnitSkillLevelUp, unit, active, skill, second));
}

void NetworkManagerBase::SendUnitEnchantRequest(uint64_t unit) {
    SEND(gameRequest(Request::UnitEnchant).u64(unit));
}

void NetworkManagerBase::SendUnitEvolutionRequest(uint64_t unit) {
    SEND(gameRequest(Request::UnitEvolution).u64(unit));
}
