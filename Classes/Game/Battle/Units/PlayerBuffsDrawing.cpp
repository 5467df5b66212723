// How buffs show: in a unit's colour, around it, and as icons and a text over it.

#include <algorithm>
#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/CommonUiRows.h"

namespace {

enum ShieldRow { ROW_SHIELD = 3, ROW_SHIELD_FLASH = 4 };  // of "hero1_FX"
// The icon sits still on this frame of UI_ROW_BUFF_APPEARS once it has come in, and a bomb's
// countdown takes its place from the same frame.
constexpr int iconAtRestFrame = 3;
constexpr float iconSpacing = 40;
constexpr float bombRadius = 40;
constexpr float textSeconds = 2;
constexpr float textRise = 30;  // a second

int shieldColor(int type) {
    switch (type) {
        case BUFF_P_SHIELD: return 0xff0000;
        case BUFF_R_SHIELD: return 0xffe400;
        case BUFF_M_SHIELD: return 0x5f00ff;
        default: return 0xffffff;
    }
}

// Types without a case leave the colour as it is. Where two active buffs both colour the unit, the
// later slot wins, because each call replaces the colour set before it.
void tint(KSGraphics& graphics, const Buff& slot) {
    const float time = slot.tickTimer;
    // slot.blink turns the pulse round, so the colour swings back and forth instead of jumping: at
    // a time of 0.2 the pulse is 0.2 with blink and 0.8 without.
    const float pulse = slot.blink ? time : 1 - time;
    switch (slot.type) {
        case BUFF_INVISIBLE: return graphics.setAlphaF(0.5f);
        case BUFF_FLAME:
        case BUFF_ATT_FLAME: return graphics.setAniColorF(1, pulse, pulse);
        case BUFF_POISON:
        case BUFF_ATT_POISON: return graphics.setAniColorF(pulse, 1, pulse);
        case BUFF_ICE_SLOW: return graphics.setAniColorF(0, 0.7f, 1);
        case BUFF_CONFUSE:
        case BUFF_ATT_CONFUSE:
            if (slot.blink) return graphics.setAniColorF(0.93f, 0.27f, time);
            // The red and green are held at 0, since time soon exceeds them: at 0.5 the colour is
            // 0.43, 0, 1.
            return graphics.setAniColorF(std::max(0.93f - time, 0.0f), std::max(0.27f - time, 0.0f), 1);
    }
}

// In the row over the unit.
bool hasPlace(const Buff& slot) { return slot.active && (slot.icon >= 0 || slot.type == BUFF_BOMB); }

void keepPlaying(Buff& slot) {
    slot.step = Buff::RUNNING;
    slot.effectTicker.reset(-1);
}

}  // namespace

// Must be paired with postDrawBuff, which undoes the colour, the alpha and the pause set here.
// hitFlash closes five times the frame's share of its gap to 1, so from 0 with frames of 0.02 s it
// goes 0.1, 0.19 and on. The min keeps a frame longer than 0.2 s from overshooting.
void Player::preDrawBuff() {
    hitFlash = std::min(hitFlash + (1 - hitFlash) * graphics->frameTime * 5, 1.0f);
    graphics->setAniColorF(1, hitFlash, hitFlash);
    for (const Buff& slot : buffSlots) {
        if (slot.active) tint(*graphics, slot);
    }

    // A pause already saved must not be saved again, or the freeze's own pause would be taken for
    // the earlier state and never lifted.
    if (!isFrozen() || pauseBeforeFreeze) return;
    pauseBeforeFreeze = graphics->getAniPause();
    graphics->setAniPause(true);
}

void Player::postDrawBuff() {
    // Comes before the shields, ice and icons, so that they run on while the frozen body stands
    // still. The exchange empties the optional, which lets the next preDrawBuff save afresh.
    if (pauseBeforeFreeze) graphics->setAniPause(*std::exchange(pauseBeforeFreeze, std::nullopt));
    if (hasBuff(BUFF_INVISIBLE)) graphics->setAlphaF(1);
    graphics->setAniColorF(1, 1, 1);

    const float spacing = Battle::scaled(iconSpacing);
    // Centres the row on the unit: three places 40 apart start at -40, then 0 and 40.
    float offset = spacing * (1 - std::ranges::count_if(buffSlots, hasPlace)) / 2;
    for (Buff& slot : buffSlots) {
        if (!slot.active) continue;

        const KSDrawGuard guard(*graphics);
        if (slot.isShield()) drawShield(slot);
        if (slot.isFreeze()) drawIce(slot);
        // Shields and ice are drawn before this test because they show even when the buff has no
        // icon.
        if (!hasPlace(slot)) continue;

        graphics->setAniFlip(false);
        if (slot.type == BUFF_BOMB) {
            drawBomb(slot, {screenPos.x + offset, getMsgPos(true).y});
        } else if (!isDying()) {
            drawBuffIcon(slot, getMsgPos(true) + Vec2{offset, 0});
        }
        // Advances even if the icon was just freed or is hidden by death, in step with the count
        // taken before the loop.
        offset += spacing;
    }
}

