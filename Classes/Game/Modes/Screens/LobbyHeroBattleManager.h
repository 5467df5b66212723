#pragma once

#include <string>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Modes/Screens/ModeLobby.h"
#include "engine/files/KSExcel.h"

class PlayerInfo;

// The league in which heroes fight those of other players: the player's place and team on the
// left, the best of any league on the right. It keeps no record, since a new login replaces them.
class LobbyHeroBattleManager : public ModeLobby {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HERO_BATTLE;
    enum SubState { IDLE = 0, SHOWS_REWARDS = 4, SHOWS_RANKER = 5, ANNOUNCES_LEAGUE = 6 };
    enum Button { BUTTON_DECK = 0, BUTTON_START = 2 };

    LobbyHeroBattleManager();
    void init() override;
    void setState(int newState) override;
    void paint() override;
    void drawMain(bool active);  // also beneath the deck's screen

    void doButton(int button);
    void doNetBattleStartOK();
    void doButtonLeagueRankTap(int league);
    void doNetLeagueRankTapOk(int league);
    void doButtonGoBattleCoinShop();
    void doNetGoBattleCoinShopOk();

    // ---- Popups ----
    void doButtonShowReward();
    void doButtonRewardTap(int league) { rewardLeague = league; }
    void doButtonHideReward();
    void doButtonShowRanKerInfo(int rank);  // from 1, in the listed league
    void doButtonUserDeckInfoHide();
    void doButtonShowLeagueType();  // ends the announcement

private:
    void fitToScreen();

    // ---- The player ----
    PlayerInfo* firstHero() const;  // null for an empty deck
    void setHeroAni(const PlayerInfo* hero);
    void drawDeckPanel();
    void drawHeroAni(Vec2 pos);
    void drawExperience(PlayerInfo& hero, Vec2 pos);
    void drawEmblem(Vec2 pos);
    std::string leagueName() const;

    // ---- The rankers ----
    void setScroll();
    void drawRankingPanel(bool active);
    void drawRanker(int index, Vec2 pos, bool active);
    void drawLeagueTabs(bool active);
    struct RankerTexts {  // objects of a frame
        int level;
        int name;
        int score;
        int power;
    };
    void drawRankerTexts(int index, Art art, RankerTexts objects, Vec2 pos);

    // ---- Popups ----
    void openPopup(SubState popup);
    void drawReward();
    void drawRewardBand(int band, Vec2 pos);
    void drawUserDeckInfo();
    void drawShowLeagueType();

    Vec2 deckPanel;
    Vec2 rankingPanel;

    KSUICanvas popupCanvas;
    KSExcel rewardTable;
    int rewardLeague = 0;
    int shownRank = 1;

    KSAnimationInfo* announcementAni = nullptr;
    enum AnnouncementPhase { ANNOUNCEMENT_LOADS, ANNOUNCEMENT_COMES, ANNOUNCEMENT_RESTS };
    AnnouncementPhase announcement = ANNOUNCEMENT_LOADS;
};
