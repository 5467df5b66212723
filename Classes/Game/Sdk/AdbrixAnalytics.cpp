#include "Classes/Game/Sdk/AdbrixAnalytics.h"

#include "platform/Java.h"

namespace {

constexpr auto tracker = "com/adbrix/sdk/Tracker";

void report(const char* method) { platform::Java::Instance().call(tracker, method, "()V"); }

}  // namespace

AdbrixAnalytics* AdbrixAnalytics::Instance() {
    static AdbrixAnalytics* const instance = new AdbrixAnalytics;
    return instance;
}

void AdbrixAnalytics::startSession() { report("startSession"); }

void AdbrixAnalytics::endSession() { report("endSession"); }

void AdbrixAnalytics::protectSessionTracking() { report("protectSessionTracking"); }
