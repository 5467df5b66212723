#pragma once

#include <cstdint>

#include "Classes/Game/Data/Stat.h"

enum eEtcItemStat {
    ETC_ITEM_ID = 0,
    ETC_ITEM_TYPE = 1,
    ETC_ITEM_EXP = 2,  // what it gives to a unit
    ETC_ITEM_AMOUNT = 3,
    ETC_ITEM_PICTURE = 4,
    ETC_ITEM_SALE_PRICE = 5,
    ETC_ITEM_GRADE = 6,
    ETC_ITEM_STATS = 7,
};

enum eEtcItemType {
    ETC_TYPE_CELL = 2,
    ETC_TYPE_FIRST_BOX = 8,  // those below are materials
    ETC_TYPE_BULK_BOX = 11,  // any number of them open at once
    ETC_TYPE_PASS = 12,      // is spent elsewhere
};

// A stack of one kind of extra item in the inventory. The text of the base is its name.
class EtcItemInfo : public Stat {
public:
    static constexpr int fullStack = 999;

    EtcItemInfo() { setStat(ETC_ITEM_STATS); }
    void calBaseStat();
    void paste(const EtcItemInfo& other);
    bool isUsable() const;  // a box or a ticket to open in the inventory

    uint64_t uid = 0;
};
