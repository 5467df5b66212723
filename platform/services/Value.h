#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

// A value of no fixed type, with lists and named tables of them, for what one side
// describes and the other reads.
struct Value;
using ValueList = std::vector<Value>;
using ValueMap = std::map<std::string, Value, std::less<>>;

struct Value : std::variant<bool, int, float, std::string, ValueList, ValueMap> {
    using variant::variant;
};
