/*
 * Sorts the account's missions into the rows of two tabs, fills a mission's slots with heroes and
 * units, and takes it from idle through running and done back to idle. Rows are never records: on
 * the right they go through shownMissions, on the left through the account's display list. Putting
 * somebody into a slot is only a choice; he counts as away once the server has accepted the start.
 * Start and end each send a request and go on in a doNet method, which works on selectedMission.
 * Since setScrollTap resets that to the tab's first mission, it has to run after the work on the
 * old one.
 */
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "engine/bridge/KS.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

using Slot = CampMissionInfo::Slot;

// Mission 12 has notification 9000012. As the number can be worked out from the id, announceAgain
// can cancel one without having stored it.
constexpr int firstNotification = 9'000'000;  // + the mission's id
constexpr float slowerEachRow = 0.05f;        // finished missions are stamped one after the other

// A required id decides alone, and the slot's type is then ignored. With id 0 anybody of the right
// kind will do.
bool accepts(const Slot& slot, const PlayerInfo& record) {
    if (slot.requiredId != 0) return record.get(PLAYER_ID) == slot.requiredId;
    return record.get(PLAYER_KIND) == slot.type;
}

void sendHome(CampMissionInfo& mission) {
    for (Slot& slot : mission.slots) {
        // The exchange empties the slot and hands over who was in it, so that he can be marked as
        // back. A slot without a member is passed over.
        if (PlayerInfo* const member = std::exchange(slot.member, nullptr)) member->onCampMission = false;
    }
    mission.state = CAMP_MISSION_IDLE;
}

}  // namespace

LobbyCampMissionManager::LobbyCampMissionManager()
    : raidAni(std::exchange(mainAni, modeAni)), menuAni(graphics->findAnimation("common_mainmenu")) {}

void LobbyCampMissionManager::init() {
    // This works on the selected mission, so it has to come before selectedMission is cleared;
    // otherwise an unfinished choice would stay in the slots.
    unassignMembers();
    resetUiCanvas();
    tab = TAB_AVAILABLE;
    subState = IDLE;
    selectedMission = nullptr;
    setMode(MODE_LIST);
}

void LobbyCampMissionManager::doButtonBack() {
    // From a mission's details, back leads to the list and drops the choice; only from the list
    // does it leave the screen.
    if (mode == MODE_DETAIL) {
        unassignMembers();
        return setMode(MODE_LIST);
    }
    graphics->setDragArea({});  // the next screen would replace only one of the two rectangles
    LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
}

// ---- The lists ----

void LobbyCampMissionManager::doButtonTap(int newTab) {
    if (newTab == tab) return;
    tab = newTab;
    mode = MODE_LIST;
    // This has to come before setScrollTap, which selects another mission and would leave the
    // members in the old one.
    unassignMembers();
    setScrollTap(tab);
    canAdd.reset();
}

void LobbyCampMissionManager::doButtonList(int row) {
    selectedMission = missionAt(row);
    setMode(MODE_DETAIL);
}

void LobbyCampMissionManager::setMode(Mode newMode) {
    mode = newMode;
    setScroll(mode);
}

void LobbyCampMissionManager::setScroll(Mode forMode) {
    // Only the list builds its rows anew. Doing so for the details would replace the mission just
    // tapped with the first of the tab.
    if (forMode == MODE_LIST) setScrollTap(tab);
    listCandidates();
    checkMissionSlot();
    checkPlayerCanAdd();
}

void LobbyCampMissionManager::setScrollTap(int forTab) {
    // The badge is worked out afresh: checkFinished sets it again for any finished mission in the
    // loop, even one that this tab does not show.
    account->badges.campMissionDone = false;
    shownMissions.clear();
    for (int index = 0; index < std::ssize(account->campMissions); ++index) {
        CampMissionInfo& mission = account->campMissions[index];
        if (mission.id == 0) continue;
        checkFinished(mission);

        // An idle mission above the player's level appears in neither tab.
        const bool isIdle = mission.state == CAMP_MISSION_IDLE;
        if (forTab == TAB_AVAILABLE && isIdle && mission.requiredLevel <= account->get(ACCOUNT_LEVEL)) {
            shownMissions.push_back(index);
        } else if (forTab == TAB_UNDER_WAY && !isIdle) {
            mission.ticker.reset(1);
            // With two missions listed already, the third runs at 1 - 0.05 * 2 = 0.9.
            mission.ticker.setSpeed(1 - slowerEachRow * static_cast<float>(shownMissions.size()));
            shownMissions.push_back(index);
        }
    }

    // The easiest first, or those that are finished.
    std::ranges::stable_sort(shownMissions, {}, [&](int index) {
        // The sort is ascending, so a power of 100 comes before 300, while the minus puts the
        // higher state first. Equal ones keep the account's order.
        const CampMissionInfo& mission = account->campMissions[index];
        return forTab == TAB_AVAILABLE ? mission.power : -mission.state;
    });
    layOutMissions();
    selectedMission = missionAt(0);
}

