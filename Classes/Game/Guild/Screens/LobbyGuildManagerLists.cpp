/*
 * Shows guilds in three tabs, the paged list, the search results and the player's own
 * applications, and handles joining, applying and cancelling. The current tab decides which list
 * shownCount and shownGuild read, and the scroll, the rows and the selection all go through these
 * two. Buttons that need the server send a request and set a follow-up action, which refits the
 * scroll or acts on the answer. The page number changes before its request goes out, so the error
 * actions have to put it back.
 */
#include <algorithm>

#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/PlainText.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Log.h"

// The three lists of guilds, and how the player joins one.

namespace {

enum Text {
    TEXT_FIRST_TAB = 740,
    TEXT_OPEN_TO_ALL = 744,
    TEXT_NEEDS_APPROVAL = 745,
    TEXT_JOINED = 746,
    TEXT_APPLIED = 747,
    TEXT_WAITING = 768,
    TEXT_CANCEL = 769,
};

enum PageArt {
    ROW_PAGE = 1,
    FRAME_BACKGROUND = 0,
    FRAME_PANELS = 1,     // its area is the list's window
    FRAME_FIRST_TAB = 6,  // two for each: plain, and current
    OBJECT_TAB_TEXT = 1,
};

// In ROW_GUILD_LIST.
enum ListArt {
    FRAME_INFO = 3,
    OBJECT_INFO_NAME = 1,
    OBJECT_INFO_LEVEL = 2,
    OBJECT_INFO_MEMBERS = 3,
    OBJECT_INFO_JOIN_TYPE = 4,
    OBJECT_INFO_EMBLEM = 9,

    OBJECT_SEARCH_TEXT = 2,
    FRAME_SEARCH_SIGN = 13,
    FRAME_SEARCH_KEY = 14,

    FRAME_BAR = 15,
    FRAME_TITLE = 16,
    OBJECT_TITLE = 0,
    OBJECT_EMBLEM = 2,
    FRAME_DETAILS = 17,
    OBJECT_MEMBERS = 0,
    OBJECT_STATUS = 2,
    FRAME_APPLY = 18,
    FRAME_JOIN = 20,
    FRAME_CANCEL = 21,

    FRAME_PREVIOUS_PAGE = 27,
    FRAME_NEXT_PAGE = 28,
};

enum JoinType { OPEN_TO_ALL = 0, NEEDS_APPROVAL = 1 };

constexpr int mostMembers = 30;

// In units of the art.
constexpr float backgroundWidth = 640;
constexpr float rowHeight = 120;
constexpr float rowGap = 5;

constexpr float infoEmblemSize = 0.7f;
constexpr float rowEmblemSize = 0.8f;

std::string joinTypeText(const GuildListInfo& guild) {
    // A join type other than these two gets an empty text, while drawListRow still offers
    // FRAME_APPLY for such a guild.
    if (guild.joinType != OPEN_TO_ALL && guild.joinType != NEEDS_APPROVAL) return "";
    return KSGraphics::Instance()->getStrData(guild.joinType == OPEN_TO_ALL ? TEXT_OPEN_TO_ALL
                                                                            : TEXT_NEEDS_APPROVAL);
}

std::string levelText(const GuildListInfo& guild) { return "Lv." + std::to_string(guild.level); }

}  // namespace

// ---- What is listed ----

int LobbyGuildManager::shownCount() const {
    if (tab == TAB_APPLICATIONS) return static_cast<int>(applications.size());
    return static_cast<int>((tab == TAB_SEARCH ? searchResults : guilds).size());
}

const GuildListInfo& LobbyGuildManager::shownGuild(int row) const {
    // Has to pick the list in the same way as shownCount. The row is not checked here, so callers
    // keep it below shownCount().
    if (tab == TAB_APPLICATIONS) return *applications[row];
    return *(tab == TAB_SEARCH ? searchResults : guilds)[row];
}

bool LobbyGuildManager::isWaitGuild(uint64_t guildId) const {
    return std::ranges::any_of(applications, [=](const auto& guild) { return guild->id == guildId; });
}

void LobbyGuildManager::guildListDelete() {
    guilds.clear();
    searchResults.clear();
    applications.clear();
}

void LobbyGuildManager::setScrollList() {
    const Rect window = graphics->placedArea(guildAni, ROW_PAGE, FRAME_PANELS, graphics->screenCentre);
    graphics->setScroll(scroll, window, shownCount(), rowHeight * graphics->aniScale, rowGap);
}

void LobbyGuildManager::setSignUpInTap(int newTab, bool selectFirst) {
    if (newTab == tab) return;
    removeEditBox(BOX_SEARCH);
    tab = newTab;
    // Needs the new tab to be set already, since shownCount depends on it.
    setScrollList();
    if (tab == TAB_SEARCH) addEditBox(BOX_SEARCH);
    if (tab != TAB_GUILDS || !selectFirst) return;

    // Cleared first because doButtonCampListSelect ignores row 0 of an empty list, which would
    // leave the former guild on display.
    selectedGuild.reset();
    doButtonCampListSelect(0);
}

