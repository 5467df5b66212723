#include "net/replies/GameReply.h"

GameReplies summonReplies() { return {}; }
