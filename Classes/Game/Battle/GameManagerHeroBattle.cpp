// Hero battles: two teams of four, whose members enter one by one, wave after wave.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "platform/Director.h"

namespace {

// Values of subState during BATTLE_HERO_WAVE_START. Their order counts: drawGameHeroModeStart
// steps through the first ones by adding 1 and compares with < and >=.
enum WaveStartStep { WAVE_PREPARES = 0, WAVE_SHOWS = 1, WAVE_WAITS = 2, WAVE_READY = 3 };

enum HeroModeItem {
    ITEM_SMALL_KIT = 399902,
    ITEM_LARGE_KIT = 399903,
    ITEM_ATTACK = 399904,
    ITEM_DEFENCE = 399905,
    ITEM_SPEED = 399906,
    ITEM_REVIVAL = 399907,
};

constexpr float waveSeconds = 60;
constexpr float reentrySeconds = 5;
constexpr float farAway = 9999;

HeroBattleInfo& record() { return UserDataManager::Instance()->heroBattle; }

// ---- Members that wait ----

bool isWaiting(const Player& unit) { return unit.invisible && !Direction::hasFallen(unit); }

// Runs every frame, before the state is checked, so whoever is still invisible stays beyond either
// end of the field until sendIn shows him.
void parkWaiting() {
    for (Player* unit : Battle::units().all()) {
        if (isWaiting(*unit)) unit->pos.x = unit->enemySide ? farAway : -farAway;
    }
}

Player* nextWaiting(bool enemySide) {
    const auto units = Battle::units().all();
    const auto waiting = std::ranges::find_if(
        units, [enemySide](const Player* unit) { return isWaiting(*unit) && unit->enemySide == enemySide; });
    return waiting == units.end() ? nullptr : *waiting;
}

// Brings in the first waiting unit of a side at the screen's edge: with the camera at 500 and a
// screen centre of 400, an enemy enters at 900 and a member of the team at 100. Clearing invisible
// is what stops parkWaiting from moving him away again.
void sendIn(bool enemySide) {
    Player* const unit = nextWaiting(enemySide);
    if (!unit) return;

    const float toEdge = KSGraphics::Instance()->screenCentre.x;
    unit->pos.x = Battle::map().cameraPos.x + (enemySide ? toEdge : -toEdge);
    unit->invisible = false;
}

// Asks the HUD's panels, not the unit list. A panel without a hero counts as fallen, and a member
// who still waits outside counts as alive.
bool isTeamAlive() {
    return std::ranges::any_of(
        std::span(Battle::hud().heroPanel).first(HeroBattleInfo::teamSize),
        [](const auto& panel) { return panel.hero && !Direction::hasFallen(*panel.hero); });
}

// ---- Items ----

void healTeam(int percent) {
    for (Player* hero : Battle::units().heroes()) {
        // The product is formed in 64 bits: 50 percent of 50,000,000 passes through 2,500,000,000,
        // too much for an int. The division cuts off fractions, so 30 percent of 1055 heals 316.
        if (!hero->isDying())
            hero->heal(static_cast<int>(int64_t{hero->get(PLAYER_MAXHP)} * percent / 100), 1);
    }
}

void buffTeam(eBuffType type) {
    for (Player* hero : Battle::units().heroes()) hero->addBuff(type, 12000, 5000, true);
}

void revive(int panel, const PlayerInfo& member) {
    PlayerManager& units = Battle::units();
    Player* const unit = member.get(PLAYER_KIND) == KIND_HERO ? units.addHero(member, {}, true)
                                                              : units.addArmy(member, {}, false);
    if (!unit) return;

    unit->canChangeMotion = true;
    unit->setMotion(MOTION_GEN);
    unit->pos = {Battle::map().cameraPos.x - Battle::scaled(300),
                 units.getGenPosYInHeroBattle(panel, HeroBattleInfo::teamSize)};
    unit->removing = unit->isHero();  // until he has appeared; an army unit would stay so
    Battle::hud().setHeroModeHeroInfo(panel, unit);
    if (panel == 0) unit->initHPGauge();
}

// Panels count from 0 and deck slots from 1, so panel 2 belongs to slot 3. A panel qualifies once
// its hero pointer is null and the deck has a member for it; at most one member returns per call.
void reviveFirstFallen() {
    for (int panel = 0; panel < HeroBattleInfo::teamSize; ++panel) {
        const PlayerInfo* const member = record().deck.getSlot(panel + 1);
        if (member && !Battle::hud().heroPanel[panel].hero) return revive(panel, *member);
    }
}

// Gives one view of two layouts: a PlayerHero holds pointers to his skills, other units hold the
// skills themselves. Null means missing or not open, so callers need a single test.
SkillInfo* openSkill(Player& unit, int index) {
    const auto* const hero = dynamic_cast<PlayerHero*>(&unit);
    SkillInfo* const skill = hero ? hero->skillTable[index] : &unit.skills[index];
    return skill && skill->isOpen() ? skill : nullptr;
}

}  // namespace

void GameManager::initNewGameForHeroBattle() {
    stage.timeLeft = stage.timeLimit = waveSeconds;
    record().reentryTimer = reentrySeconds;
}

