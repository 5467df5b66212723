/*
 * Runs one timed shop as a popup over the screen it belongs to, from opening to hand-back. The
 * inherited state picks a row of a table that supplies the shop's art, timer and server requests,
 * while the goods stay in the account and are looked up by index whenever they are needed. Opening
 * sets the state first and then lays out the list, since the layout depends on it. Each frame
 * paints the screen beneath, the shop and the trader, and hands back once the popup has finished
 * closing. A purchase or reset goes from question to payment check to request, and its post action
 * updates what is shown.
 */
#include "Classes/Game/Shop/LobbyShopManager.h"

#include <algorithm>
#include <array>
#include <functional>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

using CHEST_INFO = UserDataManager::CHEST_INFO;

// Of "store".
constexpr int rowShop = 2;
enum ShopFrame { FRAME_WINDOW = 0, FRAME_STATUS = 4, FRAME_CLOSE = 5, FRAME_RESET = 6, FRAME_CELL = 7 };
// Objects are numbered within their frame: 1 is the time in FRAME_STATUS but the icon in
// FRAME_CELL.
enum ShopObject { OBJECT_COINS = 0, OBJECT_TIME = 1, OBJECT_ICON = 1, OBJECT_NAME = 2, OBJECT_PRICE = 4 };

enum GeneralText { TEXT_YES = 5, TEXT_NO = 6, TEXT_BUY = 8, TEXT_ASK_TO_BUY = 66, TEXT_ASK_TO_RESET = 290 };

// x aniScale
constexpr float panelShift = 150;
constexpr float traderShift = -350;
constexpr float cellPitch = 220;
constexpr float nameWidth = 200;

constexpr int columns = 3;
constexpr int traderFace = 1;
constexpr float traderSize = 1.1f;
constexpr float nameSize = 0.5f;

// What differs from shop to shop. A null reset marks a shop without coins of its own: drawShop()
// then leaves out the reset button and drawStatus() does not read coins.
struct Kind {
    eShopKind shop;
    int panelFrame;
    eTimer timer;
    eLobbyState origin;
    void (NetworkManagerBase::*buy)(int);
    // Only the shops for coins have these.
    void (NetworkManagerBase::*reset)() = nullptr;
    int coins = 0;
    int name = 0;
};

// By eItemShop, from 1.
constexpr std::array<Kind, 5> kinds = {{
    {SHOP_BATTLE_COIN, 0, TIMER_BATTLE_COIN_SHOP, LOBBY_HERO_BATTLE,
     &NetworkManagerBase::SendBattleCoinShopBuyRequest, &NetworkManagerBase::SendBattleCoinShopResetRequest,
     ACCOUNT_BATTLE_COIN, 293},
    {SHOP_WORLD_BOSS, 1, TIMER_WORLD_BOSS_SHOP, LOBBY_WORLD_BOSS,
     &NetworkManagerBase::SendWorldBossShopBuyRequest, &NetworkManagerBase::SendWorldBossShopResetRequest,
     ACCOUNT_WORLD_BOSS_COIN, 294},
    {SHOP_JEWEL_EVENT, 2, TIMER_JEWEL_EVENT_SHOP, LOBBY_HOME,
     &NetworkManagerBase::SendJewelEventShopBuyRequest},
    {SHOP_SUPPLY, 3, TIMER_SUPPLY_SHOP, LOBBY_HOME, &NetworkManagerBase::SendSupplyShopBuyRequest},
    {SHOP_GUILD, 13, TIMER_GUILD_SHOP, LOBBY_GUILD_MAIN, &NetworkManagerBase::SendGuildShopBuyRequest,
     &NetworkManagerBase::SendGuildShopResetRequest, ACCOUNT_GUILD_COIN, 856},
}};

// How goods are paid for. The function in covers takes a signed amount, so a price is passed to it
// as a negative number.
struct Currency {
    int item;
    int priceFrame;
    PopupKind popup;
    bool (UserDataManagerBase::*covers)(int, bool);
};

// Searched by item in currencyOf(), so the order of the rows doesn't matter.
constexpr std::array<Currency, 5> currencies = {{
    {ITEM_GOLD, 11, PopupKind::Gold, &UserDataManagerBase::addGold},
    {ITEM_JEWEL, 12, PopupKind::Jewels, &UserDataManagerBase::addJewel},
    {ITEM_BATTLE_COIN, 9, PopupKind::BattleCoins, &UserDataManagerBase::addBattleCoin},
    {ITEM_WORLD_BOSS_COIN, 10, PopupKind::WorldBossCoins, &UserDataManagerBase::addWorldBossCoin},
    {ITEM_GUILD_COIN, 14, PopupKind::GuildCoins, &UserDataManagerBase::addGuildCoin},
}};

