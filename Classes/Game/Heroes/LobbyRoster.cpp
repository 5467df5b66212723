#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"

// Bodies follow within minutes.
LobbyRoster::LobbyRoster(const LevelupTab::Rules& rules) : levelup(rules) {}
void LobbyRoster::setState(int newState) { state = newState; }
void LobbyRoster::doButtonTap(int) {}
void LobbyRoster::showOpenedRecord(PlayerInfo*) {}
void LobbyRoster::forgetRecords() { selectedRecord = nullptr; }
void LobbyRoster::setScroll(int) {}
void LobbyRoster::setScrollForTap(int) {}
void LobbyRoster::selectEntry(int) {}
bool LobbyRoster::isOwned() const { return true; }
void LobbyRoster::showRecord(const PlayerInfo* r) { selectedRecord = const_cast<PlayerInfo*>(r); }
LobbyHeroManager::LobbyHeroManager() : LobbyRoster({}) {}
LobbyUnitManager::LobbyUnitManager() : LobbyRoster({}) {}
#define BARE(C) void C::init() {} void C::paint() {} void C::forgetRecords() { selectedRecord = nullptr; } \
    void C::fillList() {} void C::setSelectedInfo() {} void C::leaveTab() {} void C::enterTab() {}
BARE(LobbyHeroManager)
BARE(LobbyUnitManager)
void LobbyUnitManager::drawBox() {}
void LobbyHeroManager::setTotalPower(const PlayerInfo*) {}
void LobbyHeroManager::doShowUpgradeStatInfo(int, int) {}
void LobbyHeroManager::doShowGearLevelUpStatInfo(int, int, int) {}
void LobbyHeroManager::startEquipEffect(int) {}
std::string LobbyHeroManager::getBuffTypeAddValue(int, int) { return {}; }
