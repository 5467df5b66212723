/*
 * Plays the real game and a bare second client against one server, and checks that what one does
 * reaches the other. The game acts through network and shows results in account, which the tests
 * wait for with until. The friend sends hand-built packets through ask and reads notices with
 * friendHears. Both of these read the same stream and drop what they pass over, so the order of
 * calls decides which notices can still be found. Several tests cut the game's connection and act
 * as the friend meanwhile, to see what the game knows once it is back.
 */
#include "tests/fixtures/PlainClient.h"
#include "tests/fixtures/ServerTest.h"

// The game and a friend on one server, who has no game around his client.
class SamplePlayers : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        startTitle();
        ASSERT_TRUE(entersGame());

        // The reply is read front to back, so its leading message id has to be taken off before
        // the user id.
        BInPacket message = friendly.enter("friend", "secret");
        message.Get<uint16_t>();
        friendId = message.Get<uint64_t>();
    }

    // Starts a packet with the friend's id and the guild's; a test appends further fields after
    // them. The guild id is read at the time of the call, so the guild must be founded first.
    BOutPacket request(Request::Id id) const {
        BOutPacket request(id);
        request.Put(friendId);
        request.Put(account->guild.id);
        return request;
    }
    // Returns the reply's code.
    int ask(const BOutPacket& request) {
        // Other messages may arrive before the reply. They are skipped and lost, so a later
        // friendHears can't find them.
        BInPacket reply = friendly.ask(request);
        while (reply.Get<uint16_t>() != replyTo(request.GetType())) reply = friendly.next();
        return reply.Get<uint16_t>();
    }
    // Reads on to this notice, past its id.
    BInPacket friendHears(int notice) {
        for (;;) {
            BInPacket message = friendly.next();
            if (message.Get<uint16_t>() == notice) return message;
        }
    }

    // A failed ASSERT in a helper leaves only the helper, not the test that called it.
    void foundGuild() {
        network->SendCreateGuildRequest("Mine", 1, 2);
        ASSERT_TRUE(until([this] { return account->guild.ownMember; }));
    }
    // Looked up anew on each call, since members come and go during a test. The tests read null as
    // "not a member".
    GuildMember* friendInGuild() const { return account->guild.findMember(friendId); }

    PlainClient friendly{server.gamePort};
    uint64_t friendId = 0;
};

TEST_F(SamplePlayers, AGuildSeesWhatEachOfItsPlayersDoes) {
    foundGuild();
    GuildInfo& guild = account->guild;
    BOutPacket chat = request(Request::GuildChat);
    chat.PutString("Hi");
    BOutPacket support = request(Request::GuildBossSupport);
    support.Put(true);  // with jewels
    BOutPacket decks = request(Request::GuildBossDeckChanged);
    decks.Put<uint8_t>(3);
    for (int slot = 0; slot < 12; ++slot) decks.Put<uint64_t>(1);
    BOutPacket hit = request(Request::GuildBossBattleEnd);
    hit.Put<uint32_t>(1000);

    EXPECT_EQ(ask(request(Request::JoinGuild)), NetworkManager::success);
    ASSERT_TRUE(until([this] { return friendInGuild(); }));
    EXPECT_EQ(ask(chat), NetworkManager::success);
    EXPECT_TRUE(until([&] { return !guild.records.empty() && guild.records.back().text == "Hi"; }));
    EXPECT_EQ(ask(request(Request::GuildPresence)), NetworkManager::success);
    EXPECT_TRUE(until([this] { return friendInGuild()->presenceDone; }));

    for (int i = 0; i < 5; ++i) EXPECT_EQ(ask(support), NetworkManager::success);
    EXPECT_TRUE(until([&] { return guild.boss->state == GUILD_BOSS_BATTLE; }));
    EXPECT_EQ(friendInGuild()->supportPoints, 1000);
    // Taken before the hit, so that the check below can expect exactly 1000 less.
    const uint64_t health = guild.boss->value;
    constexpr int explained = 1;
    // The same request is sent twice: it gets code 1 while no decks are set, and success after the
    // decks packet.
    EXPECT_EQ(ask(request(Request::GuildBossBattleStart)), explained) << "without a fighter";
    EXPECT_EQ(ask(decks), NetworkManager::success);
    EXPECT_EQ(ask(request(Request::GuildBossBattleStart)), NetworkManager::success);
    EXPECT_EQ(ask(hit), NetworkManager::success);
    EXPECT_TRUE(until([&] { return guild.boss->value == health - 1000; }));
    EXPECT_EQ(friendInGuild()->bossDamage, 1000u);

    constexpr int noticeChanged = 115;
    network->SendUpdateNoticeRequest("Hello");
    EXPECT_TRUE(until([&] { return guild.notice == "Hello"; }));
    // The friend's stream may still hold guild notices with other codes, so these are read past
    // until 115 comes. No ask stands between the change and this loop, as it could swallow the
    // notice.
    while (friendHears(Message::GuildNotify).Get<uint16_t>() != noticeChanged) {
    }
    network->SendFireGuildMemberRequest(friendId);
    EXPECT_TRUE(until([this] { return !friendInGuild(); }));
    friendHears(Message::GuildFiredNotify);
}

