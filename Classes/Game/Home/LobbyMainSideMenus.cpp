/*
 * Lays out the buttons around the lobby's main screen from the account's data and carries out
 * their presses. drawOptionMenu also leads to the quest column, and that to the camp mission
 * button, whereas the event column and the map shops have drawing methods of their own. A press
 * either opens a screen through LobbyManager or an SDK singleton, or sends a request and leaves a
 * doNet method as the action for its reply. Event buttons carry an index into
 * account->eventPopups, so drawing and handling must both count in that full list.
 */
#include <algorithm>
#include <array>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "Classes/Game/Shop/LobbyEventManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

// The option row at the top, the quests at the left, the events at the right, and the shops
// that stand on the map for a while.

namespace {

// Of "lobby". Each button is drawn about its middle.
enum MenuArt {
    ROW_MAIL = 20,
    ROW_COMMUNITY = 22,
    ROW_ATTENDANCE = 25,
    ROW_QUESTS = 28,
    ROW_GUIDE_QUESTS = 50,
    ROW_HYPER_QUEST = 53,
    ROW_PUSH_EVENT = 55,
    ROW_CAMP_MISSIONS = 56,

    ROW_MORE = 48,
    FRAME_FOLDED = 0,
    FRAME_UNFOLDED = 1,
    FRAME_ACHIEVEMENTS = 2,
    FRAME_LEADERBOARDS = 3,
};
constexpr int rowBanners = 1;  // of "event_banner": a frame for each event's button
constexpr int rowPlaces = 32;  // of "command"

constexpr int textCampMissions = 634;

// Lengths of the layout, x aniScale and the buttons' size.
constexpr float optionSize = 0.75f;
// Negative x runs left from the right edge, positive y runs down: at unit 1 the first button
// stands at screenWidth - 80, 140.
constexpr Vec2 firstOption{-80, 140};  // from the upper right corner
constexpr float optionStep = 100;
constexpr Vec2 presentShift{10, 10};
constexpr Vec2 firstQuest{70, -220};  // from the lower left corner
constexpr float questStep = 150;
constexpr float lockedDrop = 60;  // a locked button stands on its place

constexpr float eventSize = 0.7f;
constexpr Vec2 firstEvent{-100, -190};  // from the middle of the right edge
// The column fills downwards, and further columns go to the left.
constexpr Vec2 eventStep{-150, 110};
constexpr int eventsInColumn = 4;

struct EventShop {
    eShopKind kind;
    eTimer timer;
    int place;  // on the map
    int row;
    int timeObject;
};
// The order matters: drawEventShopButton uses the same index for eventShopTickers, so a new entry
// here needs a ticker there.
constexpr std::array<EventShop, 2> eventShops{{
    {SHOP_SUPPLY, TIMER_SUPPLY_SHOP, 23, 45, 7},
    {SHOP_JEWEL_EVENT, TIMER_JEWEL_EVENT_SHOP, 22, 46, 2},
}};

// The option row and the event column share this test, the one to pick the present and the other
// to skip it, so a present doesn't show in both.
bool isPresent(const EventInfo* event) { return event->type == EVENT_DAILY_PRESENT; }

KSAnimationInfo* bannerAni() { return KSGraphics::Instance()->findAnimation("event_banner"); }

}  // namespace

// ---- The option row ----

