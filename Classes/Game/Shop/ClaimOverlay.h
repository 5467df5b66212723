#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Game/Data/Reward.h"
#include "Classes/Game/Shop/ListOverlay.h"

// What the quests and the mailbox share: a list whose rows have rewards to claim, one by one or
// all at once, and the popups that follow a claim.
class ClaimOverlay : public ListOverlay {
public:
    enum State { STATE_LIST = 0, STATE_REWARDS = 1, STATE_LEVEL_UP = 2, STATE_CONTENTS = 3 };

    void doButtonTap(int newTab);
    virtual void doButtonReceiveAll() = 0;

protected:
    // Of the row of "mode".
    enum Frame {
        FRAME_CLOSE = 1,
        FRAME_CLOSE_PRESSED = 2,
        FRAME_ROW = 5,
        FRAME_ODD_ROW = 11,  // has the rows' height
        FRAME_CLAIM = 12,
        FRAME_RECEIVED = 14,
        FRAME_TEXTS = 15,
        FRAME_RECEIVE_ALL = 17,
        FRAME_IN_PROGRESS = 18,
    };
    enum Icon { ICON_DAILY_QUEST = 0, ICON_MAIN_QUEST = 1, ICON_MAIL = 3 };
    struct RewardLayout {
        float step;  // x aniScale
        float iconSize;
        float amountSize;
    };

    ClaimOverlay();

    void drawTab(int index, int frame, int currentFrame, bool badge);
    void drawReceiveAllKey();
    void drawTexts(Vec2 row, const std::string& title, const std::string& description);
    void drawIcon(Vec2 row, Icon icon, float size);
    void drawRewards(Vec2 row, const std::vector<Reward>& rewards, const RewardLayout& layout);
    void drawClaimKey(Vec2 row, std::function<void()> claim);

    // Those that the reply has queued, then the account's new level and what that opens.
    void showRewards();

private:
    void drawAbove() override;
    void showNextPopup();
};
