/*
 * Draws the day's chain of camps on a movable map with the panel around it, and leads the player
 * from one camp to the next. The tickets give the place in the chain: camps less tickets is the
 * number fought. init() sorts out the day, and subState decides what paint() draws above the map.
 * After a battle the screen starts in ADVANCES, where the camera goes to the fought camp, its
 * outcome plays, and drawAdvance() hands over to SHOWS_MAP and the next camp. A new day fills the
 * tickets and empties the logs.
 */
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

enum MapRow {
    ROW_CLOUDS = 9,
    ROW_CLOUDS_PART = 10,
    ROW_LAND = 38,
    ROW_CAMPS = 39,
    ROW_SWORDS = 42,
    ROW_FLASH = 43,
    ROW_HIGHLIGHT = 44,
    ROW_CAMP_KEY = 45,
    ROW_LOST = 46,
    ROW_WON = 48,
    ROW_PANEL = 51,
};
enum CampsFrame { FRAME_PLACES = 0, FRAME_OVER_MAP = 1, FRAME_FIRST_LOCKED = 2 };
enum CampKeyFrame { FRAME_ATTACK = 0, FRAME_LOG = 1 };
enum PanelFrame {
    FRAME_GAUGE = 0,
    FRAME_GAUGE_FILL = 1,
    FRAME_HISTORY_KEY = 2,
    FRAME_RANKING_KEY = 3,
    FRAME_SEARCH_KEY = 4,
    FRAME_REACHED = 5,
    FRAME_GAUGE_CAPTION = 6,
    FRAME_BUBBLE = 7,
    FRAME_DEFENCE = 8,
    FRAME_OFFENCE = 9,
    FRAME_DEFENCE_KEY = 10,
    FRAME_OFFENCE_KEY = 11,
    FRAME_TICKETS = 12,
};
enum PanelObject { OBJECT_HALFWAY = 1, OBJECT_ALL = 2, OBJECT_TICKETS = 2, OBJECT_POWER = 11 };
enum BonusColumn { COLUMN_CAMP = 3, COLUMN_HALFWAY = 6, COLUMN_ALL = 9 };
enum GeneralText { TEXT_TITLE = 253, TEXT_POWER = 375 };

constexpr int halfwayCamps = 6;
constexpr float firstZoom = 0.5f;
constexpr float secondsToCamp = 1;
constexpr float bubbleHeight = 100;

}  // namespace

// The set that the base holds moves to raidAni before mainAni is replaced, so both stay within
// reach.
LobbyCampBattleManager::LobbyCampBattleManager()
    : raidAni(std::exchange(mainAni, graphics->findAnimation("worldmap"))) {
    // A screen of 2400 x 1080 is wider than 1.8 * 1080 = 1944 and gets the wide map; 1280 x 720
    // does not, since 1.8 * 720 is 1296.
    if (graphics->screenWidth > 1.8f * graphics->screenHeight) widenMap();
}

LobbyCampBattleManager::~LobbyCampBattleManager() { lobby().releaseFaceAni(); }

// Once only: it changes the set. What lies flat is stretched, what stands on it only moves.
void LobbyCampBattleManager::widenMap() {
    constexpr float factor = 1.2f;
    if (!mainAni || !graphics->getArea(mainAni, ROW_LAND, 0, 0)) return;
    for (const auto& [row, frame] :
         {Art{ROW_LAND, 0}, Art{ROW_CAMPS, FRAME_PLACES}, Art{ROW_CAMPS, FRAME_OVER_MAP}}) {
        for (int index = 0; KSAniObjInfo* const object = mainAni->objectAt(row, frame, index); ++index) {
            object->base.x *= factor;
            if (object->isImage()) object->base.scaleX *= factor;
        }
    }
    // The land's area grows with its picture, or it would end short of the new edges.
    _HitRectF& extent = mainAni->subs[ROW_LAND].frames[0].areas[0].rect;
    extent.x *= factor;
    extent.width *= factor;
}

