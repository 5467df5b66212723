/*
 * Builds and sends the requests for selling, summoning and buying. A shop typically has one
 * request for its goods and one to buy by index, and some have a third that resets them. Nothing
 * is paid or added to the account here. The guild's shop differs in starting with guildRequest, so
 * the guild's id stands between the account's id and the index.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

// The count has 16 bits, so one call can sell at most 65535; 65536 would go out as 0.
void NetworkManagerBase::SendSellItemRequest(uint64_t item, int count) {
    SEND(gameRequest(Request::SellItem).u64(item).u16(count));
}

// ---- Summons ----

void NetworkManagerBase::SendCellShopInfoRequest() { Send(gameRequest(Request::CellShopInfo)); }

// The free flag only tells the server which sort of pull is wanted. The free pull's timer isn't
// touched here but in takePulls, once the reply has been read.
void NetworkManagerBase::SendCellShopBuyRequest(eSummonKind kind, bool free) {
    Send(gameRequest(Request::CellShopBuy).u8(kind).flag(free));
}

void NetworkManagerBase::SendGearShopInfoRequest() { Send(gameRequest(Request::GearShopInfo)); }

void NetworkManagerBase::SendGearShopBuyRequest(eSummonKind kind, bool free) {
    Send(gameRequest(Request::GearShopBuy).u8(kind).flag(free));
}

// The ticket goes by its 32-bit code, not by a 64-bit item id as in a sale.
void NetworkManagerBase::SendUseSummonTicketRequest(int code, int count) {
    Send(gameRequest(Request::UseSummonTicket).u32(code).u16(count));
}

// ---- Shops with a list of goods ----

void NetworkManagerBase::SendSupplyShopInfoRequest() { SEND(gameRequest(Request::SupplyShopInfo)); }

// Neither price nor item code is sent, only the index in one byte, so it has to be the position in
// the server's list. The other shops that buy by index work the same way.
void NetworkManagerBase::SendSupplyShopBuyRequest(int index) {
    SEND(gameRequest(Request::SupplyShopBuy).u8(index));
}

void NetworkManagerBase::SendJewelEventShopInfoRequest() { Send(gameRequest(Request::JewelEventShopInfo)); }

void NetworkManagerBase::SendJewelEventShopBuyRequest(int index) {
    Send(gameRequest(Request::JewelEventShopBuy).u8(index));
}

void NetworkManagerBase::SendBattleCoinShopInfoRequest() { SEND(gameRequest(Request::BattleCoinShopInfo)); }

void NetworkManagerBase::SendBattleCoinShopBuyRequest(int index) {
    SEND(gameRequest(Request::BattleCoinShopBuy).u8(index));
}

void NetworkManagerBase::SendBattleCoinShopResetRequest() { SEND(gameRequest(Request::BattleCoinShopReset)); }

void NetworkManagerBase::SendWorldBossShopInfoRequest() { SEND(gameRequest(Request::WorldBossShopInfo)); }

void NetworkManagerBase::SendWorldBossShopBuyRequest(int index) {
    SEND(gameRequest(Request::WorldBossShopBuy).u8(index));
}

void NetworkManagerBase::SendWorldBossShopResetRequest() { SEND(gameRequest(Request::WorldBossShopReset)); }

void NetworkManagerBase::SendGuildShopInfoRequest() { Send(guildRequest(Request::GuildShopInfo)); }

// guildRequest reads the guild's id when the request is built, so the purchase goes to the guild
// stored at that moment.
void NetworkManagerBase::SendGuildShopBuyRequest(int index) {
    Send(guildRequest(Request::GuildShopBuy).u8(index));
}

void NetworkManagerBase::SendGuildShopResetRequest() { Send(guildRequest(Request::GuildShopReset)); }

// ---- Gold, stamina and jewels ----

void NetworkManagerBase::SendChargeGoldShopInfoRequest() { Send(gameRequest(Request::ChargeGoldShopInfo)); }

// Sends only the index of the offer; the amount of gold and its price are not part of the request.
void NetworkManagerBase::SendChargeGoldRequest(int index) {
    Send(gameRequest(Request::ChargeGold).u8(index));
}

void NetworkManagerBase::SendChargeStaminaShopInfoRequest() {
    Send(gameRequest(Request::ChargeStaminaShopInfo));
}

void NetworkManagerBase::SendChargeStaminaRequest(int index) {
    SEND(gameRequest(Request::ChargeStamina).u8(index));
}

void NetworkManagerBase::SendJewelShopInfoRequest() { SEND(gameRequest(Request::JewelShopInfo)); }

// Grade and reward are a byte each and both int here, so swapping them would compile and name
// another reward.
void NetworkManagerBase::SendUseJewelMileageRequest(int grade, int reward) {
    Send(gameRequest(Request::UseJewelMileage).u8(grade).u8(reward));
}
