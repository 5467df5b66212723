#pragma once

#include <vector>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Shop/ClaimOverlay.h"
#include "engine/FileTime.h"

struct MainQuestInfo;
struct QuestInfo;

// The quests of the day and the main quests, each with how far it has come and its reward.
// Those that can be claimed stand first.
class LobbyQuestManager : public ClaimOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_QUEST;
    enum Tab { TAB_DAILY = 0, TAB_MAIN = 1 };

    void init() override;
    void setScroll(int newTab) override;

    void doButtonQuestList(size_t index);  // in the account's list of the current tab
    void doButtonReceiveAll() override;

    std::vector<size_t> order;  // of the rows, as indexes in that list

private:
    void close() override;

    // ---- The list ----
    void orderDailyQuests();
    void orderMainQuests();
    bool isListed(const MainQuestInfo& quest) const;

    enum class Progress { Open, Claimable, Received };
    void drawWindow() override;
    void drawDailyQuest(size_t index, Vec2 row);
    void drawMainQuest(size_t index, Vec2 row);
    void drawClaim(size_t index, const QuestInfo& quest, Progress progress, Vec2 row);

    // ---- Claims that were granted ----
    void doNetDailyQuestRewardOk(int number);
    void doNetMainQuestRewardOk(int goal, int stepsDone);
    void doNetReceiveAllOk();

    _FILETIME dayStart;  // of the daily quests in their order
};
