// What shows of a unit beside its body: its HP, its place on the minimap, its emoticons.

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/KSRandomUtility.h"
#include "engine/text/KSUtil.h"

namespace {

// The frames of the two panels in the top corners. Some have an object for each side.
enum PanelFrame {
    PANEL_LEFT_FRAME = 0,
    PANEL_RIGHT_FRAME = 1,
    PANEL_BAR_HEAD = 2,
    PANEL_LEFT_BACK = 3,
    PANEL_RIGHT_BACK = 4,
    PANEL_BAR = 5,
    PANEL_CAMP_SIGN = 7,
    PANEL_TRAILING_BAR = 9,
};
// Also the number of the object within the frames that have one for each side, so these values are
// passed straight to drawPanelPart.
enum PanelSide { SIDE_LEFT = 0, SIDE_RIGHT = 1 };

constexpr int smallBarFrame = 3;
constexpr int bossNumbersFrame = 4;
constexpr int worldBossHp = 99999;  // its real HP are the record's
// Units with this id or a higher one are left off the minimap.
constexpr int firstItemId = 300001;

KSGraphics& canvas() { return *KSGraphics::Instance(); }
KSAnimationInfo* gameUi() { return Battle::hud().gameUiAni; }

// The panels' rects and offsets count from here, so those on the right have a negative x.
Vec2 corner(PanelSide side) { return {side == SIDE_RIGHT ? canvas().screenWidth : 0, Battle::hud().headerY}; }

// Points into the set, and is null when the frame has no area; callers test it before drawing a
// bar.
const _HitRectF* barRect(int row, int frame) {
    const AREAINFO* const area = canvas().getArea(gameUi(), row, frame, 0);
    return area ? &area->rect : nullptr;
}

void drawPanelPart(Vec2 place, PanelFrame frame, int object = 0) {
    canvas().drawAniOneObj(gameUi(), place, UI_ROW_HP_PANELS, frame, object, nullptr);
}

// A bar shrinks toward its panel's corner. Returns its free end.
Vec2 clipBar(const _HitRectF& bar, PanelSide side, float share) {
    // On the left, a bar at 100 with a width of 200 and a share of 0.25 is clipped to 100 through
    // 150, and 150 is its free end. On the right, a bar from -300 to -100 keeps only -150 to -100,
    // and -150 is its free end. The clip stays on until the caller resets it.
    const float width = bar.width * share;
    const Vec2 start = corner(side) + Vec2{side == SIDE_RIGHT ? bar.x + bar.width - width : bar.x, bar.y};
    canvas().setClip(start.x, start.y, width, bar.height, false);
    return side == SIDE_RIGHT ? start : start + Vec2{width, 0};
}

// The order matters: the frame lies at the bottom, the trailing bar on it, and the real bar on
// top, so that only the HP just lost shows between them. Without a trailing share that layer is
// left out.
void drawBars(const _HitRectF* bar, PanelSide side, float share, std::optional<float> trailingShare) {
    canvas().drawAniOneFrame(gameUi(), corner(side), UI_ROW_HP_PANELS,
                             side == SIDE_RIGHT ? PANEL_RIGHT_FRAME : PANEL_LEFT_FRAME, nullptr);
    if (!bar) return;

    if (trailingShare) {
        clipBar(*bar, side, *trailingShare);
        drawPanelPart(corner(side), PANEL_TRAILING_BAR, side);
    }
    const Vec2 end = clipBar(*bar, side, share);
    drawPanelPart(corner(side), PANEL_BAR, side);
    // The head sits on the bar's free end and would be cut in half by the clip.
    canvas().reSetClip();
    drawPanelPart(end, PANEL_BAR_HEAD, side);
}

// Both initHPGauge and drawHP rely on this, so a unit gets the rect of the panel it is later drawn
// in.
bool hasRightPanel(const Player& unit) {
    return unit.bossGauge || &unit == Battle::units().enemyBase || &unit == Battle::units().chaseTarget;
}

void drawLeftPortrait(const Player& unit, Vec2 offset, float size) {
    drawPanelPart(corner(SIDE_LEFT), PANEL_LEFT_BACK);
    Battle::manager().drawFace(corner(SIDE_LEFT) + offset * canvas().aniScale, &unit, size, false, false);
}

// It takes the hero's corner where only the army fights. The HUD moves its hpLag.
void drawBasePanel(const Player& base) {
    if (!Battle::stage().isMode(STAGE_MODE_ARMY_ONLY)) return;

    drawLeftPortrait(base, {75, 67}, 1.2f);
    // Takes the left frame's rect afresh, because the base's own gaugeRect was made for another
    // place.
    drawBars(barRect(UI_ROW_HP_PANELS, PANEL_LEFT_FRAME), SIDE_LEFT, Battle::share(base.hpLag, base.hpMax),
             {});
}

// The frame of a great boss's bar: its colour changes as it runs out.
int bossBarFrame(float share) {
    // The limits belong to the lower step: 0.7 gives frame 1, 0.5 gives 2 and 0.3 gives 3. An
    // empty bar returns to frame 0.
    if (share > 0.7f || share <= 0) return 0;
    if (share > 0.5f) return 1;
    return share > 0.3f ? 2 : 3;
}

// Negative HP are raised to 0 first, since converting a negative float to an unsigned number is
// undefined.
std::string hpText(float hp) { return KSUtil::shortNumber(static_cast<uint64_t>(std::max(hp, 0.0f))); }

// The pie is the time until he comes back.
void drawCampLeader(Vec2 place) {
    const CampBattleInfo& camp = UserDataManager::Instance()->campBattle;
    // With no opponent, or no first member, the face is left out and the pie is still drawn.
    if (const Stat* const leader = camp.opponent ? camp.opponent->member(0) : nullptr) {
        const KSDrawGuard guard(canvas());
        canvas().setAniFlip(true);
        Battle::manager().drawFace(place, leader, 1.1f, false, false);
    }
    Battle::drawPie(place, Battle::scaled(48), Battle::share(camp.heroTimer, camp.heroPeriod), 0x000000,
                    0.7f);
}

void drawFaceFrame(Vec2 place, eCommonUiRow row, const Player& unit, float size) {
    const KSDrawGuard guard(canvas());
    canvas().setAniSize(size);
    canvas().drawAniOneFrame(Battle::manager().mainAni, place, row, unit.get(PLAYER_FACE), nullptr);
}

std::optional<Vec2> minimapPos(const Player& unit) {
    const _HitRectF* const minimap = Battle::hud().miniMapRect;
    if (!minimap) return {};

    // The minimap's x counts from the middle of the screen. A unit at 1000 on a map 4000 wide
    // stands a quarter of the way along the rect.
    const float x = minimap->x + Battle::share(unit.pos.x, Battle::map().mapWidth) * minimap->width;
    return Vec2{canvas().screenWidth / 2 + x, Battle::hud().headerY + minimap->centerY};
}

void drawMapFace(const Player& unit, eCommonUiRow row) {
    if (const auto dot = minimapPos(unit)) drawFaceFrame(*dot - Vec2{0, Battle::scaled(20)}, row, unit, 0.3f);
}

// Only while it is off the screen.
void drawEdgeArrow(const Player& unit, eCommonUiRow row, float faceSize, KSTicker& clock) {
    const bool right = unit.screenPos.x > canvas().screenWidth;
    // The bounds themselves count as on the screen. The arrow's clock moves only while the arrow
    // shows.
    if (!right && unit.screenPos.x >= 0) return;

    const float margin = Battle::scaled(130);
    const Vec2 place = {right ? canvas().screenWidth - margin : margin, canvas().screenHeight / 2};
    drawFaceFrame(place, row, unit, faceSize);

    const KSDrawGuard guard(canvas());
    canvas().setAniSize(0.8f);
    canvas().drawAni(gameUi(), place, right ? UI_ROW_ARROW_RIGHT : UI_ROW_ARROW_LEFT, &clock);
}

}  // namespace

