#pragma once

#include "Classes/Game/Battle/Units/Kinds/LayeredUnit.h"

// A lesser gate that opens when it comes into view; zombies then enter there. In escape
// stages its fall frees captured units.
class PlayerSubZombieGate : public LayeredUnit {
public:
    void postPaint() override;
    void setMotion(int newMotion) override;

    int checkpoint = -1;  // of the escape stage

private:
    void drawLowerLayer() override;
    void drawUpperLayer() override;

    bool isCheckpoint() const;
    void handOver();
    void freeCaptives();

    bool shown = false;
};
