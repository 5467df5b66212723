/*
 * Draws icons in layers: a back, the picture, a rim and then badges, with all art taken from
 * GameManager's mainAni. Rows and frames come from a code's design table or from the values of a
 * record, a unit or an item. drawItemIcon() accepts codes of different kinds and hands each to the
 * method for its kind, while the overloads for records and gear add levels, marks and gauges. Each
 * icon goes through an IconPainter, which holds the place and ends its draw settings when it is
 * destroyed. Scales multiply with the draw size that the caller has set.
 */
#include "Classes/Game/Lobby/GameIcons.h"

#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/EtcItemInfo.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

// Of the art of all screens.
enum CommonArt {
    // Each group counts the frames within one row of the art, so a value can occur in several
    // groups and means something only together with its row.
    FRAME_SKILL_SLOT = 0,
    FRAME_VEHICLE_RIM = 1,
    FRAME_LEVEL_PLACE = 0,
    FRAME_MAX_LEVEL = 1,
    FRAME_GAUGE_BACK = 0,
    FRAME_GAUGE_EXP = 1,
    FRAME_GAUGE_PIECES = 2,
    FRAME_OWNER_BACK = 0,
    FRAME_OWNER_HERO = 1,
    FRAME_OWNER_WORN = 2,
    FRAME_OWNER_COMPARISON = 3,

    // Of the frames round icons. A grade's frame is grade + FRAME_GRADES.
    FRAME_NEUTRAL = 0,
    FRAME_GRADES = 1,
    FRAME_SPECIAL_GRADES = 11,
    FRAME_HERO = 13,

    // Parts within one frame. They are counted anew in each frame, so equal values can name
    // different parts: 1 is the rim of an icon frame, but the text of a badge.
    OBJECT_BACK = 0,
    OBJECT_RIM = 1,
    OBJECT_TEXT = 1,
    OBJECT_SKILL_RIM = 2,
    OBJECT_SKILL_LEVEL_RIM = 2,
};

// Multiplies with the scale of the icon that the vehicle belongs to.
constexpr float vehicleSize = 0.85f;
constexpr int digitHeight = 20;
constexpr int portraitDigitWidth = 15;
constexpr int gearDigitWidth = 12;
// Measured at scale 1: drawPlayerClass() multiplies it by aniScale and the draw size.
constexpr Vec2 classCorner{37, 35};
constexpr float materialButtonSize = 55;

// The boxes' pictures are counted from this code: 400003 has frame 2 of its row.
constexpr int firstBox = 400001;  // boxes have a picture of their own
constexpr int lastBox = 400004;

enum ItemColumn { COLUMN_ITEM_GRADE = 3, COLUMN_ITEM_PICTURE = 6 };
enum GearColumn { COLUMN_GEAR_SPECIAL = 4, COLUMN_GEAR_PICTURE = 7, COLUMN_GEAR_GRADE = 9 };

KSGraphics& canvas() { return *KSGraphics::Instance(); }

// Draws the parts of one icon at its place. With the icon the former draw settings end.
class IconPainter {
public:
    // The guard member is set up before this body runs, so it sees the size as it was before the
    // scaling. Painters can be nested, and their scales multiply: one of 0.85 inside one of 0.5
    // draws at 0.425, and when the inner one ends the size is 0.5 again.
    explicit IconPainter(Vec2 place, float scale = 1) : pos(place) { graphics.draw.size *= scale; }

    void draw(int row, int frame) const { graphics.drawAniOneFrame(ani, pos, row, frame, nullptr); }
    // Draws one part of a frame. Back and rim need separate calls, because the picture has to lie
    // between them.
    void draw(int row, int frame, int object) const {
        graphics.drawAniOneObj(ani, pos, row, frame, object, nullptr);
    }
    void drawText(int row, int frame, const std::string& text) const {
        graphics.drawAniOneObjStr(ani, pos, row, frame, OBJECT_TEXT, text, nullptr);
    }

