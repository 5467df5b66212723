/*
 * Sets up the account and brings it back to that of a new player. The constructor does what is
 * needed once, such as starting the sound and loading the notification switches. init can run
 * again later: it empties the lists, sets the starting values and fills the rosters and chapters
 * from the design tables, and only then the decks, which refer to places in those rosters. Since
 * decks, screens and popups hold pointers into the lists, these are dropped before the lists are
 * emptied.
 */
#include "Classes/Game/Account/UserDataManagerBase.h"

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "net/NetworkManager.h"
#include "platform/services/Settings.h"

namespace {

enum HeroColumn { HERO_ID = 1, HERO_START = 33, HERO_IN_GAME = 34 };
// With -1 a hero gets no record at all, with 0 one that isn't owned, and with any other value he
// is owned from the start.
enum HeroStart { HERO_HIDDEN = -1, HERO_LOCKED = 0 };
enum UnitColumn { UNIT_ID = 1, UNIT_CLASS = 5, UNIT_IN_GAME = 35 };
constexpr int idColumn = 1;

enum ChapterColumn {
    CHAPTER_COLUMN_RELEASED = 1,
    CHAPTER_COLUMN_NAME = 2,
    CHAPTER_COLUMN_DESCRIPTION = 3,
};

// Where "chapter_info" has what the two sets of a chapter differ in.
struct ChapterSetColumns {
    int rewardStars;
    int deckExp;
    int rewardCodes;  // a text, followed by that of the amounts
};
constexpr ChapterSetColumns normalColumns{4, 10, 1};
constexpr ChapterSetColumns eliteColumns{7, 11, 10};

constexpr int maxStaminaColumn = 2;  // of "account_level"
constexpr int secondsPerStamina = 300;
constexpr int shopResetPrice = 20;
constexpr int firstMaxMileage = 50000;
constexpr int campMissionPlaces = 10;

void initChapter(ChapterInfo& chapter, const KSExcel& table, const KSExcel& texts, int row,
                 const ChapterSetColumns& columns) {
    chapter.reset();
    chapter.currentStage = 0;
    // The chapter objects are used again by each init, so their stages are reset as well and none
    // keeps the state of an earlier account.
    for (int stage = 0; stage < ChapterInfo::maxStages; stage++) chapter.getSubChapter(stage)->reset();

    chapter.name = texts.getString(table.getInt(row, CHAPTER_COLUMN_NAME));
    chapter.description = texts.getString(table.getInt(row, CHAPTER_COLUMN_DESCRIPTION));
    chapter.set(CHAPTER_DECK_EXP, table.getInt(row, columns.deckExp));
    for (int i = 0; i < ChapterInfo::starRewards; i++) {
        // The rewards lie three columns apart: the one at index 1 has its codes in column 4 for
        // the normal set and in column 13 for the elite set.
        const int codes = columns.rewardCodes + 3 * i;
        chapter.set(CHAPTER_REWARD_STARS + i, table.getInt(row, columns.rewardStars + i));
        chapter.rewards[i] = rewardsInRow(table, row, codes, codes + 1, 3);
    }
}

void initLobbyEvent(EventInfo& event, eEventTrigger type, int animationId, int buttonId) {
    event.type = type;
    event.animationId = animationId;
    event.buttonId = buttonId;
    event.active = 1;
}

// The keys belong to the build.
void startAnalytics() {
    const platform::Settings& settings = platform::Settings::Instance();
    const std::string appKey = settings.getString("ANALYTICS_APP_KEY");
    const std::string companyId = settings.getString("ANALYTICS_COMPANY_ID");
    // Without both keys the analytics are simply not started, and the game goes on.
    if (appKey.empty() || companyId.empty()) return;
    ToastAnalytics::Instance()->initializeSdk(appKey, companyId,
                                              std::to_string(NetworkManagerBase::clientVersion), true);
}

}  // namespace

