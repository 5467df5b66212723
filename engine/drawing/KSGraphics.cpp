/*
 * Sets up the drawing layer's single instance: screen measures, shaders and fixed stocks of
 * sprites, labels and draw nodes. Construction needs no layer; setupArrays attaches the stocks to
 * one later. removeUnusedSprite then hides what was not used and restarts the drawing order.
 */
#include "engine/drawing/KSGraphics.h"

#include "engine/KSRandomUtility.h"

namespace {

constexpr int spriteCount = 4500;
constexpr int labelCount = 200;
constexpr int drawNodeCount = 50;
constexpr float labelFontSize = 35;

// Lives until the process ends: nodes and textures must not outlive the layer and
// the window in the order of static destructors.
KSGraphics* instance = nullptr;

}  // namespace

// The first call of either form creates the instance, so sizes given later have no effect.
KSGraphics* KSGraphics::Instance(int width, int height, float /*mode*/, float virtualWidth) {
    if (!instance) instance = new KSGraphics(width, height, virtualWidth);
    return instance;
}

KSGraphics* KSGraphics::Instance() {
    if (!instance) instance = new KSGraphics();
    return instance;
}

KSGraphics::KSGraphics(int width, int height, float virtualWidth)
    : screenWidth(width),
      screenHeight(height),
      screenCentre{static_cast<float>(width / 2), static_cast<float>(height / 2)},
      cullBound(1.5f * width),
      aniScale(width / virtualWidth),
      isNarrow(virtualWidth < 1280) {
    // The width beyond 1024 scaled units is shared out as sideways shifts. A width of 1920 with a
    // virtual width of 1280 gives a scale of 1.5, a spare of 384 and shifts of 0, -48, 48, -96 and
    // 96. Up to a width of 1024 the anchors all sit at the centre.
    const float spare = width > 1024 ? width - aniScale * 1024 : 0;
    const float shifts[] = {0, -spare / 8, spare / 8, -spare / 4, spare / 4};
    for (size_t i = 0; i < anchors.size(); i++) anchors[i] = screenCentre + Vec2{shifts[i], 0};
    draw.lineWidth = screenWidth;

    setLanguage(0);
    KSRandomUtility::initRandomEngine();

    fillTexture = platform::Texture::fromPackage("back.png");
    shaders = {std::make_unique<platform::Shader>("normal.vsh", "normal.fsh"),
               std::make_unique<platform::Shader>("gray.vsh", "gray.fsh"),
               std::make_unique<platform::Shader>("normal.vsh", "white.fsh")};
}

void KSGraphics::setupArrays(platform::Layer* gameLayer) {
    // Stored first, because the stocks below are created on it.
    layer = gameLayer;

    sprites.create(spriteCount, *layer);

    std::deque<platform::Label> newLabels;
    for (int i = 0; i < labelCount; i++) newLabels.emplace_back("fonts/h2gtre.ttf", labelFontSize);
    labels.fill(std::move(newLabels), *layer);

    drawNodes.fill(std::vector<platform::DrawNode>(drawNodeCount), *layer);

    reSetClip();
}

void KSGraphics::removeUnusedSprite() {
    labels.hideUnused();
    drawNodes.hideUnused();
    sprites.hideUnused();
    drawOrder = 0;
}

// The period is in seconds, about 0.033 at 30 frames; a rate of 0 would make it infinite.
void KSGraphics::setFrameRate(int framesPerSecond) { framePeriod = 1.0f / framesPerSecond; }

void KSGraphics::resetFrameRate() { setFrameRate(30); }
