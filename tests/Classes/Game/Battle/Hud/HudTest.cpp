/*
 * Plays a stage through the battle HUD by touch and key and checks what comes of it: units,
 * storage, cooldowns, the battle's marks and the account's switches. fight turns automatic play
 * off, starts the stage and waits until the hero stands; from there a tap goes to the middle of
 * the rectangle that the graphics hold for a button, so the button has to be registered there
 * first. Many tests then meet all conditions of an action but one, to show that this one decides.
 * The last fixture repeats the layout check on three shapes of screens.
 */
#include <string>
#include <vector>

#include "Classes/Game/Battle/Units/PlayerHero.h"
#include "tests/fixtures/FightTest.h"

namespace {

class Hud : public FightTest {
protected:
    // A press on the left place makes the hero retreat, one on the right place makes him advance.
    static constexpr Vec2 leftField{300, 380};
    static constexpr Vec2 rightField{900, 380};

    // By hand, from when the hero is on his feet.
    void fight(int chapter = 1, int row = 0) {
        // Both switches are kept in the account, so they are cleared before the stage starts. A
        // hero or a deck that acts by itself would disturb the counts and motions checked later.
        account->setAutoHero(false);
        account->setAutoGenArmy(false);
        startStage(chapter, row);
        // A stage without a hero counts as ready at once; otherwise the wait would never end
        // there.
        ASSERT_TRUE(playUntil([this] { return !hero() || hero()->motion == MOTION_IDLE; }));
    }
    Player* hero() const { return battle->mainHero(); }
    // Needs a hero on the field. The cast to a reference throws if he isn't a PlayerHero, which
    // ends the test instead of going on with a bad pointer.
    SkillInfo& heroSkill(int index) const { return *dynamic_cast<PlayerHero&>(*hero()).skillTable[index]; }
    void openAllSkills() {
        for (int index = 0; index < 3; ++index) heroSkill(index).set(SKILL_UNLOCKED, 1);
        // The skills were changed behind the HUD's back, so it is given the hero again to take
        // them up.
        hud->setNormalModeHeroInfo(hero(), false);
    }

    Vec2 middleOf(int button) {
        // A missing button fails the test but not the program: the tap then goes to the corner at
        // 0, 0.
        const Rect* const rect = graphics->getButtonRect(button, 0);
        EXPECT_TRUE(rect) << "no button " << button;
        return rect ? Vec2{rect->x + rect->width / 2, rect->y + rect->height / 2} : Vec2{};
    }
    void tapButton(int button) { tap(middleOf(button)); }

