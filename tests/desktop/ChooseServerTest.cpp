/*
 * Checks which address and download login chooseServer() leaves in the settings for a command
 * line. Each test makes several starts over one data folder, so a later start meets what an
 * earlier one stored, and the order of the starts matters. A start without arguments yields a
 * sample server, which the tests keep to compare its port and login.
 */
#include "desktop/ChooseServer.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/GameFolders.h"

namespace {

class ChooseServer : public GameFolders {
protected:
    std::unique_ptr<SampleServer> start(std::vector<const char*> arguments) const {
        // Arguments begin with the program's name, as in main().
        arguments.insert(arguments.begin(), {"play", "--data", root.c_str()});
        return chooseServer(Options::read(static_cast<int>(arguments.size()), arguments.data()));
    }
};

TEST_F(ChooseServer, ALoginForDownloadsStaysWithItsServer) {
    platform::Settings& settings = platform::Settings::Instance();
    const auto sample = start({});
    EXPECT_EQ(settings.getInt("LOGIN_PORT"), sample->gamePort);
    EXPECT_EQ(settings.getString("DOWNLOAD_LOGIN"), sample->downloadLogin);

    EXPECT_EQ(start({"--server", "example.org"}), nullptr);
    EXPECT_EQ(settings.getString("LOGIN_HOST"), "example.org");
    // A host without a port gets 14000.
    EXPECT_EQ(settings.getInt("LOGIN_PORT"), 14000);
    EXPECT_EQ(settings.getString("DOWNLOAD_LOGIN"), "");

    settings.setString("DOWNLOAD_LOGIN", "user:password");
    // The same host and port as before, though now spelled out, so the login stays. Below, another
    // port alone makes it another server.
    start({"--server", "example.org:14000"});
    EXPECT_EQ(settings.getString("DOWNLOAD_LOGIN"), "user:password");

    start({"--server", "example.org:14001"});
    EXPECT_EQ(settings.getInt("LOGIN_PORT"), 14001);
    EXPECT_EQ(settings.getString("DOWNLOAD_LOGIN"), "");
}

TEST_F(ChooseServer, ASecondGameJoinsTheServerOfTheOneThatRuns) {
    const platform::Settings& settings = platform::Settings::Instance();
    const std::string other = root + "other/";
    const auto sample = start({});
    std::filesystem::create_directory(other);
    // Copied while the settings still name the sample server; the next start overwrites the game's
    // own, so the right values can only come from the folder to join.
    std::filesystem::copy(writable + "settings.json", other);

    start({"--server", "example.org"});
    EXPECT_EQ(start({"--join", other.c_str()}), nullptr);
    EXPECT_EQ(settings.getString("LOGIN_HOST"), "127.0.0.1");
    EXPECT_EQ(settings.getInt("LOGIN_PORT"), sample->gamePort);
    EXPECT_EQ(settings.getString("DOWNLOAD_LOGIN"), sample->downloadLogin);

    // Empty, cut off, without a host, and with a port above 65535.
    for (const char* foreign : {"", "{\"LOGIN_PORT\"", "{\"LOGIN_PORT\": 14000}",
                                "{\"LOGIN_HOST\": \"127.0.0.1\", \"LOGIN_PORT\": 70000}"}) {
        writePackage("settings.json", bytesOf(foreign));
        EXPECT_THROW(start({"--join", package.c_str()}), std::runtime_error) << foreign;
    }
    // The path "other/.." is the data folder itself. With sound settings in it, the refusal can't
    // come from a missing file.
    std::filesystem::copy(writable + "settings.json", root);
    EXPECT_THROW(start({"--join", (other + "..").c_str()}), std::runtime_error) << "the own data";
}

}  // namespace
