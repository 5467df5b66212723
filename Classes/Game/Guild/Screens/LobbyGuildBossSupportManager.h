#pragma once

#include <array>

#include "Classes/Game/Guild/Screens/GuildTaskScreen.h"

// Where members pay for the guild's next boss to come: the day's two offers, how much has been
// gathered, and who has given most.
class LobbyGuildBossSupportManager : public GuildTaskScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_GUILD_BOSS_SUPPORT;
    static constexpr int supportsADay = 10;

    enum { TOLD_SUPPORT_OVER = 3 };  // a sub-state

    LobbyGuildBossSupportManager();
    void init() override;
    void setState(int) override {}
    void drawMain(bool active) override;

    void doButtonSupport(const GuildBossInfo::Offer& offer);

private:
    int supportsToday() const;
    void drawGauge(const GuildBossInfo& boss);
    void drawOffer(int index, bool active);
    void drawPoints(int points, Vec2 pos);
    void doNetSupportOk();

    // ---- The members by their points ----
    Vec2 listAnchor() const;
    void setScroll();
    void drawRanking(bool active);
    void drawMemberSupportInfo(const GuildMember& member, int rank, Vec2 pos);

    // Copies: in the record, each member's support raises the points of its offer.
    std::array<GuildBossInfo::Offer, 2> offers;
};
