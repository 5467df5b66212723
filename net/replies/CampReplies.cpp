#include "net/replies/GameReply.h"

GameReplies campReplies() { return {}; }
