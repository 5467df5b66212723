/*
 * Sizes, fills and draws the account page as one tall scroll item. setScrollAccountInfo measures
 * the page art and sets up the scroll, which drawAccountInfo and drawAccountScrollBar then read,
 * so it has to run first. drawAccountInfo takes the scroll position, has setAccountTexts write the
 * player's data into the objects of the art, draws the page and then lays the guild emblem, the
 * leader, the scroll bar and the close key over it.
 */
#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Home/LobbyOption.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/text/AppText.h"
#include "engine/text/PlainText.h"
#include "engine/text/TextFormat.h"

// The page about the account: who the player is and what he has achieved. It scrolls as a whole.

namespace {

// "manage".
enum AccountArt {
    ROW_ACCOUNT = 30,
    FRAME_PAGE = 0,
    OBJECT_EMBLEM = 1,
    OBJECT_GUILD = 2,
    OBJECT_LEADER = 4,
    OBJECT_NICKNAME = 5,
    OBJECT_LEVEL = 8,
    OBJECT_EXPERIENCE = 9,
    OBJECT_UNITS = 12,
    OBJECT_STAGE = 14,
    OBJECT_INFINITY = 16,
    // The eight counters take objects 18, 20 and so on up to 32.
    OBJECT_FIRST_COUNTER = 18,  // then every second one
    FRAME_CLOSE = 1,
    FRAME_SCROLL_BAR = 2,
    OBJECT_TRACK = 0,
    OBJECT_THUMB = 1,
};

// The order is that of the objects in the art: the third entry, at index 2, is written to object
// 18 + 2 * 2 = 22.
constexpr std::array counters = {HISTORY_NORMAL_CLEARED, HISTORY_ELITE_CLEARED, HISTORY_BOSS_DUNGEONS,
                                 HISTORY_CAMP_BATTLES,   HISTORY_WORLD_BOSSES,  HISTORY_HERO_BATTLES,
                                 HISTORY_NORMAL_ZOMBIES, HISTORY_ELITE_ZOMBIES};

constexpr int textStage = 847;
constexpr float leaderSize = 1.2f;

// x aniScale.
constexpr float pageTop = 50;  // and as much stays free below
constexpr float pageGap = 5;

// The first stage still to be won in the last chapter that has one. Both from 1, or 0 for none.
std::pair<int, int> furthestOpenStage(UserDataManager& account) {
    // Chapters run from the last down, but the stages within one from the first up. If the chapter
    // at index 2 has its stages at 1 and 3 open, the result is {3, 2}, whatever is open in earlier
    // chapters.
    for (int chapter = UserDataManager::chapters - 1; chapter >= 0; --chapter) {
        for (int stage = 0; stage < ChapterInfo::maxStages; ++stage) {
            if (account.normalChapters[chapter].getSubChapter(stage)->get(STAGE_STATE) == STAGE_OPEN)
                return {chapter + 1, stage + 1};
        }
    }
    return {0, 0};
}

// A unit counts only if it is of KIND_UNIT and owned; entries of other kinds in the same list are
// passed over.
auto countArmyUnits(const UserDataManager& account) {
    return std::ranges::count_if(account.units, [](const auto& unit) {
        return unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_OWNED) != 0;
    });
}

}  // namespace

void LobbyOption::setScrollAccountInfo() {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(graphics->panelScale());
    const float top = pageTop * graphics->aniScale;
    // The whole page is the single row, as high as its frame. With a screen 1000 high and an
    // aniScale of 1, the area starts at 50 and is 900 high.
    graphics->setScroll(scroll, {.y = top, .height = graphics->screenHeight - 2 * top}, 1,
                        graphics->getAreaH(mainAni, ROW_ACCOUNT, FRAME_PAGE, 0), pageGap);
    graphics->setScrollRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    // The shown position is put on the target at once, so the page opens in place with no distance
    // left to glide.
    scroll.displayed = scroll.target;
}

