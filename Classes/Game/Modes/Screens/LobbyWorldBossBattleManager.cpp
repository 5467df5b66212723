/*
 * Controls the screen of the shared boss: which boss is viewed, the start of a battle, the clear
 * reward, the coin shop, the ranking and the way out. The account's record holds the current boss
 * in bossRow, while viewedBoss is just the one on display, whose figure is loaded in bossAni.
 * Steps that need the server go through request, and the matching reply method makes the change.
 * subState tells the drawing code whether the panels, the ranking or the rewards are open.
 */
#include "Classes/Game/Modes/Screens/LobbyWorldBossBattleManager.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

constexpr float anchorInset = 60;
constexpr int lastNeededSlot = 4;
constexpr int guideQuestStart = 29;
constexpr int columnSet = 0;  // among an enemy's texts

NetworkManager& network() { return *NetworkManager::Instance(); }

// Pairs a request with the method to run on its reply. The reply methods take no arguments, so
// what they need must already be in the record or in this screen.
void request(void (NetworkManagerBase::*send)(), void (LobbyWorldBossBattleManager::*next)()) {
    (network().*send)();
    network().setPostAction(LobbyManager::actionOf(next));
}

}  // namespace

LobbyWorldBossBattleManager::LobbyWorldBossBattleManager()
    : record(account->worldBoss),
      leftAnchor(graphics->anchors[1] + scaled({anchorInset, 0})),
      rightAnchor(graphics->anchors[2] - scaled({anchorInset, 0})) {}

void LobbyWorldBossBattleManager::init() {
    undim();
    setState(0);
    subState = BOSS_PANEL;
    // A stored row outside the list is pulled back in: with seven bosses, 9 becomes 6. The list
    // must not be empty, since clamp needs an upper bound that isn't below the lower one.
    record.bossRow = std::clamp<int>(record.bossRow, 0, record.bosses.size() - 1);
    hasBattle = record.initStageData();
    // No HP left counts as a defeat, even if the flag wasn't set.
    if (record.hpLeft == 0) record.bossCleared = true;

    // The gauge starts empty and rises to the real value when the screen opens.
    shownHp = 0;
    // Called directly, because the button's method skips a boss already viewed, and viewedBoss
    // starts at 0: boss 0 would then stay without a figure.
    viewBossChange(record.bossRow);
}

void LobbyWorldBossBattleManager::setState(int newState) {
    state = newState;
    setScroll(LIST_PREVIEW);
}

// ---- The bosses ----

void LobbyWorldBossBattleManager::doButtonViewBossChange(int boss) {
    if (boss != viewedBoss) viewBossChange(boss);
}

// The old one goes first, since the two may share a set.
void LobbyWorldBossBattleManager::viewBossChange(int boss) {
    freeBoss();
    viewedBoss = boss;
    const std::string& set = DesignTables::getStrData(record.bosses.at(boss).id, columnSet);
    // Without a set bossAni stays null, and drawWorldBossBossInfo shows the loading picture
    // instead.
    if (!set.empty()) bossAni = graphics->loadAniData(set, graphics->aniScale, true, false, true);
    resetTicker();
    bossTicker.reset(-1);
}

void LobbyWorldBossBattleManager::freeBoss() {
    if (bossAni) graphics->freeAniData(bossAni, false);
    // Cleared so that a second call does nothing; both a change of boss and leaving come through
    // here.
    bossAni = nullptr;
}

bool LobbyWorldBossBattleManager::isDefeated(int boss) const {
    // With bossRow 2, bosses 0 and 1 are defeated, 2 only once it is cleared, and 3 onwards are
    // not.
    return boss < record.bossRow || (boss == record.bossRow && record.bossCleared);
}

bool LobbyWorldBossBattleManager::viewsCurrentBoss() const { return viewedBoss == record.bossRow; }

// The server does the same by its own clock. What follows the last of the round only it knows.
void LobbyWorldBossBattleManager::openNextBoss() {
    // drawMain calls this in each frame, so it mostly returns here. With seven bosses, row 6 is
    // the last and doesn't advance.
    if (!record.isNextBossDue() || record.bossRow + 1 >= std::ssize(record.bosses)) return;

    ++record.bossRow;
    record.bossCleared = record.rewardTaken = false;
    hasBattle = record.loadStageData();
    // Taken after the stage data is loaded, so that the new boss starts with its own full HP.
    // viewedBoss is left alone: the player keeps looking at the same boss.
    record.hpLeft = record.bossHp;
    record.totalDamage = 0;
    record.rank = WorldBossBattleInfo::unranked;  // the others come with the next entry
    record.deck.rankers.clear();
}

// ---- The battle ----

void LobbyWorldBossBattleManager::doButtonBattleReadyNext() { editDeck(DECK_MODE_WORLD_BOSS); }

void LobbyWorldBossBattleManager::doBattleStart() {
    // A stage that the tables don't know can't be started, even with a full deck.
    if (!checkDeck(record.deck, lastNeededSlot) || !hasBattle) return;
    request(&NetworkManagerBase::SendShareBossBattleStartRequest,
            &LobbyWorldBossBattleManager::doNetBattleStartOK);
}

void LobbyWorldBossBattleManager::doNetBattleStartOK() {
    record.loadStageData();
    record.coinsGained = 0;  // the reply to a battle without damage has none
    enterBattle();
    account->doGuideQuestComplete(guideQuestStart);
}

// ---- Rewards and coins ----

void LobbyWorldBossBattleManager::doButtonBattleReward() {
    request(&NetworkManagerBase::SendShareBossRecvClearRewardRequest,
            &LobbyWorldBossBattleManager::doRewardRecvOK);
}

void LobbyWorldBossBattleManager::doRewardRecvOK() {
    // This substate also switches off the buttons beneath, as paint passes on.
    subState = REWARD_POPUP;
    lobby().setRewardCanvas();
    lobby().rewardCloseAction = LobbyManager::actionOf(&LobbyWorldBossBattleManager::doButtonRewardRecvOK);
}

void LobbyWorldBossBattleManager::doButtonRewardRecvOK() { subState = BOSS_PANEL; }

void LobbyWorldBossBattleManager::doButtonGoWorldCoinShop() {
    request(&NetworkManagerBase::SendWorldBossShopInfoRequest,
            &LobbyWorldBossBattleManager::doNetGoWorldCoinShopOk);
}

void LobbyWorldBossBattleManager::doNetGoWorldCoinShopOk() {
    lobby().setState(LOBBY_ONE_SHOP, true);
    lobby().screen<LobbyShopManager>()->doButtonOnlyOneShop(ITEM_SHOP_WORLD_BOSS);
}

// ---- The ranking, and the way back ----

void LobbyWorldBossBattleManager::doButtonBattleRank() {
    showPopup(-1);
    // The popup grows from nothing, even if an earlier one left another scale.
    popupScale = 0;
    subState = RANKING_POPUP;
    // The preview and the popup share one scroll, so it must be set up for the list now shown.
    setScroll(LIST_POPUP);
}

void LobbyWorldBossBattleManager::doButtonBack() {
    // The first press closes the ranking, and only a press without it leaves. paint returns to the
    // panels once the popup is gone.
    if (subState == RANKING_POPUP) return hidePopup(-1, true);
    request(&NetworkManagerBase::SendLeaveShareBossRequest, &LobbyWorldBossBattleManager::doLeaveOK);
}

void LobbyWorldBossBattleManager::doLeaveOK() {
    // The figure was loaded by this screen, so it is released before the lobby goes back.
    freeBoss();
    lobby().doButtonHeader(LobbyManager::HEADER_BACK);
}
