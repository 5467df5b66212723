/*
 * Takes the player from the opening film and logo, past the agreement, to the title, where the art
 * is loaded and the login runs. Each frame paint() acts on the state, and within the title
 * drawRoad() acts on the subState. The film and logo share one timer, which must be set after each
 * change of state. Steps that wait for an answer are timed by procSilence(), which ends them if
 * none comes. The film and the figures belong to the graphics layer; the pointers kept here are
 * cleared when they are removed.
 */
#include "Classes/Game/Title/LobbyTitle.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/KSSound.h"
#include "engine/bridge/KS.h"
#include "engine/bridge/KSUI.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/Director.h"
#include "platform/services/Files.h"
#include "platform/services/Settings.h"
#include "platform/widgets/Skeleton.h"

namespace {

// The "login" animation.
constexpr int rowLogo = 4;

// Seconds.
constexpr float videoRestart = 0.5f;
constexpr float longestVideo = 30;
constexpr float logoTime = 3;
constexpr float longestSignIn = 60;

// How the art fits screens of other shapes.
constexpr float narrowSize = 1.1f;
constexpr float narrowNameSize = 0.9f;
// A screen of 2400 x 1080 has 2.22 and counts as long; 1920 x 1080 has 1.78 and doesn't.
constexpr float longScreen = 1.8f;  // width / height
constexpr float longScreenSize = 1.15f;

}  // namespace

// The title is looked up when the step runs, not captured now, because another screen may have
// taken its place by then. In that case nothing happens.
std::function<void()> LobbyTitle::onTitle(void (LobbyTitle::*step)()) {
    return [step] {
        if (LobbyTitle* const title = LobbyManager::Instance()->screen<LobbyTitle>()) (title->*step)();
    };
}

LobbyTitle::LobbyTitle() {
    UserDataManager::Instance()->loadID();
    KSSound::Instance()->loadEffect("logo.mp3");
}

// Named with its class because a destructor can't reach an override in a derived class.
LobbyTitle::~LobbyTitle() { LobbyTitle::release(); }

void LobbyTitle::init() {
    if (!mainAni) mainAni = graphics->loadAniData("title", graphics->aniScale, true, false, true);
    if (!loginAni) loginAni = graphics->loadAniData("login", graphics->aniScale, true, false, true);
    setState(TITLE_VIDEO);
    startVideo();

    platform::Settings& settings = platform::Settings::Instance();
    UserDataManager* const account = UserDataManager::Instance();
    account->keepScreenOn = settings.getBool("KEEP_ON_SCREEN", true);
    // Written back so that the default is stored on the first start.
    settings.setBool("KEEP_ON_SCREEN", account->keepScreenOn);
    platform::Director::Instance().setKeepScreenOn(account->keepScreenOn);

    const int kind = settings.getInt("LOGIN_TYPE", LOGIN_NONE);
    // The number is checked before the cast, so an unknown stored value becomes LOGIN_NONE.
    const bool isKnown = kind >= LOGIN_NONE && kind <= LOGIN_FACEBOOK;
    account->loginType = isKnown ? static_cast<LOGIN_TYPE>(kind) : LOGIN_NONE;
    signInTried = loginReady = false;
    promptAlpha = 1;
}

void LobbyTitle::release() {
    removeVideo();
    removeTextBox();
    releaseTitleSpine();
    freeArt();
}

void LobbyTitle::freeArt() {
    graphics->freeAniData(std::exchange(mainAni, nullptr), false);
    graphics->freeAniData(std::exchange(loginAni, nullptr), false);
}

// Every state begins at TITLE_ENTER, with normal speed and no particles left from the one before.
// The timer isn't touched, so callers set it themselves.
void LobbyTitle::setState(int newState) {
    graphics->timeScale = 1;
    graphics->releaseAllParticleEmitter();
    state = newState;
    subState = TITLE_ENTER;
    if (newState == TITLE_DOWNLOAD) removeTextBox();
}

void LobbyTitle::paint() {
    graphics->resetButton();
    switch (state) {
        case TITLE_VIDEO: return drawVideo();
        case TITLE_LOGO: return drawLogo();
        case TITLE_AGREEMENT: return drawAgreement();
        case TITLE_ROAD: return drawRoad();
        case TITLE_DOWNLOAD: return drawStateDownloadFiles();
        case TITLE_DOWNLOAD_QUESTION: return drawDownloadPopup();
        default: return;
    }
}

