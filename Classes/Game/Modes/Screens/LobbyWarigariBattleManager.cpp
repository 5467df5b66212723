/*
 * Shows the levels of the mode in a scrolling list, with the enemies, the entries left and the
 * keys for hero and start. The state lies in the account's own record, which outlives the screen;
 * selection says which of its levels is chosen. init chooses the leader, loads the levels, sizes
 * the list by them and loads the waves of the first. drawMain registers the buttons anew in each
 * frame, and their callbacks change the selection or ask the server for a battle. Its reply leads
 * to doNetBattleStartOk, which clears the gold, opens the field and enters.
 */
#include "Classes/Game/Modes/Screens/LobbyWarigariBattleManager.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

namespace {

using Art = ModeLobby::Art;

constexpr int row = 7;
constexpr Art backdrop{row, 0};
constexpr Art listPanel{row, 1};
constexpr Art entries{row, 7};
constexpr Art refillClock{row, 8};
constexpr Art enemyPanel{row, 9};
enum KeyFrame { KEY_HERO = 3, KEY_START = 5 };  // each is followed by its pressed look

constexpr int listRow = 13;
constexpr Art levelRim{listRow, 0};
constexpr Art levelReward{listRow, 9};
constexpr Art levelKey{listRow, 10};
constexpr Art selectedLevelKey{listRow, 11};
constexpr Art levelCaption{listRow, 16};
constexpr int rowDigits = 27;

enum Object {
    OBJECT_ENTRIES = 2,
    OBJECT_TIME = 3,
    OBJECT_ENEMIES = 6,  // four, every other one
    OBJECT_REWARD_ICON = 0,
    OBJECT_REWARD_AMOUNT = 2,
    OBJECT_NUMBER = 1,
};
enum Anchor { ANCHOR_LEFT = 1, ANCHOR_RIGHT = 2 };

constexpr int textTitle = 496;
constexpr int map = 9;

// Lengths of the layout, x aniScale.
constexpr Vec2 anchorShift{60, 0};
constexpr float rowGap = 5;
constexpr Vec2 digitCell{110, 70};
constexpr Vec2 lockShift{0, 10};

}  // namespace

LobbyWarigariBattleManager::LobbyWarigariBattleManager()
    : record(account->warigari),
      leftAnchor(graphics->anchors[ANCHOR_LEFT] + scaled(anchorShift)),
      rightAnchor(graphics->anchors[ANCHOR_RIGHT] - scaled(anchorShift)) {}

void LobbyWarigariBattleManager::init() {
    setLeader();
    undim();
    subState = 0;
    // The levels must be loaded before setScroll, which takes the number of rows from them.
    record.loadLevelData();
    setScroll();
    selection = 0;
    record.loadWaveData(selection);
}

// The progress file may name a hero whom this account doesn't have.
void LobbyWarigariBattleManager::setLeader() {
    const auto& heroes = account->heroes;
    const auto isOwned = [](const auto& hero) { return hero->get(PLAYER_OWNED) != 0; };
    const int chosen = record.heroIndex;
    // The range is checked before the index is used. With three heroes, a chosen index of 3 fails
    // here and the first owned hero leads instead.
    const bool isThere = chosen >= 0 && chosen < std::ssize(heroes) && isOwned(heroes[chosen]);
    const auto hero = isThere ? heroes.begin() + chosen : std::ranges::find_if(heroes, isOwned);
    // The deck gets a plain pointer to a hero that the account's list holds, or null if none is
    // owned. The stored heroIndex stays as it was.
    record.deck.setLeader(hero != heroes.end() ? hero->get() : nullptr);
}

void LobbyWarigariBattleManager::setScroll() {
    setRows(listPanel, levelKey, static_cast<int>(record.levels.size()), rowGap);
}

// ---- The level and its start ----

void LobbyWarigariBattleManager::doButtonSelectStage(int level) {
    // Levels count from 0 and the account's stage is the last open one: at stage 4, levels 0 to 4
    // can be chosen, shown as 1 to 5. A locked level isn't even loaded, and a failed load keeps
    // the old selection.
    if (level <= account->get(ACCOUNT_WARIGARI_STAGE) && record.loadWaveData(level)) selection = level;
}

// Entries, level and hero are the server's to judge.
void LobbyWarigariBattleManager::doButtonBattleStart() {
    // The request is built from the record, so the record must hold the waves of the selected
    // level. If they can't be loaded, nothing is sent.
    if (!record.loadWaveData(selection)) return;

    NetworkManager& network = *NetworkManager::Instance();
    network.SendWariGariBattleStartRequest(record);
    network.setPostAction(LobbyManager::actionOf(&LobbyWarigariBattleManager::doNetBattleStartOk));
}