// The state must be from 1 to 5: ITEM_SHOP_BATTLE_COIN gives row 0 and ITEM_SHOP_GUILD row 4.
// ITEM_SHOP_NONE has no row, which is why callers such as paint() and findGoods() test for it
// first.
const Kind& kindOf(int state) { return kinds[state - ITEM_SHOP_BATTLE_COIN]; }

// A reference into the account's own list, so a change made through it, such as clearing onSale,
// lasts beyond this screen. The account's shop number comes from the table, not from the state
// itself.
std::vector<CHEST_INFO>& goodsOf(int state) {
    return UserDataManager::Instance()->shops[kindOf(state).shop].items;
}

// A new login may have brought another list.
CHEST_INFO* findGoods(int state, int index) {
    // The state is tested first because goodsOf() can't be called without a shop. An index past
    // the end of a shorter list gives null.
    if (state == ITEM_SHOP_NONE || index >= std::ssize(goodsOf(state))) return nullptr;
    return &goodsOf(state)[index];
}

// Takes null, so that the result of findGoods() can be passed straight in. Null comes back for
// missing goods and for a currency that isn't in the table.
const Currency* currencyOf(const CHEST_INFO* goods) {
    if (!goods) return nullptr;
    const auto found = std::ranges::find(currencies, goods->currency, &Currency::item);
    return found == currencies.end() ? nullptr : &*found;
}

// Three pieces of an item read as its name followed by " X3".
std::string nameOf(const CHEST_INFO& goods) {
    return LobbyManager::getItemName(goods.code) + " X" + std::to_string(goods.amount);
}

}  // namespace

// ---- Opening and closing ----

void LobbyShopManager::init() {
    mainAni = graphics->findAnimation("store");
    resetUiCanvas();
}

// The trader is all that is given up here; the "store" art was only looked up by name in init().
void LobbyShopManager::release() { trader.remove(); }

// A number outside the five shops leaves the state as it was. The state must be set before the
// next call, which reads that shop's goods.
void LobbyShopManager::doButtonOnlyOneShop(int kind) {
    if (kind < ITEM_SHOP_BATTLE_COIN || kind > ITEM_SHOP_GUILD) return;
    setState(kind);
    doNetOnlyOneShopOk();
}

// The list is laid out before the popup begins to show. A trader who is already loaded is kept.
void LobbyShopManager::doNetOnlyOneShopOk() {
    subState = 0;
    resetTicker();
    setScrollShopOnlyOne();
    showPopup(0);
    if (trader.id() == SpeakerFace::none) trader.load(traderFace);
}

// Measures the window at full size, not at the popup's momentary one, so the scroll range doesn't
// depend on how far the popup has opened. The rows are rounded up: 7 goods give (7 + 2) / 3 = 3
// rows, and none give 0.
void LobbyShopManager::setScrollShopOnlyOne() {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    const int count = static_cast<int>(goodsOf(state).size());
    const Rect window = graphics->placedArea(mainAni, rowShop, FRAME_WINDOW, panelPos(1));
    list.layOut(window, (count + columns - 1) / columns, graphics->getAreaH(mainAni, rowShop, FRAME_CELL, 0),
                window.height, 1);
    // One entry for each of the goods, all back at the start. paint() compares this count with the
    // account's list to notice that the list has changed.
    marquees.assign(count, 0);
}

// Only starts the closing. The shop is still painted until getPopupScale() reports the end, and
// then paint() calls handBack().
void LobbyShopManager::doButtonHideShop() { hidePopup(0, true); }

// The list gives the drag area back before the screen beneath resumes. The return state is set
// after that, on whatever screen is then current, if there is one.
void LobbyShopManager::handBack() {
    LobbyManager& lobby = *LobbyManager::Instance();
    list.close();
    trader.remove();
    lobby.resumeScreen(kindOf(state).origin);
    if (lobby.currentScreen) lobby.currentScreen->returnState = LOBBY_HOME;
}

// ---- Drawing ----

void LobbyShopManager::paint() {
    if (state == ITEM_SHOP_NONE) return;
    // drawItems() counts by marquees but reads the goods with the same index, so both must have
    // the same length before anything is drawn.
    if (marquees.size() != goodsOf(state).size()) setScrollShopOnlyOne();

    LobbyManager::Instance()->paintScreen(kindOf(state).origin);
    drawShop();
    drawTrader();
    // Comes last, since it closes the list and passes control to another screen.
    if (getPopupScale()) handBack();
}

