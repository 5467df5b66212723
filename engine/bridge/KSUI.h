#pragma once

// Asks the app's activity to show or hide the phone's own loading indicator.
class KSUI {
public:
    static KSUI* Instance();

    void showLoadingPopup();
    void releaseLoadingPopup();

private:
    KSUI() = default;
    void sendMessage(int message);

    bool shown = false;
};
