/*
 * Tests the camp battle without its screens: how the opponent's side is priced and deployed, how
 * the list of attacks is read from packets, and how the day's log survives on the phone. The
 * battle tests write a one-row table, build an opponent from the account's own records, call
 * setInfo and then advance the battle in fixed steps. The log tests assemble files number by
 * number, load them and compare the result with either the stored values or a fresh start.
 */
#include "engine/files/KSFile.h"
#include "net/transport/CCipher.h"
#include "tests/fixtures/BattleTest.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/TableFile.h"

namespace {

// Against a camp with a leader, an army unit and a second hero.
class CampBattleTest : public BattleTest {
protected:
    void SetUp() override {
        BattleTest::SetUp();
        // 90 seconds; the leader comes after 2 and is back after 5.
        writePackage("res/Data/camp_battle.dat", TableFile::grid({{0, 0, -1, 90000, 2000, 2000, 5000}}));
        platform::Files::setFolders(package, writable);

        mode.opponent = std::make_unique<ClientUserInfoEx>();
        // Copies of the account's own records, so that enemiesOf can recognise them by id. The
        // order matters: the first is the leader, and the next two fill deploy slots 0 and 1.
        for (const PlayerInfo* record : {hero(0), unit(0), hero(1)}) {
            mode.opponent->members.push_back(std::make_unique<PlayerInfoForNet>());
            mode.opponent->members.back()->copyFrom(*record);
        }
        // Each pair is an object and its level; the 4 comes back as the level of opponentUnits[0].
        mode.opponent->objects = {
            {OBJECT_OWN_BASE, 4}, {BUILDING_INCOME, 3}, {BUILDING_STORAGE, 3}, {BUILDING_COST, 9}};
        mode.deck.clearSlots();
        battle->setState(BATTLE_RUNNING);
    }

    const PlayerInfo* hero(int index) { return account->heroes[index].get(); }
    const PlayerInfo* unit(int index) { return account->units[index].get(); }

    // Advances in steps of a quarter second, which a float holds exactly, so the sum does not
    // drift: 1.75 seconds are seven steps and 0.25 is just one.
    void play(float seconds) {
        graphics->frameTime = 0.25f;
        for (float time = 0; time < seconds; time += graphics->frameTime) {
            mode.procBattle();
            units->calDrawOrder();
        }
    }
    int enemiesOf(const PlayerInfo* record) const {
        int count = 0;
        for (int i = 0; i < units->enemyCount(); i++)
            count += units->getEnemy(i)->get(PLAYER_ID) == record->get(PLAYER_ID);
        return count;
    }

