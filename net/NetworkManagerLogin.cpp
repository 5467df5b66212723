/*
 * Signs the player in step by step: version, registration, then login, whose reply names a game
 * server and brings two session numbers; the account itself comes with the migrate-in reply. A
 * step that succeeds goes on through doNextAction or the title screen, a refused one shows a
 * popup. Past the title the same login serves to reload the account. A request cut off by that
 * waits in savedPacket until resumeAfterLogin sends it again, while movingToGameServer and
 * nextReload tell the handlers how far things are.
 */
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "app/GameCanvas.h"
#include "engine/files/KSDownloadManager.h"
#include "engine/ui/PopupManager.h"
#include "net/Messages.h"
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"
#include "net/transport/BNetUtil.h"

namespace {

// Where the error table keeps the texts of each step.
enum ErrorKey { KEY_CHECK_VERSION = 10000, KEY_CHECK_REGISTER = 20000, KEY_REGISTER = 30000 };

enum CheckVersionCode { VERSION_TOO_OLD = 1 };
enum CheckRegisterCode { REGISTER_WRONG_ACCOUNT = 2, REGISTER_SERVER_TEXT = 4 };
enum LoginCode { LOGIN_STILL_ON = 3, LOGIN_SERVER_TEXT = 19 };

// Two ints take 8 of them, which leaves 4 for the two strings.
constexpr int shortestFileEntry = 12;  // bytes

KSDownloadFile readFile(BInPacket& packet) {
    KSDownloadFile file;
    file.version = packet.Get<int>();
    file.path = packet.GetString();
    file.size = packet.Get<int>();
    // Read only to get past it, as the next entry starts behind it.
    packet.GetString();

    // "ui/icons/a.png" gives the name "a.png"; a path without a slash leaves the name empty.
    const size_t slash = file.path.rfind('/');
    if (slash != std::string::npos) file.name = file.path.substr(slash + 1);
    return file;
}

// The count is the server's word: the list ends with the message at the latest.
std::vector<KSDownloadFile> readFiles(BInPacket& packet, uint32_t count) {
    // No space is reserved by the count, which may be far too high: with 1000 announced and 30
    // bytes left, at most two entries are read.
    std::vector<KSDownloadFile> files;
    while (files.size() < count && packet.remaining() >= shortestFileEntry) files.push_back(readFile(packet));
    return files;
}

void startAnalytics(const std::string& user) {
    AdbrixAnalytics::Instance()->setUserID(user);
    AdbrixAnalytics::Instance()->initPush();
}

}  // namespace

// ---- Requests ----

void NetworkManagerBase::SendCheckVersionRequest(eMarket market, unsigned int version) {
    // The reply can only set this flag, so what an earlier check left is cleared here.
    dataDownloadNeeded = false;
    Send(RequestPacket(Request::CheckVersion).u8(market).u32(version).u32(0));
}

void NetworkManagerBase::SendCheckRegisterRequest(eMarket market, const std::string& id) {
    Send(RequestPacket(Request::CheckRegister).u8(market).text(id));
}

void NetworkManagerBase::SendRegisterRequest(eMarket market, const std::string& id,
                                             const std::string& password, const std::string& nickname,
                                             const std::string& model, const std::string& os,
                                             const std::string& osVersion, const std::string& pushToken) {
    RequestPacket request = RequestPacket(Request::Register).u8(market);
    // The order of this list is the order in the packet.
    for (const auto* text : {&id, &password, &nickname, &model, &os, &osVersion, &pushToken})
        request.text(*text);
    Send(request);
    startAnalytics(id);
}

// Takes all it sends from the stored account, so that OnLoginResult and OnReLoginRequest can
// repeat the login without a screen's help.
void NetworkManagerBase::SendLoginRequest() {
    const UserDataManager& account = *UserDataManager::Instance();
    SEND(RequestPacket(Request::Login)
             .u8(market)
             .text(account.loginId)
             .text(account.password)
             .text(account.pushToken)
             .flag(false)
             .u64(0));
    startAnalytics(account.loginId);
    AdbrixAnalytics::Instance()->retention("LOGIN " + GetMarket(market));
}

