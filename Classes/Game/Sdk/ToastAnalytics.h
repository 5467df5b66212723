/*
 * Offers one shared object for reports on play and purchases, which has to be started with
 * initializeSdk before isReady can be true.
 */
#pragma once

#include <string>

// Reports to the game tracker on the app's Java side, once that is ready.
class ToastAnalytics {
public:
    static ToastAnalytics* Instance();

    // Returns 0 when the tracker has started.
    int initializeSdk(const std::string& appKey, const std::string& companyId, const std::string& version,
                      bool flag);
    // A later initializeSdk that fails makes this false again, since it overwrites the result.
    bool isReady() const { return initResult == 0; }
    void setUserId(const std::string& id);
    void traceActivation();
    void traceDeactivation();

    void traceMoneyConsumption(const std::string& code, const std::string& type, int amount, int level);
    void traceMoneyAcquisition(const std::string& code, const std::string& type, int amount, int level);
    void traceLevelUp(int level);
    void traceFriendCount(int count);
    void traceEvent(const std::string& type, const std::string& code, const std::string& first,
                    const std::string& second, int value, int level);
    void tracePurchase(const std::string& item, float price, const std::string& currency, int level);

private:
    ToastAnalytics() = default;

    // Anything but 0 would do here: it keeps isReady false until the start has succeeded.
    int initResult = -1;
};
