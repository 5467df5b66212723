/*
 * Compares the bytes that the client's Send methods put on the wire with messages written by hand,
 * and checks what a send changes besides. The fixture connects a client of its own to a Peer on
 * the same machine. A test calls a Send method, then sent() lets the client write and takes one
 * message from the Peer. The Peer does not answer requests, so a reply that a test needs is given
 * to the client with arrive(). Messages are read in order, so one left unread would be taken for
 * the next request.
 */
#include <functional>
#include <string>

#include "tests/fixtures/GuildTest.h"
#include "tests/fixtures/Peer.h"
#include "tests/fixtures/ReplyTest.h"

namespace {

// No two bytes of these four ids are alike, so a swapped id, a wrong byte order or a cut value
// shows in the comparison.
constexpr uint64_t user = 0x0102030405060708;
constexpr uint64_t guildId = 0x1112131415161718;
constexpr uint64_t uid = 0x2122232425262728;
constexpr uint64_t uid2 = 0x3132333435363738;

// What the server must read: an id, then its fields in the order of the wire.
class Wire {
public:
    // The id fills the first two bytes, so a Wire without any further field is already a whole
    // message, as BillingInfo needs it.
    explicit Wire(Request::Id id) : id(id) { u16(id); }

    Wire& u8(uint64_t value) { return put(value, 1); }
    Wire& u16(uint64_t value) { return put(value, 2); }
    Wire& u32(uint64_t value) { return put(value, 4); }
    Wire& u64(uint64_t value) { return put(value, 8); }
    // The length goes first in 16 bits, and no zero ends the text: "me" becomes 02 00 6D 65.
    Wire& text(std::string_view value) {
        u16(value.size());
        bytes.insert(bytes.end(), value.begin(), value.end());
        return *this;
    }

    // Kept beside the bytes to name a failing case and to look up whether the request has a reply.
    Request::Id id;
    ByteBuffer bytes;

private:
    // Writes the lowest byte first: 500 with a width of 2 becomes F4 01. Bytes above the width are
    // dropped without a sign, so a field chosen too narrow here would expect a cut value. The
    // value has 64 bits, which keeps the shift by 56 for the last byte of a u64 defined.
    Wire& put(uint64_t value, int width) {
        for (int i = 0; i < width; ++i) bytes.push_back(static_cast<uint8_t>(value >> 8 * i));
        return *this;
    }
};

// Messages that do not begin with the user id, among them CheckVersion, Register, Login and
// BillingInfo, are built from a bare Wire instead.
Wire of(Request::Id id) { return Wire(id).u64(user); }
// Fits only once the account's guild has guildId as its id, which the test has to set itself.
Wire ofGuild(Request::Id id) { return of(id).u64(guildId); }

// The fixture's deck without its leader: whether there is a member, whether it is a unit, who it is.
Wire members(Wire wire) { return wire.u8(1).u8(0).u64(12).u8(0).u8(1).u8(1).u64(13).u8(0).u8(0); }

// A hero and a unit follow another hero.
void fill(NormalBattleInfo& deck) {
    UserDataManager& account = *UserDataManager::Instance();
    PlayerInfo* const records[] = {account.heroes[0].get(), account.heroes[1].get(), account.units[0].get()};
    // The leader and the places 1 and 3 are taken, so 2, 4 and 5 show how gaps are written. In
    // members() a gap is the single byte 0, while a taken place is 1, then 0 for a hero or 1 for a
    // unit, then the uid.
    const int slots[] = {DECK_LEADER, 1, 3};
    for (int i = 0; i < 3; ++i) {
        records[i]->set(PLAYER_OWNED, 1);
        // The leader gets 11, the second hero 12 and the unit 13. Every fill uses the same three
        // records, so these numbers hold for all decks of a test.
        records[i]->uid = 11 + i;
        // A failed ASSERT leaves only this function. The test that called it goes on with a deck
        // that is not full.
        ASSERT_TRUE(deck.addSlotIdx(records[i], slots[i]));
    }
}

void joinGuild() {
    GuildMessage message;
    // The one member carries the account's user id, so it is the account's own entry that the
    // guild boss test finds in ownMember.
    message.members = {{.userId = user}};
    message.load();
}

// Counts errors instead of showing them, which lets a test tell a request that was held back from
// one that went out.
class Client : public NetworkManagerBase {
public:
    void showErrorMessage(int, const std::string&) override { ++errors; }
    int errors = 0;
};

}  // namespace

// A client whose server is the test.
class Requests : public ReplyTest {
protected:
    // Brings the client to the point where it can send to a game server. The account is filled
    // before connecting, since its ids and texts appear in the expected bytes. An ASSERT that
    // fails in here keeps the test itself from running.
    void SetUp() override {
        ReplyTest::SetUp();
        account->userId = user;
        account->loginId = "me";
        account->password = "secret";
        account->pushToken = "token";

        // 1 gives the phone a network and 0 takes it away. Requests that look at it first would be
        // held back without this.
        setNetworkType(1);
        // The server listens before the client connects, because the port is needed for the call.
        // The connection is then accepted before the greeting is written to it.
        server.listen();
        ASSERT_TRUE(client.ConnectToServer("127.0.0.1", server.port));
        server.accept();
        server.write(Peer::hello());
        while (client.currentServerKind == SERVER_NONE) ASSERT_TRUE(client.NetProcess());
        // The client asks for the version by itself once it has been greeted. That message has to
        // be taken off here, or the first sent() of a test would get it in place of its own
        // request.
        ASSERT_EQ(sent(), Wire(Request::CheckVersion).u8(0).u32(20).u32(0).bytes);
        // Set by hand, so that the tests need not go through a login and the move to a game server
        // first.
        client.currentServerKind = SERVER_GAME;
    }

