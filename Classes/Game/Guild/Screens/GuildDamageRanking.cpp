/*
 * Draws the ranking by boss damage in two columns, one row a member. drawGuildDamageRanking walks
 * joinMembers in the order it finds them, so the list must be sorted by damage beforehand, and
 * hands each member's height and share of the boss's full HP to drawMember. That one layers the
 * background, the clipped bar, the texts and the rank number, in this order.
 */
#include "Classes/Game/Guild/Screens/GuildDamageRanking.h"

#include <string>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Records/GuildBossInfo.h"
#include "Classes/Game/Guild/Records/GuildMember.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "engine/text/PlainText.h"

using Battle::scaled;

namespace {

// The right column has the same frames once more.
enum RankingFrame { FRAME_BACK = 0, FRAME_FIRST_BAR = 1, FRAME_TEXTS = 6, FRAMES_A_COLUMN = 7 };
enum RankingObject {
    OBJECT_RANK = 0,
    OBJECT_NAME = 1,
    OBJECT_DAMAGE = 2,
    OBJECT_ONLINE = 3,
    OBJECT_FIGHTING = 4,
    OBJECT_OFFLINE = 5,
};

constexpr int columnLength = 15;
constexpr int barColours = 5;
constexpr int longestName = 8;  // letters

void showPresence(KSAnimationInfo& ani, int frame, const GuildMember& member) {
    // Offline wins over fighting, so a fighting flag left on a member who is offline doesn't show.
    const int shown = !member.online ? OBJECT_OFFLINE : member.fighting ? OBJECT_FIGHTING : OBJECT_ONLINE;
    for (const int object : {OBJECT_ONLINE, OBJECT_FIGHTING, OBJECT_OFFLINE}) {
        if (KSAniObjInfo* const mark = ani.objectAt(COMMON_ROW_DAMAGE_RANKING, frame, object))
            mark->visible = object == shown;
    }
}

void drawMember(KSAnimationInfo* ani, const GuildMember& member, int index, float share, float y) {
    KSGraphics& graphics = *KSGraphics::Instance();
    // Indexes 0 to 14 go left, later ones right. The right column adds 7 to the frame numbers and
    // is placed from the screen's right edge.
    const bool right = index >= columnLength;
    const int column = right ? FRAMES_A_COLUMN : 0;
    const Vec2 place = {right ? graphics.screenWidth : 0, y};

    graphics.drawAniOneFrame(ani, place, COMMON_ROW_DAMAGE_RANKING, column + FRAME_BACK, nullptr);
    graphics.setGaugeClip(ani, COMMON_ROW_DAMAGE_RANKING, column + FRAME_FIRST_BAR, place, share);
    // The colour repeats every five rows: index 17 draws frame 7 + 1 + 17 % 5 = 10. The clip above
    // is set with the first bar's frame whatever the colour.
    graphics.drawAniOneFrame(ani, place, COMMON_ROW_DAMAGE_RANKING,
                             column + FRAME_FIRST_BAR + index % barColours, nullptr);
    // Ends the bar's clip, which would otherwise cut the texts too.
    graphics.reSetClip();

    const int texts = column + FRAME_TEXTS;
    // All rows share one ani, so the strings and marks are set anew for each member before the
    // frame is drawn.
    graphics.setObjStr(ani, COMMON_ROW_DAMAGE_RANKING, texts, OBJECT_NAME,
                       plainText(member.user->name, longestName));
    graphics.setObjStr(ani, COMMON_ROW_DAMAGE_RANKING, texts, OBJECT_DAMAGE,
                       std::to_string(member.bossDamage));
    showPresence(*ani, texts, member);
    graphics.drawAniOneFrame(ani, place, COMMON_ROW_DAMAGE_RANKING, texts, nullptr);

    const Vec2 rank = graphics.getObjPos(ani, COMMON_ROW_DAMAGE_RANKING, texts, OBJECT_RANK, &place);
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(0.9f * graphics.draw.size);
    graphics.drawNumber(rank.x, rank.y, index + 1, ALIGN_CENTER, ani, COMMON_ROW_DIGITS,
                        static_cast<int>(scaled(12)), static_cast<int>(scaled(50)));
}

}  // namespace

void drawGuildDamageRanking(const GuildBossInfo& boss, float top) {
    KSAnimationInfo* const ani = Battle::manager().mainAni;
    if (!ani) return;

    const float step = scaled(30) * KSGraphics::Instance()->draw.size;
    int index = 0;
    for (const GuildMember* const member : boss.joinMembers) {
        const float share =
            Battle::share(static_cast<float>(member->bossDamage), static_cast<float>(boss.maxHp));
        // The height starts again in the second column: index 17 sits 2 steps below the top, level
        // with index 2.
        drawMember(ani, *member, index, share, top + step * (index % columnLength));
        ++index;
    }
}
