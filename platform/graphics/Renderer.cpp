/*
 * Collects a frame's quads and draws them together at its end with OpenGL ES 2. beginFrame clears
 * the lists, addQuads and setClip fill them, and endFrame uploads the vertices and draws the runs
 * in the order they were started. A run is a stretch of quads with one material and one clip. Lent
 * vertices are only referred to until endFrame uploads them, so their owner must keep them
 * unchanged until then.
 */
#include "platform/graphics/Renderer.h"

#include <GLES2/gl2.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <memory>

#include "platform/graphics/Shader.h"
#include "platform/graphics/TextureStore.h"

namespace platform {

namespace {

constexpr const char* vertexSource = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
varying vec4 v_color;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_projection * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
)";

constexpr const char* fragmentSource = R"(
precision mediump float;
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    gl_FragColor = texture2D(u_texture, v_texCoord) * v_color;
}
)";

constexpr size_t indexedQuads = 65536 / 4;  // as many as 16-bit indices reach

uint32_t createIndexBuffer() {
    std::vector<uint16_t> indices;
    indices.reserve(indexedQuads * 6);
    for (size_t quad = 0; quad < indexedQuads; ++quad) {
        // The triangles share the edge between corners 1 and 2 and wind the same way. Quad 1 gets
        // 4, 5, 6, 6, 5, 7.
        for (const int corner : {0, 1, 2, 2, 1, 3})
            indices.push_back(static_cast<uint16_t>(quad * 4 + corner));
    }
    uint32_t buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint16_t)),
                 indices.data(), GL_STATIC_DRAW);
    return buffer;
}

uint32_t createWhiteTexture() {
    const uint32_t white = 0xFFFFFFFF;
    uint32_t texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    // The default filter expects mipmaps, and without them the texture would be incomplete and
    // sample as black.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    return texture;
}

void applyClip(const ClipChange& clip, float scale) {
    if (!clip.enabled) {
        glDisable(GL_SCISSOR_TEST);
        return;
    }
    const auto pixels = [scale](float length) { return static_cast<int>(std::lround(length * scale)); };
    glEnable(GL_SCISSOR_TEST);
    // A negative width or height is an error to OpenGL and would leave the old clip in force, so
    // both stop at 0.
    glScissor(pixels(clip.rect.x), pixels(clip.rect.y), std::max(0, pixels(clip.rect.width)),
              std::max(0, pixels(clip.rect.height)));
}

}  // namespace

// Packs a colour with red in the lowest byte, its parts already multiplied by the alpha. For
// example, (1, 0.5, 0, 0.5) gives 128, 64, 0 and 128, or 0x80004080.
uint32_t vertexColor(const Color4F& color) {
    const auto byte = [](float part) {
        return static_cast<uint32_t>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255));
    };
    return byte(color.r * color.a) | byte(color.g * color.a) << 8 | byte(color.b * color.a) << 16 |
           byte(color.a) << 24;
}

Renderer::Renderer()
    : ownProgram(Shader::build(vertexSource, fragmentSource)),
      whiteTexture(createWhiteTexture()),
      indexBuffer(createIndexBuffer()) {
    glGenBuffers(1, &vertexBuffer);
}

Renderer::~Renderer() {
    glDeleteProgram(ownProgram);
    glDeleteTextures(1, &whiteTexture);
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
}

