/*
 * Finds the row that tells how a message is handled. The first call gathers the tables of the
 * subjects into one map, which later calls search.
 */
#include "net/replies/GameReply.h"

#include <unordered_map>

const GameReply* findReply(int id) {
    static const std::unordered_map<int, const GameReply*> replies = [] {
        std::unordered_map<int, const GameReply*> byId;
        for (const auto subject :
             {stageReplies, heroReplies, gearReplies, baseReplies, summonReplies, shopReplies, billingReplies,
              mailReplies, heroBattleReplies, bossReplies, campReplies, warigariReplies, infinityReplies,
              eventReplies, questReplies, guildReplies, guildBossReplies, guildNotices}) {
            // The map points into the tables, so these must be static. If an id comes twice,
            // emplace() keeps the first.
            for (const GameReply& reply : subject()) byId.emplace(reply.id, &reply);
        }
        return byId;
    }();
    const auto found = replies.find(id);
    return found == replies.end() ? nullptr : found->second;
}
