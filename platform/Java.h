#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace platform {

// An object on the Java side, known by its class.
struct JavaObject {
    std::string className;

    friend bool operator==(const JavaObject&, const JavaObject&) = default;
};

using JavaValue =
    std::variant<std::monostate, bool, int, float, std::string, JavaObject, std::vector<std::string>>;
using JavaArguments = std::vector<JavaValue>;

struct JavaCall {
    std::string className;
    std::string method;
    std::string signature;
    JavaArguments arguments;
};

// The road into the app's Java side. Whoever stands in for it answers methods by
// class, name and signature; every call is kept, so that a test can read it.
class Java {
public:
    using Handler = std::function<JavaValue(const JavaArguments&)>;

    static Java& Instance();

    void answer(std::string_view className, std::string_view method, std::string_view signature,
                Handler handler);

    // Nothing for a method that the Java side lacks. An object's methods are
    // called by its class name.
    std::optional<JavaValue> call(std::string_view className, std::string_view method,
                                  std::string_view signature, JavaArguments arguments = {});

    std::vector<JavaCall> calls;

private:
    std::map<std::string, Handler, std::less<>> handlers;
};

}  // namespace platform
