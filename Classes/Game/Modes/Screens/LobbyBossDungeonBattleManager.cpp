/*
 * Shows the boss dungeons of a week and starts a battle in one of today's stages. Two tables hold
 * a row for each stage of each day, and the shown day together with the selected stage picks the
 * row to read. init() takes today from the account's stages; a tap on a tab or a row changes the
 * selection, and the frames that follow draw from the fields that setCurrBossStageInfo() filled.
 * The start goes through a request, and the battle opens when the reply calls
 * doNetBattleStartOk().
 */
#include "Classes/Game/Modes/Screens/LobbyBossDungeonBattleManager.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

using Art = ModeLobby::Art;

constexpr int row = 10;
constexpr Art backdrop{row, 0};
constexpr Art listPanel{row, 1};
constexpr Art listTitle{row, 2};
constexpr Art deckPanel{row, 3};
constexpr Art dayTab{row, 5};
constexpr Art shownDayTab{row, 6};
constexpr Art deckKey{row, 10};
constexpr Art startKey{row, 12};
constexpr Art bossPanel{row, 14};
constexpr Art classPanel{row, 15};
constexpr Art listBack{row, 16};
constexpr Art tries{row, 17};

constexpr int listRow = 13;
constexpr Art stageRim{listRow, 0};
constexpr Art stageReward{listRow, 1};
constexpr Art stageKey{listRow, 10};
constexpr Art selectedStageKey{listRow, 11};
constexpr Art stageCaption{listRow, 16};
constexpr Art todayMark{listRow, 18};
constexpr int rowDigits = 27;

enum Object {
    OBJECT_DECK = 1,
    OBJECT_POWER = 7,
    OBJECT_TAB_ICON = 1,
    OBJECT_TAB_NAME = 2,
    OBJECT_TRIES = 2,
    OBJECT_REWARD_ICON = 0,
    OBJECT_REWARD_AMOUNT = 1,
    OBJECT_NUMBER = 0,
    OBJECT_UNIT_COUNTS = 1,  // four each
    OBJECT_LEADER_COUNTS = 5,
};
enum BossObject { BOSS_NAME = 1, BOSS_POWER = 2, BOSS_REWARD = 3 };
enum EditorPower { EDITOR_FRAME = 2, EDITOR_OBJECT = 17 };
enum DungeonTicker { TICKER_PANEL = 9, TICKER_BACKDROP = 15 };

enum StageColumn { COLUMN_ENEMIES = 5, COLUMN_LEVEL = 10 };
enum RewardColumn { COLUMN_ITEM = 3, COLUMN_AMOUNT = 4 };
enum EnemyColumn { COLUMN_GROWTH = 10, COLUMN_HP = 11, COLUMN_DEFENCE = 12, COLUMN_ATTACK = 13 };
enum GeneralText { TEXT_SUNDAY = 185, TEXT_TITLE = 254, TEXT_DECK_FIXED = 461 };

constexpr int days = 7;
constexpr int stagesADay = 6;

// Lengths of the layout, x aniScale.
constexpr float tabStep = 183;  // on a screen 1280 wide
constexpr float rowGap = 5;
constexpr Vec2 lockPlace{235, 25};
constexpr Vec2 digitCell{130, 70};
constexpr Vec2 newUnitShift{30, -30};

}  // namespace

// record is a reference into the account, so what changes there shows in the next frame without a
// copy to refresh.
LobbyBossDungeonBattleManager::LobbyBossDungeonBattleManager() : record(account->bossDungeon) {}

// shownDay has to be set before a stage is chosen, since rowOf() reads it. A front stage with the
// value 123 gives today = 23 / 10 = 2, Wednesday; values outside the week are clamped, and an
// empty list falls back to Monday.
void LobbyBossDungeonBattleManager::init() {
    undim();
    subState = 0;
    setScroll();
    // The tens of a stage's id are its day.
    today = record.stages.empty() ? 0 : std::clamp(record.stages.front().value % 100 / 10, 0, days - 1);
    shownDay = today;

    selectedStage = noStage;
    // The first open stage becomes the selection. With none open it stays at noStage, and the boss
    // panel gets no texts.
    const auto open = std::ranges::find(record.stages, true, &BossDungeonBattleInfo::Stage::open);
    if (open != record.stages.end()) setCurrBossStageInfo(static_cast<int>(open - record.stages.begin()));

    account->checkNewObject();
    record.deck.setClassNum();
}

void LobbyBossDungeonBattleManager::setScroll() {
    setRows(listPanel, stageKey, std::min<int>(record.stages.size(), stagesADay), rowGap);
}

// ---- Days and stages ----

void LobbyBossDungeonBattleManager::doButtonDaySelect(int day) {
    if (day == shownDay) return;
    shownDay = day;
    // The stage index may be the same on the new day, but its row is another one. Without this,
    // stage 0 of Monday would stay loaded when the player moves to Tuesday.
    selectedStage = noStage;
    setCurrBossStageInfo(0);
}