// ---- HP ----

void Player::initHPGauge() {
    // Seconds before the trailing bar first moves; easeTrailingBar counts them down.
    hpLagDelay = 2;
    hpMax = static_cast<float>(get(PLAYER_MAXHP));
    const auto startPanel = [this](int row, PanelFrame frame) {
        gaugeRect = barRect(row, frame);
        hpShown = hpMax;
        // The trailing bar starts empty under a full one and catches up once the delay is over.
        hpLag = 0;
    };

    const eBattleType type = Battle::stage().type;
    if (isMainHero()) return startPanel(UI_ROW_HP_PANELS, PANEL_LEFT_FRAME);
    // Has to come before hasRightPanel, which is also true for a unit with bossGauge and would
    // give it the ordinary panel.
    if (bossGauge && (type == BATTLE_WORLD_BOSS || type == BATTLE_GUILD_BOSS)) return initBossGauge();
    if (hasRightPanel(*this)) return startPanel(UI_ROW_HP_PANELS, PANEL_RIGHT_FRAME);
    if (this == Battle::units().myBase) {
        return startPanel(enemySide ? UI_ROW_HP_PANELS : UI_ROW_MINIMAP, PANEL_RIGHT_FRAME);
    }

    gaugeRect = barRect(UI_ROW_SMALL_BAR, smallBarFrame);
    hpShown = hpLag = hpMax;
    if (const AREAINFO* const overhead = graphics->getAreaByType(ani, 0, 0, AREA_OVERHEAD)) {
        // gaugePos later multiplies this by the map's zoom, so the zoom must not be included here.
        gaugeOffset = {overhead->rect.centerX, overhead->rect.centerY * unitScale};
    }
}