void LobbyCampBattleManager::init() {
    // Has to be read before subState is reset in the next line.
    reopensOpponent = subState == SHOWS_OPPONENT;
    subState = SHOWS_MAP;
    // Differs from the 0 that follows, so setState() sees a change and calls setScroll() each
    // time.
    state = -1;
    setState(0);
    undim();
    resetTicker();
    for (const Ticker once : {TICKER_SWORDS, TICKER_FLASH, TICKER_CLOUDS}) tickers[once].reset(1);
    cloudsHaveParted = false;

    lobby().setHeroInfo(account->campBattle.deck.getLeader());
    account->checkNewObject();
    readBonusItems();

    if (isNewDay()) refillTickets();
    // With 7 tickets left 3 camps are fought, and index 3 is the next one. With none fought, logs
    // that are still there come from an earlier day.
    const int fought = camps - tickets();
    if (fought == 0) clearDay();
    // The flag is taken down in any case, so an advance shows only once. It starts at the camp
    // just fought, one before the next.
    if (std::exchange(account->campBattle.advance, false) && fought > 0) subState = ADVANCES;
    camera = {};
    camera.zoom = firstZoom;
    camera.origin = camera.target = graphics->screenCentre;
    doMoveStage(subState == ADVANCES ? fought - 1 : fought);
}

void LobbyCampBattleManager::setState(int newState) {
    if (std::exchange(state, newState) != newState) setScroll();
}

void LobbyCampBattleManager::paint() {
    drawMain(subState == SHOWS_MAP);
    switch (subState) {
        case SHOWS_OPPONENT:
        case STARTS_BATTLE: return procOpponents();
        case SHOWS_RANKING: return drawRanking();
        case SHOWS_HISTORY: return drawHistory(true);
        case SHOWS_RESULT: return drawBattleResult();
    }
}

void LobbyCampBattleManager::drawMain(bool active) {
    // The day can turn while the screen is open. A result, a start or an advance still needs the
    // old logs and the current camp, so the refill waits until it is over.
    if (!isBusyWithCamp() && isNewDay()) refillTickets();
    graphics->resetButton();
    drawMap(active);
    drawClouds();
    drawUI(active);
    drawTitle();
    lobby().drawLobbyHeaderButton(active, true);
    drawFade();
}

// ---- The day ----

int LobbyCampBattleManager::tickets() const {
    return std::clamp(account->get(ACCOUNT_CAMP_TICKETS), 0, camps);
}

bool LobbyCampBattleManager::isNewDay() const { return account->getRemainTime(TIMER_CAMP_BATTLE) <= 0; }

bool LobbyCampBattleManager::isBusyWithCamp() const {
    return subState == SHOWS_RESULT || subState == STARTS_BATTLE || subState == ADVANCES;
}

void LobbyCampBattleManager::clearDay() {
    for (CampBattleInfo::BATTLESTAGELOG& log : account->campBattle.logs) log.reset();
}

void LobbyCampBattleManager::refillTickets() {
    // Restarting the timer ends isNewDay(); otherwise drawMain() would fill the tickets again in
    // the next frame.
    account->setRemainTime(TIMER_CAMP_BATTLE);
    account->set(ACCOUNT_CAMP_TICKETS, camps);
    account->campBattle.credited = 0;
    account->setAutoCampBattleDeck();  // of all who have rested
    clearDay();
    readBonusItems();
    doMoveStage(0);
}

// The server pays them by its own day, which may be another than the phone's.
void LobbyCampBattleManager::readBonusItems() {
    int year, month, day, hour, minute, second;
    app::FTSeperate(app::FTGetNow(), year, month, day, hour, minute, second);
    const auto item = [&](BonusColumn column) { return bonusTable.getInt(day - 1, column); };
    bonusItems = {item(COLUMN_CAMP), item(COLUMN_HALFWAY), item(COLUMN_ALL)};
}

// ---- The map ----

void LobbyCampBattleManager::touchPressEvent(float x, float y, int touchId) {
    if (!graphics->tutorialMode) camera.press({x, y}, touchId);
}

void LobbyCampBattleManager::touchReleaseEvent(float /*x*/, float /*y*/, int touchId) {
    if (!graphics->tutorialMode) camera.release(touchId);
}

void LobbyCampBattleManager::touchMoveEvent(float x, float y, int touchId) {
    const bool isUncovered = subState == SHOWS_MAP && lobby().isUncovered(lobbyState);
    camera.move({x, y}, touchId, isUncovered && !graphics->tutorialMode);
}

// The clamp keeps the last camp current once all are fought: with 10 fought, index 10 becomes 9.
void LobbyCampBattleManager::doMoveStage(int camp) {
    currentCamp = std::clamp(camp, 0, camps - 1);
    moveSeconds = secondsToCamp;
    camera.targetZoom = 1;
}

