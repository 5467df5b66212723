// What the replies and keys of the other modes' result screens lead to.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/bridge/KSUI.h"

namespace {

enum HeroBattleStep { RUN_OVER_CONFIRMED = 1, WAVE_CONFIRMED = 2, CARD_PLAYED = 6 };
enum Card { CARD_ATTACK = 0, CARD_DEFENCE = 1, CARD_CRITICAL = 2, CARD_DODGE = 3 };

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

// ---- Back to a mode's screen ----

void InGameUI::doNetFailGuildBossBattle() { leaveBattle(LOBBY_GUILD_BOSS); }

void InGameUI::doNetFailWorldBossBattle() { leaveBattle(LOBBY_WORLD_BOSS); }

void InGameUI::doNetFailBossDungeonBattle() { leaveBattle(LOBBY_BOSS_DUNGEON); }

// The request has marked the camp as won already.
void InGameUI::doNetFailCampBattle() {
    if (auto* const log = UserDataManager::Instance()->campBattle.currentBattle()) log->won = false;
    leaveBattle(LOBBY_CAMP_BATTLE);
}

void InGameUI::doCampBattleResultFinish() { leaveBattle(LOBBY_CAMP_BATTLE); }

void InGameUI::doNetFailWarigariBattleWon() { leaveBattle(LOBBY_WARIGARI); }

void InGameUI::doButtonHeroBattleStop() { leaveBattle(LOBBY_HERO_BATTLE); }

// ---- The infinity mode ----

void InGameUI::doNetGameInfinityBattleLoseOk() { ++subState; }

void InGameUI::doNetInfinityBattleNextOk(int choice) {
    selection = choice;
    ++subState;
}

// ---- The hero battle ----

void InGameUI::doNetHeroBattleEndOk() { subState = wonFlag ? WAVE_CONFIRMED : RUN_OVER_CONFIRMED; }

void InGameUI::doNetHeroBattleStopOk() { doNetHeroBattleEndOk(); }

void InGameUI::doNetHeroBattleContinueOk() {
    KSUI::Instance()->showLoadingPopup();
    ++subState;
}

void InGameUI::doNetHeroModeEndOk() {
    wonFlag = false;
    hidePopup(0, true);
}

void InGameUI::doButtonHeroModeSelectBuff(int card) {
    HeroBattleInfo& run = UserDataManager::Instance()->heroBattle;
    HeroBattleInfo::BuffCard& played = run.cards.at(card);
    selection = card;
    played.level += played.increment;
    if (played.level > played.cap + 1) played.level = played.cap;

    for (size_t member = 0; member < run.baseStats.size(); ++member) {
        if (Player* const hero = heroPanel[member].hero)
            playCard(card, played.level + 1, run.baseStats[member], *hero);
    }
    subState = CARD_PLAYED;
}
