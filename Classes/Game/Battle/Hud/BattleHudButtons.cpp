// What the buttons do. They act on the press, of any finger, so that the player can deploy
// while he walks.

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "platform/services/Settings.h"

namespace {

constexpr int textNotYetCleared = 845;
constexpr int specialAttackJewels = 5;

// Rows of tutorials that wait for a button.
enum TutorialRow { ROW_SKILL = 18, ROW_SPEED = 24, ROW_VEHICLE = 25 };
constexpr std::array deployRows = {20, 28, 29, 30, 31};

// Moves the tutorial on only when it waits at this very row, so callers can report each press
// without asking first.
void answerTutorial(int tutorial, int row) {
    DialogueManager& dialogue = *DialogueManager::Instance();
    if (KSGraphics::Instance()->tutorialMode && dialogue.isTutorialAt(tutorial, row)) dialogue.setNextStep();
}

void answerDeployTutorial() {
    DialogueManager& dialogue = *DialogueManager::Instance();
    const auto isAt = [&](int row) { return dialogue.isTutorialAt(TUTORIAL_FIRST_BATTLE, row); };
    if (std::ranges::none_of(deployRows, isAt)) return;

    // Asked before setNextStep(), after which the dialogue may no longer stand at that row.
    const bool isLast = isAt(deployRows.back());
    dialogue.setNextStep();
    // From here on takesPress() lets other buttons through as well.
    if (isLast) KSGraphics::Instance()->tutorialMode = false;
    Battle::map().setTarget(Battle::units().myBase, false);
}

// A free attack is used up before any jewels are touched. With 4 jewels it refuses and takes
// nothing; with 5 it leaves 0. Since it pays at once, it must be the caller's last check.
bool paySpecialAttack() {
    StageInfo& stage = Battle::stage();
    if (stage.get(STAGE_INFO_FREE_SPECIAL) != 0) {
        stage.set(STAGE_INFO_FREE_SPECIAL, 0);
        return true;
    }
    if (account().get(ACCOUNT_JEWEL) < specialAttackJewels) return false;

    account().add(ACCOUNT_JEWEL, -specialAttackJewels);
    return true;
}

}  // namespace

void BattleHud::touchPressButton(float x, float y, int touchId) {
    // A scene may have missed that it was lifted.
    if (touchId == steeringFinger) steeringFinger = noFinger;

    const bool isHeroBattle = battleType == BATTLE_HERO;
    // Hero battles ask only the buttons from pause on, and none of the deploy and skill ids.
    for (int id = isHeroBattle ? BUTTON_PAUSE : BUTTON_DEPLOY; id <= BUTTON_TIP; ++id) {
        // A press that pressButton() does not keep goes on to later buttons and at last to the
        // field, where the finger steers. In a hero battle all buttons are asked and the field
        // gets nothing.
        if (graphics->getButtonHit(id, x, y, touchId) && pressButton(id) && !isHeroBattle) return;
    }
    if (isHeroBattle) return;
    steeringFinger = touchId;
    tapField({x, y});
}

bool BattleHud::pressButton(int id) {
    GameManager& battle = Battle::manager();
    switch (id) {
        case BUTTON_SPECIAL: pressSpecial(); return false;
        case BUTTON_VEHICLE: pressVehicle(); return true;
        case BUTTON_AUTO_ARMY: pressAutoArmy(); return true;
        case BUTTON_AUTO_HERO: pressAutoHero(); return true;
        case BUTTON_SPEED: pressSpeed(); return true;
        case BUTTON_NEW_ZOMBIE: return false;
        case BUTTON_PAUSE:
            // The press is kept even when the battle is not running, so it does not fall through
            // to the field.
            if (battle.state == BATTLE_RUNNING) setPause();
            return true;
        case BUTTON_TIP:
            // The flag is cleared as it is read, so a tip opens once; later presses pass through.
            if (!std::exchange(battle.showTip, false)) return false;
            battle.openTip();
            return true;
        // Ids below 7 deploy and 7 to 9 are skills; the cases above have taken the rest.
        default: id < BUTTON_SKILL ? touchPressArmyButton(id) : touchPressSkillButton(id); return true;
    }
}

// Keys and automatic play come at any time.
bool BattleHud::takesPress(int id) const {
    // In tutorial mode only the button that the tutorial points at answers.
    return Battle::manager().isPlaying() && (!graphics->tutorialMode || id == graphics->tutorialButton);
}

