/*
 * Shows the guild's dungeons on a map that is dragged sideways, and a panel for the one selected.
 * The sub-state decides which of the two is drawn: a dungeon's key leads from MAP to PANEL, and
 * the back button from PANEL to MAP before it leaves the screen. Drags only move mapTarget;
 * moveMap brings mapPos after it in each frame, and every layer takes its place from mapPos.
 * init() must come first, as it fetches the record and sets the measures of the map.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

using Art = ModeLobby::Art;

constexpr int textTitle = 28;

constexpr int rowDungeons = 6;             // of "guild"
constexpr Art background{rowDungeons, 0};  // a tile, as wide as its area
constexpr Art foreground{rowDungeons, 1};
constexpr Art participants{rowDungeons, 2};

// One dungeon on the map.
constexpr Art tank{rowDungeons, 3};
constexpr Art tankGauge{rowDungeons, 4};
constexpr Art clearedMark{rowDungeons, 5};
constexpr Art glass{rowDungeons, 6};
constexpr Art nameKey{rowDungeons, 7};
// Equal values don't clash, because the objects belong to different frames: the monster to the
// tank, slot and bar to the gauge, the name to its key.
enum MapObject { OBJECT_TANK_MONSTER = 0, OBJECT_GAUGE_SLOT = 0, OBJECT_GAUGE_BAR = 1, OBJECT_NAME = 1 };

// Its panel.
constexpr Art panel{rowDungeons, 11};
constexpr Art progressSlot{rowDungeons, 12};
constexpr Art progressBar{rowDungeons, 13};
constexpr Art rewardKey{rowDungeons, 14};
constexpr Art deckKey{rowDungeons, 15};
constexpr Art startKey{rowDungeons, 16};
constexpr Art rewardBoard{rowDungeons, 17};
enum PanelObject { OBJECT_LEADER = 1, OBJECT_PANEL_MONSTER = 7, OBJECT_POWER = 17 };
// The first three are shown at icons 2 to 4 with counts 8 to 10; the reward for the first time has
// a pair of its own at 13 and 15.
enum RewardObject { REWARD_ICONS = 2, REWARD_COUNTS = 8, FIRST_REWARD_ICON = 13, FIRST_REWARD_COUNT = 15 };
enum EditorPower { EDITOR_FRAME = 2, EDITOR_OBJECT = 17 };

constexpr float dungeonSpacing = 450;  // in units of the art
constexpr float dragFactor = 4;
constexpr float mapSpeed = 1.2f;  // parts of the way, a second

// The nearer a layer, the further it moves.
constexpr float backgroundParallax = 1;
constexpr float dungeonParallax = 1.1f;
constexpr float foregroundParallax = 1.2f;

constexpr float monsterSize = 1.3f;
constexpr float leaderSize = 1.1f;
constexpr float rewardSize = 0.75f;
constexpr int shownRewards = 3;

}  // namespace

void LobbyGuildDungeonManager::init() {
    record = &account->guildDungeon;
    mainAni = graphics->findAnimation("guild");
    monsterAni = graphics->findAnimation("laboratory");
    setState(0);
    resetFade(FADE_UNDIM, 0);

    spacing = scaled(dungeonSpacing);
    // One spacing more than there are dungeons leaves a full spacing free at both ends. At a scale
    // of 1, three dungeons make a map 1800 wide from -900 to 900, with the dungeons at -450, 0 and
    // 450.
    mapWidth = spacing * static_cast<float>(record->dungeons.size() + 1);
    mapStart = -mapWidth / 2;
    setMapPos(0);
}

// Any sub-state beyond PANEL still draws the screen, but with its keys inactive.
void LobbyGuildDungeonManager::paint() { drawMain(subState <= PANEL); }

void LobbyGuildDungeonManager::drawMain(bool active) {
    if (state == 0 && record) drawDungeonList(active);
}

void LobbyGuildDungeonManager::doButtonBack() {
    if (subState == MAP) return LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
    subState = MAP;
}

// ---- The map ----

void LobbyGuildDungeonManager::touchPressEvent(float x, float /*y*/, int touchId) {
    if (touchId == 0) touchAnchor = x;
}

void LobbyGuildDungeonManager::touchMoveEvent(float x, float /*y*/, int touchId) {
    if (touchId != 0) return;
    // The anchor follows the finger even while the map may not move. Otherwise the whole way
    // covered in the meantime would be added at once when it may again.
    const float way = x - std::exchange(touchAnchor, x);
    if (subState == MAP && LobbyManager::Instance()->isUncovered(lobbyState)) mapTarget += way * dragFactor;
}

