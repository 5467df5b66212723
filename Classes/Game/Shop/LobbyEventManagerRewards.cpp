/*
 * Decides which rewards can be taken, asks the server for one and counts it in the account when
 * the reply arrives. Daily presents and reward rows go in order, so a count of the claimed ones is
 * enough to find the next; hyper quests have no order here and keep a record of each quest taken.
 * Nothing is counted at the tap itself, so the pages show the old state until the reply.
 * setEventLevelup() has to lay out the shared scroll before drawEventLevelup() reads it. Replies
 * lead on to the reward canvas through showRewards().
 */
#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// The pages whose rewards cost nothing: the daily present, the rows for levels and chapters, and
// the hyper quests.

namespace {

// Of the event's row in "event".
constexpr int frameFirstDay = 4;  // each day has a button, then its received look

enum RowsArt {
    FRAME_LIST_AREA = 3,
    FRAME_ROW = 6,  // it hangs from the point where it is drawn
    OBJECT_ROW_LABEL = 2,
};
struct ColumnArt {
    int iconObject;  // of the row
    int amountObject;
    int buttonFrame;
    int receivedFrame;
};
constexpr ColumnArt normalColumn{3, 4, 7, 8};
constexpr ColumnArt specialColumn{5, 6, 9, 10};

enum HyperQuestArt {
    FRAME_HYPER_PAGE = 0,
    FRAME_HYPER_CURRENT_TAB = 1,
    FRAME_HYPER_TAB = 2,
    FRAME_FIRST_STAMP = 3,  // one for each quest; then for each its received look and its button
    FRAME_HYPER_TERMS = 14,
};

constexpr int textEarlierDayFirst = 817;
constexpr float iconSize = 0.7f;
constexpr uint64_t longestAmount = 9999;

// A chapter has a row for its first half and one for all of it.
std::string rowLabel(const RewardEventInfo& event, int row) {
    if (event.type == EVENT_LEVEL_UP) return std::to_string(event.rowIds[row]);
    // Rows 0 and 1 read "1-10" and "1-20", and row 2 reads "2-10".
    return std::to_string(row / 2 + 1) + (row % 2 == 0 ? "-10" : "-20");
}

}  // namespace

// ---- The daily present ----

bool LobbyEventManager::hasPresent(const UserEvent& status) {
    // With 3 available, 2 claimed leaves a present and 3 claimed leaves none; 7 claimed leaves
    // none whatever is available.
    return status.claimed != status.available && status.claimed < presentDays;
}

void LobbyEventManager::drawEventDailyPresent(const EventInfo& event) {
    const UserEvent* const status = account->findUserEvent(event.id);
    if (!status) return;

    for (int day = 0; day < std::min(status->available, presentDays); ++day) {
        // Day 0 has frames 4 and 5, day 6 has 16 and 17. With 3 available and 1 claimed, day 0
        // shows as received and days 1 and 2 get buttons, but a tap on day 2 just brings a message
        // until day 1 is taken.
        const int frame = frameFirstDay + 2 * day;
        if (day < status->claimed) {
            graphics->drawAniOneFrame(mainAni, pageOrigin(), event.animationId, frame + 1, nullptr);
        } else {
            drawPageButton(event.animationId, frame,
                           [this, id = event.id, day](int) { doButtonDailyPresentReward(id, day); });
        }
    }
}

void LobbyEventManager::doButtonDailyPresentReward(int eventId, int day) {
    const UserEvent* const status = account->findUserEvent(eventId);
    if (!status) return;
    if (day > status->claimed) return PopupManager::tell(textEarlierDayFirst);

    NetworkManager* const network = NetworkManager::Instance();
    // The request goes by the claimed count, not by the day tapped, so it asks for the next
    // present in order.
    network->SendEventRecvRewardRequest(eventId, status->claimed);
    network->setPostAction(LobbyManager::actionOf(&LobbyEventManager::doNetDaliyPresentRewardOk, eventId));
}

void LobbyEventManager::doNetDaliyPresentRewardOk(int eventId) {
    // The server has already replied, so the rewards are shown even if the status is gone.
    if (UserEvent* const status = account->findUserEvent(eventId)) ++status->claimed;
    showRewards();
}

