/*
 * Shows the boss under attack and leads the player into the battle or to one of the decks. Each
 * frame takes the boss's record anew from the guild, draws it from the background up to the
 * header, and sends the player away once its state is no longer that of a battle. The start key
 * only sends a request; the stage is set up in doNetGuildBossBattleStart, which is handed over as
 * the request's post action. The deck keys fill in the deck editor's fields and open it above this
 * screen.
 */
#include "Classes/Game/Guild/Screens/LobbyGuildBossBattleManager.h"

#include <algorithm>

#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Guild/Screens/GuildDamageRanking.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "app/GameCanvas.h"
#include "engine/text/KSUtil.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_TIME_LEFT = 385, TEXT_TITLE = 864, TEXT_NO_BATTLE = 867 };

// "guild"
enum BattleArt {
    ROW_BOSS_BATTLE = 34,
    FRAME_BACKGROUND = 0,

    // From the middle of the lower edge.
    FRAME_PANEL = 1,  // its first objects are the places of both decks
    // The rewards take consecutive objects from here, so the two shown stand at 15 and 16.
    OBJECT_REWARDS = 15,
    FRAME_START = 2,
    OBJECT_BATTLES_LEFT = 2,
    FRAME_FIRST_DECK = 3,
    FRAME_SECOND_DECK = 4,

    FRAME_BOSS = 5,
    OBJECT_TIME_LEFT = 2,
    OBJECT_BOSS_NAME = 4,
    FRAME_HP = 6,
    OBJECT_HP_BAR = 0,
    OBJECT_HP_PERCENT = 1,
};

// The leader has a slot of his own besides the members.
constexpr int deckSlots = 1 + NormalBattleInfo::members;
constexpr int shownRewards = 2;
constexpr float leaderSize = 0.9f;
constexpr float iconSize = 0.7f;
constexpr float rankingTop = 120;

constexpr float dimBeneathDeck = 0.9f;
constexpr float dimSpeed = 4;

constexpr int raidMap = -1;

// The battle lasts a day. A whole one would read as no time at all, since days aren't shown.
int64_t secondsLeft(const GuildBossInfo& boss) {
    const uint64_t end = app::FT2ULL(app::FTAddDay(boss.time, 1));
    const uint64_t now = app::FT2ULL(app::FTGetNow());
    if (now >= end) return 0;
    return static_cast<int64_t>(std::min(end - now, app::ticksPerDay - 1) / app::ticksPerSecond);
}

}  // namespace

LobbyGuildBossBattleManager::LobbyGuildBossBattleManager() : GuildTaskScreen(ROW_BOSS_BATTLE) {}

void LobbyGuildBossBattleManager::init() {
    state = 0;
    subState = IDLE;
    // Takes back the dimming that editDeck starts when it opens the editor.
    resetFade(FADE_UNDIM, 0);
}

void LobbyGuildBossBattleManager::drawMain(bool active) {
    GuildBossInfo* const boss = guild.boss.get();
    active = startButtons(active);
    draw(FRAME_BACKGROUND, graphics->screenCentre);
    if (boss) {
        // Also who has done no damage yet. A message may have brought another record.
        if (guild.ownMember) boss->addJoinMember(guild.ownMember);
        drawBottomPanel(*boss, active);
        drawBossInfo(*boss);
        drawGuildDamageRanking(*boss, scaled(rankingTop));
    }
    drawHeader(TEXT_TITLE);

    // This uses the narrowed value from startButtons, which is false while a message of sendAway
    // is up; with the parameter as it came in, the telling wouldn't stop at one.
    if (active && boss && boss->state != GUILD_BOSS_BATTLE) sendAway(TEXT_NO_BATTLE, TOLD_NO_BATTLE);
}

void LobbyGuildBossBattleManager::drawBottomPanel(const GuildBossInfo& boss, bool active) {
    const Vec2 pos{graphics->screenCentre.x, graphics->screenHeight};
    draw(FRAME_PANEL, pos);
    drawDecks(boss, pos);
    for (int i = 0; i < shownRewards; ++i) {
        // A code of 0 or less marks an empty place.
        if (const int code = boss.rewards[i].code; code > 0)
            lobby->drawItemIcon(placeOf(FRAME_PANEL, OBJECT_REWARDS + i, pos), code, iconSize, true);
    }
    drawStartKey(pos, active);
    drawKey(FRAME_FIRST_DECK, pos, active, [this](int) { doButtonEditDeck0(); });
    drawKey(FRAME_SECOND_DECK, pos, active, [this](int) { doButtonEditDecl1(); });
}

