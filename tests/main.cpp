// Runs the tests, several at once and each in a process of its own, since the game keeps much
// from its start to its end. Where the graphics driver lets them, they are forked from this one,
// which has opened a window for them: that takes longer than most tests.
//
//     tests [JOBS [PATTERN]]    a test's name, or a regular expression over "Suite.Name" and the
//                               files in Python
//     tests --only NAME         this one in this process, which ends with the code "succeeded"
//     tests --gtest_...         one after the other in this process, as GoogleTest does it

#include <GLES2/gl2.h>
#include <gtest/gtest.h>
#include <regex.h>
#include <sanitizer/lsan_interface.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <system_error>
#include <thread>
#include <vector>

#include "platform/Director.h"

namespace {

using Time = std::chrono::steady_clock;

const auto scripts = std::filesystem::path(SAMPLE_SERVER).parent_path() / "../../tests/sample";

std::vector<std::string> testsNamed(const std::string& pattern) {
    regex_t compiled;  // as grep -E reads it
    if (regcomp(&compiled, pattern.c_str(), REG_EXTENDED | REG_NOSUB) != 0)
        throw std::invalid_argument("no regular expression: " + pattern);

    std::vector<std::string> names;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int i = 0; i < all.total_test_suite_count(); ++i) {
        const testing::TestSuite& suite = *all.GetTestSuite(i);
        for (int j = 0; j < suite.total_test_count(); ++j) {
            const std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(j)->name();
            if (regexec(&compiled, name.c_str(), 0, nullptr, 0) == 0) names.push_back(name);
        }
    }
    for (const auto& file : std::filesystem::directory_iterator(scripts)) {
        const std::string name = file.path().filename();
        if (name.ends_with(".py") && regexec(&compiled, name.c_str(), 0, nullptr, 0) == 0)
            names.push_back(name);
    }
    regfree(&compiled);
    if (std::ranges::find(names, pattern) != names.end()) return {pattern};  // not those that contain it, too
    return names;
}

// Only a test that was seen through ends with this, so that one which calls exit(0) fails.
constexpr int succeeded = 100;

[[noreturn]] void run(const std::string& test) {
    GTEST_FLAG_SET(filter, test);
    const int result = RUN_ALL_TESTS() == 0 ? succeeded : EXIT_FAILURE;
    // What is lost by now is a leak. What static objects hold isn't, so they needn't be destroyed.
#ifdef __SANITIZE_ADDRESS__
    __lsan_do_leak_check();
#endif
    std::fflush(nullptr);
    _exit(result);
}

// A forked process has neither the driver's threads nor a hold on the graphics card.
bool drawsAfterFork() {
    const auto* const renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::filesystem::directory_iterator threads("/proc/self/task");
    return std::strstr(renderer, "llvmpipe") && std::distance(begin(threads), end(threads)) == 1;
}

class Runner {
public:
    void start(const std::string& test) {
        const std::string script = scripts / test;
        std::FILE* const output = std::tmpfile();
        std::fflush(stdout);
        const pid_t process = fork();
        if (process < 0) throw std::system_error(errno, std::generic_category(), "no test can start");
        if (process == 0) {
            constexpr int longest = 120;  // seconds
            alarm(longest);
            dup2(fileno(output), STDOUT_FILENO);
            dup2(fileno(output), STDERR_FILENO);
            if (test.ends_with(".py")) {
                execl("/usr/bin/python3", "python3", script.c_str(), nullptr);
            } else if (forks) {
                run(test);
            } else {
                execl("/proc/self/exe", "tests", "--only", test.c_str(), nullptr);
            }
            _exit(EXIT_FAILURE);
        }
        running[process] = {test, output, Time::now()};
    }

    // Until one of them has ended.
    void await() {
        int status = 0;
        const auto ended = running.extract(wait(&status));
        if (!ended) return;

        const Test& test = ended.mapped();
        const std::chrono::duration<double> time = Time::now() - test.start;
        const int success = test.name.ends_with(".py") ? EXIT_SUCCESS : succeeded;
        if (WIFEXITED(status) && WEXITSTATUS(status) == success) {
            ++passed;
            std::printf("passed %6.2f s  %s\n", time.count(), test.name.c_str());
        } else {
            failures.push_back(test.name + reason(status));
            std::printf("FAILED %6.2f s  %s\n", time.count(), failures.back().c_str());
            show(test.output);
        }
        std::fclose(test.output);
    }

    size_t atWork() const { return running.size(); }

    int passed = 0;
    std::vector<std::string> failures;  // names, with what a test's output can't say

private:
    struct Test {
        std::string name;
        std::FILE* output = nullptr;
        Time::time_point start;
    };

    static std::string reason(int status) {
        if (WIFEXITED(status)) return WEXITSTATUS(status) == EXIT_SUCCESS ? " (exited before its end)" : "";
        if (WTERMSIG(status) == SIGALRM) return " (ran out of time)";
        return std::string(" (") + strsignal(WTERMSIG(status)) + ")";
    }

    static void show(std::FILE* output) {
        std::rewind(output);
        for (int letter; (letter = std::fgetc(output)) != EOF;) std::putchar(letter);
    }

    const bool forks = drawsAfterFork();
    std::map<pid_t, Test> running;
};

}  // namespace

int main(int count, char** arguments) {
    const int all = count;
    testing::InitGoogleTest(&count, arguments);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // Ctrl-C ends the tests, and not just the window
    setenv("GALLIVM_PERF", "nopt", 1);         // most paint a frame or two: optimised shaders take longer
    platform::View::wish.headless = true;
    platform::Director::Instance().setView(std::make_unique<platform::View>("tests"));
    if (count < all) return RUN_ALL_TESTS();
    if (count == 3 && std::string(arguments[1]) == "--only") run(arguments[2]);

    const size_t asked = count > 1 ? std::stoul(arguments[1]) : std::thread::hardware_concurrency();
    const size_t jobs = std::max<size_t>(asked, 1);
    Runner runner;
    for (const std::string& test : testsNamed(count > 2 ? arguments[2] : "")) {
        while (runner.atWork() >= jobs) runner.await();
        runner.start(test);
    }
    while (runner.atWork() > 0) runner.await();
    for (const std::string& failure : runner.failures) std::printf("FAILED  %s\n", failure.c_str());
    std::printf("%d passed, %zu failed\n", runner.passed, runner.failures.size());
    return !runner.failures.empty() || runner.passed == 0;
}
