#pragma once

#include "engine/drawing/KSGraphics.h"

class InGameUI;

// One frame of the popup between two waves of a hero battle: the team, four cards to choose
// from, the next opponent. Each page turns by itself after five seconds. The page is the
// HUD's subState, and the popup the HUD's own, which it closes with a Choice.
class HeroWavePopup {
public:
    enum Choice { STOP = 0, GO_ON = 1 };  // also the indexes of their buttons

    HeroWavePopup(InGameUI& owner, KSAnimationInfo* art) : hud(owner), ani(art) {}
    void paint();

private:
    bool drawHeadline();  // true once it is in
    void drawTeamPage(bool withChoices);
    void drawCardPage();
    void drawOpponentPage();
    void drawChoices(int goOnFrame);
    Vec2 drawSlot(int page, int index, float life);  // returns its middle
    void drawCoins();

    bool drawCountdown();  // true once it has run out
    bool isHeld() const;
    void takeChoice();
    void turnToCards();

    Vec2 placeOf(int row, int frame, int object) const;

    InGameUI& hud;
    KSAnimationInfo* const ani;
    KSGraphics& graphics = *KSGraphics::Instance();
};
