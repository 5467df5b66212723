/*
 * Sets up the missions for the guild's level and remembers on disk which army units are on which.
 * The server tells only that a unit is on some mission, through onGuildMission; which one comes
 * from the file, and loadMissionSlotData joins the two. It therefore needs the list from
 * initMission and the server's marks first. callUnitsBack undoes both sides, the mark and the
 * mission's list of units.
 */
#include <algorithm>
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Guild/Records/GuildInfo.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/ByteReader.h"
#include "engine/files/KSExcel.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "platform/services/Log.h"

namespace {

// How many missions; of each its number, its count of units and their ids; then a
// checksum. All of it is enciphered.
constexpr auto missionSlotFile = "hwl2_guild_mission.dat";

std::string missionName(const KSExcel& names, int id) {
    const int row = names.findRow(0, id);
    if (row < 0) platform::logAssertion("Classes/Game/GuildInfo", __func__, __LINE__);
    return names.getString(row, 0);
}

}  // namespace

void GuildInfo::callUnitsBack() {
    for (const auto& unit : UserDataManager::Instance()->units) unit->onGuildMission = false;
    for (const auto& mission : missions) mission->units.clear();
}

void GuildInfo::initMission() {
    constexpr std::pair<int, int> slotAndColumn[] = {{GUILD_MISSION_NUMBER, 0},
                                                     {GUILD_MISSION_LEVEL, 2},
                                                     {GUILD_MISSION_GOAL, 3},
                                                     {GUILD_MISSION_SHOWN, 4},
                                                     {GUILD_MISSION_REWARD, 5}};

    callUnitsBack();
    missions.clear();

    const KSExcel& table = DesignTables::table(TABLE_GUILD_MISSION);
    const KSExcel names("guild_mission_name_" + KSGraphics::Instance()->language());
    for (int row = 0; row < table.rowCount(); ++row) {
        if (table.getInt(row, 2) != get(GUILD_LEVEL)) continue;

        GuildMissionInfo& mission = *missions.emplace_back(std::make_unique<GuildMissionInfo>());
        for (const auto& [slot, column] : slotAndColumn) mission.set(slot, table.getInt(row, column));
        mission.name = missionName(names, mission.get(GUILD_MISSION_NUMBER));
        // From here on the number counts from 0, as findMission expects it: id 10300003 becomes 2.
        // The name above is looked up by the full id, so this step goes last.
        mission.add(GUILD_MISSION_NUMBER, -GuildMissionInfo::firstId);
    }
}

GuildMissionInfo* GuildInfo::findMission(int number) const {
    const auto found = std::ranges::find(
        missions, number, [](const auto& mission) { return mission->get(GUILD_MISSION_NUMBER); });
    return found == missions.end() ? nullptr : found->get();
}

void GuildInfo::saveMissionSlotData() const {
    KSFile& file = *KSFile::Instance();
    ByteBuffer content;
    file.writeCursor = 0;
    file.fsWriteSint32(content, static_cast<int>(missions.size()));
    for (const auto& mission : missions) {
        file.fsWriteSint32(content, mission->get(GUILD_MISSION_NUMBER));
        file.fsWriteSint32(content, static_cast<int>(mission->units.size()));
        for (const PlayerInfo* unit : mission->units) file.fsWriteSint32(content, unit->get(PLAYER_ID));
    }
    // The checksum covers all that was written before it. For one mission with two units that is 5
    // values or 20 bytes, and the checksum makes it 24.
    file.fsWriteUint32(content, KSFile::crc32(content.data(), content.size()));

    CCipher::Encrypt(content.data(), content.data(), static_cast<int>(content.size()), nullptr);
    if (!file.writeApplicationData(content, missionSlotFile))
        platform::log(platform::LogPriority::Error, "GuildInfo", "could not save the units on missions");
}

void GuildInfo::loadMissionSlotData() {
    auto content = KSFile::Instance()->readApplicationData(missionSlotFile);
    constexpr size_t checksumBytes = 4;
    // The shortest valid file has 8 bytes, a mission count and the checksum.
    if (!content || content->size() < sizeof(int32_t) + checksumBytes) return;

    CCipher::Decrypt(content->data(), content->data(), static_cast<int>(content->size()), nullptr);
    const std::span clear(*content);
    const size_t length = clear.size() - checksumBytes;
    const auto checksum = static_cast<uint32_t>(ByteReader(clear.subspan(length)).s32());
    // On a mismatch nothing is taken over: the units keep the server's mark but sit on no mission.
    if (checksum != KSFile::crc32(clear.data(), length)) return;

    ByteReader reader(clear.first(length));
    for (int missionsLeft = reader.s32(); missionsLeft > 0 && reader.left() > 0; --missionsLeft) {
        // A mission that isn't in the list, say after the guild's level has changed, still has its
        // units read, so that the next number is found in the right place.
        GuildMissionInfo* const mission = findMission(reader.s32());
        for (int unitsLeft = reader.s32(); unitsLeft > 0 && reader.left() > 0; --unitsLeft) {
            PlayerInfo* const unit = UserDataManager::Instance()->findUnit(reader.s32());
            // A unit without the server's mark is skipped, so an outdated file can't put it back
            // on a mission.
            if (mission && unit && unit->onGuildMission) mission->addUnit(unit);
        }
    }
}
