/*
 * Fills and draws the deck editor: the shown record's info, the deck's places and a scrolling list
 * of heroes and units. deckMode picks a Layout, which gives the places, their sizes and the first
 * deck slot, while mode() supplies the deck and says who may join. setScorll() builds
 * account->displayList with the heroes first and keeps their number in heroEntries. drawRow()
 * needs both to turn a row into entries, so they must change together, as they do when another
 * class tab is tapped.
 */
#include "Classes/Game/Heroes/LobbyUnitSelect.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"

// What the editor lists and draws.

namespace {

// "mode".
enum EditorArt {
    ROW_PANELS = 2,
    ROW_CLASS_TABS = 8,  // two frames for each, the selected look first
    ROW_SCREEN = 69,

    FRAME_FOREGROUND = 1,

    FRAME_DECK_PANEL = 21,
    FRAME_LED_DECK = 2,  // the first objects of a deck's frame are its places
    FRAME_HERO_BATTLE_DECK = 3,
    FRAME_WARIGARI_DECK = 4,
    FRAME_WORLD_BOSS_DECK = 41,

    FRAME_INFO = 27,
    OBJECT_FIGURE = 1,
    OBJECT_NAME = 4,
    FRAME_STAT_NAMES = 14,
    FRAME_SKILLS = 15,
    FRAME_STATS = 16,
    OBJECT_FIRST_STAT = 6,
    FRAME_TO_HEROES = 17,
    FRAME_TO_UNITS = 18,
    FRAME_LIST = 20,

    FRAME_USED_UP = 28,
    FRAME_IN_DECK = 29,
    FRAME_FREE = 30,
    FRAME_USES_LEFT = 33,
    OBJECT_USES = 1,
};

enum GeneralText {
    TEXT_GUILD_DUNGEON = 28,
    TEXT_SECONDS = 31,
    TEXT_CAMPAIGN = 90,
    TEXT_HERO_BATTLE = 92,
    TEXT_WORLD_BOSS = 98,
    TEXT_BOSS_DUNGEON = 254,
    TEXT_POWER = 375,
    TEXT_CAMP_DEFENCE = 499,
    TEXT_CAMP_OFFENCE = 500,
    TEXT_INFINITY = 734,
};

constexpr int classTabs = 5;
constexpr int columns = 4;
constexpr float slideOutSpeed = 9.6f;

constexpr float starSize = 0.7f;
constexpr float skillSize = 0.7f;
constexpr float entrySize = 1.05f;
constexpr float newMarkSize = 0.5f;

// Lengths of the layout, x aniScale.
constexpr float columnWidth = 120;
constexpr float rowHeight = 150;
constexpr Vec2 starShift{0, 30};
constexpr Vec2 leaderMarkShift{0, 7};
constexpr Vec2 memberMarkShift{0, 13};
constexpr Vec2 entryShift{0, -10};  // leaves room for its mark
constexpr Vec2 entryMarkShift{0, 18};
constexpr Vec2 newMarkShift{0, -50};

// Rounds up: 5 entries take (5 + 3) / 4 = 2 rows, 4 take 1 and none take 0.
int rowsOf(int entries) { return (entries + columns - 1) / columns; }

}  // namespace

LobbyUnitSelect::LobbyUnitSelect() : LobbyDeckScreen(slideOutSpeed) {}

const LobbyUnitSelect::Layout& LobbyUnitSelect::layout() const {
    // This one serves every mode without a case of its own below. In heroBattle, place 0 is the
    // deck's slot 1, and warigari has just one place.
    static constexpr Layout led{FRAME_LED_DECK, 17, DECK_LEADER, 6, 1.3f, 1, true};
    static constexpr Layout heroBattle{FRAME_HERO_BATTLE_DECK, 13, 1, 4, 1.2f, 1.2f, false};
    static constexpr Layout worldBoss{FRAME_WORLD_BOSS_DECK, 19, DECK_LEADER, 6, 1, 1, false};
    static constexpr Layout warigari{FRAME_WARIGARI_DECK, 7, DECK_LEADER, 1, 1.2f, 1.2f, false};
    switch (deckMode) {
        case DECK_MODE_HERO_BATTLE: return heroBattle;
        case DECK_MODE_WORLD_BOSS: return worldBoss;
        case DECK_MODE_WARIGARI: return warigari;
        default: return led;
    }
}

