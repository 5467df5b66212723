/*
 * Builds the server's message about a guild and prepares accounts for the guild tests.
 * GuildMessage holds the values, behind() writes them field by field, and load() lets the
 * account's guild read them back. The order and width in behind() must match what
 * GuildInfo::load() reads, so a change on one side needs the same on the other. GuildTest adds
 * tables and units of its own, while GuildReplyTest starts with a loaded guild and its screens.
 */
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Guild/LobbyGuildMain.h"
#include "Classes/Game/Guild/LobbyGuildManager.h"
#include "net/Messages.h"
#include "tests/GameTest.h"
#include "tests/ReplyTest.h"
#include "tests/TableFile.h"

// What the server tells about a guild. A test sets the blocks that it is about.
struct GuildMessage {
    struct Member {
        uint64_t userId = 0;
        int role = 0;
        uint64_t bossDamage = 0;
        bool present = false;
        std::array<uint64_t, 12> bossDecks{};
    };
    struct Mission {
        int number = 0;
        int progress = 0;
        std::vector<uint64_t> participants;
    };
    struct Line {
        uint64_t time = 0;
        std::string text;
    };

    int level = 3;
    std::vector<Member> members;
    std::vector<uint64_t> waiters;
    std::vector<Mission> missions;
    std::vector<uint64_t> missionUnits;
    std::array<int, 9> skillLevels{};
    int bossLevel = 1;
    std::vector<Line> chat;
    std::vector<Line> history;

    // Into the account's guild, which must read it to its last byte.
    void load() const {
        BInPacket packet = behind(ServerMessage(Message::GuildInfoCast)).received();
        // Skips the two bytes before the guild's own fields, where its load() begins.
        packet.Get<uint16_t>();
        UserDataManager::Instance()->guild.load(packet);
        EXPECT_EQ(packet.remaining(), 0);
    }

    // ---- A message's fields, followed by an account without heroes, a member, the guild ----
    static ServerMessage withUser(ServerMessage message, uint64_t id) {
        return message.u64(id).u8(0).text("User " + std::to_string(id)).u8(1).u8(0).u8(0).u8(0);
    }
    static ServerMessage withMember(ServerMessage message, const Member& member) {
        message = withUser(message.u8(member.role).u32(1000), member.userId);
        // The -3 takes two bytes, FFFD, and comes back negative only if it is read as signed.
        message.u8(member.present).u8(0).u64(5).u8(2).u64(member.bossDamage).u16(-3);
        for (int count = 1; count <= 4; ++count) message.u16(count);
        // All twelve places go out without a count, with 0 for those that a test leaves alone.
        for (const uint64_t uid : member.bossDecks) message.u64(uid);
        return message.u8(7).u64(900);
    }
    ServerMessage behind(ServerMessage message) const {
        message.u64(77).text("Guild").u8(4).u8(5).text("Notice").u8(level).u32(250).u8(1).u8(20).u64(6);
        // A list follows its length in one byte, so it can have 255 entries at most.
        message.u8(members.size());
        for (const Member& member : members) message = withMember(message, member);
        message.u8(waiters.size());
        for (const uint64_t id : waiters) message = withUser(message, id).u64(8);
        message.u8(missions.size());
        for (const Mission& mission : missions) {
            message.u16(mission.number).u32(mission.progress).u8(mission.participants.size());
            for (const uint64_t id : mission.participants) message.u64(id).u32(50);
        }
        message.u8(missionUnits.size());
        for (const uint64_t uid : missionUnits) message.u64(uid);
        // A level of 0 ends with its one byte. Others bring a number along: level 3 is followed by
        // 300.
        for (const int skill : skillLevels) {
            message.u8(skill);
            if (skill > 0) message.u32(skill * 100);
        }
        // 1 << 33 has only zeros in its lower 32 bits, so a reader that takes too few would get 0.
        message.u8(bossLevel).u8(GUILD_BOSS_BATTLE).u64(1ull << 33).u64(9);
        message.u8(chat.size());
        // A line of the chat has a number before its time, a line of the history has none.
        for (const Line& line : chat) message.u64(1).u64(line.time).text(line.text);
        message.u8(history.size());
        for (const Line& line : history) message.u64(line.time).text(line.text);
        return message;
    }
};

// The account's guild, with tables of its own.
class GuildTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Switched after the game has started with the shared content, so that tables loaded from
        // now on come from the test's package.
        platform::Files::setFolders(package, writable);
        account->userId = 1;
    }

    void writeTable(const std::string& name, const std::vector<std::vector<int>>& numbers,
                    const std::vector<std::vector<std::string>>& texts = {}) {
        writePackage("res/Data/" + name + ".dat", TableFile::grid(numbers, texts));
    }

    // The account owns the unit. The pointer stays valid when more units are added, since the list
    // holds pointers and not the units themselves.
    PlayerInfo* addUnit(int code, uint64_t uid) {
        PlayerInfo& unit = *account->units.emplace_back(std::make_unique<PlayerInfo>());
        unit.set(PLAYER_ID, code);
        unit.set(PLAYER_KIND, KIND_UNIT);
        unit.set(PLAYER_CLASS, 1);
        unit.set(PLAYER_OWNED, 1);
        unit.uid = uid;
        return &unit;
    }

    UserDataManager* const account = UserDataManager::Instance();
    GuildInfo& guild = account->guild;
};

// An account in a guild that gets messages of the game server. It is user 1 and leads it.
class GuildReplyTest : public ReplyTest {
protected:
    void SetUp() override {
        ReplyTest::SetUp();
        guild = &account->guild;
        account->userId = 1;
        message.members = {{.userId = 1, .role = GUILD_MASTER}, {.userId = 2}, {.userId = 3}};
        // Loaded before the screens are made, so that they find the guild with its three members.
        message.load();
        lobby->makeScreen<LobbyGuildManager>();
        lobby->makeScreen<LobbyGuildMain>();
    }
    void TearDown() override {
        // The screens go first, while what the base class set up is still there.
        loseScreens();
        ReplyTest::TearDown();
    }

    void loseScreens() { lobby->release(); }
    // The timer as one number, which can be compared before and after an action.
    uint64_t timeOfAction() const { return app::FT2ULL(account->timers[TIMER_GUILD_ACTION]); }

    GuildMessage message;
    GuildInfo* guild = nullptr;
};
