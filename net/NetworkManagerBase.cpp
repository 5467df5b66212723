/*
 * Keeps the session with the servers going: it connects to the login server, moves on to the game
 * server and logs in again by itself when that connection is lost. SEND() and Send() keep a copy
 * of the request that awaits a reply, so it outlives the connection. The connection's events lead
 * from OnConnected() over the server's hello to OnServerConnectComplete(), which chooses the first
 * request. Pauses, silence and reloads advance in the proc methods. currentServerKind,
 * movingToGameServer and reLoggingIn together decide whether the player counts as logged in.
 */
#include "net/NetworkManagerBase.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "app/GameCanvas.h"
#include "engine/bridge/KS.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "net/Messages.h"
#include "net/transport/BNetUtil.h"
#include "platform/services/OpenUrl.h"
#include "platform/services/Settings.h"

namespace {

constexpr int mostLosses = 5;
// Seconds.
constexpr float calmAfterLosses = 10;
constexpr float pauseAfterFailure = 1;

// Indexed by eServerKind, so the order has to match.
constexpr const char* kindNames[] = {"None", "Login", "Game"};

// Relies on the order of the ids: those up to MigrateIn may go out before the login is complete,
// and ReLogin is the one later id that may too.
bool needsLogin(int request) { return request > Request::MigrateIn && request != Request::ReLogin; }

// On the title there is nothing to show yet, and a battle keeps what it works on.
bool isLobbyOpen() {
    const GameCanvas* const canvas = GameCanvas::Instance();
    return canvas->isPastTitle() && !canvas->isInBattle() && LobbyManager::Instance()->state != LOBBY_LOADING;
}

// A ReLogin is tracked by reLoggingIn instead, so it doesn't overwrite the lost request that
// unanswered still holds.
bool awaitsReply(int request) { return request != Request::ReLogin && replyTo(request) != Message::None; }

}  // namespace

int itemOf(eAssetType asset) {
    switch (asset) {
        case ASSET_GOLD: return ITEM_GOLD;
        case ASSET_JEWEL: return ITEM_JEWEL;
        case ASSET_BATTLE_COIN: return ITEM_BATTLE_COIN;
        case ASSET_EXP: return ITEM_ACCOUNT_EXP;
        case ASSET_WORLD_BOSS_COIN: return ITEM_WORLD_BOSS_COIN;
        case ASSET_GUILD_COIN: return ITEM_GUILD_COIN;
        case ASSET_STAMINA: return ITEM_STAMINA;
        case ASSET_MATERIAL1: return ITEM_MATERIAL1;
        case ASSET_MATERIAL2: return ITEM_MATERIAL2;
    }
    return 0;
}

// What the player has paid, fought for, done for a quest or put into a deck. The game goes on as if
// the server had it. The sample's server knows the same requests (repeats.py).
bool NetworkManagerBase::mustArrive(int request) {
    constexpr Request::Id reports[] = {Request::StageStart,
                                       Request::StageEnd,
                                       Request::MuhanWarBattleStart,
                                       Request::MuhanWarBattleEnd,
                                       Request::MuhanWarBattleContinue,
                                       Request::MuhanWarBattleStop,
                                       Request::WorldBossBattleStart,
                                       Request::WorldBossBattleEnd,
                                       Request::BossDungeonBattleStart,
                                       Request::BossDungeonBattleEnd,
                                       Request::CampBattleStart,
                                       Request::CampBattleEnd,
                                       Request::CampBattleRevenge,
                                       Request::WariGariBattleStart,
                                       Request::WariGariBattleEnd,
                                       Request::ShareBossBattleStart,
                                       Request::ShareBossBattleEnd,
                                       Request::GuildBossBattleStart,
                                       Request::GuildBossBattleEnd,
                                       Request::SubwayStart,
                                       Request::SubwayEnd,
                                       Request::UpdateTutorialFlag,
                                       Request::GuideQuestComplete,
                                       Request::DeckChanged,
                                       Request::CampBattleDeckChanged,
                                       Request::GuildBossDeckChanged,
                                       Request::CampBattlBaseUnitDeckChanged};
    return std::ranges::find(reports, request) != std::end(reports);
}

NetworkManagerBase::NetworkManagerBase() {
    const platform::Settings& settings = platform::Settings::Instance();
    loginHost = settings.getString("LOGIN_HOST", "127.0.0.1");
    loginPort = static_cast<uint16_t>(settings.getInt("LOGIN_PORT", 14000));
}

// ---- Connecting ----