TEST_F(SamplePlayers, WhoComesBackFindsTheGuildAsItIsByThen) {
    foundGuild();
    ASSERT_EQ(ask(request(Request::JoinGuild)), NetworkManager::success);
    ASSERT_TRUE(until([this] { return friendInGuild(); }));

    // The game still lists the friend when its connection goes. His withdrawal happens while it is
    // away, so the list can only be put right after it returns.
    network->ShutDown();
    EXPECT_EQ(ask(request(Request::WithDrawGuild)), NetworkManager::success);
    EXPECT_TRUE(until([this] { return !friendInGuild(); }));
}

TEST_F(SamplePlayers, WhoComesBackGetsWhatHasComeMeanwhile) {
    foundGuild();
    ASSERT_EQ(ask(request(Request::JoinGuild)), NetworkManager::success);
    BOutPacket support = request(Request::GuildBossSupport);
    support.Put(true);  // with jewels
    for (int i = 0; i < 5; ++i) ASSERT_EQ(ask(support), NetworkManager::success);
    BOutPacket lastHit = request(Request::GuildBossBattleEnd);
    lastHit.Put<uint32_t>(1'000'000);
    const size_t mails = account->mails.size();

    network->ShutDown();
    server.order("item " + std::to_string(ITEM_STAMINA) + " 7");
    EXPECT_EQ(ask(lastHit), NetworkManager::success);
    EXPECT_TRUE(until([&] { return account->mails.size() > mails; }));
    // The wait above ends at any growth; this check also catches a mail delivered twice. From 2
    // mails, 3 passes and 4 fails.
    EXPECT_EQ(account->mails.size(), mails + 1) << "with the boss's reward";
    EXPECT_EQ(account->get(ACCOUNT_STAMINA), 7);
}

TEST_F(SamplePlayers, WhoComesBackHearsThatHisGuildIsLost) {
    foundGuild();
    const uint64_t id = account->guild.id;
    ASSERT_EQ(ask(request(Request::JoinGuild)), NetworkManager::success);
    ASSERT_TRUE(until([this] { return friendInGuild(); }));
    // The friend becomes master first, because it is he who then fires the player and dismisses
    // the guild.
    network->SendEntrustMasterRequest(friendId);
    ASSERT_TRUE(until([this] { return account->guild.master == friendInGuild(); }));

    BOutPacket fire = request(Request::FireGuildMember);
    fire.Put(account->userId);
    // Both packets are made before the first round, while account->guild.id is still set; after a
    // loss it is 0. For the same reason the id to rejoin with was saved above.
    for (const BOutPacket& loss : {fire, request(Request::DismissGuild)}) {
        SCOPED_TRACE(loss.GetType());
        network->ShutDown();
        EXPECT_EQ(ask(loss), NetworkManager::success);
        EXPECT_TRUE(until([this] { return account->guild.id == 0; }));
        // Brings the player back in after the firing, so that the second round has a guild to
        // lose. After the dismissal there is none to join, so only the end of the request is
        // awaited.
        network->SendJoinGuildRequest(id);
        until([this] { return !network->busy; });
    }
}

TEST_F(SamplePlayers, TheMasterLetsInWhoApplies) {
    foundGuild();
    // With join type 1 a join request adds a waiter instead of a member. The count of waiters goes
    // up by one and, after the approval, back to where it was.
    network->SendChangeGuildJoinTypeRequest(1);
    ASSERT_TRUE(until([this] { return account->guild.joinType == 1; }));
    const size_t waiters = account->guild.waiters.size();
    EXPECT_EQ(ask(request(Request::JoinGuild)), NetworkManager::success);
    EXPECT_EQ(ask(request(Request::GuildWaiterInfo)), NetworkManager::success);
    ASSERT_TRUE(until([&] { return account->guild.waiters.size() > waiters; }));

    network->SendApproveGuildWaiterRequest(friendId);
    EXPECT_TRUE(until([this] { return friendInGuild(); }));
    EXPECT_EQ(friendHears(Message::GuildApprovedNotify).Get<uint64_t>(), account->guild.id);
    EXPECT_EQ(account->guild.waiters.size(), waiters);
}

TEST_F(SamplePlayers, OneGameAtATimePlaysAnAccount) {
    for (const bool isAway : {false, true}) {
        SCOPED_TRACE(isAway);
        if (isAway) network->ShutDown();  // it isn't told, and comes back by itself
        PlainClient newer(server.gamePort);
        newer.enter(account->loginId, "secret");
        ASSERT_TRUE(until([this] { return popup->isVisible(); }));
        // A connected game is told ForceLogOff, so find succeeds and false equals isAway. A game
        // that was away gets a popup without that word, and true equals true.
        EXPECT_EQ(popup->text().find("ForceLogOff") == std::string::npos, isAway);
        pressPopup();
        ASSERT_EQ(lobby->state, LOBBY_TITLE);

        // The newer client must still be served after the game has gone back to the title.
        BOutPacket refresh(Request::MailRefresh);
        refresh.Put(account->userId);
        EXPECT_NO_THROW(newer.ask(refresh));
        // Puts the game back in play, which the next round starts from.
        ASSERT_TRUE(entersGame());
    }
}
