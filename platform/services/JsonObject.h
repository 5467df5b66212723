#pragma once

#include <json/value.h>

#include <string>
#include <string_view>

namespace platform {

// Null for a text that is no JSON object, or no list.
Json::Value parseJsonObject(std::string_view text);
Json::Value parseJsonList(std::string_view text);

// A member of a text that somebody else has written: empty, or `otherwise`, when it is
// missing or of the wrong kind.
std::string textIn(const Json::Value& object, const std::string& key);
double numberIn(const Json::Value& object, const std::string& key, double otherwise = 0);
std::string idIn(const Json::Value& object, const std::string& key);  // a text or a whole number

}  // namespace platform
