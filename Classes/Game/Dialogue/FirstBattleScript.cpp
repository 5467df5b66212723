/*
 * Directs the first battle row by row: startRow brings in what a row needs, procRow checks in each
 * frame whether its goal is reached, and endBox makes the changes due when a box ends. Rows are
 * told apart by getStep alone, so a row added to the table or taken from it shifts the numbers in
 * Row. The handlers keep their state in the dialogue's scriptTimer and pauseBattle, and some of it
 * carries over: the pause set at the end of one lesson is lifted by the start of a later one.
 */
#include "Classes/Game/Dialogue/FirstBattleScript.h"

#include <cmath>

#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Staging.h"
#include "engine/KSSound.h"

namespace {

using Battle::scaled;
using Staging::Edge;

// The HUD ends the rows that light its buttons, and a coin its own.
enum Row {
    ROW_COIN_AHEAD = 2,
    ROW_COIN_BEHIND = 4,
    ROW_COIN_FAR_BEHIND = 6,
    ROW_ZOMBIE_COMES = 8,
    ROW_APPROACH = 10,
    ROW_ATTACK = 12,
    ROW_COMBO = 16,
    ROW_ZOMBIE_FREED = 19,
    ROW_BEFORE_SPEED = 23,
    ROW_BOSS_COMES = 26,
    ROW_UNITS_LENT = 27,
    ROW_LAST_DEPLOYMENT = 31,
    ROW_BOSS_FIGHT = 33,
    ROW_ALLIES_COME = 45,
};

constexpr int gatekeeper = 11019;
constexpr int henchman = 10113;
constexpr std::array lentUnits = {1033, 1044, 1045, 1047};
constexpr std::array allies = {1057, 1058};

constexpr int textAttacksByHimself = 656;
constexpr int steadfast = 10000;  // against knockback

Player* hero() { return Battle::units().mainHero; }

// Protection consists of the removing flag, which freeEnemies and exposeEnemies take off the
// enemies again. Null is accepted, so a unit that couldn't be made may be passed on directly.
void protect(Player* unit) {
    if (unit) unit->removing = true;
}

void emptyCombo() {
    if (!hero()) return;
    hero()->comboCount = 0;
    hero()->comboGauge = hero()->comboShown = 0;
}

void drawCaption(const std::string& text) {
    constexpr int textObject = 2;

    KSGraphics& graphics = *KSGraphics::Instance();
    KSAnimationInfo* const set = Battle::hud().gameUiAni;
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(1);
    graphics.setObjStr(set, UI_ROW_MISSION_MESSAGE, 0, textObject, text);
    graphics.drawAniOneFrame(set, graphics.screenCentre.x, scaled(200), UI_ROW_MISSION_MESSAGE, 0, nullptr);
}

// ---- The coins ----

void dropCoin(DialogueManager& dialogue, float fromHero) {
    PlayerManager& units = Battle::units();
    protect(units.enemyBase);
    protect(units.myBase);
    // Without a hero there is no place for a coin; the row then goes on at once, as it does when
    // the coin can't be added.
    Player* const coin = hero() ? units.addItem(ITEM_GOLD, hero()->pos + Vec2{fromHero, 0}, 0) : nullptr;
    if (!coin) return dialogue.setNextStep();

    Battle::map().setTarget(coin, false);
    dialogue.highlightPos = Staging::besideEdge(fromHero > 0 ? Edge::Right : Edge::Left);
    dialogue.scriptTimer = 2;
}

void pointToCoin(DialogueManager& dialogue, Edge edge) {
    // The pointer waits for the two seconds set by dropCoin. Nothing here ends the row.
    if (Direction::runsOut(dialogue.scriptTimer)) Staging::drawPointer(dialogue, edge);
}

// ---- The first zombie ----

void addZombie() {
    protect(hero());
    protect(Battle::units().enemyBase);
    Player* const zombie = Battle::units().addEnemy(ZOMBIE_DIGGER, 1, 1, {});
    if (!zombie) return;

    Battle::map().setTarget(zombie, false);
    // Half a screen before the map's right end, at the hero's height: on a map 3000 wide with a
    // half screen of 640, this is 2360.
    zombie->pos.x = Battle::map().mapWidth - KSGraphics::Instance()->screenCentre.x;
    if (hero()) zombie->pos.y = hero()->pos.y;
    protect(zombie);
}

void procApproach(DialogueManager& dialogue, Player& zombie) {
    Staging::drawPointer(dialogue, Edge::Right);
    // Measured on the screen, not on the map. The row lasts until the two are less than 200 scaled
    // units apart.
    if (std::abs(zombie.screenPos.x - hero()->screenPos.x) >= scaled(200)) return;

    dialogue.setNextStep();
    dialogue.pauseBattle = true;
    dialogue.scriptTimer = 5;
    // The zombie stands still and resists knockback, so the hero's blows in the coming lessons
    // don't drive it off. freeEnemies gives it its speed back.
    zombie.moveSpeed = 0;
    zombie.set(PLAYER_RES_KNOCKBACK, steadfast);
}

// Set anew in each frame, so the hero stays 220 scaled units left of the zombie whatever his own
// movement does. The hero must exist, which procDuel has checked.
void holdHeroBefore(const Player& zombie) { hero()->pos.x = zombie.pos.x - scaled(220); }

void procAttack(DialogueManager& dialogue, Player& zombie) {
    drawCaption(KSGraphics::Instance()->getStrData(textAttacksByHimself));
    holdHeroBefore(zombie);
    emptyCombo();  // that is the next lesson
    if (!Direction::runsOut(dialogue.scriptTimer)) return;

    // The battle stands still again until startCombo lifts the pause.
    dialogue.pauseBattle = true;
    dialogue.setNextStep();
}

void startCombo(DialogueManager& dialogue) {
    dialogue.pauseBattle = false;
    if (!hero()) return;
    hero()->setMotion(MOTION_ATTACK_1);
    // Comes after setMotion, so the count is 0 when the lesson begins whatever the motion does to
    // it; procCombo takes the first other value as success.
    hero()->comboCount = 0;
}

void procCombo(DialogueManager& dialogue, Player& zombie) {
    holdHeroBefore(zombie);
    drawCaption("체인 공격");
    if (hero()->comboCount == 0) return;

    dialogue.setNextStep();
    // Half the resistance, 5000, from here on.
    zombie.set(PLAYER_RES_KNOCKBACK, steadfast / 2);
}

// Looks both fighters up in each frame and calls the rule only if both are there, so the rules may
// use them unchecked.
void procDuel(DialogueManager& dialogue, void (*rule)(DialogueManager&, Player& zombie)) {
    Player* const zombie = Staging::findUnit(ZOMBIE_DIGGER);
    hero() && zombie ? rule(dialogue, *zombie) : dialogue.setNextStep();
}

void freeEnemies() {
    for (Player* const enemy : Battle::units().enemies()) {
        // The enemy's base keeps the protection it got earlier.
        if (enemy == Battle::units().enemyBase) continue;
        enemy->removing = false;
        // The stat counts in ten-thousandths: 15000 gives a speed of 1.5. This undoes the halt
        // from procApproach.
        enemy->moveSpeed = enemy->get(PLAYER_MOVE_SPEED) / 10000.0f;
    }
}

// ---- The boss ----

void addBoss(DialogueManager& dialogue) {
    PlayerManager& units = Battle::units();
    // Frees the enemies before the boss and his henchmen come in, so it doesn't touch what is set
    // on them below.
    freeEnemies();
    for (StageInfo::Generator& wave : Battle::stage().baseWaves) wave.active = false;

    if (Player* const boss = units.addEnemy(gatekeeper, 3, 0.2f, {})) {
        Battle::map().setTarget(boss, false);
        boss->unitScale = 1.5f;
        boss->set(PLAYER_RES_KNOCKBACK, steadfast);
        // procBossFight watches this pointer to learn when the fight is over.
        units.boss = boss;
        boss->initHPGauge();
    }
    for (int i = 0; i < 2; ++i) units.addEnemy(henchman, 1, 0.1f, {});

    Battle::messages().addWarning(UI_ROW_WAVE_BANNER);
    KSSound::Instance()->playEffect("incomingEnemyUnits.mp3");
    dialogue.scriptTimer = 3;
}

// The first button keeps the player's own unit.
void lendUnits() {
    int slot = 1;
    // Unit 1033 goes to slot 1, 1044 to 2, 1045 to 3 and 1047 to 4.
    for (const int id : lentUnits) Battle::hud().lendUnit(slot++, id);
}

void exposeEnemies() {
    // Unlike freeEnemies, this makes no exception for the base. Zombies of the first lesson are
    // also brought to 150 scaled units right of the hero.
    for (Player* const enemy : Battle::units().enemies()) {
        if (enemy->id() == ZOMBIE_DIGGER && hero()) enemy->pos.x = hero()->pos.x + scaled(150);
        enemy->removing = false;
    }
}

void procBossFight(DialogueManager& dialogue) {
    PlayerManager& units = Battle::units();
    // Whenever no walker is left, a new one comes, so the fight doesn't run out of small enemies
    // before the boss falls.
    if (!Staging::findUnit(ZOMBIE_WALKER)) units.addEnemy(ZOMBIE_WALKER, 1, 0.5f, {});
    // A boss that is missing counts as beaten, otherwise the row could not end.
    if (!units.boss || units.boss->isDying()) dialogue.setNextStep();
}

void addAllies() {
    constexpr int level = 30;

    for (const int id : allies) {
        Player* const ally = Battle::units().addArmy(id, level, {}, false, 0);
        protect(ally);
        if (ally) Battle::map().setTarget(ally, false);
    }
}

}  // namespace

