/*
 * Tests the test runner by running it within itself: the second test starts this same program for
 * the first test alone, with settings that decide how it ends, and compares exit status and last
 * lines.
 */
#include <gtest/gtest.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "platform/Director.h"

// Draws, and ends as the next test wants it to.
TEST(Runner, EndsAsWished) {
    platform::Director::Instance().pixel(0, 0);
    const char* const wish = std::getenv("ENDS_BY");
    // Without the variable the test just passes, as in a normal run.
    const std::string ending = wish ? wish : "";
    if (ending == "exit") std::exit(0);
    if (ending == "signal") std::raise(SIGKILL);
}

TEST(Runner, SaysHowATestHasEnded) {
    struct {
        const char* settings;
        const char* lastLines;
    } cases[] = {
        {"LP_NUM_THREADS=0", "1 passed, 0 failed\n"},
        {"LP_NUM_THREADS=2", "1 passed, 0 failed\n"},  // a driver that doesn't survive a fork
        {"ENDS_BY=exit", "FAILED  Runner.EndsAsWished (exited before its end)\n0 passed, 1 failed\n"},
        {"ENDS_BY=signal", "FAILED  Runner.EndsAsWished (Killed)\n0 passed, 1 failed\n"},
    };
    for (const auto& c : cases) {
        // The shell's parent is this process, so /proc/$PPID/exe is the running program, wherever
        // it lies.
        std::FILE* const run =
            popen((std::string(c.settings) + " /proc/$PPID/exe 1 Runner.EndsAsWished").c_str(), "r");
        std::string output;
        // Reading to the end before pclose keeps the child from blocking on a full pipe.
        for (int letter; (letter = std::fgetc(run)) != EOF;) output += static_cast<char>(letter);
        EXPECT_EQ(pclose(run) == 0, std::string(c.lastLines).starts_with("1 passed")) << c.settings;
        EXPECT_TRUE(output.ends_with(c.lastLines)) << c.settings << '\n' << output;
    }
}
