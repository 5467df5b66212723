/*
 * Answers, for one battle mode, the questions that the deck screens would otherwise have to branch
 * on. deck() finds the deck in the account each time it is asked, and save compares, sends and
 * continues on top of it. The lobby's half goes through withLobby, which hands the mode's screen
 * to a generic action under its own class, so that returnTo can be overloaded for screens with
 * something to restore. A new mode needs its case in deck, send and withLobby.
 */
#include "Classes/Game/Heroes/ModeDeck.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyBossDungeonBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyInfinityBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyStageSelect.h"
#include "Classes/Game/Modes/Screens/LobbyWarigariBattleManager.h"
#include "Classes/Game/Modes/Screens/LobbyWorldBossBattleManager.h"
#include "net/NetworkManager.h"

namespace {

constexpr float undimSpeed = 4;
constexpr int deckPanel = 1;  // the sub-state in which the world boss and the guild's dungeon show the deck

template <class Screen>
Screen& screen() {
    return *LobbyManager::Instance()->screen<Screen>();
}

// Hands the mode's lobby over by its own class. The campaign has two screens in its place.
void withLobby(eDeckMode mode, const auto& action) {
    // The action is compiled once for each class here, so each of these screens must offer what
    // the action calls. The campaign does nothing, and callers treat it apart.
    switch (mode) {
        case DECK_MODE_CAMPAIGN: return;
        case DECK_MODE_HERO_BATTLE: return action(screen<LobbyHeroBattleManager>());
        case DECK_MODE_WORLD_BOSS: return action(screen<LobbyWorldBossBattleManager>());
        case DECK_MODE_BOSS_DUNGEON: return action(screen<LobbyBossDungeonBattleManager>());
        case DECK_MODE_CAMP_BATTLE: return action(screen<LobbyCampBattleManager>());
        case DECK_MODE_WARIGARI: return action(screen<LobbyWarigariBattleManager>());
        case DECK_MODE_INFINITY: return action(screen<LobbyInfinityBattleManager>());
        case DECK_MODE_GUILD_DUNGEON: return action(screen<LobbyGuildDungeonManager>());
        case DECK_MODE_GUILD_BOSS: return action(screen<LobbyGuildBossBattleManager>());
    }
}

// ---- Ways back. A lobby starts anew, so it is told again what the player had chosen. ----

void enter(const auto& lobby) { LobbyManager::Instance()->setState(lobby.lobbyState, false); }

// For lobbies with nothing to restore. The overloads below win for their own classes, as a plain
// function goes before an equally fitting template.
void returnTo(auto& lobby) { enter(lobby); }

void returnTo(LobbyWorldBossBattleManager& lobby) {
    enter(lobby);
    // Set only after entering, since a lobby that starts anew would lose it.
    lobby.subState = deckPanel;
}

void returnTo(LobbyGuildDungeonManager& lobby) {
    enter(lobby);
    lobby.subState = deckPanel;
}

void returnTo(LobbyBossDungeonBattleManager& lobby) {
    // Both are copied before enter, which starts the lobby anew, and chosen again afterwards.
    const int day = lobby.shownDay;
    const int stage = lobby.selectedStage;
    enter(lobby);
    lobby.doButtonDaySelect(day);
    lobby.doButtonSelectStage(stage);
}

void returnTo(LobbyCampBattleManager& lobby) {
    // Which deck was being edited must be read before enter; a return from the defence deck
    // reopens no opponent.
    const bool wasOffence = !lobby.editsDefenceDeck;
    enter(lobby);
    if (wasOffence && lobby.reopensOpponent) lobby.doNetFindEnemyOk();
}

void returnTo(LobbyWarigariBattleManager& lobby) {
    const int level = lobby.selection;
    const float position = lobby.scroll.target;
    enter(lobby);
    lobby.doButtonSelectStage(level);
    // Put back last, so that selecting the level can't leave the list at another position.
    lobby.scroll.target = position;
}

}  // namespace

// ---- The deck ----

NormalBattleInfo* ModeDeck::deck() const {
    UserDataManager& account = *UserDataManager::Instance();
    switch (mode) {
        case DECK_MODE_CAMPAIGN: return &account.stageDeck;
        case DECK_MODE_HERO_BATTLE: return &account.heroBattle.deck;
        case DECK_MODE_WORLD_BOSS: return &account.worldBoss.deck;
        case DECK_MODE_BOSS_DUNGEON: return &account.bossDungeon.deck;
        case DECK_MODE_CAMP_BATTLE:
            // The lobby is asked on each call, so the same ModeDeck gives the other deck as soon
            // as editsDefenceDeck changes.
            return isCampDefence() ? &account.campDefenceDeck : &account.campBattle.deck;
        case DECK_MODE_WARIGARI: return &account.warigari.deck;
        case DECK_MODE_INFINITY: return &account.infinity.deck;
        case DECK_MODE_GUILD_DUNGEON: return &account.guildDungeon.deck;
        case DECK_MODE_GUILD_BOSS: break;
    }
    // The record outlasts the guild, but no server would take its decks any more.
    if (account.guild.id == 0 || !account.guild.boss) return nullptr;
    // The enumerators aren't indices: the first deck has the value 1 but lies at index 0.
    return &account.guild.boss->decks[bossDeck == GUILD_BOSS_FIRST_DECK ? 0 : 1];
}

