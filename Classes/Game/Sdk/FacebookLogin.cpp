#include "Classes/Game/Sdk/FacebookLogin.h"

FacebookLogin* FacebookLogin::Instance() {
    static FacebookLogin* const instance = new FacebookLogin;
    return instance;
}

void FacebookLogin::doLogin() {}

void FacebookLogin::doLogout() {}

void FacebookLogin::doGetMyInfo() {}
