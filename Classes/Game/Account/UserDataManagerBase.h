#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "Classes/Game/Data/CampMissionInfo.h"
#include "Classes/Game/Data/ChapterInfo.h"
#include "Classes/Game/Data/EtcItemInfo.h"
#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Data/ItemInfo.h"
#include "Classes/Game/Data/MailInfo.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Data/QuestInfo.h"
#include "Classes/Game/Data/Stat.h"
#include "Classes/Game/Guild/Records/GuildDungeonBattleInfo.h"
#include "Classes/Game/Guild/Records/GuildInfo.h"
#include "Classes/Game/Modes/Records/BossDungeonBattleInfo.h"
#include "Classes/Game/Modes/Records/CampBattleInfo.h"
#include "Classes/Game/Modes/Records/HeroBattleInfo.h"
#include "Classes/Game/Modes/Records/InfinityBattleInfo.h"
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"
#include "Classes/Game/Modes/Records/WarigariBattleInfo.h"
#include "Classes/Game/Modes/Records/WorldBossBattleInfo.h"
#include "engine/FileTime.h"

class BInPacket;
class KSExcel;

// Slots of the account's values. "Left" counts down from its maximum, a day.
enum eAccountStat {
    ACCOUNT_STAMINA = 0,
    ACCOUNT_GOLD = 1,
    ACCOUNT_JEWEL = 2,
    ACCOUNT_BATTLE_COIN = 3,
    ACCOUNT_MATERIAL1 = 4,  // for upgrades: items 300010 and 300011
    ACCOUNT_MATERIAL2 = 5,
    ACCOUNT_WORLD_BOSS_COIN = 6,
    ACCOUNT_GUILD_COIN = 7,
    ACCOUNT_MILEAGE = 8,
    ACCOUNT_MAX_MILEAGE = 9,
    ACCOUNT_CHAPTER = 10,  // the current one, 0 to 9
    ACCOUNT_SHOP_RESET_PRICE = 11,
    ACCOUNT_DAILY_CHARGES = 12,  // three counters
    ACCOUNT_STAGE_RESETS = 17,   // of one stage a day
    ACCOUNT_GEAR_EXPANSIONS = 19,
    ACCOUNT_MAX_STAMINA = 22,
    ACCOUNT_STAMINA_SECONDS = 23,  // for one point
    ACCOUNT_WORLD_BOSS_LEFT = 24,
    ACCOUNT_WORLD_BOSS_MAX = 25,
    ACCOUNT_HERO_BATTLE_LEFT = 26,
    ACCOUNT_HERO_BATTLE_MAX = 27,
    ACCOUNT_DAILY_COUNT = 28,         // kept as the server sends it
    ACCOUNT_BOSS_DUNGEON_VALUE = 30,  // likewise
    ACCOUNT_BOSS_DUNGEON_MAX = 31,
    ACCOUNT_BOSS_DUNGEON_LEFT = 32,
    ACCOUNT_WARIGARI_STAGE = 33,  // the highest that may be chosen
    ACCOUNT_WARIGARI_LEFT = 34,
    ACCOUNT_WARIGARI_MAX = 35,
    ACCOUNT_CAMP_TICKETS = 37,
    ACCOUNT_FINISH_RESET_PRICE = 38,
    ACCOUNT_FINISH_USED = 39,
    ACCOUNT_FINISH_MAX = 40,
    ACCOUNT_LEVEL = 42,
    ACCOUNT_GRADE = 43,
    ACCOUNT_EXP = 44,
    ACCOUNT_VIP_LEVEL = 45,
    ACCOUNT_VIP_EXP = 46,
    ACCOUNT_STORED_GOLD = 47,
    ACCOUNT_INVASIONS_LEFT = 48,
    ACCOUNT_INVASIONS_MAX = 49,
    ACCOUNT_STATS = 50,
};

// The value in which the account holds what rewards and prices call an item, such as gold.
std::optional<eAccountStat> balanceOf(int item);

