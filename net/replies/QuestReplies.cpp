/*
 * Applies attendance, daily, main, hyper and guide quest messages to the account, and queues what
 * they pay for the lobby's reward popup through RewardBlocks. Progress on a daily quest arrives as
 * a notice and may raise a badge and a message, while the other handlers take lists and rewards.
 * Where the rewards open further content or change badges, that is checked after they have been
 * stored.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/files/KSExcel.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// ---- Attendance ----

void OnPresentEventResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.attendance.daysAttended = packet.Get<uint8_t>();
    account.timers[TIMER_ATTENDANCE] = app::ULL2FT(packet.Get<uint64_t>());
    const int gold = packet.Get<int>();
    const int jewels = packet.Get<int>();

    LobbyManager::Instance()->resetReward();
    // Gold and jewels are new totals, so newTotal must still find the old balance: with 40 jewels
    // held and 70 in the message, 30 is queued.
    RewardBlocks::newTotal(ITEM_GOLD, gold);
    RewardBlocks::newTotal(ITEM_JEWEL, jewels);
    RewardBlocks::items(packet);
    account.checkUpgrade();
}

// ---- Daily quests ----

constexpr int questsBeforeLast = 10;

void OnDailyQuestNotify(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    // The time is in the message only when the flag is set. The new day starts before the quest is
    // looked up, so progress goes to that day's quests.
    if (packet.Get<bool>()) account.startDailyQuests(app::ULL2FT(packet.Get<uint64_t>()));

    const int number = packet.Get<uint8_t>();
    const int progress = packet.Get<uint8_t>();
    const auto quest = std::ranges::find(account.dailyQuests, number, &QuestInfo::number);
    // A number that isn't among today's quests is ignored.
    if (quest == account.dailyQuests.end()) return;
    quest->progress = progress;
    // Quest numbers start at 1, reward indices at 0: quest 3 has index 2. The badge and the
    // message differ in their conditions: with a target of 5 and the reward not yet taken,
    // progress 5 gives both, progress 6 the badge alone.
    if (progress >= quest->target && !account.isDailyRewardTaken(number - 1))
        account.badges.dailyQuest = true;
    if (progress == quest->target)
        LobbyManager::Instance()->setQuestMessage(quest->title, MESSAGE_DAILY_QUEST);
}

void updateLastDailyQuest() {
    UserDataManager& account = *UserDataManager::Instance();
    const std::vector<QuestInfo>& quests = account.dailyQuests;
    // The empty list is ruled out first, because size() - 1 would wrap around and back() would
    // have no element.
    if (quests.empty() || account.isDailyRewardTaken(quests.size() - 1)) return;

    account.countTakenRewards();
    // The list is a reference to the account's own, so the progress read here is the one after
    // countTakenRewards. The message starts at a progress of 10; 9 shows none.
    if (quests.back().progress >= questsBeforeLast)
        LobbyManager::Instance()->setQuestMessage(quests.back().title, MESSAGE_DAILY_QUEST);
}

// The screen that asked may mark its quest as well, so that these are counted after it.
void OnRecvDailyQuestRewardResult(BInPacket& packet) {
    NetworkManager* const network = NetworkManager::Instance();
    // An error ends the handler before the queue is emptied, and the screen isn't continued from
    // here.
    if (network->CHECK_ERROR(packet)) return;

    UserDataManager& account = *UserDataManager::Instance();
    RewardBlocks::start();
    packet.Get<uint32_t>();
    // Numbers from 1 become indices from 0 here as well.
    for (int left = packet.Get<uint8_t>(); left > 0; --left)
        account.takeDailyReward(packet.Get<uint8_t>() - 1);
    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL, ITEM_STAMINA});
    // A stamina total follows only when there was experience; reading it otherwise would shift the
    // blocks behind it. It replaces the stamina that the currencies may have set.
    if (RewardBlocks::experience(packet)) account.set(ACCOUNT_STAMINA, packet.Get<uint16_t>());
    account.setObjcetDataForNet(packet);
    RewardBlocks::finish();

    network->doNextAction();
    updateLastDailyQuest();
}

// ---- Main quests ----

// The screen takes the quest to its next step.
void OnAchievementCompleteResult(BInPacket& packet) {
    RewardBlocks::start();
    // The gain comes first and the new total always follows, even after a gain of 0. That differs
    // from RewardBlocks::currencies, which can't be used here.
    LobbyManager::Instance()->addReward(ITEM_JEWEL, packet.Get<int>(), 0);
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
}

void OnAchievementCompleteAllResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    const KSExcel table("main_quest");
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        const int type = packet.Get<uint8_t>();
        // Both bytes are read before the lookup, so an unknown quest can be skipped without losing
        // the place in the packet.
        packet.Get<uint8_t>();
        const auto quest = std::ranges::find(account.mainQuests, type, &MainQuestInfo::number);
        if (quest == account.mainQuests.end()) continue;
        ++quest->step;
        quest->announced = false;
        // Loads the data for the step just raised, so it must come after the increment.
        account.setMainQuestData(table, *quest);
    }
    // Saved once, after all the quests have moved on.
    account.saveForNet();

    OnAchievementCompleteResult(packet);  // the jewels follow as there
    account.checkUpgrade();
}

// ---- Hyper quests and the guide quest ----

void OnGetHyperQuestInfoResult(BInPacket& packet) {
    std::vector<HyperQuestEventInfo>& quests = UserDataManager::Instance()->hyperQuests;
    // The new list replaces the old one. A count of 0 or below leaves it empty, and the loop ends
    // early when the packet does.
    quests.clear();
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; --left)
        quests.emplace_back().load(packet);
}

void takeQuestRewards(BInPacket& packet) {
    // Empties the queue and fills it with currencies, then items. RewardBlocks::finish isn't part
    // of this.
    RewardBlocks::start();
    RewardBlocks::allCurrencies(packet);
    RewardBlocks::items(packet);
}

void OnHyperQuestRecvRewardResult(BInPacket& packet) {
    packet.Get<uint32_t>();
    takeQuestRewards(packet);
}

void OnGuildQuestRecvRewardResult(BInPacket& packet) {
    takeQuestRewards(packet);
    // Called once the rewards are in the account and the queue.
    UserDataManager::Instance()->doNetGuideQuestRewardOk();
}

}  // namespace

GameReplies questReplies() {
    static constexpr GameReply replies[] = {
        {Message::PresentEventResult, GameReply::CODED, OnPresentEventResult},
        {Message::DailyQuestNotify, GameReply::NOTICE, OnDailyQuestNotify},
        {Message::RecvDailyQuestRewardResult, GameReply::OWN, OnRecvDailyQuestRewardResult},
        {Message::AchievementCompleteResult, GameReply::CODED, OnAchievementCompleteResult},
        {Message::AchievementCompleteAllResult, GameReply::CODED, OnAchievementCompleteAllResult},
        {Message::GetHyperQuestInfoResult, GameReply::UNCODED, OnGetHyperQuestInfoResult},
        {Message::HyperQuestRecvRewardResult, GameReply::CODED, OnHyperQuestRecvRewardResult},
        {Message::GuideQuestCompleteResult},
        {Message::GuildQuestRecvRewardResult, GameReply::CODED, OnGuildQuestRecvRewardResult},
    };
    return replies;
}
