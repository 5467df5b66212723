/*
 * Plays the tutorials that run in battles, with a player who obeys them row by row. playsTo() is
 * the loop: it lets the game settle, asks its condition, and otherwise has obey() walk, tap or
 * wait as the dialogue's state demands. The tests bring an account to the point where a tutorial
 * is due, play up to a row, and often remove or kill what the tutorial counts on. It must then
 * still end, or leave the battle to be won or lost. Row numbers refer to the tutorial's own table,
 * so a change there moves them.
 */
#include <functional>
#include <optional>
#include <set>
#include <string>

#include "Classes/Game/Dialogue/Staging.h"
#include "tests/fixtures/ModeTest.h"

namespace {

constexpr int rescueStage = 3;
// mainHero can be null here, so distances are measured from the base instead.
constexpr int stageWithoutHero = 17;

// A player who has just one tutorial left, and does what its lines tell him.
class BattleTutorial : public ModeTest {
protected:
    void SetUp() override {
        // This passes over ModeTest and goes straight to ScreenTest, which is why battle and hud
        // are fetched here.
        ScreenTest::SetUp();
        battle = GameManager::Instance();
        hud = InGameUI::Instance();
    }

    void startFirstBattle() {
        server.order("known beginner Player");
        startTitle();
        ASSERT_TRUE(leavesTitle());
        ASSERT_TRUE(reaches(BATTLE_TUTORIAL));
        // Asking for the list also empties it, so later checks concern only what the battle itself
        // sends.
        server.order("received");
    }
    void logInBefore(eTutorial tutorial, std::initializer_list<const char*> orders = {}) {
        // Each tutorial has one bit, set once it's finished. The mask sets all bits but one: for
        // number 3 it is ~8, or 4294967287.
        server.order("tutorials " + std::to_string(~(1u << tutorial)));
        for (const char* order : orders) server.order(order);
        enterHome();
    }
    void openStage(int row) {
        network->SendStageStartRequest(0, row);
        // The test chooses the stage and enters the battle itself, so nothing else may follow the
        // reply.
        network->setPostAction(nullptr);
        ASSERT_TRUE(settles());
        chooseStage(0, row);
        enterBattle();
        ASSERT_TRUE(reaches(BATTLE_TUTORIAL));
        server.order("received");
    }

    bool isAt(int row) const {
        // A row counts only while its task is under way, not while its finished text waits for a
        // tap or the next row is being fetched.
        return dialogue()->getStep() == row && dialogue()->state != DialogueManager::TUTORIAL_NEXT_ROW &&
               dialogue()->state != DialogueManager::TUTORIAL_SPOKEN;
    }
    bool playsTo(const std::function<bool()>& isMet) {
        for (int turn = 0; turn < 4000 && settles(); ++turn) {
            // The condition is asked before the check for the end, because the end may be just
            // what is waited for. If the tutorial ends without meeting it, the loop stops at once
            // instead of using up its turns.
            if (isMet()) return true;
            if (!dialogue()->isTutorialRunning()) break;
            obey();
        }
        ADD_FAILURE() << "tutorial " << dialogue()->getDialogueId() << " is at row " << dialogue()->getStep();
        return false;
    }
    bool playsToRow(int row) {
        return playsTo([=, this] { return isAt(row); });
    }
    bool playsToItsEnd() {
        return playsTo([this] { return !dialogue()->isTutorialRunning(); });
    }

