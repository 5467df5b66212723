/*
 * Turns a row of the design tables into one buff and puts it into words for the player. The kind,
 * id and level of the source go into the stat slots first; calBaseStat then finds the type by its
 * keyword, reads the numbers and derives the name and the icon from them. getDesc works from those
 * slots and that name, so it comes last. The free functions translate between types and keywords
 * and write out the value of a gear option without needing a buff.
 */
#include "Classes/Game/Data/BuffInfo.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextFormat.h"
#include "platform/services/Log.h"

namespace {

// By type; 23 and 28 have none.
constexpr std::array<std::string_view, BUFF_TYPES> keywords = {
    "MAXHP",    "ATT",         "PATT",       "RATT",        "MATT",      "DEF",         "CRI",
    "CRIPOW",   "DODGE",       "SPEED",      "DAMAGE",      "STUN",      "RES_A",       "RES_P",
    "RES_R",    "RES_M",       "DMG_REF",    "HP_ABS",      "DEATH",     "CLON",        "HEAL",
    "GOLD",     "COOL",        "",           "A_SHIELD",    "P_SHIELD",  "R_SHIELD",    "M_SHIELD",
    "",         "FLAME",       "POISON",     "ICE",         "ICE_SLOW",  "CONFUSE",     "BOMB",
    "RES_STUN", "RES_CONFUSE", "RES_FREEZE", "DE_COOLTIME", "HP_DEF",    "HP_ATT",      "HP_CRI",
    "REBIRTH",  "DEAD_CRI",    "DEAD_ATT",   "DEAD_DEF",    "DEAD_HEAL", "ATT_DEF",     "ATT_ATT",
    "ATT_SPD",  "ATT_FREEZE",  "ATT_POISON", "ATT_FLAME",   "ATT_STUN",  "ATT_CONFUSE", "IATT",
    "IDEF",     "IDAMAGE",     "D_HEAL",     "HEAL2",       "MV_SPEED",
};
constexpr std::string_view noKeyword = "NONE";

// Entries of the string table. The formats take the numbers.
enum BuffText {
    DURATION = 30,
    STAT_FORMAT = 36,
    FIRST_TARGET = 37,  // one for each eBuffTarget
    GAIN = 40,
    LOSS = 41,
    STUN_FORMAT = 626,
    SHIELD_FORMAT = 627,
    FLAME_FORMAT = 628,
    ICE_FORMAT = 629,
    POISON_FORMAT = 630,
    HEAL_FORMAT = 713,
    HEAL_OVER_TIME_FORMAT = 714,
    HEAL2_FORMAT = 715,
};

std::string textOf(int entry) { return KSGraphics::Instance()->getStrData(entry); }

}  // namespace

BuffInfo::BuffInfo() {
    // Type 0 is a real one, BUFF_MAXHP, so an empty buff has to be marked with BUFF_NONE.
    setStat(BUFF_STATS);
    set(BUFF_STAT_TYPE, BUFF_NONE);
    setIcon();
}

// Source kind, id and level must be in their slots before the call. The name depends on the type,
// and the icon on type and value, so both follow readSource.
void BuffInfo::calBaseStat(int index) {
    readSource(index);
    const int type = get(BUFF_STAT_TYPE);
    text = type == BUFF_NONE ? "" : DesignTables::getBuffName(type);
    setIcon();
}

