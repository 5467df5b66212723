#pragma once

#include "engine/KSUICanvas.h"

class GuildMember;

// The account's guild.
class LobbyGuildMain : public KSUICanvas {
public:
    enum MemberList { LIST_APPLICANTS = 3 };

    void setMemberList(int kind) { memberList = kind; }
    // The account has just lost its guild.
    void setNotifyFired();
    void setNotifyDismiss();

    int memberList = 0;  // shown by its popup
    GuildMember* selectedMember = nullptr;

private:
    void showLoss(int text);
};
