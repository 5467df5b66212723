/*
 * Picks for the menu buttons whether they show as open, locked or in their opening animation, and
 * turns a press into a new lobby state, a popup or a request to the server. Locked buttons still
 * take presses: the handler checks the lock again and does not let the player through. The battle
 * modes come from one table that drawing and pressing both read, so the two agree on content and
 * order. A guide quest goes through the same two press handlers and thus meets the same locks as
 * the player.
 */
#include <algorithm>
#include <array>
#include <functional>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyBattleMode.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// The two rows of buttons along the bottom, which lead to the rest of the game.

namespace {

// Of "lobby". Each button stands on the point where it is drawn.
enum MenuArt {
    ROW_CAMPAIGN = 13,
    ROW_SHOP = 14,
    ROW_INVENTORY = 18,
    ROW_GUILD = 21,
    ROW_HEROES = 29,
    ROW_UNITS = 31,
    ROW_HERO_BATTLE = 36,
    ROW_CAMP_BATTLE = 37,
    ROW_BOSS_DUNGEON = 38,
    ROW_WORLD_BOSS = 39,
    ROW_INFINITY = 44,

    ROW_LOCKED = 41,
    OBJECT_LOCKED_NAME = 1,
    OBJECT_LOCKED_UNTIL = 3,

    ROW_OPENING = 42,
    OBJECT_OPENING_NAME = 9,
};

enum Text {
    TEXT_STAGE = 4,
    TEXT_SHOP = 91,
    TEXT_HERO_BATTLE = 92,
    TEXT_LEVEL = 215,
    TEXT_CAMP_BATTLE = 253,
    TEXT_BOSS_DUNGEON = 254,
    TEXT_WORLD_BOSS = 400,
    TEXT_GUILD = 691,
    TEXT_GUILD_NOT_LOADED = 774,
    TEXT_INFINITY = 782,
};
constexpr int dialogueModeClosed = 236;

// Of the account's lobbyMenuOpening.
enum OpeningMenu { OPENING_GUILD = 0, OPENING_SHOP = 3 };

// Lengths of the layout, x aniScale. On a screen narrower than this the buttons shrink.
constexpr float fullWidth = 1280;

constexpr float heroSize = 0.7f;
constexpr float narrowHeroSize = 0.63f;
// Taken from the wide size, so it stays 42 on a narrow screen while the steps between the buttons
// shrink from 84 to 75.6.
constexpr float heroMargin = 60 * heroSize;
constexpr float heroStep = 120;  // x their size
constexpr Vec2 heroBadgePlace{37, -40};

constexpr int largeButtons = 3;  // the first of the battle menu
constexpr float largeSize = 0.8f;
constexpr float smallSize = 0.65f;
constexpr float narrowSmallSize = 0.5525f;
constexpr float battleMargin = 120 * smallSize;
// A small button thus steps 104 on a wide screen and 88.4 on a narrow one; a large one steps 144
// on both.
constexpr float battleStep = 160;  // x their size, but for the large ones
constexpr float largeStep = battleStep * 0.9f;

// Both sides are in pixels: at an aniScale of 2 a screen below 2560 is cramped, and one of exactly
// 2560 is not.
bool isCramped(const KSGraphics& graphics) { return graphics.screenWidth < fullWidth * graphics.aniScale; }

// What drawing and entering a battle mode need to know. The two member pointers belong together:
// enterBattleMode tests enter alone and then uses entered, so set both or neither.
struct BattleMode {
    int content;
    int row;
    int name;
    // Null for a mode whose lobby needs nothing from the server.
    void (NetworkManagerBase::*enter)();
    void (LobbyBattleMode::*entered)();
};

// The entries stand in the order of the menu constants from MENU_CAMP_BATTLE on, since the index
// is just the distance from it. Nothing checks the range here, so callers must pass a menu from
// there up to below BATTLE_MENUS. An entry too many does not compile, but one too few leaves a
// zeroed entry at the end.
const BattleMode& battleMode(int menu) {
    static constexpr std::array<BattleMode, LobbyMain::BATTLE_MENUS - LobbyMain::MENU_CAMP_BATTLE> modes{{
        {CONTENT_CAMP_BATTLE, ROW_CAMP_BATTLE, TEXT_CAMP_BATTLE,
         &NetworkManagerBase::SendEnterCampBattleRequest, &LobbyBattleMode::doNetCampBattleOk},
        {CONTENT_WORLD_BOSS, ROW_WORLD_BOSS, TEXT_WORLD_BOSS, &NetworkManagerBase::SendEnterShareBossRequest,
         &LobbyBattleMode::doNetWorldBossBattleOk},
        {CONTENT_HERO_BATTLE, ROW_HERO_BATTLE, TEXT_HERO_BATTLE,
         &NetworkManagerBase::SendEnterMuhanWarRequest, &LobbyBattleMode::doNetHeroBattleOk},
        {CONTENT_BOSS_DUNGEON, ROW_BOSS_DUNGEON, TEXT_BOSS_DUNGEON,
         &NetworkManagerBase::SendEnterBossDungeonRequest, &LobbyBattleMode::doNetBossDungeonBattleOk},
        {CONTENT_INFINITY, ROW_INFINITY, TEXT_INFINITY, nullptr, nullptr},
    }};
    return modes[menu - LobbyMain::MENU_CAMP_BATTLE];
}

}  // namespace

