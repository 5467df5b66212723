/*
 * Holds one skeleton figure in the drawing layer: load makes it and hands it over, place shows it
 * at a spot, and remove takes it out again. The class keeps a bare pointer, and the methods that
 * use it do nothing while it is null.
 */
#include "Classes/Game/Dialogue/SpeakerFace.h"

#include <cmath>
#include <memory>
#include <string>

#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSFile.h"
#include "platform/widgets/Skeleton.h"

namespace {

constexpr float faceScale = 0.3f;
constexpr int track = 1;
constexpr Vec2 outOfSight{-99999, 0};
constexpr int beneathAll = -999999;

}  // namespace

void SpeakerFace::load(int number) { load("face0", number, faceScale); }

void SpeakerFace::load(const std::string& series, int number, float scale) {
    // The old figure has to leave the layer first, as its only pointer here is about to be
    // overwritten.
    remove();
    loadedId = number;

    const KSGraphics& graphics = *KSGraphics::Instance();
    loadedScale = scale * graphics.aniScale;
    const std::string path = KSFile::Instance()->getFullPath(series + std::to_string(number));
    auto skeleton = std::make_unique<platform::Skeleton>(path, loadedScale);
    skeleton->position = outOfSight;
    skeleton->tracks[track] = {{"1", true}};
    // Taken before the move, which leaves skeleton empty.
    node = skeleton.get();
    graphics.layer->add(std::move(skeleton), beneathAll);
}

void SpeakerFace::remove() {
    if (node) KSGraphics::Instance()->layer->remove(node);
    node = nullptr;
    loadedId = none;
}

void SpeakerFace::mirror() {
    // Always ends up negative, so a second call doesn't turn the figure back.
    if (node) node->scale.x = -std::abs(node->scale.x);
}

void SpeakerFace::setSize(float size) {
    if (!node) return;
    const float scale = size * loadedScale;
    // Keeps the sign of x, so a mirrored figure stays mirrored: size 2 at a loadedScale of 0.5
    // gives x -1 and y 1.
    node->scale = {std::copysign(scale, node->scale.x), scale};
}

void SpeakerFace::place(Vec2 feet) {
    if (!node) return;
    KSGraphics& graphics = *KSGraphics::Instance();
    // The layer counts y upward: feet at 100 on a screen 720 high go to 620.
    node->position = {feet.x, graphics.screenHeight - feet.y};
    node->setVisible(true);
    graphics.layer->reorder(*node, graphics.drawOrder++);
}

void SpeakerFace::hide() {
    if (node) node->setVisible(false);
}
