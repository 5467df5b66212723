/*
 * Shows the floors of a mode as a row that scrolls sideways, with the deck for the current floor
 * beneath, and starts the battle there. The floors, the progress and the deck live in the
 * account's record, which the methods here read and change in place. init has to load the levels
 * before it builds the scroll from their number. In each frame drawMain first lets drawList move
 * the scroll, and drawListBottom then draws the lower parts of the same floors at the same
 * positions. A battle begins only after the server has answered the start request.
 */
#include "Classes/Game/Modes/Screens/LobbyInfinityBattleManager.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "Classes/Game/Account/AutoDeck.h"
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/FloorIcons.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

using Art = ModeLobby::Art;

constexpr int row = 8;
constexpr Art foreground{row, 0};
constexpr Art backdrop{row, 1};
constexpr Art floorTop{row, 2};
constexpr Art penalties{row, 3};
constexpr Art deckKey{row, 4};
constexpr Art startKey{row, 5};
constexpr Art autoDeckKey{row, 6};
constexpr Art rewardsTitle{row, 7};
constexpr Art deckPanel{row, 9};
constexpr Art rewards{row, 10};
constexpr Art floorBottom{row, 11};
constexpr Art clearedMark{row, 13};
constexpr Art lifeBar{row, 14};
constexpr Art refillClock{row, 15};

// The numbers count within different pieces of art, so equal ones don't clash: OBJECT_FLOOR,
// OBJECT_TIME and OBJECT_DECK are all 1.
enum Object {
    OBJECT_FLOOR = 1,
    OBJECT_MONSTERS = 7,  // five
    OBJECT_AMOUNTS = 3,   // one for each reward's slot before them
    OBJECT_TIME = 1,
    OBJECT_DECK = 1,
    OBJECT_POWER = 7,
};
enum EditorPower { EDITOR_FRAME = 2, EDITOR_OBJECT = 17 };
enum InfinityTicker { TICKER_FOREGROUND = 0, TICKER_DECK = 1 };
enum GeneralText { TEXT_TITLE = 734, TEXT_NO_PENALTY = 735, TEXT_USED_UP = 868, TEXT_NO_LEADER = 869 };

constexpr int guideQuest = 13;
constexpr int map = 9;
constexpr int rewardSlots = 3;
constexpr int penaltyColour = 0x4cffff;

// Lengths of the layout, x aniScale.
constexpr float floorGap = 50;
constexpr float rowMargin = 100;
constexpr float penaltyWidth = 320;
constexpr Vec2 leaderMarkShift{0, 9};  // clear of his level

// The one test for who may be put into the deck. doButtonAutoSetDeck uses it to see whether anyone
// is left at all and then hands it to setAutoDeck, so both go by the same rule.
bool canHelp(PlayerInfo& record) {
    return LobbyManager::mayFight(record, DECK_MODE_INFINITY) && record.checkUseInfinityBattle();
}

}  // namespace

// A reference into the account, not a copy: a change of the deck or the progress made here is at
// once the account's.
LobbyInfinityBattleManager::LobbyInfinityBattleManager() : record(account->infinity) {}

void LobbyInfinityBattleManager::init() {
    undim();
    subState = 0;
    selection = 0;
    resetTicker();
    // Has to come before setScroll, which takes the number of floors from the loaded levels.
    record.loadLevelData();
    setScroll();

    // The row glides from the first floor to the current one, and the loading's time is no part of that.
    scroll.displayed = scroll.target;
    graphics->setScrollMenuPos(scroll, record.levelIndex);
    graphics->frameTime = 0;
}

// Each floor can be brought to the middle of the screen.
void LobbyInfinityBattleManager::setScroll() {
    const float width = areaOf(floorTop, {}).width;
    scroll = {};
    // The margin before the first floor puts its middle on the screen's middle: with the centre at
    // 640 and a floor 200 wide it is 640 - 100 = 540.
    graphics->setScroll(scroll, static_cast<int>(record.levels.size()),
                        static_cast<int>(graphics->screenCentre.x - width / 2), static_cast<int>(width),
                        static_cast<int>(scaled(floorGap)), static_cast<int>(scaled(rowMargin)),
                        static_cast<int>(graphics->screenWidth), scaled(SCROLL::flingDivisor), false);
    scroll.clip = {0, 0, graphics->screenWidth, graphics->screenHeight};
    // One entry for each level, all back at zero. drawPenalties indexes this by floor and line, so
    // it must be as long as record.levels and be sized anew whenever they are loaded.
    marquees.assign(record.levels.size(), {});
}

