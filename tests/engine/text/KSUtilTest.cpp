#include "engine/text/KSUtil.h"

#include "engine/KSMath.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "platform/services/Clock.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/TableFile.h"

namespace {

// Every text of the table is its own number in brackets.
class KSUtilTest : public GameFolders {
protected:
    KSUtilTest() {
        std::vector<std::string> texts;
        for (int i = 0; i < 900; ++i) texts.push_back("<" + std::to_string(i) + ">");
        writePackage("res/Data/string_etc_kr.dat", TableFile::texts(texts));
        KSGraphics::Instance()->setLanguage(0);
        KSGraphics::Instance()->loadStrData();
    }
};

TEST_F(KSUtilTest, ShortensLargeNumbers) {
    struct {
        uint64_t value;
        bool abbreviate;
        uint64_t threshold;
        const char* expected;
    } cases[] = {
        {1'234'567, false, 0, "1,234,567"},
        {123'456, false, 0, "123,456"},
        {500, true, 99'999, "500"},
        {99'999, true, 99'999, "99,999"},
        {150'000, true, 99'999, "15<871>"},
        {123'456, true, 99'999, "12<871>3<870>"},
        {23'000, true, 999, "2<871>3<870>"},
        {9'999, true, 999, "9<870>"},
        {250'000'000, true, 99'999, "2<872>"},
    };
    for (const auto& c : cases) EXPECT_EQ(KSUtil::addComma(c.value, c.abbreviate, c.threshold), c.expected);
}

TEST_F(KSUtilTest, WritesSpansOfTime) {
    constexpr int day = 86'400;
    EXPECT_EQ(KSUtil::TimeToString2(day + 3'661), "01:01:01");

    struct {
        int seconds;
        bool showMinutes;
        bool showSeconds;
        const char* expected;
    } cases[] = {
        {day + 3'661, false, true, "01<381> 01<32> 01<31>"},
        {3'605, false, true, "01<381>05<31>"},
        {3'600, true, false, "01<381> 00<32>"},
        {65, false, false, "01<32> "},
        {0, false, true, "00<31>"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(KSUtil::TimeToString(c.seconds, c.showMinutes, c.showSeconds), c.expected) << c.seconds;
    }

    EXPECT_EQ(KSUtil::getRemainTime(day + 3'661), "01<72> ");
    EXPECT_EQ(KSUtil::getRemainTime(7'200), "02<73>");
    EXPECT_EQ(KSUtil::getRemainTime(120), "02<74>");
    EXPECT_EQ(KSUtil::getRemainTime(59), "");
}

TEST_F(KSUtilTest, TellsHowLongAgo) {
    platform::Clock::stopAt(0);
    const _FILETIME now = app::FTGetNow();
    EXPECT_EQ(KSUtil::getTimeAgo(app::FTAddHour(now, -49)), "2 <43>");
    EXPECT_EQ(KSUtil::getTimeAgo(app::FTAddHour(now, -23)), "23 <44>");
    EXPECT_EQ(KSUtil::getTimeAgo(app::FTAddSec(now, 3)), "0 <44>");  // the server's clock is ahead
}

TEST(Numbers, AreReadFromTheFrontOfAText) {
    EXPECT_EQ(KSUtil::StringToInt(" -12px"), -12);
    EXPECT_EQ(KSUtil::StringToInt("px"), 0);
    EXPECT_EQ(KSUtil::StringToInt("99999999999"), 2'147'483'647);
    EXPECT_EQ(KSUtil::convertStringToHex("fF"), 255);
    EXPECT_EQ(KSUtil::StringToFloat("0.5"), 0.5f);
}

TEST(Unicode, CountsLettersAndRefusesDamagedText) {
    EXPECT_EQ(KSUtil::strLength("좀비 a"), 4);
    EXPECT_EQ(KSUtil::utf8_to_utf16("\U0001F9DF"), u"\U0001F9DF");
    for (const char* damaged :
         {"\x80", "\xF8", "\xEC\xA2", "a\xEC\xA2z", "\xED\xA0\x80", "\xF4\x90\x80\x80"}) {
        EXPECT_EQ(KSUtil::strLength(damaged), std::nullopt) << damaged;
    }
}

TEST(TextFormat, FillsFormatsFromFiles) {
    struct {
        const char* format;
        const char* expected;
    } cases[] = {
        {"%d / %d", "7 / 2"},
        {"%02d:%s", "07:2.5"},
        {"%lld%% %.1f", "7% 2.5"},
        {"%-3d|%5.2f", "7  | 2.50"},
        {"%s %s %s", "7 2.5 name"},
        {"%f %f %d", "7.000000 2.500000 0"},
        {"%s%s%s[%s]", "72.5name[]"},  // more than there is
        {"50% down, %,d %n %", "50% down, %,d %n %"},
        {"%999999999d", "%999999999d"},
        {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(formatText(c.format, {7, 2.5, "name"}), c.expected);
    EXPECT_EQ(formatText("%d", {1e300}), "0");
    EXPECT_EQ(formatText("%'d %'s", {1234567}), "1,234,567 %'s");
    EXPECT_EQ(formatText("%'d %'d", {-500, -12000}), "-500 -12,000");
}

TEST(KSMath, TouchesInsideAndOverlaps) {
    const _HitRectF rect{.x = 10, .y = 10, .width = 20, .height = 20};
    EXPECT_TRUE(KSMath::isCollisionRect({21, 21}, rect, 2));
    EXPECT_FALSE(KSMath::isCollisionRect({20, 21}, rect, 2));  // on the edge
    EXPECT_FALSE(KSMath::isCollisionRect({61, 21}, rect, 2));

    EXPECT_TRUE(KSMath::isCollisionRectX({0, 0}, {19, 999}, rect, rect, 1, 1));
    EXPECT_FALSE(KSMath::isCollisionRectX({0, 0}, {20, 0}, rect, rect, 1, 1));
    EXPECT_TRUE(KSMath::isCollisionRectX({0, 0}, {29, 0}, rect, rect, 2, 1));
}

TEST(KSMath, RoundsAndMovesOn) {
    EXPECT_DOUBLE_EQ(KSMath::round(1.25, 1), 1.3);
    EXPECT_DOUBLE_EQ(KSMath::round(-1.5, 0), -1);
    EXPECT_EQ(KSMath::Constant({0, 0.5f}, 10, 20, 0.75f), std::pair(15.0f, 1.0f));
}

TEST(Random, RepeatsWithItsSeedAndStaysInRange) {
    std::mt19937 engine(5);
    const uint32_t first = std::mt19937(5)();
    EXPECT_EQ(KSRandomUtility::getRandomIntValue(0, -1, engine), static_cast<int>(first));  // any int at all
    engine.seed(5);
    EXPECT_EQ(KSRandomUtility::getRandomIntValue(-3, 6, engine),
              static_cast<int>(first / (0xFFFFFFFF / 10)) - 3);

    KSRandomUtility::changeRandomSeed(1);
    std::array<int, 3> counts{};
    for (int i = 0; i < 3000; ++i) ++counts.at(randomBelow(3));
    for (const int count : counts) EXPECT_NEAR(count, 1000, 100);
    EXPECT_EQ(KSRandomUtility::getRandomIntValue(5, 5), 5);
    EXPECT_EQ(randomBelow(0), 0);
    EXPECT_EQ(randomBelow(-4), 0);
}

}  // namespace
