#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "Classes/Game/Battle/StageInfo.h"
#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Data/Reward.h"
#include "engine/files/KSExcel.h"
#include "engine/ui/KSUICanvas.h"
#include "platform/Input.h"

class BulletManager;
class EtcItemInfo;
class FXManager;
class GameMessageManager;
class MapManager;
class Player;
class PlayerHero;
class PlayerInfo;
class PlayerManager;

enum eBattleState {
    BATTLE_PAUSED = 0,
    BATTLE_NEW_ZOMBIE = 1,  // three popups over the frozen battle
    BATTLE_TIP = 2,
    BATTLE_AUTO_RELEASE = 3,
    BATTLE_PROLOGUE_SCENE = 4,
    BATTLE_LOADING = 5,
    BATTLE_OPENING = 7,  // the camera shows the field
    BATTLE_READY = 8,
    BATTLE_HERO_WAVE_START = 9,
    BATTLE_DIALOGUE = 10,
    BATTLE_LOST = 11,
    BATTLE_WON = 12,
    BATTLE_HERO_NEXT_WAVE = 13,
    BATTLE_BOSS_ENTERS = 14,
    BATTLE_INFINITY_START = 15,
    BATTLE_INFINITY_NEXT = 16,
    BATTLE_ITEM_INFO = 17,  // three popups over the result screen
    BATTLE_LEVEL_UP = 18,
    BATTLE_CONTENTS_OPENED = 19,
    BATTLE_LAST_WAVE = 20,
    BATTLE_RUNNING = 21,
    BATTLE_TUTORIAL = 22,
};

// The battle, the top-level screen while one is fought.
//
// A battle loads step by step, opens with a scene, and then runs by the rule of its type
// until it is won or lost. Result screens, tutorials and the prologue release it while
// they are painted.
class GameManager : public KSUICanvas, public DelayInfo, public DesignTables {
public:
    static GameManager* Instance();
    ~GameManager() override;
    void init() override;

    // Icons, badges and digits for all screens, its mainAni: kept for the whole run, and
    // loaded once more when a download has brought new art.
    void loadCommonArt();
    static void SetLowGraphic(bool low);

    // ---- The battle to be fought ----
    // The chapter's tables, in the set that the account plays, are needed until a stage of
    // it is loaded.
    void loadChapterData(int chapter);
    void freeChapterData();
    void loadStageData(int chapter, int row, bool full);  // full: with storage and rewards
    void loadRewardData(int chapter, int row);
    int getRandomGearPreview(int row) const;  // what stands for a stage's random gear, 0 for none
    void setStorage();
    void procPlant();  // fills the storage by one frame

    // Once map and units are there: what the stage's mode asks for, what stands on the
    // field, and the enemies that wait there.
    void setModeData();
    void setBarricade();
    void initNormarlBattleEnemy();

    // Two battles that start without their screens in the lobby.
    void setBattleTutorial();  // the story's first, under its script
    void tempInfinityGameStart();

    void releaseGameRes();  // at any time, also twice

    // ---- States, frames, touches and keys ----
    // A battle is won or lost once: after that it refuses both, until another state is set.
    void setState(int newState) override;
    bool isDecided() const { return decided; }
    // For what comes over the result screen: setState() would start that anew, with its report.
    void coverResult(int newState) { state = newState; }
    void uncoverResult() { state = BATTLE_WON; }
    bool isPlaying() const { return state >= BATTLE_RUNNING; }  // units choose their own motions
    // The battle's pace: this factor times the one of the game speed that the player chose.
    void setAnimationSpeed(float factor);

    void paint() override;
    void touchPressEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;
    void pressKey(platform::Key key);
    void releaseKey();  // one of those that walk the hero

    // ---- Sub-missions ----
    bool checkMission(int index) const;
    void setMissionMessage(int kind);  // shows the progress of an eMissionKind
    void procEnemyDie(const Player& unit);

    // ---- Hero battles ----
    void initNewGameForHeroBattle();
    void setHeroModeNextWave();
    void procHeroBattle();  // its rule; between two waves it only parks those who wait
    void setPlayableHero(PlayerHero* hero);
    void doEtcItemHeroMode(EtcItemInfo* item);

    // ---- Popups over the frozen battle. Those over its result: coverResult() ----
    void checkNewZomibe();
    void checkShowTip();
    void openPopup(eBattleState popup);
    void openTip();
    void openAutoReleasePopup() { openPopup(BATTLE_AUTO_RELEASE); }

    struct NewZombie {
        int id = 0;
        std::array<int, 3> bars{};  // per 10000
        float scale = 1;
    };
    NewZombie newZombie;
    bool showTip = false;  // there is one to offer
    int tipId = 0;
    int tipPicture = -1;

    // ---- The prologue ----
    void doButtonPrologueSkip();
    KSUICanvas prologue;  // its step, timer, film and ticker

