/*
 * Sets up the HUD of one battle and keeps what it remembers between frames: the rectangles that
 * take touches, what each deploy and skill button calls, the units that the panels watch and where
 * the bars slide. init() clears the state, then loads the art, then places the buttons, because
 * their rectangles are measured on the loaded set. Records of the deck pass through fillButton()
 * into the buttons, and the skill buttons are filled again when setNormalModeHeroInfo() hands over
 * a hero. The unit pointers are borrowed, so forget() has to hear of a unit that leaves.
 */
#include "Classes/Game/Battle/Hud/BattleHud.h"

#include <algorithm>
#include <cstdlib>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/KSSound.h"
#include "platform/services/Settings.h"

namespace {

constexpr float barTravel = 500;  // to a place well off the screen
constexpr int fastestSpeed = 2;

// Frames whose objects and areas are the places of buttons.
constexpr int deployPlacesFrame = 1;
constexpr int firstSkillPlacesFrame = 3;  // for one skill; then for two and three

}  // namespace

// An id of -1 marks an empty button. With count and limit both 0, isAtLimit() holds as well, so
// either test turns a press on it down.
void BattleHud::tagUIBUTTONINFO::reset() {
    id = -1;
    face = count = limit = 0;
    cooldown = cooldownLeft = cost = 0;
    readyFxShown = singleUse = false;
    ticker.reset(-1);
}

// ---- For each battle ----

void BattleHud::init(int type) {
    // Set before the rest, because hasModeHud() reads it for both loadRes() and placeButtons().
    battleType = type;
    resetForBattle();
    loadRes();
    miniMapRect = graphics->getHitRect(gameUiAni, UI_ROW_MINIMAP, 0, 0, false);
    Direction::hideBars();  // they come in anew, wherever the last battle has left them
    Direction::showBars();

    const std::string speed = platform::Settings::Instance().getString("GAME_SPEED", "0");
    // Text that is no number gives 0, and a stored 7 is cut to 2.
    speedLevel = std::clamp(std::atoi(speed.c_str()), 0, fastestSpeed);
    GameManager& battle = Battle::manager();
    battle.setAnimationSpeed(1);

    // Both numbers are kept from 0: chapter 0 with row 4 reads "Stage 1-5".
    stageLabel = "Stage " + std::to_string(account().get(ACCOUNT_CHAPTER) + 1) + "-" +
                 std::to_string(battle.stage.get(STAGE_INFO_ROW) + 1);
    placeButtons();
    // A tutorial gets no tip, so the tip's button is not placed for it.
    if (graphics->tutorialMode) return;

    battle.checkNewZomibe();
    battle.checkShowTip();
    if (!battle.showTip) return;
    tipPlace = {artScaled(50), artScaled(type == BATTLE_HERO ? 360 : 280)};
    tipTicker.reset(1);
    placeButton(BUTTON_TIP, UI_ROW_TIP_BUTTON, tipPlace);
}

bool BattleHud::hasModeHud() const {
    return battleType == BATTLE_HERO || battleType == BATTLE_WORLD_BOSS || battleType == BATTLE_WARIGARI ||
           battleType == BATTLE_INFINITY || battleType == BATTLE_GUILD_BOSS;
}

// loadArt() loads its sets at artScaled(1), so lengths that pass through here keep in step with
// the drawn art: at an aniScale of 2, 50 becomes 90.
float BattleHud::artScaled(float length) const { return length * 0.9f * graphics->aniScale; }

// Runs before the art is there, so nothing in it may measure or draw. An override has to call this
// one, or the last battle's state stays.
void BattleHud::resetForBattle() {
    autoHero = account().getAutoHero();
    autoArmy = account().getAutoGenArmy();
    vehicleUsed = vehicleReady = baseAlarmArmed = comboFxOn = cutInOn = slowMotionOn = false;
    nextAutoSlot = bossGaugeCount = stunTaps = 0;
    // setDeployButtons() raises this to six where the leader is deployed too.
    deploySlotCount = deckSlots;
    lastSkillButton = -1;
    steeringFinger = noFinger;
    worldBossDamageShown = {};
    worldBossRankX = graphics->screenWidth + barTravel;
    mainHero = nullptr;
    messageSlot.reserve(maxMessages);
    resetMessage();

    for (tagUIBUTTONINFO& button : deployButton) button.reset();
    for (tagUIBUTTONINFO& button : skillButton) button.reset();
    heroPanel = {};
    specialButton.reset();
    autoCursorTicker.reset(-1);
    baseAlarmTicker.reset(1);
}

