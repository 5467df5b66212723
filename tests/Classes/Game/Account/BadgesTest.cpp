/*
 * Raises or leaves down the badge flags of an account and checks them. The tests change the
 * account's state, let checkUpgrade() recompute, and read either account->badges or the flags left
 * on reward events and hyper quests. Later expectations build on what earlier lines of the same
 * test set up, so the order of the assignments matters.
 */
#include "platform/sdk/PlayGames.h"
#include "tests/fixtures/AccountTest.h"

class BadgesTest : public AccountTest {
protected:
    // Recomputes at each call, so an expectation sees the state as it stands on its own line, and
    // two calls run checkUpgrade() twice. Reading account->badges directly gives the result of the
    // last run instead.
    const UserDataManager::Badges& badges() {
        account->checkUpgrade();
        return account->badges;
    }

    // The result is a fixed point in time, counted from now at the call; a negative number gives
    // one that has already gone by.
    static _FILETIME inSeconds(int seconds) { return app::FTAddSec(app::FTGetNow(), seconds); }

    // The account owns the event through its pointer, so the returned reference stays valid when a
    // later event makes the list grow.
    RewardEventInfo& addRewardEvent(eEventTrigger type, const char* table) {
        auto event = std::make_unique<RewardEventInfo>();
        event->type = type;
        event->load(table);
        // Taken before the move, which leaves event null.
        RewardEventInfo& added = *event;
        account->events.push_back(std::move(event));
        return added;
    }
};

TEST_F(BadgesTest, AnEndedUpgradeShows) {
    PlayerInfo& building = *account->bases[0];
    PlayerInfo& headquarters = *account->findUnit(OBJECT_OWN_BASE);
    building.upgrading = headquarters.upgrading = true;
    building.workEnd = headquarters.workEnd = inSeconds(60);
    EXPECT_FALSE(badges().finished);

    // Only the building has ended now; the headquarters still has its 60 seconds. That tells the
    // two detailed flags apart, while finished is up for either.
    building.workEnd = inSeconds(-1);
    EXPECT_TRUE(badges().finished);
    EXPECT_TRUE(badges().buildingFinished);
    EXPECT_FALSE(badges().baseUnitFinished);

    headquarters.workEnd = inSeconds(-1);
    EXPECT_TRUE(badges().baseUnitFinished);
}

TEST_F(BadgesTest, HeroesAndUnitsThatCanImproveShow) {
    account->set(ACCOUNT_LEVEL, 1);
    EXPECT_FALSE(badges().upgrade);
    account->heroes[0]->set(PLAYER_OWNED, 1);
    account->set(ACCOUNT_LEVEL, 2);
    EXPECT_TRUE(badges().hero);
    EXPECT_TRUE(badges().upgrade);
    // The hero's badge alone already raises upgrade. The unit's stays down until a unit is owned
    // and item 69001 is there.
    EXPECT_FALSE(badges().unit);

    account->units[0]->set(PLAYER_OWNED, 1);
    account->addItem(69001, 1, 0);
    EXPECT_TRUE(badges().unit);

    account->units[0]->isNew = true;
    // checkNewObject() raises newUnit, so it has to run before badges(), whose checkUpgrade() must
    // not clear the flag again.
    account->checkNewObject();
    EXPECT_TRUE(badges().newUnit);  // which the other badges leave alone
}

TEST_F(BadgesTest, MailsAndUsableItemsShow) {
    account->mails.push_back(std::make_unique<MailInfo>());
    account->addItem(69018, 1, 0);  // of the one type between that can't be used
    EXPECT_TRUE(badges().mail);
    EXPECT_FALSE(badges().item);

    // The mail stays in the list; being received is enough to take its badge away.
    account->mails[0]->received = true;
    account->addItem(69050, 1, 0);
    EXPECT_FALSE(badges().mail);
    EXPECT_TRUE(badges().item);
}

