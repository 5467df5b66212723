/*
 * Brings whole teams into hero battles and the fights against a world boss or a guild's boss.
 * addTeamMember turns one record into a hero or an army unit, and the caller for each mode then
 * places it: queueUp in a line for hero battles, addColumn one above the other for the boss
 * fights. A slot may be empty and a unit may fail to appear, so null members are skipped
 * everywhere, while the index still tells the deck's slot to the HUD and the manager.
 */
#include <algorithm>
#include <limits>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "engine/KSRandomUtility.h"

using Battle::scaled;

namespace {

// The teams of a hero battle queue up to both sides of the map's middle. Only the first of
// each fights; the others wait, invisible, until the battle sends them in.
void queueUp(Player& member, int place, bool waits) {
    constexpr int fullResistance = 10000;

    // In virtual pixels from the middle: place 0 stands 150 away, place 2 stands 350. The player's
    // team goes to the left, the opponent's to the right.
    const float distance = scaled(150 + 100.0f * place);
    member.pos = {Battle::map().mapWidth / 2 + (member.enemySide ? distance : -distance),
                  Battle::units().getGenPosYInHeroBattle(0, 1)};
    member.knockable = true;
    member.invisible = waits;
    // Resistance above the limit is cut down to it; a lower one stays.
    member.set(PLAYER_RES_KNOCKBACK, std::min(member.get(PLAYER_RES_KNOCKBACK), fullResistance));
}

// Twice as often as elsewhere; the opponent's take up to two seconds more.
void hastenSkills(Player& member) {
    for (int index = 0; index < PlayerInfo::activeSkills; ++index) {
        SkillInfo& skill = member.skills[index];
        if (!skill.isOpen()) {
            member.setDelay(UNIT_TIMER_SKILL1 + index, 0, false);
            continue;
        }
        // Comes before the timer, which reads cooldownStart again. A skill of 10 seconds starts at
        // 5, and an opponent's at 5, 6 or 7.
        UnitSetup::setCooldown(skill, skill.cooldownStart / 2);
        const int delay = member.enemySide ? randomBelow(3) : 0;
        member.setDelay(UNIT_TIMER_SKILL1 + index, skill.cooldownStart + delay, true);
    }
}

// The gauge shows HP that no stat can hold.
void setGuildBossHp(Player& boss, const GuildBossInfo& record) {
    boss.setFullHp(static_cast<int64_t>(record.value));
    // A maximum of 5,000,000,000 is cut to the largest int. The comparison is made in 64 bits,
    // before the cast, so the value cannot wrap round.
    boss.set(PLAYER_MAXHP,
             static_cast<int>(std::min<uint64_t>(record.maxHp, std::numeric_limits<int>::max())));
    boss.bossGauge = true;
    boss.initHPGauge();
    // Written after initHPGauge, so that the record's own figures stand in the gauge and not the
    // cut ones. If value is below maxHp, the gauge starts partly empty.
    boss.hpShown = boss.hpLag = static_cast<float>(record.value);
    boss.hpMax = static_cast<float>(record.maxHp);
}

}  // namespace

// Spreads count units over the lanes, with index from 0. In a band from 400 to 520 one stands at
// 460, two at 430 and 490, three at 400, 460 and 520, and four at 400, 440, 480 and 520.
float PlayerManager::getGenPosYInHeroBattle(int index, int count) const {
    const float top = Battle::map().laneTop;
    const float band = Battle::map().laneBottom - top;
    switch (count) {
        case 1: return top + band / 2;
        case 2: return top + band / 4 + index * band / 2;
        case 3: return top + index * band / 2;
        default: return top + index * band / 3;
    }
}

// It appears, plays by itself and attacks without a pause.
Player* PlayerManager::addTeamMember(const PlayerInfo& record, bool enemySide) {
    // Every other kind is built as an army unit.
    const bool isHero = record.get(PLAYER_KIND) == KIND_HERO;
    Player* const member = isHero ? addHero(record, {}, true, enemySide) : addArmy(record, {}, enemySide);
    if (!member) return nullptr;

    member->setMotion(MOTION_GEN);
    member->setDelay(UNIT_TIMER_ATTACK1, 0, true);
    return member;
}

// ---- Hero battles ----

