/*
 * Serves the lobby's unit lists and its info panel. setUnitSort filters and ranks the units for a
 * deck mode and writes their indices to the account's displayList. setHeroInfo chooses the record
 * of the panel, loads its art and prepares its texts; drawHeroAni then draws the figure each
 * frame. setPlayerAni starts an action, and playerAniStep carries attack and cheer through their
 * rows until the figure is idle again.
 */
#include <algorithm>
#include <tuple>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Units/UnitId.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/ModeDeck.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_PRICE = 875, TEXT_STORE_PRICE = 876 };

// Of every figure. An attack has three rows: it starts, goes on and ends.
enum FigureRow {
    ROW_IDLE = 0,
    ROW_UNIT_ATTACK = 4,
    ROW_HERO_ATTACK = 5,
    ROW_CHEER_STARTS = 20,
    ROW_CHEER = 21,
};
// Added to the first row of an attack, so the values must follow the order of the rows.
enum AttackStep { ATTACK_STARTS = 0, ATTACK_GOES_ON = 1, ATTACK_ENDS = 2 };
constexpr int attackPlays = 2;
constexpr int cheerPlays = 3;
constexpr float figureRise = 50;  // x aniScale

enum UnitType { UNIT_LIKE_HERO = 0, UNIT_MIRRORED = 2 };

// What is added to HP, attack, defence, critical hits and dodging.
enum BonusStat { BONUS_HP = 71, BONUS_ATT = 72, BONUS_DEF = 73, BONUS_CRI = 74, BONUS_DODGE = 75 };

constexpr int allDecks = -1;       // in place of a mode
constexpr int eliteEvolution = 3;  // from this step on a unit may fight heroes and the world boss

// Compares by PLAYER_ID, so another record of the same unit counts too. Empty slots are passed
// over, and a mode without an entry in the table, such as DECK_MODE_INFINITY, finds nobody.
bool isInDeck(const PlayerInfo& unit, int mode) {
    const UserDataManager& account = *UserDataManager::Instance();
    const struct {
        int mode;
        const NormalBattleInfo& deck;
        int firstSlot;
        int lastSlot;
    } decks[] = {
        {DECK_MODE_CAMPAIGN, account.stageDeck, 1, 5},
        {DECK_MODE_CAMP_BATTLE, account.campBattle.deck, 1, 5},
        {DECK_MODE_BOSS_DUNGEON, account.bossDungeon.deck, 1, 5},
        {DECK_MODE_WORLD_BOSS, account.worldBoss.deck, 1, 4},
        {DECK_MODE_HERO_BATTLE, account.heroBattle.deck, 1, HeroBattleInfo::teamSize},
        {DECK_MODE_WARIGARI, account.warigari.deck, 0, 0},
    };
    for (const auto& entry : decks) {
        if (mode != allDecks && mode != entry.mode) continue;
        for (int slot = entry.firstSlot; slot <= entry.lastSlot; ++slot) {
            const PlayerInfo* const member = entry.deck.getSlot(slot);
            if (member && member->get(PLAYER_ID) == unit.get(PLAYER_ID)) return true;
        }
    }
    return false;
}

// The lower comes first.
using ListRank = std::tuple<int, int, int>;
enum ListGroup { GROUP_DECK, GROUP_OWNED, GROUP_UNLOCKABLE, GROUP_LOCKED };

// Grade and level are negated so that the higher comes first: grade 3 at level 10 gives
// {GROUP_OWNED, -3, -10}, ahead of level 8 with {GROUP_OWNED, -3, -8}. Units not owned rank by
// group alone.
ListRank listRank(const PlayerInfo& unit, int mode) {
    const bool inDeck = isInDeck(unit, mode);
    if (!inDeck && !unit.get(PLAYER_OWNED))
        return {unit.levelUpBadge ? GROUP_UNLOCKABLE : GROUP_LOCKED, 0, 0};
    return {inDeck ? GROUP_DECK : GROUP_OWNED, -unit.get(PLAYER_GRADE), -unit.get(PLAYER_LEVEL)};
}

std::string amountText(const PlayerInfo& record, int stat, int bonus) {
    return formatText("%d (<cFF0000>+%d</>)", {record.get(stat), record.get(bonus)});
}

