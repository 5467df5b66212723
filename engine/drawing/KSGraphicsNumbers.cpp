/*
 * Draws whole numbers digit by digit, with the digit's value as the frame of an animation's sub.
 * The first drawNumber goes from left to right; the second goes from right to left, so that
 * separators fall after groups of three, and can add a symbol and a fixed digit count. With cellW
 * given, digits take equal steps instead of their own widths.
 */
#include <algorithm>
#include <cstdint>
#include <cstdlib>

#include "engine/drawing/KSGraphics.h"

namespace {

constexpr int none = -1;  // for cells and for everything optional

// The sign is dropped. Widening comes first because the lowest int has no positive counterpart in
// int: -2147483648 gives 2147483648.
std::string digitsOf(int value) { return std::to_string(std::abs(static_cast<int64_t>(value))); }

}  // namespace

int KSGraphics::drawNumber(float x, float y, int value, int align, KSAnimationInfo* ani, int sub, int cellW,
                           int cellH) {
    const std::string digits = digitsOf(value);
    const bool inCells = cellW != none;
    const auto widthOf = [&](char digit) { return inCells ? cellW : getAreaW(ani, sub, digit - '0', 0); };

    float width = 0;
    for (char digit : digits) width += widthOf(digit);
    const float height = inCells ? cellH : getAreaH(ani, sub, digits.back() - '0', 0);

    float penX = x - GetHorAlign(width, align);
    float penY = y - GetVerAlign(height, align);
    if (inCells) {
        // In cells a digit is drawn at the middle of its cell; the division is in whole numbers,
        // so 15 gives 7.
        penX += cellW / 2;
        penY += cellH / 2;
    }

    // The result is the x at which the first digit is drawn, without its fraction.
    const int first = static_cast<int>(penX);
    for (char digit : digits) {
        drawAniOneFrame(ani, penX, penY, sub, digit - '0', nullptr);
        penX += widthOf(digit);
    }
    return first;
}

int KSGraphics::drawNumber(float x, float y, int value, int align, KSAnimationInfo* ani, int sub, int cellW,
                           int cellH, int separatorFrame, int symbolFrame, int digitCount) {
    std::string digits = digitsOf(value);
    const int separators = static_cast<int>(digits.size()) / 3;
    if (digitCount != none) {
        // Pads with zeros or keeps the lowest digits: 7 with a count of 3 gives 007, 1234 with 2
        // gives 34. At least one digit remains, which digits.back() below relies on.
        const size_t count = std::max(digitCount, 1);
        if (count > digits.size()) digits.insert(0, count - digits.size(), '0');
        digits.erase(0, digits.size() - count);
    }

    const bool inCells = cellW != none;
    const auto widthOf = [&](int frame) { return inCells ? cellW : getAreaW(ani, sub, frame, 0); };

    float width = 0;
    for (char digit : digits) width += widthOf(digit - '0');
    if (separatorFrame != none) width += widthOf(separatorFrame) * (inCells ? separators : 1);
    if (symbolFrame != none) width += widthOf(symbolFrame);

    float height = 0;
    if (!inCells) {
        height = getAreaH(ani, sub, digits.back() - '0', 0);
    } else {
        x += cellW / 2;
        if (cellH != none) {
            y += cellH / 2;
            height = cellH * draw.size;
        }
    }

    // Starts at the right edge of the whole number.
    float penX = x - GetHorAlign(width, align) + width;
    const float penY = y - GetVerAlign(height, align) + height / 2;
    // Draws a frame in the middle of its step: from 100 with a half step of 5 it is drawn at 95
    // and the pen ends at 90.
    const auto drawLeftwards = [&](int frame, float halfStep) {
        penX -= halfStep;
        drawAniOneFrame(ani, penX, penY, sub, frame, nullptr);
        penX -= halfStep;
    };
    // Cells are half as wide as the steps between their digits: callers give the half.
    const auto halfStepOf = [&](int frame) { return inCells ? cellW : widthOf(frame) / 2; };

    if (symbolFrame != none) drawLeftwards(symbolFrame, widthOf(symbolFrame) / 2);
    // The right end of the digits, with the symbol already left behind.
    const int rightEnd = static_cast<int>(penX);
    for (size_t i = 0; i < digits.size(); i++) {
        // 1234 is drawn as 4, 3, 2, separator, 1.
        if (i > 0 && i % 3 == 0 && separatorFrame != none) {
            drawLeftwards(separatorFrame, halfStepOf(separatorFrame));
        }
        const int digit = digits[digits.size() - 1 - i] - '0';
        drawLeftwards(digit, halfStepOf(digit));
    }
    return rightEnd;
}