void LobbyCampBattleManager::drawMap(bool active) {
    const KSDrawGuard guard(*graphics);
    camera.follow(mainAni, ROW_LAND);
    if (moveSeconds > 0) {
        moveSeconds -= graphics->frameTime;
        // The origin that brings the camp to the centre of the screen: with the centre at (640,
        // 360) and the camp at (900, 300) on the map it is (-260, 60).
        camera.target = graphics->screenCentre - placeOf({ROW_CAMPS, FRAME_PLACES}, currentCamp, {});
        // Held at its start until the camera has arrived, so that the outcome plays from its
        // beginning.
        if (subState == ADVANCES) tickers[currentCamp].reset(1);
    }

    draw({ROW_LAND, 0}, camera.origin);
    for (int camp = 0; camp < camps; ++camp) drawCamp(camp, active);
    draw({ROW_CAMPS, FRAME_OVER_MAP}, camera.origin);
}

// The order of the cases counts: a camp past the current one is locked, the current one shows its
// advance or the attack, and what remains shows its outcome. Without tickets the current camp has
// been fought too and falls through to the outcome.
void LobbyCampBattleManager::drawCamp(int camp, bool active) {
    const Vec2 pos = placeOf({ROW_CAMPS, FRAME_PLACES}, camp, camera.origin);
    if (camp > currentCamp) return draw({ROW_CAMPS, FRAME_FIRST_LOCKED + camp}, pos);
    if (camp == currentCamp && subState == ADVANCES) return drawAdvance(pos);
    if (camp == currentCamp && tickets() > 0) return drawNextCamp(pos, active);

    // One that was fought on another device has no log here.
    if (account->campBattle.logs[camp].state == CampBattleInfo::LOG_UNUSED) {
        drawAni(mainAni, pos, ROW_HIGHLIGHT, &tickers[TICKER_HIGHLIGHT]);
        return;
    }
    drawOutcome(camp, pos);
    if (subState == ADVANCES) return;
    drawKey({ROW_CAMP_KEY, FRAME_LOG}, pos, active, [this, camp](int) { doButtonSelectStageResult(camp); });
}

void LobbyCampBattleManager::drawNextCamp(Vec2 pos, bool active) {
    drawAni(mainAni, pos, ROW_HIGHLIGHT, &tickers[TICKER_HIGHLIGHT]);
    drawKey({ROW_CAMP_KEY, FRAME_ATTACK}, pos, active, [this](int) { doButtonSelectStage(currentCamp); });
    drawAni(mainAni, pos, ROW_SWORDS, &tickers[TICKER_SWORDS]);
    drawAni(mainAni, pos, ROW_FLASH, &tickers[TICKER_FLASH]);

    const Vec2 bubble = pos - Vec2{0, scaled(bubbleHeight) * camera.zoom};
    draw({ROW_PANEL, FRAME_BUBBLE}, bubble);
    lobby().drawItemIcon(placeOf({ROW_PANEL, FRAME_BUBBLE}, 0, bubble), bonusItems.camp, 0.65f, true);
}

// The highlight stands while the camera travels, then the outcome plays. When it has ended, its
// ticker is reset for drawCamp(), which goes on drawing the outcome, and the camera leaves for the
// next camp. After the last one the clamp in doMoveStage() keeps the place.
void LobbyCampBattleManager::drawAdvance(Vec2 pos) {
    if (moveSeconds > 0) {
        drawAni(mainAni, pos, ROW_HIGHLIGHT, &tickers[TICKER_HIGHLIGHT]);
    } else if (drawOutcome(currentCamp, pos)) {
        tickers[currentCamp].reset(-1);
        subState = SHOWS_MAP;
        doMoveStage(currentCamp + 1);
    }
}

bool LobbyCampBattleManager::drawOutcome(int camp, Vec2 pos) {
    return drawAni(mainAni, pos, account->campBattle.logs[camp].won ? ROW_WON : ROW_LOST, &tickers[camp]);
}

void LobbyCampBattleManager::drawClouds() {
    KSTicker& ticker = tickers[TICKER_CLOUDS];
    const int row = cloudsHaveParted ? ROW_CLOUDS : ROW_CLOUDS_PART;
    // drawAni() tells when the parting has played. Only that first time does exchange() return
    // false, so the ticker restarts once, and ROW_CLOUDS follows from the next frame on.
    if (drawAni(mainAni, graphics->screenCentre, row, &ticker) && !std::exchange(cloudsHaveParted, true))
        ticker.reset(-1);
}