// ---- What both menus share ----

void LobbyMain::drawLockedMenu(Vec2 pos, int name, const std::string& until, ButtonAction action,
                               bool active) {
    // Locked buttons share these two text objects, so both have to be set anew before each is
    // drawn.
    graphics->setObjStr(lobbyAni, ROW_LOCKED, 0, OBJECT_LOCKED_NAME, graphics->getStrData(name));
    graphics->setObjStr(lobbyAni, ROW_LOCKED, 0, OBJECT_LOCKED_UNTIL, until);
    graphics->drawButton(lobbyAni, ROW_LOCKED, 0, 0, pos, std::move(action), active);
}

// Sets its own size over the one the caller chose: a locked mode is drawn at 0.8 even where the
// open one would have 0.65. The step to the next button stays that of the caller.
void LobbyMain::drawLockedContent(Vec2 pos, int content, int name, ButtonAction action, bool active) {
    const KSDrawGuard guard(*graphics);
    graphics->setAniShader(AniShader::Gray);
    graphics->setAniSize(largeSize);
    const std::string level = std::to_string(account->getBattleContentsOpenLevel(content));
    drawLockedMenu(pos, name, level + graphics->getStrData(TEXT_LEVEL), std::move(action), active);
}

// Not a plain question: when the content is closed it also tells the player at which level it
// opens. It suits a press, while drawing asks the account directly.
bool LobbyMain::checkContentOpen(int content) const {
    if (account->getBattleContentsOpen(content)) return true;
    LobbyManager::Instance()->tellWhenItOpens(dialogueModeClosed,
                                              account->getBattleContentsOpenLevel(content));
    return false;
}

// Returns true once the animation has ended, which the callers use to clear their opening flag.
// The empty button over the animation makes the menu answer to presses while it still plays.
bool LobbyMain::drawOpeningMenu(Vec2 pos, int row, int name, ButtonAction action, bool active) {
    graphics->setObjStrAllFrame(lobbyAni, ROW_OPENING, OBJECT_OPENING_NAME, graphics->getStrData(name));
    const bool ended = drawAni(lobbyAni, pos, ROW_OPENING, &account->lobbyMenuTicker);
    graphics->drawEmptyButton(lobbyAni, row, 0, pos, std::move(action), active);
    return ended;
}

// ---- The hero menu ----

void LobbyMain::drawHeroMenu(bool active) {
    const float scale = graphics->aniScale;
    const float size = isCramped(*graphics) ? narrowHeroSize : heroSize;
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    // On a wide screen at scale 1 menu 2 stands at 42 + 2 * 84 = 210, on a narrow one at 42 + 2 *
    // 75.6 = 193.2.
    const auto placeOf = [&](int menu) {
        return Vec2{(heroMargin + menu * heroStep * size) * scale, graphics->screenHeight};
    };

    // The position in this array is passed on as the menu number, so the order has to match the
    // cases of doButtonHeroMenu.
    constexpr std::array rows{ROW_HEROES, ROW_UNITS, ROW_INVENTORY};
    for (int menu = 0; menu < std::ssize(rows); ++menu) {
        graphics->drawAniButton(
            lobbyAni, rows[menu], rows[menu], placeOf(menu), [this, menu](int) { doButtonHeroMenu(menu); },
            active);
    }
    drawShopMenu(placeOf(MENU_SHOP), active);

    // Last, since a badge reaches over the next button.
    const bool hasFreeChest =
        LobbyManager::Instance()->areShopsOpen() && (account->canFreeChest(0) || account->canFreeChest(1));
    // Same order as the buttons, with the shop as the fourth. Its badge also requires open shops,
    // so a free chest puts no badge on a locked shop.
    const std::array badges{account->badges.hero, account->badges.unit, account->badges.item, hasFreeChest};
    for (int menu = 0; menu < std::ssize(badges); ++menu) {
        if (!badges[menu]) continue;
        graphics->drawAniOneFrame(graphics->badgeAni, placeOf(menu) + heroBadgePlace * scale,
                                  COMMON_ROW_BADGE, 0, nullptr);
    }
}

