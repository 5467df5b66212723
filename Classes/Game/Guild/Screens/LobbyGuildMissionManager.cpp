/*
 * Runs the screen on which guild members send units on shared missions, with the missions in a
 * list on the left and the player's units in a grid on the right. drawMain first calls
 * followMissions, which matches the screen with guild.missions, drops picks that no longer hold
 * and moves the shown power. Taps change selection and picks; a start goes from a question through
 * a request to doNetMissionStartOk, which marks the units as sent. selection is an index and picks
 * are unit codes, looked up anew on use because missions and units can change between frames.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildMissionManager.h"

#include <algorithm>
#include <tuple>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/KSMath.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_SEND_UNITS = 16, TEXT_TITLE = 865 };

// "guild"
enum MissionArt {
    FRAME_HALL = 0,  // of ROW_CREATION

    ROW_MISSIONS = 41,
    FRAME_UNIT_PANEL = 0,
    FRAME_MISSION_PANEL = 1,
    OBJECT_OPEN_MISSIONS = 8,

    // One mission.
    FRAME_BAR = 2,
    FRAME_TEXTS = 3,
    OBJECT_NAME = 0,
    OBJECT_NUMBER = 1,
    OBJECT_REWARD = 2,
    OBJECT_UNIT_COUNT = 3,
    OBJECT_FIRST_UNIT = 4,
    OBJECT_LAST_UNIT = 14,
    FRAME_GAUGE = 4,
    FRAME_START = 6,
    FRAME_NO_START = 8,
    FRAME_POWER = 9,
    FRAME_SELECTED = 10,
    FRAME_COMPLETED = 11,
};

// Of the unit panel: these move with its width, and those grow with it.
constexpr int movingObjects[] = {0, 1, 3, 4, 5, 6};
constexpr int growingObjects[] = {2, 7};

// "mode"
enum UnitArt {
    ROW_DECKS = 2,
    FRAME_UNIT_POWER = 33,
    OBJECT_UNIT_POWER = 1,
    ROW_OVERLAYS = 69,
    FRAME_UNIT_AREA = 40
};

// In units of the art.
constexpr float listGap = 5;
constexpr float gridRowHeight = 130;
constexpr float gridMargins = 30;
constexpr float cellWidth = 85;
constexpr float powerDrop = 10;  // clear of the level and the class

constexpr int unitsInRow = 5;
constexpr float gridUnitSize = 0.85f;
constexpr float placedUnitSize = 0.6f;
constexpr float powerSpeed = 2;  // whole ways a second

constexpr float dimBeneathRewards = 0.8f;
constexpr float dimSpeed = 2;
constexpr float undimSpeed = 5;

constexpr int allDecks = -1;
constexpr int guideQuestMission = 24;

// The guild coins that so much power earns.
int64_t rewardFor(const GuildMissionInfo& mission, int64_t power) {
    const int goal = mission.get(GUILD_MISSION_GOAL);
    // Multiplies before dividing, in 64 bits, and rounds down: with a goal of 1000 and a reward of
    // 100, a power of 255 earns 25500 / 1000 = 25. Without a goal above 0 there is nothing to
    // divide by, and the result is 0.
    return goal > 0 ? power * mission.get(GUILD_MISSION_REWARD) / goal : 0;
}

}  // namespace

LobbyGuildMissionManager::LobbyGuildMissionManager() : GuildTaskScreen(ROW_MISSIONS) {}

void LobbyGuildMissionManager::init() {
    const float listWidth = areaOf(FRAME_MISSION_PANEL).width;
    const float gridWidth = graphics->screenWidth - listWidth;
    // Each anchor is the middle of its part: on a screen 1000 wide with a list 400 wide they lie
    // at x 200 and 700, and the grid is 600 wide.
    missionAnchor = {listWidth / 2, graphics->screenCentre.y};
    unitAnchor = {listWidth + gridWidth / 2, graphics->screenCentre.y};
    // Has to come before setUnitGrid, which takes its scroll window from the stretched panel.
    stretchUnitPanel(gridWidth);

    setState(0);
    resetFade(FADE_UNDIM, 0);
    setMissionList();
    setUnitGrid();
}

void LobbyGuildMissionManager::setState(int newState) {
    state = newState;
    resetTicker();
    subState = IDLE;
}

// ---- The selection ----

GuildMissionInfo* LobbyGuildMissionManager::selectedMission() const {
    return selection >= 0 && selection < std::ssize(guild.missions) ? guild.missions[selection].get()
                                                                    : nullptr;
}

std::vector<PlayerInfo*> LobbyGuildMissionManager::recordsOf(const std::vector<int>& codes) const {
    std::vector<PlayerInfo*> records;
    for (const int code : codes) {
        // Codes without a unit in the account are skipped, so there can be fewer records than
        // codes.
        if (PlayerInfo* const unit = account->findUnit(code)) records.push_back(unit);
    }
    return records;
}

bool LobbyGuildMissionManager::isPicked(int unit) const {
    return std::ranges::find(picks, unit) != picks.end();
}

int LobbyGuildMissionManager::targetPower(const GuildMissionInfo& mission) const {
    int64_t power = mission.get(GUILD_MISSION_PROGRESS);
    for (const PlayerInfo* const unit : recordsOf(picks)) power += unit->getPower();
    // Capped at the goal: with a progress of 900, a goal of 1000 and picks of 80 and 70, the sum
    // of 1050 gives 1000.
    return static_cast<int>(std::min<int64_t>(power, mission.get(GUILD_MISSION_GOAL)));
}

void LobbyGuildMissionManager::movePower(const GuildMissionInfo& mission) {
    if (const int target = targetPower(mission); target != endPower) {
        // A new target starts from the figure shown at the moment, so picking another unit midway
        // causes no jump.
        startPower = shownPower;
        endPower = target;
        powerTime = 0;
    }
    std::tie(shownPower, powerTime) = KSMath::Constant(
        {shownPower, powerTime}, startPower, static_cast<float>(endPower), graphics->frameTime * powerSpeed);
}

// Progress never falls in one and the same mission.
bool LobbyGuildMissionManager::areMissionsRenewed() const {
    // The lists match only with the same length, the same numbers in the same order and no
    // progress below what was last seen. A mission that went from 500 to 600 is still the same
    // one; from 500 to 20 it counts as new, and the whole list is set up again.
    return !std::ranges::equal(listed, guild.missions, [](const ListedMission& seen, const auto& mission) {
        return seen.number == mission->get(GUILD_MISSION_NUMBER) &&
               seen.progress <= mission->get(GUILD_MISSION_PROGRESS);
    });
}

// Other members work on the missions, too.
void LobbyGuildMissionManager::followMissions() {
    // Comes first because setMissionList gives listed the length of guild.missions; without it the
    // index below could run past the end.
    if (areMissionsRenewed()) setMissionList();
    for (size_t i = 0; i < listed.size(); ++i)
        listed[i].progress = guild.missions[i]->get(GUILD_MISSION_PROGRESS);

    const GuildMissionInfo* const mission = selectedMission();
    if (!mission) return;
    // A pick goes when its unit has left the account or is already on a mission, and all of them
    // go once the mission is completed. movePower comes after this, since its target counts the
    // picks.
    std::erase_if(picks, [&](int code) {
        const PlayerInfo* const unit = account->findUnit(code);
        return mission->completed || !unit || unit->onGuildMission;
    });
    movePower(*mission);
}

void LobbyGuildMissionManager::doButtonSelectMissionBar(int index) {
    if (index == selection || index >= std::ssize(guild.missions)) return;

    selection = index;
    picks.clear();
    // Start, end and shown power all take the mission's progress, so a newly selected bar shows
    // its figure at once instead of counting from another mission's.
    endPower = guild.missions[index]->get(GUILD_MISSION_PROGRESS);
    shownPower = startPower = static_cast<float>(endPower);
}

void LobbyGuildMissionManager::doButtonSelectUnit(int unit) {
    const GuildMissionInfo* const mission = selectedMission();
    const PlayerInfo* const record = account->findUnit(unit);
    if (!mission || !record || record->onGuildMission || mission->isInSlot(record)) return;

    if (isPicked(unit)) {
        std::erase(picks, unit);
    } else if (targetPower(*mission) < mission->get(GUILD_MISSION_GOAL)) {
        // The goal is tested before the unit is added, so the last one may overshoot: at 990 of
        // 1000 a unit of 300 is still taken, after which targetPower is 1000 and no other is.
        // Units can be taken back even then.
        picks.push_back(unit);
    }
}

// ---- The start ----

void LobbyGuildMissionManager::doButtonMissionStart(int mission) {
    // mission is a mission's number and not its index, so it keeps its meaning if the list changes
    // while the question is open.
    if (picks.empty() || NetworkManager::Instance()->isRequestOut()) return;
    PopupManager::ask(
        formatText(graphics->getStrData(TEXT_SEND_UNITS), {static_cast<long long>(picks.size())}),
        LobbyManager::actionOf(&LobbyGuildMissionManager::doButtonMissionStartPopupOk, mission));
}

void LobbyGuildMissionManager::doButtonMissionStartPopupOk(int mission) {
    NetworkManager* const network = NetworkManager::Instance();
    // Time has passed while the question was open. This drops picks that have become unusable, or
    // all of them if the missions were renewed, so that the checks below see the present state.
    followMissions();
    if (picks.empty() || guild.id == 0 || !guild.findMission(mission) || network->isRequestOut()) return;

    std::vector<uint64_t> uids;
    for (const PlayerInfo* const unit : recordsOf(picks)) uids.push_back(unit->uid);
    network->SendGuildMissionStartRequest(mission, uids);
    network->setPostAction(
        LobbyManager::actionOf(&LobbyGuildMissionManager::doNetMissionStartOk, mission, picks));
}

// The mission's progress and the player's share in it come with a notice.
void LobbyGuildMissionManager::doNetMissionStartOk(int mission, std::vector<int> sent) {
    if (GuildMissionInfo* const started = guild.findMission(mission); started && guild.id != 0) {
        for (PlayerInfo* const unit : recordsOf(sent)) {
            if (!started->isInSlot(unit)) started->addUnit(unit);
            // From here on followMissions drops the unit from the picks, doButtonSelectUnit
            // refuses it and drawUnit shows it grey.
            unit->onGuildMission = true;
        }
        guild.saveMissionSlotData();
    }
    picks.clear();

    if (!lobby->rewardQueue.empty()) {
        setFade(FADE_DIM, dimBeneathRewards, dimSpeed);
        subState = REWARDS;
        lobby->setRewardCanvas();
        // Closing the rewards undims the screen and sets subState back to IDLE.
        lobby->rewardCloseAction = LobbyManager::actionOf(&LobbyGuildMissionManager::doButtonGetRewardOk);
    }
    account->doGuideQuestComplete(guideQuestMission);
}

void LobbyGuildMissionManager::doButtonGetRewardOk() {
    setFade(FADE_UNDIM, 0, undimSpeed);
    subState = IDLE;
}

// ---- Drawing ----

// It changes the art, which has the right width from then on.
void LobbyGuildMissionManager::stretchUnitPanel(float width) {
    const float artWidth = areaOf(FRAME_UNIT_PANEL).width;
    if (artWidth <= 0) return;

    // With art 400 wide and a width of 600 the factor is 1.5, so an object at x 100 moves to 150.
    // The frame's area is stretched along with the objects, because the grid's scroll window is
    // taken from it.
    const float factor = width / artWidth;
    for (const int index : movingObjects) {
        if (KSAniObjInfo* const object = mainAni->objectAt(row, FRAME_UNIT_PANEL, index))
            object->base.x *= factor;
    }
    for (const int index : growingObjects) {
        if (KSAniObjInfo* const object = mainAni->objectAt(row, FRAME_UNIT_PANEL, index))
            object->base.scaleX *= factor;
    }
    _HitRectF& area = mainAni->subs[row].frames[FRAME_UNIT_PANEL].areas[0].rect;
    area.x *= factor;
    area.width *= factor;
}

void LobbyGuildMissionManager::setMissionList() {
    listed.clear();
    for (const auto& mission : guild.missions)
        listed.push_back({mission->get(GUILD_MISSION_NUMBER), mission->get(GUILD_MISSION_PROGRESS)});
    graphics->setScroll(scroll, areaOf(FRAME_MISSION_PANEL, missionAnchor), static_cast<int>(listed.size()),
                        areaOf(FRAME_BAR).height, listGap);

    picks.clear();
    // Without this, doButtonSelectMissionBar(0) would return at once if mission 0 was selected
    // before, and keep the old power figures. With no missions the selection stays at -1.
    selection = -1;
    doButtonSelectMissionBar(0);
}

// What opens over the screen may fill the account's list anew.
void LobbyGuildMissionManager::setUnitGrid() {
    const int count = lobby->setUnitSort(allDecks, 0, true, 0);
    units.clear();
    for (int i = 0; i < count; ++i) units.push_back(account->getPlayerInList(i)->get(PLAYER_ID));
    graphics->setScroll(unitScroll, areaOf(FRAME_UNIT_PANEL, unitAnchor),
                        (count + unitsInRow - 1) / unitsInRow, scaled(gridRowHeight), listGap);
}

void LobbyGuildMissionManager::drawMain(bool active) {
    if (state != 0) return;
    // Comes before the drawing so that the rows in scroll match guild.missions, which the list
    // below indexes directly.
    followMissions();
    active = startButtons(active);

    const auto open = std::ranges::count(guild.missions, false, &GuildMissionInfo::completed);
    graphics->drawAniOneFrameCenter(mainAni, ROW_CREATION, FRAME_HALL, nullptr);
    write(FRAME_MISSION_PANEL, OBJECT_OPEN_MISSIONS,
          std::to_string(open) + "/" + std::to_string(listed.size()));
    draw(FRAME_MISSION_PANEL, missionAnchor);
    draw(FRAME_UNIT_PANEL, unitAnchor);

    RowList::draw(scroll, scroll.clip, active, [&](int index, Vec2 middle) {
        drawOneMissionBar(*guild.missions[index], {missionAnchor.x, middle.y}, active, index);
    });
    RowList::draw(
        unitScroll, unitScroll.clip, active,
        [&](int gridRow, Vec2 middle) { drawUnitRow(gridRow, middle.y, active); }, RowList::SECOND_LIST);
    drawShadow();
    drawHeader(TEXT_TITLE);
}

void LobbyGuildMissionManager::drawOneMissionBar(GuildMissionInfo& mission, Vec2 pos, bool active,
                                                 int index) {
    const bool isSelected = index == selection;
    graphics->drawEmptyButton(
        mainAni, row, FRAME_BAR, pos, [this, index](int) { doButtonSelectMissionBar(index); }, active,
        &scroll);
    draw(FRAME_BAR, pos);

    // A completed mission has no start key even while it is selected. Of the others only the
    // selected one can be started, since the picks belong to it.
    if (mission.completed) {
        draw(FRAME_NO_START, pos);
    } else if (isSelected) {
        const int number = mission.get(GUILD_MISSION_NUMBER);
        drawKey(FRAME_START, pos, active, [this, number](int) { doButtonMissionStart(number); }, &scroll);
    } else {
        drawGrey(FRAME_START, pos);
    }

    const int power =
        isSelected ? static_cast<int>(KSMath::round(shownPower, 0)) : mission.get(GUILD_MISSION_PROGRESS);
    const GuildMissionInfo::Participant* const own = mission.findJoinMember(account->userId);
    const int64_t ownPower = own ? own->contribution : 0;
    // A copy, so that the picks appear among the placed units without being added to the mission.
    std::vector<PlayerInfo*> placed = mission.units;
    if (isSelected) std::ranges::copy(recordsOf(picks), std::back_inserter(placed));

    write(FRAME_TEXTS, OBJECT_NAME, mission.name);
    write(FRAME_TEXTS, OBJECT_NUMBER, std::to_string(mission.get(GUILD_MISSION_SHOWN)));
    write(FRAME_TEXTS, OBJECT_REWARD, std::to_string(rewardFor(mission, isSelected ? power : ownPower)));
    write(FRAME_TEXTS, OBJECT_UNIT_COUNT, std::to_string(placed.size()));
    draw(FRAME_TEXTS, pos);
    drawMissionUnits(placed, pos);
    drawMissionGauge(power, mission.get(GUILD_MISSION_GOAL), pos);
    if (isSelected) draw(FRAME_SELECTED, pos);
    if (mission.completed) draw(FRAME_COMPLETED, pos);
}

// More than there are places move closer together.
void LobbyGuildMissionManager::drawMissionUnits(const std::vector<PlayerInfo*>& placed, Vec2 pos) {
    const auto count = static_cast<int>(placed.size());
    // There are 14 - 4 + 1 = 11 places. From 12 units on they are spread evenly from the first
    // place to the last: over a width of 110, 12 units stand 10 apart. The divisor count - 1 is
    // then at least 11.
    const bool isCrowded = OBJECT_FIRST_UNIT + count - 1 > OBJECT_LAST_UNIT;
    const Vec2 first = placeOf(FRAME_TEXTS, OBJECT_FIRST_UNIT, pos);
    const float width = placeOf(FRAME_TEXTS, OBJECT_LAST_UNIT, pos).x - first.x;
    for (int i = 0; i < count; ++i) {
        const Vec2 place = isCrowded ? Vec2{first.x + width * i / (count - 1), first.y}
                                     : placeOf(FRAME_TEXTS, OBJECT_FIRST_UNIT + i, pos);
        lobby->drawPlayerIcon(place, placed[i], placedUnitSize, true, false, false);
    }
}

void LobbyGuildMissionManager::drawMissionGauge(int power, int goal, Vec2 pos) {
    const Rect gauge = areaOf(FRAME_GAUGE, pos);
    const Rect& window = scroll.clip;
    const float share = Battle::share(static_cast<float>(power), static_cast<float>(goal));
    graphics->setClip2(gauge.x, gauge.y, gauge.width * share, gauge.height);
    draw(FRAME_GAUGE, pos);
    // Gives the clip back to the list's window, as what is drawn next would otherwise be cut to
    // the gauge.
    graphics->setClip(window.x, window.y, window.width, window.height, false);

    write(FRAME_POWER, 0, std::to_string(power) + "/" + std::to_string(goal));
    drawObject(FRAME_POWER, 0, pos);
}

void LobbyGuildMissionManager::drawUnitRow(int gridRow, float y, bool active) {
    // unitAnchor is the middle of the grid's part, which ends at the right edge of the screen, so
    // twice the distance is its full width. On a screen 1000 wide with the anchor at 700 and a
    // scale of 1, this gives 600 - 30 = 570, with cells 114 apart.
    const float width = 2 * (graphics->screenWidth - unitAnchor.x) - scaled(gridMargins);
    const float left = unitAnchor.x - width / 2 + scaled(cellWidth) / 2;
    for (int cell = 0, index = gridRow * unitsInRow; cell < unitsInRow && index < std::ssize(units);
         ++cell, ++index) {
        // A unit that has left the account leaves its cell empty, and the others keep their
        // places.
        if (PlayerInfo* const unit = account->findUnit(units[index]))
            drawUnit(*unit, {left + width * cell / unitsInRow, y}, active);
    }
}

void LobbyGuildMissionManager::drawUnit(PlayerInfo& unit, Vec2 pos, bool active) {
    const int code = unit.get(PLAYER_ID);
    const bool picked = isPicked(code);
    graphics->drawEmptyButton(
        modeAni, ROW_OVERLAYS, FRAME_UNIT_AREA, pos, [this, code](int) { doButtonSelectUnit(code); }, active,
        &unitScroll);

    const KSDrawGuard guard(*graphics);
    if (picked || unit.onGuildMission) graphics->setAniShader(AniShader::Gray);
    lobby->drawPlayerIcon(pos, &unit, gridUnitSize, true, false, picked);

    // The power is drawn in normal colours even on a grey unit.
    graphics->setAniShader(AniShader::Normal);
    graphics->setAniSize(gridUnitSize);
    graphics->setObjStr(modeAni, ROW_DECKS, FRAME_UNIT_POWER, OBJECT_UNIT_POWER,
                        std::to_string(unit.getPower()));
    graphics->drawAniOneFrame(modeAni, pos.x, pos.y + scaled(powerDrop), ROW_DECKS, FRAME_UNIT_POWER,
                              nullptr);
}
