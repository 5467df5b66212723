#pragma once

#include <string>

namespace platform {

// The language that the player chose for the phone, such as "ko"; "en" when unknown.
std::string languageCode();

}  // namespace platform
