/*
 * Hands each report to the static methods of a Java tracker. Only the result of the start is kept
 * here; the other methods pass their arguments on unchanged and don't look at that result.
 */
#include "Classes/Game/Sdk/ToastAnalytics.h"

#include "platform/services/Java.h"

namespace {
constexpr platform::JavaClass tracker("com/toast/sdk/Tracker");
}

ToastAnalytics* ToastAnalytics::Instance() {
    static ToastAnalytics* const instance = new ToastAnalytics;
    return instance;
}

int ToastAnalytics::initializeSdk(const std::string& appKey, const std::string& companyId,
                                  const std::string& version, bool flag) {
    // The fallback of -1 equals the value before the start, so isReady stays false if no result
    // comes back.
    initResult = tracker.getOr(-1, "initializeSdk", appKey, companyId, version, flag);
    return initResult;
}

void ToastAnalytics::setUserId(const std::string& id) { tracker.call("setUserId", id); }

void ToastAnalytics::traceActivation() { tracker.call("traceActivation"); }

void ToastAnalytics::traceDeactivation() { tracker.call("traceDeactivation"); }

// The amount goes out as given: whether money was spent or gained is told by the method alone.
void ToastAnalytics::traceMoneyConsumption(const std::string& code, const std::string& type, int amount,
                                           int level) {
    tracker.call("traceMoneyConsumption", code, type, amount, level);
}

void ToastAnalytics::traceMoneyAcquisition(const std::string& code, const std::string& type, int amount,
                                           int level) {
    tracker.call("traceMoneyAcquisition", code, type, amount, level);
}

void ToastAnalytics::tracePurchase(const std::string& item, float price, const std::string& currency,
                                   int level) {
    tracker.call("tracePurchase", item, price, currency, level);
}

void ToastAnalytics::traceLevelUp(int level) { tracker.call("traceLevelUp", level); }

void ToastAnalytics::traceFriendCount(int count) { tracker.call("traceFriendCount", count); }

// Type comes before code here, but after it in the two money methods. All are strings, so the
// compiler won't notice a swap.
void ToastAnalytics::traceEvent(const std::string& type, const std::string& code, const std::string& first,
                                const std::string& second, int value, int level) {
    tracker.call("traceEvent", type, code, first, second, value, level);
}
