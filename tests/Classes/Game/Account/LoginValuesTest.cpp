/*
 * Sends the login values through the settings and back: saveID() and saveRVersion() store them,
 * and loadID() fills both the account and NetworkManager. The login name must not be readable in
 * the settings file, and stored values that can't be deciphered must give fixed defaults instead
 * of remains.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "net/NetworkManager.h"
#include "net/transport/CCipher.h"
#include "platform/services/Settings.h"
#include "tests/fixtures/GameFolders.h"

class LoginValues : public GameFolders {
protected:
    UserDataManager* const account = UserDataManager::Instance();
    NetworkManager* const network = NetworkManager::Instance();
};

TEST_F(LoginValues, ComeBackAsTheyWereSaved) {
    account->loginId = "player@example.com";
    account->password = "";  // not the same as none
    account->nickname = "생존자";
    network->versionText = "1.2.3";
    network->dataVersion = 41;
    account->saveID();
    account->saveRVersion();
    // saveRVersion() also takes the network's data version over into the account.
    EXPECT_EQ(account->resourceVersion, 41);

    const ByteBuffer file = platform::Files::readFile(writable + "settings.json").value();
    EXPECT_EQ(std::string(file.begin(), file.end()).find("player"), std::string::npos);

    // Overwritten, so that only loadID() can bring the saved values back.
    account->loginId = account->password = account->nickname = network->versionText = "other";
    account->resourceVersion = 0;
    account->loadID();
    EXPECT_EQ(account->loginId, "player@example.com");
    EXPECT_EQ(account->password, "");
    EXPECT_EQ(account->nickname, "생존자");
    EXPECT_EQ(network->versionText, "1.2.3");
    EXPECT_EQ(account->resourceVersion, 41);
}

TEST_F(LoginValues, MissingAndDamagedOnesReadAsNone) {
    ByteBuffer tooShort = CCipher::EncryptString("player");
    // Real cipher text that has lost its last byte, next to an empty value and one of three
    // arbitrary bytes.
    tooShort.pop_back();
    for (const ByteBuffer& stored : {ByteBuffer(), ByteBuffer{1, 2, 3}, tooShort}) {
        for (const char* key : {"ID", "Pass", "Nick", "Version", "RVersion"})
            platform::Settings::Instance().setData(key, stored);
        account->loadID();
        // The login name and the password fall back to texts that equal their keys, the nickname
        // to an empty one and the versions to zeros.
        EXPECT_EQ(account->loginId, "ID");
        EXPECT_EQ(account->password, "Pass");
        EXPECT_EQ(account->nickname, "");
        EXPECT_EQ(network->versionText, "0.0.0");
        EXPECT_EQ(account->resourceVersion, 0);
    }
}