    void drawFramed(int frame, bool framed, int row, int picture) const {
        if (framed) draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_BACK);
        draw(row, picture);
        if (framed) draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_RIM);
    }

    void drawAmount(const std::string& text) const {
        draw(COMMON_ROW_AMOUNT, 0, OBJECT_BACK);
        drawText(COMMON_ROW_AMOUNT, 0, text);
    }

    void drawEnchant(int grade, int enchant) const {
        draw(COMMON_ROW_ENCHANT, grade, OBJECT_BACK);
        drawText(COMMON_ROW_ENCHANT, grade, std::to_string(enchant));
    }

    // The art gives only the place of the digits. Their width follows the draw size and loses its
    // fraction: 15 at size 0.5 becomes 7.
    void drawLevel(int level, int digitWidth) const {
        const Vec2 place = graphics.getObjPos(ani, COMMON_ROW_LEVEL_PLACE, FRAME_LEVEL_PLACE, 0, &pos);
        graphics.drawNumber(place.x, place.y, level, ALIGN_LEFT | ALIGN_VCENTER, ani, COMMON_ROW_DIGITS,
                            static_cast<int>(graphics.draw.size * digitWidth), digitHeight);
    }

private:
    // Members are set up in the order of their declaration, and the guard needs graphics, so it
    // has to stay below it.
    KSGraphics& graphics = canvas();
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    const Vec2 pos;
    const KSDrawGuard guard{graphics};
};

// Grade 1 gives frame 2, or frame 12 for special gear.
int gearFrame(int grade, bool special) { return grade + (special ? FRAME_SPECIAL_GRADES : FRAME_GRADES); }

// A place to go to, by the range of its code.
int placePicture(int code) {
    // Both ends are excluded: a code equal to firstNormalStage or firstEliteStage goes on to the
    // switch.
    if (code > firstNormalStage && code < firstEliteStage) return 6;
    switch (code) {
        case 100000: return 111;
        case 110000: return 115;
        case 125000: return 112;
        case 130000: return 113;
        case 140000: return 173;
        default: return -1;
    }
}

// A 0 in the changes column means one picture for all evolutions, read from the unit's own row.
// Otherwise the evolution table is searched for the pair of evolution and code. Evolutions count
// from 1 there, so 0, which callers pass when they know none, is looked up as 1. Without a
// matching row the result is -1.
int unitPicture(int code, int evolution) {
    constexpr int changesColumn = 5;
    constexpr int onlyPictureColumn = 8;
    constexpr int evolutionPictureColumn = 4;
    if (DesignTables::getData(code, changesColumn) == 0)
        return DesignTables::getData(code, onlyPictureColumn);

    const KSExcel& table = DesignTables::table(TABLE_UNIT_EVOLUTION);
    const int row = table.findRow({{0, std::max(evolution, 1)}, {1, code}});
    return row < 0 ? -1 : table.getInt(row, evolutionPictureColumn);
}

// A record or a battle unit, with its badges. Level 0 is left out.
void drawPortrait(Vec2 pos, const Stat& stats, int level, float scale, bool highlight) {
    const int kind = stats.get(PLAYER_KIND);
    const int grade = stats.get(PLAYER_GRADE);
    // Heroes share one frame whatever their grade. For the others grade 0 takes frame 1, since
    // frame 0 is the neutral one.
    const int frame = kind == KIND_HERO ? FRAME_HERO : grade + FRAME_GRADES;
    const IconPainter icon(pos, scale);

    icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_BACK);
    const int faceRow = GameManager::faceRowOf(stats);
    // Only zombies are mirrored. The flip has to end before the badges are drawn, or their digits
    // would be mirrored as well.
    canvas().setAniFlip(faceRow == COMMON_ROW_ZOMBIES);
    // This painter lives for one statement and works on top of the outer one, so a vehicle shrinks
    // inside its frame while the frame keeps its size.
    IconPainter(pos, faceRow == COMMON_ROW_VEHICLES ? vehicleSize : 1).draw(faceRow, stats.get(PLAYER_FACE));
    canvas().setAniFlip(false);
    // The highlight takes the place of the rim, except for heroes, who show both.
    if (kind == KIND_HERO || !highlight) icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_RIM);
    if (highlight) {
        // The highlight keeps its colours even when the portrait beneath is drawn grey. The inner
        // guard then brings the grey back for the badges that follow.
        const KSDrawGuard guard(canvas());
        canvas().setAniShader(AniShader::Normal);
        icon.draw(COMMON_ROW_HIGHLIGHT, 0);
    }

    if (kind != KIND_HERO) icon.drawEnchant(grade, stats.get(PLAYER_ENCHANT));
    // Classes and evolutions count from 1, their frames from 0.
    icon.draw(COMMON_ROW_CLASSES, stats.get(PLAYER_CLASS) - 1);
    if (level > 0) icon.drawLevel(level, portraitDigitWidth);
    if (kind != KIND_HERO) icon.draw(COMMON_ROW_EVOLUTION, stats.get(PLAYER_EVOLUTION) - 1);
}

