/*
 * Builds and sends the requests for mails, events and quests. Each method starts with gameRequest,
 * which writes the account's id, then appends its own fields in wire order and hands the packet to
 * Send or SEND. The field helpers cast to the width in their name without a check, so an argument
 * has to fit: 256 given to u8 would go out as 0.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

// ---- Mails ----

void NetworkManagerBase::SendMailRefreshRequest() { Send(gameRequest(Request::MailRefresh)); }

void NetworkManagerBase::SendMailReadRequest(uint64_t mail) {
    SEND(gameRequest(Request::MailRead).u64(mail));
}

void NetworkManagerBase::SendMailRecvRewardRequest(uint64_t mail) {
    SEND(gameRequest(Request::MailRecvReward).u64(mail));
}

// Writes its own 16-bit count instead of using list(), whose 8-bit length ends at 255. Of 1200
// mails the first 1000 go out in the order given, and the other 200 need another request.
void NetworkManagerBase::SendMailRecvRewardAllRequest(const std::vector<uint64_t>& mails) {
    constexpr size_t most = 1000;  // more find no room in one request
    const int count = static_cast<int>(std::min(mails.size(), most));
    // The helpers return a reference to the packet they were called on, here a temporary. Copying
    // it into a variable keeps the packet alive for the loop below.
    RequestPacket request = gameRequest(Request::MailRecvRewardAll).u16(count);
    for (int i = 0; i < count; ++i) request.u64(mails[i]);
    Send(request);
}

// ---- Events ----

void NetworkManagerBase::SendGetEventInfoRequest() { Send(gameRequest(Request::GetEventInfo)); }

// Event and index both take 32 bits here, while the chain pay shop below sends its index as one
// byte. The widths belong to each request and can't be made alike on this side alone.
void NetworkManagerBase::SendEventRecvRewardRequest(int event, int index) {
    Send(gameRequest(Request::EventRecvReward).u32(event).u32(index));
}

// The event number has only 8 bits in this request, unlike the 32 bits it gets in the others that
// name an event.
void NetworkManagerBase::SendRewardEventRecvRewardRequest(int event, int step, bool special) {
    Send(gameRequest(Request::RewardEventRecvReward).u8(event).u8(step).flag(special));
}

void NetworkManagerBase::SendBuyChainPayShopRequest(int event, int index) {
    Send(gameRequest(Request::BuyChainPayShop).u32(event).u8(index));
}

void NetworkManagerBase::SendRunRouletteRequest() { Send(gameRequest(Request::RunRoulette)); }

void NetworkManagerBase::SendPresentEventRequest() { SEND(gameRequest(Request::PresentEvent)); }

void NetworkManagerBase::SendCouponRecvRewardRequest(const std::string& code) {
    Send(gameRequest(Request::CouponRecvReward).text(code));
}

void NetworkManagerBase::SendGetHyperQuestInfoRequest() { Send(gameRequest(Request::GetHyperQuestInfo)); }

void NetworkManagerBase::SendHyperQuestRecvRewardRequest(int event, int goal) {
    Send(gameRequest(Request::HyperQuestRecvReward).u32(event).u8(goal));
}

void NetworkManagerBase::SendPushEventRecvRewardRequest(int event) {
    Send(gameRequest(Request::PushEventRecvReward).u32(event));
}

void NetworkManagerBase::SendUpdatePushOptionRequest(uint32_t switches) {
    Send(gameRequest(Request::UpdatePushOption).u32(switches));
}

// ---- Quests ----

void NetworkManagerBase::SendRecvDailyQuestRewardRequest(int quest) {
    SEND(gameRequest(Request::RecvDailyQuestReward).u8(quest));
}

void NetworkManagerBase::SendAchievementCompleteRequest(eAchieveType type, int stepsDone) {
    SEND(gameRequest(Request::AchievementComplete).u8(type).u8(stepsDone));
}

void NetworkManagerBase::SendAchievementCompleteAllRequest() {
    Send(gameRequest(Request::AchievementCompleteAll));
}

void NetworkManagerBase::SendGuideQuestCompleteRequest(int quest) {
    Send(gameRequest(Request::GuideQuestComplete).u8(quest));
}

void NetworkManagerBase::SendGuildQuestRecvRewardRequest(int quest) {
    Send(gameRequest(Request::GuildQuestRecvReward).u8(quest));
}
