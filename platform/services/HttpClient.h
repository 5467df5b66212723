#pragma once

#include <functional>
#include <string>

#include "platform/ByteBuffer.h"

namespace platform::HttpClient {

// An answer without success has no body; one with success may have an empty one.
using Answer = std::function<void(bool success, const ByteBuffer& body)>;

// Asks for the content of a web address. The answer comes once, on the game's thread
// before a later frame.
void get(const std::string& url, Answer answer);

}  // namespace platform::HttpClient
