/*
 * Plays the client's own requests against a SampleServer and checks that each awaited answer
 * arrives, has the expected code and is read to its last byte. A test gives play a list of steps;
 * play sends one, lets the client process messages until the awaited one is heard, then checks
 * what was noted meanwhile. The replies change the shared account, from which later steps take
 * their ids when they are sent, so the order of steps matters. At the end of every test a second
 * server on a copy of the file has to tell the same at a login.
 */
#include <algorithm>
#include <iostream>

#include "Classes/Game/Shop/IAPManager.h"
#include "net/replies/GameReply.h"
#include "platform/services/Log.h"
#include "tests/fixtures/Belongings.h"
#include "tests/fixtures/PlainClient.h"
#include "tests/fixtures/ServerTest.h"

namespace {

// Notes how it has read each message.
class Client : public NetworkManagerBase {
public:
    struct Heard {
        int id;
        int code;  // success for a message that has none
        // Bytes left over after the client's own reading; more than 0 means that server and client
        // disagree about the layout.
        int unread;
    };
    // Grows until a test clears it, and hears looks through the whole of it.
    std::vector<Heard> heard;

private:
    void OnRecv(BInPacket& packet) override {
        // The base class reads from the packet itself, so the id and the code are taken from a
        // copy.
        BInPacket start = packet;
        const int id = start.Get<uint16_t>();
        const GameReply* const reply = findReply(id);
        // Messages without an entry, and those marked UNCODED or NOTICE, have no code after the
        // id. Reading one there would take the first bytes of their content for it.
        const bool hasCode = reply && reply->frame != GameReply::UNCODED && reply->frame != GameReply::NOTICE;
        NetworkManagerBase::OnRecv(packet);
        // Has to follow the base class's OnRecv, as remaining() then tells what the client left.
        // The copy stands just behind the id, where a code would be.
        heard.push_back({id, hasCode ? start.Get<uint16_t>() : success, packet.remaining()});
    }
};

}  // namespace

// The client's own requests against the server's answers, which it has to read to the
// last byte. Each step rests on what those before it have left.
class SampleAnswers : public ServerTest {
protected:
    // One request and the message that shows it has been dealt with.
    struct Step {
        Request::Id request;
        // Runs when the step's turn comes, not when the list is built. Ids looked up inside it,
        // such as a mail's or the newest gear's, are therefore those that the earlier steps have
        // left.
        std::function<void()> send;
        // The request's own reply unless a step names another message. Naming a notice makes play
        // wait for that one, so it is sure to be among the messages checked.
        int answer = replyTo(request);
    };

    void SetUp() override {
        ServerTest::SetUp();
        // The client reads a field that an answer lacks as 0, and only tells the log.
        platform::setLogReader([](auto, auto, std::string_view line) {
            std::cerr << line << '\n';
            // An answer that is too short leaves no byte unread, so play wouldn't notice it. The
            // log line is the sign of it.
            if (line.find("insufficient") != line.npos) ADD_FAILURE() << "An answer is too short.";
        });
        // Adds no minutes, but sets the server's clock to the fixture's before the login.
        wait(0);
        logIn();
    }

    // The test's own client takes up the session.
    void logIn() {
        // The game's own title screen logs in first and sets up the session. Its network is then
        // shut down, and the test's client connects in its place with a login pending.
        startTitle();
        ASSERT_TRUE(entersGame());
        network->ShutDown();
        // Matters when a test logs in a second time, as Guild does: the client still has its
        // former connection then.
        client.ShutDown();
        // Set before the connection is made, so that the client takes up the session on arrival.
        // ReLoginResult tells that it has.
        client.reLoginPending = true;
        client.Migrate("127.0.0.1", server.gamePort);
        ASSERT_TRUE(hears(Message::ReLoginResult));
    }

    void TearDown() override {
        // The server still has to run here, since its answer is one side of the comparison. This
        // check therefore comes before the base class's TearDown.
        expectAllIsKept();
        ServerTest::TearDown();
    }

    // A server on the file as it is now, which is what a kill would leave, tells the same at a login.
    void expectAllIsKept(bool withGuild = false) {
        // The running server holds accounts.db, and a second one on the same file would be
        // refused. It gets a copy.
        const std::string copy = root + "copy.db";
        // A test may call this before TearDown does so again, and copy_file fails if its target
        // exists.
        std::filesystem::remove(copy);
        std::filesystem::copy_file(root + "accounts.db", copy);
        // Started at the same time as the first server's clock shows; otherwise values that depend
        // on the time could differ though nothing was lost.
        const SampleServer next({"--accounts", copy, "--time", std::to_string(time), "--calm"});
        EXPECT_EQ(toldAtLogin(next, withGuild), toldAtLogin(server, withGuild));
    }

    ByteBuffer toldAtLogin(const SampleServer& teller, bool withGuild) const {
        // Logs in as loginId with the password "secret", so a test that renames the account has to
        // change loginId as well.
        PlainClient other(teller.gamePort);
        ByteBuffer bytes;
        // Takes the message by value and empties it byte by byte, so that the logins are compared
        // raw, without resting on how the client reads them.
        const auto add = [&](BInPacket message) {
            while (message.remaining() > 0) bytes.push_back(message.Get<uint8_t>());
        };
        add(other.enter(loginId, "secret"));
        constexpr int keyAndTime = 44;  // at the end; each login has another key
        bytes.erase(bytes.end() - keyAndTime, bytes.end());
        // For an account in a guild, the message after the login is compared too. Without one
        // there may be nothing to wait for, hence the flag.
        if (withGuild) add(other.next());
        return bytes;
    }

