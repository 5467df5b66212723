/*
 * Covers what the server tells the members of a guild unasked: who joins, leaves, gives or fights,
 * how missions and the boss change, and how this reaches a battle that is going on. The fixture
 * provides a guild, in which the player is user 1, and a message that can bring it whole. Small
 * helpers build the notices, whose first number selects the kind of change. Two rules run through
 * the tests: what the player did himself must not be counted twice, and a notice has to be
 * readable when its member, guild or screen is unknown.
 */
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Battle/Units/PlayerManager.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"
#include "tests/fixtures/GuildTest.h"

class GuildNotices : public GuildReplyTest {
protected:
    static ServerMessage change(int kind) { return ServerMessage(Message::GuildNotify).u16(kind); }
    static ServerMessage bossChange(int kind) {
        return ServerMessage(Message::GuildBossChangedNotify).u8(kind);
    }
    // The damage that members have done to the boss.
    static ServerMessage hits(const std::vector<std::pair<uint64_t, int>>& damages) {
        // The count is a single byte, so a list given here must stay below 256 entries.
        ServerMessage message(Message::GuildBossBattleInfoNotify);
        message.u8(damages.size());
        for (const auto& [user, damage] : damages) message.u64(user).u32(damage);
        return message;
    }
    // The progress is what this step adds, not the sum so far. 444 is the member's new
    // contribution and 90 the guild's experience. The last byte tells that the missions have been
    // replaced.
    static ServerMessage missionChange(uint64_t user, uint32_t progress, int level, bool renewed) {
        ServerMessage message(Message::GuildMissionChangedNotify);
        message.u64(user).u32(mission).u32(progress).u32(444);
        return message.u8(level).u32(90).u8(renewed);
    }

    static constexpr int mission = 6;  // the first one of a guild of level 3; it takes 800
};

TEST_F(GuildNotices, BringTheWholeGuild) {
    // It answers the screen that waits, with a code of its own.
    const auto arrive = [&](int code) {
        network->busy = true;
        message.behind(ServerMessage(Message::GuildInfoCast).u16(code)).arrive();
        EXPECT_FALSE(network->busy);
    };
    guild->id = 0;
    arrive(30);
    EXPECT_EQ(guild->id, 0u);
    arrive(255);
    EXPECT_EQ(guild->id, 77u);

    lobby->state = LOBBY_GUILD_SEARCH;
    // The player is still searching and has an application open when the approval comes. Both have
    // to be cleaned up, but not before he has answered the popup.
    lobby->currentScreen = lobby->screen<LobbyGuildManager>();
    lobby->screen<LobbyGuildManager>()->applications.emplace_back();
    // Emptied again, so that the id 77 below can come from the approval alone.
    guild->id = 0;
    notice(message.behind(ServerMessage(Message::GuildApprovedNotify)).u64(900));
    EXPECT_EQ(guild->id, 77u);
    EXPECT_EQ(timeOfAction(), 900u);
    PopupManager& popup = *PopupManager::Instance();
    EXPECT_EQ(popup.text(), graphics->getStrData(746));
    popup.doButton0();
    graphics->frameTime = 0.1f;
    // Ten frames of 0.1 seconds give the popup one second to close. What follows its button is
    // checked after that time.
    for (int frame = 0; frame < 10; ++frame) popup.paint();
    EXPECT_TRUE(lobby->screen<LobbyGuildManager>()->applications.empty());
    EXPECT_EQ(lobby->state, LOBBY_HOME);
}

TEST_F(GuildNotices, EndTheMembership) {
    const std::pair<Message::Id, int> cases[] = {{Message::GuildFiredNotify, 757},
                                                 {Message::GuildDismissNotify, 751}};
    for (const auto& [id, text] : cases) {
        // Restores the guild that the case before has dissolved.
        message.load();
        lobby->state = LOBBY_GUILD_MAIN;
        // The selected member belongs to the guild. The pointer would dangle once the members are
        // gone, so it has to be null afterwards.
        lobby->screen<LobbyGuildMain>()->selectedMember = guild->findMember(2);
        account->units[0]->onGuildMission = true;
        // The number of the expected text also serves as the time, so that the two cases have
        // different times to find.
        notice(ServerMessage(id).u64(text));
        EXPECT_EQ(guild->id, 0u);
        EXPECT_FALSE(account->units[0]->onGuildMission);
        EXPECT_TRUE(guild->members.empty());
        EXPECT_EQ(lobby->screen<LobbyGuildMain>()->selectedMember, nullptr);
        EXPECT_EQ(timeOfAction(), static_cast<uint64_t>(text));
        EXPECT_EQ(PopupManager::Instance()->text(), graphics->getStrData(text));
    }
}