std::string LobbyUnitSelect::title() const {
    switch (deckMode) {
        case DECK_MODE_CAMPAIGN: return graphics->getStrData(TEXT_CAMPAIGN);
        case DECK_MODE_HERO_BATTLE: return graphics->getStrData(TEXT_HERO_BATTLE);
        case DECK_MODE_WORLD_BOSS: return graphics->getStrData(TEXT_WORLD_BOSS);
        case DECK_MODE_BOSS_DUNGEON: return graphics->getStrData(TEXT_BOSS_DUNGEON);
        case DECK_MODE_CAMP_BATTLE:
            return graphics->getStrData(mode().isCampDefence() ? TEXT_CAMP_DEFENCE : TEXT_CAMP_OFFENCE);
        case DECK_MODE_INFINITY: return graphics->getStrData(TEXT_INFINITY);
        case DECK_MODE_GUILD_DUNGEON: return graphics->getStrData(TEXT_GUILD_DUNGEON);
        default: return "";
    }
}

// ---- The list and the shown record ----

void LobbyUnitSelect::init() {
    // Before open(), so that a class chosen on an earlier visit doesn't narrow the list.
    classTab = allClasses;
    open();
    setSlotUnitInfo();

    PlayerInfo* const taught = account->findUnit(Taught::enchantedUnit);
    // In the enchant tutorial, the unit it teaches with replaces the one shown from the deck,
    // provided the list holds it.
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_ENCHANT) && selectEntryOf(taught))
        show(taught);
}

void LobbyUnitSelect::setScorll() {
    std::vector<int>& list = account->displayList;
    list.clear();
    // The list holds numbers, not records: a hero's entry is its index in account->heroes plus
    // firstHeroEntry.
    for (int i = 0; i < std::ssize(account->heroes); ++i) {
        const PlayerInfo& hero = *account->heroes[i];
        if (hero.get(PLAYER_OWNED) && (classTab == allClasses || hero.get(PLAYER_CLASS) == classTab))
            list.push_back(UserDataManager::firstHeroEntry + i);
    }
    // Taken while the list holds heroes alone: setUnitSort() is given it, and drawRow() looks for
    // the units behind it.
    heroEntries = static_cast<int>(list.size());

    int rows = rowsOf(heroEntries);
    if (deckMode == DECK_MODE_WARIGARI) {
        account->arrangeHeroList();
        // No units are asked for in this mode. The list gets twice the heroes' rows, and drawRow()
        // leaves those empty that the entries don't reach.
        rows *= 2;
    } else {
        // Heroes and units never share a row: 5 heroes and 9 units take 2 + 3 = 5 rows, where 14
        // entries in one run would take 4.
        rows += rowsOf(LobbyManager::Instance()->setUnitSort(deckMode, heroEntries, true, classTab));
    }
    setRows({ROW_PANELS, FRAME_LIST}, rows, rowHeight);
}

void LobbyUnitSelect::doButtonListTap(int tab) {
    if (tab == classTab) return;
    classTab = tab;
    setScorll();
}

bool LobbyUnitSelect::selectEntryOf(const PlayerInfo* record) {
    const int entry = entryOf(record);
    if (entry < 0) return false;
    selection = entry;
    return true;
}

void LobbyUnitSelect::setSlotUnitInfo() {
    selectedSlot = 0;
    PlayerInfo* const first = recordAt(0);
    selectEntryOf(first);
    // With place 0 empty, the list's first record is shown instead; drawInfo() also copes with
    // none.
    show(first ? first : account->getPlayerInList(0));
}

void LobbyUnitSelect::setUnitInfoText() {
    const LobbyManager::StatTexts& stats = LobbyManager::Instance()->heroStatTexts;
    const PlayerInfo& record = *shown();
    // Milliseconds to seconds, divided in floating point to keep the fraction: 4500 gives 4.5,
    // which the text shows as 4.50.
    double cooldown = record.get(PLAYER_SUMMON_COOLDOWN) / 1000.0;
    if (ownsBuilding(BUILDING_COST)) cooldown *= production(BUILDING_COOLDOWN) / 10000.0;
    // In the order of the frame's objects, since drawInfoTexts() is told only the first of them.
    infoTexts = {
        stats.hp,
        stats.attack,
        stats.defence,
        formatText("%.2f%s", {cooldown, graphics->getStrData(TEXT_SECONDS)}),
        std::to_string(deployCost(record)),
        std::to_string(record.get(PLAYER_SQUAD_SIZE)),
    };
}

// ---- The panels ----

void LobbyUnitSelect::paint() {
    // The guild's boss has gone, and its decks with it.
    if (subState == IDLE && !mode().deck()) doButtonPrev();
    // Still painted when the deck has gone, so whatever uses the deck must allow for null, as
    // drawDeck() and drawEntry() do.
    LobbyDeckScreen::paint();
}