// The shift grows with the popup: at size 0.5 the panel stands 75 x aniScale to the right of the
// centre, at full size 150.
Vec2 LobbyShopManager::panelPos(float size) const {
    return graphics->screenCentre + Vec2{panelShift * graphics->aniScale * size, 0};
}

void LobbyShopManager::drawShop() {
    const Kind& kind = kindOf(state);
    const Vec2 pos = panelPos(popupScale);
    // Read once for the frame, so that the clock and the cells go by the same time.
    const int64_t secondsLeft = UserDataManager::Instance()->getRemainTime(kind.timer);
    const auto hide = [this](int) { doButtonHideShop(); };
    const KSDrawGuard guard(*graphics);
    startPopup();

    graphics->drawAniOneFrame(mainAni, pos, rowShop, kind.panelFrame, nullptr);
    drawStatus(pos, secondsLeft);
    drawItems(pos, secondsLeft);
    graphics->drawButton(mainAni, rowShop, FRAME_CLOSE, FRAME_CLOSE, pos, hide);
    // The back button does the same as the close button.
    graphics->setBackButtonAction(hide);
    if (kind.reset) {
        graphics->drawButton(mainAni, rowShop, FRAME_RESET, FRAME_RESET, pos,
                             [this](int) { doButtonOneShopResetPopup(); });
    }
}

void LobbyShopManager::drawStatus(Vec2 pos, int64_t secondsLeft) {
    if (const Kind& kind = kindOf(state); kind.reset) {
        graphics->setObjStr(mainAni, rowShop, FRAME_STATUS, OBJECT_COINS,
                            KSUtil::shortNumber(UserDataManager::Instance()->get(kind.coins)));
    }
    // After the end the remaining time may be negative; the clock then stays at zero.
    graphics->setObjStr(mainAni, rowShop, FRAME_STATUS, OBJECT_TIME,
                        KSUtil::TimeToString2(std::max<int64_t>(secondsLeft, 0)));
    graphics->drawAniOneFrame(mainAni, pos, rowShop, FRAME_STATUS, nullptr);
}

// The window is placed anew in each frame because it moves and grows with the popup. The scroll
// position was laid out for full size, so it is multiplied by popupScale here.
void LobbyShopManager::drawItems(Vec2 pos, int64_t secondsLeft) {
    const Rect window = graphics->placedArea(mainAni, rowShop, FRAME_WINDOW, pos);
    const Rect cell = graphics->placedArea(mainAni, rowShop, FRAME_CELL, {});
    const float pitch = cellPitch * graphics->aniScale * popupScale;
    const float top = window.y + graphics->getScrollPos(list.scroll, true) * popupScale;

    ShopList::clipTo(window);
    for (int index = 0; index < std::ssize(marquees); ++index) {
        const float rowTop = top + index / columns * cell.height;
        // Skips rows that lie wholly above or below the window; those partly inside are cut by the
        // clip.
        if (rowTop + cell.height < window.y || rowTop > window.y + window.height) continue;
        // The middle column stands on the window's centre. Index 5 is in row 1, column 2, so it
        // lies (2 - 1) x pitch to the right; index 3 lies one pitch to the left.
        const float x = window.x + window.width / 2 + (index % columns - columns / 2) * pitch;
        // The cell was measured at the origin, so cell.y is the distance from its anchor to its
        // top. Taking it off puts the top edge at rowTop.
        drawItem2({x, rowTop - cell.y}, index, secondsLeft <= 0, secondsLeft >= 0);
    }
    graphics->reSetClip();
}

