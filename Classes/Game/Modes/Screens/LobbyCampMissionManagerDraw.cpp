/*
 * Draws the camp missions' screen afresh on each call of paint(): the tabs and the list or the
 * chosen mission on one side, the candidates on the other, and the outcome of a mission over both.
 * Buttons are made while their art is drawn, so resetButton() has to run before the first of them,
 * and their actions hand over to the do... methods. Texts are written into frames that the rows
 * share, so each write() must come before the draw that shows it. subState decides whether the
 * buttons are active and which outcome is played.
 */
#include <algorithm>
#include <cstdint>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyHeroSelect.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

using Art = ModeLobby::Art;

// "mode".
constexpr Art candidatePanel{0, 0};
constexpr Art candidateHead{5, 6};
constexpr Art idleCandidate{9, 0};
constexpr Art busyCandidate{9, 3};
constexpr Art endMark{26, 0};
enum ModeRow { ROW_SUCCESS = 37, ROW_FAILURE = 38, ROW_MISSIONS = 64, ROW_FINISHED = 67 };
constexpr Art missionPanel{ROW_MISSIONS, 0};
constexpr Art emptySlot{ROW_MISSIONS, 1};
constexpr Art missionRow{ROW_MISSIONS, 2};
constexpr Art detail{ROW_MISSIONS, 3};
constexpr Art startKey{ROW_MISSIONS, 4};
constexpr Art completeKey{ROW_MISSIONS, 5};
constexpr Art underWaySign{ROW_MISSIONS, 6};
constexpr Art unfilledSign{ROW_MISSIONS, 7};
constexpr Art detailCaptions{ROW_MISSIONS, 12};
constexpr int firstTabFrame = 8;  // two each: plain, and current

// The slots are every second object from the first.
enum RowObject { ROW_POWER = 2, ROW_TIME = 3, ROW_NAME = 5, ROW_REWARD = 7, ROW_AMOUNT = 8, ROW_SLOTS = 10 };
enum DetailObject {
    DETAIL_SLOTS = 1,
    DETAIL_NAME = 7,
    DETAIL_DESCRIPTION = 8,
    DETAIL_TIME = 9,
    DETAIL_PERCENT = 11,
    DETAIL_POWER = 13,
    DETAIL_REWARD = 28,
    DETAIL_AMOUNT = 29,
};
enum Object { OBJECT_SLOT_KIND = 1, OBJECT_CANDIDATE_ICON = 1 };

enum MenuArt { ROW_BACKDROP = 6, FRAME_BACKDROP = 1, ROW_GLOW = 8 };  // "common_mainmenu"
enum RaidArt { ROW_WINDOW = 0 };

enum GeneralText { TEXT_HERO = 105, TEXT_UNIT = 120, TEXT_TITLE = 634, TEXT_POWER = 635 };
enum Tutorial { TUTORIAL_PICKS_HERO = 10, TUTORIAL_STARTS = 15 };
constexpr int tutorialHero = 1001;
constexpr int firstGlowTicker = 5;  // one for each slot

// The three factors for members and rewards in a list row and in the detail are set apart because
// the same icons are drawn at both places.
constexpr float rowMemberSize = 0.85f;  // x that of the slot's object
constexpr float detailMemberSize = 0.8f;
constexpr float rowRewardSize = 0.72f;
constexpr float detailRewardSize = 1.2f;
constexpr float candidateSize = 1.05f;
constexpr float badgeSize = 0.5f;

// Lengths of the layout, x aniScale.
constexpr float panelWidth = 900;
constexpr float candidateShift = -300;  // its art is that of the leader's choice, which lies on the right
constexpr float missionShift = 130;
constexpr Vec2 detailShift{0, 30};
constexpr Vec2 badgeShift{30, -30};
constexpr Vec2 rowBadgeInset{-12, 16};  // the list's window would cut it on the corner
// A fixed side for the touch area of a reward in the list. iconSide instead is the side at size 1
// and is multiplied by the size drawn.
constexpr float rewardSide = 75;
constexpr float iconSide = 104;
constexpr float missionSpacing = 10;
constexpr float missionMargin = 150;

void drawBadge(Vec2 pos, float size) {
    KSGraphics& graphics = *KSGraphics::Instance();
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(size);
    graphics.drawAniOneFrame(graphics.badgeAni, pos, COMMON_ROW_BADGE, 0, nullptr);
}

