#pragma once

#include <vector>

#include "net/Messages.h"
#include "tests/AccountTest.h"
#include "tests/ServerMessage.h"

// An account that gets messages of the game server. Each must be read to its last byte.
class ReplyTest : public AccountTest {
protected:
    void SetUp() override {
        AccountTest::SetUp();
        lobby = LobbyManager::Instance();  // made any earlier, it would find no tables
    }

    // The answer that a screen waits for: its continuation runs once, the wait ends.
    void reply(const ServerMessage& message) {
        int runs = 0;
        network->setPostAction([&runs] { runs++; }, [] { FAIL(); });
        network->busy = true;
        EXPECT_EQ(message.arrive(), 0);
        EXPECT_EQ(runs, 1);
        EXPECT_FALSE(network->busy);
        network->setPostAction(nullptr, nullptr);
    }

    // What comes by itself, while a screen waits for something else.
    void notice(const ServerMessage& message) {
        network->setPostAction([] { FAIL(); }, [] { FAIL(); });
        network->busy = true;
        EXPECT_EQ(message.arrive(), 0);
        EXPECT_TRUE(network->busy);
        network->setPostAction(nullptr, nullptr);
    }

    // A reply that worked, up to its fields.
    static ServerMessage success(Message::Id id) { return ServerMessage(id).u16(255); }

    // What the reward popup would show.
    static std::vector<Reward> queue() {
        std::vector<Reward> rewards;
        for (const auto& reward : LobbyManager::Instance()->rewardQueue)
            rewards.push_back({reward->code, reward->amount});
        return rewards;
    }

    // Of the analytics trackers on the Java side: their texts, each after its method.
    static std::vector<std::string> reports() {
        std::vector<std::string> texts;
        for (const platform::JavaCall& call : platform::Java::Instance().calls) {
            if (!call.className.ends_with("Tracker") || call.arguments.empty()) continue;
            if (const auto* text = std::get_if<std::string>(&call.arguments[0]))
                texts.push_back(call.method + " " + *text);
        }
        return texts;
    }

    NetworkManager* const network = NetworkManager::Instance();
    LobbyManager* lobby = nullptr;
};