enum LOGIN_TYPE {
    LOGIN_NONE = 0,
    LOGIN_PLAYGAMES = 1,
    LOGIN_NAVER = 2,
    LOGIN_PASSWORD = 3,
    LOGIN_FACEBOOK = 4,
};

// What a time stamp of the account is for.
enum eTimer {
    TIMER_UNIT_CHEST = 0,  // last free opening
    TIMER_GEAR_CHEST = 1,
    TIMER_STAMINA = 2,
    TIMER_SUPPLY_SHOP = 3,  // start of a shop's list
    TIMER_BATTLE_COIN_SHOP = 4,
    TIMER_WORLD_BOSS_SHOP = 5,
    TIMER_JEWEL_EVENT_SHOP = 6,
    TIMER_DAILY_CHARGES = 7,
    TIMER_HERO_BATTLE = 8,  // last day of an entry
    TIMER_WORLD_BOSS = 9,
    TIMER_BOSS_DUNGEON = 10,
    TIMER_DAILY_COUNT = 11,
    TIMER_ATTENDANCE = 12,
    TIMER_GOLD_HARVEST = 13,
    TIMER_GOLD_STORAGE = 14,
    TIMER_DAILY_QUEST = 15,
    TIMER_WARIGARI = 16,
    TIMER_ATTENDANCE_DAY = 17,
    TIMER_GUILD_ACTION = 18,
    TIMER_INFINITY = 19,
    TIMER_INVASION = 20,
    TIMER_GUILD_SHOP = 21,
    TIMER_CAMP_BATTLE = 22,
    TIMER_GUILD_SUPPORT = 23,
    TIMERS = 24,
};

enum eShopKind {
    SHOP_SUPPLY = 0,
    SHOP_BATTLE_COIN = 1,
    SHOP_WORLD_BOSS = 2,
    SHOP_JEWEL_EVENT = 3,
    SHOP_GUILD = 4,
    SHOPS = 5,
};

// What the server counts over the account's life.
enum eHistoryType {
    HISTORY_NORMAL_STARTED = 0,
    HISTORY_NORMAL_CLEARED = 1,
    HISTORY_ELITE_STARTED = 2,
    HISTORY_ELITE_CLEARED = 3,
    HISTORY_UNIT_ENCHANTS = 6,
    HISTORY_UNIT_EVOLUTIONS = 7,
    HISTORY_GEAR_ENCHANTS = 8,
    HISTORY_GEAR_EVOLUTIONS = 9,
    HISTORY_BOSS_DUNGEONS_STARTED = 10,
    HISTORY_BOSS_DUNGEONS = 11,
    HISTORY_WORLD_BOSSES = 12,
    HISTORY_CAMP_BATTLES_STARTED = 13,
    HISTORY_CAMP_BATTLES = 14,
    HISTORY_WARIGARI = 16,
    HISTORY_HERO_BATTLES_STARTED = 17,
    HISTORY_HERO_BATTLES = 18,
    HISTORY_NORMAL_ZOMBIES = 19,
    HISTORY_ELITE_ZOMBIES = 20,
    HISTORY_STAGE_ZOMBIES = 23,  // of the current stage
    HISTORIES = 24,
};

// Battles that open with the account's level, by their key in "content_open".
enum BATTLE_CONTENTS {
    CONTENT_HERO_BATTLE = 100000,
    CONTENT_BOSS_DUNGEON = 110000,
    CONTENT_WORLD_BOSS = 125000,
    CONTENT_CAMP_BATTLE = 130000,
    CONTENT_WARIGARI = 140000,
    CONTENT_OTHER = 190000,
    CONTENT_INFINITY = 195000,
};

