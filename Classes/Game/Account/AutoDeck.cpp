/*
 * Empties the member slots, keeps or replaces the leader, then walks the units as ranked by
 * setPowerSortList and seats those that pass the mode's test.
 */
#include "Classes/Game/Account/AutoDeck.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"

namespace {

constexpr int heroLikeType = 0;  // of army units
constexpr int mostHeroLike = 3;

}  // namespace

void setAutoDeck(NormalBattleInfo& deck, const std::function<bool(PlayerInfo&)>& mayFight) {
    UserDataManager& account = *UserDataManager::Instance();
    account.setPowerSortList();
    for (int slot = 1; slot <= NormalBattleInfo::members; slot++) {
        deck.set(slot, -1);
        deck.set(DECK_KIND + slot, -1);
    }
    deck.setSlot();

    const auto canFight = [&](PlayerInfo* record) { return mayFight(*record); };
    if (PlayerInfo* const leader = deck.getLeader(); !leader || !canFight(leader)) {
        deck.removeSlot(leader);
        const auto hero = std::ranges::find_if(account.heroesByPower, canFight);
        if (hero != account.heroesByPower.end()) deck.addSlotIdx(*hero, DECK_LEADER);
    }

    int slot = 1;
    int heroLike = 0;
    for (PlayerInfo* unit : account.unitsByPower) {
        if (slot > NormalBattleInfo::members) return;
        const bool isHeroLike = unit->get(PLAYER_SUBTYPE) == heroLikeType;
        // The limit skips a unit and doesn't end the walk: with three of subtype 0 seated, a
        // fourth is passed over and a weaker one of another subtype can still take the slot.
        if (!canFight(unit) || (isHeroLike && heroLike == mostHeroLike)) continue;
        // A refused unit leaves slot as it is, so that the next one tries the same place.
        if (!deck.addSlotIdx(unit, slot)) continue;
        slot++;
        heroLike += isHeroLike;
    }
}
