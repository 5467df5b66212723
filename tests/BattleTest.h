#pragma once

#include "Classes/Game/Battle/MapManager.h"
#include "Classes/Game/Battle/PlayerManager.h"
#include "tests/AccountTest.h"

// A battle's units on an empty field of 3000 x 600 pixels, without the drawn battle.
// The ground is centred at 500, with lanes of 10 pixels to both sides.
class BattleTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        battle = GameManager::Instance();
        battle->stage.reset();
        battle->map = std::make_unique<MapManager>();
        battle->map->mapWidth = 3000;
        battle->map->groundCentre = 500;
        battle->map->laneTop = 470;
        battle->map->laneBottom = 530;
        battle->playerManager = std::make_unique<PlayerManager>();
        units = battle->playerManager.get();
    }
    void TearDown() override {
        battle->playerManager = nullptr;
        battle->map = nullptr;
        AccountTest::TearDown();
    }

    GameManager* battle = nullptr;
    PlayerManager* units = nullptr;
};
