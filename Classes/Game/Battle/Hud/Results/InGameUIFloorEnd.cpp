// The end of a floor of the infinity mode. After a victory the player sees what waits on the next
// one, and may take it on with the same units as they are.

#include <cstdint>
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Hud/HeroUiRows.h"
#include "Classes/Game/Battle/Hud/Results/ModeEnding.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/FloorIcons.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

using Battle::scaled;

namespace {

// From there on a defeat takes the steps of the other modes.
enum DefeatStep { LOST_BEGINS = 0, LOST_SLOWS = 1, LOST_AWAITS_REPLY = 2 };

// FRAME_ values pick a frame of UI_ROW_NEXT_FLOOR, OBJECT_ values an object within FRAME_PANEL.
// The monsters take objects 4 to 8 in a row, directly before the floor number at 9, so a sixth
// monster would be drawn in the number's place.
enum PanelArt {
    FRAME_PANEL = 0,
    OBJECT_MONSTERS = 4,  // five
    OBJECT_FLOOR = 9,
    FRAME_REWARDS = 3,
};
// Each reward uses three successive objects of FRAME_REWARDS, so the amount of the second reward
// is object 3 + 2 = 5.
enum RewardObject { REWARD_ICON = 0, REWARD_PLATE = 1, REWARD_AMOUNT = 2, REWARD_OBJECTS = 3 };

constexpr int firstKeyFrame = 7;  // among the keys of the pause, in the order of the choices

// A reference into the account's data: what is written through it, such as the raised levelIndex,
// outlasts this screen.
InfinityBattleInfo& record() { return UserDataManager::Instance()->infinity; }

// A hero's clone has his id.
bool isOfDeck(const Player& unit) { return !unit.isSummoned() && record().deck.findRecord(unit.id()); }

// What was summoned or won over doesn't come along to the next floor.
void dropFollowers() {
    for (Player* const unit : Battle::units().heroes()) {
        // Units that are dying already are passed over, so that their fall isn't started a second
        // time.
        if (isOfDeck(*unit) || unit->isDying()) continue;
        unit->canChangeMotion = true;
        unit->setMotion(MOTION_DIE);
    }
}

}  // namespace

// ---- The report ----

int InGameUI::enemyLifePercent() {
    // Summed in 64 bits because the sum is multiplied by 100 below: 30,000,000 life left gives
    // 3,000,000,000, more than an int holds.
    int64_t left = 0;
    for (const Player* const enemy : Battle::units().enemies()) {
        if (!enemy->isDying()) left += enemy->get(PLAYER_HP);
    }
    // The percentage is cut, not rounded: 999 of 1000 gives 99, and 5 of 1000 gives 0 although a
    // monster still lives. Without a recorded total the answer is 0, which avoids a division by
    // zero.
    return record().enemyHp > 0 ? static_cast<int>(left * 100 / record().enemyHp) : 0;
}

// The request writes the monsters' life into the record, which a refusal has to undo.
void InGameUI::reportFloor(bool won, int enemyLife, std::function<void()> accepted,
                           std::function<void()> refused) {
    NetworkManager& network = *NetworkManager::Instance();
    // The capture copies hpShare at this point, ahead of the send below, so it holds the value
    // from before the request. It is put back before refused() runs, as that may leave the battle.
    network.setPostAction(std::move(accepted), [before = record().hpShare, refused = std::move(refused)] {
        record().hpShare = before;
        refused();
    });
    network.SendSubwayEndRequest(record().levelIndex, won, enemyLife);
}

// Adds one to whatever step is current, so it may only be called while waiting for the reply. A
// defeat goes from 2 to 3, which procModeEnd treats as END_CONFIRMED.
void InGameUI::doNetGameInfinityBattleLoseOk() { ++subState; }

// ---- The victory, in the steps of a stage's ----

void InGameUI::drawGameInfinityBattleWon() {
    for (Player* const unit : Battle::units().heroes()) holdMotion(*unit, MOTION_VICTORY);
    for (Player* const enemy : Battle::units().enemies()) holdMotion(*enemy, MOTION_DIE);

    if (subState == WON_AWAITS_REPLY) return;
    if (subState == WON_REWARDS) return lobby().drawRewadCanvas();
    drawFade();
    procFloorWon();
}

