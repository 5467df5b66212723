// The hero battle from a won wave to the start of the next one.

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Hud/Results/HeroBattleSteps.h"
#include "Classes/Game/Battle/Hud/Results/HeroWavePopup.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/bridge/KSUI.h"
#include "net/NetworkManager.h"

namespace {

// The same number selects the card in run.cards and the case in playCard, so the values have to
// match the order of the cards there.
enum Card { CARD_ATTACK = 0, CARD_DEFENCE = 1, CARD_CRITICAL = 2, CARD_DODGE = 3 };

constexpr float cheerSeconds = 2;
constexpr float reentrySeconds = 5;
constexpr float poseSpeed = 1.5f;

HeroBattleInfo& record() { return UserDataManager::Instance()->heroBattle; }

// Lifts the lock that lockMotion set when the last wave was won, and leaves it open. Without this
// a hero in lineUp would be held in his victory pose.
void forceMotion(Player& unit, int motion) {
    unit.canChangeMotion = true;
    unit.setMotion(motion);
    unit.ticker.setSpeed(poseSpeed);
}

// A unit already in the motion is left alone, so the motion doesn't start over and its lock stays
// as it was.
void lockMotion(Player& unit, int motion) {
    if (unit.motion == motion) return;
    forceMotion(unit, motion);
    unit.canChangeMotion = false;
}

// Takes the pointer by reference to empty the slot itself, in heroPanel or opponentUnits. The slot
// stays in the list as null, which keeps the other indices valid. The unit is only marked as
// removed, not deleted here.
void removeIfFallen(Player*& unit) {
    if (unit && Direction::hasFallen(*unit)) std::exchange(unit, nullptr)->removed = true;
}

// With his wounds. Only the first fights at once.
void lineUp(Player& hero, int place) {
    // Before scaling, place 0 stands 150 left of the middle of the map, place 1 stands 250 and
    // place 2 stands 350.
    hero.pos = {Battle::map().mapWidth / 2 - Battle::scaled(100.0f * place + 150),
                Battle::units().getGenPosYInHeroBattle(0, 1)};
    forceMotion(hero, MOTION_GEN);
    hero.initBuff();
    hero.resetKnockBack();
    hero.invisible = place > 0;
    for (int skill = 0; skill < PlayerInfo::activeSkills; ++skill)
        hero.setSkillTimer(skill, &hero.skills[skill], true);
}

// Always multiplies the base value, never the current one, so playing a card again replaces its
// effect and doesn't compound it. With an attack of 120, a minimum of 100 and a factor of 1.5 the
// results are 180 and 150, and the spread of 20 becomes 30, still the difference of the two.
void playCard(int card, float factor, const HeroBattleInfo::BaseStats& base, Player& hero) {
    const auto raise = [&](ePlayerStat stat, int value) { hero.set(stat, static_cast<int>(value * factor)); };
    switch (card) {
        case CARD_ATTACK:
            raise(PLAYER_ATT_SPREAD, base.attack - base.minAttack);
            raise(PLAYER_ATT, base.attack);
            return raise(PLAYER_MIN_ATT, base.minAttack);
        case CARD_DEFENCE: return raise(PLAYER_DEF, base.defence);
        case CARD_CRITICAL: return raise(PLAYER_CRI, base.critical);
        case CARD_DODGE: return raise(PLAYER_DODGE, base.dodge);
    }
}

}  // namespace

// The steps that wait for a reply have no case: only the fade is drawn until the handler of the
// reply moves the step on.
void InGameUI::drawGameHeroModeNextWave() {
    drawFade();
    switch (subState) {
        case WAVE_WON: return celebrateWave();
        case WAVE_CHEERS:
            if (Direction::runsOut(stateTimer)) reportWave();
            return;
        case WAVE_CONFIRMED: subState = WAVE_ASKS_ON; return;
        // The step is set before the request, as doNetHeroBattleContinueOk adds one to it to
        // arrive at WAVE_HAS_OPPONENT.
        case WAVE_ASKS_ON: subState = WAVE_AWAITS_OPPONENT; return doNetSendHeroBattleContinue();
        case WAVE_HAS_OPPONENT: return openWavePopup();
        case WAVE_SHOWS_TEAM:
        case WAVE_SHOWS_CARDS:
        case WAVE_SHOWS_OPPONENT: return drawWavePopup();
        case WAVE_SETS_UP: return setUpNextWave();
        case WAVE_STARTS:
            KSUI::Instance()->releaseLoadingPopup();
            graphics->freeAniData(std::exchange(resultAni, nullptr), false);
            Battle::manager().setState(BATTLE_HERO_WAVE_START);
            return Battle::manager().initNewGameForHeroBattle();
    }
}

// ---- The victory is reported ----

void InGameUI::celebrateWave() {
    // Heroes still waiting for their turn are invisible since lineUp, so they are shown here to
    // join the cheer.
    for (const tagHEROINFOPANELINFO& panel : heroPanel) {
        if (!panel.hero || Direction::hasFallen(*panel.hero)) continue;
        panel.hero->initBuff();
        panel.hero->invisible = false;
        lockMotion(*panel.hero, MOTION_VICTORY);
    }
    for (Player* const enemy : record().opponentUnits) {
        if (enemy && !Direction::hasFallen(*enemy)) lockMotion(*enemy, MOTION_DIE);
    }

    record().waveBonus = false;
    record().reentryTimer = reentrySeconds;
    stateTimer = cheerSeconds;
    subState = WAVE_CHEERS;
}

