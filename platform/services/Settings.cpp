/*
 * Holds the whole settings file in memory as one JSON object. Reading looks only at that object,
 * while a change goes through set() or remove() and rewrites the entire file. The typed getters
 * check an entry's type first and fall back to the default.
 */
#include "platform/services/Settings.h"

#include <json/writer.h>

#include <span>
#include <utility>

#include "platform/services/Files.h"
#include "platform/services/JsonObject.h"
#include "platform/services/Log.h"

namespace platform {
namespace {

// An empty table for a file that is missing or damaged.
Json::Value readSettings(const std::string& path) {
    const ByteBuffer file = Files::readFile(path).value_or(ByteBuffer());
    const Json::Value settings = parseJsonObject({reinterpret_cast<const char*>(file.data()), file.size()});
    // The entries must be an object even when nothing was read, because looking up and removing by
    // key need one.
    return settings.isNull() ? Json::objectValue : settings;
}

}  // namespace

Settings& Settings::Instance() {
    // The folder is taken at the first use, so Files::setFolders() must have run by then.
    static Settings& settings = *new Settings(Files::writablePath());
    return settings;
}

// The path is declared before the entries and so is ready when they are read from it.
Settings::Settings(const std::string& folder) : path(folder + "settings.json"), entries(readSettings(path)) {}

std::string Settings::getString(std::string_view key, std::string_view missing) const {
    const Json::Value& value = get(key);
    return value.isString() ? value.asString() : std::string(missing);
}

int Settings::getInt(std::string_view key, int missing) const {
    const Json::Value& value = get(key);
    // A number outside the range of int also gives the default.
    return value.isInt() ? value.asInt() : missing;
}

bool Settings::getBool(std::string_view key, bool missing) const {
    const Json::Value& value = get(key);
    return value.isBool() ? value.asBool() : missing;
}

ByteBuffer Settings::getData(std::string_view key) const {
    const Json::Value& value = get(key);
    if (!value.isArray()) return {};

    ByteBuffer data;
    // An element that isn't an int becomes 0 instead of being skipped, so the later bytes keep
    // their places. Larger numbers keep their low eight bits: 300 gives 44.
    for (const Json::Value& byte : value)
        data.push_back(byte.isInt() ? static_cast<uint8_t>(byte.asInt()) : 0);
    return data;
}

void Settings::setString(std::string_view key, std::string_view value) { set(key, std::string(value)); }

void Settings::setInt(std::string_view key, int value) { set(key, value); }

void Settings::setBool(std::string_view key, bool value) { set(key, value); }

// A list of numbers, since a JSON text can't hold every byte.
void Settings::setData(std::string_view key, const ByteBuffer& value) {
    Json::Value bytes(Json::arrayValue);
    // The bytes 0x00 and 0xFF are stored as [0, 255].
    for (const uint8_t byte : value) bytes.append(byte);
    set(key, std::move(bytes));
}

void Settings::remove(std::string_view key) {
    Json::Value removed;
    // Removing an unknown key doesn't touch the disk.
    if (entries.removeMember(std::string(key), &removed)) save();
}

// The const lookup gives null for an unknown key and adds no entry.
const Json::Value& Settings::get(std::string_view key) const { return entries[std::string(key)]; }

void Settings::set(std::string_view key, Json::Value value) {
    // This lookup, unlike the one in get(), adds a null entry for a new key. It differs from what
    // the setters pass, so a new key is always saved.
    Json::Value& entry = entries[std::string(key)];
    // Spares the disk a full rewrite when nothing changes. The type counts too: 1 in place of true
    // is a change.
    if (entry == value) return;

    entry = std::move(value);
    save();
}

void Settings::save() const {
    Json::StreamWriterBuilder writer;
    writer["emitUTF8"] = true;
    const std::string text = Json::writeString(writer, entries);
    const std::span bytes(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    // After a failure the change still holds in memory, and the next save writes it along with the
    // rest.
    if (!Files::replaceFile(path, bytes)) {
        log(LogPriority::Error, "Settings", "could not be saved to " + path);
    }
}

}  // namespace platform
