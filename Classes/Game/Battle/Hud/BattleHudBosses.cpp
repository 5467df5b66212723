// The HUDs against the world boss and against the guild's.

#include <algorithm>
#include <climits>
#include <tuple>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Direction.h"
#include "Classes/Game/Battle/Hud/HeroUiRows.h"
#include "Classes/Game/Guild/Screens/GuildDamageRanking.h"
#include "Classes/Game/Lobby/GameIcons.h"
#include "engine/KSMath.h"

using Battle::scaled;

namespace {

enum PanelFrame { FRAME_PANEL_PLACES = 0, FRAME_PANEL_BAR = 2 };
enum RankerObject { OBJECT_RANK = 2, OBJECT_NAME = 3, OBJECT_DAMAGE = 4 };
enum SmallBarFrame { FRAME_SMALL_BACK = 3, FRAME_SMALL_BAR = 4 };

constexpr float clockX = 100;
constexpr float worldBossRankY = 250;
constexpr int shownRankers = 5;

// Smaller where a full column would reach down to the members' icons.
void drawRankingAboveTeams(const GuildBossInfo& record, float headerY) {
    constexpr float top = 220;
    constexpr float columnHeight = 435;
    constexpr float teamsHeight = 125;

    KSGraphics& graphics = *KSGraphics::Instance();
    // What is left below the top of the ranking and above the teams. If scaled() changed nothing,
    // a height of 700 would leave 355 for a column of 435, so the size would be about 0.82. It is
    // capped at 1, so a tall screen does not enlarge it.
    const float room = graphics.screenHeight - scaled(top + teamsHeight);
    const KSDrawGuard guard(graphics);
    graphics.setAniSize(std::min(room / scaled(columnHeight), 1.0f));
    drawGuildDamageRanking(record, headerY + scaled(top));
}

}  // namespace

// ---- The world boss ----

void BattleHud::drawWorldBossModeGameUI() {
    drawMainHeroGauge();
    drawModeClock(scaled(clockX));
    drawPauseAndSpeed();
    drawDamageCounter();
    drawNewZombieAndTipButton();
    for (const tagHEROINFOPANELINFO& panel : heroPanel) {
        // The stored place is at the bottom edge of the screen; footerY is added at drawing so
        // that the panels slide with the bar.
        if (panel.hero) drawWorldBossPanel(*panel.hero, panel.pos + Vec2{0, footerY});
    }
    drawWorldBossRanking();
}

// Each blow counts up within a second.
void BattleHud::drawDamageCounter() {
    const WorldBossBattleInfo& record = account().worldBoss;
    Vec2& shown = worldBossDamageShown;
    // x is the number shown and y how far it has counted. Both are written back, because the next
    // frame goes on from them.
    std::tie(shown.x, shown.y) =
        KSMath::Constant({shown.x, shown.y}, static_cast<float>(record.previousDamage),
                         static_cast<float>(record.battleDamage), graphics->frameTime);

    const Vec2 place = {graphics->screenCentre.x, headerY};
    drawFrame(place, UI_ROW_DAMAGE_PANEL, 0);
    // Compared as double: a float cannot hold INT_MAX exactly and would round it up to a value
    // that overflows the int.
    drawLargeNumber({place.x, objectPlace(place, UI_ROW_DAMAGE_PANEL, 0, 0).y},
                    static_cast<int>(std::min<double>(shown.x, INT_MAX)), 0.8f, ALIGN_CENTER);
}

void BattleHud::drawWorldBossPanel(Player& unit, Vec2 place) {
    const KSDrawGuard guard(*graphics);
    // Set before the icon and the bar, so a fallen member turns grey as a whole.
    if (Direction::hasFallen(unit)) graphics->setAniShader(AniShader::Gray);
    drawModeFrame(place, HERO_UI_BOSS_PANEL, FRAME_PANEL_PLACES);
    GameIcons::drawPlayerIcon(
        graphics->getObjPos(heroUiAni, HERO_UI_BOSS_PANEL, FRAME_PANEL_PLACES, 0, &place), &unit, 0.7f, true);
    // easeLife() moves the gauge on by a frame, so it may run only once per unit in each frame.
    drawModeBar(place, HERO_UI_BOSS_PANEL, FRAME_PANEL_BAR, FRAME_PANEL_BAR, easeLife(unit));
}

