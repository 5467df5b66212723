/*
 * Draws the bar at the top of the lobby and answers its buttons. The work is split in two:
 * drawLobbyHeader paints the frames with the account's current values, and drawLobbyHeaderButton
 * lays touch areas without a picture over the same frames. Touches end in doButtonHeader, unless
 * the caller gives the back button an action of its own.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

// The top bar's row in "common_mainmenu". The frames of its buttons lie in their order.
enum TopBarArt {
    ROW_BAR = 2,
    FRAME_BACKGROUND = 0,
    FRAME_BACK = 1,
    FRAME_BACK_WITH_TITLE = 2,
    FRAME_STAMINA = 3,
    FRAME_GOLD = 4,
    FRAME_JEWEL = 5,
    // Keeps its place in the row, since drawLobbyHeaderButton finds the frames by counting on from
    // FRAME_STAMINA.
    FRAME_UNUSED = 6,
    FRAME_OPTIONS = 7,
    FRAME_COUNTDOWN = 8,
    FRAME_MATERIAL2 = 9,
    FRAME_MATERIAL1 = 10,
    FRAME_BATTLE_COIN = 11,
    OBJECT_COUNTDOWN = 1,
    OBJECT_TEXT = 2,  // the title or the number
};

std::string valueText(eAccountStat value) {
    return KSUtil::addComma(std::to_string(UserDataManager::Instance()->get(value)));
}

}  // namespace

void LobbyManager::drawLobbyHeader(bool showTitle, std::string_view title) {
    // All frames but the back button are placed from the right edge, so they stay there on screens
    // of any width.
    const Vec2 right{graphics->screenWidth, 0};
    graphics->drawAniOneFrame(mainMenuAni, right, ROW_BAR, FRAME_BACKGROUND, nullptr);

    const int back = showTitle ? FRAME_BACK_WITH_TITLE : FRAME_BACK;
    // An empty text would show the art's own one.
    if (showTitle) graphics->setObjStr(mainMenuAni, ROW_BAR, back, OBJECT_TEXT, title.empty() ? " " : title);
    graphics->drawAniOneFrame(mainMenuAni, 0, 0, ROW_BAR, back, &titleTicker);

    // The text is set first, as it belongs to the frame drawn next.
    const auto draw = [&](int frame, int object, std::string_view text, KSTicker* ticker) {
        graphics->setObjStr(mainMenuAni, ROW_BAR, frame, object, text);
        graphics->drawAniOneFrame(mainMenuAni, right, ROW_BAR, frame, ticker);
    };
    // Heroes fight for coins of their own. What lies over their lobby, as the shop, deals in gold.
    const bool showsCoins = state == LOBBY_HERO_BATTLE;
    // The index of an entry also picks its ticker in headerTickers, so that array needs a place
    // for each entry.
    const struct {
        int frame;
        std::string text;
    } buttons[] = {
        {FRAME_STAMINA, valueText(ACCOUNT_STAMINA) + "/" + valueText(ACCOUNT_MAX_STAMINA)},
        {showsCoins ? FRAME_BATTLE_COIN : FRAME_GOLD,
         valueText(showsCoins ? ACCOUNT_BATTLE_COIN : ACCOUNT_GOLD)},
        {FRAME_JEWEL, valueText(ACCOUNT_JEWEL)},
        {FRAME_UNUSED, ""},
        {FRAME_OPTIONS, ""},
    };
    for (size_t i = 0; i < std::size(buttons); ++i)
        draw(buttons[i].frame, OBJECT_TEXT, buttons[i].text, &headerTickers[i]);

    // These two are only shown. They have no ticker here and get no touch area below.
    draw(FRAME_MATERIAL2, OBJECT_TEXT, valueText(ACCOUNT_MATERIAL2), nullptr);
    draw(FRAME_MATERIAL1, OBJECT_TEXT, valueText(ACCOUNT_MATERIAL1), nullptr);
    const int seconds = UserDataManager::Instance()->checkStaminaTime();
    // The countdown is left out when there is nothing to wait for.
    if (seconds > 0)
        draw(FRAME_COUNTDOWN, OBJECT_COUNTDOWN, KSUtil::TimeToString(seconds, false, true), nullptr);
}

void LobbyManager::drawLobbyHeaderButton(bool active, bool showBack, ButtonAction backAction) {
    // Without an action of the caller the button returns to the screen before.
    if (!backAction) backAction = [this](int) { doButtonHeader(HEADER_BACK); };
    graphics->drawEmptyButton(mainMenuAni, ROW_BAR, showBack ? FRAME_BACK_WITH_TITLE : FRAME_BACK, {0, 0},
                              backAction, active);
    // The touch area above is laid in any case, but the device's back button is bound only when
    // showBack is set and no tutorial runs.
    if (showBack && !graphics->tutorialMode) graphics->setBackButtonAction(backAction, active);

    for (int button = HEADER_STAMINA; button <= HEADER_OPTIONS; ++button) {
        // The HEADER_ values must run in the order of the frames: HEADER_STAMINA + 2 gives frame 3
        // + 2 = 5, the jewels.
        const int frame = FRAME_STAMINA + button - HEADER_STAMINA;
        graphics->drawEmptyButton(
            mainMenuAni, ROW_BAR, frame, {graphics->screenWidth, 0},
            [this, button](int) { doButtonHeader(button); }, active);
    }
}

// A button without a case, such as the unused one, does nothing. Back also does nothing, not even
// a sound, while there is no current screen.
void LobbyManager::doButtonHeader(int button) {
    switch (button) {
        case HEADER_BACK:
            if (!currentScreen) return;
            setState(currentScreen->returnState, false);
            KSSound::Instance()->playEffect("97.mp3");
            return;
        case HEADER_STAMINA: return doShowChargeStamina();
        case HEADER_GOLD: return doShowChargeCoin();
        case HEADER_JEWEL:
            if (checkShopsOpen()) doShowJewelShop();
            return;
        case HEADER_OPTIONS: return doShowOption(0);
    }
}
