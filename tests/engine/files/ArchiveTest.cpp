/*
 * Writes small zip files, damages some of them and checks what KSDownloadManager::uncompress
 * leaves in the target folder. Intact archives must unpack, also over an earlier result. Names
 * that lead elsewhere, broken content and failing writes must make it return false, and then an
 * older file stays as it was and no partial one appears.
 */
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <string>
#include <string_view>

#include "engine/files/KSDownloadManager.h"
#include "tests/fixtures/ArchiveFile.h"
#include "tests/fixtures/GameFolders.h"

namespace Files = platform::Files;

class Archive : public GameFolders {
protected:
    std::string textOf(const std::string& name) const {
        const auto content = Files::readFile(folder + name);
        // This text keeps a missing file apart from an empty one.
        return content ? std::string(content->begin(), content->end()) : "no file";
    }

    const std::string path = root + "patch.zip";
    const std::string folder = writable + "inner/folder/";
};

TEST_F(Archive, UnpacksIntoFoldersThatItCreates) {
    const std::string large(100'000, 'x');
    // A name that ends in a slash is a folder. res/ comes after a file inside it, so a folder that
    // is already there must not be an error.
    writeArchive(path, {{"res/Data/deep/table.dat", "table"},
                        {"empty/", ""},
                        {"res/", ""},
                        {"res/none", ""},
                        {"large", large}});

    // A second time over what is there.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(KSDownloadManager::uncompress(path, folder));
        EXPECT_EQ(textOf("res/Data/deep/table.dat"), "table");
        EXPECT_EQ(textOf("res/none"), "");
        EXPECT_EQ(textOf("large"), large);
        EXPECT_TRUE(std::filesystem::is_directory(folder + "empty"));
    }
}

TEST_F(Archive, RefusesNamesThatLeadOutOfTheFolder) {
    // What counts is the part between slashes: two dots alone are refused even where the path
    // would stay inside, as in a/.., while ..a merely begins with them.
    struct {
        std::string name;
        bool accepted;
    } const cases[] = {
        {"../outside", false},
        {"a/../../outside", false},
        {"a/..", false},
        {"../", false},
        {root + "outside", false},
        {"", false},
        {std::string(300, 'd').append("/").append(212, 'f'), false},  // 513 bytes
        {"..\\outside", true},                                        // one plain name
        {"..a/b..", true},
        {"./a//b", true},
    };
    for (const auto& c : cases) {
        writeArchive(path, {{c.name, "hostile"}});
        EXPECT_EQ(KSDownloadManager::uncompress(path, folder), c.accepted) << c.name;
    }
    EXPECT_EQ(textOf("..\\outside"), "hostile");
    for (const auto& file : std::filesystem::recursive_directory_iterator(root)) {
        EXPECT_NE(file.path().filename(), "outside");
    }
}

TEST_F(Archive, KeepsTheOldFileWhenTheNewOneIsDamaged) {
    writeArchive(path, {{"a.ani", std::string(1000, 'n')}});
    const ByteBuffer whole = *Files::readFile(path);
    // A zip gives the sizes both before the data and in the directory at its end, so each
    // occurrence is replaced. Changing the letters works because the content is stored
    // uncompressed.
    const auto replace = [&](std::string_view old, std::string_view changed) {
        std::string bytes(whole.begin(), whole.end());
        for (size_t at = 0; (at = bytes.find(old, at)) != std::string::npos; at += old.size()) {
            bytes.replace(at, old.size(), changed);
        }
        return bytesOf(bytes);
    };
    struct {
        const char* damage;
        ByteBuffer archive;
    } const cases[] = {
        {"another content", replace("nnnn", "nnnm")},
        {"shorter than it says", replace({"\xE8\3\0\0", 4}, {"\xE9\3\0\0", 4})},
        {"cut off", {whole.begin(), whole.begin() + whole.size() / 2}},
        {"no archive", bytesOf("<html>")},
    };
    Files::createFolder(folder);
    for (const auto& c : cases) {
        Files::replaceFile(folder + "a.ani", bytesOf("old"));
        Files::replaceFile(path, c.archive);
        EXPECT_FALSE(KSDownloadManager::uncompress(path, folder)) << c.damage;
        EXPECT_EQ(textOf("a.ani"), "old") << c.damage;
    }
    EXPECT_FALSE(KSDownloadManager::uncompress(root + "missing.zip", folder));
}

TEST_F(Archive, FailsOnAFullDisk) {
    writeArchive(path, {{"a.ani", std::string(1000, 'n')}});
    // Writing past the limit sends this signal, which would end the process. Ignored, it lets the
    // write fail with an error instead.
    signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited;
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // The hard limit stays as it is, so that the soft one can be raised again.
    const rlimit full = {100, unlimited.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    const bool unpacked = KSDownloadManager::uncompress(path, folder);
    // Lifted before the checks, because it holds for whatever file the process writes.
    setrlimit(RLIMIT_FSIZE, &unlimited);

    EXPECT_FALSE(unpacked);
    EXPECT_EQ(textOf("a.ani"), "no file");
}
