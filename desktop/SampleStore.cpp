/*
 * Registers handlers for three calls that the game makes to its Java purchase class, and answers
 * them through the native callback that Java would otherwise call. Initialising turns the game's
 * configuration into a product list, which is kept as JSON text; a later request sends that text
 * back. A purchase succeeds at once, with a signature event and then the sale, both before the
 * handler returns.
 */
#include "desktop/SampleStore.h"

#include <json/writer.h>

#include "Classes/Game/Sdk/GoogleIAP.h"
#include "platform/services/Java.h"
#include "platform/services/JsonObject.h"

using platform::Java;
using platform::JavaArguments;
using platform::JavaValue;

namespace {

constexpr const char* manager = "com/gg/iap/InAppManager";

enum Event { PRODUCTS = 0, SUCCESS = 2, SIGNATURE = 7 };

void notify(Event event, const std::string& text) {
    Java_com_gg_iap_InAppManager_notifyInAppEventType(nullptr, nullptr, event, &text);
}

std::string toText(const Json::Value& value) { return Json::writeString(Json::StreamWriterBuilder(), value); }

// Everything has the same price.
Json::Value productsOf(const std::string& configuration) {
    // An object from the start, so that a configuration without items yields "{}" and not "null".
    Json::Value products(Json::objectValue);
    const Json::Value items = platform::parseJsonObject(configuration)["android"]["iap"]["items"];
    for (const std::string& name : items.getMemberNames()) {
        Json::Value& product = products[name];
        product["productId"] = items[name]["id"];
        product["title"] = name;
        product["description"] = "A sample";
        product["price"] = "₩1,100";
        // Millionths of the price: 1,100 won times 1,000,000.
        product["price_amount_micros"] = 1'100'000'000;
        product["price_currency_code"] = "KRW";
    }
    return products;
}

}  // namespace

void SampleStore::open() {
    // Static, because the handlers run after open() has returned and capture nothing. The list is
    // empty until the game initialises.
    static std::string products;
    static int sold = 0;

    Java::Instance().answer(manager, "initialize", "(Ljava/lang/String;Z)V",
                            [](const JavaArguments& arguments) {
                                products = toText(productsOf(std::get<std::string>(arguments.at(0))));
                                return JavaValue();
                            });
    Java::Instance().answer(manager, "requestProductsData", "()V", [](const JavaArguments&) {
        notify(PRODUCTS, products);
        return JavaValue();
    });
    Java::Instance().answer(manager, "buyProductIdentifier", "(Ljava/lang/String;Ljava/lang/String;)V",
                            [](const JavaArguments& arguments) {
                                Json::Value sale;
                                sale["productId"] = std::get<std::string>(arguments.at(0));
                                sale["developerPayload"] = std::get<std::string>(arguments.at(1));
                                // The first sale is "SAMPLE.1"; the count starts again with each
                                // run of the program.
                                sale["orderId"] = "SAMPLE." + std::to_string(++sold);
                                notify(SIGNATURE, "sample");
                                notify(SUCCESS, toText(sale));
                                return JavaValue();
                            });
}
