/*
 * Builds the names and descriptions of items and draws the lobby's info popups: a short one for
 * any item, one for a material with the places where it is found, and one for a skill beside its
 * next level. An opening method stores what is shown, opens the shared popupCanvas and puts an
 * overlay on the lobby, or covers the result screen if a battle is on. The matching draw method
 * then paints the popup over the screen beneath. Hiding goes through popupCanvas alone; the draw
 * method leaves the overlay once getPopupScale returns true.
 */
#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

// Numbers passed to getStrData, so they must match the rows of the text table.
enum InfoText {
    TEXT_HERO_BATTLE = 92,
    TEXT_ACTIVE = 133,
    TEXT_PASSIVE = 134,
    TEXT_MODE_CHAPTER_STAGE = 211,
    TEXT_CAMP_BATTLE = 253,
    TEXT_BOSS_DUNGEON = 254,
    TEXT_NORMAL = 276,
    TEXT_ELITE = 277,
    TEXT_MODE = 278,
    TEXT_MODE_CHAPTER = 279,
    TEXT_UNLOCK_LEVEL = 687,
    TEXT_UNLOCK_EVOLUTION = 688,
};

// Where the "popup" animation keeps the parts of the small item info.
enum SmallItemArt {
    ROW_SMALL_ITEM = 1,
    FRAME_SMALL_PANEL = 0,
    FRAME_SMALL_TEXTS = 1,
    OBJECT_SMALL_NAME = 0,
    OBJECT_SMALL_DESC = 1,
};

// Where the "mode" animation keeps those of the larger popups.
enum ItemArt {
    ROW_ITEM = 47,
    FRAME_ITEM_PANEL = 0,  // its area is the list
    FRAME_ITEM_PLACE = 1,
    FRAME_ITEM_ROW = 2,
    FRAME_ITEM_GO = 3,
    FRAME_ITEM_CLOSE = 5,
    FRAME_ITEM_CLOSE_PRESSED = 6,
    OBJECT_ITEM_ICON = 6,
    OBJECT_ITEM_NAME = 8,
    OBJECT_ITEM_AMOUNT = 11,
    OBJECT_ITEM_DESC = 12,
};
// Object numbers count within their frame: 6 is the icon in the panel but the cooldown among the
// texts, and 8 is the unlocked mark in one and the next level in the other.
enum SkillArt {
    ROW_SKILL = 48,
    ROW_SKILL_RISEN = 60,
    FRAME_SKILL_PANEL = 0,
    FRAME_SKILL_TEXTS = 1,
    FRAME_SKILL_CLOSE = 2,
    FRAME_SKILL_LEVELUP = 3,
    // Of the panel.
    OBJECT_SKILL_ICON = 6,
    OBJECT_SKILL_UNLOCKED = 8,
    OBJECT_SKILL_COOLDOWN_ICON = 10,
    OBJECT_SKILL_COOLDOWN_PLATE = 11,
    // Of the texts.
    OBJECT_SKILL_NAME = 0,
    OBJECT_SKILL_LINE = 1,
    OBJECT_SKILL_LEVEL = 2,
    OBJECT_SKILL_CLASS = 3,
    OBJECT_SKILL_DESC = 4,
    OBJECT_SKILL_NEXT_DESC = 5,
    OBJECT_SKILL_COOLDOWN = 6,
    OBJECT_SKILL_DESC_LEVEL = 7,
    OBJECT_SKILL_NEXT_LEVEL = 8,
    // Of the button.
    OBJECT_SKILL_PRICE = 2,
};

// Lengths of the layout, x aniScale.
constexpr float smallNameWidth = 320;
constexpr float smallDescWidth = 360;
constexpr float smallIconRise = 25;
constexpr float placesGap = 15;
constexpr float skillDescWidth = 900;

constexpr float skillIconSize = 1.1f;

