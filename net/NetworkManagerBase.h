#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Data/QuestInfo.h"
#include "net/Messages.h"
#include "net/transport/BNetClient.h"
#include "net/transport/BOutPacket.h"

class CampMissionInfo;
class GuildBossInfo;
class NormalBattleInfo;
class WarigariBattleInfo;
struct CampBattleHistory;
struct GameReply;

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
enum eAssetType : uint8_t {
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
int itemOf(eAssetType asset);  // 0 for another number that the server sends

// What a deck is for, as its requests say it. A guild's dungeon takes the boss dungeon's.
enum eDeckKind {
    DECK_OF_STAGES = 0,
    DECK_OF_HERO_BATTLE = 1,
    DECK_OF_BOSS_DUNGEON = 3,
    DECK_OF_CAMP = 4,
    DECK_OF_WORLD_BOSS = 5,
    DECK_OF_INFINITY = 6,
};

enum eSummonKind { SUMMON_TEN = 0, SUMMON_ONE = 1, SUMMON_FOR_GOLD = 2 };

// A part of an item stack, as material.
struct UsedItem {
    uint64_t uid = 0;
    int count = 0;
};

struct GearChange {
    int slot = 0;
    uint64_t gear = 0;  // 0 takes off what is there
};

// What the app's store has to say of a purchase.
struct StoreReceipt {
    std::string payload;
    std::string receipt;
    std::string signature;
    uint64_t userId = 0;  // who has paid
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

    // Once a frame past the title. A server that leaves a request unanswered for too long has
    // lost the connection; if the new one brings no answer either, the player is told.
    void procSilence(float seconds);
    static constexpr float longestSilence = 30;  // seconds
    // Likewise. When a reply was lost, the game no longer knows what the account owns, and asks
    // for all of it. During a battle that waits for the lobby.
    void procReload();
    bool isReloading() const;
    // Likewise, without a connection. True while a failed one is about to be tried again.
    bool procRetry(float seconds);

    // Only then the server takes requests of the game.
    bool isLoggedIn() const;
    // After a lost connection, up to the next reply. Notices tell then what has come meanwhile.
    bool hasJustComeBack() const { return losses > 0; }
    // A refused request that has a reply goes out after the next login.
    bool Send(const BOutPacket& packet) override;
    // Sends it now, or after a new login when the phone has changed its network.
    void SEND(const BOutPacket& packet);

    // ---- Continuations ----
    // The second runs when the player has read why the request failed.
    void setPostAction(std::function<void()> ok, std::function<void()> error = nullptr);
    // For the second: the server has refused the request. Otherwise its reply was lost.
    bool isRefused() const { return errorCode != 0; }
    void setOkAction(std::function<void()> action) { okAction = std::move(action); }
    void setErrorAction(std::function<void()> action) { errorAction = std::move(action); }
    void doNextAction();

    // ---- Errors ----
    // Reads a reply's result code. True when an error has been shown instead.
    bool CHECK_ERROR(BInPacket& packet, bool showReconnectText = false);
    // A text of the server itself comes before the one from the error table.
    virtual void showErrorMessage(int code, const std::string& text);
    std::string findErrorStr(int key) const;
    // A popup with one button; its action is set afterwards.
    static void showMessage(const std::string& text, const std::string& title = "Network Message !!");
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

    // ---- Requests of the game ----
    // Each puts the account's id in front of its fields by itself, and the guild's where it
    // is about the own one. Places in lists and kinds count from 0.

    // Decks.
    void SendDeckChangedRequest(eDeckKind kind, const NormalBattleInfo& deck);
    void SendCampBattleDeckChangedRequest(const NormalBattleInfo& deck);
    void SendCampBattlBaseUnitDeckChangedRequest(const NormalBattleInfo& deck);  // its towers
    void SendGuildBossDeckChangedRequest(const GuildBossInfo& boss, int decks);  // a bit for each of the two

