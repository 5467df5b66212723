/*
 * Drives one connection through connecting, awaiting the hello and exchanging messages. The flags
 * connecting and authenticating tell which stage NetProcess runs, and one pump may pass from one
 * stage into the next. After a loss, CleanUp runs before the event, so that its handler finds no
 * connection and can call Connect.
 */
#include "net/transport/BNetClient.h"

#include <poll.h>

#include <cerrno>

#include "engine/text/AppText.h"
#include "net/transport/BNetObj.h"
#include "net/transport/BNetUtil.h"

BNetClient::BNetClient() { ClearSet(); }

BNetClient::~BNetClient() = default;

// ---- Connection ----

bool BNetClient::StartUp(unsigned int seconds, unsigned int microseconds) {
    CleanUp();
    selectTimeout = {static_cast<time_t>(seconds), static_cast<suseconds_t>(microseconds)};
    return true;
}

bool BNetClient::Connect(const std::string& host, uint16_t port, bool resolve, bool nonBlocking) {
    if (connection) {
        BNetUtil::Log(
            app::Format("[BNetClient::Connect] NetObject is already created.. :%x", connection->socket));
        return false;
    }

    connection = std::make_unique<BNetObj>();
    const std::string address = resolve ? BNetUtil::DomainToIP(host) : host;
    if (nonBlocking) {
        // On failure the object stays, without a socket. The next pump finds nothing to watch and
        // calls OnDisconnected.
        connecting = connection->ConnectNonBlock(address, port);
        if (!connecting) BNetUtil::Log("[BNetClient::Connect] ConnectNonBlock return false..");
        return connecting;
    }

    if (!connection->ConnectBlock(address, port, true)) {
        // Connect refuses while an object exists, so it must be gone before the handler can try
        // again.
        CleanUp();
        OnConnectFailed();
        return false;
    }
    authenticating = true;
    OnConnected();
    return true;
}

bool BNetClient::IsConnected() const { return connection && connection->connected; }

void BNetClient::ShutDown() { CleanUp(); }

void BNetClient::Disconnect() {
    if (connection) connection->Disconnect();
}

void BNetClient::GracefulShutDown() {
    if (connection) connection->GracefulShutdown();
}

void BNetClient::CleanUp() {
    connection.reset();
    received.Clear();
    connecting = false;
    authenticating = false;
    ClearSet();
}

bool BNetClient::Send(const BOutPacket& packet) {
    // Before the hello there is no key to encipher it with.
    if (!IsConnected() || authenticating || !connection->Send(packet)) return false;

    busy = true;
    return true;
}

bool BNetClient::isReplyDue() const {
    if (!connection || connection->socket == -1 || connection->IsFinishRecv()) return false;
    if (!isAnyReplyOut() && !connecting && !authenticating) return false;

    pollfd watched{connection->socket, POLLIN, 0};
    // An idle socket can nearly always be written, so POLLOUT would end the poll at once. It is
    // watched only while there is a connection to complete or something to write.
    if (connecting || connection->isSendPending()) watched.events |= POLLOUT;
    // A timeout of 0 returns immediately. A result of 0 means that nothing has happened; an error
    // also counts as not due.
    return poll(&watched, 1, 0) == 0;
}

// ---- Pump ----

bool BNetClient::NetProcess() {
    if (!connection) return false;
    if (!RegSelectObject()) {
        CleanUp();
        OnDisconnected();
        return false;
    }

    timeval timeout = selectTimeout;  // select() counts it down
    if (select(connection->socket + 1, &readSet, &writeSet, &errorSet, &timeout) == -1) {
        // A signal broke the call off. The connection is unharmed and the next pump tries again.
        if (errno == EINTR) return true;
        BNetUtil::Log(app::Format("[BNetClient::NetProcess] select return error:%d", errno));
        return false;
    }

    if (connecting) {
        if (!ProcessConnect()) {
            CleanUp();
            OnConnectFailed();
            return false;
        }
        // ProcessConnect also succeeds while the connection is still under way. If OnConnected has
        // dropped the connection, authenticating is false too, and returning here keeps the next
        // stage from using a null pointer.
        if (!authenticating) return true;
    }
    if (authenticating) {
        if (ProcessConnectAuthenticate()) return true;
        CleanUp();
        OnConnectAuthenticate(false, 0, false);
        return false;
    }
    if (ProcessIO()) return true;
    CleanUp();
    OnDisconnected();
    return false;
}

void BNetClient::ClearSet() {
    FD_ZERO(&readSet);
    FD_ZERO(&writeSet);
    FD_ZERO(&errorSet);
}

bool BNetClient::RegSelectObject() {
    ClearSet();
    if (connection->socket == -1) {
        BNetUtil::Log(
            app::Format("[BNetClient::RegSelectObject] Fatal error.. IsRequestConnection:%d IsConnected:%d",
                        connecting, connection->connected));
        return false;
    }
    // select() overwrites the sets with its results, so they are filled anew for each pump.
    FD_SET(connection->socket, &readSet);
    FD_SET(connection->socket, &writeSet);
    FD_SET(connection->socket, &errorSet);
    return true;
}

bool BNetClient::ProcessConnect() {
    if (FD_ISSET(connection->socket, &errorSet)) return false;
    if (!FD_ISSET(connection->socket, &writeSet)) return true;
    // A socket becomes writable on failure as well as on success. Reading tells them apart: a
    // refused one gives an error, a good one gives bytes or nothing yet.
    if (!connection->Recv()) return false;  // it was refused

    connection->connected = true;
    connecting = false;
    authenticating = true;
    OnConnected();
    return true;
}

bool BNetClient::ProcessConnectAuthenticate() {
    if (!connection->connected || FD_ISSET(connection->socket, &errorSet)) return false;

    // The hello may have come together with the connection.
    uint16_t word = 0;
    BNetObj::Hello hello = connection->ReadHello(word);
    if (hello == BNetObj::Hello::Awaited && FD_ISSET(connection->socket, &readSet)) {
        if (!connection->Recv()) return false;
        hello = connection->ReadHello(word);
    }
    // Awaited keeps the connection for another pump; Wrong ends it.
    if (hello != BNetObj::Hello::Read) return hello == BNetObj::Hello::Awaited;

    // Cleared before the event, so that its handler can already send.
    authenticating = false;
    // The top bit is the flag and the other 15 are the word: 0x8005 gives 5 and true.
    OnConnectAuthenticate(true, word & 0x7FFF, word >> 15);
    return true;
}

bool BNetClient::ProcessIO() {
    if (FD_ISSET(connection->socket, &errorSet)) return false;

    // What is here already comes first: it would be lost with the connection, and
    // the buffer would fill up.
    if (!connection->IsFinishRecv() && FD_ISSET(connection->socket, &readSet) && !connection->Recv()) {
        return false;
    }

    for (int i = 0; i < framesPerPump && connection->IsFinishRecv(); ++i) {
        if (connection->CopyRecvPakcet(received)) {
            OnRecv(received);
            // The handler has dropped the connection; a new one starts with the next pump.
            if (!IsConnected()) return true;
        } else {
            // The frame stays and fails again, until the errors close the connection.
            connection->AddErrorCount();
            // Each turn of the loop meets the same bad frame, so a count that starts at 0 passes
            // the limit of 4 on the fifth failure, within one pump.
            if (!connection->connected) return false;
        }
    }

    // Writing comes last, so requests queued by the handlers above can leave in this same pump.
    if (FD_ISSET(connection->socket, &writeSet)) connection->Send();
    return true;
}