// A place is the first code of its mode plus chapter x 100 plus stage. An offset of 305 gives
// chapter 3, stage 5; 300 names the chapter alone, and 0 just the mode. The caller must have ruled
// out codes below firstNormalStage, whose offset would be negative.
std::string stageText(int place) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    const bool isElite = place >= firstEliteStage;
    const std::string mode = graphics.getStrData(isElite ? TEXT_ELITE : TEXT_NORMAL);
    const int stage = place - (isElite ? firstEliteStage : firstNormalStage);
    const auto format = [&](int text) {
        // The three values go to whichever text is chosen, in the fixed order mode, chapter,
        // stage, so the texts have to count their arguments the same way.
        return formatText(graphics.getStrData(text), {mode, stage / 100, stage % 100});
    };
    if (stage == 0) return format(TEXT_MODE);
    return format(stage % 100 == 0 ? TEXT_MODE_CHAPTER : TEXT_MODE_CHAPTER_STAGE);
}

enum GearColumn { COLUMN_GEAR_HERO = 3, COLUMN_GEAR_VALUE = 10, COLUMN_GEAR_GROWTH = 11 };

// The option is stored as text in column 0 of the gear's row, and setBuffType turns it into a
// BUFF_ number.
int gearOptionType(int code) { return setBuffType(DesignTables::getStrData(code, 0)); }

// Whose it is, and its main option.
std::string gearLine(int code) {
    // The value comes straight from its column with no growth for level; gearDesc is the one that
    // adds growth.
    const int type = gearOptionType(code);
    return "[" + DesignTables::getName(DesignTables::getData(code, COLUMN_GEAR_HERO)) + "]    " +
           DesignTables::getBuffName(type) + " : " +
           getBuffTypeDesc(type, DesignTables::getData(code, COLUMN_GEAR_VALUE));
}

// The main option at a given level: base value plus level x growth, never below 0. With base 100,
// growth 5 and level 5 the value is 125, shown as "+125" for attack but as "+12.5%" for critical
// or dodge, which are held in tenths of a percent.
std::string gearDesc(int code, int level) {
    const int type = gearOptionType(code);
    // A range test on the enum, so it depends on the order of the BUFF_ values: an option placed
    // outside BUFF_ATT to BUFF_DODGE gets an empty description.
    if (type < BUFF_ATT || type > BUFF_DODGE) return "";

    const int growth = level * DesignTables::getData(code, COLUMN_GEAR_GROWTH);
    const int value = std::max(0, DesignTables::getData(code, COLUMN_GEAR_VALUE) + growth);
    const bool isPercent = type == BUFF_CRI || type == BUFF_DODGE;
    return DesignTables::getBuffName(type) + " +" +
           (isPercent ? app::Format("%.1f%%", value / 10.0f) : std::to_string(value)) + "\n";
}

// One line for health, attack and defence, in that order. The columns do not follow the order of
// the lines: attack is read from 20 and defence from 19.
std::string unitDesc(int code) {
    struct {
        int buffType;
        int column;
    } constexpr lines[] = {{BUFF_MAXHP, 18}, {BUFF_ATT, 20}, {BUFF_DEF, 19}};

    std::string desc;
    for (const auto& line : lines) {
        desc += DesignTables::getBuffName(line.buffType) + " " +
                std::to_string(DesignTables::getData(code, line.column)) + "\n";
    }
    return desc;
}

// ---- A skill ----

void drawSkillText(KSAnimationInfo* ani, int object, const std::string& text) {
    KSGraphics::Instance()->drawAniOneObjStrCenter(ani, ROW_SKILL, FRAME_SKILL_TEXTS, object, text, nullptr);
}

// What a locked skill still needs, in red: a level if its owner is a hero, an evolution for
// another kind of owner. The same SKILL_UNLOCK_VALUE serves both, so its meaning depends on the
// owner. A skill without an owner gives an empty text.
std::string unlockText(const SkillInfo& skill) {
    if (!skill.owner) return "";
    const KSGraphics& graphics = *KSGraphics::Instance();
    const int value = skill.get(SKILL_UNLOCK_VALUE);
    const std::string text =
        skill.owner->get(PLAYER_KIND) == KIND_HERO
            ? formatText(graphics.getStrData(TEXT_UNLOCK_LEVEL), {"Lv." + std::to_string(value)})
            : formatText(graphics.getStrData(TEXT_UNLOCK_EVOLUTION), {value});
    return "<cFF0000>" + text + "</c>";
}

