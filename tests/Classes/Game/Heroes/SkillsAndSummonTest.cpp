/*
 * Checks the skill, costume and summon tabs of the hero screen. The fixture logs in straight to
 * that screen, selects a hero and opens a tab; the tests call the button handlers and let the
 * server answer before they compare the records. Costumes are compared with the gear that the
 * account owns, which the screen looks up anew as frames pass.
 */
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "tests/fixtures/ScreenTest.h"

namespace {

class SkillsAndSummonTest : public ScreenTest {
protected:
    PlayerInfo& open(int code, int tabKey) {
        logIn(LOBBY_HEROES);
        screen = lobby->screen<LobbyHeroManager>();
        // The hero comes before the tab, because selecting a hero can switch the tab.
        screen->setHeroInfo(account->findHero(code));
        screen->doButtonTap(tabKey);
        frames(2);
        return *account->findHero(code);
    }

    LobbyHeroManager* screen = nullptr;
};

}  // namespace

TEST_F(SkillsAndSummonTest, ASkillIsPaidOnceAndStopsAtItsOwnersLevel) {
    PlayerInfo& hero = open(1, LobbyHeroManager::TAB_SKILLS);
    SkillInfo& skill = hero.skills[0];
    // The cost is read before the level-up, as it belongs to the current level. Two calls in a row
    // may take it just once.
    const int goldLeft = account->get(ACCOUNT_GOLD) - skill.getLevelupCost();
    screen->doButtonSkillLevelUp(&skill, false);
    screen->doButtonSkillLevelUp(&skill, false);  // the first is unanswered
    ASSERT_TRUE(settles());
    EXPECT_EQ(skill.get(SKILL_LEVEL), 2);
    EXPECT_EQ(account->get(ACCOUNT_GOLD), goldLeft);

    // With true the skill rises as far as its owner's level. One more try there sends no request
    // and leaves a message instead.
    screen->doButtonSkillLevelUp(&skill, true);
    ASSERT_TRUE(settles());
    EXPECT_EQ(skill.get(SKILL_LEVEL), hero.get(PLAYER_LEVEL));
    screen->doButtonSkillLevelUp(&skill, false);
    EXPECT_FALSE(network->isWaiting());
    EXPECT_FALSE(lobby->messages.empty());

    // A unit's passive skills stand behind a gap.
    SkillInfo& passive = account->findUnit(1019)->skills[3];
    screen->doButtonSkillLevelUp(&passive, false);
    ASSERT_TRUE(settles());
    EXPECT_EQ(passive.get(SKILL_LEVEL), 2);
    expectSameAfterNewLogin();
}

TEST_F(SkillsAndSummonTest, ACostumeShowsTheBestPieceThatIsOwned) {
    open(1, LobbyHeroManager::TAB_COSTUMES);
    ASSERT_EQ(screen->costumes.size(), 3u);
    const GearCostumeInfo::Piece& weapon = screen->costumes[0]->pieces[0];
    const GearCostumeInfo::Piece& legendary = screen->costumes[1]->pieces[0];
    const GearCostumeInfo::Piece& special = screen->costumes[2]->pieces[0];

    ItemInfo* const plain = account->addGearItem(weapon.code, 9001);
    ItemInfo* const better = account->addGearItem(weapon.code, 9002);
    better->set(GEAR_LEVEL, 20);
    // Recalculates the stats after the level was set directly, so that they match level 20.
    better->calBaseStat();
    ItemInfo* const rare = account->addGearItem(special.code, 9003);
    // The owned pieces are refreshed by a frame, so one has to pass after each change to the gear.
    frames(1);
    EXPECT_EQ(weapon.owned, better);
    EXPECT_EQ(special.owned, rare);
    EXPECT_EQ(legendary.owned, nullptr) << "of the same grade, but of another line";

    account->removeGearItem(better);
    account->addGearItem(701101, 9004);
    frames(1);
    // With the better piece gone, the plain one takes its place; the newly added gear 701101 does
    // not.
    EXPECT_EQ(weapon.owned, plain);

    // The gear information is opened first and the costume's on top of it. Closing the latter must
    // close both.
    screen->doButtonShowGearInfo(plain);
    screen->doButtonCostumeInfo(screen->costumes[0].get());
    screen->doButtonCloseGearSetInfo();
    EXPECT_FALSE(screen->gearInfoShown) << "it would hide the hero and the list, with no key to close it";
}

TEST_F(SkillsAndSummonTest, AHeroComesOnceHisStageIsCleared) {
    open(6, 0);
    EXPECT_TRUE(label("클리어 후"));

    PlayerInfo* const hero = account->findHero(4);
    // The jewels are noted beforehand, because this summon must not cost any.
    const int jewels = account->get(ACCOUNT_JEWEL);
    screen->setHeroInfo(hero);
    screen->doButtonSummon();
    ASSERT_TRUE(settles());
    EXPECT_EQ(screen->state, LobbyHeroManager::STATE_SUMMON);
    // Lets the summon scene run out. The hero is owned by then, so the tab changes from summoning
    // to gear.
    play(5);
    EXPECT_EQ(screen->state, LobbyHeroManager::STATE_NORMAL);
    EXPECT_EQ(screen->selectedRecord, hero);
    EXPECT_EQ(screen->tab, LobbyHeroManager::TAB_GEAR);
    EXPECT_TRUE(lobby->heroInfoAni);
    EXPECT_EQ(account->get(ACCOUNT_JEWEL), jewels);
    expectSameAfterNewLogin();
}