    // The server's time; it starts on a Monday morning.
    void wait(int minutes) {
        // The order carries the absolute time in seconds, so the sum is kept here. Time has to be
        // moved through this method, or expectAllIsKept would start its server at another time.
        time += 60 * minutes;
        server.order("time " + std::to_string(time));
    }

    // Gives the client up to 20,000 rounds with a pause of a millisecond, so at least 20 seconds,
    // before it gives up. A message noted earlier counts at once; callers that want a new one
    // clear heard first.
    bool hears(int message) {
        for (int milliseconds = 20'000; milliseconds > 0; --milliseconds) {
            // Received messages reach OnRecv, and so the list, during this call.
            client.NetProcess();
            if (std::ranges::find(client.heard, message, &Client::Heard::id) != client.heard.end())
                return true;
            usleep(1000);
        }
        return false;
    }

    // The code is expected of the awaited message alone. Others that arrive along with it, such as
    // notices, have to show success even when the request is refused.
    void play(const std::vector<Step>& steps, int code = NetworkManager::success) {
        for (const Step& step : steps) {
            SCOPED_TRACE(step.request);
            // Without this, a repeated request would be satisfied by the reply to the one before.
            client.heard.clear();
            step.send();
            // A failure here leaves play but not the test that called it. A caller that must stop
            // as well wraps the call in ASSERT_NO_FATAL_FAILURE.
            ASSERT_TRUE(hears(step.answer));
            for (const Client::Heard& message : client.heard) {
                const int expected = message.id == step.answer ? code : NetworkManager::success;
                EXPECT_EQ(message.code, expected) << std::hex << message.id;
                EXPECT_EQ(message.unread, 0) << std::hex << message.id;
            }
        }
    }

    // ---- What the account has ----
    uint64_t item(int code) const { return account->findItem(code)->uid; }
    // The account has to have an object with this code, since the result is used without a check.
    uint64_t object(int code) const { return account->findPlayer(code)->uid; }
    uint64_t hero() const { return account->heroes[0]->uid; }
    uint64_t unit() const { return account->units[0]->uid; }
    // Takes the last of the list, so it gives another piece after a purchase. It is meant to be
    // called inside a step.
    uint64_t newestGear() const { return account->gear.back()->uid; }
    Step choosingBossDecks() {
        return {Request::GuildBossDeckChanged, [this] {
                    // The boss is looked up when the step runs, because the account is in no guild
                    // yet when the list is built. Joining one has to come before this step.
                    GuildBossInfo& boss = *account->guild.boss;
                    boss.decks[0].setLeader(account->heroes[0].get());
                    client.SendGuildBossDeckChangedRequest(boss, 3);
                }};
    }
    StoreReceipt receipt() const {
        // Reads the payload that the IAPManager holds at the moment of sending. In Store a Payload
        // request goes before each new purchase for this reason.
        return {IAPManager::Instance()->payload, "{}", "signature", account->userId};
    }

    Client client;
    // The name under which TearDown looks up the account.
    std::string loginId = "player";

private:
    int64_t time = 1'767'571'200;
};

TEST_F(SampleAnswers, CampaignAndFighters) {
    // Keeps the uid, not the piece. Several steps work on this same piece, while its GEAR_ID is
    // shared with another one and wouldn't tell them apart.
    const uint64_t level30 = account->findGearItem(703102)->uid;
    // Starts come before ends, and the purchase of gear before the level-up that uses up the
    // newest piece. Moving a step can take from a later one what it needs.
    play({
        {Request::DeckChanged, [&] { client.SendDeckChangedRequest(DECK_OF_STAGES, account->stageDeck); }},
        {Request::StageStart, [&] { client.SendStageStartRequest(0, 2); }},
        {Request::StageEnd, [&] { client.SendStageEndRequest(0, 2, true, {true, true, true}, 30); }},
        {Request::StageAutoClear,
         [&] {
             // Gives as many of this item as there are clears: two here, and one in SampleAccounts
             // for a single clear.
             server.order("item 69018 2");
             client.SendStageAutoClearRequest(0, 2, 2);
         }},
        {Request::StageClearReset, [&] { client.SendStageClearResetRequest(0, 2); }},
        {Request::RecvChapterStarReward, [&] { client.SendRecvChapterStarRewardRequest(0, 2); }},
        {Request::UpdateTutorialFlag,
         [&] {
             // The mask 0 leaves no tutorial finished, so that flag 7 is a new one for the server.
             server.order("tutorials 0");
             client.SendUpdateTutorialFlagRequest(7);
         }},

        {Request::HeroOpen, [&] { client.SendHeroOpenRequest(4, false); }},
        {Request::HeroLevelUp, [&] { client.SendHeroLevelUpRequest(hero(), {{item(69001), 2}}); }},
        {Request::HeroSkillLevelUp, [&] { client.SendHeroSkillLevelUpRequest(hero(), false, 0, false); }},
        {Request::HeroGearChange, [&] { client.SendHeroGearChangeRequest(hero(), {{1, level30}}); }},
        {Request::UnitOpen, [&] { client.SendUnitOpenRequest(1020); }},
        {Request::UnitLevelUp, [&] { client.SendUnitLevelUpRequest(unit(), {{item(69002), 1}}); }},
        {Request::UnitSkillLevelUp, [&] { client.SendUnitSkillLevelUpRequest(unit(), true, 0, false); }},
        {Request::UnitEnchant, [&] { client.SendUnitEnchantRequest(unit()); }},
        {Request::UnitEvolution, [&] { client.SendUnitEvolutionRequest(unit()); }},

        {Request::GearInvenExpand, [&] { client.SendGearInvenExpandRequest(); }},
        {Request::GearShopBuy, [&] { client.SendGearShopBuyRequest(SUMMON_TEN, false); }},
        {Request::GearEnchant, [&] { client.SendGearEnchantRequest(level30, false); }},
        {Request::GearGradeUp,
         [&] {
             // The material is a second piece with the same GEAR_ID. The piece to be improved has
             // that id too and is left out by its uid. The account has to have both, as the result
             // of the search is used unchecked.
             const auto& gear = account->gear;
             const auto other = std::ranges::find_if(gear, [&](const auto& piece) {
                 return piece->get(GEAR_ID) == 703102 && piece->uid != level30;
             });
             client.SendGearGradeUpRequest(level30, false, (*other)->uid);
         }},
        {Request::GearLevelUp, [&] { client.SendGearLevelUpRequest(level30, {newestGear()}); }},
        {Request::SellGear, [&] { client.SendSellGearRequest({account->findGearItem(703201)->uid}); }},
    });
}

