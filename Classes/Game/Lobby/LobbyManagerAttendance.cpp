/*
 * Opens the month's attendance board over the current screen, draws it in each frame and collects
 * today's reward without a tap. Opening starts a short timer; once it has run out and a reward is
 * due, a request goes to the server. Its reply moves popupCanvas.subState to the reward step, in
 * which the reward popup is drawn over the board, and that popup's closing action moves it back.
 * The board itself then stays open.
 */
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

// The attendance board: what each day of the month brings, and a stamp on those collected.

namespace {

// "store".
enum BoardArt {
    ROW_BOARD = 4,
    FRAME_BOARD = 0,
    OBJECT_CAPTION = 7,
    OBJECT_FIRST_BONUS = 19,
    FRAME_STAMP = 1,
    FRAME_LABEL = 3,
    OBJECT_DAY = 0,
    OBJECT_NAME = 1,
    OBJECT_DAY_SHADOW = 2,
    FRAME_CLOSE = 4,
    ROW_GLOW = 11,
};
// One ticker is enough, since at most one day glows: the first one not yet collected.
constexpr int tickerGlow = 10;

enum BoardStep { BOARD_ACTIVE = 0, BOARD_REWARD = 1 };
constexpr float secondsToCollect = 1;

// Lengths of the layout, x aniScale and the board's size.
constexpr int daysInRow = 7;
constexpr Vec2 firstDay{-292, -140};
constexpr Vec2 dayStep{130, 124};
constexpr float dayNameWidth = 130;
constexpr float bonusNameWidth = 180;
constexpr float bonusNameRise = 20;
constexpr float bonusNameDrop = 6;  // whatever the board's size

constexpr float daySize = 0.7f;
constexpr float bonusSize = 0.8f;
constexpr float nameFontSize = 0.35f;

void drawName(KSAnimationInfo* ani, Vec2 pos, const Reward& reward, float width, float& marquee) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    const Vec2 place = graphics.getObjPos(ani, ROW_BOARD, FRAME_LABEL, OBJECT_NAME, &pos);
    const std::string name =
        LobbyManager::getItemName(reward.code) + " X" + KSUtil::shortNumber(reward.amount);
    graphics.setColor(0xFFFFFF);
    graphics.fntSetSize(nameFontSize);
    graphics.drawMovingString(place.x, place.y, width, name, marquee, ALIGN_CENTER);
}

}  // namespace

void LobbyManager::doShowAttendance() {
    const UserDataManager::Attendance& board = UserDataManager::Instance()->attendance;
    popupCanvas.openPopup();
    openOverlay(LOBBY_ATTENDANCE);
    popupCanvas.setTimer(secondsToCollect);
    attendanceRequested = false;
    // One scroll position for each name, the days first and the bonuses behind them. With 30 days
    // the first bonus has entry 30, so both lists must keep their sizes while the board is open.
    attendanceMarquees.assign(board.days.size() + board.bonus.size(), 0);
}

void LobbyManager::drawAttendance() {
    UserDataManager& account = *UserDataManager::Instance();
    paintScreenBeneath();
    {
        const KSDrawGuard guard(*graphics);
        popupCanvas.startPopup(graphics->panelScale());

        KSAnimationInfo* const ani = graphics->findAnimation("store");
        // Under the reward popup neither the close button nor the back key may close the board.
        const bool active = popupCanvas.subState == BOARD_ACTIVE;
        const auto hide = [this](int) { doButtonHideInfo(); };
        graphics->setObjStr(ani, ROW_BOARD, FRAME_BOARD, OBJECT_CAPTION, account.attendance.month);
        graphics->drawAniOneFrameCenter(ani, ROW_BOARD, FRAME_BOARD, nullptr);
        graphics->drawButton(ani, ROW_BOARD, FRAME_CLOSE, FRAME_CLOSE, graphics->screenCentre, hide, active);
        graphics->setBackButtonAction(hide, active);
        for (int day = 0; day < std::ssize(account.attendance.days); ++day) drawAttendanceDay(ani, day);
        for (int bonus = 0; bonus < std::ssize(account.attendance.bonus); ++bonus)
            drawAttendanceBonus(ani, bonus);
    }
    procAttendanceCollect();

    // closeOverlay() comes first, so that state is then the one beneath the board: the tutorial
    // check is for a board that was opened over the home screen.
    if (popupCanvas.getPopupScale()) {
        closeOverlay();
        if (state == LOBBY_HOME) account.checkTutorial(true);
    } else if (popupCanvas.subState == BOARD_REWARD) {
        drawRewadCanvas();
    }
}

