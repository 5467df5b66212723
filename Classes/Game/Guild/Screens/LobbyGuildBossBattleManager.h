#pragma once

#include "Classes/Game/Guild/Screens/GuildTaskScreen.h"
#include "Classes/Game/Heroes/ModeDeck.h"

// The guild's boss while it can be fought: what is left of it and of its time, who has hurt it
// most, and the two decks with which the player goes against it.
class LobbyGuildBossBattleManager : public GuildTaskScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_BOSS;
    static constexpr int battlesADay = 3;

    enum { TOLD_NO_BATTLE = 2 };  // a sub-state

    LobbyGuildBossBattleManager();
    void init() override;
    void setState(int) override {}
    void drawMain(bool active) override;

    void doButtonEditDeck0() { editDeck(GUILD_BOSS_FIRST_DECK); }
    void doButtonEditDecl1() { editDeck(GUILD_BOSS_SECOND_DECK); }
    void doButtonBattleStart();

private:
    void drawBottomPanel(const GuildBossInfo& boss, bool active);
    void drawDecks(const GuildBossInfo& boss, Vec2 pos);
    void drawStartKey(Vec2 pos, bool active);
    void drawBossInfo(const GuildBossInfo& boss);

    void editDeck(eGuildBossDeck deck);
    void doNetGuildBossBattleStart();
};
