/*
 * Owns the socket and turns its byte stream into frames and back. ReadHello must succeed before
 * any frame is handled, as it sets both keys; after that each frame taken or queued moves its
 * direction's key one step on. Received bytes gather at the front of a fixed buffer, while frames
 * to send are enciphered when queued and wait in a growing one.
 */
#include "net/transport/BNetObj.h"

#include <arpa/inet.h>
#include <sys/select.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

#include "engine/text/AppText.h"
#include "net/transport/BInPacket.h"
#include "net/transport/BNetUtil.h"
#include "net/transport/BOutPacket.h"
#include "net/transport/CCipher.h"
#include "net/transport/SharedKeys.h"

namespace {

// The complement of the client's marker. The cast is needed because ~ widens its operand to int.
constexpr uint16_t serverFrameMarker = static_cast<uint16_t>(~SharedKeys::clientFrameMarker);

// The hello: how many bytes follow, a word, and the key of each direction. What
// comes after them is skipped.
constexpr int helloLengthBytes = 2;
// Two bytes for the word and four for each of the two keys.
constexpr int shortestHello = 10;
constexpr int longestHello = 128;

// Copying the bytes avoids a misaligned read, since an offset need not suit the type.
template <class T>
T valueAt(const ByteBuffer& bytes, int offset) {
    T value;
    std::memcpy(&value, bytes.data() + offset, sizeof(value));
    return value;
}

// The key of the next frame depends on this key alone, never on the traffic.
uint32_t nextKey(uint32_t key) {
    // Both ends must step once for each frame. One step too many or too few, and the frames that
    // follow can't be read.
    return CCipher::Hash(reinterpret_cast<const uint8_t*>(&key), sizeof(key), nullptr);
}

}  // namespace

// ---- Connecting ----

bool BNetObj::ConnectNonBlock(const std::string& address, uint16_t port) {
    if (!createSocket("ConnectNonBlock")) return false;

    // Set before connecting, so that connect() returns at once. EINPROGRESS is then the normal
    // answer, and the outcome shows later in the pump.
    BNetUtil::SetNonBlock(socket);
    const int error = connectSocket(address, port);
    if (error == 0 || error == EINPROGRESS || error == EAGAIN) return true;
    Disconnect();
    return false;
}

bool BNetObj::ConnectBlock(const std::string& address, uint16_t port, bool setNonBlock) {
    if (!createSocket("ConnectBlock") || connectSocket(address, port) != 0) return false;

    // Only now, so that connect() above could wait for its result.
    if (setNonBlock) BNetUtil::SetNonBlock(socket);
    connected = true;
    return true;
}

bool BNetObj::createSocket(const char* purpose) {
    socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // A larger number would be written past the end of the sets for select().
    if (socket >= 0 && socket < FD_SETSIZE) return true;

    // Closes a socket whose number was too large, and does no harm when there is none.
    Disconnect();
    BNetUtil::Log(app::Format("[BNetObj::%s] Failed to create socket", purpose));
    return false;
}

int BNetObj::connectSocket(const std::string& address, uint16_t port) {
    sockaddr_in peer{};
    peer.sin_family = AF_INET;
    peer.sin_port = htons(port);
    // The empty text that DomainToIP gives for an unknown host ends here as EINVAL.
    if (inet_pton(AF_INET, address.c_str(), &peer.sin_addr) != 1) return EINVAL;
    return connect(socket, reinterpret_cast<const sockaddr*>(&peer), sizeof(peer)) == 0 ? 0 : errno;
}

void BNetObj::Disconnect() {
    if (socket != -1) close(socket);
    // With -1 stored, a second call, such as the destructor's, doesn't close a number that may by
    // then belong to something else.
    socket = -1;
    connected = false;
}

void BNetObj::GracefulShutdown() {
    if (socket == -1 || shutdown(socket, SHUT_WR) == 0) return;

    BNetUtil::Log(app::Format("Failed in graceful-shutdown (Err:%d)", errno));
    Disconnect();
}

// The count is never set back, so errors add up over the whole life of the connection, from
// receiving and sending alike.
void BNetObj::AddErrorCount() {
    if (++errorCount <= maxErrorCount) return;

    BNetUtil::Log(
        app::Format("[BNetObj::AddErrorCount] Error Count is over MAX_ERROR_COUNT(%d).. disconnecting...",
                    maxErrorCount));
    Disconnect();
}

// ---- Receiving ----

