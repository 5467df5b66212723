/*
 * Covers the camp battles, from the search for an opponent to plunder, defeat and ranking, and the
 * camp missions. Each test builds the bytes of a reply, lets it arrive and compares the camp's
 * state, the account and the queue of rewards to show. The battle log ties a battle to its end:
 * currentLog names the entry that the end of the battle fills in. Gains are mostly sent with the
 * new total behind them, the gain for display and the total for the account.
 */
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "tests/fixtures/ReplyTest.h"

namespace {

class CampReplies : public ReplyTest {
protected:
    void SetUp() override {
        ReplyTest::SetUp();
        // Owning every hero and unit gives the automatic decks enough fighters to fill their slots
        // and to replace the tired ones.
        for (const auto* roster : {&account->heroes, &account->units}) {
            for (const auto& record : *roster) record->set(PLAYER_OWNED, 1);
        }
        account->set(ACCOUNT_CAMP_TICKETS, 10);
        camp.loadBattleLog();
    }

    // A player without a deck, and the level of one part of his base.
    static ServerMessage opponent(Message::Id id, std::string_view name) {
        ServerMessage message = success(id);
        message.u64(5).u8(0).text(name).u8(9).zeros(3);
        // One object with level 4 follows, then an empty list. The fields after these differ
        // between the replies, so the caller appends them.
        return message.u8(1).u32(OBJECT_OWN_BASE).u8(4).u8(0);
    }

    int value(eAccountStat slot) const { return account->get(slot); }