    // Both are needed, since a press is refused while the slot cools down or the storage is short.
    void makeReady(int slot) {
        hud->deployButton[slot].cooldownLeft = 0;
        hud->storage = hud->storageMax;
    }
    // Units are counted by id, so two slots with the same id would share one count.
    int unitsOf(int slot) const {
        return std::ranges::count(units().heroes(), hud->deployButton[slot].id, &Player::id);
    }
};

TEST_F(Hud, AButtonDeploysOnceItHasCooledDownAndIsPaidFor) {
    fight();
    InGameUI::tagUIBUTTONINFO& button = hud->deployButton[0];
    // A full storage leaves the cooldown as the one reason to refuse. The next step turns this
    // round: cooled down, but with nothing to pay.
    hud->storage = hud->storageMax;
    ASSERT_TRUE(button.isCooling());
    tapButton(0);
    EXPECT_EQ(unitsOf(0), 0);

    ASSERT_TRUE(playUntil([&] { return !button.isCooling(); }));
    hud->storage = 0;
    tapButton(0);
    EXPECT_EQ(unitsOf(0), 0);
    EXPECT_EQ(hero()->motion, MOTION_IDLE) << "a refusal ends the press too";

    ASSERT_TRUE(playUntil([&] { return hud->storage >= button.cost; }));
    button.cost = 13.16f;  // a building lowers it by a share, and 13 is shown
    // 13 is enough for a cost of 13.16, and the storage ends at exactly 0 and not at -0.16.
    hud->storage = 13;
    pressKey(platform::Key::Q);
    EXPECT_EQ(hud->storage, 0);
    // The payment shows at once, while the unit is counted after a frame has passed.
    play(1);
    EXPECT_EQ(unitsOf(0), 1);
    EXPECT_TRUE(button.isCooling());
    EXPECT_TRUE(battle->stage.failureMarks[FAILURE_ARMY_DEPLOYED]);

    // Cooldown and storage are in order again, so it is the limit of 1 that stops a second unit.
    makeReady(0);
    button.limit = 1;
    tapButton(0);
    EXPECT_EQ(unitsOf(0), 1);
}

TEST_F(Hud, BuildingsStrengthenWhatIsDeployedByTheirWholeBonus) {
    fight();
    const std::array buildings = {BUILDING_ATTACK, BUILDING_DEFENCE, BUILDING_HP};
    // Without the buildings the first unit has its plain values, from which the expected ones are
    // worked out.
    for (const int building : buildings) account->findBase(building)->set(PLAYER_OWNED, 0);
    const auto deployed = [this] {
        makeReady(0);
        tapButton(0);
        // This finds the first unit with the slot's id, so an earlier one of the same id must be
        // gone before the next is deployed. Empty entries in the list are passed over by giving
        // them the id 0.
        return std::ranges::find(units().units, hud->deployButton[0].id,
                                 [](const auto& unit) { return unit ? unit->id() : 0; })
            ->get();
    };
    Player* const plain = deployed();
    const std::array stats = {PLAYER_ATT, PLAYER_MIN_ATT, PLAYER_DEF, PLAYER_MAXHP};
    std::array<int, 4> expected{};
    // Read before the unit is removed, as the pointer can't be relied on afterwards. The division
    // drops fractions: 50 becomes 5250 / 100, which is 52.
    std::ranges::transform(stats, expected.begin(), [&](int stat) { return plain->get(stat) * 105 / 100; });
    plain->removed = true;
    // The frame lets the removed unit leave the list; otherwise the second search could return it
    // again.
    play(1);

    for (const int building : buildings) {
        account->findBase(building)->set(PLAYER_OWNED, 1);
        // The value is in hundredths of a percent, so 10500 is the 105 percent used above.
        account->findBase(building)->set(PLAYER_PRODUCTION, 10500);
    }
    std::array<int, 4> strengthened{};
    Player* const strong = deployed();
    std::ranges::transform(stats, strengthened.begin(), [&](int stat) { return strong->get(stat); });
    EXPECT_EQ(strengthened, expected);
}

TEST_F(Hud, OneFingerWalksTheHeroWhileAnotherDeploys) {
    fight();
    const float start = hero()->pos.x;
    press(rightField.x, rightField.y);
    play(10);
    makeReady(1);
    const Vec2 button = middleOf(1);
    press(button.x, button.y, 1);
    play(2);
    EXPECT_EQ(unitsOf(1), 1);
    EXPECT_EQ(hero()->motion, MOTION_WALK);
    EXPECT_GT(hero()->pos.x, start);
    move(button.x - 1, button.y, 1);
    EXPECT_FALSE(hero()->retreating) << "a finger on a button always slides";

    // The first finger still steers while the second rests on the button, so crossing to the left
    // turns the hero round.
    move(leftField.x, leftField.y);
    EXPECT_TRUE(hero()->retreating);
    release(button.x, button.y, 1);
    EXPECT_EQ(hero()->motion, MOTION_IDLE) << "any finger ends the walk";
}

TEST_F(Hud, AnAutomaticHeroWalksOnWhileThePlayerDeploys) {
    fight();
    hud->setAutoHero();
    const Vec2 button = middleOf(1);
    const auto walksOn = [this] { return hero()->motion == MOTION_WALK && !hero()->retreating; };
    press(leftField.x, leftField.y);
    EXPECT_TRUE(hero()->retreating) << "the field still steers him";
    release(leftField.x, leftField.y);
    EXPECT_TRUE(walksOn());

    for (const int state : {BATTLE_RUNNING, BATTLE_INFINITY_NEXT}) {
        press(rightField.x, rightField.y);
        // The state is written directly, without setState, so that the lift alone meets it and no
        // change of state runs. If such a lift left the finger marked as steering, the slide on
        // the button below would turn the hero back.
        battle->state = state;
        release(rightField.x, rightField.y);
        battle->state = BATTLE_RUNNING;

        press(button.x, button.y);
        move(button.x - 1, button.y);
        EXPECT_TRUE(walksOn()) << "after a lift in state " << state;
        release(button.x, button.y);
        EXPECT_TRUE(walksOn());
    }
}

TEST_F(Hud, LettingGoEndsTheWayBackInAnyStateAndMotion) {
    fight();
    openAllSkills();
    using platform::Key;
    const auto lift = [this] { release(leftField.x, leftField.y); };
    // In each case the hero is already walking back. The state changes before the lift, so the
    // lift arrives when the battle is no longer simply running. Two cases let go of a key although
    // a touch began the walk, and the one for the background has no lift at all: the pause must
    // end the walk by itself.
    const struct {
        const char* what;
        std::function<void()> letGo;
    } cases[] = {
        {"a popup", [&] { battle->setState(BATTLE_AUTO_RELEASE), lift(); }},
        {"a boss enters", [&] { battle->setState(BATTLE_BOSS_ENTERS), lift(); }},
        {"the last wave", [&] { battle->setState(BATTLE_LAST_WAVE), input.keyRelease(Key::Left); }},
        {"the background", [&] { hud->setPause(); }},
        {"a skill",
         [&] {
             // Without a cooldown the key fires at once. The assertion after it leaves just this
             // lambda, not the test, if it fails.
             heroSkill(0).cooldown = 0;
             pressKey(Key::Digit1);
             ASSERT_EQ(hero()->motion, MOTION_SKILL_1);
             input.keyRelease(Key::Left);
         }},
    };
    for (const auto& c : cases) {
        press(leftField.x, leftField.y);
        ASSERT_TRUE(playUntil([this] { return hero()->turnedBack; }, 3)) << c.what;
        c.letGo();
        EXPECT_FALSE(hero()->turnedBack || hero()->facingFlipped || hero()->retreating) << c.what;
        EXPECT_NE(hero()->motion, MOTION_WALK) << c.what;
        // Some cases haven't lifted the finger, so it is lifted here, before the next one presses
        // again.
        lift();
        battle->setState(BATTLE_RUNNING);
    }
}

TEST_F(Hud, FiveTapsWakeAStunnedHero) {
    fight();
    hero()->setMotion(MOTION_STUN);
    for (int taps = 0; taps < 5; ++taps) {
        EXPECT_EQ(hero()->motion, MOTION_STUN);
        // The press is sent without a lift, so after the fifth the finger is still down and the
        // hero walks off at once instead of standing idle.
        hud->touchPressButton(rightField.x, rightField.y, 0);
    }
    EXPECT_EQ(hero()->motion, MOTION_WALK);
}

TEST_F(Hud, ASkillFiresOnlyWhenReadyAndCoolsDownOnlyInPlay) {
    fight();
    openAllSkills();
    SkillInfo& skill = heroSkill(2);
    // A second left on the cooldown is enough to refuse the tap, and a refused skill must not
    // leave its mark on the stage.
    skill.cooldown = 1;
    tapButton(InGameUI::BUTTON_SKILL + 2);
    EXPECT_FALSE(battle->stage.failureMarks[FAILURE_SKILL_USED]);

    ASSERT_TRUE(playUntil([&] { return skill.cooldown <= 0; }));
    tapButton(InGameUI::BUTTON_SKILL + 2);
    EXPECT_LT(graphics->timeScale, 1);
    EXPECT_TRUE(battle->stage.failureMarks[FAILURE_SKILL_USED]);
    play(12);
    savePicture("hud_skill");
    // The stage's own speed is at least 1.2, so a scale above 1 means that the slow motion of the
    // cut-in is over and the speed has been restored.
    ASSERT_TRUE(playUntil([this] { return graphics->timeScale > 1; })) << "the cut-in ends";

    tapButton(InGameUI::BUTTON_PAUSE);
    // The cooldown is compared exactly: ten frames of pause must not take even a fraction from it.
    const float left = skill.cooldown;
    EXPECT_GT(left, 0);
    play(10);
    EXPECT_EQ(skill.cooldown, left);
}

TEST_F(Hud, KeysAndAutomaticPlayDeployNothingOutsidePlay) {
    chooseStage(1, 0);
    enterBattle();
    // The keys are pressed before the battle is ready for them, and play(1) carries the loading on
    // so that the loop can end.
    while (battle->state == BATTLE_LOADING) {
        pressKey(platform::Key::Q);
        pressKey(platform::Key::Digit1);
        play(1);
    }
    ASSERT_TRUE(reaches(BATTLE_RUNNING));

    tapButton(InGameUI::BUTTON_PAUSE);
    hud->autoArmy = true;
    // Everything else is in place for both ways of deploying, so the pause alone holds them back.
    // The count of 0 also covers the keys pressed while loading.
    makeReady(0);
    pressKey(platform::Key::Q);
    play(5);
    EXPECT_EQ(hud->deployButton[0].count, 0);
}

TEST_F(Hud, TheSpecialAttackHasOneFreeCharge) {
    fight();
    const int jewels = account->get(ACCOUNT_JEWEL);
    tapButton(InGameUI::BUTTON_SPECIAL);
    EXPECT_EQ(units().cannon->motion, MOTION_ATTACK_1);

    // Waiting for the attack to end makes sure that the second tap is refused for want of a charge
    // and not because the cannon is busy. The jewels must stay untouched by that refusal.
    ASSERT_TRUE(playUntil([this] { return units().cannon->motion != MOTION_ATTACK_1; }));
    tapButton(InGameUI::BUTTON_SPECIAL);
    EXPECT_NE(units().cannon->motion, MOTION_ATTACK_1);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels);
}