    // The campaign. Stages count within their own set.
    void SendStageStartRequest(int chapter, int stage);
    void SendStageEndRequest(int chapter, int stage, bool won, const std::array<bool, 3>& missions,
                             int kills);
    void SendStageAutoClearRequest(int chapter, int stage, int count);
    void SendStageClearResetRequest(int chapter, int stage);
    void SendRecvChapterStarRewardRequest(int chapter, int reward);
    void SendUpdateTutorialFlagRequest(int tutorial);

    // Heroes, units and gear.
    void SendHeroOpenRequest(int code, bool forJewels);
    void SendHeroLevelUpRequest(uint64_t hero, const std::vector<UsedItem>& materials);
    void SendHeroSkillLevelUpRequest(uint64_t hero, bool active, int skill, bool second);
    void SendHeroGearChangeRequest(uint64_t hero, const std::vector<GearChange>& changes);
    void SendGearInvenExpandRequest();
    void SendSellGearRequest(const std::vector<uint64_t>& gear);
    void SendGearLevelUpRequest(uint64_t gear, const std::vector<uint64_t>& materials);
    void SendGearEnchantRequest(uint64_t gear, bool isProtected);
    void SendGearGradeUpRequest(uint64_t gear, bool materialIsItem, uint64_t material);
    void SendUnitOpenRequest(int code);
    void SendUnitLevelUpRequest(uint64_t unit, const std::vector<UsedItem>& materials);
    void SendUnitSkillLevelUpRequest(uint64_t unit, bool active, int skill, bool second);
    void SendUnitEnchantRequest(uint64_t unit);
    void SendUnitEvolutionRequest(uint64_t unit);

    // The home base.
    void SendObjectUpgradeRequest(uint64_t object);
    void SendObjectUpgradeFinishRequest(uint64_t object);
    void SendObjectUpgradeFinishDirectlyRequest(uint64_t object);
    void SendObjectProduceRequest(uint64_t object);
    void SendObjectHarvestRequest(uint64_t object);
    void SendObjectHarvestDirectlyRequest(uint64_t object);
    void SendLobbyEventCompleteRequest();
    void SendChangeFaceRequest(int face);
    void SendChangeGuestAccountRequest(eMarket market, const std::string& id, const std::string& password);

    // Shops.
    void SendSellItemRequest(uint64_t item, int count);
    void SendCellShopInfoRequest();  // army units
    void SendCellShopBuyRequest(eSummonKind kind, bool free);
    void SendGearShopInfoRequest();
    void SendGearShopBuyRequest(eSummonKind kind, bool free);
    void SendUseSummonTicketRequest(int code, int count);
    void SendSupplyShopInfoRequest();
    void SendSupplyShopBuyRequest(int index);
    void SendJewelEventShopInfoRequest();
    void SendJewelEventShopBuyRequest(int index);
    void SendBattleCoinShopInfoRequest();
    void SendBattleCoinShopBuyRequest(int index);
    void SendBattleCoinShopResetRequest();
    void SendWorldBossShopInfoRequest();
    void SendWorldBossShopBuyRequest(int index);
    void SendWorldBossShopResetRequest();
    void SendGuildShopInfoRequest();
    void SendGuildShopBuyRequest(int index);
    void SendGuildShopResetRequest();
    void SendChargeGoldShopInfoRequest();
    void SendChargeGoldRequest(int index);
    void SendChargeStaminaShopInfoRequest();
    void SendChargeStaminaRequest(int index);
    void SendJewelShopInfoRequest();
    void SendUseJewelMileageRequest(int grade, int reward);

    // Goods for real money. Those with a receipt are paid for: IAPManager keeps them until
    // the server answers.
    void SendBillingInfoRequest();
    void SendPayloadRequest(int item);
    void SendChargeJewelRequest(int item, const StoreReceipt& receipt);
    void SendEventBuyShopCheckRequest(int event);
    void SendEventBuyShopRequest(int event, const StoreReceipt& receipt);
    void SendBuyMonthlyTicketCheckRequest();
    void SendBuyMonthlyTicketRequest(const StoreReceipt& receipt);
    void SendBuyRewardEventCheckRequest(int event);
    void SendBuyRewardEventRequest(int event, const StoreReceipt& receipt);

