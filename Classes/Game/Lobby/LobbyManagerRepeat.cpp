// The countdown to a battle that starts by itself, before the first one and after each victory.

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

enum Text { TEXT_COUNTDOWN = 675, TEXT_STOP_REPEAT = 676 };

// Of the message popup's set.
enum CountdownArt { ROW_COUNTDOWN = 9, FRAME_BOX = 0, FRAME_KEY = 1, OBJECT_TEXT = 1 };

constexpr float secondsToRepeat = 5;

}  // namespace

// Has to be called before each countdown; drawRepeatCountdown only takes time away.
void LobbyManager::restartRepeatCountdown() { autoRepeatCountdown = secondsToRepeat; }

void LobbyManager::darkenForRepeat() {
    graphics->setColor(0x000000);
    graphics->setAlphaF(0.8f);
    graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    // Back to opaque, or the box drawn on top would be see-through too.
    graphics->setAlphaF(1);
}

bool LobbyManager::drawRepeatCountdown(ButtonAction cancel) {
    darkenForRepeat();
    const PopupManager& popup = *PopupManager::Instance();
    // Drops the fraction: 4.9 gives 4 and four dots. The floor of 0 matters, because a negative
    // count would become a huge length for std::string.
    const int seconds = std::max(static_cast<int>(autoRepeatCountdown), 0);
    graphics->setObjStr(
        popup.mainAni, ROW_COUNTDOWN, FRAME_BOX, OBJECT_TEXT,
        formatText(graphics->getStrData(TEXT_COUNTDOWN), {seconds}) + std::string(seconds, '.'));
    graphics->drawAniOneFrameCenter(popup.mainAni, ROW_COUNTDOWN, FRAME_BOX, nullptr);
    graphics->drawButton(popup.mainAni, ROW_COUNTDOWN, FRAME_KEY, FRAME_KEY, graphics->screenCentre,
                         std::move(cancel));
    // While a popup is open, such as the question from askToStopRepeat, the clock stands still and
    // the countdown can't end.
    if (popup.isVisible()) return false;

    autoRepeatCountdown -= graphics->rawFrameTime;
    // Stays true on further calls until restartRepeatCountdown is called.
    return autoRepeatCountdown < 0;
}

void LobbyManager::askToStopRepeat(std::function<void()> stop) {
    PopupManager::ask(TEXT_STOP_REPEAT, std::move(stop));
}
