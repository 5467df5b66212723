#include "Classes/Game/Account/UserDataManagerBase.h"

#include "engine/KSGraphics.h"
#include "engine/PopupManager.h"
#include "net/BInPacket.h"

namespace {

enum GeneralText { TEXT_NOT_ENOUGH_GOLD = 46, TEXT_NOT_ENOUGH_JEWEL = 47 };

void offerShop(GeneralText text) {
    PopupManager::Instance()->setPopup(PopupKind::Message, PopupButtons::Two,
                                       KSGraphics::Instance()->getStrData(text));
}

}  // namespace

void UserDataManagerBase::load(BInPacket& packet) { userId = packet.Get<uint64_t>(); }

void UserDataManagerBase::showCoinErrorMsg() { offerShop(TEXT_NOT_ENOUGH_GOLD); }

void UserDataManagerBase::showJewelErrorMsg() { offerShop(TEXT_NOT_ENOUGH_JEWEL); }
