/*
 * Turns the phone's life-cycle calls into calls on the director, audio, network and analytics
 * singletons, and keeps no state of its own. The launch gives the view its design size before the
 * first scene is built, since GameCanvas::init computes its scale from the visible size. Going to
 * the background halts animation and sound, and coming back starts them again before the
 * connection is checked.
 */
#include "app/AppDelegate.h"

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Hud/InGameUI.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Sdk/ToastAnalytics.h"
#include "app/GameCanvas.h"
#include "engine/bridge/KS.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/services/Audio.h"

namespace {

constexpr float designWidth = 1280;

// Wider screens are laid out at the design width.
Size designSizeOf(Size frame) {
    // A frame of 2560 x 1440 becomes 1280 x 720, as 1440 * 1280 / 2560 = 720, so the shape is
    // kept. One of 1024 x 768 comes back unchanged.
    if (frame.width <= designWidth) return frame;
    return {designWidth, frame.height * designWidth / frame.width};
}

}  // namespace

platform::SurfaceAttributes AppDelegate::surfaceAttributes() const { return {.stencil = 8}; }

bool AppDelegate::didFinishLaunching() {
    auto& director = platform::Director::Instance();
    if (!director.view()) director.setView(std::make_unique<platform::View>("Harrowline2"));
    director.view()->setDesignSize(designSizeOf(director.view()->frameSize()));
    director.setFrameInterval(1.0 / 60);
    director.run(GameCanvas::createScene());

    AdbrixAnalytics::Instance()->startSession();
    return true;
}

void AppDelegate::didEnterBackground() {
    platform::Director::Instance().stopAnimation();
    platform::Director::Instance().pause();
    platform::Audio::Instance().pauseMusic();
    platform::Audio::Instance().pauseEffects();

    const bool inBattle = GameCanvas::Instance()->isInBattle();
    // A battle that is still loading or already paused keeps its state.
    if (inBattle && GameManager::Instance()->state == BATTLE_RUNNING) InGameUI::Instance()->setPause();

    ToastAnalytics* const toast = ToastAnalytics::Instance();
    if (toast->isReady()) toast->traceDeactivation();
    AdbrixAnalytics::Instance()->endSession();
}

void AppDelegate::willEnterForeground() {
    platform::Director::Instance().startAnimation();
    platform::Director::Instance().resume();
    platform::Audio::Instance().resumeMusic();
    platform::Audio::Instance().resumeEffects();

    NetworkManager* const network = NetworkManager::Instance();
    const int networkType = KS::isConnected();
    if (networkType == 0) {
        network->showErrorMessage(NetworkManager::disconnected, "");
        return;
    }
    // A changed kind of connection calls for a reconnect, but on the title screen no server is
    // needed yet.
    if (GameCanvas::Instance()->isPastTitle() && networkType != network->networkType) {
        network->doButtonReConnet();
        return;
    }

    ToastAnalytics* const toast = ToastAnalytics::Instance();
    if (toast->isReady()) toast->traceActivation();
    AdbrixAnalytics::Instance()->startSession();
}
