/*
 * Passes each line to the reader if one is set, or else to the standard error output. One mutex
 * covers both ways and the change of reader.
 */
#include "platform/services/Log.h"

#include <iostream>
#include <mutex>
#include <string>
#include <utility>

namespace platform {
namespace {

std::mutex mutex;  // of the reader
LogReader reader;

char letter(LogPriority priority) {
    switch (priority) {
        case LogPriority::Debug: return 'D';
        case LogPriority::Info: return 'I';
        case LogPriority::Warn: return 'W';
        case LogPriority::Error: return 'E';
    }
    // Reached only by a number cast to the type that is none of its four values.
    return '?';
}

}  // namespace

void log(LogPriority priority, std::string_view tag, std::string_view text) {
    // Held while the reader runs, so setLogReader() returns only once the old reader has finished
    // its line.
    std::lock_guard lock(mutex);
    if (reader) {
        reader(priority, tag, text);
        return;
    }

    // In one piece, so that lines of several processes don't mix.
    std::string line{letter(priority), ' '};
    line.append(tag).append(": ").append(text).append("\n");
    std::cerr << line;
}

void logAssertion(std::string_view source, std::string_view function, int line) {
    std::string text(source);
    text.append(" function:").append(function).append(" line:").append(std::to_string(line));
    log(LogPriority::Error, source, text);
}

void setLogReader(LogReader newReader) {
    std::lock_guard lock(mutex);
    reader = std::move(newReader);
}

}  // namespace platform
