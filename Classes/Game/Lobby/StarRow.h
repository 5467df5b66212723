#pragma once

#include <span>

#include "engine/ui/KSUICanvas.h"

// The stars of a unit that has just come or evolved, near the bottom of the screen. They light
// one by one as the canvas's timer runs, each on a ticker of its own; more than there are
// tickers aren't shown.
void drawStarRow(KSUICanvas& canvas, int evolution, std::span<KSTicker> tickers);
