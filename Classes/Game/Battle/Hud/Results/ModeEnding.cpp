/*
 * Describes how special battle modes end, as data: one table for victories and one for defeats,
 * both covering the same six modes. InGameUI::drawGameResult asks ModeEnding::of for the entry and
 * draws from it; a mode without one is drawn elsewhere. An entry can name a function that reports
 * the battle to the server, a handler for a refusal and functions that supply the numbers to show.
 * These functions read the account at the moment they are called, so a report that changes a value
 * also changes what is shown afterwards.
 */
#include "Classes/Game/Battle/Hud/Results/ModeEnding.h"

#include <algorithm>
#include <limits>
#include <span>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "net/NetworkManager.h"

namespace {

NetworkManager& network() { return *NetworkManager::Instance(); }

// As much as a request has room for.
uint32_t reportable(int64_t damage) {
    // Limits before converting: a negative damage becomes 0 and one above 4294967295 becomes that
    // number. Without the limit the conversion would wrap round to an unrelated value.
    return static_cast<uint32_t>(std::clamp<int64_t>(damage, 0, std::numeric_limits<uint32_t>::max()));
}

// ---- Numbers ----

int64_t guildCoins() { return account().guild.boss ? account().guild.boss->battle.coinsGained : 0; }

int64_t guildDamage() {
    // The player may have no member record; the damage is then shown as 0.
    const GuildMember* const own = account().guild.ownMember;
    return own ? static_cast<int64_t>(own->bossDamage) : 0;
}

int64_t worldBossCoins() { return account().worldBoss.coinsGained; }

// Passes through the same limit as the request, so the screen shows the number that was sent.
int64_t worldBossDamage() { return reportable(account().worldBoss.battleDamage); }

int64_t campMaterial1() { return account().campBattle.material1; }

int64_t campMaterial2() { return account().campBattle.material2; }

int64_t campGold() { return account().campBattle.gold; }

int64_t warigariGold() { return account().warigari.deck.get(DECK_GOLD); }

// ---- Reports ----

void reportGuildBoss(bool /*won*/) {
    const GuildBossInfo* const boss = account().guild.boss.get();
    // Does not depend on the result, as the damage counts either way. Without a boss 0 is
    // reported, so the screen still gets its reply.
    network().SendGuildBossBattleEndRequest(boss ? reportable(boss->battle.pendingDamage) : 0);
}

// Those who still stand strike on behind the result, which shows what was reported.
void reportWorldBoss(bool /*won*/) {
    if (Player* const boss = Battle::units().boss) boss->removing = true;
    network().SendShareBossBattleEndRequest(reportable(account().worldBoss.battleDamage));
}

void reportDungeon(bool won) {
    network().SendBossDungeonBattleEndRequest(account().bossDungeon.stageValue, won);
}

// The base's life goes as a whole number: 1 for one without a scratch.
void reportCamp(bool won) {
    const Player* const base = Battle::units().enemyBase;
    // A missing base or a maximum of 0 leads to a life of 0, which avoids both the null pointer
    // and the division by zero.
    const int maximum = base ? base->get(PLAYER_MAXHP) : 0;
    // Both are whole numbers, so 500 of 500 gives 1, while 499 of 500 already gives 0.
    const int life = maximum > 0 ? base->get(PLAYER_HP) / maximum : 0;
    network().SendCampBattleEndRequest(won, static_cast<float>(life));
}

// One star below 33 percent, two from 33 and three from 66. With a maximum of 1000, 320 gold gives
// one star, 330 two and 660 three; the full 1000 would give four without the limit. A maximum of 0
// counts as 0 percent and gives one star.
int starsForGold(int64_t gold, int maximum) {
    const int64_t percent = maximum > 0 ? gold * 100 / maximum : 0;
    return static_cast<int>(std::min<int64_t>(percent / 33 + 1, 3));
}

void reportWarigari(bool won) {
    WarigariBattleInfo& warigari = account().warigari;
    if (const WarigariBattleInfo::Level* const level = warigari.currentLevel()) {
        // The gold is cut to the level's maximum in the deck itself and before anything else, so
        // the stars, the request and the number on the screen all use the same amount. Without a
        // current level neither gold nor stars are touched.
        if (warigariGold() > level->maxGold) warigari.deck.set(DECK_GOLD, level->maxGold);
        if (won) Battle::manager().stars = starsForGold(warigariGold(), level->maxGold);
    }
    network().SendWariGariBattleEndRequest(warigari, won, warigari.deck.get(DECK_GOLD));

    // The hero may be missing. He is put into the idle motion after a defeat only.
    if (Player* const hero = Battle::manager().mainHero(); hero && !won) hero->setMotion(MOTION_IDLE);
}

// ---- The screens ----

constexpr ModeEnding victories[] = {
    {.battleType = BATTLE_GUILD_DUNGEON,
     .poses = ModeEnding::OWN_SIDE_CHEERS,
     .dim = ModeEnding::DIM_AFTER_REPLY,
     .row = 29,
     .showsFirstReward = true},
    {.battleType = BATTLE_GUILD_BOSS,
     .poses = ModeEnding::OWN_SIDE_CHEERS,
     .dim = ModeEnding::DIM_AT_ONCE,
     .slowSeconds = 0,
     .slowUntilReply = false,
     .report = reportGuildBoss,
     .refused = &InGameUI::doNetFailGuildBossBattle,
     .row = 34,
     .numbers = {{{9, guildDamage}, {4, guildCoins}}}},
    {.battleType = BATTLE_WORLD_BOSS,
     .poses = ModeEnding::OWN_SIDE_CHEERS,
     .dim = ModeEnding::DIM_AT_ONCE,
     .slowSeconds = 0,
     .slowUntilReply = false,
     .report = reportWorldBoss,
     .refused = &InGameUI::doNetFailWorldBossBattle,
     .row = 28,
     .numbers = {{{1, worldBossCoins}}}},
    {.battleType = BATTLE_BOSS_DUNGEON,
     .poses = ModeEnding::OWN_SIDE_CHEERS,
     .dim = ModeEnding::DIM_AFTER_REPLY,
     .report = reportDungeon,
     .refused = &InGameUI::doNetFailBossDungeonBattle,
     .row = 29,
     .showsFirstReward = true},
    {.battleType = BATTLE_CAMP,
     .poses = ModeEnding::ENEMIES_FALL,
     .dim = ModeEnding::DIM_AFTER_REPLY,
     .report = reportCamp,
     .refused = &InGameUI::doNetFailCampBattle,
     .row = 30,
     .numbers = {{{4, campMaterial2}, {10, campMaterial1}, {16, campGold}}},
     .opensRewards = true},
    {.battleType = BATTLE_WARIGARI,
     .poses = ModeEnding::ENEMIES_FALL,
     .dim = ModeEnding::DIM_AT_ONCE,
     .report = reportWarigari,
     .refused = &InGameUI::doNetFailWarigariBattleWon,
     .row = 27,
     .numbers = {{{3, warigariGold}}}},
};

// Fields that an entry leaves out keep the defaults of ModeEnding. The modes that report use the
// same function and the same refusal handler as in their victory, so a change to one of those
// affects both results. The order of entries does not matter, because they are found by
// battleType.
constexpr ModeEnding defeats[] = {
    {.battleType = BATTLE_GUILD_DUNGEON, .dim = ModeEnding::DIM_AT_ONCE},
    {.battleType = BATTLE_GUILD_BOSS,
     .slowSeconds = 0.5f,
     .slowUntilReply = false,
     .report = reportGuildBoss,
     .refused = &InGameUI::doNetFailGuildBossBattle,
     .row = 23,
     .numbers = {{{9, guildDamage}, {4, guildCoins}}}},
    {.battleType = BATTLE_WORLD_BOSS,
     .slowUntilReply = false,
     .report = reportWorldBoss,
     .refused = &InGameUI::doNetFailWorldBossBattle,
     .pauseSeconds = 1,
     .row = 12,
     .numbers = {{{10, worldBossDamage, true}, {9, worldBossCoins}}},
     .namesDamage = true},
    {.battleType = BATTLE_BOSS_DUNGEON,
     .report = reportDungeon,
     .refused = &InGameUI::doNetFailBossDungeonBattle},
    {.battleType = BATTLE_CAMP,
     .poses = ModeEnding::OWN_SIDE_FALLS,
     .report = reportCamp,
     .refused = &InGameUI::doNetFailCampBattle,
     .pauseSeconds = 1,
     .row = 11},
    {.battleType = BATTLE_WARIGARI,
     .report = reportWarigari,
     .refused = &InGameUI::doNetFailWarigariBattleWon,
     .row = 13,
     .numbers = {{{6, warigariGold}}}},
};

}  // namespace

const ModeEnding* ModeEnding::of(int battleType, bool won) {
    const std::span<const ModeEnding> endings = won ? std::span(victories) : std::span(defeats);
    // Takes the first entry with this battleType, so a second one for the same mode would never be
    // used.
    const auto found = std::ranges::find(endings, battleType, &ModeEnding::battleType);
    // The pointer leads into a constant table that lives as long as the program; callers may keep
    // it and must not free it. Null means that the mode has no entry.
    return found != endings.end() ? &*found : nullptr;
}