TEST_F(SampleAnswers, HomeBase) {
    // Both uids are taken up front, since upgrading and producing don't replace the objects.
    const uint64_t headquarters = object(OBJECT_OWN_BASE);
    const uint64_t farm = object(600001);
    // Upgrades and harvests are each finished in two ways: after a wait, and directly. A harvest
    // ends the production, so the farm has to start anew before the direct one.
    play({
        {Request::ObjectUpgrade, [&] { client.SendObjectUpgradeRequest(headquarters); }},
        {Request::ObjectUpgradeFinish,
         [&] {
             // An hour on the server's clock, enough for the upgrade to be done. The order goes
             // out before the request, within the same step.
             wait(60);
             client.SendObjectUpgradeFinishRequest(headquarters);
         }},
        {Request::ObjectUpgrade, [&] { client.SendObjectUpgradeRequest(object(BUILDING_INCOME)); }},
        {Request::ObjectUpgradeFinishDirectly,
         [&] { client.SendObjectUpgradeFinishDirectlyRequest(object(BUILDING_INCOME)); }},
        {Request::ObjectProduce, [&] { client.SendObjectProduceRequest(farm); }},
        {Request::ObjectHarvest,
         [&] {
             // Production needs its time as well before a plain harvest is granted.
             wait(60);
             client.SendObjectHarvestRequest(farm);
         }},
        {Request::ObjectProduce, [&] { client.SendObjectProduceRequest(farm); }},
        {Request::ObjectHarvestDirectly, [&] { client.SendObjectHarvestDirectlyRequest(farm); }},
        {Request::LobbyEventComplete, [&] { client.SendLobbyEventCompleteRequest(); }},
        {Request::ChangeFace, [&] { client.SendChangeFaceRequest(1); }},
        {Request::ChangeGuestAccount,
         [&] { client.SendChangeGuestAccountRequest(MARKET_ITSELF, "guest", "secret"); }},
    });
    // The account now goes by this name, and the login in TearDown has to use it.
    loginId = "guest";
}

TEST_F(SampleAnswers, Shops) {
    // A shop's goods are asked for before something is bought there, and a reset comes after the
    // purchase. The first summon waits for DailyQuestNotify, so the notice it sets off is checked
    // as well as the reply.
    play({
        {Request::CellShopInfo, [&] { client.SendCellShopInfoRequest(); }},
        {Request::CellShopBuy, [&] { client.SendCellShopBuyRequest(SUMMON_TEN, false); },
         Message::DailyQuestNotify},
        {Request::CellShopBuy, [&] { client.SendCellShopBuyRequest(SUMMON_FOR_GOLD, true); }},
        {Request::GearShopInfo, [&] { client.SendGearShopInfoRequest(); }},
        {Request::GearShopBuy, [&] { client.SendGearShopBuyRequest(SUMMON_ONE, false); }},
        {Request::UseSummonTicket, [&] { client.SendUseSummonTicketRequest(69049, 1); }},
        {Request::SellItem, [&] { client.SendSellItemRequest(item(67001), 3); }},

        {Request::SupplyShopInfo, [&] { client.SendSupplyShopInfoRequest(); }},
        {Request::SupplyShopBuy, [&] { client.SendSupplyShopBuyRequest(0); }},
        {Request::SupplyShopBuy, [&] { client.SendSupplyShopBuyRequest(3); }},  // a material of the base
        {Request::JewelEventShopInfo, [&] { client.SendJewelEventShopInfoRequest(); }},
        {Request::JewelEventShopBuy, [&] { client.SendJewelEventShopBuyRequest(1); }},
        {Request::BattleCoinShopInfo, [&] { client.SendBattleCoinShopInfoRequest(); }},
        {Request::BattleCoinShopBuy, [&] { client.SendBattleCoinShopBuyRequest(0); }},
        {Request::BattleCoinShopReset, [&] { client.SendBattleCoinShopResetRequest(); }},
        {Request::WorldBossShopInfo, [&] { client.SendWorldBossShopInfoRequest(); }},
        {Request::WorldBossShopBuy, [&] { client.SendWorldBossShopBuyRequest(1); }},
        {Request::WorldBossShopReset, [&] { client.SendWorldBossShopResetRequest(); }},

        {Request::ChargeGoldShopInfo, [&] { client.SendChargeGoldShopInfoRequest(); }},
        {Request::ChargeGold, [&] { client.SendChargeGoldRequest(0); }},
        {Request::ChargeStaminaShopInfo, [&] { client.SendChargeStaminaShopInfoRequest(); }},
        {Request::ChargeStamina, [&] { client.SendChargeStaminaRequest(5); }},
        {Request::UseJewelMileage, [&] { client.SendUseJewelMileageRequest(0, 0); }},
    });
}

