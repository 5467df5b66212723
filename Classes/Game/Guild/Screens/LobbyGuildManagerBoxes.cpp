/*
 * Creates, places and removes the text boxes, and passes on what is typed in them. A table holds a
 * layout for each tag; addEditBox() takes position, size, prompt and limits from it, and this
 * object becomes the box's delegate. Typed text then arrives in editBoxTextChanged(), which
 * chooses by tag the string it goes to, and the screens draw from those strings.
 */
#include <algorithm>
#include <array>

#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

// The text boxes of all screens of the guild.

namespace {

constexpr int beneathArt = -10;  // the screens draw what is typed themselves
constexpr Color3B white{255, 255, 255};
constexpr Color3B black{0, 0, 0};

// An object of "guild".
struct Object {
    // The default row of -1 stands for no object, as with the notice, which has no prompt in the
    // art.
    int row = -1;
    int frame = 0;
    int index = 0;
};

struct BoxLayout {
    GuildBox tag;
    Object place;
    int sizeFrame;  // in the row of the place; its first area
    Object prompt;
    int maxLength;
    float fontSize;
    Color3B color;
};

constexpr int nameLength = LobbyGuildManager::longestName;
constexpr int lineLength = LobbyGuildManager::longestLine;
// Found by tag, so the order is free, but each GuildBox needs an entry, as promptOf() relies on
// it. The notice's 37, 9, 2 are the row, frame and object that LobbyGuildMainOptions.cpp uses for
// it and must change with them.
constexpr std::array<BoxLayout, 4> layouts{{
    {BOX_SEARCH, {ROW_GUILD_LIST, FRAME_SEARCH_BAR, 1}, FRAME_SEARCH_BAR, {44, 0, 17}, nameLength, 30, white},
    {BOX_NAME,
     {ROW_CREATION, FRAME_CREATION_FORM, 8},
     FRAME_CREATION_FORM,
     {ROW_CREATION, FRAME_CREATION_FORM, 11},
     nameLength,
     30,
     white},
    {BOX_NOTICE, {37, 9, 2}, 0, {}, lineLength, 16, white},
    {BOX_CHAT,
     {ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_BOX},
     FRAME_CHAT_PANEL,
     {ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_INPUT},
     lineLength,
     16,
     black},
}};

const BoxLayout* layoutOf(int tag) {
    const auto found = std::ranges::find(layouts, tag, &BoxLayout::tag);
    return found == layouts.end() ? nullptr : &*found;
}

const KSAniObjInfo* find(const KSAnimationInfo* ani, const Object& object) {
    return ani ? ani->objectAt(object.row, object.frame, object.index) : nullptr;
}

}  // namespace

std::string LobbyGuildManager::promptOf(GuildBox tag) const {
    if (tag == BOX_NOTICE) return noticeText;
    const KSAniObjInfo* const prompt = find(guildAni, layoutOf(tag)->prompt);
    return prompt ? prompt->formatText : "";
}

void LobbyGuildManager::addEditBox(int tag) {
    const BoxLayout* const layout = layoutOf(tag);
    const KSAniObjInfo* const place = layout ? find(guildAni, layout->place) : nullptr;
    // Leaves before the removal below, so an unknown tag or a missing object does not cost an
    // existing box.
    if (!place) return;
    removeEditBox(tag);

    // A popup may be growing just now.
    const KSDrawGuard guard(*graphics);
    // Measured at full size, or the box would keep the small size of that moment.
    graphics->setAniSize(1);
    const Rect area = graphics->placedArea(guildAni, layout->place.row, layout->sizeFrame, {});
    const Vec2 origin = tag == BOX_CHAT ? LobbyManager::Instance()->chatTarget : graphics->screenCentre;

    auto box = std::make_unique<platform::EditBox>(Size{area.width, area.height}, "MagentaSquare.png",
                                                   layout->fontSize);
    // The layer counts y from the bottom, the art from the top: with a height of 640, an origin of
    // 320 and a base of 100, y is 220.
    box->position = {origin.x + place->base.x, graphics->screenHeight - origin.y - place->base.y};
    box->placeholder = promptOf(layout->tag);
    box->color = layout->color;
    box->maxLength = layout->maxLength;
    box->email = box->sensitive = true;
    box->delegate = this;
    if (tag == BOX_NOTICE) {
        box->placeholderColor = white;
        // The notice is there to be edited, so it goes in as real text and not just as a
        // placeholder.
        box->setText(noticeText);
    }
    // The page still shows what was typed when it was last open.
    if (tag == BOX_SEARCH && searchText != box->placeholder) box->setText(searchText);
    // Equal to the prompt means nothing typed; set as text, the prompt would have to be deleted by
    // the player.
    if (tag == BOX_NAME && newName != box->placeholder) box->setText(newName);
    graphics->layer->add(std::move(box), beneathArt, tag);
}

void LobbyGuildManager::removeEditBox(int tag) { graphics->layer->remove(graphics->layer->findByTag(tag)); }

void LobbyGuildManager::totalRemoveEditBox() {
    for (const BoxLayout& layout : layouts) removeEditBox(layout.tag);
}

void LobbyGuildManager::showEditBoxes(bool visible) {
    for (const BoxLayout& layout : layouts) {
        if (platform::Node* const box = graphics->layer->findByTag(layout.tag)) box->setVisible(visible);
    }
}

void LobbyGuildManager::editBoxEditingDidBegin(platform::EditBox& box) {
    // Chat starts afresh at each editing, while the other boxes keep their text to be continued.
    if (box.tagNumber() != BOX_CHAT) return;
    box.setText("");
    LobbyManager::Instance()->chatText = " ";
}

void LobbyGuildManager::editBoxTextChanged(platform::EditBox& box, const std::string& text) {
    switch (box.tagNumber()) {
        case BOX_SEARCH: searchText = text; break;
        case BOX_NAME: setNewName(text); break;
        case BOX_NOTICE: noticeText = text; break;
        case BOX_CHAT: LobbyManager::Instance()->chatText = text; break;
    }
}

// Hands the final text over once more by the same route. A chat line is stored here, not sent.
void LobbyGuildManager::editBoxReturn(platform::EditBox& box) { editBoxTextChanged(box, box.text()); }