void LobbyGuildManager::doButtonCampListSelect(int row) {
    if (row >= 0 && row < shownCount()) selectedGuild = shownGuild(row);
}

// ---- Drawing ----

void LobbyGuildManager::drawMenuSignUp(bool active) {
    const KSDrawGuard guard(*graphics);
    fadePageIn();
    // Stretches the background over the width of the screen whatever aniScale is: on a screen 1280
    // wide, an aniScale of 1 gives a size of 1280 / 640 = 2, and 1.6 gives 1.25. The panels after
    // it need size 1 again.
    graphics->setAniSize(graphics->screenWidth / (graphics->aniScale * backgroundWidth));
    graphics->drawAniOneFrameCenter(guildAni, ROW_PAGE, FRAME_BACKGROUND, nullptr);
    graphics->setAniSize(1);
    graphics->drawAniOneFrameCenter(guildAni, ROW_PAGE, FRAME_PANELS, nullptr);

    drawListTabs(active);
    if (selectedGuild) drawSelectedGuild();
    if (tab == TAB_SEARCH) drawSearchBar(active);
    // The lists change as answers arrive, so the scroll is fitted again before the rows are drawn;
    // otherwise drawListRow could ask shownGuild for a row past the end.
    if (scroll.itemCount != shownCount()) setScrollList();
    RowList::draw(scroll, scroll.clip, active, [&](int row, Vec2 pos) { drawListRow(row, pos, active); });
    if (tab == TAB_GUILDS) drawPageKeys(active);
}

void LobbyGuildManager::drawListTabs(bool active) {
    for (const int each : {TAB_GUILDS, TAB_SEARCH, TAB_APPLICATIONS}) {
        // For a tab numbered 1 this is frame 8, or 9 while it is current, and its caption is text
        // 741.
        const int frame = FRAME_FIRST_TAB + 2 * each + (each == tab ? 1 : 0);
        std::string caption = graphics->getStrData(TEXT_FIRST_TAB + each);
        if (each == TAB_APPLICATIONS) caption += "[" + std::to_string(applications.size()) + "]";
        graphics->setObjStr(guildAni, ROW_PAGE, frame, OBJECT_TAB_TEXT, caption);
        drawKey(ROW_PAGE, frame, active, [this, each] { setSignUpInTap(each, false); });
    }
}

void LobbyGuildManager::drawSelectedGuild() {
    // The caller has to make sure that a guild is selected, as there is no test here.
    const GuildListInfo& guild = *selectedGuild;
    const auto setText = [this](int object, const std::string& text) {
        graphics->setObjStr(guildAni, ROW_GUILD_LIST, FRAME_INFO, object, text);
    };
    setText(OBJECT_INFO_NAME, plainText(guild.name, longestName));
    setText(OBJECT_INFO_LEVEL, levelText(guild));
    setText(OBJECT_INFO_MEMBERS, std::to_string(guild.memberCount));
    setText(OBJECT_INFO_JOIN_TYPE, joinTypeText(guild));
    graphics->drawAniOneFrameCenter(guildAni, ROW_GUILD_LIST, FRAME_INFO, nullptr);
    drawCampIcon(graphics->getObjPos(guildAni, ROW_GUILD_LIST, FRAME_INFO, OBJECT_INFO_EMBLEM), guild.edge,
                 guild.symbol, infoEmblemSize);
}

void LobbyGuildManager::drawSearchBar(bool active) {
    graphics->setObjStr(guildAni, ROW_GUILD_LIST, FRAME_SEARCH_BAR, OBJECT_SEARCH_TEXT,
                        plainText(searchText, longestName));
    graphics->drawAniOneFrameCenter(guildAni, ROW_GUILD_LIST, FRAME_SEARCH_BAR, nullptr);
    for (const int frame : {FRAME_SEARCH_SIGN, FRAME_SEARCH_KEY})
        drawKey(ROW_GUILD_LIST, frame, active, [this] { doButtonSearch(); });
}

void LobbyGuildManager::drawPageKeys(bool active) {
    if (page > 0) drawKey(ROW_GUILD_LIST, FRAME_PREVIOUS_PAGE, active, [this] { doButtonPrevGuildList(); });
    if (page < pageCount - 1)
        drawKey(ROW_GUILD_LIST, FRAME_NEXT_PAGE, active, [this] { doButtonNextGuildList(); });
}

