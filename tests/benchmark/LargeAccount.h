#pragma once

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"

// Up to 60 heroes, 100 units and 300 pieces of gear, by repeating what there is.
inline void enlarge(UserDataManager& account) {
    constexpr int idColumn = 1;
    for (size_t i = 0; account.heroes.size() < 60; ++i)
        account.addHero(account.heroes[i]->get(PLAYER_ID), true);
    for (size_t i = 0; account.units.size() < 100; ++i)
        account.addUnit(account.units[i]->get(PLAYER_ID), true);

    const KSExcel& gear = DesignTables::table(TABLE_HERO_GEAR);
    for (int i = 0; account.gear.size() < 300; ++i)
        account.addGearItem(gear.getInt(i % gear.rowCount(), idColumn), i + 1);
}
