/*
 * Links the game to the store's billing in Java. Requests go out as calls by name; results come
 * back through the native function below as a number and a text, and are handed to the one
 * listener on the game's thread.
 */
#include "Classes/Game/Sdk/GoogleIAP.h"

#include <array>

#include "platform/GameThread.h"
#include "platform/services/Java.h"

namespace gginapp {
namespace {

constexpr platform::JavaClass manager("com/gg/iap/InAppManager");

// By the number that the Java side has for each.
constexpr std::array events = {
    &GoogleInAppListener::onGetProducts, &GoogleInAppListener::onGetProductsFailure,
    &GoogleInAppListener::onSuccess,     &GoogleInAppListener::onFailure,
    &GoogleInAppListener::onCenceled,    &GoogleInAppListener::onRestored,
    &GoogleInAppListener::onRefunded,    &GoogleInAppListener::onSignature,
};

// Null until the game sets one; events that arrive meanwhile are dropped.
GoogleInAppListener* listener = nullptr;

}  // namespace

void GoogleIAP::setGoogleInAppListener(GoogleInAppListener* newListener) { listener = newListener; }

void GoogleIAP::init(const std::string& configuration, bool flag) {
    manager.call("initialize", configuration, flag);
}

void GoogleIAP::release() { manager.call("release"); }

void GoogleIAP::getProducts() { manager.call("requestProductsData"); }

bool GoogleIAP::purchase(const std::string& productId, const std::string& payload) {
    return manager.call("buyProductIdentifier", productId, payload);
}

}  // namespace gginapp

void Java_com_gg_iap_InAppManager_notifyInAppEventType(JNIEnv* environment, jclass, jint type, jstring text) {
    using namespace gginapp;
    // The number is an index into events: 2 is onSuccess, 7 onSignature, and 8 or a negative one
    // is ignored.
    if (type < 0 || type >= static_cast<jint>(events.size())) return;
    // The text is copied now, because the Java reference and its environment are only valid within
    // this call. The listener is looked up later, when the event is delivered.
    platform::GameThread::runNextFrame([event = events[type], text = platform::textOf(environment, text)] {
        if (listener) (listener->*event)(text);
    });
}

void Java_com_gg_iap_InAppManager_notifyInAppEventStr(JNIEnv*, jclass, jstring, jstring) {}