// This level and the next one. Of a locked skill the next is the first: what unlocks it
// stands in place of another.
void drawSkillLevels(KSAnimationInfo* ani, const SkillInfo& skill, const SkillInfo& next) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.fntSetLineWidth(graphics.aniScale * skillDescWidth);

    // The upper half shows the skill itself if it can be used. Usable at level 4, it gives 4 above
    // and 5 below; locked at level 0, it gives level 1 above and the unlock condition below.
    const SkillInfo& first = skill.canUse() ? skill : next;
    drawSkillText(ani, OBJECT_SKILL_DESC_LEVEL, std::to_string(first.get(SKILL_LEVEL)));
    drawSkillText(ani, OBJECT_SKILL_DESC, first.getDesc());
    if (first.get(SKILL_CLASS) == KIND_ACTIVE_SKILL) {
        // The cooldown is kept in milliseconds, and the whole-number division drops the rest:
        // 12500 shows as 12 seconds.
        const int seconds = first.get(SKILL_COOLDOWN) / 1000;
        drawSkillText(ani, OBJECT_SKILL_COOLDOWN, KSUtil::TimeToString(seconds, false, true));
    }

    // A locked skill gets no number here, since the lower half then holds the unlock text instead
    // of a level.
    if (skill.canUse()) drawSkillText(ani, OBJECT_SKILL_NEXT_LEVEL, std::to_string(next.get(SKILL_LEVEL)));
    drawSkillText(ani, OBJECT_SKILL_NEXT_DESC, skill.canUse() ? next.getDesc() : unlockText(skill));
}

void drawSkillPanel(KSAnimationInfo* ani, const SkillInfo& skill) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const bool isActive = skill.get(SKILL_CLASS) == KIND_ACTIVE_SKILL;
    // Visibility is stored in the animation's objects and outlasts the draw. It is therefore
    // written as true or false each time, before the frame is drawn; otherwise a passive skill
    // shown after an active one would keep the cooldown art. An absent animation or object is
    // passed over.
    const auto show = [&](int object, bool visible) {
        KSAniObjInfo* const found = ani ? ani->objectAt(ROW_SKILL, FRAME_SKILL_PANEL, object) : nullptr;
        if (found) found->visible = visible;
    };
    show(OBJECT_SKILL_UNLOCKED, skill.canUse());
    show(OBJECT_SKILL_COOLDOWN_ICON, isActive);
    show(OBJECT_SKILL_COOLDOWN_PLATE, isActive);
    graphics.drawAniOneFrameCenter(ani, ROW_SKILL, FRAME_SKILL_PANEL, nullptr);

    drawSkillText(ani, OBJECT_SKILL_NAME, skill.text);
    graphics.drawAniOneObjCenter(ani, ROW_SKILL, FRAME_SKILL_TEXTS, OBJECT_SKILL_LINE, nullptr);
    graphics.drawAniOneObjIntUseAniStrCenter(ani, ROW_SKILL, FRAME_SKILL_TEXTS, OBJECT_SKILL_LEVEL,
                                             skill.get(SKILL_LEVEL), nullptr);
    drawSkillText(ani, OBJECT_SKILL_CLASS, graphics.getStrData(isActive ? TEXT_ACTIVE : TEXT_PASSIVE));
}

}  // namespace

// ---- Names and descriptions ----

const std::string& LobbyManager::getItemName(int code) { return DesignTables::getName(code); }

// The level counts for gear alone. Unit and gear texts end in a line break, and kinds not listed
// here give an empty text.
std::string LobbyManager::getItemDesc(int code, int level) {
    switch (DesignTables::getDataKind(code)) {
        case KIND_UNIT: return unitDesc(code);
        case KIND_GEAR: return gearDesc(code, level);
        case KIND_EXTRA_ITEM:
        case KIND_GOLD_STORAGE: return DesignTables::getDesc(code);
        default: return "";
    }
}

// Names the place where an item drops. Stage codes are taken first; the rest are matched against
// upper bounds.
std::string LobbyManager::getItemGetStageInfo(int place) {
    if (place >= firstNormalStage) return stageText(place);

    struct {
        int end;  // the first code beyond it
        int text;
    } constexpr modes[] = {
        {100000, -1}, {110000, TEXT_HERO_BATTLE}, {130000, TEXT_BOSS_DUNGEON}, {140000, TEXT_CAMP_BATTLE}};
    // The bounds must stay in ascending order, because the first one above the code wins. 105000
    // passes 100000 and stops at 110000, the hero battle; 110000 itself already belongs to the
    // boss dungeon. A code from 140000 up that is no stage gives an empty text.
    for (const auto& mode : modes) {
        if (place < mode.end) return KSGraphics::Instance()->getStrData(mode.text);
    }
    return "";
}