// Its experience; of a unit that is yet to be unlocked, the pieces collected for it.
void drawGauge(Vec2 pos, PlayerInfo& record) {
    // No scale is passed on, so the gauge keeps its size however small the portrait is.
    const IconPainter icon(pos);
    icon.draw(COMMON_ROW_GAUGE, FRAME_GAUGE_BACK);

    const bool owned = record.get(PLAYER_OWNED) != 0;
    float value = 0;
    float full = 0;
    if (owned) {
        // Has to come before the two reads below, which take the gauge's values from the record.
        // This call is why the record cannot be const.
        record.procExpGauge();
        value = record.gaugeValue;
        full = record.gaugeSpan;
    } else if (!record.levelUp.isEmpty()) {
        // Only the first item of the level-up list counts as the pieces.
        const UpgradeItem& pieces = record.levelUp.items.front();
        value = static_cast<float>(pieces.held());
        full = static_cast<float>(pieces.required);
    }
    const KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    const _HitRectF* const area = canvas().getHitRect(ani, COMMON_ROW_GAUGE, FRAME_GAUGE_EXP, 0, false);
    // full is still 0 for a locked unit without level-up items. Leaving here keeps the empty gauge
    // and avoids a division by zero.
    if (!area || full <= 0) return;

    const float size = canvas().draw.size;
    // The whole bar is drawn below, and the clip cuts it to its share: 30 of 120 leaves a quarter
    // of the width. With more pieces held than required the clip is wider than the bar, which then
    // shows in full.
    canvas().setClip2(pos.x + area->x * size, pos.y + area->y * size, area->width * size * value / full,
                      area->height * size);
    icon.draw(COMMON_ROW_GAUGE, owned ? FRAME_GAUGE_EXP : FRAME_GAUGE_PIECES);
    canvas().recoverClip();
}

}  // namespace

// ---- Any code ----

void GameIcons::drawItemIcon(Vec2 pos, int code, float scale, bool framed) {
    // Places have no method of their own and are drawn after the switch. Kinds that are not listed
    // draw nothing.
    switch (DesignTables::getDataKind(code)) {
        // These are drawn with their frame whatever the caller asks for.
        case KIND_HERO:
        case KIND_UNIT:
        case KIND_VEHICLE:
        case KIND_BASE_BUILDING:
        case KIND_BASE_UNIT:
        case KIND_GOLD_STORAGE: return drawSmallFace(pos, code, scale, true);
        case KIND_ZOMBIE: return drawSmallFace(pos, code, scale, framed);
        case KIND_GEAR: return drawGearItem(pos, code, scale, framed);
        case KIND_EXTRA_ITEM:
        case KIND_BOX: return drawExtraItem(pos, code, scale, framed);
        case KIND_MONEY: return drawMoneyItem(pos, code, scale, framed);
        case KIND_PLACE: break;
        default: return;
    }
    const IconPainter icon(pos, scale);
    // For places the back is drawn in any case; framed decides only about the rim.
    icon.draw(COMMON_ROW_PICTURE_BACK, 0);
    icon.draw(COMMON_ROW_ITEMS, placePicture(code));
    if (framed) icon.draw(COMMON_ROW_PICTURE_RIM, 0);
}