TEST_F(GuildNotices, FollowTheMembers) {
    // The cases build on one another and must keep their order. User 4 joins and later leaves.
    // Users 5 and 6 apply, then 5 is admitted, which leaves 6 first in the queue, and 6 is taken
    // off it. Member 2 goes offline and comes back before he gets his new role.
    const struct {
        ServerMessage message;
        std::function<bool()> expected;
    } cases[] = {
        {GuildMessage::withUser(change(100).u64(2).u8(1), 2),
         [&] { return guild->findMember(2)->online && guild->findMember(2)->user->level == 1; }},
        {change(101).u64(2),
         [&] {
             const GuildMember& member = *guild->findMember(2);
             // The time of the last login has to be set to now when he leaves, or the text would
             // not begin with 0.
             return !member.online && KSUtil::getTimeAgo(member.lastLogin).starts_with("0 ");
         }},
        {change(100).u64(2).u8(0), [&] { return guild->findMember(2)->online; }},
        {GuildMessage::withMember(change(102), {.userId = 4, .present = true}),
         [&] { return guild->findMember(4) && guild->presenceCount == 1; }},
        {GuildMessage::withUser(change(104), 5).u64(900),
         [&] { return app::FT2ULL(guild->waiters.at(0)->time) == 900; }},
        {GuildMessage::withUser(change(104), 6).u64(900), [&] { return guild->waiters.size() == 2; }},
        {GuildMessage::withMember(change(105), {.userId = 5}),
         [&] { return guild->findMember(5) && guild->waiters.at(0)->user->userId == 6; }},
        {change(103).u64(6), [&] { return guild->waiters.empty(); }},
        {change(106).u64(4), [&] { return !guild->findMember(4) && guild->presenceCount == 0; }},
        {change(107).u64(2).u8(GUILD_COMMANDER),
         [&] { return guild->findMember(2)->role == GUILD_COMMANDER; }},
        {change(108).u64(2), [&] { return guild->master == guild->findMember(2); }},
        {change(110).u8(0), [&] { return guild->joinType == 0; }},
        {change(111).u8(15), [&] { return guild->joinLevelLimit == 15; }},
        {change(115).text("News"), [&] { return guild->notice == "News"; }},
        {change(109), [] { return true; }},
        {ServerMessage(Message::GuildChatNotify).u64(2).u64(900).text("Hello"),
         [&] { return guild->records.back().userId == 2 && guild->records.back().text == "Hello"; }},
        {ServerMessage(Message::GuildHistoryNotify).u64(900).text("Level up"),
         [&] { return guild->records.back().kind == GuildRecord::HISTORY; }},
    };
    for (const auto& c : cases) {
        notice(c.message);
        // The index of the case is printed, as the messages themselves say nothing readable.
        EXPECT_TRUE(c.expected()) << "case " << &c - cases;
    }
}

