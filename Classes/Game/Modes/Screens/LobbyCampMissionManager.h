#pragma once

#include <bitset>
#include <span>
#include <string>
#include <vector>

#include "Classes/Game/Data/CampMissionInfo.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"

// The camp's missions: errands that take heroes and units away for a while. The candidates
// for them stand on the left, in the account's display list; on the right are the missions of
// a tab, or one of them with its slots. The server decides how a mission has gone.
class LobbyCampMissionManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_MISSION;
    enum Tab { TAB_AVAILABLE = 0, TAB_UNDER_WAY = 1 };
    enum Mode { MODE_LIST = 0, MODE_DETAIL = 1 };
    enum SubState { IDLE = 0, SUCCEEDED, FAILED, REWARD_POPUP, LEVEL_UP_POPUP, CONTENTS_POPUP };
    static constexpr int anySlot = -1;

    // How the mission that has just ended went, and where its chain goes on.
    struct Result {
        bool success = false;
        int mission = 0;
        int stepCount = 0;
        int progress = 0;
    };

    LobbyCampMissionManager();
    void init() override;
    void paint() override;

    void doButtonTap(int newTab);
    void doButtonList(int row);
    void doButtonBack();
    // Both take out who is in already.
    void doHeroAddButtonList(int row, int slot);
    void doButtonHeroAutoAdd(int slot);
    void doMissionStart(const CampMissionInfo& mission);
    void doMissionComplete();
    static void announceAgain();  // on the phone, after the player has changed what he wants

    // Missions and decks keep nobody from each other.
    static bool canAddPlayer(const PlayerInfo* /*record*/) { return true; }
    static bool isPlayerInMission(const PlayerInfo* /*record*/) { return false; }

    CampMissionInfo* selectedMission = nullptr;  // null while the tab has none
    Result result;

private:
    static constexpr int shownSlots = 3;
    static constexpr int textFinished = 227;
    static constexpr int outcomeTicker = 10;

    // ---- The lists ----
    void setMode(Mode newMode);
    void setScroll(Mode forMode);
    void setScrollTap(int forTab);
    void listCandidates();
    CampMissionInfo* missionAt(int row) const;
    void checkFinished(CampMissionInfo& mission);

    // ---- The slots ----
    static std::span<CampMissionInfo::Slot> slotsOf(CampMissionInfo& mission);  // those that show
    static bool isFilled(const CampMissionInfo& mission);
    bool takesMembers() const;
    CampMissionInfo::Slot* slotOf(const PlayerInfo* record) const;  // in the selected mission
    CampMissionInfo::Slot* freeSlotFor(const PlayerInfo* record, int slot) const;
    void unassignMembers();
    void checkMissionSlot();
    void checkPlayerCanAdd();

    // ---- Start and end ----
    void doNetMissionStartOk();
    static void announceEnd(const CampMissionInfo& mission, int seconds);
    void doNetMissionComplete();
    void doButtonRewardRecvOk();

    // ---- The layout ----
    Vec2 missionAnchor() const;
    Vec2 candidateAnchor() const;
    Rect missionWindow() const;
    void layOutMissions();
    void layOutCandidates();
    void scrollToCandidate(int row);
    float sizeOf(Art art, int object) const;
    void drawRowBadge(Art row, Vec2 pos);

    // ---- Drawing ----
    void drawTabs(bool active);
    void drawOneCampMissionInfo(int row, Vec2 pos, bool active);
    void SetRightCampMissionInfo(CampMissionInfo& mission, Vec2 pos, bool active);
    void drawMissionKey(const CampMissionInfo& mission, Vec2 pos, bool active);
    void drawSlot(const CampMissionInfo::Slot& slot, Vec2 pos, float size);
    void drawReward(const CampMissionInfo& mission, Vec2 pos, float size, bool active, SCROLL* list);
    void drawCandidates(bool active);
    void drawCandidate(int row, Vec2 pos, bool active);
    void drawOutcome();
    void pointInTutorial(int tutorial, const KSBUTTON* button);
    static std::string rewardText(const CampMissionInfo& mission);
    std::string timeText(const CampMissionInfo& mission) const;

    KSAnimationInfo* const raidAni;  // mainAni is "mode"
    KSAnimationInfo* const menuAni;
    int tab = TAB_AVAILABLE;
    Mode mode = MODE_LIST;
    std::vector<int> shownMissions;  // indexes of the account's
    SCROLL candidateScroll;
    std::bitset<40> canAdd;                 // of the first candidates: an empty slot would take them
    std::vector<float> marquees;            // of the candidates' grades
    const KSBUTTON* firstButton = nullptr;  // of the frame: tutorials count from it
};