KSAnimationInfo* BattleHud::loadArt(const char* name) {
    return graphics->loadAniData(name, artScaled(1), true, false, true);
}

void BattleHud::loadRes() {
    if (hasModeHud()) heroUiAni = loadArt("hero_ui");
    gameUiAni = loadArt("game_ui");
    for (KSTicker& ticker : hudTicker) ticker.reset(-1);
}

void BattleHud::releaseRes() {
    // Each member is cleared as its set is handed over, so no pointer to freed art stays behind.
    for (KSAnimationInfo** const set : {&gameUiAni, &heroUiAni})
        graphics->freeAniData(std::exchange(*set, nullptr), false);
    newZombieAni = nullptr;
    miniMapRect = nullptr;
    mainHero = nullptr;
    for (tagHEROINFOPANELINFO& panel : heroPanel) panel.hero = nullptr;
}

void BattleHud::setStorage(float maximum) {
    storageMax = maximum;
    storage = storageShown = 0;
}

// Also takes payments, as negative amounts. The result stays from 0 to storageMax: 90 of 100 plus
// 20 gives 100. Before setStorage() the maximum is 0, so nothing can be gained.
void BattleHud::addStorage(int amount) { storage = std::max(std::min(storage + amount, storageMax), 0.0f); }

// ---- Where the buttons lie ----

void BattleHud::placeButtons() {
    graphics->resetButtonRect();
    placeButton(BUTTON_PAUSE, UI_ROW_PAUSE_BUTTON, {graphics->screenWidth, 0});
    placeButton(BUTTON_SPEED, UI_ROW_SPEED_BUTTON, {0, battleType == BATTLE_HERO ? Battle::scaled(70) : 0});
    // The modes with a HUD of their own end here, with only pause and speed placed.
    if (hasModeHud()) return;

    setDeployButtons();
    placeButton(BUTTON_AUTO_HERO, UI_ROW_AUTO_HERO, {});
    placeButton(BUTTON_AUTO_ARMY, UI_ROW_AUTO_ARMY, {0, graphics->screenHeight});
    placeButtonAtArea(BUTTON_VEHICLE, UI_ROW_VEHICLE_BUTTON, 0, 0, {});
}

// The centre comes from object 0 and the size from area 0. Where the row has no area, the button
// gets no rectangle.
void BattleHud::placeButton(int id, int row, Vec2 origin) {
    const _HitRectF* const area = graphics->getHitRectByIdx(gameUiAni, row, 0, 0);
    const Vec2 centre = objectPlace(origin, row, 0, 0);
    if (area) graphics->setButtonRect(id, centre.x, centre.y, area->width, area->height);
}

// Unlike placeButton(), this takes the centre from the area itself, as an offset from the origin.
void BattleHud::placeButtonAtArea(int id, int row, int frame, int area, Vec2 origin) {
    const _HitRectF* const rect = graphics->getHitRectByIdx(gameUiAni, row, frame, area);
    if (rect)
        graphics->setButtonRect(id, origin.x + rect->centerX, origin.y + rect->centerY, rect->width,
                                rect->height);
}

// The id is also the index of the area and of the object in the art, so the deploy ids must keep
// the order of that frame. The rectangle lies where the bar rests and does not follow its slide.
void BattleHud::placeDeployButton(int id) {
    const _HitRectF* const area =
        graphics->getHitRectByIdx(gameUiAni, UI_ROW_DEPLOY_BAR, deployPlacesFrame, id);
    const Vec2 centre = deployPlace(id, 0);
    if (area) graphics->setButtonRect(id, centre.x, centre.y, area->width, area->height);
}

Vec2 BattleHud::objectPlace(Vec2 origin, int row, int frame, int object) const {
    return graphics->getObjPos(gameUiAni, row, frame, object, &origin);
}

Vec2 BattleHud::deployPlace(int id, float barOffset) const {
    return objectPlace({0, graphics->screenHeight + barOffset}, UI_ROW_DEPLOY_BAR, deployPlacesFrame, id);
}