    // Mails, events and quests.
    void SendMailRefreshRequest();
    void SendMailReadRequest(uint64_t mail);
    void SendMailRecvRewardRequest(uint64_t mail);
    void SendMailRecvRewardAllRequest(const std::vector<uint64_t>& mails);
    void SendGetEventInfoRequest();
    void SendEventRecvRewardRequest(int event, int index);
    void SendRewardEventRecvRewardRequest(int event, int step, bool special);
    void SendBuyChainPayShopRequest(int event, int index);
    void SendRunRouletteRequest();
    void SendPresentEventRequest();
    void SendCouponRecvRewardRequest(const std::string& code);
    void SendGetHyperQuestInfoRequest();
    void SendHyperQuestRecvRewardRequest(int event, int goal);
    void SendPushEventRecvRewardRequest(int event);
    void SendUpdatePushOptionRequest(uint32_t switches);  // a bit for each
    void SendRecvDailyQuestRewardRequest(int quest);      // 0: all that are done
    void SendAchievementCompleteRequest(eAchieveType type, int stepsDone);
    void SendAchievementCompleteAllRequest();
    void SendGuideQuestCompleteRequest(int quest);
    void SendGuildQuestRecvRewardRequest(int quest);  // of the guide quest

    // Battle modes.
    void SendGetMuhanWarLeagueTopRankersRequest(int league);
    void SendEnterMuhanWarRequest();
    void SendMuhanWarBattleStartRequest();
    void SendMuhanWarBattleEndRequest(uint64_t battleValue, bool runOver);
    void SendMuhanWarBattleContinueRequest();
    void SendMuhanWarBattleStopRequest();
    void SendEnterWorldBossRequest(bool flag);
    void SendWorldBossBattleStartRequest();
    void SendWorldBossBattleEndRequest(unsigned int damage);
    void SendEnterShareBossRequest();
    void SendShareBossBattleStartRequest();
    void SendShareBossBattleEndRequest(unsigned int damage);
    void SendShareBossRecvClearRewardRequest();
    void SendLeaveShareBossRequest();
    void SendEnterBossDungeonRequest();
    void SendBossDungeonBattleStartRequest(int stage);
    void SendBossDungeonBattleEndRequest(int stage, bool won);
    void SendEnterCampBattleRequest();
    void SendCampBattleSearchRequest();
    void SendCampBattleReSearchRequest();
    void SendCampBattleStartRequest(const NormalBattleInfo& deck);
    void SendCampBattleEndRequest(bool won, float baseLife);  // the opponent's, 0 to 1
    void SendCampBattleRevengeRequest(const NormalBattleInfo& deck, const CampBattleHistory& attack,
                                      int index);
    void SendCampBattleRankerReuqest();
    void SendCampMissionStartRequest(const CampMissionInfo& mission);
    void SendCampMissionEndRequest(const CampMissionInfo& mission);
    void SendEnterWariGariRequest();
    void SendWariGariBattleStartRequest(const WarigariBattleInfo& battle);
    void SendWariGariBattleEndRequest(const WarigariBattleInfo& battle, bool won, unsigned int gold);
    void SendSubwayStartRequest(int floor, bool next);  // next: the run goes on
    void SendSubwayEndRequest(int floor, bool won, int enemyHpPercent);