TEST_F(SampleAnswers, Store) {
    // Used before three of the purchases. Each copy in the list sends a request of its own.
    const Step payload = {Request::Payload, [&] { client.SendPayloadRequest(0); }};
    // Each purchase goes through a check or a list of goods, then a payload, then the receipt with
    // that payload.
    play({
        {Request::JewelShopInfo, [&] { client.SendJewelShopInfoRequest(); }},
        payload,
        {Request::ChargeJewel, [&] { client.SendChargeJewelRequest(0, receipt()); }},
        {Request::EventBuyShopCheck, [&] { client.SendEventBuyShopCheckRequest(102); }},
        payload,
        {Request::EventBuyShop, [&] { client.SendEventBuyShopRequest(102, receipt()); }},
        {Request::BuyMonthlyTicketCheck, [&] { client.SendBuyMonthlyTicketCheckRequest(); }},
        payload,
        {Request::BuyMonthlyTicket, [&] { client.SendBuyMonthlyTicketRequest(receipt()); }},
        {Request::BuyRewardEventCheck, [&] { client.SendBuyRewardEventCheckRequest(1); }},
        payload,
        {Request::BuyRewardEvent, [&] { client.SendBuyRewardEventRequest(1, receipt()); }},
    });

    // Who asks again for what is paid gets nothing more.
    const int jewels = account->get(ACCOUNT_JEWEL);
    // No new payload is asked for, so the receipt is the one that was already used. The server
    // answers with success all the same.
    play({
        {Request::BuyRewardEvent, [&] { client.SendBuyRewardEventRequest(1, receipt()); }},
        {Request::RewardEventRecvReward, [&] { client.SendRewardEventRecvRewardRequest(1, 0, true); }},
    });
    // The 100 are the reward fetched in the second step. If the repeated receipt had paid again,
    // the sum would be higher.
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels + 100);
}

TEST_F(SampleAnswers, MailsEventsAndQuests) {
    // The mails are looked up when their steps run. There has to be one at index 0, and after its
    // reward has been taken still one at index 1.
    play({
        {Request::MailRefresh, [&] { client.SendMailRefreshRequest(); }},
        {Request::MailRecvReward, [&] { client.SendMailRecvRewardRequest(account->mails[0]->id); }},
        {Request::MailRecvRewardAll, [&] { client.SendMailRecvRewardAllRequest({account->mails[1]->id}); }},

        {Request::GetEventInfo, [&] { client.SendGetEventInfoRequest(); }},
        {Request::EventRecvReward, [&] { client.SendEventRecvRewardRequest(101, 0); }},
        {Request::RewardEventRecvReward, [&] { client.SendRewardEventRecvRewardRequest(0, 0, false); }},
        {Request::BuyChainPayShop, [&] { client.SendBuyChainPayShopRequest(105, 0); }},
        {Request::RunRoulette, [&] { client.SendRunRouletteRequest(); }},
        {Request::PresentEvent, [&] { client.SendPresentEventRequest(); }},
        {Request::CouponRecvReward, [&] { client.SendCouponRecvRewardRequest("harrowline"); }},
        {Request::GetHyperQuestInfo, [&] { client.SendGetHyperQuestInfoRequest(); }},
        {Request::HyperQuestRecvReward, [&] { client.SendHyperQuestRecvRewardRequest(201, 0); }},
        {Request::PushEventRecvReward, [&] { client.SendPushEventRecvRewardRequest(1); }},

        {Request::RecvDailyQuestReward, [&] { client.SendRecvDailyQuestRewardRequest(0); }},
        {Request::AchievementComplete,
         [&] { client.SendAchievementCompleteRequest(ACHIEVE_STAGE_NORMAL, 1); }},
        {Request::AchievementCompleteAll, [&] { client.SendAchievementCompleteAllRequest(); }},
        {Request::GuideQuestComplete, [&] { client.SendGuideQuestCompleteRequest(4); }},
        {Request::GuildQuestRecvReward, [&] { client.SendGuildQuestRecvRewardRequest(4); }},
    });
}

TEST_F(SampleAnswers, BattleModes) {
    // Some battles end twice here. The Muhan war ends with false, is continued, and ends again
    // with true before it is stopped. The shared boss first takes no damage and then 100'000'000,
    // so that it has fallen when its clear reward is asked for. The subway reports an end with
    // false and 40 before the one with true, both after a single start.
    play({
        {Request::GetMuhanWarLeagueTopRankers, [&] { client.SendGetMuhanWarLeagueTopRankersRequest(2); }},
        {Request::EnterMuhanWar, [&] { client.SendEnterMuhanWarRequest(); }},
        {Request::MuhanWarBattleStart, [&] { client.SendMuhanWarBattleStartRequest(); }},
        {Request::MuhanWarBattleEnd, [&] { client.SendMuhanWarBattleEndRequest(5, false); }},
        {Request::MuhanWarBattleContinue, [&] { client.SendMuhanWarBattleContinueRequest(); }},
        {Request::MuhanWarBattleEnd, [&] { client.SendMuhanWarBattleEndRequest(5, true); }},
        {Request::MuhanWarBattleStop, [&] { client.SendMuhanWarBattleStopRequest(); }},

        {Request::EnterWorldBoss, [&] { client.SendEnterWorldBossRequest(true); }},
        {Request::WorldBossBattleStart, [&] { client.SendWorldBossBattleStartRequest(); }},
        {Request::WorldBossBattleEnd, [&] { client.SendWorldBossBattleEndRequest(5000); }},
        {Request::EnterShareBoss, [&] { client.SendEnterShareBossRequest(); }},
        {Request::ShareBossBattleStart, [&] { client.SendShareBossBattleStartRequest(); }},
        {Request::ShareBossBattleEnd, [&] { client.SendShareBossBattleEndRequest(0); }},
        {Request::ShareBossBattleEnd, [&] { client.SendShareBossBattleEndRequest(100'000'000); }},
        {Request::ShareBossRecvClearReward, [&] { client.SendShareBossRecvClearRewardRequest(); }},
        {Request::LeaveShareBoss, [&] { client.SendLeaveShareBossRequest(); }},

        {Request::EnterBossDungeon, [&] { client.SendEnterBossDungeonRequest(); }},
        {Request::BossDungeonBattleStart, [&] { client.SendBossDungeonBattleStartRequest(0); }},
        {Request::BossDungeonBattleEnd, [&] { client.SendBossDungeonBattleEndRequest(0, true); }},

        {Request::EnterWariGari, [&] { client.SendEnterWariGariRequest(); }},
        {Request::WariGariBattleStart, [&] { client.SendWariGariBattleStartRequest(account->warigari); }},
        {Request::WariGariBattleEnd,
         [&] { client.SendWariGariBattleEndRequest(account->warigari, true, 500); }},
        {Request::SubwayStart, [&] { client.SendSubwayStartRequest(4, false); }},
        {Request::SubwayEnd, [&] { client.SendSubwayEndRequest(4, false, 40); }},
        {Request::SubwayEnd, [&] { client.SendSubwayEndRequest(4, true, 0); }},
    });
}