void LobbyCampMissionManager::checkFinished(CampMissionInfo& mission) {
    // A mission becomes done by its remaining time alone; how it went is learned only from the
    // reply to doMissionComplete.
    if (mission.state == CAMP_MISSION_RUNNING && mission.getRemaineTime() <= 0)
        mission.state = CAMP_MISSION_DONE;
    if (mission.state == CAMP_MISSION_DONE) account->badges.campMissionDone = true;
}

CampMissionInfo* LobbyCampMissionManager::missionAt(int row) const {
    if (row < 0 || row >= std::ssize(shownMissions)) return nullptr;
    const int index = shownMissions[row];
    // The rows are indexes noted earlier, so they are tested once more against the account's list
    // as it is now.
    return index < std::ssize(account->campMissions) ? &account->campMissions[index] : nullptr;
}

void LobbyCampMissionManager::listCandidates() {
    std::vector<std::pair<int, const PlayerInfo*>> owned;  // each with its entry
    for (int i = 0; i < std::ssize(account->heroes); ++i) {
        const PlayerInfo* const hero = account->heroes[i].get();
        // One number names the record in either list: units use their index, heroes have
        // firstHeroEntry added to theirs.
        if (hero->get(PLAYER_OWNED)) owned.emplace_back(UserDataManager::firstHeroEntry + i, hero);
    }
    for (int i = 0; i < std::ssize(account->units); ++i) {
        const PlayerInfo* const unit = account->units[i].get();
        if (unit->get(PLAYER_OWNED) && unit->get(PLAYER_KIND) == KIND_UNIT) owned.emplace_back(i, unit);
    }
    std::ranges::stable_sort(owned, {}, [](const auto& candidate) {
        // False sorts before true, so those at home come first and those away last, each group by
        // id.
        return std::pair(candidate.second->onCampMission, candidate.second->get(PLAYER_ID));
    });

    account->displayList.clear();
    for (const auto& [entry, record] : owned) account->displayList.push_back(entry);
    marquees.assign(owned.size(), 0);
    layOutCandidates();
}

// ---- The slots ----

std::span<Slot> LobbyCampMissionManager::slotsOf(CampMissionInfo& mission) {
    // At most three slots are shown: a slotCount of 2 gives two, one of 5 gives three.
    return std::span(mission.slots).first(std::min(mission.slotCount, shownSlots));
}

bool LobbyCampMissionManager::isFilled(const CampMissionInfo& mission) {
    return std::ranges::all_of(std::span(mission.slots).first(mission.slotCount), &Slot::member);
}

bool LobbyCampMissionManager::takesMembers() const {
    // A mission under way keeps its team, so every change to the slots by hand passes through this
    // test.
    return mode == MODE_DETAIL && selectedMission && selectedMission->state == CAMP_MISSION_IDLE;
}

Slot* LobbyCampMissionManager::slotOf(const PlayerInfo* record) const {
    if (!selectedMission) return nullptr;
    const auto slots = slotsOf(*selectedMission);
    // A null record would match the first empty slot, so callers have to rule out null first, as
    // freeSlotFor does.
    const auto found = std::ranges::find(slots, record, &Slot::member);
    return found == slots.end() ? nullptr : &*found;
}

// Null also for one who is away, or in a slot already.
Slot* LobbyCampMissionManager::freeSlotFor(const PlayerInfo* record, int slot) const {
    if (!takesMembers() || !record || record->onCampMission || slotOf(record)) return nullptr;
    const auto slots = slotsOf(*selectedMission);
    for (int i = 0; i < std::ssize(slots); ++i) {
        if ((slot == anySlot || slot == i) && !slots[i].member && accepts(slots[i], *record))
            return &slots[i];
    }
    return nullptr;
}

void LobbyCampMissionManager::doHeroAddButtonList(int row, int slot) {
    PlayerInfo* const record = account->getPlayerInList(row);
    if (!takesMembers() || !record || record->onCampMission) return;

    // A tap on somebody who is in takes him out, whichever slot was asked for. Otherwise he goes
    // into the first slot that fits, or nowhere.
    if (Slot* const own = slotOf(record)) {
        own->member = nullptr;
    } else if (Slot* const empty = freeSlotFor(record, slot)) {
        empty->member = record;
    }
    checkPlayerCanAdd();
}

