/*
 * Runs the option window, an overlay with tabs for options, game information and notifications, an
 * account page, and inner popups for terms, coupons and rewards. init opens it; from then on paint
 * draws the screen beneath, the page chosen by tab and the inner popup chosen by subState, and
 * closes the overlay when the popup has finished hiding. Switches change the account at once but
 * reach the server together, on closing or before a log-out, if they differ from sentSwitches. The
 * box for typing coupons is a node of the graphics layer and outlives a draw, so it must be
 * removed explicitly.
 */
#include "Classes/Game/Home/LobbyOption.h"

#include <memory>
#include <utility>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "Classes/Game/Sdk/FacebookLogin.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "engine/KSSound.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/services/OpenUrl.h"
#include "platform/services/Settings.h"

namespace {

// "manage".
enum WindowArt {
    ROW_TABS = 20,  // two frames each: current, and not
    ROW_WINDOW = 21,
    AREA_OPTIONS = 0,
    AREA_NOTIFICATIONS = 1,
    ROW_PARTS = 23,
    FRAME_CHECK = 8,
    FRAME_CLOSE = 22,
};
enum OptionArt { ROW_OPTIONS = 27, OBJECT_OPTION_ON = 2 };
// OPTIONS is the count and gives the list its number of rows, so it has to stay last.
enum Option { OPTION_GRAPHICS = 0, OPTION_EFFECTS, OPTION_MUSIC, OPTION_SCREEN, OPTIONS };  // its frames
enum NotificationArt {
    ROW_NOTIFICATIONS = 28,
    FRAME_MASTER = 0,
    OBJECT_MASTER_ON = 2,
    OBJECT_MASTER_NAME = 4,
    FRAME_KIND = 1,
    OBJECT_KIND_NAME = 6,
    OBJECT_KIND_ON = 9,
};
enum GameInfoArt {
    ROW_GAME_INFO = 26,
    FRAME_VERSION = 3,
    OBJECT_VERSION = 2,
    FRAME_SUPPORT = 4,
    FRAME_TERMS = 5,
    FRAME_PRIVACY = 6,
    FRAME_COUPON = 7,
    FRAME_COMMUNITY = 8,
    FRAME_LOG_OUT = 9,
};
enum CouponArt {
    ROW_COUPON = 29,
    FRAME_COUPON_PANEL = 0,
    OBJECT_CODE = 5,
    FRAME_COUPON_CLOSE = 1,
    FRAME_COUPON_CONFIRM = 2,
};

// The names of the switches follow one another from the first text on: switch 3 is called by text
// 834 + 3 = 837.
enum Text { TEXT_FIRST_NOTIFICATION = 834, TEXT_LOG_OUT = 854 };

// x aniScale.
constexpr float rowGap = 5;
constexpr float listMargin = 100;
constexpr float switchSide = 70;
constexpr float columnGap = 40;
constexpr float couponFontSize = 30;

// The master switch has its own row and the others stand two to a row: 9 switches would give (9 -
// 1) / 2 = 4 rows. The division rounds down, so the kinds besides the master must be even in
// number for all to get a place.
constexpr int notificationPairs = (PUSH_SWITCHES - 1) / 2;

// The layer owns the box, and this tag is the way to find it again.
constexpr int couponBoxTag = 99999;
constexpr int couponBoxOrder = -10;  // behind everything: the popup shows what is typed
constexpr int longestCoupon = 30;

}  // namespace

LobbyOption::LobbyOption() : account(UserDataManager::Instance()) {
    mainAni = graphics->findAnimation("manage");
}

// Naming the class binds the call to this very release, whatever a derived class may do.
LobbyOption::~LobbyOption() { LobbyOption::release(); }

void LobbyOption::init(int firstTab) {
    // Kept before setTap sets up a scroll area; paint gives it back when the window has closed.
    formerDragArea = graphics->getDragArea();
    // The starting point for sendChangedSwitches: without it, closing the window untouched could
    // send the switches anyway.
    sentSwitches = account->pushSwitches;
    openPopup();
    setTap(firstTab);
}

void LobbyOption::release() {
    removeCouponBox();
    mainAni = nullptr;
}

