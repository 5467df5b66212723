#include "desktop/ChooseServer.h"

#include <chrono>

#include "desktop/FramePace.h"
#include "platform/services/Settings.h"

using platform::Settings;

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
    Settings& settings = Settings::Instance();
    // The login for downloads belongs to one server, and no other may learn it.
    if (settings.getString("LOGIN_HOST", address.host) != address.host ||
        settings.getInt("LOGIN_PORT", address.port) != address.port)
        settings.remove("DOWNLOAD_LOGIN");

    settings.setString("LOGIN_HOST", address.host);
    settings.setInt("LOGIN_PORT", address.port);
}

}  // namespace

std::unique_ptr<SampleServer> chooseServer(const Options& options) {
    if (options.server) {
        setLoginServer(*options.server);
        return nullptr;
    }

    auto server = startSampleServer(options);
    if (options.advanced) server->order("known advanced 개척자");
    setLoginServer({"127.0.0.1", server->gamePort});
    Settings::Instance().setString("DOWNLOAD_LOGIN", server->downloadLogin);
    return server;
}