TEST_F(GuildNotices, AnnounceWhatTheOthersGive) {
    // The byte is the number of members present so far and is taken as it comes. The third notice
    // is from user 9, who is not in the guild, yet the count still becomes 3.
    notice(change(112).u64(2).u8(1).u32(700));
    notice(change(112).u64(1).u8(2).u32(800));
    notice(change(112).u64(9).u8(3).u32(900));
    EXPECT_TRUE(guild->findMember(2)->presenceDone);
    EXPECT_EQ(guild->ownMember->contribution, 800u);
    EXPECT_EQ(guild->presenceCount, 3);

    GuildMember& member = *guild->findMember(2);
    notice(change(113).u64(2).u8(ASSET_JEWEL).u32(1).u32(50).u32(10));
    // The points of everything but jewels go into one sum. User 9 is unknown, but his 5 belong to
    // it too: 30 + 5 = 35.
    notice(change(113).u64(1).u8(ASSET_MATERIAL2).u32(2).u32(30).u32(10));
    notice(change(113).u64(9).u8(ASSET_GOLD).u32(2).u32(5).u32(10));
    EXPECT_EQ(guild->boss->jewelOffer.points, 50u);
    EXPECT_EQ(guild->boss->otherOffer.points, 35u);
    // The 700 from the first notice plus the 10 that the support brings.
    EXPECT_EQ(member.contribution, 710u);
    EXPECT_EQ(member.supportPoints, 47);  // three less than none before
    EXPECT_EQ(member.supportCounts, (std::array{1, 3, 3, 4}));
    EXPECT_EQ(guild->ownMember->supportCounts, (std::array{1, 2, 3, 6}));

    std::vector<std::string> lines;
    for (const auto& line : lobby->broadcasts) lines.push_back(line->text);
    // Six notices make two lines. The player's own gifts are not announced to him, and for user 9
    // there is no name to show.
    EXPECT_EQ(lines, (std::vector<std::string>{"User 2 님이 출석했습니다.",
                                               "User 2 님이 길드 보스를 지원해 50점을 얻었습니다."}));
}

