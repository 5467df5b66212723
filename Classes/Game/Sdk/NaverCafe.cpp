#include "Classes/Game/Sdk/NaverCafe.h"

NaverCafe* NaverCafe::Instance() {
    static NaverCafe* const instance = new NaverCafe;
    return instance;
}

void NaverCafe::startHome() {}

void NaverCafe::login() {}

void NaverCafe::logout() {}

bool NaverCafe::isLogin() { return false; }
