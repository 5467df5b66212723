/*
 * Handles the zombies that ride on a truck's bed. addGenAni() picks one, drawBed() shows it by
 * linking its animation into the truck's, and unload() turns it into a real enemy and picks the
 * next.
 */
#include "Classes/Game/Battle/Units/Kinds/CargoTruck.h"

#include <utility>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Data/DesignTables.h"
#include "engine/KSRandomUtility.h"

namespace {

constexpr std::array cargoIds = {10030, 10031, 10056};  // the first has two ways to ride
constexpr int ridingRow = 11;

const std::string& setNameOf(int zombieId) { return DesignTables::getStrData(zombieId, 0); }

}  // namespace

void CargoTruck::init() {
    setMotion(MOTION_GEN);
    setCooldowns();
}

void CargoTruck::addGenAni() {
    const int way = randomBelow(2);
    cargoId = cargoIds[randomBelow(cargoIds.size())];
    // 10030 rides in row 11 or 12, the others in row 11.
    cargoRow = ridingRow + (cargoId == cargoIds[0] ? way : 0);
    // One of four heights: -60, -30, 0 or 30 before scaling.
    cargoY = Battle::scaled(randomBelow(4) * 30 - 60);
    Battle::units().getPlayerAni(setNameOf(cargoId));
}

bool CargoTruck::drawBed() {
    const KSAniObjInfo* const first = ani ? ani->objectAt(bedRow, 0, cargoObject) : nullptr;
    // A set whose object is no linked animation has no place for cargo, so its row is drawn as it
    // is.
    if (!first || first->kind != AniObjectKind::LinkedAnimation) return drawRow(bedRow);

    const int cargoSlot = cargoId == noCargo ? -1 : graphics->findAnimationIdx(setNameOf(cargoId));
    for (int frame = 0; KSAniObjInfo* const cargo = ani->objectAt(bedRow, frame, cargoObject); ++frame) {
        cargo->index = cargoRow;
        cargo->base.scaleX = cargo->base.scaleY = Battle::map().zoom;
        cargo->base.y = cargoY;
    }

    // For this draw only: other trucks share the set, and freeing that frees what it links.
    int& link = ani->linkSlots[first->group];
    const int ownSlot = std::exchange(link, cargoSlot);
    const bool ended = drawRow(bedRow);
    link = ownSlot;
    return ended;
}

// Once the battle is decided nobody gets off, yet the count still falls and the row restarts, so
// the caller's unloading comes to its end. The zombie appears at the height at which it rode.
Player* CargoTruck::unload(float dx, int level) {
    const bool comes = !Battle::manager().isDecided();
    Player* const zombie =
        comes ? Battle::units().addEnemy(cargoId, level, 1, pos + Vec2{dx, cargoY}) : nullptr;
    ticker.reset(1);
    addGenAni();
    --unloadCount;
    return zombie;
}