void LobbyUnitSelect::drawPanels(Vec2 pos, bool active) {
    drawInfo(pos, active);
    drawDeck(pos, active);

    const auto drawKey = [&](int frame, Manager manager, bool badge) {
        graphics->drawButton(
            mainAni, ROW_PANELS, frame, frame, pos,
            [this, manager](int) { doButtonMoveManagerDeckChange(manager); }, active, nullptr, badge);
    };
    drawKey(FRAME_TO_HEROES, HERO_MANAGER, account->badges.hero);
    drawKey(FRAME_TO_UNITS, UNIT_MANAGER, account->badges.unit);
}

void LobbyUnitSelect::drawInfo(Vec2 pos, bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    const PlayerInfo* const record = shown();
    graphics->setObjStr(mainAni, ROW_PANELS, FRAME_INFO, OBJECT_NAME, record ? record->text : " ");
    draw({ROW_PANELS, FRAME_INFO}, pos);

    const Vec2 figure = placeOf({ROW_PANELS, FRAME_INFO}, OBJECT_FIGURE, pos);
    if (record) lobby->drawHeroAni(figure, 1);
    if (record && record->get(PLAYER_KIND) == KIND_UNIT) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(starSize);
        lobby->drawHeroStar(figure + starShift * graphics->aniScale, record->get(PLAYER_EVOLUTION));
    }
    draw({ROW_PANELS, FRAME_STAT_NAMES}, pos);
    drawInfoTexts({ROW_PANELS, FRAME_STATS}, OBJECT_FIRST_STAT, pos);
    drawSkills({ROW_PANELS, FRAME_SKILLS}, pos, skillSize, active);
}

// It takes a button too, since the tutorials know those behind it by their numbers.
void LobbyUnitSelect::drawEmptySkill(Vec2 pos, float size, bool active) {
    LobbyManager::Instance()->drawSkillIcon(pos, nullptr, size, true, false);
    addIconButton(pos, size, [](int) {}, active);
}

void LobbyUnitSelect::drawDeck(Vec2 pos, bool active) {
    const Layout& slots = layout();
    const Art panel{ROW_PANELS, slots.frame};
    NormalBattleInfo* const deck = mode().deck();
    graphics->setObjStr(
        mainAni, panel.row, panel.frame, slots.powerObject,
        graphics->getStrData(TEXT_POWER) + " " + std::to_string(deck ? deck->getTotalPower() : 0));
    draw({ROW_PANELS, FRAME_DECK_PANEL}, pos);
    draw(panel, pos);

    for (int place = 0; place < slots.places; ++place) {
        const Vec2 slot = placeOf(panel, place, pos);
        const float size = place == 0 ? slots.firstSize : slots.size;
        // The button hands over the place in the panel, not the deck's slot. The two differ by the
        // layout's firstSlot: in the hero battle, place 0 stands for slot 1.
        addIconButton(slot, size, [this, place](int) { doButtonDeck(place); }, active);
        drawSlot(place, slot, size);
    }
}

void LobbyUnitSelect::drawSlot(int place, Vec2 pos, float size) {
    const KSDrawGuard guard(*graphics);
    // The size is set here for all that follows, so drawPlayerIcon() gets a plain 1. The mark's
    // shift goes by aniScale alone, whatever the place's size.
    graphics->setAniSize(size);
    if (PlayerInfo* const record = recordAt(place)) {
        LobbyManager::Instance()->drawPlayerIcon(pos, record, 1, true, false, place == selectedSlot);
        drawUseLimit(record, pos + (place == 0 ? leaderMarkShift : memberMarkShift) * graphics->aniScale);
        return;
    }

    KSAnimationInfo* const common = GameManager::Instance()->mainAni;
    // An empty place gets a frame only in this mode; in the others, just the selected one shows,
    // by its highlight.
    if (deckMode == DECK_MODE_WARIGARI)
        graphics->drawAniOneFrame(common, pos, COMMON_ROW_ICON_FRAMES, 0, nullptr);
    if (place == selectedSlot) graphics->drawAniOneFrame(common, pos, COMMON_ROW_HIGHLIGHT, 0, nullptr);
}

// ---- The list ----

void LobbyUnitSelect::drawList(Vec2 pos, bool active) {
    for (int tab = 0; tab < classTabs; ++tab) {
        const int frame = 2 * tab + (tab == classTab ? 0 : 1);
        graphics->drawButton(
            mainAni, ROW_CLASS_TABS, frame, frame, pos, [this, tab](int) { doButtonListTap(tab); }, active);
    }
    const Art window{ROW_PANELS, FRAME_LIST};
    draw(window, pos);
    RowList::draw(scroll, areaOf(window, pos), active,
                  [&](int row, Vec2 middle) { drawRow(row, middle, active); });
    // Drawn last, so that it lies over the rows.
    draw({ROW_SCREEN, FRAME_FOREGROUND}, graphics->screenCentre);
}

