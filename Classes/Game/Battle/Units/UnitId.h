#pragma once

// Heroes, army units and zombies whose id alone gives them a behaviour; buildings are among the eObjectId.
// Ids that one file alone needs stand there, most of them at the top of PlayerManagerEnemies.cpp.
enum eUnitId {
    UNIT_BOMBARDIER = 1006,
    UNIT_PARATROOPER = 1014,
    UNIT_MEDIC = 1016,
    UNIT_COP = 1017,
    UNIT_PIERROT = 1041,
    UNIT_ZOMBIE65 = 1042,
    UNIT_WRECKER = 1047,  // attacks structures only
    UNIT_WOLF = 1050,
    UNIT_MARKED_HERO = 1057,  // has a marker of its own
    UNIT_BODYGUARD = 1061,    // appears behind the hero
    UNIT_CIVILIAN1 = 1501,
    UNIT_CIVILIAN2 = 1502,
    UNIT_BUS1 = 1503,
    UNIT_BUS2 = 1504,
    UNIT_SUMMONED_MEDIC = 1803,
    UNIT_SUMMONED_COP = 1804,

    ZOMBIE_WALKER = 10001,
    ZOMBIE_BOMBER = 10003,
    ZOMBIE_DIGGER = 10020,
    ZOMBIE_AIRBORNE = 10021,
    ZOMBIE_PARASITE = 10022,
    ZOMBIE_TRUCK = 10032,
    ZOMBIE_LEAPER1 = 10035,
    ZOMBIE_ON_SCREEN = 10036,  // comes over the screen's glass
    ZOMBIE_INFECTED1 = 10043,
    ZOMBIE_INFECTED2 = 10044,
    ZOMBIE_MUTATING = 10045,  // its death brings the next id
    ZOMBIE_LEAPER2 = 10047,
    ZOMBIE_TANKER1 = 10052,
    ZOMBIE_TANKER2 = 10053,
    ZOMBIE_HEAVY_BOMBER = 10055,
    ZOMBIE_BURROWER1 = 10067,
    ZOMBIE_HEALER = 10073,
    ZOMBIE_DIVER = 10075,
    ZOMBIE_BURROWER2 = 10096,
    ZOMBIE_FAN = 10105,
    ZOMBIE_WRECKER = 10114,
    ZOMBIE_PIERROT = 10115,
    ZOMBIE_DROP_STONE = 10148,
    ZOMBIE_LEAPER3 = 11009,
    ZOMBIE_LEAPER4 = 12007,
    ZOMBIE_TRAIN = 12012,
    ZOMBIE_GUILD_BOSS = 17001,
    ZOMBIE_BOMBARDIER = 19006,
};

// What lies on the field to be picked up, beside ITEM_GOLD.
enum eDroppedItem { DROP_SUPPLY_PACK = 399900, DROP_FIRST_AID_KIT = 399902 };

// Zombies that leave another behind.
struct Succession {
    int id;
    int successor;
    float distance = 0;  // ahead of it, at its size, which the successor then keeps
};
inline constexpr Succession successions[] = {
    {10023, 10024}, {10030, 10031}, {10134, 10135, 380}, {10136, 10135, 380}};

constexpr const Succession* successionOf(int id) {
    for (const Succession& succession : successions) {
        if (succession.id == id) return &succession;
    }
    return nullptr;
}

constexpr bool isCivilian(int id) { return id == UNIT_CIVILIAN1 || id == UNIT_CIVILIAN2; }
constexpr bool isBus(int id) { return id == UNIT_BUS1 || id == UNIT_BUS2; }