bool ModeDeck::isCampOffence() const { return mode == DECK_MODE_CAMP_BATTLE && !isCampDefence(); }

bool ModeDeck::isCampDefence() const {
    return mode == DECK_MODE_CAMP_BATTLE && screen<LobbyCampBattleManager>().editsDefenceDeck;
}

bool ModeDeck::mayJoin(PlayerInfo& record) const {
    if (isCampOffence()) return record.checkUseCampBattle();
    if (mode == DECK_MODE_INFINITY) return record.checkUseInfinityBattle();
    if (mode != DECK_MODE_GUILD_BOSS) return true;

    const auto& boss = UserDataManager::Instance()->guild.boss;
    // Looks through all the boss's decks, the edited one included, so that nobody stands in two. A
    // record that is already in is refused as well, and leaves by a tap on its place in the deck.
    // Without a boss nobody may join.
    return boss &&
           std::ranges::none_of(boss->decks, [&](const auto& each) { return each.isInSlot(&record); });
}

// No server knows this deck: the progress file keeps its hero.
void ModeDeck::setWarigariHero(PlayerInfo* hero) {
    UserDataManager& account = *UserDataManager::Instance();
    WarigariBattleInfo& warigari = account.warigari;
    warigari.deck.setLeader(hero);
    // Read back from the deck after setLeader, and before the account is saved, so that the file
    // gets the new hero.
    warigari.heroIndex = warigari.deck.get(DECK_LEADER);
    account.saveForNet();
}

void ModeDeck::save(std::function<void()> then) const {
    // The offence deck goes into the battle log and never to the server, so there is no answer to
    // wait for.
    if (isCampOffence()) {
        UserDataManager::Instance()->campBattle.saveBattleLog();
        return then();
    }
    NormalBattleInfo* const edited = deck();
    // With nothing to send, the caller goes on at once; otherwise the screen would wait for an
    // answer to no request.
    if (!edited || mode == DECK_MODE_WARIGARI || !edited->checkChangeSlot()) return then();

    send(*edited);
    // The continuation is left to the network, so the caller must not count on having moved on
    // when save returns.
    NetworkManager::Instance()->setPostAction(std::move(then));
}

void ModeDeck::send(const NormalBattleInfo& changed) const {
    NetworkManager& network = *NetworkManager::Instance();
    switch (mode) {
        case DECK_MODE_CAMPAIGN: return network.SendDeckChangedRequest(DECK_OF_STAGES, changed);
        case DECK_MODE_HERO_BATTLE: return network.SendDeckChangedRequest(DECK_OF_HERO_BATTLE, changed);
        case DECK_MODE_WORLD_BOSS: return network.SendDeckChangedRequest(DECK_OF_WORLD_BOSS, changed);
        // The two dungeons have separate decks in the account but share one kind in the request.
        case DECK_MODE_BOSS_DUNGEON:
        case DECK_MODE_GUILD_DUNGEON: return network.SendDeckChangedRequest(DECK_OF_BOSS_DUNGEON, changed);
        // Only the defence deck gets here, as save has dealt with the offence.
        case DECK_MODE_CAMP_BATTLE: return network.SendCampBattleDeckChangedRequest(changed);
        case DECK_MODE_INFINITY: return network.SendDeckChangedRequest(DECK_OF_INFINITY, changed);
        case DECK_MODE_GUILD_BOSS:
            // The boss exists, because save got its deck from deck(). The request counts the decks
            // from 1, unlike the index used there, and takes the boss in place of the changed
            // deck.
            return network.SendGuildBossDeckChangedRequest(*UserDataManager::Instance()->guild.boss,
                                                           bossDeck == GUILD_BOSS_FIRST_DECK ? 1 : 2);
        case DECK_MODE_WARIGARI: return;
    }
}

// ---- Its lobby ----

void ModeDeck::drawLobby() const {
    // withLobby passes over the campaign, so just one of these two lines draws.
    if (mode == DECK_MODE_CAMPAIGN) screen<LobbyStageSelect>().drawStageSelect(false);
    withLobby(mode, [](auto& lobby) { lobby.drawMain(false); });
}

void ModeDeck::undimLobby() const {
    if (mode == DECK_MODE_INFINITY) return;
    withLobby(mode, [](KSUICanvas& lobby) { lobby.setFade(FADE_UNDIM, 0, undimSpeed); });
}

void ModeDeck::hideLobby() const {
    if (mode == DECK_MODE_BOSS_DUNGEON) screen<LobbyBossDungeonBattleManager>().hideSkeleton();
}

void ModeDeck::returnToLobby() const {
    // The campaign goes back to the choice of modes, although drawLobby shows its stages.
    if (mode == DECK_MODE_CAMPAIGN) LobbyManager::Instance()->setState(LOBBY_MODE_SELECT, false);
    withLobby(mode, [](auto& lobby) { returnTo(lobby); });
}
