/*
 * Checks how the login message becomes an account. The first tests log in through the server
 * fixture and look at the filled account and at the quest messages of the lobby. The last one
 * writes the message itself: the write methods append its parts to one ServerMessage, and arrive()
 * hands it over. Their order and byte counts have to match what the reader expects, since a single
 * byte too many or too few shifts all that follows.
 */
#include "engine/files/KSExcel.h"
#include "net/Messages.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/AccountTest.h"
#include "tests/fixtures/ServerMessage.h"
#include "tests/fixtures/ServerTest.h"

class AccountMessage : public ServerTest {
protected:
    void logIn() {
        startTitle();
        ASSERT_TRUE(entersGame());
    }
};

TEST_F(AccountMessage, FillsTheAccountToItsLastByte) {
    network->market = MARKET_GAMECENTER;  // its message has one more field at the end
    logIn();
    EXPECT_TRUE(account->couponEntry);
    EXPECT_EQ(account->nickname, "Player");
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 1'000'000);

    const PlayerInfo& hero = *account->heroes[0];
    EXPECT_TRUE(hero.get(PLAYER_OWNED));
    // Compared by address: gear and deck must refer to the account's own hero.
    EXPECT_EQ(hero.gear[0]->wearer, &hero);
    EXPECT_EQ(account->stageDeck.getLeader(), &hero);
    EXPECT_EQ(account->getNowChapter()->get(CHAPTER_STARS), account->getNowChapter()->get(CHAPTER_MAX_STARS));
    EXPECT_EQ(account->vehicles[0].get(PLAYER_LEVEL), 3);

    // The next login starts afresh.
    const size_t pieces = account->gear.size();
    const size_t units = account->units.size();
    logIn();
    EXPECT_EQ(account->gear.size(), pieces);
    EXPECT_EQ(account->units.size(), units);
    EXPECT_EQ(account->stageDeck.getLeader(), account->heroes[0].get());
}

// The first entry tells how many messages there are. Under another login the same number has to
// come again, so what was already told is remembered for each account.
TEST_F(AccountMessage, EachAccountHearsOnceOfWhatItHasAchieved) {
    enterHome();
    const size_t achieved = lobby->questMessages.size();
    ASSERT_GT(achieved, 0u);

    lobby->questMessages.clear();
    account->loginId = "another";
    account->saveID();
    enterHome();
    EXPECT_EQ(lobby->questMessages.size(), achieved);
}

// A message written field by field, with the clock of the phone a day ahead of the server's.
class AccountFields : public AccountTest {
protected:
    static constexpr uint64_t hour = app::ticksPerHour;
    // No hero has this id. Its records must still be read to their end, or those behind them would
    // be read from the wrong place.
    static constexpr int unknownHero = 99;

    // Returns the fixture, so that the next field can follow in the same statement.
    AccountFields& zeros(int bytes) {
        for (; bytes > 0; --bytes) message.u8(0);
        return *this;
    }

    void writeOwner() {
        message.u64(7);
        zeros(1).message.text("");
        zeros(8).message.text("Name");
        zeros(6);
        for (int i = 0; i < 5; ++i) message.text("");
        zeros(8 * 4 + 5);
    }

    void writeShops() {
        // Ten minutes ago for the server, but a day and ten minutes ago for the phone.
        zeros(18).message.u64(now - hour / 6).u8(0).u8(1);
        message.u32(ITEM_BATTLE_COIN).u16(5).u8(1).u32(100).u8(0);
        zeros(4 * 9);
    }

    void writeProgress() {
        // The 30 and the 25 add up to the stamina of 55 that the test expects.
        zeros(12).message.u16(30).u16(25).u64(0).u32(0);
        for (int i = 0; i < 10; ++i) message.u8(0xFF).u64(0).u64(0);
        zeros(16);
        for (int i = 0; i < 10; ++i) {
            const std::string table = "chapter" + std::to_string(i);
            // Two bytes for each row of both tables, so the length follows the sample data.
            zeros(2 * (KSExcel(table).rowCount() + KSExcel(table + "_elite").rowCount()));
        }
        zeros(8);
    }

