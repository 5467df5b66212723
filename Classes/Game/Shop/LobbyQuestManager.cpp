/*
 * Lists the daily and main quests on two tabs and claims their rewards. order holds the rows of
 * the current tab as indices into the account's quest list, so sorting moves rows without touching
 * the quests. Each drawn row works out whether its quest is open, claimable or received, and only
 * a claimable one gets a key. A claim goes to the server, and its reply shows the rewards and then
 * updates the account. The list is ordered anew on a change of tab, on a new day, after claiming
 * all, and when a main quest leaves the list.
 */
#include "Classes/Game/Shop/LobbyQuestManager.h"

#include <algorithm>
#include <numeric>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "net/NetworkManager.h"

namespace {

enum TabFrame { FRAME_DAILY = 7, FRAME_DAILY_CURRENT = 8, FRAME_MAIN = 9, FRAME_MAIN_CURRENT = 10 };

constexpr int allDailyQuests = 0;  // in place of a number
// Quests number 1 and 2, whose claim also calls setPushSupply.
constexpr int supplies = 2;        // the day's first quests
constexpr float iconSize = 0.9f;

}  // namespace

void LobbyQuestManager::init() {
    account->countTakenRewards();
    account->checkUpgrade();
    ClaimOverlay::init();
}

// The tutorial check comes after the base class has closed, and only if the home screen is then
// the current one.
void LobbyQuestManager::close() {
    ClaimOverlay::close();
    // A claim may have brought the level that one waits for.
    if (LobbyManager::Instance()->state == LOBBY_HOME) account->checkTutorial(true);
}

// ---- The list ----

void LobbyQuestManager::setScroll(int newTab) {
    tab = newTab;
    // order has to be rebuilt before the layout, which takes its number of rows from it.
    tab == TAB_DAILY ? orderDailyQuests() : orderMainQuests();
    layOutList(static_cast<int>(order.size()), FRAME_ODD_ROW);
}

// Finished ones, then open ones, then those whose reward is taken.
void LobbyQuestManager::orderDailyQuests() {
    // Remembered so that drawWindow can tell when the timer has moved on. Without this, it would
    // sort the quests again on every frame after a new day.
    dayStart = account->timers[TIMER_DAILY_QUEST];
    order.resize(account->dailyQuests.size());
    // Starts again from the account's order, so that quests with equal keys don't depend on how
    // they were sorted before.
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(order, {}, [this](size_t index) {
        const QuestInfo& quest = account->dailyQuests[index];
        // False sorts before true: a finished quest gives (false, false), an open one (false,
        // true), and a taken one (true, false).
        return std::pair(account->isDailyRewardTaken(index), quest.progress != quest.target);
    });
}

void LobbyQuestManager::orderMainQuests() {
    const std::vector<MainQuestInfo>& quests = account->mainQuests;
    order.clear();
    for (size_t index = 0; index < quests.size(); ++index) {
        if (isListed(quests[index])) order.push_back(index);
    }
    // Cleared ones rise to the top in their order, while the others take turns below them.
    for (size_t pass = 0; pass < order.size(); ++pass) {
        for (size_t row = 0; row + 1 < order.size(); ++row) {
            if (!account->checkClearMainQuest(quests[order[row]])) std::swap(order[row], order[row + 1]);
        }
    }
}

bool LobbyQuestManager::isListed(const MainQuestInfo& quest) const {
    // A code of -1 marks an entry that isn't shown. Quests above the account's level are left out
    // until the list is ordered again at a sufficient level.
    return quest.code != -1 && quest.levelGate <= account->get(ACCOUNT_LEVEL);
}

void LobbyQuestManager::drawWindow() {
    // The day's timer can change while the window is open, and then the finished and taken quests
    // are no longer the same.
    const bool isNewDay = app::CompareFileTime(dayStart, account->timers[TIMER_DAILY_QUEST]) != 0;
    if (tab == TAB_DAILY && isNewDay) orderDailyQuests();
    drawCloseKey(FRAME_CLOSE, FRAME_CLOSE_PRESSED);
    drawTab(TAB_DAILY, FRAME_DAILY, FRAME_DAILY_CURRENT, account->badges.dailyQuest);
    drawTab(TAB_MAIN, FRAME_MAIN, FRAME_MAIN_CURRENT, account->badges.mainQuest);
    drawReceiveAllKey();
    drawRows([this](int row, Vec2 pos) {
        graphics->drawAniOneFrame(mainAni, pos, art, row % 2 == 0 ? FRAME_ROW : FRAME_ODD_ROW, nullptr);
        // row is a place on the screen, and order[row] the quest's index in the account.
        // Everything below here works with the index.
        tab == TAB_DAILY ? drawDailyQuest(order[row], pos) : drawMainQuest(order[row], pos);
    });
}