void LobbyGuildBossBattleManager::drawDecks(const GuildBossInfo& boss, Vec2 pos) {
    // Runs on from the first deck into the second, so the second one's leader stands at object
    // deckSlots. The panel's art must keep its places in this order.
    int object = 0;
    for (const NormalBattleInfo& deck : boss.decks) {
        for (int slot = 0; slot < deckSlots; ++slot) {
            lobby->drawPlayerIcon(placeOf(FRAME_PANEL, object++, pos), deck.getSlot(slot),
                                  slot == DECK_LEADER ? leaderSize : iconSize, true, false, false);
        }
    }
}

void LobbyGuildBossBattleManager::drawStartKey(Vec2 pos, bool active) {
    // Without a record of the player's own, the day counts as used up: the key shows "0/3" and is
    // grey.
    const int used = guild.ownMember ? guild.ownMember->bossBattlesToday : battlesADay;
    write(FRAME_START, OBJECT_BATTLES_LEFT, leftToday(used, battlesADay));
    if (used >= battlesADay) return drawGrey(FRAME_START, pos);
    drawKey(FRAME_START, pos, active, [this](int) { doButtonBattleStart(); });
}

void LobbyGuildBossBattleManager::drawBossInfo(const GuildBossInfo& boss) {
    const Vec2 centre = graphics->screenCentre;
    write(FRAME_BOSS, OBJECT_TIME_LEFT,
          graphics->getStrData(TEXT_TIME_LEFT) + " " + KSUtil::TimeToString(secondsLeft(boss), false, true));
    write(FRAME_BOSS, OBJECT_BOSS_NAME, bossTitle());
    draw(FRAME_BOSS, centre);

    // The limit keeps the text at 100% when the value is above the full HP. The division rounds
    // down, so 999 of 1000 reads 99% and 1 of 1000 reads 0% although the boss still stands.
    const uint64_t hp = std::min(boss.value, boss.maxHp);
    graphics->setGaugeClip(mainAni, row, FRAME_HP, centre,
                           Battle::share(static_cast<float>(hp), static_cast<float>(boss.maxHp)));
    drawObject(FRAME_HP, OBJECT_HP_BAR, centre);
    // The clip must end before the percentage is drawn, or the text would be cut off along with
    // the bar.
    graphics->reSetClip();
    write(FRAME_HP, OBJECT_HP_PERCENT, std::to_string(boss.maxHp > 0 ? hp * 100 / boss.maxHp : 0) + "%");
    drawObject(FRAME_HP, OBJECT_HP_PERCENT, centre);
}

// ---- Ways on ----

void LobbyGuildBossBattleManager::editDeck(eGuildBossDeck deck) {
    auto* const editor = lobby->screen<LobbyUnitSelect>();
    // Mode and deck are set before the change of state, so that the editor finds them when it
    // opens.
    editor->deckMode = DECK_MODE_GUILD_BOSS;
    editor->guildBossDeck = deck;
    lobby->setState(LOBBY_UNIT_SELECT, true);
    setFade(FADE_DIM, dimBeneathDeck, dimSpeed);
}

void LobbyGuildBossBattleManager::doButtonBattleStart() {
    NetworkManager* const network = NetworkManager::Instance();
    // A second press while the first request is under way does nothing, so one battle isn't asked
    // for twice.
    if (network->isRequestOut()) return;

    network->SendGuildBossBattleStartResult();
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildBossBattleManager::doNetGuildBossBattleStart));
}

void LobbyGuildBossBattleManager::doNetGuildBossBattleStart() {
    // A notice may have removed the player's record while the request was out; then no battle
    // begins. Otherwise the count goes up at once, and with the third battle drawStartKey turns
    // grey.
    if (!guild.ownMember) return;
    ++guild.ownMember->bossBattlesToday;

    // Nothing of the last battle may hold in this one.
    StageInfo& stage = Battle::stage();
    // Has to come before the fields below, which it would otherwise wipe.
    stage.reset();
    stage.type = BATTLE_GUILD_BOSS;
    stage.mode = STAGE_MODE_NONE;
    stage.map = raidMap;
    GameCanvas::Instance()->setGameState(GameState::Battle);
    lobby->releaseLobbyRes();
}
