#pragma once

#include <array>
#include <functional>
#include <string>

#include "Classes/Game/Lobby/LobbyState.h"
#include "Classes/Game/Lobby/TermsPage.h"
#include "engine/ui/KSUICanvas.h"
#include "platform/widgets/EditBox.h"
#include "platform/widgets/VideoPlayer.h"

namespace platform {
class Skeleton;
}

enum TitleState {
    TITLE_VIDEO = 0,
    TITLE_LOGO = 1,  // the maker's
    TITLE_AGREEMENT = 2,
    TITLE_ROAD = 4,  // on the title itself, by TitleStep
    TITLE_DOWNLOAD = 5,
    TITLE_DOWNLOAD_QUESTION = 6,
};

// In their order.
enum TitleStep {
    TITLE_ENTER = 0,
    TITLE_PAUSE = 9999,  // for a frame
    TITLE_LOAD = 1,
    TITLE_CONNECT = 2,
    TITLE_WAIT_VERSION = 88888,
    TITLE_CHECK_DATA = 99999,
    TITLE_CHECK_VERSION = 55555,
    TITLE_SIGN_IN = 33333,
    TITLE_PASSWORD = 3,
    TITLE_CHECK_REGISTER = 66666,
    TITLE_NICKNAME = 77777,
    TITLE_LOGIN = 4,
    TITLE_EVENTS = 5,
    TITLE_BILLING = 6,
    TITLE_HYPER_QUESTS = 7,
    TITLE_LOGGED_IN = 8,
    TITLE_OPENING_STORY = 1111112,
};

// Everything from the first frame to the lobby: film, logo, agreement, and then on the title
// itself the connection, the check and download of the data, sign-in, registration and login.
// Its state is a TitleState, its sub-state a TitleStep. Replies, sign-ins and lost connections
// write these between two frames, so each frame goes by what it finds there.
class LobbyTitle : public KSUICanvas, public platform::EditBoxDelegate {
public:
    static constexpr eLobbyState lobbyState = LOBBY_TITLE;

    LobbyTitle();
    ~LobbyTitle() override;

    void init() override;
    void release() override;
    void setState(int newState) override;
    void paint() override;

    // ---- Sign-in and registration ----
    void doButtonDeviceLogin(int kind);  // a LOGIN_TYPE
    void doNetCheckRegister(const std::string& id, const std::string& password);
    void doShowNickName();  // a new account needs one
    void removeTextBox();
    void editBoxReturn(platform::EditBox& box) override;
    bool loginReady = false;  // a touch goes on with the account that is signed in

    // ---- Login ----
    void doNetLogin();
    void startOver();      // after a lost connection; a download goes on without one
    void doButtonError();  // after a refused request

private:
    // The step of the title that is there by then: when a reply comes, this one may be gone.
    static std::function<void()> onTitle(void (LobbyTitle::*step)());

    // ---- Film and logo ----
    void startVideo();
    void drawVideo();
    void videoEventCallback(platform::VideoPlayer::Event event);
    void removeVideo();
    void drawLogo();

    platform::VideoPlayer* video = nullptr;  // the layer owns it
    bool videoRestarted = false;
    bool videoCompleted = false;

    // ---- Agreement ----
    void openAgreement();
    void drawAgreement();
    void drawAgreementButtons();
    void doButtoneAgreeCheck(int check);
    void doButtonAgreeConfirm();

    KSUICanvas agreementPopup;  // the nickname's as well
    TermsPage terms;
    std::array<bool, 4> agreed{};

    // ---- The title itself ----
    void enterRoad();
    void drawRoad();
    void loadTitle();
    bool isWaiting() const;
    void procSilence();
    void loadTitleSpine();
    void releaseTitleSpine();
    void drawTitleSpine();
    void freeArt();

    KSAnimationInfo* loginAni = nullptr;       // mainAni is the set "title"
    platform::Skeleton* titleSpine = nullptr;  // the layer owns these
    platform::Skeleton* logoSpine = nullptr;
    platform::Skeleton* storySpine = nullptr;
    struct Wait {
        int step = TITLE_ENTER;
        int server = 0;  // an eServerKind, from its hello on
        bool isConnected = false;
        bool operator==(const Wait&) const = default;
    };
    Wait lastWait;
    float silence = 0;  // seconds without an answer in it

    // ---- Check and download of the data ----
    void drawCheckData();
    void drawCheckResFile();
    void doButtonDownloadDataFile();
    void drawDownloadPopup();
    void doButtonGoDownload();
    void doButtonCacelDownload();
    void drawStateDownloadFiles();
    void drawDownloadProgress();
    void startNextFile();
    void endFile();
    void endDownload();

    int checkedTables = 0;     // since the connection was made
    bool dataRepair = false;   // a table is damaged, so only their archive is fetched
    size_t downloadFile = 0;   // the one being fetched, by its place in the server's list
    int downloadFailures = 0;  // of this file, one after the other
    double downloadSize = 0;   // bytes of all files to fetch

    // ---- Sign-in and registration ----
    void showSignIn();  // once the data is complete
    void drawDeviceLogin();
    void drawStartPrompt();
    void drawSignInButtons();
    bool isSigningIn() const;
    void giveUpSignIn();
    void addTextBox();
    void drawLogin();
    void doButtonNext();
    void drawNickName();
    void doNetRegister();
    void doNetRegisterOk();

    bool signInTried = false;
    bool passwordRefused = false;
    float promptAlpha = 1;
    bool promptFadesOut = false;

    // ---- Connection and login, then what the lobby needs before it opens ----
    void doNetConnet();
    static void showNoNetwork(std::function<void()> next);
    void donNetConnectOk();
    void doNetLoginOK();
    void sendNightConsent();
    void doNetEventDataRecvOk();
    void doNetBillingDataRecvOk();
    void doNetHyperQuestDataRecvOk();
    void enterGame();
    void startOpeningStory();
    void drawOpeningStory();
    void doButtonSkipIntro();

    bool isNewAccount = false;  // registered in this run: it begins with the story
};
