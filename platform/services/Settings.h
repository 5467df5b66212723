#pragma once

#include <json/value.h>

#include <string>
#include <string_view>

#include "platform/ByteBuffer.h"

namespace platform {

// The phone's key/value store for small settings, a JSON file in the writable
// folder. Every change is written at once; an entry that is missing or of another
// type reads as the default given.
class Settings {
public:
    static Settings& Instance();
    explicit Settings(const std::string& folder);  // those of another game

    std::string getString(std::string_view key, std::string_view missing = {}) const;
    int getInt(std::string_view key, int missing = 0) const;
    bool getBool(std::string_view key, bool missing = false) const;
    ByteBuffer getData(std::string_view key) const;

    void setString(std::string_view key, std::string_view value);
    void setInt(std::string_view key, int value);
    void setBool(std::string_view key, bool value);
    void setData(std::string_view key, const ByteBuffer& value);
    void remove(std::string_view key);

private:
    const Json::Value& get(std::string_view key) const;
    void set(std::string_view key, Json::Value value);
    void save() const;

    std::string path;
    Json::Value entries;
};

}  // namespace platform
