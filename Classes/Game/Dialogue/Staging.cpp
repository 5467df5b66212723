/*
 * Finds units by id and draws the pointer or the hand near an edge of the screen; both signs share
 * drawSign, which takes the drawing method as a parameter.
 */
#include "Classes/Game/Dialogue/Staging.h"

#include <ranges>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Dialogue/DialogueManager.h"

namespace {

void drawSign(DialogueManager& dialogue, Staging::Edge edge, void (DialogueManager::*sign)(Vec2)) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(1.4f);
    (dialogue.*sign)(Staging::besideEdge(edge) - Vec2{0, Battle::scaled(50)});
}

}  // namespace

Player* Staging::findUnit(int id) {
    // Searched from the back, so among several units with this id the last in the list is found.
    for (Player* const unit : Battle::units().all() | std::views::reverse) {
        if (unit->id() == id) return unit;
    }
    return nullptr;
}

Vec2 Staging::besideEdge(Edge edge) {
    const KSGraphics& graphics = *KSGraphics::Instance();
    const float margin = Battle::scaled(100);
    // With a margin of 100 on a screen 1280 wide, x is 100 on the left and 1180 on the right.
    return {edge == Edge::Left ? margin : graphics.screenWidth - margin, graphics.screenCentre.y};
}

void Staging::drawPointer(DialogueManager& dialogue, Edge edge) {
    drawSign(dialogue, edge, &DialogueManager::drawPointer);
}

void Staging::drawHand(DialogueManager& dialogue, Edge edge) {
    drawSign(dialogue, edge, &DialogueManager::drawPointingHand);
}