void LobbyOption::drawAccountInfo() {
    // isActive() is false while a popup lies over the window, and the scroll is told so.
    graphics->getScrollPos(scroll, isActive());
    const Vec2 pos{graphics->screenCentre.x, static_cast<float>(graphics->getScrollMenuPos(scroll, 0))};
    // Places are worked out from this frame's scrolled position, so the emblem and the leader
    // travel with the page.
    const auto placeOf = [&](int object) {
        return graphics->getObjPos(mainAni, ROW_ACCOUNT, FRAME_PAGE, object, &pos);
    };
    setAccountTexts();
    graphics->drawAniOneFrame(mainAni, pos, ROW_ACCOUNT, FRAME_PAGE, nullptr);
    // A guild id of 0 means no guild: the emblem is left out here, and the name in
    // setAccountTexts.
    if (account->guild.id != 0) {
        const KSDrawGuard guard(*graphics);
        LobbyGuildManager::drawCampIcon(placeOf(OBJECT_EMBLEM), account->guild, 1);
    }
    // The deck can be without a leader, and the page then shows no icon.
    if (PlayerInfo* const leader = account->stageDeck.getLeader()) {
        const KSDrawGuard guard(*graphics);
        LobbyManager::Instance()->drawPlayerIcon(placeOf(OBJECT_LEADER), leader, leaderSize, true, false,
                                                 false);
    }
    // Neither of these two takes the scrolled position, so they stay put while the page moves
    // beneath them.
    drawAccountScrollBar();
    drawKey(ROW_ACCOUNT, FRAME_CLOSE, &LobbyOption::doButtonHide, true);
}

void LobbyOption::setAccountTexts() {
    const auto write = [this](int object, const std::string& text) {
        graphics->setObjStr(mainAni, ROW_ACCOUNT, FRAME_PAGE, object, text);
    };
    const int level = account->get(ACCOUNT_LEVEL);
    // Both are 0 when no stage is open, and the text is then formatted with these zeros.
    const auto [chapter, stage] = furthestOpenStage(*account);

    if (account->guild.id != 0)
        write(OBJECT_GUILD, plainText(account->guild.name, LobbyGuildManager::longestName));
    write(OBJECT_NICKNAME, account->nickname);
    write(OBJECT_LEVEL, "Lv." + std::to_string(level));
    write(OBJECT_EXPERIENCE, app::Format("EXP : %d/%d", account->get(ACCOUNT_EXP), account->getExp(level)));
    write(OBJECT_UNITS, std::to_string(countArmyUnits(*account)));
    write(OBJECT_STAGE, formatText(graphics->getStrData(textStage), {chapter, stage}));
    // levelIndex counts from 0, the display from 1.
    write(OBJECT_INFINITY, std::to_string(account->infinity.levelIndex + 1));
    for (int row = 0; row < std::ssize(counters); ++row)
        write(OBJECT_FIRST_COUNTER + 2 * row, std::to_string(account->histories[counters[row]]));
}

// Turns the scrolled distance into a share from 0 to 1 and moves the thumb down by that share of
// the track's height. With an itemSize of 1500 and a centre at 400 the way is 1100, so a page
// moved by 550 puts the thumb halfway.
void LobbyOption::drawAccountScrollBar() {
    const Vec2 centre = graphics->screenCentre;
    const float way = static_cast<float>(scroll.itemSize) - centre.y;
    const float moved = static_cast<float>(scroll.start) - scroll.displayed;
    // The clamp holds the thumb on its track when the page is pulled past an end. A way of 0 or
    // less would spoil the division, so the thumb then stays at the top.
    const float share = way > 0 ? std::clamp(moved / way, 0.0f, 1.0f) : 0;
    const float track = graphics->getAreaH(mainAni, ROW_ACCOUNT, FRAME_SCROLL_BAR, 0);
    graphics->drawAniOneObj(mainAni, centre, ROW_ACCOUNT, FRAME_SCROLL_BAR, OBJECT_TRACK, nullptr);
    graphics->drawAniOneObj(mainAni, centre + Vec2{0, share * track}, ROW_ACCOUNT, FRAME_SCROLL_BAR,
                            OBJECT_THUMB, nullptr);
}
