/*
 * Drives the game frame by frame, by advancing the clock and turning the director. The constructor
 * logs in through a script; after that, enterHome and enterBattle load a screen and play until it
 * is ready, and leave releases the resources of both. The server pointer has to be set before the
 * first Instance(), since the login script receives it.
 */
#include "tests/benchmark/SampleGame.h"

#include <filesystem>
#include <stdexcept>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "desktop/ScriptPlayer.h"
#include "engine/KSRandomUtility.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/graphics/TextureStore.h"
#include "platform/sdk/PlayGames.h"
#include "platform/services/Clock.h"
#include "platform/services/Files.h"

namespace {

void turn(int framesPerSecond) {
    // The clock counts microseconds: 33,333 for a frame at 30 a second, 16,666 at 60.
    platform::Clock::advance(1'000'000 / framesPerSecond);
    platform::Director::Instance().turn(1.0f / static_cast<float>(framesPerSecond));
}

}  // namespace

SampleGame& SampleGame::Instance() {
    // Made with new and never deleted, so its destructor doesn't run at exit, when other
    // singletons may be gone.
    static SampleGame& game = *new SampleGame;
    return game;
}

SampleGame::SampleGame() {
    platform::PlayGames::Instance().player = {"sample", "Sample"};
    lobby().setState(LOBBY_TITLE, false);
    playScript("pieces/log_in.txt");
    leave();
}

void SampleGame::enterHome() {
    leave();
    GameCanvas::Instance()->setGameState(GameState::Lobby);
    lobby().setState(LOBBY_LOADING, true);
    lobby().stateAfterLoading = LOBBY_HOME;
    playUntil([] { return lobby().state == LOBBY_HOME && !NetworkManager::Instance()->busy; });
    platform::Director::Instance().pixel(0, 0);  // a display would have shown the frame
}

void SampleGame::enterBattle() {
    UserDataManager& account = *UserDataManager::Instance();
    GameManager& battle = Battle::manager();
    account.setAutoGenArmy(true);
    account.getNowSubChapter()->set(STAGE_STATE, STAGE_CLEARED);  // so the hero plays by himself
    battle.loadChapterData(0);
    battle.loadStageData(0, 0, true);
    battle.freeChapterData();

    // The same seed each time, so that one battle can be compared with another.
    KSRandomUtility::changeRandomSeed(1);
    GameCanvas::Instance()->setGameState(GameState::Battle);
    lobby().releaseLobbyRes();
    playUntil([&battle] { return battle.state == BATTLE_RUNNING; });
    platform::TextureStore::Instance().fillAll();  // as its loading does for a display
}

void SampleGame::leave() {
    lobby().releaseLobbyRes();
    Battle::manager().releaseGameRes();
}

void SampleGame::playFrame() { turn(framesPerSecond); }

int SampleGame::playScript(const std::string& name) {
    const auto scripts = std::filesystem::path(SAMPLE_SERVER).parent_path().parent_path() / "scripts";
    ScriptPlayer script(scripts / name, platform::Files::writablePath(), server);
    int frames = 0;
    for (; !script.isAtEnd(); ++frames) {
        turn(60);
        serverWait.pass();
        script.afterFrame();
    }
    return frames;
}

void SampleGame::playUntil(const std::function<bool()>& isMet) {
    constexpr int patience = 30 * framesPerSecond;
    // The condition is tested first, so nothing is played if it already holds. After 900 frames,
    // 30 seconds of game time, it is tested once more before the throw.
    for (int frame = 0; !isMet(); ++frame) {
        if (frame == patience) throw std::runtime_error("the game doesn't get there");
        playFrame();
        serverWait.pass();
    }
}
