/*
 * Sends the damage done to the guild boss and returns Send's own result.
 */
#include "net/GameRequest.h"
#include "net/NetworkManagerBase.h"

bool NetworkManagerBase::SendGuildBossBattleUpdateHPRequest(unsigned int damage) {
    return Send(guildRequest(Request::GuildBossBattleUpdateHP, damage));
}
