/*
 * Builds another player and his deck from a packet or from a saved log entry. Both are plain
 * sequences, so each read must stay in the order of the writer. Grade and total power are not read
 * but derived, from the level and from the members. Decode reads the same start through init and
 * then the objects and towers of the base.
 */
#include "Classes/Game/Data/ClientUserInfo.h"

#include <algorithm>

#include "Classes/Game/Data/DesignTables.h"
#include "engine/files/KSFile.h"
#include "net/transport/BInPacket.h"

int ClientUserInfo::init(BInPacket& packet) {
    userId = packet.Get<uint64_t>();
    // Not kept, but it must be read to reach the next field; the same goes for the two after the
    // level.
    packet.Get<uint8_t>();
    name = packet.GetString();
    setLevel(packet.Get<uint8_t>());
    packet.Get<uint8_t>();
    packet.Get<uint8_t>();

    members.clear();
    const int count = packet.Get<uint8_t>();
    for (int i = 0; i < count; ++i) {
        PlayerInfoForNet& member = *members.emplace_back(std::make_unique<PlayerInfoForNet>());
        // The flag tells a hero from a unit, and each has its own layout.
        if (packet.Get<bool>()) {
            member.clientHeroInfo(packet);
        } else {
            member.cliendUnitInfo(packet);
        }
    }
    return getTotalPower();
}

void ClientUserInfo::setLevel(int newLevel) {
    constexpr int gradeColumn = 3;
    level = newLevel;
    // Level 1 is in row 0.
    grade = DesignTables::table(TABLE_ACCOUNT_LEVEL).getInt(level - 1, gradeColumn);
}

int ClientUserInfo::getTotalPower() {
    totalPower = 0;
    for (const auto& member : members) totalPower += member->totalPower;
    return totalPower;
}

// Makes new members instead of sharing them. The target must be another object, since its members
// are cleared first.
void ClientUserInfo::copyTo(ClientUserInfo& other) const {
    other.userId = userId;
    other.name = name;
    other.level = level;
    other.grade = grade;
    other.totalPower = totalPower;
    other.members.clear();
    for (const auto& member : members) {
        member->copyTo(*other.members.emplace_back(std::make_unique<PlayerInfoForNet>()));
    }
}

PlayerInfoForNet* ClientUserInfo::member(int index) const {
    return index >= 0 && index < static_cast<int>(members.size()) ? members[index].get() : nullptr;
}

// loadFile reads the same order. The user id is not written.
void ClientUserInfo::saveFile(ByteBuffer& buffer) const {
    KSFile& file = *KSFile::Instance();
    file.fsWriteSTDStringJ(buffer, name);
    file.fsWriteSint32(buffer, level);
    file.fsWriteSint32(buffer, static_cast<int>(members.size()));
    for (const auto& member : members) member->saveFile(buffer);
}

bool ClientUserInfo::loadFile(const ByteBuffer& buffer) {
    constexpr int mostMembers = 6;
    KSFile& file = *KSFile::Instance();
    name.clear();
    members.clear();
    file.fsReadSTDStringJ(buffer, name);
    // Keeps the level within the range of the byte that a packet uses for it.
    setLevel(std::clamp(file.fsReadSint32(buffer), 0, 255));
    const int count = file.fsReadSint32(buffer);
    // A cursor beyond the end means that the entry was cut short. On false the name and level are
    // already replaced and there are no members.
    const bool isWhole = file.readCursor <= static_cast<int>(buffer.size());
    if (!isWhole || count < 0 || count > mostMembers) return false;

    for (int i = 0; i < count; ++i) {
        members.emplace_back(std::make_unique<PlayerInfoForNet>())->loadFile(buffer);
    }
    getTotalPower();
    return true;
}

int ClientUserInfoEx::Decode(BInPacket& packet) {
    init(packet);

    // The objects must be complete before the towers are looked up, as these point into the
    // vector; resizing it later would leave them dangling.
    objects.resize(packet.Get<uint8_t>());
    for (Object& object : objects) {
        object.code = packet.Get<uint32_t>();
        object.level = packet.Get<uint8_t>();
    }

    towers = {};
    const size_t count = packet.Get<uint8_t>();
    for (size_t i = 0; i < count; ++i) {
        const int code = packet.Get<uint32_t>();
        // Codes beyond the third are read but dropped. A code that is not among the objects gives
        // null.
        if (i < towers.size()) towers[i] = findObject(code);
    }
    return totalPower;
}

const ClientUserInfoEx::Object* ClientUserInfoEx::findObject(int code) const {
    const auto found = std::find_if(objects.begin(), objects.end(),
                                    [code](const Object& object) { return object.code == code; });
    return found == objects.end() ? nullptr : &*found;
}

// 0 means that the base has no such object.
int ClientUserInfoEx::objectLevel(int code) const {
    const Object* const object = findObject(code);
    return object ? object->level : 0;
}