void Player::initBossGauge() {
    gaugeRect = barRect(UI_ROW_BOSS_GAUGE, 0);
    // A guild boss keeps the hpMax that initHPGauge took from its stats; only the world boss has a
    // record to read.
    if (Battle::stage().type != BATTLE_WORLD_BOSS) return;

    const WorldBossBattleInfo& record = UserDataManager::Instance()->worldBoss;
    set(PLAYER_HP, worldBossHp);
    set(PLAYER_MAXHP, worldBossHp);
    // Replaces the hpMax just read from the stats, so the bar and its numbers follow the record
    // while the unit's own HP stay at the fixed figure.
    hpMax = static_cast<float>(record.bossHp);
    hpShown = hpLag = static_cast<float>(record.hpLeft);
}

// The order of the tests decides what outlasts death: the main hero's panel and the base's are
// still drawn while the unit dies, the others vanish.
void Player::drawHP() {
    if (isMainHero()) return drawHeroPanel();
    if (this == Battle::units().myBase && !hasRightPanel(*this)) return drawBasePanel(*this);
    if (isDying()) return;
    if (hasRightPanel(*this)) return drawRightPanel();
    drawSmallBar();
}

// hpLag stays where it was until the delay has run out, then eases toward hpShown, which makes the
// loss visible for a while.
void Player::easeTrailingBar() {
    hpLagDelay -= graphics->frameTime;
    if (hpLagDelay < 0) Battle::ease(hpLag, hpShown, 1);
}

void Player::drawHeroPanel() {
    easeTrailingBar();
    drawLeftPortrait(*this, {70, 60}, 1.1f);
    drawBars(gaugeRect, SIDE_LEFT, Battle::share(hpShown, hpMax), Battle::share(hpLag, hpMax));
    if (Battle::stage().type == BATTLE_CAMP) drawPanelPart(corner(SIDE_LEFT), PANEL_CAMP_SIGN, SIDE_LEFT);
}

void Player::drawRightPanel() {
    const eBattleType type = Battle::stage().type;
    const Vec2 portrait = corner(SIDE_RIGHT) + Vec2{-70, 60} * graphics->aniScale;
    drawPanelPart(corner(SIDE_RIGHT), PANEL_RIGHT_BACK);
    if (type == BATTLE_CAMP) {
        drawCampLeader(portrait);
    } else {
        Battle::manager().drawFace(portrait, this, 1.1f, false, false);
    }

    // These two have no trailing bar: drawBossBar shows hpLag itself, so the whole bar glides
    // down.
    if (type == BATTLE_WORLD_BOSS || type == BATTLE_GUILD_BOSS) {
        drawBossFrame();
        return drawBossBar();
    }
    easeTrailingBar();
    drawBars(gaugeRect, SIDE_RIGHT, Battle::share(hpShown, hpMax), Battle::share(hpLag, hpMax));
    if (type == BATTLE_CAMP && Battle::units().enemyBase) {
        drawPanelPart(corner(SIDE_RIGHT), PANEL_CAMP_SIGN, SIDE_RIGHT);
    }
}