void LobbyWarigariBattleManager::doNetBattleStartOk() {
    // The deck's gold and the three counters start from zero together, so no gold of an earlier
    // battle is carried into this one.
    record.deck.set(DECK_GOLD, 0);
    record.shownGold = record.goldCountStart = record.goldCountProgress = 0;
    setOpenField(BATTLE_WARIGARI, map);
    record.loadWaveData(selection);  // the new stage has lost the strength of enemies that others summon
    enterBattle();
}

// ---- The frame ----

void LobbyWarigariBattleManager::drawMain(bool active) {
    // Has to come before the first button of the frame, since it drops those of the last one.
    graphics->resetButton();
    draw(backdrop, graphics->screenCentre);
    draw(listPanel, leftEdge());
    lobby().drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    drawEnemies();
    drawList(active);
    drawEntries();

    graphics->drawButton(
        mainAni, row, KEY_HERO, KEY_HERO + 1, rightAnchor, [this](int) { doButtonShowHeroList(); }, active);
    graphics->drawButton(
        mainAni, row, KEY_START, KEY_START + 1, rightAnchor, [this](int) { doButtonBattleStart(); }, active);
    lobby().drawLobbyHeader(true, graphics->getStrData(textTitle));
    // The fade comes last, over everything drawn before it.
    drawFade();
}

void LobbyWarigariBattleManager::drawEnemies() {
    draw(enemyPanel, leftAnchor);
    // Kinds 0 to 3 take the objects 6, 8, 10 and 12 of the panel.
    for (int kind = 0; kind < std::ssize(record.preload); ++kind) {
        lobby().drawItemIcon(placeOf(enemyPanel, OBJECT_ENEMIES + 2 * kind, leftAnchor), record.preload[kind],
                             0.8f, false);
    }
}

void LobbyWarigariBattleManager::drawEntries() {
    write(entries, OBJECT_ENTRIES, triesText(ACCOUNT_WARIGARI_LEFT, ACCOUNT_WARIGARI_MAX));
    draw(entries, rightAnchor);
    // The clock is needed only when no entry is left.
    if (account->get(ACCOUNT_WARIGARI_LEFT) > 0) return;

    const int64_t wait = account->getRemainTime(TIMER_WARIGARI);
    // Once the wait is over, the count is refilled locally without asking the server. With 0 of 3
    // left, it becomes 3 here, and the next frame shows it, since this frame's text is already
    // drawn.
    if (wait < 1) return account->set(ACCOUNT_WARIGARI_LEFT, account->get(ACCOUNT_WARIGARI_MAX));
    write(refillClock, OBJECT_TIME, KSUtil::TimeToString2(wait));
    draw(refillClock, rightAnchor);
}

void LobbyWarigariBattleManager::drawList(bool active) {
    const Rect window = areaOf(listPanel, leftEdge() + scaled({0, rowGap}));
    // The list passes the middle of a row, but drawLevelRow measures from the left edge, so x is
    // taken from the window. The index is checked because the row count was fixed in setScroll,
    // apart from the levels themselves.
    RowList::draw(scroll, window, active, [&](int level, Vec2 middle) {
        if (level < std::ssize(record.levels)) drawLevelRow(level, {window.x, middle.y}, active);
    });
}

// From the middle of its left edge.
void LobbyWarigariBattleManager::drawLevelRow(int level, Vec2 pos, bool active) {
    // The same limit as in doButtonSelectStage. A locked row keeps its button, and a tap on it is
    // turned down there.
    const bool isLocked = level > account->get(ACCOUNT_WARIGARI_STAGE);
    const int key = (level == selection ? selectedLevelKey : levelKey).frame;
    // Worked out before the smaller size is set for the digits below.
    const Vec2 number = placeOf(levelCaption, OBJECT_NUMBER, pos);
    {
        // Grey and the reduced size end with this block, so the rim of the selected row is drawn
        // in normal colour and size.
        const KSDrawGuard guard(*graphics);
        if (isLocked) graphics->setAniShader(AniShader::Gray);
        graphics->drawButton(
            mainAni, listRow, key, key, pos, [this, level](int) { doButtonSelectStage(level); }, active,
            &scroll);
        write(levelReward, OBJECT_REWARD_AMOUNT, "X" + amountText(record.levels[level].maxGold));
        draw(levelReward, pos);
        lobby().drawItemIcon(placeOf(levelReward, OBJECT_REWARD_ICON, pos), ITEM_GOLD, 0.7f, true);
        draw(levelCaption, pos);

        const Vec2 cell = scaled(digitCell);
        graphics->setAniSize(0.55f);
        // The level index counts from 0, the number shown from 1.
        graphics->drawNumber(number.x, number.y, level + 1, ALIGN_CENTER, mainAni, rowDigits,
                             static_cast<int>(cell.x), static_cast<int>(cell.y));
        if (isLocked) drawLock(number + scaled(lockShift), 0.55f);
    }
    if (level == selection) draw(levelRim, pos);
}
