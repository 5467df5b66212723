/*
 * Checks how a camp mission finds its row, whether enough members are free to start it, and how
 * its time runs out. The fixture writes a small mission table and takes all heroes and units away
 * from the account, so each test hands out just the members it needs. A mission starts from its
 * id, and init has to run before its places are looked at.
 */
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/TableFile.h"

namespace {

class CampMissionTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        // A chain of three, the last of which leads to a mission that doesn't exist.
        const auto row = [](int id, int next, int slots) {
            return std::vector<int>{id, 5, next, 0, 0, 3, 60, slots, 1000};
        };
        writePackage("res/Data/camp_mission.dat",
                     TableFile::grid(
                         {row(1, 11, 3), row(11, 12, 2), row(12, 99, 7)},
                         {{"1|1|1", "", "300001|300002", "10|20"}, {"2|1", "", "", ""}, {"1", "", "", ""}}));
        writePackage("res/Data/string_camp_mission_name_kr.dat",
                     TableFile::texts({"first", "second", "third"}));
        platform::Files::setFolders(package, writable);

        account->set(ACCOUNT_LEVEL, 5);
        // Clears ownership and absence, as a member left over would fill a place unasked.
        for (const auto* list : {&account->heroes, &account->units}) {
            for (const auto& record : *list) {
                record->set(PLAYER_OWNED, 0);
                record->onCampMission = false;
            }
        }
        mission.id = 1;
    }

    PlayerInfo* own(PlayerInfo* record) {
        record->set(PLAYER_OWNED, 1);
        return record;
    }

    CampMissionInfo mission;
};

TEST_F(CampMissionTest, GoesAlongItsChain) {
    mission.init(true);
    EXPECT_EQ(mission.id, 1);
    EXPECT_EQ(mission.name, "first");
    EXPECT_EQ(mission.rewards, (std::vector<Reward>{{300001, 10}, {300002, 20}}));

    mission.stepCount = 2;
    // Two steps lead from 1 over 11 to 12. That row asks for seven places, but only five are
    // given.
    mission.init(true);
    EXPECT_EQ(mission.id, 12);
    EXPECT_EQ(mission.name, "third");
    EXPECT_EQ(mission.slotCount, 5);

    mission.init(false);
    // An id of 0 tells that no mission is left.
    EXPECT_EQ(mission.id, 0);
}

TEST_F(CampMissionTest, EachIdleMemberFillsOnePlace) {
    mission.init(true);
    PlayerInfo* const first = own(account->heroes[0].get());
    own(account->heroes[1].get());
    own(account->units[0].get());
    EXPECT_FALSE(mission.checkCanStart());
    EXPECT_TRUE(mission.slots[1].fillable);
    // Two heroes fill two places. The idle unit doesn't fill the third, which waits for another
    // hero.
    EXPECT_FALSE(mission.slots[2].fillable);

    own(account->heroes[2].get());
    EXPECT_TRUE(mission.checkCanStart());

    first->onCampMission = true;
    own(account->heroes[3].get());
    EXPECT_TRUE(mission.checkCanStart());
    mission.slots[0].requiredId = first->get(PLAYER_ID);
    // Three heroes are still idle, but the first place now asks for one who is away.
    EXPECT_FALSE(mission.checkCanStart());
}

TEST_F(CampMissionTest, CountsDownPastItsEnd) {
    mission.endTime = app::FTAddSec(app::FTGetNow(), 90);
    EXPECT_EQ(mission.getRemaineTime(), 90);
    setTime(12, 2);
    // The clock has moved on 120 seconds, and 90 - 120 = -30: the result isn't held at zero.
    EXPECT_EQ(mission.getRemaineTime(), -30);
}

}  // namespace
