/*
 * Lets the master edit the guild's options on copies and sends those that differ, one request at a
 * time. doButtonOption() fills the copies, the arrows and the text box change them, and
 * drawOption() shows them. Confirming starts a chain: sendChangedOption() sends the first
 * difference, doNetConfigOk() stores it in the guild and calls it again, until nothing differs and
 * the popup closes. The notice is kept in LobbyGuildManager, which owns the text boxes.
 */
#include <algorithm>

#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/PlainText.h"
#include "net/NetworkManager.h"

// The master's popup: who may join, and the notice.

namespace {

enum Text { TEXT_FIRST_JOIN_TYPE = 744 };

enum OptionArt {
    ROW_OPTIONS = 37,
    FRAME_PANEL = 0,
    FRAME_CLOSE = 1,
    FRAME_FIRST_ARROW = 2,
    FRAME_DISMISS = 7,
    FRAME_CONFIRM = 8,
    FRAME_VALUES = 9,

    OBJECT_EMBLEM = 9,
    OBJECT_NAME = 10,

    OBJECT_LEVEL_LIMIT = 0,
    OBJECT_JOIN_TYPE = 1,
    OBJECT_NOTICE = 2,
};

constexpr int joinTypes = 2;
constexpr int lowestLimit = 1;
constexpr int highestLimit = 35;

constexpr float dimSpeed = 2;
constexpr float emblemLift = 15;         // in units of the art
constexpr float noticeLineWidth = 2500;  // it shrinks with the font, twice

// That screen's object has to exist while the popup is in use, even though another screen is
// shown.
LobbyGuildManager& boxes() { return *LobbyManager::Instance()->screen<LobbyGuildManager>(); }

}  // namespace

void LobbyGuildMain::doButtonOption() {
    // Since the guild itself is not touched here, closing the popup without confirming discards
    // the edits.
    joinTypeCopy = guild.joinType;
    levelLimitCopy = guild.joinLevelLimit;
    boxes().noticeText = guild.notice;
    boxes().addEditBox(BOX_NOTICE);
    openPopup(POPUP_OPTIONS, dimSpeed);
}

void LobbyGuildMain::doButtonHideOption() { doButtonHideDetailInfo(); }

void LobbyGuildMain::drawOption(bool active) {
    const Vec2 centre = graphics->screenCentre;
    const auto setValue = [this](int object, const std::string& text) {
        graphics->setObjStr(guildAni, ROW_OPTIONS, FRAME_VALUES, object, text);
    };
    graphics->setObjStr(guildAni, ROW_OPTIONS, FRAME_PANEL, OBJECT_NAME,
                        plainText(guild.name, LobbyGuildManager::longestName));
    // The remainder keeps the text at 744 or 745, even for a type beyond the known two: 3 gives
    // 745.
    setValue(OBJECT_JOIN_TYPE, graphics->getStrData(TEXT_FIRST_JOIN_TYPE + joinTypeCopy % joinTypes));
    setValue(OBJECT_LEVEL_LIMIT, std::to_string(levelLimitCopy));
    setValue(OBJECT_NOTICE, plainText(boxes().noticeText, LobbyGuildManager::longestLine));

    drawKey(ROW_OPTIONS, FRAME_CLOSE, centre, active, [this] { doButtonHideOption(); });
    graphics->drawAniOneFrame(guildAni, centre, ROW_OPTIONS, FRAME_PANEL, nullptr);
    // Set between the two frames, so that it is in force for the values, which include the notice.
    // At a scale of 2 it comes to 1250.
    graphics->fntSetLineWidth(noticeLineWidth / graphics->aniScale);
    graphics->drawAniOneFrame(guildAni, centre, ROW_OPTIONS, FRAME_VALUES, nullptr);

    Vec2 emblem = graphics->getObjPos(guildAni, ROW_OPTIONS, FRAME_PANEL, OBJECT_EMBLEM);
    emblem.y -= emblemLift * graphics->aniScale;
    LobbyGuildManager::drawCampIcon(emblem, guild, popupCanvas.popupScale);
    // Drawing the emblem has left the size at 1; without this the keys below would not follow the
    // popup's scale.
    graphics->setAniSize(popupCanvas.popupScale);

    for (int arrow = 0; arrow < ARROWS; ++arrow)
        drawKey(ROW_OPTIONS, FRAME_FIRST_ARROW + arrow, centre, active,
                [this, arrow] { doButtonUpDown(arrow); });
    drawKey(ROW_OPTIONS, FRAME_DISMISS, centre, active, [this] { doButtonDismiss(); });
    drawKey(ROW_OPTIONS, FRAME_CONFIRM, centre, active, [this] { doButtonConfigConfirm(); });

    // Gives the box the next place in the drawing order at each drawing, after the popup's art.
    if (platform::Node* const box = graphics->layer->findByTag(BOX_NOTICE))
        graphics->layer->reorder(*box, graphics->drawOrder++);
}

void LobbyGuildMain::doButtonUpDown(int arrow) {
    switch (arrow) {
        case LEVEL_DOWN: levelLimitCopy = std::max(levelLimitCopy - 1, lowestLimit); return;
        case LEVEL_UP: levelLimitCopy = std::min(levelLimitCopy + 1, highestLimit); return;
        // Any other arrow steps the join type forward. With two types that equals stepping back: 1
        // becomes (1 + 1) % 2 = 0.
        default: joinTypeCopy = (joinTypeCopy + 1) % joinTypes;
    }
}

// ---- Each option has a request of its own, which waits for the reply to the one before ----

void LobbyGuildMain::doButtonConfigConfirm() {
    // Guards against a second chain while a reply is awaited. The chain itself goes on past this
    // test, by calling sendChangedOption() directly.
    if (!NetworkManager::Instance()->isRequestOut()) sendChangedOption();
}

void LobbyGuildMain::sendChangedOption() {
    NetworkManager* const network = NetworkManager::Instance();
    // The reply stores these values, not the current copies. If 10 was sent as the limit and the
    // player has since moved it to 11, 10 is stored, and the next round finds the difference and
    // sends 11.
    const Options edited{joinTypeCopy, levelLimitCopy, boxes().noticeText};
    const auto await = [&](Option option) {
        network->setPostAction(LobbyManager::actionOf(&LobbyGuildMain::doNetConfigOk, option, edited));
    };

    if (edited.joinType != guild.joinType) {
        network->SendChangeGuildJoinTypeRequest(edited.joinType);
        await(OPTION_JOIN_TYPE);
    } else if (edited.levelLimit != guild.joinLevelLimit) {
        network->SendChangeGuildJoinLevelLimitRequest(edited.levelLimit);
        await(OPTION_LEVEL_LIMIT);
    } else if (edited.notice != guild.notice) {
        network->SendUpdateNoticeRequest(edited.notice);
        await(OPTION_NOTICE);
    } else {
        doButtonHideOption();
    }
}

void LobbyGuildMain::doNetConfigOk(Option option, Options sent) {
    switch (option) {
        case OPTION_JOIN_TYPE: guild.joinType = sent.joinType; break;
        case OPTION_LEVEL_LIMIT: guild.joinLevelLimit = sent.levelLimit; break;
        case OPTION_NOTICE: guild.notice = std::move(sent.notice); break;
    }
    // The chain stops if the popup was closed or the guild lost meanwhile; options not yet sent
    // are then left unsent.
    if (subState == POPUP_OPTIONS && guild.id != 0) sendChangedOption();
}
