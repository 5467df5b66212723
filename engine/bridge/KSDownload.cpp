/*
 * Starts downloads on the Java side and brings its reports back to the callbacks of the right one.
 * Each download gets the next number as its id, and each kind of report has a map from id to
 * callback.
 */
#include <map>
#include <utility>

#include "engine/bridge/KS.h"
#include "platform/services/Java.h"

namespace KS {
namespace {

template <typename... Report>
using Callbacks = std::map<int, std::function<void(Report...)>>;

// By download id.
Callbacks<> onSuccessCallbacks;
Callbacks<int> onErrorCallbacks;
Callbacks<float> onProgressCallbacks;
Callbacks<int> onSizeReceivedCallbacks;
int nextDownloadID = 0;

template <typename... Report>
void keep(Callbacks<Report...>& callbacks, std::function<void(Report...)> callback) {
    // An empty callback is not stored, since calling an empty std::function throws; its reports
    // then find no entry and are dropped.
    if (callback) callbacks.insert_or_assign(nextDownloadID, std::move(callback));
}

template <typename... Report>
void run(const Callbacks<Report...>& callbacks, int id, Report... report) {
    // A callback may start another download: inserting into a std::map leaves this iterator valid.
    const auto found = callbacks.find(id);
    if (found != callbacks.end()) found->second(report...);
}

}  // namespace

void downloadFile(const std::string& url, const std::string& path, std::function<void()> onSuccess,
                  std::function<void(int)> onError, std::function<void(float)> onProgress,
                  std::function<void(int)> onSizeReceived) {
    constexpr platform::JavaClass network("com/Veltra/lib/NetworkUtility");
    // Java may report from another thread at once, yet the callbacks can be stored afterwards,
    // because JavaEntries holds each report back until a later frame.
    network.call("downloadFile", nextDownloadID, url, path);

    keep(onSuccessCallbacks, std::move(onSuccess));
    keep(onErrorCallbacks, std::move(onError));
    keep(onProgressCallbacks, std::move(onProgress));
    keep(onSizeReceivedCallbacks, std::move(onSizeReceived));
    // Counted up last, because keep files the callbacks under the current number.
    ++nextDownloadID;
}

void notifySuccess(int id) { run(onSuccessCallbacks, id); }
void notifyError(int id, int code) { run(onErrorCallbacks, id, code); }
void notifyProgressUpdate(int id, float progress) { run(onProgressCallbacks, id, progress); }
void notifyLengthResolved(int id, int length) { run(onSizeReceivedCallbacks, id, length); }

}  // namespace KS
