/*
 * Draws the rows of the list, each with its face, texts and the one upgrade key that fits the
 * record's present state. drawList hands drawRow to RowList::draw as a callback; drawRow looks the
 * record up by its place, sends an unowned one to the locked layout and leaves prices, times and
 * keys to drawUpgrade. The keys carry the place back to the class's handlers, so place i, rows[i]
 * and getPlayerInfo(i) must speak of the same entry. The level-up effect is drawn after the rows
 * and ends itself by clearing its flag.
 */
#include <array>
#include <string>

#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/BuildingTexts.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"

// The list's rows, each with its upgrade.

namespace {

// "raid".
enum RowArt {
    ROW_OBJECT = 9,

    FRAME_BACKGROUND = 0,
    OBJECT_FACE = 2,
    FRAME_TEXTS = 1,
    OBJECT_LEVEL = 0,
    OBJECT_NAME = 1,
    OBJECT_GOLD = 2,
    OBJECT_TIME = 3,
    OBJECT_LEVEL_PLATE = 4,
    OBJECT_JEWELS = 5,
    OBJECT_FACE_RIM = 6,
    OBJECT_MATERIAL2 = 7,
    FRAME_STATS = 2,
    OBJECT_STAT_NAMES = 0,
    OBJECT_STAT_VALUES = 1,
    FRAME_LOCKED_TEXTS = 5,
    OBJECT_LOCKED_NAME = 0,
    OBJECT_UNLOCK = 1,
    FRAME_DESCRIPTION = 6,
    OBJECT_DESCRIPTION = 1,
    FRAME_LOCK = 7,
    FRAME_GOLD_PLATE = 20,
    FRAME_TIME_PLATE = 21,
    FRAME_COUNTDOWN_PLATE = 22,
    FRAME_MATERIAL1_PLATE = 25,
    FRAME_MATERIAL2_PLATE = 26,

    // Keys: the next frame is the pressed one.
    FRAME_UPGRADE = 3,
    FRAME_MAX_LEVEL = 10,
    FRAME_FINISH_NOW = 17,
    FRAME_FINISH = 23,
};

constexpr int rowLevelupEffect = 61;  // of "mode"

enum Text { TEXT_DONE = 227, TEXT_UNLOCK_LEVEL = 281 };

// What an upgrade may take in place of gold, with its plate and the text on that.
struct MaterialPrice {
    int item;
    int plate;
    int object;
};
// The first material writes into the gold's text object, which is free because gold is shown only
// when neither material is asked for. The second has an object of its own, so both amounts can
// stand in a row at once.
constexpr std::array<MaterialPrice, 2> materialPrices{{
    {ITEM_MATERIAL1, FRAME_MATERIAL1_PLATE, OBJECT_GOLD},
    {ITEM_MATERIAL2, FRAME_MATERIAL2_PLATE, OBJECT_MATERIAL2},
}};

constexpr float faceSize = 1.25f;
constexpr float unlockTextSize = 0.55f;
constexpr int unlockTextColor = 0xFF1E00;

constexpr float unlockTextWidth = 210;   // x aniScale
constexpr float descriptionWidth = 600;  // / aniScale, since the size of the font scales it twice

// The face, the grey face of a locked row and the level-up effect all take their place from here,
// so that they lie on each other.
Vec2 facePlace(const KSAnimationInfo* ani, Vec2 row) {
    return KSGraphics::Instance()->getObjPos(ani, ROW_OBJECT, FRAME_BACKGROUND, OBJECT_FACE, &row);
}

void drawDescription(KSAnimationInfo* ani, Vec2 row, const std::string& text) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    // With an aniScale of 2 the line is set to 300. The graphics object is shared, so the width is
    // changed under a guard to keep it from the texts drawn later.
    graphics.fntSetLineWidth(descriptionWidth / graphics.aniScale);
    graphics.drawAniOneObjStr(ani, row, ROW_OBJECT, FRAME_DESCRIPTION, OBJECT_DESCRIPTION, text, nullptr);
}

}  // namespace

void LobbyCommanderManager::drawList(bool active) {
    const Rect& window = scroll.clip;
    RowList::draw(scroll, window, active, [&](int i, Vec2 pos) { drawRow(i, pos, active); });
    // The effect follows the selected row, whose height is asked from the scroll for each frame.
    // Across, it is centred: a window at x 100 with a width of 400 puts it at 300. It comes after
    // the rows, or they would cover it.
    if (showsLevelup) {
        drawLevelupEffect(
            {window.x + window.width / 2, static_cast<float>(graphics->getScrollMenuPos(scroll, selection))});
    }
}

