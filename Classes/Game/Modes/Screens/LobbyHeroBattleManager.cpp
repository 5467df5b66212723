/*
 * Draws the hero league's screen and carries its keys through to the server. The constructor fits
 * panels and art to the screen, init() resets the screen and may begin the announcement of a new
 * league, and paint() draws the main view with the popup named by subState on top. Standing, team
 * and rankers are read from account->heroBattle whenever they are needed. Keys that need an answer
 * send a request and leave the rest to a doNet... method, set as the action that follows.
 */
#include "Classes/Game/Modes/Screens/LobbyHeroBattleManager.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "Classes/Game/Modes/Screens/LeagueArt.h"
#include "Classes/Game/Shop/LobbyShopManager.h"
#include "engine/KSRandomUtility.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"
#include "platform/services/Settings.h"

using namespace LeagueArt;

namespace {

enum Text {
    TEXT_POINTS = 0,
    TEXT_TITLE = 92,
    TEXT_DECK_INCOMPLETE = 180,
    TEXT_POWER = 375,
    // The league's number is added to this, so league 3 has text 459.
    TEXT_FIRST_LEAGUE = 456,
    TEXT_RANK = 736,
};

enum StandingObject { OBJECT_EMBLEM = 0, OBJECT_LEAGUE = 1, OBJECT_RANK = 2, OBJECT_SCORE = 3 };
enum PlayerObject { OBJECT_NICKNAME = 1, OBJECT_ACCOUNT_LEVEL = 2 };
enum HeroObject { OBJECT_CLASS = 0, OBJECT_HERO_LEVEL = 1, OBJECT_EXP = 2 };
enum RankerObject { OBJECT_RANK_MARK = 5, OBJECT_FACE = 6 };
enum ValueObject { OBJECT_ENTRIES = 1, OBJECT_COINS = 1, OBJECT_POWER = 5 };
enum EmblemArt { FRAME_GOLDEN = 13, OBJECT_BACK = 0, OBJECT_RIM = 1 };  // of COMMON_ROW_ICON_FRAMES

constexpr int mirroredSubtype = 2;
constexpr int maps = 5;
constexpr float mapWidth = 4000;
constexpr int guideQuest = 21;

const std::string& figureName(const PlayerInfo& hero) {
    return DesignTables::getStrData(hero.get(PLAYER_ID), 0);
}

// Multiplies the scale stored in the set, so repeated calls add up: twice 1.2 makes 1.44. An
// object that does not exist is passed over.
void widen(KSAnimationInfo& ani, int row, int frame, int object, float factor) {
    if (KSAniObjInfo* const found = ani.objectAt(row, frame, object)) found->base.scaleX *= factor;
}

}  // namespace

LobbyHeroBattleManager::LobbyHeroBattleManager() { fitToScreen(); }

// Once only: it changes the set.
void LobbyHeroBattleManager::fitToScreen() {
    constexpr int backdropObjects = 9;
    const float width = graphics->screenWidth;
    const float room = graphics->getAreaW(mainAni, ROW_LEAGUE, artFloor.frame, 0);
    // Tight means that the floor's art takes more than half of the screen. The ranking panel then
    // keeps to the right edge and the deck is centred in what is left: a width of 1000 and a room
    // of 600 give 700 and 200, before the small shift of the deck. With a room of 400 they are the
    // centres of the halves, 750 and 250.
    const bool isTight = room > width / 2;
    rankingPanel = {isTight ? width - room / 2 : width * 3 / 4, graphics->screenCentre.y};
    deckPanel = {(isTight ? (width - room) / 2 : width / 4) + scaled(5), graphics->screenCentre.y};

    if (!mainAni) return;
    // Changes the very object whose width was measured as room, so the measuring has to come
    // first.
    if (isTight) widen(*mainAni, ROW_LEAGUE, artFloor.frame, 0, graphics->screenCentre.x / scaled(640));
    // Only screens wider than 1.8 to 1 need a broader backdrop: 1920 x 1080 stays as it is, while
    // 2400 x 1080 is widened.
    if (width <= 1.8f * graphics->screenHeight) return;
    for (int frame = 0; mainAni->frameAt(ROW_BACKDROP, frame); ++frame) {
        for (int object = 0; object < backdropObjects; ++object)
            widen(*mainAni, ROW_BACKDROP, frame, object, 1.2f);
    }
}