void LobbyMain::drawOptionMenu(bool active) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(optionSize);
    // Distances have to shrink together with the art: at aniScale 2 a step of 100 becomes 100 *
    // 0.75 * 2 = 150.
    const float unit = optionSize * graphics->aniScale;
    Vec2 pos = Vec2{graphics->screenWidth, 0} + firstOption * unit;
    // The action is run after this method has returned, so menu is captured by value.
    const auto actionFor = [this](OptionMenu menu) { return [=, this](int) { doButtonOptionMenu(menu); }; };

    const EventInfo* present = nullptr;
    bool presentWaits = false;
    // One button stands for all the present events. Its badge shows if at least one of them has a
    // present waiting; an event for which the account has no status adds nothing.
    for (const EventInfo* const event : account->eventPopups) {
        if (!isPresent(event)) continue;
        present = event;
        const UserEvent* const status = account->findUserEvent(event->id);
        presentWaits |= status && LobbyEventManager::hasPresent(*status);
    }
    if (present) {
        graphics->drawButton(bannerAni(), rowBanners, present->buttonId, present->buttonId,
                             pos + presentShift * unit, actionFor(OPTION_PRESENT), active, nullptr,
                             presentWaits);
        // The step is taken only when there is a present, so without one the other buttons move up
        // to the corner.
        pos.x -= optionStep * unit;
    }

    // Moves pos one place to the left after drawing, so the order of the calls below is the order
    // of the buttons from right to left.
    const auto drawOption = [&](OptionMenu menu, int row, bool badge) {
        graphics->drawAniButton(lobbyAni, row, row, pos, actionFor(menu), active, nullptr, badge);
        pos.x -= optionStep * unit;
    };
    drawOption(OPTION_ATTENDANCE, ROW_ATTENDANCE, account->canGetAttendanceReward());
    drawOption(OPTION_MAIL, ROW_MAIL, account->badges.mail);
    drawOption(OPTION_COMMUNITY, ROW_COMMUNITY, false);
    // By now pos is the first free place to the left of the community button.
    if (account->loginType == LOGIN_PLAYGAMES) drawMoreMenu(pos, active);
    drawOptionMenu2(active);
}

void LobbyMain::drawMoreMenu(Vec2 pos, bool active) {
    // All the keys are given the same pos; the frame alone tells them apart.
    const auto drawKey = [&](int frame, ButtonAction action) {
        graphics->drawButton(lobbyAni, ROW_MORE, frame, frame, pos, std::move(action), active);
    };
    drawKey(moreMenuOpen ? FRAME_UNFOLDED : FRAME_FOLDED, [this](int) { doButtonOptionMenu(OPTION_MORE); });
    if (!moreMenuOpen) return;
    drawKey(FRAME_ACHIEVEMENTS, [this](int) { doButtonAchievements(); });
    drawKey(FRAME_LEADERBOARDS, [this](int) { doButtonAllLeaderBoards(); });
}

void LobbyMain::doButtonOptionMenu(int menu) {
    LobbyManager* const lobby = LobbyManager::Instance();
    switch (menu) {
        case OPTION_PRESENT: {
            // The button knows only that it is the present, so the event is searched for again and
            // turned into its index in eventPopups. If there is none any more, the press does
            // nothing.
            const auto& events = account->eventPopups;
            const auto present = std::ranges::find_if(events, isPresent);
            if (present != events.end()) doButtonEventMenu(static_cast<int>(present - events.begin()));
            return;
        }
        case OPTION_ATTENDANCE: return lobby->doShowAttendance();
        case OPTION_MAIL: return lobby->doShowMail();
        case OPTION_COMMUNITY: return NaverCafe::Instance()->startHome();
        // The fold state is kept between draws; drawMoreMenu picks the frame and the further keys
        // by it.
        case OPTION_MORE: moreMenuOpen = !moreMenuOpen;
    }
}

void LobbyMain::doButtonAchievements() { PGLogin::Instance()->showAchievements(); }

void LobbyMain::doButtonAllLeaderBoards() { PGLogin::Instance()->showAllLeaderboards(); }

// ---- The quest column ----

