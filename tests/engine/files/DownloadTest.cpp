/*
 * Fetches files from a local server through KSDownloadManager and polls until the transfer is
 * over. Each test gets its own patch folder and server, while the manager and KSFile are shared
 * instances. Covered are the two passes of a download, first sizes and then contents, the
 * unpacking of an archive, and failures, which must be logged without the password.
 */
#include <chrono>
#include <string>
#include <thread>

#include "desktop/SampleServer.h"
#include "engine/files/KSDownloadManager.h"
#include "engine/files/KSFile.h"
#include "platform/services/Log.h"
#include "tests/fixtures/ArchiveFile.h"
#include "tests/fixtures/GameFolders.h"

namespace Files = platform::Files;

class Download : public GameFolders {
protected:
    // The folder of what the server offers.
    std::string writePatch() const {
        const std::string folder = root + "patch/";
        Files::createFolder(folder);
        Files::replaceFile(folder + "hero.dat", ByteBuffer(100'000, 'h'));
        Files::replaceFile(folder + "unit.dat", ByteBuffer(20'000, 'u'));
        Files::replaceFile(folder + "broken.zip", bytesOf("no archive"));
        writeArchive(folder + "data.zip", {{"res/Data/hero.dat", "packed"}});
        return folder;
    }

    // Asks for a file and follows it as the game does, frame by frame. True when it worked.
    bool download(const std::string& url, const std::string& name, const std::string& login) {
        manager->download(url + name, file->getFullPath(name), login, name);
        // The limit keeps a transfer that hangs from stopping the whole run.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (manager->busy && std::chrono::steady_clock::now() < limit) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_FALSE(manager->busy) << url;
        return !manager->failed;
    }
    bool download(const std::string& name) { return download(url, name, server.downloadLogin); }

    // Members are set up in this order: the server needs the folder and the address needs the
    // server's port, so they must not be swapped.
    const std::string patch = writePatch();
    SampleServer server = SampleServer({"--patch", patch});
    const std::string url = "http://127.0.0.1:" + std::to_string(server.downloadPort) + "/live1/7/";
    KSDownloadManager* const manager = KSDownloadManager::Instance();
    KSFile* const file = KSFile::Instance();
};

TEST_F(Download, AddsUpSizesAndThenFetchesTheFiles) {
    // In this mode a download asks for the size alone: 100,000 and 20,000 bytes add up to 120
    // kilobytes of 1000, and no file is written.
    manager->setGetContentsSize();
    EXPECT_TRUE(download("hero.dat"));
    EXPECT_EQ(manager->contentLength, 100'000);
    EXPECT_TRUE(download("unit.dat"));
    EXPECT_EQ(manager->contentLength, 20'000);
    EXPECT_EQ(manager->totalKilobytes, 120);
    EXPECT_FALSE(file->isFileExistInDownloadFolder("hero.dat"));

    manager->setDownloadContents();
    EXPECT_TRUE(download("hero.dat"));
    EXPECT_TRUE(download("unit.dat"));
    EXPECT_EQ(manager->contentLength, 20'000);
    // contentLength and fileBytes belong to the last file, while totalBytes runs on across both.
    EXPECT_EQ(manager->fileBytes, 20'000);
    EXPECT_EQ(manager->totalBytes, 120'000);
    EXPECT_EQ(file->loadFileFromDownloadFolder("hero.dat"), ByteBuffer(100'000, 'h'));
}

TEST_F(Download, UnpacksAnArchiveIntoTheDownloadFolder) {
    EXPECT_TRUE(download("data.zip"));
    // 0 means that unpacking worked. The archive itself is gone afterwards.
    EXPECT_EQ(manager->join(), 0);
    EXPECT_EQ(file->loadFileFromDownloadFolder("res/Data/hero.dat"), bytesOf("packed"));
    EXPECT_FALSE(file->isFileExistInDownloadFolder("data.zip"));
}

TEST_F(Download, TellsOfEachFailureButNotThePassword) {
    std::string log;
    // The reader writes to the local log, so it is removed below before log ends.
    platform::setLogReader([&](auto, auto, std::string_view text) { log.append(text).append("\n"); });
    const std::string login = server.downloadLogin;
    // The first login has a wrong password. The file address names a file that exists, so that
    // case fails for its scheme and not for a missing file.
    struct {
        std::string url;
        std::string name;
        std::string login;
    } const cases[] = {
        {url, "hero.dat", "sample:guess"},
        {url, "missing.dat", login},
        {url, "missing.zip", login},
        {url, "broken.zip", login},
        {url, "no/folder/for/hero.dat", login},
        {"http://127.0.0.1:1/", "hero.dat", login},
        {"file://" + patch, "hero.dat", login},
    };
    for (const auto& c : cases) {
        EXPECT_FALSE(download(c.url, c.name, c.login)) << c.url << c.name;
        EXPECT_NE(manager->join(), 0);
        EXPECT_NE(log.find(c.name + ": "), std::string::npos) << log;
        // What follows the colon in the login is the password, guess in the first case.
        EXPECT_EQ(log.find(c.login.substr(c.login.find(':') + 1)), std::string::npos) << log;
        // Otherwise a name logged for an earlier case could satisfy the check of a later one.
        log.clear();
    }
    platform::setLogReader({});
    EXPECT_FALSE(file->isFileExistInDownloadFolder("missing.zip"));
    EXPECT_FALSE(file->isFileExistInDownloadFolder("broken.zip"));

    // A failure must not stick to the shared manager.
    EXPECT_TRUE(download("hero.dat"));
}
