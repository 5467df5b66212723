#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/services/Value.h"

// The Java side passes lists and tables as arrays of texts, a table with its keys and
// values in turn. Nested lists and tables have no such form; only their kind is named.
std::vector<std::string> jobjectArrayFromList(const ValueList& list);
std::vector<std::string> jobjectArrayFromDictionary(const ValueMap& dictionary);

ValueList ListFromjobjectArray(const std::vector<std::string>& array);
ValueMap DictionaryFromjobjectArray(const std::vector<std::string>& array);

// A tag in front ("[Str]", "[Int]", "[Flo]", "[Boo]") names the type; without one the
// text itself tells.
Value ObjectFromString(std::string_view text);