bool NetworkManagerBase::ConnectToServer(const std::string& host, uint16_t port) {
    if (KS::isConnected() == 0) return false;
    if (IsConnected()) {
        BNetUtil::Log("[NetworkManagerBase::ConnectToServer] Already Connected to other server..");
        return false;
    }

    // Nothing of an earlier session may steer this one: a flag left on would send a ReLogin or
    // MigrateIn in place of the version check.
    reLoginPending = reLoggingIn = movingToGameServer = migrateOnDisconnect = false;
    losses = 0;
    retryDelay = 0;
    nextReload = Reload::None;
    // Whoever logs in now may be somebody else.
    savedPacket.Init(0);
    unanswered.Init(0);
    currentServerKind = SERVER_NONE;
    targetServerKind = SERVER_LOGIN;
    currentHost = host;
    currentPort = port;
    busy = Connect(host, port, true, true);
    if (busy) return true;

    BNetUtil::Log("[NetworkManagerBase::ConnectToServer] Failed to Connect..");
    ShutDown();
    return false;
}

// True means no more than that the move is under way. If there is a connection, the new one waits
// for OnDisconnected(), as Connect() is refused until the old one is gone.
bool NetworkManagerBase::Migrate(const std::string& host, uint16_t port) {
    currentHost = host;
    currentPort = port;
    if (IsConnected()) {
        migrateOnDisconnect = true;
        GracefulShutDown();
        return true;
    }
    BNetUtil::Log("[NetworkManagerBase::[NetworkManagerBase::OnConnected]] MOVE TO GAME SERVER~~~~~!");
    return connectToGameServer();
}

bool NetworkManagerBase::connectToGameServer(const char* caller) {
    targetServerKind = SERVER_GAME;
    silence = 0;
    // No lookup by name here: the host has to be a dotted address.
    busy = Connect(currentHost, currentPort, false, true);
    if (busy) return true;

    BNetUtil::Log(app::Format("[NetworkManagerBase::%s] Failed to Connect..", caller));
    ShutDown();
    // While another try is planned, busy stays on and no message is shown.
    if (retryLater()) return false;

    reLoginPending = false;
    showErrorMessage(disconnected, "");
    return false;
}

void NetworkManagerBase::ConnectReLogin() {
    if (KS::isConnected() == 0) return showErrorMessage(disconnected, "");
    reLogin();
}

void NetworkManagerBase::doButtonReConnet() {
    ShutDown();
    if (currentServerKind == SERVER_GAME) reLogin();
}

void NetworkManagerBase::doButtonGoTitle() {
    ShutDown();
    // Makes OnServerConnectComplete() send MigrateIn. After the ShutDown() there is no connection
    // left, so Migrate() connects at once.
    movingToGameServer = true;
    Migrate(currentHost, currentPort);
}

// Starts one more try to resume the session. If each try fails to connect, losses goes from 1 to 5
// with a pause of 1 s between them, and after the fifth retryLater() declines and the popup comes.
// A connection that is made and then lost counts as well, and the sixth loss without a calm spell
// ends at the check of mostLosses.
void NetworkManagerBase::reLogin() {
    retryDelay = 0;
    // A try that fails opens this popup anew, so the player could never answer it.
    if (isDisconnectPopupShowing()) {
        busy = false;
        return;
    }
    // Past the title the former session holds until the account has come anew.
    if (GameCanvas::Instance()->isPastTitle() && std::exchange(movingToGameServer, false))
        nextReload = Reload::Account;
    // Before the first account there is none.
    if (movingToGameServer || ++losses > mostLosses) return showErrorMessage(disconnected, "");

    saveUnanswered();
    // Set ahead of the connection: if that is lost before the hello, OnServerDisconnected() finds
    // the game server here and calls reLogin() again. isLoggedIn() stays false meanwhile through
    // reLoggingIn.
    currentServerKind = SERVER_GAME;
    reLoginPending = reLoggingIn = true;
    connectToGameServer();
}

// Between two networks a phone reaches no server for a moment.
bool NetworkManagerBase::retryLater() {
    const bool isWorthIt = GameCanvas::Instance()->isPastTitle() && KS::isConnected() != 0 &&
                           losses < mostLosses && !isDisconnectPopupShowing();
    if (!isWorthIt) return false;

    retryDelay = pauseAfterFailure;
    // Holds the player's buttons during the pause.
    busy = true;
    return true;
}

bool NetworkManagerBase::procRetry(float seconds) {
    if (retryDelay <= 0) return false;
    retryDelay -= seconds;
    if (retryDelay <= 0) reLogin();
    return true;
}

void NetworkManagerBase::saveUnanswered() {
    // The first one saved wins; a request that already waits isn't replaced by a later one.
    if (savedPacket.GetType() == 0 && mustArrive(unanswered.GetType())) savedPacket = unanswered;
}

