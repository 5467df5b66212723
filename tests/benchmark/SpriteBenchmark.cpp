// What the drawing layer costs over OpenGL itself: a frame of 4,500 small sprites
// from one atlas, against a plain loop that writes the same quads into one buffer
// and draws them in one call. Both take turns within one run. "frame_ratio" should
// stay below 1.3; "prepare_ratio", which leaves the draw calls out, below 3.

#include "tests/benchmark/SpriteBenchmark.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <cstddef>

#include "engine/drawing/KSGraphics.h"
#include "platform/Director.h"
#include "tests/benchmark/Timing.h"

using platform::Vertex;

namespace {

// Four corners each make 18,000 vertices, which the 16-bit indices of PlainLoop can number; beyond
// 16,384 sprites they would wrap round.
constexpr int spriteCount = 4500;
constexpr int cellSize = 16;
constexpr int cells = 8;  // along each side of the atlas
constexpr Size screen{1280, 720};

struct Spot {
    int image;
    float x;  // the picture's top left corner, y downward
    float y;
};

// No random numbers, so every run and both ways draw the same picture. The remainders are taken by
// 1264 and 704, the screen less one cell, which keeps each sprite wholly on the screen. Sprite 100
// shows image 100 % 64 = 36 at x = 3700 % 1264 = 1172 and y = 9100 % 704 = 652.
std::vector<Spot> scatter() {
    std::vector<Spot> spots;
    for (int i = 0; i < spriteCount; ++i) {
        spots.push_back(
            {i % (cells * cells), static_cast<float>(i * 37 % 1264), static_cast<float>(i * 91 % 704)});
    }
    return spots;
}

// The atlas is 128 pixels wide and high. Only image 0 holds the texture, and addFrame() takes it
// from there for the whole atlas.
KSGid makeAtlas() {
    KSGid atlas;
    atlas.loaded = true;
    atlas.kind = ImageGroupKind::Atlas;
    atlas.images.resize(cells * cells);
    for (int i = 0; i < cells * cells; ++i) {
        atlas.images[i].width = atlas.images[i].height = cellSize;
        // Matches Spot, whose x and y are the top left corner, so that both ways cover the same
        // pixels.
        atlas.images[i].anchor = {0, 1};
        atlas.images[i].costume.fill(-1);
        // In pixels, row by row: image 10 is in column 2 of row 1, so its rectangle starts at 32,
        // 16.
        atlas.rects.push_back({static_cast<float>(i % cells * cellSize),
                               static_cast<float>(i / cells * cellSize), cellSize, cellSize});
    }
    const int side = cells * cellSize;
    const std::vector<uint8_t> pixels(static_cast<size_t>(side) * side * 4, 200);
    atlas.images[0].texture = std::make_unique<platform::Texture>(side, side, pixels.data());
    return atlas;
}

// The game's own way, up to the draw calls and through them. With a renderer of its own,
// since the director paints nothing without a display.
class Game {
public:
    // The order is that of a frame: all sprites first, then removeUnusedSprite() once, then the
    // layer goes through the renderer. What the renderer has gathered reaches OpenGL in draw(), so
    // the two costs can be timed apart.
    void prepare(const KSGid& atlas, const std::vector<Spot>& spots) {
        for (const Spot& spot : spots) graphics->drawGID(atlas, spot.image, spot.x, spot.y);
        graphics->removeUnusedSprite();
        layer.draw(renderer);
    }

    void begin() { renderer.beginFrame(screen, screen, screen); }
    // The texture goes unused here; the parameter lets addFrame() call both ways alike.
    void draw(const platform::Texture&) { renderer.endFrame(); }

private:
    // The layer is drawn as a whole, so anything else attached to it would count in the time.
    platform::Layer& layer = *platform::Director::Instance().runningLayer();
    platform::Renderer renderer;
    KSGraphics* graphics = KSGraphics::Instance();
};

// The yardstick: one index buffer that stays the same, one vertex buffer filled anew each frame,
// one draw call. It has the same begin(), prepare() and draw() as Game, which is what addFrame()
// relies on.
class PlainLoop {
public:
    PlainLoop() {
        std::vector<uint16_t> indices;
        for (int i = 0; i < spriteCount; ++i) {
            // The corners are top left, bottom left, top right and bottom right, as prepare()
            // writes them. Two triangles share the edge from 1 to 2; sprite 1 gets 4, 5, 6 and 6,
            // 5, 7.
            for (const int corner : {0, 1, 2, 2, 1, 3})
                indices.push_back(static_cast<uint16_t>(i * 4 + corner));
        }
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(),
                     GL_STATIC_DRAW);
    }