void Renderer::beginFrame(Size design, Size frame, Size window) {
    designSize = design;
    // Both scales come from the widths alone: a window 1920 wide with a design of 960 gives 2
    // pixels a unit.
    pixelScale = window.width / design.width;
    clipScale = window.width / frame.width;
    vertexCount = 0;
    lentVertices.clear();
    lentCount = 0;
    runs.clear();
    clip = {};
    clipChanged = false;

    // The last run may have left a clip on, and clearing would then reach only the part inside it.
    glDisable(GL_SCISSOR_TEST);
    glViewport(0, 0, static_cast<int>(window.width), static_cast<int>(window.height));
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Renderer::endFrame() {
    glEnable(GL_BLEND);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    // Also binds the vertex buffer, which useQuadsFrom needs, as attribute pointers refer to the
    // buffer bound when they are set.
    uploadVertices();
    for (const GLuint attribute : {0, 1, 2}) glEnableVertexAttribArray(attribute);
    useQuadsFrom(0);

    calls = 0;
    // Makes the first run set its program and projection again, since the design size may differ
    // from the last frame's.
    programInUse = 0;
    for (const Run& run : runs) drawRun(run);
}

void Renderer::uploadVertices() {
    const auto bytes = [](size_t count) { return static_cast<GLsizeiptr>(count * sizeof(Vertex)); };
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    // Asks for fresh storage without data, so the driver needn't wait for draws that still read
    // the old contents. The renderer's own vertices go first, the lent blocks behind them in the
    // order they came.
    glBufferData(GL_ARRAY_BUFFER, bytes(vertexCount + lentCount), nullptr, GL_STREAM_DRAW);
    glBufferSubData(GL_ARRAY_BUFFER, 0, bytes(vertexCount), vertices.data());

    size_t end = vertexCount;
    for (const std::span<const Vertex> block : lentVertices) {
        glBufferSubData(GL_ARRAY_BUFFER, bytes(end), bytes(block.size()), block.data());
        end += block.size();
    }
}

void Renderer::addQuads(const Material& material, std::span<const Vertex> corners) {
    // Has to come before lentCount grows, because startRun takes the run's first quad from it.
    runFor(material, true).quads += corners.size() / 4;
    lentCount += corners.size();

    // Most follow the ones before in memory too.
    if (!lentVertices.empty() && std::to_address(lentVertices.back().end()) == corners.data()) {
        // Joins adjoining blocks into one, which saves an upload for each.
        lentVertices.back() = {lentVertices.back().data(), lentVertices.back().size() + corners.size()};
    } else {
        lentVertices.push_back(corners);
    }
}

void Renderer::setClip(const ClipChange& change) {
    clip = change;
    clipChanged = true;
}

void Renderer::startRun(const Material& material, bool lent) {
    // The first quad counts within its own kind, lent or not; how many vertices precede the lent
    // ones is known only when the frame ends.
    runs.push_back({material, clip, lent, (lent ? lentCount : vertexCount) / 4, 0});
    clipChanged = false;
}

void Renderer::drawRun(const Run& run) {
    applyClip(run.clip, clipScale);
    useProgram(run.material.shader ? run.material.shader : ownProgram);
    glBlendFunc(run.material.blend.source, run.material.blend.destination);
    TextureStore::Instance().bind(run.material.texture ? run.material.texture : whiteTexture);

    // Lent quads lie behind the renderer's own: with 400 own vertices, lent quad 5 is quad 105 in
    // the buffer.
    size_t quad = run.firstQuad + (run.lent ? vertexCount / 4 : 0);
    const size_t end = quad + run.quads;
    while (quad < end) {
        // A run longer than the indices reach is split: 20000 quads become draws of 16384 and
        // 3616.
        const size_t count = std::min(end - quad, indexedQuads);
        // The attribute pointers move only when the quads leave the stretch that the indices
        // reach. Ten quads from 16380 would pass 16384, so the pointers move to 16380 and the
        // indices start at 0 again.
        if (quad < firstQuadInUse || quad + count > firstQuadInUse + indexedQuads) useQuadsFrom(quad);
        const size_t firstIndex = (quad - firstQuadInUse) * 6;
        glDrawElements(GL_TRIANGLES, static_cast<int>(count * 6), GL_UNSIGNED_SHORT,
                       reinterpret_cast<const void*>(firstIndex * sizeof(uint16_t)));
        ++calls;
        quad += count;
    }
}

void Renderer::useProgram(uint32_t program) {
    if (program == programInUse) return;
    programInUse = program;

    const float width = 2 / designSize.width;
    const float height = 2 / designSize.height;
    // Stored column by column, with the shift in the last four. It maps 0 to the design width onto
    // -1 to 1: in a width of 800, 400 becomes 0.
    const std::array<float, 16> projection{width, 0, 0, 0, 0, height, 0, 0, 0, 0, 1, 0, -1, -1, 0, 1};
    glUseProgram(program);
    glUniformMatrix4fv(glGetUniformLocation(program, "u_projection"), 1, GL_FALSE, projection.data());
}

// Lets index 0 mean the first corner of this quad. OpenGL ES 2 can't add an offset to indices when
// drawing, so the pointers have to move instead.
void Renderer::useQuadsFrom(size_t quad) {
    firstQuadInUse = quad;
    const auto at = [quad](size_t member) {
        return reinterpret_cast<const void*>(quad * 4 * sizeof(Vertex) + member);
    };
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    // Normalised, so bytes from 0 to 255 reach the shader as 0 to 1.
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
}

}  // namespace platform
