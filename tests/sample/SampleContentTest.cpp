/*
 * Loads the sample content through the game's own code and checks what comes out. One test opens
 * the animations in res/Ani and follows their names down to slots and images. The other builds
 * players, gear and the infinity levels from the design tables, and takes any line in the log as a
 * failure. Both walk whatever the folder and the listed tables hold, so a new animation or row is
 * covered without a change here.
 */
#include <filesystem>

#include "Classes/Game/Data/DesignTables.h"
#include "platform/services/Log.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/DrawingTest.h"

// The packer has its own reading of the formats: what it writes and the game loads
// has to come out whole.
TEST_F(DrawingTest, SampleSetsLoadWithAllThatTheyName) {
    for (const auto& file : std::filesystem::directory_iterator(CONTENT_FOLDER "res/Ani")) {
        if (file.path().extension() != ".gap") continue;
        const std::string name = file.path().stem();
        SCOPED_TRACE(name);
        KSAnimationInfo* ani = graphics->loadAniData(name, 1, true, false, true);
        // ASSERT ends the test here because the loops below read through ani. The checks after it
        // are EXPECTs, so one run can report several broken names.
        ASSERT_TRUE(ani);
        for (size_t i = 0; i < ani->groupNames.size(); ++i) EXPECT_GE(ani->groupSlots[i], 0);
        for (size_t i = 0; i < ani->linkNames.size(); ++i) EXPECT_GE(ani->linkSlots[i], 0);
        for (size_t i = 0; i < ani->particleNames.size(); ++i) EXPECT_GE(ani->particleSlots[i], 0);

        for (int row = 0; row < std::ssize(ani->subs); ++row) {
            for (int frame = 0; frame < std::ssize(ani->subs[row].frames); ++frame) {
                const auto& objects = ani->subs[row].frames[frame].objects;
                for (int i = 0; i < std::ssize(objects); ++i) {
                    if (!objects[i].isImage()) continue;
                    const KSImage* image = graphics->getImage(ani, row, frame, i);
                    EXPECT_TRUE(image && image->width > 0) << row << '/' << frame << " object " << i;
                }
            }
        }
        graphics->freeAniData(ani, true);
    }
}

// Buffs without a meaning, and steps of an upgrade that a table lacks, show in the log.
TEST_F(AccountTest, SampleTablesGiveNoReasonToComplain) {
    std::string log;
    // The reader keeps a reference to the local log, so it has to be taken off before the test
    // returns, as the last line does.
    platform::setLogReader([&](auto, auto, std::string_view text) { log.append(text).append("\n"); });

    for (const eTable table : {TABLE_HERO, TABLE_UNIT, TABLE_ARMOR_CAR, TABLE_ZOMBIE, TABLE_UPGRADE_BASE,
                               TABLE_GOLD_STORAGE, TABLE_BASE_UNIT}) {
        for (int row = 0; row < DesignTables::table(table).rowCount(); ++row) {
            const int id = DesignTables::table(table).getInt(row, 1);
            PlayerInfo player;
            player.set(PLAYER_ID, id);
            player.set(PLAYER_KIND, DesignTables::getDataKind(id));
            player.set(PLAYER_OWNED, 1);
            player.initSkill();
            player.calBaseStat(1);
            while (!player.enchant.isEmpty()) player.doEnchant(false);
            while (!player.evolution.isEmpty()) player.doEvolution(false);
            // The two loops above stop once the next upgrade is empty, so a step missing on the
            // way gets its chance to log. Clearing afterwards keeps one id's lines from being
            // blamed on the next.
            EXPECT_EQ(log, "") << id;
            log.clear();
        }
    }

    const KSExcel& gear = DesignTables::table(TABLE_HERO_GEAR);
    for (int row = 0; row < gear.rowCount(); ++row) {
        ItemInfo item;
        item.set(GEAR_ID, gear.getInt(row, 1));
        item.calBaseStat();
        while (!item.enchant.isEmpty()) item.doEnchant(1, false, false);
        EXPECT_EQ(log, "") << gear.getInt(row, 1);
        log.clear();
    }

    account->infinity.loadLevelData();
    EXPECT_EQ(log, "");
    platform::setLogReader({});
}