    void obey() {
        const bool isScripted = dialogue()->state == DialogueManager::TUTORIAL_SCRIPTED;
        // Outside scripted rows this lifts the finger, so that a tap below isn't a second touch
        // beside a held one.
        walkTo(isScripted ? goal() : nullptr);
        if (const auto lit = dialogue()->targetRect()) {
            litButtons.insert(graphics->tutorialButton);
            tap({lit->x + lit->width / 2, lit->y + lit->height / 2});
        } else if (dialogue()->state == DialogueManager::TUTORIAL_SPOKEN) {
            tap(graphics->screenCentre);
        } else {
            // With nothing to tap, time has to pass; a held finger moves the hero meanwhile.
            play(1);
        }
    }
    const Player* goal() const {
        const Player* const coin = Staging::findUnit(ITEM_GOLD);
        // A coin comes before all other goals, but one that is already being removed can't be
        // collected again.
        if (coin && coin->motion != MOTION_REMOVE) return coin;
        if (dialogue()->isTutorialAt(TUTORIAL_FIRST_BATTLE, 10)) return Staging::findUnit(ZOMBIE_DIGGER);
        if (dialogue()->isTutorialAt(TUTORIAL_FIRST_BATTLE, 33)) return units().boss;
        if (!dialogue()->isTutorialRunning(TUTORIAL_RESCUE)) return nullptr;

        // Walking off to the enemy's base at row 9 leaves the civilian behind.
        if (isAt(9) && strays) return units().enemyBase;
        return civilian() ? civilian() : Staging::findUnit(OBJECT_RESCUE_BOOTH);
    }
    // He holds a side of the screen until the hero is there.
    void walkTo(const Player* unit) {
        const Player* const hero = battle->mainHero();
        // Without a hero or a goal the gap is 0, which means standing still.
        const float gap = hero && unit ? unit->pos.x - hero->pos.x : 0;
        // With the hero at 400, a goal at 415 is near enough and no side is held; one at 500 holds
        // the right side, at 1000.
        const std::optional<float> side =
            std::abs(gap) < 20 ? std::nullopt : std::optional(gap > 0 ? 1000.0f : 300.0f);
        // A finger that already rests on the right side stays down. Otherwise the old touch is
        // released before the new one begins.
        if (side == finger) return;

        if (finger) release(*finger, 300);
        if (side) press(*side, 300);
        finger = side;
    }

    Player* civilian() const { return units().escortList.empty() ? nullptr : units().escortList.front(); }
    int count(int id) const { return static_cast<int>(std::ranges::count(units().all(), id, &Player::id)); }
    static void fell(Player& unit) {
        unit.set(PLAYER_HP, 0);
        // A motion that is locked at this moment mustn't hold up the death.
        unit.canChangeMotion = true;
        unit.setMotion(MOTION_DIE);
    }

