/*
 * Carries a stage from its start to its end, or through a sweep, and puts the results into the
 * account, the result screen and the reward queue. Battle and sweep share readGains and
 * takeItemsAndGear, which read neighbouring parts of the message: numbers first, then items and
 * gear. The numbers are held in StageGains meanwhile, because taking the items empties the queue,
 * and gold and bonuses can join it only afterwards. Handlers marked OWN deal with the error code
 * and the continuation themselves.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "net/NetworkManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

// The values of the first byte in the message that ends a battle.
enum StageResult { RESULT_WON = 0, RESULT_LOST = 1 };

// What a stage gives besides items and gear, and what the account then has.
struct StageGains {
    // Gold, experience and their bonuses are gains. The totals, the level, its experience and the
    // stamina are what the account has afterwards. After a sweep jewelTotal is still 0 and must
    // not be stored.
    int gold = 0;
    int bonusGold = 0;
    int goldTotal = 0;
    int jewelTotal = 0;
    int exp = 0;
    int bonusExp = 0;
    int level = 0;
    int levelExp = 0;
    int stamina = 0;
};

// ---- What a battle's end and a sweep have in common ----

// A sweep says nothing of the jewels.
StageGains readGains(BInPacket& packet, bool withJewels) {
    StageGains gains;
    gains.gold = packet.Get<int>();
    gains.bonusGold = packet.Get<int>();
    gains.goldTotal = packet.Get<int>();
    // The jewels stand in the middle of the block, so reading them where they aren't sent would
    // shift everything from the experience on.
    if (withJewels) gains.jewelTotal = packet.Get<int>();
    gains.exp = packet.Get<int>();
    gains.bonusExp = packet.Get<int>();
    gains.level = packet.Get<uint8_t>();
    gains.levelExp = packet.Get<int>();
    gains.stamina = packet.Get<int>();
    return gains;
}

// Empties the reward queue first.
void takeItemsAndGear(BInPacket& packet) {
    // Callers queue gold and bonuses after this function; queued earlier, they would be wiped
    // here.
    RewardBlocks::start();
    RewardBlocks::items(packet);
    UserDataManager::Instance()->checkUpgrade();
    UserDataManager::Instance()->setGearRewardForNet(packet, true);
}

void queueGold(const StageGains& gains) { LobbyManager::Instance()->addReward(ITEM_GOLD, gains.gold, 0); }

void queueBonuses(const StageGains& gains) {
    for (const Reward& bonus :
         {Reward{ITEM_GOLD, gains.bonusGold}, Reward{ITEM_ACCOUNT_EXP, gains.bonusExp}}) {
        // A bonus of 0 gets no entry. The others are marked in the entry that addReward returns,
        // which sets them apart from ordinary gold and experience.
        if (bonus.amount != 0) LobbyManager::Instance()->addReward(bonus.code, bonus.amount, 0)->bonus = true;
    }
}

void addNormalBattleSlotExp() {
    UserDataManager& account = *UserDataManager::Instance();
    // Every fighter of the stage deck gets the full amount set for the current chapter; it isn't
    // divided among them.
    const int exp = account.getNowChapter()->get(CHAPTER_DECK_EXP);
    for (PlayerInfo* const fighter : account.stageDeck.fighters()) fighter->doAddLevelUpExp(exp);
}

// ---- The end of a battle ----

// The message has the whole chapter's stars; the result screen shows those of the stage.
void takeStars(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    const int chapter = account.get(ACCOUNT_CHAPTER);
    // Normal and elite stars of a chapter are kept apart, and the message replaces the set for the
    // mode being played.
    UserDataManager::Stars& stars = account.stars[chapter];
    (account.eliteMode ? stars.elite : stars.normal) = packet.Get<uint64_t>();

    int& shown = GameManager::Instance()->stars;
    // Counted from 0 again for each battle, and after the new stars are stored, because
    // GetStageClearGrade is asked of the account.
    shown = 0;
    for (int star = 0; star < 3; star++)
        shown += account.GetStageClearGrade(chapter, account.getNowChapter()->currentStage, star);
}

void countBattle(bool won) {
    UserDataManager& account = *UserDataManager::Instance();
    const bool elite = account.eliteMode;
    // A clear counts only when won, but the zombies are added either way. Their number is that of
    // this stage, since OnStageStartResult sets it to 0.
    if (won) account.addHistories(elite ? HISTORY_ELITE_CLEARED : HISTORY_NORMAL_CLEARED, 1);
    account.addHistories(elite ? HISTORY_ELITE_ZOMBIES : HISTORY_NORMAL_ZOMBIES,
                         account.histories[HISTORY_STAGE_ZOMBIES]);
    account.submitLeaderBoardScore(elite);
}

// ---- Replies ----

void OnDeckChangedResult(BInPacket& packet) {
    constexpr int notCondition = 55;  // for a deck no failure
    NetworkManager* const network = NetworkManager::Instance();
    // The code is read directly, not through CHECK_ERROR, because one code besides success must
    // continue too. Any other shows its message, and the continuation isn't called.
    const int code = packet.Get<uint16_t>();
    if (code == NetworkManager::success || code == notCondition) return network->doNextAction();

    network->showErrorMessage(code, "");
}

void OnStminaUpdateNotify(BInPacket& packet) {
    const int stamina = packet.Get<int>();
    UserDataManager::Instance()->takeStamina(stamina, NetworkManager::Instance()->hasJustComeBack());
}

void OnStageStartResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_STAMINA, packet.Get<int>());
    account.getNowSubChapter()->set(STAGE_PLAYS, packet.Get<uint8_t>());
    account.addHistories(account.eliteMode ? HISTORY_ELITE_STARTED : HISTORY_NORMAL_STARTED, 1);
    // countBattle adds this counter to the totals at the end, so without the reset it would count
    // earlier stages again.
    account.histories[HISTORY_STAGE_ZOMBIES] = 0;
}

void OnStageEndResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    const int result = packet.Get<uint8_t>();
    // After a loss the message has just the jewels. Stars, histories and the reward queue stay
    // untouched.
    if (result == RESULT_LOST) return account.set(ACCOUNT_JEWEL, packet.Get<int>());

    // The stars stand before the gains in the message, so they are read first.
    takeStars(packet);
    countBattle(result == RESULT_WON);

    const StageGains gains = readGains(packet, true);
    takeItemsAndGear(packet);
    // The result screen gets the plain gold; the bonus is queued separately.
    GameManager::Instance()->resultReward = {ITEM_GOLD, gains.gold};
    queueBonuses(gains);
    queueGold(gains);

    // The server's level stands, whatever the client has counted.
    account.addAccountExp(gains.exp);
    // Set after addAccountExp, since the gain is already contained in these numbers and would
    // otherwise be added on top of them.
    account.set(ACCOUNT_LEVEL, gains.level);
    account.set(ACCOUNT_EXP, gains.levelExp);
    account.set(ACCOUNT_GOLD, gains.goldTotal);
    account.set(ACCOUNT_JEWEL, gains.jewelTotal);
    account.set(ACCOUNT_STAMINA, gains.stamina);

    // Uses the current chapter, so it has to run before setNextStage moves on.
    addNormalBattleSlotExp();
    account.setObjcetDataForNet(packet);
    account.setNextStage();
    account.checkRewardOpen();
}

void OnStageAutoClearResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    packet.Get<int>();  // the stamina, which comes again
    // The number of tickets left, not of those used; a negative one is taken as 0.
    const int tickets = std::max(packet.Get<int>(), 0);
    account.getNowSubChapter()->set(STAGE_PLAYS, packet.Get<uint8_t>());

    const StageGains gains = readGains(packet, false);
    takeItemsAndGear(packet);
    // Gold goes before the bonuses here, the reverse of a battle's end.
    queueGold(gains);
    queueBonuses(gains);

    addNormalBattleSlotExp();
    account.set(ACCOUNT_GOLD, gains.goldTotal);
    account.addAccountExp(gains.exp);
    account.set(ACCOUNT_STAMINA, gains.stamina);
    account.setObjcetDataForNet(packet);
    account.checkRewardOpen();
    queueGold(gains);  // the popup ends with it too

    // Removes the difference between what is held and what the server says is left: with 10 held
    // and 7 left, 3 go.
    account.removeItem(ITEM_SWEEP_TICKET, account.getItemAmount(ITEM_SWEEP_TICKET) - tickets);
    // Two lists close the message. Their rows of 13 bytes, 8 + 1 + 4, are read past without being
    // stored.
    for (int list = 0; list < 2; list++) {
        for (int left = packet.Get<uint8_t>(); left > 0; left--) {
            packet.Get<uint64_t>();
            packet.Get<uint8_t>();
            packet.Get<int>();
        }
    }
}

void OnStageClearResetResult(BInPacket& packet) {
    UserDataManager& account = *UserDataManager::Instance();
    account.set(ACCOUNT_JEWEL, packet.Get<int>());
    // The reply brings the number of resets; the number of plays isn't changed here.
    account.getNowSubChapter()->set(STAGE_RESETS, packet.Get<uint8_t>());
}

// Also a refusal leaves nothing of the former rewards.
void OnRecvChapterStarRewardResult(BInPacket& packet) {
    RewardBlocks::start();
    // A refusal returns with the queue already empty and without continuing.
    if (NetworkManager::Instance()->CHECK_ERROR(packet)) return;

    RewardBlocks::currencies(packet, {ITEM_GOLD, ITEM_JEWEL});
    RewardBlocks::items(packet);
    // What the rewards open is settled before the continuation runs, so whatever it starts finds
    // the account complete.
    RewardBlocks::finish();
    NetworkManager::Instance()->doNextAction();
}

}  // namespace

GameReplies stageReplies() {
    static constexpr GameReply replies[] = {
        {Message::DeckChangedResult, GameReply::OWN, OnDeckChangedResult},
        {Message::StminaUpdateNotify, GameReply::NOTICE, OnStminaUpdateNotify},
        {Message::StageStartResult, GameReply::CODED, OnStageStartResult},
        {Message::StageEndResult, GameReply::CODED, OnStageEndResult},
        {Message::StageAutoClearResult, GameReply::CODED, OnStageAutoClearResult},
        {Message::StageClearResetResult, GameReply::CODED, OnStageClearResetResult},
        {Message::RecvChapterStarRewardResult, GameReply::OWN, OnRecvChapterStarRewardResult},
    };
    return replies;
}