void LobbyOption::doButtonHide() {
    sendChangedSwitches();
    hidePopup(-1, true);
}

// ---- The window ----

void LobbyOption::setTap(int newTab) {
    tab = newTab;
    // A new tab starts without an inner popup.
    subState = INNER_NONE;
    // The tabs share one scroll, so it has to be set up anew whenever a tab with a list is chosen.
    // The game information has none and leaves it as it was.
    if (tab == TAB_OPTIONS) setScroll(OPTIONS, AREA_OPTIONS, ROW_OPTIONS, OPTION_GRAPHICS);
    if (tab == TAB_NOTIFICATIONS)
        setScroll(notificationPairs, AREA_NOTIFICATIONS, ROW_NOTIFICATIONS, FRAME_KIND);
    if (tab == accountTab) setScrollAccountInfo();
}

// The list's lengths are those of the full size: its rows shrink with the window when they are drawn.
void LobbyOption::setScroll(int rows, int area, int rowArt, int rowFrame) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    const auto rowHeight = static_cast<int>(graphics->getAreaH(mainAni, rowArt, rowFrame, 0));
    const auto visible = static_cast<int>(graphics->getAreaH(mainAni, ROW_WINDOW, 0, area));

    // From here on the lengths are those on the screen, since the clip and the touch area must
    // match the window as it is drawn.
    graphics->setAniSize(graphics->panelScale());
    const Rect list{graphics->screenCentre.x + graphics->getAreaX(mainAni, ROW_WINDOW, 0, area),
                    graphics->screenCentre.y + graphics->getAreaY(mainAni, ROW_WINDOW, 0, area),
                    graphics->getAreaW(mainAni, ROW_WINDOW, 0, area),
                    graphics->getAreaH(mainAni, ROW_WINDOW, 0, area)};
    const float scale = graphics->aniScale;
    const auto gap = static_cast<int>(rowGap * scale);
    graphics->setScroll(scroll, rows, static_cast<int>(list.y) + gap, rowHeight, gap,
                        static_cast<int>(listMargin * scale), visible, SCROLL::flingDivisor * scale, true, 1);
    graphics->setScrollRect(list.x, list.y, list.width, list.height);
    scroll.clip = list;
    // The shown position starts at the target, so nothing is carried over from the former tab's
    // list.
    scroll.displayed = scroll.target;
}

void LobbyOption::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    // Otherwise a clip left by the screen beneath could cut off the window.
    graphics->reSetClip();
    {
        // The block ends the guard before the inner popups are drawn, so the panel's scale doesn't
        // reach them.
        const KSDrawGuard guard(*graphics);
        startPopup(graphics->panelScale());
        tab == accountTab ? drawAccountInfo() : drawWindow();
    }
    // Set before the inner popup is drawn, because drawCoupon sets a back action of its own after
    // it.
    graphics->setBackButtonAction([this](int) { doButtonHide(); }, isActive());

    if (getPopupScale()) {
        // The window may close while a coupon box is still in the layer, where it would stay over
        // the next screen's life.
        removeCouponBox();
        graphics->setDragArea(formerDragArea);
        lobby->closeOverlay();
    }
    drawInnerPopup();
}

void LobbyOption::drawWindow() {
    graphics->drawAniOneFrameCenter(mainAni, ROW_WINDOW, 0, nullptr);
    for (int each = 0; each < TABS; ++each) {
        // The frames go in pairs: tab 1 has frame 2 when it is current and frame 3 when it isn't.
        const int current = 2 * each;
        graphics->drawButton(
            mainAni, ROW_TABS, each == tab ? current : current + 1, current, graphics->screenCentre,
            [this, each](int) { doButtonSelectTap(each); }, isActive());
    }
    if (tab == TAB_OPTIONS) drawRows(&LobbyOption::drawOptionRow);
    if (tab == TAB_GAME_INFO) drawGameInfo();
    if (tab == TAB_NOTIFICATIONS) drawNotifications();
    drawKey(ROW_PARTS, FRAME_CLOSE, &LobbyOption::doButtonHide, isActive());
}

