/*
 * Turns result codes into popups. CHECK_ERROR reads the code at the head of a reply and hands a
 * refusal to showErrorMessage, which takes its text from the server or, through setErrorStr, from
 * the error_msg table, with codeNames as the last resort. The text ends up in errorText and in a
 * popup with one button, whose action is attached after showMessage. A lost connection goes the
 * same way but ends in setDisconnectAction, which puts another action on the button.
 */
#include <algorithm>
#include <string_view>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/files/KSExcel.h"
#include "engine/text/AppText.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManagerBase.h"
#include "platform/Utf8.h"

namespace {

enum ResultCode {
    CODE_SERVER_TEXT = 1,  // a text of the server follows
    FIRST_GAME_CODE = 34,  // below it stand the login server's
    CODE_NOT_ENOUGH_GOLD = 93,
    CODE_NOT_ENOUGH_JEWEL = 94,
};

// Keys of the error table that are no codes.
enum ErrorKey { KEY_LOGIN = 30000, KEY_DISCONNECTED = 99999 };

constexpr size_t longestText = 199;  // in bytes

// What a code means, for those that the error table lacks.
struct CodeName {
    int code;
    const char* name;
};

// nameOf searches it from the top, so gaps between the numbers do no harm, and of two rows with
// one code the first would win.
constexpr CodeName codeNames[] = {
    {0, "LoginError_MigrationFail"},
    {1, "LoginError_AuthenticationFail"},
    {2, "LoginError_FailToMakeUserInfo"},
    {3, "LoginError_WaitForLogOff"},
    {4, "LoginError_NotAvailableNow"},
    {5, "LoginError_ServiceFail"},
    {6, "LoginError_HashingFail"},
    {7, "LoginError_DBFail"},
    {8, "LoginError_AuthTokenIsEmpty"},
    {9, "LoginError_IDLengthisInvalid"},
    {10, "LoginError_InvalidPlatformType"},
    {11, "LoginError_ServiceIsPreparing"},
    {12, "LoginError_ServiceIsChecking"},
    {13, "LoginError_InvalidNickNameLength"},
    {14, "LoginError_NickNameHaveBlank"},
    {15, "LoginError_NickNameHaveInvalidChar"},
    {16, "LoginError_NickNameHaveInvalidWord"},
    {17, "LoginError_NickNameHaveURL"},
    {18, "LoginError_NickNameHaveCurse"},
    {34, "Hrw_GuildNotJoined"},
    {35, "Hrw_GuildMemberFull"},
    {36, "Hrw_GuildHaveNoRights"},
    {37, "Hrw_InvalidGuildName"},
    {38, "Hrw_AlreadyJoinGuild"},
    {39, "Hrw_GuildServiceFail"},
    {48, "Hrw_ServiceChecking"},
    {49, "Hrw_NotMatchDeckInfo"},
    {51, "Hrw_ContentLevelLimit"},
    {52, "Hrw_Locked"},
    {53, "Hrw_FailToMakeUserInfo"},
    {54, "Hrw_AlreadyExist"},
    {55, "Hrw_NotCondition"},
    {56, "Hrw_NotExist"},
    {61, "Hrw_AlreadyMax"},
    {82, "Hrw_NotEnoughInven"},
    {83, "Hrw_NotEnoughItemQuantity"},
    {84, "Hrw_NotEnoughRemainCount"},
    {85, "Hrw_NotEnoughSweepTicket"},
    {86, "Hrw_NotEnoughGuildCoin"},
    {87, "Hrw_NotEnoughIron"},
    {88, "Hrw_NotEnoughFood"},
    {89, "Hrw_NotEnoughStar"},
    {90, "Hrw_NotEnoughSkillPoint"},
    {91, "Hrw_NotEnoughWorldBossCoin"},
    {92, "Hrw_NotEnoughStamina"},
    {93, "Hrw_NotEnoughGold"},
    {94, "Hrw_NotEnoughJewel"},
    {95, "Hrw_NotEnoughMedal"},
    {115, "Hrw_InvalidArgument"},
    {118, "Hrw_RedisFail"},
    {119, "Hrw_DBFail"},
    {120, "Hrw_Fail"},
    {255, "Hrw_Success"},
};

// Used when the table has no row: 93 gives "Hrw_NotEnoughGold : 0x5d", while 40, which has no name
// here, gives "errorcode : 0x28".
std::string nameOf(int code) {
    if (code == NetworkManagerBase::disconnected) return app::Format("Disconnected...  0x%02x ", code);

    const auto found = std::ranges::find(codeNames, code, &CodeName::code);
    if (found == std::end(codeNames)) return app::Format("errorcode : 0x%02x", code);
    return app::Format("%s : 0x%02x", found->name, code);
}

// Ends with a whole character.
std::string cut(std::string text) {
    if (text.size() <= longestText) return text;

    // The byte at 199 exists, as the text is longer, and is the first to go. With three-byte
    // letters it lies inside the letter that starts at 198, so end steps back once and 66 whole
    // letters stay.
    size_t end = longestText;
    while (end > 0 && !platform::utf8::startsLetter(text[end])) --end;
    text.resize(end);
    return text;
}

// The position in this list is the column that getString reads, so the order must match the table.
// An unlisted language falls back to column 0, like kr.
int languageColumn() {
    constexpr std::string_view languages[] = {"kr", "en", "jp", "es"};
    const auto found = std::ranges::find(languages, KSGraphics::Instance()->language());
    return found == std::end(languages) ? 0 : static_cast<int>(found - languages);
}

}  // namespace

