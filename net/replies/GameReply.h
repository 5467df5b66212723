#pragma once

#include <span>

#include "net/Messages.h"

class BInPacket;

// How one message of the game server is taken. Each file of this folder has a table of
// its subject's messages; a handler there sees only what is its own.
struct GameReply {
    enum Frame {
        CODED,    // a result code comes first; an error has been shown before the handler would run
        ENTRY,    // likewise, and a refusal ends the tutorial that led to this battle mode
        UNCODED,  // a reply that can't fail
        NOTICE,   // comes at any time, on every screen and in battle; it answers nothing
        OWN,      // the handler does it all: result code, continuation, busy mark
    };

    Message::Id id = Message::None;
    Frame frame = CODED;
    void (*handler)(BInPacket&) = nullptr;  // null: the message only confirms
    const char* activity = nullptr;         // reported once the continuation has run
};

using GameReplies = std::span<const GameReply>;

const GameReply* findReply(int id);  // null for a message that is none of them

GameReplies stageReplies();
GameReplies heroReplies();
GameReplies gearReplies();
GameReplies baseReplies();
GameReplies summonReplies();
GameReplies shopReplies();
GameReplies billingReplies();
GameReplies mailReplies();
GameReplies heroBattleReplies();
GameReplies bossReplies();
GameReplies campReplies();
GameReplies warigariReplies();
GameReplies infinityReplies();
GameReplies eventReplies();
GameReplies questReplies();
GameReplies guildReplies();
GameReplies guildBossReplies();
GameReplies guildNotices();
