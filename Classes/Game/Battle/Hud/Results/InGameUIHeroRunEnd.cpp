// The end of a run of hero battles. With a won wave it is a victory, however it has come about.

#include <string>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Hud/Results/HeroBattleSteps.h"
#include "engine/KSSound.h"
#include "net/NetworkManager.h"

namespace {

enum NumbersArt { ROW_NUMBERS = 33, OBJECT_RUN_VALUE = 1, OBJECT_COINS = 5 };  // of "gamewon"
enum KeyArt { ROW_KEY = 0, FRAME_KEY = 1, FRAME_KEY_PRESSED = 2 };             // of "result_heromode"

constexpr float lingerSeconds = 3;

HeroBattleInfo& record() { return UserDataManager::Instance()->heroBattle; }

}  // namespace

// ---- Requests. With wonFlag a wave was won, and the run may go on ----

void InGameUI::doNetSendHeroBattleEnd() {
    NetworkManager& network = *NetworkManager::Instance();
    network.SendMuhanWarBattleEndRequest(record().battleValue, !wonFlag);
    network.setPostAction([this] { doNetHeroBattleEndOk(); }, [this] { doNetSendHeroBattleEnd(); });
}

void InGameUI::doNetSendHeroBattleStop() {
    NetworkManager& network = *NetworkManager::Instance();
    network.SendMuhanWarBattleStopRequest();
    network.setPostAction([this] { doNetHeroBattleStopOk(); }, [this] { doNetSendHeroBattleStop(); });
}

// The step after a wave has the number of the one that loads the result.
void InGameUI::doNetHeroBattleEndOk() { subState = wonFlag ? int{WAVE_CONFIRMED} : int{RUN_LINGERS}; }

void InGameUI::doNetHeroBattleStopOk() { doNetHeroBattleEndOk(); }

// ---- The screen ----

void InGameUI::drawGameHeroModeWon() {
    drawFade();
    // Nobody comes in any more, nor walks on when his skill has ended.
    Battle::manager().procHeroBattle();
    for (Player* const hero : Battle::units().heroes()) Direction::stop(*hero);

    if (!wonFlag && (subState == RUN_ENDS || subState == RUN_LINGERS)) {
        for (Player* const enemy : Battle::units().enemies()) {
            if (!enemy->removed) holdMotion(*enemy, MOTION_VICTORY);
        }
    }

    switch (subState) {
        case RUN_ENDS:
            stateTimer = lingerSeconds;
            subState = RUN_AWAITS_REPLY;
            return doNetSendHeroBattleEnd();
        case RUN_LINGERS:
            if (Direction::runsOut(stateTimer)) subState = RUN_LOADS;
            return;
        case RUN_LOADS: return record().run.streak > 0 ? setUpRunResult() : setUpRunDefeat();
        case RUN_APPEARS:
            subState = RUN_SHOWS;
            startVictoryDisplay();
            [[fallthrough]];
        case RUN_SHOWS: return drawRunResult();
        case RUN_DEFEAT_APPEARS:
            if (!drawDefeatTitle(DEFEAT_SHORT)) return;
            subState = RUN_DEFEAT_SHOWS;
            graphics->resetTouchInfo();
            return;
        case RUN_DEFEAT_SHOWS:
            drawDefeat(DEFEAT_SHORT);
            if (drawDefeatTap()) leaveForModeScreen();
            return;
    }
}

void InGameUI::setUpRunDefeat() {
    subState = RUN_DEFEAT_APPEARS;
    setFade(FADE_DIM, 0.7f, 2);
    setUpDefeat();
    Direction::hideBars();
    KSSound::Instance()->playEffect("missionFailed.mp3");
}

void InGameUI::setUpRunResult() {
    subState = RUN_APPEARS;
    setFade(FADE_DIM, 0.7f, 2);  // the popup between two waves has brightened the field again
    Battle::manager().stars = 3;
    setUpVictory();
}

void InGameUI::drawRunResult() {
    drawVictoryBackground();
    const KSDrawGuard guard(*graphics);
    const Vec2 place = procStarBounce();
    drawVictoryBanner(place);

    const auto write = [this](NumbersArt object, CountUp& shown, int value) {
        graphics->setObjStr(resultTitleAni, ROW_NUMBERS, 0, object,
                            std::to_string(countUp(shown, static_cast<float>(value))));
    };
    write(OBJECT_RUN_VALUE, countUp0, record().run.runValue);
    write(OBJECT_COINS, countUp1, record().run.coins);
    graphics->drawAniOneFrame(resultTitleAni, place, ROW_NUMBERS, 0, nullptr);
    drawStars(place);
    graphics->drawButton(resultAni, ROW_KEY, FRAME_KEY, FRAME_KEY_PRESSED, place,
                         [this](int) { doButtonHeroBattleStop(); });

    graphics->setAniSize(1);
    drawDeckPlayer(true, false);
}
