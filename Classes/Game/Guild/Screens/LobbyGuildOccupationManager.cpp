/*
 * Draws the map of lands that two guilds contest, works out both sides' scores and runs three
 * popups above it. The constructor deals out the lands and reads the scoring table; init() then
 * counts lines and lands into own and enemy, which the panels and the ratio bar read when drawn.
 * subState steers it all: INTRO drops the flags in, IDLE lets the map be pressed, and the other
 * values name the open popup. A closing popup keeps its subState until its animation has ended, so
 * it goes on being drawn.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildOccupationManager.h"

#include <algorithm>
#include <cmath>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/KSRandomUtility.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/KSUtil.h"
#include "engine/text/PlainText.h"

namespace {

constexpr int textTitle = 253;

// "guild"
enum MapArt {
    ROW_MAP = 8,
    FRAME_BACKGROUND = 0,
    FRAME_BAR = 1,
    FRAME_BAR_ENEMY = 2,
    FRAME_BAR_OWN = 3,
    FRAME_BAR_DIVIDER = 4,
    FRAME_OWN_PANEL = 5,  // each is followed by the frame of its figures
    FRAME_ENEMY_PANEL = 7,
    OBJECT_EMBLEM = 1,
    FRAME_OWN_MARK = 9,
    FRAME_RULES_KEY = 10,
    FRAME_RANKING_KEY = 11,
    FRAME_CONTRIBUTION_KEY = 12,

    // An object for each land.
    FRAME_OWN_GROUND = 13,
    FRAME_ENEMY_GROUND = 14,
    FRAME_BORDERS = 15,  // and an area
    FRAME_OWN_FLAGS = 16,
    FRAME_ENEMY_FLAGS = 17,
    FRAME_NEUTRALS = 18,

    // Each of the 14 lines has its own row, 12 to 25.
    ROW_FIRST_LINE = 12,  // the values of its first frame are its lands
};

// The ranking and the contributions number the frames and objects of a line alike, so drawLine()
// serves both and needs just the row.
enum PopupArt {
    ROW_RULES = 9,
    ROW_CONTRIBUTION = 10,
    ROW_RANKING = 11,
    FRAME_PANEL = 0,
    OBJECT_OWN_RANKING = 11,
    OBJECT_OWN_CONTRIBUTION = 14,
    FRAME_LINE = 1,
    FRAME_LINE_TEXTS = 2,
    OBJECT_PICTURE = 1,
    OBJECT_NAME = 2,
    OBJECT_SCORE = 3,

    // In ROW_CONTRIBUTION.
    FRAME_PREVIOUS_CATEGORY = 3,
    FRAME_NEXT_CATEGORY = 4,
    FRAME_RANK = 5,  // three medals, then the text for other ranks
    OBJECT_RANK_TEXT = 3,
};

// Both bonuses are stored in parts of 10,000: a 500 in the table becomes 0.05, which the panel
// shows as 5%.
enum ScoreColumn { COLUMN_PER_LAND = 0, COLUMN_BONUS_BASE = 1, COLUMN_BONUS_STEP = 2 };
constexpr float bonusUnit = 10000;

constexpr int landsInLine = 6;
// Ticker 0 runs the background. The lines take tickers 5 to 18, one each, so that they don't share
// a ticker with it or with each other.
constexpr int firstLineTicker = 5;
constexpr int categories = 4;
constexpr float introSpeed = 10;  // parts of the way, a second
constexpr float firstJitter = 2;
constexpr float panelEmblemSize = 0.8f;
constexpr float linePictureSize = 0.7f;
constexpr int selectionColor = 0xFFD25E;

// In units of the art.
constexpr float introStart = -300;
constexpr float barAboveBottom = 40;
constexpr float keysAboveBottom = 10;
constexpr float lineHeight = 100;

// What the server doesn't tell.
constexpr int enemyEdge = 0;
constexpr int enemySymbol = 0;
constexpr int bestScore = 15000;
constexpr int scoreStep = 120;
constexpr int ownScore = 563;
constexpr int ownContribution = 1130;
constexpr int ownRank = 99;

std::string withCommas(int value) { return KSUtil::shortNumber(value); }

// A reference to the guild screen's own list, not a copy, so its length can change while the
// ranking is open.
const auto& browsedGuilds() { return LobbyManager::Instance()->screen<LobbyGuildManager>()->guilds; }

}  // namespace

// The lands are dealt here and not in init(), so opening the screen again shows the same map.
LobbyGuildOccupationManager::LobbyGuildOccupationManager() {
    for (Owner& owner : lands) owner = static_cast<Owner>(KSRandomUtility::getRandomIntValue(EMPTY, ENEMY));

    const KSExcel& table = DesignTables::table(TABLE_GUILD_WAR_SCORE);
    scorePerLand = table.getInt(0, COLUMN_PER_LAND);
    bonusBase = static_cast<float>(table.getInt(0, COLUMN_BONUS_BASE)) / bonusUnit;
    bonusStep = static_cast<float>(table.getInt(0, COLUMN_BONUS_STEP)) / bonusUnit;
}

// The animation has to be found before setBingo(), because holdsLine() reads from it which lands
// form a line.
void LobbyGuildOccupationManager::init() {
    mainAni = graphics->findAnimation("guild");
    setState(0);
    resetFade(FADE_UNDIM, 0);
    resetTicker();
    selectedLand = -1;
    barJitter = firstJitter;
    setBingo();
    setLandLordNum();
    // All layers wait above the top edge, already at the right x, so the intro moves them in
    // height alone.
    layers.fill({graphics->screenCentre.x, introStart * graphics->aniScale});
    subState = INTRO;
}

void LobbyGuildOccupationManager::paint() {
    // Just IDLE makes the map active: during the intro and under a popup it is drawn, but its keys
    // are passed as inactive.
    if (state == 0) drawMain(subState == IDLE);
}

void LobbyGuildOccupationManager::doButtonBack() {
    LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
}

// ---- The score ----

bool LobbyGuildOccupationManager::holdsLine(Owner owner, int line) const {
    // Without the art there is no telling which lands make up the line, so nobody holds it.
    if (!mainAni || !mainAni->frameAt(ROW_FIRST_LINE + line, 0)) return false;
    for (int i = 0; i < landsInLine; ++i) {
        // The frame's values are indexes into lands. One outside 0 to 35 makes the line fail
        // instead of reading beyond the array.
        const int land = graphics->getFrameInfo(mainAni, ROW_FIRST_LINE + line, 0, i);
        if (land < 0 || land >= landCount || lands[land] != owner) return false;
    }
    return true;
}

void LobbyGuildOccupationManager::setBingo() {
    // The counts start from zero because init() can run again on the same object.
    own.lines = enemy.lines = 0;
    for (int line = 0; line < lineCount; ++line) {
        // The player's lines are remembered one by one, as drawMain() lights them up. The enemy's
        // are needed as a count.
        litLines[line] = holdsLine(OWN, line);
        if (litLines[line]) ++own.lines;
        if (holdsLine(ENEMY, line)) ++enemy.lines;
    }
}

void LobbyGuildOccupationManager::setLandLordNum() {
    own.lands = static_cast<int>(std::ranges::count(lands, OWN));
    enemy.lands = static_cast<int>(std::ranges::count(lands, ENEMY));
}

float LobbyGuildOccupationManager::bonusOf(const Side& side) const {
    // The first line brings the base and each further one a step. With a base of 0.1 and a step of
    // 0.05, three lines give 0.1 + 2 * 0.05 = 0.2.
    return side.lines == 0 ? 0 : bonusBase + static_cast<float>(side.lines - 1) * bonusStep;
}

// ---- The map ----

void LobbyGuildOccupationManager::drawMain(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    graphics->drawAniOneFrameCenter(mainAni, ROW_MAP, FRAME_BACKGROUND, &tickers[0]);
    lobby->drawLobbyHeader(true, graphics->getStrData(textTitle));
    graphics->drawAniOneFrameCenter(mainAni, ROW_MAP, FRAME_BORDERS, nullptr);

    // The layers move before the lands are drawn, so the lands use this frame's positions. If the
    // intro ends here, the lines below light up in the same frame, while active stays false until
    // the next one.
    if (subState == INTRO) procIntro();
    for (int land = 0; land < landCount; ++land) drawLand(land, active);
    for (int line = 0; line < lineCount && subState != INTRO; ++line) {
        if (litLines[line])
            graphics->drawAniCenter(mainAni, ROW_FIRST_LINE + line, &tickers[firstLineTicker + line]);
    }

    const GuildInfo& guild = UserDataManager::Instance()->guild;
    const Vec2 left{0, graphics->screenCentre.y};
    drawScore(own, FRAME_OWN_PANEL, left, guild.edge, guild.symbol);
    graphics->drawAniOneFrame(mainAni, left, ROW_MAP, FRAME_OWN_MARK, nullptr);
    drawScore(enemy, FRAME_ENEMY_PANEL, {graphics->screenWidth, left.y}, enemyEdge, enemySymbol);
    drawRatioBar();
    drawKeys(active);
    drawFade();
    // The popup comes last, so that it covers the map, the keys and the fade.
    if (subState != IDLE && subState != INTRO) drawPopup();
}

bool LobbyGuildOccupationManager::hasArrived(int layer) const {
    // Each step covers just a part of the remaining way, so the exact centre may not be reached.
    // Equal rounded heights count as arrived.
    return std::round(layers[layer].y) == std::round(graphics->screenCentre.y);
}

void LobbyGuildOccupationManager::procIntro() {
    // A frame of 0.02 s covers a fifth of the remaining way, which makes the fall slow down
    // towards its end. From 0.1 s on the share stays at 1, or a long frame would carry the layer
    // past the centre.
    const float share = std::min(graphics->frameTime * introSpeed, 1.0f);
    for (int layer = 0; layer < LAYERS; ++layer) {
        layers[layer] = layers[layer] + (graphics->screenCentre - layers[layer]) * share;
        // Layers after this one don't move until it has arrived, which makes them drop in the
        // order of the Layer enum: own, enemy, neutral.
        if (!hasArrived(layer)) return;
    }
    subState = IDLE;
    graphics->resetTouchInfo();  // a tap in the meantime would press a key now
}

void LobbyGuildOccupationManager::drawLand(int land, bool active) {
    const auto draw = [&](int frame, Vec2 pos) {
        graphics->drawAniOneObj(mainAni, pos, ROW_MAP, frame, land, nullptr);
    };
    if (lands[land] == EMPTY) return drawEmptyLand(land, active);
    if (lands[land] == NEUTRAL) return draw(FRAME_NEUTRALS, layers[LAYER_NEUTRAL]);

    const bool isOwn = lands[land] == OWN;
    const Layer layer = isOwn ? LAYER_OWN : LAYER_ENEMY;
    // The ground is coloured once the flags have landed. The borders are drawn again after it,
    // because it comes on top of those from drawMain().
    if (hasArrived(layer)) draw(isOwn ? FRAME_OWN_GROUND : FRAME_ENEMY_GROUND, graphics->screenCentre);
    draw(FRAME_BORDERS, graphics->screenCentre);
    draw(isOwn ? FRAME_OWN_FLAGS : FRAME_ENEMY_FLAGS, layers[layer]);
}

void LobbyGuildOccupationManager::drawEmptyLand(int land, bool active) {
    // The area in the art is relative to the middle of the map, so the screen's centre is added to
    // get a place on the screen.
    const float x = graphics->screenCentre.x + graphics->getAreaX(mainAni, ROW_MAP, FRAME_BORDERS, land);
    const float y = graphics->screenCentre.y + graphics->getAreaY(mainAni, ROW_MAP, FRAME_BORDERS, land);
    const float width = graphics->getAreaW(mainAni, ROW_MAP, FRAME_BORDERS, land);
    const float height = graphics->getAreaH(mainAni, ROW_MAP, FRAME_BORDERS, land);
    graphics->drawEmptyButton(x, y, width, height, [this, land](int) { doButtonLandClick(land); }, active);
    if (land != selectedLand) return;

    const KSDrawGuard guard(*graphics);
    graphics->setColor(selectionColor);
    graphics->drawRect(x, y, width, height);
}

void LobbyGuildOccupationManager::drawScore(const Side& side, int panelFrame, Vec2 pos, int edge,
                                            int symbol) {
    const int score = side.lands * scorePerLand;
    const float bonus = bonusOf(side);
    // The order has to match the objects 0 to 4 of the figures' frame. As an example, 10 lands at
    // 50 points make 500, and a bonus of 0.2 raises the last figure to 600.
    const std::string figures[] = {
        std::to_string(side.lands),
        withCommas(score),
        std::to_string(side.lines),
        app::Format("%.0f%%", bonus * 100),
        withCommas(static_cast<int>(static_cast<float>(score) + static_cast<float>(score) * bonus)),
    };
    graphics->drawAniOneFrame(mainAni, pos, ROW_MAP, panelFrame, nullptr);
    // The texts go into the art first, since both sides are drawn with the same code and the frame
    // shows what was set last.
    for (int object = 0; object < std::ssize(figures); ++object)
        graphics->setObjStr(mainAni, ROW_MAP, panelFrame + 1, object, figures[object]);
    graphics->drawAniOneFrame(mainAni, pos, ROW_MAP, panelFrame + 1, nullptr);
    LobbyGuildManager::drawCampIcon(graphics->getObjPos(mainAni, ROW_MAP, panelFrame, OBJECT_EMBLEM, &pos),
                                    edge, symbol, panelEmblemSize);
}

// The border between the two sides trembles.
void LobbyGuildOccupationManager::drawRatioBar() {
    const Vec2 pos{graphics->screenCentre.x, graphics->screenHeight - barAboveBottom * graphics->aniScale};
    graphics->drawAniOneFrame(mainAni, pos, ROW_MAP, FRAME_BAR, nullptr);
    // With no land on either side there is no ratio, and the division below would be by zero.
    // Empty and neutral lands don't count in it.
    if (own.lands + enemy.lands == 0) return;

    const Rect bar = graphics->placedArea(mainAni, ROW_MAP, FRAME_BAR, pos);
    const float ratio = static_cast<float>(own.lands) / static_cast<float>(own.lands + enemy.lands);
    // With 12 lands against 6, a bar 300 wide gives 200 to the player, which the jitter turns into
    // 202 and 198 by turns. A player without land would get -2 every other frame, hence the lower
    // bound of 0.
    const float ownWidth = std::max(barJitter + ratio * bar.width, 0.0f);
    graphics->drawAniOneFrame(mainAni, pos, ROW_MAP, FRAME_BAR_ENEMY, nullptr);
    // The enemy's colour fills the whole bar and the player's is laid over its left part. The clip
    // must be lifted before the divider, which stands right on its edge and would be cut.
    graphics->setClip(bar.x, bar.y, ownWidth, bar.height, false);
    graphics->drawAniOneFrame(mainAni, pos, ROW_MAP, FRAME_BAR_OWN, nullptr);
    graphics->reSetClip();
    // When one side has all the held lands there is no border to mark.
    if (own.lands > 0 && enemy.lands > 0)
        graphics->drawAniOneFrame(mainAni, bar.x + ownWidth, pos.y, ROW_MAP, FRAME_BAR_DIVIDER, nullptr);
    // Changing the sign after each drawing moves the border to and fro between two places.
    barJitter = -barJitter;
}

void LobbyGuildOccupationManager::drawKeys(bool active) {
    const float y = graphics->screenHeight - keysAboveBottom * graphics->aniScale;
    const auto drawKey = [&](int frame, float x, void (LobbyGuildOccupationManager::*press)()) {
        graphics->drawButton(mainAni, ROW_MAP, frame, frame, {x, y}, active,
                             [this, press](int) { (this->*press)(); });
    };
    drawKey(FRAME_RULES_KEY, 0, &LobbyGuildOccupationManager::doButtonRule);
    drawKey(FRAME_RANKING_KEY, graphics->screenWidth, &LobbyGuildOccupationManager::doButtonRanking);
    drawKey(FRAME_CONTRIBUTION_KEY, graphics->screenWidth,
            &LobbyGuildOccupationManager::doButtonContribution);
}

// ---- The popups ----

void LobbyGuildOccupationManager::openPopup(SubState popup) {
    // Leaving IDLE is also what switches off the map's keys in paint().
    subState = popup;
    popupCanvas.openPopup();
}

void LobbyGuildOccupationManager::doButtonRanking() {
    openPopup(RANKING);
    setScrollRanking();
}

void LobbyGuildOccupationManager::doButtonContribution() {
    openPopup(CONTRIBUTION);
    category = 0;
}

void LobbyGuildOccupationManager::doButtonRule() { openPopup(RULES); }

void LobbyGuildOccupationManager::doButtonContributeCategory(int step) {
    // Adding the number of categories keeps the sum from going negative: a step back from 0 gives
    // (0 - 1 + 4) % 4 = 3, and a step on from 3 gives 8 % 4 = 0.
    category = (category + step + categories) % categories;
}

// This just starts the closing. subState stays as it is, and drawPopup() sets it back to IDLE at
// the end.
void LobbyGuildOccupationManager::doHidePopup() { popupCanvas.hidePopup(0, true); }

void LobbyGuildOccupationManager::drawPopup() {
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();
    const auto hide = [this](int) { doHidePopup(); };
    // A tap anywhere closes the popup, unless a control registered after this one takes it. That
    // is why it comes before the popup's own keys.
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, hide);
    graphics->setBackButtonAction(hide);

    if (subState == RANKING) drawGuildRanking();
    if (subState == CONTRIBUTION) drawMemberContribution();
    if (subState == RULES) drawRule();
    if (popupCanvas.getPopupScale()) subState = IDLE;
}

void LobbyGuildOccupationManager::setScrollRanking() {
    const KSDrawGuard guard(*graphics);
    // The window is measured at full size, since drawGuildRanking() may call this in the middle of
    // drawing a popup that has a scale of its own.
    graphics->setAniSize(1);
    const Rect window = graphics->placedArea(mainAni, ROW_RANKING, FRAME_PANEL, graphics->screenCentre);
    graphics->setScroll(scroll, window, static_cast<int>(browsedGuilds().size()),
                        lineHeight * graphics->aniScale);
}

void LobbyGuildOccupationManager::drawGuildRanking() {
    const auto drawGuild = [this](Vec2 pos, const auto& guild, int score, int rank) {
        const KSDrawGuard guard(*graphics);
        LobbyGuildManager::drawCampIcon(drawLine(ROW_RANKING, pos, guild.name, score, rank), guild.edge,
                                        guild.symbol, linePictureSize * popupCanvas.popupScale);
    };
    graphics->drawAniOneFrameCenter(mainAni, ROW_RANKING, FRAME_PANEL, nullptr);

    // The end of a drag in the list is no tap that closes it.
    const Rect& window = scroll.clip;
    graphics->drawEmptyButton(window.x, window.y, window.width, window.height, ButtonAction([](int) {}));
    // This has to come before the rows are drawn: they index the guild list directly, and a list
    // that has become shorter would be read past its end.
    if (scroll.itemCount != std::ssize(browsedGuilds())) setScrollRanking();
    RowList::draw(scroll, scroll.clip, true, [&](int row, Vec2 pos) {
        // The scores fall evenly from the top: row 0 shows 15000 with rank 1, row 3 shows 15000 -
        // 3 * 120 = 14640 with rank 4.
        drawGuild(pos, *browsedGuilds()[row], bestScore - scoreStep * row, row + 1);
    });
    drawGuild(graphics->getObjPos(mainAni, ROW_RANKING, FRAME_PANEL, OBJECT_OWN_RANKING),
              UserDataManager::Instance()->guild, ownScore, ownRank);
}

// The server tells nothing of the other members.
void LobbyGuildOccupationManager::drawMemberContribution() {
    graphics->drawAniOneFrameCenter(mainAni, ROW_CONTRIBUTION, FRAME_PANEL, nullptr);
    for (const int frame : {FRAME_PREVIOUS_CATEGORY, FRAME_NEXT_CATEGORY}) {
        const int step = frame == FRAME_NEXT_CATEGORY ? 1 : -1;
        graphics->drawButton(mainAni, ROW_CONTRIBUTION, frame, frame, graphics->screenCentre,
                             [this, step](int) { doButtonContributeCategory(step); });
    }

    const UserDataManager& account = *UserDataManager::Instance();
    const Vec2 pos = graphics->getObjPos(mainAni, ROW_CONTRIBUTION, FRAME_PANEL, OBJECT_OWN_CONTRIBUTION);
    const Vec2 picture = drawLine(ROW_CONTRIBUTION, pos, account.nickname, ownContribution, ownRank);
    LobbyManager::Instance()->drawPlayerIcon(picture, account.stageDeck.getLeader(), linePictureSize, false,
                                             false, false);
}

void LobbyGuildOccupationManager::drawRule() {
    graphics->drawAniOneFrameCenter(mainAni, ROW_RULES, FRAME_PANEL, nullptr);
}

// Returns the picture's place instead of drawing it, because the ranking puts a guild's emblem
// there and the contributions a hero's icon.
Vec2 LobbyGuildOccupationManager::drawLine(int row, Vec2 pos, const std::string& name, int score, int rank) {
    graphics->drawAniOneFrame(mainAni, pos, row, FRAME_LINE, nullptr);
    // All lines of a popup reuse the same text objects, so name and score must be set anew before
    // each line is drawn.
    graphics->setObjStr(mainAni, row, FRAME_LINE_TEXTS, OBJECT_NAME,
                        plainText(name, LobbyGuildManager::longestName));
    graphics->setObjStr(mainAni, row, FRAME_LINE_TEXTS, OBJECT_SCORE, withCommas(score));
    graphics->drawAniOneFrame(mainAni, pos, row, FRAME_LINE_TEXTS, nullptr);
    drawRankNumber(pos, rank);
    return graphics->getObjPos(mainAni, row, FRAME_LINE_TEXTS, OBJECT_PICTURE, &pos);
}

void LobbyGuildOccupationManager::drawRankNumber(Vec2 pos, int rank) {
    // Ranks count from 1. Ranks 1 to 3 pick the medals, objects 0 to 2, and anything from 4 on
    // ends at object 3, which takes the number as text. Both popups use the art in the
    // contributions' row.
    const int object = std::min(rank - 1, static_cast<int>(OBJECT_RANK_TEXT));
    if (object == OBJECT_RANK_TEXT)
        graphics->setObjStr(mainAni, ROW_CONTRIBUTION, FRAME_RANK, object, std::to_string(rank));
    graphics->drawAniOneObj(mainAni, pos, ROW_CONTRIBUTION, FRAME_RANK, object, nullptr);
}
