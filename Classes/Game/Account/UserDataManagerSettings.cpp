#include "Classes/Game/Account/UserDataManagerBase.h"
#include "engine/KSUtil.h"
#include "net/CCipher.h"
#include "net/NetworkManager.h"
#include "platform/Settings.h"

namespace {

void saveEnciphered(std::string_view key, std::string_view text) {
    platform::Settings::Instance().setData(key, CCipher::EncryptString(text));
}

// A damaged value counts as missing, a stored empty text doesn't.
std::string loadEnciphered(std::string_view key, std::string_view missing) {
    const ByteBuffer data = platform::Settings::Instance().getData(key);
    const std::string text = CCipher::DecryptString(data);
    return text.empty() && data != CCipher::EncryptString("") ? std::string(missing) : text;
}

}  // namespace

void UserDataManagerBase::saveID() {
    saveEnciphered("ID", loginId);
    saveEnciphered("Pass", password);
    saveEnciphered("Nick", nickname);
    saveEnciphered("Version", NetworkManager::Instance()->versionText);
}

void UserDataManagerBase::loadID() {
    loginId = loadEnciphered("ID", "ID");
    password = loadEnciphered("Pass", "Pass");
    nickname = loadEnciphered("Nick", "");
    NetworkManager::Instance()->versionText = loadEnciphered("Version", "0.0.0");
    resourceVersion = KSUtil::StringToInt(loadEnciphered("RVersion", "0"));
}

void UserDataManagerBase::saveRVersion() {
    resourceVersion = NetworkManager::Instance()->dataVersion;
    saveEnciphered("RVersion", std::to_string(resourceVersion));
}
