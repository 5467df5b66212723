/*
 * Keeps a table of handlers that stand for Java methods and passes calls on to them. One mutex
 * guards the table and the list of recorded calls, but isn't held while a handler runs.
 */
#include "platform/services/Java.h"

#include <utility>

namespace platform {
namespace {

// Class "a/B", method "open" and signature "(I)V" give "a/B.open(I)V", so overloads stay apart.
std::string keyOf(std::string_view className, std::string_view method, std::string_view signature) {
    return std::string(className).append(".").append(method).append(signature);
}

}  // namespace

Java& Java::Instance() {
    static Java& java = *new Java;
    return java;
}

void Java::answer(std::string_view className, std::string_view method, std::string_view signature,
                  Handler handler) {
    std::lock_guard lock(mutex);
    handlers.insert_or_assign(keyOf(className, method, signature), std::move(handler));
}

std::optional<JavaValue> Java::call(std::string_view className, std::string_view method,
                                    std::string_view signature, JavaArguments arguments) {
    Handler handler;
    {
        std::lock_guard lock(mutex);
        // Recorded before the lookup, so calls without a handler are listed too.
        if (keepsCalls)
            calls.push_back({std::string(className), std::string(method), std::string(signature), arguments});

        const auto found = handlers.find(keyOf(className, method, signature));
        if (found == handlers.end()) return std::nullopt;
        // Copied so that it can run after the lock is released: a handler may then use call() or
        // answer() itself without a deadlock, and replacing it meanwhile does no harm.
        handler = found->second;
    }
    return handler(arguments);
}

}  // namespace platform
