/*
 * Steps the battle map's camera and checks where points of the world land on the screen, how zooms
 * and shakes run their course, and that drawing goes through with odd layers or no map. A test
 * changes the stage, the units or the map's fields, lets frames pass with film, and reads the
 * outcome through onScreen or from the map itself. The camera eases toward its goal, so the
 * comparisons with a tolerance of a pixel or so come after some seconds of filming.
 */
#include "tests/fixtures/FigureTest.h"

// A sample map, 3000 wide, whose camera follows a hero at 1500.
class MapTest : public FigureTest {
protected:
    void SetUp() override {
        FigureTest::SetUp();
        load(BATTLE_STAGE);
        units->mainHero = hero = add(1, KIND_HERO, 1500);
    }

    // The stage's fields are set before loadMap, because the lanes and the camera's framing depend
    // on the type and mode that hold when the map is loaded.
    void load(eBattleType type, int mode = 0, const std::string& name = "MAP_1") {
        battle->stage.type = type;
        battle->stage.mode = mode;
        battle->stage.mapWidth = 3000;
        map->loadMap(name);
    }
    // Steps the camera without running the battle, so the units stay where the test put them.
    // calDrawOrder runs once, before the frames, and so covers units added up to then. Any
    // positive time gives at least one frame, which film(0.01f) relies on. The hero is read anew
    // from units, so a test may clear it and have null passed on.
    void film(float seconds) {
        graphics->frameTime = 1.0f / framesPerSecond;
        units->calDrawOrder();
        for (int i = 0; i < seconds * framesPerSecond; ++i) map->setMapPos(units->mainHero);
    }
    float onScreen(float x) const { return map->toScreen({x, 0}).x; }

    Player* hero = nullptr;
};

TEST_F(MapTest, TheLanesLieOnTheGroundAndLowerBeforeTheGuildsBoss) {
    ASSERT_TRUE(map->mapAni);
    const float top = map->laneTop;
    EXPECT_EQ(top, map->groundLine);
    EXPECT_GT(map->laneBottom, top);
    EXPECT_FLOAT_EQ(map->groundCentre, (top + map->laneBottom) / 2);

    // The lanes alone move down, by 50; the ground line keeps the height it had in a stage.
    load(BATTLE_GUILD_BOSS);
    EXPECT_EQ(map->laneTop, top + 50);
    EXPECT_EQ(map->groundLine, top);
}

TEST_F(MapTest, TheCameraLooksAheadOfTheHeroOrCentresHim) {
    // The screen is 1280 wide, so 640 is its middle, while 440 leaves 200 more in front of the
    // hero than behind. At 1500 on a map of 3000 he is far enough from both ends that they don't
    // push the camera aside.
    const struct {
        eBattleType type;
        int mode;
        float heroOnScreen;
    } cases[] = {
        {BATTLE_STAGE, 0, 440},
        {BATTLE_INFINITY, 0, 440},
        {BATTLE_WARIGARI, 0, 640},
        {BATTLE_STAGE, STAGE_MODE_ESCAPE, 640},
    };
    for (const auto& c : cases) {
        load(c.type, c.mode);
        film(8);
        EXPECT_NEAR(onScreen(hero->pos.x), c.heroOnScreen, 1) << c.type << ' ' << c.mode;
        EXPECT_NEAR(map->toScreen({0, map->groundLine}).y, 420, 1);
    }
}

TEST_F(MapTest, TheCameraShowsNothingBeyondTheMapsEnds) {
    hero->pos.x = 0;
    film(3);
    EXPECT_NEAR(onScreen(0), 0, 0.01f);

    hero->pos.x = 3000;
    // With false a smaller width is ignored. If 2000 were taken, the point 3000 would lie 1000 to
    // the right of the screen's edge, at 2280 and not at 1280.
    map->setMapWidth(2000, false);
    film(3);
    EXPECT_NEAR(onScreen(3000), 1280, 0.01f) << "it only grows";

    // With true the map does shrink. At 800 it can't fill 1280, so both ends can't meet the
    // screen's edges, and the left one wins. Two frames are checked one by one, so a camera that
    // swings between the ends fails.
    map->setMapWidth(800, true);
    for (int frame = 0; frame < 2; ++frame) {
        map->setMapPos(hero);
        EXPECT_NEAR(onScreen(0), 0, 0.01f) << "narrower than the screen";
    }
}

TEST_F(MapTest, ATargetHasTheCameraForTwoSecondsOrWhileItIsHeld) {
    Player* const zombie = addZombie(2000);
    // With true the camera jumps onto the target. It then eases on to the look-ahead place beyond
    // 2000, so a position past 2000 after 1.9 seconds shows that the target still has it; on the
    // way back to the hero it would be falling toward 1700.
    map->setTarget(zombie, true);
    EXPECT_EQ(map->cameraPos.x, 2000);
    film(1.9f);
    EXPECT_GT(map->cameraPos.x, 2000);
    film(3);
    EXPECT_NEAR(onScreen(hero->pos.x), 440, 1);

    map->setTarget(zombie, false);
    // Six seconds are well over the usual two, so it is the hold that keeps the zombie in view.
    map->setTargetHold(true);
    film(6);
    EXPECT_NEAR(onScreen(zombie->pos.x), 440, 1);

    // A removed unit loses the camera although the hold is still set.
    zombie->removed = true;
    film(3);
    EXPECT_NEAR(onScreen(hero->pos.x), 440, 1);
}

