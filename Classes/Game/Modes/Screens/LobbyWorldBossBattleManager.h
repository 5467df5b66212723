#pragma once

#include <cstdint>
#include <string>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"

class WorldBossBattleInfo;

// The boss that all players fight, with the six others of its round: the HP that it has left,
// who has hurt it most, the player's deck, and what its defeat gives to each of them.
class LobbyWorldBossBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WORLD_BOSS;
    enum SubState { BOSS_PANEL = 1, RANKING_POPUP = 2, REWARD_POPUP = 3 };

    LobbyWorldBossBattleManager();

    void init() override;
    void setState(int newState) override;
    void paint() override;
    void drawMain(bool active);

    void doButtonViewBossChange(int boss);
    void doButtonBattleRank();
    void doButtonBattleReadyNext();
    void doBattleStart();
    void doButtonBattleReward();
    void doButtonGoWorldCoinShop();
    void doButtonBack();

private:
    enum List { LIST_PREVIEW = 0, LIST_POPUP = 1 };

    void viewBossChange(int boss);
    void freeBoss();
    bool isDefeated(int boss) const;
    bool viewsCurrentBoss() const;
    void openNextBoss();  // when it is due
    void setScroll(List list);

    void doNetBattleStartOK();
    void doRewardRecvOK();
    void doButtonRewardRecvOK();
    void doNetGoWorldCoinShopOk();
    void doLeaveOK();

    // ---- Drawing ----
    void drawWorldBossBossInfo();
    void drawFigure(Vec2 feet);
    void drawStamp(Vec2 pos, float size);
    void drawBossHpGauge();
    void drawHpLeft();
    void drawNextBossCountdown();
    void drawBossRow(int boss, bool active);
    void drawCoins(bool active);

    void drawWorldBossOpen(bool active);
    void drawRankingPreview(bool active);
    Vec2 placeDeckPanel();  // also sets the size of the next draws
    void drawDeckPanel(bool active);
    void drawClearRewards(Vec2 pos, bool active);

    void drawKeysBeneathPopup();
    void drawWorldBossRakingInfo();
    void drawRankRow(Vec2 middle, int rank, const std::string& name, uint64_t damage);

    WorldBossBattleInfo& record;
    const Vec2 leftAnchor;
    const Vec2 rightAnchor;

    bool hasBattle = false;  // the tables know the current boss
    int viewedBoss = 0;
    KSAnimationInfo* bossAni = nullptr;
    KSTicker bossTicker;
    double shownHp = 0;  // follows what is left
};
