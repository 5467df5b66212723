#include "net/replies/GameReply.h"

GameReplies guildBossReplies() { return {}; }
