#include <random>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "platform/services/Log.h"
#include "tests/fixtures/ReplyTest.h"
#include "tests/fixtures/SearchSetting.h"

// Messages as no server would send them, one after the other into the same account. What
// one of them leaves behind meets the next; the sanitizers say what went wrong. A longer
// search: MESSAGES=1000000 SEED=7 ./test DamagedMessages
class DamagedMessages : public ReplyTest {
protected:
    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random); }

    // Mostly small numbers, for lists and their members, and ids that the game knows.
    void putField(ServerMessage& message) {
        static constexpr uint32_t ids[] = {101, 1001, 1101, 20001, 6001, 10001, 300001, 300010, 69018, 7};
        switch (below(8)) {
            case 0: message.u8(random()); break;
            case 1: message.u32(random()); break;
            case 2: message.u64(below(5)); break;
            case 3: message.u32(ids[below(std::size(ids))]); break;
            case 4: message.text(std::string(below(40), below(2) ? '%' : 's')); break;
            case 5: message.u16(below(2) ? 0xFFFF : below(30)); break;
            default: message.u8(below(4)); break;
        }
    }

    ServerMessage damaged(int id) {
        ServerMessage message(id);
        if (below(8) > 0) message.u16(255);
        for (int fields = below(2) ? below(12) : below(400); fields > 0; --fields) putField(message);
        return message;
    }

    static void openLobby() {
        LobbyManager& lobby = *LobbyManager::Instance();
        lobby.makeScreen<LobbyMain>();
        lobby.makeScreen<LobbyHeroManager>();
        lobby.makeScreen<LobbyCommanderManager>();
        lobby.makeScreen<LobbyCampMissionManager>();
        lobby.makeScreen<LobbyGuildManager>();
        lobby.makeScreen<LobbyGuildMain>();
        lobby.makeScreen<LobbyNewShopManager>();
        lobby.makeScreen<LobbyEventManager>();
    }

    std::mt19937 random;
};

TEST_F(DamagedMessages, StayWithoutHarm) {
    random.seed(searchSetting("SEED", 1));
    openLobby();
    platform::setLogReader([](const auto&...) {});  // the log would be the longest part
    for (unsigned int left = searchSetting("MESSAGES", 5'000); left > 0; --left) {
        const int id =
            Message::AliveRequest + below(Message::ChangeGuestAccountResult - Message::AliveRequest + 1);
        if (id != Message::LoginResult) damaged(id).arrive();  // that one names a server to look up
    }
}
