#include "net/replies/GameReply.h"

GameReplies billingReplies() { return {}; }
