#include "net/replies/GameReply.h"

GameReplies heroBattleReplies() { return {}; }