// It flashes three times when the world boss has grown wilder.
void Player::drawBossFrame() {
    WorldBossBattleInfo& record = UserDataManager::Instance()->worldBoss;
    if (Battle::stage().type != BATTLE_WORLD_BOSS || !record.enraged) {
        return graphics->drawAniOneFrame(gameUi(), corner(SIDE_RIGHT), UI_ROW_BOSS_GAUGE, 0,
                                         &bossGaugeTicker);
    }

    // Only timelines count their loops by themselves.
    const int flashes = record.ticker.playCount + 1;
    // True once for each finished flash. The count was taken before this call and is written back
    // after it, so a flash counts once whatever the clock did meanwhile.
    if (!drawAni(gameUi(), corner(SIDE_RIGHT), UI_ROW_BOSS_GAUGE_FLASH, record.ticker)) return;
    record.ticker.playCount = flashes;
    if (flashes < 3) return;

    // Ends the flashing after the third play; the reset leaves the clock ready for the next rage.
    record.enraged = false;
    record.ticker.reset(-1);
}

void Player::drawBossBar() {
    const Vec2 place = corner(SIDE_RIGHT);
    if (gaugeRect) {
        // One share serves for both the clip and the colour, so they change together.
        const float share = Battle::share(hpLag, hpMax);
        clipBar(*gaugeRect, SIDE_RIGHT, share);
        graphics->drawAniOneFrame(gameUi(), place, UI_ROW_BOSS_BAR, bossBarFrame(share), nullptr);
        graphics->reSetClip();
    }
    graphics->setObjStr(gameUi(), UI_ROW_BOSS_BAR, bossNumbersFrame, 0,
                        hpText(hpLag) + " / " + hpText(hpMax));
    graphics->drawAniOneFrame(gameUi(), place, UI_ROW_BOSS_BAR, bossNumbersFrame, nullptr);
    // Eased after drawing, so this frame's bar and numbers show the same value.
    Battle::ease(hpLag, hpShown, 1);
}

// It fades within a second of the last hit.
void Player::drawSmallBar() {
    // The timer doubles as the alpha, so the bar grows fainter as it runs down and is skipped once
    // it reaches 0.
    hpBarTimer -= graphics->frameTime;
    if (gaugeRect && hpBarTimer > 0) {
        const KSDrawGuard guard(*graphics);
        const float zoom = Battle::map().zoom;
        const Vec2 place = gaugePos() + Vec2{gaugeRect->x, gaugeRect->y} * zoom;
        graphics->setColor(enemySide ? 0xff0000 : 0x0090ff);
        graphics->setAlphaF(hpBarTimer);
        graphics->fillRect(place.x, place.y, gaugeRect->width * zoom * Battle::share(hpLag, hpMax),
                           gaugeRect->height * zoom);
    }
    // Runs even while the bar is hidden, so that it doesn't reappear with old HP.
    Battle::ease(hpLag, hpShown, 3);
}

// ---- Over its head ----

Vec2 Player::gaugePos() const { return screenPos + gaugeOffset * Battle::map().zoom; }

