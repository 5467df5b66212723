#include "net/replies/GameReply.h"

GameReplies eventReplies() { return {}; }
