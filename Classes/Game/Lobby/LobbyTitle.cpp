/*
 * Takes the player from connecting, through the check of the account, to the loading screen. paint
 * runs every frame and acts on the sub-state, while the network steps set a sub-state, send a
 * request and leave the next step to a post action. Sub-states that only wait for a reply fall
 * through paint's switch and draw nothing but the version. A failure leads to doButtonError, which
 * returns to TITLE_START and so connects again.
 */
#include "Classes/Game/Lobby/LobbyTitle.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KS.h"
#include "engine/KSGraphics.h"
#include "engine/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

constexpr float longestSilence = 30;  // seconds

enum GeneralText { TEXT_TOUCH_TO_START = 443 };

// The title may be gone when a reply comes or a popup closes.
std::function<void()> onTitle(void (LobbyTitle::*step)()) {
    // Looks the title up when the step runs and captures only the method, so a late call finds the
    // current title or does nothing.
    return [step] {
        if (LobbyTitle* const title = LobbyManager::Instance()->screen<LobbyTitle>()) (title->*step)();
    };
}

void showNoNetwork() {
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, "네트웍을 연결하시고 접속해주세요.");
    popup->setButtonAction0(onTitle(&LobbyTitle::doButtonError));
}

}  // namespace

LobbyTitle::LobbyTitle() {
    UserDataManager::Instance()->loadID();
    subState = TITLE_START;
}

void LobbyTitle::paint() {
    graphics->resetButton();
    procSilence();

    const UserDataManager& account = *UserDataManager::Instance();
    const KSDrawGuard guard(*graphics);
    graphics->setColor(0xFFFFFF);
    graphics->drawString(0, graphics->screenHeight, "Ver:" + NetworkManager::Instance()->versionText,
                         ALIGN_LEFT | ALIGN_BOTTOM);
    switch (subState) {
        // Runs once for each attempt, because doNetConnet leaves TITLE_START at once. If
        // connecting fails, the sub-state stays TITLE_CONNECT until the popup's button is pressed,
        // so paint doesn't retry every frame behind it.
        case TITLE_START: return doNetConnet();
        case TITLE_SIGN_IN:
            if (!loginReady) return;
            // The account is captured by reference, so the touch sends the id and password as they
            // are at that moment.
            return drawStart([&account, this] { doNetCheckRegister(account.loginId, account.password); });
        // Also after a name that the server has refused.
        case TITLE_NICKNAME: return drawStart([this] { doNetRegister(); });
        case TITLE_ENTER: return LobbyManager::Instance()->setState(LOBBY_LOADING, true);
        default: return;
    }
}

void LobbyTitle::drawCentred(const std::string& text) {
    graphics->drawString(graphics->screenCentre.x, graphics->screenCentre.y, text, ALIGN_CENTER);
}

void LobbyTitle::drawStart(const std::function<void()>& start) {
    drawCentred(graphics->getStrData(TEXT_TOUCH_TO_START));
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, [start](int) { start(); });
}

// A server that doesn't answer must not hold the player for ever.
void LobbyTitle::procSilence() {
    NetworkManager* const network = NetworkManager::Instance();
    // Counts only while a request is pending. One idle frame sets it back: 20 seconds of waiting,
    // a reply, and the next request has the full 30 again.
    stateTimer = network->busy ? stateTimer + graphics->rawFrameTime : 0;
    if (stateTimer < longestSilence) return;

    network->ShutDown();
    network->showErrorMessage(NetworkManager::disconnected, "");
}

// ---- Connection ----

void LobbyTitle::doNetConnet() {
    subState = TITLE_CONNECT;
    UserDataManager::Instance()->pushToken = KS::LocalNotification::getGcmToken();

    NetworkManager* const network = NetworkManager::Instance();
    // Every retry comes through here too, so an earlier connection is closed before a new one is
    // opened.
    network->ShutDown();
    if (!network->ConnectToServer(network->loginHost, network->loginPort)) return showNoNetwork();
    network->setPostAction(onTitle(&LobbyTitle::donNetConnectOk), nullptr);
}

void LobbyTitle::donNetConnectOk() {
    subState = TITLE_SIGN_IN;
    loginReady = true;
}

void LobbyTitle::doButtonError() {
    subState = TITLE_START;
    loginReady = false;
}

// ---- Registration ----

void LobbyTitle::doNetCheckRegister(const std::string& id, const std::string& password) {
    // Checked before the sub-state changes: offline, the title stays in TITLE_SIGN_IN under the
    // popup, whose button then starts over.
    if (KS::isConnected() == 0) return showNoNetwork();

    subState = TITLE_CHECK_REGISTER;
    UserDataManager* const account = UserDataManager::Instance();
    // From the start button, id and password refer to these very fields; assigning a string to
    // itself leaves it unchanged.
    account->loginId = id;
    account->password = password;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCheckRegisterRequest(network->market, id);
    network->setPostAction(onTitle(&LobbyTitle::doNetLoginOK), onTitle(&LobbyTitle::doButtonError));
}

void LobbyTitle::doShowNickName() {
    subState = TITLE_NICKNAME;
    UserDataManager* const account = UserDataManager::Instance();
    // A name that is already there is kept, and only the default one is saved here.
    if (account->nickname.empty()) {
        account->nickname = "Player";
        account->saveID();
    }
    doNetRegister();
}

void LobbyTitle::doNetRegister() {
    const UserDataManager& account = *UserDataManager::Instance();
    NetworkManager* const network = NetworkManager::Instance();
    network->SendRegisterRequest(network->market, account.loginId, account.password, account.nickname,
                                 KS::getDeviceModelIdentifier(), KS::getOS(), KS::getDeviceVersion(),
                                 account.pushToken);
    // There is no step for a refusal, and the sub-state isn't touched here. After doShowNickName
    // it is therefore still TITLE_NICKNAME, where a touch sends the registration again.
    network->setPostAction(onTitle(&LobbyTitle::doNetLogin), nullptr);
}

// ---- Login ----

void LobbyTitle::doNetLogin() {
    subState = TITLE_LOGIN;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendLoginRequest();
    network->setPostAction(onTitle(&LobbyTitle::doNetLoginOK), onTitle(&LobbyTitle::doButtonError));
}

// Only marks the step; the next paint moves the lobby on to LOBBY_LOADING.
void LobbyTitle::doNetLoginOK() { subState = TITLE_ENTER; }
