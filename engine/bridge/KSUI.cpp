/*
 * Shows and hides the phone's loading indicator by sending a number to the app's activity. A flag
 * drops repeated requests, so calls do not nest: one release hides the indicator however often it
 * was shown.
 */
#include "engine/bridge/KSUI.h"

#include "engine/bridge/KS.h"
#include "platform/services/Java.h"

namespace {

// These numbers are agreed with the Java side.
enum Message { SHOW_LOADING = 0, HIDE_LOADING = 1 };

}  // namespace

KSUI* KSUI::Instance() {
    static KSUI* const instance = new KSUI;
    return instance;
}

void KSUI::showLoadingPopup() {
    if (shown) return;
    sendMessage(SHOW_LOADING);
    shown = true;
}

void KSUI::releaseLoadingPopup() {
    if (!shown) return;
    sendMessage(HIDE_LOADING);
    shown = false;
}

void KSUI::sendMessage(int message) {
    platform::Java& java = platform::Java::Instance();
    const auto result = java.call(KS::activityClass, "getJavaActivity", "()Ljava/lang/Object;");
    // Without an activity object in the answer, no message is sent.
    const auto* activity = result ? std::get_if<platform::JavaObject>(&*result) : nullptr;
    if (activity) java.call(activity->className, "sendMessage", "(I)V", {message});
}
