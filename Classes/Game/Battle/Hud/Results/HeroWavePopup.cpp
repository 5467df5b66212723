/*
 * Draws the popup after a won wave for one frame and acts on the player's choice or on the end of
 * the countdown. The HUD's subState picks the page: the team page turns to the cards by itself,
 * while the other two hand over to the HUD. Buttons are drawn first and the hit on "stop" or "go
 * on" is read last. The pages share one countdown, kept by the lobby, and whatever holds the popup
 * stops both the clock and those two choices.
 */
#include "Classes/Game/Battle/Hud/Results/HeroWavePopup.h"

#include <algorithm>
#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Hud/HeroUiRows.h"
#include "Classes/Game/Battle/Hud/Results/HeroBattleSteps.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// Of "result_heromode".
enum PopupRow {
    ROW_STOP = 2,
    ROW_GO_ON = 3,
    ROW_COINS = 4,
    ROW_HEADLINE = 6,
    ROW_STREAK = 10,
    ROW_PAGES = 12,
    ROW_CARDS = 13,
    ROW_CARDS_BACK = 14,
    ROW_OPPONENT_SIGN = 15,
};
enum PageFrame { FRAME_TEAM = 0, FRAME_OPPONENT = 1, FRAME_COUNTDOWN = 2 };
// Objects are counted within their own row, so one number can serve twice, as 3 does for the
// streak and the coins.
enum PopupObject {
    OBJECT_STREAK = 3,
    OBJECT_COINS = 3,
    OBJECT_GO_ON_VALUE = 8,
    OBJECT_CARD_ADDS = 2,
    OBJECT_CARD_LEVEL = 5,
    OBJECT_OPPONENT_NAME = 4,
    OBJECT_OPPONENT_LEVEL = 5,
    OBJECT_OPPONENT_GRADE = 6,
};
enum PopupTicker { TICKER_HEADLINE = 2, TICKER_STREAK = 3, TICKER_CARDS_BACK = 5, TICKER_OPPONENT_SIGN = 6 };
enum DigitsRow { DIGITS_OF_STREAK = 21, DIGITS_OF_COINS = 22 };  // of "ui_ani"
enum Text { TEXT_INCREASE = 40, TEXT_NOW = 733, TEXT_COUNTDOWN = 821 };

constexpr int longestStreak = 10;
constexpr float headlineRise = 220;

HeroBattleInfo& record() { return UserDataManager::Instance()->heroBattle; }

// A streak of 9 may go on, one of 10 may not: then the key is missing and the team page has no
// clock, which leaves only "stop".
bool mayGoOn() { return record().run.streak < longestStreak; }

}  // namespace

void HeroWavePopup::paint() {
    graphics.resetButton();
    const KSDrawGuard guard(graphics);
    // One scale serves as opacity and size, so the popup fades as it shrinks.
    graphics.setAlphaF(hud.popupScale);
    graphics.setAniSize(hud.popupScale);

    const bool isIn = drawHeadline();
    switch (hud.subState) {
        case WAVE_SHOWS_TEAM: drawTeamPage(isIn); break;
        case WAVE_SHOWS_CARDS: drawCardPage(); break;
        default: drawOpponentPage();
    }
    drawCoins();
    takeChoice();
}

Vec2 HeroWavePopup::placeOf(int row, int frame, int object) const {
    return graphics.getObjPos(ani, row, frame, object, &graphics.screenCentre);
}

// The streak's number moves with an object of the timeline.
bool HeroWavePopup::drawHeadline() {
    const Vec2 place = graphics.screenCentre - Vec2{0, ani ? headlineRise * ani->scale : 0};
    KSTicker& ticker = hud.tickers[TICKER_STREAK];
    const bool titleIsIn = hud.drawAni(ani, place, ROW_HEADLINE, &hud.tickers[TICKER_HEADLINE]);
    const bool streakIsIn = hud.drawAni(ani, place, ROW_STREAK, &ticker);

    // The row has just been drawn, so its ticker tells the frame to look in. The object's offset,
    // size and opacity are all multiplied by the popup's scale: an x of 40 at scale 0.5 lies 20
    // from the place. Without the art or the object no number is drawn.
    if (const KSAniObjInfo* const number =
            ani ? ani->objectAt(ROW_STREAK, ticker.main.frame, OBJECT_STREAK) : nullptr) {
        const AniObjectValues& look = number->live;
        const Vec2 middle = place + Vec2{look.x, look.y} * hud.popupScale;
        const KSDrawGuard guard(graphics);
        graphics.setAniSize(look.scaleX * hud.popupScale);
        graphics.setAlphaF(look.alpha * hud.popupScale);
        graphics.drawNumber(middle.x, middle.y, record().run.streak, ALIGN_CENTER,
                            Battle::findOrLoad("ui_ani"), DIGITS_OF_STREAK, -1, -1);
    }
    // Both results were taken beforehand, because calling drawAni within this test would skip the
    // streak as long as the title is still coming in.
    return titleIsIn && streakIsIn;
}

