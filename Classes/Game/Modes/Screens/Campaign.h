#pragma once

#include <string>

// What the campaign's three screens share.
namespace Campaign {

void drawHeader();                  // the top bar with their title, without its buttons
std::string stageLabel(int stage);  // of the current chapter, such as "2-4"

}  // namespace Campaign
