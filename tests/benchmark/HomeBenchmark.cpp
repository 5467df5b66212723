// What the way into the home base costs on a phone: processor time and memory.

#include <benchmark/benchmark.h>

#include "tests/benchmark/Memory.h"
#include "tests/benchmark/SampleGame.h"

namespace {

// It should take at most 400 ms of "CPU", and hold at most 250 "mb".
void HomeEntry(benchmark::State& state) {
    SampleGame& game = SampleGame::Instance();
    for ([[maybe_unused]] auto _ : state) game.enterHome();
    state.counters["mb"] = Memory::residentMegabytes();
    game.leave();
}
BENCHMARK(HomeEntry)->Iterations(3)->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

}  // namespace
