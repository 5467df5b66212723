/*
 * Feeds replies and notices about the player's base into the game and checks the account, the home
 * screen and the reports. The messages carry new totals, so a gain that is shown has to come from
 * the difference to what the account held before. The fixture therefore starts from fixed amounts
 * of gold and materials. Several tests send the same reply first without a screen and then with
 * one, since a reply may arrive when no screen is there to show it.
 */
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "tests/fixtures/ReplyTest.h"

class BaseReplies : public ReplyTest {
protected:
    void SetUp() override {
        ReplyTest::SetUp();
        building = account->findBase(FIRST_BASE_BUILDING);
        account->set(ACCOUNT_GOLD, 1000);
        account->set(ACCOUNT_MATERIAL1, 100);
        account->set(ACCOUNT_MATERIAL2, 200);
    }

    // Sets both things that the replies go by: the screen with its chosen building, and the state
    // that says which screen is shown. With the screen alone, a reply for the building could not
    // be told from one for the commander screen.
    void openHome() {
        lobby->makeScreen<LobbyMain>().doButtonBuilding(FIRST_BASE_BUILDING);
        lobby->state = LOBBY_HOME;
    }

    std::pair<int, int> materials() const {
        return {account->get(ACCOUNT_MATERIAL1), account->get(ACCOUNT_MATERIAL2)};
    }

    PlayerInfo* building = nullptr;
};

// Every reply sets the materials, but the end of the work goes to the object of the shown screen.
// 1 arrives without a screen and 3 before the commander screen exists, so neither is kept. The
// building still has 2 at the end, although the home screen exists all the while, and the tower
// has 4.
TEST_F(BaseReplies, AnUpgradeRunsWhereTheShownScreenStartedIt) {
    PlayerInfo* const tower = account->findUnit(6004);
    const auto start = [this](uint64_t end) {
        reply(success(Message::ObjectUpgradeResult).u32(60).u32(70).u64(end));
        EXPECT_EQ(materials(), std::pair(60, 70));
    };
    start(1);
    openHome();
    start(2);
    lobby->state = LOBBY_COMMANDER;
    start(3);
    lobby->makeScreen<LobbyCommanderManager>().selectedObject = tower;
    start(4);
    EXPECT_EQ(app::FT2ULL(building->workEnd), 2);
    EXPECT_EQ(app::FT2ULL(tower->workEnd), 4);
}

TEST_F(BaseReplies, AFinishedUpgradeShowsItsGold) {
    // Raises the gold from 1000 to 1200 without a screen. The next reply must show 1500 - 1200 =
    // 300 and not 500, so the account has to be kept up to date here as well. The one after it
    // shows 1900 - 1500 = 400.
    reply(success(Message::ObjectUpgradeFinishResult).u64(1).u32(1200));
    openHome();
    reply(success(Message::ObjectUpgradeFinishResult).u64(1).u32(1500));
    EXPECT_EQ(lobby->screen<LobbyMain>()->upgradeGold, 300);
    reply(success(Message::ObjectUpgradeFinishDirectlyResult).u32(40).u32(1900).u8(2));
    EXPECT_EQ(lobby->screen<LobbyMain>()->upgradeGold, 400);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), 1900);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 40);
    EXPECT_EQ(account->get(ACCOUNT_FINISH_USED), 2);
    EXPECT_EQ(reports(), std::vector<std::string>{"retention LOBBY OBJECT UPGRADE DIRECT"});
}

TEST_F(BaseReplies, AProductionHasItsEnd) {
    reply(success(Message::ObjectProduceResult).u64(5));
    openHome();
    reply(success(Message::ObjectProduceResult).u64(6));
    EXPECT_EQ(app::FT2ULL(building->workEnd), 6);
}

// The gain shown is the first material that has grown, or an empty reward if none has. From 110
// and 200 to 150 and 230 both grow, and 40 of the first is shown. From there to 120 and 235 the
// first shrinks, so it is 5 of the second.
TEST_F(BaseReplies, AHarvestShowsOneGain) {
    const auto harvest = [this](int material1, int material2, bool opensShop) {
        reply(success(Message::ObjectHarvestResult).u64(1).u32(material1).u32(material2).u8(opensShop));
        EXPECT_EQ(materials(), std::pair(material1, material2));
        return lobby->screen<LobbyMain>() ? lobby->screen<LobbyMain>()->harvest : Reward{};
    };
    harvest(110, 200, false);
    openHome();
    EXPECT_EQ(harvest(110, 200, false), Reward{});
    EXPECT_EQ(harvest(150, 230, false), (Reward{ITEM_MATERIAL1, 40}));
    EXPECT_FALSE(account->shops[SHOP_SUPPLY].open);
    EXPECT_EQ(harvest(120, 235, true), (Reward{ITEM_MATERIAL2, 5}));
    EXPECT_TRUE(account->shops[SHOP_SUPPLY].open);

    // The first material goes from 120 to 140 and the second stays at 235, which leaves a gain of
    // 20.
    reply(success(Message::ObjectHarvestDirectlyResult).u8(3).u32(45).u32(140).u32(235).u8(0));
    EXPECT_EQ(lobby->screen<LobbyMain>()->harvest, (Reward{ITEM_MATERIAL1, 20}));
    EXPECT_EQ(account->get(ACCOUNT_FINISH_USED), 3);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 45);
}