// Each kind keeps its picture in a different column of its table, and only units look at the
// evolution. Zombies, boxes and places give -1 here: drawSmallFace(), drawExtraItem() and
// drawItemIcon() find those pictures themselves.
int GameIcons::getIconIdx(int code, int evolution) {
    switch (DesignTables::getDataKind(code)) {
        case KIND_HERO: return DesignTables::getData(code, 36);
        case KIND_UNIT: return unitPicture(code, evolution);
        case KIND_VEHICLE:
        case KIND_BASE_BUILDING:
        case KIND_MONEY: return DesignTables::getData(code, 3);
        case KIND_BASE_UNIT: return DesignTables::getData(code, 18);
        case KIND_GEAR: return DesignTables::getData(code, COLUMN_GEAR_PICTURE);
        case KIND_EXTRA_ITEM: return DesignTables::getData(code, COLUMN_ITEM_PICTURE);
        case KIND_GOLD_STORAGE: return DesignTables::getData(code, 4);
        default: return -1;
    }
}

// ---- Heroes, units and parts of the base ----

void GameIcons::drawSmallFace(Vec2 pos, int code, float scale, bool framed) {
    if (code < 0) return;
    const IconPainter icon(pos, scale);
    switch (DesignTables::getDataKind(code)) {
        case KIND_HERO:
        case KIND_UNIT:
        case KIND_BASE_BUILDING:
        case KIND_BASE_UNIT:
        case KIND_GOLD_STORAGE:
            // A code alone tells no evolution. The 0 makes unitPicture() choose the picture of the
            // first one.
            return icon.drawFramed(FRAME_NEUTRAL, framed, COMMON_ROW_PORTRAITS, getIconIdx(code, 0));
        case KIND_ZOMBIE:
            return icon.drawFramed(FRAME_NEUTRAL, framed, COMMON_ROW_ZOMBIES, DesignTables::getData(code, 4));
        case KIND_VEHICLE:
            // The temporary painter is gone at the end of this statement, so the rim below has the
            // icon's full scale again. Vehicles get this rim whether framed is set or not.
            IconPainter(pos, vehicleSize).draw(COMMON_ROW_VEHICLES, getIconIdx(code, 0));
            return icon.draw(COMMON_ROW_SKILL_SLOTS, FRAME_VEHICLE_RIM);
    }
}

void GameIcons::drawSmallFace(Vec2 pos, const PlayerInfo* record, float scale) {
    if (!record) return;
    // Only the face, without frame or badges.
    IconPainter(pos, scale).draw(GameManager::faceRowOf(*record), record->get(PLAYER_FACE));
}

void GameIcons::drawPlayerIcon(Vec2 pos, PlayerInfo* record, float scale, bool showLevel, bool showGauge,
                               bool highlight) {
    if (!record) return;
    // Drawn before the shader changes below, so the gauge of a unit that is not owned keeps its
    // colours.
    if (showGauge) drawGauge(pos, *record);

    const KSDrawGuard guard(canvas());
    // A shader that the caller has already chosen is left alone; only the normal one turns grey.
    if (canvas().draw.shader == AniShader::Normal && !record->get(PLAYER_OWNED))
        canvas().setAniShader(AniShader::Gray);
    // With a gauge the level comes from gaugeLevel instead of PLAYER_LEVEL. It is read after
    // drawGauge(), which calls procExpGauge() for an owned record.
    const int level = showGauge ? record->gaugeLevel : record->get(PLAYER_LEVEL);
    drawPortrait(pos, *record, showLevel ? level : 0, scale, highlight);
}

void GameIcons::drawPlayerIcon(Vec2 pos, const Player* unit, float scale, bool showLevel) {
    if (unit) drawPortrait(pos, *unit, showLevel ? unit->get(PLAYER_LEVEL) : 0, scale, false);
}

void GameIcons::drawPlayerClass(Vec2 pos, int unitClass, bool corner) {
    // The shift is taken off both coordinates: with aniScale 1 and draw size 0.5 the badge moves
    // by 18.5 and 17.5.
    const Vec2 shift = corner ? classCorner * (canvas().aniScale * canvas().draw.size) : Vec2{};
    IconPainter(pos - shift).draw(COMMON_ROW_CLASSES, unitClass - 1);
}

void GameIcons::drawGradeIcon(Vec2 pos, int grade, float scale) {
    // Unlike stars and classes, the grade is the frame's number as it stands.
    IconPainter(pos, scale).draw(COMMON_ROW_RANKS, grade);
}

void GameIcons::drawHeroStar(Vec2 pos, int stars) { IconPainter(pos).draw(COMMON_ROW_HERO_STARS, stars - 1); }

