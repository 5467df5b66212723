/*
 * Checks how replies about heroes, units and gear change the account's totals and history
 * counters, the records of heroes and units, and the hero screen. The first two tests look at the
 * account and its records alone. The last one sends the same series of replies without the screen,
 * with it, and with a skill chosen on it, since the handlers must cope with all three.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "tests/fixtures/ReplyTest.h"

class HeroReplies : public ReplyTest {};

TEST_F(HeroReplies, ChangeTheAccountsValues) {
    // The numbers are new totals, not differences. The gold values differ from row to row, so a
    // reply that changes nothing can't pass on the value of the one before.
    const struct {
        ServerMessage message;
        int slot;
        int value;
    } values[] = {
        {success(Message::GearInvenExpandResult).u32(70), ACCOUNT_JEWEL, 70},
        {success(Message::SellGearResult).u32(1).u32(900), ACCOUNT_GOLD, 900},
        {success(Message::GearLevelUpResult).u32(800).u8(1).u32(2), ACCOUNT_GOLD, 800},
        {success(Message::GearGradeUpResult).u32(700), ACCOUNT_GOLD, 700},
    };
    for (const auto& c : values) {
        reply(c.message);
        EXPECT_EQ(account->get(c.slot), c.value);
    }
    // The reply holds nothing but the jewels; the client counts the expansion itself.
    EXPECT_EQ(account->get(ACCOUNT_GEAR_EXPANSIONS), 1);

    const struct {
        ServerMessage message;
        eHistoryType counter;
    } counters[] = {
        {success(Message::UnitEnchantResult).u32(1).u8(2).u8(3), HISTORY_UNIT_ENCHANTS},
        {success(Message::UnitEvolutionResult).u32(1).u8(2), HISTORY_UNIT_EVOLUTIONS},
        {success(Message::GearEnchantRequest).u32(1).u32(2).u8(3).u8(4), HISTORY_GEAR_ENCHANTS},
    };
    for (const auto& c : counters) {
        reply(c.message);
        EXPECT_EQ(account->histories[c.counter], 1) << c.counter;
    }
    // None of the three rows names this counter. It was raised by one of the replies above, and
    // must have been raised just once.
    EXPECT_EQ(account->histories[HISTORY_GEAR_EVOLUTIONS], 1);
}

TEST_F(HeroReplies, OpenHeroesAndUnits) {
    constexpr int cells = 66013;  // ten of them open the unit
    PlayerInfo& hero = *account->heroes.back();
    // The number of skills decides the length of the reply below: with two of them, 4 + 3 + 2 + 16
    // = 25 bytes follow the level.
    PlayerInfo& unit = *account->findUnit(1013);  // has two skills
    // Both are made unowned first, or the replies would have nothing to show.
    hero.set(PLAYER_OWNED, 0);
    unit.set(PLAYER_OWNED, 0);
    account->addItem(cells, 12, 1);

    reply(success(Message::HeroOpenResult).u32(60).u64(1).u32(hero.get(PLAYER_ID)).u8(5).zeros(92));
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), 60);
    EXPECT_TRUE(hero.get(PLAYER_OWNED));
    EXPECT_EQ(hero.get(PLAYER_LEVEL), 5);

    // Behind the level: experience, three grades, a byte for each skill, and two times.
    reply(success(Message::UnitOpenResult).u64(2).u32(unit.get(PLAYER_ID)).u8(6).zeros(4 + 3 + 2 + 16));
    EXPECT_TRUE(unit.get(PLAYER_OWNED));
    EXPECT_EQ(unit.get(PLAYER_LEVEL), 6);
    // The reply has marked the unit as owned but left the twelve cells alone. Opening takes ten,
    // 12 - 10 = 2; if the reply took them as well, they would be paid for twice.
    unit.doOpen(true);  // the screen pays for it only now
    EXPECT_EQ(account->getItemAmount(cells), 2);
}

// Levels are the screen's own matter, but for the skills'.
TEST_F(HeroReplies, ReachTheScreenWhenItIsThere) {
    SkillInfo& skill = account->heroes[0]->skills[0];
    // The gold is 400 in all rounds, screen or not, because the unit's skill reply comes after the
    // hero's with its 500.
    const auto levelUps = [&] {
        reply(success(Message::HeroLevelUpResult).u8(1).u32(2));
        reply(success(Message::UnitLevelUpResult).u8(1).u32(2));
        reply(success(Message::HeroGearChangeResult));
        reply(success(Message::HeroSkillLevelUpResult).u32(500).u8(4));
        reply(success(Message::UnitSkillLevelUpResult).u32(400).u8(5));
        reply(success(Message::GearEnchantRequest).u32(1).u32(2).u8(3).u8(4));
        EXPECT_EQ(account->get(ACCOUNT_GOLD), 400);
    };
    levelUps();

    // The first round had no screen to reach. The second has one, but runs before levelledSkill is
    // set.
    auto& screen = lobby->makeScreen<LobbyHeroManager>();
    levelUps();
    screen.levelledSkill = &skill;
    levelUps();
    // The two skill replies send 4 and then 5, so levelledSkill has to outlast the first of them.
    EXPECT_EQ(skill.get(SKILL_LEVEL), 5);
    EXPECT_EQ(screen.enchantResult, 3);
}
