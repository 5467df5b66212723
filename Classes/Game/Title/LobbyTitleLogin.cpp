/*
 * Connects to the server, sends the login and the requests that follow it, and opens the game.
 * Each reply handler sets the next step and, until the last one, sends the next request and names
 * its handler, so the order of the requests lies in these methods. A refusal goes through
 * doButtonError to startOver, which puts the title back to its loading step. enterGame then starts
 * the story for a new account, or else the lobby or the tutorial battle.
 */
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Home/LobbyOption.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Files.h"
#include "platform/services/Settings.h"
#include "platform/widgets/Skeleton.h"

namespace {

// The "title" animation.
enum StoryArt { ROW_SKIP = 0, ROW_CONTINUE = 1 };

constexpr float storyTime = 42;  // seconds

}  // namespace

// ---- Connection ----

void LobbyTitle::doNetConnet() {
    subState = TITLE_WAIT_VERSION;
    // Tables are checked anew for each connection, so a check that was broken off doesn't go on in
    // the middle.
    checkedTables = 0;

    NetworkManager* const network = NetworkManager::Instance();
    network->ShutDown();
    if (!network->ConnectToServer(network->loginHost, network->loginPort)) {
        // While busy is set, drawDeviceLogin starts no sign-in but Facebook's.
        network->busy = false;
        return showNoNetwork(onTitle(&LobbyTitle::startOver));
    }
    network->setPostAction(onTitle(&LobbyTitle::donNetConnectOk));
}

void LobbyTitle::showNoNetwork(std::function<void()> next) {
    PopupManager::tell("네트웍을 연결하시고 접속해주세요.", std::move(next));
}

void LobbyTitle::donNetConnectOk() { subState = TITLE_CHECK_DATA; }

void LobbyTitle::startOver() {
    // In other states the sub-state has another meaning. TITLE_LOAD is 1, which a running download
    // would take for DOWNLOAD_FAILED.
    if (state != TITLE_ROAD) return;
    subState = TITLE_LOAD;
    removeTextBox();
    // Clearing signInTried lets drawDeviceLogin try the chosen sign-in by itself once more.
    loginReady = signInTried = false;
}

void LobbyTitle::doButtonError() {
    // Then the player must be able to correct it.
    passwordRefused = subState == TITLE_CHECK_REGISTER || subState == TITLE_LOGIN;
    startOver();
}

// ---- Login ----

void LobbyTitle::doNetLogin() {
    subState = TITLE_LOGIN;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendLoginRequest();
    network->setPostAction(onTitle(&LobbyTitle::doNetLoginOK), onTitle(&LobbyTitle::doButtonError));
}

// The check of the registration names this as its handler too, so an account can get here without
// doNetLogin.
void LobbyTitle::doNetLoginOK() {
    subState = TITLE_EVENTS;
    passwordRefused = false;
    // Stored only now, so a sign-in that the server has refused doesn't replace the last one that
    // worked.
    platform::Settings::Instance().setInt("LOGIN_TYPE", UserDataManager::Instance()->loginType);
    sendNightConsent();

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGetEventInfoRequest();
    network->setPostAction(onTitle(&LobbyTitle::doNetEventDataRecvOk), onTitle(&LobbyTitle::doButtonError));
    AdbrixAnalytics::Instance()->firstTimeExperience("ACCOUNT_CREAT_COMPLETE");
}

// The account comes with the server's switches, but the player has just been asked.
void LobbyTitle::sendNightConsent() {
    platform::Settings& settings = platform::Settings::Instance();
    if (!settings.getBool("PUSH2_UNSENT")) return;

    UserDataManager::Instance()->pushSwitches[PUSH_NIGHT] = settings.getString("PUSH2") == "ON";
    // The mark PUSH2_UNSENT stays until the next reply arrives. If the connection is lost before
    // that, the next login sends the switches again.
    LobbyOption::sendPushSwitches();
}

void LobbyTitle::doNetEventDataRecvOk() {
    // The server has answered what came after them.
    platform::Settings::Instance().remove("PUSH2_UNSENT");

    UserDataManager::Instance()->listEventPopups();

    subState = TITLE_BILLING;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendBillingInfoRequest();
    network->setPostAction(onTitle(&LobbyTitle::doNetBillingDataRecvOk), onTitle(&LobbyTitle::doButtonError));
}

void LobbyTitle::doNetBillingDataRecvOk() {
    subState = TITLE_HYPER_QUESTS;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGetHyperQuestInfoRequest();
    network->setPostAction(onTitle(&LobbyTitle::doNetHyperQuestDataRecvOk),
                           onTitle(&LobbyTitle::doButtonError));
}

void LobbyTitle::doNetHyperQuestDataRecvOk() { subState = TITLE_LOGGED_IN; }

// ---- Into the game ----

void LobbyTitle::enterGame() {
    KSSound::Instance()->freeMusic();
    releaseTitleSpine();
    // The exchange clears the flag as it reads it, so the story is started once for each
    // registration.
    if (std::exchange(isNewAccount, false)) return startOpeningStory();

    // The story still needs mainAni for its buttons, so on that way the art is freed by
    // doButtonSkipIntro.
    freeArt();
    if (UserDataManager::Instance()->getTutorialFinish(TUTORIAL_FIRST_BATTLE))
        LobbyManager::Instance()->setState(LOBBY_LOADING, true);
    else
        GameManager::Instance()->setBattleTutorial();
}

// What a former account left on the phone is gone with it.
void LobbyTitle::startOpeningStory() {
    subState = TITLE_OPENING_STORY;
    stateTimer = 0;
    auto spine = std::make_unique<platform::Skeleton>(
        platform::Files::packagePath("res/Ani/grimvale_opening"), graphics->aniScale);
    spine->position = graphics->screenCentre;
    spine->tracks[0] = {{"grimvale_opening", false}};
    // The layer owns the skeleton from here on, and storySpine is only a pointer to it.
    storySpine = static_cast<platform::Skeleton*>(graphics->layer->add(std::move(spine)));

    platform::Settings::Instance().setString("GAME_SPEED", "0");
    KSSound* const sound = KSSound::Instance();
    sound->setMusic(true);
    sound->setEffect(true);
    sound->freeAllEffect();
    sound->playMusic("bg1.mp3", true);

    UserDataManager* const account = UserDataManager::Instance();
    account->setAutoGenArmy(false);
    // The reset has to come before the save, or the former account's data would be written once
    // more.
    account->resetSaveDataForNet();
    account->saveForNet();
    // The main quests that the login has announced count as unannounced now, and will come again.
    std::erase_if(LobbyManager::Instance()->questMessages,
                  [](const auto& message) { return message->type == MESSAGE_MAIN_QUEST; });
}

void LobbyTitle::drawOpeningStory() {
    drawTitleSpine();
    stateTimer += graphics->rawFrameTime;
    const ButtonAction skip = [this](int) { doButtonSkipIntro(); };
    // For the first 42 seconds only the skip button leads on. After that the prompt appears and a
    // touch anywhere does the same.
    if (stateTimer < storyTime) {
        graphics->drawButton(mainAni, ROW_SKIP, 0, 0, {graphics->screenWidth, 0}, skip);
        return;
    }
    graphics->drawAni(mainAni, graphics->screenCentre.x, graphics->screenHeight, ROW_CONTINUE, &tickers[0]);
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight, skip);
}

void LobbyTitle::doButtonSkipIntro() {
    freeArt();
    releaseTitleSpine();
    GameManager::Instance()->setBattleTutorial();
}
