/*
 * Keeps a deck in two forms at once: numbers in the Stat base, which are indexes into the
 * account's lists, and pointers to the records they mean. setSlot derives the pointers from the
 * numbers, so changes to members go through putSlot, which writes numbers alone, and end with
 * setSlot. setLeader and the vehicle methods update both forms themselves. Packets from the server
 * name records by uid, which is turned into an index here too. The account owns the records, so
 * forgetRecords has to drop the pointers before its lists go; the numbers survive, and setSlot
 * finds the records again.
 */
#include "Classes/Game/Modes/Records/NormalBattleInfo.h"

#include <algorithm>
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/ClientUserInfo.h"
#include "net/transport/BInPacket.h"

namespace {

// slotOf, indexIn and rosterIndex also return this for "not found", so putSlot can store their
// result as it is.
constexpr int empty = -1;

// The byte in front of the leader: these say that his uid follows.
bool leaderFollows(int mark) { return mark == 0 || (mark >= 3 && mark <= 6); }

using Roster = std::vector<std::unique_ptr<PlayerInfo>>;

// Indexes may come from a file, and what they mean may be locked again.
PlayerInfo* ownedRecord(const Roster& roster, int index) {
    // An empty slot's -1 ends here as well, so setSlot can pass on the stored numbers unchecked.
    if (index < 0 || index >= static_cast<int>(roster.size())) return nullptr;
    PlayerInfo* const record = roster[index].get();
    return record->get(PLAYER_OWNED) ? record : nullptr;
}

int indexIn(const Roster& roster, const PlayerInfo* record) {
    // Compares addresses, not ids: a copy of a record isn't found.
    const auto found = std::ranges::find(roster, record, &std::unique_ptr<PlayerInfo>::get);
    return found == roster.end() ? empty : static_cast<int>(found - roster.begin());
}

// The record's index in the list of its kind; none for what can't fight in a deck.
int rosterIndex(const PlayerInfo* record) {
    const UserDataManager& account = *UserDataManager::Instance();
    if (record->get(PLAYER_KIND) == KIND_HERO) return indexIn(account.heroes, record);
    const bool canJoin = record->get(PLAYER_KIND) == KIND_UNIT && record->get(PLAYER_CLASS) != 0;
    return canJoin ? indexIn(account.units, record) : empty;
}

}  // namespace

NormalBattleInfo::NormalBattleInfo() { setStat(DECK_STATS); }

NormalBattleInfo::~NormalBattleInfo() = default;

// ---- What is in it ----

PlayerInfo* NormalBattleInfo::getSlot(int slot) const {
    const bool isMember = slot >= 1 && slot <= members;
    // The numbers 6 to 12 hold kinds and gold, so they give null whatever their value. A valid
    // index can still give null, when setSlot found its record locked.
    if ((slot != DECK_LEADER && slot != DECK_VEHICLE && !isMember) || get(slot) < 0) return nullptr;
    if (isMember) return member[slot - 1];
    return slot == DECK_LEADER ? leader : vehicle;
}

int NormalBattleInfo::getSlotType(int slot) const {
    // The kind of slot 3 lies in 6 + 3 = 9. The leader gets 0 just like an empty slot, as the
    // range starts at 1.
    return slot >= 1 && slot <= members && getSlot(slot) ? get(DECK_KIND + slot) : 0;
}

bool NormalBattleInfo::isInSlot(const PlayerInfo* record) const { return slotOf(record) != empty; }

int NormalBattleInfo::slotOf(const PlayerInfo* record) const {
    // Free places in member are null, so without this a null record would be "found" in the first
    // of them.
    if (!record) return empty;
    if (record == leader) return DECK_LEADER;
    const auto found = std::ranges::find(member, record);
    return found == member.end() ? empty : static_cast<int>(found - member.begin()) + 1;
}

std::vector<PlayerInfo*> NormalBattleInfo::fighters() const {
    std::vector<PlayerInfo*> found{leader};
    found.insert(found.end(), member.begin(), member.end());
    // With the gaps gone, a position in the result is no slot number; only the order is kept, the
    // leader first.
    std::erase(found, nullptr);
    return found;
}

PlayerInfo* NormalBattleInfo::findRecord(int id) const {
    for (int slot = DECK_LEADER; slot <= members; ++slot) {
        PlayerInfo* const record = getSlot(slot);
        if (record && record->get(PLAYER_ID) == id) return record;
    }
    return nullptr;
}

bool NormalBattleInfo::hasMember(int lastSlot) const {
    // Compares the free places with the places looked at: three free ones of five give 3 < 5, so
    // somebody is there. lastSlot has to be from 0 to 5, since first() may not reach past the
    // array.
    return std::ranges::count(std::span(member).first(lastSlot), nullptr) < lastSlot;
}

