/*
 * Takes each incoming message from its id to the code that handles it. OnRecv reads the id and
 * OnPacket settles the bookkeeping of saved and unanswered requests, then tries the connection's
 * own handler table and after it the table of game replies. A game reply goes through takeReply,
 * which checks the result code, runs the handler and then the continuation left by setPostAction.
 * An id found in neither table is dropped, though the bookkeeping has been done by then.
 */
#include <algorithm>
#include <array>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Shop/IAPManager.h"
#include "net/NetworkManagerBase.h"
#include "net/replies/GameReply.h"

NetworkManagerBase::Handler NetworkManagerBase::handlerOf(int id) {
    struct Entry {
        Message::Id id;
        Handler handler;
    };
    static constexpr auto handlers = std::to_array<Entry>({
        {Message::AliveRequest, &NetworkManagerBase::OnAliveRequst},
        {Message::CheckVersionResult, &NetworkManagerBase::OnCheckVersionResult},
        {Message::CheckRegisterResult, &NetworkManagerBase::OnCheckRegisterResult},
        {Message::RegisterResult, &NetworkManagerBase::OnRegisterResult},
        {Message::LoginResult, &NetworkManagerBase::OnLoginResult},
        {Message::ReLoginRequest, &NetworkManagerBase::OnReLoginRequest},
        {Message::ForceLogOffResult, &NetworkManagerBase::OnForceLogOffResult},
        {Message::MigrateInResult, &NetworkManagerBase::OnMigrateInResult},
        {Message::ReLoginResult, &NetworkManagerBase::OnReLoginResult},
    });
    const auto found = std::ranges::find(handlers, id, &Entry::id);
    return found == handlers.end() ? nullptr : found->handler;
}

void NetworkManagerBase::OnRecv(BInPacket& packet) {
    const int id = packet.Get<uint16_t>();
    OnPacket(id, packet);
}

void NetworkManagerBase::OnPacket(int id, BInPacket& packet) {
    const bool isLogin =
        id == Message::ReLoginResult || id == Message::LoginResult || id == Message::MigrateInResult;
    const int saved = savedPacket.GetType();
    // Login results leave the saved request alone, since it goes out after them. Another message,
    // say an AliveRequest, drops it unless mustArrive holds for it; then only its own reply does.
    if (!isLogin && (!mustArrive(saved) || id == replyTo(saved))) savedPacket.Init(0);
    // Before the handler runs, since that may send the next request.
    if (id == replyTo(unanswered.GetType())) {
        unanswered.Init(0);
        timedOut = false;
        // What the client asks by itself after a loss may just bring on the next one.
        if (!isLogin && !isReloading()) losses = 0;
    }

    if (const Handler handler = handlerOf(id)) return (this->*handler)(packet);
    const GameReply* const reply = findReply(id);
    if (!reply) return;
    IAPManager::Instance()->takeAnsweredGrant(id) ? takeLateGrant(*reply, packet) : takeReply(*reply, packet);
}

void NetworkManagerBase::takeReply(const GameReply& reply, BInPacket& packet) {
    const bool hasCode = reply.frame == GameReply::CODED || reply.frame == GameReply::ENTRY;
    // The code is read from the packet only for frames that carry one, so the handler starts at
    // its own first field. After an error neither handler nor okAction runs.
    if (hasCode && CHECK_ERROR(packet)) {
        DialogueManager* const dialogue = DialogueManager::Instance();
        if (reply.frame == GameReply::ENTRY && dialogue->isDialogueRunning()) dialogue->release();
        return;
    }

    UserDataManager::Instance()->holdFullStamina();
    if (reply.handler) reply.handler(packet);
    // For these two frames okAction and busy stay as the handler left them.
    if (reply.frame == GameReply::NOTICE || reply.frame == GameReply::OWN) return;

    doNextAction();
    if (reply.activity) AdbrixAnalytics::Instance()->retention(reply.activity);
}

void NetworkManagerBase::takeLateGrant(const GameReply& reply, BInPacket& packet) {
    const bool wasBusy = busy;
    // With both actions taken out, takeReply can't run the waiting screen's continuation for a
    // reply that isn't its own.
    auto waitingOk = std::exchange(okAction, nullptr);
    auto waitingError = std::exchange(errorAction, nullptr);
    takeReply(reply, packet);
    setPostAction(std::move(waitingOk), std::move(waitingError));
    // doNextAction has cleared the mark, but the screen's own request may still be out.
    busy = wasBusy;
    if (IAPManager::Instance()->mayCountTwice) nextReload = Reload::Account;
}

void NetworkManagerBase::setPostAction(std::function<void()> ok, std::function<void()> error) {
    okAction = std::move(ok);
    errorAction = std::move(error);
}

void NetworkManagerBase::doNextAction() {
    // A copy, since the action may set the next pair.
    if (const auto action = okAction) action();
    busy = false;
}