void LobbyHeroBattleManager::init() {
    undim();
    setState(0);
    subState = IDLE;
    resetTicker();
    setHeroAni(firstHero());

    HeroBattleInfo& record = account->heroBattle;
    // The league last announced is compared with the present one. During a tutorial the method
    // leaves before storing anything, so the difference remains and the announcement comes at a
    // later init().
    if (record.league == record.deck.league.league || DialogueManager::Instance()->isTutorialRunning())
        return;
    subState = ANNOUNCES_LEAGUE;
    announcement = ANNOUNCEMENT_LOADS;
    // Stored as the announcement opens and not when it ends, so the next init() finds both equal
    // and does not repeat it.
    record.league = record.deck.league.league;
    platform::Settings::Instance().setString("HEROBATTLELEGUETYPE", std::to_string(record.league));
}

// Lays the ranker list out again as well, since its length may have changed since the last visit.
void LobbyHeroBattleManager::setState(int newState) {
    state = newState;
    setScroll();
}

void LobbyHeroBattleManager::paint() {
    // The main view is drawn under each popup too, but its buttons are active only when there is
    // none.
    drawMain(subState == IDLE);
    switch (subState) {
        case SHOWS_REWARDS: return drawReward();
        case SHOWS_RANKER: return drawUserDeckInfo();
        case ANNOUNCES_LEAGUE: return drawShowLeagueType();
    }
}

void LobbyHeroBattleManager::drawMain(bool active) {
    graphics->resetButton();
    lobby().drawLobbyHeaderButton(active, true);
    drawAni(mainAni, deckPanel, ROW_BACKDROP, &tickers[TICKER_BACKDROP]);
    drawDeckPanel();
    drawRankingPanel(active);
    drawLeagueTabs(active);

    drawHeader(TEXT_TITLE);
    drawFade();
}

// ---- The player ----

PlayerInfo* LobbyHeroBattleManager::firstHero() const {
    // Slots count from 1. The first one filled decides whose figure is shown, so an empty slot 1
    // passes the place on to slot 2.
    for (int slot = 1; slot <= HeroBattleInfo::teamSize; ++slot) {
        if (PlayerInfo* const hero = account->heroBattle.deck.getSlot(slot)) return hero;
    }
    return nullptr;
}

// Loads the set ahead, so that the first drawing finds it. The result is not kept, because
// drawHeroAni() looks it up again. Without a hero only the ticker is reset.
void LobbyHeroBattleManager::setHeroAni(const PlayerInfo* hero) {
    if (hero) Battle::findOrLoad(figureName(*hero));
    tickers[TICKER_HERO].reset(-1);
}

void LobbyHeroBattleManager::drawDeckPanel() {
    NormalBattleInfo& deck = account->heroBattle.deck;
    const Vec2 centre = graphics->screenCentre;
    draw(artFloor, centre);
    write(artStanding, OBJECT_LEAGUE, leagueName());
    // Ranks are stored from 0 and shown from 1. The value is widened before the addition, so that
    // the largest one of a narrower type does not wrap to 0.
    write(artStanding, OBJECT_RANK,
          std::to_string(uint64_t{deck.league.rank} + 1) + graphics->getStrData(TEXT_RANK));
    write(artStanding, OBJECT_SCORE, amountText(deck.league.score) + graphics->getStrData(TEXT_POINTS));
    draw(artStanding, centre);
    drawEmblem(placeOf(artStanding, OBJECT_EMBLEM, centre));

    write(artTeam, OBJECT_POWER,
          graphics->getStrData(TEXT_POWER) + " " + fullAmountText(deck.getTotalPower()));
    draw(artTeam, deckPanel, &tickers[TICKER_TEAM]);
    write(artEntries, OBJECT_ENTRIES, triesText(ACCOUNT_HERO_BATTLE_LEFT, ACCOUNT_HERO_BATTLE_MAX));
    draw(artEntries, deckPanel);
    write(artPlayer, OBJECT_NICKNAME, account->nickname);
    write(artPlayer, OBJECT_ACCOUNT_LEVEL, "Lv." + std::to_string(account->get(ACCOUNT_LEVEL)));
    draw(artPlayer, deckPanel);

    drawHeroAni(deckPanel + Vec2{0, scaled(120)});
    // The slot's number is also that of its object in the team's art. Empty slots are handed on as
    // null.
    for (int slot = 1; slot <= HeroBattleInfo::teamSize; ++slot)
        lobby().drawPlayerIcon(placeOf(artTeam, slot, deckPanel), deck.getSlot(slot), 0.98f, true, false,
                               false);
}

