#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/MapCamera.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"
#include "engine/files/KSExcel.h"

class ClientUserInfo;
struct CampBattleHistory;

// Attacks on other players' camps, and theirs on this one. The day's ten battles are a chain of
// camps on a map, and the tickets that are left tell which comes next. Its mainAni is "worldmap".
class LobbyCampBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_CAMP_BATTLE;
    static constexpr int camps = 10;  // and as many tickets a day
    enum SubState {
        SHOWS_MAP = 0,
        SHOWS_OPPONENT = 5,
        SHOWS_RANKING = 6,
        SHOWS_HISTORY = 7,
        SHOWS_RESULT = 8,
        STARTS_BATTLE = 9,
        ADVANCES = 10,  // the camp that was just fought shows how it went
    };

    LobbyCampBattleManager();
    ~LobbyCampBattleManager() override;
    void init() override;
    void setState(int newState) override;
    void paint() override;
    void drawMain(bool active);  // also beneath the deck's screen

    // ---- The map and the panel ----
    void touchPressEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;
    void doMoveStage(int camp);
    void doButtonSelectStage(int camp);
    void doButtonOffenceDeck();
    void doButtonDefenceDeck();

    // ---- The opponent, and the start ----
    void doButtonFindEnemy();
    void doNetFindEnemyOk();  // opens his popup
    void doButtonReSearch();
    void doButtonAutoSetDeck();
    void doButtonGameStart();
    void doButtonGameStartOk();
    void doNetGameStartOk();
    void doNetGameStartFail();
    void doButtonRevenge(const CampBattleHistory& attack, int index);  // the oldest has 0
    void doNetRevengeOk(int index);

    // ---- The other popups ----
    void doButtonSelectStageResult(int camp);
    void doButtonHistory();
    // Also over the home base, after the report of an attack. Closing it ends that report.
    void drawHistory(bool active);
    void doButtonRanking();
    void doNetGetRankingOk();
    void doButtonHideOpponents();  // closes any of them

    int currentCamp = 0;
    MapCamera camera;
    bool editsDefenceDeck = false;  // which deck the deck screens change
    bool reopensOpponent = false;   // his popup was open when the player left for the deck
    struct {
        int camp = 0;
        int halfway = 0;
        int all = 0;
    } bonusItems;  // of the server's day

private:
    enum Ticker {  // after one for each camp
        TICKER_HIGHLIGHT = camps,
        TICKER_SWORDS,
        TICKER_FLASH,
        TICKER_CLOUDS,
        TICKER_NEW_UNIT,
    };

    // ---- The day ----
    int tickets() const;
    bool isNewDay() const;
    bool isBusyWithCamp() const;  // whose log it needs, also of the day before
    void clearDay();
    void refillTickets();
    void readBonusItems();

    // ---- The map and the panel ----
    void widenMap();
    void drawMap(bool active);
    void drawCamp(int camp, bool active);
    void drawNextCamp(Vec2 pos, bool active);
    void drawAdvance(Vec2 pos);
    bool drawOutcome(int camp, Vec2 pos);  // true when it has played
    void drawClouds();
    void drawUI(bool active);
    void drawProgress();
    void drawDeckPanel(NormalBattleInfo& deck, int frame, Vec2 pos);
    void drawTitle();
    std::string powerText(int power) const;

    // ---- The opponent, and the start ----
    void showCenterMenu();
    void hideCenterMenu();
    void hideCenterMenu_MoveUnitSel();
    void parkHalves();
    void procOpponents();
    void drawBattleOpponents(bool active);
    void drawBothDecks(Vec2 pos);
    void drawOpponentKeys(Vec2 pos, bool active);
    bool hasRoomForPlunder() const;
    bool checkTickets() const;
    bool checkAttack() const;  // these two tell the player what is missing
    void startBattle();        // like enterBattle()

    // ---- The other popups ----
    void openPopup(SubState popup);
    bool closesPopup();  // once a frame, before it is drawn; true when it has closed
    void drawCloseKey(Art key);
    static void drawMember(const ClientUserInfo& user, int index, Vec2 pos, float size);
    void drawMembers(const ClientUserInfo& user, Art art, int object, Vec2 pos, float leaderSize);
    void drawBattleResult();
    void setScroll();
    Rect listWindow(Art popup) const;
    void drawAttack(int index, Vec2 pos, bool active);
    void drawRanking();
    void drawRanker(int index, Vec2 pos);

    KSAnimationInfo* const raidAni;

    const KSExcel bonusTable{"camp_battle_bonus"};

    float moveSeconds = 0;  // for which the camera still makes for the current camp
    bool cloudsHaveParted = false;

    KSUICanvas popupCanvas;
    int resultCamp = 0;

    struct Half {  // of the opponent's popup, which slide in from both sides
        float x = 0;
        float target = 0;
    };
    Half leftHalf;
    Half rightHalf;
    float slideSpeed = 0;
    bool leavesForDeck = false;
};
