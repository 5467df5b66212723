/*
 * Passes purchase requests to the Java manager by method name and turns its answers into values of
 * the game. Product data takes two steps: the request names the ids, and a later read collects
 * what the manager then holds.
 */
#include "engine/bridge/InAppWrapper.h"

#include "engine/bridge/JavaArrays.h"
#include "platform/services/Java.h"
#include "platform/services/Log.h"

namespace InAppWrapper {
namespace {

constexpr platform::JavaClass manager("com/Veltra/lib/InAppManager");

void log(std::string_view text) { platform::log(platform::LogPriority::Debug, "InAppWrapper", text); }

}  // namespace

void initializePayements() {
    log("Getting initialize payements method info");
    log("initializing payements ...");
    // The answer decides the log line alone; the caller learns nothing of a failure.
    log(manager.call("initialize") ? "payements initialized!"
                                   : "Problem with initialize payements: no answer");
}

void releasePayements() { manager.call("release"); }

void requestProductsData(const ValueList& productIds) {
    manager.call("requestProductsData", jobjectArrayFromList(productIds));
}

ValueMap getProductsInfos() {
    using Texts = std::vector<std::string>;
    ValueMap products;
    // One call fetches the ids, then one more for each id fetches its keys and values as a flat
    // array, which becomes a table.
    for (const std::string& id : manager.get<Texts>("getProductsIds")) {
        products[id] = DictionaryFromjobjectArray(manager.get<Texts>("getProductsInfos", id));
    }
    return products;
}

void inAppPurchaseProduct(const std::string& product) { manager.call("buyProductIdentifier", product); }

void restoreTransaction(const std::string& transaction) {
    log("calling restore transactions ...");
    if (manager.call("restoreTransaction", transaction)) log("done restoring!");
}

// The event is logged and goes no further.
void notifyInAppEventNative(const std::string& event) { log("Notifying in app event : " + event); }

}  // namespace InAppWrapper