void LobbyGuildManager::drawListRow(int row, Vec2 pos, bool active) {
    const GuildListInfo& guild = shownGuild(row);
    const bool isWaiting = isWaitGuild(guild.id);
    const auto setText = [this](int frame, int object, const std::string& text) {
        graphics->setObjStr(guildAni, ROW_GUILD_LIST, frame, object, text);
    };
    // All rows share the same frames of the art, so a row's texts have to be set before it is
    // drawn, and the next row overwrites them.
    setText(FRAME_TITLE, OBJECT_TITLE, levelText(guild) + "  " + plainText(guild.name, longestName));
    setText(FRAME_DETAILS, OBJECT_MEMBERS,
            std::to_string(guild.memberCount) + "/" + std::to_string(mostMembers));
    setText(FRAME_DETAILS, OBJECT_STATUS,
            isWaiting ? graphics->getStrData(TEXT_WAITING) : joinTypeText(guild));
    for (const int frame : {FRAME_BAR, FRAME_TITLE, FRAME_DETAILS})
        graphics->drawAniOneFrame(guildAni, pos, ROW_GUILD_LIST, frame, nullptr);
    drawCampIcon(graphics->getObjPos(guildAni, ROW_GUILD_LIST, FRAME_TITLE, OBJECT_EMBLEM, &pos), guild.edge,
                 guild.symbol, rowEmblemSize);

    const auto select = [this, row](int) { doButtonCampListSelect(row); };
    graphics->drawEmptyButton(guildAni, ROW_GUILD_LIST, FRAME_BAR, pos, select, active, &scroll);

    // A waiting application comes before the join type, so an applicant gets the cancel key even
    // if the guild is open to all.
    const int key = isWaiting ? FRAME_CANCEL : guild.joinType == OPEN_TO_ALL ? FRAME_JOIN : FRAME_APPLY;
    // The id, unlike the row, still names the same guild if the list changes.
    const auto press = [this, isWaiting, id = guild.id](int) {
        isWaiting ? doButtonJoinCancelPopup(id) : doButtonGuildJoin(id);
    };
    graphics->drawButton(guildAni, ROW_GUILD_LIST, key, key, pos, press, active, &scroll);
}

// ---- Pages and searches ----

// The last page is found by asking for the one after it.
void LobbyGuildManager::doButtonNextGuildList() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildListRequest(++page);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::setScrollList),
                           LobbyManager::actionOf(&LobbyGuildManager::doNetNextPageError));
}

void LobbyGuildManager::doNetNextPageError() {
    // A refusal is taken to mean that there is no such page. Pages count from 0, so its number is
    // also the count: from page 2 the request is for 3, the refusal sets pageCount to 3 and page
    // goes back to 2, where 2 < 3 - 1 fails and drawPageKeys leaves out the next key. Other errors
    // only step back, so the player can try again.
    if (NetworkManager::Instance()->isRefused()) pageCount = page;
    --page;
}

void LobbyGuildManager::doButtonPrevGuildList() {
    if (page == 0) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildListRequest(--page);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::setScrollList),
                           LobbyManager::actionOf(&LobbyGuildManager::doNetPrevPageError));
}

// Undoes the step taken before the request, so that page matches the list on display again.
void LobbyGuildManager::doNetPrevPageError() { ++page; }

void LobbyGuildManager::doButtonSearch() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendSearchGuildRequest(searchText);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::setScrollList));
}

// ---- Joining ----

void LobbyGuildManager::doButtonGuildJoin(uint64_t guildId) {
    if (!checkGuildActionTime()) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendJoinGuildRequest(guildId);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::doNetGuildJoinOk));
}

void LobbyGuildManager::doNetGuildJoinOk() {
    // This runs both when the guild takes the player at once and when it only notes an
    // application, so joinResult has to tell which it was. Another value is logged and brings no
    // popup.
    if (joinResult == JOINED)
        return PopupManager::tell(TEXT_JOINED, LobbyManager::actionOf(&LobbyGuildManager::enterGuild));
    if (joinResult != APPLIED)
        return platform::logAssertion("Classes/Game/LobbyGuildManager", __func__, __LINE__);

    PopupManager::tell(TEXT_APPLIED, [] {
        NetworkManager* const network = NetworkManager::Instance();
        network->SendGuildWaiterInfoRequest();
        // No follow-up is needed for the scroll: if the number of applications changes,
        // drawMenuSignUp fits it again.
        network->setPostAction(nullptr);
    });
}

void LobbyGuildManager::doButtonJoinCancelPopup(uint64_t guildId) {
    PopupManager::ask(TEXT_CANCEL, LobbyManager::actionOf(&LobbyGuildManager::doButtonJoinCancel, guildId));
}

void LobbyGuildManager::doButtonJoinCancel(uint64_t guildId) {
    // The applications can have changed while the question was open, so only one that is still
    // listed is cancelled.
    if (!isWaitGuild(guildId)) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCancelGuildWaiterRequest(guildId);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::doNetJoinCancelOk, guildId));
}

void LobbyGuildManager::doNetJoinCancelOk(uint64_t guildId) {
    // This also gives the guild its join or apply key back in the other two tabs, since
    // drawListRow asks isWaitGuild each time.
    std::erase_if(applications, [=](const auto& guild) { return guild->id == guildId; });
    setScrollList();
}