TEST_F(BadgesTest, DailyQuestsStartAnewEachDay) {
    account->setRemainTime(TIMER_DAILY_QUEST);
    account->dailyQuests[2].progress = 4;
    EXPECT_FALSE(badges().dailyQuest);
    // The quest at index 2 counts as fulfilled from 5 on: 4 is one short, and 6, past the target,
    // still shows.
    account->dailyQuests[2].progress = 5;
    EXPECT_TRUE(badges().dailyQuest);
    account->dailyQuests[2].progress = 6;
    EXPECT_TRUE(badges().dailyQuest) << "the reward still waits";
    // One bit for each quest, by its index: 1 << 2 marks the reward of quest 2 as taken. The badge
    // goes although the progress is still 6.
    account->dailyRewardsTaken = 1 << 2;
    EXPECT_FALSE(badges().dailyQuest);

    account->dailyQuests[3].progress = 2;
    setTime(0, 0, 0, 1);
    // The reset happens inside this call, so it must come before the two checks below, which read
    // the account directly.
    EXPECT_FALSE(badges().dailyQuest);
    EXPECT_EQ(account->dailyQuests[3].progress, 0);
    EXPECT_EQ(account->dailyRewardsTaken, 0u);
}

TEST_F(BadgesTest, AFulfilledMainQuestShowsAndIsAnnounced) {
    account->set(ACCOUNT_LEVEL, 5);
    EXPECT_TRUE(badges().mainQuest);
    EXPECT_TRUE(badges().mainQuest);
    // The badge was asked for twice above, so checkUpgrade() ran twice with the quest fulfilled; a
    // second message here would mean that it is announced anew at each run.
    EXPECT_EQ(LobbyManager::Instance()->questMessages.size(), 1u);
    EXPECT_EQ(platform::PlayGames::Instance().achievements.at("ACCOUNT_LEVELUP"), 1);
}

TEST_F(BadgesTest, CampMissionsShowWhenTheyEndAndWhenTheyCanStart) {
    // Without an owned hero no mission can start.
    for (auto& hero : account->heroes) hero->set(PLAYER_OWNED, 0);
    EXPECT_FALSE(badges().campMissionReady);
    account->heroes[0]->set(PLAYER_OWNED, 1);
    EXPECT_TRUE(badges().campMissionReady);

    CampMissionInfo& mission = account->campMissions[0];
    mission.state = CAMP_MISSION_RUNNING;
    mission.endTime = inSeconds(1);
    EXPECT_FALSE(badges().campMissionDone);
    // One running mission takes the ready badge away, though the hero is still owned.
    EXPECT_FALSE(badges().campMissionReady);
    setTime(12, 0, 1);
    EXPECT_TRUE(badges().campMissionDone);
    // The badge call above has changed the mission itself from running to done, which shows
    // through the reference.
    EXPECT_EQ(mission.state, CAMP_MISSION_DONE);
}

