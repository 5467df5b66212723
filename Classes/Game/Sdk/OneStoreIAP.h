#pragma once

#include <string>

#include "platform/services/JavaEntry.h"

// The billing of the other store, on the app's Java side. Its purchases work by commands
// that answer with a text, and by events.
namespace oneinapp {

// Hears of the store's events on the game's thread, in their order and never from inside
// the call that caused them.
class OneStoreInAppListener {
public:
    static constexpr int events = 10;

    virtual void onInAppEvent(int event, const std::string& text) = 0;  // 0 to 9

protected:
    ~OneStoreInAppListener() = default;
};

namespace OneStoreIAP {

void setOneInAppListener(OneStoreInAppListener* listener);

void init(const std::string& configuration, bool flag);
void release();

// Empty without this store.
std::string requestCommand(int command, const std::string& text, int flag);
std::string requestPayment(const std::string& productId, const std::string& payload);

}  // namespace OneStoreIAP
}  // namespace oneinapp

extern "C" {

// The Java side counts the events from 1.
void Java_com_one_iap_OneInAppManager_notifyInAppEventType(JNIEnv*, jclass, jint type, jstring text);
// The game has no use for it, but the Java side fails without it.
void Java_com_one_iap_OneInAppManager_notifyInAppEventStr(JNIEnv*, jclass, jstring, jstring);
}
