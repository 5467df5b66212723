/*
 * Draws a rectangle around position and writes the address over it, wrapped to the width.
 */
#include "platform/widgets/WebView.h"

#include "platform/widgets/WidgetFont.h"

namespace platform {

WebView::WebView(std::string_view address, Size size) : label(widgetFont, 20) {
    contentSize = size;
    anchor = {0.5f, 0.5f};
    label.setText(address);
    label.setMaxLineWidth(size.width);
    label.color = {0, 0, 0};
}

void WebView::draw(Renderer& renderer) {
    const float right = position.x + contentSize.width / 2;
    const float top = position.y + contentSize.height / 2;
    const float left = right - contentSize.width;
    const float bottom = top - contentSize.height;
    Vertex* corners = renderer.addQuads({}, 1);
    // The corners go left before right and top before bottom. The label is drawn after them so
    // that it lies on top.
    corners[0] = {left, top};
    corners[1] = {left, bottom};
    corners[2] = {right, top};
    corners[3] = {right, bottom};

    label.position = position;
    label.draw(renderer);
}

}  // namespace platform
