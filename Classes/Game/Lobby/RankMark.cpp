/*
 * Draws a rank in a list row: the two entry points pick the row and frame that suit their own
 * animation file and leave the rest to drawMark.
 */
#include "Classes/Game/Lobby/RankMark.h"

#include "engine/drawing/KSGraphics.h"

namespace {

enum RaidArt { ROW_LEAGUE = 2, FRAME_RANKS = 20 };
enum GuildArt { ROW_MEMBERS = 33, FRAME_MEMBER_RANKS = 13 };

void drawMark(KSAnimationInfo* ani, int row, int frame, Vec2 place, int rank) {
    constexpr int medals = 3;  // the object after them takes the number
    KSGraphics& graphics = *KSGraphics::Instance();
    // Objects count from 0, so rank 1 takes object 0. Rank 4, like a rank of 0 or less, is drawn
    // as a number.
    if (rank >= 1 && rank <= medals) return graphics.drawAniOneObj(ani, place, row, frame, rank - 1, nullptr);
    graphics.drawAniOneObjInt(ani, place.x, place.y, row, frame, medals, rank, nullptr);
}

}  // namespace

void drawRankMark(KSAnimationInfo* raidAni, Vec2 place, int rank) {
    drawMark(raidAni, ROW_LEAGUE, FRAME_RANKS, place, rank);
}

void drawGuildRankMark(KSAnimationInfo* guildAni, Vec2 place, int rank) {
    drawMark(guildAni, ROW_MEMBERS, FRAME_MEMBER_RANKS, place, rank);
}
