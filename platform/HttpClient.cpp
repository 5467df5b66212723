/*
 * Fetches a URL with libcurl on a detached thread, then hands the answer to GameThread, so the
 * callback runs where the waiting tasks are run. The worker holds its own URL and callback, so the
 * caller need not keep either.
 */
#include "platform/HttpClient.h"

#include <curl/curl.h>

#include <memory>
#include <thread>

#include "platform/GameThread.h"

namespace platform::HttpClient {

namespace {

constexpr long patienceSeconds = 30;  // for the connection, and then without data
constexpr size_t largestBody = 64 << 20;

size_t append(const char* data, size_t /*one*/, size_t length, void* target) {
    auto& body = *static_cast<ByteBuffer*>(target);
    // Returning less than was offered makes curl end the transfer as failed. The limit is 64 MiB.
    if (body.size() + length > largestBody) return 0;
    body.insert(body.end(), data, data + length);
    return length;
}

bool fetch(const std::string& url, ByteBuffer& body) {
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> request(curl_easy_init(), curl_easy_cleanup);
    if (!request) return false;

    curl_easy_setopt(request.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(request.get(), CURLOPT_FAILONERROR, 1L);
    // Keeps curl from using signals for its timeouts, which don't suit a program with several
    // threads.
    curl_easy_setopt(request.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(request.get(), CURLOPT_CONNECTTIMEOUT, patienceSeconds);
    // Together with the next line: under one byte a second for 30 seconds ends the transfer, while
    // a steady one may take as long as it needs.
    curl_easy_setopt(request.get(), CURLOPT_LOW_SPEED_TIME, patienceSeconds);
    curl_easy_setopt(request.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &body);
    return curl_easy_perform(request.get()) == CURLE_OK;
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
