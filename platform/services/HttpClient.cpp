/*
 * Runs each request on a detached thread of its own, which collects the body through curl's write
 * callback and then hands the answer to the game's thread.
 */
#include "platform/services/HttpClient.h"

#include <thread>

#include "platform/GameThread.h"
#include "platform/services/HttpTransfer.h"

namespace platform::HttpClient {

namespace {

// 64 << 20 is 67,108,864 bytes; a body of exactly that size still passes.
constexpr size_t largestBody = 64 << 20;

size_t append(const char* data, size_t /*one*/, size_t length, void* target) {
    auto& body = *static_cast<ByteBuffer*>(target);
    // Taking fewer bytes than offered makes curl abort the transfer, so fetch() returns false.
    if (body.size() + length > largestBody) return 0;
    body.insert(body.end(), data, data + length);
    return length;
}

bool fetch(const std::string& url, ByteBuffer& body) {
    const HttpTransfer transfer = openHttpTransfer(url);
    if (!transfer) return false;

    curl_easy_setopt(transfer.get(), CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(transfer.get(), CURLOPT_WRITEDATA, &body);
    return curl_easy_perform(transfer.get()) == CURLE_OK;
}

}  // namespace

void get(const std::string& url, Answer answer) {
    std::thread([url, answer = std::move(answer)]() mutable {
        ByteBuffer body;
        const bool success = fetch(url, body);
        // A transfer that broke off may have left part of the body.
        if (!success) body.clear();
        GameThread::runNextFrame(
            [answer = std::move(answer), success, body = std::move(body)] { answer(success, body); });
    }).detach();
}

}  // namespace platform::HttpClient
