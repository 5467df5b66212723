#pragma once

#include <cstdint>
#include <string>

// What the app's Java side passes to the functions that it calls here, under the
// names that its own interface has for them. The environment and the class always
// come first. Such a call may come on any thread.
struct JNIEnv;
using jclass = const struct JavaClassReference*;
using jint = int32_t;
using jfloat = float;
using jstring = const std::string*;

namespace platform {

inline std::string textOf(JNIEnv* /*environment*/, jstring text) { return text ? *text : std::string(); }

}  // namespace platform