void LobbyQuestManager::drawDailyQuest(size_t index, Vec2 row) {
    // order may be older than the account's list, so an index past its end draws nothing.
    if (index >= account->dailyQuests.size()) return;
    const QuestInfo& quest = account->dailyQuests[index];
    const std::string count = std::to_string(quest.progress) + "/" + std::to_string(quest.target);
    drawTexts(row, quest.title, quest.goalText + " (" + count + ")");
    drawIcon(row, ICON_DAILY_QUEST, iconSize);

    // Being open is tested first: 2 of 3 is Open, while 3 of 3 is Claimable until the reward is
    // taken and Received after that.
    const Progress progress = quest.progress < quest.target        ? Progress::Open
                              : account->isDailyRewardTaken(index) ? Progress::Received
                                                                   : Progress::Claimable;
    drawClaim(index, quest, progress, row);
}

void LobbyQuestManager::drawMainQuest(size_t index, Vec2 row) {
    if (index >= account->mainQuests.size()) return;
    const MainQuestInfo& quest = account->mainQuests[index];
    const std::string done = account->getAddDescMainQuest(quest);
    // Some quests have an added description, which goes before the goal; the others show the goal
    // alone.
    drawTexts(row, quest.title, done.empty() ? quest.goalText : done + " " + quest.goalText);
    drawIcon(row, ICON_MAIN_QUEST, iconSize);

    // A finished chain has no further step to claim, so it is tested before the clear check and
    // shows as received.
    const Progress progress = quest.isChainFinished()               ? Progress::Received
                              : account->checkClearMainQuest(quest) ? Progress::Claimable
                                                                    : Progress::Open;
    drawClaim(index, quest, progress, row);
}

void LobbyQuestManager::drawClaim(size_t index, const QuestInfo& quest, Progress progress, Vec2 row) {
    drawRewards(row, quest.rewards, {.step = 80, .iconSize = 0.7f, .amountSize = 0.8f});
    // Captures the quest's index rather than its row, so the key still means the same quest when
    // the rows change places.
    if (progress == Progress::Claimable)
        return drawClaimKey(row, [this, index] { doButtonQuestList(index); });
    graphics->drawAniOneFrame(mainAni, row, art,
                              progress == Progress::Open ? FRAME_IN_PROGRESS : FRAME_RECEIVED, nullptr);
}

// ---- Claims ----

void LobbyQuestManager::doButtonQuestList(size_t index) {
    NetworkManager* const network = NetworkManager::Instance();
    if (tab == TAB_DAILY) {
        // The server and the reply's action know the quest by its number, not by its index in the
        // list.
        const int number = account->dailyQuests.at(index).number;
        network->SendRecvDailyQuestRewardRequest(number);
        network->setPostAction(LobbyManager::actionOf(&LobbyQuestManager::doNetDailyQuestRewardOk, number));
    } else {
        const MainQuestInfo& quest = account->mainQuests.at(index);
        network->SendAchievementCompleteRequest(static_cast<eAchieveType>(quest.number), quest.step);
        // The number and the next step are stored by value, so the reply doesn't rely on the
        // reference above. Claiming step 2 sends 2, and the reply then sets 3.
        network->setPostAction(
            LobbyManager::actionOf(&LobbyQuestManager::doNetMainQuestRewardOk, quest.number, quest.step + 1));
    }
}

void LobbyQuestManager::doNetDailyQuestRewardOk(int number) {
    showRewards();
    // Daily quests are numbered from 1, while taken rewards are kept from 0. The order isn't
    // rebuilt here.
    account->takeDailyReward(number - 1);
    if (number <= supplies) account->setPushSupply(number);
}

void LobbyQuestManager::doNetMainQuestRewardOk(int goal, int stepsDone) {
    showRewards();
    // Looked up by number again, since an index from before the request might no longer fit.
    const auto quest = std::ranges::find(account->mainQuests, goal, &MainQuestInfo::number);
    if (quest == account->mainQuests.end()) return;

    // Must come before setMainQuestData, which is given the quest itself and the table to load its
    // data from.
    quest->step = stepsDone;
    quest->announced = false;
    account->setMainQuestData(KSExcel("main_quest"), *quest);
    account->saveForNet();
    // Usually the next step takes over the same row, and the rows stay where they are. Only a
    // quest that is no longer listed, for instance because its new step needs a higher level,
    // makes the list shorter.
    if (isListed(*quest)) return;
    orderMainQuests();
    resizeList(static_cast<int>(order.size()), FRAME_ODD_ROW);
}

void LobbyQuestManager::doButtonReceiveAll() {
    // The badge of the current tab tells whether there is anything to claim; without it no request
    // is sent.
    if (!(tab == TAB_DAILY ? account->badges.dailyQuest : account->badges.mainQuest)) return;

    NetworkManager* const network = NetworkManager::Instance();
    if (tab == TAB_DAILY) {
        // Zero can't be mistaken for a quest, since their numbers start at 1.
        network->SendRecvDailyQuestRewardRequest(allDailyQuests);
    } else {
        network->SendAchievementCompleteAllRequest();
    }
    network->setPostAction(LobbyManager::actionOf(&LobbyQuestManager::doNetReceiveAllOk));
}

// The reply has marked the quests.
void LobbyQuestManager::doNetReceiveAllOk() {
    showRewards();
    // Several quests may have changed at once, so the whole tab is ordered and laid out again,
    // unlike after a single claim.
    setScroll(tab);
    account->setPushSupplies();
}
