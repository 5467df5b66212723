#pragma once

#include <array>

#include "Classes/Game/Data/ChapterInfo.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

class PlayerInfo;
class UserDataManager;

// What the chapter's map is busy with. It takes touches in the first two states only.
enum eStageSelectState {
    STAGES_IDLE = 0,
    STAGES_ENTERING = 1,
    STAGES_WALKING = 2,  // to the chosen stage, for stateTimer seconds
    STAGES_STAR_REWARD = 4,
    STAGES_REWARDS = 5,  // what a star reward has brought
};

// The current chapter as a road on a map to pan: its normal or elite stages, the leading hero
// on the chosen one, and the gauge of its stars with their three rewards. The pre-battle screen
// and the deck screens draw it beneath themselves.
class LobbyStageSelect : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_STAGE_SELECT;
    static constexpr float usualZoom = 0.8f;

    LobbyStageSelect();
    void init() override;
    void release() override;
    void setState(int) override {}
    void paint() override { drawStageSelect(true); }
    void touchPressEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;

    // It forgets the frame's buttons, so whoever draws over it does so afterwards.
    void drawStageSelect(bool active);

    // ---- Buttons ----
    void doButtonStageSelect(int stage);
    void doButtonEliteMode(bool elite);
    void doButtonMoveChapter(bool next);
    void doButtonGauge(int reward);
    void doButtonHideRewardPopup();
    void doButtonGetReward(int reward);

    // ---- For the screens that lie over it ----
    void walkTo(int stage);
    void setHeroPos();          // the map glides until the target stage is in the middle
    void setMapPos(int stage);  // it is there at once
    void dim();
    void undim();
    Vec2 nodePos(int stage) const;  // on the screen

    int targetStage = 0;  // where the hero stands
    float zoom = usualZoom;
    float targetZoom = usualZoom;

private:
    ChapterInfo& chapter() const;
    int chapterIndex() const;
    void restart();  // with another chapter, or its other set
    bool isEliteRoadClosed() const;
    void procWalk();

    // ---- The map ----
    void setScroll();
    void moveMap();
    Vec2 nodeOffset(int stage) const;
    void drawLand();
    void drawStages(bool active);
    void drawNodeBase(const SubChapterInfo& stage, Vec2 pos);
    void drawStageButton(int index, Vec2 pos, bool active);
    void drawMarker(int index, Vec2 pos);
    void drawPreviewItem(const SubChapterInfo& stage, Vec2 pos);
    void drawNodeTop(const SubChapterInfo& stage, Vec2 pos);
    void drawLabel(int index, Vec2 pos);

    // ---- The hero ----
    void setHeroAni(const PlayerInfo* leader);
    void drawHeroAni(Vec2 node);

    // ---- What lies over the map ----
    void drawClouds();
    void addModeSwitchButton(bool active);
    void drawModeSwitch();
    void drawMoveChapterButton(bool active);
    void drawTitle(bool active);
    void doButtonMoveWorldMap() {}  // the title takes a tap, and leads nowhere

    // ---- Stars and their rewards ----
    enum RewardState { REWARD_NOT_REACHED = 0, REWARD_TAKEN = 1, REWARD_WAITS = 2 };
    RewardState rewardState(int reward) const;
    void drawStarGauge(bool active);
    void drawGaugeMark(int reward, const Rect& gauge, bool active);
    void drawRewardPopup(bool active);
    void drawRewardItem(const Reward& item, Vec2 pos);
    void drawRewardKey(bool active);
    void drawRewardGetPopup();
    void doNetGetRewardOK();
    void doButtonGoMainScene() { subState = STAGES_IDLE; }

    UserDataManager* const account;
    KSAnimationInfo* markerAni = nullptr;
    KSAnimationInfo* landAni = nullptr;  // the chapter's own, loaded by this screen

    Vec2 mapPos;  // of its origin, on the screen
    float mapTarget = 0;
    float extentLeft = 0;  // from the origin
    float extentWidth = 0;
    int fingers = 0;
    float lastTouchX = 0;

    KSAnimationInfo* heroAni = nullptr;  // null while another screen is the current one
    size_t heroPhase = 0;
    KSTicker heroTicker;

    bool cloudsParted = false;
    KSTicker cloudTicker;

    struct Sparkle {
        bool played = false;
        KSTicker ticker;
    };
    float gaugeFill = 0;  // the width that shows
    std::array<Sparkle, ChapterInfo::starRewards> sparkles;
    KSUICanvas rewardPopup;
    int shownReward = 0;
};
