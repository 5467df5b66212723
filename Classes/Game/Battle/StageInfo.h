#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <optional>
#include <string>

#include "Classes/Game/Data/EnemyGroup.h"
#include "Classes/Game/Data/Stat.h"
#include "Classes/Game/Data/SubChapterReward.h"

class KSExcel;

enum eBattleType {
    BATTLE_STAGE = 0,
    BATTLE_HERO = 1,
    BATTLE_WORLD_BOSS = 2,
    BATTLE_BOSS_DUNGEON = 3,
    BATTLE_PROLOGUE = 5,
    BATTLE_CAMP = 6,
    BATTLE_WARIGARI = 7,
    BATTLE_INFINITY = 8,
    BATTLE_GUILD_DUNGEON = 9,
    BATTLE_GUILD_BOSS = 10,
};

// What a campaign stage is about.
enum eStageMode {
    STAGE_MODE_PLAIN = 1,
    STAGE_MODE_RESCUE = 2,
    STAGE_MODE_GUARD = 3,
    STAGE_MODE_TARGET = 4,
    STAGE_MODE_ESCAPE = 5,
    STAGE_MODE_CHASE = 6,
    STAGE_MODE_ARMY_ONLY = 7,
    STAGE_MODE_NONE = 255,
};

// What a sub-mission asks for. The goal of the others says nothing.
enum eMissionKind {
    MISSION_TIME = 0,  // three kinds, in ms
    MISSION_TIME2 = 9,
    MISSION_TIME3 = 10,
    MISSION_BASE_STANDS = 1,
    MISSION_NO_ARMY = 2,
    MISSION_KILLS = 3,
    MISSION_NO_SKILL = 4,
    MISSION_NO_DAMAGE = 5,
    MISSION_RESCUE = 7,
    MISSION_GUARD = 8,
    MISSION_COMBO = 11,
    MISSION_LEADER = 12,  // a hero's id
};

// What fails the sub-missions that one mistake fails.
enum eFailureMark {
    FAILURE_BASE_DESTROYED,
    FAILURE_ARMY_DEPLOYED,
    FAILURE_SKILL_USED,
    FAILURE_HERO_DAMAGED,
    FAILURE_GUARDED_LOST,
    FAILURE_MARKS,
};

enum eStageInfoStat {
    STAGE_INFO_ROW = 0,
    STAGE_INFO_INCOME = 2,  // of the deploy resource, a tick
    STAGE_INFO_STORAGE = 3,
    STAGE_INFO_GENERATORS = 6,
    STAGE_INFO_ENEMIES = 7,
    STAGE_INFO_KILLS = 8,
    STAGE_INFO_ENEMY_LEVEL = 9,
    STAGE_INFO_FREE_SPECIAL = 10,
    STAGE_INFO_SPECIALS = 11,
    STAGE_INFO_STATS = 12,
};

// The battle to be fought or being fought. Each mode resets it and fills it from its
// own tables; positions are in pixels of the screen unless they say otherwise, times
// in seconds.
class StageInfo : public Stat {
public:
    // Spawns a group again and again, one enemy at a time.
    struct Generator {
        int nextEnemy() const;  // its id, 0 when the group is through
        bool countEnemy();      // that one has come, or tried to; true when the group is through
        void rewind();          // to the group's first enemy, who comes at once
        // Waves: the enemy base starts them with fewer HP than this.
        double startHp(int fullHp) const { return std::round(countdown * 10000) * fullHp / 10000; }

        bool active = false;
        bool announced = false;  // waves of the enemy base
        float countdown = 0;     // to the next round; waves: the base's share of HP that starts them
        EnemyGroup group;
        int currentEntry = 0;
        float spawnTimer = 0;
        float spawnInterval = 0;
        float roundPause = 0;  // waves: before the first enemy
        int roundsLeft = 0;
        int rounds = 0;  // 0 for ever
        int x = 0;       // boss trucks, virtual pixels
    };

    struct Guard {
        bool active = false;
        float delay = 0;
        int count = 0;
        int unitId = 0;
        float x = 0;  // virtual pixels
        int dialogue = 0;
    };

    struct PlacedGroup {
        int x = 0;  // virtual pixels, 0 for none
        int spacing = 0;
        EnemyGroup group;
    };

    struct Escape {
        struct Checkpoint {
            float hpRatio = 0;
            float x = 0;
            EnemyGroup captured;  // army units that its fall sets free
        };

        int baseHp = 0;
        int baseDefence = 0;
        int escortId = 0;
        std::array<Checkpoint, 5> checkpoints;
    };

    enum ChaseState { CHASE_WAITING = 0, CHASE_TURNED = 1, CHASE_DONE = 255 };

    struct Chase {
        struct Step {
            int state = CHASE_DONE;
            int dialogue = 0;
            float delay = 0;
            float runTime = 0;
            int generator = 0;  // from 1
        };

        float startX = 0;
        int unitId = 0;
        int wonDialogue = 0;
        std::array<Step, 5> steps;
    };

    struct SubMission {
        int kind = 0;  // eMissionKind
        int goal = 0;
        std::string text;
    };

    StageInfo() { setStat(STAGE_INFO_STATS); }
    // A stage of the campaign with this aim.
    bool isMode(eStageMode wanted) const { return type == BATTLE_STAGE && mode == wanted; }
    bool isType(std::initializer_list<eBattleType> types) const { return std::ranges::count(types, type); }
    int readyVoice() const;  // the sound that announces it

    // For the next battle. Type, mode, parameter, slots, texts and times are the caller's.
    void reset();
    // Reads the enemies and their field from a row of a chapter or of the boss dungeon. The
    // same columns follow each other in both, from the enemies' scale on; type and mode
    // come first.
    void loadField(const KSExcel& table, int row, int firstColumn);
    // From the tables of these modes.
    void loadGuards(const KSExcel& table, int row);
    void loadEscape(const KSExcel& table, int row);
    void loadChase(const KSExcel& table, int row);

    eBattleType type = BATTLE_STAGE;
    int mode = 0;           // eStageMode
    int modeParameter = 0;  // row of the mode's table; an id less 1 where there is a boss or a target
    std::string title;
    std::string description;
    std::array<SubMission, 3> subMissions;
    int staminaCost = 0;
    int dailyPlays = 0;

    static constexpr int dialogueShown = 255;
    int openingDialogue = 0;  // 0 for none
    int bossDialogue = 0;
    int8_t map = 0;  // -1: the one of raids
    float enemyScale = 0;
    float mapWidth = 0;
    float timeLeft = 0;
    float timeLimit = 0;
    int resultStep = 0;
    int rescued = 0;
    int rescueTotal = 0;
    std::array<bool, FAILURE_MARKS> failureMarks{};
    int missionCounter = 0;
    std::optional<bool> wonByGuild;  // once the server has ended the battle with the guild's boss

    std::array<Generator, 10> generators;
    std::array<Generator, 2> baseWaves;
    std::array<Generator, 2> bossTrucks;
    std::array<Guard, 3> guards;
    std::array<PlacedGroup, 2> placedGroups;
    std::array<int, 2> gates{};  // virtual pixels, 0 for none
    Escape escape;
    Chase chase;
    std::array<SubChapterReward, 2> rewards;

private:
    void loadBossTrucks(const KSExcel& table, int row, int column);
    void loadBaseWaves(const KSExcel& table, int row, int column);
    void loadPlacedGroups(const KSExcel& table, int row, int column);
    void loadGenerators(const KSExcel& table, int row, int column);
    void addGroup(EnemyGroup& group, int groupId);
};