// For the four skill kinds the string column at index holds the keyword of the type. Other kinds
// keep the type that was set before the call.
void BuffInfo::readSource(int index) {
    const int kind = get(BUFF_STAT_SOURCE_KIND);
    const int id = get(BUFF_STAT_SOURCE_ID);
    if (kind == KIND_ACTIVE_SKILL || kind == KIND_PASSIVE_SKILL || kind == KIND_OBJECT_SKILL ||
        kind == KIND_GUILD_SKILL) {
        set(BUFF_STAT_TYPE, setBuffType(DesignTables::getStrData(id, index)));
    }
    // An id without a row gives an empty keyword and so ends here too, before getData could put
    // its -1 into the slots.
    if (get(BUFF_STAT_TYPE) == BUFF_NONE) return;

    const auto cell = [id](int column) { return DesignTables::getData(id, column); };
    // The next column has what each level adds.
    const auto grown = [&](int column) {
        // Level 1 has the plain value. With 11000 in the column, 500 in the next and level 3 it is
        // 11000 + 500 * 2 = 12000.
        return cell(column) + cell(column + 1) * (get(BUFF_STAT_LEVEL) - 1);
    };
    switch (kind) {
        case KIND_ACTIVE_SKILL: {
            // Three columns for each buff: target, value and growth. Index 1 starts at column 19.
            // The duration slot is left alone.
            const int first = 16 + 3 * index;
            set(BUFF_STAT_TARGET, cell(first));
            set(BUFF_STAT_VALUE, grown(first + 1));
            set(BUFF_STAT_CHANCE, 10000);
            break;
        }
        case KIND_PASSIVE_SKILL: {
            // Six columns for each buff: chance and its growth, duration, target, value and its
            // growth. Index 1 starts at column 14.
            const int first = 8 + 6 * index;
            set(BUFF_STAT_CHANCE, grown(first));
            set(BUFF_STAT_DURATION, cell(first + 2));
            set(BUFF_STAT_TARGET, cell(first + 3));
            set(BUFF_STAT_VALUE, grown(first + 4));
            break;
        }
        case KIND_OBJECT_SKILL: {
            // Three columns again, but the third is the chance, and nothing grows with the level.
            const int first = 4 + 3 * index;
            set(BUFF_STAT_TARGET, cell(first));
            set(BUFF_STAT_VALUE, cell(first + 1));
            set(BUFF_STAT_CHANCE, cell(first + 2));
            break;
        }
        case KIND_GUILD_SKILL:
            set(BUFF_STAT_TARGET, cell(8 + 3 * index));
            set(BUFF_STAT_VALUE, grown(9 + 3 * index));
            [[fallthrough]];
        // A card gets only these two slots here; its type, target and value must already be set.
        case KIND_BUFF_CARD:
            set(BUFF_STAT_CHANCE, 10000);
            set(BUFF_STAT_DURATION, -1);
            break;
    }
}

void BuffInfo::setIcon() {
    constexpr int none = -1;
    // An unchanged value of exactly 10000 counts as a gain.
    const bool gain = get(BUFF_STAT_VALUE) >= noChange;
    const auto icon = [&] {
        switch (get(BUFF_STAT_TYPE)) {
            case BUFF_MAXHP: return gain ? 1 : 6;
            case BUFF_ATT:
            case BUFF_DEAD_ATT:
            case BUFF_ATT_ATT: return gain ? 10 : 11;
            case BUFF_DEF:
            case BUFF_DEAD_DEF:
            case BUFF_ATT_DEF: return gain ? 0 : 5;
            case BUFF_CRI:
            case BUFF_DEAD_CRI: return gain ? 2 : 7;
            case BUFF_DODGE: return gain ? 3 : 8;
            case BUFF_SPEED: return gain ? 4 : 9;
            // Only the gain has an icon; a loss shows none.
            case BUFF_ATT_SPD: return gain ? 4 : none;
            default: return none;
        }
    };
    set(BUFF_STAT_ICON, icon());
}

// Goes by the type alone, whether the value is a gain or a loss. 0 stands for all other types.
int BuffInfo::getPanaltyIcon() const {
    switch (get(BUFF_STAT_TYPE)) {
        case BUFF_DEF: return 1;
        case BUFF_SPEED:
        case BUFF_MV_SPEED: return 2;
        case BUFF_CRI:
        case BUFF_CRIPOW: return 3;
        default: return 0;
    }
}