    CampBattleInfo& mode = UserDataManager::Instance()->campBattle;
};

TEST_F(CampBattleTest, TheOpponentsBaseSetsItsPrices) {
    // The map may differ from call to call, so one call would prove little. Were nine maps equally
    // likely, a hundred calls would miss the forbidden 6 about eight times in a million.
    for (int i = 0; i < 100; i++) {
        mode.setInfo();
        ASSERT_GE(battle->stage.map, 1);
        ASSERT_LE(battle->stage.map, 9);
        ASSERT_NE(battle->stage.map, 6);
    }
    EXPECT_EQ(mode.opponentUnits[0]->get(PLAYER_LEVEL), 4);
    EXPECT_FALSE(mode.opponentUnits[1]->get(PLAYER_OWNED));

    // The factor counts in ten-thousandths: 9000 would turn a cost of 200 into 180. It must differ
    // from 10000, or the cost check below would also pass if the factor were ignored.
    const int factor = mode.opponentBuildings[BUILDING_COST - FIRST_BASE_BUILDING]->get(PLAYER_PRODUCTION);
    EXPECT_NE(factor, 10000);
    EXPECT_FLOAT_EQ(mode.slots[0].cost, unit(0)->get(PLAYER_COST) * factor / 10000.0f);
    EXPECT_EQ(mode.slots[0].squadSize, unit(0)->get(PLAYER_SQUAD_SIZE));
    // A hero comes alone, whatever squad an army unit brings. The slot after him has no member and
    // is marked by the id -1.
    EXPECT_EQ(mode.slots[1].squadSize, 1);
    EXPECT_EQ(mode.slots[2].id, -1);
}

TEST_F(CampBattleTest, TheOpponentsLeaderReturns) {
    mode.setInfo();
    play(1.75f);
    EXPECT_FALSE(mode.heroPresent);
    play(0.5f);
    ASSERT_TRUE(mode.opponentHero);
    EXPECT_TRUE(mode.opponentHero->enemySide);

    mode.opponentHero->removed = true;  // gone before anyone saw him die
    // Twenty steps make up the 5 seconds, yet the leader has to be absent still, with his pointer
    // cleared since the unit is gone. He comes back within the four steps that follow.
    play(5);
    EXPECT_EQ(mode.opponentHero, nullptr);
    play(1);
    EXPECT_NE(mode.opponentHero, nullptr);
}

TEST_F(CampBattleTest, TheOpponentsMembersTakeTurns) {
    // The deck is first written as numbers, index and kind apart. setSlot then turns them into
    // members, so it has to come after both and after the unit is marked as owned.
    mode.deck.set(1, 0);
    mode.deck.set(DECK_KIND + 1, KIND_UNIT);
    account->units[0]->set(PLAYER_OWNED, 1);
    mode.deck.setSlot();
    mode.setInfo();
    play(0.25f);
    EXPECT_EQ(enemiesOf(unit(0)), 1);
    EXPECT_EQ(enemiesOf(hero(1)), 1);
    EXPECT_EQ(units->heroCount(), 1);

    // Without cooldowns only the storage decides who comes. With 9 in it the hero's 5 could be
    // paid, but the turn belongs to slot 0, which costs 10.
    for (CampBattleInfo::DeploySlot& slot : mode.slots) slot.cooldownLeft = 0;
    mode.slots[0].cost = 10;
    mode.slots[1].cost = 5;
    mode.storageMax = 100;
    mode.storage = 9;
    play(0.25f);
    EXPECT_EQ(enemiesOf(unit(0)), 1);  // too dear, and the hero has to wait for it

    // 15 pays for both turns, 10 and then 5, which leaves 0 and brings the cursor back to slot 0.
    // The hero's turn is spent although no second hero appears.
    mode.storage = 15;
    play(0.25f);
    EXPECT_EQ(enemiesOf(unit(0)), 2);
    EXPECT_EQ(enemiesOf(hero(1)), 1);  // a hero fights once at a time
    EXPECT_EQ(mode.cursor, 0);
    EXPECT_FLOAT_EQ(mode.storage, 0);
}

// Sixteen attacks arrive, numbered 0 to 15, and number 0 has to go, so the front holds 1. Only the
// last was won, and only a won one carries two more numbers. That nothing remains in the packet
// shows that the reader follows this difference.
TEST_F(CampBattleTest, TheLastFifteenAttacksAreKept) {
    mode.history.clear();
    for (uint32_t i = 0; i < 16; i++) {
        const bool won = i == 15;
        ServerMessage message(1);
        message.u64(0).u64(7).u32(i).text("Ann").u8(won);
        if (won) message.u32(30).u32(40);
        BInPacket packet = message.received();
        // Takes off the two bytes in front of the fields that setHistoryForNet reads.
        packet.Get<uint16_t>();
        mode.setHistoryForNet(packet);
        EXPECT_EQ(packet.remaining(), 0);
    }
    ASSERT_EQ(mode.history.size(), 15u);
    EXPECT_EQ(mode.history.front().value, 1u);
    EXPECT_EQ(mode.history.back().gain2, 40u);
}

// The day's battles on the phone.
class CampBattleLogTest : public AccountTest {
protected:
    // Little-endian numbers; a text has its length in front with the highest byte first.
    struct Content {
        // Writes four bytes for each number, lowest first: 300 becomes 2C 01 00 00 and -1 four
        // times FF. Returns itself so that calls can be chained.
        Content& add(std::initializer_list<int> numbers) {
            for (const int number : numbers) {
                for (int shift = 0; shift < 32; shift += 8)
                    bytes.push_back(static_cast<uint8_t>(number >> shift));
            }
            return *this;
        }
        // The length is passed apart from the letters, so that a test can claim more than it
        // writes.
        Content& text(uint8_t length, std::string_view letters) {
            bytes.insert(bytes.end(), {0, 0, 0, length});
            bytes.insert(bytes.end(), letters.begin(), letters.end());
            return *this;
        }
        ByteBuffer bytes;
    };

