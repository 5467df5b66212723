#include "platform/services/Files.h"

#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

namespace platform::Files {
namespace {

namespace fs = std::filesystem;

std::string packageFolder;
std::string writableFolder;

}  // namespace

void setFolders(std::string package, std::string writable) {
    packageFolder = std::move(package);
    writableFolder = std::move(writable);
}

const std::string& writablePath() { return writableFolder; }

std::string packagePath(std::string_view name) { return packageFolder + std::string(name); }

bool packageFileExists(std::string_view name) { return fileExists(packagePath(name)); }

std::optional<ByteBuffer> readPackageFile(std::string_view name) { return readFile(packagePath(name)); }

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
    if (!file.read(reinterpret_cast<char*>(content.data()), static_cast<std::streamsize>(size))) {
        return std::nullopt;
    }
    return content;
}

bool replaceFile(const std::string& path, std::span<const uint8_t> content) {
    const std::string unfinished = path + ".new";
    std::ofstream file(unfinished, std::ios::binary | std::ios::trunc);
    file.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    file.close();

    std::error_code error;
    if (file) fs::rename(unfinished, path, error);
    if (file && !error) return true;

    fs::remove(unfinished, error);
    return false;
}

bool removeFile(const std::string& path) {
    std::error_code error;
    return fileExists(path) && fs::remove(path, error);
}

bool createFolder(const std::string& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return fs::is_directory(path, error);
}

}  // namespace platform::Files
