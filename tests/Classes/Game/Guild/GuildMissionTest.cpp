/*
 * Checks the guild's missions below the screen: which of them a level brings, how far they are,
 * and which units are in them. The server's message says which units are away but not in which
 * mission, so that part comes from a file in the client. The tests therefore load the same message
 * again after changing the table or the file. A damaged file may cost the places of the units but
 * must not stop the loading.
 */
#include "Classes/Game/Data/DesignTables.h"
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "tests/fixtures/GuildTest.h"

class GuildMission : public GuildTest {
protected:
    void SetUp() override {
        GuildTest::SetUp();
        // Three of the four missions belong to level 3, and the last of them has no row among the
        // names, so its name stays empty.
        writeTable("guild_mission", {{10300001, 0, 2, 100, 0, 0},
                                     {10300002, 0, 3, 100, 4, 50},
                                     {10300003, 0, 3, 200, 0, 0},
                                     {10300004, 0, 3, 300, 0, 0}});
        writeTable("guild_mission_name_kr", {{10300002}, {10300003}}, {{"Scouts"}, {"Guards"}});
        DesignTables::loadExcelData();

        // Mission 55 is not in the table and has to be skipped. Mission 1 has exactly its goal of
        // 100, while mission 2 has 201 of 200 and is cut down to 200.
        message.missions = {{1, 100, {1, 2}}, {55, 9, {1}}, {2, 201, {}}};
        message.missionUnits = {501, 502, 503, 999, 0};
        for (int i = 0; i < 4; ++i) units.push_back(addUnit(1001 + i, 501 + i));
        // This unit has 0 for its second number, and the message lists a 0 among the units that
        // are away. The two must not be taken for a match.
        unowned = addUnit(1010, 0);
    }

    // With its checksum, as the game saves it.
    void writeSlotFile(const std::vector<int>& numbers) {
        KSFile& file = *KSFile::Instance();
        ByteBuffer content;
        file.writeCursor = 0;
        for (const int number : numbers) file.fsWriteSint32(content, number);
        // The checksum is taken over the plain numbers, before it is appended itself. Encryption
        // comes last and covers both, so the order cannot be changed.
        file.fsWriteUint32(content, KSFile::crc32(content.data(), content.size()));
        CCipher::Encrypt(content.data(), content.data(), static_cast<int>(content.size()), nullptr);
        writeDownload(slotFile, content);
    }

    static constexpr auto slotFile = "hwl2_guild_mission.dat";
    GuildMessage message;
    std::vector<PlayerInfo*> units;
    PlayerInfo* unowned = nullptr;
};

TEST_F(GuildMission, AreThoseOfTheGuildsLevel) {
    message.load();
    ASSERT_EQ(guild.missions.size(), 3u);
    EXPECT_EQ(guild.missions[0]->name, "Scouts");
    EXPECT_EQ(guild.missions[0]->get(GUILD_MISSION_REWARD), 50);
    EXPECT_EQ(guild.missions[2]->name, "");

    // Only more than the goal ends one here.
    EXPECT_EQ(guild.findMission(1)->get(GUILD_MISSION_PROGRESS), 100);
    EXPECT_FALSE(guild.findMission(1)->completed);
    EXPECT_EQ(guild.findMission(1)->findJoinMember(2)->contribution, 50u);
    EXPECT_EQ(guild.findMission(1)->findJoinMember(3), nullptr);
    EXPECT_EQ(guild.findMission(2)->get(GUILD_MISSION_PROGRESS), 200);
    EXPECT_TRUE(guild.findMission(2)->completed);

    EXPECT_TRUE(units[2]->onGuildMission);
    EXPECT_FALSE(units[3]->onGuildMission);
    EXPECT_FALSE(unowned->onGuildMission);

    // The next guild knows nothing of the units of the last one.
    message.missionUnits = {504};
    message.load();
    EXPECT_FALSE(units[2]->onGuildMission);
    EXPECT_TRUE(units[3]->onGuildMission);
}

TEST_F(GuildMission, FindTheirUnitsInAFile) {
    message.load();
    guild.findMission(1)->addUnit(units[0]);
    guild.findMission(2)->addUnit(units[1]);
    guild.findMission(3)->addUnit(units[2]);
    guild.findMission(3)->addUnit(units[3]);  // back by the next time
    guild.saveMissionSlotData();

    // Mission 2 is gone from the table now. The others must find their units by number, since
    // mission 3 has moved up a place and its position would lead to the wrong units.
    writeTable("guild_mission", {{10300002, 0, 3, 100, 4, 50}, {10300004, 0, 3, 300, 0, 0}});
    DesignTables::loadExcelData();
    message.load();
    EXPECT_EQ(guild.findMission(1)->units, std::vector{units[0]});
    // Two units were saved for mission 3, but the message does not list 504 as away, so only the
    // first one returns.
    EXPECT_EQ(guild.findMission(3)->units, std::vector{units[2]});

    // Deleting a unit that is in another mission must leave this one unchanged.
    guild.findMission(1)->deleteUnit(units[2]);
    EXPECT_TRUE(guild.findMission(1)->isInSlot(units[0]));
    guild.findMission(1)->deleteUnit(units[0]);
    EXPECT_FALSE(guild.findMission(1)->isInSlot(units[0]));
}

TEST_F(GuildMission, StartEmptyWithADamagedFile) {
    const auto unitsAfterLoad = [&] {
        message.load();
        return guild.findMission(1)->units.size();
    };
    // Read in order: one mission, its number 1, one unit in it, unit 1001. This intact file shows
    // that the zeros below come from the damage.
    writeSlotFile({1, 1, 1, 1001});
    EXPECT_EQ(unitsAfterLoad(), 1u);

    ByteBuffer damaged = KSFile::Instance()->readApplicationData(slotFile).value();
    // A single flipped bit no longer fits the checksum, so nothing of the file is used.
    damaged[9] ^= 1;
    writeDownload(slotFile, damaged);
    EXPECT_EQ(unitsAfterLoad(), 0u);
    // Three bytes are too short even for the checksum of four.
    writeDownload(slotFile, {1, 2, 3});
    EXPECT_EQ(unitsAfterLoad(), 0u);

    // Counts end with the file.
    writeSlotFile({0x7fffffff, 1, 0x7fffffff, 1001});
    EXPECT_EQ(unitsAfterLoad(), 1u);
    // A negative count means no entries, although the checksum is right.
    writeSlotFile({-1, 1, -1, 1001});
    EXPECT_EQ(unitsAfterLoad(), 0u);
}