    // ---- Drawing for others ----
    // The row of "common_ui" that holds the face of a record or a unit.
    static int faceRowOf(const Stat& owner);
    // A row with the sounds of its frames, unless it lies far off the screen. True at its end.
    bool drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker* ticker, bool visible = true);
    void drawFace(Vec2 place, int face, float size, bool grey, bool zombie);
    // Of a record or a unit. With a frame it shows grade, level and stars too.
    void drawFace(Vec2 place, const Stat* owner, float size, bool frame, bool grey);

    Player* mainHero() const;  // the player's leading hero, null when there is none

    StageInfo stage;
    std::unique_ptr<MapManager> map;  // these five while a battle is loaded
    std::unique_ptr<PlayerManager> playerManager;
    std::unique_ptr<FXManager> effects;
    std::unique_ptr<GameMessageManager> messages;
    std::unique_ptr<BulletManager> bullets;
    int stars = 0;        // of the stage, for its result screen
    Reward resultReward;  // likewise
    bool enemyBaseOn = false;
    bool guardLoss = false;  // losing a guarded unit loses the battle

private:
    GameManager();

    // ---- The stage's record and objects ----
    void loadMissionStrData(StageInfo::SubMission& mission);
    void preloadGuards();
    void addRescueBooths(const KSExcel& table);
    void addOwnBase();
    void addCampBase();
    void addEscapeGates();
    void addChasedUnit();
    void addEnemyBase();
    void addPlacedGroup(const StageInfo::PlacedGroup& group);
    void addZombieWall();

    KSExcel chapterTable;
    KSExcel rewardTable;
    KSExcel randomGearTable;
    KSExcel missionTexts;
    KSExcel stageTexts;

    // ---- Loading ----
    bool isLoaded() const { return bullets != nullptr; }
    bool isScenePlayingHeroes() const;
    bool loadGameRes(int step);  // true after the last
    void startLoading();
    void inGameSoundPreload();
    void initNewGame();
    void loadMap();
    void addTeams();
    void addBossTeams();
    void addLeadingHero();
    void preloadFirstEnemies();
    void preloadDeck();
    void preloadPlacedGroups();
    void loadLastOfMode();
    void deleteBattleObjects();

    // ---- The field and all on it ----
    enum class Gauges { Hidden, BelowScenery, OnTop };
    struct Scene {
        bool camera = true;  // it moves as the battle's type has it
        bool bodies = true;  // else the units' two other passes only
        Gauges gauges = Gauges::OnTop;
        bool hud = true;
        bool missionLine = false;
    };
    void drawScene(const Scene& scene);
    void drawUnits(bool bodies);
    void drawFrozenScene();

    void paintState();
    void drawGamePlaying();
    void drawGamePause();
    void drawGameOver();
    void drawGameWon();
    void drawGameItemInfo();
    void drawGameLobbyPopup();
    void enterWon();
    void enterLost();

    bool decided = false;

    // ---- Opening and dialogues ----
    void drawGameLoading();
    void startOpening();
    Player* openingTarget() const;
    void drawGameOpening();
    int dueTutorial() const;
    void startTutorial(int tutorial);
    void startOpeningDialogue();
    void letHeroAppear(float x);
    void postState();
    void drawGameReady();
    void startRunning();

    void startDialogue(int id, bool pausesBattle, void (GameManager::*next)());
    void drawGameDialogue();
    void drawGameTutorial();
    void doPostActionDialogue();
    void doPostActionBossDialogue();

    bool openingDone = false;

    // ---- The rule of each type of battle ----
    void procRule();
    bool procClock();  // false when the time is up
    void procWorldBossBattle();
    void procBossDungeonBattle();  // and the guild's
    void procCampBattle();
    void procGuildBossBattle();

    void procNormaStage();
    void procGuardModeStage();
    void placeGuards(const StageInfo::Guard& guard);
    void procChaseModeStage();
    void procChaseStep(StageInfo::Chase::Step& step, Player& chased);
    void procEscapeModeStage();
    void procGenerator(StageInfo::Generator& generator);
    void spawnEnemy(int id);

    int spawnVoice = 0;  // the next of three

    // ---- Waves of the enemy base ----
    void procEnemyBase();
    void procBossTrucks();
    void procEnemyBaseForCampBattle();
    void drawGameNormalStageEnemyBaseWave();
    void announceLastWave(Player& base);

    int lastWave = 0;

    // ---- Scenes ----
    void drawGameHeroModeStart();
    void prepareHeroWave();
    void startHeroWave();
    void drawGameHeroModeNextWave();
    void drawGameBossGen();
    void drawGuildBossGen();
    void bringBoss();
    Player* addBoss();
    Player* addDungeonEnemies();
    void endBossIntroduction();
    void endEntrance();
    void drawGameInfinityModeStart();
    void startFloor();
    void drawGameInfinityModeNext();
    void leaveFloor();

    // ---- Popups ----
    void drawGameShowNewZombie();
    void drawGameShowTip();
    void drawGameAutoReleasePopup();
    void doButtonAutoPlayRelease();
    bool closesPopup();  // true once it has, and the battle goes on
    void dropTip();

    KSAnimationInfo* tipAni = nullptr;

    // ---- The prologue ----
    void addPrologueHeroes();
    void addPrologueObjects();
    void drawGamePrologue();
    void drawPrologueBattle();
    void procPrologueBattle();
    void drawPrologueFilm();
    void setPrologueStep(int step, float seconds = 0);
    bool playPrologueRow(int row, Vec2 place);
    bool waitInPrologue();

    float prologueFlash = 0;
};