void NetworkManagerBase::giveUpUnanswered() {
    // Past the title only a reload asks for these.
    const int request = unanswered.GetType();
    const bool isOwn = GameCanvas::Instance()->isPastTitle() &&
                       (request == Request::Login || request == Request::MigrateIn ||
                        request == Request::GetEventInfo || request == Request::GetHyperQuestInfo);
    unanswered.Init(0);
    if (!isOwn) showErrorMessage(0, connectionLostText());
}

// Counts the seconds for which a request has been out. The first time longestSilence is reached,
// the connection is closed, which the next pump reports as lost; on the game server that leads to
// a new login. The second time, with no moment free of requests in between, the player gets the
// message. Ten seconds in a row without a request out wipe the count of losses.
void NetworkManagerBase::procSilence(float seconds) {
    if (!isRequestOut() || isDisconnectPopupShowing()) {
        silence = 0;
        timedOut = false;
        calm += seconds;
        if (calm >= calmAfterLosses) losses = 0;
        return;
    }
    calm = 0;
    silence += seconds;
    if (silence < longestSilence) return;

    silence = 0;
    if (!std::exchange(timedOut, true)) return Disconnect();
    showErrorMessage(disconnected, "");
}

bool NetworkManagerBase::isReloading() const { return nextReload != Reload::None && isLobbyOpen(); }

void NetworkManagerBase::procReload() {
    // One step at a time: the next request waits until the last one has been dealt with.
    if (!isReloading() || busy || isRequestOut() || !isLoggedIn()) return;

    switch (nextReload) {
        case Reload::None: return;
        // Leaves nextReload as it is, unlike the two steps below, which move it on before they
        // send.
        case Reload::Account: return SendLoginRequest();
        case Reload::Events:
            nextReload = Reload::HyperQuests;
            setOkAction([] {
                UserDataManager::Instance()->relistEventPopups();
                UserDataManager::Instance()->initEventShopIapInfo();
            });
            return SendGetEventInfoRequest();
        case Reload::HyperQuests:
            nextReload = Reload::None;
            setOkAction([] { UserDataManager::Instance()->checkUpgrade(); });
            return SendGetHyperQuestInfoRequest();
    }
}

void NetworkManagerBase::doActionDisconnect() {
    ShutDown();
    // ShutDown() raises no event, so the wait has to be ended here.
    busy = false;
    DialogueManager::Instance()->release();

    LobbyManager* const lobby = LobbyManager::Instance();
    if (GameCanvas::Instance()->isPastTitle()) {
        // First: with the lobby's sets those of the battle go too.
        if (GameCanvas::Instance()->isInBattle()) GameManager::Instance()->releaseGameRes();
        GameCanvas::Instance()->setGameState(GameState::Lobby);
        lobby->releaseLobbyRes();
        lobby->setState(LOBBY_TITLE, true);
        lobby->autoRepeat = false;
    } else if (auto* const title = lobby->screen<LobbyTitle>()) {
        title->startOver();
    }
}

void NetworkManagerBase::doButtonOpenMarket() {
    platform::openUrl(platform::Settings::Instance().getString("STORE_PAGE"));
    // Whoever comes back without the new version is asked again.
    doActionDisconnect();
}

// ---- Sending ----

bool NetworkManagerBase::Send(const BOutPacket& packet) {
    const bool wasBusy = busy;
    // Before the login is complete, a request that needs it isn't even queued. It counts as not
    // sent and is saved below if it awaits a reply.
    const bool sent = (isLoggedIn() || !needsLogin(packet.GetType())) && BNetClient::Send(packet);
    if (replyTo(packet.GetType()) == Message::None) busy = wasBusy;  // nothing would end the wait
    if (!awaitsReply(packet.GetType())) return sent;

    // Kept even if the sending has failed, so that isRequestOut() holds and procSilence() counts
    // the wait.
    unanswered = packet;
    silence = 0;
    if (sent) return true;

    savedPacket = packet;
    busy = !isDisconnectPopupShowing();  // its button must be free
    return false;
}

bool NetworkManagerBase::isRequestOut() const {
    // The grant of a purchase counts only while the player is made to wait for it; isAnyReplyOut()
    // also counts one in the background.
    return unanswered.GetType() != 0 || reLoggingIn || movingToGameServer ||
           (busy && IAPManager::Instance()->isGrantAwaited());
}

bool NetworkManagerBase::isAnyReplyOut() const {
    return isRequestOut() || (isLoggedIn() && IAPManager::Instance()->isGrantOut());
}

bool NetworkManagerBase::isLoggedIn() const {
    // The server kind alone isn't enough: reLogin() sets it before there is a connection, and
    // after a move it is set before MigrateIn has even been sent.
    return currentServerKind == SERVER_GAME && !movingToGameServer && !reLoggingIn;
}

