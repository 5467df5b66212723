#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "net/BNetClient.h"
#include "net/BOutPacket.h"

enum eServerKind { SERVER_NONE = 0, SERVER_LOGIN = 1, SERVER_GAME = 2 };

// The store that this build is for.
enum eMarket {
    MARKET_GOOGLEPLAY = 0,
    MARKET_GAMECENTER = 1,
    MARKET_ONESTORE = 2,
    MARKET_ITSELF = 3,
    MARKET_OTHER = 4,
};

// What the player owns and pays with, as the server counts it.
enum eAssetType {
    ASSET_GOLD = 1,
    ASSET_JEWEL = 2,
    ASSET_BATTLE_COIN = 3,
    ASSET_EXP = 4,
    ASSET_WORLD_BOSS_COIN = 5,
    ASSET_GUILD_COIN = 6,
    ASSET_STAMINA = 8,
    ASSET_MATERIAL1 = 9,
    ASSET_MATERIAL2 = 10,
};

// The protocol client: the game's one connection, first to the login server and
// then to the game server that the login names. It logs in again by itself after a
// loss. A screen sends a request, and leaves with setPostAction what happens after
// the reply; there is one such pair.
class NetworkManagerBase : public BNetClient {
public:
    NetworkManagerBase();

    static constexpr int clientVersion = 20;
    static constexpr int success = 255;  // the result code of a request that worked
    static constexpr int disconnected = -1;

    // ---- Connection ----
    bool ConnectToServer(const std::string& host, uint16_t port);
    bool Migrate(const std::string& host, uint16_t port);
    void ConnectReLogin();
    // Drops the connection and, on the game server, makes a new one.
    void doButtonReConnet();
    // Enters the game server anew.
    void doButtonGoTitle();
    // Leaves for the title.
    void doActionDisconnect();
    // To the game's page in the store, for a newer version.
    void doButtonOpenMarket();

    // A refused request that has a reply goes out after the next login.
    bool Send(const BOutPacket& packet) override;
    // Sends it now, or after a new login when the phone has changed its network.
    void SEND(const BOutPacket& packet);

    // ---- Continuations ----
    // The second runs when the player has read why the request failed.
    void setPostAction(std::function<void()> ok, std::function<void()> error);
    void setOkAction(std::function<void()> action) { okAction = std::move(action); }
    void setErrorAction(std::function<void()> action) { errorAction = std::move(action); }
    void doNextAction();

    // ---- Errors ----
    // A text of the server itself comes before the one from the error table.
    virtual void showErrorMessage(int code, const std::string& text);
    std::string findErrorStr(int key) const;
    bool isDisconnectPopupShowing() const { return !disconnectAction.expired(); }

    // ---- Requests of the way in ----
    void SendCheckVersionRequest(eMarket market, unsigned int version);
    void SendCheckRegisterRequest(eMarket market, const std::string& id);
    void SendRegisterRequest(eMarket market, const std::string& id, const std::string& password,
                             const std::string& nickname, const std::string& model, const std::string& os,
                             const std::string& osVersion, const std::string& pushToken);
    void SendLoginRequest();  // with the stored account
    void SendMigrateInRequest(uint64_t sessionA, uint64_t sessionB);
    void SendReLoginRequest(uint64_t user, const std::string& sessionKey);

    // ---- Requests of the guild ----
    // False when it could not be sent: nobody repeats it.
    bool SendGuildBossBattleUpdateHPRequest(uint64_t user, uint64_t guild, unsigned int damage);

    // ---- Requests of quests ----
    void SendGuideQuestCompleteRequest(uint64_t user, int quest);

    // Sets the account's value to a new total; unknown kinds change nothing.
    virtual void UpdateAsset(eAssetType type, int total);
    static std::string GetMarket(eMarket market);

    std::string loginHost;  // settings of this build; the title's choice of server changes them
    uint16_t loginPort = 14000;
    eMarket market = MARKET_GOOGLEPLAY;
    std::string versionText;
    int dataVersion = 0;
    bool dataDownloadNeeded = false;
    bool reLoginPending = false;  // the next connection takes up the old session
    int failedConnectCount = 0;
    eServerKind currentServerKind = SERVER_NONE;
    uint8_t networkType = 0;  // of the phone when it connected

protected:
    // ---- Events of the connection ----
    void OnConnected() override;
    void OnConnectAuthenticate(bool ok, unsigned int word, bool flag) override;
    void OnConnectFailed() override;
    void OnDisconnected() override;
    void OnRecv(BInPacket& packet) override;

    // ---- Messages on the way in ----
    virtual void OnAliveRequst(BInPacket& packet);
    virtual void OnCheckVersionResult(BInPacket& packet);
    virtual void OnCheckRegisterResult(BInPacket& packet);
    virtual void OnRegisterResult(BInPacket& packet);
    virtual void OnLoginResult(BInPacket& packet);
    virtual void OnReLoginRequest(BInPacket& packet);
    virtual void OnMigrateInResult(BInPacket& packet);
    virtual void OnReLoginResult(BInPacket& packet);
    virtual void OnForceLogOffResult(BInPacket& packet);

private:
    using Handler = void (NetworkManagerBase::*)(BInPacket&);

    void OnPacket(int id, BInPacket& packet);
    static Handler handlerOf(int id);  // null for a message that nothing handles
    void OnServerEstablished();
    void OnServerConnectComplete();
    void OnServerDisconnected();
    // Takes up the session again on a new connection.
    void reLogin();
    // To the current host; a failure asks the player to leave for the title.
    bool connectToGameServer();
    static std::string connectionLostText();

    void endSignIn();
    void refuseVersion(int code);
    void refuseAccount(int code, const std::string& serverText);

    // Reads a reply's result code. True when an error has been shown instead.
    bool CHECK_ERROR(BInPacket& packet, bool showReconnectText = false);
    // The error table's text for a key, or the code's name; errorText keeps it.
    void setErrorStr(int key, int code);
    // A popup with one button; its action is set afterwards.
    static void showMessage(const std::string& text, const std::string& title = "Network Message !!");
    // The open popup's button leaves for the title, and no new connection starts until then.
    void setDisconnectAction();

    std::string currentHost;
    uint16_t currentPort = 0;
    uint64_t sessionA = 0;  // prove to the game server who has logged in
    uint64_t sessionB = 0;
    bool movingToGameServer = false;
    bool migrateOnDisconnect = false;
    int reLoginTries = 0;
    eServerKind targetServerKind = SERVER_NONE;

    BOutPacket savedPacket;  // sent again after the next login; empty when its type is 0
    BOutPacket unanswered;   // the last request whose reply is still to come

    std::function<void()> okAction;
    std::function<void()> errorAction;
    std::string errorText;
    std::weak_ptr<void> disconnectAction;  // lives as long as the popup that holds it
};
