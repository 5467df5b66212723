#pragma once

#include "platform/Geometry.h"

class DialogueManager;
class Player;

// What the scripts of the battle's tutorials share: they look for their units, and show the
// player where to press so that the hero walks there.
namespace Staging {

Player* findUnit(int id);  // the nearest to the viewer, null for none

enum class Edge { Left, Right };
Vec2 besideEdge(Edge edge);  // at half the screen's height
void drawPointer(DialogueManager& dialogue, Edge edge);
void drawHand(DialogueManager& dialogue, Edge edge);

}  // namespace Staging
