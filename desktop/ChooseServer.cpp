/*
 * Decides which login server the desktop game talks to and stores its address in the settings. A
 * game to join comes first, then a given address, and without either a sample server is started.
 * Only that last case returns an object, which the caller then owns.
 */
#include "desktop/ChooseServer.h"

#include <chrono>
#include <limits>
#include <stdexcept>

#include "desktop/FramePace.h"
#include "platform/services/Settings.h"

using namespace platform;

namespace {

std::unique_ptr<SampleServer> startSampleServer(const Options& options) {
    std::vector<std::string> words = {"--patch", CONTENT_FOLDER "../patch", "--accounts",
                                      options.data + "accounts.db"};
    if (options.headless) {
        const auto start = duration_cast<std::chrono::seconds>(FramePace::headlessStart);
        words.insert(words.end(), {"--time", std::to_string(start.count()), "--calm"});
    }
    return std::make_unique<SampleServer>(words);
}

void setLoginServer(const Options::Address& address) {
    // Compares before it overwrites. Where no address is stored yet, the new one serves as the
    // default, so nothing counts as changed.
    Settings& settings = Settings::Instance();
    // The login for downloads belongs to one server, and no other may learn it.
    if (settings.getString("LOGIN_HOST", address.host) != address.host ||
        settings.getInt("LOGIN_PORT", address.port) != address.port)
        settings.remove("DOWNLOAD_LOGIN");

    settings.setString("LOGIN_HOST", address.host);
    settings.setInt("LOGIN_PORT", address.port);
}

// Each start of the sample server has other ports and another login for downloads.
void joinGame(const std::string& data) {
    // Reads the other game's settings from its own folder, apart from the shared instance. The
    // port is checked before the cast, which would turn 70000 into 4464.
    const Settings running(data);
    const std::string host = running.getString("LOGIN_HOST");
    const int port = running.getInt("LOGIN_PORT");
    if (host.empty() || port < 1 || port > std::numeric_limits<uint16_t>::max())
        throw std::runtime_error("no game has run in " + data);

    setLoginServer({host, static_cast<uint16_t>(port)});
    // Must follow setLoginServer, which removes this entry when the address changes.
    Settings::Instance().setString("DOWNLOAD_LOGIN", running.getString("DOWNLOAD_LOGIN"));
}

}  // namespace

std::unique_ptr<SampleServer> chooseServer(const Options& options) {
    if (!options.join.empty()) {
        joinGame(options.join);
        return nullptr;
    }
    if (options.server) {
        setLoginServer(*options.server);
        return nullptr;
    }

    auto server = startSampleServer(options);
    if (options.advanced) server->order("known advanced 개척자");
    setLoginServer({"127.0.0.1", server->gamePort});
    // Stored after the address for the same reason as in joinGame.
    Settings::Instance().setString("DOWNLOAD_LOGIN", server->downloadLogin);
    return server;
}
