#include "net/replies/GameReply.h"

GameReplies shopReplies() { return {}; }
