#include "net/replies/GameReply.h"

GameReplies guildNotices() { return {}; }