void LobbyCampMissionManager::doButtonHeroAutoAdd(int slot) {
    if (!takesMembers()) return;
    // A filled slot is only emptied; it takes another tap to fill it again.
    if (std::exchange(selectedMission->slots.at(slot).member, nullptr)) return checkPlayerCanAdd();

    // The first candidate who fits is taken, and the list then scrolls to show who it was.
    for (int row = 0; row < std::ssize(account->displayList); ++row) {
        if (!freeSlotFor(account->getPlayerInList(row), slot)) continue;
        doHeroAddButtonList(row, slot);
        return scrollToCandidate(row);
    }
}

void LobbyCampMissionManager::unassignMembers() {
    // The slots of a mission under way are left alone, because sendHome needs them to find who has
    // to be marked as back.
    if (!selectedMission || selectedMission->state != CAMP_MISSION_IDLE) return;
    for (Slot& slot : selectedMission->slots) slot.member = nullptr;
}

void LobbyCampMissionManager::checkMissionSlot() {
    for (CampMissionInfo& mission : account->campMissions) mission.checkSlot();
}

void LobbyCampMissionManager::checkPlayerCanAdd() {
    // The loop covers all the bits and not the length of the list; freeSlotFor answers a null
    // record with null, which clears the bit.
    for (int row = 0; row < std::ssize(canAdd); ++row)
        canAdd[row] = freeSlotFor(account->getPlayerInList(row), anySlot) != nullptr;
}

// ---- Start and end ----

void LobbyCampMissionManager::doMissionStart(const CampMissionInfo& mission) {
    // Nothing changes on this side until the reply; a mission with an empty slot is not even sent.
    if (!isFilled(mission)) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCampMissionStartRequest(mission);
    network->setPostAction(LobbyManager::actionOf(&LobbyCampMissionManager::doNetMissionStartOk));
}

void LobbyCampMissionManager::doNetMissionStartOk() {
    if (!selectedMission) return;
    CampMissionInfo& mission = *selectedMission;
    announceEnd(mission, mission.minutes * 60);
    mission.state = CAMP_MISSION_RUNNING;
    mission.canStart = false;
    for (Slot& slot : slotsOf(mission)) {
        if (slot.member) slot.member->onCampMission = true;
        slot.fillable = false;
    }
    // Last, because it selects another mission and sorts the candidates by who is away, which has
    // only now been set.
    setMode(MODE_LIST);
    account->checkUpgrade();
}

// Of a mission's end, unless the player wants none at that time.
void LobbyCampMissionManager::announceEnd(const CampMissionInfo& mission, int seconds) {
    if (seconds <= 0 || !::account().getPushOn(PUSH_TIMED, seconds)) return;
    const std::string text = mission.name + " " + KSGraphics::Instance()->getStrData(textFinished);
    KS::LocalNotification::show(text, seconds, firstNotification + mission.id);
}

void LobbyCampMissionManager::announceAgain() {
    for (const CampMissionInfo& mission : ::account().campMissions) {
        if (mission.state != CAMP_MISSION_RUNNING) continue;
        // The old notification goes in any case. announceEnd then sets a new one with the time
        // that is left, if the player still wants it.
        KS::LocalNotification::cancel(firstNotification + mission.id);
        announceEnd(mission, static_cast<int>(mission.getRemaineTime()));
    }
}

void LobbyCampMissionManager::doMissionComplete() {
    if (!selectedMission) return;
    result.mission = selectedMission->id;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCampMissionEndRequest(*selectedMission);
    network->setPostAction(LobbyManager::actionOf(&LobbyCampMissionManager::doNetMissionComplete));
}

void LobbyCampMissionManager::doNetMissionComplete() {
    subState = result.success ? SUCCEEDED : FAILED;
    tickers[outcomeTicker].reset(1);
    KSSound::Instance()->playEffect(result.success ? "missionAccomplished.mp3" : "missionFailed.mp3");
    // After a failure the members are back at once. After a success they stay in their slots until
    // doButtonRewardRecvOk.
    if (!result.success && selectedMission) {
        sendHome(*selectedMission);
        setScrollTap(tab);
    }
    account->checkUpgrade();
}

void LobbyCampMissionManager::doButtonRewardRecvOk() {
    if (CampMissionInfo* const mission = selectedMission) {
        sendHome(*mission);
        mission->progress = result.progress;
        // The exchange stores the new step count and yields the old one. Going from 2 to 3 sets
        // the mission up anew, while 3 to 3 leaves it as it is.
        if (std::exchange(mission->stepCount, result.stepCount) != result.stepCount) mission->init(false);
    }
    subState = IDLE;
    setMode(MODE_LIST);
    account->checkUpgrade();  // those who are back can start again
}