void LobbyUnitSelect::drawRow(int row, Vec2 middle, bool active) {
    // Negative for the heroes' rows. With 5 heroes, row 1 starts at entry 4 and ends before 5,
    // which leaves one icon; row 2 is unit row 0 and starts at entry 5, right behind the heroes.
    const int unitRow = row - rowsOf(heroEntries);
    const int first = unitRow < 0 ? row * columns : heroEntries + unitRow * columns;
    const int end = unitRow < 0 ? heroEntries : static_cast<int>(account->displayList.size());
    // Where first lies past the end, the count is negative and the row stays empty.
    for (int column = 0; column < std::min(columns, end - first); ++column) {
        // Centres the four columns on middle: -1.5, -0.5, 0.5 and 1.5 times 120 give -180, -60, 60
        // and 180.
        const Vec2 shift = entryShift + Vec2{(column - (columns - 1) / 2.0f) * columnWidth, 0};
        drawEntry(first + column, middle + shift * graphics->aniScale, active);
    }
}

void LobbyUnitSelect::drawEntry(int entry, Vec2 pos, bool active) {
    PlayerInfo* const record = account->getPlayerInList(entry);
    if (!record) return;

    LobbyManager::Instance()->drawPlayerIcon(pos, record, entrySize, true, false, entry == selection);
    if (record->isNew) {
        const KSDrawGuard guard(*graphics);
        // Half of the size in force; the guard's block ends before the mark beneath the icon is
        // drawn.
        graphics->draw.size *= newMarkSize;
        graphics->drawAni(GameManager::Instance()->mainAni, pos + newMarkShift * graphics->aniScale,
                          COMMON_ROW_NEW, &record->ticker);
    }

    const Vec2 mark = pos + entryMarkShift * graphics->aniScale;
    if (!drawUseLimit(record, mark)) {
        const NormalBattleInfo* const deck = mode().deck();
        // Also true for a record that the mode doesn't let join, not just for one in the deck.
        // Without a deck, each record is marked as free.
        const bool fights = deck && (deck->isInSlot(record) || !mode().mayJoin(*record));
        draw({ROW_PANELS, fights ? FRAME_IN_DECK : FRAME_FREE}, mark);
    }
    addIconButton(pos, entrySize, [this, entry](int) { doButtonList(entry); }, active, &scroll);
}

// ---- What is left of a record's uses ----

bool LobbyUnitSelect::drawUseLimit(PlayerInfo* record, Vec2 pos) {
    // In the camp battle only the offence has a limit. On false nothing has been drawn, and
    // drawEntry() puts its own mark there.
    if (mode().isCampOffence()) {
        drawCampBattleInfo(record, pos);
    } else if (deckMode == DECK_MODE_INFINITY) {
        drawInfinityBattleInfo(record, pos);
    } else {
        return false;
    }
    return true;
}

void LobbyUnitSelect::drawCampBattleInfo(PlayerInfo* record, Vec2 pos) {
    if (!record) return;
    const bool mayFight = record->checkUseCampBattle();  // first: it forgets the uses of former days
    drawUsesLeft(*record, mayFight, record->campUses, pos);
}

void LobbyUnitSelect::drawInfinityBattleInfo(PlayerInfo* record, Vec2 pos) {
    if (!record) return;
    // A statement of its own, since C++ leaves the order of a call's arguments open and
    // infinityUses is to be read after the check.
    const bool mayFight = record->checkUseInfinityBattle();
    drawUsesLeft(*record, mayFight, record->infinityUses, pos);
}

void LobbyUnitSelect::drawUsesLeft(const PlayerInfo& record, bool mayFight, int uses, Vec2 pos) {
    // Being used up goes first, for units and heroes alike; of those that may still fight, only
    // heroes get a count.
    if (!mayFight) return draw({ROW_PANELS, FRAME_USED_UP}, pos);
    if (record.get(PLAYER_KIND) != KIND_HERO) return draw({ROW_PANELS, FRAME_FREE}, pos);

    // The text tells what is left, while uses counts what is spent: with 3 in all and 1 spent it
    // reads 2/3.
    graphics->setObjStr(
        mainAni, ROW_PANELS, FRAME_USES_LEFT, OBJECT_USES,
        std::to_string(PlayerInfo::heroUses - uses) + "/" + std::to_string(PlayerInfo::heroUses));
    draw({ROW_PANELS, FRAME_USES_LEFT}, pos);
}
