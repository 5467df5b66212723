/*
 * Lays out a centred line of empty stars and draws a lit one over each as canvas.stateTimer passes
 * its time.
 */
#include "Classes/Game/Lobby/StarRow.h"

#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr float starWidth = 34;  // x aniScale
constexpr float secondsBetweenStars = 0.5f;

}  // namespace

void drawStarRow(KSUICanvas& canvas, float y, int evolution, std::span<KSTicker> tickers) {
    KSGraphics& graphics = *canvas.graphics;
    KSAnimationInfo* const ani = GameManager::Instance()->mainAni;
    const int stars = std::min(evolution + 1, static_cast<int>(tickers.size()));
    const float width = starWidth * graphics.aniScale;
    // The line is centred by the stars' middles: three of them start one width left of the centre.
    Vec2 pos{graphics.screenCentre.x - (stars - 1) * width / 2, y};
    for (int star = 0; star < stars; ++star, pos.x += width) {
        graphics.drawAniOneFrame(ani, pos, COMMON_ROW_EMPTY_STAR, 0, nullptr);
        // Star 0 lights as soon as the timer leaves 0, star 2 after one second.
        if (canvas.stateTimer > star * secondsBetweenStars)
            canvas.drawAni(ani, pos, COMMON_ROW_STAR, &tickers[star]);
    }
}
