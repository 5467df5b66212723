#pragma once

#include <string>
#include <string_view>

#include "Classes/Game/Data/Stat.h"

enum eBuffStat {
    BUFF_STAT_TYPE = 0,
    BUFF_STAT_SOURCE_KIND = 1,  // eDataKind
    BUFF_STAT_LEVEL = 2,
    BUFF_STAT_SOURCE_ID = 3,
    BUFF_STAT_TARGET = 4,    // eBuffTarget
    BUFF_STAT_VALUE = 5,     // per 10000, 10000 changes nothing; heals: the amount
    BUFF_STAT_DURATION = 6,  // ms, -1 for ever
    BUFF_STAT_ICON = 7,
    BUFF_STAT_CHANCE = 8,  // per 10000
    BUFF_STATS = 9,
};

enum eBuffTarget { BUFF_TARGET_SELF = 0, BUFF_TARGET_OWN_SIDE = 1, BUFF_TARGET_OTHER_SIDE = 2 };

enum eBuffType {
    BUFF_NONE = -1,
    BUFF_MAXHP = 0,
    BUFF_ATT = 1,
    BUFF_MELEE_ATT = 2,
    BUFF_RANGE_ATT = 3,
    BUFF_MAGIC_ATT = 4,
    BUFF_DEF = 5,
    BUFF_CRI = 6,
    BUFF_CRIPOW = 7,
    BUFF_DODGE = 8,
    BUFF_SPEED = 9,
    BUFF_DAMAGE = 10,
    BUFF_STUN = 11,
    BUFF_RES_ALL_ATTACK = 12,
    BUFF_RES_MELEE_ATTACK = 13,
    BUFF_RES_RANGE_ATTACK = 14,
    BUFF_RES_MAGIC_ATTACK = 15,
    BUFF_DAMAGE_REFLECT = 16,
    BUFF_HP_ABSORB = 17,
    BUFF_DEATH = 18,
    BUFF_CLON = 19,
    BUFF_HEAL = 20,
    BUFF_GOLD = 21,
    BUFF_COOL = 22,
    BUFF_A_SHIELD = 24,
    BUFF_P_SHIELD = 25,
    BUFF_R_SHIELD = 26,
    BUFF_M_SHIELD = 27,
    BUFF_INVISIBLE = 28,
    BUFF_FLAME = 29,
    BUFF_POISON = 30,
    BUFF_ICE = 31,
    BUFF_ICE_SLOW = 32,
    BUFF_CONFUSE = 33,
    BUFF_BOMB = 34,
    BUFF_RES_STUN = 35,
    BUFF_RES_CONFUSE = 36,
    BUFF_RES_FREEZE = 37,
    BUFF_DE_COOLTIME = 38,
    BUFF_HP_DEF = 39,
    BUFF_HP_ATT = 40,
    BUFF_HP_CRI = 41,
    BUFF_REBIRTH = 42,
    BUFF_DEAD_CRI = 43,
    BUFF_DEAD_ATT = 44,
    BUFF_DEAD_DEF = 45,
    BUFF_DEAD_HEAL = 46,
    BUFF_ATT_DEF = 47,
    BUFF_ATT_ATT = 48,
    BUFF_ATT_SPD = 49,
    BUFF_ATT_FREEZE = 50,
    BUFF_ATT_POISON = 51,
    BUFF_ATT_FLAME = 52,
    BUFF_ATT_STUN = 53,
    BUFF_ATT_CONFUSE = 54,
    BUFF_I_ATT = 55,  // I: flat values, not per 10000
    BUFF_I_DEF = 56,
    BUFF_I_DAMAGE = 57,
    BUFF_D_HEAL = 58,
    BUFF_HEAL2 = 59,
    BUFF_MV_SPEED = 60,
    BUFF_TYPES = 61,
};

// What a skill, a piece of gear or a card does to a unit: one of its values changes,
// or it burns, sleeps, heals. The text of the base is its name.
class BuffInfo : public Stat {
public:
    static constexpr int noChange = 10000;  // a value as it was

    BuffInfo();

    // Fills it from its source's row; index is its place among the buffs there. The
    // source sets the duration of an active or object skill's buff itself.
    void calBaseStat(int index);
    void setIcon();
    int getPanaltyIcon() const;
    std::string getDesc() const;

private:
    void readSource(int index);
    std::string getStatDesc() const;
};

// The tables name buffs by keyword. BUFF_NONE for "" and "NONE".
int setBuffType(std::string_view keyword);
std::string_view getBuffTypeStr(int type);
// A gear option's value as the player reads it.
std::string getBuffTypeDesc(int type, int value);
