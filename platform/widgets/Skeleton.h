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
// It may hold several, one below the other, which the .json tells with their seconds:
// they show in turn, and the last one stays.
class Skeleton final : public Node {
public:
    // From path.json and path.atlas. Missing files leave it empty.
    Skeleton(const std::string& path, float scale);

    void draw(Renderer& renderer) override;
    void update(float seconds) override { age += seconds; }

    struct Animation {
        std::string name;
        bool loop = false;
    };
    std::map<int, std::vector<Animation>> tracks;                // what each is to play, one after the other
    std::map<std::pair<std::string, std::string>, float> mixes;  // seconds from one animation into another

private:
    void drawPicture(Renderer& renderer, float index, float alpha);

    std::unique_ptr<Texture> texture;
    Sprite picture;
    float pictures = 1;
    float pictureTime = 0;  // seconds, 0 for the one picture
    float age = 0;          // likewise
};

}  // namespace platform