    // Where the screen is held, or empty if it isn't. Only walkTo() changes it, so it has to match
    // the real touch.
    std::optional<float> finger;
    // obey() collects every button it was told to tap; a test can compare them afterwards.
    std::set<int> litButtons;
    bool strays = false;  // from the civilian
};

// ---- The first battle ----

TEST_F(BattleTutorial, TheFirstBattleLeadsHomeAndIsNoStageForTheServer) {
    ASSERT_NO_FATAL_FAILURE(startFirstBattle());
    ASSERT_TRUE(playsToRow(12));
    // The reference is used up to row 18, so the zombie must outlive the duel.
    const Player& zombie = *Staging::findUnit(ZOMBIE_DIGGER);
    EXPECT_EQ(zombie.moveSpeed, 0);

    ASSERT_TRUE(playsToRow(18));
    // The combo proves that blows have landed, yet the zombie has lost no health.
    EXPECT_GT(units().mainHero->comboCount, 0);
    EXPECT_EQ(zombie.get(PLAYER_HP), zombie.get(PLAYER_MAXHP));
    EXPECT_EQ(zombie.get(PLAYER_RES_KNOCKBACK), 5000);

    ASSERT_TRUE(playsToRow(33));
    EXPECT_EQ(litButtons, (std::set{0, 1, 2, 3, 4, 7, 14}));
    for (const int lent : {1033, 1044, 1045, 1047}) EXPECT_EQ(count(lent), 1) << lent;
    EXPECT_FALSE(graphics->tutorialMode) << "all buttons work from here on";

    ASSERT_TRUE(playsToRow(45));
    play(2);
    EXPECT_EQ(count(1057) + count(1058), 2);
    EXPECT_EQ(units().mainHero->id(), 1);
    EXPECT_EQ(units().mainHero->hpPercent(), 100);

    ASSERT_TRUE(playsToItsEnd());
    // Number 80 is the report of a finished tutorial.
    EXPECT_TRUE(hears("80"));
    EXPECT_EQ(arrival(), LOBBY_HOME);
    EXPECT_FALSE(account->stageDeck.getSlot(2)) << "the units were only lent";
    expectSameAfterNewLogin();
    EXPECT_TRUE(account->getTutorialFinish(TUTORIAL_FIRST_BATTLE));
}

TEST_F(BattleTutorial, OnlyTheLitButtonAndItsKeyAnswer) {
    using platform::Key;
    ASSERT_NO_FATAL_FAILURE(startFirstBattle());
    const auto pressKeys = [this](std::initializer_list<Key> keys) {
        for (const Key key : keys) pressKey(key);
        // Two frames let the keys take effect before anything is checked.
        play(2);
    };
    // Jumps over the earlier rows; after three seconds the text is complete and waits for a tap,
    // which no key may replace.
    dialogue()->goOnAfter(26);
    play(framesPerSecond * 3);
    pressKeys({Key::Q, Key::W, Key::E, Key::R, Key::T, Key::Digit1, Key::Back});
    EXPECT_EQ(dialogue()->state, DialogueManager::TUTORIAL_SPOKEN);

    ASSERT_TRUE(playsToRow(28));
    // W is missing on purpose: it belongs to the lit button, and further down it alone moves the
    // tutorial on.
    pressKeys({Key::Q, Key::E, Key::R, Key::T, Key::Digit1, Key::Back});
    // The plus signs turn the enumerators into ints, since the list needs a single type.
    for (const int button : {2, +InGameUI::BUTTON_PAUSE, +InGameUI::BUTTON_SPEED}) {
        const Rect area = *graphics->getFixedButtonArea(button);
        tap({area.x + area.width / 2, area.y + area.height / 2});
    }
    EXPECT_TRUE(isAt(28));
    EXPECT_EQ(hud->speedLevel, 0);
    for (const auto& button : hud->deployButton) EXPECT_EQ(button.count, 0);

    pressKeys({Key::W});
    EXPECT_TRUE(isAt(29));
}

TEST_F(BattleTutorial, TheFirstBattleEndsWithoutHeroAndDeck) {
    ASSERT_NO_FATAL_FAILURE(startFirstBattle());
    // With neither a hero to steer nor a unit to deploy, the rows that ask for them must pass by
    // themselves.
    units().mainHero->removed = true;
    hud->deployButton[0].reset();
    ASSERT_TRUE(playsToRow(33));
    units().boss->removed = true;
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(arrival(), LOBBY_HOME);
}

TEST_F(BattleTutorial, TheDuelEndsWithoutItsZombie) {
    ASSERT_NO_FATAL_FAILURE(startFirstBattle());
    dialogue()->goOnAfter(8);
    ASSERT_TRUE(playsToRow(18));
    // A tutorial that skips its duel mustn't leave the battle halted.
    EXPECT_FALSE(dialogue()->pauseBattle);
}

// ---- The artillery ----

TEST_F(BattleTutorial, TheCannonClearsItsTargetsForFreeAndTheBattleFollows) {
    logInBefore(TUTORIAL_ARTILLERY);
    for (const int stage : {0, stageWithoutHero}) {
        SCOPED_TRACE(stage);
        // The first round finished the tutorial, so it has to be made due again for the second
        // stage.
        account->setTutorialFinish(TUTORIAL_ARTILLERY, false);
        ASSERT_NO_FATAL_FAILURE(openStage(stage));
        ASSERT_TRUE(playsToRow(2));
        const Player& front = *(units().mainHero ? units().mainHero : units().myBase);
        EXPECT_EQ(count(ZOMBIE_DIGGER), 10);
        for (const Player* const unit : units().all()) {
            if (unit->id() != ZOMBIE_DIGGER) continue;
            // All ten stand between 399 and 851 in front of the hero or the base.
            EXPECT_NEAR(unit->pos.x - front.pos.x, 625, 226);
        }

        ASSERT_TRUE(playsToItsEnd());
        EXPECT_TRUE(hears("80"));
        ASSERT_TRUE(reaches(BATTLE_RUNNING));
        EXPECT_EQ(count(ZOMBIE_DIGGER), 0);
        // The shot of the tutorial used up neither the special nor the free one.
        EXPECT_EQ(battle->stage.get(STAGE_INFO_SPECIALS), 1);
        EXPECT_EQ(battle->stage.get(STAGE_INFO_FREE_SPECIAL), 1);
        EXPECT_TRUE(!units().mainHero || units().mainHero->canChangeMotion);
        // The next round opens another stage, so this battle has to be cleared away first.
        battle->releaseGameRes();
    }
}

TEST_F(BattleTutorial, ALostCannonIsNotWaitedFor) {
    logInBefore(TUTORIAL_ARTILLERY);
    ASSERT_NO_FATAL_FAILURE(openStage(0));
    ASSERT_TRUE(playsToRow(5));
    fell(*units().cannon);
    EXPECT_TRUE(playUntil([this] { return !isAt(5); }, 1));
}

// ---- The rescue ----

class RescueTutorial : public BattleTutorial {
protected:
    void SetUp() override {
        BattleTutorial::SetUp();
        server.order("known beginner Player");
        logInBefore(TUTORIAL_RESCUE, {"cleared 1 3"});
        // It asserts inside, and after a fatal failure in SetUp gtest doesn't run the test's body.
        openStage(rescueStage);
    }
};

TEST_F(RescueTutorial, ACivilianWhoIsLeftBehindIsFetchedAndTheStageIsWon) {
    const float time = battle->stage.timeLeft;
    strays = true;
    ASSERT_TRUE(playsToRow(11));
    EXPECT_EQ(civilian()->motion, MOTION_STUN);
    EXPECT_TRUE(hears("80"));

    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(battle->state, BATTLE_WON);
    EXPECT_EQ(battle->stage.rescued, 1);
    // Compared exactly, because the clock must not move at all during the tutorial.
    EXPECT_EQ(battle->stage.timeLeft, time);
    ASSERT_TRUE(showsResult());
    EXPECT_TRUE(hears("29"));
}

TEST_F(RescueTutorial, TheCivilianCutsABoxShort) {
    ASSERT_TRUE(playsTo([this] { return civilian() != nullptr; }));
    dialogue()->goOnAfter(7);
    play(framesPerSecond);
    // A leap of 800 leaves the civilian behind while the box of the row before is still open; his
    // own line has to replace it.
    units().mainHero->pos.x += 800;
    play(2 * framesPerSecond);
    EXPECT_TRUE(label("주저앉았어요"));
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(battle->state, BATTLE_WON);
}

TEST_F(RescueTutorial, EndsWithoutItsBooth) {
    // goal() then finds neither booth nor civilian, so the player just stands there.
    Staging::findUnit(OBJECT_RESCUE_BOOTH)->removed = true;
    ASSERT_TRUE(playsToItsEnd());
    EXPECT_EQ(battle->state, BATTLE_WON);
}

TEST_F(RescueTutorial, AfterADeathTheDefeatAnswersAndTheRetryIsAPlainBattle) {
    const struct {
        int row;
        // Looked up when it's needed, since each round has a battle with new units.
        std::function<Player*()> victim;
    } deaths[] = {
        {7, [this] { return Staging::findUnit(OBJECT_RESCUE_BOOTH); }},
        {9, [this] { return civilian(); }},
        {5, [this] { return units().mainHero; }},
    };
    for (const auto& death : deaths) {
        SCOPED_TRACE(death.row);
        // The first round uses the battle from SetUp. Later ones start from a defeat and need the
        // tutorial due and the stage opened anew.
        if (battle->isDecided()) {
            account->setTutorialFinish(TUTORIAL_RESCUE, false);
            ASSERT_NO_FATAL_FAILURE(openStage(rescueStage));
        }
        // Being at the row isn't enough, as the victim may appear later than its row begins.
        ASSERT_TRUE(playsTo([&] { return isAt(death.row) && death.victim(); }));
        // A finger still held would carry over into the next battle.
        walkTo(nullptr);
        fell(*death.victim());
        ASSERT_TRUE(reaches(BATTLE_LOST));
        EXPECT_FALSE(dialogue()->isTutorialRunning());
    }

    constexpr Vec2 retryKey{440, 538};
    // The key is tapped again and again, since it may not answer as soon as the battle is lost.
    ASSERT_TRUE(until([&] {
        tap(retryKey);
        return battle->state != BATTLE_LOST;
    }));
    EXPECT_TRUE(reaches(BATTLE_RUNNING));
}

// ---- The infinity battle ----

TEST_F(BattleTutorial, TheFirstWonFloorIsExplainedAndItsKeysAnswerAfterwards) {
    logInBefore(TUTORIAL_INFINITY_BATTLE);
    enter(nullptr, LOBBY_INFINITY);
    tapText("자동 편성");
    ASSERT_TRUE(settles());
    play(2);
    tapText("전투 시작");
    ASSERT_TRUE(fights());
    // The win is forced; how the fight goes doesn't matter here, only what the won floor explains.
    battle->setState(BATTLE_WON);
    ASSERT_TRUE(until([this] { return dialogue()->isTutorialRunning(TUTORIAL_INFINITY_BATTLE); }));

    ASSERT_TRUE(playsToItsEnd());
    ASSERT_TRUE(until([this] {
        // Messages may lie over the result and are confirmed one by one until the key to the next
        // floor shows.
        if (label("확인")) tapText("확인");
        return label("올라가기") != nullptr;
    }));
    tapText("올라가기");
    EXPECT_TRUE(until([this] { return battle->state != BATTLE_WON; }));
    EXPECT_TRUE(account->getTutorialFinish(TUTORIAL_INFINITY_BATTLE));
}

}  // namespace
