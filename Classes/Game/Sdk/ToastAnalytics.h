#pragma once

// Reports to the game tracker on the app's Java side, once that is ready.
class ToastAnalytics {
public:
    static ToastAnalytics* Instance();

    bool isReady() const { return initResult == 0; }
    void traceActivation();
    void traceDeactivation();

private:
    ToastAnalytics() = default;

    int initResult = -1;
};
