#include <minizip/unzip.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>

#include "engine/files/KSDownloadManager.h"
#include "platform/services/Files.h"

namespace Files = platform::Files;

namespace {

constexpr size_t longestName = 512;
constexpr size_t pieceSize = 8192;

// The name of the current entry, empty when it can't be used. Archives come from
// outside: none of their names may lead out of the folder.
std::string readName(unzFile archive) {
    unz_file_info64 entry;
    std::array<char, longestName + 1> buffer{};
    if (unzGetCurrentFileInfo64(archive, &entry, buffer.data(), longestName, nullptr, 0, nullptr, 0) !=
            UNZ_OK ||
        entry.size_filename > longestName) {
        return {};
    }

    const std::filesystem::path name = buffer.data();
    const bool leadsOut = name.is_absolute() || std::find(name.begin(), name.end(), "..") != name.end();
    return leadsOut ? std::string() : name.string();
}

bool unpackFile(unzFile archive, const std::string& path) {
    if (unzOpenCurrentFile(archive) != UNZ_OK) return false;

    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    std::array<char, pieceSize> piece;
    int length = 0;
    while (file && (length = unzReadCurrentFile(archive, piece.data(), piece.size())) > 0) {
        file.write(piece.data(), length);
    }
    file.close();

    // Closing an entry tests its checksum, but only when all of its bytes were there.
    const bool complete = length == 0 && unzeof(archive) == 1;
    return unzCloseCurrentFile(archive) == UNZ_OK && complete && file;
}

bool unpackEntry(unzFile archive, const std::string& folder) {
    const std::string name = readName(archive);
    if (name.empty()) return false;

    const std::string path = folder + name;
    if (path.ends_with('/')) return Files::createFolder(path);
    if (!Files::createFolder(std::filesystem::path(path).parent_path())) return false;

    // A file that the game has already stays whole until the new one is.
    const std::string unfinished = folder + ".unfinished";
    if (unpackFile(archive, unfinished) && std::rename(unfinished.c_str(), path.c_str()) == 0) return true;
    Files::removeFile(unfinished);
    return false;
}

}  // namespace

bool KSDownloadManager::uncompress(const std::string& zipPath, const std::string& folder) {
    const std::unique_ptr<void, decltype(&unzClose)> archive(unzOpen64(zipPath.c_str()), unzClose);
    unz_global_info64 content;
    if (!archive || unzGetGlobalInfo64(archive.get(), &content) != UNZ_OK) return false;

    for (uint64_t entry = 0; entry < content.number_entry; ++entry) {
        if (entry > 0 && unzGoToNextFile(archive.get()) != UNZ_OK) return false;
        if (!unpackEntry(archive.get(), folder)) return false;
    }
    return true;
}
