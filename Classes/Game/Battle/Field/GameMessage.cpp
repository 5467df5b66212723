/*
 * Plays a single message, from init through a paint each frame until paint returns true and the
 * owner calls end. The type picks the way of drawing: most banners just play a row, while numbers
 * play a row and then lay digits over one of its objects, following that object's place, size and
 * alpha. The set is borrowed, except for the ready message, which loads its own and gives it back
 * in end.
 */
#include "Classes/Game/Battle/Field/GameMessage.h"

#include <string>

#include "Classes/Game/Battle/Battle.h"

namespace {

// Rows of "ui_ani".
enum Font { FONT_ENEMY_DAMAGE = 6, FONT_OWN_DAMAGE = 7, FONT_CRITICAL = 8, FONT_HEAL = 10, FONT_COMBO = 21 };

// Rows of "msg_ready".
enum ReadyRow { READY_PLAIN = 0, READY_TEAMS = 4 };

constexpr int comboNumberObject = 16;
constexpr int lowHpNumberObject = 21;

}  // namespace

// Slots are used again, so what the last message changed is reset here. A caller that wants
// another size, speed or postPaint has to set it after this call.
void GameMessage::init(int messageType, int number, KSAnimationInfo* set, int setRow,
                       std::optional<Vec2> place) {
    type = messageType;
    value = number;
    ani = set ? set : Battle::hud().gameUiAni;
    row = type == MSG_MISS ? UI_ROW_MISS : setRow;
    pos = place.value_or(KSGraphics::Instance()->screenCentre);
    size = 1;
    alive = true;
    postPaint = false;
    ticker.reset(1);
    ticker.setSpeed(1);
    // Has to come last, since it replaces the set, the row and postPaint chosen above.
    if (type == MSG_READY) initReady();
}

void GameMessage::initReady() {
    const StageInfo& stage = Battle::stage();
    const bool ofTeams =
        stage.type == BATTLE_HERO || stage.type == BATTLE_WORLD_BOSS || stage.type == BATTLE_GUILD_BOSS;
    ani = Battle::findOrLoad("msg_ready");
    row = ofTeams ? READY_TEAMS : READY_PLAIN;
    postPaint = true;
    if (stage.type == BATTLE_STAGE) Battle::playSound(stage.readyVoice());
}

void GameMessage::end() {
    alive = false;
    ticker.reset(1);
    if (type == MSG_READY) KSGraphics::Instance()->freeAniData(ani, false);
    ani = nullptr;
}

bool GameMessage::paint(KSAnimationInfo* digits) {
    KSGraphics* const graphics = KSGraphics::Instance();
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);

    switch (type) {
        case MSG_ENEMY_DAMAGE: return drawAmount(UI_ROW_DAMAGE, digits, FONT_ENEMY_DAMAGE);
        case MSG_OWN_DAMAGE: return drawAmount(UI_ROW_DAMAGE, digits, FONT_OWN_DAMAGE);
        case MSG_CRITICAL: return drawAmount(UI_ROW_DAMAGE, digits, FONT_CRITICAL);
        case MSG_HEAL: return drawAmount(UI_ROW_HEAL, digits, FONT_HEAL);
        case MSG_MISS: return drawMiss();
        case MSG_COMBO: return drawCombo(digits);
        case MSG_MAX_COMBO: return drawRow(UI_ROW_MAX_COMBO);
        case MSG_COMBO_ATTACK: return drawRow(UI_ROW_COMBO_ATTACK);
        case MSG_LOW_HP:
            // The number is written into the set's own text object, so no digits are drawn over
            // this row.
            graphics->setObjStrAllFrame(ani, UI_ROW_LOW_HP, lowHpNumberObject, std::to_string(value));
            return drawRow(UI_ROW_LOW_HP);
        default: return drawRow(row);
    }
}

bool GameMessage::drawRow(int setRow) { return Battle::manager().drawAni(ani, pos, setRow, &ticker); }

bool GameMessage::drawAmount(int setRow, KSAnimationInfo* digits, int font) {
    // Takes the place of the message's own size, so numbers over units grow and shrink with the
    // map.
    KSGraphics::Instance()->setAniSize(Battle::map().zoom);
    if (drawRow(setRow)) return true;

    drawValue(setRow, 0, digits, font);
    return false;
}

// Plays two rows in turn. The member row tells which one is running, and only the end of the
// second finishes the message.
bool GameMessage::drawMiss() {
    if (!drawRow(row)) return false;
    if (row == UI_ROW_MISS_END) return true;

    row = UI_ROW_MISS_END;
    ticker.reset(1);
    return false;
}

bool GameMessage::drawCombo(KSAnimationInfo* digits) {
    if (drawRow(UI_ROW_COMBO)) return true;

    // The row's first frame shows without the count.
    if (ticker.main.frame > 0) drawValue(UI_ROW_COMBO, comboNumberObject, digits, FONT_COMBO);
    return false;
}

// In the place of an object of the row just drawn, as large and as faint as that is.
void GameMessage::drawValue(int setRow, int object, KSAnimationInfo* digits, int font) {
    const KSAniObjInfo* const place = ani ? ani->objectAt(setRow, ticker.main.frame, object) : nullptr;
    // A frame that lacks the object shows no number.
    if (!place) return;

    KSGraphics* const graphics = KSGraphics::Instance();
    // In a row with a timeline the object's values change as it plays, so the live ones are read,
    // and the row has to be drawn before its number.
    const AniObjectValues& look = ani->row(setRow)->timeline ? place->live : place->base;
    graphics->setAniSize(look.scaleX);
    graphics->setAlphaF(look.alpha);
    graphics->drawNumber(pos.x + look.x, pos.y + look.y, value, ALIGN_CENTER, digits, font, -1, -1);
}
