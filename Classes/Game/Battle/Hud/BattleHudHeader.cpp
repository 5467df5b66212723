// The frame of the HUD, and its top bar.

#include <algorithm>
#include <cstdint>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"

namespace {

// MINIMAP_CALM and MINIMAP_HURRY are two versions of the same back. The base gauge frame serves
// both as the picture and as the area of its clip.
enum MinimapFrame { MINIMAP_CALM = 0, MINIMAP_BASE_GAUGE = 1, MINIMAP_HURRY = 9, MINIMAP_STRIP = 10 };
enum PanelsFrame { PANELS_VEHICLE = 6, PANELS_NAMES = 7 };

constexpr float hurrySeconds = 30;
constexpr int stageLabelFrame = 1;
constexpr int alarmTextObject = 4;

}  // namespace

// Draws the whole HUD for one frame and also moves its state on: the sliding bars, the slow motion
// and, through the mode's own method, the cooldowns.
void BattleHud::drawGameUI() {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    graphics->resetButton();
    // Both offsets move before anything is placed, so all parts of a bar slide together within a
    // frame.
    Battle::ease(headerY, headerTargetY, 2);
    Battle::ease(footerY, footerTargetY, 2);
    procSlowMotion();

    switch (battleType) {
        case BATTLE_HERO: drawHeroModeGameUI(); break;
        case BATTLE_WORLD_BOSS: drawWorldBossModeGameUI(); break;
        case BATTLE_WARIGARI: drawWarigariModeGameUI(); break;
        case BATTLE_INFINITY: drawInfinityModeGameUI(); break;
        case BATTLE_GUILD_BOSS: drawGuildBossBattleGameUI(); break;
        // Stage and camp battles come here, as does every type without a HUD of its own.
        default: drawNormalGameUI();
    }
    // Cleared after the mode has drawn, so the count starts from 0 for the next frame.
    bossGaugeCount = 0;
}

// The layout of stage and camp battles. The storage comes before the buttons because it also draws
// the bar they lie on.
void BattleHud::drawNormalGameUI() {
    // Has to come before drawHeroStatus, as the names are texts inside the panels' art.
    if (battleType == BATTLE_CAMP) setCampNames();
    drawHeroStatus();
    drawTimer();
    drawBaseGauge();
    Battle::units().drawPlayerMapPos();
    drawSwitches();
    if (battleType == BATTLE_STAGE) {
        // The label is stored in the art, so it is put in just before the frame that shows it.
        graphics->setObjStr(gameUiAni, UI_ROW_STAGE_LABEL, stageLabelFrame, 0, stageLabel);
        drawFrame({0, headerY}, UI_ROW_STAGE_LABEL, stageLabelFrame);
        drawNewZombieAndTipButton();
    }
    if (battleType == BATTLE_CAMP) drawOpponentSlots();

    drawStorage();
    drawDeployButtons();
    drawSpecialButton();
    drawHeroSkillUI();
    drawAni(gameUiAni, graphics->screenWidth, headerY, UI_ROW_PAUSE_BUTTON, &hudTicker[TICKER_PAUSE_BUTTON]);
    drawVehicleButton();
    drawHeroComboGauge({graphics->screenCentre.x, graphics->screenHeight});
}

void BattleHud::drawObject(Vec2 place, int row, int frame, int object) {
    graphics->drawAniOneObj(gameUiAni, place, row, frame, object, nullptr);
}

// For the next draw of each side's panel.
void BattleHud::setCampNames() {
    const UserDataManager& account = *UserDataManager::Instance();
    graphics->setObjStr(gameUiAni, UI_ROW_HP_PANELS, PANELS_NAMES, 0, account.nickname);
    // Without an opponent the second name keeps the text it had.
    if (const auto& opponent = account.campBattle.opponent)
        graphics->setObjStr(gameUiAni, UI_ROW_HP_PANELS, PANELS_NAMES, 1, opponent->name);
}

void BattleHud::drawHeroStatus() {
    const PlayerManager& units = Battle::units();
    if (Player* const hero = units.mainHero) {
        hero->drawHP();
        Vec2 place = {Battle::scaled(140), headerY + Battle::scaled(130)};
        // The active skills come first in the list and the passives after them. The list must hold
        // at least activeSkills entries, or the subspan is undefined.
        for (const SkillInfo& passive : std::span(hero->skills).subspan(PlayerInfo::activeSkills)) {
            // Skipped before the place moves on, so passives that are not open leave no gap in the
            // row.
            if (!passive.isOpen()) continue;
            LobbyManager::Instance()->drawSkillIcon(place, &passive, 0.5f, true, false);
            place.x += Battle::scaled(40);
        }
    }
    // Stands outside the test for the main hero, so it is drawn even when there is none.
    if (units.ridingHero) units.ridingHero->drawHP();
}

void BattleHud::drawTimer() {
    const Vec2 place = {graphics->screenCentre.x, headerY};
    // The stage's clock can fall below 0, and negative digits would reach the art without this.
    const float seconds = std::max(Battle::stage().timeLeft, 0.0f);
    const bool hurries = seconds < hurrySeconds;

    drawFrame(place, UI_ROW_MINIMAP, hurries ? MINIMAP_HURRY : MINIMAP_CALM);
    drawFrame(place, UI_ROW_MINIMAP, MINIMAP_STRIP);
    if (hurries) drawAni(gameUiAni, place, UI_ROW_TIME_WARNING, &hudTicker[TICKER_LOW_TIME]);

    const int whole = static_cast<int>(seconds);
    int object = 0;
    // Minutes, seconds and hundredths go to objects 0, 1 and 2. For 75.5 seconds these are 1, 15
    // and 50.
    for (const int digits : {whole / 60, whole % 60, static_cast<int>(seconds * 100) % 100}) {
        // The flag is used as the frame number: 0 for the calm digits, 1 for the hurried ones.
        graphics->drawAniOneObjIntUseAniStr(gameUiAni, place.x, place.y, UI_ROW_TIME, hurries, object++,
                                            digits, nullptr);
    }
}

