#include "net/replies/GameReply.h"

GameReplies mailReplies() { return {}; }