    // Bound when the fixture is constructed, before SetUp runs. A test that replaced the instance
    // would leave it referring to the old one.
    CampBattleInfo& camp = UserDataManager::Instance()->campBattle;
};

TEST_F(CampReplies, ABattleBeginsWithAnOpponent) {
    reply(opponent(Message::CampBattleSearchResult, "Ann").u32(500));
    ASSERT_TRUE(camp.opponent);
    EXPECT_EQ(camp.opponent->objectLevel(OBJECT_OWN_BASE), 4);
    EXPECT_EQ(camp.searchPrice, 500);
    // This reply has the new gold total before the next price, whereas the first search sends the
    // price alone.
    reply(opponent(Message::CampBattleReSearchResult, "Bob").u32(9000).u32(600));
    EXPECT_EQ(camp.opponent->name, "Bob");
    EXPECT_EQ(value(ACCOUNT_GOLD), 9000);
    EXPECT_EQ(camp.searchPrice, 600);

    // Values left over from an earlier battle. A revenge clears the materials but keeps advance,
    // and a normal start clears advance as well.
    camp.advance = true;
    camp.material1 = camp.material2 = 7;
    reply(opponent(Message::CampBattleRevengeResult, "Cid").u8(8));
    EXPECT_TRUE(camp.advance);
    EXPECT_EQ(camp.material1 + camp.material2, 0);
    reply(opponent(Message::CampBattleStartResult, "Dan").u8(7));
    EXPECT_EQ(camp.opponent->name, "Dan");
    EXPECT_FALSE(camp.advance);
    EXPECT_EQ(value(ACCOUNT_CAMP_TICKETS), 7);
    // Four replies with an opponent have arrived by now, but one battle counts as started.
    EXPECT_EQ(account->histories[HISTORY_CAMP_BATTLES_STARTED], 1);
}

TEST_F(CampReplies, ANewDayForgetsTheOldBattles) {
    // Marks an entry as fought and saves it, so that it does not get lost merely because the log
    // is loaded again. The account has 5 tickets each time. A reply with 9 keeps the entry, one
    // with 10 is taken as a new day and clears it.
    const auto enter = [&](uint8_t tickets) {
        camp.logs[0].state = CampBattleInfo::LOG_FOUGHT;
        camp.saveBattleLog();
        account->set(ACCOUNT_CAMP_TICKETS, 5);
        reply(success(Message::EnterCampBattleResult).u32(1).u32(2).u8(tickets).u8(3));
        return camp.logs[0].state;
    };
    EXPECT_EQ(enter(9), CampBattleInfo::LOG_FOUGHT);
    EXPECT_EQ(enter(10), CampBattleInfo::LOG_UNUSED);
    EXPECT_EQ(camp.credited, 3);
    // Entering has filled the deck as well, up to its fifth member.
    EXPECT_TRUE(camp.deck.getSlot(5));
}

TEST_F(CampReplies, AVictoryPlunders) {
    // The battle itself leaves these two behind: which entry is open and that it was won. The
    // reply does not repeat them.
    camp.currentLog = 4;
    camp.logs[4].won = true;
    ServerMessage end = success(Message::CampBattleEndResult);
    end.u8(0).u8(5);
    end.u32(300).u32(1300);  // of each the gain and the total: gold, jewels, materials
    end.u32(2).u32(52);
    end.u32(10).u32(110).u32(20).u32(220);
    end.u8(1).u32(69001).u64(9).u32(3);
    end.u8(1).u64(77).text("Title").text("Text").u8(0).u8(0).u64(1);
    reply(end);
    EXPECT_EQ(camp.credited, 5);
    EXPECT_EQ(value(ACCOUNT_GOLD), 1300);
    EXPECT_EQ(value(ACCOUNT_JEWEL), 52);
    EXPECT_EQ(value(ACCOUNT_MATERIAL1), 110);
    EXPECT_EQ(value(ACCOUNT_MATERIAL2), 220);
    const CampBattleInfo::BATTLESTAGELOG& log = camp.logs[4];
    EXPECT_EQ(log.state, CampBattleInfo::LOG_WON);
    EXPECT_EQ(log.gold, 300);
    EXPECT_EQ(log.material1, 10);
    EXPECT_EQ(log.material2, 20);
    EXPECT_GT(log.ownDeck.totalPower, 0);
    // Gold and materials are missing from the queue, as they go into the log entry. Jewels and
    // items have no place there and are shown on their own.
    EXPECT_EQ(queue(), (std::vector<Reward>{{ITEM_JEWEL, 2}, {69001, 3}}));
    ASSERT_EQ(account->mails.size(), 1u);
    EXPECT_EQ(account->mails[0]->id, 77u);
    EXPECT_TRUE(account->badges.mail);
    EXPECT_EQ(account->histories[HISTORY_CAMP_BATTLES], 1);
}

// The tired ones leave the deck, others take their places.
TEST_F(CampReplies, ADefeatTiresAsWell) {
    // Leader and first member get the same time of last use, so that just the number of uses can
    // make a difference between them.
    account->setAutoCampBattleDeck();
    PlayerInfo* const leader = camp.deck.getLeader();
    PlayerInfo* const unit = camp.deck.getSlot(1);
    ASSERT_TRUE(leader && unit);
    for (PlayerInfo* const record : {leader, unit}) record->campLastUse = app::FTGetNow();

    // The second time the leader has fought for the last time today. No such place in
    // the log changes nothing else.
    for (const int battle : {2, 99}) {
        EXPECT_EQ(camp.deck.getLeader(), leader);
        // With 4 uses the leader stays although he has just fought, which the check at the start
        // of the second round confirms. With 5 he has to go. The unit already leaves in the first
        // round.
        leader->campUses = battle == 2 ? 4 : 5;
        camp.currentLog = battle;
        camp.advance = false;
        camp.logs[2] = {};
        camp.logs[2].state = CampBattleInfo::LOG_FOUGHT;
        camp.logs[2].gold = 70;
        reply(success(Message::CampBattleEndResult).u8(1));
        EXPECT_TRUE(camp.advance);
        EXPECT_FALSE(camp.deck.isInSlot(unit));
        EXPECT_TRUE(camp.deck.getSlot(5));
        EXPECT_EQ(camp.logs[2].state, CampBattleInfo::LOG_FOUGHT);
        // In the first round the old 70 is overwritten, since a defeat brings nothing. In the
        // second, currentLog is 99 and matches no entry, so entry 2 keeps its 70.
        EXPECT_EQ(camp.logs[2].gold, battle == 2 ? 0 : 70);
    }
    ASSERT_TRUE(camp.deck.getLeader());
    EXPECT_NE(camp.deck.getLeader(), leader);
    EXPECT_EQ(account->histories[HISTORY_CAMP_BATTLES], 0);
}

TEST_F(CampReplies, TheRankingIsReplaced) {
    // Three old entries against two new ones: the list has to shrink and not just be overwritten
    // from the front.
    camp.rankers.resize(3);
    ServerMessage message(Message::CampBattleRankerResult);
    message.u8(2);
    for (const char* name : {"Ann", "Bob"}) {
        // 0xFFFF has to be read as a signed number, -1.
        message.u32(100).u16(0xFFFF).u16(6);
        message.u64(5).u8(0).text(name).u8(9).zeros(3).u8(1).u32(OBJECT_OWN_BASE).u8(4);
        // The tower comes with its id alone. Its level, 4, has to be taken from the object levels
        // sent before it.
        message.u8(1).u32(OBJECT_OWN_BASE);
    }
    reply(message);
    ASSERT_EQ(camp.rankers.size(), 2u);
    EXPECT_EQ(camp.rankers[0].value1, -1);
    EXPECT_EQ(camp.rankers[1].value2, 6);
    EXPECT_EQ(camp.rankers[1].user.name, "Bob");
    ASSERT_TRUE(camp.rankers[0].user.towers[0]);
    EXPECT_EQ(camp.rankers[0].user.towers[0]->level, 4);
}

TEST_F(CampReplies, MissionsEndWithoutTheirScreenToo) {
    const ServerMessage start = success(Message::CampMissionStartResult).u64(5000);
    const ServerMessage failure = success(Message::CampMissionEndResult).u8(0);
    ServerMessage end = success(Message::CampMissionEndResult);
    end.u8(1).u16(11).u8(1).u8(2);
    // A gain of 0 has no total behind it, so the account experience follows the jewels at once.
    // Reading a total there would shift every field after it.
    end.u32(300).u32(1300).u32(0);  // gold, no jewels
    end.u32(20).u8(1).u32(20).u16(5).u16(45);
    end.u8(1).u32(69001).u64(9).u32(3).u8(0);

    // No mission screen exists yet. The rewards still have to be queued, because nothing else
    // would show them to the player.
    for (const ServerMessage& message : {start, failure, end}) reply(message);
    EXPECT_EQ(queue(),
              (std::vector<Reward>{{ITEM_GOLD, 300}, {ITEM_ACCOUNT_EXP, 20}, {ITEM_STAMINA, 5}, {69001, 3}}));

    auto& screen = lobby->makeScreen<LobbyCampMissionManager>();
    // The screen exists, but no mission is selected to receive the end time. The reply has to be
    // read without touching one.
    reply(start);  // none selected
    screen.selectedMission = &account->campMissions[0];
    reply(start);
    EXPECT_EQ(app::FT2ULL(account->campMissions[0].endTime), 5000u);
    reply(end);
    EXPECT_TRUE(screen.result.success);
    EXPECT_EQ(screen.result.mission, 11);
    EXPECT_EQ(screen.result.stepCount, 1);
    EXPECT_EQ(screen.result.progress, 2);
    reply(failure);
    EXPECT_FALSE(screen.result.success);
    EXPECT_EQ(screen.result.mission, 11);  // it is still the one that ended
}

}  // namespace
