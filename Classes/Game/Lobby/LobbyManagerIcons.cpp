/*
 * Turns a grade into a six-digit hex colour; grades outside 0-9 are clamped, so 12 gives "ff3bfd".
 */
#include <algorithm>

#include "Classes/Game/Lobby/LobbyManager.h"

std::string_view LobbyManager::getGradeColorString(int grade) {
    static constexpr std::array<std::string_view, 10> colors = {
        "bebebe", "59dd34", "0ea1ff", "ffc600", "d631ff", "ff6000", "f50600", "ffa800", "90ff00", "ff3bfd"};
    return colors[std::clamp(grade, 0, 9)];
}