// His set is looked up in each frame: any screen that has shown him may have freed it.
void LobbyHeroBattleManager::drawHeroAni(Vec2 pos) {
    PlayerInfo* const hero = firstHero();
    // drawMain() is also called beneath the deck's screen, and there the figure is left out along
    // with its experience.
    if (!hero || lobby().currentScreen != this) return;
    {
        const KSDrawGuard guard(*graphics);
        // The scale is stored in ten-thousandths: 12000 means 1.2. The lift of the figure below
        // grows with it, here to 120 scaled units.
        const float size = hero->get(PLAYER_SCALE) / 10000.0f;
        graphics->setAniSize(size);
        graphics->setAniCostume(hero->get(PLAYER_COSTUME));
        graphics->setAniFlip(hero->get(PLAYER_SUBTYPE) == mirroredSubtype);
        drawAni(Battle::findOrLoad(figureName(*hero)), pos.x, pos.y - scaled(100) * size, 0,
                &tickers[TICKER_HERO]);
    }
    drawExperience(*hero, pos);
}

void LobbyHeroBattleManager::drawExperience(PlayerInfo& hero, Vec2 pos) {
    const int experience = hero.getExp();
    const int needed = PlayerInfo::getTotalExp(hero.get(PLAYER_LEVEL));
    const float share = Battle::share(experience, needed);
    draw(artExpBack, pos);
    // The clip cuts the bar to the share reached. It is lifted right after the bar, or the texts
    // and the class icon would be cut as well.
    graphics->setGaugeClip(mainAni, ROW_LEAGUE, artExpBar.frame, pos, share);
    draw(artExpBar, pos);
    graphics->reSetClip();

    write(artHeroTexts, OBJECT_HERO_LEVEL, std::to_string(hero.get(PLAYER_LEVEL)));
    write(artHeroTexts, OBJECT_EXP,
          fullAmountText(experience) + "/" + fullAmountText(needed) + "(" +
              HeroBattleInfo::percentText(share) + ")");
    draw(artHeroTexts, pos);
    lobby().drawPlayerClass(placeOf(artHeroTexts, OBJECT_CLASS, pos), hero.get(PLAYER_CLASS), true);
}

// Three layers from back to front: the frame's back, the league's emblem and the rim, which must
// come last to lie over the emblem's edge. The league's number is the emblem's object number.
void LobbyHeroBattleManager::drawEmblem(Vec2 pos) {
    KSAnimationInfo* const common = Battle::manager().mainAni;
    graphics->drawAniOneObj(common, pos, COMMON_ROW_ICON_FRAMES, FRAME_GOLDEN, OBJECT_BACK, nullptr);
    graphics->drawAniOneObj(mainAni, pos, ROW_LEAGUE, artEmblems.frame,
                            account->heroBattle.deck.league.league, nullptr);
    graphics->drawAniOneObj(common, pos, COMMON_ROW_ICON_FRAMES, FRAME_GOLDEN, OBJECT_RIM, nullptr);
}

std::string LobbyHeroBattleManager::leagueName() const {
    return graphics->getStrData(TEXT_FIRST_LEAGUE + account->heroBattle.deck.league.league);
}

// ---- The rankers ----

void LobbyHeroBattleManager::setScroll() {
    // Must run again whenever the rankers are replaced, since the number of rows is fixed here.
    setRows(artList, artRanker, static_cast<int>(account->heroBattle.deck.rankers.size()));
}

void LobbyHeroBattleManager::drawRankingPanel(bool active) {
    draw(artRankingPanel, rankingPanel);
    draw(artList, rankingPanel);
    drawKey(artRewardsKey, graphics->screenCentre, active, [this](int) { doButtonShowReward(); });
    write(artCoins, OBJECT_COINS, amountText(account->get(ACCOUNT_BATTLE_COIN)));
    draw(artCoins, rankingPanel, &tickers[TICKER_COINS]);
    graphics->drawEmptyButton(
        mainAni, ROW_LEAGUE, artCoinsArea.frame, rankingPanel, [this](int) { doButtonGoBattleCoinShop(); },
        active);
    drawKey(artDeckKey, rankingPanel, active, [this](int) { doButton(BUTTON_DECK); });
    drawKey(artStartKey, rankingPanel, active, [this](int) { doButton(BUTTON_START); });

    // Keeps the height of the list's art but widens the window to half the screen, centred on the
    // panel. With a width of 1600 and the panel at 1200 it reaches from 800 to 1600.
    Rect window = areaOf(artList, rankingPanel);
    window.width = graphics->screenWidth / 2;
    window.x = rankingPanel.x - window.width / 2;
    RowList::draw(scroll, window, active, [&](int index, Vec2 pos) { drawRanker(index, pos, active); });
}