// ---- Rewards for levels and chapters ----

void LobbyEventManager::setEventLevelup(const RewardEventInfo& event) {
    const KSDrawGuard guard(*graphics);
    // The window is measured at panelScale(), the size paint() gives to startPopup(), and not at
    // whatever scale is set at the time.
    graphics->setAniSize(graphics->panelScale());
    const Rect window = graphics->placedArea(mainAni, event.animationId, FRAME_LIST_AREA, pageOrigin());
    const int rows = static_cast<int>(event.rowIds.size());
    graphics->setScroll(scroll, window, rows, graphics->getAreaH(mainAni, event.animationId, FRAME_ROW, 0));
    graphics->setScrollRect(window.x, window.y, window.width, window.height);

    // The list starts a row above the first one that waits to be taken.
    int waiting = rows;
    // A waiting equal to rows means that nothing waits, which puts the list at its top. With 10
    // rows, 4 normal and 2 special ones claimed and both next steps reached, waiting becomes 2 if
    // the special rewards are bought and 4 if not.
    if (account->isRewardStepReached(event, event.normalClaimed)) waiting = event.normalClaimed;
    if (event.specialBought && account->isRewardStepReached(event, event.specialClaimed))
        waiting = std::min(waiting, event.specialClaimed);
    const int first = waiting < rows ? std::max(waiting - 1, 0) : 0;
    // The list can't start further down than its range. With rows 100 high and a range of 700, a
    // first of 8 asks for 800 and gets 700.
    scroll.dragOrigin = scroll.start - std::min(first * scroll.itemSize, scroll.range);
    scroll.displayed = scroll.target = scroll.lastTarget = static_cast<float>(scroll.dragOrigin);
}

void LobbyEventManager::drawEventLevelup(const RewardEventInfo& event) {
    // Drawn before the clip is set, which would otherwise cut the offer to the list's window.
    drawSpecialRewardOffer(event);

    const Rect& window = scroll.clip;
    const float top = graphics->getScrollPos(scroll, isActive());
    const auto height = static_cast<float>(scroll.itemSize);
    graphics->setClip(window.x, window.y, window.width, window.height, false);
    for (int row = 0; row < std::ssize(event.rowIds); ++row) {
        const float y = top + height * static_cast<float>(row);
        // Rows partly in the window count too. With a window from 200 to 600, rows 100 high and
        // top at 150, rows 0 to 4 are drawn and row 5, at 650, is not.
        if (y + height > window.y && y < window.y + window.height)
            drawRewardRow(event, row, {graphics->screenCentre.x, y});
    }
    graphics->reSetClip();
}

void LobbyEventManager::drawRewardRow(const RewardEventInfo& event, int row, Vec2 pos) {
    graphics->setObjStr(mainAni, event.animationId, FRAME_ROW, OBJECT_ROW_LABEL, rowLabel(event, row));
    graphics->drawAniOneFrame(mainAni, pos, event.animationId, FRAME_ROW, nullptr);
    drawRowReward(event, row, false, pos);
    drawRowReward(event, row, true, pos);
}

// Each column is taken in its order. Whether special rewards are paid for, the server decides.
void LobbyEventManager::drawRowReward(const RewardEventInfo& event, int row, bool special, Vec2 pos) {
    const std::vector<Reward>& rewards = special ? event.specialRewards : event.normalRewards;
    // A column may have fewer rewards than the list has rows; its cell then stays empty.
    if (row >= std::ssize(rewards)) return;

    // Keeps the grey shader set below from reaching the next column or row.
    const KSDrawGuard guard(*graphics);
    const ColumnArt& art = special ? specialColumn : normalColumn;
    const int page = event.animationId;
    if (special && !event.specialBought) graphics->setAniShader(AniShader::Gray);
    const Vec2 icon = graphics->getObjPos(mainAni, page, FRAME_ROW, art.iconObject, &pos);
    LobbyManager::Instance()->drawItemIcon(icon, rewards[row].code, iconSize, true);
    graphics->drawAniOneObjStr(mainAni, pos, page, FRAME_ROW, art.amountObject,
                               "x" + KSUtil::addComma(rewards[row].amount, true, longestAmount), nullptr);

    const int claimed = special ? event.specialClaimed : event.normalClaimed;
    if (row < claimed) return graphics->drawAniOneFrame(mainAni, pos, page, art.receivedFrame, nullptr);

    // Of the unclaimed rows, the one at the claimed count can be taken once its step is reached;
    // later ones stay grey even if theirs is reached too.
    const bool isNext = row == claimed && account->isRewardStepReached(event, row);
    if (!isNext) graphics->setAniShader(AniShader::Gray);
    const auto take = [this, &event, row, special](int) {
        special ? doButtonGetSpecialReward(event, row) : doButtonGetNormalReward(event, row);
    };
    graphics->drawButton(mainAni, page, art.buttonFrame, art.buttonFrame, pos, take, isNext && isActive(),
                         &scroll);
}

