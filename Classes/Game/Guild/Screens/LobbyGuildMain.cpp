#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"

#include <array>

#include "Classes/Game/Guild/Records/GuildMember.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"

namespace {

enum Text { TEXT_TITLE = 726, TEXT_DISMISSED = 751, TEXT_FIRED = 757 };

constexpr int levelsOfBase = 10;  // until it looks bigger

// Each role has some bases, and a member's id tells which is his.
struct Bases {
    int firstFrame;
    int frames;
};
constexpr std::array<Bases, 5> basesOfRoles{{{0, 5}, {5, 3}, {8, 3}, {11, 2}, {13, 1}}};

}  // namespace

void LobbyGuildMain::init() {
    LobbyScreen::init();
    LobbyManager::Instance()->chatInit();
}

void LobbyGuildMain::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(true, true);
    lobby->drawChat(true);
    lobby->chatEditBoxProc();
    lobby->drawLobbyHeader(true, graphics->getStrData(TEXT_TITLE));
    drawFade();
}

void LobbyGuildMain::drawMemberBuildingIcon(const GuildMember& member, Vec2 position, float scale) {
    const auto* const guilds = LobbyManager::Instance()->screen<LobbyGuildManager>();
    if (!guilds || member.role < 0 || member.role >= std::ssize(basesOfRoles)) return;

    const Bases& bases = basesOfRoles[member.role];
    const int frame = bases.firstFrame + static_cast<int>(member.user->userId % bases.frames);
    graphics->setAniSize(scale);
    graphics->drawAniOneObj(guilds->guildAni, position, ROW_BASES, frame, member.user->level / levelsOfBase,
                            nullptr);
    graphics->setAniSize(1);
}

void LobbyGuildMain::setNotifyFired() { showLoss(TEXT_FIRED); }

void LobbyGuildMain::setNotifyDismiss() { showLoss(TEXT_DISMISSED); }

void LobbyGuildMain::showLoss(int text) {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (lobby->state != LOBBY_GUILD_MAIN) return;

    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, graphics->getStrData(text));
    popup->setButtonAction0([lobby] { lobby->setState(LOBBY_HOME, false); });
}
