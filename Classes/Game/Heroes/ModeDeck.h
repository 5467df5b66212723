#pragma once

#include <functional>

class NormalBattleInfo;
class PlayerInfo;

// The battle whose deck is being changed.
enum eDeckMode {
    DECK_MODE_CAMPAIGN = 0,
    DECK_MODE_HERO_BATTLE = 1,
    DECK_MODE_WORLD_BOSS = 2,
    DECK_MODE_BOSS_DUNGEON = 3,
    DECK_MODE_CAMP_BATTLE = 6,  // its lobby says whether for defence or offence
    DECK_MODE_WARIGARI = 7,
    DECK_MODE_INFINITY = 8,
    DECK_MODE_GUILD_DUNGEON = 9,
    DECK_MODE_GUILD_BOSS = 10,
};

enum eGuildBossDeck { GUILD_BOSS_SECOND_DECK = 0, GUILD_BOSS_FIRST_DECK = 1 };

// What the deck screens know of a battle mode: where its deck is, who may join it, how it is
// saved, and the lobby that they lie over. It keeps no pointer, since a message of the guild
// replaces the boss's decks at any time.
class ModeDeck {
public:
    ModeDeck(eDeckMode deckMode, eGuildBossDeck guildBossDeck) : mode(deckMode), bossDeck(guildBossDeck) {}

    // ---- The deck ----
    NormalBattleInfo* deck() const;  // null while the guild has no boss
    bool isCampOffence() const;
    bool isCampDefence() const;
    bool mayJoin(PlayerInfo& record) const;  // it has a use left, and doesn't fight the guild's boss yet
    static void setWarigariHero(PlayerInfo* hero);

    // Tells the server of a change, and goes on once that has agreed. A deck that was refused
    // counts as unchanged from then on, or the player could never leave.
    void save(std::function<void()> then) const;

    // ---- Its lobby ----
    void drawLobby() const;  // without buttons
    void undimLobby() const;
    void hideLobby() const;  // before a screen that doesn't draw it
    void returnToLobby() const;

private:
    void send(const NormalBattleInfo& changed) const;

    eDeckMode mode;
    eGuildBossDeck bossDeck;
};
