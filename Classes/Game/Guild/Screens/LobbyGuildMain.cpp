/*
 * Draws the guild's home screen anew each frame and routes its taps. paint() calls drawMain(),
 * which lays the map, the guild's figures, the content keys, the notice, the chat and the header
 * over one another, then the dimming and last the popup. subState tells which popup is up, and
 * while one is, the map and the content keys beneath it are inactive. Popups open through
 * openPopup(); once popupCanvas reports one as closed, procPopupClosed() picks what follows. Ways
 * on that need data first send a request and leave the change of screen to a post action.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildMain.h"

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/PlainText.h"
#include "net/NetworkManager.h"

// What lies over the map, the ways to other screens, and what the popups share.

using Battle::scaled;

namespace {

enum Text { TEXT_TITLE = 726, TEXT_DISMISSED = 751, TEXT_FIRED = 757 };

enum PanelArt {
    ROW_PANELS = 29,
    FRAME_INFO = 2,
    FRAME_EXP = 3,
    FRAME_INFO_TEXTS = 4,
    FRAME_OPTIONS = 5,
    FRAME_FIRST_CONTENT = 10,  // the others count down
    FRAME_NOTICE = 13,
    OBJECT_LEVEL = 0,
    OBJECT_NAME = 1,
    OBJECT_EXP = 2,
    OBJECT_NOTICE = 2,
};

enum GuideQuest { GUIDE_MISSION = 24, GUIDE_SUPPORT = 25 };

constexpr float popupDim = 0.7f;
constexpr float undimSpeed = 5;

// In units of the art.
constexpr Vec2 emblemPlace{50, 120};
constexpr float firstContentX = 90;  // from the right edge
constexpr float firstContentStep = 130;
constexpr float contentStep = 110;
constexpr float roomyScreen = 1280;
constexpr float noticeLead = 200;
constexpr float noticeWidth = 500;
constexpr float neverWrap = 10000;

constexpr float emblemSize = 0.8f;
constexpr float narrowContentSize = 0.9f;
constexpr float noticeFontSize = 0.4f;

// Keeps the missions badge off when every owned unit is already away, since the player could then
// send nobody.
bool hasFreeUnit() {
    return std::ranges::any_of(UserDataManager::Instance()->units, [](const auto& unit) {
        return unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_OWNED) && !unit->onGuildMission;
    });
}

// The lobby may have no such screen yet, in which case there are no boxes to remove.
void removeEditBoxes() {
    if (auto* const boxes = LobbyManager::Instance()->screen<LobbyGuildManager>())
        boxes->totalRemoveEditBox();
}

}  // namespace

// The guild is held by reference to the account's record, so a change there shows in the next
// frame without any copying.
LobbyGuildMain::LobbyGuildMain()
    : guild(UserDataManager::Instance()->guild),
      guildAni(graphics->loadAniData("guild", graphics->aniScale, true, false, true)),
      worldMapAni(graphics->findAnimation("worldmap")) {}

void LobbyGuildMain::init() {
    LobbyManager* const lobby = LobbyManager::Instance();
    subState = POPUP_NONE;
    resetFade(FADE_UNDIM, 1);
    initMap();
    lobby->chatInit();

    // Null while the account has no guild, so each use below checks it first. The badges are
    // worked out here and not while drawing. With no missions at all, all_of() is true and the
    // missions badge stays off.
    const GuildMember* const own = guild.ownMember;
    missionBadge = !std::ranges::all_of(guild.missions, &GuildMissionInfo::completed) && hasFreeUnit();
    bossBadge = own && own->bossBattlesToday < LobbyGuildBossBattleManager::battlesADay;
    // A member who has not yet reported his presence is taken to his own building at once. A
    // pending guide quest move goes first, because drawMain() may lead on to another screen for
    // it.
    if (own && !own->presenceDone && lobby->guideQuestMove == LobbyManager::noMove)
        doButtonShowBuildingInfo(own->user->userId);
}

void LobbyGuildMain::paint() {
    // While an answer from the server is awaited, everything is still drawn, but inactive.
    drawMain(!NetworkManager::Instance()->isWaiting());
    leaveWithoutGuild(*this);
}

void LobbyGuildMain::leaveWithoutGuild(const KSUICanvas& screen) {
    LobbyManager* const lobby = LobbyManager::Instance();
    // A screen that is no longer the lobby's current one must not redirect it. Guild id 0 means no
    // guild, and a visible message holds the move back until the player has closed it.
    const bool isOnTop = lobby->currentScreen == &screen && lobby->state == lobby->screenState();
    if (isOnTop && UserDataManager::Instance()->guild.id == 0 && !PopupManager::Instance()->isVisible())
        lobby->setState(LOBBY_HOME, false);
}

void LobbyGuildMain::drawMain(bool active) {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBackMain(); });

    const bool isOnTop = active && subState == POPUP_NONE;
    drawMap(isOnTop);
    drawGuildInfo(isOnTop);
    drawContents(isOnTop);
    drawNotice();
    lobby->drawChat(isOnTop);
    lobby->chatEditBoxProc();
    lobby->drawLobbyHeader(true, graphics->getStrData(TEXT_TITLE));
    drawFade();
    drawPopup(active);
    // A key pressed during this frame may already have changed the lobby's state. The drag area
    // and the guide quest then belong to the next screen and must be left alone.
    if (lobby->state != lobbyState) return;

    // Drags go to one list, and notices hand them to the chat also when it is covered.
    const Rect& list = subState == POPUP_LIST ? scroll.clip : lobby->scroll.clip;
    graphics->setScrollRect(list.x, list.y, list.width, list.height);
    // Comes last because it can itself change the screen or open a popup.
    if (active) procGuideQuestMove();
}

// ---- Over the map ----

void LobbyGuildMain::drawGuildInfo(bool active) {
    constexpr Vec2 corner{0, 0};
    const int exp = guild.get(GUILD_EXP);
    const int needed = guild.get(GUILD_NEXT_EXP);
    const auto drawText = [&](int object, const std::string& text) {
        graphics->drawAniOneObjStr(guildAni, corner, ROW_PANELS, FRAME_INFO_TEXTS, object, text, nullptr);
    };

    const KSDrawGuard guard(*graphics);
    graphics->fntSetLineWidth(neverWrap);
    graphics->drawAniOneFrame(guildAni, corner, ROW_PANELS, FRAME_INFO, nullptr);
    drawText(OBJECT_LEVEL, "Lv." + std::to_string(guild.get(GUILD_LEVEL)));
    drawText(OBJECT_NAME, plainText(guild.name, LobbyGuildManager::longestName));
    // Only the master gets the key to the options; ownMember may be null, so it is tested first.
    if (guild.ownMember && guild.ownMember->role == GUILD_MASTER)
        drawKey(ROW_PANELS, FRAME_OPTIONS, corner, active, [this] { doButtonOption(); });

    // The clip has to be set just before the filled gauge is drawn and lifted right after it, or
    // the text and the emblem below would be cut off too.
    graphics->setGaugeClip(guildAni, ROW_PANELS, FRAME_INFO, corner,
                           Battle::share(static_cast<float>(exp), static_cast<float>(needed)));
    graphics->drawAniOneFrame(guildAni, corner, ROW_PANELS, FRAME_EXP, nullptr);
    graphics->reSetClip();
    drawText(OBJECT_EXP, std::to_string(exp) + "/" + std::to_string(needed));
    LobbyGuildManager::drawCampIcon(emblemPlace * graphics->aniScale, guild, emblemSize);
}

void LobbyGuildMain::drawContents(bool active) {
    const float size = graphics->screenWidth < scaled(roomyScreen) ? narrowContentSize : 1;
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);

    // Places run leftward from the right edge. On a roomy screen the keys stand 90, 220, 330, 440
    // and 550 units from it; on a narrower one the steps shrink with the keys, to 117 and 99,
    // giving 90, 207, 306, 405 and 504.
    Vec2 place{graphics->screenWidth - scaled(firstContentX), graphics->screenHeight};
    for (int content = 0; content < CONTENTS; ++content) {
        // From frame 10 for the lands down to frame 6 for the members, so a new content would need
        // the frame below that.
        const int frame = FRAME_FIRST_CONTENT - content;
        graphics->drawButton(
            guildAni, ROW_PANELS, frame, frame, place, [this, content](int) { doButtonContents(content); },
            active, nullptr, content == CONTENT_MISSIONS && missionBadge);
        place.x -= scaled(content == 0 ? firstContentStep : contentStep) * size;
    }
}

void LobbyGuildMain::drawNotice() {
    // Without a notice not even its empty frame is drawn.
    if (guild.notice.empty()) return;

    constexpr Vec2 corner{0, 0};
    const Vec2 place = graphics->getObjPos(guildAni, ROW_PANELS, FRAME_NOTICE, OBJECT_NOTICE, &corner);
    const KSDrawGuard guard(*graphics);
    graphics->drawAniOneFrame(guildAni, corner, ROW_PANELS, FRAME_NOTICE, nullptr);
    graphics->fntSetSize(noticeFontSize);
    graphics->setColor(0xffffff);
    // noticeOffset is a field, not a local, so that the moving text can carry on from one frame to
    // the next.
    graphics->drawMovingString(place.x - scaled(noticeLead), place.y, scaled(noticeWidth),
                               plainText(guild.notice, LobbyGuildManager::longestLine), noticeOffset,
                               ALIGN_VCENTER);
}

// ---- Ways on, and back ----

void LobbyGuildMain::doButtonBackMain() {
    // Before the screen is left, so that no text box stays behind on the next one.
    removeEditBoxes();
    LobbyManager::Instance()->doButtonHeader(LobbyManager::HEADER_BACK);
}

// Nothing leads to the lands and the dungeon.
void LobbyGuildMain::doButtonContents(int content) {
    NetworkManager* const network = NetworkManager::Instance();
    switch (content) {
        case CONTENT_SHOP:
            network->SendGuildShopInfoRequest();
            // The shop opens only in the post action, after the request, while missions and
            // members need no answer and open at once.
            network->setPostAction(LobbyManager::actionOf(&LobbyGuildMain::doNetGoGuildCoinShopOk));
            return;
        case CONTENT_MISSIONS: return LobbyManager::Instance()->setState(LOBBY_GUILD_MISSION, true);
        case CONTENT_MEMBERS: return showMemberList();
    }
}

void LobbyGuildMain::doNetGoGuildCoinShopOk() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setState(LOBBY_ONE_SHOP, true);
    // Only after setState(), which brings up the shop's screen, can that screen be told to show
    // the guild's shop alone.
    lobby->screen<LobbyShopManager>()->doButtonOnlyOneShop(ITEM_SHOP_GUILD);
}

void LobbyGuildMain::doButtonBossBattle() { LobbyManager::Instance()->setState(LOBBY_GUILD_BOSS, true); }

void LobbyGuildMain::doButtonBossSupport() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildBossSupportInfoRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildMain::doNetBossSupportOk));
}

void LobbyGuildMain::doNetBossSupportOk() {
    LobbyManager::Instance()->setState(LOBBY_GUILD_BOSS_SUPPORT, true);
}

void LobbyGuildMain::procGuideQuestMove() {
    int& pending = LobbyManager::Instance()->guideQuestMove;
    // Moves meant for other screens stay pending, untouched.
    if (pending != GUIDE_MISSION && pending != GUIDE_SUPPORT) return;

    // The move is cleared before it is acted on, so it runs once and not in every frame.
    if (std::exchange(pending, LobbyManager::noMove) == GUIDE_MISSION)
        return doButtonContents(CONTENT_MISSIONS);
    // If the boss is not gathering support, the move is used up without leading anywhere.
    if (guild.boss && guild.boss->state == GUILD_BOSS_SUPPORT) doButtonBossSupport();
}

void LobbyGuildMain::setNotifyFired() { showLoss(TEXT_FIRED); }

void LobbyGuildMain::setNotifyDismiss() { showLoss(TEXT_DISMISSED); }

// Speaks up only while the lobby is in this screen's state; other screens for members can rely on
// leaveWithoutGuild(). The player leaves when he confirms the message.
void LobbyGuildMain::showLoss(int text) {
    if (LobbyManager::Instance()->state != lobbyState) return;
    PopupManager::tell(text, LobbyManager::actionOf(&LobbyGuildMain::doNotifyFiredOk));
}

void LobbyGuildMain::doNotifyFiredOk() {
    doButtonBackMain();
    // Drops an open popup directly, without procPopupClosed(), which might open another.
    subState = POPUP_NONE;
}

// ---- What the popups share ----

void LobbyGuildMain::openPopup(Popup popup, float dimSpeed) {
    // From the next drawMain() on, this alone makes the map and the keys beneath inactive.
    subState = popup;
    dim(dimSpeed);
    popupCanvas.openPopup();
}

void LobbyGuildMain::dim(float speed) { setFade(FADE_DIM, popupDim, speed); }

void LobbyGuildMain::undim() { setFade(FADE_UNDIM, 0, undimSpeed); }

void LobbyGuildMain::drawPopup(bool active) {
    const bool showsMember = subState == POPUP_MEMBER || subState == POPUP_OWN || subState == POPUP_DETAIL;
    // The guild clears selectedMember when he goes. His popup then vanishes at once, without its
    // closing animation, because both drawing it and procPopupClosed() would need him.
    if (showsMember && !selectedMember) {
        subState = POPUP_NONE;
        undim();
    }
    if (subState == POPUP_NONE) return;

    if (popupCanvas.popupShown) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(popupCanvas.popupScale);
        // Opacity follows the size while the popup grows or shrinks, but is capped: at a scale of
        // 1.1 it is still 1.
        graphics->setAlphaF(std::min(popupCanvas.popupScale, 1.0f));
        graphics->fntSetLineWidth(neverWrap);
        // The back key steps from the details to the member's popup, and closes the other popups.
        graphics->setBackButtonAction(
            [this](int) { subState == POPUP_DETAIL ? detailInfoHide() : doButtonHideDetailInfo(); }, active);
        switch (subState) {
            case POPUP_DETAIL: drawMemberDetailInfo(active); break;
            case POPUP_OPTIONS: drawOption(active); break;
            case POPUP_LIST: drawMemberList(active); break;
            // A member's popup and the player's own are drawn by the same method.
            default: drawMemberInfo(active);
        }
    }
    // Asked in each frame with a popup, even when nothing was drawn above; true means that it has
    // finished closing.
    if (popupCanvas.getPopupScale()) procPopupClosed();
}

void LobbyGuildMain::procPopupClosed() {
    // Cleared first, so that whatever opens below can set its own value without it being
    // overwritten.
    const int closed = std::exchange(subState, POPUP_NONE);
    if (closed == POPUP_LIST) return;
    if (closed == POPUP_OPTIONS)
        return LobbyManager::Instance()->screen<LobbyGuildManager>()->removeEditBox(BOX_NOTICE);
    // drawPopup() has checked selectedMember in this same frame.
    if (closed == POPUP_DETAIL) return doButtonShowBuildingInfo(selectedMember->user->userId);

    // Here a member's popup or the player's own has closed. Either its details were asked for and
    // come next, or it was reached from the list and leads back there; otherwise the map is free
    // again.
    if (popupCanvas.nextPopup != 0) {
        subState = POPUP_DETAIL;
        popupCanvas.showPopup(0);
    } else if (popupIndex == POPUP_LIST) {
        showMemberList();
    }
}

// Uses one frame for both looks of the key and drops the number that drawButton() hands to its
// action.
void LobbyGuildMain::drawKey(int row, int frame, Vec2 position, bool active, std::function<void()> action) {
    graphics->drawButton(guildAni, row, frame, frame, position, active,
                         [action = std::move(action)](int) { action(); });
}
