#pragma once

#include <array>
#include <string>

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

// The lands that two guilds fight for, with the lines of six that bring a bonus. The server
// knows nothing of it: the owners are drawn by lot when the lobby loads, and the enemy and
// the figures of the popups are made up.
class LobbyGuildOccupationManager : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_OCCUPATION;
    static constexpr int landCount = 36;
    static constexpr int lineCount = 14;

    enum SubState { IDLE = 0, INTRO = 1, RANKING = 2, CONTRIBUTION = 3, RULES = 4 };
    enum Owner { EMPTY = 0, NEUTRAL = 1, OWN = 2, ENEMY = 3 };

    LobbyGuildOccupationManager();
    void init() override;
    void paint() override;

    void doButtonBack();
    void doButtonLandClick(int land) { selectedLand = land; }
    void doButtonRanking();
    void doButtonContribution();
    void doButtonRule();
    void doButtonContributeCategory(int step);
    void doHidePopup();

    std::array<Owner, landCount> lands{};
    int category = 0;  // of the contributions

private:
    // What a guild holds.
    struct Side {
        int lands = 0;
        int lines = 0;
    };
    enum Layer { LAYER_OWN, LAYER_ENEMY, LAYER_NEUTRAL, LAYERS };

    // ---- The score ----
    void setBingo();
    void setLandLordNum();
    bool holdsLine(Owner owner, int line) const;
    float bonusOf(const Side& side) const;

    // ---- The map ----
    void drawMain(bool active);
    void procIntro();
    bool hasArrived(int layer) const;
    void drawLand(int land, bool active);
    void drawEmptyLand(int land, bool active);
    void drawScore(const Side& side, int panelFrame, Vec2 pos, int edge, int symbol);
    void drawRatioBar();
    void drawKeys(bool active);

    // ---- The popups ----
    void openPopup(SubState popup);
    void drawPopup();
    void setScrollRanking();
    void drawGuildRanking();
    void drawMemberContribution();
    void drawRule();
    Vec2 drawLine(int row, Vec2 pos, const std::string& name, int score,
                  int rank);  // returns its picture's place
    void drawRankNumber(Vec2 pos, int rank);

    int scorePerLand = 0;
    float bonusBase = 0;  // for the first line, as a share of the lands' score
    float bonusStep = 0;  // for each further one

    Side own;
    Side enemy;
    std::array<bool, lineCount> litLines{};
    int selectedLand = -1;
    float barJitter = 0;
    std::array<Vec2, LAYERS> layers;  // they drop onto the map one after the other
    KSUICanvas popupCanvas;
};
