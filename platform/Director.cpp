/*
 * Drives each frame in turn() and owns the view, the renderer and the running layer. The painted
 * flag ties a frame to later pixel reads: turn() clears it and paint() sets it, so the first
 * pixel() after a turn paints and the following ones reuse the surface.
 */
#include "platform/Director.h"

#include <SDL.h>

#include "platform/GameThread.h"
#include "platform/graphics/TextureStore.h"

namespace platform {

Director& Director::Instance() {
    // Never destroyed: the game's static objects use the graphics surface to the end.
    static Director& director = *new Director;
    return director;
}

void Director::setView(std::unique_ptr<View> view) {
    // The old renderer goes while its view still exists; paint() makes another for the new view.
    renderer.reset();
    glView = std::move(view);
    painted = false;
}

Size Director::visibleSize() const { return glView ? glView->designSize() : Size{}; }

void Director::setKeepScreenOn(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void Director::run(std::unique_ptr<Layer> scene) { layer = std::move(scene); }

void Director::turn(float seconds) {
    if (!animating) return;

    // Waiting tasks run even while paused. They may replace the layer or the view, so both are
    // checked only afterwards.
    GameThread::runWaiting();
    if (layer && !paused) layer->update(seconds);
    if (!glView) return;

    if (!glView->isHeadless()) {
        paint();
        glView->showFrame();
    } else if (layer) {
        layer->collectDrawList();
    }
    painted = false;
    TextureStore::Instance().endFrame();
}

void Director::decodePictures() {
    if (glView && !glView->isHeadless()) TextureStore::Instance().fillAll();
}

bool Director::savePicture(const std::string& path) {
    if (!glView) return false;
    paint();
    return glView->savePicture(path);
}

Color3B Director::pixel(int x, int y) {
    if (!glView) return {};
    if (!painted) paint();
    return glView->pixel(x, y);
}

void Director::paint() {
    if (!renderer) renderer = std::make_unique<Renderer>();
    renderer->beginFrame(glView->designSize(), glView->frameSize(), glView->windowSize());
    if (layer) layer->draw(*renderer);
    renderer->endFrame();
    painted = true;
}

}  // namespace platform