TEST_F(Hud, AutomaticDeploymentGoesRoundTheDeck) {
    fight();
    InGameUI::tagUIBUTTONINFO& complete = hud->deployButton[0];
    // This slot is full and costs more than the storage can hold. Automatic play has to pass it
    // over, or it would save up for it forever and the other slots would stay empty.
    complete.cooldownLeft = 0;
    complete.count = complete.limit;
    complete.cost = hud->storageMax + 1;  // it would wait for that
    tapButton(InGameUI::BUTTON_AUTO_ARMY);
    EXPECT_TRUE(account->getAutoGenArmy());
    EXPECT_TRUE(playUntil([this] {
        // The storage is refilled at each check, so the cooldowns alone set the pace. An id of -1
        // marks an empty slot, which has nothing to deploy.
        hud->storage = hud->storageMax;
        return std::ranges::all_of(hud->deployButton,
                                   [](const auto& b) { return b.id == -1 || b.count > 0; });
    }));
}

TEST_F(Hud, TheHeroPlaysByHimselfOnlyInAStageThatWasWon) {
    fight();
    account->getNowSubChapter()->set(STAGE_STATE, STAGE_OPEN);
    tapButton(InGameUI::BUTTON_AUTO_HERO);
    EXPECT_FALSE(hud->autoHero);
    play(20);
    savePicture("hud_message");

    account->getNowSubChapter()->set(STAGE_STATE, STAGE_CLEARED);
    tapButton(InGameUI::BUTTON_AUTO_HERO);
    EXPECT_TRUE(hero()->autoAdvance);
    EXPECT_TRUE(account->getAutoHero());

    // With repeated play switched on, the same tap changes the battle's state instead of simply
    // turning the hero's automatic play off.
    lobby->autoRepeat = true;
    tapButton(InGameUI::BUTTON_AUTO_HERO);
    EXPECT_EQ(battle->state, BATTLE_AUTO_RELEASE);
}