void NetworkManagerBase::SendMigrateInRequest(uint64_t sessionA, uint64_t sessionB) {
    SEND(RequestPacket(Request::MigrateIn).u64(sessionA).u64(sessionB));
}

void NetworkManagerBase::SendReLoginRequest(uint64_t user, const std::string& sessionKey) {
    SEND(RequestPacket(Request::ReLogin).u64(user).text(sessionKey));
}

// ---- The login server ----

void NetworkManagerBase::OnCheckVersionResult(BInPacket& packet) {
    busy = false;
    const int code = packet.Get<uint16_t>();
    if (code != success) return refuseVersion(code);

    UserDataManager* const account = UserDataManager::Instance();
    versionText = packet.GetString();
    account->saveID();

    const auto fileCount = packet.Get<uint32_t>();
    // Address and data version are in the packet only when there are files; reading them without
    // would swallow the notice. A count of 0 still replaces the old file list with an empty one.
    if (fileCount > 0) {
        dataDownloadNeeded = true;
        account->downloadAddress = packet.GetString();
        dataVersion = packet.Get<int>();
    }
    KSDownloadManager::Instance()->files = readFiles(packet, fileCount);
    account->notice = packet.GetString();
    doNextAction();
}

void NetworkManagerBase::refuseVersion(int code) {
    // Code 1 looks up row 10001 and is shown as 0x01. It alone leads to the market; other codes
    // get the disconnect action.
    setErrorStr(KEY_CHECK_VERSION + code, code);
    showMessage(errorText);
    if (code == VERSION_TOO_OLD) {
        PopupManager::Instance()->setButtonAction0([this] { doButtonOpenMarket(); });
    } else {
        setDisconnectAction();
    }
    ShutDown();
    okAction = nullptr;
}

void NetworkManagerBase::OnCheckRegisterResult(BInPacket& packet) {
    busy = false;
    const int code = packet.Get<uint16_t>();
    // The server's text is read here, before refuseAccount shuts the connection down and the
    // packet is emptied.
    if (code != success) return refuseAccount(code, code == REGISTER_SERVER_TEXT ? packet.GetString() : "");

    const bool registered = packet.Get<bool>();
    LobbyTitle* const title = LobbyManager::Instance()->screen<LobbyTitle>();
    // The title may be gone by the time the reply comes; then there is nobody to go on.
    if (!title) return;
    registered ? title->doNetLogin() : title->doShowNickName();
}

void NetworkManagerBase::refuseAccount(int code, const std::string& serverText) {
    if (code == REGISTER_WRONG_ACCOUNT) {
        endSignIn();
        // A reference, so the assignment below changes the account. The logout has to look at the
        // old value first.
        LOGIN_TYPE& kind = UserDataManager::Instance()->loginType;
        if (kind == LOGIN_NAVER) NaverCafe::Instance()->logout();
        kind = LOGIN_NONE;
    }
    setErrorStr(KEY_CHECK_REGISTER + code, code);
    // A server text replaces the table's only in the popup; errorText keeps the table's.
    showMessage(serverText.empty() ? errorText : serverText);
    PopupManager::Instance()->setButtonAction0(errorAction);
    ShutDown();
}

void NetworkManagerBase::OnRegisterResult(BInPacket& packet) {
    busy = false;
    const int code = packet.Get<uint16_t>();
    if (code == success) return doNextAction();

    // Unlike a refused version or account, this leaves the connection open. Only the continuation
    // and the title's loginReady are reset.
    setErrorStr(KEY_REGISTER + code, code);
    showMessage(errorText);
    okAction = nullptr;
    endSignIn();
}