const std::string& LobbyManager::getBuffName(int type) { return DesignTables::getBuffName(type); }

// ---- What all popups share ----

// They have one canvas, which another of them may have closed meanwhile.
void LobbyManager::reopenInfoPopup() {
    // The reset may send the player to the jewel shop.
    const bool isInfo = state == LOBBY_SKILL_INFO || state == LOBBY_ITEM_INFO ||
                        state == LOBBY_SMALL_ITEM_INFO || state == LOBBY_PLAY_COUNT_RESET;
    // The canvas is opened again just for the info states, and not when it is already shown.
    if (isInfo && !popupCanvas.popupShown) popupCanvas.openPopup();
}

// Does not leave the overlay itself: drawItemInfo and drawSkillInfo do so when getPopupScale
// returns true, so the popup goes on being drawn while it hides.
void LobbyManager::doButtonHideInfo() { popupCanvas.hidePopup(-1, true); }

// ---- Any item, in a few words ----

void LobbyManager::doButtonShowSmallItemInfo(int code) {
    shownItem = code;
    // These are the scroll offsets of the two lines, kept between draws. Without the reset a new
    // item's text would start where the last one had moved to.
    nameMarquee = descMarquee = 0;
    popupCanvas.openPopup();
    // In battle there is no lobby overlay to open, so the result screen is covered instead.
    // drawSmallItemInfo makes the same choice when it closes, and the two must stay paired.
    if (GameCanvas::Instance()->isInBattle()) {
        GameManager::Instance()->coverResult(BATTLE_ITEM_INFO);
    } else {
        openOverlay(LOBBY_SMALL_ITEM_INFO);
    }
    // The popup's hide button spans the whole screen, so the touch that opened it is cleared
    // first.
    graphics->resetTouchInfo();
}

void LobbyManager::doHideSmallItemInfo() { popupCanvas.hidePopup(0, true); }

void LobbyManager::drawSmallItemInfo() {
    paintScreenBeneath();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = PopupManager::Instance()->mainAni;
    const float size = popupCanvas.popupScale;
    // Font size and width are multiplied by popupScale to keep the text in step with the panel as
    // it grows or shrinks. The offset is taken by reference because drawMovingString needs it
    // again at the next draw.
    const auto drawLine = [&](int object, float fontSize, int color, float width, const std::string& text,
                              float& marquee) {
        const Vec2 place = graphics->getObjPos(ani, ROW_SMALL_ITEM, FRAME_SMALL_TEXTS, object);
        graphics->fntSetSize(size * fontSize);
        graphics->setColor(color);
        graphics->drawMovingString(place.x, place.y, graphics->aniScale * width * size, text, marquee,
                                   ALIGN_CENTER);
    };
    graphics->drawAniOneFrameCenter(ani, ROW_SMALL_ITEM, FRAME_SMALL_PANEL, nullptr);
    drawLine(OBJECT_SMALL_NAME, 0.6f, getGradeColor(getItemGrade(shownItem)), smallNameWidth,
             getItemName(shownItem), nameMarquee);
    // Gear shows its hero and main option through gearLine, so getItemDesc is reached here for
    // other kinds alone, for which the level of 0 makes no difference.
    if (DesignTables::getDataKind(shownItem) == KIND_GEAR) {
        graphics->drawAniOneObjStrCenter(ani, ROW_SMALL_ITEM, FRAME_SMALL_TEXTS, OBJECT_SMALL_DESC,
                                         gearLine(shownItem), nullptr);
    } else {
        drawLine(OBJECT_SMALL_DESC, 0.4f, 0xFFFFFF, smallDescWidth, getItemDesc(shownItem, 0), descMarquee);
    }
    drawItemIcon(graphics->screenCentre - Vec2{0, graphics->aniScale * smallIconRise}, shownItem, 1, true);

    const auto hide = [this](int) { doHideSmallItemInfo(); };
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, hide);
    graphics->setBackButtonAction(hide);
    // At once: in battle more buttons follow.
    graphics->getToucButtonIdx();

    // Until this returns true the popup is still in use. After that, what
    // doButtonShowSmallItemInfo opened is undone: the result is uncovered in battle, the overlay
    // closed elsewhere.
    if (!popupCanvas.getPopupScale()) return;
    if (GameCanvas::Instance()->isInBattle()) {
        GameManager::Instance()->uncoverResult();
    } else {
        closeOverlay();
    }
}