void InGameUI::reportWave() {
    setFade(FADE_DIM, 0.7f, 2);
    // Empties the slots of the fallen on both sides, so later steps need only test for null.
    for (tagHEROINFOPANELINFO& panel : heroPanel) removeIfFallen(panel.hero);
    std::ranges::for_each(record().opponentUnits, removeIfFallen);
    subState = WAVE_AWAITS_REPLY;
    doNetSendHeroBattleEnd();
}

void InGameUI::doNetSendHeroBattleContinue() {
    NetworkManager& network = *NetworkManager::Instance();
    network.SendMuhanWarBattleContinueRequest();
    // A failed request is sent again by calling this method anew, with no limit on the number of
    // tries.
    network.setPostAction([this] { doNetHeroBattleContinueOk(); }, [this] { doNetSendHeroBattleContinue(); });
}

void InGameUI::doNetHeroBattleContinueOk() {
    // Stays up until openWavePopup releases it in the next step.
    KSUI::Instance()->showLoadingPopup();
    ++subState;
}

// ---- The popup ----

void InGameUI::openWavePopup() {
    subState = WAVE_SHOWS_TEAM;
    graphics->freeAniData(resultAni, false);
    resultAni = loadArt("result_heromode");
    playOnce(TICKER_TITLE, TICKER_REPLY);
    tickers[TICKER_BACKGROUND].reset(-1);
    Direction::hideBars();
    KSUI::Instance()->releaseLoadingPopup();

    showPopup(-1);
    selection = 0;
    LobbyManager::Instance()->restartRepeatCountdown();
}

void InGameUI::drawWavePopup() {
    // While this is false the popup is still on screen and gets painted. What was chosen is read
    // from nextPopup only afterwards, and anything but STOP leads to the next wave.
    if (!getPopupScale()) return HeroWavePopup(*this, resultAni).paint();

    popupIndex = nextPopup;
    if (popupIndex == HeroWavePopup::STOP) return stopRun();
    subState = WAVE_SETS_UP;
    // Covers the set-up of the wave and is released in WAVE_STARTS.
    KSUI::Instance()->showLoadingPopup();
}

void InGameUI::doButtonHeroModeSelectBuff(int card) {
    HeroBattleInfo& run = record();
    HeroBattleInfo::BuffCard& played = run.cards.at(card);
    selection = card;
    played.level += played.increment;
    if (played.level > played.cap + 1) played.level = played.cap;

    // baseStats and heroPanel share their index, and a hero who has been removed is skipped. The
    // factor is the level plus one: a level of 0.25 turns a defence of 200 into 250.
    for (size_t member = 0; member < run.baseStats.size(); ++member) {
        if (Player* const hero = heroPanel[member].hero)
            playCard(card, played.level + 1, run.baseStats[member], *hero);
    }
    subState = WAVE_SHOWS_OPPONENT;
    LobbyManager::Instance()->restartRepeatCountdown();
}

void InGameUI::doNetHeroModeEndOk() {
    // Tells stopRun that the server has ended the run already, so that it sends no request to
    // stop.
    wonFlag = false;
    hidePopup(HeroWavePopup::STOP, true);
}

// The battle's new state sets wonFlag and starts the steps anew.
void InGameUI::stopRun() {
    const bool isUnreported = wonFlag;
    Battle::manager().setState(BATTLE_WON);
    wonFlag = isUnreported;
    playOnce(TICKER_TITLE, TICKER_REPLY);
    selection = 0;

    // With a won wave the stop is still to be requested, and the result waits for the reply.
    // Otherwise the result is loaded at once.
    subState = isUnreported ? RUN_AWAITS_REPLY : RUN_LOADS;
    if (isUnreported) doNetSendHeroBattleStop();
}

// ---- The next wave ----

void InGameUI::setUpNextWave() {
    Battle::manager().setHeroModeNextWave();
    int placed = 0;
    // Only the living are counted, so gaps close: if the second of three heroes has fallen, the
    // third lines up at place 1.
    for (const tagHEROINFOPANELINFO& panel : heroPanel) {
        if (panel.hero && !panel.hero->isDying()) lineUp(*panel.hero, placed++);
    }

    // Whatever belongs to neither side's list is marked as removed, which clears the field of
    // units left from the last wave. An empty entry could match an empty slot, hence the separate
    // test of unit.
    for (const auto& unit : Battle::units().units) {
        const bool isOwn = std::ranges::count(heroPanel, unit.get(), &tagHEROINFOPANELINFO::hero) > 0;
        const bool isOpponents = std::ranges::count(record().opponentUnits, unit.get()) > 0;
        if (unit && !isOwn && !isOpponents) unit->removed = true;
    }
    Battle::units().calDrawOrder();
    Battle::manager().procHeroBattle();
    subState = WAVE_STARTS;
    Direction::showBars();
}