TEST_F(SampleAnswers, TheWorldBossRanksTheAccountAmongTheOthers) {
    // A reference into the account, so it shows what the latest reply has brought.
    const WorldBossBattleInfo& boss = account->worldBoss;
    const auto enter = [&] {
        play({{Request::EnterShareBoss, [&] { client.SendEnterShareBossRequest(); }}});
    };
    // Ranks count from 0 and the list has ten places. Rank 10 therefore means that the account
    // isn't listed: no index from 0 to 9 equals it, and so no entry may bear its user id.
    const auto expectRank = [&](size_t rank) {
        EXPECT_EQ(static_cast<size_t>(boss.rank), rank);
        const auto& rankers = boss.deck.rankers;
        // Guards the loop below; on failure it leaves this lambda, not the test.
        ASSERT_EQ(rankers.size(), 10u);
        // Highest score first; equal scores may stand next to each other.
        EXPECT_TRUE(std::ranges::is_sorted(rankers, std::greater{}, &NormalBattleInfo::Ranker::score));
        for (size_t i = 0; i < rankers.size(); ++i)
            EXPECT_EQ(rankers[i].user->userId == account->userId, i == rank) << i;
    };
    const auto hurt = [&](int damage) {
        play({{Request::ShareBossBattleStart, [&] { client.SendShareBossBattleStartRequest(); }},
              {Request::ShareBossBattleEnd, [&] { client.SendShareBossBattleEndRequest(damage); }}});
    };
    enter();
    expectRank(10);
    hurt(8500);
    expectRank(2);
    // Damage adds up over battles: 8500 and 1501 make 10001. The second alone would be less than
    // what reached rank 2, so the first place shows the sum.
    hurt(1501);
    expectRank(0);
    // Entering again asks the server anew, so the rank isn't just what the last battle's reply
    // left in the client.
    enter();
    expectRank(0);

    // They go on until the boss falls. Its reward waits for the player, and then comes another.
    constexpr int day = 24 * 60;
    // 30 times 1440 minutes. The account has done nothing in that time, so whatever brings hpLeft
    // to 0 comes from the others, who have also pushed it out of the ten.
    wait(30 * day);
    enter();
    expectRank(10);
    EXPECT_EQ(boss.hpLeft, 0);
    play({{Request::ShareBossRecvClearReward, [&] { client.SendShareBossRecvClearRewardRequest(); }}});
    // The reward was taken before this day passes, and the next boss is there after it: bossRow
    // has gone from the first, 0, to 1.
    wait(day);
    enter();
    EXPECT_EQ(boss.bossRow, 1);
    EXPECT_GT(boss.hpLeft, 0);
}

TEST_F(SampleAnswers, Camp) {
    // Both references are taken before the steps run. What they refer to, such as the deck found
    // by a search or the history, is read when a step sends it.
    CampBattleInfo& camp = account->campBattle;
    CampMissionInfo& mission = account->campMissions[0];
    // The request takes its members from the mission's slots, so one is filled before the start.
    // The slot points to a hero that the account owns.
    mission.slots[0].member = account->heroes[1].get();
    // A battle begins twice, by CampBattleStart and by CampBattleRevenge, and each has an end of
    // its own. The revenge needs an entry in the history by the time it is sent.
    play({
        {Request::EnterCampBattle, [&] { client.SendEnterCampBattleRequest(); }},
        {Request::CampBattleDeckChanged,
         [&] { client.SendCampBattleDeckChangedRequest(account->campDefenceDeck); }},
        {Request::CampBattlBaseUnitDeckChanged,
         [&] { client.SendCampBattlBaseUnitDeckChangedRequest(account->stageDeck); }},
        {Request::CampBattleSearch, [&] { client.SendCampBattleSearchRequest(); }},
        {Request::CampBattleReSearch, [&] { client.SendCampBattleReSearchRequest(); }},
        {Request::CampBattleStart, [&] { client.SendCampBattleStartRequest(camp.deck); }},
        {Request::CampBattleEnd, [&] { client.SendCampBattleEndRequest(true, 0); }},
        {Request::CampBattleRevenge,
         [&] { client.SendCampBattleRevengeRequest(camp.deck, camp.history[0], 0); }},
        {Request::CampBattleEnd, [&] { client.SendCampBattleEndRequest(false, 0.5f); }},
        {Request::CampBattleRanker, [&] { client.SendCampBattleRankerReuqest(); }},
        {Request::CampMissionStart, [&] { client.SendCampMissionStartRequest(mission); }},
        {Request::CampMissionEnd,
         [&] {
             // The mission has to run its time on the server's clock before its end is accepted.
             wait(60);
             client.SendCampMissionEndRequest(mission);
         }},
    });
}