// ---- Film and logo ----

void LobbyTitle::startVideo() {
    // A film from an earlier start goes first, since video can point to only one.
    removeVideo();
    video = static_cast<platform::VideoPlayer*>(
        graphics->layer->add(std::make_unique<platform::VideoPlayer>("res/googleCI.mp4")));
    video->listener = [this](auto event) { videoEventCallback(event); };
    video->play();
    videoRestarted = videoCompleted = false;
    stateTimer = videoRestart;
}

// A paused film is resumed at once; every other event counts as its end. Only a flag is set here,
// and drawVideo() removes the player later, so that it isn't destroyed inside its own callback.
void LobbyTitle::videoEventCallback(platform::VideoPlayer::Event event) {
    if (event == platform::VideoPlayer::Event::Paused) return video->resume();
    videoCompleted = true;
}

void LobbyTitle::removeVideo() { graphics->layer->remove(std::exchange(video, nullptr)); }

void LobbyTitle::drawVideo() {
    stateTimer -= graphics->frameTime;
    // Some phones show only the second start.
    if (video && stateTimer < 0 && !videoRestarted) {
        videoRestarted = true;
        video->play();
    }
    // The timer starts at 0.5 and runs on below zero, so a film that never reports its end is
    // given up after about 30.5 seconds.
    if (!videoCompleted && stateTimer > -longestVideo) return;

    removeVideo();
    setState(TITLE_LOGO);
    stateTimer = logoTime;
}

void LobbyTitle::drawLogo() {
    graphics->setColor(0x000000);
    graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
    graphics->setAniSize(graphics->isNarrow ? narrowSize : 1);
    graphics->drawAniOneFrameCenter(loginAni, rowLogo, 0, nullptr);
    graphics->setAniSize(1);

    stateTimer -= graphics->frameTime;
    if (stateTimer >= 0) return;
    // A stored agreement leads straight to the title; otherwise it is asked for first.
    platform::Settings::Instance().getBool("USER_AGREEMENT") ? enterRoad() : openAgreement();
}

// ---- The title itself ----

void LobbyTitle::enterRoad() {
    resetTicker();
    loadTitleSpine();
    setState(TITLE_ROAD);
}

void LobbyTitle::drawRoad() {
    // Runs before the step is chosen, so a wait that has lasted too long is ended before this
    // frame's step.
    procSilence();
    switch (subState) {
        // This step and the next put loading off by two frames, so that the black ground and the
        // loading popup can appear before loadTitle() holds everything up.
        case TITLE_ENTER:
            graphics->setColor(0x000000);
            graphics->fillRect(0, 0, graphics->screenWidth, graphics->screenHeight);
            KSUI::Instance()->showLoadingPopup();
            subState = TITLE_PAUSE;
            break;
        case TITLE_PAUSE: subState = TITLE_LOAD; break;
        case TITLE_LOAD: loadTitle(); break;
        case TITLE_CONNECT:
            drawTitleSpine();
            doNetConnet();
            break;
        // These steps only keep the figures on screen while an answer is awaited.
        case TITLE_WAIT_VERSION:
        case TITLE_CHECK_REGISTER:
        case TITLE_LOGIN:
        case TITLE_EVENTS:
        case TITLE_BILLING:
        case TITLE_HYPER_QUESTS: drawTitleSpine(); break;
        case TITLE_CHECK_DATA: drawCheckData(); break;
        case TITLE_CHECK_VERSION: drawCheckResFile(); break;
        case TITLE_SIGN_IN: drawDeviceLogin(); break;
        case TITLE_PASSWORD: drawLogin(); break;
        case TITLE_NICKNAME: drawNickName(); break;
        case TITLE_LOGGED_IN: enterGame(); break;
        case TITLE_OPENING_STORY: drawOpeningStory(); break;
        default: break;
    }
    graphics->fntReset();
}

