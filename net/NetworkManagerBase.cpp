#include "net/NetworkManagerBase.h"

#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/FileTime.h"
#include "engine/KS.h"
#include "engine/PopupManager.h"

void NetworkManagerBase::doButtonReConnet() {
    connected = currentServerKind == SERVER_GAME;
    if (connected) networkType = KS::isConnected();
}

void NetworkManagerBase::doActionDisconnect() {
    connected = false;
    GameCanvas::Instance()->setGameState(GameState::Lobby);
    LobbyManager::Instance()->setState(LOBBY_TITLE);
}

void NetworkManagerBase::showErrorMessage(int code, const std::string& text) {
    busy = false;

    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One,
                    text.empty() ? app::Format("Disconnected...  0x%02x ", code) : text);
    popup->setTitle("Network Message !!");
    if (code != disconnected) return;

    const auto held = std::make_shared<char>();
    disconnectAction = held;
    popup->setButtonAction0([this, held] { doActionDisconnect(); });
}
