#pragma once

// Where the "mode" animation keeps the rows of the gear tab, and what several of them share.
namespace GearArt {

enum Row {
    ROW_SUCCESS = 55,
    ROW_SUCCESS_LOOP = 56,
    ROW_TAB = 69,
    ROW_INFO = 74,
    ROW_UPGRADE = 75,
    ROW_ENCHANT = 76,
    ROW_GRADING = 78,
    ROW_UPGRADING = 81,
    ROW_LEVEL_BURST = 89,
    ROW_FAILURE = 90,
    ROW_FAILURE_LOOP = 91,
    ROW_ENCHANT_RESULT = 92,
    ROW_SALE = 93,
    ROW_EXPANSION = 94,
};

// Places of the popup, in its frame for each kind of upgrade.
enum UpgradeObject { OBJECT_TARGET = 0, OBJECT_MATERIAL = 1 };

constexpr int keyCaption = 1;  // the object after a key's picture: its text or its price

}  // namespace GearArt
