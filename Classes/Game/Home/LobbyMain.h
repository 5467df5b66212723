#pragma once

#include <array>
#include <functional>
#include <list>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Home/BuildingTexts.h"
#include "Classes/Game/Home/MoneyEffect.h"
#include "Classes/Game/Home/WorkList.h"
#include "Classes/Game/Home/ZombieInvasion.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/MapCamera.h"
#include "engine/ui/KSBUTTON.h"
#include "engine/ui/KSUICanvas.h"

class PlayerInfo;
class UserDataManager;

// What the home base is busy with. Its buttons work in the first state only.
enum eLobbyMainState {
    MAIN_NORMAL = 0,
    MAIN_TO_BUILDING = 4,  // the camera moves to the building that the guide names
    MAIN_RANKING = 6,
    MAIN_NOTICE = 7,    // a web page covers the screen
    MAIN_HISTORY = 8,   // attacks on the camp; that screen ends it
    MAIN_EVENT = 9,     // an event that opens by itself; likewise
    MAIN_FADE_IN = 10,  // buildings and menus come back
    MAIN_INVASION = 11,
    MAIN_PUSH_REWARD = 12,  // the popup that shows it
};

// The home base: a map of buildings to pan and zoom, and the menus that lead everywhere else. On
// his way in the player hears what is new: a tutorial, notices, an attack on his camp, events.
class LobbyMain : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HOME;

    LobbyMain();
    ~LobbyMain() override;
    void init() override;
    void release() override;
    void paint() override;
    void touchPressEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;

    // ---- Buildings ----
    struct tagBUILDINGINFO {
        int code() const;
        // Looked up each time, since a login replaces all records. Null: the account has none.
        PlayerInfo* record() const;
        int artRow() const;       // of "command"
        Vec2 popupShift() const;  // of its picture there, x aniScale

        int index = 0;  // in the table of buildings, and of its place on the map
        KSTicker picture;
        KSTicker overlay;  // of a building that is raised or locked
        KSTicker clock;
        KSTicker arrow;
        float marquee = 0;  // of its line in the lists
    };
    int firstUpgradableBuilding() const;  // its code, or else the very first one's
    PlayerInfo* selectedRecord() const;   // null for none
    void resetCamera();                   // to where they are first seen from

    // ---- A building's popup ----
    void doButtonBuilding(int code);
    void doHideBuildingPopup();
    void doLinkBuildingPopup(int code);  // opens it once the open one has closed
    bool isBuildingPopupOpen() const { return state != 0; }
    void setBuidingInfo(const PlayerInfo* record);  // its texts; null: the selected one's

    // ---- Work in the buildings: of the selected one, unless another is given ----
    void doButtonUpgradeStart();
    void doButtonFinishUpgrade();
    void doShowFinishUpgradeNow();
    void doButtonProduceStart(tagBUILDINGINFO& building);
    void doButtonHarvest(tagBUILDINGINFO& building);
    void doButtonHarvestType(int code);
    void doButtonShowHideUpgradeInfo();
    void doButtonShowHideHavestInfo();

    // Coins fly from there to their counter, one after the other.
    void addMoneyEffect(MoneyEffect::Kind kind, Vec2 pos, int count);

    // ---- The menus along the bottom, each from its corner inward ----
    enum HeroMenu { MENU_HEROES = 0, MENU_UNITS = 1, MENU_INVENTORY = 2, MENU_SHOP = 3 };
    enum BattleMenu {
        MENU_CAMPAIGN = 0,
        MENU_GUILD = 1,
        MENU_CAMP_BATTLE = 2,  // from here on they open with the account's level
        MENU_WORLD_BOSS = 3,
        MENU_HERO_BATTLE = 4,
        MENU_BOSS_DUNGEON = 5,
        MENU_INFINITY = 6,
        BATTLE_MENUS = 7,
    };
    void doButtonHeroMenu(int menu);
    void doButtonBattleMenu(int menu);
    void doButtonGoGoldStorge();

    // ---- The menus along the sides, and the shops on the map ----
    enum OptionMenu { OPTION_PRESENT = 0, OPTION_ATTENDANCE, OPTION_MAIL, OPTION_COMMUNITY, OPTION_MORE };
    enum QuestMenu { QUEST_MENU_QUESTS = 0, QUEST_MENU_GUIDE, QUEST_MENU_CAMP_MISSIONS };
    void doButtonOptionMenu(int menu);
    void doButtonOptionMenu2(int menu);
    void doButtonAchievements();
    void doButtonAllLeaderBoards();
    void doButtonEventMenu(int index);  // in the account's eventPopups
    void doButtonHyperQuestEventMenu();
    void doButtonPushEventMenu(int id);
    void doButtonGoEventShop(int shop);  // eShopKind

    // No more events open by themselves. After those of a login the community does, once.
    void endEventPopups(bool afterLoginPopup);
    bool invasionDue = false;  // it starts once they are through

    // ---- The zombies' invasion ----
    // How far it is, in popupIndex.
    enum InvasionStep { INVASION_START = 0, INVASION_RUNNING = 1, INVASION_REPORTED = 2, INVASION_DONE = 3 };
    std::list<ZombieInvasion> zombies;
    void doButtonEventZombieTouch(ZombieInvasion& zombie, Vec2 pos);

    // ---- The scores around the player's, from the phone's game service ----
    void doShowRanking();
    void doButtonHideRaking();

    // ---- What replies bring ----
    void doNetGetShopInfoOk();
    void doNetHeroBattleOk();
    void doShowHarvestInfo(int code, int amount);
    int upgradeGold = 0;  // by the last finished upgrade
    Reward harvest;       // the last one

    // ---- Buttons ----
    void doShowAccountInfo();
    void doButtonGuideBuilding();
    void doButtonHidePopupNotice();
    void doButtonHideForOneDay();

    // The attacks have been read, or there was nothing to read.
    void endDefenceReport();

