/*
 * Keeps the record of a hero or unit: its copies, skills, experience and its uses in the camp and
 * infinity battles. doAddLevelUpExp() changes level and stats at once, while procExpGauge() lets
 * the shown gauge catch up frame by frame from the old values. The counters of uses have no timer;
 * the checks set them back when they find the last use in an earlier day or period.
 */
#include "Classes/Game/Data/PlayerInfo.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "app/GameCanvas.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr uint64_t periodSeconds = 8 * 60 * 60;
constexpr uint64_t daySeconds = 24 * 60 * 60;

_FILETIME today() { return app::FTDefaultDayTime(app::FTGetNow()); }

uint64_t secondsOfDay(_FILETIME time) {
    // The difference is unsigned, so a time before today would wrap to a huge number.
    // isInfinityPeriodOver() returns early for those.
    return (app::FT2ULL(time) - app::FT2ULL(today())) / app::ticksPerSecond;
}

// The infinity battle's day has three periods.
bool isInfinityPeriodOver(_FILETIME lastUse) {
    if (app::CompareFileTime(lastUse, today()) < 0) return true;

    const uint64_t used = secondsOfDay(lastUse);
    // A last use 9 hours into the day falls into the second period, which ends after 16 hours, or
    // 57600 seconds. One dated past today gets 0 as its end.
    const uint64_t periodEnd = used < daySeconds ? (used / periodSeconds + 1) * periodSeconds : 0;
    return secondsOfDay(app::FTGetNow()) > periodEnd;
}

}  // namespace

PlayerInfo::PlayerInfo() {
    setStat(PLAYER_STATS);
    set(PLAYER_ID, -1);
    set(PLAYER_LEVEL, 1);
    set(PLAYER_EVOLUTION, 1);
}

void PlayerInfo::paste(const PlayerInfo& other) {
    static_cast<Stat&>(*this) = other;
    // The copy points to the same pieces of gear.
    gear = other.gear;
    for (size_t i = 0; i < skills.size(); ++i) {
        skills[i].paste(other.skills[i]);
        // A copied skill would still point to the other record. One without an owner stays
        // without.
        if (skills[i].owner) skills[i].owner = this;
    }
    calBaseStat(1);
}

std::span<const PlayerInfo::SkillPlace> PlayerInfo::skillPlaces(int kind) {
    static constexpr SkillPlace heroSkills[] = {
        {0, 22, KIND_ACTIVE_SKILL},  {1, 23, KIND_ACTIVE_SKILL},  {2, 24, KIND_ACTIVE_SKILL},
        {3, 25, KIND_PASSIVE_SKILL}, {4, 26, KIND_PASSIVE_SKILL}, {5, 27, KIND_PASSIVE_SKILL},
    };
    // Units have no skills 2 and 5, so passive skills start at 3 for both kinds.
    static constexpr SkillPlace unitSkills[] = {
        {0, 28, KIND_ACTIVE_SKILL},
        {1, 29, KIND_ACTIVE_SKILL},
        {3, 30, KIND_PASSIVE_SKILL},
        {4, 31, KIND_PASSIVE_SKILL},
    };
    if (kind == KIND_HERO) return heroSkills;
    if (kind == KIND_UNIT) return unitSkills;
    return {};
}

void PlayerInfo::initSkill() {
    for (const SkillPlace& place : skillPlaces(get(PLAYER_KIND))) setSkill(place, 1);
}

void PlayerInfo::setSkill(const SkillPlace& place, int level) {
    const int id = DesignTables::getData(get(PLAYER_ID), place.column);
    skills[place.skill].set(id, place.skillClass, this, level);
}

int PlayerInfo::getPower() const { return get(PLAYER_ATT) + get(PLAYER_DEF) + get(PLAYER_MAXHP) / 5; }

int PlayerInfo::getNextLevelTotalPower() const {
    // Works on a copy, so this record keeps its level and stats.
    PlayerInfo next;
    next.paste(*this);
    next.add(PLAYER_LEVEL, 1);
    next.calBaseStat(1);
    return next.getPower();
}