// How much of the power that it asks for its members have, in its colour.
std::string percentText(const CampMissionInfo& mission) {
    // The sum is 64 bits wide, so the multiplication by 100 is as well. Empty slots add nothing,
    // and a mission that asks for no power gives 0 instead of a division by zero. The division
    // rounds down: 5999 of 6000 gives 99 and stays red, and 6000 gives 100 and turns green.
    int64_t power = 0;
    for (const CampMissionInfo::Slot& slot : mission.slots)
        power += slot.member ? slot.member->getPower() : 0;
    const int64_t percent = mission.power > 0 ? power * 100 / mission.power : 0;
    return (percent < 100 ? "<cFF0000>" : "<c00FF00>") + std::to_string(percent) + "%</c>";
}

}  // namespace

void LobbyCampMissionManager::paint() {
    // A new login has replaced the records.
    if (subState == IDLE && !selectedMission && !shownMissions.empty()) setMode(MODE_LIST);

    // While an outcome shows or a request is waiting, everything is still drawn, but with this
    // flag false for its buttons.
    const bool active = subState == IDLE && !NetworkManager::Instance()->isWaiting();
    graphics->resetButton();
    graphics->drawAniOneFrameCenter(menuAni, ROW_BACKDROP, FRAME_BACKDROP, nullptr);
    drawTabs(active);
    lobby().drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    if (mode == MODE_LIST) {
        RowList::draw(scroll, missionWindow(), active,
                      [&](int row, Vec2 pos) { drawOneCampMissionInfo(row, pos, active); });
    } else if (selectedMission) {
        // Without a selected mission this side shows just the panel that drawTabs() has drawn.
        SetRightCampMissionInfo(*selectedMission, missionAnchor() + scaled(detailShift), active);
    }
    drawCandidates(active);
    lobby().drawLobbyHeader(true, graphics->getStrData(TEXT_TITLE));
    // The fade is drawn before the outcome, so that the outcome's animation and popups lie on top
    // of it.
    drawFade();
    drawOutcome();
}

// Moves the outcome on by at most one step in each call. hasPlayed() draws the animation and
// passes on the result of drawAni(); until that is true, subState stays as it is and the same
// animation goes on in the next call. A success then leads to the reward popup, whose closing
// calls doButtonRewardRecvOk(), and a failure leads straight back to the list.
void LobbyCampMissionManager::drawOutcome() {
    const auto hasPlayed = [this](int row) {
        return drawAni(mainAni, graphics->screenCentre, row, &tickers[outcomeTicker]);
    };
    switch (subState) {
        case SUCCEEDED:
            if (!hasPlayed(ROW_SUCCESS)) return;
            // This branch runs once for each success, since subState changes here. The canvas is
            // therefore set up once, and the popup is first drawn in the next call of paint().
            subState = REWARD_POPUP;
            lobby().setRewardCanvas();
            lobby().rewardCloseAction =
                LobbyManager::actionOf(&LobbyCampMissionManager::doButtonRewardRecvOk);
            return;
        case FAILED:
            if (!hasPlayed(ROW_FAILURE)) return;
            subState = IDLE;
            return setMode(MODE_LIST);
        case REWARD_POPUP: return lobby().drawRewadCanvas();
        case LEVEL_UP_POPUP: return lobby().drawAccountLevelup(false);
        case CONTENTS_POPUP: return lobby().drawAccountOpenContents(false);
        default: return;
    }
}

// The tutorial takes a button by its index, which is the distance from the first button made since
// resetButton(). drawTabs() stores that first one, so it must have run before this is called. With
// either pointer null, tutorialButton keeps its value.
void LobbyCampMissionManager::pointInTutorial(int tutorial, const KSBUTTON* button) {
    if (button && firstButton && DialogueManager::Instance()->isTutorialRunning(tutorial))
        graphics->tutorialButton = static_cast<int>(button - firstButton);
}

// ---- The layout ----

Vec2 LobbyCampMissionManager::missionAnchor() const {
    return graphics->anchors[1] + scaled({missionShift, 0});
}

Vec2 LobbyCampMissionManager::candidateAnchor() const {
    // The panel's left edge: half of 900 and the shift of 300 put it 750 scaled units to the left
    // of the screen's centre.
    return graphics->screenCentre + scaled({candidateShift - panelWidth / 2, 0});
}