// The frame depends on how many skills are open: with two, lastSkillButton is 1 and frame 4 is
// used. It must not be asked while lastSkillButton is -1.
Vec2 BattleHud::skillPlace(int skill, float barOffset) const {
    return objectPlace({graphics->screenWidth, graphics->screenHeight + barOffset}, UI_ROW_SKILL_BAR,
                       firstSkillPlacesFrame + lastSkillButton, skill);
}

// ---- What they deploy ----

const PlayerInfo* BattleHud::deployRecord(int slot) {
    // Deck slots lie one above the button ids: button 0 stands for slot 1, button 4 for slot 5.
    // The result can be null, so callers check it.
    if (slot == BUTTON_LEADER) return account().stageDeck.getLeader();

    switch (Battle::stage().type) {
        case BATTLE_CAMP: return account().campBattle.deck.getSlot(slot + 1);
        case BATTLE_BOSS_DUNGEON: return account().bossDungeon.deck.getSlot(slot + 1);
        default: return account().stageDeck.getSlot(slot + 1);
    }
}

// Production is kept in ten-thousandths: 12000 gives 1.2. The 1 for a building that is not owned
// lets callers multiply without asking first.
float BattleHud::buildingFactor(int building) {
    const PlayerInfo* const record = account().findBase(building);
    return record && record->get(PLAYER_OWNED) ? record->get(PLAYER_PRODUCTION) / 10000.0f : 1;
}

void BattleHud::setDeployButtons() {
    const StageInfo& stage = Battle::stage();
    if (stage.isMode(STAGE_MODE_ARMY_ONLY) && deployRecord(BUTTON_LEADER)) deploySlotCount = deckSlots + 1;

    for (int slot = 0; slot < deploySlotCount; ++slot) {
        const PlayerInfo* const record = deployRecord(slot);
        if (!record) continue;
        // Loaded ahead of the escape check, since that mode gets the voices but no buttons.
        KSSound::Instance()->loadEffect(std::to_string(record->get(PLAYER_VOICE)) + ".mp3");
        if (stage.isMode(STAGE_MODE_ESCAPE)) continue;

        tagUIBUTTONINFO& button = deployButton[slot];
        fillButton(button, *record);
        // fillButton() has already applied the cooldown's building; the cost is scaled only here,
        // so the special button keeps its plain cost.
        button.cost *= buildingFactor(BUILDING_COST);
        button.singleUse = record->get(PLAYER_KIND) != KIND_UNIT;
        // Anything but a plain unit can be out once at a time; a unit may be out as often as its
        // squad size says.
        button.limit = button.singleUse ? 1 : record->get(PLAYER_SQUAD_SIZE);
        placeDeployButton(slot);
    }
}

void BattleHud::setSpecialButton(const PlayerInfo& artillery) {
    fillButton(specialButton, artillery);
    placeDeployButton(BUTTON_SPECIAL);
}

void BattleHud::lendUnit(int slot, int id) {
    PlayerInfo record;
    if (!UnitSetup::nameRecord(record, id, KIND_UNIT, 1)) return;
    record.initSkill();
    record.calBaseStat(1);

    tagUIBUTTONINFO& button = deployButton.at(slot);
    fillButton(button, record);
    // These must follow fillButton(), which would overwrite them with the values of the record.
    button.cooldown = button.cooldownLeft = 0;
    button.cost = 1;
    button.limit = 1;
    placeDeployButton(slot);
}

void BattleHud::fillButton(tagUIBUTTONINFO& button, const PlayerInfo& record) {
    button.reset();
    button.id = record.get(PLAYER_ID);
    button.face = record.get(PLAYER_FACE);
    button.cost = static_cast<float>(record.get(PLAYER_COST));
    // From milliseconds to seconds: 8000 with a factor of 0.5 gives 4. The button starts with the
    // whole cooldown still to run.
    button.cooldown = record.get(PLAYER_SUMMON_COOLDOWN) / 1000.0f * buildingFactor(BUILDING_COOLDOWN);
    button.cooldownLeft = button.cooldown;
}

// Frees one place under the button's limit. A unit that no button calls changes nothing, and the
// count does not fall below 0.
void BattleHud::setUndeployed(int unitId) {
    const auto button = std::ranges::find(deployButton, unitId, &tagUIBUTTONINFO::id);
    if (button != deployButton.end() && button->count > 0) --button->count;
}

// ---- Heroes ----

SkillInfo* BattleHud::heroSkill(int skill) const {
    const auto* const hero = dynamic_cast<PlayerHero*>(mainHero);
    return hero ? hero->skillTable[skill] : nullptr;
}

