#pragma once

#include <functional>
#include <string>

namespace platform {

// Saves a picture of the running scene, as large as the window, in the writable
// folder. The answer comes once, before a later frame, with the file's full path
// or nothing when it could not be written.
void captureScreen(const std::string& fileName, std::function<void(const std::string& path)> answer);

}  // namespace platform
