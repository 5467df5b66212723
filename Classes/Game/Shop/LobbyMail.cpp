/*
 * Lists the account's mails with the time each has left, and claims their rewards singly or all at
 * once. Claims go by mail id, never by row, because mails can come or go between drawing, pressing
 * and the reply. Both kinds of claim end in showReceived(), which shows the rewards and lays the
 * list out again.
 */
#include "Classes/Game/Shop/LobbyMail.h"

#include <algorithm>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

namespace {

enum TabFrame { FRAME_MAILS_CURRENT = 3, FRAME_MAILS = 4, FRAME_EMPTY = 6, FRAME_EMPTY_CURRENT = 16 };

constexpr int64_t secondsKept = 3 * 24 * 3600;

// The server's clock may be a moment ahead.
int64_t secondsLeft(const MailInfo& mail) {
    // Made signed before subtracting: a mail stamped slightly later than now gives a small
    // negative age, where unsigned values would wrap round.
    const auto secondsOf = [](_FILETIME time) {
        return static_cast<int64_t>(app::FT2SEC(app::FT2ULL(time)));
    };
    // A mail that is one day old has 259200 - 86400 = 172800 seconds left. An expired one stays at
    // 0, which drawMail() takes as no longer claimable.
    return std::max<int64_t>(secondsKept - (secondsOf(app::FTGetNow()) - secondsOf(mail.time)), 0);
}

}  // namespace

// ---- The list ----

int LobbyMail::rowCount() const { return tab == TAB_MAILS ? static_cast<int>(account->mails.size()) : 0; }

void LobbyMail::setScroll(int newTab) {
    tab = newTab;
    layOutList(rowCount(), FRAME_ODD_ROW);
}

void LobbyMail::drawWindow() {
    drawCloseKey(FRAME_CLOSE_PRESSED, FRAME_CLOSE_PRESSED);
    drawTab(TAB_MAILS, FRAME_MAILS, FRAME_MAILS_CURRENT, false);
    drawTab(TAB_EMPTY, FRAME_EMPTY, FRAME_EMPTY_CURRENT, false);
    drawReceiveAllKey();

    // Mails come at any time.
    if (scroll.itemCount != rowCount()) resizeList(rowCount(), FRAME_ODD_ROW);
    // Counts from the back, where the newest mail is: of five mails, row 0 shows index 4.
    drawRows([this](int row, Vec2 pos) { drawMail(*account->mails[rowCount() - 1 - row], pos); });
}

void LobbyMail::drawMail(const MailInfo& mail, Vec2 row) {
    const int64_t left = secondsLeft(mail);
    std::string time = KSUtil::getRemainTime(left);
    if (time.ends_with(' ')) time.pop_back();  // no smaller unit follows
    if (!time.empty()) time = "\n<cffffff>(" + time + ")</c>";
    graphics->drawAniOneFrame(mainAni, row, art, FRAME_ROW, nullptr);
    drawTexts(row, mail.title, mail.message + time);
    drawIcon(row, ICON_MAIL, 1);
    drawRewards(row, mail.rewards, {.step = 75, .iconSize = 0.65f, .amountSize = 0.8f});
    // The key keeps a copy of the id, since the mail itself may be gone when it is pressed.
    if (!mail.received && left > 0) drawClaimKey(row, [this, id = mail.id] { doButtonMailList(id); });
}

// ---- Receiving ----

void LobbyMail::doButtonMailList(uint64_t id) {
    const auto mail = std::ranges::find(account->mails, id, &MailInfo::id);
    // Looked up afresh at the press; a mail that has gone or has no rewards sends nothing.
    if (mail == account->mails.end() || (*mail)->rewards.empty()) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendMailRecvRewardRequest(id);
    network->setPostAction(LobbyManager::actionOf(&LobbyMail::doNetMailRecvOk, id));
}

void LobbyMail::doNetMailRecvOk(uint64_t id) {
    // Does nothing if the mail has already left the list.
    std::erase_if(account->mails, [id](const auto& mail) { return mail->id == id; });
    showReceived();
}

// Those whose time is up as well: the server decides about them.
void LobbyMail::doButtonReceiveAll() {
    std::vector<uint64_t> ids;
    for (const auto& mail : account->mails) {
        if (!mail->rewards.empty() && !mail->received) ids.push_back(mail->id);
    }
    // With nothing to claim, no request is sent.
    if (ids.empty()) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendMailRecvRewardAllRequest(ids);
    network->setPostAction(LobbyManager::actionOf(&LobbyMail::showReceived));
}

// The mails are gone by now.
void LobbyMail::showReceived() {
    showRewards();
    setScroll(tab);
    account->checkUpgrade();
}
