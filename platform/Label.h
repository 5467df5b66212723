#pragma once

#include <string>
#include <string_view>

#include "platform/Node.h"
#include "platform/Renderer.h"

namespace platform {

// A text in the package's TTF font, lines aligned left, placed by its centre. Its
// sizes are right as soon as the text is set.
class Label final : public Node {
public:
    Label(std::string_view fontFile, float fontSize);

    void draw(Renderer& renderer) override;

    void setText(std::string_view text);
    const std::string& text() const { return content; }

    // Longer lines wrap at this width, in the label's own units before scaling; 0 never wraps.
    void setMaxLineWidth(float width);

    Size textSize();    // unscaled
    Size boundsSize();  // scaled

    Color3B color;
    uint8_t opacity = 255;
    ClipChange clip;
    int shaderNumber = 0;  // for the game's use: what it last chose

private:
    std::string content;
    float maxLineWidth = 0;
};

}  // namespace platform
