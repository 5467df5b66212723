#pragma once

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "tests/GameTest.h"

// The game with a fresh account. The clock stands at noon of 2026-03-02 in the game's
// time.
class AccountTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        setTime(12, 0);
        account = UserDataManager::Instance();
        account->init();
    }

    // Of 2026-03-02, or of so many days later.
    static void setTime(int hour, int minute, int second = 0, int daysLater = 0) {
        constexpr int64_t dayStart = 1'772'377'200;  // UTC+9
        platform::Clock::stopAt((dayStart + daysLater * 86400 + hour * 3600 + minute * 60 + second) *
                                1'000'000);
    }

    UserDataManager* account = nullptr;
};
