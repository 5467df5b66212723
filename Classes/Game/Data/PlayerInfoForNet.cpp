/*
 * Makes a record that can stand in for a fighter out of a live record, a packet or an entry of the
 * log. Each way in first fills the id, level, kind, gear and progress that it has, then calls
 * finish, which points the gear slots at the pieces held here and has calBaseStat work out the
 * other numbers. The data has no markers between values, so the order of the reads is the format.
 */
#include "Classes/Game/Data/PlayerInfoForNet.h"

#include <algorithm>

#include "Classes/Game/Data/DesignTables.h"
#include "engine/files/KSFile.h"
#include "net/transport/BInPacket.h"

namespace {

// How far a record that isn't a hero has come, in the order of the log file.
constexpr int unitProgress[] = {PLAYER_ENCHANT, PLAYER_GRADE, PLAYER_EVOLUTION};

}  // namespace

void PlayerInfoForNet::copyFrom(const PlayerInfo& record) {
    for (const int slot : {PLAYER_ID, PLAYER_LEVEL, PLAYER_KIND}) set(slot, record.get(slot));
    for (const int slot : unitProgress) set(slot, record.get(slot));
    for (size_t i = 0; i < ownGear.size(); ++i) {
        if (record.gear[i]) {
            record.gear[i]->copyTo(ownGear[i]);
        } else {
            // An id that isn't positive makes finish leave the slot empty, even if an earlier copy
            // left a piece here.
            ownGear[i].set(GEAR_ID, -1);
        }
    }
    finish();
    // Replaces what finish has just stored: the skills aren't copied, so getPower of this object
    // would miss them.
    totalPower = record.getPower();  // the skills count too
}

void PlayerInfoForNet::clientObjectInfo(BInPacket& packet) {
    constexpr int unusedValues = 7;
    uid = packet.Get<uint64_t>();
    set(PLAYER_ID, packet.Get<uint32_t>());
    set(PLAYER_KIND, DesignTables::getDataKind(get(PLAYER_ID)));
    set(PLAYER_LEVEL, packet.Get<uint8_t>());
    // They must still be read, or what follows in the packet would start at the wrong place.
    for (int i = 0; i < unusedValues; ++i) packet.Get<uint32_t>();
}

void PlayerInfoForNet::clientHeroInfo(BInPacket& packet) {
    clientObjectInfo(packet);
    for (const SkillPlace& place : skillPlaces(KIND_HERO)) setSkill(place, packet.Get<uint8_t>());
    for (ItemInfo& item : ownGear) {
        if (packet.Get<bool>()) item.Decode(packet, false);
    }
    finish();
    doSetCostumeIdx();  // there may be one for a hero without gear
}

void PlayerInfoForNet::cliendUnitInfo(BInPacket& packet) {
    clientObjectInfo(packet);
    set(PLAYER_GRADE, packet.Get<uint8_t>());
    set(PLAYER_ENCHANT, packet.Get<uint8_t>());
    set(PLAYER_EVOLUTION, packet.Get<uint8_t>());

    initSkill();
    const auto places = skillPlaces(KIND_UNIT);
    // Two lists, each with its own count: first the active skills, then the passive ones.
    readSkills(packet, places.first(2));
    readSkills(packet, places.last(2));
    finish();
}

// The list may be longer than what such a record has.
void PlayerInfoForNet::readSkills(BInPacket& packet, std::span<const SkillPlace> places) {
    const size_t count = packet.Get<uint8_t>();
    for (size_t i = 0; i < count; ++i) {
        // Read even without a place for it: of 3 levels for 2 places the third is dropped, and the
        // reading still goes on behind the list.
        const int level = packet.Get<uint8_t>();
        if (i < places.size()) setSkill(places[i], level);
    }
}

void PlayerInfoForNet::finish() {
    set(PLAYER_OWNED, 1);
    // Has to come before calBaseStat, which adds up the options of the gear it finds here.
    for (size_t i = 0; i < ownGear.size(); ++i) {
        gear[i] = ownGear[i].get(GEAR_ID) > 0 ? &ownGear[i] : nullptr;
    }
    calBaseStat(1);
    totalPower = getPower();
}

void PlayerInfoForNet::saveFile(ByteBuffer& buffer) const {
    KSFile& file = *KSFile::Instance();
    file.fsWriteSint32(buffer, get(PLAYER_ID));
    file.fsWriteSint32(buffer, get(PLAYER_LEVEL));
    // Only keeps its place in the format: loadFile reads it and drops it.
    file.fsWriteSint32(buffer, 1);
    file.fsWriteSint32(buffer, get(PLAYER_KIND));
    if (get(PLAYER_KIND) == KIND_HERO) {
        for (const ItemInfo& item : ownGear) item.save(buffer);
    } else {
        for (const int slot : unitProgress) file.fsWriteSint32(buffer, get(slot));
    }
}

void PlayerInfoForNet::loadFile(const ByteBuffer& buffer) {
    KSFile& file = *KSFile::Instance();
    // Holds a step in the range of the byte that packets use for it: 300 becomes 255 and -1
    // becomes 0.
    const auto readStep = [&] { return std::clamp(file.fsReadSint32(buffer), 0, 255); };
    set(PLAYER_ID, file.fsReadSint32(buffer));
    set(PLAYER_LEVEL, readStep());
    file.fsReadSint32(buffer);
    set(PLAYER_KIND, file.fsReadSint32(buffer));
    if (get(PLAYER_KIND) == KIND_HERO) {
        for (ItemInfo& item : ownGear) item.load(buffer);
    } else {
        for (const int slot : unitProgress) set(slot, readStep());
    }
    finish();
}