TEST_F(SampleAnswers, Guild) {
    GuildInfo& guild = account->guild;
    // The last in the list at the moment of sending. After the two approvals that is somebody
    // other than the account itself, who can be given a role and then be dismissed.
    const auto member = [&] { return guild.members.back()->user->userId; };
    const Step support = {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); }};
    // Guilds 3, 2 and 1 show a request that is withdrawn, one that is approved later, and one that
    // lets the account in at once. Then the account founds its own. Both approvals take
    // waiters[0], because whoever is approved leaves the queue and the next moves up. Changes that
    // go to the whole guild are awaited as notices, which reach the one who made them too.
    play({
        {Request::GuildList, [&] { client.SendGuildListRequest(0); }},
        {Request::SearchGuild, [&] { client.SendSearchGuildRequest(""); }},
        {Request::JoinGuild, [&] { client.SendJoinGuildRequest(3); }},
        {Request::CancelGuildWaiter, [&] { client.SendCancelGuildWaiterRequest(3); }},
        {Request::JoinGuild, [&] { client.SendJoinGuildRequest(2); }},
        {Request::GuildWaiterInfo, [&] { client.SendGuildWaiterInfoRequest(); },
         Message::GuildApprovedNotify},
        {Request::WithDrawGuild, [&] { client.SendWithDrawGuildRequest(); }},
        {Request::JoinGuild, [&] { client.SendJoinGuildRequest(1); }},
        {Request::WithDrawGuild, [&] { client.SendWithDrawGuildRequest(); }},

        {Request::CheckGuildNameExist, [&] { client.SendCheckGuildNameExistRequest("Mine"); }},
        {Request::CreateGuild, [&] { client.SendCreateGuildRequest("Mine", 1, 2); }},
        {Request::ApproveGuildWaiter,
         [&] { client.SendApproveGuildWaiterRequest(guild.waiters[0]->user->userId); }},
        {Request::ApproveGuildWaiter,
         [&] { client.SendApproveGuildWaiterRequest(guild.waiters[0]->user->userId); }},
        {Request::ChangeGuildJoinType, [&] { client.SendChangeGuildJoinTypeRequest(1); },
         Message::GuildNotify},
        {Request::ChangeGuildJoinLevelLimit, [&] { client.SendChangeGuildJoinLevelLimitRequest(9); },
         Message::GuildNotify},
        {Request::UpdateNotice, [&] { client.SendUpdateNoticeRequest("Hello"); }, Message::GuildNotify},
        {Request::ChangeGuildRole, [&] { client.SendChangeGuildRoleRequest(member(), GUILD_SUB_MASTER); },
         Message::GuildNotify},
        {Request::FireGuildMember, [&] { client.SendFireGuildMemberRequest(member()); },
         Message::GuildNotify},
        {Request::GuildChat, [&] { client.SendGuildChatRequest("Hi"); }, Message::GuildChatNotify},
        {Request::GuildPresence, [&] { client.SendGuildPresenceRequest(); }, Message::GuildNotify},
        {Request::GuildMissionStart, [&] { client.SendGuildMissionStartRequest(0, {unit()}); },
         Message::GuildMissionChangedNotify},
        {Request::GuildShopInfo, [&] { client.SendGuildShopInfoRequest(); }},
        {Request::GuildShopBuy, [&] { client.SendGuildShopBuyRequest(0); }},
        {Request::GuildShopReset, [&] { client.SendGuildShopResetRequest(); }},

        {Request::GuildBossSupportInfo, [&] { client.SendGuildBossSupportInfoRequest(); }},
        support,
        support,
        support,
        support,
        {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); },
         Message::GuildBossChangedNotify},
        choosingBossDecks(),
        {Request::GuildBossBattleStart, [&] { client.SendGuildBossBattleStartResult(); }},
        {Request::GuildBossBattleUpdateHP, [&] { client.SendGuildBossBattleUpdateHPRequest(1000); },
         Message::GuildBossBattleInfoNotify},
        {Request::GuildBossBattleEnd, [&] { client.SendGuildBossBattleEndRequest(1000); },
         Message::GuildBossChangedNotify},
    });
    // Four plain supports and the one that waits for GuildBossChangedNotify. The fifth turns the
    // boss from support to battle.
    EXPECT_EQ(guild.ownMember->supportCounts[GuildMember::SUPPORT_JEWEL], 5);
    EXPECT_EQ(guild.notice, "Hello");
    EXPECT_EQ(guild.records.back().text, "Hi");
    EXPECT_EQ(guild.boss->state, GUILD_BOSS_BATTLE);
    // Done here, with the boss hurt but standing, as this is when the guild has the most to keep.
    // TearDown's own check comes after the guild is dismissed and leaves guilds out.
    expectAllIsKept(/*withGuild=*/true);

    // The check has logged in to the same account with another client, so the test's client takes
    // up a new session before it plays on.
    logIn();
    // The damage is enough to fell the boss. The reward comes by mail, so the arrival of that mail
    // is awaited instead of the reply.
    play({{Request::GuildBossBattleStart, [&] { client.SendGuildBossBattleStartResult(); }},
          {Request::GuildBossBattleUpdateHP, [&] { client.SendGuildBossBattleUpdateHPRequest(2'000'000); },
           Message::MailArriveNotify}});
    EXPECT_EQ(guild.boss->state, GUILD_BOSS_OVER);

    // The account hands its guild to the second member before it leaves, then founds another and
    // dismisses it as its master. It ends up in no guild.
    play({
        {Request::EntrustMaster, [&] { client.SendEntrustMasterRequest(guild.members[1]->user->userId); }},
        {Request::WithDrawGuild, [&] { client.SendWithDrawGuildRequest(); }},
        {Request::CreateGuild, [&] { client.SendCreateGuildRequest("Other", 1, 2); }},
        {Request::DismissGuild, [&] { client.SendDismissGuildRequest(); }},
    });
}

