// What a frame of the heroes' and the units' screens costs while nothing changes.

#include <benchmark/benchmark.h>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyRoster.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "platform/Director.h"
#include "tests/benchmark/LargeAccount.h"
#include "tests/benchmark/SampleGame.h"
#include "tests/benchmark/Timing.h"

namespace {

constexpr int second = SampleGame::framesPerSecond;  // in frames

// All that is done for a frame, up to the draw calls.
double frameSeconds(int screenState, int listType) {
    LobbyManager& lobby = *LobbyManager::Instance();
    lobby.setState(screenState, false);
    // The cast is unchecked, so screenState has to be one whose screen is a LobbyRoster, and
    // setState has to come first.
    static_cast<LobbyRoster*>(lobby.currentScreen)->doButtonChangeListType(listType);

    platform::Layer& layer = *platform::Director::Instance().runningLayer();
    const Size screen = platform::Director::Instance().visibleSize();
    platform::Renderer renderer;
    // Ten seconds of play, 300 frames; the median keeps a few slow ones from counting.
    std::vector<double> frames(10 * second);
    for (double& seconds : frames) {
        renderer.beginFrame(screen, screen, screen);
        seconds = secondsOf([&] {
            layer.update(1.0f / second);
            layer.draw(renderer);
        });
    }
    // Leaves the list before the caller changes the account's records.
    lobby.setState(LOBBY_HOME, false);
    return median(frames);
}

// With 60 heroes, 100 units and 300 pieces of gear, "of_sample" should be at most 2.
void ListFrame(benchmark::State& state, int screenState, int listType) {
    SampleGame& game = SampleGame::Instance();
    UserDataManager& account = *UserDataManager::Instance();
    for ([[maybe_unused]] auto _ : state) {
        game.enterHome();
        const double sample = frameSeconds(screenState, listType);

        // The counts before enlarge, to cut the account back to them: the next benchmark in this
        // process has to start from the sample's size again.
        const size_t heroes = account.heroes.size();
        const size_t units = account.units.size();
        const size_t gear = account.gear.size();
        enlarge(account);
        const double large = frameSeconds(screenState, listType);

        // The screen and the lobby's records go first, because the resizes drop records that they
        // could still refer to. Cutting from the end relies on enlarge's additions standing there.
        game.leave();
        LobbyManager::Instance()->forgetRecords();
        account.heroes.resize(heroes);
        account.units.resize(units);
        account.gear.resize(gear);

        state.counters["frame_us"] = large * 1e6;
        // For example, 400 us against 250 us gives 1.6, within the limit.
        state.counters["of_sample"] = large / sample;
    }
}
// One iteration holds two medians of 300 frames. Its own time covers entering and leaving too, so
// the counters are what to read.
BENCHMARK_CAPTURE(ListFrame, hero_strip, LOBBY_HEROES, LobbyRoster::LIST_STRIP)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ListFrame, hero_grid, LOBBY_HEROES, LobbyRoster::LIST_GRID)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ListFrame, unit_strip, LOBBY_UNITS, LobbyRoster::LIST_STRIP)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ListFrame, unit_grid, LOBBY_UNITS, LobbyRoster::LIST_GRID)
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