// It runs on the first UserDataManager::Instance(), so that nothing here may ask for
// that again.
UserDataManagerBase::UserDataManagerBase() {
    setStat(ACCOUNT_STATS);
    initLobbyEvent(monthlyTicketEvent, EVENT_MONTHLY_TICKET, 21, 0);
    initLobbyEvent(specialShopEvent, EVENT_SPECIAL_SHOP, 25, 4);
    KSSound::Instance()->init();
    startAnalytics();
    initPlatformAchievesName();
    // From now on they hear what happens at their services.
    PGLogin::Instance();
    NaverCafe::Instance();
    loadSwitches();
}

// The order matters: releaseArrays drops pointers while their targets still exist, and initDecks
// needs the rosters because it seats their first entries.
void UserDataManagerBase::init() {
    releaseArrays();
    initBaseData();
    initRosters();
    initChapters();
    initDecks();
    guildDungeon.loadData();
    setAccount();
    setVIP(true);
}

// Row 0 of the level table is that of level 1. Stamina starts full, so its maximum has to be set
// before it is copied.
void UserDataManagerBase::initBaseData() {
    reset();
    set(ACCOUNT_LEVEL, 1);
    set(ACCOUNT_MAX_STAMINA, DesignTables::table(TABLE_ACCOUNT_LEVEL).getInt(0, maxStaminaColumn));
    set(ACCOUNT_STAMINA, get(ACCOUNT_MAX_STAMINA));
    set(ACCOUNT_STAMINA_SECONDS, secondsPerStamina);
    set(ACCOUNT_SHOP_RESET_PRICE, shopResetPrice);
    set(ACCOUNT_STAGE_RESETS, 1);
    set(ACCOUNT_MAX_MILEAGE, firstMaxMileage);
    setRemainTime(TIMER_DAILY_CHARGES);

    eliteMode = false;
    eliteChoice = {};
    stars = {};
    starRewards = {};
    // Zero would name a real stage here, so this array can't be cleared with empty braces like
    // those around it.
    lastCleared.fill(-1);
    tutorials = 0;
    contents = {};
    shops = {};
    attendance = {};
    badges = {};
    seenZombies.clear();
    shownTips.clear();
    warigari.heroIndex = 0;
    lobbyMenuOpening = {};
    lobbyMenuTicker.reset(-1);

    initDailyQuest();
    initMainQuest();
    initAttendance();
    initCampMission();
}

void UserDataManagerBase::initCampMission() {
    // One set of tables serves all the places.
    const CampMissionTables tables;
    campMissions = std::vector<CampMissionInfo>(campMissionPlaces);
    for (int i = 0; i < campMissionPlaces; i++) {
        // Ids start at 1, since checkCampMissions passes over a mission whose id is 0.
        campMissions[i].number = campMissions[i].id = i + 1;
        campMissions[i].init(tables, true);
    }
}

void UserDataManagerBase::initRosters() {
    const KSExcel& heroTable = DesignTables::table(TABLE_HERO);
    for (int row = 0; row < heroTable.rowCount(); row++) {
        const int start = heroTable.getInt(row, HERO_START);
        if (start == HERO_HIDDEN || heroTable.getInt(row, HERO_IN_GAME) == 0) continue;
        addHero(heroTable.getInt(row, HERO_ID), start != HERO_LOCKED);
    }

    const KSExcel& unitTable = DesignTables::table(TABLE_UNIT);
    for (int row = 0; row < unitTable.rowCount(); row++) {
        // The last test differs from that of the heroes: 0 in this column leaves a hero out, but a
        // unit only when it is below 0.
        if (unitTable.getInt(row, UNIT_CLASS) == 0 || unitTable.getInt(row, UNIT_IN_GAME) < 0) continue;
        addUnit(unitTable.getInt(row, UNIT_ID), false);
    }
    // Base units join the same list behind the army units. Entry 0 thus stays an army unit, as
    // initDecks expects when it seats it as KIND_UNIT.
    const KSExcel& baseUnitTable = DesignTables::table(TABLE_BASE_UNIT);
    for (int row = 0; row < baseUnitTable.rowCount(); row++) {
        addUnit(baseUnitTable.getInt(row, idColumn), false);
    }

    const int buildings = DesignTables::table(TABLE_UPGRADE_BASE).rowCount();
    // The code comes from the row and isn't read from the table: row 3 gives FIRST_BASE_BUILDING +
    // 3. Moving a row would give its building another code.
    for (int row = 0; row < buildings; row++) addBase(FIRST_BASE_BUILDING + row);
    const KSExcel& storageTable = DesignTables::table(TABLE_GOLD_STORAGE);
    for (int row = 0; row < storageTable.rowCount(); row++) {
        addGoldStorage(storageTable.getInt(row, idColumn));
    }
}

