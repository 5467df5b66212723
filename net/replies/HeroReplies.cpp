/*
 * Stores what the server confirms about heroes and units: newly opened ones, skill levels, and the
 * histories of enchantments and evolutions. Heroes and units share the handlers for levels and
 * skills, as their messages have the same layout. Balances come as new totals and overwrite the
 * account's.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

// Most of these only confirm: the screen that sent the request raises the level, the
// enchantment or the evolution by itself.

void OnHeroOpenResult(BInPacket& packet) {
    UserDataManager::Instance()->set(ACCOUNT_JEWEL, packet.Get<int>());
    UserDataManager::Instance()->setHeroInfoForNet(packet);
}

void OnUnitOpenResult(BInPacket& packet) { UserDataManager::Instance()->setUnitInfoForNet(packet); }

void OnLevelUpResult(BInPacket& packet) {
    // Both values are read past without being stored.
    packet.Get<uint8_t>();
    packet.Get<int>();
}

void OnSkillLevelUpResult(BInPacket& packet) {
    // Gold is stored before the screen is looked for, so the balance is right even when the player
    // has left it.
    UserDataManager::Instance()->set(ACCOUNT_GOLD, packet.Get<int>());
    const int level = packet.Get<uint8_t>();
    const LobbyHeroManager* const screen = LobbyManager::Instance()->screen<LobbyHeroManager>();
    // The message has the level but not the skill it belongs to. The screen's levelledSkill
    // supplies that, so without it there is nothing to update.
    if (!screen || !screen->levelledSkill) return;

    screen->levelledSkill->set(SKILL_LEVEL, level);
    // Comes after the new level is set, so that the stats are worked out from it.
    screen->levelledSkill->calBaseStat();
}

void OnUnitEnchantResult(BInPacket& packet) {
    packet.Get<int>();
    packet.Get<uint8_t>();
    packet.Get<uint8_t>();
    // One reply counts as one enchantment; the fields before it aren't used.
    UserDataManager::Instance()->addHistories(HISTORY_UNIT_ENCHANTS, 1);
}

void OnUnitEvolutionResult(BInPacket& packet) {
    packet.Get<int>();
    packet.Get<uint8_t>();
    UserDataManager::Instance()->addHistories(HISTORY_UNIT_EVOLUTIONS, 1);
}

}  // namespace

GameReplies heroReplies() {
    static constexpr GameReply replies[] = {
        {Message::HeroOpenResult, GameReply::CODED, OnHeroOpenResult},
        {Message::HeroLevelUpResult, GameReply::CODED, OnLevelUpResult},
        {Message::HeroSkillLevelUpResult, GameReply::CODED, OnSkillLevelUpResult},
        {Message::HeroGearChangeResult, GameReply::CODED},
        {Message::UnitOpenResult, GameReply::CODED, OnUnitOpenResult},
        {Message::UnitLevelUpResult, GameReply::CODED, OnLevelUpResult},
        {Message::UnitSkillLevelUpResult, GameReply::CODED, OnSkillLevelUpResult},
        {Message::UnitEnchantResult, GameReply::CODED, OnUnitEnchantResult},
        {Message::UnitEvolutionResult, GameReply::CODED, OnUnitEvolutionResult},
    };
    return replies;
}
