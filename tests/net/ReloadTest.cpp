/*
 * Makes the game fetch the whole account again from a test server and checks what is fresh
 * afterwards and what has stayed. A reload starts with a lost reply or with the order "send
 * 0x1008", and shows as the messages 23, 26, 118 and 163, heard in this order. The tests put
 * something into the account or onto the screen, note it, wait with hears or settles, and compare.
 * The wait has to come first, because a comparison made too early could pass on the old values.
 */
#include <algorithm>
#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "tests/fixtures/ScreenTest.h"
#include "tests/fixtures/ServerMessage.h"

// After a lost reply, or when the server wants it, the game asks for the whole account again.
using Reload = ScreenTest;

TEST_F(Reload, AfterALostReplyTheGameKnowsWhatItOwns) {
    // Ordered before the login, so that the account already arrives with the item.
    server.order("item 300001 5000000");
    logIn();
    const size_t eventPages = account->eventPopups.size();
    const size_t hyperQuests = account->hyperQuests.size();
    ASSERT_GT(hyperQuests, 0u);

    // The cases share one login, so each starts from the account that the one before has repaired.
    // The functions read the account when they are called: the gear to sell is the last one in the
    // list at that moment, not at login.
    struct {
        Request::Id id;
        std::function<void()> send;
        std::function<size_t()> owned;
    } cases[] = {
        {Request::GearShopBuy, [this] { network->SendGearShopBuyRequest(SUMMON_TEN, false); },
         [this] { return account->gear.size(); }},
        {Request::SellGear, [this] { network->SendSellGearRequest({account->gear.back()->uid}); },
         [this] { return account->gear.size(); }},
        {Request::CreateGuild, [this] { network->SendCreateGuildRequest("Lost", 0, 0); },
         [this] { return account->guild.members.size(); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        const size_t before = c.owned();
        int failures = 0;
        server.order("lose-reply " + std::to_string(c.id));
        // There is no continuation for success. The second function counts how often the game
        // gives the request up, which has to happen exactly once.
        network->setPostAction(nullptr, [&] { ++failures; });
        c.send();
        ASSERT_TRUE(until([this] { return popup->isVisible(); }));
        // The Back key would normally answer the popup, but here the account is still on its way,
        // so the failure must not be passed on yet.
        pressKey(platform::Key::Back);
        EXPECT_EQ(failures, 0) << "the popup waits for the account";

        ASSERT_TRUE(settles());
        // The server carried the request out although its reply was lost, so a count equal to the
        // old one would mean that the game still shows the account from before.
        EXPECT_NE(c.owned(), before);
        // These lists are filled by the same messages as at login. A reload that appended to them
        // instead of replacing them would make them longer.
        EXPECT_EQ(account->eventPopups.size(), eventPages);
        EXPECT_EQ(account->hyperQuests.size(), hyperQuests);
        pressPopup();
        EXPECT_EQ(failures, 1);
        EXPECT_EQ(lobby->state, LOBBY_HOME) << "no event opens its page again";
    }
    expectSameAfterNewLogin();
}

TEST_F(Reload, ALossDuringItIsRepaired) {
    logIn();
    // Counts the goals that are met over all hyper quests. The sum must be above zero at the
    // start, or the comparison after a reload could not notice that they were lost.
    const auto goals = [this] {
        int met = 0;
        for (const HyperQuestEventInfo& event : account->hyperQuests)
            met += static_cast<int>(std::ranges::count(event.goals, true, &HyperQuestEventInfo::Goal::met));
        return met;
    };
    const int metGoals = goals();
    ASSERT_GT(metGoals, 0);
    // Wherever the connection breaks, 106 follows and the sequence starts again from 23, not from
    // the message that was lost. With "close-after 118" the game has got as far as 23 26 118, then
    // come 106 and once more 23 26 118 163.
    const struct {
        const char* fault;
        const char* heard;
    } cases[] = {
        {"close-after 23", "23 106 23 26 118 163"},
        {"close-before-hello", "23 106 23 26 118 163"},  // on the way to the game server
        {"close-after 26", "23 26 106 23 26 118 163"},
        {"lose-reply 26", "23 26 106 23 26 118 163"},
        {"close-after 118", "23 26 118 106 23 26 118 163"},
        {"close-after 163", "23 26 118 163 106 23 26 118 163"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.fault);
        server.order(c.fault);
        server.order("send 0x1008");
        ASSERT_TRUE(hears(c.heard));
        ASSERT_TRUE(settles());
        EXPECT_FALSE(popup->isVisible());
        EXPECT_EQ(lobby->state, LOBBY_HOME);
        EXPECT_EQ(goals(), metGoals) << "of the hyper quests";
    }

    server.order("silence");
    ServerMessage(Message::LoginResult).u16(255).zeros(16).text("127.0.0.1").u16(server.gamePort).arrive();
    // The loop makes one turn less than longestSilence. The server answers again just before the
    // last turn, which reaches the limit, so that the repair that it sets off can succeed.
    for (int second = 1; second < NetworkManager::longestSilence; ++second) director.turn(1);
    server.order("normal");
    director.turn(1);
    EXPECT_TRUE(hears("106 23 26 118 163"));
}

// Nobody else could tell what the battle is fought with.
TEST_F(Reload, DecksThatNoServerKnowsStay) {
    logIn();
    // Builds a deck that differs from the stage deck: the members are taken in reverse, so slot 1
    // gets the last one and the last slot gets the first. A reload that filled these decks from
    // the stage deck would be noticed.
    const auto choose = [this](NormalBattleInfo& deck) {
        deck.clearSlots();
        deck.setLeader(account->heroes[1].get());
        for (int slot = 1; slot <= NormalBattleInfo::members; ++slot)
            deck.addSlotIdx(account->stageDeck.getSlot(NormalBattleInfo::members + 1 - slot), slot);
    };
    const std::array decks = {&account->campBattle.deck, &account->warigari.deck,
                              &account->guildDungeon.deck};
    for (NormalBattleInfo* deck : decks) choose(*deck);
    // Compares by PLAYER_ID and not by pointer, so the test does not depend on whether the records
    // themselves are created anew. An empty slot counts as 0 and therefore has to stay empty too.
    const auto codes = [&] {
        std::vector<int> fighters;
        for (const NormalBattleInfo* deck : decks) {
            for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot)
                fighters.push_back(deck->getSlot(slot) ? deck->getSlot(slot)->get(PLAYER_ID) : 0);
        }
        return fighters;
    };
    const std::vector<int> chosen = codes();
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 118 163"));
    EXPECT_EQ(codes(), chosen);
}

TEST_F(Reload, EachScreenGoesOn) {
    logIn();
    // Joining a guild comes first, because several of the screens below belong to one.
    network->SendJoinGuildRequest(1);
    network->setPostAction(nullptr);
    ASSERT_TRUE(settles());
    std::vector<std::function<void()>> ways = {
        [this] { lobby->doShowShop(); },
        [this] { lobby->doShowEvent(0, false); },
        [this] { lobby->doShowEvent(LobbyManager::hyperQuestTab, false); },
        [this] { lobby->doShowPackageGoods(); },
        [this] { lobby->doShowInven(); },
        [this] { lobby->doShowMail(); },
        [this] { lobby->doShowQuest(); },
        [this] { lobby->doShowGuideQuest(); },
        [this] {
            lobby->setState(LOBBY_ONE_SHOP, true);
            lobby->screen<LobbyShopManager>()->doButtonOnlyOneShop(ITEM_SHOP_GUILD);
        },
    };
    for (const auto& [first, last] : {std::pair{LOBBY_HOME, LOBBY_HOME},
                                      {LOBBY_WORLD_MAP, LOBBY_GUILD_BOSS_SUPPORT},
                                      {LOBBY_BATTLE_MODE, LOBBY_INFINITY},
                                      {LOBBY_CAMP_MISSION, LOBBY_CAMP_MISSION}}) {
        // Both ends of a range are included, so {LOBBY_HOME, LOBBY_HOME} is one screen. The number
        // is captured by value, since the loop variable is gone when the function runs.
        for (int screen = first; screen <= last; ++screen)
            ways.push_back([this, screen] { lobby->setState(screen, true); });
    }
    for (const auto& open : ways) {
        lobby->setState(LOBBY_HOME, false);
        open();
        frames(2);
        ASSERT_TRUE(settles());
        frames(5);
        if (popup->isVisible()) answerPopup(true);
        // Read after the popup is answered, as opening a screen may lead on to another one. What
        // counts is that the reload leaves the player where he had ended up.
        const int shown = lobby->state;
        SCOPED_TRACE(shown);

        server.order("received");
        server.order("send 0x1008");
        ASSERT_TRUE(hears("23 26 118 163"));
        ASSERT_TRUE(settles());
        frames(5);
        EXPECT_EQ(lobby->state, shown);
    }
}

TEST_F(Reload, EventsStillOpenAfterTheReportOfAnAttack) {
    logIn(LOBBY_HEROES);
    account->campBattle.newRecord = true;
    account->nextEventPopup = 1;
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 118 163"));
    EXPECT_EQ(account->nextEventPopup, 1);
}

TEST_F(Reload, NoticesStillWait) {
    logIn();
    for (const bool scanned : {false, true}) {
        account->noticesScanned = scanned;
        // Without a scan the list is empty, with one it is {7, 7}. The two equal ids have to
        // survive as two.
        account->noticeIds.assign(scanned ? 2 : 0, 7);
        const std::vector<int> waiting = account->noticeIds;
        server.order("send 0x1008");
        ASSERT_TRUE(hears("23 26 118 163"));
        EXPECT_EQ(account->noticesScanned, scanned);
        EXPECT_EQ(account->noticeIds, waiting);
    }
}

TEST_F(Reload, TheSelectedHeroAndHisTabStay) {
    logIn(LOBBY_HEROES);
    auto& heroes = *lobby->screen<LobbyHeroManager>();
    // The hero is remembered by his code and looked up again through selectedRecord, which has to
    // point to a usable record after the reload.
    const int code = account->heroes[1]->get(PLAYER_ID);
    heroes.setHeroInfo(account->heroes[1].get());
    heroes.doButtonTap(LobbyHeroManager::TAB_SKILLS);
    server.order("send 0x1008");
    ASSERT_TRUE(hears("23 26 118 163"));
    frames(2);
    EXPECT_EQ(heroes.selectedRecord->get(PLAYER_ID), code);
    EXPECT_EQ(heroes.tab, LobbyHeroManager::TAB_SKILLS);
}
