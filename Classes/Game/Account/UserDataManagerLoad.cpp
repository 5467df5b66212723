#include "Classes/Game/Account/UserDataManagerBase.h"
#include "net/BInPacket.h"

void UserDataManagerBase::load(BInPacket& packet) { userId = packet.Get<uint64_t>(); }