void BattleHud::drawBaseGauge() {
    Player* const base = Battle::units().myBase;
    if (!base) return;

    const Vec2 place = {graphics->screenCentre.x, headerY};
    // hpLag follows hpShown, and the gauge is drawn from hpLag, so a loss runs down instead of
    // jumping.
    Battle::ease(base->hpLag, base->hpShown, 3);
    graphics->setGaugeClip(gameUiAni, UI_ROW_MINIMAP, MINIMAP_BASE_GAUGE, place,
                           Battle::share(base->hpLag, base->hpMax));
    drawObject(place, UI_ROW_MINIMAP, MINIMAP_BASE_GAUGE, 0);
    graphics->reSetClip();
    if (base->wasHit) drawBaseAlarm(*base);
}

// A first hit is only heard. The next one shows how the base stands.
void BattleHud::drawBaseAlarm(Player& base) {
    // The first hit arms the alarm and plays the sound, but draws nothing. The text needs another
    // hit while the alarm is armed.
    if (!baseAlarmArmed) {
        baseAlarmArmed = true;
        baseAlarmTicker.reset(1);
        KSSound::Instance()->playEffect("weAreUnderAttack.mp3");
        // Clearing the hit is what tells the first from the next. If it stayed set, the text would
        // follow in the very next frame.
        base.wasHit = false;
        return;
    }

    // The text is set anew in each frame, so the percentage keeps up with the base while the
    // animation runs.
    graphics->setObjStrAllFrame(gameUiAni, UI_ROW_BASE_ALARM, alarmTextObject,
                                std::to_string(base.hpPercent()) + "%");
    // At the animation's end the alarm is disarmed, and the next call is treated as a first hit
    // again.
    if (drawAni(gameUiAni, graphics->screenCentre, UI_ROW_BASE_ALARM, &baseAlarmTicker))
        baseAlarmArmed = false;
}

void BattleHud::drawSwitches() {
    const Vec2 corner = {0, headerY};
    // Automatic repeat takes the place of the hero switch, so just one of the two shows.
    if (LobbyManager::Instance()->autoRepeat) {
        drawAni(gameUiAni, corner, UI_ROW_AUTO_REPEAT, &hudTicker[TICKER_REPEAT]);
    } else {
        drawFrame(corner, UI_ROW_AUTO_HERO, autoHero);
    }
    // The level is the frame number, so the button's row needs a frame for each speed.
    drawFrame(corner, UI_ROW_SPEED_BUTTON, speedLevel);
}

// The opponent's slots in small, read from the camp battle's record. Nothing here runs their
// cooldowns.
void BattleHud::drawOpponentSlots() {
    const CampBattleInfo& camp = UserDataManager::Instance()->campBattle;
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(0.5f);

    for (int index = 0; index < std::ssize(camp.slots); ++index) {
        const CampBattleInfo::DeploySlot& slot = camp.slots[index];
        // Slot 0 lies 300 units left of the screen's right edge, slot 1 255, slot 2 210, all
        // scaled.
        const Vec2 place = {graphics->screenWidth + Battle::scaled(45 * index - 300),
                            headerY + Battle::scaled(150)};
        drawFrame(place, UI_ROW_DEPLOY_SLOT, slot.id == -1 ? SLOT_EMPTY : SLOT_COOLING);
        if (slot.id != -1) {
            drawPortrait(place, slot.face, camp.storage < slot.cost);
            // The same fill as for the player's own slots. With no cooldown left nothing is
            // covered, so a ready slot is drawn wholly bright without a case of its own.
            clipToCooldown(place, slot.cooldownLeft, slot.cooldown);
            // The limit is reached when as many are deployed as the squad holds.
            drawFrame(place, UI_ROW_DEPLOY_SLOT,
                      slot.deployed == slot.squadSize ? SLOT_AT_LIMIT : SLOT_READY);
            drawPortrait(place, slot.face, camp.storage < slot.cost);
            graphics->reSetClip();
        }
        // Outside the test for a filled slot, so the cursor also shows on an empty one.
        if (index == camp.cursor) drawAni(gameUiAni, place, UI_ROW_DEPLOY_CURSOR, &campCursorTicker);
    }
}

void BattleHud::drawNewZombieAndTipButton() {
    if (!Battle::manager().showTip) return;

    graphics->setButtonRectPos(BUTTON_TIP, tipPlace.x, tipPlace.y);
    drawAni(gameUiAni, tipPlace.x, tipPlace.y + headerY, UI_ROW_TIP_MARK, &tipTicker);
}

// Shown just while the deck has a vehicle that has not been used yet. The plate slides with the
// bottom bar, while the button and its face follow the top bar's offset.
void BattleHud::drawVehicleButton() {
    constexpr int faceObject = 2;
    const PlayerInfo* const vehicle = UserDataManager::Instance()->stageDeck.getVehicle();
    if (!vehicle || vehicleUsed) return;

    const Vec2 corner = {0, headerY};
    drawFrame(deployPlace(BUTTON_SPECIAL, footerY), UI_ROW_HP_PANELS, PANELS_VEHICLE);
    drawAni(gameUiAni, corner, UI_ROW_VEHICLE_BUTTON, &vehicleButton.ticker);
    Battle::manager().drawFace(objectPlace(corner, UI_ROW_VEHICLE_BUTTON, 0, faceObject), vehicle, 0.7f,
                               false, false);
}