    // The deck, then one battle that was won.
    static Content begin() {
        // Eleven numbers for the deck, led by hero 1 with hero 0 in slot 1. Then come state, won
        // flag, the second material before the first, gold and the two powers.
        return Content().add({1, 0, -1, -1, -1, -1, 1, -1, -1, -1, -1}).add({2, 1, 20, 10, 300, 5000, 4000});
    }

    // The checksum covers the plain bytes, so it is computed and appended first; then everything,
    // checksum included, is encrypted in place.
    static ByteBuffer file(Content content) {
        content.add({static_cast<int>(KSFile::crc32(content.bytes.data(), content.bytes.size()))});
        CCipher::Encrypt(content.bytes.data(), content.bytes.data(), content.bytes.size(), nullptr);
        return content.bytes;
    }

    void load(const ByteBuffer& bytes, int tickets) {
        writeDownload("hwl2_net_camp.dat", bytes);
        // The tickets have to be set before loading, because the log is judged by them: a full 10
        // means a new day and drops it.
        account->set(ACCOUNT_CAMP_TICKETS, tickets);
        mode.loadBattleLog();
    }

    void expectFresh(const char* name) {
        for (const auto& log : mode.logs) EXPECT_EQ(log.state, CampBattleInfo::LOG_UNUSED) << name;
        EXPECT_EQ(mode.deck.getLeader(), account->heroes[0].get()) << name;
        EXPECT_EQ(mode.deck.get(1), -1) << name;
    }

    CampBattleInfo& mode = UserDataManager::Instance()->campBattle;
    // Each name is followed by a number and a count of members, here 0. The nine zeros are the
    // states of the other nine logs, which are unused and take up no more than that.
    const ByteBuffer whole =
        file(begin().text(2, "Me").add({30, 0}).text(3, "Bob").add({31, 0}).add({0, 0, 0, 0, 0, 0, 0, 0, 0}));
};

TEST_F(CampBattleLogTest, ComesBackAsItWas) {
    load(whole, 9);
    const CampBattleInfo::BATTLESTAGELOG& log = mode.logs[0];
    EXPECT_EQ(log.state, CampBattleInfo::LOG_WON);
    EXPECT_TRUE(log.won);
    EXPECT_EQ(log.material1, 10);
    EXPECT_EQ(log.material2, 20);
    EXPECT_EQ(log.gold, 300);
    EXPECT_EQ(log.ownDeck.totalPower, 5000);
    EXPECT_EQ(log.opponent.name, "Bob");
    EXPECT_EQ(log.opponent.totalPower, 4000);
    EXPECT_EQ(mode.deck.getLeader(), account->heroes[1].get());
    EXPECT_EQ(mode.deck.getSlot(1), account->heroes[0].get());

    // Saving has to give back the same file byte for byte, so reading and writing agree on order
    // and size.
    mode.saveBattleLog();
    EXPECT_EQ(KSFile::Instance()->readApplicationData("hwl2_net_camp.dat"), whole);

    load(whole, 10);  // all tickets: a new day
    expectFresh("new day");
}

TEST_F(CampBattleLogTest, ADamagedOneStartsAgain) {
    ByteBuffer changed = whole;
    changed[60] ^= 1;
    // The first three cases fail at the checksum or are too short to have one. The others carry a
    // correct checksum, so the reader itself has to notice a length of 200 with too little behind
    // it, seven members that do not follow, or the state 3.
    const struct {
        const char* name;
        ByteBuffer bytes;
    } cases[] = {
        {"changed byte", changed},
        {"cut", {whole.begin(), whole.end() - 9}},
        {"shorter than its check", {1, 2, 3}},
        {"long name", file(begin().text(200, "Me").add({30, 0}))},
        {"too many members", file(begin().text(2, "Me").add({30, 7}))},
        {"unknown state", file(Content().add({0, 0, 0, 0, 0, 0, 1, 1, 1, 1, 1, 3}))},
    };
    for (const auto& c : cases) {
        // A good log is loaded first, so that a fresh state afterwards has to come from a reset
        // and not from values never touched. The damaged file must not stay on the phone either.
        load(whole, 9);
        load(c.bytes, 9);
        expectFresh(c.name);
        EXPECT_NE(KSFile::Instance()->readApplicationData("hwl2_net_camp.dat"), c.bytes) << c.name;
    }
}

}  // namespace
