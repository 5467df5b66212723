/*
 * Parses JSON text and reads single members without trusting their presence or type. Every reader
 * goes through memberOf(), which turns a missing member into null, and then checks the type before
 * converting, since JsonCpp throws on a conversion that doesn't fit.
 */
#include "platform/services/JsonObject.h"

#include <json/reader.h>

#include <memory>

namespace platform {
namespace {

const Json::Value& memberOf(const Json::Value& object, const std::string& key) {
    // JsonCpp doesn't allow a lookup by key in a list or a text, hence the check. The null value
    // is a static one, so the reference stays valid.
    return object.isObject() ? object[key] : Json::Value::nullSingleton();
}

Json::Value parse(std::string_view text) {
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    Json::Value root;
    try {
        if (reader->parse(text.data(), text.data() + text.size(), &root, nullptr)) return root;
    } catch (const Json::Exception&) {
        // Thrown for a text that nests too deeply.
    }
    return {};
}

}  // namespace

Json::Value parseJsonObject(std::string_view text) {
    Json::Value root = parse(text);
    return root.isObject() ? root : Json::Value();
}

Json::Value parseJsonList(std::string_view text) {
    Json::Value root = parse(text);
    return root.isArray() ? root : Json::Value();
}

std::string textIn(const Json::Value& object, const std::string& key) {
    const Json::Value& value = memberOf(object, key);
    return value.isString() ? value.asString() : std::string();
}

std::string idIn(const Json::Value& object, const std::string& key) {
    const Json::Value& value = memberOf(object, key);
    // A number such as 5.0 counts as whole and gives "5". Values above the signed 64-bit range are
    // left to the unsigned check.
    if (value.isInt64()) return std::to_string(value.asInt64());
    if (value.isUInt64()) return std::to_string(value.asUInt64());
    return textIn(object, key);
}

double numberIn(const Json::Value& object, const std::string& key, double otherwise) {
    const Json::Value& value = memberOf(object, key);
    // The text "12" is no number here and gives the default.
    return value.isNumeric() ? value.asDouble() : otherwise;
}

}  // namespace platform
