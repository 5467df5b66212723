/*
 * Lays out and draws upright lists through the shared KSGraphics. A screen calls layOut first,
 * which prepares the SCROLL whose window, row size and row count draw then reads. In each frame
 * draw asks where the rows stand and calls back for those in sight, so the caller decides what a
 * row looks like.
 */
#include "Classes/Game/Guild/Screens/GuildScroll.h"

#include <cmath>

#include "engine/drawing/KSGraphics.h"

void GuildScroll::layOut(SCROLL& list, const Rect& window, int rows, float rowHeight, float gap,
                         Place place) {
    KSGraphics& graphics = *KSGraphics::Instance();
    graphics.setScroll(list, window, rows, rowHeight * graphics.aniScale, gap);
    if (place == SECOND_LIST) return graphics.setScrollRect2(window.x, window.y, window.width, window.height);
    graphics.setScrollRect(window.x, window.y, window.width, window.height);
}

void GuildScroll::draw(SCROLL& list, bool active, const std::function<void(int row, Vec2 centre)>& drawRow,
                       Place place) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const Rect& window = list.clip;
    const Vec2 middle{window.x + window.width / 2, window.y + window.height / 2};
    // From this distance on a row lies wholly outside: with a window of 400 and rows of 100 it is
    // 250, so a row 240 from the middle still shows its last 10.
    const float reach = (window.height + static_cast<float>(list.itemSize)) / 2;

    graphics.setClip(window.x, window.y, window.width, window.height, false);
    graphics.getScrollPos(list, active, place == SECOND_LIST);
    for (int row = 0; row < list.itemCount; ++row) {
        const auto y = static_cast<float>(graphics.getScrollMenuPos(list, row));
        if (std::abs(y - middle.y) < reach) drawRow(row, {middle.x, y});
    }
    graphics.reSetClip();
}

void GuildScroll::drawRank(KSAnimationInfo* guildAni, int rank, Vec2 pos) {
    constexpr int rowMemberList = 33;
    constexpr int frameRanks = 13;
    constexpr int medals = 3;  // the object after them takes the number

    KSGraphics& graphics = *KSGraphics::Instance();
    if (rank < medals) return graphics.drawAniOneObj(guildAni, pos, rowMemberList, frameRanks, rank, nullptr);
    // Ranks count from 0, so rank 3 is the first one written, as 4.
    graphics.drawAniOneObjInt(guildAni, pos.x, pos.y, rowMemberList, frameRanks, medals, rank + 1, nullptr);
}
