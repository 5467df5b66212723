/*
 * Downloads files on a worker thread and shows progress through atomic counters. download stores
 * the request while no worker runs; run then asks for the length and, unless only sizes are
 * wanted, writes the body to disk and unpacks it if it is an archive. Choosing a mode clears the
 * totals, so that belongs before a series of files, not between two of them.
 */
#include "engine/files/KSDownloadManager.h"

#include <fstream>
#include <string_view>

#include "engine/files/KSFile.h"
#include "platform/services/Files.h"
#include "platform/services/HttpTransfer.h"
#include "platform/services/Log.h"

namespace {

void report(const std::string& file, std::string_view trouble) {
    platform::log(platform::LogPriority::Warn, "KSDownloadManager", file + ": " + std::string(trouble));
}

size_t write_data(const char* bytes, size_t size, size_t count, std::ofstream* file) {
    const size_t length = size * count;
    // Returning fewer bytes than were handed over makes libcurl end the transfer with a write
    // error. The counters below grow only for bytes the stream accepted.
    if (!file->write(bytes, static_cast<std::streamsize>(length))) return 0;

    KSDownloadManager* const manager = KSDownloadManager::Instance();
    manager->fileBytes += static_cast<int>(length);
    manager->totalBytes += static_cast<double>(length);
    return length;
}

CURLcode receive(const std::string& url, const std::string& userPwd, const std::string& path) {
    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    if (!file) return CURLE_WRITE_ERROR;
    const platform::HttpTransfer transfer = platform::openHttpTransfer(url, userPwd);
    if (!transfer) return CURLE_FAILED_INIT;

    curl_easy_setopt(transfer.get(), CURLOPT_WRITEFUNCTION, write_data);
    curl_easy_setopt(transfer.get(), CURLOPT_WRITEDATA, &file);
    const CURLcode outcome = curl_easy_perform(transfer.get());
    // Closing flushes what is still buffered, so a full disk may show only here. That is why the
    // stream is tested afterwards, and a transfer that went well can still end as a write error.
    file.close();
    return outcome == CURLE_OK && !file ? CURLE_WRITE_ERROR : outcome;
}

}  // namespace

KSDownloadManager* KSDownloadManager::Instance() {
    // Never deleted, so it stays valid for a worker that still runs while the program exits.
    static KSDownloadManager* const instance = new KSDownloadManager;
    return instance;
}

void KSDownloadManager::setGetContentsSize() {
    sizeOnly = true;
    resetCounters();
}

void KSDownloadManager::setDownloadContents() {
    sizeOnly = false;
    resetCounters();
}

void KSDownloadManager::resetCounters() {
    fileBytes = 0;
    contentLength = 0;
    totalKilobytes = 0;
    totalBytes = 0;
}

void KSDownloadManager::download(const std::string& url, const std::string& localPath,
                                 const std::string& userPwd, const std::string& name) {
    join();  // the last worker may still be on its way out

    this->url = url;
    this->localPath = localPath;
    this->userPwd = userPwd;
    this->name = name;
    downloadFolder = KSFile::Instance()->getFullPath("");
    contentLength = -1;
    fileBytes = 0;
    failed = false;
    // Both flags are set before the thread starts. Set afterwards, they could overwrite what a
    // quick worker has already cleared, and the caller would wait forever.
    busy = true;
    atWork = true;
    if (start() == 0) return;

    report(name, "no thread for the download");
    failed = true;
    busy = false;
    atWork = false;
}

int KSDownloadManager::run() {
    getContentSize();
    const bool done = sizeOnly || fetchFile();

    // The outcome comes first: the game may start the next file as soon as busy is false.
    failed = !done;
    busy = false;
    atWork = false;
    return done ? 0 : -1;
}

// A file whose size can't be had is fetched all the same.
void KSDownloadManager::getContentSize() {
    curl_off_t length = -1;
    if (const auto transfer = platform::openHttpTransfer(url, userPwd)) {
        // Asks for the headers alone. If the request fails or names no length, length stays or
        // becomes -1.
        curl_easy_setopt(transfer.get(), CURLOPT_NOBODY, 1L);
        if (curl_easy_perform(transfer.get()) == CURLE_OK) {
            curl_easy_getinfo(transfer.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        }
    }
    contentLength = static_cast<double>(length);
    totalKilobytes += contentLength / 1000;
}

bool KSDownloadManager::fetchFile() {
    const CURLcode outcome = receive(url, userPwd, localPath);
    const bool received = outcome == CURLE_OK;
    if (!received) report(name, curl_easy_strerror(outcome));

    // The ending may stand anywhere after the first character, so an address with a query behind
    // ".zip" counts as an archive too.
    const bool isArchive = url.find(".zip", 1) != std::string::npos;
    if (!isArchive) return received;

    const bool unpacked = received && uncompress(localPath, downloadFolder);
    if (received && !unpacked) report(name, "the archive can't be unpacked");
    // The archive goes whether or not it could be unpacked; only its content is of use later.
    platform::Files::removeFile(localPath);
    return unpacked;
}
