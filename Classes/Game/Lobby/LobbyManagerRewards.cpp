#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"

namespace {
constexpr int smallPictureType = 3;  // of extra items
constexpr int extraItemTypeColumn = 4;
}  // namespace

void LobbyManager::resetReward() {
    rewardQueue.clear();
    pendingSummonRecord = nullptr;
    elevenPull = false;
}

SubChapterReward* LobbyManager::addReward(int code, int amount, uint64_t uid) {
    auto reward = std::make_unique<SubChapterReward>();
    reward->code = code;
    reward->amount = amount;
    reward->uid = uid;
    const bool isExtraItem = GameManager::getDataKind(code) == KIND_EXTRA_ITEM;
    if (isExtraItem && GameManager::getData(code, extraItemTypeColumn) != smallPictureType) reward->scale = 3;
    return rewardQueue.emplace_back(std::move(reward)).get();
}

void LobbyManager::doGiveReward(int code, uint64_t uid, int amount) {
    UserDataManager* const account = UserDataManager::Instance();
    if (GameManager::getDataKind(code) == KIND_EXTRA_ITEM) {
        account->addItem(code, amount, uid);
    } else if (GameManager::getDataKind(code) == KIND_BASE_UNIT) {
        if (PlayerInfo* const unit = account->findUnit(code)) unit->set(PLAYER_OWNED, 1);
    }
}
