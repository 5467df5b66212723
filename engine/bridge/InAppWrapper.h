#pragma once

#include <string>

#include "platform/services/Value.h"

// The older purchase bridge to the app's Java side.
namespace InAppWrapper {

void initializePayements();
void releasePayements();

void requestProductsData(const ValueList& productIds);
ValueMap getProductsInfos();  // by product id, a table for each

void inAppPurchaseProduct(const std::string& product);
void restoreTransaction(const std::string& transaction);

void notifyInAppEventNative(const std::string& event);

}  // namespace InAppWrapper
