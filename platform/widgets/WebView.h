#pragma once

#include <string>

#include "platform/graphics/Label.h"
#include "platform/graphics/Node.h"

namespace platform {

// The place of a page of the web or of a local file. Without a browser to draw it,
// its address stands there. Its anchor is the middle.
class WebView final : public Node {
public:
    WebView(std::string_view address, Size size);

    void draw(Renderer& renderer) override;

    const std::string& address() const { return label.text(); }

private:
    Label label;
};

}  // namespace platform