void LobbyCampBattleManager::doButtonSelectStage(int camp) {
    // The search key can be tapped without tickets too, and checkTickets() then tells the player
    // what is missing.
    if (!checkTickets()) return;
    currentCamp = std::clamp(camp, 0, camps - 1);
    doButtonFindEnemy();
}

// ---- The panel ----

void LobbyCampBattleManager::drawUI(bool active) {
    const KSDrawGuard guard(*graphics);
    const Vec2 bottom{graphics->screenCentre.x, graphics->screenHeight};
    const auto drawPanelKey = [&](PanelFrame frame, void (LobbyCampBattleManager::*action)()) {
        drawKey({ROW_PANEL, frame}, bottom, active, [this, action](int) { (this->*action)(); });
    };
    graphics->setAniSize(graphics->panelScale());
    drawProgress();
    write({ROW_PANEL, FRAME_TICKETS}, OBJECT_TICKETS,
          std::to_string(tickets()) + "/" + std::to_string(camps));
    draw({ROW_PANEL, FRAME_TICKETS}, bottom);
    drawDeckPanel(account->campDefenceDeck, FRAME_DEFENCE, bottom);
    drawDeckPanel(account->campBattle.deck, FRAME_OFFENCE, bottom);

    drawPanelKey(FRAME_DEFENCE_KEY, &LobbyCampBattleManager::doButtonDefenceDeck);
    drawPanelKey(FRAME_OFFENCE_KEY, &LobbyCampBattleManager::doButtonOffenceDeck);
    if (tickets() == 0) graphics->setAniShader(AniShader::Gray);
    drawKey({ROW_PANEL, FRAME_SEARCH_KEY}, bottom, active, [this](int) { doButtonSelectStage(currentCamp); });
    // Set back by hand, since the keys that follow are drawn under the same guard.
    graphics->setAniShader(AniShader::Normal);
    drawPanelKey(FRAME_HISTORY_KEY, &LobbyCampBattleManager::doButtonHistory);
    drawPanelKey(FRAME_RANKING_KEY, &LobbyCampBattleManager::doButtonRanking);
}

void LobbyCampBattleManager::drawProgress() {
    const Vec2 top{graphics->screenCentre.x, 0};
    // The gauge shows credited camps and not used tickets: 4 of 10 clips the fill to 0.4. Anything
    // above 10 counts as full.
    const int progress = std::min(account->campBattle.credited, camps);
    draw({ROW_PANEL, FRAME_GAUGE}, top);
    graphics->setGaugeClip(mainAni, ROW_PANEL, FRAME_GAUGE, top, static_cast<float>(progress) / camps);
    draw({ROW_PANEL, FRAME_GAUGE_FILL}, top);
    graphics->reSetClip();

    const auto drawMilestone = [&](PanelObject object, int needed, int item) {
        const Vec2 place = placeOf({ROW_PANEL, FRAME_GAUGE}, object, top);
        // A reached milestone shows the mark in place of its prize, after 6 and after 10 credited
        // camps.
        if (progress >= needed) return draw({ROW_PANEL, FRAME_REACHED}, place);
        lobby().drawItemIcon(place, item, 0.55f, true);
    };
    drawMilestone(OBJECT_HALFWAY, halfwayCamps, bonusItems.halfway);
    drawMilestone(OBJECT_ALL, camps, bonusItems.all);
    draw({ROW_PANEL, FRAME_GAUGE_CAPTION}, top);
}

void LobbyCampBattleManager::drawDeckPanel(NormalBattleInfo& deck, int frame, Vec2 pos) {
    write({ROW_PANEL, frame}, OBJECT_POWER, powerText(deck.getTotalPower()));
    draw({ROW_PANEL, frame}, pos);
    drawDeck(deck, {ROW_PANEL, frame}, 0, pos, 1, 0.7f);
}

void LobbyCampBattleManager::drawTitle() { lobby().drawLobbyHeader(true, graphics->getStrData(TEXT_TITLE)); }

std::string LobbyCampBattleManager::powerText(int power) const {
    return graphics->getStrData(TEXT_POWER) + " " + amountText(std::max(power, 0));
}

void LobbyCampBattleManager::doButtonOffenceDeck() {
    // Both decks open the same deck mode, so this flag tells them apart and is set before the
    // editor opens.
    editsDefenceDeck = false;
    editDeck(DECK_MODE_CAMP_BATTLE);
}

void LobbyCampBattleManager::doButtonDefenceDeck() {
    editsDefenceDeck = true;
    editDeck(DECK_MODE_CAMP_BATTLE, 0.7f);
}
