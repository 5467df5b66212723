/*
 * Opens the inventory on a logged-in account, picks items by code and sells or uses them through
 * the count popups. The checks follow the count, the item and gold amounts, and the state the
 * screen falls back to. The selection and the count live in the screen and carry over from one
 * step to the next, so select() comes before a popup is shown.
 */
#include "Classes/Game/Shop/LobbyInven.h"
#include "tests/fixtures/RewardScreenTest.h"

namespace {

constexpr int gearBox = 69019;
constexpr int gearTicket = 69050;
constexpr int goldBox = 69051;
constexpr int textNoGearSpace = 848;

class Inventory : public RewardScreenTest {
protected:
    LobbyInven& inventory() const { return *lobby->screen<LobbyInven>(); }
    void open() {
        logIn();
        lobby->doShowInven();
        frames(1);
    }
    void select(int code) {
        // The list ends where getItemInList() gives null. FAIL() leaves this helper but not the
        // test that called it.
        for (int position = 0; const EtcItemInfo* const item = account->getItemInList(position); ++position) {
            if (item->get(ETC_ITEM_ID) == code) return inventory().doButtonSelectItemInList(position);
        }
        FAIL() << code;
    }
    void addMany() {
        // Twenty presses go past the limits expected here, so the count comes to rest on the limit
        // itself.
        for (int press = 0; press < 20; ++press) inventory().doButtonAdd();
    }
};

}  // namespace

TEST_F(Inventory, CountsStayWithinWhatCanBeSoldOrOpened) {
    open();
    const struct {
        int code;
        void (LobbyInven::*show)();
        // The same stack of 12 gear boxes can be sold whole but opened just 10 at a time.
        int most;
    } cases[] = {
        {gearBox, &LobbyInven::doShowSellPopup, 12},
        {gearBox, &LobbyInven::doShowUsePopup, 10},
        {goldBox, &LobbyInven::doShowUsePopup, 12},
    };
    for (const auto& c : cases) {
        select(c.code);
        (inventory().*c.show)();
        inventory().doButtonSub();
        EXPECT_EQ(inventory().count, 1);
        addMany();
        EXPECT_EQ(inventory().count, c.most) << c.code;

        inventory().doButtonHide();
        frames(1);
        EXPECT_EQ(inventory().subState, LobbyInven::STATE_GRID);
        EXPECT_EQ(lobby->state, LOBBY_INVENTORY);
    }
}

TEST_F(Inventory, SellingTheLastStackOfATabLeavesNothingSelected) {
    open();
    inventory().doButtonInvenTap(LobbyInven::TAB_MATERIALS);
    inventory().doButtonSelectItemInList(static_cast<int>(account->displayList.size()) - 1);
    // A copy, because the sale removes the stack while its amount, price and text are still needed
    // below.
    const EtcItemInfo item = *inventory().selectedItem();
    const int gold = account->get(ACCOUNT_GOLD);

    inventory().doShowSellPopup();
    addMany();
    ASSERT_EQ(inventory().count, item.get(ETC_ITEM_AMOUNT));
    inventory().doButtonSell();
    ASSERT_TRUE(settles());
    frames(1);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), gold + item.get(ETC_ITEM_AMOUNT) * item.get(ETC_ITEM_SALE_PRICE));
    EXPECT_TRUE(popup->text().starts_with(item.text));
    EXPECT_EQ(inventory().selectedItem(), nullptr);
    EXPECT_EQ(inventory().subState, LobbyInven::STATE_GRID);
    expectSameAfterNewLogin();
}

TEST_F(Inventory, GearComesOnlyWhereThereIsRoomForIt) {
    open();
    // Remembered before fillers leave nine places free. The ticket is then refused as soon as its
    // popup is asked for, the boxes when ten of them are to be opened.
    const size_t gear = account->gear.size();
    while (std::ssize(account->gear) < account->getMaxGearInven() - 9) account->addGearItem(701101, 1);
    select(gearTicket);
    inventory().doShowUsePopup();
    EXPECT_TRUE(popupShows(textNoGearSpace));
    answerPopup(true);

    select(gearBox);
    inventory().doShowUsePopup();
    addMany();
    inventory().doButtonUseItem();
    EXPECT_TRUE(popupShows(textNoGearSpace));
    answerPopup(true);

    // Cuts the fillers off again. Two of the 12 boxes are then opened, which gives two pieces of
    // gear and leaves 10 boxes.
    account->gear.resize(gear);
    inventory().count = 2;
    inventory().doButtonUseItem();
    ASSERT_TRUE(takesRewards(inventory(), LobbyInven::STATE_GRID));
    EXPECT_EQ(account->gear.size(), gear + 2);
    EXPECT_EQ(account->getItemAmount(gearBox), 10);

    select(gearTicket);
    inventory().doShowUsePopup();
    // The second 129 is the ticket's: asking for its popup already sends the request, with no
    // count to choose.
    EXPECT_TRUE(hears("129 129"));
    ASSERT_TRUE(settles());
    EXPECT_EQ(inventory().subState, LobbyInven::STATE_CHEST);
    EXPECT_TRUE(lobby->chestHoldsGear);
    EXPECT_EQ(account->findItem(gearTicket), nullptr);
    expectSameAfterNewLogin();
}
