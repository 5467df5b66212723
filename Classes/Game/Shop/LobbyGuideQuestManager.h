#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

class UserDataManager;

// The guide and her panel with the current one of the quests that lead a new player on. Its key
// takes him to where the quest is done, and afterwards claims the reward.
class LobbyGuideQuestManager : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUIDE_QUEST;
    enum State { STATE_SHOWN = 0, STATE_REWARDS = 1, STATE_CLOSING = 2 };

    LobbyGuideQuestManager();
    void init() override;
    void paint() override;

    void doButtonQuestAction();
    void doButtonHide();

private:
    void drawPanel();
    void doNetQuestRewardOk();
    void doButtonRewardConfifm();

    // ---- The ways to a quest's place: where that isn't open, the panel stays ----
    void leadTo(int quest);
    void close();
    void leadByHomeMenu(int quest);
    bool enterOpenStage(int chapter, int stage);
    void enterStage(int chapter, int stage, bool elite);
    void enterLatestTargetStage();
    void enterEliteStages();
    void enterHeroes(int tab);
    void enterUnits(int tab);
    void harvest(int firstProducer);
    void selectFreeProducer();
    void selectBuilding(int code);

    UserDataManager* const account;
    float panelX = 0;
    float targetX = 0;
};