bool NetworkManagerBase::CHECK_ERROR(BInPacket& packet, bool showReconnectText) {
    const int code = packet.Get<uint16_t>();
    if (code == success) return false;

    std::string text = code == CODE_SERVER_TEXT ? packet.GetString() : "";
    // The line break alone makes the text non-empty, so with showReconnectText the error table
    // isn't asked.
    if (showReconnectText) text = connectionLostText() + "\n" + text;
    showErrorMessage(code, text);
    return true;
}

void NetworkManagerBase::showErrorMessage(int code, const std::string& text) {
    // Cleared ahead of the early returns below, so that a shortage of gold or jewels also ends the
    // wait and drops the continuation.
    busy = false;
    okAction = nullptr;
    errorCode = code;

    // A battle has no shop to offer, and its result screens wait for one of their continuations.
    if (!GameCanvas::Instance()->isInBattle()) {
        // A tutorial's next row would wait for a screen that never comes.
        DialogueManager* const dialogue = DialogueManager::Instance();
        if (dialogue->isTutorialRunning()) dialogue->release();

        // These two leave at once: neither errorText nor errorAction plays a part.
        if (code == CODE_NOT_ENOUGH_GOLD) return UserDataManager::Instance()->showCoinErrorMsg();
        if (code == CODE_NOT_ENOUGH_JEWEL) return UserDataManager::Instance()->showJewelErrorMsg();
    }

    if (text.empty()) {
        // Code 3 looks up row 30003, but 93, met in a battle, row 93. The unshifted code goes
        // along to be shown.
        setErrorStr(code < FIRST_GAME_CODE ? KEY_LOGIN + code : code, code);
    } else {
        errorText = cut(code == 0 ? text : text + app::Format("  \n(0x%02x)", code));
    }
    showMessage(errorText);
    PopupManager::Instance()->setButtonAction0(errorAction);

    if (code != disconnected) return;
    // The popup already carries errorAction; setDisconnectAction puts its own in that place.
    errorAction = nullptr;
    setDisconnectAction();
}

void NetworkManagerBase::showMessage(const std::string& text, const std::string& title) {
    PopupManager* const popup = PopupManager::Instance();
    popup->setPopup(PopupKind::Message, PopupButtons::One, text);
    popup->setTitle(title);
}

void NetworkManagerBase::setDisconnectAction() {
    ShutDown();  // what goes on below the popup would keep its button waiting
    nextReload = Reload::None;
    // The char means nothing, only its ownership counts: the button's action holds a share, so the
    // token lives at least as long as the popup keeps that action.
    const auto held = std::make_shared<char>();
    disconnectAction = held;
    PopupManager::Instance()->setButtonAction0([this, held] { doActionDisconnect(); });
}

void NetworkManagerBase::setErrorStr(int key, int code) {
    const KSExcel table("error_msg");
    // A lost connection overrides whatever key the caller derived.
    const int row = table.findRow(0, code == disconnected ? KEY_DISCONNECTED : key);
    errorText =
        cut(row < 0 ? nameOf(code)
                    : app::Format("%s(0x%02x)", table.getString(row, languageColumn()).c_str(), code));
}

// Unlike setErrorStr it leaves errorText alone, adds no code and doesn't shorten the text.
std::string NetworkManagerBase::findErrorStr(int key) const {
    const KSExcel table("error_msg");
    const int row = table.findRow(0, key);
    return row < 0 ? "ERROR" : table.getString(row, languageColumn());
}