Rect LobbyCampMissionManager::missionWindow() const {
    return graphics->placedArea(raidAni, ROW_WINDOW, 0, missionAnchor());
}

void LobbyCampMissionManager::layOutMissions() {
    // The distance from one row to the next, the gap included. The number of rows is fixed here
    // too, so a change of shownMissions needs a new layout.
    const float pitch = areaOf(missionRow, {}).height + scaled(missionSpacing);
    graphics->setScroll(scroll, {.height = missionWindow().height}, static_cast<int>(shownMissions.size()),
                        pitch, 0, missionMargin);
}

// The list has as many rows as there are marquees. drawCandidate() relies on this when it takes
// marquees[row] without a check.
void LobbyCampMissionManager::layOutCandidates() {
    setRows(candidateScroll, areaOf(candidatePanel, {}).height, areaOf(idleCandidate, {}).height,
            static_cast<int>(marquees.size()));
}

// Unless half of its row shows.
void LobbyCampMissionManager::scrollToCandidate(int row) {
    SCROLL& list = candidateScroll;
    const int middle = graphics->getScrollMenuPos(list, row);
    if (middle >= 0 && middle <= list.visibleLength) return;
    // Targets are negative, and range caps them so that the list does not run past its end. With
    // rows of 100 and a range of 450, row 3 gives -300 and row 6 gives -450 rather than -600.
    list.target = static_cast<float>(-std::min(row * list.itemSize, list.range));
    graphics->resetScrollVelocity();
}

// The scale that the art gives to an object, so that an icon drawn in its place can follow it. An
// object that does not exist counts as 1.
float LobbyCampMissionManager::sizeOf(Art art, int object) const {
    const KSAniObjInfo* const info = mainAni->objectAt(art.row, art.frame, object);
    return info ? info->base.scaleX : 1;
}

void LobbyCampMissionManager::drawRowBadge(Art row, Vec2 pos) {
    const Rect area = areaOf(row, pos);
    drawBadge(Vec2{area.x + area.width, area.y} + scaled(rowBadgeInset), 1);
}

// ---- The missions ----

void LobbyCampMissionManager::drawTabs(bool active) {
    draw(missionPanel, missionAnchor());
    for (const int each : {TAB_AVAILABLE, TAB_UNDER_WAY}) {
        // A tab of value 1 has frame 10 when plain and frame 11 when current.
        const int plain = firstTabFrame + 2 * each;
        const bool badge =
            each == TAB_AVAILABLE ? account->badges.campMissionReady : account->badges.campMissionDone;
        const KSBUTTON* const button = graphics->drawButton(
            mainAni, ROW_MISSIONS, each == tab ? plain + 1 : plain, plain + 1, missionAnchor(),
            [this, each](int) { doButtonTap(each); }, active, nullptr, badge);
        // The available tab is the first button made in paint(), and pointInTutorial() counts from
        // it. A button drawn ahead of the tabs would shift that count.
        if (each == TAB_AVAILABLE) firstButton = button;
    }
}

void LobbyCampMissionManager::drawOneCampMissionInfo(int row, Vec2 pos, bool active) {
    CampMissionInfo* const mission = missionAt(row);
    if (!mission) return;
    // Comes before all that reads the state, so that the time, the slots and the finished sign
    // below agree with each other.
    checkFinished(*mission);

    write(missionRow, ROW_NAME,
          mission->name + "   " + std::to_string(mission->progress) + "/" +
              std::to_string(mission->chainLength));
    write(missionRow, ROW_POWER, graphics->getStrData(TEXT_POWER) + " : " + std::to_string(mission->power));
    write(missionRow, ROW_TIME, timeText(*mission));
    write(missionRow, ROW_AMOUNT, rewardText(*mission));
    // This draws the row with the texts just written. The frame is shared, so the next row
    // overwrites them.
    graphics->drawButton(
        mainAni, missionRow.row, missionRow.frame, missionRow.frame, pos,
        [this, row](int) { doButtonList(row); }, active, &scroll);
    drawReward(*mission, placeOf(missionRow, ROW_REWARD, pos), rowRewardSize, active, &scroll);
    if (mission->canStart) drawRowBadge(missionRow, pos);

    // Advances by two for each slot: the first three slots are objects 10, 12 and 14.
    int object = ROW_SLOTS;
    for (const CampMissionInfo::Slot& slot : slotsOf(*mission)) {
        const Vec2 place = placeOf(missionRow, object, pos);
        drawSlot(slot, place, rowMemberSize * sizeOf(missionRow, object));
        // Only a mission that has not been started can take members, so the others show no badge
        // even where a slot is fillable.
        if (mission->state == CAMP_MISSION_IDLE && slot.fillable)
            drawBadge(place + scaled(badgeShift), badgeSize);
        object += 2;
    }
    // The ticker belongs to the mission, so each finished row plays its sign at its own pace.
    if (mission->state == CAMP_MISSION_DONE) drawAni(mainAni, pos, ROW_FINISHED, &mission->ticker);
}