    void begin() {
        glViewport(0, 0, 1280, 720);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    // Writes into memory that is already there, so spots may hold at most spriteCount entries.
    void prepare(const KSGid& atlas, const std::vector<Spot>& spots) {
        // Turns pixels of the atlas into texture coordinates from 0 to 1: the rectangle at 32, 16
        // runs from 0.25 to 0.375 across and from 0.125 to 0.25 down.
        constexpr float part = 1.0f / (cells * cellSize);
        Vertex* vertex = vertices.data();
        for (const Spot& spot : spots) {
            const Rect& rect = atlas.rects[spot.image];
            const float left = rect.x * part;
            const float right = (rect.x + rect.width) * part;
            const float top = rect.y * part;
            const float bottom = (rect.y + rect.height) * part;
            const float x = spot.x;
            // Here y points up, so a spot at 652 has its upper edge at 720 - 652 = 68 and its
            // lower one at 52.
            const float y = screen.height - spot.y;
            vertex[0] = {x, y, left, top, 0xFFFFFFFF};
            vertex[1] = {x, y - rect.height, left, bottom, 0xFFFFFFFF};
            vertex[2] = {x + rect.width, y, right, top, 0xFFFFFFFF};
            vertex[3] = {x + rect.width, y - rect.height, right, bottom, 0xFFFFFFFF};
            vertex += 4;
        }
    }

    // The program and its settings are those that the game's frame left behind.
    void draw(const platform::Texture& texture) {
        // While a vertex buffer is bound, OpenGL takes the pointer argument as a byte offset into
        // that buffer.
        const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
        glBindTexture(GL_TEXTURE_2D, texture.number());
        // Bound again in every frame, because the game's frame in between may have bound buffers
        // of its own.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)),
                     vertices.data(), GL_STREAM_DRAW);
        glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
        // GL_TRUE maps the bytes 0 to 255 to 0 to 1, so 0xFFFFFFFF is plain white.
        glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
        glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
        glDrawElements(GL_TRIANGLES, spriteCount * 6, GL_UNSIGNED_SHORT, nullptr);
    }

private:
    uint32_t buffers[2] = {};
    std::vector<Vertex> vertices{spriteCount * 4};
};

struct Seconds {
    double prepare = 0;
    double draw = 0;
};

template <class Way>
void addFrame(Seconds& total, Way& way, const KSGid& atlas, const std::vector<Spot>& spots) {
    // Clearing isn't timed, and glFinish() waits for whatever is still under way, so that neither
    // way pays for work from before.
    way.begin();
    glFinish();
    total.prepare += secondsOf([&] { way.prepare(atlas, spots); });
    total.draw += secondsOf([&] {
        way.draw(*atlas.images[0].texture);
        // OpenGL may return before the drawing is done; waiting inside the timed part makes that
        // work count.
        glFinish();
    });
}

void Frame(benchmark::State& state) {
    const std::vector<Spot> spots = scatter();
    const KSGid atlas = makeAtlas();
    Game game;
    PlainLoop plainLoop;

    Seconds warmUp;  // the driver compiles its programs in the first frame
    addFrame(warmUp, game, atlas, spots);
    // The game has to go first, here and in the loop below, since the plain loop draws with the
    // program that the game's frame leaves in use.
    addFrame(warmUp, plainLoop, atlas, spots);

    Seconds ours;
    Seconds plain;
    for ([[maybe_unused]] auto _ : state) {
        addFrame(ours, game, atlas, spots);
        addFrame(plain, plainLoop, atlas, spots);
    }

    const auto microseconds = [&](double seconds) {
        // Divides the sum by the number of iterations. The time that the library prints by itself
        // covers both ways together, so only these counters tell them apart.
        return benchmark::Counter(seconds * 1e6, benchmark::Counter::kAvgIterations);
    };
    state.counters["frame_us"] = microseconds(ours.prepare + ours.draw);
    state.counters["frame_ratio"] = (ours.prepare + ours.draw) / (plain.prepare + plain.draw);
    state.counters["prepare_us"] = microseconds(ours.prepare);
    state.counters["prepare_ratio"] = ours.prepare / plain.prepare;
}
BENCHMARK(Frame)->Unit(benchmark::kMillisecond);

}  // namespace

double spriteFrameSeconds() {
    const std::vector<Spot> spots = scatter();
    const KSGid atlas = makeAtlas();
    Game game;

    // An odd number, so the median is one measured frame, the eleventh in order of time. A slow
    // first frame, in which the programs are compiled, hardly moves it.
    std::vector<double> frames(21);
    for (double& seconds : frames) {
        Seconds frame;
        addFrame(frame, game, atlas, spots);
        seconds = frame.prepare + frame.draw;
    }
    return median(frames);
}
