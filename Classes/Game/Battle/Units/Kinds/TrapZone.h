#pragma once

#include "Classes/Game/Battle/Units/Kinds/UprightUnit.h"

// A trap that nothing can attack. It charges for as long as its Attack_1 cools down, then
// strikes its zone, whoever is there.
class TrapZone : public UprightUnit {
public:
    static constexpr int strikeRow = 2;

    void paint() override;

protected:
    void fireWhenCharged();
    bool drawDischarge();  // true at the end of each

private:
    KSTicker strikeClock;
};