TEST_F(BadgesTest, RewardEventsWaitForTheirNextStep) {
    RewardEventInfo& levels = addRewardEvent(EVENT_LEVEL_UP, "levelup_reward");  // 5, 10, 15
    // The claimed counts tell how many steps of each row were taken, and the special row counts
    // only once it is bought. At level 5 with one normal step claimed, nothing waits unless the
    // special row is bought. At level 10 with 1 and 2 claimed, the second normal step is due,
    // while the third special one asks for 15. Counts of 99 lie beyond the last step and must read
    // as nothing left.
    const struct {
        int level;
        int normalClaimed;
        int specialClaimed;
        bool specialBought;
        bool claimable;
    } cases[] = {
        {4, 0, 0, true, false}, {5, 0, 0, false, true}, {5, 1, 0, false, false},
        {5, 1, 0, true, true},  {10, 1, 2, true, true}, {50, 99, 99, true, false},
    };
    for (const auto& c : cases) {
        account->set(ACCOUNT_LEVEL, c.level);
        levels.normalClaimed = c.normalClaimed;
        levels.specialClaimed = c.specialClaimed;
        levels.specialBought = c.specialBought;
        account->checkUpgrade();
        EXPECT_EQ(levels.claimable, c.claimable) << c.level << ", " << c.normalClaimed;
    }

    // Half of a chapter, then all of it.
    RewardEventInfo& stages = addRewardEvent(EVENT_CHAPTER_CLEAR, "chapter_clear_reward");
    ChapterInfo& chapter = account->normalChapters[0];
    account->checkUpgrade();
    EXPECT_FALSE(stages.claimable);  // the chapter has no stages yet
    chapter.set(CHAPTER_STAGES, 20);
    // Half of 20 stages is 10, so the stage at index 9 decides. Those before it aren't marked
    // here.
    chapter.getSubChapter(9)->set(STAGE_STATE, STAGE_CLEARED);
    account->checkUpgrade();
    EXPECT_TRUE(stages.claimable);
    // With the first step claimed the event waits for the second one, the whole chapter, which the
    // stage at index 19 decides.
    stages.normalClaimed = 1;
    account->checkUpgrade();
    EXPECT_FALSE(stages.claimable);
    chapter.getSubChapter(19)->set(STAGE_STATE, STAGE_CLEARED);
    account->checkUpgrade();
    EXPECT_TRUE(stages.claimable);
}

TEST_F(BadgesTest, HyperQuestsLookAtWhatThePlayerOwns) {
    using Event = HyperQuestEventInfo;
    Event event;
    event.id = 7;
    // The order counts: a goal's position is its digit in met() and its bit in claimedBits.
    event.goals = {{Event::ALL_OTHERS, 0, 0, {}},
                   {Event::OWNS_UNIT, 1014, 0, {}},
                   {Event::UNIT_EVOLUTION, 1013, 3, {}},
                   {Event::HERO_COSTUME, 2, 4, {}}};
    // The account gets a copy, so the results have to be read from account->hyperQuests and not
    // from event.
    account->hyperQuests = {event};
    // Runs checkUpgrade() and gives one digit for each goal, in their order. The badge and ready
    // are fresh after it too.
    const auto met = [this] {
        account->checkUpgrade();
        std::string goals;
        for (const Event::Goal& goal : account->hyperQuests[0].goals) goals += goal.met ? '1' : '0';
        return goals;
    };
    for (const int unit : {1013, 1014}) account->findUnit(unit)->set(PLAYER_OWNED, 0);
    account->findHero(2)->set(PLAYER_OWNED, 1);
    account->findUnit(1013)->set(PLAYER_EVOLUTION, 3);
    // Half of a goal isn't enough: unit 1013 has its evolution 3 but isn't owned, and hero 2 is
    // owned but lacks costume 4.
    EXPECT_EQ(met(), "0000");
    EXPECT_FALSE(account->badges.hyperQuest);

    for (const int unit : {1013, 1014}) account->findUnit(unit)->set(PLAYER_OWNED, 1);
    account->findHero(2)->set(PLAYER_COSTUME, 4);
    // The goal of all others stays at 0 here although the other three are met. It waits until they
    // are claimed.
    EXPECT_EQ(met(), "0111");
    EXPECT_TRUE(account->hyperQuests[0].ready);
    EXPECT_TRUE(account->badges.hyperQuest);

    // 7 is the event's id, and the bits 1 to 3 mark the three ordinary goals as claimed. Now the
    // first goal is met and is the one thing left to claim, so the badge stays.
    account->claimedBits = {{7, 0b1110}};
    EXPECT_EQ(met().front(), '1');
    EXPECT_TRUE(account->badges.hyperQuest);
    EXPECT_FALSE(account->hyperQuests[0].ready) << "the goal of all others doesn't mark its event";
    account->claimedBits = {{7, 0b1111}};
    // Called for its checkUpgrade() alone. With bit 0 claimed as well nothing is left.
    met();
    EXPECT_FALSE(account->badges.hyperQuest);
}
