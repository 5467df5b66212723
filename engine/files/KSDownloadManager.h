#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "engine/files/KSThread.h"

// One patch file, as the login server names it.
struct KSDownloadFile {
    int version = 0;
    int size = 0;
    std::string name;
    std::string path;  // below the download address
};

// Fetches patch files, one at a time, on a thread of its own, and unpacks archives
// into the download folder. The caller asks for the next file when busy is 0.
class KSDownloadManager : public KSThread {
public:
    static KSDownloadManager* Instance();

    // What the next calls of download do: ask for sizes only, or fetch the files.
    void setGetContentsSize();
    void setDownloadContents();

    void download(const std::string& url, const std::string& localPath, const std::string& userPwd,
                  const std::string& name);

    // Between download and the end of its work. Unlike busy it is false before the first file.
    bool isAtWork() const { return atWork; }

    // False for a damaged archive, and for one that would write outside of the folder.
    static bool uncompress(const std::string& zipPath, const std::string& folder);

    std::vector<KSDownloadFile> files;  // of the current data version

    std::atomic<bool> busy = true;  // until the first file is done
    std::atomic<bool> failed = false;
    std::atomic<int> fileBytes = 0;          // written for the current file
    std::atomic<double> contentLength = -1;  // of the last file asked for, -1 while unknown
    std::atomic<double> totalKilobytes = 0;  // of all files asked for
    std::atomic<double> totalBytes = 0;      // written for all files of this run

protected:
    int run() override;

private:
    KSDownloadManager() = default;
    void resetCounters();
    void getContentSize();
    bool fetchFile();

    std::atomic<bool> atWork = false;

    // Read by the worker, and so changed only while there is none.
    bool sizeOnly = false;
    std::string url;
    std::string localPath;
    std::string userPwd;  // "user:password"
    std::string name;
    std::string downloadFolder;
};
