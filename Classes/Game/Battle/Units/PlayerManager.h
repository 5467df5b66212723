#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "Classes/Game/Battle/Units/Player.h"

// The units of one battle. A new unit takes the first of a hundred places; without a
// free one, or without a record for its id, the spawn functions return null.
class PlayerManager {
public:
    static constexpr int maxUnits = 100;
    using Position = std::optional<Vec2>;  // nothing: where such a unit enters

    // Without automatic play the hero becomes the player's leading one.
    Player* addHero(const PlayerInfo& record, Position position, bool autoPlay, bool enemySide = false);
    Player* addArmy(const PlayerInfo& record, Position position, bool enemySide);
    Player* addEnemy(int id, int level, float factor, Position position);
    Player* addBarricade(int id, int level, bool enemySide);
    // Makes the unit with the record's id anew, on the player's side.
    Player* updatePlayer(const PlayerInfo& record, Vec2 position, bool autoPlay);

    float getGenPosY();  // the next of the lanes that units enter on

    // Sorts the units by side and depth and takes the removed ones off the field.
    void calDrawOrder();
    int unitCount() const { return static_cast<int>(drawList.size()); }
    int enemyCount() const { return static_cast<int>(enemies.size()); }
    int heroCount() const { return static_cast<int>(heroes.size()); }
    Player* getPlayer(int index) const { return drawList[index]; }  // the farthest first
    Player* getEnemy(int index) const { return enemies[index]; }    // the foremost first
    Player* getHero(int index) const { return heroes[index]; }      // likewise, of the player's side

    // ---- Passive skills, on every unit when it enters ----
    void calPassiveSkill(const BuffInfo& buff, Player& unit);
    void calPassiveStat(const PlayerInfo& owner, bool ownerOnEnemySide, Player& unit);
    void calHeroPassiveStat(Player& unit);

    std::array<std::unique_ptr<Player>, maxUnits> units;
    Player* mainHero = nullptr;  // the player's leading hero
    Player* enemyBase = nullptr;
    Player* myBase = nullptr;
    Player* boss = nullptr;
    Player* targetUnit = nullptr;
    Player* chaseTarget = nullptr;
    Player* cannon = nullptr;
    int boxType = 0;  // look of the next phone booth, 0 to 2

private:
    Player* takePlace();
    void setHero(Player& unit, const PlayerInfo& record, Vec2 position, bool autoPlay, bool enemySide);
    void setArmy(Player& unit, const PlayerInfo& record, Vec2 position, bool enemySide);
    void forget(const Player* unit);
    void sortSides();

    std::vector<Player*> drawList;
    std::vector<Player*> enemies;
    std::vector<Player*> heroes;
    int genPosCount = 0;
};

// Puts one buff of a passive skill on the stats of a unit or a record: a share of the
// base value, so that of several of one type the last one decides.
void calPassiveSkillStat(const BuffInfo& buff, Stat& stats);