// Runs one step per frame. Most cases set the next step before they do their work, so work that
// moves the step on itself isn't overwritten afterwards.
void InGameUI::procFloorWon() {
    switch (subState) {
        case WON_BEGINS:
            // The tutorial takes a branch of its own: it slows down and then goes to the lobby,
            // without a report and without climbing.
            subState = graphics->tutorialMode ? WON_TUTORIAL_SLOWS : WON_SLOWS;
            startSlowEnding();
            return dropFollowers();
        case WON_SLOWS:
            if (!Direction::runsOut(stateTimer)) return;
            // Has to be set before the request, since the reply's callback counts up from this
            // step.
            subState = WON_AWAITS_REPLY;
            setFade(FADE_DIM, 0.7f, 2);
            Battle::map().setZoom(1, 1.3f, 3, MapManager::noReturn);
            // The index sent is still that of the floor just won, because climbFloor raises it
            // only after the confirmation. No life is left to report, hence 0. A refusal leaves
            // for the mode's screen with the floor unraised.
            return reportFloor(
                true, 0, [this] { doNetGameInfinityBattleLoseOk(); }, [this] { leaveForModeScreen(); });
        case WON_CONFIRMED: subState = WON_LOADS; return climbFloor();
        case WON_LOADS: subState = WON_APPEARS; return setUpVictory();
        case WON_APPEARS:
            subState = WON_SHOWS;
            drawVictoryBackground();
            drawVictoryBanner(graphics->screenCentre);
            drawStageNumbers(graphics->screenCentre);
            return startVictoryDisplay();
        case WON_SHOWS: return doShowRewardPopup();
        case WON_ACCOUNT_RISES: subState = WON_CHOICES; return;  // a floor gives no experience
        case WON_CHOICES: drawInfinityNextStageInfo(); return drawFloorKeys(true);
        // The frame in which the choice is carried out still shows the panel, with its keys drawn
        // inactive.
        case WON_CHOSEN:
            drawFloorKeys(false);
            drawInfinityNextStageInfo();
            return leaveWonFloor();

        case WON_TUTORIAL_SLOWS:
            if (Direction::runsOut(stateTimer)) subState = WON_TUTORIAL_ENDS;
            return;
        case WON_TUTORIAL_ENDS: return leaveBattle(LOBBY_HOME);
    }
}

// The highest floor is fought again and again.
void InGameUI::climbFloor() {
    // With 30 floors index 28 becomes 29, and 29 stays as it is. From here on levelIndex and
    // currentLevel() mean the next floor, which the panel relies on.
    if (record().levelIndex + 1 < std::ssize(record().levels)) ++record().levelIndex;
    // Ends the slow motion begun in WON_BEGINS, which has lasted through the wait for the reply.
    resumeRealTime();
    if (!UserDataManager::Instance()->getTutorialFinish(TUTORIAL_INFINITY_BATTLE))
        DialogueManager::Instance()->init(TUTORIAL_INFINITY_BATTLE, true);
}

// ---- To leave or to go on ----

void InGameUI::drawFloorKeys(bool active) {
    for (const FloorChoice choice : {FLOOR_LEAVE, FLOOR_GO_ON}) {
        const float x = choice == FLOOR_LEAVE ? scaled(200) : graphics->screenWidth - scaled(200);
        // The frame follows from the value of the choice: a choice of value 1 has frame 7 + 1 = 8.
        // The same frame is passed twice, so the key has no separate pressed picture.
        const int frame = firstKeyFrame + static_cast<int>(choice);
        graphics->drawButton(
            gameUiAni, UI_ROW_PAUSE_KEYS, frame, frame, {x, graphics->screenCentre.y + scaled(100)},
            [this, choice](int) { doButtonInfinityBattleNext(choice); }, active);
    }
}

void InGameUI::doButtonInfinityBattleNext(int choice) {
    // Leaving needs no request, so the choice takes effect at once. Going on waits for the server
    // to start the next floor.
    if (choice != FLOOR_GO_ON) return doNetInfinityBattleNextOk(choice);

    NetworkManager& network = *NetworkManager::Instance();
    network.SendSubwayStartRequest(record().levelIndex, true);
    network.setPostAction([this] { doNetInfinityBattleNextOk(FLOOR_GO_ON); });
}

// Keeps the choice for leaveWonFloor, which reads it one step later. It must be called during
// WON_CHOICES, as it reaches WON_CHOSEN by adding one.
void InGameUI::doNetInfinityBattleNextOk(int choice) {
    selection = choice;
    ++subState;
}

void InGameUI::leaveWonFloor() {
    if (selection != FLOOR_GO_ON) return leaveForModeScreen();

    // The battle isn't left here, so the victory's art is given back by hand. The exchange clears
    // the members, and no pointer to freed art remains for the next floor.
    graphics->freeAniData(std::exchange(resultAni, nullptr), false);
    graphics->freeAniData(std::exchange(resultTitleAni, nullptr), false);
    Battle::manager().setState(BATTLE_INFINITY_NEXT);
}

// ---- The next floor's panel ----

