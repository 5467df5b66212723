/*
 * Signs the player in through the social network in two steps, each answered by a callback.
 * doLogin leads to onLogin, which asks for the player's data; onAPI passes that answer to
 * onGetUserInfo, which notes the account and reports success. A failed login or an answer without
 * an id ends in SignIn::fail.
 */
#include "Classes/Game/Sdk/FacebookLogin.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Sdk/SignIn.h"
#include "Classes/Game/Sdk/SpriteEx.h"
#include "net/NetworkManager.h"
#include "platform/services/JsonObject.h"

using platform::SocialNetwork;

FacebookLogin* FacebookLogin::Instance() {
    static FacebookLogin* const instance = new FacebookLogin;
    return instance;
}

// The network keeps a plain pointer to this object, which is never deleted and so stays valid.
FacebookLogin::FacebookLogin() { SocialNetwork::Instance().listener = this; }

bool FacebookLogin::isSignedIn() const { return SocialNetwork::Instance().isLoggedIn(); }

void FacebookLogin::doLogin() {
    NetworkManager::Instance()->busy = true;
    SocialNetwork::Instance().login();
}

void FacebookLogin::doLogout() { SocialNetwork::Instance().logout(); }

void FacebookLogin::doGetMyInfo() { SocialNetwork::Instance().api("me", "GET", "me"); }

void FacebookLogin::showInviteDialog() { SocialNetwork::Instance().requestInvitableFriends(); }

void FacebookLogin::onLogin(bool success, const std::string& /*message*/) {
    success ? doGetMyInfo() : SignIn::fail();
}

void FacebookLogin::onAPI(const std::string& tag, const std::string& json) {
    const Json::Value answer = platform::parseJsonObject(json);
    // Answers are told apart by the tag of their request. "me" is the one that doGetMyInfo sends
    // along, so the two must stay the same.
    if (tag == "__fetch_picture_tag__") {
        if (profileSprite) profileSprite->updateWithUrl(platform::textIn(answer["data"], "url"));
        return;
    }
    if (tag == "me") onGetUserInfo({platform::idIn(answer, "id"), platform::textIn(answer, "name")});
}

void FacebookLogin::onGetUserInfo(const User& user) {
    if (user.id.empty()) return SignIn::fail();
    // An id of 123 becomes "F123". Id and login type are set before succeed, so that whatever it
    // starts finds them.
    accountId = "F" + user.id;
    UserDataManager::Instance()->loginType = LOGIN_FACEBOOK;
    SignIn::succeed();
}

void FacebookLogin::onRequestInvitableFriends(const std::vector<User>& friends) {
    invitableFriends.insert(invitableFriends.end(), friends.begin(), friends.end());
}