// ---- A material, and where it is found ----

void LobbyManager::doButtonShowMetarialItemInfo(const UpgradeItem* material) {
    // The popup stays shut during a tutorial. Otherwise material must not be null, since
    // initShowItemInfo dereferences it without a check.
    if (graphics->tutorialMode) return;
    initShowItemInfo(material);
    openOverlay(LOBBY_ITEM_INFO);
}

void LobbyManager::initShowItemInfo(const UpgradeItem* material) {
    // Keeps the material's value and not the caller's pointer, so the popup does not depend on
    // that object living on.
    shownMaterial = *material;
    popupCanvas.openPopup();

    const KSAnimationInfo* const ani = graphics->findAnimation("mode");
    // The panel's own area serves as the window of the list, with one row for each place of the
    // material.
    const Rect list = graphics->placedArea(ani, ROW_ITEM, FRAME_ITEM_PANEL, graphics->screenCentre);
    graphics->setScroll(popupCanvas.scroll, list, static_cast<int>(shownMaterial->getPlaces().size()),
                        graphics->getAreaH(ani, ROW_ITEM, FRAME_ITEM_ROW, 0), placesGap);
    // Paired with recoverScroll in drawItemInfo, which runs as the popup closes; a new way out of
    // the popup has to call it too.
    graphics->saveScroll();
}

void LobbyManager::drawItemInfo() {
    paintScreenBeneath();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    KSAnimationInfo* const ani = graphics->findAnimation("mode");
    // The texts are written into the animation's objects, so they have to be set before the panel
    // frame is drawn, or it would show those of the previous material.
    const auto setText = [&](int object, const std::string& text) {
        graphics->setObjStr(ani, ROW_ITEM, FRAME_ITEM_PANEL, object, text);
    };
    setText(OBJECT_ITEM_NAME, DesignTables::getName(shownMaterial->itemId));
    setText(OBJECT_ITEM_AMOUNT, shownMaterial->getAmountText());
    setText(OBJECT_ITEM_DESC, DesignTables::getDesc(shownMaterial->itemId));
    graphics->drawAniOneFrameCenter(ani, ROW_ITEM, FRAME_ITEM_PANEL, nullptr);
    drawExtraItem(graphics->getObjPos(ani, ROW_ITEM, FRAME_ITEM_PANEL, OBJECT_ITEM_ICON),
                  shownMaterial->itemId, 1, true);

    const auto hide = [this](int) { doButtonHideInfo(); };
    // The close button, a tap elsewhere on the screen and the back button share one action.
    graphics->drawButton(ani, ROW_ITEM, FRAME_ITEM_CLOSE, FRAME_ITEM_CLOSE_PRESSED, graphics->screenCentre,
                         hide);
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, hide);
    graphics->setBackButtonAction(hide);
    drawPlaces(ani);

    if (!popupCanvas.getPopupScale()) return;
    closeOverlay();
    graphics->recoverScroll();
}

void LobbyManager::drawPlaces(KSAnimationInfo* ani) {
    SCROLL& scroll = popupCanvas.scroll;
    // The row count was fixed by initShowItemInfo from this same getPlaces, so a row's index is
    // also its index in this list.
    const std::vector<int> places = shownMaterial->getPlaces();
    RowList::draw(scroll, scroll.clip, true, [&](int index, Vec2 row) {
        graphics->drawAniOneFrame(ani, row, ROW_ITEM, FRAME_ITEM_ROW, nullptr);
        graphics->drawAniOneObjStr(ani, row, ROW_ITEM, FRAME_ITEM_PLACE, 0,
                                   getItemGetStageInfo(places[index]), nullptr);
        // From here only stages can be entered.
        if (places[index] >= firstNormalStage) {
            // The button's action captures the index by value and leaves the local list alone,
            // which is gone once this method returns. doButtonGoStage gets that index, not the
            // place's code.
            graphics->drawButton(
                ani, ROW_ITEM, FRAME_ITEM_GO, FRAME_ITEM_GO, row,
                [this, index](int) { doButtonGoStage(index); }, true, &scroll);
        }
    });
}

