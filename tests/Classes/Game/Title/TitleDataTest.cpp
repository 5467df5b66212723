/*
 * Checks how the title deals with missing, damaged or outdated content before it lets the player
 * sign in. SetUp() copies the content into the test's own package; a test then spoils a table
 * there or offers files on the server, and starts the title. Where the title stops, a popup opens,
 * so the tests move on by asks() and answer() until reachesSignIn() or the end of the game.
 */
#include <chrono>
#include <filesystem>
#include <fstream>

#include "Classes/Game/Data/DesignTables.h"
#include "engine/files/KSFile.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/ArchiveFile.h"
#include "tests/fixtures/ServerTest.h"

namespace fs = std::filesystem;

// The title's check of the tables and its download of what is newer than the package.
class TitleData : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        // The login for the downloads. One test puts a wrong one in its place to make a file fail.
        platform::Settings::Instance().setString("DOWNLOAD_LOGIN", server.downloadLogin);
        // A package of its own, whose tables a test can change.
        fs::copy(CONTENT_FOLDER, package, fs::copy_options::recursive);
        platform::Files::setFolders(package, writable);
    }

    // The version of a file is the time of its last change.
    void offer(const std::string& name, size_t size, int version) {
        // Written first and dated afterwards, since writing sets the time to the present. The
        // version counts seconds from 1970, so 2000 is 33 minutes and 20 seconds after its start.
        platform::Files::replaceFile(patch + name, ByteBuffer(size));
        fs::last_write_time(patch + name, fs::file_time_type::clock::from_sys(
                                              std::chrono::sys_seconds(std::chrono::seconds(version))));
    }
    // Reads the table from the shared content, because the test may have removed or spoiled its
    // own copy. The archive holds this one table.
    void offerTables() {
        std::ifstream table(CONTENT_FOLDER "res/Data/" + tableName, std::ios::binary);
        writeArchive(patch + "data.zip", {{tableName, std::string(std::istreambuf_iterator(table), {})}});
    }

    bool asks() {
        return until([this] { return popup->isVisible(); });
    }
    // Waits until the popup is gone, or the next asks() would take the old one for a new question.
    void answer(bool yes) {
        yes ? popup->doButton0() : popup->doButton1();
        until([this] { return !popup->isVisible(); });
    }
    bool reachesSignIn() {
        return until([this] { return lobby->screen<LobbyTitle>()->subState == TITLE_SIGN_IN; });
    }

    const std::string tableName = "chapter8.dat";
    const std::string table = package + "res/Data/" + tableName;
    KSFile* const file = KSFile::Instance();
};

TEST_F(TitleData, AMissingTableIsFetchedAndThenAllThatIsNewer) {
    fs::remove(table);
    offerTables();
    startTitle();
    ASSERT_TRUE(asks());
    // The table has come before the popup opened, so it was fetched without a question.
    EXPECT_TRUE(file->isFileExistInDownloadFolder(tableName));
    EXPECT_GT(DesignTables::table(TABLE_HERO).rowCount(), 0);

    answer(true);
    ASSERT_TRUE(reachesSignIn());
    EXPECT_EQ(account->resourceVersion, network->dataVersion);
    EXPECT_GT(DesignTables::table(TABLE_HERO).rowCount(), 0);
}

TEST_F(TitleData, ATableThatStaysDamagedEndsInAMessage) {
    fs::remove(table);
    platform::Files::replaceFile(table, bytesOf("abc"));
    startTitle();
    ASSERT_TRUE(asks()) << "the server has no tables";

    // The good table is downloaded now, but the damaged one in the package is still read first.
    offerTables();
    answer(true);
    ASSERT_TRUE(asks()) << "a table of the package hides the one that has come";
    EXPECT_TRUE(file->isFileExistInDownloadFolder(tableName));

    // Without the package's copy the downloaded table is read, and without the archive the server
    // has nothing more to offer.
    fs::remove(table);
    fs::remove(patch + "data.zip");
    answer(true);
    EXPECT_TRUE(reachesSignIn());
}

TEST_F(TitleData, OnlyNewerFilesAreFetched) {
    offer("1.mp3", 100'000, 1000);
    offer("2.mp3", 200'000, 3000);
    offer("3.mp3", 300'000, 1000);
    offer("4.mp3", 400'000, 2001);
    offer("5.mp3", 500'000, 2000);
    // The version that the player has. Files of 2001 and 3000 are newer, while one of exactly 2000
    // is not fetched again.
    network->dataVersion = 2000;
    account->saveRVersion();

    startTitle();
    ASSERT_TRUE(asks());
    EXPECT_NE(popup->text().find("1.4MB"), std::string::npos) << popup->text();
    answer(true);
    ASSERT_TRUE(reachesSignIn());
    for (const auto& [name, isFetched] :
         {std::pair{"1.mp3", false}, {"2.mp3", true}, {"3.mp3", false}, {"4.mp3", true}, {"5.mp3", false}})
        EXPECT_EQ(file->isFileExistInDownloadFolder(name), isFetched) << name;
}

TEST_F(TitleData, NoDownloadNoGame) {
    offer("1.mp3", 1000, 1000);
    startTitle();
    ASSERT_TRUE(asks());
    answer(false);
    EXPECT_TRUE(director.hasEnded());
}

TEST_F(TitleData, AFileThatFailsIsTriedAgainOnceThePlayerHasSeenIt) {
    offer("1.mp3", 1000, 1000);
    platform::Settings::Instance().setString("DOWNLOAD_LOGIN", "sample:guess");
    startTitle();
    ASSERT_TRUE(asks());
    answer(true);
    ASSERT_TRUE(asks());

    // Put right before the popup is answered, since the answer starts the next attempt.
    platform::Settings::Instance().setString("DOWNLOAD_LOGIN", server.downloadLogin);
    answer(true);
    ASSERT_TRUE(reachesSignIn());
    EXPECT_TRUE(file->isFileExistInDownloadFolder("1.mp3"));
}
