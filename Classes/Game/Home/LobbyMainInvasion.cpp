/*
 * Runs the zombie invasion of the base from the draw of chance to the fade back. rollInvasion
 * decides whether one is due; drawEventZombieInvasion then acts on popupIndex in each frame, going
 * from start through running and reported to done. Taps hit the zombies, and when all are dead the
 * result is reported to the server once. Whatever the answer, finishInvasion frees the art and
 * hands over to the fade; only a paid one shows the jewels.
 */
#include <algorithm>
#include <utility>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// Now and then zombies have overrun the base when the player comes home. He taps them down
// for a few jewels.

namespace {

enum InvasionArt { ROW_TOUCH = 0, ROW_OVERLAY = 15 };  // of "loby_z"

constexpr int entriesForOne = 100;
constexpr int hoursBetween = 2;
constexpr int fewestZombies = 3;
constexpr int mostZombies = 7;
constexpr float secondsBetweenZombies = 0.2f;
constexpr int jewelsWon = 20;

constexpr float handRise = 50;      // x aniScale
constexpr float wideScreen = 1.8f;  // width to height
constexpr float wideOverlaySize = 1.1f;

}  // namespace

// The day's invasions are spread over its hours. None meets a player whom a guide quest only
// leads through here.
void LobbyMain::rollInvasion() {
    if (LobbyManager::Instance()->guideQuestMove != LobbyManager::noMove) return;

    const int left = account->get(ACCOUNT_INVASIONS_LEFT);
    const int over = account->get(ACCOUNT_INVASIONS_MAX) - left;
    int hour = 0;
    app::FTSeperateHour(app::FTGetNow(), hour);
    // Each invasion already over needs two more hours of the day: after 3 of them the hour must be
    // at least 7, and in hour 0 there is none. Even then only one entry in 100 brings one.
    invasionDue = left > 0 && over * hoursBetween < hour && randomBelow(entriesForOne) == 0;
}

void LobbyMain::drawEventZombieInvasion() {
    switch (popupIndex) {
        case INVASION_START: return startInvasion();
        case INVASION_RUNNING: return drawInvasion();
        case INVASION_REPORTED: return awaitReply();
        case INVASION_DONE: return finishInvasion();
        default: return;
    }
}

void LobbyMain::startInvasion() {
    // Adding 1 makes the upper bound reachable: 3 plus 0 to 4 gives 3 to 7 zombies.
    const int count = fewestZombies + randomBelow(mostZombies - fewestZombies + 1);
    invasionAni = graphics->loadAniData("loby_z", graphics->aniScale, true, false, true);
    popupIndex = INVASION_RUNNING;
    zombies.clear();
    // Draws lanes until enough different ones are found, so ZombieInvasion::lanes must not be less
    // than mostZombies or the loop would not end. The delay comes from the number already there:
    // 0, 0.2, 0.4 seconds and so on.
    while (std::ssize(zombies) < count) {
        const int lane = randomBelow(ZombieInvasion::lanes);
        if (std::ranges::find(zombies, lane, &ZombieInvasion::lane) == zombies.end())
            zombies.emplace_back(lane, static_cast<float>(zombies.size()) * secondsBetweenZombies);
    }
    KSSound::Instance()->playMusic("bg6.mp3", true);
    KSSound::Instance()->playEffect("70037.mp3");
    // Comes after the loop, because the target is a pointer to an element of zombies.
    chooseHandTarget();
}

// Outside the events tutorial, or with nobody left alive, there is no target and so no hand.
void LobbyMain::chooseHandTarget() {
    handTarget = nullptr;
    if (!DialogueManager::Instance()->isTutorialRunning(TUTORIAL_EVENTS)) return;

    std::vector<const ZombieInvasion*> left;
    for (const ZombieInvasion& zombie : zombies) {
        if (!zombie.isDead()) left.push_back(&zombie);
    }
    if (!left.empty()) handTarget = left[randomBelow(static_cast<int>(left.size()))];
}

void LobbyMain::drawInvasion() {
    for (ZombieInvasion& zombie : zombies) drawEventZombies(zombie);

    NetworkManager* const network = NetworkManager::Instance();
    // Waits for any other request to end before it sends its own. The change of popupIndex keeps
    // the next frame from sending the report again.
    if (std::ranges::all_of(zombies, &ZombieInvasion::isDead) && !network->isWaiting()) {
        popupIndex = INVASION_REPORTED;
        network->SendLobbyEventCompleteRequest();
        network->setPostAction(LobbyManager::actionOf(&LobbyMain::doNetEventZombieInvasionOk, true),
                               LobbyManager::actionOf(&LobbyMain::doNetEventZombieInvasionOk, false));
    }

    const KSDrawGuard guard(*graphics);
    // A 16:9 screen has a ratio of about 1.78 and keeps size 1; an 18:9 one has 2 and gets 1.1.
    graphics->setAniSize(graphics->screenWidth / graphics->screenHeight > wideScreen ? wideOverlaySize : 1);
    graphics->drawAniCenter(invasionAni, ROW_OVERLAY, &invasionTicker);
}

void LobbyMain::drawEventZombies(ZombieInvasion& zombie) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(camera.zoom);
    const Vec2 pos = zombie.place(invasionAni, camera.origin);
    // Read before draw, which may let the zombie die. The hand therefore moves on once, in the
    // frame of the death.
    const bool wasDead = zombie.isDead();
    zombie.draw(invasionAni, pos);
    if (zombie.isDead() && !wasDead) chooseHandTarget();
    // A killed zombie is still drawn until it is dead, but takes no more taps and gets no hand.
    if (zombie.isKilled()) return;

    if (&zombie == handTarget)
        DialogueManager::Instance()->drawPointingHand(pos - Vec2{0, handRise * graphics->aniScale});
    graphics->drawEmptyButton(invasionAni, ROW_TOUCH, 0, pos,
                              [this, &zombie, pos](int) { doButtonEventZombieTouch(zombie, pos); });
}

void LobbyMain::doButtonEventZombieTouch(ZombieInvasion& zombie, Vec2 pos) {
    // Asked again here, as the button was made when the zombie was drawn and it may have been
    // killed since.
    if (zombie.isKilled()) return;
    zombie.hit();
    addMoneyEffect(MoneyEffect::JEWEL, pos, 1);
}

// Where gold or jewels are short the shop is offered in place of a message, and nobody is called back.
void LobbyMain::awaitReply() {
    // With no request under way and no popup open, no answer can be expected any more, so the
    // invasion ends unpaid instead of staying in this state.
    if (!NetworkManager::Instance()->isWaiting() && !PopupManager::Instance()->isVisible())
        doNetEventZombieInvasionOk(false);
}

// A refused report ends the invasion too.
void LobbyMain::doNetEventZombieInvasionOk(bool paid) {
    invasionPaid = paid;
    popupIndex = INVASION_DONE;
}

void LobbyMain::finishInvasion() {
    releaseInvasion();
    subState = MAIN_FADE_IN;
    // drawFadeIn counts up from here, so it must be 0 when the fade begins.
    menuAlpha = 0;
    KSSound::Instance()->playMusic("bg3.mp3", true);
    if (invasionPaid) doShowHarvestInfo(ITEM_JEWEL, jewelsWon);
}

// Gives back what startInvasion loaded. The pointers to a zombie and to the art are cleared along
// with what they point to, so that nothing later draws from them.
void LobbyMain::releaseInvasion() {
    invasionDue = false;
    handTarget = nullptr;
    zombies.clear();
    invasionTicker.reset(-1);
    graphics->freeAniData(std::exchange(invasionAni, nullptr), false);
}
