#include "Classes/Game/Sdk/ToastAnalytics.h"

#include "platform/Java.h"

namespace {
constexpr auto tracker = "com/toast/sdk/Tracker";
}

ToastAnalytics* ToastAnalytics::Instance() {
    static ToastAnalytics* const instance = new ToastAnalytics;
    return instance;
}

void ToastAnalytics::traceActivation() { platform::Java::Instance().call(tracker, "traceActivation", "()V"); }

void ToastAnalytics::traceDeactivation() {
    platform::Java::Instance().call(tracker, "traceDeactivation", "()V");
}