TEST_F(Hud, TheSpeedIsKeptAndNeverStopsTheClock) {
    // The setting is stored as text and must be there before the stage starts. -4 is out of range
    // and gives the lower speed, 1.2; the taps then go to 1 and back to 0.
    platform::Settings::Instance().setString("GAME_SPEED", "-4");
    fight();
    EXPECT_FLOAT_EQ(graphics->timeScale, 1.2f);
    for (const auto& [stored, scale] : {std::pair{"1", 1.5f}, std::pair{"0", 1.2f}}) {
        tapButton(InGameUI::BUTTON_SPEED);
        EXPECT_EQ(platform::Settings::Instance().getString("GAME_SPEED"), stored);
        EXPECT_FLOAT_EQ(graphics->timeScale, scale);
    }
}

TEST_F(Hud, TheVehicleComesOnceAndIsBoardedByItsPrompt) {
    // The vehicle has to be in the deck before the stage starts, or its button would have nothing
    // to bring.
    account->stageDeck.addVehicleSlot(&account->vehicles[0]);
    fight();
    play(framesPerSecond);
    // The short time, the combo gauge and the hits on the base serve the saved picture and are not
    // checked.
    battle->stage.timeLeft = 20;
    hero()->comboGauge = 2;
    units().myBase->wasHit = true;
    play(1);
    units().myBase->wasHit = true;
    play(15);
    savePicture("hud_alarms");

    tapButton(InGameUI::BUTTON_VEHICLE);
    ASSERT_TRUE(units().vehicle);
    const int id = units().vehicle->id();
    tapButton(InGameUI::BUTTON_VEHICLE);
    EXPECT_EQ(std::ranges::count(units().all(), id, &Player::id), 1);

    ASSERT_TRUE(playUntil([this] { return units().vehicle->motion == MOTION_VEHICLE_WAITS; }));
    // The prompt is drawn once the vehicle waits, so a frame has to pass before its text can be
    // found and tapped.
    play(1);
    tapText("탑승");
    EXPECT_TRUE(playUntil([this] { return hud->vehicleReady; }));
}

