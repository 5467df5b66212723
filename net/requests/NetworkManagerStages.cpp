/*
 * Builds the requests for decks and for the campaign. The helpers below fill the shared parts: one
 * puts chapter and stage at the front, one folds elite mode into the stage number, and one adds a
 * deck behind whatever the request already holds. Elite mode and the stage deck are read from the
 * shared UserDataManager at the moment of sending, so they must be set before the call.
 */
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "engine/text/AppText.h"
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

namespace {

// A record has no uid until the server has given it to the player.
enum class Members { All, WithUid };

// Its kind, its leader and its members. The league's decks have no leader.
RequestPacket withDeck(RequestPacket request, eDeckKind kind, const NormalBattleInfo& deck, Members members) {
    request.u8(kind);
    if (kind != DECK_OF_HERO_BATTLE) request.uidOf(deck.getLeader());
    // Each slot writes a flag even when it is empty, so the position tells which slot is meant.
    // Only a used slot is followed by its kind flag and uid.
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) {
        const PlayerInfo* const member = deck.getSlot(slot);
        // With a uid of 0, Members::All still gives a used slot with uid 0, while Members::WithUid
        // gives a single false flag.
        const bool isUsed = member && (member->uid != 0 || members == Members::All);
        request.flag(isUsed);
        if (isUsed) request.flag(member->get(PLAYER_KIND) != KIND_HERO).u64(member->uid);
    }
    return request;
}

// The server counts a chapter's elite stages on from its normal ones.
int stageNumber(int chapter, int stage) {
    const UserDataManager& account = *UserDataManager::Instance();
    // In elite mode, a chapter with 10 normal stages turns stage 0 into 10 and stage 2 into 12.
    // Outside it, the stage goes through as it is.
    return account.eliteMode ? stage + account.normalChapters[chapter].get(CHAPTER_STAGES) : stage;
}

RequestPacket stageRequest(Request::Id id, int chapter, int stage) {
    return gameRequest(id).u8(chapter).u8(stageNumber(chapter, stage));
}

}  // namespace

// ---- Decks ----

void NetworkManagerBase::SendDeckChangedRequest(eDeckKind kind, const NormalBattleInfo& deck) {
    SEND(withDeck(gameRequest(Request::DeckChanged), kind, deck, Members::WithUid));
}

void NetworkManagerBase::SendCampBattleDeckChangedRequest(const NormalBattleInfo& deck) {
    SEND(withDeck(gameRequest(Request::CampBattleDeckChanged), DECK_OF_CAMP, deck, Members::WithUid));
}

void NetworkManagerBase::SendCampBattlBaseUnitDeckChangedRequest(const NormalBattleInfo& deck) {
    RequestPacket request = gameRequest(Request::CampBattlBaseUnitDeckChanged);
    // The uids follow each other without a count or flags, so the order of the towers is all that
    // tells them apart.
    for (const PlayerInfo* tower : deck.towers) request.uidOf(tower);
    SEND(request);
}

// The bits of decks choose which decks are sent: 5 sends decks 0 and 2. The mask goes first, so
// that the reader knows which decks follow.
void NetworkManagerBase::SendGuildBossDeckChangedRequest(const GuildBossInfo& boss, int decks) {
    RequestPacket request = guildRequest(Request::GuildBossDeckChanged).u8(decks);
    for (size_t i = 0; i < boss.decks.size(); ++i) {
        if ((decks & 1 << i) == 0) continue;
        // Unlike withDeck, this writes a uid for each slot, the leader's included, and no flags.
        for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot)
            request.uidOf(boss.decks[i].getSlot(slot));
    }
    Send(request);
}

// ---- The campaign ----

void NetworkManagerBase::SendStageStartRequest(int chapter, int stage) {
    const UserDataManager& account = *UserDataManager::Instance();
    // Chapter and stage count from 0 and are shown from 1: chapter 0, stage 4 gives "STAGE NORMAL
    // 1-5". The elite offset is not part of this text.
    AdbrixAnalytics::Instance()->retention(
        app::Format("STAGE %s %d-%d", account.eliteMode ? "ELITE" : "NORMAL", chapter + 1, stage + 1));
    SEND(withDeck(stageRequest(Request::StageStart, chapter, stage), DECK_OF_STAGES, account.stageDeck,
                  Members::All));
}

void NetworkManagerBase::SendStageEndRequest(int chapter, int stage, bool won,
                                             const std::array<bool, 3>& missions, int kills) {
    RequestPacket request = stageRequest(Request::StageEnd, chapter, stage).result(won).u8(0).u32(kills);
    // The mission flags exist only after a win. After a loss the message ends with the kills, so a
    // reader must look at the result first.
    if (won) {
        for (const bool done : missions) request.flag(done);
    }
    SEND(request);
}

void NetworkManagerBase::SendStageAutoClearRequest(int chapter, int stage, int count) {
    SEND(stageRequest(Request::StageAutoClear, chapter, stage).u8(count));
}

void NetworkManagerBase::SendStageClearResetRequest(int chapter, int stage) {
    SEND(stageRequest(Request::StageClearReset, chapter, stage).u8(stageNumber(chapter, stage)));
    AdbrixAnalytics::Instance()->firstTimeExperience(
        app::Format("STAGE_COMPLETE CHAPTER%d-%d", chapter + 1, stage + 1));
}

void NetworkManagerBase::SendRecvChapterStarRewardRequest(int chapter, int reward) {
    // No stage number is sent here that could carry elite mode, so it travels as a flag of its
    // own.
    const bool elite = UserDataManager::Instance()->eliteMode;
    SEND(gameRequest(Request::RecvChapterStarReward).u8(chapter).u8(reward).flag(elite));
}

void NetworkManagerBase::SendUpdateTutorialFlagRequest(int tutorial) {
    SEND(gameRequest(Request::UpdateTutorialFlag).u8(tutorial));
}
