/*
 * Turns a base record into its name, description, stats and a one-line summary. The constructor
 * takes one of three ways: a code in the effects table gets one measured figure, a base unit gets
 * its battle stats, and the rest get a product or a capacity. Figures pass through figureOf and
 * figureText, so a raw table value is converted in one place for current and next alike.
 */
#include "Classes/Game/Home/BuildingTexts.h"

#include <algorithm>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

enum Text {
    TEXT_ATTACK = 19,
    TEXT_COOLDOWN = 33,
    TEXT_HP = 693,
    TEXT_DEFENCE = 694,
    TEXT_COST = 695,
    TEXT_CAPACITY = 696,
    TEXT_INCOME = 697,
    TEXT_ARMY_HP = 698,
    TEXT_PRODUCT = 699,
    TEXT_PER_SECOND = 704,
};

// Of the design tables: a value, and in the next column what each level adds.
enum Column { COLUMN_BUILDING_VALUE = 5, COLUMN_STORAGE_AMOUNT = 7 };

// How the value of a building that helps in battle is told.
enum class Measure { Income, Amount, Saving, Bonus };

// description and label are numbers of strings; the description's text is filled with the current
// figure.
struct Effect {
    int code;
    int description;
    int label;
    Measure measure;
};
constexpr Effect effects[] = {
    {BUILDING_INCOME, 232, TEXT_INCOME, Measure::Income},
    {BUILDING_STORAGE, 233, TEXT_CAPACITY, Measure::Amount},
    {BUILDING_COST, 234, TEXT_COST, Measure::Saving},
    {BUILDING_COOLDOWN, 235, TEXT_COOLDOWN, Measure::Saving},
    {BUILDING_ATTACK, 638, TEXT_ATTACK, Measure::Bonus},
    {BUILDING_DEFENCE, 639, TEXT_DEFENCE, Measure::Bonus},
    {BUILDING_HP, 640, TEXT_ARMY_HP, Measure::Bonus},
};

std::string text(int number) { return KSGraphics::Instance()->getStrData(number); }

// An Income of 1500 ms gives 3 / 1.5 = 2 per second, and 0 stands in for a division by zero.
// Saving and Bonus divide as integers and drop the rest: a Saving of 8550 gives 1450 / 100 = 14, a
// Bonus of 12550 gives 125 - 100 = 25.
double figureOf(Measure measure, int value) {
    constexpr double gain = 3;  // of the deploy resource, every so many ms
    switch (measure) {
        case Measure::Income: return value > 0 ? gain / (value / 1000.0) : 0;
        case Measure::Saving: return (10000 - value) / 100;
        case Measure::Bonus: return value / 100 - 100;
        default: return value;
    }
}

std::string figureText(Measure measure, int value) {
    const double figure = figureOf(measure, value);
    if (measure == Measure::Income) return formatText(text(TEXT_PER_SECOND), {figure});
    return std::to_string(static_cast<int>(figure)) + (measure == Measure::Amount ? "" : "%");
}

BuildingTexts::Stat statOf(int label, Measure measure, int current, int next) {
    return {text(label), figureText(measure, current),
            figureOf(measure, next) > 0 ? figureText(measure, next) : ""};
}

int grownValue(int code, int column, int levels) {
    return DesignTables::getData(code, column) + DesignTables::getData(code, column + 1) * levels;
}

std::vector<BuildingTexts::Stat> statsOfBaseUnit(const PlayerInfo& record) {
    const int code = record.get(PLAYER_ID);
    // The current figure is read from the record, while the next one is worked out by calStat from
    // the unit's design column.
    const auto stat = [&](int label, int slot, int column) {
        return statOf(label, Measure::Amount, record.get(slot),
                      record.calStat(DesignTables::getData(code, column), 1));
    };
    std::vector stats{stat(TEXT_HP, PLAYER_MAXHP, 6), stat(TEXT_DEFENCE, PLAYER_DEF, 7)};
    // Relies on the order of the codes: those from OBJECT_BASE_TOWER1 upwards have an attack to
    // show.
    if (code >= OBJECT_BASE_TOWER1) stats.push_back(stat(TEXT_ATTACK, PLAYER_ATT, 8));
    return stats;
}

}  // namespace

BuildingTexts::BuildingTexts(const PlayerInfo& record) {
    const int code = record.get(PLAYER_ID);
    const int level = record.get(PLAYER_LEVEL);
    const int value = record.get(PLAYER_PRODUCTION);
    name = DesignTables::getName(code);

    if (const auto* const effect = std::ranges::find(effects, code, &Effect::code);
        effect != std::end(effects)) {
        // The next value is the base plus level + 1 steps here, but plus level steps for the
        // storage column further down, so the two calls can't share one count.
        stats = {statOf(effect->label, effect->measure, value,
                        grownValue(code, COLUMN_BUILDING_VALUE, level + 1))};
        summary = description = formatText(text(effect->description), {figureOf(effect->measure, value)});
        return;
    }

    description = DesignTables::getDesc(code);
    if (record.get(PLAYER_KIND) == KIND_BASE_UNIT) {
        stats = statsOfBaseUnit(record);
    } else {
        stats = {statOf(isProducer(code) ? TEXT_PRODUCT : TEXT_CAPACITY, Measure::Amount, value,
                        grownValue(code, COLUMN_STORAGE_AMOUNT, level))};
    }
    // Joins them as label:current with a space between, and adds no space before the first.
    for (const Stat& stat : stats) summary += (summary.empty() ? "" : " ") + stat.label + ":" + stat.current;
}
