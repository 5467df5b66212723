/*
 * Prepares the account for the lobby's tutorials that need it, and supplies what their tables
 * can't know: which screen a row waits for, and which number a button has while a list is shown.
 * prepareLobbyTutorial() hands out gear, items and gold; startLobbyRow() marks a row that waits
 * for a screen, procLobbyRow() ends it, and locateLobbyTarget() finds the button to light. Rows
 * are matched by tutorial and step, so a table whose rows move needs the constants here changed
 * with it.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"

// What the lobby's tutorials do beyond their tables. The rows named here are fixed for these.

namespace {

// ---- What they start with ----

constexpr int enchantStone = 69011;
constexpr int goldForGear = 1250;
constexpr int goldForGrade = 15000;

// Those that show a new button of the home base.
constexpr struct {
    int tutorial;
    int menu;
} menuOpenings[] = {{17, 3}, {25, 2}, {26, 1}, {29, 0}};

void prepareBase() {
    account().stageDeck.removeSlot(account().stageDeck.getSlot(1));
    account().normalChapters[0].currentStage = 0;
    account().set(ACCOUNT_CHAPTER, 0);
    // There may be no home screen at this point; the account is reset all the same.
    if (LobbyMain* const home = lobby().screen<LobbyMain>()) home->resetCamera();
}

// Adds the full price of the enchantment to what the account holds, so the player can pay it
// whatever he had before. Without the unit nothing is given.
void grantEnchantCost() {
    PlayerInfo* const unit = account().findUnit(Taught::enchantedUnit);
    if (!unit) return;

    unit->isNew = true;
    for (const UpgradeItem& item : unit->enchant.items) {
        if (item.itemId == ITEM_GOLD)
            account().add(ACCOUNT_GOLD, item.required);
        else
            account().addItem(item.itemId, item.required, 0);
    }
}

// The server doesn't know a tutorial's pieces, so they have no uid.
bool isGranted(const ItemInfo* gear, int code) {
    return gear && gear->uid == 0 && gear->get(GEAR_ID) == code;
}

// A tutorial that was broken off finds them again.
bool holdsGranted(int code) {
    return std::ranges::any_of(account().gear, [&](const auto& gear) { return isGranted(gear.get(), code); });
}

void grantWeapons() {
    // Covers the stone and the gold below as well: while a granted piece is still held, another
    // start gives none of them again.
    if (holdsGranted(Taught::weapon)) return;

    for (int piece = 0; piece < 2; ++piece) {
        ItemInfo* const gear = account().addGearItem(Taught::weapon, 0);
        // If getTotalExp(1) is 100, each of the two pieces gets 50.
        gear->addLevelExp(gear->getTotalExp(1) / 2);  // its twin alone wouldn't fill a level
    }
    account().addItem(enchantStone, 1, 0);
    account().add(ACCOUNT_GOLD, goldForGear);
}

void grantGradeWeapons() {
    if (holdsGranted(Taught::gradeWeapon)) return;

    for (int piece = 0; piece < 2; ++piece) {
        ItemInfo* const gear = account().addGearItem(Taught::gradeWeapon, 0);
        gear->set(GEAR_LEVEL, gear->get(GEAR_MAX_LEVEL));
        // The level has been set directly, so the base stats are worked out anew after it.
        gear->calBaseStat();
    }
    account().add(ACCOUNT_GOLD, goldForGrade);
}

// The invasion starts once no event is left to open by itself.
void startInvasion() {
    // The events are marked before setCurrEventPopupIdx() is called below, so that it finds them
    // all shown.
    for (EventInfo* const event : account().eventPopups) event->shown = true;
    account().nextEventPopup = -1;
    if (LobbyMain* const home = lobby().screen<LobbyMain>()) home->invasionDue = true;
    if (auto* const events = lobby().screen<LobbyEventManager>()) events->setCurrEventPopupIdx();
}

void leaveFirstChapter() {
    account().eliteMode = false;
    account().normalChapters[0].currentStage = account().eliteChapters[0].currentStage = 0;
}

// ---- Rows that wait for a screen ----

// Also when the player has come home anew, which ends it.
bool isInvasionOver() {
    const LobbyMain* const home = lobby().screen<LobbyMain>();
    return !home || home->subState != MAIN_INVASION || home->popupIndex >= LobbyMain::INVASION_REPORTED;
}

// Makes a plain function for each state, which fits the pointer in waits.
template <eLobbyState state>
bool isShown() {
    return lobby().state == state;
}

constexpr struct Wait {
    eTutorial tutorial;
    int row;
    bool (*isOver)();
} waits[] = {
    {TUTORIAL_HERO_BATTLE, 8, isShown<LOBBY_HERO_BATTLE>},
    {TUTORIAL_BOSS_DUNGEON, 8, isShown<LOBBY_BOSS_DUNGEON>},
    {TUTORIAL_WORLD_BOSS, 6, isShown<LOBBY_WORLD_BOSS>},
    {TUTORIAL_EVENTS, 2, isInvasionOver},
};

// Gives null for a row that waits for no screen.
const Wait* findWait(const DialogueManager& dialogue) {
    const auto found = std::ranges::find_if(
        waits, [&](const Wait& wait) { return dialogue.isTutorialAt(wait.tutorial, wait.row); });
    return found == std::end(waits) ? nullptr : found;
}

constexpr int cellsRow = 15;  // of the tutorial about evolution
constexpr int cellsGranted = 30;

// ---- Buttons whose number depends on a list ----

constexpr int deckEntryRow = 14;  // of the tutorial about enchanting
constexpr int firstDeckEntry = 25;

// On the heroes' screen the list of gear comes first, then the keys.
enum GearButton {
    // An entry's position is added to the first number of its list, the count of entries to a
    // key's number. With 5 pieces the list runs from 23 to 27 and KEY_EQUIP is 28; as materials
    // they run from 14 to 18 and KEY_UPGRADE is 20.
    FIRST_PIECE = 23,
    FIRST_MATERIAL = 14,  // under a panel or a popup
    KEY_UPGRADE = 15,     // from here on beyond the number of entries
    KEY_LEVEL_UP = 19,
    KEY_ENCHANT = 20,
    KEY_GRADE_UP = 21,
    KEY_EQUIP = 23,
};
enum class GearTarget { Piece, Material, Key };

constexpr struct GearRow {
    eTutorial tutorial;
    int row;
    GearTarget target;
    GearButton button;
} gearRows[] = {
    {TUTORIAL_GEAR, 3, GearTarget::Piece, FIRST_PIECE},
    {TUTORIAL_GEAR, 4, GearTarget::Key, KEY_EQUIP},
    {TUTORIAL_GEAR, 6, GearTarget::Key, KEY_LEVEL_UP},
    {TUTORIAL_GEAR, 8, GearTarget::Material, FIRST_MATERIAL},
    {TUTORIAL_GEAR, 10, GearTarget::Key, KEY_UPGRADE},
    {TUTORIAL_GEAR, 15, GearTarget::Key, KEY_ENCHANT},
    {TUTORIAL_GEAR_GRADE, 3, GearTarget::Piece, FIRST_PIECE},
    {TUTORIAL_GEAR_GRADE, 4, GearTarget::Key, KEY_GRADE_UP},
    {TUTORIAL_GEAR_GRADE, 6, GearTarget::Material, FIRST_MATERIAL},
    {TUTORIAL_GEAR_GRADE, 8, GearTarget::Key, KEY_UPGRADE},
};

// Gives nothing when the screen or the wanted piece is gone. A key needs just the count of
// entries, so it is settled before the search.
std::optional<int> locateGear(const GearRow& row) {
    const LobbyHeroManager* const screen = lobby().screen<LobbyHeroManager>();
    if (!screen) return std::nullopt;
    if (row.target == GearTarget::Key) return screen->getGearCount() + row.button;

    const int code = row.tutorial == TUTORIAL_GEAR ? Taught::weapon : Taught::gradeWeapon;
    for (int position = 0; position < screen->getGearCount(); ++position) {
        const ItemInfo* const gear = screen->getGear(position);
        if (!isGranted(gear, code)) continue;
        // A material may be neither worn nor the piece selected, which leaves the twin that
        // grantWeapons() or grantGradeWeapons() added. For GearTarget::Piece the first granted one
        // will do.
        const bool isSpare = !gear->wearer && gear != screen->selectedGear;
        if (row.target == GearTarget::Piece || isSpare) return position + row.button;
    }
    return std::nullopt;
}

}  // namespace

void DialogueManager::prepareLobbyTutorial() {
    // Tutorial 25, for example, opens menu 2.
    for (const auto& [tutorial, menu] : menuOpenings) {
        if (tutorial == dialogueId) account().setPlayMainLobbyOpenMenu(menu);
    }
    switch (dialogueId) {
        case TUTORIAL_BASE: return prepareBase();
        case TUTORIAL_ENCHANT: return grantEnchantCost();
        case TUTORIAL_GEAR: return grantWeapons();
        case TUTORIAL_GEAR_GRADE: return grantGradeWeapons();
        case TUTORIAL_EVENTS: return startInvasion();
        case TUTORIAL_THIRD_HERO: return leaveFirstChapter();
        default: return;
    }
}

// During a spoken row the step is already that of the next one, so findWait() could match a row
// too early; the test of the state prevents that.
void DialogueManager::startLobbyRow() { waitingForLobby = state == TUTORIAL_SCRIPTED && findWait(*this); }

void DialogueManager::procLobbyRow() {
    if (const Wait* const wait = findWait(*this)) {
        if (wait->isOver()) setNextStep();
    } else if (isTutorialAt(TUTORIAL_EVOLUTION, cellsRow)) {
        account().addItem(Taught::evolutionCell, cellsGranted, 0);
        account().checkUpgrade();
        // Leaves the row at once, otherwise the next call would hand out the 30 cells again.
        setNextStep();
    }
}

std::optional<int> DialogueManager::locateLobbyTarget() const {
    // These numbers change with the list of gear, so they are worked out when asked for. Of the
    // other rows only the deck entry is computed, where selection 2 gives 27; the rest keep
    // targetButton.
    for (const GearRow& row : gearRows) {
        if (isTutorialAt(row.tutorial, row.row)) return locateGear(row);
    }
    const LobbyUnitSelect* const editor = lobby().screen<LobbyUnitSelect>();
    if (editor && isTutorialAt(TUTORIAL_ENCHANT, deckEntryRow)) return editor->selection + firstDeckEntry;
    return targetButton;
}