TEST_F(GuildNotices, AdvanceAMission) {
    PlayerInfo& unit = *account->units[0];
    unit.onGuildMission = true;
    GuildMissionInfo& scouting = *guild->findMission(mission);
    // 700 of the 800 needed, so the mission goes on.
    notice(missionChange(2, 700, 3, false));
    EXPECT_FALSE(scouting.completed);
    EXPECT_EQ(scouting.findJoinMember(2)->contribution, 700u);
    EXPECT_EQ(guild->findMember(2)->contribution, 444u);

    notice(missionChange(2, 100, 3, false));
    EXPECT_TRUE(scouting.completed);
    // The mission is already complete. Adding the largest 32-bit number must neither go beyond 800
    // nor wrap around to a small one.
    notice(missionChange(3, 0xffffffff, 3, false));
    EXPECT_EQ(scouting.get(GUILD_MISSION_PROGRESS), 800);
    EXPECT_EQ(scouting.findJoinMember(2)->contribution, 800u);
    // A completed mission does not yet free the unit. That happens when the missions are renewed.
    EXPECT_TRUE(unit.onGuildMission);

    // Renewal at level 4 replaces the list: mission 6 is gone and 9 is there with the new level.
    // The experience needed next follows from the level, as the message does not carry it.
    notice(missionChange(2, 1, 4, true));
    EXPECT_EQ(guild->get(GUILD_EXP), 90);
    EXPECT_EQ(guild->get(GUILD_NEXT_EXP), 16'000);
    EXPECT_EQ(guild->findMission(mission), nullptr);
    EXPECT_EQ(guild->findMission(9)->get(GUILD_MISSION_LEVEL), 4);
    EXPECT_FALSE(unit.onGuildMission);
}

TEST_F(GuildNotices, ChangeTheBoss) {
    const auto fighters = [&] {
        std::vector<uint64_t> ids;
        for (const GuildMember* member : guild->boss->joinMembers) ids.push_back(member->user->userId);
        return ids;
    };
    notice(change(114).u64(1).u32(600));
    // The 90 of user 1 are the player's own and are not added here, and user 9 is unknown. So the
    // order by damage is 3 with 20, 2 with 10, and the player last with 0.
    notice(hits({{2, 10}, {3, 20}, {1, 90}, {9, 90}}));
    EXPECT_EQ(fighters(), (std::vector<uint64_t>{3, 2, 1}));
    EXPECT_TRUE(guild->findMember(2)->fighting);
    EXPECT_EQ(guild->ownMember->bossDamage, 0u);

    notice(bossChange(2).u32(5000));
    EXPECT_EQ(guild->boss->value, 5000u);
    // Member 2 ends his battle with another 30, passes member 3 and is no longer fighting. The hit
    // points need 64 bits: cut to 32, 1 << 40 would be 0.
    notice(bossChange(5).u64(2).u32(0).u32(30).u64(1ull << 40));
    EXPECT_EQ(guild->boss->value, 1ull << 40);
    EXPECT_FALSE(guild->findMember(2)->fighting);
    EXPECT_EQ(fighters(), (std::vector<uint64_t>{2, 3, 1}));

    // Marks the player's own battle as still running, to see that the end of the boss ends it too.
    guild->boss->battle.running = true;
    notice(bossChange(3).u64(0));
    EXPECT_EQ(guild->boss->state, GUILD_BOSS_OVER);
    EXPECT_FALSE(guild->boss->battle.running);
    EXPECT_EQ(guild->ownMember->bossBattlesToday, 0);

    // A new round of support starts without the old damage: value, members' damage and the list of
    // fighters are all reset.
    notice(bossChange(4).u8(2).u64(900));
    EXPECT_EQ(guild->boss->supportGoal, 2000);
    EXPECT_EQ(guild->boss->value, 0u);
    EXPECT_EQ(guild->findMember(2)->bossDamage, 0u);
    EXPECT_TRUE(fighters().empty());
    notice(bossChange(1).u8(3).u8(GUILD_BOSS_BATTLE).u64(7000).u64(900));
    EXPECT_EQ(guild->boss->maxHp, 220'000u);
    EXPECT_EQ(guild->boss->state, GUILD_BOSS_BATTLE);
}

TEST_F(GuildNotices, ReachOnlyTheBattleWithTheBoss) {
    GameManager& battle = *GameManager::Instance();
    battle.playerManager = std::make_unique<PlayerManager>();
    // The boss is a local object that the battle merely points to. The player manager has to be
    // gone before the test ends, or it would keep a dangling pointer.
    Player unit;
    // Resets the stage each time, which also clears the outcome of the battle before. The shown
    // hit points start 200 above the real ones, as if the bar were still moving.
    const auto enter = [&](eBattleType type, int state, GameState game = GameState::Battle) {
        canvas->setGameState(game);
        battle.stage.reset();
        battle.stage.type = type;
        battle.setState(state);
        battle.playerManager->boss = &unit;
        unit.set(PLAYER_HP, 1000);
        unit.hpShown = 1200;  // still running down
    };
    // The 100 of user 2 count, while those of user 1 were already taken off when the player
    // struck. So 1000 becomes 900 and not 800.
    const ServerMessage others = hits({{2, 100}, {1, 100}});

    enter(BATTLE_GUILD_BOSS, BATTLE_RUNNING);
    notice(others);
    EXPECT_EQ(unit.get(PLAYER_HP), 900);
    EXPECT_EQ(unit.hpShown, 1100);
    // More than the boss has left here, so it is not taken over. Cut to 32 bits the number would
    // be 5 and would look like a boss that is almost beaten.
    notice(bossChange(5).u64(2).u32(0).u32(30).u64((1ull << 32) + 5));
    EXPECT_EQ(unit.get(PLAYER_HP), 900);
    // Lower than the 900 shown here, so it is taken over, and the bar jumps to it as well.
    notice(bossChange(5).u64(2).u32(0).u32(30).u64(50));
    EXPECT_EQ(unit.get(PLAYER_HP), 50);
    EXPECT_EQ(unit.hpShown, 50);
    // 50 - 100 must stop at 0.
    notice(others);
    EXPECT_EQ(unit.get(PLAYER_HP), 0);
    EXPECT_EQ(unit.hpShown, 0);
    notice(bossChange(3).u64(0));
    // The optional now holds false, which differs from being empty: an outcome has arrived.
    EXPECT_EQ(battle.stage.wonByGuild, false);

    // They fight on while the own battle stands still.
    for (const int state : {BATTLE_BOSS_ENTERS, BATTLE_PAUSED}) {
        enter(BATTLE_GUILD_BOSS, state);
        notice(others);
        EXPECT_EQ(unit.get(PLAYER_HP), 900) << state;
    }

    const auto isTouched = [&] {
        notice(others);
        notice(bossChange(3).u64(1));
        // An optional in a condition asks whether there is a value, so an outcome of false counts
        // as touched too.
        return battle.stage.wonByGuild || unit.get(PLAYER_HP) != 1000;
    };
    // A battle of another kind, one that is already lost, and one left for the lobby. In these the
    // notices must change neither the boss nor the outcome.
    enter(BATTLE_STAGE, BATTLE_RUNNING);
    EXPECT_FALSE(isTouched());
    enter(BATTLE_GUILD_BOSS, BATTLE_LOST);
    EXPECT_FALSE(isTouched());
    enter(BATTLE_GUILD_BOSS, BATTLE_RUNNING, GameState::Lobby);
    EXPECT_FALSE(isTouched());

    // After a lost connection the guild tells of what was missed.
    const auto comeBack = [&](int state, uint64_t hp) {
        message.bossState = state;
        message.bossValue = hp;
        message.behind(ServerMessage(Message::GuildInfoCast).u16(255)).arrive();
    };
    enter(BATTLE_GUILD_BOSS, BATTLE_RUNNING);
    // 30 points of the player's damage are not yet part of what the server knows. They have to be
    // taken off the value that it sends, 400 - 30 = 370, or the boss would recover.
    guild->boss->battle = {.running = true, .level = guild->boss->level, .pendingDamage = 30};
    comeBack(GUILD_BOSS_BATTLE, 400);
    EXPECT_EQ(unit.get(PLAYER_HP), 370);
    EXPECT_EQ(battle.stage.wonByGuild, std::nullopt);
    // A boss that is over was beaten. If the guild is gathering support again for a boss of the
    // same level, he was not.
    for (const auto& [state, isWon] : {std::pair{GUILD_BOSS_OVER, true}, {GUILD_BOSS_SUPPORT, false}}) {
        comeBack(state, 0);
        EXPECT_EQ(battle.stage.wonByGuild, isWon);
        EXPECT_FALSE(guild->boss->battle.running);
    }
    // The guild's boss is now one level above the one in this battle, so the same state means a
    // victory this time.
    --guild->boss->battle.level;  // he has a successor
    comeBack(GUILD_BOSS_SUPPORT, 0);
    EXPECT_EQ(battle.stage.wonByGuild, true);
    enter(BATTLE_STAGE, BATTLE_RUNNING);
    comeBack(GUILD_BOSS_OVER, 0);
    EXPECT_EQ(battle.stage.wonByGuild, std::nullopt);

    // While it loads, its outcome alone.
    enter(BATTLE_GUILD_BOSS, BATTLE_LOADING);
    // Set after enter, which still needs the manager to place the boss. From here on the notices
    // find no boss to hurt, but the outcome has to be kept for when the battle has loaded.
    battle.playerManager = nullptr;
    EXPECT_TRUE(isTouched());
    EXPECT_EQ(unit.get(PLAYER_HP), 1000);
    // The canvas outlives the test, so the state is put back for those that follow.
    canvas->setGameState(GameState::Lobby);
}

TEST_F(GuildNotices, AreReadWithoutAGuildAndItsScreens) {
    // Without the guild there is no member, mission or boss to look up, and without the screens
    // nothing to refresh. Each notice has to be read to its end all the same.
    guild->release();
    loseScreens();
    for (const ServerMessage& message : {
             GuildMessage::withUser(change(100).u64(2).u8(1), 2),
             change(107).u64(2).u8(1),
             change(112).u64(2).u8(1).u32(700),
             change(113).u64(2).u8(ASSET_GOLD).u32(1).u32(50).u32(10),
             change(114).u64(2).u32(600),
             bossChange(1).u8(3).u8(GUILD_BOSS_BATTLE).u64(7000).u64(900),
             bossChange(2).u32(5000),
             bossChange(3).u64(0),
             bossChange(4).u8(2).u64(900),
             bossChange(5).u64(2).u32(0).u32(30).u64(50),
             hits({{2, 10}}),
             missionChange(2, 1, 3, false),
             ServerMessage(Message::GuildFiredNotify).u64(900),
         })
        notice(message);
    // The presence and the support of user 2 would be announced in a guild, as tested above.
    // Without one there is nobody to announce.
    EXPECT_TRUE(lobby->broadcasts.empty());
}