void LobbyGuildDungeonManager::setMapPos(int dungeon) {
    // Sets the position and its target together, so the map stands there at once instead of
    // gliding. The place is reckoned for a layer that moves exactly with mapPos; moveMap still
    // applies the limits.
    mapPos = mapTarget = graphics->screenCentre.x - (mapStart + static_cast<float>(dungeon + 1) * spacing);
}

void LobbyGuildDungeonManager::moveMap() {
    // Covers a share of what is left, so the map slows down as it nears the target: at 60 frames a
    // second it is 2% a frame, or 20 of the first 1000.
    mapPos += (mapTarget - mapPos) * graphics->frameTime * mapSpeed;
    // At this position the map's right end meets the right edge of the screen; at -mapStart its
    // left end meets the left edge. The target is held back too, or the map would go on pressing
    // against its end and answer late to a drag the other way.
    const float leftmost = graphics->screenWidth - mapStart - mapWidth;
    if (mapPos < leftmost) mapPos = mapTarget = leftmost;
    if (mapPos > -mapStart) mapPos = mapTarget = -mapStart;
}

void LobbyGuildDungeonManager::drawDungeonList(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    moveMap();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    // With the panel open the dungeons aren't drawn, so their keys can't be pressed behind it.
    drawBG(active, subState == MAP);
    if (subState == PANEL) drawDungeonInfo(active);
    lobby->drawLobbyHeader(true, graphics->getStrData(textTitle));
    drawFade();
}

void LobbyGuildDungeonManager::drawBG(bool active, bool showDungeons) {
    drawTiles(background, backgroundParallax);
    for (int i = 0; showDungeons && i < std::ssize(record->dungeons); ++i) {
        // The position before parallax matches the one in setMapPos. When mapPos grows by 100, the
        // background moves by 100, the dungeons by 110 and the foreground by 120.
        const float x = mapStart + static_cast<float>(i + 1) * spacing + mapPos * dungeonParallax;
        drawOneDungeon({x, graphics->screenCentre.y}, i, active);
    }
    drawTiles(foreground, foregroundParallax);
}

void LobbyGuildDungeonManager::drawTiles(Art tile, float parallax) {
    // Both layers are spaced by the background's width. A width of 0 would divide by zero, so then
    // a single tile is drawn.
    const float width = areaOf(background, {}).width;
    // The loop includes the last index, so the rest of the map is covered as well: a map of 1800
    // with tiles of 700 gets three, reaching to 2100.
    const int last = width > 0 ? static_cast<int>(mapWidth / width) : 0;
    for (int i = 0; i <= last; ++i) {
        const float x = mapStart + static_cast<float>(i) * width + mapPos * parallax + width / 2;
        draw(tile, {x, graphics->screenCentre.y});
    }
}

void LobbyGuildDungeonManager::drawOneDungeon(Vec2 pos, int index, bool active) {
    ViewGuildDungeonInfo& dungeon = *record->dungeons[index];
    const KSDrawGuard guard(*graphics);
    // Set before the first drawing, so that tank, monster and glass of a locked dungeon all turn
    // grey.
    if (dungeon.state == GUILD_DUNGEON_LOCKED) graphics->setAniShader(AniShader::Gray);

    draw(tank, pos);
    // Between tank and glass, so that the monster appears to be inside.
    drawMonster(dungeon, placeOf(tank, OBJECT_TANK_MONSTER, pos));
    draw(glass, pos);
    write(nameKey, OBJECT_NAME, LobbyManager::getItemName(dungeon.nameCode));
    drawKey(nameKey, pos, active, [this, index](int) { doButtonSelectDungeon(index); });

    if (dungeon.state == GUILD_DUNGEON_CLEARED) draw(clearedMark, pos);
    if (dungeon.state != GUILD_DUNGEON_OPEN) return;
    graphics->drawAniOneObj(mainAni, pos, tankGauge.row, tankGauge.frame, OBJECT_GAUGE_SLOT, nullptr);
    // The slot above is drawn in full; the clip cuts only the bar to the progress.
    graphics->setGaugeClip(mainAni, tankGauge.row, tankGauge.frame, pos, progress());
    graphics->drawAniOneObj(mainAni, pos, tankGauge.row, tankGauge.frame, OBJECT_GAUGE_BAR, nullptr);
    graphics->reSetClip();
}

