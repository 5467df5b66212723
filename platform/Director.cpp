#include "platform/Director.h"

#include <SDL.h>

#include "platform/GameThread.h"

namespace platform {

Director& Director::Instance() {
    // Never destroyed: the game's static objects use the graphics surface to the end.
    static Director& director = *new Director;
    return director;
}

void Director::setView(std::unique_ptr<View> view) {
    renderer.reset();
    glView = std::move(view);
    if (glView) renderer = std::make_unique<Renderer>();
}

Size Director::visibleSize() const { return glView ? glView->designSize() : Size{}; }

void Director::setKeepScreenOn(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

void Director::run(std::unique_ptr<Layer> scene) { layer = std::move(scene); }

void Director::turn(float seconds) {
    if (!animating) return;

    GameThread::runWaiting();
    if (layer && !paused) layer->update(seconds);
    if (!glView) return;
    drawFrame();
    Renderer::deleteDiscardedTextures();
    glView->showFrame();
}

bool Director::savePicture(const std::string& path) {
    if (!glView) return false;
    drawFrame();
    return glView->savePicture(path);
}

void Director::drawFrame() {
    renderer->beginFrame(glView->designSize(), glView->frameSize());
    if (layer) layer->draw(*renderer);
    renderer->endFrame();
}

}  // namespace platform