void LobbyCampMissionManager::SetRightCampMissionInfo(CampMissionInfo& mission, Vec2 pos, bool active) {
    checkFinished(mission);
    write(detail, DETAIL_NAME, mission.name);
    write(detail, DETAIL_DESCRIPTION, mission.description);
    write(detail, DETAIL_TIME, timeText(mission));
    write(detail, DETAIL_POWER, std::to_string(mission.power));
    write(detail, DETAIL_PERCENT, percentText(mission));
    write(detail, DETAIL_AMOUNT, rewardText(mission));
    draw(detail, pos);
    drawReward(mission, placeOf(detail, DETAIL_REWARD, pos), detailRewardSize, active, nullptr);
    draw(detailCaptions, pos);

    for (int slot = 0; slot < std::ssize(slotsOf(mission)); ++slot) {
        // Slots 0, 1 and 2 are objects 1, 3 and 5. A fourth would fall on object 7, which holds
        // the name.
        const int object = DETAIL_SLOTS + 2 * slot;
        const Vec2 place = placeOf(detail, object, pos);
        const float size = detailMemberSize * sizeOf(detail, object);
        // The touch area follows the size of the icon. An object of scale 1 gives 0.8 x 104 = 83.2
        // scaled units, laid half to each side of the place.
        const float side = scaled(iconSide * size);
        drawSlot(mission.slots[slot], place, size);
        graphics->drawEmptyButton(
            place.x - side / 2, place.y - side / 2, side, side,
            [this, slot](int) { doButtonHeroAutoAdd(slot); }, active && takesMembers());
    }
    drawMissionKey(mission, pos, active);
}

// Draws exactly one of four things. The state is asked first, so whether the slots are filled
// matters only to a mission that is neither running nor done.
void LobbyCampMissionManager::drawMissionKey(const CampMissionInfo& mission, Vec2 pos, bool active) {
    if (mission.state == CAMP_MISSION_RUNNING) return draw(underWaySign, pos);
    if (mission.state == CAMP_MISSION_DONE)
        return drawKey(completeKey, pos, active, [this](int) { doMissionComplete(); });
    if (!isFilled(mission)) return draw(unfilledSign, pos);

    // Looks the selected mission up when pressed instead of keeping the reference, because the
    // records can be replaced after the drawing.
    const auto start = [this](int) {
        if (selectedMission) doMissionStart(*selectedMission);
    };
    // The button is made in any case, as an argument. Only its use as the tutorial's target
    // depends on the tutorial.
    pointInTutorial(TUTORIAL_STARTS, graphics->drawButton(mainAni, startKey.row, startKey.frame,
                                                          startKey.frame, pos, start, active));
}

void LobbyCampMissionManager::drawSlot(const CampMissionInfo::Slot& slot, Vec2 pos, float size) {
    const KSDrawGuard guard(*graphics);
    // A member goes before the requirement, so a slot that asks for a certain id shows it in grey
    // only until someone fills it.
    if (slot.member) return lobby().drawPlayerIcon(pos, slot.member, size, true, false, false);
    if (slot.requiredId != 0) {
        graphics->setAniShader(AniShader::Gray);
        return lobby().drawItemIcon(pos, slot.requiredId, size, true);
    }
    graphics->setAniSize(size);
    write(emptySlot, OBJECT_SLOT_KIND, graphics->getStrData(slot.type == KIND_HERO ? TEXT_HERO : TEXT_UNIT));
    draw(emptySlot, pos);
}

