#pragma once

#include "platform/Geometry.h"

namespace platform {

// One finger on the screen, in design units with y upward. The object lives from
// the press to the release.
struct Touch {
    int id = 0;
    Vec2 location;
    Vec2 previous;  // at the touch's event before this one
    Vec2 start;

    Vec2 delta() const { return location - previous; }
};

}  // namespace platform
