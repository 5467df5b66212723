#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

// A printf for formats that come from a file. Each conversion takes the next
// argument, turned into the type it asks for; a missing argument is empty, and
// what is no conversion is printed as it stands. "%'d" writes 12,000.
using FormatArgument = std::variant<long long, double, std::string>;
std::string formatText(std::string_view format, std::initializer_list<FormatArgument> arguments);
