// The victory and the defeat of the bosses, the dungeons, camp battles and Warigari.

#include <string>

#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Hud/Results/ModeEnding.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/KSMath.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

namespace {

// The values matter outside this file: the defeat of the infinity mode enters at 2 and gets to 3
// by adding one.
enum EndStep {
    END_BEGINS = 0,
    END_SLOWS = 1,
    END_AWAITS_REPLY = 2,
    END_CONFIRMED = 3,
    END_LOADS = 4,
    END_APPEARS = 5,
    END_AWAITS_TAP = 6,
    END_REWARDS = 7,
    END_LEAVES = 8,
};

// In the row of a screen's numbers.
enum NumbersArt { OBJECT_REWARD_ICON = 0, OBJECT_REWARD_AMOUNT = 5, OBJECT_DAMAGE_NAME = 8 };

constexpr int textDamage = 25;

}  // namespace

// ---- Up to the server's reply ----

// True once the screen's art is due.
bool InGameUI::procModeEnd(const ModeEnding& ending) {
    // Runs in every frame, also after the art has loaded, so units keep being told to fall while
    // the result is shown.
    strikePoses(ending);
    if (ending.dim != ModeEnding::NO_DIM) drawFade();

    const auto dimAt = [&](ModeEnding::Dim moment) {
        if (wonFlag && ending.dim == moment) setFade(FADE_DIM, 0.7f, 2);  // a defeat comes with its own
    };
    switch (subState) {
        case END_BEGINS:
            subState = END_SLOWS;
            if (ending.slowSeconds > 0) startSlowEnding(ending.slowSeconds);
            dimAt(ModeEnding::DIM_AT_ONCE);
            return false;
        case END_SLOWS:
            if (Direction::runsOut(stateTimer)) reportModeEnd(ending);
            return false;
        // This step is reached through the reply's handler. Real time resumes here for endings
        // that stay slow until the reply, and the timer is set anew for the pause before the art
        // is loaded.
        case END_CONFIRMED:
            subState = END_LOADS;
            stateTimer = ending.pauseSeconds;
            resumeRealTime();
            Direction::hideBars();
            dimAt(ModeEnding::DIM_AFTER_REPLY);
            return false;
        // The timer is asked only in END_LOADS. The caller must leave that step as soon as it gets
        // true, or the art would be set up again in the next frame.
        default: return subState == END_LOADS && Direction::runsOut(stateTimer);
    }
}

void InGameUI::strikePoses(const ModeEnding& ending) {
    const auto cheer = [](const auto& side) {
        for (Player* const unit : side) {
            if (!unit->removed) holdMotion(*unit, MOTION_VICTORY);
        }
    };
    const auto fall = [](const auto& side) {
        for (Player* const unit : side) {
            if (!unit->isDying()) unit->setMotion(MOTION_DIE);  // some kinds would start their fall anew
        }
    };

    PlayerManager& units = Battle::units();
    if (ending.poses == ModeEnding::ENEMIES_FALL) {
        fall(units.enemies());
        cheer(units.heroes());
    } else if (ending.poses == ModeEnding::OWN_SIDE_FALLS) {
        cheer(units.enemies());
        // Limited to the first step, unlike the two cases above, which repeat their poses in every
        // frame.
        fall(units.heroes());
    } else if (ending.poses == ModeEnding::OWN_SIDE_CHEERS && subState == END_BEGINS) {
        cheer(units.heroes());
    }
}

// The request comes last: one for a battle that the server has closed is done at once.
void InGameUI::reportModeEnd(const ModeEnding& ending) {
    Battle::manager().stars = 3;
    // With slowUntilReply the slow motion goes on through the wait and ends in END_CONFIRMED.
    if (!ending.slowUntilReply) resumeRealTime();
    subState = END_AWAITS_REPLY;
    // An ending without a report acts as if the reply had come. The step is already set, since the
    // handler goes on from it.
    if (!ending.report) return doNetGameWonOK();

    // The pointer to the refusal's method is copied into the callback, which therefore doesn't
    // depend on ending when the reply comes in a later frame.
    NetworkManager::Instance()->setPostAction([this] { doNetGameWonOK(); },
                                              [this, refused = ending.refused] { (this->*refused)(); });
    // Victory and defeat share one report, told apart by the flag.
    ending.report(wonFlag);
}

// ---- Numbers ----

