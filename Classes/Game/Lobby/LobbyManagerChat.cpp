/*
 * Runs the guild's chat panel, which slides in from the right edge of the screen. Its open and
 * close buttons only set chatTarget and chatOpen; drawChat() moves chatPos towards the target in
 * each frame and draws the panel there, while chatEditBoxProc() adds or removes the text box by
 * chatOpen. The layout is read at the first drawing, from the art that the guild's screens hold.
 * The lines come from the account's guild records, and sending hands chatText to the server.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/PlainText.h"
#include "net/NetworkManager.h"

namespace {

constexpr float panelSpeed = 10;  // parts of the way, a second
// The slide covers a part of what is left, so it never quite reaches the edge; this near counts as
// closed.
constexpr float closedWithin = 0.5f;

// In units of the art.
constexpr float inputMargins = 16;
constexpr float neverWrap = 100000;
constexpr float lineWidth = 1850;  // it shrinks with the font, twice

constexpr float belowScreen = 100;  // a line that begins there may still show
constexpr float baseSize = 0.6f;
constexpr float inputFontSize = 0.58f;  // as in the art

}  // namespace

// ---- The panel ----

KSAnimationInfo* LobbyManager::guildAni() const {
    const auto* const guilds = screen<LobbyGuildManager>();
    return guilds ? guilds->guildAni : nullptr;
}

// Without the layout the next drawChat() starts afresh, with the panel closed.
void LobbyManager::chatInit() {
    chatListArea = nullptr;
    chatOpen = false;
}

// Reads the layout, and closes the panel.
void LobbyManager::startChat() {
    KSAnimationInfo* const ani = guildAni();
    chatListArea = graphics->getHitRectByIdx(ani, ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_LIST);
    chatPos = chatTarget = {graphics->screenWidth, graphics->screenCentre.y};
    // The art's own text serves as the prompt. While chatText still equals it, nothing is sent.
    if (const auto* const input =
            ani ? ani->objectAt(ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_INPUT) : nullptr)
        chatText = chatPrompt = input->formatText;
    setScrollChat();
}

void LobbyManager::drawChat(bool active) {
    if (!chatListArea) startChat();
    if (!chatListArea) return;

    const auto drawButton = [&](int frame, void (LobbyManager::*press)()) {
        graphics->drawButton(guildAni(), ROW_CHAT, frame, frame, chatPos, active,
                             [this, press](int) { (this->*press)(); });
    };
    // At 60 frames a second each step covers 10 / 60 of the way: with 300 left it moves by 50.
    chatPos.x += (chatTarget.x - chatPos.x) * graphics->frameTime * panelSpeed;
    if (chatPos.x >= graphics->screenWidth - closedWithin)
        return drawButton(FRAME_CHAT_OPEN, &LobbyManager::doButtonChatOn);

    // No tap reaches what lies beneath the panel.
    if (const _HitRectF* const panel =
            graphics->getHitRectByIdx(guildAni(), ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_PANEL))
        graphics->drawEmptyButton(chatPos.x + panel->x, chatPos.y + panel->y, panel->width, panel->height,
                                  ButtonAction([](int) {}), active);

    const KSDrawGuard guard(*graphics);
    drawButton(FRAME_CHAT_CLOSE, &LobbyManager::doButtonChatHide);
    drawChatInput();
    drawButton(FRAME_CHAT_SEND, &LobbyManager::doButtonChatSend);
    drawChatList(active);
}

void LobbyManager::drawChatInput() {
    KSAnimationInfo* const ani = guildAni();
    // The box is drawn with a blank for its text, which follows on its own so that it can be
    // shifted and clipped.
    graphics->setObjStr(ani, ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_INPUT, " ");
    graphics->drawAniOneFrame(ani, chatPos, ROW_CHAT, FRAME_CHAT_PANEL, nullptr);

    // One line, of which the end shows.
    const Rect input = graphics->placedArea(ani, ROW_CHAT, FRAME_CHAT_PANEL, chatPos);
    graphics->fntSetLineWidth(neverWrap);
    graphics->fntSetSize(inputFontSize * graphics->aniScale);
    const float room = input.width - inputMargins * graphics->aniScale;
    // With a room of 384, a text 500 wide moves left by 116 so that its end shows; one 300 wide
    // stays where it is.
    const Vec2 hidden{std::max(graphics->getStringLen(chatText).width - room, 0.0f), 0};
    graphics->setClip(input.x, input.y, input.width, input.height, false);
    graphics->drawAniOneObjStr(ani, chatPos - hidden, ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_INPUT, chatText,
                               nullptr);
    graphics->reSetClip();
}

void LobbyManager::doButtonChatOn() {
    const float width = graphics->getAreaW(guildAni(), ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_PANEL);
    chatTarget.x = graphics->screenWidth - width;
    // Set before the panel has arrived, so the text box may appear while it still slides.
    chatOpen = true;
}

void LobbyManager::doButtonChatHide() {
    chatTarget.x = graphics->screenWidth;
    chatOpen = false;
}

// ---- Its lines ----

// Another screen may have a list of its own by now, and drags belong to one at a time.
void LobbyManager::setScrollChat() {
    if (!chatListArea || state != LOBBY_GUILD_MAIN) return;

    const auto count = static_cast<int>(UserDataManager::Instance()->guild.records.size());
    // Where the list lies when the panel is open, not where it is during the slide; only the lines
    // follow chatPos.
    const Rect window{graphics->screenWidth - chatListArea->width, graphics->screenCentre.y + chatListArea->y,
                      chatListArea->width, chatListArea->height};
    graphics->setScroll(scroll, window, count, graphics->getAreaH(guildAni(), ROW_CHAT, FRAME_CHAT_LINE, 0));
    graphics->setScrollRect(window.x, window.y, window.width, window.height);
}

void LobbyManager::drawChatList(bool active) {
    const std::vector<GuildRecord>& lines = UserDataManager::Instance()->guild.records;
    const int count = static_cast<int>(lines.size());
    // A changed count is the sign of new lines, and the scroll has to know it before it is asked
    // for their places.
    if (scroll.itemCount != count) setScrollChat();

    const Rect& window = scroll.clip;
    const float right =
        chatPos.x + graphics->getAreaW(guildAni(), ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_PANEL);
    graphics->fntSetLineWidth(lineWidth / graphics->aniScale);
    graphics->setClip(window.x, window.y, window.width, window.height, false);
    graphics->getScrollPos(scroll, active);
    // With 5 lines, i = 4 takes place 0 at the top and i = 0 takes place 4.
    for (int i = 0; i < count; ++i) {
        // The newest one is on top.
        const auto y = static_cast<float>(graphics->getScrollMenuPos(scroll, count - 1 - i));
        if (y >= 0 && y <= graphics->screenHeight + belowScreen) drawChatLine(lines[i], {right, y});
    }
    graphics->reSetClip();
}

void LobbyManager::drawChatLine(const GuildRecord& line, Vec2 place) {
    const GuildMember* sender = nullptr;
    // A chat line whose sender isn't found among the members is left out, though its place stays
    // empty. Other kinds have no sender: they show without a name, badge or base.
    if (line.kind == GuildRecord::CHAT) {
        sender = UserDataManager::Instance()->guild.findMember(line.userId);
        if (!sender) return;
    }

    KSAnimationInfo* const ani = guildAni();
    const auto setText = [&](int object, std::string_view text) {
        graphics->setObjStr(ani, ROW_CHAT, FRAME_CHAT_LINE, object,
                            plainText(text, LobbyGuildManager::longestLine));
    };
    // All lines share one set of objects, so the name is emptied too, or the previous sender's
    // would show.
    setText(OBJECT_CHAT_NAME, sender ? plainText(sender->user->name, LobbyGuildManager::longestName) : "");
    setText(OBJECT_CHAT_AGE, KSUtil::getTimeAgo(line.time));
    setText(OBJECT_CHAT_TEXT, line.text);
    graphics->drawAniOneFrame(ani, place, ROW_CHAT, FRAME_CHAT_LINE, nullptr);
    if (!sender) return;

    const auto placeOf = [&](int object) {
        return graphics->getObjPos(ani, ROW_CHAT, FRAME_CHAT_LINE, object, &place);
    };
    graphics->drawAniOneObj(ani, placeOf(OBJECT_CHAT_BADGE), ROW_ROLES, FRAME_ROLE_BADGES, sender->role,
                            nullptr);
    if (auto* const guild = screen<LobbyGuildMain>())
        guild->drawMemberBuildingIcon(*sender, placeOf(OBJECT_CHAT_BASE), baseSize);
}

// ---- Writing ----

void LobbyManager::chatEditBoxProc() {
    auto* const boxes = screen<LobbyGuildManager>();
    if (!boxes) return;

    const auto* const guild = screen<LobbyGuildMain>();
    const bool isNeeded = chatOpen && state == LOBBY_GUILD_MAIN && guild && guild->subState == 0;
    if (!isNeeded) return boxes->removeEditBox(BOX_CHAT);
    // Can run in each frame: a box that is there isn't added again.
    if (!graphics->layer->findByTag(BOX_CHAT)) boxes->addEditBox(BOX_CHAT);
}

void LobbyManager::doButtonChatSend() {
    // An empty text counts as blank too.
    const bool isBlank = chatText.find_first_not_of(' ') == std::string::npos;
    if (isBlank || chatText == chatPrompt) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildChatRequest(chatText);
    network->setPostAction(nullptr);
    // A single space counts as blank, so a second press sends nothing until more is typed.
    if (graphics->layer->findByTag(BOX_CHAT)) chatText = " ";
}