// ---- Around it ----

void Player::drawShield(Buff& slot) {
    graphics->setAniSize(Battle::map().zoom * shieldScale());
    graphics->setAniColor(shieldColor(slot.type));

    const bool played = graphics->drawAni(slot.effect, screenPos, ROW_SHIELD, &slot.effectTicker);
    // A hit during the opening animation leaves wasHit set, so the flash follows once the shield
    // is up. The exchange uses the hit up, so one hit starts one flash.
    if (slot.step == Buff::STARTING) {
        if (played) keepPlaying(slot);
    } else if (std::exchange(wasHit, false)) {
        slot.shieldFlash = true;
        slot.secondTicker.reset(1);
    }
    // The flash has its own clock and lies over the shield's row, which keeps looping beneath it.
    if (slot.shieldFlash) {
        slot.shieldFlash = !graphics->drawAni(slot.effect, screenPos, ROW_SHIELD_FLASH, &slot.secondTicker);
    }

    if (isDying()) expireBuff(slot);
}

void Player::drawIce(Buff& slot) {
    graphics->setAniSize(Battle::map().zoom * unitScale);
    const bool forms = slot.step == Buff::STARTING;
    const int row = forms ? FXManager::ROW_ICE_FORMS : FXManager::ROW_ICE;
    // drawAni stands first in the condition because it must run every frame; forms then limits
    // keepPlaying to the end of the forming row.
    if (graphics->drawAni(slot.effect, screenPos, row, &slot.effectTicker) && forms) keepPlaying(slot);
}

// ---- Over it ----

void Player::drawBomb(const Buff& slot, Vec2 place) {
    if (slot.timeLeft <= 0) return;

    const Vec2 centre = graphics->getObjPos(slot.effect, UI_ROW_BUFF_APPEARS, iconAtRestFrame, 0, &place);
    drawCountdown(centre, slot.timeLeft, slot.duration, bombRadius * setScale() * graphics->draw.size);
}

// The rows themselves aren't drawn: their first object says where the icon is, and how large.
void Player::drawBuffIcon(Buff& slot, Vec2 place) {
    const bool ends = slot.step == Buff::ENDING;
    const int row = ends ? UI_ROW_BUFF_ENDS : UI_ROW_BUFF_APPEARS;
    // Passing false for visible advances the clock without drawing. The end of the row moves the
    // buff on: an appearing icon comes to rest, an ending one frees its slot, and the slot must
    // not be used after that.
    if (slot.step != Buff::RUNNING && graphics->drawAni(slot.effect, place, row, &slot.effectTicker, false)) {
        if (ends) return freeBuff(slot);
        slot.step = Buff::RUNNING;
    }

    const int frame = slot.step == Buff::RUNNING ? iconAtRestFrame : slot.effectTicker.main.frame;
    const KSAniObjInfo* const guide = slot.effect ? slot.effect->objectAt(row, frame, 0) : nullptr;
    if (!guide) return;

    place = graphics->getObjPos(slot.effect, row, frame, 0, &place);
    graphics->setAniSize(guide->base.scaleX);
    graphics->setAlphaF(guide->base.alpha);
    graphics->drawAniOneFrame(Battle::manager().mainAni, place, COMMON_ROW_BUFFS, slot.icon, nullptr);
}

void Player::showBuffText(const BuffInfo& buff) {
    const int type = buff.get(BUFF_STAT_TYPE);
    const int value = buff.get(BUFF_STAT_VALUE);
    buffText = DesignTables::getBuffName(type) + getBuffTypeDesc(type, value);
    // Picks the row in drawBuffText: a value below noChange shows as a loss, an equal or higher
    // one as a gain.
    buffTextIsLoss = value < BuffInfo::noChange;
    buffTextOn = true;
    // A new text replaces one still on show and gets its full time.
    buffTextTimer = 0;
}

void Player::drawBuffText() {
    if (!buffTextOn) return;

    const float left = textSeconds - buffTextTimer;
    buffTextTimer += graphics->frameTime;
    buffTextOn = buffTextTimer < textSeconds;
    if (!buffTextOn) return;

    KSAnimationInfo* const set = Battle::hud().gameUiAni;
    const int row = buffTextIsLoss ? UI_ROW_BUFF_LOSS : UI_ROW_BUFF_GAIN;
    const KSDrawGuard guard(*graphics);
    graphics->setAniFlip(false);
    // Full for the first second, then fading: with 0.5 s left the alpha is 0.5, and under 0.1 s
    // nothing shows.
    graphics->setAlphaF(left < 0.1f ? 0 : std::min(left, 1.0f));
    // The set belongs to the HUD and is shared by the units, so the text is written right before
    // it is drawn.
    graphics->setObjStr(set, row, 0, 0, buffText);
    graphics->drawAniOneFrame(set, getMsgPos(true) - Vec2{0, textRise * buffTextTimer}, row, 0, nullptr);
}