void LobbyMain::drawOptionMenu2(bool active) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(optionSize);
    const float unit = optionSize * graphics->aniScale;
    Vec2 pos = Vec2{0, graphics->screenHeight} + firstQuest * unit;

    const auto drawQuest = [&](QuestMenu menu, int row, bool badge) {
        graphics->drawAniButton(
            lobbyAni, row, row, pos, [=, this](int) { doButtonOptionMenu2(menu); }, active, nullptr, badge);
        // y grows downwards, so the column rises from the lower left corner.
        pos.y -= questStep * unit;
    };
    drawQuest(QUEST_MENU_QUESTS, ROW_QUESTS, account->badges.dailyQuest || account->badges.mainQuest);
    // Once the guide quests are through, pos stays where it is and the camp missions take the free
    // place.
    if (!account->isMaxGuideQuest()) drawQuest(QUEST_MENU_GUIDE, ROW_GUIDE_QUESTS, true);
    drawCampMissionMenu(pos, active);
}

void LobbyMain::drawCampMissionMenu(Vec2 pos, bool active) {
    const auto action = [this](int) { doButtonOptionMenu2(QUEST_MENU_CAMP_MISSIONS); };
    // The size was set by drawOptionMenu2, which calls this while its guard is alive; that is why
    // optionSize is a factor here without being set.
    if (!account->getBattleContentsOpen(CONTENT_OTHER)) {
        // pos is a copy, so the shift stays in here. At aniScale 1 the locked button stands 60 *
        // 0.75 = 45 lower than the open one would.
        pos.y += lockedDrop * optionSize * graphics->aniScale;
        return drawLockedContent(pos, CONTENT_OTHER, textCampMissions, action, active);
    }
    graphics->drawAniButton(lobbyAni, ROW_CAMP_MISSIONS, ROW_CAMP_MISSIONS, pos, action, active, nullptr,
                            account->badges.campMissionDone || account->badges.campMissionReady);
}

void LobbyMain::doButtonOptionMenu2(int menu) {
    LobbyManager* const lobby = LobbyManager::Instance();
    switch (menu) {
        case QUEST_MENU_QUESTS: return lobby->doShowQuest();
        case QUEST_MENU_GUIDE: return lobby->doShowGuideQuest();
        case QUEST_MENU_CAMP_MISSIONS:
            // The locked button carries the same action as the open one, so the press has to be
            // checked here.
            if (checkContentOpen(CONTENT_OTHER)) lobby->doShowCampMission();
    }
}

// ---- The event column ----

void LobbyMain::drawEventMenu(bool active) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(eventSize);
    const Vec2 edge{graphics->screenWidth, graphics->screenCentre.y};
    // Counts the buttons drawn, not the events looked at, so skipped events leave no holes in the
    // grid.
    int count = 0;
    const auto drawNext = [&](KSAnimationInfo* ani, int row, int frame, bool badge, ButtonAction action) {
        // Whole columns come from the division, the row from the remainder. The sixth button has
        // count 5: column 5 / 4 = 1 and row 5 % 4 = 1, thus -100 - 150 = -250 and -190 + 110 = -80
        // before scaling.
        const Vec2 place = firstEvent + Vec2{eventStep.x * static_cast<float>(count / eventsInColumn),
                                             eventStep.y * static_cast<float>(count % eventsInColumn)};
        graphics->drawButton(ani, row, frame, frame, edge + place * (eventSize * graphics->aniScale),
                             std::move(action), active, nullptr, badge);
        ++count;
    };

    // The loop keeps the index because doButtonEventMenu needs the event's position in the whole
    // list, including the events that are skipped here.
    for (int index = 0; index < std::ssize(account->eventPopups); ++index) {
        const EventInfo* const event = account->eventPopups[index];
        if (isPresent(event) || !event->active || LobbyEventManager::isSoldOut(*event)) continue;
        drawNext(bannerAni(), rowBanners, event->buttonId, event->claimable,
                 [=, this](int) { doButtonEventMenu(index); });
    }
    // However many hyper quests there are, they share one button, placed after the events.
    if (!account->hyperQuests.empty()) {
        drawNext(lobbyAni, ROW_HYPER_QUEST, 0, account->badges.hyperQuest,
                 [this](int) { doButtonHyperQuestEventMenu(); });
    }
    for (const PushEventInfo& event : account->pushEvents) {
        if (!event.on) continue;
        // The id is copied into the action, since the reference to the entry must not be kept
        // beyond the loop.
        drawNext(lobbyAni, ROW_PUSH_EVENT, 0, true,
                 [this, id = event.id](int) { doButtonPushEventMenu(id); });
    }
}