    void writeRecords() {
        // Two heroes, the unknown one first. Both records have 93 bytes after the id; in the
        // second the first of these is the level, 9, and 92 zeros follow.
        zeros(3).message.u8(2).u64(4).u32(unknownHero);
        zeros(93).message.u64(5).u32(account->heroes[1]->get(PLAYER_ID)).u8(9);
        zeros(92 + 1).message.u8(2).u64(6).u32(unknownHero);
        // Again as long as the unknown record before it: a level of 4 and 9 zeros against 10
        // zeros.
        zeros(10).message.u64(8).u32(FIRST_BASE_BUILDING).u8(4);
        zeros(9);

        for (const int deck : {0, 1, 2, 3, 4, 5, 6}) {
            message.u8(deck);
            // Decks 1 and 2 are shorter than the others, with 5 bytes instead of 13.
            zeros(deck == 1 || deck == 2 ? 5 : 13);
        }
        // 3 battles used of the 10 a day leave the 7 tickets checked below.
        message.u8(3).u64(now);  // camp battles today
        zeros(3).message.text("");
        zeros(24).message.u8(1).u64(now).u64(9).u32(0).text("Raider").u8(0);
    }

    // The rewards of all daily quests but the last are taken.
    void writeQuestsAndMails() {
        message.u64(now).u32(0x3FF);
        // Quests 1 to 10 stand at their targets and any later one at 0. The ten bits of 0x3FF mark
        // the rewards already taken.
        for (const QuestInfo& quest : account->dailyQuests) message.u8(quest.number < 11 ? quest.target : 0);
        zeros(19 + 23 * 4 + 6 + 4);
    }

    void writeDailyPlay() {
        message.u64(now).u8(2);  // hero battles
        // This count of 1 is a day old, unlike the 2 hero battles above, which are of the server's
        // today.
        zeros(9 + 9 + 10 + 17).message.u64(now - 24 * hour).u8(1).u8(0);

        zeros(2 * 10).message.u8(1).u16(account->campMissions[2].id - 1);
        // Still an hour ahead for the server, but long past by the phone's clock, which is 24
        // hours further on.
        zeros(3 * 8).message.u64(now + hour);
    }

    void writeRest() {
        zeros(2 + 1 + 6 + 1);
        zeros(1 + 10 + 16 + 9 + 1 + 2);
        message.u32(1 << PUSH_MASTER).u8(1).u32(11).u64(0).u8(1).u32(11);
        message.text("key").text("").u64(now);
    }

    uint64_t now = 0;
    ServerMessage message{Message::MigrateInResult};
};

TEST_F(AccountFields, AreReadInPlaceAndJudgedByTheServersTime) {
    // The phone stands at noon of March 2, so the server's time is noon of March 1.
    now = app::FT2ULL(app::FTGetNow()) - 24 * hour;
    // The parts go into the message in the order of these calls, which can't be changed.
    writeOwner();
    writeShops();
    writeProgress();
    writeRecords();
    writeQuestsAndMails();
    writeDailyPlay();
    writeRest();
    platform::Settings& settings = platform::Settings::Instance();
    // By month and day alone this would be later than March 1; only the year makes it older.
    settings.setString("CAMPBATTLE_LAST_RECORDTIME", "2025/12/31 23:00:00");
    message.arrive();

    EXPECT_EQ(account->sessionKey, "key");
    // The message has set the game's clock back to the server's time.
    EXPECT_EQ(app::FT2ULL(app::FTGetNow()), now);
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 55);
    EXPECT_EQ(account->heroes[1]->get(PLAYER_LEVEL), 9);
    EXPECT_EQ(account->bases[0]->get(PLAYER_LEVEL), 4);
    EXPECT_EQ(account->get(ACCOUNT_CAMP_TICKETS), 7);
    ASSERT_EQ(account->pushEvents.size(), 2);
    EXPECT_TRUE(!account->pushEvents[0].on && account->pushEvents[1].on);

    // An attack of this year is newer than one of the last.
    EXPECT_TRUE(account->campBattle.newRecord);
    EXPECT_EQ(settings.getString("CAMPBATTLE_LAST_RECORDTIME"), "2026/03/01 12:00:00");
    // The same attack again is no later than the time just stored, so it isn't new.
    message.arrive();
    EXPECT_FALSE(account->campBattle.newRecord);
    // The stored time belongs to the login that saw it, and doesn't count for this one.
    account->loginId = "another";
    message.arrive();
    EXPECT_TRUE(account->campBattle.newRecord) << "he hasn't heard of it yet";

    EXPECT_TRUE(account->shops[SHOP_SUPPLY].open);
    EXPECT_EQ(account->get(ACCOUNT_HERO_BATTLE_LEFT), account->get(ACCOUNT_HERO_BATTLE_MAX) - 2);
    EXPECT_EQ(account->get(ACCOUNT_WARIGARI_LEFT), account->get(ACCOUNT_WARIGARI_MAX));
    EXPECT_EQ(account->campMissions[2].state, CAMP_MISSION_RUNNING);
    EXPECT_TRUE(account->badges.dailyQuest) << "the day's last reward waits";
}
