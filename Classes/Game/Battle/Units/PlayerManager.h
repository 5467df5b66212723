#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "Classes/Game/Battle/Units/Player.h"
#include "Classes/Game/Data/PassiveSkillStat.h"

class NormalBattleInfo;
class PlayerHero;

// The units of one battle: it spawns them, sorts them by side and depth once a frame, and
// takes the removed ones off the field, with every pointer to them. A new unit takes the
// first of a hundred places and is in the lists from the next calDrawOrder on. Without a
// free place, or without a record for its id, the spawn functions return null.
class PlayerManager {
public:
    static constexpr int maxUnits = 100;
    using Position = std::optional<Vec2>;  // nothing: where such a unit enters

    PlayerManager();
    ~PlayerManager();

    // ---- The player's side, and opponents with such decks ----
    // Without automatic play the hero becomes the player's leading one.
    Player* addHero(const PlayerInfo& record, Position position, bool autoPlay, bool enemySide = false);
    Player* addHero(int id, int level, Position position, bool autoPlay);
    Player* addArmy(const PlayerInfo& record, Position position, bool enemySide);
    Player* addArmy(int id, int level, Position position, bool enemySide, int grade);
    // Makes the unit with the record's id anew, on the player's side.
    Player* updatePlayer(const PlayerInfo& record, Vec2 position, bool autoPlay);

    // ---- Enemies and objects ----
    Player* addEnemy(int id, int level, float factor, Position position);
    Player* addStageEnemy(int id, Position position = {});  // as strong as the stage's enemies
    Player* addBarricade(int id, int level, bool enemySide);
    Player* addHuman(int id, int level, Vec2 position);
    Player* addVehicle(int id, int level);
    Player* addMine(int attack, const SkillInfo* skill, KSAnimationInfo* set, int row, Vec2 position);
    Player* addItem(int itemId, Vec2 position, int value);
    Player* addGuardModePlayer(int kind, int id, float x);

    // ---- The teams of the modes that bring their own ----
    void addMyTeamForHeroBattle();
    void addEnemyForHeroBattle();
    void addPlayerForWorldBossBattle();
    void addPlayerForGuildBossBattle();

    // ---- Lanes, and places to arrive at ----
    float getGenPosY();         // the next one
    float getGenPosY2() const;  // by the count so far
    float getGenPosYInHeroBattle(int index, int count) const;
    // The x nearest to this one where the other side can meet who arrives in mid-field: on the
    // map, and behind neither side's headquarters.
    float onField(float x) const;

    // ---- A frame, in this order ----
    void prePaint(const Player* leftOut = nullptr);  // begins with calDrawOrder
    void paint();
    void postPaint();
    void drawPlayerHP();
    void drawPlayerMapPos();

    // ---- Lists: spawns leave them as they are; never rebuild them while a unit is painted ----
    void calDrawOrder();
    std::span<Player* const> all() const { return drawList; }  // the farthest first
    // The foremost first, without those that are invisible to other units.
    std::span<Player* const> side(bool enemySide) const { return enemySide ? enemyList : heroList; }
    std::span<Player* const> heroes() const { return heroList; }  // the player's whole side
    std::span<Player* const> enemies() const { return enemyList; }
    int unitCount() const { return static_cast<int>(drawList.size()); }
    int enemyCount() const { return static_cast<int>(enemyList.size()); }
    int heroCount() const { return static_cast<int>(heroList.size()); }
    int otherCount() const { return static_cast<int>(otherList.size()); }
    Player* getPlayer(int index) const { return drawList[index]; }
    Player* getEnemy(int index) const { return enemyList[index]; }
    Player* getHero(int index) const { return heroList[index]; }
    Player* getItem(int index) const { return otherList[index]; }

    Player* findRndPlayer(bool enemySide) const;
    Player* findNearbyPlayer(const Player& self, bool enemySide) const;  // ahead of it
    void checkTarget(const Player* unit);  // nobody aims at it or is blocked by it any more

    // ---- The leading hero ----
    void setHeroAutoPlay(bool on);
    Player* vehicleAt(float x, float y) const;  // that he can board by a touch there, or null
    bool canRideVehicle(float x, float y) const { return vehicleAt(x, y); }

