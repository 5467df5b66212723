/*
 * Derives an item's stats and name from its design table row, so the id must be set before
 * calBaseStat() runs.
 */
#include "Classes/Game/Data/EtcItemInfo.h"

#include "Classes/Game/Data/DesignTables.h"

void EtcItemInfo::calBaseStat() {
    const int id = get(ETC_ITEM_ID);
    set(ETC_ITEM_GRADE, DesignTables::getData(id, 3));
    set(ETC_ITEM_TYPE, DesignTables::getData(id, 4));
    set(ETC_ITEM_EXP, DesignTables::getData(id, 5));
    set(ETC_ITEM_PICTURE, DesignTables::getData(id, 6));
    set(ETC_ITEM_SALE_PRICE, DesignTables::getData(id, 7));
    text = DesignTables::getName(id);
}

void EtcItemInfo::paste(const EtcItemInfo& other) {
    *this = other;
    calBaseStat();
}

bool EtcItemInfo::isUsable() const {
    // Types 8 to 11 and those above 12 pass; 12 itself is taken out again.
    return get(ETC_ITEM_TYPE) >= ETC_TYPE_FIRST_BOX && get(ETC_ITEM_TYPE) != ETC_TYPE_PASS;
}
