/*
 * Lists the owned vehicles and puts one of them into the campaign's deck or takes it out. Entries
 * of the list are positions in the account's displayList, which in turn holds indices into its
 * vehicles, so entryAt is the way from an entry to a record. Selecting an entry and equipping it
 * are separate steps: doButtonList only moves the selection, while doButtonEquip changes stageDeck
 * and saves. Records are compared by address, which works because they are pointers into the
 * account.
 */
#include "Classes/Game/Heroes/LobbyVehicleSelect.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

// "mode".
enum VehicleArt { FRAME_HEAD = 7, FRAME_VEHICLE_TEXTS = 2, OBJECT_NAME = 0, OBJECT_LEVEL = 1 };

enum GeneralText { TEXT_TAKE_OUT = 87, TEXT_BASE_MANAGEMENT = 89, TEXT_CAMPAIGN = 90, TEXT_EQUIP = 107 };

}  // namespace

LobbyVehicleSelect::LobbyVehicleSelect()
    : LobbySingleSelect(
          {.headFrame = FRAME_HEAD, .rowHeight = 112, .iconSize = 1, .figureSize = 0.7f, .skillSize = 1}) {}

// ---- The list ----

void LobbyVehicleSelect::init() {
    open();
    setSlotUnitInfo();
}

void LobbyVehicleSelect::resume(const PlayerInfo* lastSeen, int entry, float listPosition) {
    const int seen = entryOf(lastSeen);
    // The entry's number is only the fallback, for a vehicle that the list doesn't contain.
    selectEntry(seen >= 0 ? seen : entry);
    // Comes after the selection, so that the old list position has the last word.
    scrollTo(listPosition);
}

// Its entries are places in the account's vehicles.
void LobbyVehicleSelect::setScorll() {
    account->displayList.clear();
    for (int i = 0; i < account->vehicleCount; ++i) {
        // With vehicles 0, 2 and 5 owned the list is {0, 2, 5}, and entry 1 means vehicles[2].
        if (account->vehicles[i].get(PLAYER_OWNED)) account->displayList.push_back(i);
    }
    setRowsOfList();
}

// Without a vehicle in the deck entryOf gives a negative number, which is raised to the first
// entry.
void LobbyVehicleSelect::setSlotUnitInfo() { selectEntry(std::max(entryOf(chosen()), 0)); }

PlayerInfo* LobbyVehicleSelect::entryAt(int entry) const {
    if (entry < 0 || entry >= std::ssize(account->displayList)) return nullptr;
    const int index = account->displayList[entry];
    // The index is checked as well as the entry, so one beyond the present vehicles gives null.
    return index < account->vehicleCount ? &account->vehicles[index] : nullptr;
}

const PlayerInfo* LobbyVehicleSelect::chosen() const { return account->stageDeck.getVehicle(); }

// ---- Buttons ----

void LobbyVehicleSelect::doButtonList(int entry) {
    // A tap on the selected entry does nothing, so its effect isn't played again.
    if (entry == selection || !entryAt(entry)) return;
    selectEntry(entry);
    entryAt(entry)->playEffect();
}

void LobbyVehicleSelect::doButtonEquip() {
    PlayerInfo* const vehicle = entryAt(selection);
    if (!vehicle) return;
    if (vehicle == chosen()) {
        account->stageDeck.removeVehicleSlot();
    } else {
        account->stageDeck.addVehicleSlot(vehicle);
        vehicle->playEffect();
    }
    // Both taking out and putting in are kept; without a vehicle the method has returned before.
    account->saveForNet();
}

void LobbyVehicleSelect::moveCommandCenter() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // Read before moveTo leaves this screen, then handed to the commander screen once its mode is
    // set.
    PlayerInfo* const vehicle = shown();
    moveTo(LOBBY_COMMANDER);

    auto* const commander = lobby->screen<LobbyCommanderManager>();
    commander->setMode(LobbyCommanderManager::MODE_VEHICLES);
    commander->showObject(vehicle);
    lobby->setHeroInfo(vehicle);
}

// ---- Drawing ----

void LobbyVehicleSelect::drawKeys(Vec2 pos, bool active) {
    // The caption has to be set before its key is drawn. Both wordings belong to one action, as
    // doButtonEquip itself finds out which way to go.
    setCaption(account->stageDeck.isInVehicleSlot(shown()) ? TEXT_TAKE_OUT : TEXT_EQUIP);
    drawKey(FRAME_PLAIN_KEY, keyPlace(LEFT_KEY, pos), [this](int) { doButtonEquip(); }, active);
    setCaption(TEXT_BASE_MANAGEMENT);
    drawKey(FRAME_PLAIN_KEY, keyPlace(RIGHT_KEY, pos), [this](int) { doButtonMoveCommandCenter(); }, active);
}

void LobbyVehicleSelect::drawEntryTexts(int /*entry*/, const PlayerInfo& vehicle, Vec2 pos) {
    // Entries share these text objects, so they are filled anew right before each draw.
    graphics->setObjStr(mainAni, ROW_ENTRIES, FRAME_VEHICLE_TEXTS, OBJECT_NAME, vehicle.text);
    graphics->setObjStr(mainAni, ROW_ENTRIES, FRAME_VEHICLE_TEXTS, OBJECT_LEVEL, levelText(vehicle));
    draw({ROW_ENTRIES, FRAME_VEHICLE_TEXTS}, pos);
}

std::string LobbyVehicleSelect::title() const { return graphics->getStrData(TEXT_CAMPAIGN); }
