#pragma once

#include "Classes/Game/Battle/Units/Kinds/WaitingUnit.h"

// A civilian. One from a booth follows the leading hero to safety, and waits, in Stun, when
// he is left behind. Once rescued he walks off the map.
class PlayerHuman : public WaitingUnit {
public:
    void prePaint() override;
    void postPaint() override;
    void setMotion(int newMotion) override;
    void setMove() override;
    void drawMapPos() override;

    bool following = false;

private:
    void drawMotion() override;
    void drawMotionWalk() override;
    void drawMotionStun() override;
    void drawMotionDie() override;
    void drawHelp();
    void drawFollowMarker(int row, KSTicker& clock);

    void checkHero();
    void calFollow();
    void startWaiting(Player& hero);
    void reachSafety();

    bool rescued = false;
    KSTicker lowerMarkerTicker;
    KSTicker upperMarkerTicker;
};