void LobbyMain::drawShopMenu(Vec2 pos, bool active) {
    const auto action = [this](int) { doButtonHeroMenu(MENU_SHOP); };
    // A reference into the account, so the flag is cleared there in the very frame in which the
    // animation ends. While it is set, it goes before the question whether the shops are open.
    if (bool& opening = account->lobbyMenuOpening[OPENING_SHOP]) {
        opening = !drawOpeningMenu(pos, ROW_SHOP, TEXT_SHOP, action, active);
    } else if (LobbyManager::Instance()->areShopsOpen()) {
        graphics->drawAniButton(lobbyAni, ROW_SHOP, ROW_SHOP, pos, action, active);
    } else {
        const std::string stage = std::to_string(LobbyManager::shopsOpenAfter);
        drawLockedMenu(pos, TEXT_SHOP, graphics->getStrData(TEXT_STAGE) + " " + stage, action, active);
    }
}

void LobbyMain::doButtonHeroMenu(int menu) {
    LobbyManager* const lobby = LobbyManager::Instance();
    switch (menu) {
        case MENU_HEROES: return lobby->setState(LOBBY_HEROES, true);
        case MENU_UNITS: return lobby->setState(LOBBY_UNITS, true);
        case MENU_INVENTORY: return lobby->doShowInven();
        case MENU_SHOP:
            if (lobby->checkShopsOpen()) return doNetGetShopInfoOk();
            // Quest moves to the shop keep their id through the press. If it stayed set behind a
            // closed shop, procGuideQuestMove would press the button again at its next call.
            lobby->guideQuestMove = LobbyManager::noMove;
    }
}

void LobbyMain::doNetGetShopInfoOk() { LobbyManager::Instance()->doShowShop(); }

// ---- The battle menu ----

void LobbyMain::drawBattleMenu(bool active) {
    const float small = isCramped(*graphics) ? narrowSmallSize : smallSize;
    // Starts at the right edge and walks left. On a wide screen of 1280 at scale 1 the first five
    // buttons stand at 1202, 1058, 914, 770 and 666.
    Vec2 pos{graphics->screenWidth - battleMargin * graphics->aniScale, graphics->screenHeight};
    for (int menu = 0; menu < BATTLE_MENUS; ++menu) {
        const bool isLarge = menu < largeButtons;
        const KSDrawGuard guard(*graphics);
        graphics->setAniSize(isLarge ? largeSize : small);
        drawBattleButton(menu, pos, active);
        pos.x -= (isLarge ? largeStep : battleStep * small) * graphics->aniScale;
    }
}

void LobbyMain::drawBattleButton(int menu, Vec2 pos, bool active) {
    const auto action = [this, menu](int) { doButtonBattleMenu(menu); };
    const auto drawOpen = [&](int row, bool badge) {
        graphics->drawAniButton(lobbyAni, row, row, pos, action, active, nullptr, badge);
    };
    // The campaign and the guild have no entry in the table of modes, so both must return before
    // battleMode is asked.
    if (menu == MENU_CAMPAIGN) return drawOpen(ROW_CAMPAIGN, false);
    if (menu == MENU_GUILD) {
        bool& opening = account->lobbyMenuOpening[OPENING_GUILD];
        if (!opening) return drawOpen(ROW_GUILD, false);
        opening = !drawOpeningMenu(pos, ROW_GUILD, TEXT_GUILD, action, active);
        return;
    }

    const BattleMode& mode = battleMode(menu);
    if (account->getBattleContentsOpen(mode.content))
        return drawOpen(mode.row, account->canBattleContents(mode.content));

    drawLockedContent(pos, mode.content, mode.name, action, active);
}

void LobbyMain::doButtonBattleMenu(int menu) {
    if (menu == MENU_CAMPAIGN) return enterCampaign();
    if (menu == MENU_GUILD) return enterGuild();
    // This range check is what keeps the unchecked index in battleMode within its table.
    if (menu >= MENU_CAMP_BATTLE && menu < BATTLE_MENUS) enterBattleMode(menu);
}