    // ---- Sets, loaded once a battle; null when the file is missing or fifty are loaded ----
    KSAnimationInfo* getPlayerAni(std::string_view name);
    KSAnimationInfo* preload(int id);
    void freeUnusedAnimations();  // by the units on the field
    KSAnimationInfo* commonHeroAni = nullptr;

    // ---- Passive skills, on every unit when it enters ----
    static void calPassiveSkillStat(const BuffInfo& buff, Stat& stats) { ::calPassiveSkillStat(buff, stats); }
    void calPassiveSkill(const BuffInfo& buff, Player& unit);
    void calPassiveStat(const PlayerInfo& owner, bool ownerOnEnemySide, Player& unit);
    void calPassiveStat(const PlayerHero& owner, Player& unit);
    void calHeroPassiveStat(Player& unit);

    std::array<std::unique_ptr<Player>, maxUnits> units;

    // ---- Units with a role, null for none ----
    Player* mainHero = nullptr;    // the player's leading hero, or the vehicle that he rides
    Player* ridingHero = nullptr;  // himself meanwhile
    Player* vehicle = nullptr;     // the one to board
    Player* enemyBase = nullptr;
    Player* myBase = nullptr;
    Player* boss = nullptr;  // also a stage's target, and what pursues the player's escape
    Player* guardedUnit = nullptr;
    Player* chaseTarget = nullptr;
    Player* cannon = nullptr;
    Player* subGate = nullptr;     // the open one, where zombies enter
    std::vector<Player*> myWalls;  // they block the other side
    std::vector<Player*> enemyWalls;
    std::vector<Player*> escortList;

    int boxType = 0;      // look of the next phone booth, 0 to 2
    float bossScale = 1;  // that the entering boss grows to

private:
    static constexpr size_t maxSets = 50;

    // ---- Places, and the pool of plain units ----
    Player* takePlace(std::unique_ptr<Player> unit);  // none: a plain one
    template <class Kind>
    Kind* takePlace() {
        return static_cast<Kind*>(takePlace(std::make_unique<Kind>()));
    }
    void initDummyPlayer(int count);
    void removeDummyPlayer() { dummyPool.clear(); }
    void addEmptyPlayer() { dummyPool.push_back(std::make_unique<Player>()); }
    std::unique_ptr<Player> findEmptyPlayer();
    void removePlayer(std::unique_ptr<Player> unit);

    // ---- Reaping and listing ----
    void reap(std::unique_ptr<Player>& place);
    void dropRoles(const Player& unit);
    void addSuccessor(const Player& zombie);
    void addToLists(Player* unit);
    void drawBusGauge(const Player& bus);
    void drawProtectedPanel(const Player& unit);

    // ---- Setting a new unit up ----
    void initUnit(Player& unit, const PlayerInfo& record, Vec2 position);
    void setHero(Player& unit, const PlayerInfo& record, Vec2 position, bool autoPlay, bool enemySide);
    void setArmy(Player& unit, const PlayerInfo& record, Vec2 position, bool enemySide);
    Vec2 enemyEntry();
    KSAnimationInfo* structureAni(const PlayerInfo& record);
    void enlistStructure(Player& unit, bool enemySide);
    Player* addGuardedBus(int id, int level);
    Player* addGuardUnit(int id, int level, float x);
    Player* addGuardHero(int id, int level);
    void applyPassive(const SkillInfo& skill, bool ownerOnEnemySide, Player& unit);

    // ---- Teams ----
    Player* addTeamMember(const PlayerInfo& record, bool enemySide);
    std::array<Player*, 6> addColumn(const NormalBattleInfo& deck);  // by the deck's slots

    KSGraphics* const graphics = KSGraphics::Instance();
    std::vector<std::unique_ptr<Player>> dummyPool;  // those that aren't on the field
    std::vector<KSAnimationInfo*> aniCache;
    std::vector<Player*> drawList;
    std::vector<Player*> enemyList;
    std::vector<Player*> heroList;
    std::vector<Player*> otherList;
    int genPosCount = 0;
};