// ---- Deploying ----

void BattleHud::touchPressArmyButton(int slot) {
    if (!takesPress(slot)) return;

    tagUIBUTTONINFO& button = deployButton.at(slot);
    // Automatic play must move on from an empty or full slot, or it would wait there.
    if (button.id == -1 || button.isAtLimit()) return passCursor(slot);
    // A slot that is only cooling or too dear keeps the cursor, so automatic play waits and saves
    // for it.
    if (button.isCooling() || storage < button.price()) {
        if (autoArmy) nextAutoSlot = slot;
        return;
    }

    passCursor(slot);
    ++button.count;
    // Pays the whole number that was compared with the storage: a cost of 12.8 takes 12.
    addStorage(-button.price());
    if (Player* const unit = spawn(slot)) strengthen(*unit);

    button.cooldownLeft = button.cooldown;
    button.readyFxShown = false;
    flash(UI_ROW_DEPLOY_FLASH, deployPlace(slot, 0));
    Battle::stage().failureMarks[FAILURE_ARMY_DEPLOYED] = true;
    answerDeployTutorial();

    button.ticker.reset(-1);
    for (tagUIBUTTONINFO& other : std::span(deployButton).first(deckSlots)) {
        // Runs after the payment, so it compares with the lowered storage and resets the tickers
        // of those that it no longer covers.
        if (other.price() > storage) other.ticker.reset(-1);
    }
}

void BattleHud::passCursor(int slot) {
    // Wraps after the last slot in use: of five, slot 4 leads back to 0. By hand the cursor stays
    // where it is.
    if (autoArmy) nextAutoSlot = (slot + 1) % deploySlotCount;
}

Player* BattleHud::spawn(int slot) {
    PlayerManager& units = Battle::units();
    const int id = deployButton[slot].id;
    const PlayerInfo* const record = deployRecord(slot);
    const bool isHero = DesignTables::getDataKind(id) == KIND_HERO;

    Player* unit = nullptr;
    // The ids differ when the button holds a lent unit instead of the deck's own. That one is made
    // from its id alone, at level 1.
    if (record && record->get(PLAYER_ID) == id) {
        unit = isHero ? units.addHero(*record, {}, true) : units.addArmy(*record, {}, false);
        record->playEffect();
    } else {
        unit = isHero ? units.addHero(id, 1, {}, true) : units.addArmy(id, 1, {}, false, 0);
    }
    if (!unit) return nullptr;

    if (isHero) unit->knockable = true;
    if (id == UNIT_BODYGUARD && units.mainHero) {
        // He starts 200 to the left of the leading hero, before scaling.
        unit->pos.x = units.mainHero->pos.x - Battle::scaled(200);
        unit->setMotion(MOTION_GEN);
    }
    return unit;
}

void BattleHud::strengthen(Player& unit) {
    const auto raise = [&](ePlayerStat stat, int building) {
        unit.set(stat, scaleAmount(unit.get(stat), buildingFactor(building)));
    };
    raise(PLAYER_ATT, BUILDING_ATTACK);
    raise(PLAYER_MIN_ATT, BUILDING_ATTACK);
    // The spread has to stay the distance between the two attack values: if they rise from 100 and
    // 80 to 150 and 120, it becomes 30.
    if (buildingFactor(BUILDING_ATTACK) != 1)
        unit.set(PLAYER_ATT_SPREAD, unit.get(PLAYER_ATT) - unit.get(PLAYER_MIN_ATT));
    raise(PLAYER_DEF, BUILDING_DEFENCE);
    raise(PLAYER_MAXHP, BUILDING_HP);
    raise(PLAYER_HP, BUILDING_HP);
    // Comes last, so that the gauge starts from the raised HP.
    unit.initHPGauge();
}

// ---- Skills, special attack and vehicle ----