void LobbyOption::drawInnerPopup() {
    switch (subState) {
        case INNER_TERMS:
        case INNER_PRIVACY:
            // draw returns true when the page is done, and that ends the inner popup.
            if (terms.draw()) subState = INNER_NONE;
            return;
        case INNER_COUPON: return drawCoupon();
        case INNER_REWARDS: return LobbyManager::Instance()->drawRewadCanvas();
        default: return;
    }
}

void LobbyOption::drawKey(int row, int frame, void (LobbyOption::*action)(), bool active) {
    graphics->drawButton(
        mainAni, row, frame, frame, graphics->screenCentre, [this, action](int) { (this->*action)(); },
        active);
}

void LobbyOption::drawRows(void (LobbyOption::*drawRow)(int, Vec2)) {
    const Rect& list = scroll.clip;
    // Called for what it does to the scroll; the result isn't needed, as getScrollMenuPos gives
    // the place of each row.
    graphics->getScrollPos(scroll, isActive());
    graphics->setClip(list.x, list.y, list.width, list.height, true);
    for (int row = 0; row < scroll.itemCount; ++row) {
        const auto y = static_cast<float>(graphics->getScrollMenuPos(scroll, row));
        // y is the middle of a row. With list.y 200 and itemSize 80, a row at 150 lies wholly
        // above the list (150 < 160) and is skipped, while one at 170 still shows its lower part.
        if (y < list.y - scroll.itemSize / 2.0f) continue;
        (this->*drawRow)(row, {graphics->screenCentre.x, y});
        // Tested after the draw, because the first row whose middle is below the list may still
        // reach into it with its upper half.
        if (y > list.y + list.height) break;
    }
    graphics->reSetClip();
}

// ---- Options and notifications ----

void LobbyOption::drawSwitch(const SwitchArt& art, Vec2 pos, bool isOn,
                             const std::function<void(bool)>& choose, SCROLL* list) {
    graphics->drawAniOneFrame(mainAni, pos, art.row, art.frame, nullptr);
    const float side = switchSide * graphics->aniScale;
    // A switch is two places in the art, the one for on and, as the next object, the one for off.
    // Both take touches, so choosing the state that is already set simply sets it again.
    for (const bool on : {true, false}) {
        const Vec2 place =
            graphics->getObjPos(mainAni, art.row, art.frame, art.onObject + (on ? 0 : 1), &pos);
        // The touch square is centred on its place: at aniScale 2 the side is 140 and reaches 70
        // to each direction. The list is passed along for rows that scroll, and is null for the
        // master switch.
        graphics->drawEmptyButton(
            place.x - side / 2, place.y - side / 2, side, side, [choose, on](int) { choose(on); }, isActive(),
            list);
        if (on == isOn) graphics->drawAniOneFrame(mainAni, place, ROW_PARTS, FRAME_CHECK, nullptr);
    }
}

void LobbyOption::drawOptionRow(int row, Vec2 pos) {
    const auto draw = [&](bool isOn, const std::function<void(bool)>& choose) {
        // The row number is also the frame of the art, which is why the enum's order can't be
        // changed freely.
        drawSwitch({ROW_OPTIONS, row, OBJECT_OPTION_ON}, pos, isOn, choose, &scroll);
    };
    const KSSound* const sound = KSSound::Instance();
    switch (row) {
        case OPTION_GRAPHICS:
            // The switch speaks of high graphics but the account stores low, so both the state and
            // the choice are turned round.
            return draw(!account->lowGraphics, [this](bool high) { doButtonLowGraphicMode(!high); });
        case OPTION_EFFECTS: return draw(sound->isEffectOn(), [this](bool on) { doButtonEffect(on); });
        case OPTION_MUSIC: return draw(sound->isMusicOn(), [this](bool on) { doButtonMusic(on); });
        default: return draw(account->keepScreenOn, [this](bool on) { doButtonReventScreenOff(on); });
    }
}

void LobbyOption::doButtonLowGraphicMode(bool low) { GameManager::SetLowGraphic(low); }

void LobbyOption::doButtonEffect(bool on) { KSSound::Instance()->setEffect(on); }

