// What a battle costs in time and memory. Each benchmark says what its figures should be.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "platform/Director.h"
#include "tests/benchmark/Crowd.h"
#include "tests/benchmark/Memory.h"
#include "tests/benchmark/SampleGame.h"
#include "tests/benchmark/SpriteBenchmark.h"
#include "tests/benchmark/Timing.h"

namespace {

constexpr int second = SampleGame::framesPerSecond;  // in frames
constexpr int full = 100;                            // percent
constexpr int quarter = 25;

SampleGame& game() { return SampleGame::Instance(); }

void play(Crowd& crowd, int frames) {
    for (int i = 0; i < frames; ++i) {
        crowd.replenish();
        game().playFrame();
    }
}

// Returns when the two sides have met.
Crowd startFight(int percent) {
    game().enterBattle();
    UserDataManager::Instance()->setAutoGenArmy(false);
    Crowd crowd(percent);
    play(crowd, 3 * second);
    return crowd;
}

// ---- Time ----

struct FrameCost {
    double seconds = 0;
    size_t sprites = 0;  // in the fullest frame
};

size_t spritesOf(const platform::Layer& layer) {
    size_t corners = 0;
    for (const platform::Node* node : layer.drawnNodes()) {
        if (const auto* run = dynamic_cast<const platform::QuadRun*>(node)) corners += run->corners.size();
    }
    return corners / 4;
}

// All that is done for a frame, up to the draw calls.
FrameCost measureFrames(int percent) {
    platform::Layer& layer = *platform::Director::Instance().runningLayer();
    const Size screen = platform::Director::Instance().visibleSize();
    platform::Renderer renderer;
    Crowd crowd = startFight(percent);

    std::vector<double> frames(10 * second);
    size_t sprites = 0;
    for (double& seconds : frames) {
        crowd.replenish();
        renderer.beginFrame(screen, screen, screen);
        seconds = secondsOf([&] {
            layer.update(1.0f / second);
            layer.draw(renderer);
        });
        sprites = std::max(sprites, spritesOf(layer));
    }
    game().leave();
    return {median(frames), sprites};
}

// With 100 units, 50 bullets and 200 effects, "of_sprite_frame" should be at most 0.1, and
// "of_quarter", against a quarter of each, at most 5. At 4,500 "sprites" the HUD is missing.
void BattleFrame(benchmark::State& state) {
    game().leave();
    for ([[maybe_unused]] auto _ : state) {
        const double spriteFrame = spriteFrameSeconds();
        const FrameCost small = measureFrames(quarter);
        const FrameCost large = measureFrames(full);

        state.counters["sprite_frame_us"] = spriteFrame * 1e6;
        state.counters["frame_us"] = large.seconds * 1e6;
        state.counters["of_sprite_frame"] = large.seconds / spriteFrame;
        state.counters["of_quarter"] = large.seconds / small.seconds;
        state.counters["sprites"] = static_cast<double>(large.sprites);
    }
}
BENCHMARK(BattleFrame)->Iterations(1)->Unit(benchmark::kMillisecond);

// ---- Memory ----

// A frame's mean, of those in which no unit enters.
template <class PlayFrame>
double allocationsOf(int frames, const PlayFrame& playFrame) {
    const auto places = [] {
        std::array<const Player*, PlayerManager::maxUnits> taken;
        std::ranges::transform(Battle::units().units, taken.begin(), &std::unique_ptr<Player>::get);
        return taken;
    };
    const auto isNoNewcomer = [](const Player* now, const Player* before) { return !now || now == before; };

    double allocations = 0;
    int counted = 0;
    for (int i = 0; i < frames && Battle::manager().state == BATTLE_RUNNING; ++i) {
        const auto placesBefore = places();
        const int64_t before = Memory::allocations();
        playFrame();
        if (!std::ranges::equal(places(), placesBefore, isNoNewcomer)) continue;
        allocations += static_cast<double>(Memory::allocations() - before);
        ++counted;
    }
    return allocations / counted;
}

// In a stage as it is played, and in a full battle. Both should be next to 0: only a text
// may allocate, and a list that has never been so long.
void BattleAllocations(benchmark::State& state) {
    for ([[maybe_unused]] auto _ : state) {
        game().enterBattle();
        state.counters["stage_frame"] = allocationsOf(60 * second, [] { game().playFrame(); });
        game().leave();

        Crowd crowd = startFight(full);
        state.counters["full_frame"] = allocationsOf(20 * second, [&] { play(crowd, 1); });
        game().leave();
    }
}
BENCHMARK(BattleAllocations)->Iterations(1)->Unit(benchmark::kMillisecond);

// Of ten full battles in a row, "over_home_mb" should be at most 150, and "tenth_of_second"
// at most 1.05.
void BattleMemory(benchmark::State& state) {
    for ([[maybe_unused]] auto _ : state) {
        game().enterHome();
        const double home = Memory::residentMegabytes();

        std::array<double, 10> battles;
        for (double& megabytes : battles) {
            startFight(full);
            megabytes = Memory::residentMegabytes();
            game().leave();
        }

        state.counters["home_mb"] = home;
        state.counters["over_home_mb"] = std::ranges::max(battles) - home;
        state.counters["tenth_of_second"] = battles[9] / battles[1];
    }
}
BENCHMARK(BattleMemory)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
