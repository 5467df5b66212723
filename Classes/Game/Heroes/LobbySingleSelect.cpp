/*
 * Draws the two halves of a screen that fills one slot: a panel about the shown record and a
 * scrolling list with a row for each entry of the account's display list. A tap on a row goes to
 * the subclass through doButtonList, and selectEntry keeps the row's index and shows its record.
 * The panel then takes its texts and figure from the shown record. Keys, row texts and the
 * question of which record is chosen are left to the subclass.
 */
#include "Classes/Game/Heroes/LobbySingleSelect.h"

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

namespace {

// "mode".
enum SelectArt {
    ROW_LIST = 0,
    FRAME_LIST = 0,
    ROW_LIST_HEADS = 5,
    ROW_END_MARK = 26,

    FRAME_ENTRY = 0,
    FRAME_CHOSEN_ENTRY = 3,
    OBJECT_ICON = 1,
    OBJECT_CAPTION = 2,  // of a key

    ROW_INFO = 31,
    FRAME_TEXTS = 0,
    OBJECT_FIGURE = 1,
    OBJECT_KEYS = 2,
    OBJECT_NAME = 3,  // the stats follow
    FRAME_SKILLS = 1,
    FRAME_EMPTY_SKILL = 2,
};

// "common_mainmenu".
enum MenuArt { ROW_PANEL = 4, FRAME_PANEL = 1, ROW_GLOW = 8 };

enum SelectTicker { TICKER_PANEL = 0, TICKER_GLOW = 1 };

constexpr float slideOutSpeed = 12;
constexpr float markSize = 0.7f;

// Lengths of the layout, x aniScale.
constexpr Vec2 starShift{0, 30};
constexpr Vec2 enchantShift{0, 220};
constexpr Vec2 leftKeyShift{-30, 0};
constexpr Vec2 rightKeyShift{310, 0};

}  // namespace

LobbySingleSelect::LobbySingleSelect(const Look& screenLook)
    : LobbyDeckScreen(slideOutSpeed), look(screenLook), menuAni(graphics->findAnimation("common_mainmenu")) {}

// ---- The selection ----

void LobbySingleSelect::setRowsOfList() {
    // The row count is taken once, here, so this has to run again after the display list is filled
    // with another number of records.
    setRows({ROW_LIST, FRAME_LIST}, static_cast<int>(account->displayList.size()), look.rowHeight);
}

void LobbySingleSelect::selectEntry(int entry) {
    PlayerInfo* const record = entryAt(entry);
    // Leaves before selection is touched, so a bad index keeps both the old glow and the old
    // panel.
    if (!record) return;
    selection = entry;
    show(record);
}

// Rows further down lie at more negative positions: entry 3 with rows 100 high scrolls to -300,
// entry 0 to 0.
void LobbySingleSelect::scrollToSelection() { scrollTo(static_cast<float>(-selection * scroll.itemSize)); }

void LobbySingleSelect::setUnitInfoText() {
    const LobbyManager::StatTexts& stats = LobbyManager::Instance()->heroStatTexts;
    // The order matters: the name comes first and the stats follow, as their objects do from
    // OBJECT_NAME on. With nothing shown the former texts stay.
    if (const PlayerInfo* const record = shown())
        infoTexts = {record->text, stats.hp, stats.attack, stats.defence, stats.critical, stats.dodge};
}

// ---- The panel ----

void LobbySingleSelect::drawPanels(Vec2 pos, bool active) {
    const Art texts{ROW_INFO, FRAME_TEXTS};
    graphics->drawAniOneFrame(menuAni, pos, ROW_PANEL, FRAME_PANEL, &tickers[TICKER_PANEL]);
    drawInfoTexts(texts, OBJECT_NAME, pos);
    if (const PlayerInfo* const record = shown()) drawFigure(*record, placeOf(texts, OBJECT_FIGURE, pos));
    drawSkills({ROW_INFO, FRAME_SKILLS}, pos, look.skillSize, active);
    drawKeys(pos, active);
}

