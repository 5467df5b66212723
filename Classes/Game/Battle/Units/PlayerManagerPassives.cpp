/*
 * Works passive skills into the stats of a unit that joins the battle. calHeroPassiveStat goes
 * through the player's deck and, where the mode has one, the opponent's team; applyPassive keeps
 * the buffs aimed at the unit's side, and calPassiveSkill puts each into effect. The unit's side
 * and base stats must be settled before.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"

using namespace UnitSetup;

namespace {

// Whose passive skills work in the battle; null for the prologue and the guild's boss.
const NormalBattleInfo* deckOfBattle() {
    const UserDataManager& account = *UserDataManager::Instance();
    switch (Battle::stage().type) {
        case BATTLE_STAGE: return &account.stageDeck;
        case BATTLE_HERO: return &account.heroBattle.deck;
        case BATTLE_WORLD_BOSS: return &account.worldBoss.deck;
        case BATTLE_BOSS_DUNGEON: return &account.bossDungeon.deck;
        case BATTLE_CAMP: return &account.campBattle.deck;
        case BATTLE_WARIGARI: return &account.warigari.deck;
        case BATTLE_INFINITY: return &account.infinity.deck;
        case BATTLE_GUILD_DUNGEON: return &account.guildDungeon.deck;
        default: return nullptr;
    }
}

// Null when the mode has no opposing team or a camp battle holds no opponent, so the caller tests
// it.
const ClientUserInfo* opponentOfBattle() {
    const UserDataManager& account = *UserDataManager::Instance();
    if (Battle::stage().type == BATTLE_HERO) return &account.heroBattle.opponent;
    if (Battle::stage().type == BATTLE_CAMP) return account.campBattle.opponent.get();
    return nullptr;
}

}  // namespace

void PlayerManager::calPassiveSkill(const BuffInfo& buff, Player& unit) {
    const int maxHp = unit.get(PLAYER_MAXHP);
    calPassiveSkillStat(buff, unit);
    unit.setStatFactors();
    // The gauge is set up again only if the buff moved the maximum; a buff on another stat leaves
    // it alone.
    if (unit.get(PLAYER_MAXHP) != maxHp) unit.initHPGauge();
}

void PlayerManager::applyPassive(const SkillInfo& skill, bool ownerOnEnemySide, Player& unit) {
    if (!skill.isOpen()) return;

    // Sides count from the owner: an enemy's buff for its own side reaches units whose enemySide
    // is true, his buff for the other side reaches the player's.
    const int target = ownerOnEnemySide == unit.enemySide ? BUFF_TARGET_OWN_SIDE : BUFF_TARGET_OTHER_SIDE;
    for (const BuffInfo& buff : std::span(skill.buffs).first(buffsOfAPassive)) {
        if (buff.get(BUFF_STAT_TARGET) == target) calPassiveSkill(buff, unit);
    }
}

void PlayerManager::calPassiveStat(const PlayerInfo& owner, bool ownerOnEnemySide, Player& unit) {
    // The first activeSkills entries are the skills that are cast; the passive ones follow them.
    for (const SkillInfo& skill : std::span(owner.skills).subspan(PlayerInfo::activeSkills)) {
        applyPassive(skill, ownerOnEnemySide, unit);
    }
}

void PlayerManager::calPassiveStat(const PlayerHero& owner, Player& unit) {
    // An owner gets nothing from this overload for himself.
    if (&owner == &unit) return;

    for (const SkillInfo* skill : std::span(owner.skillTable).subspan(PlayerInfo::activeSkills)) {
        // A hero's table may have empty places.
        if (skill) applyPassive(*skill, owner.enemySide, unit);
    }
}

void PlayerManager::calHeroPassiveStat(Player& unit) {
    if (const NormalBattleInfo* const deck = deckOfBattle()) {
        for (const PlayerInfo* fighter : deck->fighters()) calPassiveStat(*fighter, false, unit);
    }
    if (const ClientUserInfo* const opponent = opponentOfBattle()) {
        for (const auto& member : opponent->members) calPassiveStat(*member, true, unit);
    }
}
