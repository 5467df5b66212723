/*
 * Applies a single buff to a set of stats by way of tables that link a buff type to a stat and its
 * base. Shares replace the stat by a part of its base, while critical power and resistances add to
 * it. The base stats are only read and must be filled before; where one is 0, the stat is left
 * alone.
 */
#include "Classes/Game/Data/PassiveSkillStat.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "Classes/Game/Data/BuffInfo.h"
#include "Classes/Game/Data/PlayerInfo.h"

namespace {

constexpr int unchanged = 10000;  // a buff's value that changes nothing

struct Change {
    int type;
    int slot;
    int base;
};

// BUFF_ATT stands here twice so that the least attack moves with the attack, which is why the loop
// doesn't stop at its first match.
constexpr Change shares[] = {
    {BUFF_MAXHP, PLAYER_MAXHP, PLAYER_MAXHP_BASE},
    {BUFF_ATT, PLAYER_ATT, PLAYER_ATT_BASE},
    {BUFF_ATT, PLAYER_MIN_ATT, PLAYER_MIN_ATT_BASE},
    {BUFF_DEF, PLAYER_DEF, PLAYER_DEF_BASE},
    {BUFF_CRI, PLAYER_CRI, PLAYER_CRI_BASE},
    {BUFF_DODGE, PLAYER_DODGE, PLAYER_DODGE_BASE},
    {BUFF_SPEED, PLAYER_ATT_SPEED, PLAYER_ATT_SPEED_BASE},
    {BUFF_MV_SPEED, PLAYER_MOVE_SPEED, PLAYER_MOVE_SPEED_BASE},
};

constexpr Change resistances[] = {
    {BUFF_RES_MELEE_ATTACK, PLAYER_RES_MELEE, PLAYER_RES_MELEE_BASE},
    {BUFF_RES_RANGE_ATTACK, PLAYER_RES_RANGE, PLAYER_RES_RANGE_BASE},
    {BUFF_RES_MAGIC_ATTACK, PLAYER_RES_MAGIC, PLAYER_RES_MAGIC_BASE},
    {BUFF_RES_STUN, PLAYER_RES_STUN, PLAYER_RES_STUN_BASE},
    {BUFF_RES_CONFUSE, PLAYER_RES_CONFUSE, PLAYER_RES_CONFUSE_BASE},
    {BUFF_RES_FREEZE, PLAYER_RES_FREEZE, PLAYER_RES_FREEZE_BASE},
};

int cut(int64_t value) {
    using Limits = std::numeric_limits<int>;
    return static_cast<int>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
}

// The base as often as the value holds it whole: a raise to less than twice the base
// is forgotten.
int64_t wholeBases(int value, int64_t base) { return base * std::max<int64_t>(value / base, 1); }

}  // namespace

void calPassiveSkillStat(const BuffInfo& buff, Stat& stats) {
    const int value = buff.get(BUFF_STAT_VALUE);
    int type = buff.get(BUFF_STAT_TYPE);
    if (type >= BUFF_MELEE_ATT && type <= BUFF_MAGIC_ATT) {
        // A buff for one way of attacking does nothing for a unit that attacks in another, and
        // otherwise works as a plain attack buff.
        if (type - BUFF_MELEE_ATT != stats.get(PLAYER_ATT_TYPE)) return;
        type = BUFF_ATT;
    }

    for (const Change& change : shares) {
        const int64_t base = stats.get(change.base);
        if (change.type != type || base == 0) continue;
        // With a base of 100 and a value of 12000, a stat of 130 becomes 120, and one of 250
        // becomes 240.
        const int result = cut(wholeBases(stats.get(change.slot), base) * value / 10000);
        stats.set(change.slot, result);
        // The current life follows the new maximum, so the buff also fills it up.
        if (type == BUFF_MAXHP) stats.set(PLAYER_HP, result);
    }
    if (type == BUFF_ATT) stats.set(PLAYER_ATT_SPREAD, stats.get(PLAYER_ATT) - stats.get(PLAYER_MIN_ATT));

    // Here the value is what comes on top.
    const int64_t power = stats.get(PLAYER_CRIPOW_BASE);
    if (type == BUFF_CRIPOW && power != 0) {
        // A value of 2000 adds a fifth of the base: 15000 becomes 18000.
        const int64_t raised = wholeBases(stats.get(PLAYER_CRIPOW), power) + power * value / 10000;
        stats.set(PLAYER_CRIPOW, cut(raised));
    }

    for (const Change& change : resistances) {
        if (change.type != type || stats.get(change.base) == 0) continue;
        // Starts from the current stat, so several buffs add up: 500 with a value of 10300 gives
        // 800. A value below 10000 lowers it, at most to 0.
        const int64_t sum = int64_t{stats.get(change.slot)} + value - unchanged;
        stats.set(change.slot, cut(std::max<int64_t>(sum, 0)));
    }
}
