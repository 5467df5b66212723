/*
 * Makes sure that the design tables and resource files are whole and current before anybody signs
 * in. A damaged table starts a repair that fetches just the archive, while an intact set leads to
 * the version check, which asks the player before it downloads. In both cases startNextFile hands
 * one file at a time to the download manager, and endFile moves on or tries again once the worker
 * is idle. endDownload reloads the tables, closes the connection and returns to the title.
 * dataRepair tells the two kinds of download apart all the way through.
 */
#include <algorithm>
#include <array>
#include <numeric>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/bridge/KSUI.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSDownloadManager.h"
#include "engine/files/KSExcel.h"
#include "engine/files/KSFile.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/services/Settings.h"

namespace {

// What has to be whole before anybody plays.
constexpr std::array guardedTables = {
    "hero",
    "hero_enchant",
    "hero_evolution",
    "hero_combo",
    "zombie",
    "active_skill",
    "passive_skill",
    "unit",
    "unit_enchant",
    "unit_evolution",
    "upgrade_base",
    "hero_gear",
    "equip_enchant",
    "equip_evolution",
    "armor_car",
    "extra_item",
    "money",
    "etc_skill",
    "account_level",
    "base_unit",
    "gold_storage",
    "content_open",
    "main_quest",
    "event_quest",
    "camp_mission",
    "daily_quest",
    "rescue_mission",
    "guard_mission",
    "chase_mission",
    "escape_mission",
    "camp_battle",
    "support_shop_point",
    "cell_shop_point",
    "first_paid",
    "chain_paid",
    "gear_set",
    "subway",
    "guild_boss",
    "chapter0_elite",
    "chapter0",
    "chapter1_elite",
    "chapter1",
    "chapter2_elite",
    "chapter2",
    "chapter3_elite",
    "chapter3",
    "chapter4_elite",
    "chapter4",
    "chapter5_elite",
    "chapter5",
    "chapter6_elite",
    "chapter6",
    "chapter7_elite",
    "chapter7",
    "chapter8_elite",
    "chapter8",
};

constexpr std::string_view tableArchive = "data.zip";

constexpr int mostFailures = 3;  // of one file, before the player hears of it

enum QuestionStep { QUESTION_DUE = 0, QUESTION_ASKED = 1 };

// DOWNLOAD_RUNNING means that a file has been handed over and its result not yet looked at. With
// the worker idle, it is the sign for endFile.
enum DownloadStep { DOWNLOAD_NEXT = 0, DOWNLOAD_FAILED = 1, DOWNLOAD_RUNNING = 99 };

// The "title" animation. The text of a bar stands in the frame after it, over its own shadow.
constexpr int rowProgress = 16;
// Each value is also the frame of the bar in its row, so the texts stand in frames 1 and 3.
enum ProgressBar { BAR_FILE = 0, BAR_ALL = 2 };
enum ProgressArt { OBJECT_BACK = 0, OBJECT_FILL = 1 };

// A file that is out of date here.
bool isNewer(const KSDownloadFile& file) {
    if (file.name.empty() || file.name == "." || file.name == "..") return false;
    // No file is newer than the data as a whole, or it would be fetched again after each download.
    const int version = std::min(file.version, NetworkManager::Instance()->dataVersion);
    // With a file at 20, the data at 15 and 12 here, 15 > 12 makes the file due. Once 15 is stored
    // here, it no longer is.
    return version > UserDataManager::Instance()->resourceVersion;
}

void drawProgress(KSAnimationInfo* ani, ProgressBar bar, double done, const std::string& text) {
    KSGraphics* const graphics = KSGraphics::Instance();
    graphics->drawAniOneObjCenter(ani, rowProgress, bar, OBJECT_BACK, nullptr);
    // The clip cuts the fill to the share that is done. It has to go again before the text is
    // drawn, or the text would be cut as well.
    graphics->setGaugeClip(ani, rowProgress, bar, graphics->screenCentre, static_cast<float>(done));
    graphics->drawAniOneObjCenter(ani, rowProgress, bar, OBJECT_FILL, nullptr);
    graphics->reSetClip();
    for (const int object : {0, 1}) graphics->setObjStr(ani, rowProgress, bar + 1, object, text);
    graphics->drawAniOneFrameCenter(ani, rowProgress, bar + 1, nullptr);
}

// The cast drops the fraction: 0.999 gives 99%, so 100% shows only when all of it is there.
std::string percentText(double done) { return std::to_string(static_cast<int>(done * 100)) + "%"; }

}  // namespace

