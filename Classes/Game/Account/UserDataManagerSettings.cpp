/*
 * Keeps the login, the versions and the player's switches in the phone's settings. Login and
 * versions are stored enciphered, the switches as plain ON or OFF. When another account logs in,
 * checkPreviousAccount() clears what the last one left behind, so loginId must be set before it is
 * called.
 */
#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "engine/files/KSFile.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"
#include "net/transport/CCipher.h"
#include "platform/services/Settings.h"

namespace {

// What the phone keeps of an account beside its progress.
constexpr const char* accountFiles[] = {"hwl2_net_camp.dat", "hwl2_guild_mission.dat"};
constexpr const char* accountSettings[] = {"CAMPBATTLE_LAST_RECORDTIME", "HEROBATTLELEGUETYPE"};

void saveEnciphered(std::string_view key, std::string_view text) {
    platform::Settings::Instance().setData(key, CCipher::EncryptString(text));
}

// A damaged value counts as missing, a stored empty text doesn't.
std::string loadEnciphered(std::string_view key, std::string_view missing) {
    const ByteBuffer data = platform::Settings::Instance().getData(key);
    const std::string text = CCipher::DecryptString(data);
    // Both a failed deciphering and a stored empty text come out empty, so the stored bytes
    // decide. This needs EncryptString() to give the same bytes for the same text each time.
    return text.empty() && data != CCipher::EncryptString("") ? std::string(missing) : text;
}

void saveSwitch(std::string_view key, bool on) {
    platform::Settings::Instance().setString(key, on ? "ON" : "OFF");
}

// A switch that was never saved is on; any stored text other than ON is off.
bool isSwitchOn(std::string_view key) { return platform::Settings::Instance().getString(key, "ON") == "ON"; }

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

void UserDataManagerBase::checkPreviousAccount() {
    // Both sides default to "ID", so with no login stored yet nothing is cleared.
    if (loadEnciphered("PREV_ID", "ID") == loginId) return;

    resetSaveDataForNet();
    // Saved after the reset, so that the old account's values don't remain stored.
    saveForNet();
    heroBattle.league = 0;
    for (const char* file : accountFiles) KSFile::Instance()->removeApplicationData(file);
    for (const char* key : accountSettings) platform::Settings::Instance().remove(key);
    // Last: from here on the files count as this account's.
    saveEnciphered("PREV_ID", loginId);
}

void UserDataManagerBase::loadSwitches() {
    // The key holds the number, as in PUSH0, so renumbering the kinds would mix up stored choices.
    for (int kind = 0; kind < PUSH_SWITCHES; kind++)
        pushSwitches[kind] = isSwitchOn("PUSH" + std::to_string(kind));
}

void UserDataManagerBase::setAutoGenArmy(bool on) { saveSwitch("AUTOGENARMY", on); }

bool UserDataManagerBase::getAutoGenArmy() const { return isSwitchOn("AUTOGENARMY"); }

void UserDataManagerBase::setAutoHero(bool on) { saveSwitch("AUTOHERO", on); }

bool UserDataManagerBase::getAutoHero() const {
    // Off during the tutorial, while the stored choice stays untouched.
    return !DialogueManager::Instance()->isTutorialRunning() && isSwitchOn("AUTOHERO");
}
