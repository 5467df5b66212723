#include "Classes/Game/Account/UserDataManagerBase.h"

namespace {

constexpr int hour = 3600;
constexpr int day = 24 * hour;
constexpr int dailyEntries = 3;

// How the seconds left of a timer are counted.
enum class Rule {
    None,
    OncePer,    // used today: to the end of this part of the day, else -1
    Since,      // so long after its stamp
    Stamina,    // the same, with the account's own length
    EndOfPart,  // of the day, whatever the stamp
    TimeOfDay,  // the next one, whatever the stamp
    IntoDay,    // the stamp's own place in the day
};

struct TimerRule {
    Rule rule = Rule::None;
    int seconds = 0;
};

constexpr auto timerRules = [] {
    std::array<TimerRule, TIMERS> rules{};
    rules[TIMER_UNIT_CHEST] = {Rule::OncePer, day / 2};
    rules[TIMER_GEAR_CHEST] = {Rule::OncePer, day / 2};
    rules[TIMER_STAMINA] = {Rule::Stamina};
    rules[TIMER_SUPPLY_SHOP] = {Rule::Since, hour / 2};
    rules[TIMER_BATTLE_COIN_SHOP] = {Rule::Since, 6 * hour};
    rules[TIMER_WORLD_BOSS_SHOP] = {Rule::Since, 6 * hour};
    rules[TIMER_JEWEL_EVENT_SHOP] = {Rule::Since, hour / 2};
    rules[TIMER_DAILY_CHARGES] = {Rule::OncePer, day};
    rules[TIMER_HERO_BATTLE] = {Rule::OncePer, day};
    rules[TIMER_WORLD_BOSS] = {Rule::TimeOfDay, WorldBossBattleInfo::dayStart};
    rules[TIMER_BOSS_DUNGEON] = {Rule::OncePer, day};
    rules[TIMER_DAILY_COUNT] = {Rule::OncePer, day};
    rules[TIMER_ATTENDANCE] = {Rule::IntoDay};
    rules[TIMER_GOLD_HARVEST] = {Rule::Since, 6 * hour};
    rules[TIMER_DAILY_QUEST] = {Rule::OncePer, day};
    rules[TIMER_WARIGARI] = {Rule::OncePer, day};
    rules[TIMER_GUILD_ACTION] = {Rule::Since, day};
    rules[TIMER_INFINITY] = {Rule::EndOfPart, day / 3};
    rules[TIMER_GUILD_SHOP] = {Rule::Since, 6 * hour};
    rules[TIMER_CAMP_BATTLE] = {Rule::OncePer, day};
    rules[TIMER_GUILD_SUPPORT] = {Rule::OncePer, day};
    return rules;
}();

int64_t ticksBetween(_FILETIME from, _FILETIME to) {
    return static_cast<int64_t>(app::FileTimeSubtract2ULL(to, from));
}

int64_t secondsBetween(_FILETIME from, _FILETIME to) {
    return ticksBetween(from, to) / static_cast<int64_t>(app::ticksPerSecond);
}

bool isBefore(_FILETIME a, _FILETIME b) { return app::CompareFileTime(a, b) < 0; }

}  // namespace

_FILETIME UserDataManagerBase::getDefaultDayTime() const { return app::FTDefaultDayTime(app::FTGetNow()); }

int64_t UserDataManagerBase::getRemainTime(int timer) const {
    if (timer < 0 || timer >= TIMERS) return 0;

    const _FILETIME stamp = timers[timer];
    const _FILETIME now = app::FTGetNow();
    const _FILETIME dayStart = app::FTDefaultDayTime(now);
    const int64_t secondOfDay = secondsBetween(dayStart, now);
    const auto [rule, seconds] = timerRules[timer];
    switch (rule) {
        case Rule::None: return 0;
        case Rule::OncePer: return isBefore(stamp, dayStart) ? -1 : seconds - secondOfDay % seconds;
        case Rule::Since: return seconds - secondsBetween(stamp, now);
        case Rule::Stamina: return get(ACCOUNT_STAMINA_SECONDS) - secondsBetween(stamp, now);
        case Rule::EndOfPart: return seconds - secondOfDay % seconds;
        case Rule::TimeOfDay: return (seconds + day - secondOfDay) % day;
        case Rule::IntoDay: return secondsBetween(dayStart, stamp);
    }
    return 0;
}

void UserDataManagerBase::setRemainTime(int timer) { timers[timer] = app::FTGetNow(); }

int UserDataManagerBase::checkStaminaTime() const {
    if (get(ACCOUNT_STAMINA) >= get(ACCOUNT_MAX_STAMINA)) return 0;
    return static_cast<int>(getRemainTime(TIMER_STAMINA));
}

