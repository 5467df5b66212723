#pragma once

#include <string_view>

namespace platform {

// What the phone's own widgets write with.
inline constexpr std::string_view widgetFont = "fonts/h2gtre.ttf";

}  // namespace platform