// Stage 3 of day 2 is row 2 * 6 + 3 = 15.
int LobbyBossDungeonBattleManager::rowOf(int stage) const { return shownDay * stagesADay + stage; }

// The table names a group, or the boss alone by its own id.
void LobbyBossDungeonBattleManager::setCurrBossStageInfo(int stage) {
    // noStage is turned away here as well, so the row read below lies within the shown day.
    if (stage == selectedStage || stage < 0 || stage >= stagesADay) return;
    selectedStage = stage;
    bossId = stageTable.getInt(rowOf(stage), COLUMN_ENEMIES);
    bossLevel = stageTable.getInt(rowOf(stage), COLUMN_LEVEL);
    // A group is represented by its first member, whose id then serves for the name and the power.
    if (record.enemies.load(bossId) > 0) bossId = record.enemies.entries[0].id;
    tickers[TICKER_PANEL].reset(-1);
}

// Each value grows by growth times level percent, rounded to the nearest: 200 with a growth of 5
// at level 10 gains 50 percent and becomes 300. Only half of the hit points count towards the
// power. The 64-bit product keeps large values from overflowing before the division.
int LobbyBossDungeonBattleManager::getBossPower() const {
    const int64_t percent = int64_t{DesignTables::getData(bossId, COLUMN_GROWTH)} * bossLevel;
    const auto grown = [&](int column) {
        const int value = DesignTables::getData(bossId, column);
        return value + static_cast<int>(std::floor(static_cast<float>(value * percent) / 100 + 0.5f));
    };
    return grown(COLUMN_ATTACK) + grown(COLUMN_HP) / 2 + grown(COLUMN_DEFENCE);
}

// ---- Ways out ----

void LobbyBossDungeonBattleManager::doButtonBattleReady() {
    if (!record.canEditDeck) return PopupManager::tell(TEXT_DECK_FIXED);
    editDeck(DECK_MODE_BOSS_DUNGEON);
}

void LobbyBossDungeonBattleManager::doButtonBattleStart() {
    // A deck that fails the check stops here before any stage is loaded, and a stage that doesn't
    // load stops before the request is sent.
    if (!checkDeck(record.deck, NormalBattleInfo::members) || !record.loadStageData(selectedStage)) return;

    NetworkManager& network = *NetworkManager::Instance();
    network.SendBossDungeonBattleStartRequest(record.stageValue);
    network.setPostAction(LobbyManager::actionOf(&LobbyBossDungeonBattleManager::doNetBattleStartOk));
}

void LobbyBossDungeonBattleManager::doNetBattleStartOk() { enterBattle(); }

void LobbyBossDungeonBattleManager::doButtonBack() {
    lobby().doButtonHeader(LobbyManager::HEADER_BACK);
    skeleton.remove();
}

// ---- The frame ----

void LobbyBossDungeonBattleManager::drawMain(bool active) {
    graphics->resetButton();
    draw(backdrop, graphics->screenCentre, &tickers[TICKER_BACKDROP]);
    drawSkeleton();
    draw(listPanel, leftEdge());
    lobby().drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    drawBossPanel();
    drawDeckPanel();
    drawDayTabs(active);
    drawList(active);
    drawKeys(active);
    drawHeader(TEXT_TITLE);
    drawFade();
}

void LobbyBossDungeonBattleManager::drawSkeleton() {
    // Loaded only when the day has changed; placing it every frame also brings it back after
    // hideSkeleton().
    if (skeleton.id() != shownDay) skeleton.load("dailyDungeon_", shownDay, 1);
    skeleton.place(graphics->screenCentre);
}

void LobbyBossDungeonBattleManager::drawBossPanel() {
    // Without a selection there is no row to read: rowOf(noStage) would land on the last stage of
    // the day before.
    if (selectedStage != noStage) {
        const int reward = rewardTable.getInt(rowOf(selectedStage), COLUMN_ITEM);
        write(bossPanel, BOSS_NAME,
              "<cF92d2d>Lv." + std::to_string(bossLevel) + "</c> " + DesignTables::getName(bossId));
        write(bossPanel, BOSS_POWER, amountText(std::max(getBossPower(), 0)));
        write(bossPanel, BOSS_REWARD, LobbyManager::getItemName(reward));
    }
    draw(bossPanel, graphics->screenCentre);
}

void LobbyBossDungeonBattleManager::drawDeckPanel() {
    const Vec2 centre = graphics->screenCentre;
    NormalBattleInfo& deck = record.deck;
    draw(deckPanel, centre, &tickers[TICKER_PANEL]);
    drawPower(deck.getTotalPower(), EDITOR_FRAME, EDITOR_OBJECT, placeOf(deckPanel, OBJECT_POWER, centre));
    drawDeck(deck, deckPanel, OBJECT_DECK, centre, 0.87f, 0.7f);

    // Classes count from 1, so 0 for a missing leader matches none and all the leader counts read
    // x0.
    const int leaderClass = deck.getLeader() ? deck.getLeader()->get(PLAYER_CLASS) : 0;
    for (int index = 0; index < std::ssize(deck.classCounts); ++index) {
        write(classPanel, OBJECT_UNIT_COUNTS + index, "x" + std::to_string(deck.classCounts[index]));
        write(classPanel, OBJECT_LEADER_COUNTS + index, leaderClass == index + 1 ? "x1" : "x0");
    }
    draw(classPanel, centre);
}

