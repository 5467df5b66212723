#pragma once

// What the lobby shows. Most states are a screen's own. Overlays and info popups lie over
// the screen that was there before.
enum eLobbyState {
    LOBBY_TITLE = 0,
    LOBBY_HOME = 1,
    LOBBY_LOADING = 2,
    LOBBY_WORLD_MAP = 3,
    LOBBY_STAGE_SELECT = 4,
    LOBBY_MODE_SELECT = 5,
    LOBBY_HERO_SELECT = 6,
    LOBBY_UNIT_SELECT = 7,
    LOBBY_VEHICLE_SELECT = 8,
    LOBBY_HEROES = 9,
    LOBBY_UNITS = 10,
    LOBBY_COMMANDER = 11,
    LOBBY_GOLD_STORAGE = 12,
    LOBBY_GUILD_SEARCH = 13,
    LOBBY_GUILD_MAIN = 14,
    LOBBY_GUILD_DUNGEON = 15,
    LOBBY_GUILD_OCCUPATION = 16,
    LOBBY_GUILD_MISSION = 17,
    LOBBY_GUILD_BOSS = 18,
    LOBBY_GUILD_BOSS_SUPPORT = 19,
    LOBBY_ONE_SHOP = 20,
    LOBBY_SHOP = 21,             // overlay
    LOBBY_EVENT = 22,            // overlay
    LOBBY_PACKAGE_GOODS = 23,    // overlay
    LOBBY_WEEK_ATTENDANCE = 24,  // overlay
    LOBBY_BATTLE_MODE = 26,
    LOBBY_WORLD_BOSS = 27,
    LOBBY_HERO_BATTLE = 28,
    LOBBY_CAMP_BATTLE = 29,
    LOBBY_BOSS_DUNGEON = 30,
    LOBBY_WARIGARI = 31,
    LOBBY_INFINITY = 32,
    LOBBY_OPTION = 33,           // overlay
    LOBBY_INVENTORY = 35,        // overlay
    LOBBY_UNIVERSAL_CELL = 36,   // overlay
    LOBBY_SKILL_INFO = 37,       // popup
    LOBBY_ITEM_INFO = 38,        // popup
    LOBBY_SMALL_ITEM_INFO = 39,  // popup
    LOBBY_LEVEL_UP = 40,         // popup
    LOBBY_CONTENTS_OPENED = 41,  // popup
    LOBBY_FINISH_COUNT = 42,     // popup
    LOBBY_TIP = 43,              // popup
    LOBBY_MAIL = 44,             // overlay
    LOBBY_QUEST = 45,            // overlay
    LOBBY_GUIDE_QUEST = 46,      // overlay
    LOBBY_CAMP_MISSION = 47,
    LOBBY_ATTENDANCE = 48,        // popup
    LOBBY_SWEEP = 50,             // popup
    LOBBY_PLAY_COUNT_RESET = 51,  // popup
    LOBBY_STATES = 52,
};