void NetworkManagerBase::OnLoginResult(BInPacket& packet) {
    BNetUtil::Log("OnLoginResult");
    const int code = packet.Get<uint16_t>();
    // Asks again for as long as the server gives this code, without a popup.
    if (code == LOGIN_STILL_ON) return SendLoginRequest();
    if (code != success) {
        showErrorMessage(code, code == LOGIN_SERVER_TEXT ? packet.GetString() : "");
        ShutDown();
        // Nothing but the title can log in anew.
        if (GameCanvas::Instance()->isPastTitle()) setDisconnectAction();
        return;
    }

    saveUnanswered();  // it was sent after the login request, and its reply goes with this connection
    sessionA = packet.Get<uint64_t>();
    sessionB = packet.Get<uint64_t>();
    const std::string host = packet.GetString();
    const auto port = packet.Get<uint16_t>();
    // Stays set until OnMigrateInResult; meanwhile OnReLoginRequest does nothing.
    movingToGameServer = true;
    ShutDown();  // empties the packet
    Migrate(host, port);
}

void NetworkManagerBase::OnReLoginRequest(BInPacket&) {
    // A second login would take the ticket from the one that is under way.
    if (movingToGameServer || unanswered.GetType() == Request::Login) return;
    nextReload = Reload::Account;  // also when the connection is lost before the answer
    // The title's next steps would go on with the wrong replies. The lobby does it.
    if (!GameCanvas::Instance()->isPastTitle()) return;

    // It drops this connection, and with it the reply.
    if (unanswered.GetType() != 0) {
        // If savedPacket is still empty after this, the request won't be repeated after the login,
        // so it is given up at once.
        saveUnanswered();
        if (savedPacket.GetType() == 0) giveUpUnanswered();
    }
    SendLoginRequest();
}

void NetworkManagerBase::endSignIn() {
    if (LobbyTitle* const title = LobbyManager::Instance()->screen<LobbyTitle>()) title->loginReady = false;
}

// ---- The game server ----

void NetworkManagerBase::OnMigrateInResult(BInPacket& packet) {
    movingToGameServer = reLoggingIn = false;
    if (GameCanvas::Instance()->isPastTitle()) return takeReload(packet);

    UserDataManager::Instance()->load(packet);
    IAPManager::Instance()->sendGrantsAgain(true);
    // Cleared before the continuation, so that a request sent from there can set it again.
    busy = false;
    doNextAction();
}

// The continuations belong to whoever sent the saved request, or have had their turn.
void NetworkManagerBase::takeReload(BInPacket& packet) {
    UserDataManager::Instance()->reload(packet);
    // The answer to a saved request may bring once more what this account has already.
    nextReload = savedPacket.GetType() != 0 ? Reload::Account : Reload::Events;
    if (isReloading()) LobbyManager::Instance()->takeNewRecords();
    // Comes last because it empties savedPacket, from which nextReload has just been chosen.
    resumeAfterLogin(true);
}

void NetworkManagerBase::OnReLoginResult(BInPacket& packet) {
    reLoggingIn = busy = false;
    // CHECK_ERROR has put up the popup with the text of the lost connection; only its button
    // changes here.
    if (CHECK_ERROR(packet, true)) return setDisconnectAction();

    UserDataManager::Instance()->sessionKey = packet.GetString();
    // Taken before resumeAfterLogin, which empties savedPacket and would make a saved request look
    // lost.
    const bool isReplyLost = unanswered.GetType() != 0 && savedPacket.GetType() == 0;
    resumeAfterLogin(false);
    if (!isReplyLost) return;

    giveUpUnanswered();
    // The server may have carried out the request whose reply is lost, so the account is fetched
    // anew.
    nextReload = Reload::Account;
}

void NetworkManagerBase::resumeAfterLogin(bool accountIsNew) {
    // An open store keeps the client busy across the login.
    busy = IAPManager::Instance()->isAtStore();
    IAPManager::Instance()->sendGrantsAgain(accountIsNew);
    if (savedPacket.GetType() == 0) return;

    // Copied and cleared before sending, so that savedPacket no longer holds a request that is on
    // its way and a later login doesn't send it twice.
    const BOutPacket request = savedPacket;
    savedPacket.Init(0);
    SEND(request);
}

void NetworkManagerBase::OnAliveRequst(BInPacket&) { Send(BOutPacket(Request::AliveAnswer)); }

// The code brings the shutdown and the disconnect button of showErrorMessage. As a text is given,
// the table isn't asked.
void NetworkManagerBase::OnForceLogOffResult(BInPacket&) { showErrorMessage(disconnected, "ForceLogOff"); }
