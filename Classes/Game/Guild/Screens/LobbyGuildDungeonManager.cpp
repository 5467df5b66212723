#include "Classes/Game/Guild/Screens/LobbyGuildDungeonManager.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"

namespace {

enum Text { TEXT_TITLE = 28, TEXT_DECK_INCOMPLETE = 180, TEXT_POWER = 375 };

// "guild"
enum DungeonArt {
    ROW_DUNGEONS = 6,
    FRAME_BACKGROUND = 0,  // a tile, as wide as its area
    FRAME_FOREGROUND = 1,
    FRAME_PARTICIPANTS = 2,

    // One dungeon on the map.
    FRAME_TANK = 3,
    OBJECT_TANK_MONSTER = 0,
    FRAME_GAUGE = 4,
    OBJECT_GAUGE_SLOT = 0,
    OBJECT_GAUGE_BAR = 1,
    FRAME_CLEARED = 5,
    FRAME_GLASS = 6,
    FRAME_NAME = 7,
    OBJECT_NAME = 1,

    FRAME_PANEL = 11,
    OBJECT_LEADER = 1,  // the members follow
    OBJECT_PANEL_MONSTER = 7,
    OBJECT_POWER = 17,
    FRAME_PROGRESS_SLOT = 12,
    FRAME_PROGRESS_BAR = 13,
    FRAME_GET_REWARD = 14,
    FRAME_SET_DECK = 15,
    FRAME_START = 16,
    FRAME_REWARDS = 17,
    OBJECT_REWARD_ICONS = 2,
    OBJECT_REWARD_COUNTS = 8,
    OBJECT_FIRST_REWARD_ICON = 13,
    OBJECT_FIRST_REWARD_COUNT = 15,
};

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
constexpr uint64_t longestNumber = 99'999;

constexpr float dimBeneathDeck = 0.9f;
constexpr float dimSpeed = 4;

}  // namespace

void LobbyGuildDungeonManager::init() {
    record = &UserDataManager::Instance()->guildDungeon;
    mainAni = graphics->findAnimation("guild");
    monsterAni = graphics->findAnimation("laboratory");
    setState(0);
    resetFade(FADE_UNDIM, 0);

    spacing = dungeonSpacing * graphics->aniScale;
    mapWidth = spacing * static_cast<float>(record->dungeons.size() + 1);
    mapStart = -mapWidth / 2;
    setMapPos(0);
}

void LobbyGuildDungeonManager::paint() { drawMain(subState <= PANEL); }

void LobbyGuildDungeonManager::drawMain(bool active) {
    if (state == 0 && record) drawDungeonList(active);
}

void LobbyGuildDungeonManager::doButtonBack() {
    if (subState == MAP) return LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
    subState = MAP;
}

// ---- The map ----

bool LobbyGuildDungeonManager::dragsMap(int touchId) const {
    return touchId == 0 && subState == MAP && LobbyManager::Instance()->state == lobbyState;
}

void LobbyGuildDungeonManager::touchPressEvent(float x, float /*y*/, int touchId) {
    if (dragsMap(touchId)) touchAnchor = x;
}

void LobbyGuildDungeonManager::touchMoveEvent(float x, float /*y*/, int touchId) {
    if (!dragsMap(touchId)) return;
    mapTarget += (x - touchAnchor) * dragFactor;
    touchAnchor = x;
}

void LobbyGuildDungeonManager::setMapPos(int dungeon) {
    mapPos = mapTarget = graphics->screenCentre.x - (mapStart + static_cast<float>(dungeon + 1) * spacing);
}

void LobbyGuildDungeonManager::moveMap() {
    mapPos += (mapTarget - mapPos) * graphics->frameTime * mapSpeed;
    const float leftmost = graphics->screenWidth - mapStart - mapWidth;
    if (mapPos < leftmost) mapPos = mapTarget = leftmost;
    if (mapPos > -mapStart) mapPos = mapTarget = -mapStart;
}

void LobbyGuildDungeonManager::drawDungeonList(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    moveMap();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    drawBG(active, subState == MAP);
    if (subState == PANEL) drawDungeonInfo(active);
    lobby->drawLobbyHeader(true, graphics->getStrData(TEXT_TITLE));
    drawFade();
}

