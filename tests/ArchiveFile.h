#pragma once

#include <gtest/gtest.h>
#include <minizip/zip.h>

#include <string>
#include <utility>
#include <vector>

// Writes an archive of these names and contents. They are packed at level 0, which
// leaves them readable: a test can find and damage them.
inline void writeArchive(const std::string& path,
                         const std::vector<std::pair<std::string, std::string>>& entries) {
    const zipFile archive = zipOpen64(path.c_str(), APPEND_STATUS_CREATE);
    for (const auto& [name, content] : entries) {
        zipOpenNewFileInZip(archive, name.c_str(), nullptr, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED, 0);
        zipWriteInFileInZip(archive, content.data(), content.size());
        zipCloseFileInZip(archive);
    }
    ASSERT_EQ(zipClose(archive, nullptr), ZIP_OK);
}
