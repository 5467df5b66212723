#include "engine/text/StringFilter.h"

#include <gtest/gtest.h>

#include "platform/services/Log.h"

namespace {

using Bytes = std::vector<uint8_t>;

void addNumber(Bytes& list, size_t value) {
    for (int shift = 0; shift < 32; shift += 8) list.push_back(static_cast<uint8_t>(value >> shift));
}

// The count may differ from the texts where each entry has two of them.
Bytes wordList(size_t count, const std::vector<std::string>& texts) {
    Bytes list;
    addNumber(list, count);
    for (const std::string& text : texts) {
        addNumber(list, text.size());
        list.insert(list.end(), text.begin(), text.end());
    }
    return list;
}

StringFilter& filterOf(const std::vector<std::string>& banned, const std::string& mask) {
    std::vector<std::string> texts;
    for (const std::string& word : banned) texts.insert(texts.end(), {word, mask});
    EXPECT_TRUE(StringFilter::Instance()->LoadData(wordList(banned.size(), texts), wordList(0, {})));
    return *StringFilter::Instance();
}

TEST(StringFilter, MasksBannedWords) {
    struct {
        std::vector<std::string> banned;
        std::string mask;
        bool dropBreaks;
        std::string text;
        std::string expected;
    } cases[] = {
        {{}, "**", false, "bad", "bad"},
        {{"bad"}, "***", false, "good \u00F6 \U0001F600", "good \u00F6 \U0001F600"},
        {{"", " bad "}, "***", false, "Bad, b.A-d!", "***, *.*-*!"},
        {{"bad"}, "***", false, "b\nad", "b\nad"},
        {{"bad"}, "***", true, "b\nad", "*\n**"},
        {{"bad"}, "***", false, "\u00F6 bad \U0001F600!", "? *** ?!"},  // no such letter in the code page
        {{"bad"}, "a bad one", false, "bad, bad", "a b, ad onea bad one"},
        {{"\xB0\xA1\xB3\xAA"}, "\xA1\xDA", false, "\uAC00 \uB098 \uB2E4", "\u2605 \uB2E4 "},
        {{"abc", "dd"}, "d", false, "abcabc", "d"},  // the second word finds the masks of the first
    };
    for (const auto& c : cases) {
        std::string text = c.text;
        bool changed = false;
        EXPECT_TRUE(filterOf(c.banned, c.mask).ProcessString(text, changed, c.dropBreaks)) << c.text;
        EXPECT_EQ(text, c.expected);
        EXPECT_EQ(changed, c.text != c.expected) << c.text;
    }
}

TEST(StringFilter, ComparesDoubleBytesAsUnits) {
    const StringFilter& filter = filterOf({"\xBA\xB8", "\x81\x41"}, "*");
    EXPECT_FALSE(filter.IsGood("\xB0\xA1\xBA\xB8", false));
    EXPECT_TRUE(filter.IsGood("\xB0\xBA\xB8\xA1", false));  // the end of one and the start of the next
    EXPECT_TRUE(filter.IsGood("\x81\x61", false));          // no small letter of the other
}

TEST(StringFilter, RefusesWhatGetsTooLong) {
    const auto result = [](const std::string& mask, size_t fill) {
        std::string text = "bad" + std::string(fill, 'x');
        bool changed = false;
        return filterOf({"bad"}, mask).ProcessString(text, changed, false) ? text.size() : 0;
    };
    EXPECT_EQ(result("***", 1019), 1022u);
    EXPECT_EQ(result("***", 1020), 0u);
    EXPECT_EQ(result("****", 1019), 1023u);
    EXPECT_EQ(result("*****", 1019), 0u);
    EXPECT_EQ(result("", 0), 0u);

    // Separators come on top: the end is cut, between characters.
    const std::string blanks(1000, ' ');
    const auto masked = filterOf({"bad"}, std::string(20, '*') + "\xB0\xA1\xB0\xA1\xB0\xA1")
                            .ConvertString(blanks + "bad", false);
    EXPECT_EQ(masked, blanks + std::string(20, '*') + "\xB0\xA1");
}

TEST(StringFilter, ChecksNickNames) {
    StringFilter& filter = *StringFilter::Instance();
    filter.LoadData(wordList(1, {"bad", "*"}), wordList(1, {"\xBF\xEE\xBF\xB5\xC0\xDA"}));

    constexpr int good = -1;
    struct {
        const char* name;
        int fault;
        bool checkList = true;
    } cases[] = {
        {"", 0},
        {"a", 0},
        {"\uAC00", 0},
        {"ab", good},
        {"\uAC00\uB098\uB2E4Xy9", good},
        {"abcdefg", 1},
        {"ab cd", 2},
        {"ab_", 3},
        {"ab\u00F6", 3},  // not in the code page
        {"ab\uAC02", 3},  // an additional syllable
        {"ab\u4F3D", 3},
        {"bad", 4},
        {"bad", good, false},
        {"bad1", good},
        {"\uC6B4\uC601\uC790", 4},
        {"IlIx", 4},
        {"Ilx", good},
    };
    for (const auto& c : cases) {
        NickNameFault fault{};
        const bool passes = filter.CheckNickName(c.name, fault, c.checkList);
        EXPECT_EQ(passes ? good : static_cast<int>(fault), c.fault) << c.name;
    }
}

TEST(StringFilter, ReadsWordListsToTheirEnd) {
    std::vector<std::string> lines;
    platform::setLogReader(
        [&](auto, auto tag, auto text) { lines.push_back(std::string(tag) + text.data()); });

    StringFilter& filter = *StringFilter::Instance();
    Bytes curses = wordList(0xFFFFFFFF, {"one", "*", "two", "*", "three"});
    EXPECT_FALSE(filter.LoadData(curses, wordList(2, {"four", "one"})));
    EXPECT_FALSE(filter.IsGood("two", false));
    EXPECT_TRUE(filter.IsGood("three", false));
    EXPECT_EQ(lines,
              std::vector<std::string>{"BNetwork[StringFilter::LoadCurseData] one is already exist.."});

    addNumber(curses, 0x7FFFFFFF);  // a text that would go on far behind the data
    EXPECT_FALSE(filter.LoadData(curses, {}));
    EXPECT_TRUE(filter.LoadData(wordList(0, {}), wordList(0, {})));
    EXPECT_TRUE(filter.IsGood("two", false));

    platform::setLogReader({});
}

}  // namespace
