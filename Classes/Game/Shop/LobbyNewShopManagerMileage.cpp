/*
 * Shows the mileage as a gauge with a marker for each grade, and a popup with the rewards of one
 * grade. The thresholds come from the mileage table and are compared with the account's points. A
 * marker, or a guide quest's move, opens the popup through doShowMileagePopup, which keeps the
 * grade and whether it was reached for the frames that follow. A pressed reward goes to the
 * server, and the reply completes the guide quest and replaces the popup with the rewards canvas.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

// Of the window's row.
enum MileageFrame {
    FRAME_GAUGE = 1,
    FRAME_FIRST_MARKER = 17,  // two for each: not reached, and reached
    FRAME_POPUP = 25,
    FRAME_REWARD = 26,
    FRAME_REWARD_REACHED = 27,
    FRAME_CLOSE = 28,
};
// The popup has a badge for each grade at 4 to 7 and a place for each reward at 14 to 18, so
// grades and rewards are added to the first number.
enum PopupObject { OBJECT_TITLE = 2, OBJECT_FIRST_BADGE = 4, OBJECT_FIRST_REWARD = 14 };
enum RewardObject { OBJECT_ICON = 1, OBJECT_NAME = 2 };

enum MileageColumn { COLUMN_POINTS = 0, COLUMN_ITEMS = 1, COLUMN_AMOUNTS = 2 };

enum GeneralText { TEXT_TITLE = 831, TEXT_UNIT_TICKET = 833 };

// A grade is an index here and also a row of the mileage table: 0 is C and 3 is S.
constexpr std::array gradeLetters = {"C", "B", "A", "S"};
constexpr int grades = gradeLetters.size();
constexpr int rewardsOfGrade = 5;
constexpr int unitTicket = 69049;
constexpr int questMileage = 31;
constexpr float iconSize = 0.6f;

int pointsOf(int grade) { return DesignTables::table(TABLE_MILEAGE).getInt(grade, COLUMN_POINTS); }

float shareOfGauge(int points) {
    const int most = UserDataManager::Instance()->get(ACCOUNT_MAX_MILEAGE);
    // Without a maximum the gauge stays empty instead of dividing by zero. 300 points of 1200 give
    // 0.25, and points beyond the maximum give 1.
    return most > 0 ? std::clamp(static_cast<float>(points) / most, 0.0f, 1.0f) : 0;
}

}  // namespace

// ---- The gauge ----

int LobbyNewShopManager::mileageGradesReached() {
    int reached = grades;
    // Counts down from the top grade to the first whose points are held, and takes all grades
    // below it as reached, so the table's points must rise with the grade. For thresholds of 100,
    // 300, 600 and 1000, an account with 650 points gives 3.
    while (reached > 0 && UserDataManager::Instance()->get(ACCOUNT_MILEAGE) < pointsOf(reached - 1))
        --reached;
    return reached;
}

void LobbyNewShopManager::drawMileageGauge(bool active) {
    const Vec2 centre = graphics->screenCentre;
    const int points = UserDataManager::Instance()->get(ACCOUNT_MILEAGE);
    graphics->setGaugeClip(mainAni, rowWindow, FRAME_GAUGE, centre, shareOfGauge(points));
    graphics->drawAniOneFrameCenter(mainAni, rowWindow, FRAME_GAUGE, nullptr);
    // Has to come before the markers, which would otherwise be cut off where the filled part ends.
    graphics->reSetClip();

    const float width = graphics->getAreaW(mainAni, rowWindow, FRAME_GAUGE, 0);
    for (int grade = 0; grade < grades; ++grade) {
        const bool reached = grade < mileageGradesReached();
        // reached adds one to the frame: grade 2 has 21 when not reached and 22 when reached.
        const int frame = FRAME_FIRST_MARKER + 2 * grade + reached;
        // Uses the same share as the filling, so the fill gets to a marker just as its points are
        // reached. On a gauge 400 wide, a share of 0.25 moves the marker 100 to the right.
        const Vec2 shift{shareOfGauge(pointsOf(grade)) * width, 0};
        graphics->drawButton(
            mainAni, rowWindow, frame, frame, centre + shift,
            [=, this](int) { doShowMileagePopup(grade, reached); }, active);
    }
}

// ---- A grade's rewards ----

void LobbyNewShopManager::doShowMileagePopup(int grade, bool reached) {
    // Also takes the shop's buttons out of use until the popup has closed.
    subState = SHOP_MILEAGE;
    mileageGrade = grade;
    mileageReached = reached;
    mileagePopup.openPopup();
    // The badges' visibility is kept in the animation itself, so the badge of the grade shown
    // before has to be switched off along with switching on the new one.
    for (int badge = 0; mainAni && badge < grades; ++badge) {
        if (KSAniObjInfo* const object =
                mainAni->objectAt(rowWindow, FRAME_POPUP, OBJECT_FIRST_BADGE + badge))
            object->visible = badge == grade;
    }
}

void LobbyNewShopManager::drawMileagePopup() {
    const KSDrawGuard guard(*graphics);
    const auto hide = [this](int) { doButtonPopupHide(); };
    mileagePopup.startPopup();

    graphics->setObjStr(mainAni, rowWindow, FRAME_POPUP, OBJECT_TITLE,
                        formatText(graphics->getStrData(TEXT_TITLE), {gradeLetters[mileageGrade]}));
    graphics->drawAniOneFrameCenter(mainAni, rowWindow, FRAME_POPUP, nullptr);
    for (int reward = 0; reward < rewardsOfGrade; ++reward) drawMileageReward(reward);
    graphics->drawButton(mainAni, rowWindow, FRAME_CLOSE, FRAME_CLOSE, graphics->screenCentre, hide);
    // Comes after the shop has set its own back action in this frame, so that back closes the
    // popup and not the shop.
    graphics->setBackButtonAction(hide);
    // Hiding only starts the closing. The state stays SHOP_MILEAGE, and the popup goes on being
    // drawn, until the closing is over.
    if (mileagePopup.getPopupScale()) subState = SHOP_IDLE;
}

// It can be pressed also when the grade isn't reached: the server decides.
void LobbyNewShopManager::drawMileageReward(int reward) {
    const std::vector<Reward> rewards = rewardsInRow(DesignTables::table(TABLE_MILEAGE), mileageGrade,
                                                     COLUMN_ITEMS, COLUMN_AMOUNTS, rewardsOfGrade);
    // A grade may have fewer than five rewards, and the places left over stay empty.
    if (reward >= std::ssize(rewards)) return;

    // The first reward is shown as a unit ticket whatever code the table has; only its amount is
    // taken from there.
    const int code = reward == 0 ? unitTicket : rewards[reward].code;
    const int amount = rewards[reward].amount;
    // The ticket's text names 4 for the lowest grade and 5 for the others. For grade 1 with an
    // amount of 2, it is filled with 5 and 2.
    const int ticketGrade = mileageGrade == 0 ? 4 : 5;
    const std::string name = reward == 0
                                 ? formatText(graphics->getStrData(TEXT_UNIT_TICKET), {ticketGrade, amount})
                                 : LobbyManager::getItemName(code) + " x" + std::to_string(amount);

    const int frame = mileageReached ? FRAME_REWARD_REACHED : FRAME_REWARD;
    const Vec2 pos = graphics->getObjPos(mainAni, rowWindow, FRAME_POPUP, OBJECT_FIRST_REWARD + reward);
    // All rewards share this one frame, so the name is written right before each is drawn.
    graphics->setObjStr(mainAni, rowWindow, frame, OBJECT_NAME, name);
    graphics->drawButton(mainAni, rowWindow, frame, frame, pos,
                         [this, reward](int) { doButtonMileageReward(mileageGrade, reward); });
    // Drawn after the button so that the icon lies on top of it. pos is passed in to find the
    // icon's place within this reward's frame.
    LobbyManager::Instance()->drawItemIcon(graphics->getObjPos(mainAni, rowWindow, frame, OBJECT_ICON, &pos),
                                           code, iconSize * graphics->aniScale, true);
}

void LobbyNewShopManager::doButtonPopupHide() { mileagePopup.hidePopup(0, true); }

void LobbyNewShopManager::doButtonMileageReward(int grade, int reward) {
    AdbrixAnalytics::Instance()->retention("BUY MILEAGE GRADE " + std::to_string(grade) + "IDX " +
                                           std::to_string(reward));
    NetworkManager* const network = NetworkManager::Instance();
    // The popup stays open while the reply is awaited.
    network->SendUseJewelMileageRequest(grade, reward);
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetMileageRewardOk));
}

void LobbyNewShopManager::doNetMileageRewardOk() {
    UserDataManager::Instance()->doGuideQuestComplete(questMileage);
    // Changes the state from SHOP_MILEAGE to SHOP_REWARDS. Closing the rewards then leads back to
    // the shop, not to this popup.
    showRewards();
}
