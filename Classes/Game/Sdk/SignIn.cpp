/*
 * Ends the wait for a sign-in: both outcomes clear the busy flag, then success marks the title as
 * ready and failure resets the login type and shows a reason.
 */
#include "Classes/Game/Sdk/SignIn.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "app/GameCanvas.h"
#include "net/NetworkManager.h"

namespace {
constexpr int keySignInFailed = 67;
}

void SignIn::succeed() {
    NetworkManager::Instance()->busy = false;
    // The check comes first because the title's screen may be gone by now.
    if (isTitleShowing()) LobbyManager::Instance()->screen<LobbyTitle>()->loginReady = true;
}

void SignIn::fail(const std::string& reason) {
    NetworkManager::Instance()->busy = false;
    UserDataManager::Instance()->loginType = LOGIN_NONE;
    NetworkManager::showMessage(reason);
}

void SignIn::fail() { fail(NetworkManager::Instance()->findErrorStr(keySignInFailed)); }

bool SignIn::isTitleShowing() {
    const LobbyManager& lobby = *LobbyManager::Instance();
    return GameCanvas::Instance()->gameState() == GameState::Lobby && lobby.state == LOBBY_TITLE &&
           lobby.screen<LobbyTitle>();
}