int NormalBattleInfo::getTotalPower() {
    // The field holds the sum of the last call only. setSlot renews it, but setLeader and the
    // vehicle methods don't, so call this after them.
    totalPower = vehicle ? vehicle->getPower() : 0;
    for (const PlayerInfo* fighter : fighters()) totalPower += fighter->getPower();
    return totalPower;
}

void NormalBattleInfo::setClassNum() {
    classCounts = {};
    for (const PlayerInfo* record : member) {
        const int unitClass = record ? record->get(PLAYER_CLASS) : 0;
        // Class 3 is counted in classCounts[2]. A free place has class 0 and drops out here, as
        // does a class above 4. The leader isn't counted.
        if (unitClass >= 1 && unitClass <= static_cast<int>(classCounts.size())) ++classCounts[unitClass - 1];
    }
}

int NormalBattleInfo::copyTo(ClientUserInfo& user) {
    // Emptied first, so that a second call replaces the copies instead of adding to them. The
    // vehicle is no fighter and isn't copied.
    user.members.clear();
    for (const PlayerInfo* fighter : fighters()) {
        user.members.push_back(std::make_unique<PlayerInfoForNet>());
        user.members.back()->copyFrom(*fighter);
    }
    return user.getTotalPower();
}

// ---- The choice ----

int NormalBattleInfo::setSlot() {
    UserDataManager& account = *UserDataManager::Instance();
    // The stored index stays even when no record comes back, so a locked hero returns with the
    // next call after he is owned.
    leader = ownedRecord(account.heroes, get(DECK_LEADER));
    for (int slot = 1; slot <= members; ++slot) {
        // The same index means different records in the two lists, so the kind has to be stored
        // with it. An empty slot's kind -1 picks the units, where its index -1 gives null.
        const Roster& roster = get(DECK_KIND + slot) == KIND_HERO ? account.heroes : account.units;
        member[slot - 1] = ownedRecord(roster, get(slot));
    }
    const int car = get(DECK_VEHICLE);
    vehicle = car >= 0 && car < account.vehicleCount ? &account.vehicles[car] : nullptr;
    return getTotalPower();
}

void NormalBattleInfo::clearSlots() {
    // Empties 0 to 11, the kinds included, and stops before the gold in 12; the vehicle lies
    // behind that and is emptied on its own. The saved choice stays, so checkChangeSlot notices
    // the clearing.
    for (int slot = DECK_LEADER; slot < DECK_GOLD; ++slot) set(slot, empty);
    set(DECK_VEHICLE, empty);
    leader = vehicle = nullptr;
    member = {};
}

void NormalBattleInfo::forgetRecords() {
    // The saved pointers would dangle as well. With them null, the first checkChangeSlot after
    // setSlot reports a change if the deck has a fighter.
    leader = vehicle = savedLeader = nullptr;
    member = savedMember = {};
    // No index stands behind the towers, so setSlot doesn't bring them back.
    towers = savedTowers = {};
}

void NormalBattleInfo::putSlot(int slot, const PlayerInfo* record) {
    set(slot, record ? rosterIndex(record) : empty);
    set(DECK_KIND + slot, record ? record->get(PLAYER_KIND) : empty);
}

bool NormalBattleInfo::addSlotIdx(PlayerInfo* record, int slot) {
    if (!record || slot < DECK_LEADER || slot > members || rosterIndex(record) == empty) return false;
    if (slot == DECK_LEADER && record->get(PLAYER_KIND) != KIND_HERO) return false;

    // Somebody already in the deck moves instead of being doubled. From slot 2 to slot 4, slot 2
    // takes over the index and kind of slot 4, even if they are -1; this has to happen before
    // putSlot overwrites slot 4.
    const int former = slotOf(record);
    if (former != empty) {
        // They change places, but a unit can't lead.
        if (former == DECK_LEADER && getSlotType(slot) == KIND_UNIT) return false;
        set(former, get(slot));
        set(DECK_KIND + former, get(DECK_KIND + slot));
    }
    putSlot(slot, record);
    setSlot();
    return true;
}

bool NormalBattleInfo::addSlot(PlayerInfo* record) {
    for (int slot = 1; slot <= members; ++slot) {
        // Looks at the index, not the record, so a slot whose record is locked counts as taken. A
        // fighter already in the deck moves to the free slot.
        if (get(slot) < 0 && addSlotIdx(record, slot)) return true;
    }
    return false;
}

void NormalBattleInfo::removeSlot(const PlayerInfo* record) {
    const int slot = slotOf(record);
    // The others keep their places; the gap isn't closed.
    if (slot != empty) putSlot(slot, nullptr);
    setSlot();
}