// ---- Pages ----

void HeroWavePopup::drawTeamPage(bool withChoices) {
    graphics.drawAniOneFrameCenter(ani, ROW_PAGES, FRAME_TEAM, nullptr);
    if (withChoices) drawChoices(FRAME_TEAM);
    for (int index = 0; index < HeroBattleInfo::teamSize; ++index) {
        const Player* hero = hud.heroPanel[index].hero;
        // A dying hero is treated like an empty place: no icon data and an empty life bar.
        if (hero && hero->isDying()) hero = nullptr;
        const float life = hero ? Battle::share(hero->get(PLAYER_HP), hero->get(PLAYER_MAXHP)) : 0;
        lobby().drawPlayerIcon(drawSlot(FRAME_TEAM, index, life), hero, 1, true);
    }
    // The order matters: at the longest streak drawCountdown() isn't even called, so the clock is
    // neither shown nor run down and the page waits for "stop".
    if (mayGoOn() && drawCountdown()) turnToCards();
}

void HeroWavePopup::drawCardPage() {
    hud.drawAni(ani, graphics.screenCentre, ROW_CARDS_BACK, &hud.tickers[TICKER_CARDS_BACK]);
    const int count = static_cast<int>(record().cards.size());
    for (int index = 0; index < count; ++index) {
        const HeroBattleInfo::BuffCard& card = record().cards[index];
        graphics.setObjStr(
            ani, ROW_CARDS, index, OBJECT_CARD_ADDS,
            HeroBattleInfo::percentText(card.increment) + " " + graphics.getStrData(TEXT_INCREASE));
        graphics.setObjStr(ani, ROW_CARDS, index, OBJECT_CARD_LEVEL,
                           graphics.getStrData(TEXT_NOW) + " " + HeroBattleInfo::percentText(card.level));
        // Centres the row for whatever number of cards there is. With four, the steps are -1.5,
        // -0.5, 0.5 and 1.5, which gives -255, -85, 85 and 255 before scaling. Dividing by a float
        // keeps the halves.
        const Vec2 offset = {Battle::scaled((index - (count - 1) / 2.0f) * 170), Battle::scaled(160)};
        graphics.drawButton(ani, ROW_CARDS, index, index, graphics.screenCentre + offset,
                            [index](int) { Battle::hud().doButtonHeroModeSelectBuff(index); });
    }
    // When time runs out a random card is taken through the same call as a tap, so both ways go on
    // alike.
    if (drawCountdown()) hud.doButtonHeroModeSelectBuff(randomBelow(count));
}

void HeroWavePopup::drawOpponentPage() {
    const ClientUserInfo& opponent = record().opponent;
    graphics.setObjStr(ani, ROW_PAGES, FRAME_OPPONENT, OBJECT_OPPONENT_NAME, opponent.name);
    graphics.setObjStr(ani, ROW_PAGES, FRAME_OPPONENT, OBJECT_OPPONENT_LEVEL,
                       "LV." + std::to_string(opponent.level));
    graphics.drawAniOneFrameCenter(ani, ROW_PAGES, FRAME_OPPONENT, nullptr);
    lobby().drawGradeIcon(placeOf(ROW_PAGES, FRAME_OPPONENT, OBJECT_OPPONENT_GRADE), opponent.grade, 1.3f);
    drawChoices(FRAME_OPPONENT);

    for (int index = 0; index < HeroBattleInfo::teamSize; ++index) {
        // A missing member still gets his slot, with an empty bar, so the others keep their
        // places.
        PlayerInfo* const member = opponent.member(index);
        lobby().drawPlayerIcon(drawSlot(FRAME_OPPONENT, index, member ? 1 : 0), member, 1, true, false,
                               false);
    }
    hud.drawAni(ani, graphics.screenCentre, ROW_OPPONENT_SIGN, &hud.tickers[TICKER_OPPONENT_SIGN]);
    // Running out of time counts as "go on" and closes the popup with the same choice as the key.
    if (drawCountdown()) hud.hidePopup(GO_ON, false);
}