void LobbyCommanderManager::drawRow(int i, Vec2 pos, bool active) {
    const PlayerInfo* const record = getPlayerInfo(i);
    // The methods called below use the record of this place without testing it again, so this test
    // has to come before them.
    if (!record) return;
    graphics->drawAniOneFrame(mainAni, pos, ROW_OBJECT, FRAME_BACKGROUND, nullptr);
    if (record->get(PLAYER_OWNED) == 0) return drawLockedRow(i, pos);

    graphics->drawAniOneObjStr(mainAni, pos, ROW_OBJECT, FRAME_TEXTS, OBJECT_NAME,
                               DesignTables::getName(rows[i].code), nullptr);
    // Buildings are described in words, towers and vehicles by three numbers.
    mode == MODE_BUILDINGS ? drawOneTechInfo(*record, pos) : drawOneBaseInfo(*record, pos);
    drawUpgrade(i, pos, active);

    LobbyManager::Instance()->drawSmallFace(facePlace(mainAni, pos), record,
                                            mode == MODE_VEHICLES ? 1 : faceSize);
    // The order is that of the layers: the rim and the level plate go over the face, and the
    // number goes over its plate.
    for (const int object : {OBJECT_FACE_RIM, OBJECT_LEVEL_PLATE})
        graphics->drawAniOneObj(mainAni, pos, ROW_OBJECT, FRAME_TEXTS, object, nullptr);
    graphics->drawAniOneObjIntUseAniStr(mainAni, pos.x, pos.y, ROW_OBJECT, FRAME_TEXTS, OBJECT_LEVEL,
                                        record->get(PLAYER_LEVEL), nullptr);
}

// Call it only for a place at which getPlayerInfo finds a record, as drawRow does.
void LobbyCommanderManager::drawLockedRow(int i, Vec2 pos) {
    const PlayerInfo& record = *getPlayerInfo(i);
    const KSDrawGuard guard(*graphics);
    graphics->setAniShader(AniShader::Gray);
    LobbyManager::Instance()->drawSmallFace(facePlace(mainAni, pos), &record, faceSize);
    // Only the face is to be grey. The lock and the texts that follow would turn grey too if the
    // shader stayed.
    graphics->setAniShader(AniShader::Normal);
    graphics->drawAniOneFrame(mainAni, pos, ROW_OBJECT, FRAME_LOCK, nullptr);
    graphics->drawAniOneObjStr(mainAni, pos, ROW_OBJECT, FRAME_LOCKED_TEXTS, OBJECT_LOCKED_NAME,
                               DesignTables::getName(rows[i].code), nullptr);
    drawDescription(mainAni, pos, DesignTables::getDesc(rows[i].code));

    // This text moves, so its place is asked for and its colour, size and width are set by hand
    // instead of coming from the art. At an aniScale of 2 the size is 1.1 and the width 420. Each
    // row passes its own marquee, which keeps the rows' movements apart.
    const Vec2 place = graphics->getObjPos(mainAni, ROW_OBJECT, FRAME_LOCKED_TEXTS, OBJECT_UNLOCK, &pos);
    graphics->setColor(unlockTextColor);
    graphics->fntSetSize(unlockTextSize * graphics->aniScale);
    graphics->drawMovingString(place.x, place.y, unlockTextWidth * graphics->aniScale,
                               formatText(graphics->getStrData(TEXT_UNLOCK_LEVEL), {record.unlockLevel}),
                               rows[i].marquee, ALIGN_CENTER);
}

void LobbyCommanderManager::drawOneBaseInfo(const PlayerInfo& record, Vec2 pos) {
    // The values form one text with a line for each, beside one object with the names. Their order
    // here therefore has to match the order in the art.
    const std::string values =
        app::Format("%d\n%d\n%d", record.get(PLAYER_MAXHP), record.get(PLAYER_ATT), record.get(PLAYER_DEF));
    graphics->drawAniOneObj(mainAni, pos, ROW_OBJECT, FRAME_STATS, OBJECT_STAT_NAMES, nullptr);
    graphics->drawAniOneObjStr(mainAni, pos, ROW_OBJECT, FRAME_STATS, OBJECT_STAT_VALUES, values, nullptr);
}

