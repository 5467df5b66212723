/*
 * Taps on the list and on the deck's places change the deck that mode() hands out; the methods
 * fetch it anew, since it can be null. The two kinds of tap meet in selectedSlot, a place counted
 * from the layout's first slot: doButtonDeck sets it, chooseSlot turns it into a slot number, and
 * adding a record may move it on. doButtonBack leaves through updateSlot, which settles whether
 * the deck is saved first and takes the method to continue with as a parameter.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

// How a tap changes the deck, and what a deck needs before the player may leave.

namespace {

constexpr int firstMember = 1;
constexpr int silentType = 2;  // of units: without a voice in the decks that have no leader of their own
constexpr float secondsToLobby = 0.4f;

}  // namespace

// ---- Editing ----

PlayerInfo* LobbyUnitSelect::recordAt(int place) const {
    const NormalBattleInfo* const deck = mode().deck();
    return deck ? deck->getSlot(layout().firstSlot + place) : nullptr;
}

void LobbyUnitSelect::doButtonDeck(int place) {
    PlayerInfo* const record = recordAt(place);
    if (place == selectedSlot) {
        // A record can only have come from this deck, so deck() isn't null here.
        if (record) mode().deck()->removeSlot(record);
        return;
    }
    selectedSlot = place;
    if (selectEntryOf(record)) show(record);
}

void LobbyUnitSelect::doButtonList(int entry) {
    PlayerInfo* const record = account->getPlayerInList(entry);
    if (!record) return;

    selection = entry;
    if (record != shown()) show(record);  // a class tab leaves the selection's number to another
    doEquipInList(entry);
}

void LobbyUnitSelect::doEquipInList(int entry) {
    // Must not be null, as it is dereferenced below; doButtonList has checked that for its entry.
    PlayerInfo* const record = account->getPlayerInList(entry);
    NormalBattleInfo* const deck = mode().deck();
    if (!deck || !mode().mayJoin(*record)) return;

    if (deckMode == DECK_MODE_WARIGARI) {
        ModeDeck::setWarigariHero(record);
        return record->playEffect();
    }
    // The record isn't null, so an empty selected place never counts as a match.
    if (record == recordAt(selectedSlot)) return deck->removeSlot(record);
    // chooseSlot runs first and may move selectedSlot even if addSlotIdx then refuses the record.
    if (!deck->addSlotIdx(record, chooseSlot(*record))) return;

    if (layout().setsLeaderApart) {
        record->playEffect();
        record->isNew = false;
        account->checkNewObject();
    } else {
        if (record->get(PLAYER_SUBTYPE) != silentType) record->playEffect();
        // Goes on to the first gap, so that one tap after another fills the deck.
        selectEmptyPlace(0);
    }
}

// A newcomer takes the first empty slot, anybody else the selected one. A unit never leads.
int LobbyUnitSelect::chooseSlot(const PlayerInfo& record) {
    const Layout& slots = layout();
    const bool isHero = record.get(PLAYER_KIND) == KIND_HERO;
    if (isHero && slots.setsLeaderApart) return DECK_LEADER;

    // With firstSlot 0 a unit's first place is 1 - 0 = 1, so a selected place 0 is raised to 1.
    // With firstSlot 1 it is place 0, which is slot 1 again.
    const int firstPlace = isHero ? 0 : firstMember - slots.firstSlot;
    if (!mode().deck()->isInSlot(&record)) selectEmptyPlace(firstPlace);
    selectedSlot = std::max(selectedSlot, firstPlace);
    return slots.firstSlot + selectedSlot;
}

// Leaves selectedSlot as it was when no place is free, so a newcomer to a full deck is offered the
// selected slot.
void LobbyUnitSelect::selectEmptyPlace(int from) {
    for (int place = from; place < layout().places; ++place) {
        if (recordAt(place)) continue;
        selectedSlot = place;
        return;
    }
}

// ---- Saving ----

bool LobbyUnitSelect::isDeckComplete(const NormalBattleInfo& deck) const {
    if (mode().isCampOffence()) return true;
    switch (deckMode) {
        case DECK_MODE_WARIGARI:
        case DECK_MODE_INFINITY: return true;
        case DECK_MODE_HERO_BATTLE: return deck.hasMember();
        case DECK_MODE_WORLD_BOSS: return deck.getLeader();
        case DECK_MODE_GUILD_BOSS: return deck.getLeader() || deck.hasMember();
        default: return deck.getLeader() && deck.hasMember();
    }
}

void LobbyUnitSelect::updateSlot(void (LobbyUnitSelect::*then)()) {
    NormalBattleInfo* const deck = mode().deck();
    if (!deck) return doButtonPrev();

    // An infinity deck without a leader gets the saved one back and is left without a request.
    if (deckMode == DECK_MODE_INFINITY && !deck->getLeader()) {
        deck->setLeader(deck->getSavedLeader());
        return (this->*then)();
    }
    const bool isComplete = isDeckComplete(*deck);
    const bool isExercise = mode().isCampDefence() && graphics->tutorialMode;
    // In the tutorial a complete, changed defence deck isn't saved, and the way leads to the lobby
    // whatever then says.
    if (isComplete && isExercise && deck->checkChangeSlot()) return doButtonPrev();
    saveDeck(isComplete, LobbyManager::actionOf(then));
}

// ---- Leaving ----

void LobbyUnitSelect::doButtonBack() { updateSlot(&LobbyUnitSelect::doButtonPrev); }

void LobbyUnitSelect::doButtonMoveManagerDeckChange(int manager) {
    // setWarigariHero saves each choice at once, so nothing is left for updateSlot to do.
    if (deckMode == DECK_MODE_WARIGARI) return doButtonPrev();
    updateSlot(manager == HERO_MANAGER ? &LobbyUnitSelect::doButtonMoveHeroManager
                                       : &LobbyUnitSelect::doButtonMoveUnitManager);
}

void LobbyUnitSelect::doButtonPrev() { leaveForLobby(secondsToLobby); }

void LobbyUnitSelect::move(Destination where) {
    PlayerInfo* const selected = account->getPlayerInList(selection);
    if (where == TO_UNITS) return moveUnitManager(selected);

    if (selected && selected->get(PLAYER_KIND) == KIND_HERO) return moveHeroManager(selected);
    // With a unit or nothing selected, the hero manager gets the deck's leader, or null if there
    // is none.
    const NormalBattleInfo* const deck = mode().deck();
    moveHeroManager(deck ? deck->getLeader() : nullptr);
}

void LobbyUnitSelect::moveUnitManager(PlayerInfo* unit) {
    moveTo(LOBBY_UNITS);
    if (unit) LobbyManager::Instance()->screen<LobbyUnitManager>()->setUnitInfo(unit);
}
