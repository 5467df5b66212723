/*
 * Parses a JSON text and reads members by type, with a null value, an empty string or 0 for what
 * is missing or of another kind. The null from a failed parse passes through memberOf too, so a
 * caller may read on without checking.
 */
#include "platform/JsonObject.h"

#include <json/reader.h>

#include <memory>

namespace platform {
namespace {

const Json::Value& memberOf(const Json::Value& object, const std::string& key) {
    // Looking up a key in an array or a text is an error in jsoncpp, hence the test.
    return object.isObject() ? object[key] : Json::Value::nullSingleton();
}

}  // namespace

Json::Value parseJsonObject(std::string_view text) {
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    Json::Value root;
    try {
        if (reader->parse(text.data(), text.data() + text.size(), &root, nullptr) && root.isObject())
            return root;
    } catch (const Json::Exception&) {
        // Thrown for a text that nests too deeply.
    }
    return {};
}

std::string textIn(const Json::Value& object, const std::string& key) {
    const Json::Value& value = memberOf(object, key);
    return value.isString() ? value.asString() : std::string();
}

double numberIn(const Json::Value& object, const std::string& key) {
    const Json::Value& value = memberOf(object, key);
    return value.isNumeric() ? value.asDouble() : 0;
}

}  // namespace platform
