#pragma once

#include "Classes/Game/Data/Grades.h"
#include "platform/Geometry.h"

class EtcItemInfo;
class ItemInfo;
class Player;
class PlayerInfo;
class SkillInfo;
struct UpgradeItem;

// The icons of heroes, units, gear, items and skills, alike on all screens and in battle.
// Each is drawn round its place, and leaves the draw settings as they were.
// It is a base of class LobbyManager.
class GameIcons : public Grades {
public:
    static void drawItemIcon(Vec2 pos, int code, float scale, bool framed);  // of any code
    // The code's picture among those of its kind, -1 for none.
    static int getIconIdx(int code, int evolution);

    // ---- Heroes, units and parts of the base ----
    static void drawSmallFace(Vec2 pos, int code, float scale, bool framed);
    static void drawSmallFace(Vec2 pos, const PlayerInfo* record, float scale);
    static void drawPlayerIcon(Vec2 pos, PlayerInfo* record, float scale, bool showLevel, bool showGauge,
                               bool highlight);
    static void drawPlayerIcon(Vec2 pos, const Player* unit, float scale, bool showLevel);
    static void drawPlayerClass(Vec2 pos, int unitClass, bool corner);
    static void drawGradeIcon(Vec2 pos, int grade, float scale);
    static void drawHeroStar(Vec2 pos, int stars);
    static void drawHeroEnchantLevel(Vec2 pos, int grade, int level);
    static void drawSkillIcon(Vec2 pos, const SkillInfo* skill, float scale, bool framed, bool showLevel);

    // ---- Gear ----
    struct GearBadges {
        bool border = false;
        bool highlight = false;
        bool marked = false;
        bool pictureOnly = false;
        bool owner = false;
        bool grey = false;
    };
    static void drawGearItem(Vec2 pos, int code, float scale, bool framed);
    static void drawGearItem(Vec2 pos, const ItemInfo* gear, float scale, const GearBadges& badges);

    // ---- Items and money ----
    static void drawMoneyItem(Vec2 pos, int code, float scale, bool framed);
    static void drawExtraItem(Vec2 pos, int code, float scale, bool framed);
    // Tappable: the lobby shows where the material is found.
    static void drawMaterialItem(Vec2 pos, const UpgradeItem* material, float scale, bool showCount,
                                 bool countAsText, bool tappable);
    static void drawInvenItem(Vec2 pos, const EtcItemInfo* item, float scale, bool framed, bool showCount);
};
