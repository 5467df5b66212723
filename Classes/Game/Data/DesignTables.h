#pragma once

#include <string>

#include "engine/files/KSExcel.h"

// The tables that stay in memory.
enum eTable {
    TABLE_HERO,
    TABLE_HERO_ENCHANT,
    TABLE_HERO_EVOLUTION,
    TABLE_HERO_COMBO,
    TABLE_ZOMBIE,
    TABLE_ACTIVE_SKILL,
    TABLE_PASSIVE_SKILL,
    TABLE_UNIT,
    TABLE_UNIT_ENCHANT,
    TABLE_UNIT_EVOLUTION,
    TABLE_UPGRADE_BASE,
    TABLE_HERO_GEAR,
    TABLE_GEAR_ENCHANT,
    TABLE_EQUIP_EVOLUTION,
    TABLE_ARMOR_CAR,
    TABLE_EXTRA_ITEM,
    TABLE_MONEY,
    TABLE_ETC_SKILL,
    TABLE_ACCOUNT_LEVEL,
    TABLE_BASE_UNIT,
    TABLE_GOLD_STORAGE,
    TABLE_GEAR_SET,
    TABLE_GEAR_GRADE,
    TABLE_HERO_COSTUME,
    TABLE_SHOP_GEAR,
    TABLE_GUILD_CONTRIBUTION,
    TABLE_GUILD_MISSION,
    TABLE_GUILD_SKILL,
    TABLE_GUILD_WAR_SCORE,
    TABLE_GUILD_DUNGEON,
    TABLE_MILEAGE,
    TABLE_ENEMY_GROUP,
    TABLES,
};

// The game's design: what heroes, units, items and buildings are, can do and cost. An id's
// range tells its table, so a record asks for its numbers, name and description by its id.
// A base of class GameManager, too.
class DesignTables {
public:
    static void loadExcelData();
    static void loadStrData();  // names and descriptions in the player's language
    static void freeExcelData();
    static const KSExcel& table(eTable which);

    static int getDataKind(int id);
    static int getData(int id, int column);  // -1 for an unknown id
    static const std::string& getStrData(int id, int column);
    static const std::string& getName(int id);
    static const std::string& getDesc(int id);
    static const std::string& getBuffName(int type);
    static int getDataInStr(int id, int column, int field);  // cells with several values
    static int getDataCountInStr(int id, int column);
    static int getDataLen(int firstId);
};
