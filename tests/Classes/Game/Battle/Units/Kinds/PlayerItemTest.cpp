/*
 * Drops items around a hero and checks who picks them up, what they give and when they vanish.
 */
#include "tests/fixtures/BattleTest.h"

// Items near a hero who stands at 1000.
class PlayerItemTest : public BattleTest {
protected:
    void SetUp() override {
        BattleTest::SetUp();
        graphics->aniScale = 1;
        hero = units->addHero(1, 1, Vec2{1000, 500}, false);
    }

    const Player* drop(int id, float x) { return units->addItem(id, {x, 500}, 0); }
    bool isPickedUp(const Player* item) {
        return playUntil([item] { return item->motion == MOTION_REMOVE; }, 3);
    }

    Player* hero = nullptr;
};

TEST_F(PlayerItemTest, APackDriftsToTheHeroAndFillsTheStorage) {
    hud->setStorage(100);
    // At 249 away it is just within reach; the gold at 1250 further down is not and stays where it
    // fell.
    const Player* const pack = drop(DROP_SUPPLY_PACK, 1249);
    ASSERT_TRUE(isPickedUp(pack));
    EXPECT_TRUE(playUntil([&] { return hud->storage > 0 && !isOnField(pack); }, 5));
}

TEST_F(PlayerItemTest, AKitHealsATenthOnce) {
    hero->set(PLAYER_MAXHP, 1234);
    hero->set(PLAYER_HP, 100);
    drop(DROP_FIRST_AID_KIT, 1000);
    playSeconds(3);
    // A tenth of 1234 is 123 in whole numbers, added once to the 100.
    EXPECT_EQ(hero->get(PLAYER_HP), 223);
}

TEST_F(PlayerItemTest, AnItemLeftAloneIsGoneAfterFiveSecondsButNotInATutorial) {
    const Player* const item = drop(ITEM_GOLD, 1250);
    ASSERT_TRUE(playUntil([item] { return item->motion == MOTION_IDLE; }));
    playSeconds(4.9f);
    EXPECT_EQ(item->motion, MOTION_IDLE);
    EXPECT_EQ(item->pos.x, 1250);

    graphics->tutorialMode = true;
    // 5.9 s have passed by now, but the tutorial holds the item until it is switched off.
    playSeconds(1);
    EXPECT_EQ(item->motion, MOTION_IDLE);
    graphics->tutorialMode = false;
    EXPECT_TRUE(playUntil([&] { return !isOnField(item); }, 2));
}

TEST_F(PlayerItemTest, WithoutALeaderOnlyHeroesPickItUp) {
    units->mainHero = nullptr;
    // Without speed he stays right on the item, which shows that a soldier doesn't take it.
    units->addArmy(1013, 1, Vec2{300, 500}, false, 0)->moveSpeed = 0;
    const Player* const atTheSoldier = drop(ITEM_GOLD, 300);
    EXPECT_TRUE(isPickedUp(drop(ITEM_GOLD, 1000)));
    play(5);
    EXPECT_EQ(atTheSoldier->motion, MOTION_IDLE);
}
