#include "Classes/Game/Data/EtcItemInfo.h"

#include "Classes/Game/Battle/GameManager.h"

void EtcItemInfo::calBaseStat() {
    const int id = get(ETC_ITEM_ID);
    set(ETC_ITEM_GRADE, GameManager::getData(id, 3));
    set(ETC_ITEM_TYPE, GameManager::getData(id, 4));
    set(ETC_ITEM_EXP, GameManager::getData(id, 5));
    set(ETC_ITEM_PICTURE, GameManager::getData(id, 6));
    set(ETC_ITEM_SALE_PRICE, GameManager::getData(id, 7));
    text = GameManager::getName(id);
}

void EtcItemInfo::paste(const EtcItemInfo& other) {
    *this = other;
    calBaseStat();
}

bool EtcItemInfo::isUsable() const {
    return get(ETC_ITEM_TYPE) >= ETC_TYPE_FIRST_BOX && get(ETC_ITEM_TYPE) != ETC_TYPE_PASS;
}
