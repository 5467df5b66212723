#pragma once

#include <string>
#include <vector>

#include "platform/Geometry.h"

class PlayerInfo;
struct KSAnimationInfo;

// A hero's or unit's stats as lines of a name and a value: the power, the three main stats,
// chances and resistances, and whatever its gear adds.
class StatLines {
public:
    enum Look { LOOK_POWER = 0, LOOK_MAIN = 1, LOOK_SMALL = 2 };  // in the order of their frames
    struct Line {
        Look look;
        std::string name;
        std::string value;
    };

    explicit StatLines(const PlayerInfo& record);

    // The power and the main stats alone.
    static std::vector<Line> summaryOf(const PlayerInfo& record, std::string (*numberText)(int));
    static std::string buffText(int type, int value);  // in one line
    static void drawLine(const Line& line, KSAnimationInfo* ani, int row, int frame, Vec2 position);

    // The scale is that of the layout's lengths. `top` is the middle of the upper edge.
    float getHeroDetailInfoLen(float scale) const;
    void draw(KSAnimationInfo* ani, int row, int firstFrame, Vec2 top, float scale) const;

    std::vector<Line> lines;

private:
    void addBuff(int type, int value);
};
