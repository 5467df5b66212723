/*
 * Passes each report straight on to the Java class of the tracker and keeps nothing itself.
 * Methods are found by their names as text, so a wrong name or a changed argument is not noticed
 * when this is compiled; both have to match the Java side.
 */
#include "Classes/Game/Sdk/AdbrixAnalytics.h"

#include "platform/services/Java.h"

namespace {
constexpr platform::JavaClass tracker("com/adbrix/sdk/Tracker");
}

AdbrixAnalytics* AdbrixAnalytics::Instance() {
    // Made on the first call and never deleted, so the pointer stays valid until the process ends.
    static AdbrixAnalytics* const instance = new AdbrixAnalytics;
    return instance;
}

void AdbrixAnalytics::startSession() { tracker.call("startSession"); }

void AdbrixAnalytics::endSession() { tracker.call("endSession"); }

void AdbrixAnalytics::protectSessionTracking() { tracker.call("protectSessionTracking"); }

void AdbrixAnalytics::setUserID(const std::string& id) { tracker.call("setUserId", id); }

void AdbrixAnalytics::initPush() { tracker.call("liveOpsInitalize"); }  // spelt so there

void AdbrixAnalytics::setPushOnOff(bool on) { tracker.call("enablePush", on); }

void AdbrixAnalytics::firstTimeExperience(const std::string& milestone) {
    tracker.call("firstTimeExperience", milestone);
}

void AdbrixAnalytics::firstTimeExperience(const std::string& milestone, const std::string& detail) {
    // Calls the same Java name with one more text, which needs an overload of its own there.
    tracker.call("firstTimeExperience", milestone, detail);
}

void AdbrixAnalytics::retention(const std::string& activity) { tracker.call("retention", activity); }

void AdbrixAnalytics::retention(const std::string& activity, const std::string& detail) {
    tracker.call("retention", activity, detail);
}

void AdbrixAnalytics::purchaseTracking(const std::string& orderId, const std::string& productId,
                                       const std::string& productName, double price, double discount,
                                       int quantity, const std::string& market) {
    // The order and the types count here: five of the seven arguments are either texts side by
    // side or a pair of doubles, and a swap would still compile.
    tracker.call("purchaseTracking", orderId, productId, productName, price, discount, quantity, market);
}
