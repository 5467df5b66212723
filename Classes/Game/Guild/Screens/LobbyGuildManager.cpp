#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"

#include "Classes/Game/Guild/Records/GuildInfo.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"

namespace {

constexpr int adviser = 0;  // his face

constexpr int beneathArt = -10;  // the screens draw what is typed themselves
constexpr float chatFontSize = 16;
constexpr int longestChat = 100;  // letters

}  // namespace

LobbyGuildManager::LobbyGuildManager()
    : guildAni(graphics->loadAniData("guild", graphics->aniScale, true, false, true)) {}

LobbyGuildManager::~LobbyGuildManager() { removeEditBox(BOX_CHAT); }

void LobbyGuildManager::init() {
    LobbyScreen::init();
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setFace(adviser, true);
    lobby->setFaceScene(LobbyManager::FACE_ENTER);
}

void LobbyGuildManager::paint() {
    LobbyScreen::paint();
    LobbyManager::Instance()->drawFace();
}

void LobbyGuildManager::drawCampIcon(Vec2 pos, int edge, int symbol, float scale) {
    constexpr int rowEdges = 73;
    constexpr int rowSymbols = 74;
    KSGraphics* const graphics = KSGraphics::Instance();
    KSAnimationInfo* const ani = graphics->findAnimation("common_ui");
    graphics->setAniSize(scale);
    if (edge >= 0) graphics->drawAniOneFrame(ani, pos, rowEdges, edge, nullptr);
    if (symbol >= 0) graphics->drawAniOneFrame(ani, pos, rowSymbols, symbol, nullptr);
    graphics->setAniSize(1);
}

void LobbyGuildManager::drawCampIcon(Vec2 pos, const GuildInfo& guild, float scale) {
    drawCampIcon(pos, guild.edge, guild.symbol, scale);
}

// ---- Text boxes ----

void LobbyGuildManager::addEditBox(int tag) {
    if (tag != BOX_CHAT) return;

    const KSAniObjInfo* const place =
        guildAni ? guildAni->objectAt(ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_BOX) : nullptr;
    const KSAniObjInfo* const prompt =
        guildAni ? guildAni->objectAt(ROW_CHAT, FRAME_CHAT_PANEL, OBJECT_CHAT_INPUT) : nullptr;
    if (!place || !prompt) return;

    const Size size{graphics->getAreaW(guildAni, ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_INPUT),
                    graphics->getAreaH(guildAni, ROW_CHAT, FRAME_CHAT_PANEL, AREA_CHAT_INPUT)};
    auto box = std::make_unique<platform::EditBox>(size, "MagentaSquare.png", chatFontSize);
    const Vec2 panel = LobbyManager::Instance()->chatTarget;
    box->position = {panel.x + place->base.x, graphics->screenHeight - panel.y - place->base.y};
    box->placeholder = prompt->formatText;
    box->maxLength = longestChat;
    box->email = box->sensitive = true;
    box->delegate = this;
    graphics->layer->add(std::move(box), beneathArt, tag);
}

void LobbyGuildManager::removeEditBox(int tag) { graphics->layer->remove(graphics->layer->findByTag(tag)); }

void LobbyGuildManager::editBoxEditingDidBegin(platform::EditBox& box) {
    if (box.tagNumber() != BOX_CHAT) return;
    box.setText("");
    LobbyManager::Instance()->chatText = " ";
}

void LobbyGuildManager::editBoxTextChanged(platform::EditBox& box, const std::string& text) {
    if (box.tagNumber() == BOX_CHAT) LobbyManager::Instance()->chatText = text;
}

void LobbyGuildManager::editBoxReturn(platform::EditBox& box) { editBoxTextChanged(box, box.text()); }

// ---- Lists ----

void LobbyGuildManager::setNotifyApprove() {
    constexpr int text = 746;
    LobbyManager* const lobby = LobbyManager::Instance();
    if (lobby->state != LOBBY_GUILD_SEARCH) return;

    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, graphics->getStrData(text));
    popup->setButtonAction0([lobby] {
        if (auto* const search = lobby->screen<LobbyGuildManager>()) search->guildListDelete();
        lobby->setState(LOBBY_HOME, false);
    });
}

void LobbyGuildManager::guildListDelete() {
    guilds.clear();
    searchResults.clear();
    applications.clear();
}
