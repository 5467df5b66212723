#pragma once

#include <string>

#include "platform/services/JavaEntry.h"

// The store's billing on the app's Java side.
namespace gginapp {

// Hears of the store's events on the game's thread, in their order and never from inside
// the call that caused them.
class GoogleInAppListener {
public:
    virtual void onGetProducts(const std::string& /*json*/) {}
    virtual void onGetProductsFailure(const std::string& /*text*/) {}
    virtual void onSuccess(const std::string& /*json*/) {}
    virtual void onFailure(const std::string& /*text*/) {}
    virtual void onCenceled(const std::string& /*text*/) {}
    virtual void onRestored(const std::string& /*json*/) {}
    virtual void onRefunded(const std::string& /*json*/) {}
    virtual void onSignature(const std::string& /*signature*/) {}

protected:
    ~GoogleInAppListener() = default;
};

namespace GoogleIAP {

void setGoogleInAppListener(GoogleInAppListener* listener);

void init(const std::string& configuration, bool flag);
void release();

void getProducts();
// The signature comes before the success. False: there is no store, and nothing will come.
bool purchase(const std::string& productId, const std::string& payload);

}  // namespace GoogleIAP
}  // namespace gginapp

extern "C" {

void Java_com_gg_iap_InAppManager_notifyInAppEventType(JNIEnv*, jclass, jint type, jstring text);
// The game has no use for it, but the Java side fails without it.
void Java_com_gg_iap_InAppManager_notifyInAppEventStr(JNIEnv*, jclass, jstring, jstring);
}
