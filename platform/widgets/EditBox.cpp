/*
 * Shows a line or block of text that the player can edit. A press inside the box opens the
 * keyboard and starts editing; type() and erase() then change the content, and done() ends it. The
 * label is filled anew from the content at every draw, so changes need no further update. The
 * delegate hears of each step, but of changes and the end only while the box is in a layer.
 */
#include "platform/widgets/EditBox.h"

#include <algorithm>
#include <cmath>

#include "platform/Utf8.h"
#include "platform/widgets/WidgetFont.h"

namespace platform {

namespace {

constexpr float margin = 6;   // left of the text
constexpr float tallBox = 4;  // x the font size: from there on long texts wrap

// Counts the bytes that begin a letter: "né" has three bytes but two letters.
int letterCount(const std::string& text) {
    return static_cast<int>(std::count_if(text.begin(), text.end(), utf8::startsLetter));
}

}  // namespace

EditBox::EditBox(Size size, std::string_view backgroundFile, float fontSize)
    : texture(Texture::fromPackage(backgroundFile)), label(widgetFont, fontSize) {
    contentSize = size;
    anchor = {0.5f, 0.5f};
    if (texture) background.setTexture(*texture, {0, 0, texture->width(), texture->height()});
    background.anchor = anchor;
    // At font size 20 a box 80 high wraps. If it is 300 wide, its lines may be 300 - 2 * 6 = 288
    // wide.
    if (size.height >= tallBox * fontSize) label.setMaxLineWidth(size.width - 2 * margin);
    Input::Instance().addField(*this);
}

// Pairs with addField() in the constructor, so that the input doesn't keep a box that is gone.
EditBox::~EditBox() { Input::Instance().removeField(*this); }

void EditBox::draw(Renderer& renderer) {
    if (texture) {
        background.position = position;
        // Stretches the picture to the box: 300 wide from a texture of 100 gives a factor of 3,
        // times the box's own scale.
        background.scale = {scale.x * contentSize.width / texture->width(),
                            scale.y * contentSize.height / texture->height()};
        background.draw(renderer);
    }

    const bool empty = content.empty();
    // A password shows one star per letter, not per byte; the placeholder is never masked.
    label.setText(empty ? placeholder : password ? std::string(letterCount(content), '*') : content);
    label.color = empty ? placeholderColor : color;
    label.scale = scale;
    // For a box 200 wide at x 100 and scale 1 this is 100 + (6 - 100) = 6. A label 50 wide then
    // gets its centre at 31. The width is known only once text and scale are set, so this comes
    // after them.
    const float left = position.x + (margin - contentSize.width / 2) * scale.x;
    label.position = {left + label.boundsSize().width / 2, position.y};
    label.draw(renderer);
}

bool EditBox::press(Vec2 location) {
    if (!isInLayer() || !isVisible()) return false;
    const Vec2 distance = location - position;
    // Distances are from the centre, so half the size is the limit, and the edge itself still
    // counts as inside.
    if (std::abs(distance.x) > contentSize.width * scale.x / 2 ||
        std::abs(distance.y) > contentSize.height * scale.y / 2) {
        return false;
    }
    // The press is still taken, but the keyboard isn't opened nor the delegate told a second time.
    if (editing) return true;

    Input::Instance().openKeyboard(*this);
    editing = true;
    if (delegate) delegate->editBoxEditingDidBegin(*this);
    return true;
}

void EditBox::type(const std::string& text) {
    for (const char byte : text) {
        // Tested only where a letter begins, so a letter is never cut in half. With a limit of 3
        // and "ab" in the box, typing "éx" adds both bytes of "é" and stops at "x". A limit of 0
        // means none.
        if (maxLength > 0 && utf8::startsLetter(byte) && letterCount(content) >= maxLength) break;
        content += byte;
    }
    reportChange();
}

// A text that somebody else has sent may begin in the middle of a letter.
void EditBox::erase() {
    if (content.empty()) return;
    while (content.size() > 1 && !utf8::startsLetter(content.back())) content.pop_back();
    // The loop has taken the letter's later bytes, and this takes its first: "né" loses two bytes
    // and leaves "n".
    content.pop_back();
    reportChange();
}

void EditBox::done() {
    // Cleared before the delegate is told, so that a new press can start editing again.
    editing = false;
    if (isInLayer() && delegate) delegate->editBoxEditingDidEnd(*this);
    // Asked again because the first call may have taken the box out of its layer.
    if (isInLayer() && delegate) delegate->editBoxReturn(*this);
}

void EditBox::reportChange() {
    if (isInLayer() && delegate) delegate->editBoxTextChanged(*this, content);
}

}  // namespace platform