void LobbyGuildDungeonManager::drawMonster(ViewGuildDungeonInfo& dungeon, Vec2 pos) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(monsterSize);
    // The ticker belongs to the dungeon's record and is handed over by address, which is why the
    // dungeon can't be const here.
    graphics->drawAni(monsterAni, pos, dungeon.monsterAnimation, &dungeon.ticker);
}

float LobbyGuildDungeonManager::progress() const {
    // The gauge belongs to the whole record, not to one dungeon. No maximum means no progress
    // rather than a division by zero, and 120 of 100 still counts as 1.
    if (record->gaugeMax == 0) return 0;
    return std::min(static_cast<float>(record->gauge) / static_cast<float>(record->gaugeMax), 1.0f);
}

// ---- The panel ----

void LobbyGuildDungeonManager::doButtonSelectDungeon(int dungeon) {
    // A locked or cleared dungeon can be selected too; drawPanelKeys then keeps its deck and start
    // keys grey.
    selectedDungeon = dungeon;
    subState = PANEL;
}

void LobbyGuildDungeonManager::drawDungeonInfo(bool active) {
    // The record may hold fewer dungeons than when the index was chosen; then the panel stays
    // empty.
    if (selectedDungeon < 0 || selectedDungeon >= std::ssize(record->dungeons)) return;
    ViewGuildDungeonInfo& dungeon = *record->dungeons[selectedDungeon];
    const Vec2 centre = graphics->screenCentre;

    draw(panel, centre);
    drawPower(record->deck.totalPower, EDITOR_FRAME, EDITOR_OBJECT, placeOf(panel, OBJECT_POWER, centre));
    drawMonster(dungeon, placeOf(panel, OBJECT_PANEL_MONSTER, centre));
    drawDeck(record->deck, panel, OBJECT_LEADER, centre, leaderSize, 1);
    drawRewards(dungeon);
    drawPanelKeys(dungeon.state, active);
    draw(participants, {graphics->screenWidth, centre.y});
}

void LobbyGuildDungeonManager::drawRewards(const ViewGuildDungeonInfo& dungeon) {
    const Vec2 centre = graphics->screenCentre;
    // Goes through the same rewards twice, because the counts are texts of the board and must be
    // written before it is drawn, while the icons have to lie on top of it.
    const auto forEachReward = [&](const auto& show) {
        for (int i = 0; i < shownRewards && i < std::ssize(dungeon.rewards); ++i)
            show(dungeon.rewards[i], REWARD_ICONS + i, REWARD_COUNTS + i);
        if (dungeon.firstReward.code > 0) show(dungeon.firstReward, FIRST_REWARD_ICON, FIRST_REWARD_COUNT);
    };
    forEachReward([&](const Reward& reward, int /*icon*/, int count) {
        write(rewardBoard, count, "x" + amountText(reward.amount));
    });
    draw(rewardBoard, centre);
    forEachReward([&](const Reward& reward, int icon, int /*count*/) {
        LobbyManager::Instance()->drawItemIcon(placeOf(rewardBoard, icon, centre), reward.code, rewardSize,
                                               true);
    });
}

void LobbyGuildDungeonManager::drawPanelKeys(int dungeonState, bool active) {
    const Vec2 centre = graphics->screenCentre;
    if (dungeonState == GUILD_DUNGEON_CLEARED) {
        drawKey(rewardKey, centre, active, [](int) {});  // the server has no such reward
    } else {
        draw(progressSlot, centre);
        graphics->setGaugeClip(mainAni, progressSlot.row, progressSlot.frame, centre, progress());
        draw(progressBar, centre);
        graphics->reSetClip();
    }

    // Only an open dungeon lets the player change the deck or start. A locked one shows the gauge
    // above grey keys, a cleared one the reward key instead of the gauge.
    if (dungeonState != GUILD_DUNGEON_OPEN) {
        drawGrey(deckKey, centre);
        return drawGrey(startKey, centre);
    }
    drawKey(deckKey, centre, active, [this](int) { doButtonSetDeck(); });
    drawKey(startKey, centre, active, [this](int) { doButtonStart(); });
}

void LobbyGuildDungeonManager::doButtonSetDeck() { editDeck(DECK_MODE_GUILD_DUNGEON); }

void LobbyGuildDungeonManager::doButtonStart() {
    // The deck is checked before any stage data is loaded. No request is sent from here: once the
    // data has loaded, the step for a granted start is called directly, and if either check fails
    // the panel simply stays.
    if (!checkDeck(record->deck, NormalBattleInfo::members)) return;
    if (record->loadStageData(selectedDungeon)) doNetBattleStartOk();
}
