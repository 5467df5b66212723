/*
 * Checks that a new login restores the account, and that an item added only in the client is
 * reported as a difference.
 */
#include <gtest/gtest-spi.h>

#include "tests/fixtures/ScreenTest.h"

using NewLogin = ScreenTest;

TEST_F(NewLogin, BringsWhatTheLastOneDidAndNothingThatTheClientMadeUp) {
    logIn();
    expectSameAfterNewLogin();

    account->addItem(68006, 3, 0);
    EXPECT_NONFATAL_FAILURE(expectSameAfterNewLogin(), "item 68006");
}
