#include <limits>
#include <memory>
#include <utility>

#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/bridge/KSUI.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/widgets/WebView.h"

namespace {

constexpr float pageDrop = 30;   // below the middle of the screen, in units of the art
constexpr float pageShort = 50;  // lower than the screen, and as much above its middle

}  // namespace

void LobbyManager::WebViewOpen(const std::string& url, float w, float h) {
    addWebView(url, {w, h}, -pageDrop * graphics->aniScale);
}

void LobbyManager::WebViewFileOpen(const std::string& path, float w, float h) { WebViewOpen(path, w, h); }

void LobbyManager::WebViewOpen(const std::string& url) {
    addWebView(url, {graphics->screenWidth, graphics->screenHeight - pageShort}, pageShort);
}

// Over everything that the game draws.
void LobbyManager::addWebView(const std::string& address, Size size, float aboveCentre) {
    WebViewClose();
    auto view = std::make_unique<platform::WebView>(address, size);
    view->position = {graphics->screenWidth / 2, graphics->screenHeight / 2 + aboveCentre};
    webView = view.get();
    graphics->layer->add(std::move(view), std::numeric_limits<int>::max());
}

void LobbyManager::WebViewClose() {
    if (!webView) return;
    graphics->layer->remove(webView);
    webView = nullptr;
    KSUI::Instance()->releaseLoadingPopup();
}
