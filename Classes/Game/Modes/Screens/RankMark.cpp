/*
 * Draws a rank as one object of a single frame, either a medal or a number.
 */
#include "Classes/Game/Modes/Screens/RankMark.h"

#include "engine/drawing/KSGraphics.h"

namespace {

enum RankArt { ROW_LEAGUE = 2, FRAME_RANKS = 20, OBJECT_NUMBER = 3 };  // the medals come before it

}  // namespace

void drawRankMark(KSAnimationInfo* raidAni, Vec2 place, int rank) {
    KSGraphics& graphics = *KSGraphics::Instance();
    // Objects 0 to 2 are the medals, so rank 1 takes object 0 and rank 3 object 2. Rank 4, but
    // also 0, is written as a number.
    if (rank >= 1 && rank <= OBJECT_NUMBER)
        return graphics.drawAniOneObj(raidAni, place, ROW_LEAGUE, FRAME_RANKS, rank - 1, nullptr);
    graphics.drawAniOneObjInt(raidAni, place.x, place.y, ROW_LEAGUE, FRAME_RANKS, OBJECT_NUMBER, rank,
                              nullptr);
}