void InGameUI::drawInfinityNextStageInfo() {
    const Vec2 centre = graphics->screenCentre;
    // The index counts from zero and has been raised already: after a victory at index 4 it is 5,
    // and the panel says 6. The text must be set before the frame is drawn.
    graphics->setObjStr(gameUiAni, UI_ROW_NEXT_FLOOR, FRAME_PANEL, OBJECT_FLOOR,
                        std::to_string(record().levelIndex + 1));
    drawFrame(centre, UI_ROW_NEXT_FLOOR, FRAME_PANEL);

    if (const auto* const floor = record().currentLevel()) {
        int object = OBJECT_MONSTERS;
        for (const EnemyGroup::Entry& monster : floor->monsters.entries)
            drawFloorMonster(objectPlace(centre, UI_ROW_NEXT_FLOOR, FRAME_PANEL, object++), monster.id,
                             0.65f);
        drawFloorRewards();
        // The index of the buff is also its place on the panel, so an entry of BUFF_NONE leaves a
        // gap and the others don't move up.
        for (int place = 0; place < std::ssize(floor->buffs); ++place) {
            const BuffInfo& penalty = floor->buffs[place];
            if (penalty.get(BUFF_STAT_TYPE) != BUFF_NONE) drawPenalty(penalty, place, centre);
        }
    }
    drawSurvivors();
}

// Dereferences currentLevel() without a test, so the caller has to make sure that there is a
// floor, as drawInfinityNextStageInfo does.
void InGameUI::drawFloorRewards() {
    const Vec2 centre = graphics->screenCentre;
    int first = 0;
    for (const Reward& reward : record().currentLevel()->rewards) {
        drawFloorReward(objectPlace(centre, UI_ROW_NEXT_FLOOR, FRAME_REWARDS, first + REWARD_ICON),
                        reward.code);
        drawObject(centre, UI_ROW_NEXT_FLOOR, FRAME_REWARDS, first + REWARD_PLATE);
        graphics->drawAniOneObjStr(gameUiAni, centre, UI_ROW_NEXT_FLOOR, FRAME_REWARDS, first + REWARD_AMOUNT,
                                   "x" + KSUtil::shortNumber(reward.amount), nullptr);
        first += REWARD_OBJECTS;
    }
}

// The whole deck, with those in grey who have fallen.
void InGameUI::drawSurvivors() {
    for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot) {
        // The row is centred on slot 2.5: slot 2 stands 40 to the left of the middle and slot 3
        // stands 40 to the right, before scaling.
        const Vec2 place = graphics->screenCentre + Vec2{scaled((slot - 2.5f) * 80), scaled(200)};
        PlayerInfo* const member = record().deck.getSlot(slot);
        // Null for an empty slot as well as for a fallen hero. Only the latter turns grey, which
        // is why the shader also asks for member.
        const Player* const unit = member ? findLivingUnit(member->get(PLAYER_ID)) : nullptr;

        // Made anew for each slot, so that the grey of a fallen hero doesn't carry over to the
        // next one.
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(0.8f);
        if (member && !unit) graphics->setAniShader(AniShader::Gray);
        drawModeFrame(place, HERO_UI_MEMBER, MEMBER_SLOT);
        lobby().drawPlayerIcon(place, member, 0.95f, true, false, false);
        if (!unit) continue;
        drawModeBar(place, HERO_UI_MEMBER, MEMBER_SLOT, MEMBER_SLOT_BAR,
                    Battle::share(unit->get(PLAYER_HP), unit->get(PLAYER_MAXHP)));
    }
}

// ---- The defeat ----

// What the units do to the monsters while the battle slows down no longer counts.
void InGameUI::drawGameInfinityBattleLose() {
    static constexpr ModeEnding titleAlone{.battleType = BATTLE_INFINITY};
    switch (subState) {
        case LOST_BEGINS:
            subState = LOST_SLOWS;
            // Taken before the slow motion starts and kept for the report, which goes out only
            // when that has run out.
            enemyLifeAtDefeat = enemyLifePercent();
            return startSlowEnding();
        case LOST_SLOWS: {
            if (!Direction::runsOut(stateTimer)) return;
            subState = LOST_AWAITS_REPLY;
            const auto goOn = [this] { doNetGameInfinityBattleLoseOk(); };
            // Both outcomes go on to the defeat screen. A refusal differs only in that reportFloor
            // restores hpShare first.
            return reportFloor(false, enemyLifeAtDefeat, goOn, goOn);
        }
        // Gets the steps from 2 up, which have the same numbers as those of procModeEnd. Its first
        // two steps, which would send a report of their own, are never reached from here.
        default: return drawGameModeLose(titleAlone);
    }
}
