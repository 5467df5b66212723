#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSGraphics.h"
#include "platform/WebView.h"

void LobbyManager::WebViewClose() {
    if (!webView) return;
    graphics->layer->remove(webView);
    webView = nullptr;
}
