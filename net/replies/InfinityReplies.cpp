#include "net/replies/GameReply.h"

GameReplies infinityReplies() { return {}; }
