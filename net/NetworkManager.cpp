/*
 * Holds the one NetworkManager, made at first use and never deleted.
 */
#include "net/NetworkManager.h"

NetworkManager* NetworkManager::Instance() {
    static NetworkManager* const instance = new NetworkManager;
    return instance;
}
