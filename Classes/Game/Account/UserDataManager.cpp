/*
 * Creates the one shared account object when it is first asked for.
 */
#include "Classes/Game/Account/UserDataManager.h"

UserDataManager* UserDataManager::Instance() {
    static UserDataManager* const instance = new UserDataManager;
    return instance;
}
