#include "net/replies/GameReply.h"

GameReplies guildReplies() { return {}; }