TEST_F(SampleAnswers, RefuseWhatCantBe) {
    const Step summon = {Request::CellShopBuy, [&] { client.SendCellShopBuyRequest(SUMMON_TEN, false); }};
    const Step buy = {Request::SupplyShopBuy, [&] { client.SendSupplyShopBuyRequest(0); }};
    // Uses up what the next two lines need: three summons leave too few jewels for a fourth, and
    // the supply is bought up after one purchase.
    play({summon, summon, summon, buy});
    constexpr int notEnoughJewels = 94;
    constexpr int soldOut = 54;
    // A refused answer goes through the same checks as a granted one, so it has to be read to its
    // last byte as well.
    play({summon}, notEnoughJewels);
    play({buy}, soldOut);

    constexpr int unknown = 56;
    constexpr int locked = 52;
    constexpr int noGuild = 34;
    // Neither hero 99 nor an object with uid 1 exists for this account.
    play({{Request::HeroOpen, [&] { client.SendHeroOpenRequest(99, true); }},
          {Request::ObjectUpgrade, [&] { client.SendObjectUpgradeRequest(1); }}},
         unknown);
    play({{Request::StageAutoClear, [&] { client.SendStageAutoClearRequest(1, 9, 1); }}}, locked);
    // Waits for the request's own reply. With no guild to send it to, there is no GuildChatNotify
    // as in the Guild test.
    play({{Request::GuildChat, [&] { client.SendGuildChatRequest("Hi"); }}}, noGuild);
    constexpr int wrongName = 37;
    // A name of nothing but spaces is refused both when it is checked and when the guild is
    // created, so skipping the check doesn't help.
    play({{Request::CheckGuildNameExist, [&] { client.SendCheckGuildNameExistRequest("  "); }},
          {Request::CreateGuild, [&] { client.SendCreateGuildRequest("  ", 1, 2); }}},
         wrongName);

    constexpr int notReady = 55;
    // One unit named twice; a mission takes each unit once.
    const std::vector<uint64_t> sameUnits = {unit(), unit()};
    // Without a guild the next request could be refused for that reason, and the repeated unit
    // would go untested.
    play({{Request::JoinGuild, [&] { client.SendJoinGuildRequest(1); }}});
    play({{Request::GuildMissionStart, [&] { client.SendGuildMissionStartRequest(0, sameUnits); }}},
         notReady);
}

