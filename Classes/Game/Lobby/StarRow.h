#pragma once

#include <span>

#include "engine/ui/KSUICanvas.h"

// The stars of a unit that has just come or evolved, in the middle of a line. They light
// one by one as the canvas's timer runs, each on a ticker of its own; more than there are
// tickers aren't shown.
void drawStarRow(KSUICanvas& canvas, float y, int evolution, std::span<KSTicker> tickers);