// The wait for the next point begins with the message that leaves some missing, be it by a cost or
// by a level that holds more.
void UserDataManagerBase::holdFullStamina() {
    if (get(ACCOUNT_STAMINA) >= get(ACCOUNT_MAX_STAMINA)) setRemainTime(TIMER_STAMINA);
}

// A point comes when it is due, and the next one a full period later. Only after a lost connection
// the points of a while come at once, and the server has gone on to wait for the next one.
void UserDataManagerBase::takeStamina(int stamina, bool afterLoss) {
    const int period = get(ACCOUNT_STAMINA_SECONDS);
    const int64_t points = int64_t{stamina} - get(ACCOUNT_STAMINA);
    const int64_t left = getRemainTime(TIMER_STAMINA) + points * period;
    set(ACCOUNT_STAMINA, stamina);

    const bool goesOn = afterLoss && left > 0 && left < period;
    timers[TIMER_STAMINA] = app::FTAddSec(app::FTGetNow(), goesOn ? static_cast<int>(left) - period : 0);
}

// Once in each half of the day.
bool UserDataManagerBase::canFreeChest(int chest) const {
    const _FILETIME now = app::FTGetNow();
    const _FILETIME dayStart = app::FTDefaultDayTime(now);
    const _FILETIME noon = app::FTAddHour(dayStart, 12);
    return isBefore(timers[chest == 0 ? TIMER_UNIT_CHEST : TIMER_GEAR_CHEST],
                    isBefore(now, noon) ? dayStart : noon);
}

bool UserDataManagerBase::canGetAttendanceReward() const {
    return attendance.daysAttended == 0 || isBefore(timers[TIMER_ATTENDANCE], getDefaultDayTime());
}

double UserDataManagerBase::getRemainUpgradeTime(const PlayerInfo* record) const {
    return static_cast<double>(ticksBetween(app::FTGetNow(), record->workEnd)) / app::ticksPerSecond;
}

void UserDataManagerBase::startNewDay() {
    checkResetChargeContentsTime();
    if (getRemainTime(TIMER_DAILY_QUEST) < 0) startDailyQuests(app::FTGetNow());
    if (guild.loadState == GUILD_LOADED && getRemainTime(TIMER_GUILD_SUPPORT) < 0) {
        setRemainTime(TIMER_GUILD_SUPPORT);
        if (guild.ownMember) guild.ownMember->supportsToday = 0;
    }
}

int64_t UserDataManagerBase::checkResetChargeContentsTime() {
    const int64_t remaining = getRemainTime(TIMER_DAILY_CHARGES);
    if (remaining < 1) {
        setRemainTime(TIMER_DAILY_CHARGES);
        doResetChargeContents();
        // Each of these takes the day's entries when it is first asked.
        for (const int mode : {CONTENT_HERO_BATTLE, CONTENT_BOSS_DUNGEON, CONTENT_WARIGARI})
            canBattleContents(mode);

        initAttendance();  // of what may be another month
        monthlyTicket.owned = monthlyTicket.owned && !monthlyTicket.isOver();
    }
    return remaining;
}

void UserDataManagerBase::doResetChargeContents() {
    for (int counter = 0; counter < 3; counter++) set(ACCOUNT_DAILY_CHARGES + counter, 0);
    set(ACCOUNT_WORLD_BOSS_LEFT, dailyEntries);
    set(ACCOUNT_HERO_BATTLE_LEFT, dailyEntries);
    set(ACCOUNT_FINISH_USED, 0);
    set(ACCOUNT_INVASIONS_LEFT, get(ACCOUNT_INVASIONS_MAX));

    for (auto* chapterSet : {&normalChapters, &eliteChapters}) {
        for (ChapterInfo& chapter : *chapterSet) {
            for (int stage = 0; stage < ChapterInfo::maxStages; stage++) {
                chapter.getSubChapter(stage)->set(STAGE_PLAYS, 0);
                chapter.getSubChapter(stage)->set(STAGE_RESETS, 0);
            }
        }
    }
    bossDungeon.canEditDeck = true;
}

bool UserDataManagerBase::MonthlyTicket::isOver() const {
    constexpr int days = 30;
    return !isBefore(app::FTGetNow(), app::FTAddDay(app::FTDefaultDayTime(time), days));
}

// The two shops with a short list close when its time is over.
void UserDataManagerBase::setEventShopOpen(int kind, bool open) {
    const bool over = (kind == SHOP_SUPPLY && getRemainTime(TIMER_SUPPLY_SHOP) < 0) ||
                      (kind == SHOP_JEWEL_EVENT && getRemainTime(TIMER_JEWEL_EVENT_SHOP) < 0);
    shops[kind].open = open && !over;
}
