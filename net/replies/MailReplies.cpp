/*
 * Keeps the account's mails in step with the server: the whole list, single arrivals, and the
 * rewards taken from them. Taking all rewards at once names the mails that are done, which are
 * removed here before the reward blocks are read.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "net/replies/GameReply.h"
#include "net/replies/RewardBlocks.h"
#include "net/transport/BInPacket.h"

namespace {

void OnMailRefreshResult(BInPacket& packet) { UserDataManager::Instance()->setMails(packet); }

void OnMailArriveNotify(BInPacket& packet) { UserDataManager::Instance()->addMail(packet); }

void OnMailRecvRewardAllResult(BInPacket& packet) {
    auto& mails = UserDataManager::Instance()->mails;
    constexpr int idBytes = 8;
    // An id takes 8 bytes, so the loop stops when fewer are left, even if the count promised more.
    // An id that the account doesn't have removes nothing.
    for (int left = packet.Get<uint16_t>(); left > 0 && packet.remaining() >= idBytes; --left) {
        const auto id = packet.Get<uint64_t>();
        std::erase_if(mails, [id](const auto& mail) { return mail->id == id; });
    }
    RewardBlocks::takeAll(packet);
}

}  // namespace

GameReplies mailReplies() {
    static constexpr GameReply replies[] = {
        // The mail's own screen removes it.
        {Message::MailRecvRewardResult, GameReply::CODED, RewardBlocks::takeAll},
        {Message::MailRecvRewardAllResult, GameReply::CODED, OnMailRecvRewardAllResult},
        {Message::MailArriveNotify, GameReply::NOTICE, OnMailArriveNotify},
        {Message::MailRefreshResult, GameReply::CODED, OnMailRefreshResult},
    };
    return replies;
}
