#pragma once

#include <string>
#include <string_view>

// How the grades of heroes, units, gear and items are called, and the colours of their names.
// A base of GameIcons, and so of class LobbyManager.
class Grades {
public:
    static std::string_view getGradeColorString(int grade);  // for a colour tag
    static int getGradeColor(int grade);
    static std::string getGradeTitle(int grade);
    static int getItemGrade(int code);  // 0 for what isn't an item of the bag
};
