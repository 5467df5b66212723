/*
 * Converts between the game's typed values and the arrays of texts that cross to Java. Outgoing
 * values lose their type, since no tag is written; incoming texts get one from their tag or,
 * failing that, from their look.
 */
#include "engine/bridge/JavaArrays.h"

#include <charconv>
#include <cmath>
#include <cstdlib>

namespace {

// Floats are written with six decimals, so 0.5 becomes "0.500000".
struct ToText {
    std::string operator()(bool value) const { return value ? "true" : "false"; }
    std::string operator()(int value) const { return std::to_string(value); }
    std::string operator()(float value) const { return std::to_string(value); }
    std::string operator()(const std::string& text) const { return text; }
    std::string operator()(const ValueList&) const { return "Array"; }
    std::string operator()(const ValueMap&) const { return "Dictionary"; }
};

// 0 for a text that is no number from its first to its last letter.
int intFrom(std::string_view text) {
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    // "12a" stops before the end and a number too large for an int sets the error; both give 0.
    return error == std::errc() && stop == end ? number : 0;
}

// The phones' C++ library has no from_chars for it. strtof would also take blanks and "0x1p3".
float floatFrom(const std::string& text) {
    // The letters let through also keep out "inf" and "nan", which strtof would accept. A leading
    // plus is refused just as from_chars refuses it for whole numbers.
    if (text.find_first_not_of("+-.0123456789eE") != text.npos || text.starts_with('+')) return 0;
    char* stop = nullptr;
    const float number = std::strtof(text.c_str(), &stop);
    // A text such as "1e99" overflows to infinity and counts as no number.
    return stop == text.data() + text.size() && std::isfinite(number) ? number : 0;
}

}  // namespace

std::vector<std::string> jobjectArrayFromList(const ValueList& list) {
    std::vector<std::string> array;
    for (const Value& value : list) array.push_back(std::visit(ToText(), value));
    return array;
}

std::vector<std::string> jobjectArrayFromDictionary(const ValueMap& dictionary) {
    std::vector<std::string> array;
    for (const auto& [key, value] : dictionary) {
        array.push_back(key);
        array.push_back(std::visit(ToText(), value));
    }
    return array;
}

ValueList ListFromjobjectArray(const std::vector<std::string>& array) {
    ValueList list;
    for (const std::string& text : array) list.push_back(ObjectFromString(text));
    return list;
}

ValueMap DictionaryFromjobjectArray(const std::vector<std::string>& array) {
    ValueMap dictionary;
    // A last key without its value is dropped.
    for (size_t i = 0; i + 1 < array.size(); i += 2) {
        // When a key occurs twice, the later value wins.
        dictionary.insert_or_assign(array[i], ObjectFromString(array[i + 1]));
    }
    return dictionary;
}

Value ObjectFromString(std::string_view text) {
    constexpr size_t tagLength = 5;
    // A text shorter than a tag is taken whole here, matches no tag and falls through to the
    // guesses below.
    const std::string_view tag = text.substr(0, tagLength);
    const std::string_view tagged = text.substr(tag.size());
    if (tag == "[Str]") return std::string(tagged);
    if (tag == "[Int]") return intFrom(tagged);
    if (tag == "[Flo]") return floatFrom(std::string(tagged));
    if (tag == "[Boo]") return tagged == "true";

    if (text == "true" || text == "false") return text == "true";
    // Other ways to write zero, such as "0.00", stay texts.
    if (text == "0") return 0;
    // 0 means "no number" here, so the order decides the type: "12" becomes the int 12, "1.5"
    // fails as an int and becomes a float, and "3000000000" is too large for an int and becomes a
    // float too.
    if (const int number = intFrom(text)) return number;
    if (const float number = floatFrom(std::string(text))) return number;
    return std::string(text);
}
