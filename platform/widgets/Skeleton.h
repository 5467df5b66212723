#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/graphics/Node.h"
#include "platform/graphics/Sprite.h"
#include "platform/graphics/Texture.h"

namespace platform {

// A figure moved by bones. Without a runtime for them it stands still, as the first
// picture of its atlas, and only notes what it is to play. The picture fills the box
// that the .json gives for the whole figure; without one it lies around the position.
class Skeleton final : public Node {
public:
    // From path.json and path.atlas. Missing files leave it empty.
    Skeleton(const std::string& path, float scale);

    void draw(Renderer& renderer) override;

    struct Animation {
        std::string name;
        bool loop = false;
    };
    std::map<int, std::vector<Animation>> tracks;                // what each is to play, one after the other
    std::map<std::pair<std::string, std::string>, float> mixes;  // seconds from one animation into another

private:
    std::unique_ptr<Texture> texture;
    Sprite picture;
};

}  // namespace platform