    // One call of NetProcess() writes what is waiting, and one message is read back. It has to be
    // called once for each request that went out, else the following comparison is one message
    // behind.
    ByteBuffer sent() {
        client.NetProcess();
        return server.readMessage();
    }

    Peer server;
    // A separate client, not the network object that the fixture's reply() serves. Replies meant
    // for it are therefore delivered with arrive(client).
    Client client;
};

// Runs a long table of requests over one connection. The numbers are chosen to show the width of a
// field: 500 does not fit one byte, 70000 does not fit two, and 4000000000 needs all 32 bits
// without a sign.
TEST_F(Requests, AreReadFieldByField) {
    joinGuild();
    // joinGuild() comes first and the id afterwards, so that the id is the one in ofGuild()
    // whatever the guild message brought.
    account->guild.id = guildId;
    GuildBossInfo& boss = *account->guild.boss;
    // The end of a guild boss battle is sent only while the battle runs. Without this the
    // GuildBossBattleEnd case would find no message.
    boss.battle.running = true;
    // Only the second deck of the boss is filled. The number in GuildBossDeckChanged works as
    // bits: 2 sends the second deck alone, and 3 sends both, so the six zeros of the empty first
    // deck go before 11, 12, 0, 13, 0, 0.
    fill(boss.decks[1]);

    NormalBattleInfo& deck = account->stageDeck;
    fill(deck);
    // The towers have an order of their own. The empty middle one must be sent as uid 0, which
    // makes CampBattlBaseUnitDeckChanged 12, 0, 13.
    deck.towers = {deck.getSlot(1), nullptr, deck.getSlot(3)};
    fill(account->warigari.deck);
    account->warigari.levelIndex = 5;

    CampMissionInfo mission;
    // The wire counts missions from 0, so 42 must arrive as 41, both at the start and at the end.
    mission.id = 42;
    mission.slotCount = 2;
    // A hero in the first place and a unit in the second. CampMissionStart marks the hero with 1
    // and the unit with 0, the reverse of the mark in members().
    mission.slots[0].member = deck.getSlot(1);
    mission.slots[1].member = deck.getSlot(3);
    CampBattleHistory attack;
    // The revenge names the attacker by this id and sends the 77 right after it, behind the own
    // deck.
    attack.userId = uid;
    attack.value = 77;

    // The false in the middle shows the order of the three. They are written only for a won stage:
    // the lost one ends after the 300.
    const std::array<bool, 3> missions = {true, false, true};
    // Only the three texts are sent, in this order. The id at the end stays in the client.
    const StoreReceipt receipt = {"payload", "receipt", "signature", user};
    // Amounts travel in 16 bits behind each uid, and the number of entries in one byte before the
    // first.
    const std::vector<UsedItem> items = {{uid, 3}, {uid2, 500}};
    // The count of such a list takes one byte in SellGear, GearLevelUp and GuildMissionStart, but
    // two in MailRecvRewardAll.
    const std::vector<uint64_t> uids = {uid, uid2};

    using namespace Request;
    // Some look at the phone's network before they go out.
    enum Path { CHECKED, DIRECT };
    // A deck has several shapes on the wire. DeckChanged and StageStart give the leader and then
    // the five places, but a change of DECK_OF_HERO_BATTLE leaves the leader out. CampBattleStart
    // and CampBattleRevenge give the leader, a count and then only the uids that exist, 12 and 13,
    // without gaps.
    const struct {
        Path path;
        // The lambdas hold references and run in the loop below, so the decks, the mission and the
        // lists must keep their values until then.
        std::function<void()> send;
        // The bytes are not always the plain arguments. StageEnd, CampBattleEnd and SubwayEnd
        // write 0 for a win and 1 for a loss. SubwayEnd limits the share of 250 to 100. The 0.5f
        // of CampBattleEnd goes out as the bits of a float, 0x3F000000, and only after a win.
        Wire expected;
    } cases[] = {
        {DIRECT, [&] { client.SendCheckVersionRequest(MARKET_ONESTORE, 20); },
         Wire(CheckVersion).u8(2).u32(20).u32(0)},
        {DIRECT, [&] { client.SendCheckRegisterRequest(MARKET_ITSELF, "me"); },
         Wire(CheckRegister).u8(3).text("me")},
        {DIRECT,
         [&] {
             client.SendRegisterRequest(MARKET_ITSELF, "me", "secret", "Nick", "Phone", "Os", "9", "token");
         },
         Wire(Register).u8(3).text("me").text("secret").text("Nick").text("Phone").text("Os").text("9").text(
             "token")},
        {CHECKED, [&] { client.SendLoginRequest(); },
         Wire(Login).u8(0).text("me").text("secret").text("token").u8(0).u64(0)},
        {CHECKED, [&] { client.SendMigrateInRequest(uid, uid2); }, Wire(MigrateIn).u64(uid).u64(uid2)},
        {CHECKED, [&] { client.SendDeckChangedRequest(DECK_OF_WORLD_BOSS, deck); },
         members(of(DeckChanged).u8(5).u64(11))},
        {CHECKED, [&] { client.SendDeckChangedRequest(DECK_OF_HERO_BATTLE, deck); },
         members(of(DeckChanged).u8(1))},
        {CHECKED, [&] { client.SendStageStartRequest(1, 2); },
         members(of(StageStart).u8(1).u8(2).u8(0).u64(11))},
        {CHECKED, [&] { client.SendStageEndRequest(1, 2, true, missions, 300); },
         of(StageEnd).u8(1).u8(2).u8(0).u8(0).u32(300).u8(1).u8(0).u8(1)},
        {CHECKED, [&] { client.SendStageEndRequest(1, 2, false, missions, 300); },
         of(StageEnd).u8(1).u8(2).u8(1).u8(0).u32(300)},
        {CHECKED, [&] { client.SendStageAutoClearRequest(1, 2, 10); }, of(StageAutoClear).u8(1).u8(2).u8(10)},
        {CHECKED, [&] { client.SendHeroOpenRequest(70000, true); }, of(HeroOpen).u32(70000).u8(1)},
        {CHECKED, [&] { client.SendHeroLevelUpRequest(uid, items); },
         of(HeroLevelUp).u64(uid).u8(2).u64(uid).u16(3).u64(uid2).u16(500)},
        {CHECKED, [&] { client.SendHeroSkillLevelUpRequest(uid, true, 2, false); },
         of(HeroSkillLevelUp).u64(uid).u8(1).u8(2).u8(0)},
        {DIRECT, [&] { client.SendHeroGearChangeRequest(uid, {{4, uid2}, {1, 0}}); },
         of(HeroGearChange).u64(uid).u8(2).u8(4).u64(uid2).u8(1).u64(0)},
        {DIRECT, [&] { client.SendGearInvenExpandRequest(); }, of(GearInvenExpand)},
        {DIRECT, [&] { client.SendSellGearRequest(uids); }, of(SellGear).u8(2).u64(uid).u64(uid2)},
        {DIRECT, [&] { client.SendGearLevelUpRequest(uid2, uids); },
         of(GearLevelUp).u64(uid2).u8(2).u64(uid).u64(uid2)},
        {DIRECT, [&] { client.SendGearEnchantRequest(uid, true); }, of(GearEnchant).u64(uid).u8(1)},
        {DIRECT, [&] { client.SendGearGradeUpRequest(uid, true, uid2); },
         of(GearGradeUp).u64(uid).u8(1).u64(uid2)},
        {CHECKED, [&] { client.SendUnitOpenRequest(70000); }, of(UnitOpen).u32(70000)},
        {CHECKED, [&] { client.SendUnitLevelUpRequest(uid, items); },
         of(UnitLevelUp).u64(uid).u8(2).u64(uid).u16(3).u64(uid2).u16(500)},
        {DIRECT, [&] { client.SendUnitSkillLevelUpRequest(uid, false, 2, true); },
         of(UnitSkillLevelUp).u64(uid).u8(0).u8(2).u8(1)},
        {CHECKED, [&] { client.SendUnitEnchantRequest(uid); }, of(UnitEnchant).u64(uid)},
        {CHECKED, [&] { client.SendUnitEvolutionRequest(uid); }, of(UnitEvolution).u64(uid)},
        {CHECKED, [&] { client.SendObjectUpgradeRequest(uid); }, of(ObjectUpgrade).u64(uid)},
        {DIRECT, [&] { client.SendObjectUpgradeFinishRequest(uid); }, of(ObjectUpgradeFinish).u64(uid)},
        {CHECKED, [&] { client.SendObjectUpgradeFinishDirectlyRequest(uid); },
         of(ObjectUpgradeFinishDirectly).u64(uid)},
        {DIRECT, [&] { client.SendObjectProduceRequest(uid); }, of(ObjectProduce).u64(uid)},
        {DIRECT, [&] { client.SendObjectHarvestRequest(uid); }, of(ObjectHarvest).u64(uid)},
        {DIRECT, [&] { client.SendObjectHarvestDirectlyRequest(uid); }, of(ObjectHarvestDirectly).u64(uid)},
        {CHECKED, [&] { client.SendSellItemRequest(uid, 500); }, of(SellItem).u64(uid).u16(500)},
        {DIRECT, [&] { client.SendCellShopInfoRequest(); }, of(CellShopInfo)},
        {DIRECT, [&] { client.SendCellShopBuyRequest(SUMMON_ONE, true); }, of(CellShopBuy).u8(1).u8(1)},
        {DIRECT, [&] { client.SendGearShopInfoRequest(); }, of(GearShopInfo)},
        {DIRECT, [&] { client.SendGearShopBuyRequest(SUMMON_FOR_GOLD, false); }, of(GearShopBuy).u8(2).u8(0)},
        {CHECKED, [&] { client.SendSupplyShopInfoRequest(); }, of(SupplyShopInfo)},
        {CHECKED, [&] { client.SendSupplyShopBuyRequest(3); }, of(SupplyShopBuy).u8(3)},
        {DIRECT, [&] { client.SendJewelEventShopInfoRequest(); }, of(JewelEventShopInfo)},
        {DIRECT, [&] { client.SendJewelEventShopBuyRequest(3); }, of(JewelEventShopBuy).u8(3)},
        {CHECKED, [&] { client.SendBattleCoinShopInfoRequest(); }, of(BattleCoinShopInfo)},
        {CHECKED, [&] { client.SendBattleCoinShopBuyRequest(3); }, of(BattleCoinShopBuy).u8(3)},
        {CHECKED, [&] { client.SendWorldBossShopInfoRequest(); }, of(WorldBossShopInfo)},
        {CHECKED, [&] { client.SendWorldBossShopBuyRequest(3); }, of(WorldBossShopBuy).u8(3)},
        {CHECKED, [&] { client.SendBattleCoinShopResetRequest(); }, of(BattleCoinShopReset)},
        {CHECKED, [&] { client.SendWorldBossShopResetRequest(); }, of(WorldBossShopReset)},
        {DIRECT, [&] { client.SendGuildShopInfoRequest(); }, ofGuild(GuildShopInfo)},
        {DIRECT, [&] { client.SendGuildShopBuyRequest(3); }, ofGuild(GuildShopBuy).u8(3)},
        {DIRECT, [&] { client.SendGuildShopResetRequest(); }, ofGuild(GuildShopReset)},
        {DIRECT, [&] { client.SendChargeGoldShopInfoRequest(); }, of(ChargeGoldShopInfo)},
        {DIRECT, [&] { client.SendChargeGoldRequest(3); }, of(ChargeGold).u8(3)},
        {DIRECT, [&] { client.SendChargeStaminaShopInfoRequest(); }, of(ChargeStaminaShopInfo)},
        {CHECKED, [&] { client.SendChargeStaminaRequest(3); }, of(ChargeStamina).u8(3)},
        {CHECKED, [&] { client.SendJewelShopInfoRequest(); }, of(JewelShopInfo)},
        {DIRECT, [&] { client.SendChargeJewelRequest(3, receipt); },
         of(ChargeJewel).u8(3).text("payload").text("receipt").text("signature")},
        {DIRECT, [&] { client.SendMailRefreshRequest(); }, of(MailRefresh)},
        {CHECKED, [&] { client.SendMailReadRequest(uid); }, of(MailRead).u64(uid)},
        {CHECKED, [&] { client.SendMailRecvRewardRequest(uid); }, of(MailRecvReward).u64(uid)},
        {DIRECT, [&] { client.SendMailRecvRewardAllRequest(uids); },
         of(MailRecvRewardAll).u16(2).u64(uid).u64(uid2)},
        {CHECKED, [&] { client.SendRecvChapterStarRewardRequest(1, 2); },
         of(RecvChapterStarReward).u8(1).u8(2).u8(0)},
        {CHECKED, [&] { client.SendUpdateTutorialFlagRequest(7); }, of(UpdateTutorialFlag).u8(7)},
        {DIRECT, [&] { client.SendGetMuhanWarLeagueTopRankersRequest(4); },
         of(GetMuhanWarLeagueTopRankers).u8(4)},
        {CHECKED, [&] { client.SendEnterMuhanWarRequest(); }, of(EnterMuhanWar).u8(1)},
        {CHECKED, [&] { client.SendMuhanWarBattleStartRequest(); }, of(MuhanWarBattleStart)},
        {CHECKED, [&] { client.SendMuhanWarBattleEndRequest(uid, true); },
         of(MuhanWarBattleEnd).u64(uid).u8(1)},
        {CHECKED, [&] { client.SendMuhanWarBattleContinueRequest(); }, of(MuhanWarBattleContinue)},
        {CHECKED, [&] { client.SendMuhanWarBattleStopRequest(); }, of(MuhanWarBattleStop)},
        {CHECKED, [&] { client.SendEnterWorldBossRequest(false); }, of(EnterWorldBoss).u8(0)},
        {CHECKED, [&] { client.SendWorldBossBattleStartRequest(); }, of(WorldBossBattleStart)},
        {CHECKED, [&] { client.SendWorldBossBattleEndRequest(4000000000); },
         of(WorldBossBattleEnd).u32(4000000000)},
        {CHECKED, [&] { client.SendEnterBossDungeonRequest(); }, of(EnterBossDungeon)},
        {CHECKED, [&] { client.SendBossDungeonBattleStartRequest(70000); },
         of(BossDungeonBattleStart).u32(70000)},
        {CHECKED, [&] { client.SendBossDungeonBattleEndRequest(70000, false); },
         of(BossDungeonBattleEnd).u32(70000).u8(1).u8(0)},
        {CHECKED, [&] { client.SendEnterCampBattleRequest(); }, of(EnterCampBattle)},
        {CHECKED, [&] { client.SendCampBattleDeckChangedRequest(deck); },
         members(of(CampBattleDeckChanged).u8(4).u64(11))},
        {CHECKED, [&] { client.SendCampBattleSearchRequest(); }, of(CampBattleSearch)},
        {CHECKED, [&] { client.SendCampBattleReSearchRequest(); }, of(CampBattleReSearch)},
        {CHECKED, [&] { client.SendCampBattleStartRequest(deck); },
         of(CampBattleStart).u64(11).u8(2).u64(12).u64(13)},
        {CHECKED, [&] { client.SendCampBattleEndRequest(true, 0.5f); },
         of(CampBattleEnd).u8(0).u32(0x3F000000)},
        {CHECKED, [&] { client.SendCampBattleEndRequest(false, 0.5f); }, of(CampBattleEnd).u8(1)},
        {CHECKED, [&] { client.SendCampBattleRevengeRequest(deck, attack, 9); },
         of(CampBattleRevenge).u64(11).u8(2).u64(12).u64(13).u64(uid).u32(77).u8(9)},
        {DIRECT, [&] { client.SendCampBattleRankerReuqest(); }, of(CampBattleRanker)},
        {CHECKED, [&] { client.SendPresentEventRequest(); }, of(PresentEvent)},
        {CHECKED, [&] { client.SendRecvDailyQuestRewardRequest(7); }, of(RecvDailyQuestReward).u8(7)},
        {CHECKED, [&] { client.SendAchievementCompleteRequest(ACHIEVE_ACCOUNT_LEVEL, 5); },
         of(AchievementComplete).u8(3).u8(5)},
        {DIRECT, [&] { client.SendAchievementCompleteAllRequest(); }, of(AchievementCompleteAll)},
        {CHECKED, [&] { client.SendStageClearResetRequest(1, 2); }, of(StageClearReset).u8(1).u8(2).u8(2)},
        {CHECKED, [&] { client.SendReLoginRequest(uid, "session"); }, Wire(ReLogin).u64(uid).text("session")},
        {CHECKED, [&] { client.SendCampBattlBaseUnitDeckChangedRequest(deck); },
         of(CampBattlBaseUnitDeckChanged).u64(12).u64(0).u64(13)},
        {DIRECT, [&] { client.SendEnterWariGariRequest(); }, of(EnterWariGari)},
        {DIRECT, [&] { client.SendWariGariBattleStartRequest(account->warigari); },
         of(WariGariBattleStart).u8(5).u64(11)},
        {DIRECT, [&] { client.SendWariGariBattleEndRequest(account->warigari, false, 70000); },
         of(WariGariBattleEnd).u8(5).u64(11).u8(1).u32(70000)},
        {DIRECT, [&] { client.SendCampMissionStartRequest(mission); },
         of(CampMissionStart).u16(41).u8(2).u8(1).u64(12).u8(0).u64(13)},
        {DIRECT, [&] { client.SendCampMissionEndRequest(mission); }, of(CampMissionEnd).u16(41)},
        {DIRECT, [&] { client.SendEnterShareBossRequest(); }, of(EnterShareBoss).u8(1)},
        {DIRECT, [&] { client.SendShareBossBattleStartRequest(); }, of(ShareBossBattleStart)},
        {DIRECT, [&] { client.SendShareBossBattleEndRequest(70000); }, of(ShareBossBattleEnd).u32(70000)},
        {DIRECT, [&] { client.SendShareBossRecvClearRewardRequest(); }, of(ShareBossRecvClearReward)},
        {DIRECT, [&] { client.SendLeaveShareBossRequest(); }, of(LeaveShareBoss)},
        {DIRECT, [&] { client.SendGetEventInfoRequest(); }, of(GetEventInfo)},
        {DIRECT, [&] { client.SendEventRecvRewardRequest(70000, 6); }, of(EventRecvReward).u32(70000).u32(6)},
        {DIRECT, [&] { client.SendEventBuyShopCheckRequest(70000); }, of(EventBuyShopCheck).u32(70000)},
        {DIRECT, [&] { client.SendEventBuyShopRequest(70000, receipt); },
         of(EventBuyShop).u32(70000).text("payload").text("receipt").text("signature")},
        {DIRECT, [&] { client.SendBuyMonthlyTicketCheckRequest(); }, of(BuyMonthlyTicketCheck)},
        {DIRECT, [&] { client.SendBuyMonthlyTicketRequest(receipt); },
         of(BuyMonthlyTicket).text("payload").text("receipt").text("signature")},
        {DIRECT, [&] { client.SendBuyRewardEventCheckRequest(1); }, of(BuyRewardEventCheck).u8(1)},
        {DIRECT, [&] { client.SendBuyRewardEventRequest(1, receipt); },
         of(BuyRewardEvent).u8(1).text("payload").text("receipt").text("signature")},
        {DIRECT, [&] { client.SendRewardEventRecvRewardRequest(1, 6, true); },
         of(RewardEventRecvReward).u8(1).u8(6).u8(1)},
        {DIRECT, [&] { client.SendBuyChainPayShopRequest(70000, 6); }, of(BuyChainPayShop).u32(70000).u8(6)},
        {DIRECT, [&] { client.SendRunRouletteRequest(); }, of(RunRoulette)},
        {DIRECT, [&] { client.SendUseSummonTicketRequest(70000, 500); },
         of(UseSummonTicket).u32(70000).u16(500)},
        {DIRECT, [&] { client.SendCheckGuildNameExistRequest("Name"); },
         of(CheckGuildNameExist).text("Name")},
        {DIRECT, [&] { client.SendCreateGuildRequest("Name", 3, 4); },
         of(CreateGuild).text("Name").u8(3).u8(4)},
        {DIRECT, [&] { client.SendGuildListRequest(2); }, of(GuildList).u8(2)},
        {DIRECT, [&] { client.SendSearchGuildRequest("Name"); }, of(SearchGuild).text("Name")},
        {DIRECT, [&] { client.SendJoinGuildRequest(uid); }, of(JoinGuild).u64(uid)},
        {DIRECT, [&] { client.SendGuildWaiterInfoRequest(); }, of(GuildWaiterInfo)},
        {DIRECT, [&] { client.SendCancelGuildWaiterRequest(uid); }, of(CancelGuildWaiter).u64(uid)},
        {DIRECT, [&] { client.SendApproveGuildWaiterRequest(uid); }, ofGuild(ApproveGuildWaiter).u64(uid)},
        {DIRECT, [&] { client.SendWithDrawGuildRequest(); }, ofGuild(WithDrawGuild)},
        {DIRECT, [&] { client.SendFireGuildMemberRequest(uid); }, ofGuild(FireGuildMember).u64(uid)},
        {DIRECT, [&] { client.SendChangeGuildRoleRequest(uid, GUILD_COMMANDER); },
         ofGuild(ChangeGuildRole).u64(uid).u8(2)},
        {DIRECT, [&] { client.SendEntrustMasterRequest(uid); }, ofGuild(EntrustMaster).u64(uid)},
        {DIRECT, [&] { client.SendDismissGuildRequest(); }, ofGuild(DismissGuild)},
        {DIRECT, [&] { client.SendChangeGuildJoinTypeRequest(1); }, ofGuild(ChangeGuildJoinType).u8(1)},
        {DIRECT, [&] { client.SendChangeGuildJoinLevelLimitRequest(30); },
         ofGuild(ChangeGuildJoinLevelLimit).u8(30)},
        {DIRECT, [&] { client.SendUpdateNoticeRequest("Text"); }, ofGuild(UpdateNotice).text("Text")},
        {DIRECT, [&] { client.SendGuildMissionStartRequest(70000, uids); },
         ofGuild(GuildMissionStart).u32(70000).u8(2).u64(uid).u64(uid2)},
        {DIRECT, [&] { client.SendGuildChatRequest("Text"); }, ofGuild(GuildChat).text("Text")},
        {DIRECT, [&] { client.SendGuildPresenceRequest(); }, ofGuild(GuildPresence)},
        {DIRECT, [&] { client.SendGuildBossSupportInfoRequest(); }, of(GuildBossSupportInfo)},
        {DIRECT, [&] { client.SendGuildBossSupportRequest(true); }, ofGuild(GuildBossSupport).u8(1)},
        {DIRECT, [&] { client.SendGuildBossDeckChangedRequest(boss, 2); },
         ofGuild(GuildBossDeckChanged).u8(2).u64(11).u64(12).u64(0).u64(13).u64(0).u64(0)},
        {DIRECT, [&] { client.SendGuildBossDeckChangedRequest(boss, 3); },
         ofGuild(GuildBossDeckChanged)
             .u8(3)
             .u64(0)
             .u64(0)
             .u64(0)
             .u64(0)
             .u64(0)
             .u64(0)
             .u64(11)
             .u64(12)
             .u64(0)
             .u64(13)
             .u64(0)
             .u64(0)},
        {DIRECT, [&] { client.SendGuildBossBattleStartResult(); }, ofGuild(GuildBossBattleStart)},
        {DIRECT, [&] { client.SendGuildBossBattleUpdateHPRequest(70000); },
         ofGuild(GuildBossBattleUpdateHP).u32(70000)},
        {DIRECT, [&] { client.SendGuildBossBattleEndRequest(70000); },
         ofGuild(GuildBossBattleEnd).u32(70000)},
        {DIRECT, [&] { client.SendSubwayStartRequest(3, true); }, of(SubwayStart).u8(3).u8(1)},
        {DIRECT, [&] { client.SendSubwayEndRequest(3, false, 250); }, of(SubwayEnd).u8(3).u8(1).u8(100)},
        {DIRECT, [&] { client.SendUseJewelMileageRequest(3, 4); }, of(UseJewelMileage).u8(3).u8(4)},
        {DIRECT, [&] { client.SendLobbyEventCompleteRequest(); }, of(LobbyEventComplete)},
        {DIRECT, [&] { client.SendChangeFaceRequest(3); }, of(ChangeFace).u8(3)},
        {DIRECT, [&] { client.SendPayloadRequest(3); }, of(Payload).u8(3)},
        {DIRECT, [&] { client.SendBillingInfoRequest(); }, Wire(BillingInfo)},
        {DIRECT, [&] { client.SendCouponRecvRewardRequest("Code"); }, of(CouponRecvReward).text("Code")},
        {DIRECT, [&] { client.SendGetHyperQuestInfoRequest(); }, of(GetHyperQuestInfo)},
        {DIRECT, [&] { client.SendHyperQuestRecvRewardRequest(70000, 3); },
         of(HyperQuestRecvReward).u32(70000).u8(3)},
        {DIRECT, [&] { client.SendGuideQuestCompleteRequest(3); }, of(GuideQuestComplete).u8(3)},
        {DIRECT, [&] { client.SendGuildQuestRecvRewardRequest(3); }, of(GuildQuestRecvReward).u8(3)},
        {DIRECT, [&] { client.SendUpdatePushOptionRequest(0x7FF); }, of(UpdatePushOption).u32(0x7FF)},
        {DIRECT, [&] { client.SendPushEventRecvRewardRequest(70000); }, of(PushEventRecvReward).u32(70000)},
        {DIRECT, [&] { client.SendChangeGuestAccountRequest(MARKET_ITSELF, "me", "secret"); },
         of(ChangeGuestAccount).u8(3).text("me").text("secret")},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.expected.id);
        // No reply comes in this loop, so the flag of the case before would still stand and hide
        // what this request does to it.
        client.busy = false;
        client.errors = 0;
        // The first attempt is made without a network. A CHECKED request must stop with one error,
        // and a DIRECT one must go out all the same.
        setNetworkType(0);
        c.send();
        EXPECT_EQ(client.errors, c.path == CHECKED ? 1 : 0);
        setNetworkType(1);
        // Only what was held back is sent again. A second DIRECT message would stay in the stream
        // and be compared with the next case. For the same reason a CHECKED request that wrote
        // something before its error would show there.
        if (client.errors > 0) c.send();

        // The client waits only for requests that have a reply. For the others it has to be free
        // at once, or it would wait for good.
        EXPECT_EQ(client.busy, replyTo(c.expected.id) != Message::None);
        // Stops at the first difference, since the messages after it might no longer match their
        // cases.
        ASSERT_EQ(sent(), c.expected.bytes);
    }
}

