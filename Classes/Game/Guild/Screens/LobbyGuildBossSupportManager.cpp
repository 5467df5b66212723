/*
 * Lets members pay towards the boss and ranks them by the points they have earned. init() copies
 * the two offers and lays out the list; after that, each frame draws the offers from the copies
 * but the gauge, counts and ranking from the guild's live records. A press on an offer sends a
 * request, and doNetSupportOk follows as its post action. When the boss's state turns to battle,
 * the player is told and led back.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildBossSupportManager.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/text/KSUtil.h"
#include "engine/text/PlainText.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_SHARE = 15, TEXT_SUPPORT_OVER = 861, TEXT_TITLE = 864, TEXT_POINTS = 866 };

// "guild"
enum SupportArt {
    ROW_BOSS_SUPPORT = 35,
    FRAME_BACKGROUND = 0,
    OBJECT_BOSS_NAME = 4,
    OBJECT_OWN_POINTS = 13,
    OBJECT_SUPPORTS_LEFT = 15,
    // The second offer has the next frame, since drawOffer adds the index to this one.
    FRAME_FIRST_OFFER = 1,
    OBJECT_OFFER_POINTS = 1,
    OBJECT_OFFER_MONEY = 2,
    OBJECT_OFFER_PRICE = 3,
    FRAME_GAUGE = 3,
    OBJECT_GAUGE_TEXT = 3,  // those before it are the bar

    // The ranking, and a member in it.
    FRAME_LIST = 4,
    FRAME_LINE = 5,
    OBJECT_FIRST_MONEY = 7,
    OBJECT_SECOND_MONEY = 11,
    FRAME_MEMBER = 6,
    OBJECT_ROLE = 1,
    OBJECT_NAME = 2,
    OBJECT_LEADER = 3,
    OBJECT_SHARE = 4,
    // One count for each of the two offers, at 5 and 6. The points follow directly at 7, so a
    // third offer would write over them.
    OBJECT_FIRST_COUNT = 5,
    OBJECT_POINTS = 7,

    // An object for each GuildMember::Support.
    FRAME_MONEY = 7,
    FRAME_SMALL_MONEY = 8,
};

constexpr int guideQuestSupport = 25;
constexpr int longestMemberName = 8;
constexpr float leaderSize = 0.6f;

// In units of the art.
constexpr float listInset = 10;
constexpr float lineGap = 5;
constexpr float lineShift = -7;
constexpr float rankShift = 20;
constexpr float digitWidth = 13;

// The result serves twice: as the index into a member's supportCounts and as the object of the
// money frames. Any code not named here counts as gold.
GuildMember::Support kindOf(const GuildBossInfo::Offer& offer) {
    switch (offer.code) {
        case ITEM_JEWEL: return GuildMember::SUPPORT_JEWEL;
        case ITEM_MATERIAL1: return GuildMember::SUPPORT_MATERIAL1;
        case ITEM_MATERIAL2: return GuildMember::SUPPORT_MATERIAL2;
        default: return GuildMember::SUPPORT_GOLD;
    }
}

}  // namespace

LobbyGuildBossSupportManager::LobbyGuildBossSupportManager() : GuildTaskScreen(ROW_BOSS_SUPPORT) {}

void LobbyGuildBossSupportManager::init() {
    subState = IDLE;
    // Without a boss the offers stay as they were, and drawMain still draws them.
    if (guild.boss) offers = {guild.boss->jewelOffer, guild.boss->otherOffer};
    setScroll();
}

void LobbyGuildBossSupportManager::drawMain(bool active) {
    const Vec2 centre = graphics->screenCentre;
    const GuildBossInfo* const boss = guild.boss.get();
    active = startButtons(active);

    write(FRAME_BACKGROUND, OBJECT_SUPPORTS_LEFT, leftToday(supportsToday(), supportsADay));
    if (boss) write(FRAME_BACKGROUND, OBJECT_BOSS_NAME, bossTitle());
    draw(FRAME_BACKGROUND, centre);
    draw(FRAME_LIST, listAnchor());
    if (boss) drawGauge(*boss);
    // The offers need no boss, as they come from the copies; the name and the gauge are left out
    // without one.
    for (int i = 0; i < std::ssize(offers); ++i) drawOffer(i, active);
    if (guild.ownMember)
        drawPoints(guild.ownMember->supportPoints, placeOf(FRAME_BACKGROUND, OBJECT_OWN_POINTS, centre));
    drawRanking(active);
    drawShadow();
    drawHeader(TEXT_TITLE);

    if (active && boss && boss->state == GUILD_BOSS_BATTLE) sendAway(TEXT_SUPPORT_OVER, TOLD_SUPPORT_OVER);
}

int LobbyGuildBossSupportManager::supportsToday() const {
    // A player without a record gets no support to give: the text reads "0/10" and both offers are
    // grey.
    return guild.ownMember ? guild.ownMember->supportsToday : supportsADay;
}

void LobbyGuildBossSupportManager::drawGauge(const GuildBossInfo& boss) {
    const Vec2 centre = graphics->screenCentre;
    // A negative goal has to become 0 before the cast, which would otherwise turn it into an
    // enormous unsigned number.
    const auto goal = static_cast<uint64_t>(std::max(boss.supportGoal, 0));
    // With a goal of 5000 and a value of 120000 the gauge is full and reads "5000/5000".
    const uint64_t gathered = std::min(boss.value, goal);  // once the goal is reached, the value is its HP

    graphics->setGaugeClip(mainAni, row, FRAME_GAUGE, centre,
                           Battle::share(static_cast<float>(gathered), static_cast<float>(goal)));
    for (int object = 0; object < OBJECT_GAUGE_TEXT; ++object) drawObject(FRAME_GAUGE, object, centre);
    // The text comes after the clip has ended, so that it shows in full however short the bar is.
    graphics->reSetClip();
    write(FRAME_GAUGE, OBJECT_GAUGE_TEXT, std::to_string(gathered) + "/" + std::to_string(goal));
    drawObject(FRAME_GAUGE, OBJECT_GAUGE_TEXT, centre);
}

void LobbyGuildBossSupportManager::drawOffer(int index, bool active) {
    const Vec2 centre = graphics->screenCentre;
    const GuildBossInfo::Offer& offer = offers[index];
    const int frame = FRAME_FIRST_OFFER + index;

    write(frame, OBJECT_OFFER_POINTS,
          "+" + std::to_string(offer.points) + " " + graphics->getStrData(TEXT_POINTS));
    write(frame, OBJECT_OFFER_PRICE, KSUtil::addComma(std::to_string(offer.amount)));
    if (supportsToday() >= supportsADay) {
        drawGrey(frame, centre);
    } else {
        // The action holds its own copy of the offer, since the reference ends with this method
        // and the press may come later.
        drawKey(frame, centre, active, [this, offer](int) { doButtonSupport(offer); });
    }
    // Drawn after the key, so that the picture of the money lies on top of it.
    drawObject(FRAME_MONEY, kindOf(offer), placeOf(frame, OBJECT_OFFER_MONEY, centre));
}

void LobbyGuildBossSupportManager::drawPoints(int points, Vec2 pos) {
    graphics->drawNumber(pos.x, pos.y, points, ALIGN_CENTER, Battle::manager().mainAni, COMMON_ROW_DIGITS,
                         static_cast<int>(scaled(digitWidth)), 0);
}

void LobbyGuildBossSupportManager::doButtonSupport(const GuildBossInfo::Offer& offer) {
    NetworkManager* const network = NetworkManager::Instance();
    if (network->isRequestOut()) return;

    // Only the choice between jewels and the other offer is sent, not the price or the points
    // shown.
    network->SendGuildBossSupportRequest(offer.code == ITEM_JEWEL);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildBossSupportManager::doNetSupportOk));
}

// Points and counts come with a notice, as those of the other members.
void LobbyGuildBossSupportManager::doNetSupportOk() {
    // Raised without waiting for that notice, so the tenth support turns both offers grey in the
    // next frame.
    if (guild.ownMember) ++guild.ownMember->supportsToday;
    account->doGuideQuestComplete(guideQuestSupport);
}

// ---- The members by their points ----

Vec2 LobbyGuildBossSupportManager::listAnchor() const {
    // The middle of the right edge. Both the list's frame and its window start from here, which
    // keeps them together on any screen width.
    return {graphics->screenWidth, graphics->screenCentre.y};
}

void LobbyGuildBossSupportManager::setScroll() {
    Rect window = areaOf(FRAME_LIST, listAnchor());
    window.y += scaled(listInset);
    // Twice the inset, because the top has already moved down by one: at a scale of 1, a frame 500
    // high leaves a window of 480 that begins 10 below its edge.
    window.height -= 2 * scaled(listInset);
    graphics->setScroll(scroll, window, static_cast<int>(guild.members.size()), areaOf(FRAME_LINE).height,
                        lineGap);
}

void LobbyGuildBossSupportManager::drawRanking(bool active) {
    // Built anew in each frame, as a notice may delete the members these pointers lead to.
    std::vector<const GuildMember*> ranking;
    for (const auto& member : guild.members) ranking.push_back(member.get());
    // Highest first. The sort is stable, so members with equal points keep the guild's order and
    // don't change places from frame to frame.
    std::ranges::stable_sort(ranking, std::ranges::greater(), &GuildMember::supportPoints);

    // The row number is used as an index into the ranking, so both must have the same length. When
    // a member joins or leaves, the list is laid out again before it is drawn.
    if (scroll.itemCount != std::ssize(ranking)) setScroll();
    RowList::draw(scroll, scroll.clip, active, [&](int rank, Vec2 middle) {
        drawMemberSupportInfo(*ranking[rank], rank, {middle.x + scaled(lineShift), middle.y});
    });
}

void LobbyGuildBossSupportManager::drawMemberSupportInfo(const GuildMember& member, int rank, Vec2 pos) {
    const int goal = guild.boss ? guild.boss->supportGoal : 0;
    // Widened before the multiplication, since 30 million points times 100 no longer fit an int.
    // The result is rounded down, 1 of 3 giving 33%, and is 0 without a boss or a goal.
    const int64_t percent = goal > 0 ? int64_t{member.supportPoints} * 100 / goal : 0;

    draw(FRAME_LINE, pos);
    // All rows share one frame, so its texts must be written again for each member before that
    // frame is drawn below.
    write(FRAME_MEMBER, OBJECT_NAME, plainText(member.user->name, longestMemberName));
    write(FRAME_MEMBER, OBJECT_SHARE, std::to_string(percent) + "% " + graphics->getStrData(TEXT_SHARE));
    drawPoints(member.supportPoints, placeOf(FRAME_MEMBER, OBJECT_POINTS, pos));
    for (int i = 0; i < std::ssize(offers); ++i) {
        const GuildMember::Support kind = kindOf(offers[i]);
        write(FRAME_MEMBER, OBJECT_FIRST_COUNT + i, std::to_string(member.supportCounts[kind]));
        drawObject(FRAME_SMALL_MONEY, kind,
                   placeOf(FRAME_LINE, i == 0 ? OBJECT_FIRST_MONEY : OBJECT_SECOND_MONEY, pos));
    }
    draw(FRAME_MEMBER, pos);

    // The mark counts from 1, the rows from 0.
    drawGuildRankMark(mainAni, {pos.x + scaled(rankShift), pos.y}, rank + 1);
    lobby->drawPlayerIcon(placeOf(FRAME_MEMBER, OBJECT_LEADER, pos), member.user->member(0), leaderSize, true,
                          false, false);
    graphics->drawAniOneObj(mainAni, placeOf(FRAME_MEMBER, OBJECT_ROLE, pos), ROW_ROLES, FRAME_ROLE_BADGES,
                            member.role, nullptr);
}
