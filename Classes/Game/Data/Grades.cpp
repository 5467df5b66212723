/*
 * Looks up the colour and title that belong to a grade. Both clamp the grade to 0 to 9 first, so
 * the -1 of an unknown id gets the look of grade 0 instead of an index outside the table.
 */
#include "Classes/Game/Data/Grades.h"

#include <algorithm>
#include <array>

#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/drawing/KSGraphics.h"

namespace {

// The same colour as text and as number; change both together.
struct GradeLook {
    std::string_view color;
    int rgb;
};
constexpr std::array<GradeLook, 10> gradeLooks = {{
    {"bebebe", 0xBEBEBE},
    {"59dd34", 0x59DD34},
    {"0ea1ff", 0x0EA1FF},
    {"ffc600", 0xFFC600},
    {"d631ff", 0xD631FF},
    {"ff6000", 0xFF6000},
    {"f50600", 0xF50600},
    {"ffa800", 0xFFA800},
    {"90ff00", 0x90FF00},
    {"ff3bfd", 0xFF3BFD},
}};

int clampedGrade(int grade) { return std::clamp(grade, 0, static_cast<int>(gradeLooks.size()) - 1); }

}  // namespace

std::string_view Grades::getGradeColorString(int grade) { return gradeLooks[clampedGrade(grade)].color; }

int Grades::getGradeColor(int grade) { return gradeLooks[clampedGrade(grade)].rgb; }

std::string Grades::getGradeTitle(int grade) {
    constexpr int firstTitle = 193;
    // The titles are consecutive strings, from 193 for grade 0 to 202 for grade 9.
    return KSGraphics::Instance()->getStrData(firstTitle + clampedGrade(grade));
}

int Grades::getItemGrade(int code) {
    constexpr int gradeColumn = 3;
    // Column 3 means something else in other tables, such as the hero in that of the gear.
    if (DesignTables::getDataKind(code) != KIND_EXTRA_ITEM) return 0;
    return DesignTables::getData(code, gradeColumn);
}