// What the tutorials teach.
enum eTutorial {
    TUTORIAL_NONE = -1,
    TUTORIAL_FIRST_BATTLE = 0,
    TUTORIAL_BASE = 1,
    TUTORIAL_SKILL = 2,
    TUTORIAL_ENCHANT = 3,
    TUTORIAL_HEADQUARTERS = 4,
    TUTORIAL_EVOLUTION = 6,
    TUTORIAL_GEAR = 7,
    TUTORIAL_GEAR_GRADE = 8,
    TUTORIAL_HERO_BATTLE = 9,
    TUTORIAL_INFINITY = 10,
    TUTORIAL_BOSS_DUNGEON = 11,
    TUTORIAL_WORLD_BOSS = 12,
    TUTORIAL_NEXT_STAGE = 13,
    TUTORIAL_ARTILLERY = 18,
    TUTORIAL_RESCUE = 19,
    TUTORIAL_EVENTS = 20,
    TUTORIAL_INFINITY_BATTLE = 21,
    TUTORIAL_THIRD_HERO = 22,
    TUTORIAL_CAMP_BATTLE = 24,
    TUTORIAL_WORLD_BOSS_BATTLE = 27,
};

enum ePushSwitch {
    PUSH_MASTER = 0,
    PUSH_NIGHT = 2,
    PUSH_SUPPLY = 4,
    PUSH_TIMED = 5,
    PUSH_SWITCHES = 11,
};

// The client's copy of the whole account. The server owns it: the login fills it,
// replies and notices change it, and every screen reads it. Records of what the
// player could have are there too, marked as not owned; decks and files know them by
// their place in the lists, so that order never changes.
class UserDataManagerBase : public Stat {
public:
    static constexpr int chapters = 10;

    UserDataManagerBase();
    virtual ~UserDataManagerBase() = default;

    void init();  // a fresh account
    void releaseArrays();

    // ---- From the server ----
    virtual void load(BInPacket& packet);  // the whole account
    void reload(BInPacket& packet);        // likewise, past the title
    void setMailInfo(BInPacket& packet);   // the mailbox, and a list that nothing needs
    void setMails(BInPacket& packet);      // the mailbox alone
    void addMail(BInPacket& packet);       // one that has just come, unless it is told again
    PlayerInfo* setHeroInfoForNet(BInPacket& packet);
    PlayerInfo* setUnitInfoForNet(BInPacket& packet);
    void setObjcetDataForNet(BInPacket& packet);
    void loadCampMissionForNet(BInPacket& packet);
    void setShopInfo(BInPacket& packet, eShopKind kind, bool withExtra);
    void addItemForNet(BInPacket& packet);
    void setItemDataForInven(BInPacket& packet) { addItemForNet(packet); }
    void setGearRewardForNet(BInPacket& packet, bool asReward);
    void setChapterDataForNet(BInPacket& packet, int chapter);

    // ---- Records: null when there is none ----
    PlayerInfo* findHero(int code);
    PlayerInfo* findUnit(int code);
    PlayerInfo* findBase(int code);
    PlayerInfo* findGoldStorge(int code);
    PlayerInfo* findVehicle(int code);
    PlayerInfo* findPlayer(int code);  // any but a vehicle, by the code's kind
    PlayerInfo* findHeroID(uint64_t uid);
    PlayerInfo* findUnitID(uint64_t uid, int kind);
    PlayerInfo* findBaseID(uint64_t uid);
    PlayerInfo* findGoldStorgeID(uint64_t uid);
    PlayerInfo* findVehicleID(uint64_t uid);
    PlayerInfo* addHero(int code, bool owned);
    PlayerInfo* addUnit(int code, bool owned);
    PlayerInfo* addHero(std::unique_ptr<PlayerInfo> hero);
    PlayerInfo* addUnit(std::unique_ptr<PlayerInfo> unit);
    // Only for records that no deck or screen holds.
    void removeHero(const PlayerInfo* hero);
    void removeUnit(const PlayerInfo* unit);

