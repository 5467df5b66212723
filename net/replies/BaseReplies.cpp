#include "net/replies/GameReply.h"

GameReplies baseReplies() { return {}; }
