#pragma once

#include <functional>
#include <map>
#include <mutex>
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
    std::variant<std::monostate, bool, int, float, double, std::string, JavaObject, std::vector<std::string>>;
using JavaArguments = std::vector<JavaValue>;

struct JavaCall {
    std::string className;
    std::string method;
    std::string signature;
    JavaArguments arguments;
};

// The road into the app's Java side. Whoever stands in for it answers methods by
// class, name and signature. Any thread may call.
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

    // For tests, which read what was called. The list is never shortened.
    bool keepsCalls = false;
    std::vector<JavaCall> calls;

private:
    std::mutex mutex;
    std::map<std::string, Handler, std::less<>> handlers;
};

// How a method's signature writes a type.
constexpr std::string_view javaType(bool) { return "Z"; }
constexpr std::string_view javaType(int) { return "I"; }
constexpr std::string_view javaType(float) { return "F"; }
constexpr std::string_view javaType(double) { return "D"; }
constexpr std::string_view javaType(const char*) { return "Ljava/lang/String;"; }
constexpr std::string_view javaType(const std::string&) { return "Ljava/lang/String;"; }
constexpr std::string_view javaType(const std::vector<std::string>&) { return "[Ljava/lang/String;"; }

// The static methods of one Java class. Their signatures follow from the types of
// the arguments and of the result.
class JavaClass {
public:
    constexpr explicit JavaClass(std::string_view name) : name(name) {}

    // False when the Java side lacks the method.
    template <typename... Arguments>
    bool call(std::string_view method, const Arguments&... arguments) const {
        return ask("V", method, arguments...).has_value();
    }

    // An empty or zero result when the Java side lacks the method.
    template <typename Result, typename... Arguments>
    Result get(std::string_view method, const Arguments&... arguments) const {
        return getOr(Result(), method, arguments...);
    }

    template <typename Result, typename... Arguments>
    Result getOr(Result missing, std::string_view method, const Arguments&... arguments) const {
        const std::optional<JavaValue> answer = ask(javaType(missing), method, arguments...);
        const Result* const result = answer ? std::get_if<Result>(&*answer) : nullptr;
        return result ? *result : missing;
    }

private:
    template <typename... Arguments>
    std::optional<JavaValue> ask(std::string_view result, std::string_view method,
                                 const Arguments&... arguments) const {
        std::string signature = "(";
        (signature.append(javaType(arguments)), ...);
        signature.append(")").append(result);
        return Java::Instance().call(name, method, signature, {JavaValue(arguments)...});
    }

    std::string_view name;
};

}  // namespace platform
