#include "engine/files/KSFile.h"

#include <limits>

#include "tests/fixtures/GameFolders.h"

namespace {

class KSFileTest : public GameFolders {
protected:
    KSFile& file = *KSFile::Instance();
};

TEST_F(KSFileTest, ThePackageWinsOverTheDownloadFolder) {
    writePackage("res/Data/both", bytesOf("package"));
    writeDownload("both", bytesOf("download"));
    writeDownload("later", bytesOf("download"));

    file.readCursor = 5;
    EXPECT_EQ(file.loadFileFromRes("both", "res/Data/"), bytesOf("package"));
    EXPECT_EQ(file.readCursor, 0);
    EXPECT_EQ(file.loadFileFromRes("later", "res/Data/"), bytesOf("download"));
    EXPECT_FALSE(file.loadFileFromRes("neither", "res/Data/"));
}

TEST_F(KSFileTest, KeepsTheGamesOwnFiles) {
    const ByteBuffer large(120'000, 7);
    file.writeCursor = 120'000;
    ASSERT_TRUE(file.writeApplicationData(large, "save"));
    EXPECT_EQ(file.readApplicationData("save"), ByteBuffer(99'999, 7));

    file.writeCursor = 2;
    ASSERT_TRUE(file.writeApplicationData(large, "save"));
    EXPECT_EQ(file.readApplicationData("save"), ByteBuffer(2, 7));

    EXPECT_FALSE(file.writeApplicationData(large, "no such folder/save"));
    EXPECT_TRUE(file.removeApplicationData("save"));
    EXPECT_FALSE(file.findApplicationData("save"));
    EXPECT_FALSE(file.readApplicationData("save"));
}

TEST_F(KSFileTest, WritesWhatItReads) {
    ByteBuffer buffer;
    file.writeCursor = 0;
    file.fsWriteUint16(buffer, 0x8102);
    file.fsWriteUint16J(buffer, 0x8102);
    file.fsWriteSint32(buffer, -2);
    file.fsWriteUint32J(buffer, 0x81020304);
    file.fsWriteUint64(buffer, 0x8102030405060708);
    file.fsWriteSTDStringJ(buffer, "ab");
    EXPECT_EQ(buffer,
              ByteBuffer({0x02, 0x81, 0x81, 0x02, 0xFE, 0xFF, 0xFF, 0xFF, 0x81, 0x02, 0x03, 0x04, 0x08,
                          0x07, 0x06, 0x05, 0x04, 0x03, 0x02, 0x81, 0,    0,    0,    2,    'a',  'b'}));

    file.readCursor = 0;
    EXPECT_EQ(file.fsReadSint16(buffer), -0x7EFE);
    EXPECT_EQ(file.fsReadUint16J(buffer), 0x8102);
    EXPECT_EQ(file.fsReadSint32(buffer), -2);
    EXPECT_EQ(file.fsReadUint32J(buffer), 0x81020304);
    EXPECT_EQ(file.fsReadUint64(buffer), 0x8102030405060708);
    char text[3] = "xx";
    file.fsReadStringJ(buffer, text, sizeof text);
    EXPECT_STREQ(text, "ab");
}

TEST_F(KSFileTest, SomeReadsPastTheEndMoveOn) {
    const ByteBuffer source(4, 0xFF);
    file.readCursor = 1;
    EXPECT_EQ(file.fsReadSint32(source), 0);
    EXPECT_EQ(file.readCursor, 1);
    EXPECT_EQ(file.fsReadUint32(source), 0u);
    EXPECT_EQ(file.readCursor, 5);
    EXPECT_EQ(file.fsReadSint32J(source), 0);
    EXPECT_EQ(file.readCursor, 9);
    EXPECT_EQ(file.fsReadUint64(source), 0u);
    EXPECT_EQ(file.readCursor, 17);
}

TEST_F(KSFileTest, ADamagedLengthReadsNothing) {
    constexpr int last = std::numeric_limits<int>::max();
    struct {
        ByteBuffer source;
        std::string expected;
        int cursor;
    } cases[] = {
        {{0, 0, 0, 3, 'a', 0, 'b'}, "+a", 7},  // a zero byte ends the text
        {{0, 0, 0, 0, 'a'}, "+", 4},
        {{0, 0, 0, 2, 'a'}, "+", 6},
        {{0x7F, 0xFF, 0xFF, 0xFF, 'a'}, "+", last},
        {{0xFF, 0xFF, 0xFF, 0xFF, 'a'}, "+", 4},
    };
    for (const auto& c : cases) {
        file.readCursor = 0;
        std::string text = "+";
        file.fsReadSTDStringJ(c.source, text);
        EXPECT_EQ(text, c.expected);
        EXPECT_EQ(file.readCursor, c.cursor);
        EXPECT_EQ(file.fsReadUint64(c.source), 0u);
    }
}

TEST_F(KSFileTest, ReadsAListOfTexts) {
    writePackage("res/Data/list", {0, 0, 0, 2, 9, 9, 9, 9,                  //
                                   9, 9, 9, 9, 9, 9, 0, 0, 0, 2, 'a', 'b',  //
                                   9, 9, 9, 9, 9, 9, 0, 0, 0, 1, 'c'});
    EXPECT_EQ(file.loadStringData("list"), std::vector<std::string>({"ab", "c"}));
    writePackage("res/Data/list", {0x7F, 0xFF, 0xFF, 0xFF, 9});
    EXPECT_TRUE(file.loadStringData("list").empty());
}

TEST_F(KSFileTest, ChecksumIsTheCommonCrc32) {
    EXPECT_EQ(KSFile::crc32(bytesOf("abc").data(), 3), 0x352441C2u);
}

}  // namespace
