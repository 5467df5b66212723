#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <vector>

namespace platform {

// Looks after textures by their numbers at both ends of their life: pixels that need
// not be there until a frame is painted with them, and those that must stay a little
// longer than their owner.
class TextureStore {
public:
    static TextureStore& Instance();

    // The first bind calls `fill`, with the texture bound.
    void fillLater(uint32_t texture, std::function<void()> fill);
    void bind(uint32_t texture);
    void fillAll();

    // A texture may go while the frame still shows it, and that frame may be painted
    // later for a picture. So it is deleted only once the next one is done.
    void discard(uint32_t texture) { discarded.push_back(texture); }
    void endFrame();

private:
    TextureStore() = default;

    std::unordered_map<uint32_t, std::function<void()>> unfilled;
    std::vector<uint32_t> discarded;
    std::vector<uint32_t> discardedEarlier;  // no frame needs them any more but the last one
};

}  // namespace platform
