/*
 * Keeps the files of a test apart from those of others: the constructor creates the folders and
 * points platform::Files to them, and the destructor deletes them.
 */
#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>
#include <string_view>

#include "platform/ByteBuffer.h"
#include "platform/Files.h"

// Gives each test an empty package and an empty writable folder of its own.
class GameFolders : public ::testing::Test {
protected:
    GameFolders() {
        // A process that crashed may have left a folder under the same process id.
        std::filesystem::remove_all(root);
        platform::Files::createFolder(package);
        platform::Files::createFolder(writable);
        platform::Files::setFolders(package, writable);
    }

    ~GameFolders() override { std::filesystem::remove_all(root); }

    void writePackage(std::string_view name, const ByteBuffer& bytes) { write(package, name, bytes); }
    void writeDownload(std::string_view name, const ByteBuffer& bytes) {
        write(writable + "asset/", name, bytes);
    }

    static ByteBuffer bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

    // The process id keeps test processes that run side by side apart. This member has to stay
    // above the next two, which are built from it in the order of declaration.
    const std::string root =
        std::filesystem::temp_directory_path() / ("harrowline2-test-" + std::to_string(getpid()) + "/");
    const std::string package = root + "package/";
    const std::string writable = root + "writable/";

private:
    static void write(const std::string& folder, std::string_view name, const ByteBuffer& bytes) {
        const std::string path = folder + std::string(name);
        // The name may contain folders, such as res/Data/, which must exist before the file is
        // written.
        platform::Files::createFolder(std::filesystem::path(path).parent_path());
        ASSERT_TRUE(platform::Files::replaceFile(path, bytes)) << path;
    }
};