void LobbySingleSelect::drawFigure(const PlayerInfo& record, Vec2 pos) {
    LobbyManager* const lobby = LobbyManager::Instance();
    // drawHeroAni gets only a place and a size, so the figure depends on what LobbyManager holds
    // at that moment, not on the record passed in here.
    lobby->drawHeroAni(pos, look.figureSize);
    // A hero has neither stars nor an enchant level drawn on it; the other kinds get both.
    if (record.get(PLAYER_KIND) == KIND_HERO) return;

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(markSize);
    lobby->drawHeroStar(pos + starShift * graphics->aniScale, record.get(PLAYER_EVOLUTION));
    lobby->drawHeroEnchantLevel(pos + enchantShift * graphics->aniScale, record.get(PLAYER_GRADE),
                                record.get(PLAYER_ENCHANT));
}

void LobbySingleSelect::drawEmptySkill(Vec2 pos, float size, bool /*active*/) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    draw({ROW_INFO, FRAME_EMPTY_SKILL}, pos);
}

// Both keys hang from the same object: the left one 30 to its left, the right one 310 to its
// right, so they are 340 apart before scaling.
Vec2 LobbySingleSelect::keyPlace(KeySide side, Vec2 pos) const {
    const Vec2 shift = side == LEFT_KEY ? leftKeyShift : rightKeyShift;
    return placeOf({ROW_INFO, FRAME_TEXTS}, OBJECT_KEYS, pos) + shift * graphics->aniScale;
}

// The text is written into the animation's row itself, so a caption has to be set before the key
// that shows it is drawn.
void LobbySingleSelect::setCaption(int text) {
    graphics->setObjStrAllFrame(mainAni, ROW_KEYS, OBJECT_CAPTION, graphics->getStrData(text));
}

void LobbySingleSelect::drawKey(int frame, Vec2 place, ButtonAction action, bool active, bool badge) {
    graphics->drawButton(mainAni, ROW_KEYS, frame, frame + 1, place, std::move(action), active, nullptr,
                         badge);
}

// ---- The list ----

void LobbySingleSelect::drawList(Vec2 pos, bool active) {
    const Art window{ROW_LIST, FRAME_LIST};
    draw({ROW_LIST_HEADS, look.headFrame}, pos);
    draw(window, pos);
    RowList::draw(scroll, areaOf(window, pos), active,
                  [&](int entry, Vec2 middle) { drawEntry(entry, middle, active); });
}

void LobbySingleSelect::drawEntry(int entry, Vec2 pos, bool active) {
    PlayerInfo* const record = entryAt(entry);
    // The list may have become shorter than the row count the scroll still has.
    if (!record) return;

    // chosen() is the record in the deck's slot and selection the row the panel is about; one row
    // can be both, and then gets this frame and the glow.
    const int frame = record == chosen() ? FRAME_CHOSEN_ENTRY : FRAME_ENTRY;
    graphics->drawButton(
        mainAni, ROW_ENTRIES, frame, frame, pos, [this, entry](int) { doButtonList(entry); }, active,
        &scroll);
    // The icon's place is read from the plain frame for the chosen row too, so icons don't move
    // when the choice changes.
    LobbyManager::Instance()->drawPlayerIcon(placeOf({ROW_ENTRIES, FRAME_ENTRY}, OBJECT_ICON, pos), record,
                                             look.iconSize, false, false, false);
    drawEntryTexts(entry, *record, pos);
    if (entry == scroll.itemCount - 1) draw({ROW_END_MARK, 0}, pos);
    // Comes last so that the glow lies over the row's frame, icon and texts.
    if (entry == selection) graphics->drawAni(menuAni, pos, ROW_GLOW, &tickers[TICKER_GLOW]);
}

std::string LobbySingleSelect::levelText(const PlayerInfo& record) {
    // At least two digits: level 7 reads 07 and level 120 stays 120. The space at the end
    // separates what a caller appends.
    return formatText("<cFF9600>Lv.</c><cFFFFFF>%02d</c> ", {record.get(PLAYER_LEVEL)});
}