    // ---- Gear and items ----
    ItemInfo* getGearItem(int index);
    ItemInfo* findGearItem(int code);
    ItemInfo* findGearItemID(uint64_t uid);
    ItemInfo* addGearItem(int code, uint64_t uid);
    ItemInfo* addGearItem(std::unique_ptr<ItemInfo> item);
    ItemInfo* addGearItem(const ItemInfo& item);  // a new one with its code and uid
    bool removeGearItem(ItemInfo* item);
    bool removeGearItem(int index) { return removeGearItem(getGearItem(index)); }
    int getMaxGearInven() const;

    EtcItemInfo* getItem(int index);
    EtcItemInfo* findItem(int code);
    EtcItemInfo* findItemID(uint64_t uid);
    int getItemAmount(int code) const;
    int getExtraItemCount(int code) const;  // gold and jewels as well
    void addItem(int code, int amount, uint64_t uid);
    bool removeItem(int code, int amount);  // false when there was too little: it takes what it finds
    bool removeItem(const EtcItemInfo* item);
    void addItem(const Reward& content);  // of a chest: what the client grants by itself

    // ---- The list that a screen shows ----
    PlayerInfo* getPlayerInList(int index);
    EtcItemInfo* getItemInList(int index);
    void arrangeItemInList();
    void arrangeHeroList();
    void setPowerSortList();
    void setAutoCampBattleDeck();

    // ---- Kept on the phone ----
    void saveID();
    void loadID();
    void saveRVersion();
    void loadSwitches();  // of the notifications
    void setAutoGenArmy(bool on);
    bool getAutoGenArmy() const;
    void setAutoHero(bool on);
    bool getAutoHero() const;
    void saveForNet() const;  // the progress file
    bool loadForNet();
    void resetSaveDataForNet();
    bool load();  // the offline record
    void checkPreviousAccount();

    // ---- Time, in seconds ----
    _FILETIME getDefaultDayTime() const;     // 00:00 today
    int64_t getRemainTime(int timer) const;  // -1: not used yet today
    void setRemainTime(int timer);           // starts now
    int checkStaminaTime() const;            // to the next point
    void holdFullStamina();                  // the wait begins when some is missing
    void takeStamina(int stamina, bool afterLoss);
    bool canFreeChest(int chest) const;
    bool canGetAttendanceReward() const;
    double getRemainUpgradeTime(const PlayerInfo* record) const;
    void startNewDay();  // if one has begun; each frame asks first of all
    int64_t checkResetChargeContentsTime();
    void doResetChargeContents();
    void setEventShopOpen(int kind, bool open);

    // ---- Quests ----
    void initDailyQuest();
    void startDailyQuests(_FILETIME now);         // those of a new day
    bool isDailyRewardTaken(size_t quest) const;  // by its place in the list
    void takeDailyReward(size_t quest);           // likewise; the first 32 can be marked
    void countTakenRewards();                     // as the progress of the day's last quest
    void initMainQuest();
    void setMainQuestData(const KSExcel& table, MainQuestInfo& quest);
    bool checkClearMainQuest(const MainQuestInfo& quest) const;
    bool checkClearMainQuest(eAchieveType type, bool announce);
    std::string getAddDescMainQuest(const MainQuestInfo& quest) const;
    void addHistories(eHistoryType type, int count) { histories[type] += count; }
    void initPlatformAchievesName();
    void requestAchievements(int type, int value);
    void submitLeaderBoardScore(int which);
    void setGuideQuest();
    bool isMaxGuideQuest() const;
    void doGuideQuestComplete(int id);
    void doNetGuideQuestCompleteOk() { guideQuestPending = true; }
    void doNetGuideQuestRewardOk();

