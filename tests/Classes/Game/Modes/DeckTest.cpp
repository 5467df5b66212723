/*
 * Checks the deck of a normal battle, whose place 0 belongs to the leader and whose places 1 to 5
 * take the other members. Records are added, exchanged and removed, read from raw indexes or
 * received in a packet, and the tests then look at who stands where. The deck also keeps its total
 * power and notices changes since the last check.
 */
#include "Classes/Game/Data/ClientUserInfo.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/ServerMessage.h"

namespace {

class DeckTest : public AccountTest {
protected:
    // Six heroes and six units are owned and get known ids, so that packets can name them: 101 is
    // hero(1) and 203 is unit(3).
    void SetUp() override {
        AccountTest::SetUp();
        deck.clearSlots();
        for (int i = 0; i < 6; i++) {
            for (PlayerInfo* record : {hero(i), unit(i)}) record->set(PLAYER_OWNED, 1);
            hero(i)->uid = 100 + i;
            unit(i)->uid = 200 + i;
        }
    }

    PlayerInfo* hero(int index) { return account->heroes[index].get(); }
    PlayerInfo* unit(int index) { return account->units[index].get(); }

    NormalBattleInfo deck;
};

TEST_F(DeckTest, MembersTakeTheFirstFreePlace) {
    ASSERT_TRUE(deck.addSlotIdx(unit(0), 1));
    ASSERT_TRUE(deck.addSlotIdx(hero(1), 2));
    ASSERT_TRUE(deck.addSlotIdx(unit(2), 4));
    // Places 1, 2 and 4 are taken and 0 is for heroes who lead, so the unit goes to 3.
    EXPECT_TRUE(deck.addSlot(unit(3)));
    EXPECT_EQ(deck.getSlot(3), unit(3));
    EXPECT_EQ(deck.getSlotType(2), KIND_HERO);
    EXPECT_EQ(deck.getSlotType(3), KIND_UNIT);
    EXPECT_EQ(deck.getSlotType(5), 0);

    EXPECT_TRUE(deck.addSlot(unit(4)));
    // Place 0 is still empty, but a unit may not fill it, so the deck is full for him.
    EXPECT_FALSE(deck.addSlot(unit(5)));

    deck.removeSlot(hero(1));
    EXPECT_FALSE(deck.isInSlot(hero(1)));
    EXPECT_TRUE(deck.addSlot(unit(5)));
    EXPECT_EQ(deck.getSlot(2), unit(5));
}

TEST_F(DeckTest, RecordsChangePlacesButOnlyHeroesLead) {
    deck.addSlotIdx(hero(0), 0);
    deck.addSlotIdx(hero(1), 1);
    deck.addSlotIdx(unit(0), 4);
    // The unit already stands in 4 and the place asked for is taken, so the two change places
    // instead of one dropping out.
    ASSERT_TRUE(deck.addSlotIdx(unit(0), 1));
    EXPECT_EQ(deck.getSlot(1), unit(0));
    EXPECT_EQ(deck.getSlot(4), hero(1));

    EXPECT_FALSE(deck.addSlotIdx(unit(0), 0));
    EXPECT_FALSE(deck.addSlotIdx(hero(0), 1));  // would send the unit to the front
    EXPECT_EQ(deck.getLeader(), hero(0));
    EXPECT_EQ(deck.getSlot(1), unit(0));

    // Here the exchange is allowed, since the one who comes to the front is a hero too.
    ASSERT_TRUE(deck.addSlotIdx(hero(0), 4));
    EXPECT_EQ(deck.getLeader(), hero(1));

    PlayerInfo* const base = account->findUnit(OBJECT_OWN_BASE);
    base->set(PLAYER_OWNED, 1);
    // Place 2 is free and the record is owned, so it is the base itself that is refused.
    EXPECT_FALSE(deck.addSlotIdx(base, 2));
}

// Indexes come from files too, and the lists may have changed since.
TEST_F(DeckTest, OnlyOwnedRecordsFight) {
    hero(2)->set(PLAYER_OWNED, 0);
    // One index below the list, one of a record that isn't owned and one far beyond the end.
    // setSlot must turn them into empty places without reading outside the lists.
    for (const int index : {-5, 2, 9999}) {
        deck.set(DECK_LEADER, index);
        deck.set(1, index);
        deck.set(DECK_KIND + 1, KIND_HERO);
        deck.set(DECK_VEHICLE, index);
        EXPECT_EQ(deck.setSlot(), 0) << index;
        EXPECT_EQ(deck.getLeader(), nullptr) << index;
        EXPECT_EQ(deck.getSlot(1), nullptr) << index;
        EXPECT_EQ(deck.getVehicle(), nullptr) << index;
    }
}

TEST_F(DeckTest, NoVehicleJoinsADeckUnasked) {
    account->vehicleCount = 1;
    for (NormalBattleInfo* own : {&account->stageDeck, &account->heroBattle.deck, &account->infinity.deck}) {
        // An owned vehicle must not slip in when the stored indexes are resolved.
        own->setSlot();
        EXPECT_EQ(own->getVehicle(), nullptr);
    }
}

TEST_F(DeckTest, PowerCountsWhoIsInIt) {
    deck.addSlotIdx(hero(0), 0);
    deck.addSlotIdx(unit(0), 1);
    EXPECT_EQ(deck.totalPower, hero(0)->getPower() + unit(0)->getPower());

    ClientUserInfo copy;
    // The copy closes the gaps or keeps the order, but either way the leader is first and the unit
    // second.
    EXPECT_EQ(deck.copyTo(copy), deck.totalPower);
    ASSERT_EQ(copy.members.size(), 2u);
    EXPECT_EQ(copy.members[1]->get(PLAYER_ID), unit(0)->get(PLAYER_ID));

    deck.removeSlot(hero(0));
    // The leader's place stays empty: the unit doesn't move up, and the power falls by the hero's
    // share at once.
    EXPECT_EQ(deck.getSlot(0), nullptr);
    EXPECT_EQ(deck.totalPower, unit(0)->getPower());
}

TEST_F(DeckTest, AChangeIsNoticedOnce) {
    EXPECT_FALSE(deck.checkChangeSlot());
    deck.addSlot(unit(0));
    EXPECT_TRUE(deck.checkChangeSlot());
    // The check remembers what it has seen, so asking also resets it.
    EXPECT_FALSE(deck.checkChangeSlot());

    // Written straight into the array, so the change can only be found by comparing, and the
    // towers have a check of their own.
    deck.towers[2] = unit(1);
    EXPECT_TRUE(deck.checkChangeSlotTower());
    EXPECT_FALSE(deck.checkChangeSlotTower());
}

TEST_F(DeckTest, TheServerSendsIt) {
    // The leading byte decides whether a leader's id follows: it does for 0 and for 3 to 6, and
    // not for 1, 2, 7 and 8.
    for (int mark = 0; mark <= 8; mark++) {
        const bool hasLeader = mark == 0 || (mark >= 3 && mark <= 6);
        ServerMessage message(1);
        message.u8(mark);
        if (hasLeader) message.u64(101);
        // A filled place is a 1, the kind and the id; an empty one is a single 0. The five places
        // follow in order, from 1 to 5.
        message.u8(1).u8(1).u64(203);  // a unit
        message.u8(0);
        message.u8(1).u8(0).u64(104);  // a hero
        message.u8(1).u8(1).u64(999);  // nobody
        message.u8(1).u8(0).u64(0);
        BInPacket packet = message.received();
        // The reader starts behind the first 16 bits, so they are taken off here.
        packet.Get<uint16_t>();

        // Somebody who must be gone afterwards. From the second round on he lands in place 2,
        // which the packet leaves empty.
        deck.addSlot(unit(5));
        deck.setSlotInfoForNet(packet);
        // Ids that match nobody must still be read to the end, or whatever follows in the packet
        // would be misread.
        EXPECT_EQ(packet.remaining(), 0) << mark;
        EXPECT_EQ(deck.getLeader(), hasLeader ? hero(1) : nullptr) << mark;
        EXPECT_EQ(deck.getSlot(1), unit(3));
        EXPECT_EQ(deck.getSlot(3), hero(4));
        EXPECT_EQ(deck.getSlotType(3), KIND_HERO);
        for (const int free : {2, 4, 5}) EXPECT_EQ(deck.get(free), -1) << free;
        // What the server sends is no change of the player's, even with the member added just
        // before.
        EXPECT_FALSE(deck.checkChangeSlot());
    }
}

TEST_F(DeckTest, TopRankersReplaceTheFormerOnes) {
    // One packet with two lists, the first with one ranker and the second empty. The second call
    // goes on where the first has stopped.
    BInPacket packet =
        ServerMessage(1).u8(1).u32(7000).u64(5).u8(0).text("Ann").u8(9).u8(0).u8(0).u8(0).u8(0).received();
    packet.Get<uint16_t>();
    deck.setTopRankerInfoForNet(packet);
    ASSERT_EQ(deck.rankers.size(), 1u);
    EXPECT_EQ(deck.rankers[0].score, 7000u);
    EXPECT_EQ(deck.rankers[0].user->name, "Ann");

    deck.setTopRankerInfoForNet(packet);
    EXPECT_TRUE(deck.rankers.empty());
    EXPECT_EQ(packet.remaining(), 0);
}

}  // namespace