TEST_F(Requests, WaitForTheLoginAfterALoss) {
    // The client notices the loss only while it processes the network, hence the loop. It then
    // connects again by itself, and the test has to accept and greet it a second time.
    server.drop();
    while (!client.reLoginPending) client.NetProcess();
    server.accept();
    server.write(Peer::hello());
    while (client.reLoginPending) client.NetProcess();
    // Asked for before the new login is answered. The request must be held, and the first message
    // on the new connection is the ReLogin with the user id and the session key.
    client.SendLeaveShareBossRequest();
    ASSERT_EQ(sent(), Wire(Request::ReLogin).u64(user).text(account->sessionKey).bytes);

    // 255 is the code of success here, and a session key follows it.
    ServerMessage(Message::ReLoginResult).u16(255).text("session").arrive(client);
    EXPECT_EQ(client.errors, 0);
    // The login is answered, but the held request is now on its way, so the client is still
    // waiting.
    EXPECT_TRUE(client.busy);
    EXPECT_EQ(sent(), of(Request::LeaveShareBoss).bytes);
}

TEST_F(Requests, EliteStagesCountOnFromTheNormalOnes) {
    // With 20 normal stages, elite stage 2 of the chapter is sent as 20 + 2 = 22. The star reward
    // is the exception: it keeps its 2 and tells the mode in a byte of its own.
    account->normalChapters[1].set(CHAPTER_STAGES, 20);
    account->eliteMode = true;
    const struct {
        std::function<void()> send;
        Wire expected;
    } cases[] = {
        {[&] { client.SendStageStartRequest(1, 2); },
         of(Request::StageStart).u8(1).u8(22).u8(0).u64(0).u8(0).u8(0).u8(0).u8(0).u8(0)},
        {[&] { client.SendStageEndRequest(1, 2, false, {}, 3); },
         of(Request::StageEnd).u8(1).u8(22).u8(1).u8(0).u32(3)},
        {[&] { client.SendStageAutoClearRequest(1, 2, 3); }, of(Request::StageAutoClear).u8(1).u8(22).u8(3)},
        {[&] { client.SendStageClearResetRequest(1, 2); }, of(Request::StageClearReset).u8(1).u8(22).u8(22)},
        {[&] { client.SendRecvChapterStarRewardRequest(1, 2); },
         of(Request::RecvChapterStarReward).u8(1).u8(2).u8(1)},
    };
    for (const auto& c : cases) {
        c.send();
        EXPECT_EQ(sent(), c.expected.bytes) << c.expected.id;
    }
}

