/*
 * Reads pixels back from the drawn screen to check the battle's bars, its fades and the layers of
 * its map. The tests start from the first stage after a second of play, change the battle's state
 * directly, and play some frames so that the change gets drawn before they look. The positions and
 * colour limits fit the sample's art and the panel's layout, so a change to either moves the
 * expected numbers.
 */
#include "Classes/Game/Battle/Direction.h"
#include "tests/fixtures/FightTest.h"

// What shows of the map and the units' gauges with the sample's art. The hero stands still.
class BattlePictureTest : public FightTest {
protected:
    void SetUp() override {
        FightTest::SetUp();
        startStage(0, 0);
        hero = units().mainHero;
        units().setHeroAutoPlay(false);
        play(framesPerSecond);
    }

    // How many pixels of a line across the screen have a colour that this accepts.
    template <class Colour>
    int countAlong(float y, int left, int right, Colour accepts) {
        // The right end is left out, so a line wholly in the colour gives right - left, as 105 for
        // 145 to 250.
        int count = 0;
        for (int x = left; x < right; ++x) count += accepts(pixel(x, static_cast<int>(y)));
        return count;
    }
    static bool isRed(Color3B c) { return c.r > 180 && c.g < 110 && c.b < 110; }
    static bool isGreen(Color3B c) { return c.g > c.r + 20 && c.g > c.b + 60; }
    static bool isBlack(Color3B c) { return c.r + c.g + c.b == 0; }

    Player* hero = nullptr;
};

TEST_F(BattlePictureTest, ThePanelsBarsShrinkTowardTheirCorners) {
    constexpr int barY = 56;
    constexpr int aboveLabelY = 46;  // of the stage, which lies on the hero's bar
    for (Player* const unit : {hero, units().enemyBase}) unit->addDamage(-unit->get(PLAYER_HP) / 2);
    play(1);
    savePicture("battle-panels");

    // With half of the HP gone, the hero keeps the left part of his bar and the enemy's base the
    // right part of its own. 105 is the full width of the span, 0 an empty one.
    EXPECT_EQ(countAlong(aboveLabelY, 145, 250, isGreen), 105);
    EXPECT_EQ(countAlong(aboveLabelY, 270, 380, isGreen), 0);
    EXPECT_EQ(countAlong(barY, 900, 1010, isRed), 0);
    EXPECT_EQ(countAlong(barY, 1030, 1135, isRed), 105);
}

TEST_F(BattlePictureTest, AChangeOfHpShowsABarOverTheHeadForASecond) {
    Player* const zombie = units().addStageEnemy(ZOMBIE_WALKER, hero->pos + Vec2{700, 0});
    zombie->moveSpeed = 0;
    zombie->removing = true;  // the towers shoot at it
    zombie->addDamage(1);
    play(2);
    savePicture("battle-small-bar");

    // Taken once for both measurements, which works because the zombie has no speed and stays
    // where it is.
    const Vec2 head = zombie->getMsgPos(true);
    const auto barLength = [&] {
        const int x = static_cast<int>(head.x);
        return countAlong(head.y - 3, x - 60, x + 60, isRed);
    };
    EXPECT_NEAR(barLength(), 54, 4);
    play(framesPerSecond);
    EXPECT_EQ(barLength(), 0);
}

TEST_F(BattlePictureTest, TheMapDarkensAndClearsAgain) {
    const auto skyLight = [this] { return pixel(820, 30).r; };
    const int clear = skyLight();

    battle->map->setFade(MapManager::FADE_STAYS, 0.8f, 5);
    play(2 * framesPerSecond);
    // A fade of 0.8 leaves a fifth of the light: 200 would become 40.
    EXPECT_NEAR(skyLight(), clear * 0.2f, 10);
    battle->map->setFade(MapManager::FADE_ENDS, 0, 5);
    play(framesPerSecond);
    EXPECT_NEAR(skyLight(), clear, 20);
}

TEST_F(BattlePictureTest, TheLayersLeaveNoGapFromEndToEndOfTheWidestView) {
    MapManager& map = *battle->map;
    // Bars over the picture could cover a gap or be counted as one, since the test takes pure
    // black for a gap.
    Direction::hideBars();
    play(framesPerSecond);
    map.setZoom(0, 0.6f, 0, MapManager::noReturn);
    for (const float part : {0.0f, 0.45f, 1.0f}) {
        hero->pos.x = map.mapWidth * part;
        // The camera is set along with the hero, so two frames are enough to draw the new place.
        map.cameraPos.x = hero->pos.x;
        play(2);
        if (part == 0) savePicture("battle-widest");
        for (const float y : {1.0f, 360.0f, 718.0f})
            EXPECT_EQ(countAlong(y, 0, 1280, isBlack), 0) << part << ' ' << y;
    }
}
