/*
 * Builds the list of gear from queries and compares the codes in the order they are listed, for a
 * hero's view, for sale and for each kind of upgrade. The list is a snapshot of the account that
 * has to be built again once isOutdated() says so. The worth of a piece as material and the gauge
 * that previews a level up are checked here as well, without any screen.
 */
#include "Classes/Game/Heroes/GearList.h"

#include "Classes/Game/Heroes/GearPreview.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "tests/fixtures/AccountTest.h"

namespace {

class GearListTest : public AccountTest {
protected:
    ItemInfo* add(int code, int level = 1) {
        // Numbers each piece by the count so far, which keeps them distinct as long as none is
        // removed.
        ItemInfo* const gear = account->addGearItem(code, account->gear.size() + 1);
        gear->set(GEAR_LEVEL, level);
        gear->calBaseStat();
        return gear;
    }

    // A place holds either a piece of gear or a stone, so a null from gearAt() below count() means
    // that a stone stands there.
    std::vector<int> listed(const GearList::Query& query) {
        list.build(query);
        std::vector<int> codes;
        for (int i = 0; i < list.count(); ++i)
            codes.push_back(list.gearAt(i) ? list.gearAt(i)->get(GEAR_ID)
                                           : list.stoneAt(i)->get(ETC_ITEM_ID));
        return codes;
    }

    GearList list;
};

TEST_F(GearListTest, TheHerosOwnGearStandsFirst) {
    add(701301);
    add(701101);
    add(701203, 9);
    add(705205);
    add(701201, 2);
    add(703202);

    // For hero 2 the four pieces coded 70x2xx lead in each arrangement, and the rest follow. A
    // filter of 1 lets through codes ending in 1, while slot counts from 0: slot 2 finds 701203.
    const struct {
        GearList::Query query;
        std::vector<int> expected;
    } cases[] = {
        {{.hero = 2}, {705205, 703202, 701201, 701203, 701101, 701301}},
        {{.hero = 2, .arrangement = GearList::BY_LEVEL}, {701203, 701201, 703202, 705205, 701101, 701301}},
        {{.hero = 2, .arrangement = GearList::BY_SLOT}, {701201, 703202, 701203, 705205, 701101, 701301}},
        {{.hero = 3, .filter = 1}, {701301, 701101, 701201}},
        {{.hero = 1, .slot = 2}, {701203}},
    };
    for (const auto& c : cases) EXPECT_EQ(listed(c.query), c.expected);
}

TEST_F(GearListTest, OnlySpareGearIsSoldOrUsedUp) {
    const ItemInfo* const target = add(701101, 10);
    // This piece is worn, so it may appear in none of the lists below, though its level would do.
    account->findHero(2)->addGear(add(701201, 10), true);
    add(701301, 10);
    add(701301, 9);
    add(703101, 30);
    add(701104, 10);
    add(701102, 10);
    for (const int stone : {69054, 69055}) account->addItem(stone, 1, stone);

    // The target is for sale but is never its own material. For a grade one of the two 701301
    // qualifies, although they differ in level alone, and gear comes before stones.
    const struct {
        GearList::Query query;
        std::vector<int> expected;
    } cases[] = {
        {{.forSale = true}, {703101, 701101, 701102, 701104, 701301, 701301}},
        {{.upgrade = GEAR_UPGRADE_LEVEL, .target = target}, {703101, 701104, 701301, 701301}},
        {{.upgrade = GEAR_UPGRADE_ENCHANT, .target = target}, {}},
        {{.upgrade = GEAR_UPGRADE_GRADE, .target = target}, {701301, 69055}},
    };
    for (const auto& c : cases) EXPECT_EQ(listed(c.query), c.expected);
}

TEST_F(GearListTest, ItIsCutAtItsCapacityAndNoticesNewGear) {
    for (int i = 0; i < 300; ++i) add(701101);
    list.build({});
    EXPECT_EQ(list.count(), GearList::capacity);
    EXPECT_EQ(list.gearAt(GearList::capacity), nullptr);

    EXPECT_FALSE(list.isOutdated());
    add(701101);
    EXPECT_TRUE(list.isOutdated());
}

TEST_F(GearListTest, AMaterialIsWorthItsGradeAndLevel) {
    const ItemInfo* const material = add(701101, 3);
    EXPECT_EQ(LobbyHeroManager::getLevelupExpOneMaterial(material), 2650);
    EXPECT_EQ(LobbyHeroManager::getLevelupCostOneMaterial(material), 540);
}

TEST_F(GearListTest, ThePreviewComesBackFromBeyondTheLastLevel) {
    GearPreview preview;
    preview.reset(*add(701101, 8));
    const auto settle = [&] {
        int bursts = 0;
        // Ten seconds in steps of a sixtieth, adding up the bursts that the gauge reports.
        for (int frame = 0; frame < 600; ++frame) bursts += preview.procGauge(1.0f / 60);
        return bursts;
    };

    preview.addExp(1650);
    preview.addExp(50'000);
    EXPECT_EQ(settle(), 2);
    EXPECT_EQ(preview.shownLevel(), 10);

    // The gauge stops at level 10, but the surplus is remembered. Taking the 50,000 away again
    // leaves the first 1650, which is 1650 / 4700 or about 35 percent of level 8, and going down
    // gives no bursts.
    preview.addExp(-50'000);
    EXPECT_EQ(settle(), 0);
    EXPECT_EQ(preview.shownLevel(), 8);
    EXPECT_NEAR(preview.shownShare(), 1650.0f / 4700, 0.01f);
}

}  // namespace
