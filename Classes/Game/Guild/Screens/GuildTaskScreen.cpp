/*
 * Runs the frame of a screen whose contents a derived class draws in drawMain(). The sub-state
 * ties the parts together: a value above REWARDS means that sendAway has shown its message, and
 * startButtons answers false for anything but IDLE. A screen that calls sendAway only while active
 * therefore tells the player once, until the message is gone and paint() returns to IDLE.
 */
#include "Classes/Game/Guild/Screens/GuildTaskScreen.h"

#include <algorithm>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

GuildTaskScreen::GuildTaskScreen(int artRow)
    : ArtScreen("guild"), lobby(LobbyManager::Instance()), guild(account->guild), row(artRow) {}

void GuildTaskScreen::paint() {
    // Another message may have taken the place of the one that leads back.
    if (subState > REWARDS && !PopupManager::Instance()->isVisible()) subState = IDLE;

    drawMain(!NetworkManager::Instance()->isWaiting());
    LobbyGuildMain::leaveWithoutGuild(*this);
}

void GuildTaskScreen::doButtonBack() { lobby->doButtonHeader(LobbyManager::HEADER_BACK); }

void GuildTaskScreen::sendAway(int text, int toldState) {
    if (guild.id == 0 || graphics->areButtonsHeld() || PopupManager::Instance()->isVisible()) return;

    // The state is kept from the moment of telling. Should the lobby show another screen by the
    // time the action runs, that one isn't left by mistake.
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

void GuildTaskScreen::drawObject(int frame, int object, Vec2 pos) {
    graphics->drawAniOneObj(mainAni, pos, row, frame, object, nullptr);
}

// ---- The boss ----

std::string GuildTaskScreen::bossTitle() const {
    // The caller must have checked that there is a boss.
    return "Lv." + std::to_string(guild.boss->level) + " " + guild.boss->name;
}

std::string GuildTaskScreen::leftToday(int used, int most) {
    // With 2 of 3 used this gives "1/3"; with 5 of 3 it stays at "0/3".
    return std::to_string(std::max(most - used, 0)) + "/" + std::to_string(most);
}