// Shows the first reward alone. A list marks a row of the mission list and gives the touch area
// its fixed side of 75; without one the side is 104 x size, so 124.8 in the detail. The button
// keeps a copy of the code and needs no mission when pressed.
void LobbyCampMissionManager::drawReward(const CampMissionInfo& mission, Vec2 pos, float size, bool active,
                                         SCROLL* list) {
    if (mission.rewards.empty()) return;
    const int code = mission.rewards.front().code;
    const float side = scaled(list ? rewardSide : iconSide * size);
    lobby().drawItemIcon(pos, code, size, true);
    graphics->drawEmptyButton(
        pos.x - side / 2, pos.y - side / 2, side, side,
        [code](int) { lobby().doButtonShowSmallItemInfo(code); }, active, list);
}

std::string LobbyCampMissionManager::rewardText(const CampMissionInfo& mission) {
    return mission.rewards.empty() ? "" : "x" + amountText(mission.rewards.front().amount);
}

std::string LobbyCampMissionManager::timeText(const CampMissionInfo& mission) const {
    if (mission.state == CAMP_MISSION_DONE) return graphics->getStrData(textFinished);
    // An idle mission shows its full length, and a running one what is left, held at 0 once it is
    // overdue. 90 minutes become 5400 seconds and "01:30:00". Hours are not wrapped into days, so
    // 1500 minutes show as "25:00:00".
    const int seconds = mission.state == CAMP_MISSION_IDLE
                            ? mission.minutes * 60
                            : static_cast<int>(std::max<int64_t>(mission.getRemaineTime(), 0));
    return formatText("%02d:%02d:%02d", {seconds / 3600, seconds / 60 % 60, seconds % 60});
}

// ---- The candidates ----

void LobbyCampMissionManager::drawCandidates(bool active) {
    // Repeated in each drawing while this tutorial runs, and before the list is drawn, so that the
    // hero's row is brought back if it has been scrolled away.
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_PICKS_HERO)) {
        for (int row = 0; const PlayerInfo* const record = account->getPlayerInList(row); ++row) {
            if (record->get(PLAYER_ID) == tutorialHero) scrollToCandidate(row);
        }
    }
    draw(candidatePanel, candidateAnchor());
    draw(candidateHead, candidateAnchor());
    RowList::draw(
        candidateScroll, areaOf(candidatePanel, candidateAnchor()), active,
        [&](int row, Vec2 pos) { drawCandidate(row, pos, active); }, RowList::SECOND_LIST);
}

void LobbyCampMissionManager::drawCandidate(int row, Vec2 pos, bool active) {
    PlayerInfo* const record = account->getPlayerInList(row);
    if (!record) return;
    {
        // The block ends the guard before the badge, the end mark and the glow, which are not
        // meant to take the grey of a busy candidate.
        const KSDrawGuard guard(*graphics);
        if (record->onCampMission) graphics->setAniShader(AniShader::Gray);
        const Art art = record->onCampMission ? busyCandidate : idleCandidate;
        const KSBUTTON* const button = graphics->drawButton(
            mainAni, art.row, art.frame, art.frame, pos,
            [this, row](int) { doHeroAddButtonList(row, anySlot); }, active, &candidateScroll);
        if (record->get(PLAYER_ID) == tutorialHero) pointInTutorial(TUTORIAL_PICKS_HERO, button);
        lobby().drawPlayerIcon(placeOf(art, OBJECT_CANDIDATE_ICON, pos), record, candidateSize, false, false,
                               false);
        LobbyHeroSelect::drawRecordTexts(*record, pos, marquees[row]);
    }
    // canAdd may hold fewer entries than the list has rows; a row beyond its end gets no badge.
    if (row < std::ssize(canAdd) && canAdd[row]) drawRowBadge(idleCandidate, pos);
    if (row == candidateScroll.itemCount - 1) draw(endMark, pos);
    // The slot's index, taken from its address, picks the ticker: the third slot uses 5 + 2 = 7.
    // This needs slotOf() to point into the selected mission's slots, and to be null when none is
    // selected.
    if (const CampMissionInfo::Slot* const slot = slotOf(record))
        drawAni(menuAni, pos, ROW_GLOW, &tickers[firstGlowTicker + (slot - selectedMission->slots.data())]);
}