void LobbyHeroBattleManager::drawRanker(int index, Vec2 pos, bool active) {
    const auto& rankers = account->heroBattle.deck.rankers;
    // The list keeps the row count of the last setScroll(), so a shorter set of rankers that has
    // arrived since is caught here.
    if (index >= std::ssize(rankers)) return;

    draw(artRanker, pos);
    drawRankerTexts(index, artRankerTexts, {.level = 0, .name = 1, .score = 2, .power = 3}, pos);
    // The popup takes a rank, which counts from 1, so index 0 becomes rank 1.
    graphics->drawButton(
        mainAni, ROW_LEAGUE, artRankerKey.frame, artRankerKey.frame, pos,
        [this, index](int) { doButtonShowRanKerInfo(index + 1); }, active, &scroll);
    drawRankMark(mainAni, placeOf(artRanker, OBJECT_RANK_MARK, pos), index + 1);
    lobby().drawPlayerIcon(placeOf(artRanker, OBJECT_FACE, pos), rankers[index].user->member(0), faceSize,
                           false, false, false);
}

// The caller names the text objects, so frames with another order can share this. The index is not
// checked here and has to be within the rankers.
void LobbyHeroBattleManager::drawRankerTexts(int index, Art art, RankerTexts objects, Vec2 pos) {
    const NormalBattleInfo::Ranker& ranker = account->heroBattle.deck.rankers[index];
    write(art, objects.level, "Lv." + std::to_string(ranker.user->level));
    write(art, objects.name, ranker.user->name);
    write(art, objects.score, fullAmountText(ranker.score));
    write(art, objects.power, fullAmountText(ranker.user->totalPower));
    draw(art, pos);
}

void LobbyHeroBattleManager::drawLeagueTabs(bool active) {
    for (int league = 0; league < leagues; ++league) {
        // Even frames are for the league listed, odd ones for the others: league 2 uses frame 4
        // when listed and 5 otherwise.
        const int frame = 2 * league + (league != account->heroBattle.rankersLeague);
        graphics->drawButton(
            mainAni, ROW_TABS, frame, frame, rankingPanel,
            [this, league](int) { doButtonLeagueRankTap(league); }, active);
    }
}

void LobbyHeroBattleManager::doButtonLeagueRankTap(int league) {
    // The league already listed needs no request.
    if (league == account->heroBattle.rankersLeague) return;

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGetMuhanWarLeagueTopRankersRequest(league);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroBattleManager::doNetLeagueRankTapOk, league));
}

void LobbyHeroBattleManager::doNetLeagueRankTapOk(int league) {
    // Set only once the answer is in, so the old tab stays marked while the request is under way.
    // The new rankers then need a new row count.
    account->heroBattle.rankersLeague = league;
    setScroll();
}

// ---- To the deck, the shop and the battle ----

void LobbyHeroBattleManager::doButton(int button) {
    if (button == BUTTON_DECK) return editDeck(DECK_MODE_HERO_BATTLE, 0.9f, 2);
    if (button != BUTTON_START) return;
    // One hero is enough to start; only a deck without any is turned away.
    if (!firstHero()) return PopupManager::tell(TEXT_DECK_INCOMPLETE);

    if (graphics->tutorialMode) DialogueManager::Instance()->release();
    NetworkManager* const network = NetworkManager::Instance();
    network->SendMuhanWarBattleStartRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroBattleManager::doNetBattleStartOK));
}

void LobbyHeroBattleManager::doNetBattleStartOK() {
    DialogueManager::Instance()->release();
    // Maps are numbered from 1, hence the addition to the random number.
    setOpenField(BATTLE_HERO, 1 + randomBelow(maps));
    Battle::stage().mapWidth = scaled(mapWidth);
    // Cleared before the battle is entered, so that nothing of the previous run is carried into
    // it.
    account->heroBattle.run = {};

    enterBattle();
    account->doGuideQuestComplete(guideQuest);
}

// The lobby stays on this screen until the shop's data has arrived; doNetGoBattleCoinShopOk()
// makes the change.
void LobbyHeroBattleManager::doButtonGoBattleCoinShop() {
    NetworkManager* const network = NetworkManager::Instance();
    network->SendBattleCoinShopInfoRequest();
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroBattleManager::doNetGoBattleCoinShopOk));
}

void LobbyHeroBattleManager::doNetGoBattleCoinShopOk() {
    // The shop is opened first, and then told to show the battle coin's section alone.
    lobby().setState(LOBBY_ONE_SHOP, true);
    lobby().screen<LobbyShopManager>()->doButtonOnlyOneShop(ITEM_SHOP_BATTLE_COIN);
}
