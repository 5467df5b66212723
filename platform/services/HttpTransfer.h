#pragma once

#include <curl/curl.h>

#include <memory>
#include <string>

namespace platform {

using HttpTransfer = std::unique_ptr<CURL, decltype(&curl_easy_cleanup)>;

// A transfer under the rules that hold for all of them, on any thread: http and https
// only, a status of 400 or more is an error, and so are 30 seconds without a connection
// or without data. The credential, "user:password", goes to the host of the address
// and not to others that it redirects to. Null when the system has no room for one.
HttpTransfer openHttpTransfer(const std::string& url, const std::string& credential = {});

}  // namespace platform