    // ---- What the player can pay: these only check, and offer the shop ----
    bool addGold(int amount, bool showPopup);
    bool addJewel(int amount, bool showPopup);
    bool addStamina(int amount, bool showPopup);  // and restarts the wait for the next point
    bool addBattleCoin(int amount, bool showPopup);
    bool addWorldBossCoin(int amount, bool showPopup);
    bool addGuildCoin(int amount, bool showPopup);
    void showCoinErrorMsg();
    void showJewelErrorMsg();
    void showStaminaErrorMsg();
    void showBattleCoinErrorMsg();
    void showWorldBossCoinErrorMsg();
    void showGuildCoinErrorMsg();
    void showMaterialErrorMsg();
    static void doButtonGoGoldShop();
    static void doButtonGoJewelShop();
    static void doButtonGoStaminaShop();

    // ---- Notifications ----
    bool getPushOn(int kind, int delaySeconds) const;
    void setPushSupply(int supply);
    void setPushSupplies();  // both of the day
    void setPushStamina();

    // ---- Events: null when there is none ----
    EventInfo* findEventInfo(int type, int id);
    RewardEventInfo* findRewardEvent(int id);
    HyperQuestEventInfo* findHyperQuestEvent(int id);
    UserEvent* findUserEvent(int eventId);
    ClaimedBits* findClaimedBits(int eventId);
    bool isRewardStepReached(const RewardEventInfo& event, int step);
    void initEventShopIapInfo();
    void listEventPopups();    // none of them has been shown yet
    void relistEventPopups();  // after a reload: what has been shown doesn't open by itself again
    void initAttendance();

    // ---- Chapters ----
    ChapterInfo* getNowChapter();
    SubChapterInfo* getNowSubChapter();
    bool isChapterStageClear(int code);  // 17CCSS normal, 18CCSS elite
    bool GetStageClearGrade(int chapter, int stage, int star) const;
    bool IsRecvChapterStarReward(int chapter, int reward) const;
    void setChapterStarReward(int chapter, int reward, bool taken);
    void setNextStage();

    // ---- Badges, level, contents ----
    void checkUpgrade();
    void checkNewObject();
    void checkRewardOpen();
    void resetOpenContentsIdx() { openContents.clear(); }
    int getBattleContentsOpenLevel(int key) const;
    void setBattleContentOpenLevel(int key, int level);
    bool getBattleContentsOpen(int key) const;
    void setBattleContentsOpen(int key, bool open);
    bool canBattleContents(int key);
    int getExp(int level) const;
    void setAccount();
    bool addAccountExp(int amount);
    void checkAccountOpenContents();
    void setVIP(bool resetDaily);
    void addVIPExp(int amount);

    // ---- Tutorials ----
    void setTutorialFinish(int tutorial, bool done);
    bool getTutorialFinish(int tutorial) const;
    // Starts the tutorial that is due, or leaves it to the lobby.
    void checkTutorial(bool start);

    // ---- Shown once ----
    // Whether the table has an introduction that the player hasn't seen yet.
    bool checkNewZombie(const KSExcel& introductions, int code) const;
    bool checkBattleTip(int id) const;
    void saveNewZombie(int code);
    void saveBattleTip(int id);
    std::vector<int> newZombies;  // of the stage being fought

    // ---- Who it is ----
    std::string loginId = "ID";  // the two values that stand for none
    std::string password = "Pass";
    std::string nickname;
    std::string pushToken;
    LOGIN_TYPE loginType = LOGIN_NONE;
    uint64_t userId = 0;
    std::string sessionKey;  // takes up the session again after a lost connection

    int resourceVersion = 0;      // of the data files on the phone
    std::string downloadAddress;  // of the patch files
    std::string notice;           // the login server's, shown by the title

    // ---- Settings ----
    bool keepScreenOn = true;
    bool lowGraphics = false;
    bool couponEntry = false;  // the options offer it
    std::array<bool, PUSH_SWITCHES> pushSwitches{};

