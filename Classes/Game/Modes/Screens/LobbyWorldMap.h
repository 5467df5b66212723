#pragma once

#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSUICanvas.h"

class UserDataManager;

enum eWorldMapState {
    WORLD_MAP_NORMAL = 0,
    WORLD_MAP_OPENING = 1,  // of a new chapter
    WORLD_MAP_NEW_HERO = 2,
};

// The ten chapters as cards in a row, to choose one from. A battle that has opened a chapter
// leads here: its card is unveiled, and the second chapter brings the third hero.
class LobbyWorldMap : public KSUICanvas {
public:
    static constexpr eLobbyState lobbyState = LOBBY_WORLD_MAP;

    LobbyWorldMap();
    void init() override;
    void setState(int newState) override;
    void paint() override;

    void doButtonSelectChapter(int chapter);
    void doButtonOpenEvent();

private:
    // ---- The cards ----
    void setScorll();
    void drawChapters();
    void drawOpenCard(int chapter, Vec2 pos);
    void drawLockedCard(int chapter, Vec2 pos);
    void drawCardButton(int chapter, Vec2 pos, int row, int frame, int pressedFrame);
    void setCardTexts(int chapter, int row, int nameObject, int descriptionObject);

    // ---- A new chapter ----
    void startOpenEvent(int chapter);
    void drawNewCard(int chapter, Vec2 pos);
    void drawOpenEvent();
    void endOpenEvent();
    void drawOpenHero();
    void doNetOpenHeroOk();

    UserDataManager* const account;
    KSAnimationInfo* mainMenuAni = nullptr;
    KSAnimationInfo* bannerAni = nullptr;  // loaded for an opening
    KSTicker openingTicker;                // the cards have the screen's first ten
};
