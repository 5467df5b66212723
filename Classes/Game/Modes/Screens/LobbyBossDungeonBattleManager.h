#pragma once

#include "Classes/Game/Dialogue/SpeakerFace.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"
#include "engine/files/KSExcel.h"

class BossDungeonBattleInfo;

// The dungeons of the bosses: one for each day of the week, with six stages that open one
// after another. All days can be looked at, only today's is fought.
class LobbyBossDungeonBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_BOSS_DUNGEON;
    static constexpr int noStage = -1;

    LobbyBossDungeonBattleManager();

    void init() override;
    void release() override { skeleton.remove(); }
    void setState(int) override {}
    void paint() override { drawMain(true); }
    void drawMain(bool active);
    // The boss is a node of the layer, which would show on any screen. Each draw shows it anew.
    void hideSkeleton() { skeleton.hide(); }

    void doButtonDaySelect(int day);
    void doButtonSelectStage(int stage) { setCurrBossStageInfo(stage); }
    void doButtonBattleReady();
    void doButtonBattleStart();
    void doButtonBack();

    int getBossPower() const;  // of the selected stage

    int shownDay = 0;  // from Monday
    int selectedStage = noStage;

private:
    void setCurrBossStageInfo(int stage);
    int rowOf(int stage) const;  // in both tables, on the shown day
    void setScroll();
    void doNetBattleStartOk();

    void drawSkeleton();
    void drawBossPanel();
    void drawDeckPanel();
    void drawDayTabs(bool active);
    void drawList(bool active);
    void drawStageRow(int stage, Vec2 pos, bool active);
    void drawKeys(bool active);

    BossDungeonBattleInfo& record;
    const KSExcel stageTable{"boss_dungeon"};
    const KSExcel rewardTable{"boss_dungeon_reward"};

    int today = 0;
    int bossId = 0;  // of the selected stage
    int bossLevel = 0;
    SpeakerFace skeleton;  // its id is its day
    KSTicker newUnitTicker;
};