void LobbyTitle::loadTitle() {
    // The connection was lost while the opening story ran.
    if (storySpine) releaseTitleSpine();
    // Once more, since its art may have been downloaded just now.
    graphics->freeAniData(mainAni, false);
    mainAni = graphics->loadAniData("title", graphics->aniScale, true, false, true);
    if (!loginAni) loginAni = graphics->loadAniData("login", graphics->aniScale, true, false, true);
    // Adds only the figures that are missing, so those from enterRoad() stay as they are.
    loadTitleSpine();
    resetTicker();
    KSUI::Instance()->releaseLoadingPopup();
    KSSound::Instance()->playMusic("title.mp3", true);
    UserDataManager::Instance()->pushToken = KS::LocalNotification::getGcmToken();
    subState = TITLE_CONNECT;
}

// Tells whether the title depends on someone other than the player. Entering a name or watching
// the story counts only while a request is running.
bool LobbyTitle::isWaiting() const {
    switch (subState) {
        case TITLE_WAIT_VERSION:
        case TITLE_CHECK_REGISTER:
        case TITLE_LOGIN:
        case TITLE_EVENTS:
        case TITLE_BILLING:
        case TITLE_HYPER_QUESTS: return true;
        case TITLE_NICKNAME:
        case TITLE_OPENING_STORY: return NetworkManager::Instance()->busy;
        case TITLE_SIGN_IN: return isSigningIn();
        default: return false;
    }
}

// A server or a sign-in that doesn't answer must not hold the player for ever.
void LobbyTitle::procSilence() {
    NetworkManager* const network = NetworkManager::Instance();
    // The player may take his time to answer a popup, unless its buttons wait as well.
    if (PopupManager::Instance()->isVisible() && !network->busy) return;
    // A slow server's hello and answer each have their time, and so has the next server.
    const Wait wait{subState, network->currentServerKind, network->IsConnected()};
    // A new step, server or connection state starts the count afresh. The exchange stands left of
    // the || so that lastWait is updated every time.
    if (std::exchange(lastWait, wait) != wait || !isWaiting()) silence = 0;
    // The cap keeps one very long frame from using up the whole allowance.
    silence += std::min(graphics->rawFrameTime, GameCanvas::longestCountedWait);

    // Signing in has its own limit of 60 seconds and ends without shutting down the connection.
    if (subState == TITLE_SIGN_IN) {
        if (silence > longestSignIn) giveUpSignIn();
    } else if (silence > NetworkManager::longestSilence) {
        // Cleared first, so that the message isn't raised again in the next frame.
        silence = 0;
        network->ShutDown();
        network->showErrorMessage(NetworkManager::disconnected, "");
    }
}

// ---- Figures ----

void LobbyTitle::loadTitleSpine() {
    // The layer takes ownership of the figure and hands back a plain pointer to it.
    const auto add = [this](const char* name, float size) {
        auto spine = std::make_unique<platform::Skeleton>(
            platform::Files::packagePath(std::string("res/Ani/") + name), graphics->aniScale * size);
        spine->position = graphics->screenCentre;
        return static_cast<platform::Skeleton*>(graphics->layer->add(std::move(spine)));
    };

    // Each figure is tested separately, since this is called both on entering the title and after
    // loading its art.
    if (!titleSpine) {
        const bool isLong = graphics->screenWidth / graphics->screenHeight > longScreen;
        titleSpine =
            add("grimvale_title", (graphics->isNarrow ? narrowSize : 1) * (isLong ? longScreenSize : 1));
        titleSpine->tracks[0] = {{"title_idle", true}};
    }
    if (!logoSpine) {
        logoSpine = add("grimvale_logo", graphics->isNarrow ? narrowNameSize : 1);
        logoSpine->mixes[{"logo_action", "logo_idle"}] = 0.05f;
        logoSpine->tracks[0] = {{"logo_action", false}, {"logo_idle", true}};
    }
}

void LobbyTitle::releaseTitleSpine() {
    // Goes through pointers to the members, so that the members themselves become null.
    for (platform::Skeleton** const spine : {&titleSpine, &logoSpine, &storySpine})
        graphics->layer->remove(std::exchange(*spine, nullptr));
}

void LobbyTitle::drawTitleSpine() {
    // Each figure takes the next place in the drawing order: the title lowest, then the logo, then
    // the story above both.
    for (platform::Skeleton* const spine : {titleSpine, logoSpine, storySpine})
        if (spine) graphics->layer->reorder(*spine, graphics->drawOrder++);
}