// Level 1 takes 6, level 3 takes 7 * 4 + 6 = 34.
int PlayerInfo::getTotalExp(int level) { return level <= 0 ? 0 : 7 * (level - 1) * (level - 1) + 6; }

int PlayerInfo::getExp() {
    levelSpan = getTotalExp(get(PLAYER_LEVEL));
    levelExp = get(PLAYER_EXP);
    return levelExp;
}

int PlayerInfo::doAddLevelUpExp(int amount) {
    gaugeLevelUp = false;
    if (amount <= 0 || isLevelUpLimit()) return 0;

    const int oldLevel = get(PLAYER_LEVEL);
    // No hero or unit rises above the account's level; on reaching it, the experience left over is
    // dropped.
    const int highestLevel = UserDataManager::Instance()->get(ACCOUNT_LEVEL);
    // Must run before the level and experience change, since the gauge starts from the old ones.
    startExpGauge();

    int level = oldLevel;
    // From an empty level 1, an amount of 20 pays 6 and 13 and ends at level 3 with 1 left.
    int64_t exp = int64_t{get(PLAYER_EXP)} + amount;
    while (level < highestLevel && exp >= getTotalExp(level)) exp -= getTotalExp(level++);
    set(PLAYER_LEVEL, level);
    set(PLAYER_EXP, level < highestLevel ? static_cast<int>(exp) : 0);

    calBaseStat(1);
    UserDataManager::Instance()->checkUpgrade();
    return level - oldLevel;
}

void PlayerInfo::procExpGauge() {
    const float frameTime = KSGraphics::Instance()->frameTime;
    if (gaugeLevel >= get(PLAYER_LEVEL)) {
        // Closes a part of the gap each frame. The cap keeps a frame longer than a second from
        // overshooting.
        gaugeValue += (levelExp - gaugeValue) * std::min(frameTime, 1.0f);
        return;
    }

    // A whole level takes a second.
    gaugeValue += gaugeSpan * frameTime;
    if (gaugeValue < gaugeSpan) return;

    gaugeValue = 0;
    gaugeLevelUp = true;
    // Levels passed on the way keep the span of the first one. Only on arrival does the gauge take
    // the real span and experience, as getExp() last stored them.
    if (++gaugeLevel < get(PLAYER_LEVEL)) return;
    gaugeSpan = static_cast<float>(levelSpan);
    gaugeValue = static_cast<float>(levelExp);
}

void PlayerInfo::startExpGauge() {
    gaugeLevel = get(PLAYER_LEVEL);
    gaugeSpan = static_cast<float>(getTotalExp(gaugeLevel));
    gaugeValue = static_cast<float>(get(PLAYER_EXP));
}

bool PlayerInfo::checkUseCampBattle() {
    const int sinceDayStart = app::CompareFileTime(campLastUse, today());
    // Others than heroes get one use a day, so the time alone decides and campUses doesn't matter.
    if (get(PLAYER_KIND) != KIND_HERO) return sinceDayStart <= 0;

    // The check itself starts the new day's count, so it isn't a mere query.
    if (sinceDayStart < 0) campUses = 0;
    return campUses != heroUses;
}

bool PlayerInfo::checkUseInfinityBattle() {
    if (get(PLAYER_OWNED) == 0) return false;

    if (isInfinityPeriodOver(infinityLastUse)) {
        infinityUses = 0;
        return true;
    }
    // Within the period of the last use only heroes may go again, until they reach heroUses.
    return get(PLAYER_KIND) == KIND_HERO && infinityUses != heroUses;
}

void PlayerInfo::playEffect() const {
    const int voice = get(PLAYER_VOICE);
    if (voice <= 0) return;

    const bool inBattle = GameCanvas::Instance()->isInBattle();
    // Voice 12 plays "12.mp3" in battle and "12_1.mp3" elsewhere.
    KSSound::Instance()->playEffect(std::to_string(voice) + (inBattle ? ".mp3" : "_1.mp3"));
}
