#pragma once

#include "platform/Application.h"

// What the phone calls when the game starts, goes to the background and comes back.
class AppDelegate : public platform::Application {
public:
    platform::SurfaceAttributes surfaceAttributes() const override;
    bool didFinishLaunching() override;
    void didEnterBackground() override;
    void willEnterForeground() override;
};