void LobbyOption::doButtonMusic(bool on) { KSSound::Instance()->setMusic(on); }

void LobbyOption::doButtonReventScreenOff(bool keepOn) {
    // The choice goes to three places: the account, which the switch is drawn from, the settings,
    // which keep it, and the director, which applies it now.
    account->keepScreenOn = keepOn;
    platform::Settings::Instance().setBool("KEEP_ON_SCREEN", keepOn);
    platform::Director::Instance().setKeepScreenOn(keepOn);
}

void LobbyOption::drawNotifications() {
    // The master switch stands outside the list, its middle half a row above the list's top. With
    // the area at -200 and a row height of 80 it lies at -200 - 40 = -240 from the centre of the
    // screen.
    const float aboveList = graphics->getAreaY(mainAni, ROW_WINDOW, 0, AREA_NOTIFICATIONS) -
                            graphics->getAreaH(mainAni, ROW_NOTIFICATIONS, FRAME_MASTER, 0) / 2;
    const bool isOn = account->pushSwitches[PUSH_MASTER];
    graphics->setObjStr(mainAni, ROW_NOTIFICATIONS, FRAME_MASTER, OBJECT_MASTER_NAME,
                        graphics->getStrData(TEXT_FIRST_NOTIFICATION));
    drawSwitch(
        {ROW_NOTIFICATIONS, FRAME_MASTER, OBJECT_MASTER_ON}, graphics->screenCentre + Vec2{0, aboveList},
        isOn, [this](bool on) { doButtonPushOnOff(PUSH_MASTER, on); }, nullptr);
    // With the master off the kinds aren't shown and can't be touched, but their own values are
    // kept for when it is on again.
    if (isOn) drawRows(&LobbyOption::drawNotificationPair);
}

void LobbyOption::drawNotificationPair(int row, Vec2 pos) {
    const float half = graphics->getAreaW(mainAni, ROW_NOTIFICATIONS, FRAME_KIND, 0) / 2;
    // The kinds start at 1: row 0 holds 1 and 2, row 2 holds 5 and 6.
    const int left = 2 * row + 1;
    for (const int kind : {left, left + 1}) {
        // The gap is added on the left side alone. With a half width of 200 and a gap of 40 the
        // middles lie at -240 and 200, so 440 apart: one full width plus the gap.
        const float x = kind == left ? -(half + columnGap * graphics->aniScale) : half;
        // Both halves use the same frame, so the name has to be set again before each of them is
        // drawn.
        graphics->setObjStr(mainAni, ROW_NOTIFICATIONS, FRAME_KIND, OBJECT_KIND_NAME,
                            graphics->getStrData(TEXT_FIRST_NOTIFICATION + kind));
        drawSwitch(
            {ROW_NOTIFICATIONS, FRAME_KIND, OBJECT_KIND_ON}, pos + Vec2{x, 0}, account->pushSwitches[kind],
            [this, kind](bool on) { doButtonPushOnOff(kind, on); }, &scroll);
    }
}

void LobbyOption::doButtonPushOnOff(int kind, bool on) {
    account->pushSwitches[kind] = on;
    // The number is part of the stored key, so giving the switches another order would mix up the
    // saved values. The server isn't told here but in sendChangedSwitches.
    platform::Settings::Instance().setString("PUSH" + std::to_string(kind), on ? "ON" : "OFF");
}

void LobbyOption::sendChangedSwitches() {
    // exchange hands back the set that was last sent and stores the present one in the same step.
    // A second call without a change in between therefore ends here, as when the window is closed
    // after the log-out question was declined.
    if (std::exchange(sentSwitches, account->pushSwitches) == account->pushSwitches) return;

    sendPushSwitches();
    // The phone still has those that the former switches allowed.
    account->setPushSupplies();
    account->setPushStamina();
    BaseWork::announceAgain();
    LobbyCampMissionManager::announceAgain();
}

