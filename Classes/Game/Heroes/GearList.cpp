/*
 * Collects the account's gear that fits a query, sorts it, and adds the stones that can serve for
 * raising a grade. build() fills the list and remembers the state it was built from; isOutdated()
 * compares that with the present state to tell when to build again. Gear and stones share one run
 * of positions, gear first.
 */
#include "Classes/Game/Heroes/GearList.h"

#include <algorithm>
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"

namespace {

constexpr int firstGradeStone = 69054;
constexpr int lastGradeStone = 69058;

bool isSpareFor(const ItemInfo& gear, const ItemInfo* target) {
    // Gear that is worn, or is itself the target, can't be used up as material.
    return target && !gear.wearer && &gear != target;
}

bool isListed(const ItemInfo& gear, const GearList::Query& query) {
    if (query.forSale && gear.wearer) return false;
    // The filter is the type plus one: filter 3 lets type 2 through.
    if (query.filter > GearList::allTypes && gear.get(GEAR_TYPE) + 1 != query.filter) return false;

    // This reads the target without a check, so isSpareFor() has to stand before it in each
    // condition, as it turns down a missing target.
    const auto likeTarget = [&](int stat) { return gear.get(stat) == query.target->get(stat); };
    switch (query.upgrade) {
        case GEAR_UPGRADE_LEVEL: return isSpareFor(gear, query.target) && likeTarget(GEAR_TYPE);
        case GEAR_UPGRADE_ENCHANT: return false;
        case GEAR_UPGRADE_GRADE:
            return isSpareFor(gear, query.target) && likeTarget(GEAR_SLOT) && likeTarget(GEAR_GRADE) &&
                   gear.get(GEAR_LEVEL) >= gear.get(GEAR_MAX_LEVEL);
        default: return query.forSale || query.slot == GearList::anySlot || gear.get(GEAR_SLOT) == query.slot;
    }
}

// The server doesn't know these pieces yet, so they have no uid.
bool isListedInTutorial(const ItemInfo& gear, const GearList::Query& query, int tutorial) {
    if (gear.uid != 0) return false;
    if (tutorial == TUTORIAL_GEAR) return gear.get(GEAR_ID) == Taught::weapon;
    if (tutorial != TUTORIAL_GEAR_GRADE || gear.get(GEAR_ID) != Taught::gradeWeapon) return false;
    // Unlike the normal list, this asks for neither an equal grade nor the full level.
    return query.upgrade != GEAR_UPGRADE_GRADE ||
           (isSpareFor(gear, query.target) && gear.get(GEAR_SLOT) == query.target->get(GEAR_SLOT));
}

// The lowest stands first.
std::array<int, 4> rankOf(const ItemInfo& gear, const GearList::Query& query) {
    // The queried hero's gear gets -1, which puts it before codes of zero and above. Negated
    // values below bring high grades and levels to the front.
    const int hero = gear.get(GEAR_HERO) == query.hero ? -1 : gear.get(GEAR_HERO);
    const int slot = gear.get(GEAR_SLOT);
    switch (query.arrangement) {
        case GearList::BY_GRADE: return {hero, -gear.get(GEAR_GRADE), -gear.get(GEAR_SPECIAL), slot};
        case GearList::BY_LEVEL: return {hero, -gear.get(GEAR_LEVEL), slot};
        default: return {hero, slot};
    }
}

}  // namespace

void GearList::build(const Query& query) {
    clear();
    source = currentSource();

    const bool inTutorial = source.tutorial != TUTORIAL_NONE;
    for (const auto& gear : UserDataManager::Instance()->gear) {
        if (count() == capacity) break;
        if (inTutorial ? isListedInTutorial(*gear, query, source.tutorial) : isListed(*gear, query))
            pieces.push_back(gear.get());
    }
    // Being stable, the sort leaves pieces of equal rank in the account's order.
    if (!inTutorial)
        std::ranges::stable_sort(pieces, {}, [&](const ItemInfo* gear) { return rankOf(*gear, query); });

    // Stones are added after the sort and take what room the gear has left.
    if (query.upgrade == GEAR_UPGRADE_GRADE && query.target) addStones(query.target->get(GEAR_GRADE));
}

void GearList::addStones(int grade) {
    for (const auto& stack : UserDataManager::Instance()->items) {
        const int code = stack->get(ETC_ITEM_ID);
        const bool fits =
            code >= firstGradeStone && code <= lastGradeStone && stack->get(ETC_ITEM_GRADE) == grade;
        if (fits && count() < capacity) stones.push_back(*stack);
    }
}

GearList::Source GearList::currentSource() {
    const UserDataManager& account = *UserDataManager::Instance();
    const DialogueManager& dialogue = *DialogueManager::Instance();
    // Just the two counts and the running tutorial are compared, so gear that gains a level
    // doesn't make the list outdated.
    return {static_cast<int>(account.gear.size()), static_cast<int>(account.items.size()),
            dialogue.isTutorialRunning() ? dialogue.getDialogueId() : TUTORIAL_NONE};
}

bool GearList::isOutdated() const { return source != currentSource(); }

ItemInfo* GearList::gearAt(int position) const {
    return position >= 0 && position < std::ssize(pieces) ? pieces[position] : nullptr;
}

const EtcItemInfo* GearList::stoneAt(int position) const {
    // Stones follow the gear: after 10 pieces, position 10 is stone 0, while position 9 gives -1
    // and so null.
    const auto index = position - std::ssize(pieces);
    return index >= 0 && index < std::ssize(stones) ? &stones[index] : nullptr;
}