// With useAnchor the place is steady, straight above the unit, and suits icons and captions.
// Without it the place suits passing messages: bases move them 200 to the side, and the boss gets
// a new random place at each call, so keep the result if the same place is needed twice.
Vec2 Player::getMsgPos(bool useAnchor) const {
    const PlayerManager& units = Battle::units();
    const float size = unitScale * Battle::map().zoom;
    const float top = getHitRect() ? getHitRect()->y : 0;

    if (useAnchor) {
        const AREAINFO* const overhead = graphics->getAreaByType(ani, 0, 0, AREA_OVERHEAD);
        // A set without an overhead area falls back on the top of the body rect, or on the unit's
        // own y if it has no body either.
        return screenPos + Vec2{0, overhead ? overhead->rect.centerY * size : top * unitScale};
    }

    Vec2 offset = {0, top};
    if (this == units.enemyBase) {
        offset.x = -200;
    } else if (this == units.myBase) {
        offset.x = 200;
    } else if (this == units.boss) {  // its many numbers scatter
        // A draw of 3 gives 20 here, and 10 in the line below. Both are scaled with the unit at
        // the end.
        offset.x = static_cast<float>(randomBelow(5) * 40 - 100);
        offset.y += static_cast<float>(randomBelow(5) * 20 - 50);
    }
    return screenPos + offset * size;
}

void Player::drawProtectedMark() {
    graphics->drawAni(gameUi(), gaugePos(), UI_ROW_PROTECTED_MARK, &thirdTicker);
}

void Player::drawCountdown(Vec2 centre, float left, float total, float radius) {
    const KSDrawGuard guard(*graphics);
    // Otherwise the number would be mirrored along with a unit that faces the other way.
    graphics->setAniFlip(false);
    Battle::drawPie(centre, radius, Battle::share(left, total), 0x07ff77, 1);
    graphics->drawAniOneObj(gameUi(), centre, UI_ROW_COUNTDOWN, 0, 0, nullptr);
    // The fraction is cut off: 2.9 seconds show as 2, and the last second as 0.
    graphics->drawAniOneObjIntUseAniStr(gameUi(), centre.x, centre.y, UI_ROW_COUNTDOWN, 0, 1,
                                        static_cast<int>(left), nullptr);
}

// Other units ignore the call. A second emoticon replaces the first and starts its three seconds
// anew.
void Player::showEmoticon(int row) {
    if (!isMainHero()) return;

    emoticonOn = true;
    emoticonId = row;
    emoticonTimer = 3;
    emoticonTicker.reset(-1);
}

// It fades in its last second.
void Player::drawEmoticon() {
    if (!emoticonOn) return;

    emoticonTimer -= graphics->frameTime;
    emoticonOn = emoticonTimer >= 0;
    const KSDrawGuard guard(*graphics);
    graphics->setAlphaF(emoticonTimer);
    graphics->drawAni(gameUi(), getMsgPos(true), emoticonId, &emoticonTicker);
}

// ---- Minimap ----

void Player::drawMapPos() {
    // Hides the dying, the items and the zombie gate from the minimap.
    if (isDying() || id() >= firstItemId || id() == OBJECT_ZOMBIE_GATE) return;

    const PlayerManager& units = Battle::units();
    if (isMainHero()) {
        drawMapFace(*this, kind() == KIND_VEHICLE ? COMMON_ROW_VEHICLES : COMMON_ROW_PORTRAITS);
        // The dot comes after the face, here and below, so that it lies on top.
        drawMapDot(DOT_HERO);
    } else if (this == units.boss || this == units.chaseTarget) {
        drawMapFace(*this, COMMON_ROW_ZOMBIES);
        drawMapDot(DOT_BOSS);
        drawEdgeArrow(*this, COMMON_ROW_ZOMBIES, 0.85f, arrowTicker);
    } else if (minimapMarked) {
        drawMapFace(*this, COMMON_ROW_PORTRAITS);
        drawMapDot(DOT_PROTECTED);
        // Several units may be marked, but only the guarded one gets an arrow when it leaves the
        // screen.
        if (this == units.guardedUnit) drawEdgeArrow(*this, COMMON_ROW_PORTRAITS, 1.2f, arrowTicker);
    } else {
        drawMapDot(enemySide ? DOT_ENEMY : DOT_ALLY);
    }
}

// Draws nothing when the HUD has no minimap rect.
void Player::drawMapDot(eMapDot dot) {
    if (const auto place = minimapPos(*this))
        graphics->drawAniOneFrame(gameUi(), *place, UI_ROW_MINIMAP, dot, nullptr);
}