TEST_F(Requests, AreReportedToTheAnalytics) {
    // Connecting and the fixture may have left calls behind, and the list below must hold only
    // those of the five requests.
    platform::Java::Instance().calls.clear();
    client.SendRegisterRequest(MARKET_ITSELF, "new", "", "", "", "", "", "");
    client.SendLoginRequest();
    // Chapter 0 and stage 2 are reported as 1-3, because the reports count from 1. The elite stage
    // has the same number there, and its mode is told by a word.
    client.SendStageStartRequest(0, 2);
    account->eliteMode = true;
    client.SendStageStartRequest(0, 2);
    client.SendStageClearResetRequest(0, 2);
    EXPECT_EQ(reports(),
              (std::vector<std::string>{"setUserId new", "setUserId me", "retention LOGIN googleplay",
                                        "retention STAGE NORMAL 1-3", "retention STAGE ELITE 1-3",
                                        "firstTimeExperience STAGE_COMPLETE CHAPTER1-3"}));
}

TEST_F(Requests, LeaveTheirMarkInTheAccount) {
    CampBattleInfo& camp = account->campBattle;
    // The log that belongs to the battle now fought. The request finds it by this index, as it
    // gets no log as an argument.
    camp.currentLog = 4;
    for (const bool won : {true, false}) {
        // Filled again in each round, since the request clears all three amounts after a win as
        // well as after a loss. The result is noted when the request is made, without waiting for
        // a reply.
        camp.logs[4].material1 = camp.logs[4].material2 = camp.logs[4].gold = 9;
        client.SendCampBattleEndRequest(won, 0);
        EXPECT_EQ(camp.logs[4].won, won);
        EXPECT_EQ(camp.logs[4].material1 + camp.logs[4].material2 + camp.logs[4].gold, 0);
    }

    client.SendSubwayStartRequest(3, true);
    EXPECT_TRUE(account->infinity.started);
    // The share of health left is remembered after a loss, so that the floor can go on from 40.
    client.SendSubwayEndRequest(3, false, 40);
    EXPECT_EQ(account->infinity.hpShare, 40);
    client.SendSubwayEndRequest(3, true, 0);
    EXPECT_EQ(account->infinity.hpShare, 100) << "the next floor's monsters are whole";

    // The first entry sets the time. At exactly 1800 seconds the old one still holds, and one
    // second later the entry counts as a new one and takes the present time, noon + 1801 seconds.
    const uint64_t noon = app::FT2ULL(app::FTGetNow());
    client.SendEnterShareBossRequest();
    setTime(12, 30, 0);
    client.SendEnterShareBossRequest();
    EXPECT_EQ(app::FT2ULL(account->worldBoss.entryTime), noon);
    setTime(12, 30, 1);
    client.SendEnterShareBossRequest();
    EXPECT_EQ(app::FT2ULL(account->worldBoss.entryTime), noon + 1801 * app::ticksPerSecond);
}