void LobbyCommanderManager::drawOneTechInfo(const PlayerInfo& record, Vec2 pos) {
    drawDescription(mainAni, pos, BuildingTexts(record).description);
}

// Tests four cases in a fixed order: highest level, no upgrade running, time over, still running.
// Each of them ends in exactly one key.
void LobbyCommanderManager::drawUpgrade(int i, Vec2 pos, bool active) {
    const PlayerInfo& record = *getPlayerInfo(i);
    const auto drawText = [&](int object, const std::string& text) {
        graphics->drawAniOneObjStr(mainAni, pos, ROW_OBJECT, FRAME_TEXTS, object, text, nullptr);
    };
    const auto drawOnPlate = [&](int plate, int object, const std::string& text) {
        graphics->drawAniOneFrame(mainAni, pos, ROW_OBJECT, plate, nullptr);
        drawText(object, text);
    };
    // The action and i are captured by value, so the key's callback doesn't depend on this call's
    // locals. The pressed picture is the next frame: 3 goes with 4, 17 with 18.
    const auto drawKey = [&](int frame, void (LobbyCommanderManager::*action)(int)) {
        graphics->drawButton(
            mainAni, ROW_OBJECT, frame, frame + 1, pos, [this, action, i](int) { (this->*action)(i); },
            active, &scroll, frame == FRAME_FINISH);
    };

    // Comes first, so a record at its highest level shows neither a price nor a time, whatever its
    // other fields say.
    if (record.isMaxLevel()) return drawKey(FRAME_MAX_LEVEL, &LobbyCommanderManager::doButtonList);
    if (!record.upgrading) {
        bool takesMaterials = false;
        for (const auto& [item, plate, object] : materialPrices) {
            const UpgradeItem price{item, BaseWork::costOf(record, item)};
            // A price of 0 means that the upgrade doesn't take this material. With prices of 0 and
            // 5 only the second plate appears, and no gold.
            if (price.required == 0) continue;
            takesMaterials = true;
            const std::string amount = KSUtil::addComma(std::to_string(price.required));
            // The tag colours an amount that the player can't pay yet.
            drawOnPlate(plate, object, price.isMet() ? amount : "<cff2727>" + amount + "</c>");
        }
        if (!takesMaterials) {
            drawOnPlate(FRAME_GOLD_PLATE, OBJECT_GOLD,
                        KSUtil::addComma(std::to_string(record.getLevelupCost())));
        }
        drawOnPlate(FRAME_TIME_PLATE, OBJECT_TIME,
                    KSUtil::TimeToString(BaseWork::secondsToUpgrade(record), true, true));
        return drawKey(FRAME_UPGRADE, &LobbyCommanderManager::doButtonList);
    }

    const double left = BaseWork::secondsLeft(record);
    // At exactly 0 the row still counts as running; the key to finish comes with the first value
    // below.
    if (left < 0) {
        drawOnPlate(FRAME_TIME_PLATE, OBJECT_TIME, graphics->getStrData(TEXT_DONE));
        return drawKey(FRAME_FINISH, &LobbyCommanderManager::doButtonFinishUpgrade);
    }
    // A vehicle's price is told by the question only.
    const bool showsPrice = mode != MODE_VEHICLES;
    // The cast cuts the fraction off, so 59.9 seconds left are shown as 59.
    drawOnPlate(showsPrice ? FRAME_COUNTDOWN_PLATE : FRAME_TIME_PLATE, OBJECT_TIME,
                KSUtil::TimeToString(static_cast<int64_t>(left), true, true));
    if (showsPrice)
        drawText(OBJECT_JEWELS, KSUtil::addComma(std::to_string(BaseWork::finishNowPrice(record))));
    // It shares its handler with the key that starts an upgrade, as doButtonList tells the two
    // cases apart.
    drawKey(FRAME_FINISH_NOW, &LobbyCommanderManager::doButtonList);
}

void LobbyCommanderManager::drawLevelupEffect(Vec2 pos) {
    // A true result is taken as the end of the animation. Clearing the flag stops drawList from
    // calling again, so the particles have to be stopped in this same call.
    if (!drawAni(modeAni, facePlace(mainAni, pos), rowLevelupEffect, &levelupTicker)) return;
    showsLevelup = false;
    levelupTicker.stopParticle();
}