// The continuation may go on to something that is reported as well.
TEST_F(BaseReplies, AHarvestIsReportedFirst) {
    std::vector<std::string> before;
    // Copies the reports at the moment the continuation runs. A report made after it would be
    // missing from the copy, which is how the order is tested.
    network->setPostAction([&] { before = reports(); });
    success(Message::ObjectHarvestResult).u64(1).u32(1).u32(1).u8(0).arrive();
    EXPECT_EQ(before, std::vector<std::string>{"retention HARVEST"});
    success(Message::LobbyEventCompleteResult).u32(30).u8(2).u64(1).arrive();
    EXPECT_EQ(before.size(), 1);
    EXPECT_EQ(reports().back(), "retention LOBBY INVASION");
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 30);
    EXPECT_EQ(account->get(ACCOUNT_INVASIONS_LEFT), 2);
}

TEST_F(BaseReplies, AnAttackOnTheCampMayTakeMaterials) {
    // Appends the attacker to a copy of the message. Two more numbers follow if he won, and the
    // reader has to know this from the flag before them.
    const auto attack = [](ServerMessage message, bool won) {
        message.u64(1).u64(2).u32(3).text("Raider").u8(won);
        return won ? message.u32(40).u32(50) : message;
    };
    const auto changed = [] { return ServerMessage(Message::StorageStateChangedNotify); };
    // A notice that begins with 1 is no attack and leaves the history empty. After a 0, the next
    // byte tells whether new totals follow: with 2 there are none and the materials stay, with 1
    // they are 60 and 150.
    notice(changed().u8(1).u64(9));
    EXPECT_TRUE(account->campBattle.history.empty());
    notice(attack(changed().u8(0).u8(2), false));
    EXPECT_EQ(materials(), std::pair(100, 200));
    // The totals fit the loot that the attacker reports: 100 - 40 = 60 and 200 - 50 = 150.
    notice(attack(changed().u8(0).u8(1).u32(60).u32(150), true));
    EXPECT_EQ(materials(), std::pair(60, 150));
    EXPECT_EQ(account->campBattle.history.size(), 2);
}

TEST_F(BaseReplies, ATutorialTellsWhatItChanged) {
    // What follows the tutorial's number depends on the tutorial: nothing, the new materials with
    // a time, or a piece of gear.
    const auto finished = [](int tutorial) {
        return success(Message::UpdateTutorialFlagResult).u8(tutorial);
    };
    const auto gear = [&](int tutorial) {
        return finished(tutorial).u64(90 + tutorial).u32(701101).u8(1).u32(0).u8(0);
    };
    reply(finished(TUTORIAL_SKILL));
    reply(finished(TUTORIAL_BASE).u32(60).u32(70).u64(1));
    EXPECT_EQ(materials(), std::pair(60, 70));

    reply(gear(TUTORIAL_GEAR));
    reply(gear(TUTORIAL_GEAR));
    // With a piece selected, the reply gives it the uid from the message, 90 plus the tutorial's
    // number. Its own GEAR_ID stays 701102 although the message names 701101.
    ItemInfo* const item = account->addGearItem(701102, 0);
    lobby->makeScreen<LobbyHeroManager>().selectedGear = item;
    reply(gear(TUTORIAL_GEAR_GRADE));
    EXPECT_EQ(item->uid, 98);
    EXPECT_EQ(item->get(GEAR_ID), 701102);

    // A refusal is silent, and what was to follow stays.
    int runs = 0;
    // The failure function would fail the test, so it must not be called. The refusal just ends
    // the waiting, and the continuation is still there for doNextAction.
    network->setPostAction([&] { runs++; }, [] { FAIL(); });
    network->busy = true;
    ServerMessage(Message::UpdateTutorialFlagResult).u16(120).arrive();
    EXPECT_FALSE(network->busy);
    EXPECT_EQ(runs, 0);
    network->doNextAction();
    EXPECT_EQ(runs, 1);
}

TEST_F(BaseReplies, TheEvolutionTutorialFulfilsTheFirstGuideQuest) {
    bool wasPending = true;
    // Notes the flag from within the continuation: the quest must not be pending yet at that time,
    // but has to be once the next action has run.
    network->setPostAction([&] { wasPending = account->guideQuestPending; });
    success(Message::UpdateTutorialFlagResult).u8(TUTORIAL_EVOLUTION).arrive();
    EXPECT_FALSE(wasPending);
    network->doNextAction();  // of the quest's own request
    EXPECT_TRUE(account->guideQuestPending);
}
