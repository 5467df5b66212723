/*
 * Keeps the guild's boss in step with the server: the offers of support, the battle, the damage
 * done by other members, and the boss's end or successor. The numbers live in guild().boss, and
 * during a boss battle the unit on the field has hit points of its own, so several handlers update
 * both. Either may be absent when a message comes, which is why handlers read their fields first
 * and check for null afterwards. The own hits are not taken from the notices, as they count on the
 * field at once.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

GuildInfo& guild() { return UserDataManager::Instance()->guild; }

void OnGuildMissionStartResult(BInPacket& packet) {
    // The packet brings just the new total of coins, so the mission is counted locally.
    ++UserDataManager::Instance()->guildMissionCount;
    LobbyManager::Instance()->resetReward();
    RewardBlocks::newTotal(ITEM_GUILD_COIN, packet.Get<int>());
}

// ---- Support ----

GuildBossInfo::Offer readOffer(BInPacket& packet, int code) {
    // The code is not among these fields. The caller gives it: fixed for the jewel offer, taken
    // from the byte in between for the other.
    GuildBossInfo::Offer offer;
    offer.code = code;
    offer.amount = packet.Get<uint32_t>();
    offer.points = packet.Get<uint32_t>();
    return offer;
}

// Others than these are no support.
int supportOf(eAssetType asset) {
    // Jewels give 0 here too, since they have an offer of their own.
    const bool isOffered = asset == ASSET_GOLD || asset == ASSET_MATERIAL1 || asset == ASSET_MATERIAL2;
    return isOffered ? itemOf(asset) : 0;
}

void OnGuildBossSupportInfoResult(BInPacket& packet) {
    const GuildBossInfo::Offer jewelOffer = readOffer(packet, ITEM_JEWEL);
    const int code = supportOf(static_cast<eAssetType>(packet.Get<uint8_t>()));
    const GuildBossInfo::Offer otherOffer = readOffer(packet, code);
    if (!guild().boss) return;

    guild().boss->jewelOffer = jewelOffer;
    guild().boss->otherOffer = otherOffer;
}

// The points come with a notice, as those of the other members.
void OnGuildBossSupportResult(BInPacket& packet) {
    // The order of this list is the order of the totals in the packet; rearranging it would mix up
    // the currencies.
    for (const eAccountStat slot : {ACCOUNT_GOLD, ACCOUNT_JEWEL, ACCOUNT_MATERIAL1, ACCOUNT_MATERIAL2})
        UserDataManager::Instance()->set(slot, packet.Get<int>());
    packet.Get<uint8_t>();
    const _FILETIME time = app::ULL2FT(packet.Get<uint64_t>());
    if (guild().ownMember) guild().ownMember->supportDayTime = time;
}

// ---- Battle ----

void OnGuildBossBattleStartResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    const int coins = packet.Get<int>();
    if (GuildBossInfo* const boss = account.guild.boss.get()) {
        // Must run before the account takes the new total. With 120 coins owned and 150 sent the
        // gain is 30; after the set below it would come out as 0.
        boss->battle.coinsGained = coins - account.get(ACCOUNT_GUILD_COIN);
        boss->battle.running = true;
        // Remembered so that OnGuildInfoCast() can later tell this boss from its successor.
        boss->battle.level = boss->level;
    }
    account.set(ACCOUNT_GUILD_COIN, coins);
    if (account.guild.ownMember) account.guild.ownMember->fighting = true;
}

// The account is in a battle with the boss, which may still load or be paused.
bool isInBossBattle() {
    const GameManager& battle = *GameManager::Instance();
    return GameCanvas::Instance()->isInBattle() && battle.stage.type == BATTLE_GUILD_BOSS &&
           !battle.isDecided();
}

// The boss on the field, which the others fight on during its entrance and the own pause.
Player* bossUnit() {
    const PlayerManager* const units = GameManager::Instance()->playerManager.get();
    // Null outside a boss battle, and also while the player manager or its boss doesn't exist yet.
    return isInBossBattle() && units ? units->boss : nullptr;
}

void setHp(Player& unit, uint64_t hp) {
    unit.setFullHp(static_cast<int64_t>(hp));
    unit.hpShown = static_cast<float>(hp);
}

// Never more than it has.
void lowerHp(Player& unit, uint64_t hp) {
    // The check for more than 0 comes first because a negative value turned unsigned would be
    // huge, and nearly any hp would pass as lower. With 900 left, a report of 700 sets 700, while
    // one of 950 changes nothing: hits already counted here may be missing from it.
    if (unit.fullHp() > 0 && hp < static_cast<uint64_t>(unit.fullHp())) setHp(unit, hp);
}

// The gauge keeps its distance, which it has yet to run down.
void takeDamage(Player& unit, int64_t damage) {
    // Both values drop by the same amount. With 1000 left and 1200 shown, a damage of 100 gives
    // 900 and 1100, so the gap of 200 remains. The shown value stops at 0.
    unit.setFullHp(unit.fullHp() - damage);
    unit.hpShown = std::max(0.0f, unit.hpShown - static_cast<float>(damage));
}

// The battle ends by its own rule, as soon as it is played.
void endBattle(bool isWon) {
    if (guild().boss) guild().boss->battle.running = false;
    // Only leaves a mark on the stage; nothing here stops the battle itself.
    if (isInBossBattle()) GameManager::Instance()->stage.wonByGuild = isWon;
}

// The whole guild. After a lost connection it tells what the others have done to the boss meanwhile.
void OnGuildInfoCast(BInPacket& packet) {
    // As an OWN message this one has its busy mark and result code handled here. The mark goes
    // first, so that it is cleared after an error as well.
    NetworkManager::Instance()->busy = false;
    if (packet.Get<uint16_t>() != NetworkManager::success) return;

    guild().load(packet);
    if (!isInBossBattle()) return;

    const GuildBossInfo& boss = *guild().boss;
    // Only who is beaten has a successor of the next level.
    const bool isBeaten = boss.state == GUILD_BOSS_OVER || boss.level > boss.battle.level;
    // Begun at level 4, a boss now at level 5 counts as beaten. One that is neither beaten nor in
    // its battle state ends the fight without a victory.
    if (isBeaten || boss.state != GUILD_BOSS_BATTLE) return endBattle(isBeaten);
    const auto unreported = static_cast<uint64_t>(boss.battle.pendingDamage);
    // Takes off the damage not yet reported, limited to the value itself because an unsigned
    // difference would wrap around. With a value of 500 and 800 unreported the unit gets 0.
    if (Player* const unit = bossUnit()) setHp(*unit, boss.value - std::min(boss.value, unreported));
}

// ---- What happens to the boss ----

enum BossChange { BOSS_CHANGED = 1, BOSS_HP = 2, BOSS_BATTLE_OVER = 3, BOSS_NEW = 4, BOSS_MEMBER_DONE = 5 };

void onBossChanged(BInPacket& packet) {
    if (guild().boss) return guild().boss->Decode(packet);
    GuildBossInfo(packet, guild());  // the guild itself is still to come
}

void onBossHp(BInPacket& packet) {
    // Four bytes here but eight in onBossMemberDone(): each read must have the width its message
    // uses.
    const auto hp = packet.Get<uint32_t>();
    if (guild().boss) guild().boss->value = hp;
}

void onBossBattleOver(BInPacket& packet) {
    const bool isWon = packet.Get<uint64_t>() != 0;
    if (guild().boss) guild().boss->state = GUILD_BOSS_OVER;
    if (guild().ownMember) guild().ownMember->bossBattlesToday = 0;
    endBattle(isWon);
}

void onNewBoss(BInPacket& packet) {
    const int level = packet.Get<uint8_t>();
    const _FILETIME time = app::ULL2FT(packet.Get<uint64_t>());
    // The members are reset even if the boss itself isn't there yet.
    for (const auto& member : guild().members) member->resetBossBattleInfo();
    if (!guild().boss) return;

    GuildBossInfo& boss = *guild().boss;
    boss.level = level;
    boss.time = time;
    boss.state = GUILD_BOSS_SUPPORT;
    boss.value = 0;
    boss.joinMembers.clear();
    boss.loadGuildBossInfo();
}

void onBossMemberDone(BInPacket& packet) {
    const auto userId = packet.Get<uint64_t>();
    packet.Get<uint32_t>();
    const auto damage = packet.Get<uint32_t>();
    const auto hp = packet.Get<uint64_t>();
    if (GuildMember* const member = guild().findMember(userId)) {
        // The reported damage replaces the sum gathered by OnGuildBossBattleInfoNotify().
        member->bossDamage = damage;
        member->fighting = false;
    }
    if (guild().boss) {
        guild().boss->value = hp;
        guild().boss->reOderJoinMembers();
    }
    // lowerHp() and not setHp(), so that a report which lags behind the field can't heal the unit.
    if (Player* const unit = bossUnit()) lowerHp(*unit, hp);
}

void OnGuildBossChangedNotify(BInPacket& packet) {
    // A kind without a case is ignored.
    switch (packet.Get<uint8_t>()) {
        case BOSS_CHANGED: return onBossChanged(packet);
        case BOSS_HP: return onBossHp(packet);
        case BOSS_BATTLE_OVER: return onBossBattleOver(packet);
        case BOSS_NEW: return onNewBoss(packet);
        case BOSS_MEMBER_DONE: return onBossMemberDone(packet);
    }
}

// What the others have done to it in the last second. The own hits count at once.
void OnGuildBossBattleInfoNotify(BInPacket& packet) {
    for (int left = packet.Get<uint8_t>(); left > 0; --left) {
        // Both fields are read before the member is checked, so that skipping one leaves the
        // packet at the next entry.
        const auto userId = packet.Get<uint64_t>();
        const auto damage = packet.Get<uint32_t>();
        GuildMember* const member = guild().findMember(userId);
        if (!member || member == guild().ownMember) continue;

        member->fighting = true;
        // This is the damage since the last notice, so it is added up.
        member->bossDamage += damage;
        if (guild().boss) guild().boss->addJoinMember(member);
        if (Player* const unit = bossUnit()) takeDamage(*unit, damage);
    }
    // Sorted once, after the whole list is in.
    if (guild().boss) guild().boss->reOderJoinMembers();
}

}  // namespace

GameReplies guildBossReplies() {
    static constexpr GameReply replies[] = {
        {Message::GuildInfoCast, GameReply::OWN, OnGuildInfoCast},
        {Message::GuildMissionStartResult, GameReply::CODED, OnGuildMissionStartResult},
        {Message::GuildBossSupportInfoResult, GameReply::CODED, OnGuildBossSupportInfoResult},
        {Message::GuildBossSupportResult, GameReply::CODED, OnGuildBossSupportResult, "GUILD BOSS SUPPORT"},
        {Message::GuildBossDeckChangedResult},
        {Message::GuildBossBattleStartResult, GameReply::CODED, OnGuildBossBattleStartResult,
         "GUILD BOSS START"},
        {Message::GuildBossBattleEndResult},
        {Message::GuildBossChangedNotify, GameReply::NOTICE, OnGuildBossChangedNotify},
        {Message::GuildBossBattleInfoNotify, GameReply::NOTICE, OnGuildBossBattleInfoNotify},
    };
    return replies;
}