    // ---- Lists, in an order that never changes ----
    std::vector<std::unique_ptr<PlayerInfo>> heroes;
    std::vector<std::unique_ptr<PlayerInfo>> units;  // army units and base units
    std::vector<std::unique_ptr<PlayerInfo>> bases;
    std::vector<std::unique_ptr<PlayerInfo>> goldStorages;
    std::array<PlayerInfo, 5> vehicles;
    int vehicleCount = 0;
    std::vector<std::unique_ptr<ItemInfo>> gear;
    std::vector<std::unique_ptr<EtcItemInfo>> items;
    std::vector<std::unique_ptr<MailInfo>> mails;
    std::vector<PlayerInfo*> heroesByPower;  // owned ones
    std::vector<PlayerInfo*> unitsByPower;
    std::vector<int> displayList;  // indexes; a hero's is firstHeroEntry higher
    static constexpr int firstHeroEntry = 1000;

    // ---- Battles ----
    NormalBattleInfo stageDeck;
    NormalBattleInfo campDefenceDeck;
    CampBattleInfo campBattle;
    HeroBattleInfo heroBattle;
    WorldBossBattleInfo worldBoss;
    BossDungeonBattleInfo bossDungeon;
    WarigariBattleInfo warigari;
    InfinityBattleInfo infinity;
    GuildDungeonBattleInfo guildDungeon;
    GuildInfo guild;
    std::vector<CampMissionInfo> campMissions;  // ten places

    // ---- Time ----
    std::array<_FILETIME, TIMERS> timers{};

    // ---- Chapters ----
    bool eliteMode = false;  // the current chapter is of the elite set
    std::array<ChapterInfo, chapters> normalChapters;
    std::array<ChapterInfo, chapters> eliteChapters;
    std::array<bool, chapters> eliteChoice{};  // the set that a chapter was last shown in
    std::array<int, chapters> lastCleared{};   // normal stages, then elite ones; -1 none
    struct Stars {
        uint64_t normal = 0;
        uint64_t elite = 0;
    };
    std::array<Stars, chapters> stars{};  // three bits a stage
    int lastReleasedChapter = 0;
    bool firstClear = false;  // the stage just won was new

    // ---- Shops ----
    struct CHEST_INFO {    // what a shop has on offer
        int currency = 0;  // an item's id
        int price = 0;
        int code = 0;
        int amount = 0;
        bool onSale = false;
    };
    struct Shop {
        bool open = false;
        int extra = 0;
        std::vector<CHEST_INFO> items;  // at most 20
    };
    std::array<Shop, SHOPS> shops;

    // ---- Quests ----
    struct GuideQuest {
        Reward reward;
        std::string name;
        std::string description;
    };
    std::vector<QuestInfo> dailyQuests;
    uint32_t dailyRewardsTaken = 0;  // a bit for each
    std::vector<MainQuestInfo> mainQuests;
    std::array<int, HISTORIES> histories{};
    int guildSkillCount = 0;
    int guildMissionCount = 0;
    int guildPresentCount = 0;
    struct PlatformAchieve {  // at the phone's game service
        std::string name;
        int steps = 0;  // that it has counted
    };
    std::array<PlatformAchieve, ACHIEVE_TYPES> platformAchieves;  // by goal
    GuideQuest guideQuest;
    int guideQuestIndex = 0;         // its id
    bool guideQuestPending = false;  // done, its reward waits

    // ---- Events ----
    struct MonthlyTicket {
        bool isOver() const;

        bool owned = false;
        int value = 0;
        _FILETIME time;  // on its first day
    };
    struct Attendance {
        std::string month;
        std::array<Reward, 28> days{};
        std::array<Reward, 3> bonus{};
        int daysAttended = 0;
    };
    std::vector<std::unique_ptr<EventInfo>> events;
    std::vector<EventInfo*> specialShops;
    std::vector<EventInfo*> packages;
    std::vector<EventInfo*> eventPopups;  // those with a page; they open one by one after the login
    int nextEventPopup = -1;
    std::vector<std::pair<int, int>> unshownPopups;  // type and id, while a reload brings them anew
    std::vector<int> noticeIds;  // events whose pages the player still has to see, the last one first
    bool noticesScanned = false;
    EventInfo monthlyTicketEvent;
    EventInfo specialShopEvent;
    RouletteEventInfo roulette;
    std::vector<HyperQuestEventInfo> hyperQuests;
    std::vector<UserEvent> userEvents;
    std::vector<ClaimedBits> claimedBits;
    std::vector<PushEventInfo> pushEvents;
    MonthlyTicket monthlyTicket;
    Attendance attendance;

