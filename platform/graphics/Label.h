#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/graphics/Node.h"
#include "platform/graphics/Renderer.h"

namespace platform {

class Font;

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

    Size textSize() const { return contentSize; }  // unscaled
    Size boundsSize() const { return {contentSize.width * scale.x, contentSize.height * scale.y}; }

    Color3B color;
    uint8_t opacity = 255;
    ClipChange clip;

private:
    struct Letter {
        uint32_t code;
        float x;  // from the left edge, unscaled
        int line;
    };
    void arrange();

    Font& font;
    float fontSize;
    std::string content;
    float maxLineWidth = 0;
    std::vector<Letter> letters;  // without blanks
};

}  // namespace platform
