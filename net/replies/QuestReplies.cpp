#include "net/replies/GameReply.h"

GameReplies questReplies() { return {}; }
