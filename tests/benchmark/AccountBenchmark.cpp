// What the account costs with 60 heroes, 100 army units and 300 pieces of gear. The pass
// over the badges follows nearly every reply of the server; both together have to leave
// most of a frame's 16 ms to the rest.

#include <benchmark/benchmark.h>

#include "Classes/Game/Account/UserDataManager.h"
#include "tests/benchmark/LargeAccount.h"

namespace {

UserDataManager& fullAccount() {
    UserDataManager& account = *UserDataManager::Instance();
    account.init();
    account.set(ACCOUNT_LEVEL, 50);
    enlarge(account);
    for (auto* roster : {&account.heroes, &account.units}) {
        for (const auto& record : *roster) record->set(PLAYER_OWNED, 1);
    }
    for (const auto& item : account.gear) {
        if (PlayerInfo* const hero = account.findHero(item->get(GEAR_HERO))) hero->addGear(item.get(), false);
    }
    for (int item = 69001; item <= 69005; item++) account.addItem(item, 50, item);
    account.checkUpgrade();  // announces what is reached
    return account;
}

UserDataManager& largeAccount() {
    static UserDataManager& account = fullAccount();
    return account;
}

void computeStats(benchmark::State& state) {
    for ([[maybe_unused]] auto _ : state) {
        for (const auto& item : largeAccount().gear) item->calBaseStat();
        for (const auto& hero : largeAccount().heroes) hero->calBaseStat(1);
        for (const auto& unit : largeAccount().units) unit->calBaseStat(1);
    }
}
BENCHMARK(computeStats)->Unit(benchmark::kMillisecond);

void checkUpgrade(benchmark::State& state) {
    for ([[maybe_unused]] auto _ : state) largeAccount().checkUpgrade();
}
BENCHMARK(checkUpgrade)->Unit(benchmark::kMillisecond);

}  // namespace