void LobbyEventManager::doButtonGetNormalReward(const RewardEventInfo& event, int row) {
    requestRowReward(event.id, row, false);
}

void LobbyEventManager::doButtonGetSpecialReward(const RewardEventInfo& event, int row) {
    requestRowReward(event.id, row, true);
}

void LobbyEventManager::requestRowReward(int eventId, int row, bool special) {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendRewardEventRecvRewardRequest(eventId, row, special);
    network->setPostAction(
        LobbyManager::actionOf(&LobbyEventManager::doNetGetRewardEventRewardOk, eventId, special));
}

void LobbyEventManager::doNetGetRewardEventRewardOk(int eventId, bool special) {
    RewardEventInfo* const event = account->findRewardEvent(eventId);
    if (!event) return;
    // The count moves on before setEventInfo(), which lays the list out anew from it.
    ++(special ? event->specialClaimed : event->normalClaimed);
    account->checkUpgrade();
    setEventInfo(*event);  // first, since it goes back to the page
    showRewards();
}

// ---- Hyper quests ----

void LobbyEventManager::drawHyperQuests() {
    const std::vector<HyperQuestEventInfo>& events = account->hyperQuests;
    for (int index = 0; index < std::ssize(events); ++index) {
        drawTab(index, index, events[index].animationId,
                index == tab ? FRAME_HYPER_CURRENT_TAB : FRAME_HYPER_TAB, events[index].ready);
    }
    if (tab >= 0 && tab < std::ssize(events)) drawHyperQuestEventInfo(events[tab]);
}

void LobbyEventManager::drawHyperQuestEventInfo(const HyperQuestEventInfo& event) {
    const int page = event.animationId;
    const ClaimedBits* const claimed = account->findClaimedBits(event.id);
    const int quests = static_cast<int>(event.goals.size());
    graphics->drawAniOneFrameCenter(mainAni, page, FRAME_HYPER_PAGE, nullptr);
    for (int quest = 0; quest < quests; ++quest) {
        const int button = FRAME_FIRST_STAMP + quests + 2 * quest;
        if (claimed && claimed->has(quest)) {
            graphics->drawAniOneFrameCenter(mainAni, page, button - 1, nullptr);
            graphics->drawAniOneFrameCenter(mainAni, page, FRAME_FIRST_STAMP + quest, nullptr);
        } else {
            drawPageButton(
                page, button, [this, &event, quest](int) { doButtonGetHyperQuestEvent(event, quest); },
                event.goals[quest].met);
        }
    }
    drawTermsButton(page, FRAME_HYPER_TERMS);
}

void LobbyEventManager::doButtonGetHyperQuestEvent(const HyperQuestEventInfo& event, int quest) {
    // An unmet quest has a button as well, but without the badge, and a tap on it ends here.
    if (!event.goals[quest].met) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendHyperQuestRecvRewardRequest(event.id, quest);
    network->setPostAction(
        LobbyManager::actionOf(&LobbyEventManager::doNetHyperQuestEventOk, event.id, quest));
}

void LobbyEventManager::doNetHyperQuestEventOk(int eventId, int quest) {
    // An event has no record until its first quest is taken. The lookup is repeated below because
    // push_back may move the vector's elements.
    if (!account->findClaimedBits(eventId)) account->claimedBits.push_back({.eventId = eventId});
    account->findClaimedBits(eventId)->add(quest);
    showRewards();
    account->checkUpgrade();
}