    // ---- Badges of the lobby ----
    struct Badges {
        bool upgrade = false;
        bool hero = false;
        bool unit = false;
        bool finished = false;
        bool baseUnitFinished = false;
        bool buildingFinished = false;
        bool mail = false;
        bool dailyQuest = false;
        bool mainQuest = false;
        bool campMissionDone = false;
        bool campMissionReady = false;
        bool item = false;
        bool hyperQuest = false;
        bool newUnit = false;
    };
    Badges badges;

    // ---- Level ----
    bool levelUp = false;
    bool gradeUp = false;
    float expPerSecond = 0;  // the gauge's speed
    float expBefore = 0;
    float levelBefore = 0;
    std::vector<int> openContents;  // opened just now, to be shown

    void setPlayMainLobbyOpenMenu(int menu);
    std::array<bool, 4> lobbyMenuOpening{};
    KSTicker lobbyMenuTicker;

private:
    struct Content {
        bool open = false;
        int level = 0;
    };

    void initBaseData();
    void initCampMission();
    void initRosters();
    void initChapters();
    void initDecks();
    void addBase(int code);
    void addGoldStorage(int code);
    void forgetRecords();
    std::array<NormalBattleInfo*, 9> decks();

    // ---- The blocks of the account's message ----
    void readAccount(BInPacket& packet);
    void loadOwner(BInPacket& packet);
    void loadShops(BInPacket& packet);
    void loadProgress(BInPacket& packet);
    void loadBelongings(BInPacket& packet);
    void loadDecks(BInPacket& packet);
    void loadCampBattles(BInPacket& packet);
    void loadQuests(BInPacket& packet);
    void loadDailyPlay(BInPacket& packet);
    void loadEvents(BInPacket& packet);
    void loadRewardEvent(BInPacket& packet, int id, eEventTrigger type);
    void loadGuildAndGuide(BInPacket& packet);
    void loadPushSwitches(BInPacket& packet);
    void loadSession(BInPacket& packet);
    void applyServerTime();
    void setEntriesLeft();
    void rememberUnshownPopups();
    PlayerInfo* findBaseObject(int code, int kind);
    PlayerInfo* readMember(BInPacket& packet);  // of a camp mission

    PlayerInfo* recordOfEntry(int entry) const;  // of the display list

    // As many as the chapter's table has rows; it returns these, also beyond the last stage.
    int setStageCount(int chapter, bool elite);
    void openAfterChapter(int chapter);

    // Of a goal, nothing for an unknown one.
    std::optional<int> getMainQuestProgress(int type) const;
    void announceMainQuest(MainQuestInfo& quest);

    // ---- Steps of checkUpgrade ----
    void checkRecords();
    void checkBases();
    void checkDailyQuests();
    void checkMainQuests();
    void checkCampMissions();
    void checkRewardEvents();
    void checkHyperQuests();
    bool isGoalMet(const HyperQuestEventInfo& event, size_t index, const ClaimedBits& claimed);

    // Whether the day's entries of a battle aren't used up. A new day brings them back.
    bool hasEntries(eTimer timer, eAccountStat left, int perDay);

    void finishDoneTutorials();
    int findDueTutorial();
    bool canStartTutorial(eTutorial tutorial);
    bool isFirstChapterStageClear(int number);  // from 1

    std::array<Content, 7> contents;  // in the order of BATTLE_CONTENTS
    Stars starRewards;                // three bits a chapter
    uint32_t tutorials = 0;           // a bit for each that is done
    std::vector<int> seenZombies;
    std::vector<uint8_t> shownTips;
};
