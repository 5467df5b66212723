/*
 * Draws the guild's map and moves it so that it keeps covering the screen. initMap() sets the
 * starting view and the drawing order of the plots; drawMap() then runs in each frame, easing the
 * zoom, moving the map, and drawing ground, boss and members around mapPos at the current zoom,
 * with the clouds on top. Because everything but the clouds is placed from mapPos, moveMap() has
 * to come before any drawing. Taps on a building or the boss lead to methods of the same class.
 */
#include <algorithm>
#include <numeric>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossSupportManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "engine/drawing/KSGraphics.h"

// The map with the boss's building and those of the members.

namespace {

enum Text { TEXT_GATHERING_SUPPORT = 866 };

enum MapArt {
    ROW_MAP = 29,
    FRAME_GROUND = 0,
    FRAME_PLOTS = 1,

    FRAME_BASE_AREA = 0,  // of ROW_BASES, for all of them
    ROW_NAMEPLATES = 39,  // by role
    OBJECT_LEADER = 1,

    ROW_BOSS = 46,
    FRAME_LAIR = 0,
    FRAME_GAUGE = 1,
    FRAME_BATTLE = 2,
    FRAME_BOSS_TEXTS = 3,
    FRAME_SUPPORT = 4,
    OBJECT_BOSS_NAME = 0,
    OBJECT_PERCENT = 1,
};

enum WorldMapArt { ROW_CLOUDS = 9, ROW_CLOUDS_PARTING = 10 };

constexpr float firstZoom = 0.9f;
// Parts of the way, a second.
constexpr float zoomSpeed = 2;
constexpr float moveSpeed = 3.6f;

constexpr float otherNameplateSize = 0.7f;
constexpr float leaderSize = 0.53f;

constexpr int levelsOfBase = 10;  // until it looks bigger

// Each role has some bases, and a member's id tells which is his.
struct Bases {
    int firstFrame;
    // Never 0, since the member's id is divided by it.
    int frames;
};
// Indexed by role, with ranges that adjoin: frames 0 to 4, 5 to 7, 8 to 10, 11 and 12, and 13. A
// new role needs its own entry here, or its members get no building.
constexpr std::array<Bases, 5> basesOfRoles{{{0, 5}, {5, 3}, {8, 3}, {11, 2}, {13, 1}}};

// Guards the lookup in basesOfRoles against a role outside the table.
bool hasBase(const GuildMember& member) { return member.role >= 0 && member.role < std::ssize(basesOfRoles); }

// Along one axis, where the map reaches from its origin + start over this length.
void coverScreen(float& origin, float& target, float start, float length, float screenLength) {
    // With a start of -1000, a length of 2000 and a screen of 1280, an origin of 200 would leave
    // 80 free at the far end and becomes 280. The target moves too, or easing would pull the map
    // back out.
    if (origin + start + length < screenLength) origin = target = screenLength - start - length;
    // Comes second, so it wins if the map is shorter than the screen: the near edge is then flush.
    // In the example above, an origin of 1100 becomes 1000.
    if (origin + start > 0) origin = target = -start;
}

}  // namespace

void LobbyGuildMain::initMap() {
    zoom = firstZoom;
    mapPos = mapTarget = graphics->screenCentre;
    introDone = false;
    introTicker.reset(1);

    // Sorted by height on the screen, so that lower plots are drawn later and overlap those behind
    // them.
    std::iota(plotOrder.begin(), plotOrder.end(), 0);
    std::ranges::stable_sort(
        plotOrder, {}, [this](int plot) { return graphics->getObjY(guildAni, ROW_MAP, FRAME_PLOTS, plot); });
}

void LobbyGuildMain::drawMap(bool active) {
    Battle::ease(zoom, 1, zoomSpeed);
    {
        // The guard's block ends before the clouds, which are therefore drawn without the map's
        // zoom.
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(zoom);
        // Needs the zoom already set, as the ground is measured at the current size.
        moveMap();
        graphics->drawAniOneFrame(guildAni, mapPos, ROW_MAP, FRAME_GROUND, &tickers[0]);
        drawBoss(active);
        drawAllMemberBuildings(active);
    }
    drawClouds();
}

void LobbyGuildMain::moveMap() {
    // Placed at the origin, the area gives the map's edges relative to mapPos, which is what
    // coverScreen() expects.
    const Rect map = graphics->placedArea(guildAni, ROW_MAP, FRAME_GROUND, {0, 0});
    Battle::ease(mapPos.x, mapTarget.x, moveSpeed);
    Battle::ease(mapPos.y, mapTarget.y, moveSpeed);
    // After the easing, so that no frame shows a gap beyond the map's edge.
    coverScreen(mapPos.x, mapTarget.x, map.x, map.width, graphics->screenWidth);
    coverScreen(mapPos.y, mapTarget.y, map.y, map.height, graphics->screenHeight);
}

void LobbyGuildMain::drawClouds() {
    // The parting clouds play until they report their end; then the ticker is reset for the row of
    // clouds that stays.
    const bool ended =
        graphics->drawAniCenter(worldMapAni, introDone ? ROW_CLOUDS : ROW_CLOUDS_PARTING, &introTicker);
    if (introDone || !ended) return;
    introDone = true;
    introTicker.reset(-1);
}

// ---- The boss ----