bool BNetObj::Recv() {
    // With no room left, recv() would be asked for 0 bytes and return 0, which would look like a
    // closed peer.
    if (const int capacity = static_cast<int>(receiveBuffer.size()); receivePending >= capacity) {
        BNetUtil::Log(
            app::Format("[BNetObj::Recv] => Recv Buffer is full.. : %d / %d", receivePending, capacity));
        return false;
    }

    const ssize_t length =
        recv(socket, receiveBuffer.data() + receivePending, receiveBuffer.size() - receivePending, 0);
    if (length > 0) {
        receivePending += static_cast<int>(length);
        return true;
    }
    // Nothing to read at the moment, or a signal came first: the connection is still good.
    if (length < 0 && (errno == EAGAIN || errno == EINTR)) return true;

    BNetUtil::Log(length == 0 ? "[BNetObj::Recv] recv return zero.. disconnected..."
                              : app::Format("[BNetObj::Recv] recv return %d.. errorcode:%d...",
                                            static_cast<int>(length), errno));
    connected = false;
    return false;
}

BNetObj::Hello BNetObj::ReadHello(uint16_t& word) {
    if (receivePending < helloLengthBytes) return Hello::Awaited;

    const int length = valueAt<uint16_t>(receiveBuffer, 0);
    // Checked before waiting for the rest, so that a wrong length fails at once.
    if (length < shortestHello || length > longestHello) return Hello::Wrong;
    if (receivePending < helloLengthBytes + length) return Hello::Awaited;

    // With a length of 10, the hello takes 12 bytes: the length at 0, the word at 2, the keys at 4
    // and 8.
    word = valueAt<uint16_t>(receiveBuffer, 2);
    sendKey = valueAt<uint32_t>(receiveBuffer, 4);
    receiveKey = valueAt<uint32_t>(receiveBuffer, 8);
    // Bytes after the hello stay and become the start of the first frame.
    removeReceived(helloLengthBytes + length);
    return Hello::Read;
}

bool BNetObj::IsFinishRecv() const {
    // The first test guards the second, which reads all four bytes of the header.
    return receivePending >= BNetUtil::frameHeaderLength &&
           receivePending >= BInPacket::frameLength(receiveBuffer.data());
}

bool BNetObj::CopyRecvPakcet(BInPacket& packet) {
    if (!packet.SetPacket(receiveBuffer.data(), receivePending) ||
        !packet.Decode(serverFrameMarker, receiveKey)) {
        packet.Clear();
        return false;
    }
    // Key and buffer move on only after success, so they stay in step when a frame is refused.
    receiveKey = nextKey(receiveKey);
    removeReceived(BNetUtil::frameHeaderLength + packet.length());
    return true;
}

void BNetObj::removeReceived(int length) {
    const auto start = receiveBuffer.begin();
    // The ranges may overlap. Copying forwards to a lower place is right for that.
    std::copy(start + length, start + receivePending, start);
    receivePending -= length;
}

// ---- Sending ----

bool BNetObj::Send(const BOutPacket& packet) {
    const size_t frameLength = BNetUtil::frameHeaderLength + packet.length();
    // Makes room by writing older frames first. It stops when the socket takes no more.
    while (isSendPending() && sendBuffer.size() + frameLength >= sendLimit && Send()) {
    }

    // The peer hardly reads any more: it may fall behind a few times, not for ever.
    if (sendBuffer.size() + frameLength >= sendLimit) {
        if (errorCount > maxErrorCount) {
            BNetUtil::Log("[BNetObj::Send(BOutPacket] Error Count fail.. so disconnect...");
            Disconnect();
            return false;
        }
        // The frame is let in by raising the limit by its own length, at the price of one error.
        // From a count of 0, four such cases pass and the fifth disconnects, which the check below
        // catches.
        sendLimit += frameLength;
        AddErrorCount();
    }
    if (!connected) return false;

    const size_t start = sendBuffer.size();
    sendBuffer.resize(start + frameLength);
    // Frames must be enciphered in the order they are queued, since each uses the key left by the
    // one before.
    packet.Encode(sendBuffer.data() + start, SharedKeys::clientFrameMarker, sendKey);
    sendKey = nextKey(sendKey);
    return true;
}

bool BNetObj::Send() {
    if (!connected) {
        BNetUtil::Log(app::Format("[BNetObj::Send] Session is not established... Socket:%x", socket));
        return false;
    }
    if (!isSendPending()) return true;

    // Without the flag, a peer that has closed would end the whole process.
    const ssize_t length = send(socket, sendBuffer.data(), sendBuffer.size(), MSG_NOSIGNAL);
    // A full socket ends here too. The bytes stay queued for a later call.
    if (length <= 0) {
        BNetUtil::Log(app::Format("[BNetObj::Send] Failed to send().. return %d", static_cast<int>(length)));
        return false;
    }
    // send() may take only part, even half a frame. The rest moves to the front and goes next.
    sendBuffer.erase(sendBuffer.begin(), sendBuffer.begin() + length);
    return true;
}
