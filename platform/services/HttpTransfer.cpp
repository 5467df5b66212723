#include "platform/services/HttpTransfer.h"

#include <csignal>

namespace platform {
namespace {

constexpr long patienceSeconds = 30;
constexpr long mostRedirects = 10;

bool prepareLibrary() {
    // Writing to an encrypted connection that its server has closed would end the program.
    std::signal(SIGPIPE, SIG_IGN);
    return curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
}

}  // namespace

HttpTransfer openHttpTransfer(const std::string& url, const std::string& credential) {
    static const bool prepared = prepareLibrary();
    HttpTransfer transfer(prepared ? curl_easy_init() : nullptr, curl_easy_cleanup);
    if (!transfer) return transfer;

    curl_easy_setopt(transfer.get(), CURLOPT_URL, url.c_str());
    // A proxy has no way to a server on this machine.
    if (url.starts_with("http://127.0.0.1:")) curl_easy_setopt(transfer.get(), CURLOPT_PROXY, "");
    curl_easy_setopt(transfer.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(transfer.get(), CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(transfer.get(), CURLOPT_MAXREDIRS, mostRedirects);
    curl_easy_setopt(transfer.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(transfer.get(), CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(transfer.get(), CURLOPT_CONNECTTIMEOUT, patienceSeconds);
    curl_easy_setopt(transfer.get(), CURLOPT_LOW_SPEED_TIME, patienceSeconds);
    curl_easy_setopt(transfer.get(), CURLOPT_LOW_SPEED_LIMIT, 1L);
    if (!credential.empty()) curl_easy_setopt(transfer.get(), CURLOPT_USERPWD, credential.c_str());
    return transfer;
}

}  // namespace platform