TEST_F(Requests, AChangedDeckLeavesOutMembersWithoutAUid) {
    NormalBattleInfo& deck = account->stageDeck;
    fill(deck);
    // Takes the uid from the hero in place 1, while the record itself stays in the deck.
    deck.getSlot(1)->uid = 0;
    // Writes the places 2 to 5, which are the same in all three messages. What stands for place 1
    // is written by the caller: a single 0 where the hero is left out, or 1, 0 and uid 0 where he
    // is named.
    const auto fromSecond = [](Wire wire) { return wire.u8(0).u8(1).u8(1).u64(13).u8(0).u8(0).bytes; };

    client.SendDeckChangedRequest(DECK_OF_STAGES, deck);
    EXPECT_EQ(sent(), fromSecond(of(Request::DeckChanged).u8(0).u64(11).u8(0)));
    client.SendCampBattleDeckChangedRequest(deck);
    EXPECT_EQ(sent(), fromSecond(of(Request::CampBattleDeckChanged).u8(4).u64(11).u8(0)));
    // A stage's start names all who fight.
    client.SendStageStartRequest(0, 0);
    EXPECT_EQ(sent(), fromSecond(of(Request::StageStart).u8(0).u8(0).u8(0).u64(11).u8(1).u8(0).u64(0)));
}

TEST_F(Requests, AGuildBossThatIsOverNeedsNoEnd) {
    int runs = 0;
    // The action stays set after it has run, so one counter serves the whole test.
    client.setPostAction([&] { ++runs; });
    // With no battle to end nothing is sent and no reply will come. The action has to run at once,
    // else whoever waits for it would be stuck.
    client.SendGuildBossBattleEndRequest(5);
    EXPECT_EQ(runs, 1) << "without a guild";

    joinGuild();
    for (const bool running : {false, true}) {
        // Set again in each round, because the mark must go in both cases, whether or not a
        // request is sent.
        account->guild.ownMember->fighting = true;
        account->guild.boss->battle.running = running;
        client.busy = false;
        client.SendGuildBossBattleEndRequest(5);
        EXPECT_FALSE(account->guild.ownMember->fighting);
        EXPECT_EQ(client.busy, running);
    }
    // Once without a guild and once with a battle that is over. The running battle adds nothing,
    // as its action waits for the reply.
    EXPECT_EQ(runs, 2);
}
