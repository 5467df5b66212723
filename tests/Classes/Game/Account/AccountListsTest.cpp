/*
 * Checks the lists that the account keeps: stacks of items, records of heroes, units and
 * buildings, and gear. The tests change a list through the account's methods and then look at its
 * order, at searches in it and at the plain pointers that decks, lists and the lobby hold to its
 * records. The last test fills a deck from these lists by power, type and uses left.
 */
#include "platform/services/Log.h"
#include "tests/fixtures/AccountTest.h"

namespace {
constexpr int item = 69001;
constexpr int guildMission = 10300001;
}  // namespace

class AccountLists : public AccountTest {
protected:
    // Amounts in list order, so that a test also sees which stack was filled or emptied.
    std::vector<int> stacks() const {
        std::vector<int> amounts;
        for (const auto& stack : account->items) amounts.push_back(stack->get(ETC_ITEM_AMOUNT));
        return amounts;
    }

    using Stacks = std::vector<int>;
};

// Each case starts from the stacks that the one before it left.
TEST_F(AccountLists, ItemsFillTheirStacks) {
    struct {
        const char* what;
        int added;  // taken when negative
        Stacks left;
    } cases[] = {
        {"new stacks", 1500, {999, 501}},
        {"the last one first", 600, {999, 999, 102}},
        {"across stacks", -1000, {998, 102}},
        {"nothing", 0, {998, 102}},
        {"too much takes all", -2000, {}},
        {"a wrong number fills no memory", 2'000'000'000, Stacks(1001, 999)},
    };
    // Adding 600 to {999, 501} puts 498 into the second stack and 102 into a third. Taking 1000
    // then empties the first stack and takes 1 from the next, which leaves {998, 102}.
    for (const auto& c : cases) {
        if (c.added < 0) {
            // With too few items removeItem() still takes what there is, but returns false.
            const bool enough = -c.added <= account->getItemAmount(item);
            EXPECT_EQ(account->removeItem(item, -c.added), enough) << c.what;
        } else {
            account->addItem(item, c.added, 0);
        }
        EXPECT_EQ(stacks(), c.left) << c.what;
    }

    account->items.clear();
    account->addItem(69999, 5, 0);  // not in the table
    // A negative amount is ignored here, while removeItem() below accepts one and adds it: 5 + 3
    // makes 8.
    account->addItem(item, -5, 0);
    EXPECT_TRUE(account->items.empty());

    // The server corrects an amount upwards like this.
    account->addItem(item, 5, 0);
    account->removeItem(item, -3);
    EXPECT_EQ(stacks(), Stacks{8});
}

TEST_F(AccountLists, RecordsAreFoundByCodeAndUid) {
    // Empty lists would pass the loop without a single check.
    ASSERT_FALSE(account->heroes.empty() || account->goldStorages.empty());
    for (const auto* roster : {&account->heroes, &account->units, &account->bases, &account->goldStorages}) {
        for (int i = 0; i < static_cast<int>(roster->size()); ++i) {
            PlayerInfo& record = *(*roster)[i];
            // The index kept in a record must match its place in the list, and the search must
            // return that very record, not an equal one.
            EXPECT_EQ(record.listIndex, i);
            EXPECT_EQ(account->findPlayer(record.get(PLAYER_ID)), &record);
        }
    }
    account->goldStorages[0]->uid = 5;
    EXPECT_EQ(account->findBaseID(5), account->goldStorages[0].get());

    std::string log;
    // The reader refers to the local string, so it has to be taken out again before the test ends.
    platform::setLogReader([&log](auto, auto, std::string_view text) { log = text; });
    EXPECT_EQ(account->findPlayer(guildMission), nullptr);
    platform::setLogReader(nullptr);
    EXPECT_TRUE(log.starts_with("Classes/Game/UserDataManager function:findPlayer line:")) << log;
}

TEST_F(AccountLists, NothingKeepsAForgottenRecord) {
    PlayerInfo* const hero = account->heroes[0].get();
    hero->set(PLAYER_OWNED, 1);
    // From here on the hero and a unit are put wherever a plain pointer to them is kept.
    // releaseArrays() must clear each of these, or it would point to a record that is gone.
    account->warigari.deck.setLeader(hero);
    account->campDefenceDeck.setLeader(hero);
    account->stageDeck.towers[0] = account->units.back().get();
    account->setPowerSortList();
    account->displayList = {UserDataManagerBase::firstHeroEntry};
    ASSERT_EQ(account->getPlayerInList(0), hero);
    LobbyManager::Instance()->pendingSummonRecord = hero;

    account->releaseArrays();
    for (const auto* deck : {&account->stageDeck, &account->warigari.deck, &account->campDefenceDeck})
        EXPECT_EQ(deck->getLeader(), nullptr);
    EXPECT_EQ(account->stageDeck.towers[0], nullptr);
    EXPECT_TRUE(account->heroesByPower.empty());
    EXPECT_EQ(LobbyManager::Instance()->pendingSummonRecord, nullptr);

    // A screen may still ask for what it showed.
    EXPECT_EQ(account->getPlayerInList(0), nullptr);
    // Entries written after the release have no record behind them either, and give null instead
    // of reading past an empty list.
    account->displayList = {0, UserDataManagerBase::firstHeroEntry};
    EXPECT_EQ(account->getPlayerInList(0), nullptr);
    EXPECT_EQ(account->getPlayerInList(1), nullptr);
    EXPECT_EQ(account->getItemInList(0), nullptr);
}

TEST_F(AccountLists, RemovedGearIsTakenOff) {
    PlayerInfo& hero = *account->heroes[0];
    ItemInfo* const weapon = account->addGearItem(703201, 1);
    hero.addGear(weapon, true);
    // Read now, because the piece leaves the account below and only its slot is looked at
    // afterwards.
    const int slot = weapon->get(GEAR_SLOT);
    ASSERT_EQ(hero.gear[slot], weapon);
    EXPECT_TRUE(account->removeGearItem(weapon));
    EXPECT_EQ(hero.gear[slot], nullptr);
    EXPECT_TRUE(account->gear.empty());
}

TEST_F(AccountLists, TheStrongestWhoMayGoToTheCampBattle) {
    for (const auto& hero : account->heroes) hero->set(PLAYER_OWNED, 1);
    account->heroes[1]->set(PLAYER_ATT, 2'000'000);
    account->heroes[2]->set(PLAYER_ATT, 1'000'000);
    // Hero 1 is the strongest, but he and hero 0 have used up their battles of today, so hero 2
    // has to lead.
    account->heroes[0]->campUses = account->heroes[1]->campUses = 5;
    account->heroes[0]->campLastUse = account->heroes[1]->campLastUse = app::FTGetNow();

    // Of type 0 three at most. They stand in the order of their power.
    const std::vector<int> types = {0, 0, 0, 0, 1, 1, 1};
    // Power falls by 10,000 from one unit to the next, so their order in the list is also their
    // order of power.
    for (int i = 0; i < static_cast<int>(types.size()); ++i) {
        PlayerInfo& unit = *account->units[i];
        unit.set(PLAYER_OWNED, 1);
        unit.set(PLAYER_SUBTYPE, types[i]);
        unit.set(PLAYER_ATT, 1'000'000 - 10'000 * i);
    }

    account->setAutoCampBattleDeck();
    const NormalBattleInfo& deck = account->campBattle.deck;
    EXPECT_EQ(deck.getLeader(), account->heroes[2].get());
    // Pairs of slot and unit. Unit 3 has 970,000 but is the fourth of type 0, so slot 4 goes to
    // unit 4 with 960,000.
    for (const auto& [slot, unit] : {std::pair{1, 0}, {2, 1}, {3, 2}, {4, 4}, {5, 5}})
        EXPECT_EQ(deck.getSlot(slot), account->units[unit].get()) << slot;
}
