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
#include "tests/fixtures/Nonsense.h"
#include "tests/fixtures/ReplyTest.h"
#include "tests/fixtures/SearchSetting.h"

// Messages as no server would send them, one after the other into the same account. What
// one of them leaves behind meets the next; the sanitizers say what went wrong. A longer
// search: MESSAGES=1000000 SEED=7 ./test DamagedMessages
class DamagedMessages : public ReplyTest {
protected:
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
};

TEST_F(DamagedMessages, StayWithoutHarm) {
    std::mt19937 random(searchSetting("SEED", 1));
    Nonsense nonsense(random);
    openLobby();
    platform::setLogReader([](const auto&...) {});  // the log would be the longest part
    for (unsigned int left = searchSetting("MESSAGES", 5'000); left > 0; --left) {
        const int id = nonsense.anyId();
        if (id != Message::LoginResult) nonsense.message(id).arrive();  // that one names a server to look up
    }
}