void NetworkManagerBase::SEND(const BOutPacket& packet) {
    const int type = KS::isConnected();
    if (type == 0) return showErrorMessage(disconnected, "");
    // networkType is the network on which the connection was made. Another value, as after a
    // change from Wi-Fi to mobile data, means that the request is stored and the login repeated
    // instead of using the old socket.
    if (type == networkType) {
        Send(packet);
        return;
    }

    // The connection has gone with the old network. A login starts anew by itself.
    if (needsLogin(packet.GetType())) savedPacket = packet;
    if (awaitsReply(packet.GetType())) unanswered = packet;
    // Comes after both packets are set, because reLogin() looks at them in saveUnanswered().
    doButtonReConnet();
    // Away from the game server no new login was started above, so the player has to be told.
    if (currentServerKind != SERVER_GAME) showErrorMessage(disconnected, "");
}

// ---- Events of the connection ----

void NetworkManagerBase::OnConnected() {
    BNetUtil::Log(reLoginPending ? "OnConnected ReLogin" : "OnConnected");
    // SEND() compares with this to notice a change of network.
    networkType = KS::isConnected();
    if (failedConnectCount == 0) return;

    BNetUtil::Log(app::Format("[NetworkManagerBase::OnConnected] Connect success after try count-%d",
                              failedConnectCount));
    failedConnectCount = 0;
}

void NetworkManagerBase::OnConnectAuthenticate(bool ok, unsigned int, bool) {
    // A wrong hello is handled like a connection that never came about.
    if (!ok) return OnConnectFailed();
    OnServerEstablished();
}

void NetworkManagerBase::OnConnectFailed() {
    ++failedConnectCount;
    BNetUtil::Log(
        app::Format("[NetworkManagerBase::OnConnectFailed] Failed.. count-:%d", failedConnectCount));
    ShutDown();
    if (retryLater()) return;

    busy = false;
    showMessage(connectionLostText(), "Network Error !!");
    setDisconnectAction();
}

void NetworkManagerBase::OnDisconnected() {
    busy = false;
    // Migrate() has the connection closed on purpose, and that end leads on to the game server.
    // The flag is used up with it, so the next end counts as a loss.
    if (!std::exchange(migrateOnDisconnect, false)) return OnServerDisconnected();

    ShutDown();
    connectToGameServer("OnDisconnected");
}

void NetworkManagerBase::OnServerEstablished() {
    currentServerKind = targetServerKind;
    silence = 0;
    BNetUtil::Log(app::Format("[0] Connect to %s Server successfully...", kindNames[currentServerKind]));
    OnServerConnectComplete();
}

void NetworkManagerBase::OnServerConnectComplete() {
    // A new connection serves one of three ends, tested in this order: to resume a session, to
    // move over from the login server, or to start with the version check. The pending flag is
    // used up here, while reLoggingIn stays on and still holds back requests that need a login.
    if (std::exchange(reLoginPending, false)) {
        BNetUtil::Log("ReLogin Connected");
        const UserDataManager& account = *UserDataManager::Instance();
        return SendReLoginRequest(account.userId, account.sessionKey);
    }

    BNetUtil::Log("OnServerConnectComplete");
    if (movingToGameServer) return SendMigrateInRequest(sessionA, sessionB);
    SendCheckVersionRequest(market, clientVersion);
}

void NetworkManagerBase::OnServerDisconnected() {
    // Cleared before reLogin(), which sets it to the game server again.
    const eServerKind lost = std::exchange(currentServerKind, SERVER_NONE);
    BNetUtil::Log(app::Format("[0] %s Server Disconnected...", kindNames[lost]));
    targetServerKind = SERVER_NONE;
    ShutDown();

    if (lost == SERVER_GAME) return reLogin();
    showErrorMessage(disconnected, connectionLostText());
}

std::string NetworkManagerBase::connectionLostText() {
    constexpr int text = 71;
    return KSGraphics::Instance()->getStrData(text);
}

// ---- Account ----

void NetworkManagerBase::UpdateAsset(eAssetType type, int total) {
    // The total replaces the balance and isn't added to it. An asset without a balance is passed
    // over.
    if (const auto balance = balanceOf(itemOf(type))) UserDataManager::Instance()->set(*balance, total);
}

std::string NetworkManagerBase::GetMarket(eMarket market) {
    // In the order of eMarket, with MARKET_OTHER as the last; a greater value gives "unknown".
    constexpr const char* names[] = {"googleplay", "gamecenter", "onestore", "itself", ""};
    return market <= MARKET_OTHER ? names[market] : "unknown";
}