void BattleHud::touchPressSkillButton(int id) {
    auto* const hero = dynamic_cast<PlayerHero*>(mainHero);
    // Motions are compared by their order in the enum, so this shuts out whatever is listed after
    // MOTION_DOWN.
    if (!takesPress(id) || !hero || hero->motion > MOTION_DOWN || !hero->canChangeMotion) return;

    const int index = id - BUTTON_SKILL;
    tagUIBUTTONINFO& button = skillButton.at(index);
    if (button.id == -1) return;

    const SkillInfo* const skill = heroSkill(index);
    hero->currentSkill = index;
    // doSkill() stands last because it already acts. What follows, the cooldown too, happens only
    // if the skill has started.
    if (!skill || !skill->isOpen() || skill->cooldown > 0 || !hero->doSkill(index)) return;

    answerTutorial(TUTORIAL_FIRST_BATTLE, ROW_SKILL);
    button.readyFxShown = false;
    button.ticker.reset(-1);
    flash(UI_ROW_SKILL_FLASH, skillPlace(index, 0));
    Battle::stage().failureMarks[FAILURE_SKILL_USED] = true;
    hero->setSkillTimer(index, skill, hero->autoAdvance);
}

void BattleHud::pressSpecial() {
    StageInfo& stage = Battle::stage();
    Player* const cannon = Battle::units().cannon;
    // One shot at a time, and only while some are left. These checks come before the payment, so a
    // refused press costs nothing.
    if (!cannon || cannon->motion == MOTION_ATTACK_1 || stage.get(STAGE_INFO_SPECIALS) <= 0) return;
    if (!paySpecialAttack()) return;

    if (graphics->tutorialMode) {
        DialogueManager::Instance()->setNextStep();
        // Puts back the free attack that paySpecialAttack() may just have used; a tutorial shot
        // does not lower the number left either.
        stage.set(STAGE_INFO_FREE_SPECIAL, 1);
    } else {
        stage.add(STAGE_INFO_SPECIALS, -1);
    }
    flash(UI_ROW_SKILL_FLASH, deployPlace(BUTTON_SPECIAL, footerY));
    specialButton.cooldownLeft = specialButton.cooldown;
    specialButton.readyFxShown = false;
    cannon->setMotion(MOTION_ATTACK_1);
}

void BattleHud::pressVehicle() {
    const PlayerInfo* const vehicle = account().stageDeck.getVehicle();
    if (vehicleUsed || !vehicle) return;
    if (!Battle::units().addVehicle(vehicle->get(PLAYER_ID), vehicle->get(PLAYER_LEVEL))) return;

    Battle::map().setZoom(0, 0.7f, 1, MapManager::noReturn);
    // Set only once the vehicle is there, so a failed call can be tried again. After that there is
    // no second one in this battle.
    vehicleUsed = true;
    answerTutorial(TUTORIAL_SKILL, ROW_VEHICLE);
}

// ---- Switches ----

void BattleHud::pressAutoArmy() {
    autoArmy = !autoArmy;
    // Kept in the account, from which resetForBattle() reads it for the next battle.
    account().setAutoGenArmy(autoArmy);
    hudTicker[TICKER_AUTO_ARMY].reset(-1);
    nextAutoSlot = 0;
}

void BattleHud::pressAutoHero() {
    // During automatic repeat the press does not flip the switch; it can only open the popup, and
    // only while he plays by himself.
    if (LobbyManager::Instance()->autoRepeat) {
        if (autoHero) Battle::manager().openAutoReleasePopup();
        return;
    }

    const SubChapterInfo* const current = account().getNowSubChapter();
    // Only ordinary stages need to be cleared first. A missing record counts as not cleared.
    if (battleType == BATTLE_STAGE && !(current && current->get(STAGE_STATE) == STAGE_CLEARED))
        return setMessage(textNotYetCleared, graphics->getStrData(textNotYetCleared));
    setAutoHero();
}

void BattleHud::setAutoHero() {
    autoHero = !autoHero;
    Battle::units().setHeroAutoPlay(autoHero);
    account().setAutoHero(autoHero);

    Player* const hero = Battle::units().mainHero;
    // Switching off ends these two walks, so the player takes him over standing.
    if (!autoHero && hero && (hero->motion == MOTION_TO_BUS || hero->motion == MOTION_TO_RESCUE))
        hero->setMotion(MOTION_IDLE);
}

void BattleHud::pressSpeed() {
    // Hero battles go through 0, 1, 2 and back to 0; the others only through 0 and 1.
    speedLevel = (speedLevel + 1) % (battleType == BATTLE_HERO ? 3 : 2);
    platform::Settings::Instance().setString("GAME_SPEED", std::to_string(speedLevel));
    Battle::manager().setAnimationSpeed(1);
    answerTutorial(TUTORIAL_FIRST_BATTLE, ROW_SPEED);
}