TEST_F(Hud, WithoutAHeroTheLeaderHasAButtonAndTheMapIsDragged) {
    // This stage has no hero, so fight returns without waiting for one.
    fight(1, 13);
    ASSERT_FALSE(hero());
    play(30);
    const float start = battle->map->cameraPos.x;
    press(rightField.x, rightField.y);
    const Vec2 button = middleOf(0);
    press(button.x, button.y, 1);
    move(button.x - 1, button.y, 1);
    EXPECT_EQ(battle->map->lastTouchX, rightField.x) << "the other finger doesn't drag it";
    // The drag goes from 900 to 300, so 600 pixels to the left, and must carry the camera more
    // than 500 to the right.
    move(leftField.x, leftField.y);
    release(leftField.x, leftField.y);
    play(30);
    EXPECT_GT(battle->map->cameraPos.x, start + 500);

    makeReady(InGameUI::BUTTON_LEADER);
    tapButton(InGameUI::BUTTON_LEADER);
    // The leader counts among the heroes on the field, yet he doesn't become the main hero, so the
    // map can still be dragged.
    EXPECT_EQ(unitsOf(InGameUI::BUTTON_LEADER), 1);
    EXPECT_FALSE(hero());
    // His cooldown stands still while he is on the field, hence the exact comparison after twenty
    // frames.
    const float left = hud->deployButton[InGameUI::BUTTON_LEADER].cooldownLeft;
    play(20);
    EXPECT_EQ(hud->deployButton[InGameUI::BUTTON_LEADER].cooldownLeft, left) << "while he is out";
    savePicture("hud_army_only");
}

// ---- The three shapes of screens ----

struct ScreenSize {
    int width;
    int height;
};

// GoogleTest finds this by its name and argument and then prints a failing size as 1280x720
// instead of raw bytes. It has to stay in the namespace of ScreenSize.
void PrintTo(const ScreenSize& size, std::ostream* out) { *out << size.width << "x" << size.height; }

class HudLayout : public Hud, public testing::WithParamInterface<ScreenSize> {
protected:
    // The constructor runs before SetUp, so the window has its size before the rest of the fixture
    // is set up.
    HudLayout() { openWindow(GetParam().width, GetParam().height); }
    // The pictures are told apart by width alone, so no two sizes in the list may share one.
    void look(const std::string& name) { savePicture(name + "_" + std::to_string(GetParam().width)); }
};

TEST_P(HudLayout, ButtonsLieOnTheScreenAndApart) {
    fight();
    openAllSkills();

    std::vector<Rect> rects;
    // The number of rectangles collected so far is also the next index, so the push at the end of
    // the loop is what moves it on. A null button ends it.
    while (const KSGraphics::ButtonRect* const button = graphics->getButtonRectByIdx(rects.size())) {
        const Rect& a = button->rect;
        EXPECT_TRUE(a.x >= 0 && a.y >= 0 && a.x + a.width <= graphics->screenWidth &&
                    a.y + a.height <= graphics->screenHeight)
            << button->id;
        for (const Rect& b : rects) {
            // The comparisons are strict, so buttons may touch: one that ends at 100 doesn't
            // overlap one that begins there.
            EXPECT_FALSE(a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height &&
                         b.y < a.y + a.height)
                << button->id;
        }
        rects.push_back(a);
    }

    hud->autoArmy = true;
    hud->setAutoHero();
    play(14 * framesPerSecond);
    look("hud");
    hud->setPause();
    play(2 * framesPerSecond);
    look("pause");
    hud->doButtonPause(InGameUI::PAUSE_RESUME);
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(until([this] { return hud->subState == 6; }));
    play(2 * framesPerSecond);
    look("victory");
}

INSTANTIATE_TEST_SUITE_P(Screens, HudLayout,
                         testing::Values(ScreenSize{1280, 720}, ScreenSize{1024, 768},
                                         ScreenSize{1600, 720}));

}  // namespace
