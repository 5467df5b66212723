#include "Classes/Game/Lobby/LobbyManager.h"

#include <algorithm>
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Guild/LobbyGuildMain.h"
#include "Classes/Game/Guild/LobbyGuildManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyMain.h"
#include "Classes/Game/Modes/LobbyCampMissionManager.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/KSGraphics.h"

namespace {
constexpr int netLoadingRow = 5;
constexpr int smallPictureType = 3;  // of extra items
constexpr int extraItemTypeColumn = 4;
}  // namespace

LobbyManager* LobbyManager::Instance() {
    static LobbyManager* const instance = new LobbyManager;
    return instance;
}

LobbyManager::LobbyManager() {
    loadingAni = graphics->loadAniData("loading", graphics->aniScale, true, false, true);
    graphics->lockAni(loadingAni, true);
    GameManager::loadExcelData();
    setState(LOBBY_TITLE);
}

LobbyManager::~LobbyManager() = default;

void LobbyManager::setState(int newState) {
    KSUICanvas::setState(newState);
    title = state == LOBBY_TITLE ? std::make_unique<LobbyTitle>() : nullptr;
    if (title) IAPManager::Instance()->forgetScreens();
}

void LobbyManager::paint() {
    if (title) title->paint();
}

void LobbyManager::drawNetLoading() {
    graphics->drawAni(loadingAni, graphics->screenWidth, graphics->screenHeight, netLoadingRow,
                      &netLoadingTicker);
}

void LobbyManager::forgetRecords() {
    summonReveal = nullptr;
    setEventIncExp(nullptr);
    setEventIncGold(nullptr);
    if (home) home->selectedBuilding = nullptr;
    if (commanderManager) commanderManager->selectedObject = nullptr;
    if (campMissionManager) campMissionManager->selectedMission = nullptr;
    if (!heroManager) return;
    heroManager->levelledSkill = nullptr;
    heroManager->selectedGear = nullptr;
}

void LobbyManager::resetReward() {
    rewards.clear();
    summonReveal = nullptr;
    elevenPull = false;
}

SubChapterReward* LobbyManager::addReward(int code, int amount, uint64_t uid) {
    auto reward = std::make_unique<SubChapterReward>();
    reward->code = code;
    reward->amount = amount;
    reward->uid = uid;
    const bool isExtraItem = GameManager::getDataKind(code) == KIND_EXTRA_ITEM;
    if (isExtraItem && GameManager::getData(code, extraItemTypeColumn) != smallPictureType) reward->scale = 3;
    return rewards.emplace_back(std::move(reward)).get();
}

void LobbyManager::doGiveReward(int code, uint64_t uid, int amount) {
    UserDataManager* const account = UserDataManager::Instance();
    if (GameManager::getDataKind(code) == KIND_EXTRA_ITEM) {
        account->addItem(code, amount, uid);
    } else if (GameManager::getDataKind(code) == KIND_BASE_UNIT) {
        if (PlayerInfo* const unit = account->findUnit(code)) unit->set(PLAYER_OWNED, 1);
    }
}

std::string_view LobbyManager::getGradeColorString(int grade) {
    static constexpr std::array<std::string_view, 10> colors = {
        "bebebe", "59dd34", "0ea1ff", "ffc600", "d631ff", "ff6000", "f50600", "ffa800", "90ff00", "ff3bfd"};
    return colors[std::clamp(grade, 0, 9)];
}