// ---- The deck and the start ----

void LobbyInfinityBattleManager::doButtonAutoSetDeck() {
    const auto mayFight = [](const auto& owned) { return canHelp(*owned); };
    // With nobody left who can help, the deck stays as the player made it.
    if (std::ranges::none_of(account->heroes, mayFight) && std::ranges::none_of(account->units, mayFight))
        return;

    setAutoDeck(record.deck, canHelp);
    // The server hears of the deck only if a slot has really changed and there is a leader to go
    // with it.
    if (!record.deck.checkChangeSlot() || !record.deck.getLeader()) return;

    NetworkManager& network = *NetworkManager::Instance();
    network.SendDeckChangedRequest(DECK_OF_INFINITY, record.deck);
    // Nothing here waits for the answer, unlike the start of a battle.
    network.setPostAction(nullptr);
}

void LobbyInfinityBattleManager::doButtonBattleStart() {
    // A deck that was fine for the last battle may have used up its members since, so each is
    // asked again. The first check that fails decides the message; a missing current level ends
    // the start without one.
    if (!std::ranges::all_of(record.deck.fighters(), &PlayerInfo::checkUseInfinityBattle))
        return PopupManager::tell(TEXT_USED_UP);
    if (!record.deck.getLeader()) return PopupManager::tell(TEXT_NO_LEADER);
    if (!record.currentLevel()) return;

    NetworkManager& network = *NetworkManager::Instance();
    network.SendSubwayStartRequest(record.levelIndex, false);
    // The lobby stays until the answer is in; doNetBattleStartOk does the rest.
    network.setPostAction(LobbyManager::actionOf(&LobbyInfinityBattleManager::doNetBattleStartOk));
}

void LobbyInfinityBattleManager::doNetBattleStartOk() {
    account->doGuideQuestComplete(guideQuest);
    // The mode and the map have to be set before enterBattle hands over to the battle.
    setOpenField(BATTLE_INFINITY, map);
    enterBattle();
}

// ---- The frame ----

void LobbyInfinityBattleManager::drawMain(bool active) {
    const Vec2 centre = graphics->screenCentre;
    // The buttons are drawn anew in each frame, so the old ones go before the first new one is
    // added.
    graphics->resetButton();
    draw(backdrop, centre);
    lobby().drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    // The upper parts of the floors are drawn before the foreground and thus lie beneath it, the
    // lower parts after it and above.
    drawList(active);
    draw(foreground, centre, &tickers[TICKER_FOREGROUND]);
    drawListBottom(active);

    drawKey(deckKey, centre, active, [this](int) { doButtonDeck(); });
    drawKey(startKey, centre, active, [this](int) { doButtonBattleStart(); });
    drawKey(autoDeckKey, centre, active, [this](int) { doButtonAutoSetDeck(); });
    // Once the time has run out the clock stands at zero instead of going negative.
    write(refillClock, OBJECT_TIME,
          KSUtil::TimeToString2(std::max<int64_t>(account->getRemainTime(TIMER_INFINITY), 0)));
    draw(refillClock, centre);
    drawMembers();

    drawHeader(TEXT_TITLE);
    drawFade();
}

void LobbyInfinityBattleManager::drawMembers() {
    const Vec2 centre = graphics->screenCentre;
    draw(deckPanel, centre, &tickers[TICKER_DECK]);
    drawPower(record.deck.getTotalPower(), EDITOR_FRAME, EDITOR_OBJECT,
              placeOf(deckPanel, OBJECT_POWER, centre));
    drawDeck(record.deck, deckPanel, OBJECT_DECK, centre, 1.08f, 0.85f);

    // The bound is inclusive, because the leader has a slot besides those of the members.
    for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot) {
        Vec2 place = placeOf(deckPanel, OBJECT_DECK + slot, centre);
        if (slot == DECK_LEADER) place = place + scaled(leaderMarkShift);
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(slot == DECK_LEADER ? 1 : 0.9f);
        lobby().screen<LobbyUnitSelect>()->drawInfinityBattleInfo(record.deck.getSlot(slot), place);
    }
}

// ---- The floors ----

void LobbyInfinityBattleManager::forVisibleFloors(const std::function<void(int, Vec2)>& drawOne) {
    // Half the screen plus half a floor, so a floor counts until its last edge is outside. With
    // the centre at 640 and floors 200 wide the reach is 740: a floor at x = -90 is still drawn,
    // one at -100 no longer.
    const float reach = graphics->screenCentre.x + scroll.itemSize / 2.0f;
    graphics->setClip(0, 0, graphics->screenWidth, graphics->screenHeight, true);
    for (int floor = 0; floor < scroll.itemCount; ++floor) {
        const auto x = static_cast<float>(graphics->getScrollMenuPos(scroll, floor));
        if (std::abs(x - graphics->screenCentre.x) < reach) drawOne(floor, {x, graphics->screenCentre.y});
    }
    graphics->reSetClip();
}

