#include "net/replies/GameReply.h"

GameReplies warigariReplies() { return {}; }
