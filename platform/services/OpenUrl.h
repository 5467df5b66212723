#pragma once

#include <string>

namespace platform {

// Leaves the game for an address: a page in the browser or the app's page in the store.
void openUrl(const std::string& url);

}  // namespace platform