// What counts up is the share of each: a float would round a boss's damage.
void InGameUI::drawModeNumbers(const ModeEnding& ending, Vec2 place) {
    if (ending.row == ModeEnding::noRow) return;
    const auto write = [&](int object, const std::string& text) {
        graphics->setObjStr(resultTitleAni, ending.row, 0, object, text);
    };

    // countUp0 runs from 0 to 1 and scales every number, so all of them arrive together. At a
    // share of 0.5 a damage of 3,000,000,000 shows 1,500,000,000, and larger values still fit the
    // 64 bits.
    countUp0 = KSMath::Constant(countUp0, 0, 1, graphics->frameTime);
    for (const ModeEnding::Number& number : ending.numbers) {
        // An entry without a value is skipped, so an ending need not fill all its numbers.
        if (!number.value) continue;
        const auto shown = static_cast<int64_t>(static_cast<double>(number.value()) * countUp0.first);
        write(number.object, number.grouped ? KSUtil::shortNumber(shown) : std::to_string(shown));
    }
    if (ending.namesDamage) write(OBJECT_DAMAGE_NAME, graphics->getStrData(textDamage) + " : ");

    const auto& rewards = lobby().rewardQueue;
    const SubChapterReward* const reward =
        ending.showsFirstReward && !rewards.empty() ? rewards.front().get() : nullptr;
    // Texts go into the art before the frame is drawn, while the icon follows the frame so as to
    // lie on top of it.
    if (reward) write(OBJECT_REWARD_AMOUNT, KSUtil::shortNumber(reward->amount));
    graphics->drawAniOneFrame(resultTitleAni, place, ending.row, 0, nullptr);
    if (!reward) return;
    lobby().drawItemIcon(graphics->getObjPos(resultTitleAni, ending.row, 0, OBJECT_REWARD_ICON, &place),
                         reward->code, 1, true);
}

// ---- The victory ----

void InGameUI::drawGameModeWon(const ModeEnding& ending) {
    // Returns before the switch, so loading the art has a frame to itself and the display starts
    // in the next one.
    if (procModeEnd(ending)) {
        subState = END_APPEARS;
        return setUpVictory();
    }
    switch (subState) {
        case END_APPEARS:
            subState = END_AWAITS_TAP;
            startVictoryDisplay();
            [[fallthrough]];
        case END_AWAITS_TAP:
            if (drawModeVictory(ending)) closeModeVictory(ending);
            return;
        case END_REWARDS: return lobby().drawRewadCanvas();
        case END_LEAVES:
            // Drawn once more, so that the screen doesn't vanish in the frame that leaves the
            // battle.
            drawModeVictory(ending);
            // The guild's boss is dead, and its screen gone with it.
            return battleType == BATTLE_GUILD_BOSS ? leaveBattle(LOBBY_GUILD_MAIN) : leaveForModeScreen();
    }
}

bool InGameUI::drawModeVictory(const ModeEnding& ending) {
    drawVictoryBackground();
    const KSDrawGuard guard(*graphics);
    const Vec2 place = procStarBounce();
    drawVictoryBanner(place);
    drawModeNumbers(ending, place);
    drawStars(place);
    return drawTapToContinue(place);
}

void InGameUI::closeModeVictory(const ModeEnding& ending) {
    // Without rewards to open the screen leaves in the next frame.
    if (!ending.opensRewards || lobby().rewardQueue.empty()) {
        subState = END_LEAVES;
        return;
    }
    subState = END_REWARDS;
    lobby().setRewardCanvas();
    // Closing the rewards leads to the camp battle's screen, whatever the mode. An ending that
    // sets opensRewards therefore has to be one that belongs there.
    lobby().rewardCloseAction = [this] { doCampBattleResultFinish(); };
}

// ---- The defeat ----

void InGameUI::drawGameModeLose(const ModeEnding& ending) {
    if (procModeEnd(ending)) {
        subState = END_APPEARS;
        return setUpDefeat();
    }
    // An ending without a row of numbers gets the short layout, and drawModeNumbers then draws
    // nothing.
    const DefeatLayout layout = ending.row == ModeEnding::noRow ? DEFEAT_SHORT : DEFEAT_FULL;
    if (subState == END_APPEARS) {
        // The answer is kept until the numbers are drawn, so they count up while the title is
        // still coming in. Touches from that time are discarded before the screen waits for a tap.
        const bool titleIsIn = drawDefeatTitle(layout);
        drawModeNumbers(ending, graphics->screenCentre);
        if (!titleIsIn) return;
        subState = END_AWAITS_TAP;
        graphics->resetTouchInfo();
    } else if (subState == END_AWAITS_TAP) {
        drawDefeat(layout);
        drawModeNumbers(ending, graphics->screenCentre);
        if (drawDefeatTap()) leaveForModeScreen();
    }
}