void GameIcons::drawHeroEnchantLevel(Vec2 pos, int grade, int level) {
    constexpr int highest = 3;
    // Levels 1 to 3 have frames 0 to 2; a higher level draws nothing.
    if (level > highest) return;
    const IconPainter icon(pos);
    // Set once the painter exists, so that the tint ends together with the icon.
    canvas().setAniColor(getGradeColor(grade));
    icon.draw(COMMON_ROW_HERO_ENCHANT, level - 1);
}

void GameIcons::drawSkillIcon(Vec2 pos, const SkillInfo* skill, float scale, bool framed, bool showLevel) {
    const IconPainter icon(pos, scale);
    // A missing skill and an empty one look alike: a bare slot if framed, otherwise nothing. The
    // later reads of skill rely on this test, as it is the only one for null.
    const bool isEmpty = !skill || skill->isEmpty();
    if (isEmpty && framed) icon.draw(COMMON_ROW_SKILL_SLOTS, FRAME_SKILL_SLOT, OBJECT_BACK);
    if (!isEmpty) {
        // Active skills have a row of pictures apart from all other skills.
        const bool isActive = skill->get(SKILL_CLASS) == KIND_ACTIVE_SKILL;
        icon.draw(isActive ? COMMON_ROW_ACTIVE_SKILLS : COMMON_ROW_OTHER_SKILLS, skill->get(SKILL_ICON));
    }
    if (framed) icon.draw(COMMON_ROW_SKILL_SLOTS, FRAME_SKILL_SLOT, OBJECT_SKILL_RIM);
    if (isEmpty || !showLevel) return;

    icon.draw(COMMON_ROW_LEVEL, 0, OBJECT_BACK);
    // Back and rim come first and the number last, so that nothing covers it.
    icon.draw(COMMON_ROW_LEVEL, 0, OBJECT_SKILL_LEVEL_RIM);
    icon.drawText(COMMON_ROW_LEVEL, 0, std::to_string(skill->get(SKILL_LEVEL)));
}

// ---- Gear ----

void GameIcons::drawGearItem(Vec2 pos, int code, float scale, bool framed) {
    const bool special = DesignTables::getData(code, COLUMN_GEAR_SPECIAL) == 1;
    const int frame = gearFrame(DesignTables::getData(code, COLUMN_GEAR_GRADE), special);
    const IconPainter icon(pos, scale);
    if (framed) icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_BACK);
    icon.draw(COMMON_ROW_GEAR, getIconIdx(code, 0), 0);
    if (framed) icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_RIM);
}

void GameIcons::drawGearItem(Vec2 pos, const ItemInfo* gear, float scale, const GearBadges& badges) {
    const IconPainter icon(pos, scale);
    // No gear shows as an empty slot: the neutral back without a rim, whatever the badges say.
    if (!gear) return icon.draw(COMMON_ROW_ICON_FRAMES, FRAME_NEUTRAL, OBJECT_BACK);

    const int grade = gear->get(GEAR_GRADE);
    const int frame = gearFrame(grade, gear->get(GEAR_SPECIAL) == 1);
    // Grey covers the back and the picture only. Rim, tick, highlight, enchantment and level below
    // are drawn with the normal shader.
    if (badges.grey) canvas().setAniShader(AniShader::Gray);
    icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_BACK);
    icon.draw(COMMON_ROW_GEAR, gear->get(GEAR_PICTURE), 0);
    canvas().setAniShader(AniShader::Normal);

    if (badges.border) icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_RIM);
    if (badges.marked) icon.draw(COMMON_ROW_TICK, 0);
    if (badges.highlight) icon.draw(COMMON_ROW_HIGHLIGHT, 0);
    // Border, tick and highlight still belong to the bare picture; the numbers and the owner do
    // not.
    if (badges.pictureOnly) return;

    icon.drawEnchant(grade, gear->get(GEAR_ENCHANT));
    // At its highest level the gear shows a sign in place of the digits.
    if (gear->get(GEAR_LEVEL) == gear->get(GEAR_MAX_LEVEL)) {
        icon.draw(COMMON_ROW_LEVEL_PLACE, FRAME_MAX_LEVEL);
    } else {
        icon.drawLevel(gear->get(GEAR_LEVEL), gearDigitWidth);
    }
    if (!badges.owner) return;

    // Greys the owner's marks as well. Nothing resets it here, since the painter's guard ends it
    // with the icon.
    if (badges.grey) canvas().setAniShader(AniShader::Gray);
    icon.draw(COMMON_ROW_GEAR_MARKS, FRAME_OWNER_BACK);
    // Here the hero chooses a part within one frame, not a frame. Heroes count from 1, parts from
    // 0.
    icon.draw(COMMON_ROW_GEAR_MARKS, FRAME_OWNER_HERO, gear->get(GEAR_HERO) - 1);
    if (gear->wearer) icon.draw(COMMON_ROW_GEAR_MARKS, FRAME_OWNER_WORN);
    // The comparison's value is added to frame 3, so the order of its enumerators has to match the
    // order of the frames.
    icon.draw(COMMON_ROW_GEAR_MARKS, FRAME_OWNER_COMPARISON + static_cast<int>(gear->comparison));
}

