#pragma once

#include "platform/Application.h"

// Tells the game when its window goes out of sight and comes back, as a phone does.
class Visibility {
public:
    explicit Visibility(platform::Application& application) : application(application) {}

    // To be called after the window's events are read.
    void follow();

private:
    platform::Application& application;
    bool wasVisible = true;
};