void LobbyManager::drawAttendanceDay(KSAnimationInfo* ani, int day) {
    const UserDataManager& account = *UserDataManager::Instance();
    const Reward& reward = account.attendance.days[day];
    const float size = graphics->draw.size;
    // Day 9 falls in column 2 of row 1: (-292 + 260, -140 + 124) gives (-32, -16) from the centre,
    // before scaling.
    const Vec2 cell{dayStep.x * static_cast<float>(day % daysInRow),
                    dayStep.y * static_cast<float>(day / daysInRow)};
    const Vec2 pos = graphics->screenCentre + (firstDay + cell) * (graphics->aniScale * size);
    drawItemIcon(pos, reward.code, popupCanvas.popupScale * daySize, true);

    // Number and name are drawn smaller than the board, though the name's width still goes by the
    // board's size. The size is set back before the stamp and the glow, which are drawn at that of
    // the board.
    graphics->setAniSize(size * daySize);
    for (const int object : {OBJECT_DAY_SHADOW, OBJECT_DAY})
        graphics->drawAniOneObjInt(ani, pos.x, pos.y, ROW_BOARD, FRAME_LABEL, object, day + 1, nullptr);
    drawName(ani, pos, reward, dayNameWidth * graphics->aniScale * size, attendanceMarquees[day]);
    graphics->setAniSize(size);

    // daysAttended is a count and day starts at 0: after 3 days, 0 to 2 get a stamp and 3 may
    // glow.
    if (day < account.attendance.daysAttended) {
        graphics->drawAniOneFrame(ani, pos, ROW_BOARD, FRAME_STAMP, nullptr);
    } else if (day == account.attendance.daysAttended && account.canGetAttendanceReward()) {
        graphics->drawAni(ani, pos, ROW_GLOW, &popupCanvas.tickers[tickerGlow]);
    }
}

void LobbyManager::drawAttendanceBonus(KSAnimationInfo* ani, int bonus) {
    const UserDataManager::Attendance& board = UserDataManager::Instance()->attendance;
    const Reward& reward = board.bonus[bonus];
    // Code 0 marks an empty place, which the later bonuses do not move up to fill.
    if (reward.code == 0) return;

    const float unit = graphics->aniScale * graphics->draw.size;
    Vec2 pos =
        graphics->getObjPos(ani, ROW_BOARD, FRAME_BOARD, OBJECT_FIRST_BONUS + bonus, &graphics->screenCentre);
    drawItemIcon(pos, reward.code, popupCanvas.popupScale * bonusSize, true);
    // Only the rise shrinks with the board. At an aniScale of 1 the name moves by 6 - 20 = -14 at
    // full size, by 6 - 10 = -4 at half size.
    pos.y += bonusNameDrop * graphics->aniScale - bonusNameRise * unit;
    drawName(ani, pos, reward, bonusNameWidth * unit, attendanceMarquees[board.days.size() + bonus]);
}

// ---- Today's reward ----

// Once for each opening, also when the server refuses. A board that is closing could not show it.
void LobbyManager::procAttendanceCollect() {
    // The timer is asked only while a reward is due, and the tests below only once it has run out.
    if (!UserDataManager::Instance()->canGetAttendanceReward() || !popupCanvas.procTimer()) return;
    if (attendanceRequested || !popupCanvas.popupShown || NetworkManager::Instance()->isWaiting()) return;
    doButtonGetAttendanceReward();
    attendanceRequested = true;
}

void LobbyManager::doButtonGetAttendanceReward() {
    if (!UserDataManager::Instance()->canGetAttendanceReward()) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendPresentEventRequest();
    network->setPostAction([this] { doNetGetAttendaceReward(); });
}

void LobbyManager::doNetGetAttendaceReward() {
    popupCanvas.subState = BOARD_REWARD;
    setRewardCanvas();
    rewardCloseAction = [this] { doButtonAttendanceRewardPopupDone(); };
}

void LobbyManager::doButtonAttendanceRewardPopupDone() { popupCanvas.subState = BOARD_ACTIVE; }