// The values are hundredths of a percent: 1250 reads 12.50%.
std::string chanceText(const PlayerInfo& record, int stat, int bonus) {
    return formatText("%.2f%% (<cFF0000>+%.2f%%</>)", {record.get(stat) / 100.0, record.get(bonus) / 100.0});
}

}  // namespace

// ---- Lists and prices ----

bool LobbyManager::mayFight(const PlayerInfo& unit, int mode) {
    const bool wantsElite = mode == DECK_MODE_HERO_BATTLE || mode == DECK_MODE_WORLD_BOSS;
    if (wantsElite && unit.get(PLAYER_EVOLUTION) < eliteEvolution) return false;
    // He strikes nothing but structures, and there is none.
    const bool barsWrecker = mode == DECK_MODE_HERO_BATTLE || mode == DECK_MODE_INFINITY;
    return !barsWrecker || unit.get(PLAYER_ID) != UNIT_WRECKER;
}

// A unitClass of 0 or less takes all classes. The return value counts the units added, not the
// whole list.
int LobbyManager::setUnitSort(int deckMode, int start, bool excludeLocked, int unitClass) {
    UserDataManager& account = *UserDataManager::Instance();
    std::vector<std::pair<ListRank, int>> listed;
    for (int index = 0; index < std::ssize(account.units); ++index) {
        const PlayerInfo& unit = *account.units[index];
        if (unit.get(PLAYER_KIND) != KIND_UNIT || !mayFight(unit, deckMode)) continue;
        if (unitClass > 0 && unit.get(PLAYER_CLASS) != unitClass) continue;
        const ListRank rank = listRank(unit, deckMode);
        // Relies on the order of ListGroup: the groups up to GROUP_OWNED are the ones that can be
        // used.
        if (!excludeLocked || std::get<0>(rank) <= GROUP_OWNED) listed.emplace_back(rank, index);
    }
    // Equal ranks fall back on the index, so the order is the same each time.
    std::ranges::sort(listed);

    // Keeps the first start entries and replaces the rest. With 5 entries, a start of 2 and 3
    // units listed, the list ends with 5 again and 3 is returned.
    account.displayList.resize(start);
    for (const auto& entry : listed) account.displayList.push_back(entry.second);
    return static_cast<int>(listed.size());
}

// Heroes go before units, each in the order of the account. The record still belongs to the
// account, and null means nothing can be unlocked.
PlayerInfo* LobbyManager::getUnlockableFirstPlayerInfo() {
    UserDataManager& account = *UserDataManager::Instance();
    const auto canUnlock = [](const PlayerInfo& record) {
        return !record.get(PLAYER_OWNED) && record.levelUpBadge;
    };
    for (const auto& hero : account.heroes)
        if (canUnlock(*hero)) return hero.get();
    for (const auto& unit : account.units)
        if (unit->get(PLAYER_KIND) == KIND_UNIT && canUnlock(*unit)) return unit.get();
    return nullptr;
}

std::string LobbyManager::getPrice(const std::string& price) {
    const KSGraphics& texts = *KSGraphics::Instance();
    const eMarket market = NetworkManager::Instance()->market;
    // For these markets the price is shown as it came; for the others it gets separators.
    if (market == MARKET_GAMECENTER || market == MARKET_OTHER)
        return texts.getStrData(TEXT_STORE_PRICE) + price;
    return texts.getStrData(TEXT_PRICE) + KSUtil::addComma(price);
}

// ---- The record of the info panels ----

void LobbyManager::setHeroInfo(PlayerInfo* record) {
    if (!record) return;
    // Only the pointer is kept, so the record must live as long as the panel uses it.
    selectedHero = record;
    UserDataManager::Instance()->checkNewObject();
    setPlayerAni(FIGURE_IDLE);

    // One free empties a set for all who hold it, and in a battle its units may.
    const std::string& name = DesignTables::getStrData(record->get(PLAYER_ID), 0);
    const bool isAnother = heroInfoAni && heroInfoAni->name != name;
    if (isAnother && !GameCanvas::Instance()->isInBattle()) releaseHeroInfo();
    heroInfoAni = loadSet(name);

    // The texts are a copy of the present values. After a change of the record they stay old until
    // setHeroInfo runs again.
    heroStatTexts = {
        .hp = amountText(*record, PLAYER_MAXHP, BONUS_HP),
        .attack = amountText(*record, PLAYER_ATT, BONUS_ATT),
        .defence = amountText(*record, PLAYER_DEF, BONUS_DEF),
        .critical = chanceText(*record, PLAYER_CRI, BONUS_CRI),
        .dodge = chanceText(*record, PLAYER_DODGE, BONUS_DODGE),
    };
}

