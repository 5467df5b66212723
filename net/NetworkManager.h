/*
 * Gives the client of NetworkManagerBase its single shared instance.
 */
#pragma once

#include "net/NetworkManagerBase.h"

class NetworkManager : public NetworkManagerBase {
public:
    static NetworkManager* Instance();
};
