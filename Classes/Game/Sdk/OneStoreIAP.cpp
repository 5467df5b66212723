/*
 * Passes calls on to the store's Java manager and brings its events back to the game. Calls go
 * straight through, while an event is queued for the next frame and then handed to the one
 * listener that is set at that moment.
 */
#include "Classes/Game/Sdk/OneStoreIAP.h"

#include "platform/GameThread.h"
#include "platform/services/Java.h"

namespace oneinapp {
namespace {

constexpr platform::JavaClass manager("com/one/iap/OneInAppManager");

OneStoreInAppListener* listener = nullptr;

}  // namespace

void OneStoreIAP::setOneInAppListener(OneStoreInAppListener* newListener) { listener = newListener; }

void OneStoreIAP::init(const std::string& configuration, bool flag) {
    manager.call("initialize", configuration, flag);
}

void OneStoreIAP::release() { manager.call("release"); }

std::string OneStoreIAP::requestCommand(int command, const std::string& text, int flag) {
    return manager.get<std::string>("requestCommand", command, text, flag);
}

std::string OneStoreIAP::requestPayment(const std::string& productId, const std::string& payload) {
    return manager.get<std::string>("requestPayment", productId, payload);
}

}  // namespace oneinapp

void Java_com_one_iap_OneInAppManager_notifyInAppEventType(JNIEnv* environment, jclass, jint type,
                                                           jstring text) {
    using namespace oneinapp;
    // Type 1 becomes event 0 and type 10 becomes event 9; 0 and 11 are dropped.
    if (type < 1 || type > OneStoreInAppListener::events) return;
    // The text is copied now, because a jstring is valid only during this call.
    platform::GameThread::runNextFrame([event = type - 1, text = platform::textOf(environment, text)] {
        if (listener) listener->onInAppEvent(event, text);
    });
}

void Java_com_one_iap_OneInAppManager_notifyInAppEventStr(JNIEnv*, jclass, jstring, jstring) {}