// The map shows for a moment, then the current stage's own screen opens over it.
void LobbyMain::enterCampaign() {
    // The choice is kept per chapter, so eliteMode is set again from the current chapter's entry
    // on every way in.
    account->eliteMode = account->eliteChoice[account->get(ACCOUNT_CHAPTER)];
    account->saveForNet();

    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setState(LOBBY_STAGE_SELECT, true);
    lobby->focusCurrentStage();
}

// An id of 0 means no guild and leads to the search. With a guild whose member list is still
// empty, the state stays as it is and a message appears; procGuideQuestMove relies on being able
// to see that in the state.
void LobbyMain::enterGuild() {
    LobbyManager* const lobby = LobbyManager::Instance();
    if (account->guild.id == 0) return lobby->setState(LOBBY_GUILD_SEARCH, true);
    if (!account->guild.members.empty()) return lobby->setState(LOBBY_GUILD_MAIN, true);
    PopupManager::tell(TEXT_GUILD_NOT_LOADED);
}

void LobbyMain::enterBattleMode(int menu) {
    LobbyManager* const lobby = LobbyManager::Instance();
    const BattleMode& mode = battleMode(menu);
    if (!checkContentOpen(mode.content)) return;
    // A mode without a request changes the screen at once. For the others the state does not
    // change here: that is left to the mode's entered handler, handed over below as the post
    // action.
    if (!mode.enter) return lobby->setState(LOBBY_INFINITY, true);

    NetworkManager* const network = NetworkManager::Instance();
    std::invoke(mode.enter, network);
    network->setPostAction(LobbyManager::actionOf(mode.entered));
}

void LobbyMain::doNetHeroBattleOk() { LobbyManager::Instance()->setState(LOBBY_HERO_BATTLE, true); }

// ---- A guide quest presses a button for the player ----

void LobbyMain::procGuideQuestMove() {
    constexpr auto heroMenu = &LobbyMain::doButtonHeroMenu;
    constexpr auto battleMenu = &LobbyMain::doButtonBattleMenu;
    // The screen behind the button may have more to do. Of the guild's, only the main one has.
    enum Then { ENDS, GOES_ON, IN_GUILD };
    // Quest ids with the press that serves them. GOES_ON leaves guideQuestMove set after the
    // press, so that the screen behind the button can still read it.
    static constexpr struct Move {
        int id;
        void (LobbyMain::*press)(int);
        int menu;
        Then then;
    } moves[] = {
        {11, heroMenu, MENU_SHOP, GOES_ON},       {12, heroMenu, MENU_SHOP, GOES_ON},
        {13, battleMenu, MENU_INFINITY, ENDS},    {14, heroMenu, MENU_HEROES, ENDS},
        {15, heroMenu, MENU_HEROES, ENDS},        {18, heroMenu, MENU_HEROES, GOES_ON},
        {19, heroMenu, MENU_HEROES, GOES_ON},     {21, battleMenu, MENU_HERO_BATTLE, ENDS},
        {22, heroMenu, MENU_HEROES, ENDS},        {23, battleMenu, MENU_GUILD, ENDS},
        {24, battleMenu, MENU_GUILD, IN_GUILD},   {25, battleMenu, MENU_GUILD, IN_GUILD},
        {26, battleMenu, MENU_CAMP_BATTLE, ENDS}, {27, heroMenu, MENU_UNITS, GOES_ON},
        {29, battleMenu, MENU_WORLD_BOSS, ENDS},  {30, heroMenu, MENU_HEROES, ENDS},
        {31, heroMenu, MENU_SHOP, GOES_ON},
    };

    LobbyManager* const lobby = LobbyManager::Instance();
    // An id without an entry yields the end of the table and nothing is pressed. Away from the
    // home screen the id is kept, so the move is made once the player is back there.
    const Move* const move = std::ranges::find(moves, lobby->guideQuestMove, &Move::id);
    if (lobby->state != LOBBY_HOME || move == std::end(moves)) return;

    if (move->then == ENDS) lobby->guideQuestMove = LobbyManager::noMove;
    std::invoke(move->press, this, move->menu);
    // Can be checked only after the press, since enterGuild decides where it leads. Move 24
    // without a guild ends up in the search, and the id is dropped.
    if (move->then == IN_GUILD && lobby->state != LOBBY_GUILD_MAIN)
        lobby->guideQuestMove = LobbyManager::noMove;
}

void LobbyMain::doButtonGoGoldStorge() { LobbyManager::Instance()->setState(LOBBY_GOLD_STORAGE, true); }
