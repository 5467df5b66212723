#pragma once

#include <memory>
#include <string>

#include "platform/Input.h"
#include "platform/graphics/Label.h"
#include "platform/graphics/Node.h"
#include "platform/graphics/Sprite.h"
#include "platform/graphics/Texture.h"

namespace platform {

class EditBox;

// What an edit box reports while it is in the layer, always between two frames. The
// end of an edit comes with a return, however the keyboard was closed.
class EditBoxDelegate {
public:
    virtual void editBoxEditingDidBegin(EditBox& /*box*/) {}
    virtual void editBoxTextChanged(EditBox& /*box*/, const std::string& /*text*/) {}
    virtual void editBoxEditingDidEnd(EditBox& /*box*/) {}
    virtual void editBoxReturn(EditBox& /*box*/) {}

protected:
    ~EditBoxDelegate() = default;
};

// A line of text that the player can touch and type into. Its anchor is the middle.
class EditBox final : public Node, private TextField {
public:
    // The background is a picture of the package, stretched to the size.
    EditBox(Size size, std::string_view background, float fontSize);
    ~EditBox() override;

    void draw(Renderer& renderer) override;

    // Text set by the game is no change to report.
    void setText(std::string text) { content = std::move(text); }
    const std::string& text() const { return content; }

    EditBoxDelegate* delegate = nullptr;
    std::string placeholder;
    Color3B color;
    Color3B placeholderColor{128, 128, 128};
    int maxLength = 0;      // letters; 0 sets no limit
    bool password = false;  // shows a star for each letter

    // For the phone's own keyboard, which a desktop lacks.
    bool email = false;
    bool sensitive = false;  // suggests nothing and learns nothing

private:
    bool press(Vec2 location) override;
    void type(const std::string& text) override;
    void erase() override;
    void done() override;
    void reportChange();

    std::string content;
    std::unique_ptr<Texture> texture;
    Sprite background;
    Label label;
    bool editing = false;
};

}  // namespace platform