void UserDataManagerBase::initChapters() {
    const KSExcel table("chapter_info");
    const KSExcel texts("string_chapter_info_" + KSGraphics::Instance()->language());
    lastReleasedChapter = 0;
    for (int i = 0; i < chapters; i++) {
        initChapter(normalChapters[i], table, texts, i, normalColumns);
        initChapter(eliteChapters[i], table, texts, i, eliteColumns);
        // The highest released row wins, even if one before it isn't released.
        if (table.getInt(i, CHAPTER_COLUMN_RELEASED) == 1) lastReleasedChapter = i;
    }
    // A new player starts with one open stage, the first of the normal set; the elite chapters
    // stay as initChapter left them.
    normalChapters[0].set(CHAPTER_OPEN, 1);
    normalChapters[0].getSubChapter(0)->set(STAGE_STATE, STAGE_OPEN);
}

// Both initDecks and forgetRecords go through this list. A deck missing here would keep its old
// slots and its pointers to deleted records.
std::array<NormalBattleInfo*, 9> UserDataManagerBase::decks() {
    return {&stageDeck,        &campDefenceDeck, &campBattle.deck, &heroBattle.deck,  &worldBoss.deck,
            &bossDungeon.deck, &warigari.deck,   &infinity.deck,   &guildDungeon.deck};
}

void UserDataManagerBase::initDecks() {
    // Every one: a vehicle slot left at 0 would add the first vehicle's power to its deck.
    for (NormalBattleInfo* deck : decks()) deck->clearSlots();

    // These begin with the first hero as leader and the first unit in slot 1. setSlot follows once
    // the numbers are in place.
    for (NormalBattleInfo* deck : {&stageDeck, &campBattle.deck, &bossDungeon.deck, &infinity.deck}) {
        deck->set(DECK_LEADER, 0);
        deck->set(1, 0);
        deck->set(DECK_KIND + 1, KIND_UNIT);
        deck->setSlot();
    }
    // Here heroes fill the member slots, so entry 0 is seated as KIND_HERO and no leader is set.
    // Decks named in neither loop stay empty.
    for (NormalBattleInfo* deck : {&heroBattle.deck, &worldBoss.deck}) {
        deck->set(1, 0);
        deck->set(DECK_KIND + 1, KIND_HERO);
        deck->setSlot();
    }
}

void UserDataManagerBase::releaseArrays() {
    forgetRecords();
    heroes.clear();
    units.clear();
    bases.clear();
    goldStorages.clear();
    // Vehicles sit in a fixed array, so only their count goes back to 0 and the old objects stay
    // behind it.
    vehicleCount = 0;
    gear.clear();
    items.clear();
    mails.clear();
    dailyQuests.clear();
    mainQuests.clear();
    campMissions.clear();
    userEvents.clear();
    events.clear();
    hyperQuests.clear();
    claimedBits.clear();
    pushEvents.clear();
}

// All that points into the lists, before these are emptied.
void UserDataManagerBase::forgetRecords() {
    for (NormalBattleInfo* deck : decks()) deck->forgetRecords();
    guild.release();
    heroesByPower.clear();
    unitsByPower.clear();
    displayList.clear();
    // This list and the next two point at objects owned by events, so they must be empty before
    // releaseArrays clears that.
    specialShops.clear();
    packages.clear();
    eventPopups.clear();
    nextEventPopup = -1;
    noticeIds.clear();
    noticesScanned = false;
    LobbyManager::Instance()->forgetRecords();
}

// menu is an index into four flags, so it must be 0 to 3. The menus share one ticker, which a
// second call resets for all of them.
void UserDataManagerBase::setPlayMainLobbyOpenMenu(int menu) {
    lobbyMenuOpening[menu] = true;
    lobbyMenuTicker.reset(1);
}
