#include "net/NetworkManager.h"

NetworkManager* NetworkManager::Instance() {
    static NetworkManager instance;
    return &instance;
}