void GameManager::procHeroBattle() {
    parkWaiting();
    if (state != BATTLE_RUNNING) return;

    // One who enters is in his side's list only from the next frame on.
    const bool enemyIsToCome = nextWaiting(true) != nullptr;
    // Scaled by the game speed, so at a timeScale of 2 the five seconds pass in half the time. One
    // timer serves both sides.
    record().reentryTimer -= graphics->rawFrameTime * graphics->timeScale;
    if (record().reentryTimer < 0) {
        record().reentryTimer = reentrySeconds;
        sendIn(true);
        sendIn(false);
    }

    // procClock stands first so that it runs in each of these frames. As this branch comes before
    // the next wave, a team that falls together with the last enemy has still lost.
    if (!procClock() || !isTeamAlive()) {
        // A run always ends on the screen that sums it up.
        setState(BATTLE_WON);
        Battle::hud().wonFlag = false;
    } else if (!enemyIsToCome && std::ranges::all_of(playerManager->enemies(), &Player::isDying)) {
        // all_of is true for an empty list. Without enemyIsToCome, read before sendIn, the wave
        // would end in the very frame in which its last enemy enters but is not yet listed.
        setState(BATTLE_HERO_NEXT_WAVE);
    }
}

// ---- Between two waves ----

void GameManager::drawGameHeroModeNextWave() {
    drawScene({.camera = false, .gauges = Gauges::BelowScenery});
    Battle::hud().drawGameHeroModeNextWave();
}

// The old wave's shots, messages and effects go before unused sets are freed, and the new enemies
// load only after that.
void GameManager::setHeroModeNextWave() {
    bullets->removeAll();
    messages->removeAll();
    effects->removeAll();
    playerManager->freeUnusedAnimations();
    playerManager->addEnemyForHeroBattle();
    platform::Director::Instance().decodePictures();
}

void GameManager::drawGameHeroModeStart() {
    if (subState == WAVE_PREPARES) prepareHeroWave();
    drawScene({.camera = subState >= WAVE_WAITS, .gauges = Gauges::Hidden});
    if (state != BATTLE_HERO_WAVE_START) return;

    // The first two frames only raise subState from 0 to 2 and renew the timer. Two seconds then
    // run with the camera moving, three more with the ready message, and startHeroWave follows.
    if (subState < WAVE_WAITS) {
        ++subState;
        stateTimer = 2;
        return;
    }
    if (!Direction::runsOut(stateTimer)) return;
    if (subState == WAVE_READY) return startHeroWave();

    subState = WAVE_READY;
    stateTimer = 3;
    messages->addReadyMessage();
}

void GameManager::prepareHeroWave() {
    playerManager->calDrawOrder();
    const float lead = graphics->screenCentre.x / 2;
    float x = 0;
    for (const Player* hero : playerManager->heroes()) {
        // Only a hero more than lead beyond x moves it. With a screen centre of 400, lead is 200:
        // a hero at 300 sets x to 500, and one at 600 after him leaves it there.
        if (hero->pos.x > x + lead) x = hero->pos.x + lead;
    }
    map->placeCamera(x);
    map->setZoom(0, 0.8f, 0.5f, 1);

    playerManager->mainHero = nullptr;
    record().reentryTimer = reentrySeconds;
    parkWaiting();
}

void GameManager::startHeroWave() {
    setState(BATTLE_RUNNING);
    Direction::letWalk(playerManager->heroes());
    if (record().waveBonus) healTeam(10);
    Direction::letWalk(playerManager->enemies());
}

// ---- What the player can do ----

// The cooldowns of the leader's skills are the HUD's to count, those of others their timers'.
void GameManager::setPlayableHero(PlayerHero* hero) {
    Player* const former = mainHero();
    // Stopping here for the same hero matters: the code below would give his running cooldowns to
    // timers and take him out of the player's hands.
    if (!hero || hero == former) return;

    if (former) {
        former->autoAdvance = true;
        former->setMotion(MOTION_WALK);
        for (int i = 0; i < PlayerInfo::activeSkills; ++i) {
            const SkillInfo* const skill = openSkill(*former, i);
            // Hands the HUD's count to the timer: a skill with a cooldownStart of 10 and 4 still
            // to go gets a delay of 10 with 4 left. A locked skill gets an inactive delay of 0.
            former->setDelay(UNIT_TIMER_SKILL1 + i, skill ? skill->cooldownStart : 0, skill != nullptr);
            if (skill) former->setDelayLeft(UNIT_TIMER_SKILL1 + i, skill->cooldown);
        }
    }

    hero->autoAdvance = false;
    playerManager->mainHero = hero;
    hero->initHPGauge();
    Battle::hud().setNormalModeHeroInfo(hero, false);
    for (int i = 0; i < PlayerInfo::activeSkills; ++i) {
        SkillInfo* const skill = openSkill(*hero, i);
        if (!skill) continue;
        // The way back: what is left must be read before the next line sets the timer anew and
        // inactive.
        skill->cooldown = hero->getDelay(UNIT_TIMER_SKILL1 + i);
        hero->setDelay(UNIT_TIMER_SKILL1 + i, skill->cooldownStart, false);
    }
}

void GameManager::doEtcItemHeroMode(EtcItemInfo* item) {
    switch (item->get(ETC_ITEM_ID)) {
        case ITEM_SMALL_KIT: healTeam(30); break;
        case ITEM_LARGE_KIT: healTeam(50); break;
        case ITEM_ATTACK: buffTeam(BUFF_ATT); break;
        case ITEM_DEFENCE: buffTeam(BUFF_DEF); break;
        case ITEM_SPEED: buffTeam(BUFF_SPEED); break;
        case ITEM_REVIVAL: reviveFirstFallen(); break;
        // Leaves at once, so that an item not handled here keeps its id.
        default: return;
    }
    item->set(ETC_ITEM_ID, -1);
}