void BattleHud::setNormalModeHeroInfo(Player* hero, bool reset) {
    if (battleType == BATTLE_WORLD_BOSS) return;

    // Must come before setSkillButtons(), which reads the skills through mainHero. With null it
    // leaves all three buttons empty.
    mainHero = hero;
    setSkillButtons();
    if (!hero) return;

    if (reset) {
        hero->comboShown = 0;
        hero->set(PLAYER_HP, hero->get(PLAYER_MAXHP));
        hero->initHPGauge();
    } else {
        // The gauge jumps to his present HP instead of sliding there from an old value.
        hero->hpShown = hero->hpLag = static_cast<float>(hero->get(PLAYER_HP));
    }
}

void BattleHud::setSkillButtons() {
    const bool opensAll = DialogueManager::Instance()->isTutorialRunning(TUTORIAL_FIRST_BATTLE);
    for (tagUIBUTTONINFO& button : skillButton) button.id = -1;
    lastSkillButton = -1;

    for (int index = 0; index < std::ssize(skillButton); ++index) {
        SkillInfo* const skill = heroSkill(index);
        // The tutorial of the first battle unlocks whatever skills he has, so that it can show
        // them.
        if (skill && opensAll) skill->set(SKILL_UNLOCKED, 1);
        if (!skill || !skill->isOpen()) continue;

        // lastSkillButton ends as the index of the last filled button, or -1 for none.
        tagUIBUTTONINFO& button = skillButton[++lastSkillButton];
        button.id = skill->get(SKILL_ICON);
        button.readyFxShown = false;
    }

    // The hero before, or his vehicle, may have had more.
    for (int index = 0; index < std::ssize(skillButton); ++index) {
        if (index > lastSkillButton) {
            // An empty rectangle takes the place of the old one.
            graphics->setButtonRect(BUTTON_SKILL + index, 0, 0, 0, 0);
            continue;
        }
        // The frame of places depends on the final count, so this has to wait until the first loop
        // is through.
        placeButtonAtArea(BUTTON_SKILL + index, UI_ROW_SKILL_BAR, firstSkillPlacesFrame + lastSkillButton,
                          index, {graphics->screenWidth, graphics->screenHeight});
    }
}

void BattleHud::setHeroModeHeroInfo(int panel, Player* hero) { heroPanel.at(panel).hero = hero; }

void BattleHud::setWorldBossModeHeroInfo(int panel, Player* unit) {
    // Six equal columns, each unit in the middle of his own: on a width of 1200 a column takes 200
    // and panel 0 stands at 100.
    const float width = graphics->screenWidth / heroPanel.size();
    heroPanel.at(panel) = {.hero = unit, .pos = {width * (panel + 0.5f), graphics->screenHeight}};
    if (!unit || !unit->isHero()) return;

    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill)
        unit->setSkillTimer(skill, &unit->skills[skill], true);
}

// Compares addresses only and reads nothing from the unit.
void BattleHud::forget(const Player* unit) {
    if (mainHero == unit) mainHero = nullptr;
    for (tagHEROINFOPANELINFO& panel : heroPanel) {
        if (panel.hero == unit) panel.hero = nullptr;
    }
}

// ---- The bars. Those that are there, or gone, already stay so ----

void BattleHud::showHeaderUI() {
    // A target of 0 means that the bar is there or on its way, so a second call must not throw it
    // back off the screen.
    if (headerTargetY == 0) return;
    headerY = Battle::scaled(-barTravel);
    headerTargetY = 0;
}

void BattleHud::hideHeaderUI() {
    if (headerTargetY != 0) return;
    headerY = 0;
    headerTargetY = Battle::scaled(-barTravel);
}

void BattleHud::showFooterUI() {
    if (footerTargetY == 0) return;
    footerY = Battle::scaled(barTravel);
    footerTargetY = 0;
}

void BattleHud::hideFooterUI() {
    // The footer leaves downwards, so its hidden target is positive where the header's is
    // negative.
    if (footerTargetY != 0) return;
    footerY = 0;
    footerTargetY = Battle::scaled(barTravel);
}

void BattleHud::renewFooterUI() {
    // Only the starting point moves; the target stays 0. A hidden bar is left hidden.
    if (footerTargetY == 0) footerY = Battle::scaled(barTravel);
}
