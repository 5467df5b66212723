// A stage's three sub-missions.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"

namespace {

enum MissionText {
    TEXT_RESCUING = 248,
    TEXT_ALL_RESCUED = 249,
    TEXT_KILLING = 250,
    TEXT_KILLS_REACHED = 251,
    TEXT_COMBOS = 464,
    TEXT_COMBOS_REACHED = 465,
};

void showProgress(int kind, int count, int goal, MissionText onTheWay, MissionText reached) {
    // Counting may go on past the goal, but the message must not. With a goal of 50, a count of 12
    // shows (12/50), 50 shows the other text with (50/50), and 51 shows nothing.
    if (count > goal) return;

    Battle::hud().setMessage(kind, KSGraphics::Instance()->getStrData(count == goal ? reached : onTheWay) +
                                       " (" + std::to_string(count) + "/" + std::to_string(goal) + ")");
}

bool isLedBy(int heroId) {
    const PlayerManager* const units = Battle::manager().playerManager.get();
    // Without a unit manager there is no battle to ask, so nobody leads.
    if (!units) return false;

    // While a hero rides, he is the leader; only otherwise does mainHero count.
    const Player* const leader = units->ridingHero ? units->ridingHero : units->mainHero;
    return leader && leader->id() == heroId;
}

}  // namespace

// Judges the state at the moment of the call. Missions that forbid something hold from the start
// until their failure mark is set, while those with a count begin to hold once it is reached. An
// index out of range throws, through at().
bool GameManager::checkMission(int index) const {
    const StageInfo::SubMission& mission = stage.subMissions.at(index);
    switch (mission.kind) {
        case MISSION_TIME:
        case MISSION_TIME2:
        // Goals are in thousandths of a second: 90000 means less than 90 seconds. With a limit of
        // 180 and 100 left, 80 have passed and it holds; at exactly 90 it does not.
        case MISSION_TIME3: return stage.timeLimit - stage.timeLeft < static_cast<float>(mission.goal) / 1000;
        case MISSION_BASE_STANDS: return !stage.failureMarks[FAILURE_BASE_DESTROYED];
        case MISSION_NO_ARMY: return !stage.failureMarks[FAILURE_ARMY_DEPLOYED];
        case MISSION_NO_SKILL: return !stage.failureMarks[FAILURE_SKILL_USED];
        case MISSION_NO_DAMAGE: return !stage.failureMarks[FAILURE_HERO_DAMAGED];
        case MISSION_GUARD: return !stage.failureMarks[FAILURE_GUARDED_LOST];
        case MISSION_KILLS: return stage.get(STAGE_INFO_KILLS) >= mission.goal;
        case MISSION_RESCUE: return stage.rescued == stage.rescueTotal;
        case MISSION_COMBO: return stage.missionCounter >= mission.goal;
        case MISSION_LEADER: return isLedBy(mission.goal);
        default: return false;
    }
}

void GameManager::setMissionMessage(int kind) {
    const auto mission = std::ranges::find(stage.subMissions, kind, &StageInfo::SubMission::kind);
    // Callers report progress without knowing the stage; a kind it does not ask for ends here.
    if (stage.type != BATTLE_STAGE || mission == stage.subMissions.end()) return;

    switch (kind) {
        case MISSION_KILLS:
            return showProgress(kind, stage.get(STAGE_INFO_KILLS), mission->goal, TEXT_KILLING,
                                TEXT_KILLS_REACHED);
        case MISSION_COMBO:
            return showProgress(kind, stage.missionCounter, mission->goal, TEXT_COMBOS, TEXT_COMBOS_REACHED);
        case MISSION_RESCUE:
            return showProgress(kind, stage.rescued, stage.rescueTotal, TEXT_RESCUING, TEXT_ALL_RESCUED);
    }
}

void GameManager::procEnemyDie(const Player& unit) {
    if (unit.kind() != KIND_ZOMBIE || !unit.spawnedOnEnemySide()) return;

    // Added before the message, which reads the count again.
    stage.add(STAGE_INFO_KILLS, 1);
    UserDataManager::Instance()->addHistories(HISTORY_STAGE_ZOMBIES, 1);
    setMissionMessage(MISSION_KILLS);
}