void NormalBattleInfo::setLeader(PlayerInfo* record) {
    leader = nullptr;
    const int index = indexIn(UserDataManager::Instance()->heroes, record);
    if (index == empty) return;
    leader = record;
    set(DECK_LEADER, index);
}

void NormalBattleInfo::setLeaderID(uint64_t uid) {
    // An unknown uid changes nothing; passing null on would take the leader away.
    if (PlayerInfo* const hero = UserDataManager::Instance()->findHeroID(uid)) setLeader(hero);
}

void NormalBattleInfo::addVehicleSlot(PlayerInfo* record) {
    // Comes first, so a record that isn't among the account's vehicles, or null, leaves the deck
    // without one.
    removeVehicleSlot();
    UserDataManager& account = *UserDataManager::Instance();
    for (int i = 0; i < account.vehicleCount; ++i) {
        if (record != &account.vehicles[i]) continue;
        vehicle = record;
        set(DECK_VEHICLE, i);
    }
}

void NormalBattleInfo::removeVehicleSlot() {
    vehicle = nullptr;
    set(DECK_VEHICLE, empty);
}

bool NormalBattleInfo::checkChangeSlot() {
    // Two members changing places count as a change, another vehicle doesn't. Each call saves the
    // state, so the same change is reported only once.
    const bool changed = leader != savedLeader || member != savedMember;
    savedLeader = leader;
    savedMember = member;
    return changed;
}

bool NormalBattleInfo::checkChangeSlotTower() {
    const bool changed = towers != savedTowers;
    savedTowers = towers;
    return changed;
}

// ---- From the server ----

void NormalBattleInfo::setSlotInfoForNet(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    // Records that the account doesn't own have the uid 0.
    const auto heroOf = [&](uint64_t uid) { return uid ? account.findHeroID(uid) : nullptr; };
    const auto unitOf = [&](uint64_t uid) { return uid ? account.findUnitID(uid, KIND_UNIT) : nullptr; };

    // The uid may be read only if this byte announces it, or every later read would start at the
    // wrong place.
    const bool hasLeader = leaderFollows(packet.Get<uint8_t>());
    putSlot(DECK_LEADER, hasLeader ? heroOf(packet.Get<uint64_t>()) : nullptr);
    for (int slot = 1; slot <= members; ++slot) {
        const PlayerInfo* record = nullptr;
        if (packet.Get<bool>()) {
            const bool isUnit = packet.Get<bool>();
            const auto uid = packet.Get<uint64_t>();
            // The uid has been read by now in either case. One that the account doesn't know
            // empties the slot.
            record = isUnit ? unitOf(uid) : heroOf(uid);
        }
        putSlot(slot, record);
    }
    setSlot();
    checkChangeSlot();  // the server knows this choice
}

void NormalBattleInfo::setUserInfoForNet(MuhanWarUserInfo& info, BInPacket& packet) {
    constexpr int highestLeague = 4;
    info.league = std::min<int>(packet.Get<uint8_t>(), highestLeague);
    info.rank = packet.Get<uint32_t>();
    info.score = packet.Get<uint32_t>();

    // Two bytes and two numbers each, which no screen shows.
    for (int entries = packet.Get<uint8_t>(); entries > 0; --entries) {
        // Read and dropped, to leave the packet at what follows.
        packet.Get<uint16_t>();
        packet.Get<uint64_t>();
    }
}

void NormalBattleInfo::setTopRankerInfoForNet(BInPacket& packet) {
    rankers.clear();
    rankers.resize(packet.Get<uint8_t>());
    for (Ranker& ranker : rankers) {
        // The score stands in front of the user, whose constructor reads on from the same packet.
        ranker.score = packet.Get<uint32_t>();
        ranker.user = std::make_unique<ClientUserInfo>(packet);
    }
}

void NormalBattleInfo::rankPlayer(int rank, uint32_t score) {
    const UserDataManager& account = *UserDataManager::Instance();
    const size_t shown = rankers.size();
    // The player's old entry goes first, so that rank counts the others only and he isn't listed
    // twice. The old length was taken before that.
    std::erase_if(rankers, [&](const Ranker& ranker) { return ranker.user->userId == account.userId; });
    // A rank equal to the length is allowed and appends. In a full list of ten without the player,
    // rank 10 makes him the eleventh, and he is dropped again at the end.
    if (rank < 0 || rank > std::ssize(rankers)) return;

    Ranker& player = *rankers.insert(rankers.begin() + rank, {score, std::make_unique<ClientUserInfo>()});
    player.user->userId = account.userId;
    player.user->name = account.nickname;
    player.user->level = account.get(ACCOUNT_LEVEL);
    copyTo(*player.user);
    // It stays as long as it was, but an empty one has room for the player.
    if (shown > 0 && rankers.size() > shown) rankers.pop_back();
}
