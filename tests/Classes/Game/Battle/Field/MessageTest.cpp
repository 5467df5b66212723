/*
 * Adds battle messages straight to their manager and checks which type and row they get, how long
 * they live and when one takes another's place. The messages sit in a fixed pool of slots, and
 * shown lists the types of the living ones in slot order, so the whole pool can be compared at
 * once. The HUD's resources are loaded in SetUp, because a message without art ends at once.
 */
#include "tests/fixtures/FigureTest.h"

using Types = std::vector<int>;

class MessageTest : public FigureTest {
protected:
    void SetUp() override {
        FigureTest::SetUp();
        hud->loadRes();
        messages = battle->messages.get();
    }

    Types shown() const {
        Types types;
        for (const GameMessage& message : messages->slots) {
            if (message.alive) types.push_back(message.type);
        }
        return types;
    }

    static constexpr Vec2 place{600, 300};
    GameMessageManager* messages = nullptr;
};

TEST_F(MessageTest, ANumbersLookTellsWhatHappenedToWhom) {
    const Player* const soldier = addSoldier(100);
    const Player* const zombie = addZombie(900);
    // Damage without a unit counts as the own side's. The critical flag matters for damage alone:
    // the heal and the miss pass true as well and still get their own types.
    const struct {
        int value;
        bool critical;
        const Player* unit;
        int type;
    } cases[] = {
        {-5, false, zombie, MSG_ENEMY_DAMAGE}, {-5, false, soldier, MSG_OWN_DAMAGE},
        {-5, false, nullptr, MSG_OWN_DAMAGE},  {-5, true, zombie, MSG_CRITICAL},
        {5, true, zombie, MSG_HEAL},           {0, true, zombie, MSG_MISS},
    };
    for (const auto& c : cases)
        EXPECT_EQ(messages->addDamageMessage(c.value, c.critical, c.unit, place)->type, c.type) << c.value;

    playSeconds(0.3f);
    EXPECT_EQ(shown().size(), std::size(cases));
    playSeconds(1);
    EXPECT_EQ(shown(), Types{});
}

TEST_F(MessageTest, AMissPlaysBothItsRows) {
    // This points at a slot of the pool, so the change from the first row to the second can be
    // watched on the same message.
    const GameMessage* const miss = messages->addDamageMessage(0, false, nullptr, place);
    EXPECT_EQ(miss->row, UI_ROW_MISS);
    ASSERT_TRUE(playUntil([&] { return miss->row == UI_ROW_MISS_END; }));
    play(5);
    EXPECT_TRUE(miss->alive);
}

TEST_F(MessageTest, NoneComesFarOffTheScreenOrBeyondThePool) {
    // The margin is 200 on both sides of the 1280 wide screen: -200 and 1480 are still accepted
    // below, while one pixel further is refused.
    for (const float x : {-201.0f, 1481.0f})
        EXPECT_FALSE(messages->addDamageMessage(-1, false, nullptr, {x, 0}));
    for (int i = 0; i < GameMessageManager::maxMessages; ++i)
        ASSERT_TRUE(messages->addDamageMessage(-1, false, nullptr, {i % 2 ? -200.0f : 1480.0f, 0}));

    // A full pool refuses the newcomer and displaces nothing. The three calls after this one are
    // judged by the list of types, which has to stay as it was.
    EXPECT_FALSE(messages->addWarning(UI_ROW_WAVE_BANNER));
    messages->addComboMessage(1);
    messages->addHeroLowHpMessage(20);
    messages->addReadyMessage();
    EXPECT_EQ(shown(), Types(GameMessageManager::maxMessages, MSG_OWN_DAMAGE));

    messages->removeAll();
    EXPECT_EQ(shown(), Types{});
}

TEST_F(MessageTest, TheCombosTakeTurnsInOnePlaceAndOnlyANewOneStartsAnew) {
    const GameMessage& combo = messages->slots[0];
    // Five frames put the running message's clock above zero, so a clock at 0 right after the call
    // means that it began anew.
    const auto restarts = [&](auto add) {
        play(5);
        add();
        return combo.ticker.main.totalMs == 0;
    };

    messages->addComboMessage(-1);
    EXPECT_FALSE(restarts([&] { messages->addComboMessage(0); }));
    EXPECT_TRUE(restarts([&] { messages->addComboMessage(2); }));
    EXPECT_TRUE(restarts([&] { messages->addMaxComboMessage(); }));
    EXPECT_FALSE(restarts([&] { messages->addMaxComboMessage(); }));
    // Both calls come without a frame between them and must leave one message, not two side by
    // side.
    messages->addComboAttackMessage();
    messages->addComboMessage(1);  // within the same frame
    EXPECT_EQ(shown(), Types{MSG_COMBO});

    // Once the battle is won, a further combo message no longer changes what is shown.
    battle->setState(BATTLE_WON);
    messages->addMaxComboMessage();
    EXPECT_EQ(shown(), Types{MSG_COMBO});
}

TEST_F(MessageTest, AWarningOfLowHpOnlyChangesItsNumber) {
    messages->addHeroLowHpMessage(25);
    play(5);
    messages->addHeroLowHpMessage(12);

    EXPECT_EQ(shown(), Types{MSG_LOW_HP});
    EXPECT_EQ(messages->slots[0].value, 12);
    // The clock runs on while the number changes, so repeated hits don't throw the warning back to
    // its first frame.
    EXPECT_GT(messages->slots[0].ticker.main.totalMs, 0);
}

TEST_F(MessageTest, TheReadyBannerGoesByTheBattleAndTakesItsSetAlong) {
    const GameMessage& banner = messages->slots[0];
    // The banners follow each other without waiting for the last to end. Each call takes over the
    // same slot, which is why the list still holds a single entry.
    for (const auto& [type, row] : {std::pair{BATTLE_STAGE, 0}, {BATTLE_HERO, 4}, {BATTLE_CAMP, 0}}) {
        battle->stage.type = type;
        messages->addReadyMessage();
        play(5);
        EXPECT_EQ(shown(), Types{MSG_READY});
        EXPECT_EQ(banner.row, row);
        EXPECT_TRUE(banner.postPaint);
    }

    // The banner's animation set stays loaded while the banner lives and is released with it, so
    // nothing else may count on finding it later.
    EXPECT_TRUE(graphics->findAnimation("msg_ready"));
    ASSERT_TRUE(playUntil([&] { return !banner.alive; }));
    EXPECT_FALSE(graphics->findAnimation("msg_ready"));
}

TEST_F(MessageTest, WithoutArtEachEndsAtOnce) {
    hud->releaseRes();
    messages->addDamageMessage(-1, false, nullptr, place);
    messages->addDamageMessage(0, false, nullptr, place);
    messages->addComboMessage(1);
    messages->addHeroLowHpMessage(1);
    play(2);
    EXPECT_EQ(shown(), Types{});
}