    // The guild. Members and applicants by their user id.
    void SendCheckGuildNameExistRequest(const std::string& name);
    void SendCreateGuildRequest(const std::string& name, int symbol, int edge);
    void SendGuildListRequest(int page);
    void SendSearchGuildRequest(const std::string& text);
    void SendJoinGuildRequest(uint64_t guild);
    void SendGuildWaiterInfoRequest();
    void SendCancelGuildWaiterRequest(uint64_t guild);
    void SendApproveGuildWaiterRequest(uint64_t applicant);
    void SendWithDrawGuildRequest();
    void SendFireGuildMemberRequest(uint64_t member);
    void SendChangeGuildRoleRequest(uint64_t member, int role);
    void SendEntrustMasterRequest(uint64_t member);
    void SendDismissGuildRequest();
    void SendChangeGuildJoinTypeRequest(int type);
    void SendChangeGuildJoinLevelLimitRequest(int level);
    void SendUpdateNoticeRequest(const std::string& text);
    void SendGuildMissionStartRequest(int mission, const std::vector<uint64_t>& units);
    void SendGuildChatRequest(const std::string& text);
    void SendGuildPresenceRequest();
    void SendGuildBossSupportInfoRequest();
    void SendGuildBossSupportRequest(bool forJewels);
    void SendGuildBossBattleStartResult();
    // False when it could not be sent: nobody repeats it.
    bool SendGuildBossBattleUpdateHPRequest(unsigned int damage);
    // Runs the continuation at once when the server has ended the battle already: set it before.
    void SendGuildBossBattleEndRequest(unsigned int damage);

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
    int networkType = 0;  // of the phone when it connected

    // The busy mark doesn't tell: the store and the sign-ins set it too, and a request that a
    // continuation sends waits without it.
    bool isRequestOut() const override;
    bool isWaiting() const { return busy || isRequestOut() || isReloading(); }  // no screen may send then

protected:
    bool isAnyReplyOut() const override;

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
    void takeReply(const GameReply& reply, BInPacket& packet);
    // For a purchase that was sent again: the screen that waits now asked for something else.
    void takeLateGrant(const GameReply& reply, BInPacket& packet);
    static Handler handlerOf(int id);  // null for a message that nothing handles
    void OnServerEstablished();
    void OnServerConnectComplete();
    void OnServerDisconnected();
    // Takes up the session again on a new connection.
    void reLogin();
    // A request that must arrive is repeated after the next login, whatever happens until then.
    static bool mustArrive(int request);
    void saveUnanswered();
    // Its reply won't come any more. The player is told, if he has asked for something.
    void giveUpUnanswered();
    // What has waited for the login goes out.
    void resumeAfterLogin(bool accountIsNew);
    // Past the title: the account as it is now.
    void takeReload(BInPacket& packet);
    // To the current host; a failure asks the player to leave for the title.
    bool connectToGameServer(const char* caller = "Migrate");
    // After a failed connect. False when another try isn't worth it.
    bool retryLater();
    static std::string connectionLostText();

    void endSignIn();
    void refuseVersion(int code);
    void refuseAccount(int code, const std::string& serverText);

    // The error table's text for a key, or the code's name; errorText keeps it.
    void setErrorStr(int key, int code);
    // The open popup's button leaves for the title, and there is no connection until then.
    void setDisconnectAction();

    std::string currentHost;
    uint16_t currentPort = 0;
    uint64_t sessionA = 0;  // prove to the game server who has logged in
    uint64_t sessionB = 0;
    bool movingToGameServer = false;
    bool migrateOnDisconnect = false;
    bool reLoggingIn = false;
    float retryDelay = 0;   // seconds until a failed connection is tried again; 0 for never
    int losses = 0;         // of the connection, since the last reply or calm
    float calm = 0;         // seconds without a request
    float silence = 0;      // seconds since the last request or connect
    bool timedOut = false;  // and nothing has been answered since
    enum class Reload { None, Account, Events, HyperQuests };
    Reload nextReload = Reload::None;
    eServerKind targetServerKind = SERVER_NONE;

    BOutPacket savedPacket;  // sent again after the next login; empty when its type is 0
    BOutPacket unanswered;   // the last request whose reply is still to come

    std::function<void()> okAction;
    std::function<void()> errorAction;
    int errorCode = 0;  // of the last message; 0 when the server has sent none
    std::string errorText;
    std::weak_ptr<void> disconnectAction;  // lives as long as the popup that holds it
};