// Along the bottom, as wide as the screen.
void LobbyBossDungeonBattleManager::drawDayTabs(bool active) {
    // The tabs are laid out for half a screen of 640. At an aniScale of 1, a screen 1600 wide
    // gives 800 / 640 = 1.25, and the tabs stand 183 * 1.25 = 228.75 apart.
    const float size = graphics->screenCentre.x / scaled(640);
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    for (int day = 0; day < days; ++day) {
        const Art tab = day == shownDay ? shownDayTab : dayTab;
        const Vec2 pos{scaled(tabStep) * size * day, graphics->screenHeight};
        const int lastReward = rewardTable.getInt((day + 1) * stagesADay - 1, COLUMN_ITEM);
        // The texts start at Sunday, the days at Monday: day 0 takes the text after Sunday's, and
        // day 6 wraps round to Sunday's own.
        write(tab, OBJECT_TAB_NAME, graphics->getStrData(TEXT_SUNDAY + (day + 1) % days));
        drawKey(tab, pos, active, [this, day](int) { doButtonDaySelect(day); });
        lobby().drawItemIcon(placeOf(tab, OBJECT_TAB_ICON, pos), lastReward, 0.5f, true);
    }
}

// drawStageRow() indexes the account's list without a check, so the rows are counted anew before
// drawing once that list has become shorter.
void LobbyBossDungeonBattleManager::drawList(bool active) {
    if (scroll.itemCount > std::ssize(record.stages)) setScroll();  // the server may send others
    draw(listTitle, leftEdge());
    draw(listBack, leftEdge());
    const Rect window = areaOf(listPanel, leftEdge() + scaled({0, rowGap}));
    RowList::draw(scroll, window, active,
                  [&](int stage, Vec2 middle) { drawStageRow(stage, {window.x, middle.y}, active); });
}

// From the middle of its left edge.
void LobbyBossDungeonBattleManager::drawStageRow(int stage, Vec2 pos, bool active) {
    // The open flags belong to today's stages, so on another day each row counts as closed. A
    // closed row can still be tapped and looked at.
    const bool isOpen = record.stages[stage].open && shownDay == today;
    const Art key = stage == selectedStage ? selectedStageKey : stageKey;
    {
        // The grey shader and the smaller size end with this block, so that the lock and the rim
        // below keep their own look.
        const KSDrawGuard guard(*graphics);
        if (!isOpen) graphics->setAniShader(AniShader::Gray);
        graphics->drawButton(
            mainAni, key.row, key.frame, key.frame, pos, [this, stage](int) { doButtonSelectStage(stage); },
            active, &scroll);
        write(stageReward, OBJECT_REWARD_AMOUNT,
              "X" + amountText(rewardTable.getInt(rowOf(stage), COLUMN_AMOUNT)));
        draw(stageReward, pos);
        lobby().drawItemIcon(placeOf(stageReward, OBJECT_REWARD_ICON, pos),
                             rewardTable.getInt(rowOf(stage), COLUMN_ITEM), 0.6f, true);
        draw(stageCaption, pos);
        if (shownDay == today)
            graphics->drawAniOneObj(mainAni, pos, todayMark.row, todayMark.frame, 0, nullptr);

        const Vec2 number = placeOf(stageCaption, OBJECT_NUMBER, pos);
        const Vec2 cell = scaled(digitCell);
        graphics->setAniSize(0.5f);
        graphics->drawNumber(number.x, number.y, stage + 1, ALIGN_CENTER, mainAni, rowDigits,
                             static_cast<int>(cell.x), static_cast<int>(cell.y));
    }
    if (!isOpen) drawLock(pos + scaled(lockPlace), 0.7f);
    if (stage == selectedStage) draw(stageRim, pos);
}

void LobbyBossDungeonBattleManager::drawKeys(bool active) {
    const Vec2 centre = graphics->screenCentre;
    drawKey(deckKey, centre, active, [this](int) { doButtonBattleReady(); });
    if (shownDay == today) {
        write(tries, OBJECT_TRIES, triesText(ACCOUNT_BOSS_DUNGEON_LEFT, ACCOUNT_BOSS_DUNGEON_MAX));
        draw(tries, centre);
    }
    // On another day, or with no tries left, the key is only a grey picture without an action.
    if (shownDay == today && account->get(ACCOUNT_BOSS_DUNGEON_LEFT) > 0) {
        drawKey(startKey, centre, active, [this](int) { doButtonBattleStart(); });
    } else {
        drawGrey(startKey, centre);
    }
    if (!account->badges.newUnit) return;
    graphics->drawAni(GameManager::Instance()->mainAni, placeOf(deckKey, 0, centre) + scaled(newUnitShift),
                      COMMON_ROW_NEW, &newUnitTicker);
}
