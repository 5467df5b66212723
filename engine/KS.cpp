/*
 * Asks Java for the kind of network; without an int answer, returns 1.
 */
#include "engine/KS.h"

#include "platform/Java.h"

int KS::isConnected() {
    const auto kind = platform::Java::Instance().call("com/Veltra/lib/NetworkUtility", "isConnected", "()I");
    const int* const number = kind ? std::get_if<int>(&*kind) : nullptr;
    return number ? *number : 1;
}