void LobbyOption::sendPushSwitches() {
    const auto& switches = UserDataManager::Instance()->pushSwitches;
    uint32_t bits = 0;
    // The switch number is the bit number: with only 0 and 3 on, bits becomes 1 + 8 = 9. There is
    // room for 32 switches.
    for (size_t kind = 0; kind < switches.size(); ++kind) bits |= uint32_t{switches[kind]} << kind;
    NetworkManager::Instance()->SendUpdatePushOptionRequest(bits);
}

// ---- About the game ----

void LobbyOption::drawGameInfo() {
    graphics->setObjStr(mainAni, ROW_GAME_INFO, FRAME_VERSION, OBJECT_VERSION,
                        "Game Version : " + NetworkManager::Instance()->versionText + ".1");
    graphics->drawAniOneFrameCenter(mainAni, ROW_GAME_INFO, FRAME_VERSION, nullptr);
    drawKey(ROW_GAME_INFO, FRAME_SUPPORT, &LobbyOption::doButtonSupport, isActive());
    drawKey(ROW_GAME_INFO, FRAME_TERMS, &LobbyOption::doButtonTermsOfUse, isActive());
    drawKey(ROW_GAME_INFO, FRAME_PRIVACY, &LobbyOption::doButtonPrivacyPolicy, isActive());
    // The account decides whether coupons can be entered at all; without that the key isn't drawn.
    if (account->couponEntry)
        drawKey(ROW_GAME_INFO, FRAME_COUPON, &LobbyOption::doButtonEnterCoupon, isActive());
    drawKey(ROW_GAME_INFO, FRAME_COMMUNITY, &LobbyOption::doButtonOfficialCafe, isActive());
    drawKey(ROW_GAME_INFO, FRAME_LOG_OUT, &LobbyOption::doButtonLogOut, isActive());
}

void LobbyOption::doButtonSupport() {
    platform::openUrl(
        platform::Settings::Instance().getString("SUPPORT_PAGE", "https://harrowline2.example/support"));
}

void LobbyOption::doButtonShowTerms(eTermsPage page) {
    // Both pages use the one terms object; subState just records that it is open and which page it
    // shows.
    subState = page == TERMS_OF_USE ? INNER_TERMS : INNER_PRIVACY;
    terms.open(page);
}

void LobbyOption::doButtonOfficialCafe() { NaverCafe::Instance()->startHome(); }

void LobbyOption::doButtonLogOut() {
    // While there still is a connection: the next login would bring the former switches back.
    sendChangedSwitches();
    PopupManager::ask(TEXT_LOG_OUT, LobbyManager::actionOf(&LobbyOption::doActionLogOut));
}

void LobbyOption::doActionLogOut() {
    // Signs out of the service that was used to log in. Other login types have no session to end
    // here and only lose what is stored below.
    switch (account->loginType) {
        case LOGIN_PLAYGAMES: PGLogin::Instance()->disconnect(); break;
        case LOGIN_NAVER: NaverCafe::Instance()->logout(); break;
        case LOGIN_FACEBOOK: FacebookLogin::Instance()->doLogout(); break;
        default: break;
    }
    platform::Settings& settings = platform::Settings::Instance();
    settings.setInt("LOGIN_TYPE", LOGIN_NONE);
    settings.remove("Nick");  // or the next player would be asked to register it
    // The connection is cut last, after the stored login has been cleared.
    NetworkManager::Instance()->doActionDisconnect();
}

// ---- Coupons ----

void LobbyOption::doButtonEnterCoupon() {
    // The empty text and the new box have to be there before drawCoupon runs for the first time.
    setCoupon();
    couponPopup.openPopup();
    subState = INNER_COUPON;
}

