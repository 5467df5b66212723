/*
 * Fills the player's account from the server's message and from blocks that other messages share
 * with it. load() hands the packet to readAccount(), which runs the block readers in the order of
 * the message and then the steps that need the whole account. The packet is a shared cursor: a
 * reader that takes one byte too many or too few shifts whatever comes after it. Belongings come
 * before the blocks that look up units and heroes by uid, and loadSession() sets the clock for
 * applyServerTime(). Daily counts arrive as entries used and become entries left in
 * setEntriesLeft().
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "engine/files/KSExcel.h"
#include "net/NetworkManager.h"
#include "net/transport/BInPacket.h"
#include "platform/services/Log.h"
#include "platform/services/Settings.h"

namespace {

constexpr int mostShopItems = 20;
// The message gives a currency as one byte counted from this code, so 2 becomes 300002.
constexpr int firstCurrency = 300000;
// Steps in the message, which may be more than mainQuests has room for.
constexpr int mainQuestChains = 19;
constexpr int countersFromServer = 23;
constexpr int campTicketsPerDay = 10;
constexpr int listedEvent = 2;
constexpr int campMissionMembers = 3;
constexpr int deviceTexts = 5;
constexpr int topMileageRow = 3;

// Bounds the count of user events by the bytes that remain: 50 bytes leave room for two.
constexpr int userEventBytes = 24;

// What follows a record's uid and id.
constexpr int heroBytes = 93;
// With the uid (8 bytes) and the code (4) before it, a skipped base object takes 22 bytes and a
// skipped hero 105.
constexpr int baseObjectBytes = 10;

// Takes eight bytes. Where a caller drops the result, the call is still needed to move past them.
_FILETIME readTime(BInPacket& packet) { return app::ULL2FT(packet.Get<uint64_t>()); }

// Of records that have so many bytes: no more than are there.
int readCount(BInPacket& packet, int bytes) {
    // The count is signed: a negative one becomes 0. A count of 30 with 100 bytes left, at 24
    // bytes a record, becomes 4.
    const int count = packet.Get<int16_t>();
    return std::clamp(count, 0, packet.remaining() / bytes);
}

void skip(BInPacket& packet, int bytes) {
    for (; bytes > 0; bytes--) packet.Get<uint8_t>();
}

// Exactly zero still counts as running. The answer depends on the clock, so one got before
// loadSession() is provisional.
eCampMissionState stateOf(const CampMissionInfo& mission) {
    return mission.getRemaineTime() < 0 ? CAMP_MISSION_DONE : CAMP_MISSION_RUNNING;
}

// Whether the camp was attacked since the player last heard of it.
void checkNewAttack(CampBattleInfo& camp) {
    constexpr auto key = "CAMPBATTLE_LAST_RECORDTIME";
    platform::Settings& settings = platform::Settings::Instance();
    // Times are compared as text, which works because the year comes first and the numbers are
    // padded with zeros. The default sorts before any real date, so on a first start any lost
    // attack counts as new.
    const std::string last = settings.getString(key, "0000/00/00 00:00:00");
    camp.newRecord = false;
    // Searches from the end of the history. The first attack that wasn't won and is later than the
    // stored time ends the search, and its time becomes the new mark, so the same attack isn't
    // reported at the next load.
    for (auto attack = camp.history.rbegin(); attack != camp.history.rend(); ++attack) {
        const std::string time = app::FTDateTimeToStr(attack->time, true);
        if (attack->won || time <= last) continue;
        camp.newRecord = true;
        settings.setString(key, time);
        return;
    }
}

}  // namespace

// The message has neither marks nor lengths: each block is read whole and in its place.
// Until the last one the client doesn't know the server's time, so what depends on the
// time comes after it.
void UserDataManagerBase::load(BInPacket& packet) {
    campBattle.release();
    readAccount(packet);
}

void UserDataManagerBase::readAccount(BInPacket& packet) {
    init();

    // The calls down to loadSession() follow the layout of the message and can't change places.
    // Camp battles and camp missions also look up members by uid, so they need the records that
    // loadBelongings() fills.
    loadOwner(packet);
    loadShops(packet);
    loadProgress(packet);
    loadBelongings(packet);
    loadDecks(packet);
    loadCampBattles(packet);
    loadQuests(packet);
    setMailInfo(packet);
    loadDailyPlay(packet);
    loadCampMissionForNet(packet);
    loadEvents(packet);
    loadGuildAndGuide(packet);
    loadPushSwitches(packet);
    loadSession(packet);
    applyServerTime();

    if (!loadForNet()) saveForNet();
    checkPreviousAccount();  // the next steps tell the player what this account hasn't heard of
    checkUpgrade();
    setAccount();
    setVIP(false);
    // Reads the history that loadCampBattles() filled.
    checkNewAttack(campBattle);
    // Needs the maxima in place and the stale counts already zeroed by applyServerTime().
    setEntriesLeft();
    set(ACCOUNT_MAX_MILEAGE, DesignTables::table(TABLE_MILEAGE).getInt(topMileageRow, 0));
    ToastAnalytics* const analytics = ToastAnalytics::Instance();
    if (analytics->isReady()) analytics->setUserId(std::to_string(userId));
    // Uses the push switches, the daily rewards taken and the server's time, so it waits until
    // they are known.
    setPushSupplies();
}

// ---- The blocks of the account's message ----

void UserDataManagerBase::loadOwner(BInPacket& packet) {
    userId = packet.Get<uint64_t>();
    // Values that aren't kept are still read, each with its own width, to reach the next one that
    // is.
    packet.Get<uint8_t>();
    packet.GetString();
    packet.Get<uint32_t>();
    packet.Get<uint32_t>();
    nickname = packet.GetString();
    packet.Get<bool>();
    packet.Get<uint32_t>();
    packet.Get<uint8_t>();
    for (int i = 0; i < deviceTexts; i++) packet.GetString();

    // The order of this list is the order in the message; a new balance in the wrong place would
    // give its neighbours each other's amounts.
    for (const int value : {ACCOUNT_GOLD, ACCOUNT_JEWEL, ACCOUNT_BATTLE_COIN, ACCOUNT_WORLD_BOSS_COIN,
                            ACCOUNT_GUILD_COIN, ACCOUNT_MATERIAL1, ACCOUNT_MATERIAL2, ACCOUNT_MILEAGE}) {
        set(value, packet.Get<int32_t>());
    }
    set(ACCOUNT_LEVEL, packet.Get<uint8_t>());
    set(ACCOUNT_EXP, packet.Get<int32_t>());
}

void UserDataManagerBase::loadShops(BInPacket& packet) {
    for (const int chest : {TIMER_UNIT_CHEST, TIMER_GEAR_CHEST}) {
        timers[chest] = readTime(packet);
        packet.Get<uint8_t>();
    }
    // Again the order of the message. Shops and their timers are found by kind, so it needn't
    // follow the enum.
    for (const eShopKind kind :
         {SHOP_SUPPLY, SHOP_JEWEL_EVENT, SHOP_BATTLE_COIN, SHOP_WORLD_BOSS, SHOP_GUILD}) {
        setShopInfo(packet, kind, true);
    }
}

void UserDataManagerBase::loadProgress(BInPacket& packet) {
    set(ACCOUNT_VIP_LEVEL, packet.Get<uint8_t>());
    set(ACCOUNT_VIP_EXP, packet.Get<int16_t>());
    set(ACCOUNT_FINISH_USED, packet.Get<uint8_t>());
    packet.Get<uint64_t>();

    // Stamina comes in two parts of which the sum is kept: 100 and 20 give 120.
    const int stamina = packet.Get<int16_t>();
    set(ACCOUNT_STAMINA, stamina + packet.Get<int16_t>());
    timers[TIMER_STAMINA] = readTime(packet);
    tutorials = packet.Get<uint32_t>();

    // Takes 17 bytes a chapter: one signed byte and two 64-bit masks or counts, so chapters has to
    // agree with the server.
    for (int i = 0; i < chapters; i++) {
        lastCleared[i] = packet.Get<int8_t>();
        stars[i].normal = packet.Get<uint64_t>();
        stars[i].elite = packet.Get<uint64_t>();
    }
    starRewards.normal = packet.Get<uint64_t>();
    starRewards.elite = packet.Get<uint64_t>();
    // A loop of its own, since this data follows the stars of all the chapters and the star
    // rewards.
    for (int i = 0; i < chapters; i++) setChapterDataForNet(packet, i);
    packet.Get<uint64_t>();
}

// Heroes wear gear, which is there before them.
void UserDataManagerBase::loadBelongings(BInPacket& packet) {
    const int stacks = packet.Get<uint8_t>();
    for (int i = 0; i < stacks; i++) setItemDataForInven(packet);
    set(ACCOUNT_GEAR_EXPANSIONS, packet.Get<uint8_t>());
    // This gear is already the player's, so false keeps it out of the lobby's list of rewards.
    setGearRewardForNet(packet, false);

    const int ownedHeroes = packet.Get<uint8_t>();
    for (int i = 0; i < ownedHeroes; i++) setHeroInfoForNet(packet);
    const int ownedUnits = packet.Get<uint8_t>();
    for (int i = 0; i < ownedUnits; i++) setUnitInfoForNet(packet);
    // Comes after the units because base units are looked up among them, and a record that isn't
    // found is skipped.
    setObjcetDataForNet(packet);
}

void UserDataManagerBase::loadDecks(BInPacket& packet) {
    // The world boss has two places, of which the second counts.
    for (NormalBattleInfo* deck : {&stageDeck, &heroBattle.deck, &worldBoss.deck, &bossDungeon.deck,
                                   &campDefenceDeck, &worldBoss.deck, &infinity.deck}) {
        // A deck carries no name in the message: its place in the list above decides where the
        // slots go.
        deck->setSlotInfoForNet(packet);
    }
}

void UserDataManagerBase::loadCampBattles(BInPacket& packet) {
    set(ACCOUNT_CAMP_TICKETS, campTicketsPerDay - packet.Get<uint8_t>());
    timers[TIMER_CAMP_BATTLE] = readTime(packet);
    campBattle.credited = packet.Get<uint8_t>();
    packet.Get<uint8_t>();
    // The texts aren't kept, but their number varies, so they have to be read one by one.
    const int texts = packet.Get<uint8_t>();
    for (int i = 0; i < texts; i++) packet.GetString();
    packet.GetString();

    for (PlayerInfo*& tower : stageDeck.towers) {
        // A uid of 0 marks an empty tower place; its eight bytes are there all the same.
        const auto uid = packet.Get<uint64_t>();
        tower = uid ? findUnitID(uid, KIND_BASE_UNIT) : nullptr;
    }
    stageDeck.checkChangeSlotTower();  // the server knows this choice

    const int attacks = packet.Get<uint8_t>();
    for (int i = 0; i < attacks; i++) campBattle.setHistoryForNet(packet);
}

void UserDataManagerBase::loadQuests(BInPacket& packet) {
    timers[TIMER_DAILY_QUEST] = readTime(packet);
    // One bit a reward. Bits 0 and 1 are the two supplies that setPushSupply() asks about.
    dailyRewardsTaken = packet.Get<uint32_t>();
    for (QuestInfo& quest : dailyQuests) quest.progress = packet.Get<uint8_t>();
    countTakenRewards();

    const KSExcel table("main_quest");
    for (size_t i = 0; i < mainQuestChains; i++) {
        // Read before the check below, so that a chain without a place in mainQuests still uses up
        // its byte.
        const int step = packet.Get<int8_t>();
        // An unchanged step keeps its quest data and saves the search in the table.
        if (i >= mainQuests.size() || mainQuests[i].step == step) continue;
        mainQuests[i].step = step;
        setMainQuestData(table, mainQuests[i]);
    }

    // Fills the first 23 histories; the later ones aren't in the message and keep what they had.
    for (int i = 0; i < countersFromServer; i++) histories[i] = packet.Get<int32_t>();
    guildSkillCount = packet.Get<int16_t>();
    guildMissionCount = packet.Get<int32_t>();
}

// Of each mode the day of the last entry, and how many there were on it.
void UserDataManagerBase::loadDailyPlay(BInPacket& packet) {
    // The slots whose names end in LEFT hold the entries used from here until setEntriesLeft()
    // turns them round.
    timers[TIMER_HERO_BATTLE] = readTime(packet);
    set(ACCOUNT_HERO_BATTLE_LEFT, packet.Get<uint8_t>());
    timers[TIMER_DAILY_COUNT] = readTime(packet);
    set(ACCOUNT_DAILY_COUNT, packet.Get<uint8_t>());
    timers[TIMER_WORLD_BOSS] = readTime(packet);
    set(ACCOUNT_WORLD_BOSS_LEFT, packet.Get<uint8_t>());
    timers[TIMER_BOSS_DUNGEON] = readTime(packet);
    set(ACCOUNT_BOSS_DUNGEON_LEFT, packet.Get<uint8_t>());
    set(ACCOUNT_BOSS_DUNGEON_VALUE, packet.Get<uint8_t>());

    timers[TIMER_ATTENDANCE_DAY] = readTime(packet);
    attendance.daysAttended = packet.Get<uint8_t>();
    timers[TIMER_ATTENDANCE] = readTime(packet);

    timers[TIMER_WARIGARI] = readTime(packet);
    set(ACCOUNT_WARIGARI_LEFT, packet.Get<uint8_t>());
    set(ACCOUNT_WARIGARI_STAGE, packet.Get<uint8_t>());
}

void UserDataManagerBase::loadEvents(BInPacket& packet) {
    const int used = readCount(packet, userEventBytes);
    for (int i = 0; i < used; i++) userEvents.emplace_back(packet);

    // Emptied first, because for a player without a ticket the value and the time aren't in the
    // message and old ones would stay.
    monthlyTicket = {};
    monthlyTicket.owned = packet.Get<bool>();
    if (monthlyTicket.owned) {
        monthlyTicket.value = packet.Get<uint8_t>();
        monthlyTicket.time = readTime(packet);
    }

    loadRewardEvent(packet, 0, EVENT_CHAPTER_CLEAR);
    loadRewardEvent(packet, 1, EVENT_LEVEL_UP);

    roulette = {};
    if (packet.Get<bool>()) roulette.load(packet);
}

// What the event offers stands in a table; the message has what the player took.
void UserDataManagerBase::loadRewardEvent(BInPacket& packet, int id, eEventTrigger type) {
    // Takes three bytes of the packet. The type set below later decides which store product
    // initEventShopIapInfo() attaches, and the id is what findRewardEvent() searches for.
    auto event = std::make_unique<RewardEventInfo>();
    const bool isLevelUp = type == EVENT_LEVEL_UP;
    event->load(isLevelUp ? "levelup_reward" : "chapter_clear_reward");
    event->id = id;
    event->type = type;
    event->animationId = isLevelUp ? 23 : 24;
    event->buttonId = isLevelUp ? 2 : 3;
    event->active = 1;
    event->display = listedEvent;
    event->normalClaimed = packet.Get<uint8_t>();
    event->specialClaimed = packet.Get<uint8_t>();
    event->specialBought = packet.Get<bool>();
    // From here events owns it, and the find methods lend out plain pointers.
    events.push_back(std::move(event));
}

void UserDataManagerBase::loadGuildAndGuide(BInPacket& packet) {
    guildPresentCount = packet.Get<uint8_t>();
    infinity.levelIndex = packet.Get<uint8_t>();
    infinity.hpShare = packet.Get<uint8_t>();
    // Read for its eight bytes alone.
    readTime(packet);

    guild.id = packet.Get<uint64_t>();
    timers[TIMER_GUILD_ACTION] = readTime(packet);
    set(ACCOUNT_INVASIONS_LEFT, packet.Get<uint8_t>());
    timers[TIMER_INVASION] = readTime(packet);

    const int bits = packet.Get<uint8_t>();
    for (int i = 0; i < bits; i++) {
        // The id gets its own variable because it stands before the bits in the message;
        // findClaimedBits() searches by it later.
        const auto eventId = packet.Get<int32_t>();
        claimedBits.push_back({eventId, packet.Get<uint32_t>()});
    }
    guideQuestIndex = packet.Get<uint8_t>();
    guideQuestPending = packet.Get<bool>();
    setGuideQuest();
}

void UserDataManagerBase::loadPushSwitches(BInPacket& packet) {
    const auto bits = packet.Get<uint32_t>();
    // The shift comes before the mask: a value of 5 switches on numbers 0 and 2 and leaves 1 off.
    for (int i = 0; i < PUSH_SWITCHES; i++) pushSwitches[i] = bits >> i & 1;

    const int off = packet.Get<uint8_t>();
    for (int i = 0; i < off; i++) {
        pushEvents.push_back({packet.Get<int32_t>(), false});
        // Entries of the first list carry eight more bytes, those of the second don't.
        packet.Get<uint64_t>();
    }
    const int on = packet.Get<uint8_t>();
    for (int i = 0; i < on; i++) {
        const auto id = packet.Get<int32_t>();
        // Switches off earlier entries with this id before the new one is added, so at most one
        // entry of an id is on. An id that stands in both lists has two entries, the later one on.
        for (PushEventInfo& event : pushEvents) event.on = event.on && event.id != id;
        pushEvents.push_back({id, true});
    }
}

void UserDataManagerBase::loadSession(BInPacket& packet) {
    sessionKey = packet.GetString();
    packet.GetString();

    // The old difference between the clocks goes first, so that the new one is taken from the
    // device's own time.
    app::RelTime.reset();
    const _FILETIME serverTime = readTime(packet);
    app::SetRelTime(serverTime, app::FTGetNow());

    const eMarket market = NetworkManager::Instance()->market;
    const bool hasCouponSwitch = market == MARKET_GAMECENTER || market == MARKET_OTHER;
    // The byte is in the message for these two markets alone. For others the left side is already
    // true, so nothing is read and the coupon entry is shown.
    couponEntry = !hasCouponSwitch || packet.Get<bool>();
}

// ---- After the message ----

void UserDataManagerBase::applyServerTime() {
    // Repeats or completes what the block readers did before the clock was set. The zeroed counts
    // have to come before setEntriesLeft().
    setRemainTime(TIMER_DAILY_CHARGES);
    setRemainTime(TIMER_INFINITY);
    initAttendance();
    for (int kind = 0; kind < SHOPS; kind++) {
        // setShopInfo() already opened these while reading, but with the clock as it was then.
        if (!shops[kind].items.empty()) setEventShopOpen(kind, true);
    }
    for (CampMissionInfo& mission : campMissions) {
        // An idle mission has no end time to judge by; the others are judged again now that the
        // time is right.
        if (mission.state != CAMP_MISSION_IDLE) mission.state = stateOf(mission);
    }
    // The server leaves those of former days to the client.
    if (getRemainTime(TIMER_HERO_BATTLE) < 0) set(ACCOUNT_HERO_BATTLE_LEFT, 0);
    // This one isn't turned round later: it stays a count of what was used.
    if (getRemainTime(TIMER_DAILY_COUNT) < 0) set(ACCOUNT_DAILY_COUNT, 0);
    if (getRemainTime(TIMER_WARIGARI) < 0) set(ACCOUNT_WARIGARI_LEFT, 0);
}

// The message has the entries used today.
void UserDataManagerBase::setEntriesLeft() {
    constexpr std::pair<int, int> entries[] = {{ACCOUNT_HERO_BATTLE_LEFT, ACCOUNT_HERO_BATTLE_MAX},
                                               {ACCOUNT_WORLD_BOSS_LEFT, ACCOUNT_WORLD_BOSS_MAX},
                                               {ACCOUNT_WARIGARI_LEFT, ACCOUNT_WARIGARI_MAX},
                                               {ACCOUNT_BOSS_DUNGEON_LEFT, ACCOUNT_BOSS_DUNGEON_MAX},
                                               {ACCOUNT_INVASIONS_LEFT, ACCOUNT_INVASIONS_MAX}};
    // Works in place, so it may run once a load: a maximum of 5 with 2 used gives 3, and a second
    // run would make that 2.
    for (const auto& [left, most] : entries) set(left, get(most) - get(left));
}

// ---- Blocks that other messages have too ----

void UserDataManagerBase::setMailInfo(BInPacket& packet) {
    setMails(packet);
    // A second list of four-byte values follows the mails. It isn't kept: a count of 3 skips 12
    // bytes.
    skip(packet, 4 * readCount(packet, 4));
}

void UserDataManagerBase::setMails(BInPacket& packet) {
    mails.clear();
    // Stops at the end of the packet even if the count promises more; a negative count gives an
    // empty list.
    for (int left = packet.Get<int16_t>(); left > 0 && packet.remaining() > 0; left--)
        mails.push_back(std::make_unique<MailInfo>(packet));
}

void UserDataManagerBase::addMail(BInPacket& packet) {
    // Read whole before the search for a duplicate, so the packet stands after the mail even when
    // it is dropped. A duplicate doesn't light the badge either.
    auto mail = std::make_unique<MailInfo>(packet);
    if (std::ranges::find(mails, mail->id, &MailInfo::id) != mails.end()) return;

    mails.push_back(std::move(mail));
    badges.mail = true;
}

PlayerInfo* UserDataManagerBase::setHeroInfoForNet(BInPacket& packet) {
    const auto uid = packet.Get<uint64_t>();
    const auto code = packet.Get<int32_t>();
    PlayerInfo* const hero = findHero(code);
    if (hero) {
        hero->setHeroInfoForNet(packet, uid, code);
    } else {
        // A hero that the client doesn't know is passed over by its fixed size, which keeps the
        // next record in place; the caller gets null.
        skip(packet, heroBytes);
    }
    return hero;
}

PlayerInfo* UserDataManagerBase::setUnitInfoForNet(BInPacket& packet) {
    const auto uid = packet.Get<uint64_t>();
    const auto code = packet.Get<int32_t>();
    PlayerInfo* unit = findUnit(code);
    // Unlike a hero, a missing unit gets a new record.
    if (!unit) unit = addUnit(code, false);
    unit->setUnitInfoForNet(packet, uid, code);
    unit->isNew = false;
    return unit;
}

void UserDataManagerBase::setObjcetDataForNet(BInPacket& packet) {
    const int count = packet.Get<uint8_t>();
    for (int i = 0; i < count; i++) {
        const auto uid = packet.Get<uint64_t>();
        const auto code = packet.Get<int32_t>();
        // The message doesn't name the kind; it follows from the code.
        const int kind = DesignTables::getDataKind(code);
        if (PlayerInfo* const record = findBaseObject(code, kind)) {
            record->setPlayerInfoForNet(packet, uid, code, kind);
        } else {
            skip(packet, baseObjectBytes);
        }
    }
}

// A vehicle has no record until the server sends it.
PlayerInfo* UserDataManagerBase::findBaseObject(int code, int kind) {
    switch (kind) {
        case KIND_BASE_BUILDING: return findBase(code);
        case KIND_BASE_UNIT: return findUnit(code);
        case KIND_GOLD_STORAGE: return findGoldStorge(code);
        // The one kind that goes on below, where a record may have to be made.
        case KIND_VEHICLE: break;
        default: return nullptr;
    }
    if (PlayerInfo* const vehicle = findVehicle(code)) return vehicle;
    // The vehicles have a fixed number of places. When they are full the caller gets null and
    // skips the record.
    if (vehicleCount == static_cast<int>(vehicles.size())) return nullptr;
    // Hands out the next free place and counts it: with two in use, vehicles[2] is given and the
    // count becomes 3. The caller writes the code into it.
    return &vehicles[vehicleCount++];
}

void UserDataManagerBase::loadCampMissionForNet(BInPacket& packet) {
    const CampMissionTables tables;
    for (CampMissionInfo& mission : campMissions) {
        mission.id = mission.number;
        mission.stepCount = packet.Get<uint8_t>();
        mission.progress = packet.Get<uint8_t>();
        mission.init(tables, true);
    }

    const int running = packet.Get<uint8_t>();
    for (int i = 0; i < running; i++) {
        // The message counts missions from 0 and the ids here from 1, so 0 means id 1.
        const int id = packet.Get<int16_t>() + 1;
        const auto found = std::ranges::find(campMissions, id, &CampMissionInfo::id);
        CampMissionInfo* const mission = found == campMissions.end() ? nullptr : &*found;
        // An unknown mission is logged, yet its members and end time are still read below to reach
        // the next one.
        if (!mission)
            platform::logAssertion("Classes/Game/UserDataManager", "loadCampMissionForNet", __LINE__);

        for (int slot = 0; slot < campMissionMembers; slot++) {
            PlayerInfo* const member = readMember(packet);
            if (!mission || !member) continue;
            // Points to the player's own hero or unit record; the mission doesn't own it.
            mission->slots[slot].member = member;
            member->onCampMission = true;
        }
        const _FILETIME endTime = readTime(packet);
        if (!mission) continue;
        mission->endTime = endTime;
        mission->state = stateOf(*mission);
    }
}

PlayerInfo* UserDataManagerBase::readMember(BInPacket& packet) {
    const auto uid = packet.Get<uint64_t>();
    // An empty place is the uid alone, without the byte that tells hero from unit: 8 bytes instead
    // of 9.
    if (uid == 0) return nullptr;
    return packet.Get<bool>() ? findHeroID(uid) : findUnitID(uid, KIND_UNIT);
}

void UserDataManagerBase::setShopInfo(BInPacket& packet, eShopKind kind, bool withExtra) {
    // Indexed by kind, so it has to keep the order of eShopKind.
    constexpr eTimer listTimes[SHOPS] = {TIMER_SUPPLY_SHOP, TIMER_BATTLE_COIN_SHOP, TIMER_WORLD_BOSS_SHOP,
                                         TIMER_JEWEL_EVENT_SHOP, TIMER_GUILD_SHOP};
    Shop& shop = shops[kind];
    timers[listTimes[kind]] = readTime(packet);
    // One more byte, present for the supply shop when the caller's message carries it.
    if (kind == SHOP_SUPPLY && withExtra) shop.extra = packet.Get<uint8_t>();

    const int count = packet.Get<uint8_t>();
    // An empty list doesn't close the shop here; it leaves the state as it was.
    if (count > 0) setEventShopOpen(kind, true);
    shop.items.clear();
    for (int i = 0; i < count; i++) {
        CHEST_INFO item;
        item.code = packet.Get<int32_t>();
        item.amount = packet.Get<uint16_t>();
        item.currency = firstCurrency + packet.Get<uint8_t>();
        item.price = packet.Get<int32_t>();
        item.onSale = !packet.Get<bool>();
        // Items past the twentieth are read and dropped: of 25, the last five go.
        if (i < mostShopItems) shop.items.push_back(item);
    }
}

void UserDataManagerBase::addItemForNet(BInPacket& packet) {
    // Code and uid are read into variables first, because C++ doesn't fix the order in which
    // arguments are evaluated and the amount comes last in the message.
    const auto code = packet.Get<int32_t>();
    const auto uid = packet.Get<uint64_t>();
    addItem(code, packet.Get<int32_t>(), uid);
}

void UserDataManagerBase::setGearRewardForNet(BInPacket& packet, bool asReward) {
    const int count = packet.Get<uint8_t>();
    for (int i = 0; i < count; i++) {
        const ItemInfo* const item = addGearItem(std::make_unique<ItemInfo>(packet));
        // Gear is listed piece by piece, each with amount 1 and its own uid, not as a stack.
        if (asReward) LobbyManager::Instance()->addReward(item->get(GEAR_ID), 1, item->uid);
    }
}