// The result depends on the kind of source. Gear needs only type and value, while the texts from
// getStatDesc also need the name that calBaseStat stored. Only active skills get past the switch,
// as only their texts mention a duration or a special effect.
std::string BuffInfo::getDesc() const {
    const int type = get(BUFF_STAT_TYPE);
    const int value = get(BUFF_STAT_VALUE);
    // Relies on the stat types being numbered without a break from BUFF_MAXHP to BUFF_DAMAGE.
    // BUFF_NONE is below them.
    const bool changesStat = type >= BUFF_MAXHP && type <= BUFF_DAMAGE;
    switch (get(BUFF_STAT_SOURCE_KIND)) {
        case KIND_ACTIVE_SKILL: break;
        case KIND_PASSIVE_SKILL: return changesStat ? getStatDesc() : "";
        case KIND_GEAR: return getBuffTypeDesc(type, value);
        case KIND_BUFF_CARD: return type == BUFF_NONE ? "" : getStatDesc();
        default: return "";
    }

    const float seconds = get(BUFF_STAT_DURATION) / 1000.0f;
    if (changesStat) return getStatDesc() + textOf(DURATION) + app::Format(" %.1fs", seconds);

    // The distance from 100%, without its sign: 13000 gives 30, and so does 7000.
    const float percent = std::abs(value / 100.0f - 100);
    // Spreads the whole effect over its time: 30% in 3000 ms is 10% per second. Without a positive
    // duration the whole is shown, which also avoids dividing by zero.
    const float percentPerSecond = seconds > 0 ? percent / seconds : percent;
    switch (type) {
        case BUFF_STUN: return formatText(textOf(STUN_FORMAT), {value / 1000.0f});
        case BUFF_A_SHIELD:
        case BUFF_P_SHIELD:
        case BUFF_R_SHIELD:
        case BUFF_M_SHIELD: return formatText(textOf(SHIELD_FORMAT), {seconds, percent});
        case BUFF_FLAME: return formatText(textOf(FLAME_FORMAT), {seconds, percentPerSecond});
        case BUFF_POISON: return formatText(textOf(POISON_FORMAT), {seconds, percentPerSecond});
        case BUFF_ICE: return formatText(textOf(ICE_FORMAT), {seconds});
        case BUFF_HEAL: return formatText(textOf(HEAL_FORMAT), {value / 100.0f});
        case BUFF_D_HEAL: return formatText(textOf(HEAL_OVER_TIME_FORMAT), {seconds, value / 100.0f});
        case BUFF_HEAL2: return formatText(textOf(HEAL2_FORMAT), {value / 100.0f});
        default: return "";
    }
}

// Whose value changes, which one, by how much and which way.
std::string BuffInfo::getStatDesc() const {
    const int value = get(BUFF_STAT_VALUE);
    // The number has no sign, so the last word must tell the direction: 8500 gives 15 and LOSS.
    // The target must be 0 to 2, since the entry after the third target is already GAIN.
    return formatText(textOf(STAT_FORMAT),
                      {textOf(FIRST_TARGET + get(BUFF_STAT_TARGET)), text, std::abs(value / 100.0f - 100),
                       textOf(value >= noChange ? GAIN : LOSS)});
}

// The position of a keyword in the list is its type, so the list must keep the order of eBuffType.
int setBuffType(std::string_view keyword) {
    // The empty keyword has to be caught before the search, or it would match the blank entry at
    // 23.
    if (keyword.empty() || keyword == noKeyword) return BUFF_NONE;

    const auto found = std::find(keywords.begin(), keywords.end(), keyword);
    if (found != keywords.end()) return static_cast<int>(found - keywords.begin());

    // An unknown keyword is logged and then treated as no buff, so readSource leaves the other
    // slots as they are.
    platform::logAssertion("Classes/Game/BuffInfo", __func__, __LINE__);
    return BUFF_NONE;
}

// Types outside the list and the two blank entries give "NONE", which setBuffType turns back into
// BUFF_NONE.
std::string_view getBuffTypeStr(int type) {
    if (type < 0 || type >= BUFF_TYPES || keywords[type].empty()) return noKeyword;
    return keywords[type];
}

// Flat types show the bare number, the others the signed change in percent: 11250 gives 12.50% and
// 9000 gives -10.00%. Only the percent texts end with a line break.
std::string getBuffTypeDesc(int type, int value) {
    switch (type) {
        case BUFF_NONE: return "";
        case BUFF_I_ATT:
        case BUFF_I_DEF:
        case BUFF_I_DAMAGE: return std::to_string(value);
        default: break;
    }
    // Shown without the decimals that the format below would add.
    if (value == BuffInfo::noChange) return "0%\n";
    return app::Format("%.2f%%\n", value / 100.0f - 100);
}
