#pragma once

// Reports to the marketing tracker on the app's Java side.
class AdbrixAnalytics {
public:
    static AdbrixAnalytics* Instance();

    void startSession();
    void endSession();
    void protectSessionTracking();

private:
    AdbrixAnalytics() = default;
};