// The server has carried out each, and the client asks again when it is back.
TEST_F(SampleAnswers, WhoseReplyIsLostCountOnceAndBringTheirNotices) {
    CampBattleInfo& camp = account->campBattle;
    const Step support = {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); }};
    const Step startGuildBoss = {Request::GuildBossBattleStart,
                                 [&] { client.SendGuildBossBattleStartResult(); }};
    // Prepares what the repeated steps need, with no reply lost yet. Five supports bring the
    // guild's boss to battle, and its decks are chosen.
    play({
        {Request::EnterShareBoss, [&] { client.SendEnterShareBossRequest(); }},
        {Request::EnterBossDungeon, [&] { client.SendEnterBossDungeonRequest(); }},
        {Request::EnterCampBattle, [&] { client.SendEnterCampBattleRequest(); }},
        {Request::JoinGuild, [&] { client.SendJoinGuildRequest(1); }},
        support,
        support,
        support,
        support,
        {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); },
         Message::GuildBossChangedNotify},
        choosingBossDecks(),
    });
    // A step that names a notice checks that this too arrives after the reconnection, though it
    // was first sent along with the lost reply.
    const std::vector<Step> repeated = {
        {Request::StageStart, [&] { client.SendStageStartRequest(0, 2); }},
        {Request::StageEnd, [&] { client.SendStageEndRequest(0, 2, true, {true, true, true}, 30); },
         Message::DailyQuestNotify},
        {Request::MuhanWarBattleStart, [&] { client.SendMuhanWarBattleStartRequest(); }},
        {Request::MuhanWarBattleEnd, [&] { client.SendMuhanWarBattleEndRequest(5, false); }},
        {Request::MuhanWarBattleStop, [&] { client.SendMuhanWarBattleStopRequest(); }},
        {Request::ShareBossBattleStart, [&] { client.SendShareBossBattleStartRequest(); }},
        {Request::ShareBossBattleEnd, [&] { client.SendShareBossBattleEndRequest(50'000); },
         Message::ShareBossHPNotify},
        {Request::BossDungeonBattleStart, [&] { client.SendBossDungeonBattleStartRequest(0); }},
        {Request::BossDungeonBattleEnd, [&] { client.SendBossDungeonBattleEndRequest(0, true); }},
        {Request::CampBattleStart, [&] { client.SendCampBattleStartRequest(camp.deck); }},
        {Request::CampBattleEnd, [&] { client.SendCampBattleEndRequest(true, 0); }},
        {Request::CampBattleRevenge,
         [&] { client.SendCampBattleRevengeRequest(camp.deck, camp.history[0], 0); }},
        {Request::CampBattleEnd, [&] { client.SendCampBattleEndRequest(false, 0.5f); }},
        {Request::WariGariBattleStart, [&] { client.SendWariGariBattleStartRequest(account->warigari); }},
        {Request::WariGariBattleEnd,
         [&] { client.SendWariGariBattleEndRequest(account->warigari, true, 500); }},
        {Request::SubwayStart, [&] { client.SendSubwayStartRequest(4, false); }},
        {Request::SubwayEnd, [&] { client.SendSubwayEndRequest(4, true, 0); }},
        startGuildBoss,
        {Request::GuildBossBattleEnd, [&] { client.SendGuildBossBattleEndRequest(1000); },
         Message::GuildBossChangedNotify},
        startGuildBoss,  // each of the three battles counts once
        startGuildBoss,
    };
    for (const Step& step : repeated) {
        // The order takes the number of the request whose next reply is to be dropped, so it is
        // given anew for each step.
        server.order("lose-reply " + std::to_string(step.request));
        server.order("lose-reply 106");  // so that it comes back with the key of before
        // Stops at the first step that fails. The later ones build on it, and their failures would
        // hide the cause.
        ASSERT_NO_FATAL_FAILURE(play({step}));
    }
    // The damage of 1000 counts once. Had the repeated request been carried out again, 2000 would
    // be missing.
    EXPECT_EQ(account->guild.boss->value, account->guild.boss->maxHp - 1000);

    // Gathers the progress of the daily quests in their order, so that two states can be compared
    // as lists.
    const auto questProgress = [this] {
        std::vector<int> progress;
        for (const QuestInfo& quest : account->dailyQuests) progress.push_back(quest.progress);
        return progress;
    };
    // What the client has pieced together from replies and notices. It has to be noted before the
    // login below, which fills the same account anew.
    const Belongings shown(*account);
    const std::vector<int> progress = questProgress();
    BInPacket message = PlainClient(server.gamePort).enter(loginId, "secret");
    message.Get<uint16_t>();
    // From here on the account holds what the server knows, the measure for both comparisons.
    account->load(message);
    EXPECT_EQ(shown.differences(Belongings(*account)), "");
    EXPECT_EQ(progress, questProgress());
}

TEST_F(SampleAnswers, ANewDayReachesThoseWhoPlayOn) {
    // Asks the account again at each call, as new guild data may have come in between.
    const auto own = [this]() -> const GuildMember& { return *account->guild.ownMember; };
    const Step support = {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); }};
    const Step startDungeon = {Request::BossDungeonBattleStart,
                               [&] { client.SendBossDungeonBattleStartRequest(0); }};
    // Leaves a mark of today on several things: presence, a guild mission, one support and a
    // dungeon battle that is still open when the day ends.
    play({
        {Request::JoinGuild, [&] { client.SendJoinGuildRequest(1); }},
        {Request::GuildPresence, [&] { client.SendGuildPresenceRequest(); }, Message::GuildNotify},
        {Request::GuildMissionStart, [&] { client.SendGuildMissionStartRequest(0, {unit()}); }},
        {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); },
         Message::GuildBossChangedNotify},
        {Request::EnterBossDungeon, [&] { client.SendEnterBossDungeonRequest(); }},
        startDungeon,
    });
    // Set by hand, so that the expectation below can see the new day clear it.
    account->units[0]->onGuildMission = true;

    // It comes before the reply to whatever is asked first.
    client.heard.clear();
    // The client is cut off while the day changes and comes back by itself. The list was cleared
    // first, or a ReLoginResult heard earlier would end the wait at once.
    server.order("close");
    wait(24 * 60);
    ASSERT_TRUE(hears(Message::ReLoginResult));
    // The dungeon battle began the day before, and its end is still accepted.
    play({{Request::RecvDailyQuestReward, [&] { client.SendRecvDailyQuestRewardRequest(1); }},
          {Request::BossDungeonBattleEnd, [&] { client.SendBossDungeonBattleEndRequest(0, true); }}});
    EXPECT_TRUE(account->isDailyRewardTaken(0));
    EXPECT_FALSE(own().presenceDone);
    EXPECT_FALSE(account->units[0]->onGuildMission);
    // Two counts with different spans: supportsToday starts over with the day, while supportCounts
    // keeps yesterday's one.
    EXPECT_EQ(own().supportsToday, 0);
    EXPECT_EQ(own().supportCounts[GuildMember::SUPPORT_JEWEL], 1);
    // A new day allows another dungeon battle. Yesterday's support and these four make five, which
    // starts the battle with the guild's boss.
    play({startDungeon,
          support,
          support,
          support,
          {Request::GuildBossSupport, [&] { client.SendGuildBossSupportRequest(true); },
           Message::GuildBossChangedNotify}});
    ASSERT_EQ(account->guild.boss->state, GUILD_BOSS_BATTLE);
    // A copy, since own() gives a reference that would show the new value after the battle.
    const uint32_t contribution = own().contribution;
    // Waits for GuildNotify, so that the change in the member's contribution has come in before it
    // is compared.
    play({choosingBossDecks(),
          {Request::GuildBossBattleStart, [&] { client.SendGuildBossBattleStartResult(); },
           Message::GuildNotify}});
    EXPECT_GT(own().contribution, contribution);

    // The guild had a day to beat the boss.
    client.heard.clear();
    wait(24 * 60);
    // Sent without a request: the client stays connected this time and learns of the new round as
    // it plays.
    ASSERT_TRUE(hears(Message::GuildInfoCast));
    EXPECT_EQ(account->guild.boss->state, GUILD_BOSS_SUPPORT);
    EXPECT_EQ(account->guild.boss->level, 1);
    EXPECT_EQ(own().bossBattlesToday, 0);
    // This count belongs to the round with the boss. It outlasted the first change of day and goes
    // back to 0 when the round is over.
    EXPECT_EQ(own().supportCounts[GuildMember::SUPPORT_JEWEL], 0);
}
