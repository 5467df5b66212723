/*
 * Builds and sends the requests for the battle modes, from entering through start to end. Most
 * methods only append their arguments to gameRequest, but some also update the account's records
 * before sending: the share boss entry time, the current camp battle's log and the infinity mode's
 * state. Battle results go through result(), which writes 0 for a win and 1 for a loss. Camp
 * attacks share a helper that turns a deck into ids.
 */
#include "net/NetworkManagerBase.h"
#include "net/requests/GameRequest.h"

namespace {

// On a camp: the leader, then the members that there are.
RequestPacket attackWith(Request::Id id, const NormalBattleInfo& deck) {
    // Slots count from 1 up to and including the last member. Empty ones are skipped, so the
    // positions are lost: with only slots 1 and 3 filled, the list is the count 2 and two ids.
    std::vector<uint64_t> members;
    for (int slot = 1; slot <= NormalBattleInfo::members; ++slot) {
        if (const PlayerInfo* const member = deck.getSlot(slot)) members.push_back(member->uid);
    }
    // A missing leader is written as 0 and not skipped, which keeps the list behind it in place.
    return gameRequest(id).uidOf(deck.getLeader()).list(members);
}

}  // namespace

// ---- Hero battles ----

void NetworkManagerBase::SendGetMuhanWarLeagueTopRankersRequest(int league) {
    Send(gameRequest(Request::GetMuhanWarLeagueTopRankers).u8(league));
}

void NetworkManagerBase::SendEnterMuhanWarRequest() { SEND(gameRequest(Request::EnterMuhanWar).flag(true)); }

void NetworkManagerBase::SendMuhanWarBattleStartRequest() { SEND(gameRequest(Request::MuhanWarBattleStart)); }

void NetworkManagerBase::SendMuhanWarBattleEndRequest(uint64_t battleValue, bool runOver) {
    SEND(gameRequest(Request::MuhanWarBattleEnd).u64(battleValue).flag(runOver));
}

void NetworkManagerBase::SendMuhanWarBattleContinueRequest() {
    SEND(gameRequest(Request::MuhanWarBattleContinue));
}

void NetworkManagerBase::SendMuhanWarBattleStopRequest() { SEND(gameRequest(Request::MuhanWarBattleStop)); }

// ---- Bosses ----

void NetworkManagerBase::SendEnterWorldBossRequest(bool flag) {
    SEND(gameRequest(Request::EnterWorldBoss).flag(flag));
}

void NetworkManagerBase::SendWorldBossBattleStartRequest() {
    SEND(gameRequest(Request::WorldBossBattleStart));
}

void NetworkManagerBase::SendWorldBossBattleEndRequest(unsigned int damage) {
    SEND(gameRequest(Request::WorldBossBattleEnd).u32(damage));
}

void NetworkManagerBase::SendEnterShareBossRequest() {
    // A visit lasts 1801 seconds, half an hour and one second. After an entry at 12:00:00,
    // entering again at 12:20:00 keeps the old time, and from 12:30:01 on a new visit begins. The
    // time is only kept locally and isn't part of the request.
    constexpr uint64_t visit = 1801 * app::ticksPerSecond;
    _FILETIME& entryTime = UserDataManager::Instance()->worldBoss.entryTime;
    const _FILETIME now = app::FTGetNow();
    if (app::FT2ULL(now) >= app::FT2ULL(entryTime) + visit) entryTime = now;
    Send(gameRequest(Request::EnterShareBoss).flag(true));
}

void NetworkManagerBase::SendShareBossBattleStartRequest() {
    Send(gameRequest(Request::ShareBossBattleStart));
}

void NetworkManagerBase::SendShareBossBattleEndRequest(unsigned int damage) {
    Send(gameRequest(Request::ShareBossBattleEnd).u32(damage));
}

void NetworkManagerBase::SendShareBossRecvClearRewardRequest() {
    Send(gameRequest(Request::ShareBossRecvClearReward));
}

void NetworkManagerBase::SendLeaveShareBossRequest() { Send(gameRequest(Request::LeaveShareBoss)); }

void NetworkManagerBase::SendEnterBossDungeonRequest() { SEND(gameRequest(Request::EnterBossDungeon)); }

void NetworkManagerBase::SendBossDungeonBattleStartRequest(int stage) {
    SEND(gameRequest(Request::BossDungeonBattleStart).u32(stage));
}

void NetworkManagerBase::SendBossDungeonBattleEndRequest(int stage, bool won) {
    // The last byte is 0 for wins and losses alike, and the stage takes 32 bits as in the start
    // request.
    SEND(gameRequest(Request::BossDungeonBattleEnd).u32(stage).result(won).u8(0));
}