// ---- Check ----

void LobbyTitle::drawCheckData() {
    drawTitleSpine();
    const std::string name = std::string(guardedTables[checkedTables]) + ".dat";
    const auto file = KSFile::Instance()->loadFileFromRes(name, "res/Data/");
    // A table that can't be loaded counts as damaged too, and the first bad one ends the check,
    // since the archive replaces them together.
    if (!file || !KSFile::isIntact(*file)) return doButtonDownloadDataFile();

    // One table is read per call, so that the bar can move between frames. Counting before drawing
    // makes it run from 1 / 56 to a full 56 / 56.
    ++checkedTables;
    const int count = std::ssize(guardedTables);
    drawProgress(mainAni, BAR_FILE, static_cast<double>(checkedTables) / count,
                 "Check File " + std::to_string(checkedTables) + " / " + std::to_string(count));
    if (checkedTables < count) return;

    // The whole set has passed, so a repair, if there was one, has worked. Clearing the flag
    // allows another one should a later check fail.
    checkedTables = 0;
    dataRepair = false;
    subState = TITLE_CHECK_VERSION;
}

// endDownload leaves dataRepair set after a repair, so finding it set here means that the check
// has failed again with the fresh archive. Without this test, a table that stays damaged would be
// downloaded over and over.
void LobbyTitle::doButtonDownloadDataFile() {
    checkedTables = 0;
    KSDownloadManager* const downloads = KSDownloadManager::Instance();
    const auto archive = std::ranges::find(downloads->files, tableArchive, &KSDownloadFile::name);
    // The archive has come already and hasn't helped, as with a damaged table in the app package.
    if (dataRepair || archive == downloads->files.end()) {
        dataRepair = false;
        // Leaves the checking step, or the next frame would run into the same table and report it
        // again.
        subState = TITLE_WAIT_VERSION;
        return NetworkManager::Instance()->showErrorMessage(NetworkManager::disconnected, "");
    }

    dataRepair = true;
    downloads->setDownloadContents();
    // Only the archive is fetched now, so the bar for the whole download is measured against its
    // size alone.
    downloadSize = archive->size;
    DesignTables::freeExcelData();
    doButtonGoDownload();
}

void LobbyTitle::drawCheckResFile() {
    drawTitleSpine();
    if (std::ranges::any_of(KSDownloadManager::Instance()->files, isNewer))
        return setState(TITLE_DOWNLOAD_QUESTION);

    // The sign-in step begins under the notice. drawDeviceLogin starts no sign-in of its own while
    // the popup is visible.
    showSignIn();
    std::string& notice = UserDataManager::Instance()->notice;
    if (notice.empty()) return;
    PopupManager::Instance()->setPopup(PopupKind::WideButton, PopupButtons::One, notice);
    // Emptied, so that the notice isn't shown again when the check is run once more.
    notice.clear();
}

// ---- Question ----

void LobbyTitle::drawDownloadPopup() {
    drawTitleSpine();
    PopupManager* const popup = PopupManager::Instance();
    if (subState == QUESTION_ASKED) {
        // Another popup has taken its place.
        if (!popup->isVisible()) subState = QUESTION_DUE;
        return;
    }

    KSDownloadManager* const downloads = KSDownloadManager::Instance();
    const auto first = std::ranges::find_if(downloads->files, isNewer);
    // The list may have changed since the version check. With nothing left to fetch, the title
    // simply goes on.
    if (first == downloads->files.end()) return setState(TITLE_ROAD);

    downloads->setDownloadContents();
    downloadSize = std::accumulate(first, downloads->files.end(), 0.0,
                                   [](double sum, const KSDownloadFile& file) { return sum + file.size; });
    const KSExcel texts("string_title_" + graphics->language());
    // The text takes megabytes of a million bytes: 25,500,000 bytes go in as 25.5.
    popup->setPopup(PopupKind::Message, PopupButtons::Two,
                    formatText(texts.getString(0), {downloadSize / 1'000'000}));
    popup->setButtonAction0(onTitle(&LobbyTitle::doButtonGoDownload));
    popup->setButtonAction1(onTitle(&LobbyTitle::doButtonCacelDownload));
    subState = QUESTION_ASKED;
}

// Both the player's consent and a repair come through here. The search begins at the front of the
// list, whatever an earlier download has reached.
void LobbyTitle::doButtonGoDownload() {
    setState(TITLE_DOWNLOAD);
    downloadFile = 0;
    downloadFailures = 0;
}