void LobbyGuildDungeonManager::drawBG(bool active, bool showDungeons) {
    drawTiles(FRAME_BACKGROUND, backgroundParallax);
    for (int i = 0; showDungeons && i < std::ssize(record->dungeons); ++i) {
        const float x = mapStart + static_cast<float>(i + 1) * spacing + mapPos * dungeonParallax;
        drawOneDungeon({x, graphics->screenCentre.y}, i, active);
    }
    drawTiles(FRAME_FOREGROUND, foregroundParallax);
}

void LobbyGuildDungeonManager::drawTiles(int frame, float parallax) {
    const float width = graphics->getAreaW(mainAni, ROW_DUNGEONS, FRAME_BACKGROUND, 0);
    const int last = width > 0 ? static_cast<int>(mapWidth / width) : 0;
    for (int i = 0; i <= last; ++i) {
        const float x = mapStart + static_cast<float>(i) * width + mapPos * parallax + width / 2;
        graphics->drawAniOneFrame(mainAni, x, graphics->screenCentre.y, ROW_DUNGEONS, frame, nullptr);
    }
}

void LobbyGuildDungeonManager::drawOneDungeon(Vec2 pos, int index, bool active) {
    ViewGuildDungeonInfo& dungeon = *record->dungeons[index];
    const auto draw = [&](int frame) {
        graphics->drawAniOneFrame(mainAni, pos, ROW_DUNGEONS, frame, nullptr);
    };
    const KSDrawGuard guard(*graphics);
    if (dungeon.state == GUILD_DUNGEON_LOCKED) graphics->setAniShader(AniShader::Gray);

    draw(FRAME_TANK);
    drawMonster(dungeon, graphics->getObjPos(mainAni, ROW_DUNGEONS, FRAME_TANK, OBJECT_TANK_MONSTER, &pos));
    draw(FRAME_GLASS);
    graphics->setObjStr(mainAni, ROW_DUNGEONS, FRAME_NAME, OBJECT_NAME,
                        LobbyManager::getItemName(dungeon.nameCode));
    graphics->drawButton(mainAni, ROW_DUNGEONS, FRAME_NAME, FRAME_NAME, pos, active,
                         [this, index](int) { doButtonSelectDungeon(index); });

    if (dungeon.state == GUILD_DUNGEON_CLEARED) draw(FRAME_CLEARED);
    if (dungeon.state != GUILD_DUNGEON_OPEN) return;
    graphics->drawAniOneObj(mainAni, pos, ROW_DUNGEONS, FRAME_GAUGE, OBJECT_GAUGE_SLOT, nullptr);
    graphics->setGaugeClip(mainAni, ROW_DUNGEONS, FRAME_GAUGE, pos, progress());
    graphics->drawAniOneObj(mainAni, pos, ROW_DUNGEONS, FRAME_GAUGE, OBJECT_GAUGE_BAR, nullptr);
    graphics->reSetClip();
}

void LobbyGuildDungeonManager::drawMonster(ViewGuildDungeonInfo& dungeon, Vec2 pos) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(monsterSize);
    graphics->drawAni(monsterAni, pos, dungeon.monsterAnimation, &dungeon.ticker);
}

float LobbyGuildDungeonManager::progress() const {
    if (record->gaugeMax == 0) return 0;
    return std::min(static_cast<float>(record->gauge) / static_cast<float>(record->gaugeMax), 1.0f);
}

// ---- The panel ----

void LobbyGuildDungeonManager::doButtonSelectDungeon(int dungeon) {
    selectedDungeon = dungeon;
    subState = PANEL;
}

void LobbyGuildDungeonManager::drawDungeonInfo(bool active) {
    if (selectedDungeon < 0 || selectedDungeon >= std::ssize(record->dungeons)) return;
    ViewGuildDungeonInfo& dungeon = *record->dungeons[selectedDungeon];

    graphics->setObjStr(mainAni, ROW_DUNGEONS, FRAME_PANEL, OBJECT_POWER,
                        graphics->getStrData(TEXT_POWER) + " " +
                            KSUtil::addComma(record->deck.totalPower, true, longestNumber));
    graphics->drawAniOneFrameCenter(mainAni, ROW_DUNGEONS, FRAME_PANEL, nullptr);
    drawMonster(dungeon, graphics->getObjPos(mainAni, ROW_DUNGEONS, FRAME_PANEL, OBJECT_PANEL_MONSTER));
    drawDeck();
    drawRewards(dungeon);
    drawPanelKeys(dungeon.state, active);
    graphics->drawAniOneFrame(mainAni, graphics->screenWidth, graphics->screenCentre.y, ROW_DUNGEONS,
                              FRAME_PARTICIPANTS, nullptr);
}

