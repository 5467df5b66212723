#pragma once

#include "platform/View.h"

namespace platform {

// What the phone calls on the app. The game derives its delegate from it.
class Application {
public:
    virtual ~Application() = default;

    virtual SurfaceAttributes surfaceAttributes() const = 0;
    virtual bool didFinishLaunching() = 0;
    virtual void didEnterBackground() = 0;
    virtual void willEnterForeground() = 0;
};

}  // namespace platform