void LobbyShopManager::drawItem2(Vec2 pos, int index, bool grey, bool active) {
    const CHEST_INFO& goods = goodsOf(state)[index];
    const KSDrawGuard guard(*graphics);
    // Set before the cell, price and icon are drawn, so that it applies to them as well.
    if (grey || !goods.onSale) graphics->setAniShader(AniShader::Gray);

    graphics->drawAniOneFrame(mainAni, pos, rowShop, FRAME_CELL, nullptr);
    // Goods in an unknown currency show no price, and doButtonItemBuyPopupShow() opens no question
    // for them.
    if (const Currency* const currency = currencyOf(&goods)) {
        graphics->setObjStr(mainAni, rowShop, currency->priceFrame, OBJECT_PRICE,
                            KSUtil::shortNumber(goods.price));
        graphics->drawAniOneFrame(mainAni, pos, rowShop, currency->priceFrame, nullptr);
    }
    LobbyManager::Instance()->drawItemIcon(
        graphics->getObjPos(mainAni, rowShop, FRAME_CELL, OBJECT_ICON, &pos), goods.code, 1, true);

    const Vec2 name = graphics->getObjPos(mainAni, rowShop, FRAME_CELL, OBJECT_NAME, &pos);
    graphics->fntSetSize(nameSize * popupScale);
    graphics->setColor(0xFFFFFF);
    graphics->drawMovingString(name.x, name.y, nameWidth * graphics->aniScale * popupScale, nameOf(goods),
                               marquees[index], ALIGN_CENTER);

    // The index is captured by value because the press is handled after the loop has moved on.
    // Goods already sold take no press even while the shop is open.
    graphics->drawEmptyButton(
        mainAni, rowShop, FRAME_CELL, pos, [this, index](int) { doButtonItemBuyPopupShow(index); },
        active && goods.onSale, &list.scroll);
}

// The shift is negative, so he stands left of the centre, with his place on the bottom edge of the
// screen. Size and shift both follow the popup.
void LobbyShopManager::drawTrader() {
    trader.setSize(traderSize * popupScale);
    trader.place(
        {graphics->screenCentre.x + traderShift * graphics->aniScale * popupScale, graphics->screenHeight});
}

// ---- Buying ----

void LobbyShopManager::doButtonItemBuyPopupShow(int index) {
    const CHEST_INFO* const goods = findGoods(state, index);
    const Currency* const currency = currencyOf(goods);
    // A currency is found only for goods that exist, so this one test covers both pointers.
    if (!currency) return;

    // The action carries the index, not the pointer, because the list may be replaced while the
    // question is open.
    PopupManager::askToPay(currency->popup, goods->price,
                           nameOf(*goods) + " " + graphics->getStrData(TEXT_ASK_TO_BUY),
                           LobbyManager::actionOf(&LobbyShopManager::doButtonBuyItem, index));
    PopupManager::Instance()->setTitle(graphics->getStrData(TEXT_BUY));
}

// Looks the goods up again after the question. A price of 500 is passed as -500, and if the
// account refuses it nothing is sent.
void LobbyShopManager::doButtonBuyItem(int index) {
    const CHEST_INFO* const goods = findGoods(state, index);
    const Currency* const currency = currencyOf(goods);
    if (!currency || !std::invoke(currency->covers, UserDataManager::Instance(), -goods->price, true)) return;

    NetworkManager* const network = NetworkManager::Instance();
    std::invoke(kindOf(state).buy, network, index);
    network->setPostAction(LobbyManager::actionOf(&LobbyShopManager::doNetBuyItemOK, index));
}

// The goods stay in the list, so the indexes of the others hold. From the next frame drawItem2()
// shows them gray and without a press.
void LobbyShopManager::doNetBuyItemOK(int index) {
    if (CHEST_INFO* const goods = findGoods(state, index)) goods->onSale = false;
}

// The shop's name is put into the question's text, and the price comes from the account, as it
// does again when the answer is yes.
void LobbyShopManager::doButtonOneShopResetPopup() {
    const std::string name = graphics->getStrData(kindOf(state).name);
    PopupManager::askToPay(PopupKind::Jewels, UserDataManager::Instance()->get(ACCOUNT_SHOP_RESET_PRICE),
                           formatText(graphics->getStrData(TEXT_ASK_TO_RESET), {name}),
                           LobbyManager::actionOf(&LobbyShopManager::doButtonOneShopResetItemList));
    PopupManager::Instance()->setTitle(" ");
    PopupManager::Instance()->setCaptions(graphics->getStrData(TEXT_YES), graphics->getStrData(TEXT_NO));
}

void LobbyShopManager::doButtonOneShopResetItemList() {
    if (state == ITEM_SHOP_NONE || !kindOf(state).reset) return;
    UserDataManager& account = *UserDataManager::Instance();
    // Here a shortage of jewels leads to the jewel shop, and no request is sent.
    if (!account.addJewel(-account.get(ACCOUNT_SHOP_RESET_PRICE), false))
        return LobbyManager::Instance()->doShowJewelShop();

    NetworkManager* const network = NetworkManager::Instance();
    std::invoke(kindOf(state).reset, network);
    // The reply lays the list out again, which returns it to the top and restarts the names.
    network->setPostAction(LobbyManager::actionOf(&LobbyShopManager::doNetOneShopResetItemOk));
}