// They have no action and are told apart by their index: no button may come before them.
void HeroWavePopup::drawChoices(int goOnFrame) {
    graphics.drawButtonCenter(ani, ROW_STOP, 0, 0, false, true);
    if (!mayGoOn()) return;

    // The value is written into the frame that is drawn next, since each page has its own frame of
    // this key.
    graphics.setObjStr(ani, ROW_GO_ON, goOnFrame, OBJECT_GO_ON_VALUE,
                       std::to_string(record().run.continueValue));
    graphics.drawButtonCenter(ani, ROW_GO_ON, goOnFrame, goOnFrame, false, true);
}

// Draws the empty slot, then the bar clipped to the share of life, so 0.5 shows half of it. The
// clip has to be lifted before returning, or it would also cut the icon that the caller draws at
// this place.
Vec2 HeroWavePopup::drawSlot(int page, int index, float life) {
    const Vec2 place = placeOf(ROW_PAGES, page, index);
    graphics.drawAniOneFrame(hud.heroUiAni, place, HERO_UI_MEMBER, MEMBER_SLOT, nullptr);
    graphics.setGaugeClip(hud.heroUiAni, HERO_UI_MEMBER, MEMBER_SLOT, place, life);
    graphics.drawAniOneFrame(hud.heroUiAni, place, HERO_UI_MEMBER, MEMBER_SLOT_BAR, nullptr);
    graphics.reSetClip();
    return place;
}

void HeroWavePopup::drawCoins() {
    graphics.drawAniOneFrameCenter(ani, ROW_COINS, 0, nullptr);
    const Vec2 place = placeOf(ROW_COINS, 0, OBJECT_COINS);
    graphics.drawNumber(place.x, place.y, record().run.coins, ALIGN_RIGHT | ALIGN_VCENTER,
                        Battle::findOrLoad("ui_ani"), DIGITS_OF_COINS, -1, -1, -1, -1, -1);
}

// ---- Going on ----

// Else a slow reply to "stop" would let the next wave start in a run that the server has closed.
bool HeroWavePopup::isHeld() const {
    return !hud.popupShown || NetworkManager::Instance()->isWaiting() ||
           PopupManager::Instance()->isVisible();
}

// Runs the clock down by the frame's time and draws it even while held, when it merely stands
// still. The text shows whole seconds with a dot for each: 4.2 left gives 4 and four dots, and
// below one second there are none.
bool HeroWavePopup::drawCountdown() {
    float& left = lobby().autoRepeatCountdown;
    if (!isHeld()) left = std::max(left - graphics.frameTime, 0.0f);

    const int seconds = static_cast<int>(left);
    graphics.drawAniOneObjStrCenter(
        ani, ROW_PAGES, FRAME_COUNTDOWN, 0,
        formatText(graphics.getStrData(TEXT_COUNTDOWN), {seconds}) + std::string(seconds, '.'), nullptr);
    // The clamp above makes the exact test for zero valid. The clock stays at zero until it is
    // restarted, so without the second test a page would act again in each frame that awaits a
    // reply.
    return left == 0 && !isHeld();
}

void HeroWavePopup::takeChoice() {
    if (!graphics.getTouchMenuWork() || isHeld()) return;

    if (graphics.hitButton == STOP) {
        NetworkManager& network = *NetworkManager::Instance();
        network.SendMuhanWarBattleEndRequest(record().battleValue, true);
        // The HUD is fetched anew when the reply comes, as this object serves a single frame and
        // must not be captured.
        network.setPostAction([] { Battle::hud().doNetHeroModeEndOk(); });
    } else if (graphics.hitButton == GO_ON) {
        hud.subState == WAVE_SHOWS_TEAM ? turnToCards() : hud.hidePopup(GO_ON, false);
    }
}

// The clock has to be restarted with the page. After a timeout it stands at zero, and the card
// page would otherwise pick a card in its first frame.
void HeroWavePopup::turnToCards() {
    hud.subState = WAVE_SHOWS_CARDS;
    lobby().restartRepeatCountdown();
}
