#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Classes/Game/Data/SubChapterReward.h"
#include "Classes/Game/Lobby/LobbyMessages.h"
#include "Classes/Game/Lobby/LobbyTitle.h"
#include "engine/KSUICanvas.h"

enum eLobbyState {
    LOBBY_TITLE = 0,
    LOBBY_HOME = 1,
    LOBBY_COMMANDER = 11,
    LOBBY_GUILD_SEARCH = 13,
    LOBBY_GUILD_MAIN = 14,
};

class EventInfo;
class LobbyCampMissionManager;
class LobbyCommanderManager;
class LobbyEventManager;
class LobbyGuildMain;
class LobbyGuildManager;
class LobbyHeroManager;
class LobbyMain;
class LobbyNewShopManager;
class PlayerInfo;

// The top-level screen outside battles. Its state says which lobby screen shows.
class LobbyManager : public KSUICanvas {
public:
    static LobbyManager* Instance();
    ~LobbyManager() override;

    void setState(int newState) override;
    void paint() override;

    // All that points into the account's lists, before these are emptied.
    void forgetRecords();

    // The sign that a request waits for its reply.
    void drawNetLoading();

    // ---- Rewards to be shown one by one ----
    void resetReward();
    SubChapterReward* addReward(int code, int amount, uint64_t uid);
    // Into the account. What is money comes with the server's new totals instead.
    void doGiveReward(int code, uint64_t uid, int amount);

    // ---- Lines over the screens ----
    void setMessage(std::string text, int type);
    void setQuestMessage(const std::string& title, eQuestMessage kind);  // of one that is fulfilled
    void setBroadCastMessage(BROADCAST_MSG message);
    // The events that raise what stages give, announced on a line of their own. Null: none.
    void setEventIncExp(const EventInfo* event);
    void setEventIncGold(const EventInfo* event);

    static std::string_view getGradeColorString(int grade);  // for a colour tag

    // ---- Screens: null on the title, while the lobby loads and in battle ----
    std::unique_ptr<LobbyTitle> title;  // while it shows
    std::unique_ptr<LobbyMain> home;
    std::unique_ptr<LobbyHeroManager> heroManager;
    std::unique_ptr<LobbyCommanderManager> commanderManager;
    std::unique_ptr<LobbyCampMissionManager> campMissionManager;
    std::unique_ptr<LobbyGuildManager> guildManager;
    std::unique_ptr<LobbyGuildMain> guildMain;
    std::unique_ptr<LobbyNewShopManager> shop;
    std::unique_ptr<LobbyEventManager> eventManager;

    std::vector<std::unique_ptr<SubChapterReward>> rewards;
    PlayerInfo* summonReveal = nullptr;  // a new hero, shown after the rewards
    bool elevenPull = false;

    std::vector<GAME_MSG> messages;
    std::vector<GAME_MSG> questMessages;
    std::vector<BROADCAST_MSG> broadcasts;
    const EventInfo* expEvent = nullptr;
    const EventInfo* goldEvent = nullptr;
    BROADCAST_MSG expEventLine;
    BROADCAST_MSG goldEventLine;

    // ---- What the shops for jewels, gold and stamina offer ----
    struct ChargeOffer {
        int price = 0;  // in jewels; what jewels cost, the store says
        int amount = 0;
        int bonus = 0;
    };
    using ChargeOffers = std::array<ChargeOffer, 6>;
    ChargeOffers jewelOffers;
    ChargeOffers goldOffers;
    ChargeOffers staminaOffers;

    bool newChapter = false;         // opened by the stage just won
    int pendingTutorial = -1;        // due in the lobby
    std::string productionOverText;  // the phone's notification about the production just started

private:
    LobbyManager();

    KSAnimationInfo* loadingAni = nullptr;
    KSTicker netLoadingTicker;
};
