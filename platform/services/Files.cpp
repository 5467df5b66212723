/*
 * Reads files whole or maps them into memory, and replaces them by way of a second file that is
 * renamed over the first. Package names become full paths by being joined to the folder from
 * setFolders(), so that call must come first. Failures come back as an empty optional or false,
 * not as exceptions from the file system calls.
 */
#include "platform/services/Files.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

namespace platform::Files {
namespace {

namespace fs = std::filesystem;

std::string packageFolder;
std::string writableFolder;

bool writeToDisk(const std::string& path, std::span<const uint8_t> content) {
    std::FILE* const file = std::fopen(path.c_str(), "wbe");
    if (!file) return false;
    // The content is written as one item, so the result is 1 or a failure. Empty content would
    // give 0 and is let through beforehand.
    const bool written = content.empty() || std::fwrite(content.data(), content.size(), 1, file) == 1;
    // fflush() must come first: fsync() knows nothing of bytes still in the program's own buffer.
    const bool synced = written && std::fflush(file) == 0 && fsync(fileno(file)) == 0;
    // fclose() stands on the left so that it runs even after a failed write.
    return std::fclose(file) == 0 && synced;
}

// Makes a renaming last. Where that fails, a power cut can only bring the old file back.
void syncFolder(const fs::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

}  // namespace

void setFolders(std::string package, std::string writable) {
    packageFolder = std::move(package);
    writableFolder = std::move(writable);
}

const std::string& writablePath() { return writableFolder; }

std::string packagePath(std::string_view name) { return packageFolder + std::string(name); }

std::optional<ByteBuffer> readPackageFile(std::string_view name) { return readFile(packagePath(name)); }

std::optional<SharedBytes> mapPackageFile(std::string_view name) {
    const int file = open(packagePath(name).c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;

    struct stat about{};
    fstat(file, &about);
    const auto size = static_cast<size_t>(about.st_size);
    void* const content = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
    // The mapping outlives the descriptor.
    close(file);
    if (content == MAP_FAILED) return std::nullopt;  // also when it is empty

    // munmap() needs the length again, so the deleter carries it. It runs when the last owner lets
    // go.
    const auto unmap = [size](void* address) { munmap(address, size); };
    return SharedBytes{{static_cast<const uint8_t*>(content), size}, std::shared_ptr<void>(content, unmap)};
}

bool fileExists(const std::string& path) {
    std::error_code error;
    return fs::is_regular_file(path, error);
}

std::optional<ByteBuffer> readFile(const std::string& path) {
    std::error_code error;
    const auto size = fs::file_size(path, error);
    if (error) return std::nullopt;

    std::ifstream file(path, std::ios::binary);
    ByteBuffer content(size);
    // A file that can't be opened, or has shrunk since its size was taken, fails here. An empty
    // one reads as an empty buffer, not as nothing.
    if (!file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(size))) {
        return std::nullopt;
    }
    return content;
}

bool replaceFile(const std::string& path, std::span<const uint8_t> content) {
    // In the same folder, since a rename can't cross file systems; "a.json" is first written as
    // "a.json.new".
    const std::string unfinished = path + ".new";
    if (!writeToDisk(unfinished, content) || std::rename(unfinished.c_str(), path.c_str()) != 0) {
        std::remove(unfinished.c_str());
        return false;
    }
    // After the rename, because it is the folder that records the new name.
    syncFolder(fs::path(path).parent_path());
    return true;
}

bool removeFile(const std::string& path) {
    std::error_code error;
    // The check keeps folders from being removed; for them, and for a missing file, the result is
    // false.
    return fileExists(path) && fs::remove(path, error);
}

bool createFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    // Creating reports false for a folder that already exists, so the folder itself is asked.
    return fs::is_directory(path, error);
}

}  // namespace platform::Files
