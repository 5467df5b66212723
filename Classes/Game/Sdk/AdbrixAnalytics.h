/*
 * Offers the game's reports to the marketing tracker as plain calls on one shared object, without
 * any result for the caller.
 */
#pragma once

#include <string>

// Reports to the marketing tracker on the app's Java side.
class AdbrixAnalytics {
public:
    // The object belongs to the class; callers must not delete it.
    static AdbrixAnalytics* Instance();

    void startSession();
    void endSession();
    void protectSessionTracking();

    void setUserID(const std::string& id);
    void initPush();
    void setPushOnOff(bool on);

    void firstTimeExperience(const std::string& milestone);
    void firstTimeExperience(const std::string& milestone, const std::string& detail);
    void retention(const std::string& activity);
    void retention(const std::string& activity, const std::string& detail);
    void purchaseTracking(const std::string& orderId, const std::string& productId,
                          const std::string& productName, double price, double discount, int quantity,
                          const std::string& market);

private:
    // Private, so that other code gets the object through Instance and doesn't construct its own.
    AdbrixAnalytics() = default;
};