void LobbyOption::setCoupon() {
    // A box from an earlier try has the same tag, so it must go before a new one is added.
    removeCouponBox();
    couponText.clear();

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    const Rect area = graphics->placedArea(mainAni, ROW_COUPON, FRAME_COUPON_PANEL, graphics->screenCentre);
    const Vec2 place =
        graphics->getObjPos(mainAni, ROW_COUPON, FRAME_COUPON_PANEL, OBJECT_CODE, &graphics->screenCentre);
    auto box = std::make_unique<platform::EditBox>(Size{area.width, area.height}, "MagentaSquare.png",
                                                   couponFontSize * graphics->aniScale);
    // Drawing counts y from the top: on a screen 1080 high, a place at 300 becomes 1080 - 300 =
    // 780 for the node.
    box->position = {place.x, graphics->screenHeight - place.y};  // nodes count from the bottom
    if (const KSAniObjInfo* const code = mainAni->objectAt(ROW_COUPON, FRAME_COUPON_PANEL, OBJECT_CODE))
        box->placeholder = code->formatText;
    box->maxLength = longestCoupon;
    box->email = box->sensitive = true;
    // The box calls back into this window, so it must not outlive it; release takes care of that.
    box->delegate = this;
    // Ownership passes to the layer, and box is empty after this line.
    graphics->layer->add(std::move(box), couponBoxOrder, couponBoxTag);
}

void LobbyOption::removeCouponBox() {
    // The layer may already be gone when the window is released.
    if (graphics->layer) graphics->layer->remove(graphics->layer->findByTag(couponBoxTag));
}

void LobbyOption::drawCoupon() {
    // It would take the touches that are meant for a message over it.
    if (platform::Node* const box = graphics->layer->findByTag(couponBoxTag))
        box->setVisible(!PopupManager::Instance()->isVisible());

    const KSDrawGuard guard(*graphics);
    couponPopup.startPopup();
    graphics->setObjStr(mainAni, ROW_COUPON, FRAME_COUPON_PANEL, OBJECT_CODE,
                        couponText.empty() ? " " : couponText);
    graphics->drawAniOneFrameCenter(mainAni, ROW_COUPON, FRAME_COUPON_PANEL, nullptr);
    drawKey(ROW_COUPON, FRAME_COUPON_CLOSE, &LobbyOption::doButtonHideCoupon, true);
    drawKey(ROW_COUPON, FRAME_COUPON_CONFIRM, &LobbyOption::doButtonGetCoupon, true);
    graphics->setBackButtonAction([this](int) { doButtonHideCoupon(); });
    // Reached when hiding has finished; until then the popup goes on being drawn.
    if (couponPopup.getPopupScale()) subState = INNER_NONE;
}

void LobbyOption::editBoxEditingDidBegin(platform::EditBox& box) {
    // Typing always starts from nothing, so the box and the copy that the popup shows are cleared
    // together.
    box.setText("");
    couponText.clear();
}

void LobbyOption::editBoxTextChanged(platform::EditBox& /*box*/, const std::string& text) {
    // The box itself lies behind everything, so the popup can show the typing only through this
    // copy.
    couponText = text;
}

void LobbyOption::editBoxReturn(platform::EditBox& box) { couponText = box.text(); }

void LobbyOption::doButtonGetCoupon() {
    NetworkManager* const network = NetworkManager::Instance();
    // Without text there is nothing to send, and while a request is under way a second press is
    // ignored.
    if (couponText.empty() || network->isWaiting()) return;

    // Nothing can be typed while the reply is awaited. If the request fails, doCouponRewardError
    // makes a new, empty box.
    removeCouponBox();
    network->SendCouponRecvRewardRequest(couponText);
    network->setPostAction(LobbyManager::actionOf(&LobbyOption::doNetGetCouponOk),
                           LobbyManager::actionOf(&LobbyOption::doCouponRewardError));
}

void LobbyOption::doCouponRewardError() {
    // The player may have closed the popup in the meantime, and a new box would then stay behind
    // with no popup to it.
    if (subState == INNER_COUPON) setCoupon();
}

void LobbyOption::doNetGetCouponOk() {
    removeCouponBox();
    // From the next draw on, drawInnerPopup shows the rewards in place of the coupon popup, until
    // rewardCloseAction resets the state.
    subState = INNER_REWARDS;
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setRewardCanvas();
    lobby->rewardCloseAction = LobbyManager::actionOf(&LobbyOption::doCouponRewardOk);
}

void LobbyOption::doCouponRewardOk() { subState = INNER_NONE; }

void LobbyOption::doButtonHideCoupon() {
    // The box goes at once, while the popup is still hiding; drawCoupon resets subState at the end
    // of that.
    removeCouponBox();
    couponPopup.hidePopup(0, true);
}
