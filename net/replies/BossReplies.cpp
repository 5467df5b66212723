#include "net/replies/GameReply.h"

GameReplies bossReplies() { return {}; }