void LobbyGuildMain::drawBoss(bool active) {
    graphics->drawAniOneFrame(guildAni, mapPos, ROW_BOSS, FRAME_LAIR, nullptr);
    // The lair stands there even without a boss. ownMember is needed below for the support badge.
    if (!guild.boss || !guild.ownMember) return;

    const auto drawButton = [&](int frame, void (LobbyGuildMain::*press)(), bool badge) {
        graphics->drawButton(
            guildAni, ROW_BOSS, frame, frame, mapPos, [this, press](int) { (this->*press)(); }, active,
            nullptr, badge);
    };
    // Both states fill the same gauge from the boss's value, but measure it against his full
    // health in battle and against the goal while support is gathered. In any other state only the
    // lair shows.
    if (guild.boss->state == GUILD_BOSS_BATTLE) {
        drawButton(FRAME_BATTLE, &LobbyGuildMain::doButtonBossBattle, bossBadge);
        drawBossGauge(static_cast<double>(guild.boss->maxHp), "");
    } else if (guild.boss->state == GUILD_BOSS_SUPPORT) {
        drawButton(FRAME_SUPPORT, &LobbyGuildMain::doButtonBossSupport,
                   guild.ownMember->supportsToday < LobbyGuildBossSupportManager::supportsADay);
        drawBossGauge(guild.boss->supportGoal, graphics->getStrData(TEXT_GATHERING_SUPPORT));
    }
}

void LobbyGuildMain::drawBossGauge(double whole, const std::string& remark) {
    const GuildBossInfo& boss = *guild.boss;
    // A value of 450 out of 1800 gives 25, thus a quarter of the gauge and "25%". A whole of 0
    // gives 0 instead of a division by zero, and anything beyond the whole stays at 100.
    const double percent = whole > 0 ? std::min(static_cast<double>(boss.value) * 100 / whole, 100.0) : 0;
    graphics->setGaugeClip(guildAni, ROW_BOSS, FRAME_GAUGE, mapPos, static_cast<float>(percent / 100));
    graphics->drawAniOneFrame(guildAni, mapPos, ROW_BOSS, FRAME_GAUGE, nullptr);
    graphics->reSetClip();

    graphics->setObjStr(guildAni, ROW_BOSS, FRAME_BOSS_TEXTS, OBJECT_BOSS_NAME,
                        "Lv." + std::to_string(boss.level) + " " + boss.name + " " + remark);
    // The cast cuts off the fraction, so 99.9 reads "99%" and "100%" appears only when the gauge
    // is full.
    graphics->setObjStr(guildAni, ROW_BOSS, FRAME_BOSS_TEXTS, OBJECT_PERCENT,
                        std::to_string(static_cast<int>(percent)) + "%");
    graphics->drawAniOneFrame(guildAni, mapPos, ROW_BOSS, FRAME_BOSS_TEXTS, nullptr);
}

// ---- The members ----

// A plot has the number of its member in the guild's list.
void LobbyGuildMain::drawAllMemberBuildings(bool active) {
    for (const int plot : plotOrder) {
        // Skips instead of stopping, because plotOrder goes by height and not by number. With 5
        // members and the order 4, 7, 0, plot 7 stays empty but plot 0 must still be drawn.
        if (plot >= std::ssize(guild.members)) continue;
        graphics->drawAniOneObj(guildAni, mapPos, ROW_MAP, FRAME_PLOTS, plot, nullptr);
        drawMemberBuilding(*guild.members[plot],
                           graphics->getObjPos(guildAni, ROW_MAP, FRAME_PLOTS, plot, &mapPos), active);
    }
}

void LobbyGuildMain::drawMemberBuilding(const GuildMember& member, Vec2 position, bool active) {
    if (!hasBase(member)) return;

    drawMemberBuildingIcon(member, position, zoom);
    drawrBuildingInfo(member, position);
    // The picture itself takes no taps; one invisible area, the same for all bases, lies over it.
    // The action keeps the id, as the member may be gone when it runs.
    graphics->drawEmptyButton(
        guildAni, ROW_BASES, FRAME_BASE_AREA, position,
        [this, userId = member.user->userId](int) { doButtonShowBuildingInfo(userId); }, active);
}

void LobbyGuildMain::drawMemberBuildingIcon(const GuildMember& member, Vec2 position, float scale) {
    if (!hasBase(member) || !guildAni) return;

    const Bases& bases = basesOfRoles[member.role];
    // The same id always gives the same building within a role: for role 1, id 17 leaves 2 when
    // divided by 3, so frame 7.
    const int frame = bases.firstFrame + static_cast<int>(member.user->userId % bases.frames);
    const FRAMEINFO* const sizes = guildAni->frameAt(ROW_BASES, frame);
    if (!sizes) return;

    // The objects of the frame are the building's sizes. Level 37 asks for size 3, but if there
    // are only three sizes, it gets the last, 2.
    const int size = std::min(member.user->level / levelsOfBase, static_cast<int>(sizes->objects.size()) - 1);
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(scale);
    graphics->drawAniOneObj(guildAni, position, ROW_BASES, frame, size, nullptr);
}

void LobbyGuildMain::drawrBuildingInfo(const GuildMember& member, Vec2 position) {
    const KSDrawGuard guard(*graphics);
    // The player's own nameplate is drawn larger than the others, so that he finds himself.
    graphics->setAniSize(&member == guild.ownMember ? zoom : zoom * otherNameplateSize);
    if (!guild.isOnline(&member)) graphics->setAniShader(AniShader::Gray);
    // The role serves directly as the frame, which relies on drawMemberBuilding() having turned
    // away roles outside the table.
    graphics->drawAniOneFrame(guildAni, position, ROW_NAMEPLATES, member.role, nullptr);
    drawLeader(*member.user,
               graphics->getObjPos(guildAni, ROW_NAMEPLATES, member.role, OBJECT_LEADER, &position),
               leaderSize);
}
