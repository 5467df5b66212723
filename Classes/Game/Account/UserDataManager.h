/*
 * Gives the account's data one shared instance, with account() as the short way to it.
 */
#pragma once

#include "Classes/Game/Account/UserDataManagerBase.h"

class UserDataManager : public UserDataManagerBase {
public:
    static UserDataManager* Instance();
};

inline UserDataManager& account() { return *UserDataManager::Instance(); }