private:
    // ---- On the way in ----
    void startNews();
    void startDefenceReport();
    void doButtonFinishAttackDialoge();
    void placeCampTowers();

    // ---- The frame ----
    void drawLobbyMain();
    void drawAccountInfo(Vec2 pos);
    void drawExperience(Vec2 pos);
    void procSubState();
    void openEvent();

    // ---- The menus ----
    void drawHeroMenu(bool active);
    void drawShopMenu(Vec2 pos, bool active);
    void drawBattleMenu(bool active);
    void drawBattleButton(int menu, Vec2 pos, bool active);
    void drawLockedMenu(Vec2 pos, int name, const std::string& until, ButtonAction action, bool active);
    void drawLockedContent(Vec2 pos, int content, int name, ButtonAction action, bool active);
    bool checkContentOpen(int content) const;  // tells the player when it isn't yet
    // In place of the row's button, which has just become available. True once it has played.
    bool drawOpeningMenu(Vec2 pos, int row, int name, ButtonAction action, bool active);
    void enterCampaign();
    void enterGuild();
    void enterBattleMode(int menu);
    void procGuideQuestMove();

    // ---- The menus along the sides, and the shops on the map ----
    void drawOptionMenu(bool active);
    void drawMoreMenu(Vec2 pos, bool active);
    void drawOptionMenu2(bool active);
    void drawCampMissionMenu(Vec2 pos, bool active);
    void drawEventMenu(bool active);
    void doNetPushEventOk();
    void doFinishPushRewardOk();
    void drawEventShopButton(bool active);
    void doNetGoEventShopOk(int shop);
    void giveWayToTopBar(KSBUTTON* button) const;  // one on the map; it may be null

    bool moreMenuOpen = false;
    bool communityShown = false;
    std::array<KSTicker, 2> eventShopTickers;

    // ---- The zombies' invasion ----
    bool isOverrun() const { return isAttacked || invasionDue; }  // the base burns, without its menus
    void rollInvasion();
    void drawEventZombieInvasion();
    void startInvasion();
    void chooseHandTarget();
    void drawInvasion();
    void drawEventZombies(ZombieInvasion& zombie);
    void awaitReply();
    void doNetEventZombieInvasionOk(bool paid);
    void finishInvasion();
    void releaseInvasion();

    KSAnimationInfo* invasionAni = nullptr;      // loaded while it runs
    KSTicker invasionTicker;                     // of what lies over the screen
    const ZombieInvasion* handTarget = nullptr;  // of the tutorial
    bool invasionPaid = false;

    // ---- The ranking ----
    void drawRanking();
    void drawRankingList(KSAnimationInfo* ani);

    // ---- Notices ----
    void scanNotices();
    void showNotice();
    void drawPopupNotice();
    std::string getNoticeUrlPage(int id) const;

    // ---- The map ----
    void initBuilding();
    void drawBuilding(bool active);
    void drawFadeIn();
    void drawAllBuildings(bool active);
    void drawOneBuilding(tagBUILDINGINFO& building, bool active);
    void drawLockedBuilding(tagBUILDINGINFO& building, Vec2 pos, bool active);
    void drawBuildingButton(tagBUILDINGINFO& building, int row, Vec2 pos, bool active);
    void drawBuildingMarks(tagBUILDINGINFO& building, const PlayerInfo& record, int row, Vec2 pos);
    void drawOneBuildingTimeGauge(tagBUILDINGINFO& building);
    Vec2 getBuildingGaugePostion(const tagBUILDINGINFO& building) const;
    void setOneBuildongInfo(const PlayerInfo* record, int row, bool isMarked);  // null: locked
    int overlayObject(int row, int fromEnd) const;
    Vec2 distanceFromOrigin(const tagBUILDINGINFO& building) const;  // on the screen
    static void buildingSoundPlay(int code);
    tagBUILDINGINFO* findBuilding(int code);                        // null for none
    void drawBuildingPicture(tagBUILDINGINFO& building, Vec2 pos);  // as its popup shows it

    // ---- A building's popup ----
    enum class PopupEffect { None, Upgrade, Produce };
    int getStatActiveLineNum() const;
    Vec2 getPopupBuildingsPosition() const;
    void procBuildingPopup();
    void drawBuildingPopup(bool active);
    void drawPopupStats(const PlayerInfo& record);
    void drawPopupUpgrading(const PlayerInfo& record, bool active);
    void drawPopupProducing(const PlayerInfo& record, bool active);
    void drawPopupIdle(const PlayerInfo& record, bool active);
    void drawPopupCosts(const PlayerInfo& record);
    void drawPopupGauge(const PlayerInfo& record, int title);
    void drawFinishNowButton(const PlayerInfo& record, bool active);
    void drawPopupButton(int frame, std::function<void()> action, bool active, bool badge);
    void startPopupEffect(PopupEffect effect);
    void drawPopupEffect();
    void endBuildingPopup();

    // ---- Work in the buildings ----
    // For a reply or a question, which may outlast the selection and the screen.
    using BuildingOperation = void (LobbyMain::*)(tagBUILDINGINFO&);
    static std::function<void()> actionOn(const tagBUILDINGINFO& building, BuildingOperation operation);
    bool isHeldByHeadquarters(const PlayerInfo& record);  // these two tell the player
    bool doCannotHavest(const PlayerInfo& record);
    void doButtonFinishUpgradeNow(tagBUILDINGINFO& building);
    void doButtonHarvestNow(tagBUILDINGINFO& building);
    void harvestInTutorial(tagBUILDINGINFO& building);
    void doNetUpgradeStartOk(tagBUILDINGINFO& building);
    void doNetLevelupOK(tagBUILDINGINFO& building);
    void doNetProduceStartOk(tagBUILDINGINFO& building);
    void doNetHarvestOk(tagBUILDINGINFO& building);

    // ---- The lists of that work ----
    struct WorkLine;
    std::vector<WorkLine> upgradeLines();
    std::vector<WorkLine> harvestLines();
    void drawUpgradeInfo(bool active);
    // Returns where the next list starts.
    Vec2 drawWorkList(WorkList& list, const std::vector<WorkLine>& lines, Vec2 start, ButtonAction toggle,
                      bool active);
    void drawWorkLine(const WorkLine& line, Vec2 pos, bool active);

    // ---- Banners and coins ----
    void initEffects();
    void drawEffects();
    void drawHarvestInfo();
    void doShowUpgradeStatInfo(const PlayerInfo& record);
    void drawUpgradeStatInfo();
    void addMoneyEffectScheduleGen(MoneyEffect::Kind kind, Vec2 pos);
    void drawMoneyEffect();
    void removeAllMoneyEffect();  // those still to come as well

    // ---- Camera and guide ----
    void initCamera();
    void checkGuideBuilding();
    void drawGuideBuilding(bool active);
    void procMoveToBuilding();

    UserDataManager* const account;
    KSAnimationInfo* lobbyAni = nullptr;
    KSAnimationInfo* mainMenuAni = nullptr;
    KSAnimationInfo* commandAni = nullptr;  // the map, loaded by this screen
    KSAnimationInfo* modeAni = nullptr;

    std::array<tagBUILDINGINFO, 22> buildings;
    tagBUILDINGINFO* selectedBuilding = nullptr;  // whose popup is open, or that was worked on last
    bool isAttacked = false;                      // the report of it runs, over the burning base
    float menuAlpha = 1;                          // of buildings and menus

    KSUICanvas popupCanvas;
    BuildingTexts popupTexts;
    PopupEffect popupEffect = PopupEffect::None;
    KSTicker popupEffectTicker;
    int linkedBuilding = -1;  // the code whose popup opens next
    bool leadsOn = false;     // to the next stage, once nothing lies over the base

    bool harvestsByJewels = false;
    float notificationCooldown = 0;  // seconds in which no further production is announced
    WorkList upgradeList{"SHOW_ALL_UPGRADE_INFO"};
    WorkList harvestList{"SHOW_ALL_HAVEST_INFO"};

    bool showsHarvest = false;
    KSTicker harvestTicker;
    bool showsStats = false;
    KSTicker statTicker;  // and then of the gold's banner
    std::list<MoneyEffect> moneyEffects;

    MapCamera camera;

    // The building that the player could work on next.
    tagBUILDINGINFO* guideBuilding = nullptr;
    std::string guideText;
    float guideTextOffset = 0;
    KSTicker guideTicker;
    float moveSeconds = 0;  // left of the way to it
};