void LobbyTitle::doButtonCacelDownload() { platform::Director::Instance().end(); }

// ---- Download ----

void LobbyTitle::drawStateDownloadFiles() {
    drawTitleSpine();
    LobbyManager::Instance()->drawLoading();
    drawDownloadProgress();
    // The worker may also be one that an earlier title has started.
    if (KSDownloadManager::Instance()->isAtWork()) return;

    switch (subState) {
        case DOWNLOAD_RUNNING: return endFile();
        case DOWNLOAD_FAILED:
            // The message about the network holds the download up until it is closed. Since
            // downloadFile hasn't moved, the same file is then tried again.
            if (!PopupManager::Instance()->isVisible()) subState = DOWNLOAD_NEXT;
            return;
        default: return startNextFile();
    }
}

void LobbyTitle::drawDownloadProgress() {
    const KSDownloadManager& downloads = *KSDownloadManager::Instance();
    // Behind the last file the index equals the size of the list, and the bar goes without a name.
    const bool isListed = downloadFile < downloads.files.size();
    std::string text = isListed ? downloads.files[downloadFile].name : "";
    double done = 0;
    // The length can still be 0 while nothing has come from the server, and the test keeps it from
    // being a divisor. With 300 of 1200 bytes the bar stands at 0.25 and reads 25%.
    if (subState == DOWNLOAD_RUNNING && downloads.contentLength > 0) {
        done = std::min(1.0, downloads.fileBytes / downloads.contentLength);
        text += " " + percentText(done);
    }
    drawProgress(mainAni, BAR_FILE, done, text);

    const double allDone = downloadSize > 0 ? std::min(1.0, downloads.totalBytes / downloadSize) : 0;
    drawProgress(mainAni, BAR_ALL, allDone, percentText(allDone));
}

void LobbyTitle::startNextFile() {
    KSDownloadManager* const downloads = KSDownloadManager::Instance();
    // A repair goes by the name and not by the version, because the damaged archive may well be up
    // to date by its number.
    const auto isDue = [this](const KSDownloadFile& file) {
        return dataRepair ? file.name == tableArchive : isNewer(file);
    };
    const auto& files = downloads->files;
    while (downloadFile < files.size() && !isDue(files[downloadFile])) ++downloadFile;
    // A repair ends here as well: after the archive no other name matches, and the search runs off
    // the end.
    if (downloadFile >= files.size()) return endDownload();

    const KSDownloadFile& file = files[downloadFile];
    // Each file lies in a folder of its own version, so version 7 of the archive ends in
    // /live1/7/data.zip.
    const std::string address = UserDataManager::Instance()->downloadAddress + "/live1/" +
                                std::to_string(file.version) + "/" + file.name;
    const std::string login = platform::Settings::Instance().getString("DOWNLOAD_LOGIN", "kilt:kilt4152");
    downloads->download(address, KSFile::Instance()->getFullPath(file.name), login, file.name);
    subState = DOWNLOAD_RUNNING;
}

void LobbyTitle::endFile() {
    subState = DOWNLOAD_NEXT;
    if (!KSDownloadManager::Instance()->failed) {
        ++downloadFile;
        // The count is for failures in a row on one file. The first two go straight back to
        // DOWNLOAD_NEXT and try the file again, and the third brings the message and starts a new
        // count.
        downloadFailures = 0;
    } else if (++downloadFailures == mostFailures) {
        downloadFailures = 0;
        subState = DOWNLOAD_FAILED;
        showNoNetwork(nullptr);
    }
}

// The title then starts over and checks everything again.
void LobbyTitle::endDownload() {
    // A repair has brought the archive alone. Saving the version then would mark other files as
    // current that may still be due.
    if (!dataRepair) {
        KSUI::Instance()->releaseLoadingPopup();
        GameManager::Instance()->loadCommonArt();
        PopupManager::Instance()->loadArt();
        UserDataManager::Instance()->saveRVersion();
        KSDownloadManager::Instance()->files.clear();
        AdbrixAnalytics::Instance()->firstTimeExperience("DOWNLOAD_COMPLET");
    }
    DesignTables::loadExcelData();
    graphics->loadStrData();
    // With the connection closed, the title has to connect again, and doNetConnet starts the table
    // check from the beginning.
    NetworkManager::Instance()->ShutDown();
    setState(TITLE_ROAD);
}
