#include "desktop/SampleServer.h"

#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <sstream>
#include <system_error>

SampleServer::SampleServer(const std::vector<std::string>& options) {
    // Orders and file names are UTF-8, whatever the locale.
    std::vector<std::string> words = {"/usr/bin/python3", "-X", "utf8", SAMPLE_SERVER};
    words.insert(words.end(), options.begin(), options.end());
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    // Only this process holds our end, so the server reads the end of its input when
    // this process is gone.
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::system_error(errno, std::generic_category(), "the sample server's channel");
    channel = ends[0];

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const int error = posix_spawn(&process, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    if (error != 0) {
        close(channel);
        throw std::system_error(error, std::generic_category(), arguments[0]);
    }

    const std::string start = readUntil('\n');
    if (std::istringstream(start) >> gamePort >> downloadPort >> downloadLogin) return;
    const std::string reason = start + '\n' + readUntil('\0');
    stop();
    throw std::runtime_error("the sample server doesn't start: " + reason);
}

SampleServer::~SampleServer() { stop(); }

// It saves each change as it happens, so it can be killed.
void SampleServer::stop() {
    close(channel);
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

std::string SampleServer::order(std::string_view command) {
    const std::string line = std::string(command) + '\n';
    if (send(channel, line.data(), line.size(), MSG_NOSIGNAL) != static_cast<ssize_t>(line.size()))
        throw std::runtime_error("the sample server has ended");

    const std::string answer = readUntil('\n');
    if (!answer.starts_with("ok "))
        throw std::runtime_error("the sample server answers \"" + std::string(command) + "\" with " + answer);
    return answer.substr(3);
}

// What the server writes up to this character, or up to its end.
std::string SampleServer::readUntil(char end) {
    std::string text;
    char next;
    ssize_t count;
    while ((count = read(channel, &next, 1)) == 1 || (count < 0 && errno == EINTR)) {
        if (count < 0) continue;
        if (next == end) break;
        text += next;
    }
    return text;
}