void LobbyMain::doButtonEventMenu(int index) { LobbyManager::Instance()->doShowEvent(index, false); }

// hyperQuestTab takes the place of an event index, so LobbyManager has to tell it from the real
// ones.
void LobbyMain::doButtonHyperQuestEventMenu() { doButtonEventMenu(LobbyManager::hyperQuestTab); }

// Turns the event off before the request goes out, so the next draw leaves out its button and it
// can't be pressed again while the reply is awaited.
void LobbyMain::doButtonPushEventMenu(int id) {
    // The login can leave two entries of one id.
    for (PushEventInfo& event : account->pushEvents) event.on = event.on && event.id != id;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendPushEventRecvRewardRequest(id);
    network->setPostAction(LobbyManager::actionOf(&LobbyMain::doNetPushEventOk));
}

void LobbyMain::doNetPushEventOk() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // This state lasts until the reward window runs rewardCloseAction, which leads to
    // doFinishPushRewardOk.
    subState = MAIN_PUSH_REWARD;
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = LobbyManager::actionOf(&LobbyMain::doFinishPushRewardOk);
}

void LobbyMain::doFinishPushRewardOk() {
    subState = MAIN_NORMAL;
    account->checkUpgrade();
}

// ---- The shops on the map ----

void LobbyMain::drawEventShopButton(bool active) {
    for (size_t i = 0; i < eventShops.size(); ++i) {
        const EventShop& shop = eventShops[i];
        // A reference, because the shop is closed right here in the account when its time is over.
        bool& isOpen = account->shops[shop.kind].open;
        if (!isOpen) {
            graphics->drawEmptyButton(-99, -99, 1, 1, active);  // the next ones keep their numbers
            continue;
        }

        const int64_t left = account->getRemainTime(shop.timer);
        // With 0 seconds left the shop still counts as open. At -1 it is marked closed but is
        // drawn this one last time, with the time held at 0; from the next draw on the empty
        // button takes its place.
        isOpen = left >= 0;
        // The place belongs to the map, so it is worked out from camera.origin and moves with the
        // view.
        const Vec2 pos = graphics->getObjPos(commandAni, rowPlaces, 0, shop.place, &camera.origin);
        graphics->setObjStrAllFrame(lobbyAni, shop.row, shop.timeObject,
                                    KSUtil::TimeToString2(std::max<int64_t>(left, 0)));
        graphics->drawAni(lobbyAni, pos, shop.row, &eventShopTickers[i]);
        giveWayToTopBar(graphics->drawEmptyButton(
            lobbyAni, shop.row, 0, pos, [this, kind = shop.kind](int) { doButtonGoEventShop(kind); },
            active));
    }
}

void LobbyMain::doButtonGoEventShop(int shop) {
    NetworkManager* const network = NetworkManager::Instance();
    // Whatever isn't SHOP_SUPPLY is taken for the jewel event shop, here and in
    // doNetGoEventShopOk. A third entry in eventShops would need its own case in both.
    shop == SHOP_SUPPLY ? network->SendSupplyShopInfoRequest() : network->SendJewelEventShopInfoRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyMain::doNetGoEventShopOk, shop));
}

void LobbyMain::doNetGoEventShopOk(int shop) {
    LobbyManager* const lobby = LobbyManager::Instance();
    // The state has to change first, as the next statement asks for the shop screen and uses it at
    // once.
    lobby->setState(LOBBY_ONE_SHOP, true);
    lobby->screen<LobbyShopManager>()->doButtonOnlyOneShop(shop == SHOP_SUPPLY ? ITEM_SHOP_HARVEST
                                                                               : ITEM_SHOP_JEWEL_EVENT);
}
