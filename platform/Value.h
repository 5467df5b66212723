#pragma once

#include <map>
#include <string>
#include <variant>

// A value of no fixed type and a table of them by name, for settings that one
// side describes and the other reads.
using Value = std::variant<bool, int, float, std::string>;
using ValueMap = std::map<std::string, Value, std::less<>>;
