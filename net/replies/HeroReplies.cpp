#include "net/replies/GameReply.h"

GameReplies heroReplies() { return {}; }
