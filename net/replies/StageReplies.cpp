#include "net/replies/GameReply.h"

GameReplies stageReplies() { return {}; }