void PlayerManager::addMyTeamForHeroBattle() {
    HeroBattleInfo& league = account().heroBattle;
    league.waveBonus = false;

    int filledSlots = 0;
    bool hasFighter = false;
    for (int panel = 0; panel < HeroBattleInfo::teamSize; ++panel) {
        // Panels count from 0 but the team's slots from 1, so slot 0 is not read here.
        const PlayerInfo* const record = league.deck.getSlot(panel + 1);
        Player* const member = record ? addTeamMember(*record, false) : nullptr;
        if (member) {
            // The exchange yields false for the first member that really appears and true for
            // those after it, so exactly the first is left to fight even if an earlier slot was
            // empty.
            queueUp(*member, filledSlots, std::exchange(hasFighter, true));
            member->set(PLAYER_HP, member->get(PLAYER_MAXHP));
            hastenSkills(*member);
        }
        // Empty slots close up, but a record that gave no unit keeps its place. With only panels 0
        // and 2 filled, the second fighter queues at place 1, 250 from the middle.
        if (record) ++filledSlots;

        // Empty panels are reported too, with null.
        Battle::hud().setHeroModeHeroInfo(panel, member);
        if (!member || panel > 0) continue;
        // Only the first panel can supply the main hero.
        mainHero = member;
        member->initHPGauge();
    }
}

void PlayerManager::addEnemyForHeroBattle() {
    HeroBattleInfo& league = account().heroBattle;
    // Clears the pointers first, as places that stay empty are not written below.
    league.opponentUnits = {};
    Battle::stage().enemyScale = 1;
    Battle::stage().set(STAGE_INFO_ENEMY_LEVEL, league.opponent.level);

    bool hasFighter = false;
    for (int place = 0; place < HeroBattleInfo::teamSize; ++place) {
        const PlayerInfo* const record = league.opponent.member(place);
        Player* const member = record ? addTeamMember(*record, true) : nullptr;
        if (!member) continue;

        league.opponentUnits[place] = member;
        // Here the place is the position in the team, so a gap in the opponent's team stays a gap
        // in his queue.
        queueUp(*member, place, std::exchange(hasFighter, true));
        member->setDelay(UNIT_TIMER_ATTACK2, 0, false);
        hastenSkills(*member);
    }
}

// ---- Against a boss ----

std::array<Player*, 6> PlayerManager::addColumn(const NormalBattleInfo& deck) {
    std::array<Player*, 6> members{};
    const int count = static_cast<int>(deck.fighters().size());
    int made = 0;
    for (int slot = 0; slot < std::ssize(members); ++slot) {
        const PlayerInfo* const record = deck.getSlot(slot);
        members[slot] = record ? addTeamMember(*record, false) : nullptr;
        // Heights go by the number of fighters, not by slot: with slots 0, 2 and 5 filled, they
        // take heights 0, 1 and 2 of 3. The returned array still goes by slot.
        if (members[slot]) members[slot]->pos.y = getGenPosYInHeroBattle(made++, count);
    }
    return members;
}

void PlayerManager::addPlayerForWorldBossBattle() {
    const auto members = addColumn(account().worldBoss.deck);
    for (int slot = 0; slot < std::ssize(members); ++slot) {
        if (!members[slot]) continue;
        // One screen's width from the map's right end, with odd slots 200 further left, so that
        // the column forms two ranks.
        members[slot]->pos.x = Battle::map().mapWidth - graphics->screenWidth - scaled(slot % 2 ? 200 : 0);
        Battle::hud().setWorldBossModeHeroInfo(slot, members[slot]);
    }
}

// The boss in the middle, the player's own deck to its left, the supporting one to its right.
void PlayerManager::addPlayerForGuildBossBattle() {
    GuildBossInfo* const record = account().guild.boss.get();
    // A guild without a boss record gets no battle units at all.
    if (!record) return;

    MapManager& map = Battle::map();
    const float middle = map.mapWidth / 2;
    boss = addEnemy(record->unitCode, record->level, 1, {});
    if (boss) {
        boss->pos = {middle, map.laneBottom};
        boss->setMotion(MOTION_GEN);
        boss->unitScale *= 1.6f;
        setGuildBossHp(*boss, *record);
    }
    map.placeCamera(middle);
    bossScale = 1.2f;
    record->resetDamage();
    Battle::stage().enemyScale = 1;

    // The flag is also the index into decks: 0 is the player's own, 1 the supporting one.
    for (const bool fromTheRight : {false, true}) {
        for (Player* member : addColumn(record->decks[fromTheRight])) {
            if (!member) continue;
            // Half a screen to either side: with the middle at 2000 and a screen of 1000, the
            // columns stand at 1500 and 2500.
            member->pos.x = middle + graphics->screenWidth / (fromTheRight ? 2 : -2);
            member->unitScale *= 0.7f;
            // Its shots turn with it.
            member->knockDirection ^= fromTheRight;
            // Exclusive-or with false changes nothing, so the left column keeps its directions and
            // the right one is reversed.
            member->facingFlipped ^= fromTheRight;
        }
    }
}
