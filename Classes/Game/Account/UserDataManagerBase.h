#pragma once

#include <cstdint>
#include <string>

#include "Classes/Game/Data/Stat.h"

class BInPacket;

enum eLoginType {
    LOGIN_NONE = 0,
    LOGIN_PLAYGAMES = 1,
    LOGIN_NAVER = 2,
    LOGIN_PASSWORD = 3,
    LOGIN_FACEBOOK = 4,
};

// Slots of the account's values.
enum eAccountStat {
    ACCOUNT_STAMINA = 0,
    ACCOUNT_GOLD = 1,
    ACCOUNT_JEWEL = 2,
    ACCOUNT_BATTLE_COIN = 3,
    ACCOUNT_MATERIAL1 = 4,  // for upgrades: items 300010 and 300011
    ACCOUNT_MATERIAL2 = 5,
    ACCOUNT_WORLD_BOSS_COIN = 6,
    ACCOUNT_GUILD_COIN = 7,
    ACCOUNT_EXP = 44,
    ACCOUNT_STATS = 50,
};

// The client's copy of the account, as the game server has sent it.
class UserDataManagerBase : public Stat {
public:
    UserDataManagerBase() { setStat(ACCOUNT_STATS); }
    virtual ~UserDataManagerBase() = default;

    // The whole account, the answer to entering the game server.
    virtual void load(BInPacket& packet);

    // ---- Login values, kept on the phone ----
    void saveID();
    void loadID();
    void saveRVersion();

    // ---- Shortages: a popup that leads to the shop ----
    void showCoinErrorMsg();
    void showJewelErrorMsg();

    std::string loginId = "ID";  // the two values that stand for none
    std::string password = "Pass";
    std::string nickname;
    std::string pushToken;
    eLoginType loginType = LOGIN_NONE;
    uint64_t userId = 0;
    std::string sessionKey;  // takes up the session again after a lost connection

    int resourceVersion = 0;      // of the data files on the phone
    std::string downloadAddress;  // of the patch files
    std::string notice;           // the login server's, shown by the title
};