void BattleHud::drawWorldBossRanking() {
    // Starts barTravel beyond the right edge and eases up to it.
    Battle::ease(worldBossRankX, graphics->screenWidth, 2);
    const auto& rankers = account().worldBoss.deck.rankers;
    Vec2 place = {worldBossRankX, scaled(worldBossRankY)};
    for (int index = 0; index < std::min<int>(shownRankers, rankers.size()); ++index) {
        const auto write = [this](RankerObject object, const std::string& text) {
            graphics->setObjStr(gameUiAni, UI_ROW_RANKER, 0, object, text);
        };
        // All rankers share one frame of the set, so its texts have to be written and drawn before
        // the next ranker overwrites them.
        write(OBJECT_RANK, std::to_string(index + 1));
        write(OBJECT_NAME, rankers[index].user->name);
        write(OBJECT_DAMAGE, std::to_string(rankers[index].score));
        drawFrame(place, UI_ROW_RANKER, 0);
        place.y += graphics->getAreaH(gameUiAni, UI_ROW_RANKER, 0, 0);
    }
}

// ---- The guild's boss ----

void BattleHud::drawGuildBossBattleGameUI() {
    if (Player* const boss = Battle::units().boss) boss->drawHP();
    drawModeClock(scaled(clockX));
    drawPauseAndSpeed();

    // Any packet of the guild may have replaced the record.
    const GuildBossInfo* const record = account().guild.boss.get();
    // The pointer is fetched anew in each frame and not kept. Without a record the boss's gauge,
    // the clock and the buttons are still there.
    if (!record) return;

    drawRankingAboveTeams(*record, headerY);
    // Six places for each side, the leader among them. The first team counts from the left edge
    // and the second mirrors it from the right: slot 0 lies 90 from its edge and slot 5 540,
    // before scaling.
    for (int slot = 0; slot <= deckSlots; ++slot) {
        const bool leads = slot == DECK_LEADER;
        const float fromEdge = scaled(90.0f * (slot + 1));
        const float y = graphics->screenHeight + footerY + scaled(leads ? -80 : -72);
        const float size = leads ? 0.85f : 0.75f;
        drawGuildBossBattlePlayerUI(record->decks[0].getSlot(slot), {fromEdge, y}, size, slot);
        drawGuildBossBattlePlayerUI(record->decks[1].getSlot(slot), {graphics->screenWidth - fromEdge, y},
                                    size, slot);
    }
}

void BattleHud::drawGuildBossBattlePlayerUI(PlayerInfo* record, Vec2 pos, float size, int slot) {
    if (!record) return;

    // The icon comes from the record, so it stays when the unit is gone; it then turns grey and
    // keeps only the empty back of its bar.
    const Player* const unit = findLivingUnit(record->get(PLAYER_ID));
    const KSDrawGuard guard(*graphics);
    if (!unit) graphics->setAniShader(AniShader::Gray);
    GameIcons::drawPlayerIcon(pos, record, size, true, false, false);

    pos.y += scaled(slot == DECK_LEADER ? 62 : 55);
    drawModeFrame(pos, HERO_UI_OPPONENT, FRAME_SMALL_BACK);
    // Only reads hpShown. Unlike the world boss's panels, this does not move the gauge on.
    if (unit)
        drawModeBar(pos, HERO_UI_OPPONENT, FRAME_SMALL_BAR, FRAME_SMALL_BAR,
                    Battle::share(unit->hpShown, unit->hpMax));
}
