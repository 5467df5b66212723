/*
 * Builds the one service on first use and never destroys it.
 */
#include "platform/PlayGames.h"

namespace platform {

PlayGames& PlayGames::Instance() {
    static PlayGames& service = *new PlayGames;
    return service;
}

}  // namespace platform
