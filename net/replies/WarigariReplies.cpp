/*
 * Copies the Warigari stage, the count left, the timer and the gold from three server replies into
 * the account. The reply to entering is a stage followed by the same fields as the reply to a
 * battle start, so its handler reads the stage and passes the half-read packet on.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "net/replies/GameReply.h"
#include "net/transport/BInPacket.h"

namespace {

void OnWariGariBattleStartResult(BInPacket& packet) {
    account().set(ACCOUNT_WARIGARI_LEFT, packet.Get<uint8_t>());
    account().timers[TIMER_WARIGARI] = app::ULL2FT(packet.Get<uint64_t>());
}

void OnEnterWariGariResult(BInPacket& packet) {
    account().set(ACCOUNT_WARIGARI_STAGE, packet.Get<uint8_t>());
    OnWariGariBattleStartResult(packet);  // the entries follow as there
}

void OnWariGariBattleEndResult(BInPacket& packet) {
    // The byte has no use here, but without this read the gold would start one byte too early.
    packet.Get<uint8_t>();
    account().set(ACCOUNT_GOLD, packet.Get<int>());
    account().set(ACCOUNT_WARIGARI_STAGE, packet.Get<uint8_t>());
}

}  // namespace

GameReplies warigariReplies() {
    static constexpr GameReply replies[] = {
        {Message::EnterWariGariResult, GameReply::ENTRY, OnEnterWariGariResult},
        {Message::WariGariBattleStartResult, GameReply::CODED, OnWariGariBattleStartResult},
        {Message::WariGariBattleEndResult, GameReply::CODED, OnWariGariBattleEndResult},
    };
    return replies;
}