void LobbyManager::releaseHeroInfo() {
    graphics->freeAniData(heroInfoAni, false);
    // Null makes drawHeroAni draw nothing until a new set is loaded.
    heroInfoAni = nullptr;
}

// ---- Its figure ----

void LobbyManager::setPlayerAni(int action) {
    playerAni = action;
    playerAniStep = 0;
    // Resets the panel's own ticker only. Code that draws with a ticker of the caller has to reset
    // that one itself.
    heroAniTicker.reset(action == FIGURE_IDLE ? -1 : 1);
}

void LobbyManager::poseFigure(float size, int costume) {
    const PlayerInfo& record = *selectedHero;
    // PLAYER_SCALE counts in ten-thousandths: size 1.5 with a scale of 8000 gives 1.2.
    graphics->setAniSize(size * record.get(PLAYER_SCALE) / 10000);
    // A costume of -1 stands for the one in the record; any other value is a preview.
    graphics->setAniCostume(costume == -1 ? record.get(PLAYER_COSTUME) : costume);
    graphics->setAniFlip(record.get(PLAYER_KIND) == KIND_UNIT && record.get(PLAYER_SUBTYPE) == UNIT_MIRRORED);
}

void LobbyManager::drawHeroAni(Vec2 pos, float scale, KSTicker* ticker, int costume) {
    if (!heroInfoAni || !selectedHero) return;
    if (!ticker) ticker = &heroAniTicker;

    const KSDrawGuard guard(*graphics);
    poseFigure(scale, costume);
    pos.y -= scale * figureRise * graphics->aniScale;
    switch (playerAni) {
        case FIGURE_ATTACK: return drawFigureAttack(pos, *ticker);
        case FIGURE_CHEER: return drawFigureCheer(pos, *ticker);
        default: drawAni(heroInfoAni, pos, ROW_IDLE, ticker);
    }
}

void LobbyManager::drawFigureAttack(Vec2 pos, KSTicker& ticker) {
    const bool likeHero =
        selectedHero->get(PLAYER_KIND) == KIND_HERO || selectedHero->get(PLAYER_SUBTYPE) == UNIT_LIKE_HERO;
    // The step is added to this row, so a hero's attack runs through rows 5, 6 and 7, another
    // unit's through 4, 5 and 6.
    const int firstRow = likeHero ? ROW_HERO_ATTACK : ROW_UNIT_ATTACK;
    if (!drawAni(heroInfoAni, pos, firstRow + playerAniStep, &ticker)) return;

    if (playerAniStep == ATTACK_STARTS) {
        playerAniStep = ATTACK_GOES_ON;
        // One play more than needed, 3 against 2, so that the ticker's limit is not used up before
        // playCount reaches attackPlays.
        ticker.reset(attackPlays + 1);
    } else if (playerAniStep == ATTACK_ENDS) {
        // The ticker may be the caller's, which setPlayerAni does not touch.
        ticker.reset(-1);
        setPlayerAni(FIGURE_IDLE);
    } else if (ticker.playCount >= attackPlays || !heroInfoAni->frameAt(firstRow + playerAniStep, 0)) {
        // Also reached when the figure has no art for the middle row, which would otherwise hold
        // the attack there.
        playerAniStep = ATTACK_ENDS;
        ticker.reset(1);
    }
}

void LobbyManager::drawFigureCheer(Vec2 pos, KSTicker& ticker) {
    if (!drawAni(heroInfoAni, pos, playerAniStep == 0 ? ROW_CHEER_STARTS : ROW_CHEER, &ticker)) return;
    ticker.reset(-1);
    // Step 0 plays the start and steps 1 to 3 the cheer itself. The next increase gives 4, more
    // than cheerPlays, and the figure is idle again.
    if (++playerAniStep > cheerPlays) setPlayerAni(FIGURE_IDLE);
}