void FirstBattleScript::startRow(DialogueManager& dialogue) {
    switch (dialogue.getStep()) {
        case ROW_COIN_AHEAD: return dropCoin(dialogue, KSGraphics::Instance()->screenWidth + scaled(100));
        case ROW_COIN_BEHIND: return dropCoin(dialogue, scaled(-400));
        case ROW_COIN_FAR_BEHIND: return dropCoin(dialogue, scaled(-800));
        case ROW_ZOMBIE_COMES: return addZombie();
        case ROW_ATTACK:
            dialogue.pauseBattle = false;
            dialogue.scriptTimer = 3;
            return;
        case ROW_COMBO: return startCombo(dialogue);
        case ROW_ZOMBIE_FREED: return freeEnemies();
        case ROW_BOSS_COMES: return addBoss(dialogue);
        case ROW_UNITS_LENT: return lendUnits();
        case ROW_ALLIES_COME: return addAllies();
    }
}

void FirstBattleScript::procRow(DialogueManager& dialogue) {
    // No button stays lit during a scripted row; this is repeated in each frame.
    KSGraphics::Instance()->tutorialButton = -1;
    switch (dialogue.getStep()) {
        case ROW_COIN_AHEAD: return pointToCoin(dialogue, Edge::Right);
        case ROW_COIN_BEHIND:
        case ROW_COIN_FAR_BEHIND: return pointToCoin(dialogue, Edge::Left);
        // These two rows have nothing to wait for and end in their first frame; the zombie was
        // already added by startRow.
        case ROW_ZOMBIE_COMES:
        case ROW_BEFORE_SPEED: return dialogue.setNextStep();
        case ROW_APPROACH: return procDuel(dialogue, procApproach);
        case ROW_ATTACK: return procDuel(dialogue, procAttack);
        case ROW_COMBO: return procDuel(dialogue, procCombo);
        case ROW_BOSS_COMES:
            if (Direction::runsOut(dialogue.scriptTimer)) dialogue.setNextStep();
            return;
        case ROW_BOSS_FIGHT: return procBossFight(dialogue);
    }
}

void FirstBattleScript::endBox(const DialogueManager& dialogue) {
    // Stands before the check for the hero, since the enemies are to be exposed even without him.
    if (dialogue.getStep() == ROW_LAST_DEPLOYMENT) exposeEnemies();
    if (dialogue.getStep() != ROW_BOSS_COMES || !hero()) return;

    emptyCombo();
    hero()->setMotion(MOTION_IDLE);
}
