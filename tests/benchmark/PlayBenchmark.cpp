// Whether a long play leaves anything behind. It fails when it does.

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <filesystem>
#include <stdexcept>
#include <string>

#include "engine/drawing/KSGraphics.h"
#include "tests/benchmark/Memory.h"
#include "tests/benchmark/SampleGame.h"

namespace {

namespace fs = std::filesystem;

constexpr int hour = 216'000;  // in frames

// What the home base holds, with all that was left there by what came before.
struct Holdings {
    static Holdings now() { return {Memory::residentMegabytes(), countTextures(), countSets()}; }

    static double countTextures() {
        constexpr GLuint names = 100'000;  // they are given out anew, so no play gets far
        int count = 0;
        for (GLuint name = 1; name < names; ++name) count += glIsTexture(name);
        return count;
    }
    static double countSets() {
        int count = 0;
        for (const auto& file : fs::directory_iterator(CONTENT_FOLDER "res/Ani")) {
            if (file.path().extension() == ".gap")
                count += KSGraphics::Instance()->findAnimationIdx(file.path().stem().string()) >= 0;
        }
        return count;
    }

    double megabytes = 0;
    double textures = 0;
    double sets = 0;
};

void expectNoMore(const char* what, double last, double second) {
    constexpr double tolerance = 1.05;
    if (last > second * tolerance)
        throw std::runtime_error("an hour of play leaves more " + std::string(what) +
                                 " behind: " + std::to_string(last) + " after " + std::to_string(second));
}

// The last round of an hour leaves what the second one left.
void HourOfPlay(benchmark::State& state) {
    SampleGame& game = SampleGame::Instance();
    for ([[maybe_unused]] auto _ : state) {
        game.enterHome();
        int frames = game.playScript("pieces/round.txt") + game.playScript("pieces/round.txt");
        const Holdings second = Holdings::now();
        while (frames < hour) frames += game.playScript("pieces/round.txt");
        const Holdings last = Holdings::now();
        game.leave();

        expectNoMore("memory", last.megabytes, second.megabytes);
        expectNoMore("textures", last.textures, second.textures);
        expectNoMore("animation sets", last.sets, second.sets);
    }
}
BENCHMARK(HourOfPlay)->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
