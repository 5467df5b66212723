#include "Classes/Game/Shop/IAPManager.h"

IAPManager* IAPManager::Instance() {
    static IAPManager* const instance = new IAPManager;
    return instance;
}

const IAP_ITEM* IAPManager::getIapItem(int index) const {
    return index >= 0 && index < static_cast<int>(items.size()) ? &items[index] : nullptr;
}

void IAPManager::init() {}

void IAPManager::keepGrant(const BOutPacket&) {}

void IAPManager::sendGrantsAgain() {}

bool IAPManager::takeAnsweredGrant(int) { return false; }