// ---- Camp battles ----

void NetworkManagerBase::SendEnterCampBattleRequest() { SEND(gameRequest(Request::EnterCampBattle)); }

void NetworkManagerBase::SendCampBattleSearchRequest() { SEND(gameRequest(Request::CampBattleSearch)); }

void NetworkManagerBase::SendCampBattleReSearchRequest() { SEND(gameRequest(Request::CampBattleReSearch)); }

void NetworkManagerBase::SendCampBattleStartRequest(const NormalBattleInfo& deck) {
    SEND(attackWith(Request::CampBattleStart, deck));
}

void NetworkManagerBase::SendCampBattleEndRequest(bool won, float baseLife) {
    // There may be no current battle, and then only the request is made. Otherwise the log gets
    // the result, and its amounts are zeroed so that older ones don't stand beside it.
    if (CampBattleInfo::BATTLESTAGELOG* const log = UserDataManager::Instance()->campBattle.currentBattle()) {
        log->won = won;
        log->material1 = log->material2 = log->gold = 0;
    }

    RequestPacket request = gameRequest(Request::CampBattleEnd).result(won);
    // The base's life is written only after a win. After a loss the body ends with the result byte
    // 1, so the request has two lengths.
    if (won) request.f32(baseLife);
    SEND(request);
}

void NetworkManagerBase::SendCampBattleRevengeRequest(const NormalBattleInfo& deck,
                                                      const CampBattleHistory& attack, int index) {
    // The deck's fields come first, since attackWith has already written them; the attack being
    // avenged follows.
    SEND(attackWith(Request::CampBattleRevenge, deck).u64(attack.userId).u32(attack.value).u8(index));
}

void NetworkManagerBase::SendCampBattleRankerReuqest() { Send(gameRequest(Request::CampBattleRanker)); }

// ---- Camp missions: the server counts their ids from 0 ----

void NetworkManagerBase::SendCampMissionStartRequest(const CampMissionInfo& mission) {
    // Mission 1 goes out as 0 and mission 5 as 4. An id of 0 would wrap to 65535 in the 16 bits,
    // so ids have to start at 1 here.
    RequestPacket request = gameRequest(Request::CampMissionStart).u16(mission.id - 1).u8(mission.slotCount);
    for (int i = 0; i < mission.slotCount; ++i) {
        const PlayerInfo* const member = mission.slots[i].member;
        // An empty slot is written as false and 0, not skipped as in a camp attack. That keeps the
        // positions and makes the entries match the slotCount sent before. The null test has to
        // come first, as get() is called on the member.
        request.flag(member && member->get(PLAYER_KIND) == KIND_HERO).uidOf(member);
    }
    Send(request);
}

void NetworkManagerBase::SendCampMissionEndRequest(const CampMissionInfo& mission) {
    Send(gameRequest(Request::CampMissionEnd).u16(mission.id - 1));
}

// ---- Warigari ----

void NetworkManagerBase::SendEnterWariGariRequest() { Send(gameRequest(Request::EnterWariGari)); }

void NetworkManagerBase::SendWariGariBattleStartRequest(const WarigariBattleInfo& battle) {
    Send(gameRequest(Request::WariGariBattleStart).u8(battle.levelIndex).uidOf(battle.deck.getLeader()));
}

void NetworkManagerBase::SendWariGariBattleEndRequest(const WarigariBattleInfo& battle, bool won,
                                                      unsigned int gold) {
    // Level and leader are repeated from the start request, so the battle has to hold the same
    // deck until its end. The gold is written after a loss too.
    Send(gameRequest(Request::WariGariBattleEnd)
             .u8(battle.levelIndex)
             .uidOf(battle.deck.getLeader())
             .result(won)
             .u32(gold));
}

// ---- The infinity mode ----

void NetworkManagerBase::SendSubwayStartRequest(int floor, bool next) {
    // Takes over next as it is, so a start with next false also clears an earlier true.
    UserDataManager::Instance()->infinity.started = next;
    Send(gameRequest(Request::SubwayStart).u8(floor).flag(next));
}

void NetworkManagerBase::SendSubwayEndRequest(int floor, bool won, int enemyHpPercent) {
    // Keeps the value within what the later cast to one byte can hold: -5 becomes 0 and 130
    // becomes 100.
    const int percent = std::clamp(enemyHpPercent, 0, 100);
    // A win is stored locally as 100 whatever was measured, while the server gets the measured
    // value. A win at 0 percent thus stores 100 and sends 0.
    UserDataManager::Instance()->infinity.hpShare = won ? 100 : percent;
    Send(gameRequest(Request::SubwayEnd).u8(floor).result(won).u8(percent));
}