// ---- A skill, at this level and the next ----

void LobbyManager::initSkillInfo(SkillInfo* skill, std::function<void()> levelUp) {
    // The caller's skill is kept by pointer, so that drawSkillInfo can see its level rise; it has
    // to outlive the popup. An empty levelUp is allowed and leaves out the level-up button.
    shownSkill = skill;
    skillLevelUp = std::move(levelUp);
    skillRisen = false;
    setNextSkill();
    popupCanvas.openPopup();
    openOverlay(LOBBY_SKILL_INFO);
}

// Works on a copy, so the shown skill is untouched. The stats are calculated last because they
// have to follow from the raised level.
void LobbyManager::setNextSkill() {
    nextSkill.paste(*shownSkill);
    nextSkill.add(SKILL_LEVEL, 1);
    nextSkill.calBaseStat();
}

// Raises nothing in the popup itself: drawSkillInfo notices the higher level later and moves on
// from there.
void LobbyManager::doButtonSkillLevelup() {
    // A copy, since it may show another skill.
    if (const auto levelUp = skillLevelUp) levelUp();
}

void LobbyManager::drawSkillInfo() {
    paintScreenBeneath();
    // With no skill to show, the overlay is closed at once, without waiting for the popup to hide.
    if (!shownSkill) return closeOverlay();

    // Only the server's reply raises it.
    if (shownSkill->get(SKILL_LEVEL) >= nextSkill.get(SKILL_LEVEL)) {
        setNextSkill();
        skillRisen = true;
        skillRisenTicker.reset(1);
    }

    KSAnimationInfo* const ani = graphics->findAnimation("mode");
    {
        // The block ends the guard before the level-up effect, which is then drawn outside the
        // popup's own drawing state.
        const KSDrawGuard guard(*graphics);
        popupCanvas.startPopup();
        drawSkillPanel(ani, *shownSkill);
        drawSkillLevels(ani, *shownSkill, nextSkill);
        drawSkillIcon(graphics->getObjPos(ani, ROW_SKILL, FRAME_SKILL_PANEL, OBJECT_SKILL_ICON), shownSkill,
                      skillIconSize, true, false);
        drawSkillLevelup(ani);
        const auto hide = [this](int) { doButtonHideInfo(); };
        graphics->drawButton(ani, ROW_SKILL, FRAME_SKILL_CLOSE, FRAME_SKILL_CLOSE, graphics->screenCentre,
                             hide);
        graphics->setBackButtonAction(hide);
    }
    if (skillRisen) {
        const Vec2 icon = graphics->getObjPos(ani, ROW_SKILL, FRAME_SKILL_PANEL, OBJECT_SKILL_ICON);
        // drawAni returns true once the effect has ended, which clears the flag. The effect sits
        // on the skill's icon, whose place is looked up again here.
        skillRisen = !drawAni(ani, icon, ROW_SKILL_RISEN, &skillRisenTicker);
    }
    if (popupCanvas.getPopupScale()) closeOverlay();
}

void LobbyManager::drawSkillLevelup(KSAnimationInfo* ani) {
    // No button at all without a callback, for a locked skill or at the highest level, where there
    // is nothing to buy.
    if (!skillLevelUp || !shownSkill->canUse() || shownSkill->isMaxLevel()) return;

    const KSDrawGuard guard(*graphics);
    const bool enabled = shownSkill->upgradeBadge;
    // When upgradeBadge is false the button remains visible with its price, but grey and disabled.
    if (!enabled) graphics->setAniShader(AniShader::Gray);
    graphics->setObjStr(ani, ROW_SKILL, FRAME_SKILL_LEVELUP, OBJECT_SKILL_PRICE,
                        KSUtil::shortNumber(shownSkill->getLevelupCost()));
    graphics->drawButton(
        ani, ROW_SKILL, FRAME_SKILL_LEVELUP, FRAME_SKILL_LEVELUP, graphics->screenCentre,
        [this](int) { doButtonSkillLevelup(); }, enabled, nullptr, enabled);
}
