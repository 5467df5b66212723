#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "platform/ByteBuffer.h"

// The app's read-only package and the writable folder that the phone gives it.
// Package names are relative ("res/Data/x.dat"), all other paths are full ones.
namespace platform::Files {

// Set by the start-up program before anything else runs. Both end in "/".
void setFolders(std::string package, std::string writable);
const std::string& writablePath();

std::optional<ByteBuffer> readPackageFile(std::string_view name);
// Reads each part only when it is looked at: meanwhile the file may be replaced, but not
// written to. Nothing for an empty one.
std::optional<SharedBytes> mapPackageFile(std::string_view name);
std::string packagePath(std::string_view name);

bool fileExists(const std::string& path);
std::optional<ByteBuffer> readFile(const std::string& path);

// Puts the content in place only when all of it has reached the disk; otherwise the
// old file stays as it was. A power cut leaves one of the two, whole.
bool replaceFile(const std::string& path, std::span<const uint8_t> content);
bool removeFile(const std::string& path);

// True also for a folder that is there already. Parents are created too.
bool createFolder(const std::string& path);

}  // namespace platform::Files