void LobbyInfinityBattleManager::drawList(bool active) {
    if (active && !graphics->areButtonsHeld()) {
        // A drag may start across the whole width, but only at the height of the floors' upper
        // parts.
        const Rect floor = areaOf(floorTop, graphics->screenCentre);
        graphics->setScrollRect(0, floor.y, graphics->screenWidth, floor.height);
    }
    // Called before the positions are read, so both passes over the floors show this frame's state
    // of the scroll.
    graphics->getScrollPosX(scroll, active);
    forVisibleFloors([this](int floor, Vec2 pos) { drawFloor(floor, pos); });
}

void LobbyInfinityBattleManager::drawFloor(int floor, Vec2 pos) {
    const KSDrawGuard guard(*graphics);
    // levelIndex splits the row in three. If it is 4, floors 0 to 3 get the cleared mark, floor 4
    // (shown as "5") gets the life bar, and those from 5 on are grey.
    if (floor > record.levelIndex) graphics->setAniShader(AniShader::Gray);
    write(floorTop, OBJECT_FLOOR, std::to_string(floor + 1));
    draw(floorTop, pos);
    int object = OBJECT_MONSTERS;
    for (const EnemyGroup::Entry& monster : record.levels[floor].monsters.entries)
        drawFloorMonster(placeOf(floorTop, object++, pos), monster.id, 0.7f);

    if (floor < record.levelIndex) draw(clearedMark, pos);
    if (floor != record.levelIndex) return;
    // hpShare is a percentage: 40 leaves 0.4 of the bar visible. The clip must be taken back right
    // after, or it would cut what is drawn next.
    graphics->setGaugeClip(mainAni, lifeBar.row, lifeBar.frame, pos, record.hpShare / 100.0f);
    draw(lifeBar, pos);
    graphics->reSetClip();
}

void LobbyInfinityBattleManager::drawListBottom(bool active) {
    forVisibleFloors([this, active](int floor, Vec2 pos) {
        draw(floorBottom, pos);
        drawPenalties(floor, pos);
        draw(rewardsTitle, pos);
        drawRewards(floor, pos, active);
    });
}

void LobbyInfinityBattleManager::drawPenalties(int floor, Vec2 pos) {
    const auto& buffs = record.levels[floor].buffs;
    const auto isSet = [](const BuffInfo& buff) { return buff.get(BUFF_STAT_TYPE) != BUFF_NONE; };
    if (std::ranges::none_of(buffs, isSet)) {
        return graphics->drawAniOneObjStr(mainAni, pos, penalties.row, penalties.frame, 0,
                                          graphics->getStrData(TEXT_NO_PENALTY), nullptr);
    }

    const KSDrawGuard guard(*graphics);
    graphics->fntSetSize(0.5f);
    graphics->setColor(penaltyColour);
    for (int line = 0; line < std::ssize(buffs); ++line) {
        // An unset entry leaves its line empty instead of moving the others up, so each text keeps
        // its own place and its own marquee.
        if (!isSet(buffs[line])) continue;
        const Vec2 place = placeOf(penalties, line, pos);
        graphics->drawMovingString(place.x, place.y, scaled(penaltyWidth), buffs[line].text,
                                   marquees[floor][line], ALIGN_CENTER);
    }
}

void LobbyInfinityBattleManager::drawRewards(int floor, Vec2 pos, bool active) {
    const std::vector<Reward>& given = record.levels[floor].rewards;
    // Neither more rewards than slots nor empty slots are drawn: five rewards show the first
    // three, two rewards show two.
    for (int slot = 0; slot < std::min<int>(given.size(), rewardSlots); ++slot) {
        graphics->drawAniOneObj(mainAni, pos, rewards.row, rewards.frame, slot, nullptr);
        // The amounts follow the three slots in the same frame, so slot 1 has its amount at object
        // 3 + 1 = 4.
        graphics->drawAniOneObjStr(mainAni, pos, rewards.row, rewards.frame, OBJECT_AMOUNTS + slot,
                                   "x" + amountText(given[slot].amount), nullptr);
        drawFloorReward(placeOf(rewards, slot, pos), given[slot].code, active, &scroll);
    }
}