void LobbyGuildDungeonManager::drawDeck() {
    for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot) {
        const Vec2 pos = graphics->getObjPos(mainAni, ROW_DUNGEONS, FRAME_PANEL, OBJECT_LEADER + slot);
        LobbyManager::Instance()->drawPlayerIcon(pos, record->deck.getSlot(slot),
                                                 slot == DECK_LEADER ? leaderSize : 1, true, false, false);
    }
}

void LobbyGuildDungeonManager::drawRewards(const ViewGuildDungeonInfo& dungeon) {
    const auto forEachReward = [&](const auto& show) {
        for (int i = 0; i < shownRewards && i < std::ssize(dungeon.rewards); ++i)
            show(dungeon.rewards[i], OBJECT_REWARD_ICONS + i, OBJECT_REWARD_COUNTS + i);
        if (dungeon.firstReward.code > 0)
            show(dungeon.firstReward, OBJECT_FIRST_REWARD_ICON, OBJECT_FIRST_REWARD_COUNT);
    };
    forEachReward([this](const Reward& reward, int /*icon*/, int count) {
        graphics->setObjStr(mainAni, ROW_DUNGEONS, FRAME_REWARDS, count,
                            "x" + KSUtil::addComma(reward.amount, true, longestNumber));
    });
    graphics->drawAniOneFrameCenter(mainAni, ROW_DUNGEONS, FRAME_REWARDS, nullptr);
    forEachReward([this](const Reward& reward, int icon, int /*count*/) {
        LobbyManager::Instance()->drawItemIcon(
            graphics->getObjPos(mainAni, ROW_DUNGEONS, FRAME_REWARDS, icon), reward.code, rewardSize, true);
    });
}

void LobbyGuildDungeonManager::drawPanelKeys(int dungeonState, bool active) {
    const Vec2 centre = graphics->screenCentre;
    const auto drawKey = [&](int frame, bool enabled, ButtonAction action) {
        graphics->drawButton(mainAni, ROW_DUNGEONS, frame, frame, centre, enabled, std::move(action));
    };
    if (dungeonState == GUILD_DUNGEON_CLEARED) {
        drawKey(FRAME_GET_REWARD, active, [](int) {});  // the server has no such reward yet
    } else {
        graphics->drawAniOneFrameCenter(mainAni, ROW_DUNGEONS, FRAME_PROGRESS_SLOT, nullptr);
        graphics->setGaugeClip(mainAni, ROW_DUNGEONS, FRAME_PROGRESS_SLOT, centre, progress());
        graphics->drawAniOneFrameCenter(mainAni, ROW_DUNGEONS, FRAME_PROGRESS_BAR, nullptr);
        graphics->reSetClip();
    }

    const KSDrawGuard guard(*graphics);
    const bool isOpen = dungeonState == GUILD_DUNGEON_OPEN;
    if (!isOpen) graphics->setAniShader(AniShader::Gray);
    drawKey(FRAME_SET_DECK, active && isOpen, [this](int) { doButtonSetDeck(); });
    drawKey(FRAME_START, active && isOpen, [this](int) { doButtonStart(); });
}

void LobbyGuildDungeonManager::doButtonSetDeck() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->screen<LobbyUnitSelect>()->deckMode = DECK_MODE_GUILD_DUNGEON;
    lobby->setState(LOBBY_UNIT_SELECT, true);
    setFade(FADE_DIM, dimBeneathDeck, dimSpeed);
}

void LobbyGuildDungeonManager::doButtonStart() {
    bool hasMember = false;
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot)
        hasMember |= record->deck.getSlot(slot) != nullptr;
    if (!record->deck.getLeader() || !hasMember) return PopupManager::tell(TEXT_DECK_INCOMPLETE);
    if (record->loadStageData(selectedDungeon)) doNetBattleStartOk();
}

void LobbyGuildDungeonManager::doNetBattleStartOk() {
    GameCanvas::Instance()->setGameState(GameState::Battle);
    LobbyManager::Instance()->releaseLobbyRes();
}