TEST_F(MapTest, TeamFightsFrameThoseWhoFight) {
    // The goal of 1700 is midway between the hero at 1500 and this zombie at 1900. The invisible
    // one and the dying one stand further right and would pull the middle that way if they
    // counted.
    addZombie(1900);
    addZombie(2500)->invisible = true;
    addZombie(2700)->motion = MOTION_DIE;
    for (const auto& [type, zoom] : {std::pair{BATTLE_HERO, 1.0f}, {BATTLE_WORLD_BOSS, 0.75f}}) {
        load(type);
        film(8);
        EXPECT_NEAR(map->cameraPos.x, 1700, 1);
        EXPECT_NEAR(map->zoom, zoom, 0.001f);
    }
}

TEST_F(MapTest, AnEscapeZoomsOutAsThePursuerFallsBehind) {
    load(BATTLE_STAGE, STAGE_MODE_ESCAPE);
    units->boss = addZombie(0);
    // At 0.8 the screen's 1280 pixels show 1600 of the map, enough for a gap of 800; at 0.6 they
    // show about 2133, enough for 1500. getEscapeModePos sets the zoom's target itself, so no
    // frame has to pass.
    for (const auto& [behind, zoom] : {std::pair{0.0f, 1.0f}, {800, 0.8f}, {1500, 0.6f}}) {
        units->boss->pos.x = hero->pos.x - behind;
        map->getEscapeModePos();
        EXPECT_FLOAT_EQ(map->zoomTarget, zoom);
    }

    units->mainHero = nullptr;
    EXPECT_EQ(map->getEscapeModePos().x, map->cameraPos.x);
}

TEST_F(MapTest, WithoutAHeroItFollowsTheArmyOrTheFinger) {
    load(BATTLE_STAGE, STAGE_MODE_ARMY_ONLY);
    units->mainHero = nullptr;
    add(OBJECT_OWN_BASE, KIND_BASE_UNIT, 2400);
    addSoldier(1800);
    // The finger's place holds for the five seconds of scrollTime: at 4.9 the view is still on
    // 1000, and four seconds later it has gone to the soldier at 1800. The base at 2400 is further
    // ahead but doesn't draw the camera.
    map->scrollPos.x = 1000;
    map->scrollHold = true;
    map->scrollTime = 5;

    film(4.9f);
    EXPECT_NEAR(onScreen(1000), 440, 2);
    film(4);
    EXPECT_NEAR(onScreen(1800), 440, 2);
}

TEST_F(MapTest, AZoomStaysOrReturnsAfterItsHold) {
    map->setZoom(0, 0.5f, 1, MapManager::noReturn);
    film(1.1f);
    EXPECT_EQ(map->zoom, 0.5f);

    map->setZoom(0, 1, 0, MapManager::noReturn);
    map->setZoom(0, 0, 1, MapManager::noReturn);
    film(0.01f);
    EXPECT_EQ(map->zoom, map->defaultZoom) << "1 means the default, no time means at once, 0 means nothing";

    // A hold in place of noReturn makes the zoom go back: it is still 1.5 after 2.9 seconds and
    // exactly the default after 4.2.
    map->setZoom(1, 1.5f, 1, 2);
    film(2.9f);
    EXPECT_NEAR(map->zoom, 1.5f, 0.01f);
    film(1.3f);
    EXPECT_EQ(map->zoom, map->defaultZoom);
}

TEST_F(MapTest, FramesZoomAndShakeButAStoppedMapHoldsStill) {
    // At the map's left end the camera rests with the point 0 at the screen's 0, so whatever
    // onScreen(0) gives later is the shake alone.
    hero->pos.x = 0;
    auto& values = set.subs[5].frames[1].props;
    values[FRAME_CAMERA] = CAMERA_SHAKE;
    values[FRAME_CAMERA_SIZE] = 20;
    values[FRAME_CAMERA_TIME] = 500;
    const auto widestShake = [this](float frameTime) {
        float widest = 0;
        graphics->frameTime = frameTime;
        // Forty frames of a sixtieth last 0.67 seconds, longer than the shake's 500 milliseconds.
        // The second call below therefore sees all of it and the third sees none, while the first,
        // with no frame time, neither moves the map nor uses the shake up.
        for (int i = 0; i < 40; ++i) {
            map->setMapPos(hero);
            widest = std::max(widest, std::abs(onScreen(0)));
        }
        return widest;
    };

    map->playFrameEvent(&set, 5, 1);
    EXPECT_NEAR(widestShake(0), 0, 0.01f);
    EXPECT_NEAR(widestShake(1.0f / 60), 12, 7.1f);
    EXPECT_NEAR(widestShake(1.0f / 60), 0, 0.01f);

    values[FRAME_CAMERA] = CAMERA_ZOOM_AND_RETURN;
    // The size is in thousandths, so 1200 is a zoom of 1.2. The hold of -1 keeps it there,
    // although this kind of event otherwise returns.
    values[FRAME_CAMERA_SIZE] = 1200;
    values[FRAME_CAMERA_HOLD] = -1;
    map->playFrameEvent(&set, 5, 1);
    film(3);
    EXPECT_FLOAT_EQ(map->zoom, 1.2f);
}

TEST_F(MapTest, AMissingMapAndOddLayersStillDraw) {
    // The draws here have no result to compare: it is enough that they come back with a huge
    // offset, then with tiles of no width as well.
    for (KSSubAnimation& layer : map->mapAni->subs) layer.parallax = -2e7f;
    film(1);
    map->drawDownLayer();

    for (KSSubAnimation& layer : map->mapAni->subs) {
        for (AREAINFO& tile : layer.frames[0].areas) tile.rect.width = 0;
    }
    map->drawDownLayer();

    // The camera works from the stage's width and the hero, so it frames him as usual even when no
    // map was found.
    load(BATTLE_STAGE, 0, "MAP_none");
    film(3);
    map->drawDownLayer();
    map->drawUpLayer();
    EXPECT_NEAR(onScreen(hero->pos.x), 440, 1);
}
