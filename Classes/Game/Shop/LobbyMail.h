#pragma once

#include <cstdint>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Shop/ClaimOverlay.h"

struct MailInfo;

// The mailbox, with the newest mail on top. A mail goes when its rewards are taken.
class LobbyMail : public ClaimOverlay {
public:
    static constexpr eLobbyState lobbyState = LOBBY_MAIL;
    enum Tab { TAB_MAILS = 0, TAB_EMPTY = 1 };

    void setScroll(int newTab) override;

    void doButtonMailList(uint64_t id);
    void doButtonReceiveAll() override;

private:
    int rowCount() const;
    void drawWindow() override;
    void drawMail(const MailInfo& mail, Vec2 row);

    void doNetMailRecvOk(uint64_t id);
    void showReceived();
};
