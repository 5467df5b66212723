#include "engine/files/KSExcel.h"

#include <climits>

#include "engine/files/KSFile.h"
#include "tests/fixtures/ContentBytes.h"
#include "tests/fixtures/GameFolders.h"
#include "tests/fixtures/TableFile.h"

namespace {

class KSExcelTest : public GameFolders {
protected:
    void writeTable(const std::string& name, const ByteBuffer& file) {
        writePackage("res/Data/" + name + ".dat", file);
    }

    const ByteBuffer units = TableFile::grid({{11, 5}, {12, -7}, {12, 9}}, {{"좀비"}, {"1|20|300"}, {""}});
};

TEST_F(KSExcelTest, ReadsAGrid) {
    writeTable("unit", units);
    const KSExcel table("unit");
    EXPECT_EQ(table.rowCount(), 3);
    EXPECT_EQ(table.getInt(1, 1), -7);
    EXPECT_EQ(table.getString(0, 0), "좀비");
    EXPECT_EQ(table.getString(1), "1|20|300");
    EXPECT_EQ(table.getIntInString(1, 0, 1), 20);
    EXPECT_EQ(table.getCountInString(1, 0), 3);
    EXPECT_EQ(table.getCountInString(2, 0), 0);

    EXPECT_EQ(table.findRow(0, 12), 1);
    EXPECT_EQ(table.findRow(1, 9), 2);
    EXPECT_EQ(table.findRow(0, 5), -1);
    EXPECT_EQ(table.findRow({{0, 12}, {1, 9}}), 2);
    EXPECT_EQ(table.findRow({{1, 9}, {0, 12}}), 2);
    EXPECT_EQ(table.findRow({{0, 11}, {1, 9}}), -1);
}

TEST_F(KSExcelTest, AnswersOutsideTheTableWithNothing) {
    writeTable("unit", units);
    const KSExcel table("unit");
    for (const auto& [row, column] : {std::pair{-1, 0}, {3, 0}, {0, -1}, {0, 2}}) {
        EXPECT_EQ(table.getInt(row, column), 0);
        EXPECT_EQ(table.getString(row, column), "");
        EXPECT_EQ(table.getIntInString(row, column, 0), 0);
    }
    EXPECT_EQ(table.getString(3), "");
    EXPECT_EQ(table.findRow(2, 0), -1);
    EXPECT_EQ(KSExcel().findRow(0, 0), -1);
}

TEST_F(KSExcelTest, TheNameTellsATextList) {
    writeTable("string_unit_kr", TableFile::texts({"하나", "2|3"}));
    const KSExcel list("string_unit_kr");
    EXPECT_EQ(list.rowCount(), 2);
    EXPECT_EQ(list.getString(0), "하나");
    EXPECT_EQ(list.getString(1, 99), "2|3");
    EXPECT_EQ(list.getIntInString(1, 0, 1), 3);
    EXPECT_EQ(list.getIntInString(2, 0, 0), 0);
}

TEST_F(KSExcelTest, FieldsOfACellWrapAround) {
    struct {
        const char* cell;
        int field;
        int expected;
    } cases[] = {
        {"10|20|30", 1, 20}, {"10|20|30", 3, 10}, {"1|2", 5, 2},  {"7", 5, 7},
        {"", 2, 0},          {"4|", 1, 0},        {"8|9", -1, 8},
    };
    for (const auto& c : cases) EXPECT_EQ(KSExcel::getDataInString(c.cell, c.field), c.expected) << c.cell;
}

TEST_F(KSExcelTest, ChecksTheTrailerWhenAsked) {
    ByteBuffer file = units;
    KSFile::Instance()->writeCursor = static_cast<int>(file.size());
    KSFile::Instance()->fsWriteUint32(file, KSFile::crc32(units.data(), units.size()));
    writeTable("unit", file);
    KSExcel table;
    EXPECT_TRUE(table.load("unit", true));

    file.back() ^= 1;
    writeTable("unit", file);
    EXPECT_FALSE(table.load("unit", true));
    EXPECT_EQ(table.rowCount(), 0);
    EXPECT_TRUE(table.load("unit", false));
    EXPECT_EQ(table.findRow(0, 12), 1);
}

TEST_F(KSExcelTest, ADamagedFileGivesAnEmptyTable) {
    KSExcel table;
    const auto expectEmpty = [&](const ByteBuffer& file) {
        writeTable("unit", file);
        EXPECT_FALSE(table.load("unit", false));
        EXPECT_EQ(table.rowCount(), 0);
        EXPECT_EQ(table.getString(0, 0), "");
    };
    for (size_t length = 0; length < units.size(); ++length)
        expectEmpty({units.begin(), units.begin() + length});

    // A count too large, or negative, for the rows, the columns and the first text.
    for (const size_t count : {8, 12, 40, 44}) {
        for (const uint8_t highest : {0x7F, 0xFF}) {
            ByteBuffer plain(units.size());
            CCipher::Decrypt(plain.data(), units.data(), static_cast<int>(units.size()), nullptr);
            plain[count] = highest;
            CCipher::Encrypt(plain.data(), plain.data(), static_cast<int>(plain.size()), nullptr);
            expectEmpty(plain);
        }
    }
    EXPECT_FALSE(table.load("missing", false));
}

// Without rows, any number of columns fits the file.
TEST_F(KSExcelTest, AnEmptyTableIsSearchedWhateverItsWidth) {
    ByteBuffer file = ContentBytes().zeros(8).bigS32(0).bigS32(INT_MAX).bigS32(INT_MAX).bytes;
    CCipher::Encrypt(file.data(), file.data(), static_cast<int>(file.size()), nullptr);
    writeTable("unit", file);
    KSExcel table;
    ASSERT_TRUE(table.load("unit", false));
    EXPECT_EQ(table.findRow(0, 0), -1);
    EXPECT_EQ(table.findRow(INT_MAX - 1, 0), -1);
}

TEST_F(KSExcelTest, ReadsThePackedSample) {
    platform::Files::setFolders(CONTENT_FOLDER, writable);
    KSExcel texts;
    ASSERT_TRUE(texts.load("string_etc_kr", true));
    EXPECT_EQ(texts.getString(5), "예");
}

}  // namespace
