#pragma once

// What an id of the design tables stands for; its range alone tells. Records keep
// it in their slot for the kind.
enum eDataKind {
    KIND_NONE = -1,
    KIND_HERO = 1,
    KIND_UNIT = 2,  // an army unit
    KIND_ZOMBIE = 3,
    KIND_VEHICLE = 4,
    KIND_BASE_BUILDING = 5,
    KIND_BASE_UNIT = 6,
    KIND_ACTIVE_SKILL = 7,
    KIND_PASSIVE_SKILL = 8,
    KIND_OBJECT_SKILL = 9,
    KIND_GEAR = 10,
    KIND_EXTRA_ITEM = 11,
    KIND_PLACE = 14,  // a stage or a battle mode
    KIND_MONEY = 16,
    KIND_BOX = 17,
    KIND_GOLD_STORAGE = 19,
    KIND_GUILD_DUNGEON = 20,
    KIND_GUILD_SKILL = 21,
    KIND_GUILD_MISSION = 22,
    KIND_BUFF_CARD = 999,  // of a battle mode
};

// Items that the code knows by their id.
enum eItemId {
    ITEM_SWEEP_TICKET = 69018,
    ITEM_GOLD = 300001,
    ITEM_JEWEL = 300002,
    ITEM_BATTLE_COIN = 300003,
    ITEM_ACCOUNT_EXP = 300004,
    ITEM_WORLD_BOSS_COIN = 300005,
    ITEM_GUILD_COIN = 300006,
    ITEM_ALWAYS_MET = 300008,  // a requirement that never falls short
    ITEM_STAMINA = 300009,
    ITEM_MATERIAL1 = 300010,  // the two resources that the base produces
    ITEM_MATERIAL2 = 300011,
};

// Records that the code knows by their id.
enum eObjectId {
    OBJECT_RESCUE_BOOTH = 1601,
    OBJECT_HERO_WALL = 1602,
    OBJECT_WARIGARI_BOOTH = 1808,
    OBJECT_OWN_BASE = 6001,
    OBJECT_BASE_WALL1 = 6002,
    OBJECT_BASE_WALL2 = 6003,
    OBJECT_BASE_TOWER1 = 6004,
    OBJECT_BASE_TOWER2 = 6005,
    OBJECT_ARTILLERY = 6006,
    OBJECT_TURRET = 6008,
    OBJECT_ELECTRIC_ZONE = 6009,
    OBJECT_GAS_ZONE = 6010,
    OBJECT_ZOMBIE_WALL = 10149,
    OBJECT_ZOMBIE_BASE = 15001,
    OBJECT_ZOMBIE_GATE = 15002,
    OBJECT_EVENT_GATE = 15003,
    FIRST_BASE_BUILDING = 20001,
    // Their production serves the battle: ms for a gain of the deploy resource, its
    // maximum, and factors per 10000 on what deploying costs and on cooldowns.
    BUILDING_INCOME = 20001,
    BUILDING_STORAGE = 20002,
    BUILDING_COST = 20003,
    BUILDING_COOLDOWN = 20004,
    BUILDING_ATTACK = 20005,  // likewise, on what is deployed
    BUILDING_DEFENCE = 20006,
    BUILDING_HP = 20007,
    // Of the gold storages, these make a material, and the others keep it.
    FIRST_PRODUCER = 600001,            // of ITEM_MATERIAL2
    FIRST_MATERIAL1_PRODUCER = 600101,  // of ITEM_MATERIAL1
    LAST_PRODUCER = 600103,
};

// A stage as a place to go to: this much more than chapter x 100 + stage, both from 1. With 0
// for one of them it is any chapter or stage.
constexpr int firstNormalStage = 170000;
constexpr int firstEliteStage = 180000;

constexpr bool isProducer(int code) { return code >= FIRST_PRODUCER && code <= LAST_PRODUCER; }
