#include "Classes/Game/Guild/Screens/GuildTaskScreen.h"

#include <algorithm>
#include <utility>

#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

enum ModeArt { ROW_OVERLAYS = 69, FRAME_SHADOW = 1 };

}  // namespace

GuildTaskScreen::GuildTaskScreen(int artRow)
    : account(UserDataManager::Instance()),
      lobby(LobbyManager::Instance()),
      guild(account->guild),
      modeAni(graphics->findAnimation("mode")),
      row(artRow) {
    mainAni = graphics->findAnimation("guild");
}

void GuildTaskScreen::paint() {
    // Another message may have taken the place of the one that leads back.
    if (subState > REWARDS && !PopupManager::Instance()->isVisible()) subState = IDLE;

    drawMain(!NetworkManager::Instance()->isWaiting());
    leaveWithoutGuild();
}

void GuildTaskScreen::doButtonBack() { lobby->doButtonHeader(LobbyManager::HEADER_BACK); }

void GuildTaskScreen::sendAway(int text, int toldState) {
    if (guild.id == 0 || graphics->areButtonsHeld() || PopupManager::Instance()->isVisible()) return;

    PopupManager::tell(text, [screen = lobby->state] {
        LobbyManager* const manager = LobbyManager::Instance();
        if (manager->state == screen) manager->doButtonHeader(LobbyManager::HEADER_BACK);
    });
    subState = toldState;
}

// ---- Drawing ----

bool GuildTaskScreen::startButtons(bool active) {
    active = active && subState == IDLE;
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    return active;
}

void GuildTaskScreen::drawHeader(int title) {
    lobby->drawLobbyHeader(true, graphics->getStrData(title));
    drawFade();
    if (subState == REWARDS) lobby->drawRewadCanvas();
}

void GuildTaskScreen::drawShadow() {
    graphics->drawAniOneFrameCenter(modeAni, ROW_OVERLAYS, FRAME_SHADOW, nullptr);
}

float GuildTaskScreen::scaled(float length) const { return length * graphics->aniScale; }

// ---- Frames of the screen's row ----

void GuildTaskScreen::write(int frame, int object, const std::string& text) {
    graphics->setObjStr(mainAni, row, frame, object, text);
}

void GuildTaskScreen::draw(int frame, Vec2 pos) {
    graphics->drawAniOneFrame(mainAni, pos, row, frame, nullptr);
}

void GuildTaskScreen::drawObject(int frame, int object, Vec2 pos) {
    graphics->drawAniOneObj(mainAni, pos, row, frame, object, nullptr);
}

void GuildTaskScreen::drawGrey(int frame, Vec2 pos) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniShader(AniShader::Gray);
    draw(frame, pos);
}

void GuildTaskScreen::drawKey(int frame, Vec2 pos, bool active, ButtonAction action, SCROLL* list) {
    graphics->drawButton(mainAni, row, frame, frame, pos, std::move(action), active, list);
}

Vec2 GuildTaskScreen::placeOf(int frame, int object, Vec2 pos) const {
    return graphics->getObjPos(mainAni, row, frame, object, &pos);
}

Rect GuildTaskScreen::areaOf(int frame, Vec2 pos) const {
    return graphics->placedArea(mainAni, row, frame, pos);
}

// ---- The boss ----

std::string GuildTaskScreen::bossTitle() const {
    return "Lv." + std::to_string(guild.boss->level) + " " + guild.boss->name;
}

std::string GuildTaskScreen::leftToday(int used, int most) {
    return std::to_string(std::max(most - used, 0)) + "/" + std::to_string(most);
}
