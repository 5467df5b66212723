/*
 * Fills records of the account from the server's packets, one method for heroes, one for army
 * units and one for the rest. Each sets id and kind first, reads its values in the fixed order of
 * the packet, and has calBaseStat derive the stats only when all that they depend on is in place.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "net/transport/BInPacket.h"
#include "platform/services/Log.h"

void PlayerInfo::setHeroInfoForNet(BInPacket& packet, uint64_t newUid, int id) {
    setOwned(newUid, id, KIND_HERO);
    set(PLAYER_LEVEL, packet.Get<uint8_t>());
    set(PLAYER_EXP, packet.Get<uint32_t>());
    for (const SkillPlace& place : skillPlaces(KIND_HERO)) setSkill(place, packet.Get<uint8_t>());

    // The account may be told of the same hero again.
    for (ItemInfo* item : gear) {
        if (item) item->wearer = nullptr;
    }
    // The old pieces have been told already that nobody wears them, so the slots can be emptied
    // without leaving a wearer behind.
    resetGear();
    for (int slot = 0; slot < ItemInfo::slots; ++slot) {
        // The loop only counts the entries: addGear chooses the slot by the piece's own GEAR_SLOT.
        // An entry of 0 is an empty slot, and a uid that the account doesn't know is logged and
        // passed over.
        const auto gearUid = packet.Get<uint64_t>();
        if (gearUid == 0) continue;
        if (ItemInfo* const item = UserDataManager::Instance()->findGearItemID(gearUid)) {
            // Two heroes that wear one piece would both have to forget it when it goes.
            if (item->wearer) item->wearer->removeGear(item);
            addGear(item, false);
        } else {
            platform::logAssertion("Classes/Game/PlayerInfo", __func__, __LINE__);
        }
    }

    campUses = packet.Get<uint8_t>();
    campLastUse = app::ULL2FT(packet.Get<uint64_t>());
    infinityUses = packet.Get<uint8_t>();
    infinityLastUse = app::ULL2FT(packet.Get<uint64_t>());

    calBaseStat(1);
    // calBaseStat does this only for a hero that wears something, so one without gear needs the
    // call here.
    doSetCostumeIdx();
    startExpGauge();
}

void PlayerInfo::setUnitInfoForNet(BInPacket& packet, uint64_t newUid, int id) {
    setOwned(newUid, id, KIND_UNIT);
    set(PLAYER_LEVEL, packet.Get<uint8_t>());
    set(PLAYER_EXP, packet.Get<uint32_t>());
    set(PLAYER_GRADE, packet.Get<uint8_t>());
    set(PLAYER_ENCHANT, packet.Get<uint8_t>());
    set(PLAYER_EVOLUTION, packet.Get<uint8_t>());
    for (const SkillPlace& place : skillPlaces(KIND_UNIT)) {
        // The packet has a byte only for skills that the unit's row names. Reading one for a
        // missing skill would shift everything behind it.
        if (DesignTables::getData(id, place.column) > 0) setSkill(place, packet.Get<uint8_t>());
    }
    campLastUse = app::ULL2FT(packet.Get<uint64_t>());
    infinityLastUse = app::ULL2FT(packet.Get<uint64_t>());

    calBaseStat(1);
    startExpGauge();
}

void PlayerInfo::setPlayerInfoForNet(BInPacket& packet, uint64_t newUid, int id, int kind) {
    setOwned(newUid, id, kind);
    set(PLAYER_LEVEL, packet.Get<uint8_t>());
    workState = static_cast<eWorkState>(packet.Get<uint8_t>());
    workEnd = app::ULL2FT(packet.Get<uint64_t>());
    // On in both busy states; workState tells which of them it is.
    upgrading = workState != WORK_IDLE;
    // calBaseStat has no case for KIND_NONE and would do no more than reset slots.
    if (kind != KIND_NONE) calBaseStat(1);
}

void PlayerInfo::setOwned(uint64_t newUid, int id, int kind) {
    uid = newUid;
    set(PLAYER_ID, id);
    set(PLAYER_KIND, kind);
    set(PLAYER_OWNED, 1);
}
