#pragma once

#include <memory>
#include <string>

#include "platform/View.h"
#include "platform/graphics/Layer.h"
#include "platform/graphics/Renderer.h"

namespace platform {

// Runs the game's layer: update, then draw, once an interval. Without a display, a frame
// is painted only when somebody asks for its pixels.
class Director {
public:
    static Director& Instance();

    View* view() const { return glView.get(); }
    void setView(std::unique_ptr<View> view);
    Size visibleSize() const;  // design units

    void setFrameInterval(double seconds) { interval = seconds; }
    double frameInterval() const { return interval; }
    void setKeepScreenOn(bool on);

    // Null leaves the scene empty.
    void run(std::unique_ptr<Layer> scene);
    Layer* runningLayer() const { return layer.get(); }

    void stopAnimation() { animating = false; }
    void startAnimation() { animating = true; }
    void pause() { paused = true; }
    void resume() { paused = false; }
    void end() { ended = true; }
    bool hasEnded() const { return ended; }

    // One turn of the main loop: what other threads handed in, the layer's update, its
    // drawing, and the frame on the screen. Nothing while the animation is stopped.
    void turn(float seconds);

    // All that are loaded, so that none makes a coming frame late. Without a display there is no hurry.
    void decodePictures();

    // The last frame in the window's size: all of it as a PNG file, or one pixel with y downward.
    bool savePicture(const std::string& path);
    Color3B pixel(int x, int y);

private:
    Director() = default;
    void paint();

    std::unique_ptr<View> glView;
    std::unique_ptr<Renderer> renderer;  // from the first painted frame on
    std::unique_ptr<Layer> layer;
    double interval = 1.0 / 60;
    bool painted = false;  // the surface holds the last frame
    bool animating = true;
    bool paused = false;
    bool ended = false;
};

}  // namespace platform