// ---- Items and money ----

void GameIcons::drawMoneyItem(Vec2 pos, int code, float scale, bool framed) {
    // Money has no grade and takes the frame of grade 0.
    IconPainter(pos, scale).drawFramed(FRAME_GRADES, framed, COMMON_ROW_ITEMS, getIconIdx(code, 0));
}

void GameIcons::drawExtraItem(Vec2 pos, int code, float scale, bool framed) {
    const KSExcel& table = DesignTables::table(TABLE_EXTRA_ITEM);
    const int row = table.findRow(1, code);
    if (row < 0) return;

    const bool isBox = code >= firstBox && code <= lastBox;
    // Grades below -1 are raised to -1, which gives frame 0, the neutral one that boxes have too.
    const int grade = std::max(table.getInt(row, COLUMN_ITEM_GRADE), -1);
    const int frame = isBox ? FRAME_NEUTRAL : grade + FRAME_GRADES;
    const IconPainter icon(pos, scale);
    // Drawn even without framed, which here decides only about the rim. drawFramed() would leave
    // out both.
    icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_BACK);
    if (isBox) {
        icon.draw(COMMON_ROW_BOXES, code - firstBox);
    } else {
        icon.draw(COMMON_ROW_ITEMS, table.getInt(row, COLUMN_ITEM_PICTURE));
    }
    if (framed) icon.draw(COMMON_ROW_ICON_FRAMES, frame, OBJECT_RIM);
}

void GameIcons::drawMaterialItem(Vec2 pos, const UpgradeItem* material, float scale, bool showCount,
                                 bool countAsText, bool tappable) {
    if (!material) return;
    drawExtraItem(pos, material->itemId, scale, true);
    if (showCount) {
        // A new painter without the scale: the amount stays readable at the same size when the
        // icon is small.
        IconPainter(pos).drawAmount(countAsText ? material->getAmountText()
                                                : KSUtil::shortNumber(material->required));
    }
    if (!tappable) return;

    // The painters are gone by now and the draw size is the caller's again, so the scale has to be
    // multiplied in by hand. With aniScale and draw size 1, a scale of 0.8 gives a side of 44,
    // which reaches 22 to each side of pos.
    const float side = materialButtonSize * canvas().aniScale * canvas().draw.size * scale;
    // The action holds its own copy of the material, because it can run after the caller's object
    // is gone.
    canvas().drawEmptyButton(pos.x - side / 2, pos.y - side / 2, side, side, [shown = *material](int) {
        LobbyManager::Instance()->doButtonShowMetarialItemInfo(&shown);
    });
}

void GameIcons::drawInvenItem(Vec2 pos, const EtcItemInfo* item, float scale, bool framed, bool showCount) {
    if (!item) return;
    const IconPainter icon(pos, scale);
    icon.drawFramed(item->get(ETC_ITEM_GRADE) + FRAME_GRADES, framed, COMMON_ROW_ITEMS,
                    item->get(ETC_ITEM_PICTURE));
    // Uses the icon's own painter, so this amount shrinks with the icon, unlike that of a
    // material.
    if (showCount) icon.drawAmount(std::to_string(item->get(ETC_ITEM_AMOUNT)));
}
