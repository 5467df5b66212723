#pragma once

#include <functional>
#include <string_view>

// The phone's log: lines with a priority and the name of who speaks.
namespace platform {

enum class LogPriority { Debug = 3, Info = 4, Warn = 5, Error = 6 };

void log(LogPriority priority, std::string_view tag, std::string_view text);

// Sends the lines to a reader instead of the standard error output; an empty
// function brings the output back.
using LogReader = std::function<void(LogPriority, std::string_view tag, std::string_view text)>;
void setLogReader(LogReader reader);

}  // namespace platform
