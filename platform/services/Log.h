#pragma once

#include <functional>
#include <string_view>

// The phone's log: lines with a priority and the name of who speaks, from any thread.
namespace platform {

enum class LogPriority { Debug = 3, Info = 4, Warn = 5, Error = 6 };

void log(LogPriority priority, std::string_view tag, std::string_view text);

// For what the content or the code should never ask for: too many of something that
// has its limit. The source is the class that noticed it.
void logAssertion(std::string_view source, std::string_view function, int line);

// Sends the lines to a reader instead of the standard error output; an empty
// function brings the output back. The reader is called with one line at a time, on
// the thread that speaks, and can't log itself.
using LogReader = std::function<void(LogPriority, std::string_view tag, std::string_view text)>;
void setLogReader(LogReader reader);

}  // namespace platform
