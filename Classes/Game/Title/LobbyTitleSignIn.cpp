/*
 * Finds out who plays and registers new accounts. drawDeviceLogin shows the touch prompt when
 * loginReady is set, the sign-in buttons when no login type is chosen, and otherwise tries the
 * chosen sign-in once. The prompt and the password page both lead to doNetCheckRegister, which
 * asks the server about the id. doShowNickName opens the page for a new account's name, and after
 * the registration the closing of that page leads to doNetLogin. The edit boxes write into
 * UserDataManager, and the later steps read the texts from there.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Sdk/FacebookLogin.h"
#include "Classes/Game/Sdk/NaverCafe.h"
#include "Classes/Game/Sdk/PGLogin.h"
#include "Classes/Game/Title/LobbyTitle.h"
#include "engine/bridge/KS.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextConversion.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Settings.h"

namespace {

// The "login" animation.
enum LoginArt {
    ROW_SIGN_IN = 3,
    FRAME_LINE = 0,
    OBJECT_LINE = 0,
    OBJECT_PICTURE = 1,
    FRAME_GAMES_ID = 5,
    FRAME_CAFE_ID = 6,
    ROW_VERSION = 6,
};

// The "title" animation.
enum TitleArt {
    ROW_PASSWORD = 2,
    ROW_NEXT = 3,
    FRAME_NEXT = 4,
    ROW_NICKNAME = 17,
};

// The message box, whose frame and button the nickname takes.
enum PopupArt { ROW_POPUP = 0, FRAME_PANEL = 0, FRAME_OK = 8, OBJECT_CAPTION = 3 };

enum GeneralText { TEXT_OK = 7, TEXT_TOUCH_TO_START = 443, TEXT_NICKNAME = 874 };

constexpr float buttonsBelowCentre = 180;  // x the scale of the art, as all places here

constexpr float promptSpeed = 5;

// What stands for none.
constexpr std::string_view noId = "ID";
// An emptied id or password box stores these words in the account. addTextBox turns them back into
// an empty box, and doButtonNext and showSignIn take them for missing.
constexpr std::string_view noPassword = "Pass";
constexpr std::string_view noNickname = "NICKNAME";

constexpr int shortestNickname = 2;  // in UTF-16 units
constexpr int longestNickname = 8;

// ---- Edit boxes, found by their tags ----

enum BoxTag { BOX_ID = 99999, BOX_PASSWORD = 100000, BOX_NICKNAME = 100001 };

struct BoxLayout {
    BoxTag tag;
    // In units of the art before scaling. A negative value lies below the centre: the password box
    // at -245 is 50 lower than the id box, just the height of one box.
    float aboveCentre;
    int maxLength;
};
constexpr BoxLayout idBox = {BOX_ID, -195, 25};
constexpr BoxLayout passwordBox = {BOX_PASSWORD, -245, 16};
// The box takes more than longestNickname allows, so doNetRegister has to check the length itself.
constexpr BoxLayout nicknameBox = {BOX_NICKNAME, 0, 16};

constexpr float boxRightOfCentre = 50;
constexpr Size boxSize = {300, 50};
constexpr float boxFontSize = 30;

// The layer owns the box, so the returned reference holds only until removeTextBox.
platform::EditBox& addBox(const BoxLayout& layout, std::string placeholder, std::string text,
                          platform::EditBoxDelegate* delegate) {
    KSGraphics* const graphics = KSGraphics::Instance();
    const float scale = graphics->aniScale;
    auto box = std::make_unique<platform::EditBox>(Size{boxSize.width * scale, boxSize.height * scale},
                                                   "MagentaSquare.png", boxFontSize * scale);
    // Nodes count from the bottom.
    box->position = graphics->screenCentre + Vec2{boxRightOfCentre * scale, layout.aboveCentre * scale};
    box->placeholder = std::move(placeholder);
    box->maxLength = layout.maxLength;
    box->setText(std::move(text));
    box->delegate = delegate;
    // Taken before the move, which leaves box empty. The edit box itself stays where it is in
    // memory.
    platform::EditBox& added = *box;
    graphics->layer->add(std::move(box), 0, layout.tag);
    return added;
}

void drawBox(BoxTag tag) {
    KSGraphics* const graphics = KSGraphics::Instance();
    platform::Node* const box = graphics->layer->findByTag(tag);
    if (!box) return;
    // The box is a node of the layer and not part of the drawn art. Taking the next place in the
    // drawing order puts it above what this frame has drawn so far.
    graphics->layer->reorder(*box, graphics->drawOrder++);
    // It would take the touches that are meant for a popup over it.
    box->setVisible(!PopupManager::Instance()->isVisible());
}

void showMessage(const std::string& text, const std::string& title = {}) {
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, text);
    popup->setTitle(title);
}

// ---- Accounts ----

struct Credentials {
    std::string id;  // empty until the sign-in has brought it
    std::string password;
};

Credentials currentCredentials() {
    const auto both = [](const std::string& id) { return Credentials{id, id}; };
    const UserDataManager& account = *UserDataManager::Instance();
    switch (account.loginType) {
        case LOGIN_PLAYGAMES: return both(PGLogin::Instance()->getPlayerId());
        case LOGIN_NAVER: return both(NaverCafe::Instance()->getPlayerId());
        case LOGIN_FACEBOOK: return both(FacebookLogin::Instance()->getAccountId());
        case LOGIN_PASSWORD: return {account.loginId, account.password};
        // Without a login type the id stays empty, which drawStartPrompt and isSigningIn read as
        // not there yet.
        default: return {};
    }
}

// The ranges leave out the digits and the Latin letters that lie between them: '_' (0x5F) is
// special, '7' (0x37) isn't. Whatever lies above 0x7E, Korean letters included, passes.
bool isSpecial(char32_t letter) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0x09, 0x0B}, {0x20, 0x2F}, {0x3A, 0x40}, {0x5B, 0x60}, {0x7B, 0x7E}};
    return std::ranges::any_of(
        ranges, [letter](const auto& range) { return letter >= range.first && letter <= range.second; });
}

}  // namespace

// ---- Who plays ----

void LobbyTitle::showSignIn() {
    subState = TITLE_SIGN_IN;
    const UserDataManager& account = *UserDataManager::Instance();
    const bool isStored = account.loginId != noId && account.password != noPassword;
    // Only a stored password is ready without further steps. The other kinds are left to
    // drawDeviceLogin, which has to ask their service first.
    if (account.loginType == LOGIN_PASSWORD && isStored && !passwordRefused) loginReady = true;
}

void LobbyTitle::drawDeviceLogin() {
    drawTitleSpine();
    const NetworkManager& network = *NetworkManager::Instance();
    graphics->drawAniOneObjStr(loginAni, 0, graphics->screenHeight, ROW_VERSION, 0, 0,
                               "Ver:" + network.versionText + ".1 Res:" + std::to_string(network.dataVersion),
                               nullptr);
    graphics->drawAniOneObjCenter(loginAni, ROW_SIGN_IN, FRAME_LINE, OBJECT_PICTURE, nullptr);

    const LOGIN_TYPE kind = UserDataManager::Instance()->loginType;
    // giveUpSignIn resets the login type but not loginReady, so this comes before the test below.
    // Otherwise neither the prompt nor the buttons would appear.
    if (kind == LOGIN_NONE) loginReady = false;
    if (loginReady) return drawStartPrompt();
    if (kind == LOGIN_NONE) return drawSignInButtons();

    // The server's notice comes first: a sign-in would hold its button, and a failure take its place.
    if (PopupManager::Instance()->isVisible()) return;
    const bool canTry = kind == LOGIN_FACEBOOK || !network.busy;
    // signInTried keeps the attempt from being started again in each frame while its answer is
    // awaited. For LOGIN_PASSWORD the attempt is the page with the two boxes.
    if (canTry && !signInTried) doButtonDeviceLogin(kind);
}

void LobbyTitle::drawStartPrompt() {
    const Credentials account = currentCredentials();
    // A service can report a sign-in before its id has arrived. Until then there is nothing to
    // send, so the prompt waits.
    if (account.id.empty()) return;

    graphics->setAlphaF(promptAlpha);
    graphics->drawAniOneObjStrCenter(loginAni, ROW_SIGN_IN, FRAME_LINE, OBJECT_LINE,
                                     graphics->getStrData(TEXT_TOUCH_TO_START), nullptr);
    graphics->setAlphaF(1);
    // Each frame covers a share of the way that is left: from 1 towards 0 with a frameTime of
    // 0.02, alpha falls by 1 x 0.02 x 5 = 0.1 to 0.9. The steps shrink near the goal, so the
    // direction turns at 0.05 and 0.95 instead of at the ends.
    promptAlpha += ((promptFadesOut ? 0.0f : 1.0f) - promptAlpha) * graphics->frameTime * promptSpeed;
    if (promptAlpha > 0.95f) promptFadesOut = true;
    if (promptAlpha < 0.05f) promptFadesOut = false;

    // The action keeps its own copy of the credentials, since the local ones are gone when this
    // method returns.
    graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight,
                              [account, this](int) { doNetCheckRegister(account.id, account.password); });
}

void LobbyTitle::drawSignInButtons() {
    graphics->drawAniOneObjCenter(loginAni, ROW_SIGN_IN, FRAME_LINE, OBJECT_LINE, nullptr);
    const Vec2 place = graphics->screenCentre + Vec2{0, buttonsBelowCentre * graphics->aniScale};
    constexpr std::pair<int, LOGIN_TYPE> buttons[] = {{FRAME_GAMES_ID, LOGIN_PLAYGAMES},
                                                      {FRAME_CAFE_ID, LOGIN_NAVER}};
    for (const auto& [frame, kind] : buttons)
        graphics->drawButton(loginAni, ROW_SIGN_IN, frame, frame, place,
                             [this, kind](int) { doButtonDeviceLogin(kind); });
}

void LobbyTitle::doButtonDeviceLogin(int kind) {
    // Set for a tapped button too, so that drawDeviceLogin doesn't start a second attempt beside
    // it.
    signInTried = true;
    UserDataManager* const account = UserDataManager::Instance();
    switch (kind) {
        case LOGIN_PLAYGAMES:
            account->loginType = LOGIN_PLAYGAMES;
            // A player who is still signed in gets the prompt at once. Otherwise the service is
            // asked to sign in, and loginReady stays false for now.
            loginReady = PGLogin::Instance()->isSignedIn();
            if (!loginReady) PGLogin::Instance()->connect();
            break;
        case LOGIN_NAVER:
            account->loginType = LOGIN_NAVER;
            loginReady = NaverCafe::Instance()->isLogin();
            if (!loginReady) NaverCafe::Instance()->login();
            break;
        case LOGIN_PASSWORD:
            account->loginType = LOGIN_PASSWORD;
            subState = TITLE_PASSWORD;
            addTextBox();
            break;
        // Unlike the other cases, this one leaves the login type and loginReady as they are.
        case LOGIN_FACEBOOK: {
            FacebookLogin* const facebook = FacebookLogin::Instance();
            facebook->isSignedIn() ? facebook->doGetMyInfo() : facebook->doLogin();
            break;
        }
        default: break;
    }
}

// True from the choice of a login type until there is an id to send. A service that is signed in
// but hasn't brought its id still counts as signing in.
bool LobbyTitle::isSigningIn() const {
    const bool isChosen = UserDataManager::Instance()->loginType != LOGIN_NONE;
    return isChosen && (!loginReady || currentCredentials().id.empty());
}

void LobbyTitle::giveUpSignIn() {
    NetworkManager::Instance()->busy = false;
    // Without a login type, drawDeviceLogin offers the buttons again.
    UserDataManager::Instance()->loginType = LOGIN_NONE;
}

// ---- Id and password ----

void LobbyTitle::addTextBox() {
    // Boxes are found by tag alone, so a second one with the same tag couldn't be told from the
    // first.
    removeTextBox();
    const UserDataManager& account = *UserDataManager::Instance();
    platform::EditBox& id = addBox(idBox, "ID", account.loginId == noId ? "" : account.loginId, this);
    id.email = id.sensitive = true;
    addBox(passwordBox, "PASSWORD", account.password == noPassword ? "" : account.password, this).password =
        true;
}

void LobbyTitle::removeTextBox() {
    for (const BoxTag tag : {BOX_ID, BOX_PASSWORD, BOX_NICKNAME})
        graphics->layer->remove(graphics->layer->findByTag(tag));
}

// Copies the text into the account and saves it as soon as a box is done. An emptied nickname is
// kept empty and fails the length test later.
void LobbyTitle::editBoxReturn(platform::EditBox& box) {
    const auto orNone = [&](std::string_view none) {
        return box.text().empty() ? std::string(none) : box.text();
    };
    UserDataManager* const account = UserDataManager::Instance();
    switch (box.tagNumber()) {
        case BOX_ID: account->loginId = orNone(noId); break;
        case BOX_PASSWORD: account->password = orNone(noPassword); break;
        case BOX_NICKNAME: account->nickname = box.text(); break;
        default: return;
    }
    account->saveID();
}

void LobbyTitle::drawLogin() {
    drawTitleSpine();
    graphics->drawAniOneFrameCenter(mainAni, ROW_PASSWORD, 0, nullptr);
    // Drawn after the page, because drawBox places each box above what came before it.
    drawBox(BOX_PASSWORD);
    drawBox(BOX_ID);
    graphics->drawButton(mainAni, ROW_NEXT, FRAME_NEXT, FRAME_NEXT, graphics->screenCentre,
                         [this](int) { doButtonNext(); });
}

void LobbyTitle::doButtonNext() {
    const UserDataManager& account = *UserDataManager::Instance();
    if (account.loginId == noId) return showMessage("None ID");
    if (account.password == noPassword) return showMessage("None Password");
    doNetCheckRegister(account.loginId, account.password);
}

// ---- Registration ----

void LobbyTitle::doNetCheckRegister(const std::string& id, const std::string& password) {
    removeTextBox();
    // Without a network no request goes out, and startOver follows the message instead of a reply.
    if (KS::isConnected() == 0) return showNoNetwork(onTitle(&LobbyTitle::startOver));

    subState = TITLE_CHECK_REGISTER;
    UserDataManager* const account = UserDataManager::Instance();
    // When doButtonNext calls this, id and password refer to these very strings. Assigning a
    // string to itself leaves it unchanged.
    account->loginId = id;
    account->password = password;
    NetworkManager* const network = NetworkManager::Instance();
    // Only the id is sent here. The password is kept in the account for the requests that follow.
    network->SendCheckRegisterRequest(network->market, id);
    network->setPostAction(onTitle(&LobbyTitle::doNetLoginOK), onTitle(&LobbyTitle::doButtonError));
}

void LobbyTitle::doShowNickName() {
    subState = TITLE_NICKNAME;
    // The nickname page opens and closes with the same popup as the agreement, so the two can't be
    // shown at once.
    agreementPopup.openPopup();

    removeTextBox();
    const std::string& nickname = UserDataManager::Instance()->nickname;
    platform::EditBox& box = addBox(nicknameBox, graphics->getStrData(TEXT_NICKNAME),
                                    nickname == noNickname ? "" : nickname, this);
    box.email = box.sensitive = true;
}

void LobbyTitle::drawNickName() {
    drawTitleSpine();
    {
        const KSDrawGuard guard(*graphics);
        agreementPopup.startPopup();

        KSAnimationInfo* const popupAni = PopupManager::Instance()->mainAni;
        graphics->drawAniOneFrameCenter(popupAni, ROW_POPUP, FRAME_PANEL, nullptr);
        graphics->drawAniOneFrameCenter(mainAni, ROW_NICKNAME, 0, nullptr);
        drawBox(BOX_NICKNAME);
        // The button belongs to the message box, which other popups use as well, so its caption is
        // written anew in each frame.
        graphics->setObjStr(popupAni, ROW_POPUP, FRAME_OK, OBJECT_CAPTION, graphics->getStrData(TEXT_OK));
        graphics->drawButton(popupAni, ROW_POPUP, FRAME_OK, FRAME_OK, graphics->screenCentre,
                             [this](int) { doNetRegister(); });
    }
    // This becomes true after doNetRegisterOk has let the page close, so the login goes out only
    // for a registered name.
    if (agreementPopup.getPopupScale()) doNetLogin();
}

void LobbyTitle::doNetRegister() {
    // A second tap, while the page closes: the name is registered.
    if (!agreementPopup.popupShown) return;

    const UserDataManager& account = *UserDataManager::Instance();
    int length = 0;
    bool hasSpecial = false;
    std::string_view rest = account.nickname;
    // Each call takes one code point off the front of rest, and 0 ends the loop.
    while (const char32_t letter = XUTF8ToUCS_Convert::utf8codepoint(rest)) {
        // A code point above 0xFFFF takes two UTF-16 units. A Korean syllable counts 1 and most
        // emoji 2, so five such emoji make 10 and are refused, while eight syllables just fit. An
        // empty name has length 0 and is refused too.
        length += letter > 0xFFFF ? 2 : 1;
        hasSpecial = hasSpecial || isSpecial(letter);
    }
    if (length < shortestNickname || length > longestNickname)
        return showMessage("2~8자로 입력해주세요.", "Message !!");
    // Tested after the length, so a name with both faults brings the message about its length.
    if (hasSpecial) return showMessage("특수 문자는 사용할수 없습니다.", "Message !!");

    NetworkManager* const network = NetworkManager::Instance();
    network->SendRegisterRequest(network->market, account.loginId, account.password, account.nickname,
                                 KS::getDeviceModelIdentifier(), KS::getOS(), KS::getDeviceVersion(),
                                 account.pushToken);
    network->setPostAction(onTitle(&LobbyTitle::doNetRegisterOk));
}

void LobbyTitle::doNetRegisterOk() {
    removeTextBox();
    // Starts the closing of the page. From here doNetRegister ignores further taps, and
    // drawNickName goes on to the login.
    agreementPopup.hidePopup(0, true);
    // enterGame reads this after the login and starts the story.
    isNewAccount = true;
    // Whoever opens a second account on this phone isn't asked again.
    platform::Settings::Instance().setBool("PUSH2_UNSENT", true);
}
