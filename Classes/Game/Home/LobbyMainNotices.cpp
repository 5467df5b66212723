#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/FileTime.h"
#include "engine/drawing/KSGraphics.h"
#include "platform/services/Settings.h"

// Web pages with the day's news, one after the other, once after a login.

namespace {

// The notice's keys in "lobby".
enum NoticeArt { ROW_NOTICE = 43, FRAME_CLOSE = 0, FRAME_HIDE_TODAY = 1 };

// Of the phone, as settings keep it.
std::string today() {
    app::TimeInfo date;
    app::GetTimeLocal(date);
    return std::to_string(date.year) + std::to_string(date.month) + std::to_string(date.day);
}

// The settings know a notice by its event.
bool isHiddenToday(int id) { return platform::Settings::Instance().getString(std::to_string(id)) == today(); }

bool isWebAddress(const std::string& address) {
    return address.starts_with("http://") || address.starts_with("https://");
}

}  // namespace

void LobbyMain::scanNotices() {
    if (account->noticesScanned) return;

    account->noticesScanned = true;
    std::vector<int>& ids = account->noticeIds;
    for (const auto& event : account->events) {
        if (event->type == EVENT_NOTICE) ids.push_back(event->id);
    }
    while (!ids.empty() && isHiddenToday(ids.back())) ids.pop_back();
    showNotice();
}

void LobbyMain::showNotice() {
    if (account->noticeIds.empty()) return;
    LobbyManager::Instance()->WebViewOpen(getNoticeUrlPage(account->noticeIds.back()));
    subState = MAIN_NOTICE;
}

// Empty for a page that the web view must not open, such as a file of the phone.
std::string LobbyMain::getNoticeUrlPage(int id) const {
    const EventInfo* const event = account->findEventInfo(EVENT_NOTICE, id);
    return event && isWebAddress(event->linkPage) ? event->linkPage : "";
}

void LobbyMain::drawPopupNotice() {
    const KSDrawGuard guard(*graphics);
    const float width = graphics->screenWidth;
    const float height = graphics->screenHeight;
    graphics->resetButton();
    graphics->setColor(0x000000);
    graphics->fillRect(0, 0, width, height);
    const auto hide = [this](int) { doButtonHidePopupNotice(); };
    graphics->drawButton(lobbyAni, ROW_NOTICE, FRAME_CLOSE, FRAME_CLOSE, {width, height}, hide);
    graphics->setBackButtonAction(hide);
    graphics->drawButton(lobbyAni, ROW_NOTICE, FRAME_HIDE_TODAY, FRAME_HIDE_TODAY, {0, height},
                         [this](int) { doButtonHideForOneDay(); });
}

void LobbyMain::doButtonHidePopupNotice() {
    LobbyManager::Instance()->WebViewClose();
    subState = MAIN_NORMAL;
    if (!account->noticeIds.empty()) account->noticeIds.pop_back();
    showNotice();
    startDefenceReport();
}

void LobbyMain::doButtonHideForOneDay() {
    if (!account->noticeIds.empty())
        platform::Settings::Instance().setString(std::to_string(account->noticeIds.back()), today());
    doButtonHidePopupNotice();
}
