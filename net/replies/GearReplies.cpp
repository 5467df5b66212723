#include "net/replies/GameReply.h"

GameReplies gearReplies() { return {}; }
