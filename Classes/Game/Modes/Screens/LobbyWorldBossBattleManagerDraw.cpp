/*
 * Draws the boss screen in each frame, from the backdrop up to the popups. paint first ends a
 * ranking that has finished closing; drawMain then lets a due boss open, so that the rest of the
 * frame agrees on the current one. The viewed boss decides the figure, the plate, the rewards and
 * the gauge's message, but only the current boss can be fought. The substate chooses between the
 * panels, the ranking and the reward canvas. Preview and popup list the same rankers through one
 * shared scroll, which is set up again when their number changes.
 */
#include <algorithm>
#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Units/MotionRows.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "Classes/Game/Modes/Screens/LobbyWorldBossBattleManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"

namespace {

using Art = ModeLobby::Art;

constexpr int row = 11;
constexpr Art backdrop{row, 0};
constexpr Art coins{row, 1};
constexpr Art namePlate{row, 3};
constexpr Art timeLeft{row, 4};
constexpr Art rankingKey{row, 6};
constexpr Art gaugeFill{row, 7};
constexpr Art bossList{row, 10};
constexpr Art deckPanel{row, 11};
constexpr Art deckKey{row, 12};
constexpr Art startKey{row, 13};
constexpr Art nextBossIn{row, 15};
constexpr Art notOpenYet{row, 16};
constexpr Art rewardWaits{row, 17};
constexpr Art rewardKey{row, 19};
// The first of seven consecutive frames, 20 to 26, one for each boss.
constexpr Art firstBossRow{row, 20};
constexpr Art popupPanel{row, 27};
constexpr Art popupRow{row, 28};
constexpr Art popupRanker{row, 29};
constexpr Art closeKey{row, 31};
constexpr Art rewardPanel{row, 32};
constexpr Art gaugeText{row, 34};
constexpr Art previewRow{row, 35};
constexpr Art gaugeBack{row, 36};
constexpr Art previewPanel{row, 38};
constexpr Art rewardItem{row, 39};
constexpr Art stamp{13, 7};
constexpr Art selectionRim{13, 13};

enum Object {
    OBJECT_COINS = 3,
    OBJECT_NAME = 2,
    OBJECT_TIME_NAME = 1,
    OBJECT_TIME = 2,
    OBJECT_COUNTDOWN = 3,
    OBJECT_HP = 0,
    OBJECT_TRIES = 3,
    OBJECT_DECK_BACK = 0,
    OBJECT_DECK = 1,
    OBJECT_POWER = 7,
    OBJECT_FIRST_REWARD = 2,
    OBJECT_AMOUNT = 2,
    OBJECT_RANKERS = 8,
};
enum BossRowObject { BOSS_MARKS = 0, BOSS_ICON = 1, BOSS_ORDINAL = 2, BOSS_NAME = 3 };
enum PreviewObject { PREVIEW_NAME = 3, PREVIEW_SCORE = 4, PREVIEW_RANK = 5 };
enum RankerObject { RANKER_NAME = 0, RANKER_DAMAGE = 1, RANKER_DECK = 2 };
enum EditorPower { EDITOR_FRAME = 41, EDITOR_OBJECT = 19 };

enum GeneralText { TEXT_POINTS = 0, TEXT_TITLE = 98, TEXT_TIME_LEFT = 385 };
enum EnemyColumn { COLUMN_SCALE = 3, COLUMN_COSTUME = 6 };

constexpr int backdropTicker = 15;
// Indexed by the boss's row, so the round may not have more than seven.
constexpr std::array ordinals = {"1st", "2nd", "3rd", "4th", "5th", "6th", "7th"};

constexpr float figureSize = 0.8f;
constexpr float largeStampSize = 2.5f;
constexpr float iconSize = 0.7f;
constexpr double gaugeFalls = 10;  // times the gap, a second
constexpr double gaugeRises = 5;

// Lengths of the layout, x aniScale.
constexpr Vec2 figureFeet{200, 170};
// The horizontal part grows with the stamp, -111 * 2.5 = -277.5, while the vertical part is fixed.
constexpr Vec2 largeStampShift{-111 * largeStampSize, -250};
constexpr Vec2 narrowDeckShift{70, 20};
constexpr float ownRowRise = 96;
constexpr float rankMarkShift = 234;

}  // namespace

void LobbyWorldBossBattleManager::paint() {
    // First, so that no frame lacks both the ranking and the panels.
    if (subState == RANKING_POPUP && getPopupScale()) {
        // Reached only when the ranking was open, since getPopupScale isn't asked otherwise. The
        // shared scroll goes back to the preview, which is drawn in this same frame.
        subState = BOSS_PANEL;
        setScroll(LIST_PREVIEW);
    }
    // Only BOSS_PANEL lies below RANKING_POPUP, so both popups leave the screen beneath without
    // working buttons.
    drawMain(subState < RANKING_POPUP);
}

void LobbyWorldBossBattleManager::drawMain(bool active) {
    // Must precede the drawing, or one frame could mix the old boss's state with the new one's.
    openNextBoss();
    graphics->resetButton();
    draw(backdrop, graphics->screenCentre, &tickers[backdropTicker]);
    lobby().drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    drawWorldBossBossInfo();
    draw(bossList, leftEdge());
    if (subState == BOSS_PANEL) drawWorldBossOpen(active);
    if (subState == RANKING_POPUP) drawKeysBeneathPopup();
    for (int boss = 0; boss < std::ssize(record.bosses); ++boss) drawBossRow(boss, active);
    drawCoins(active);
    drawHeader(TEXT_TITLE);
    // The fade covers the screen but not the ranking or the reward canvas, which are drawn after
    // it.
    drawFade();

    if (subState == RANKING_POPUP) drawWorldBossRakingInfo();
    if (subState == REWARD_POPUP) lobby().drawRewadCanvas();
}

// ---- The viewed boss ----

void LobbyWorldBossBattleManager::drawWorldBossBossInfo() {
    // Without a figure the plate, the time and the gauge are left out as well.
    if (!bossAni) return lobby().drawLoading();

    const Vec2 feet = rightAnchor + scaled(figureFeet);
    drawFigure(feet);
    // A defeated boss gets the stamp and the current one its time left; one that is still to come
    // gets neither.
    if (isDefeated(viewedBoss)) {
        drawStamp(feet + scaled(largeStampShift), largeStampSize);
    } else if (viewsCurrentBoss()) {
        write(timeLeft, OBJECT_TIME_NAME, graphics->getStrData(TEXT_TIME_LEFT));
        write(timeLeft, OBJECT_TIME,
              KSUtil::TimeToString(account->getRemainTime(TIMER_WORLD_BOSS), false, true));
        draw(timeLeft, leftAnchor);
    }
    write(namePlate, OBJECT_NAME, DesignTables::getName(record.bosses[viewedBoss].id));
    draw(namePlate, leftAnchor);
    drawBossHpGauge();
}

void LobbyWorldBossBattleManager::drawFigure(Vec2 feet) {
    const int id = record.bosses[viewedBoss].id;
    const KSDrawGuard guard(*graphics);
    if (isDefeated(viewedBoss)) graphics->setAniShader(AniShader::Gray);
    // The table holds the scale in ten-thousandths: 12000 gives 0.8 * 1.2 = 0.96. The float comes
    // first, so nothing is lost to integer division.
    graphics->setAniSize(figureSize * DesignTables::getData(id, COLUMN_SCALE) / 10000);
    graphics->setAniCostume(DesignTables::getData(id, COLUMN_COSTUME));
    graphics->setAniFlip(false);
    drawAni(bossAni, feet, UnitRow::IDLE, &bossTicker);
}

void LobbyWorldBossBattleManager::drawStamp(Vec2 pos, float size) {
    // Keeps the stamp's size from reaching whatever is drawn next.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    draw(stamp, pos);
}

void LobbyWorldBossBattleManager::drawBossHpGauge() {
    // The message depends on the current boss's state and on which one is viewed. With bossRow 2
    // not cleared, boss 2 shows its HP, boss 3 that it isn't open, and boss 1 nothing. Once it is
    // cleared, boss 2 shows the waiting reward; after that is taken, boss 3 shows the countdown.
    if (!record.bossCleared) {
        if (viewsCurrentBoss()) drawHpLeft();
        if (viewedBoss > record.bossRow) draw(notOpenYet, leftAnchor);
    } else if (!record.rewardTaken) {
        if (viewsCurrentBoss()) draw(rewardWaits, leftAnchor);
    } else if (viewedBoss == record.bossRow + 1) {
        drawNextBossCountdown();
    }
}

void LobbyWorldBossBattleManager::drawHpLeft() {
    // The total is raised to at least 0 first, so that it is a valid upper bound for the clamp
    // below.
    const int64_t whole = std::max<int64_t>(record.bossHp, 0);
    const int64_t left = std::clamp<int64_t>(record.hpLeft, 0, whole);
    const double gap = static_cast<double>(left) - shownHp;
    // Closes a part of the gap: from 1000 down to 800 in a frame of 0.02 s, the part is 0.02 * 10
    // = 0.2 and the gauge goes to 960. The limit of 1 keeps a long frame from jumping past the
    // goal.
    shownHp += gap * std::min(graphics->frameTime * (gap < 0 ? gaugeFalls : gaugeRises), 1.0);

    draw(gaugeBack, leftAnchor);
    // Also keeps a total of 0 out of the division.
    if (shownHp > 0 && whole > 0) {
        const auto share = static_cast<float>(shownHp / static_cast<double>(whole));
        graphics->setGaugeClip(mainAni, gaugeFill.row, gaugeFill.frame, leftAnchor, share);
        draw(gaugeFill, leftAnchor);
        // The text would be cut along with the fill if the clip were still set.
        graphics->reSetClip();
    }
    // Shows the real HP at once, while the bar is still moving towards it.
    write(gaugeText, OBJECT_HP, amountText(left) + "/" + amountText(whole));
    draw(gaugeText, leftAnchor);
}

void LobbyWorldBossBattleManager::drawNextBossCountdown() {
    // One timer serves both purposes: time left while the current boss is being fought, and the
    // wait for the next one after its reward is taken.
    const int64_t seconds = account->getRemainTime(TIMER_WORLD_BOSS);
    write(nextBossIn, OBJECT_COUNTDOWN, KSUtil::TimeToString(seconds, true, true));
    draw(nextBossIn, leftAnchor);
}

// ---- All seven ----

void LobbyWorldBossBattleManager::drawBossRow(int boss, bool active) {
    const Art art{firstBossRow.row, firstBossRow.frame + boss};
    const int id = record.bosses[boss].id;
    {
        // Grey applies to the row, its texts and its icon; the stamp, the lock and the rim below
        // keep their colours.
        const KSDrawGuard guard(*graphics);
        if (isDefeated(boss)) graphics->setAniShader(AniShader::Gray);
        write(art, BOSS_NAME, DesignTables::getName(id));
        write(art, BOSS_ORDINAL, ordinals[boss]);
        // A boss that isn't open yet can be tapped too, since this only changes the view.
        drawKey(art, leftEdge(), active, [this, boss](int) { doButtonViewBossChange(boss); });
        lobby().drawItemIcon(placeOf(art, BOSS_ICON, leftEdge()), id, iconSize, true);
    }

    const Vec2 marks = placeOf(art, BOSS_MARKS, leftEdge());
    // Stamp and lock exclude each other, because no boss after the current one counts as defeated.
    if (isDefeated(boss)) drawStamp(marks + scaled({20, 0}), 0.8f);
    if (boss > record.bossRow) drawLock(marks + scaled({110, 13}), iconSize);
    if (boss == viewedBoss) draw(selectionRim, marks - scaled({3, 3}));
}

void LobbyWorldBossBattleManager::drawCoins(bool active) {
    // The coins follow the first row's real area, 20 to its right and level with its top, so they
    // move with the list.
    const Rect first = areaOf(firstBossRow, leftEdge());
    const Vec2 pos{first.x + first.width + scaled(20), first.y};
    write(coins, OBJECT_COINS, amountText(account->get(ACCOUNT_WORLD_BOSS_COIN)));
    draw(coins, pos);
    // The picture is already drawn above, so just the tap is added here, on the same frame and
    // place.
    graphics->drawEmptyButton(
        mainAni, coins.row, coins.frame, pos, [this](int) { doButtonGoWorldCoinShop(); }, active);
}

// ---- Its panels ----

void LobbyWorldBossBattleManager::drawWorldBossOpen(bool active) {
    drawRankingPreview(active);
    drawDeckPanel(active);
    // The same condition under which drawBossHpGauge says that a reward waits.
    if (viewsCurrentBoss() && record.bossCleared && !record.rewardTaken)
        drawKey(rewardKey, leftAnchor, active, [this](int) { doButtonBattleReward(); });

    // Needed before placeDeckPanel, which may change the size. That happens while the argument is
    // worked out, so the rewards are drawn in the size of the deck panel.
    const KSDrawGuard guard(*graphics);
    drawClearRewards(placeDeckPanel(), active);
}

void LobbyWorldBossBattleManager::setScroll(List list) {
    const int count = static_cast<int>(record.deck.rankers.size());
    // The count is the same for both lists; the panel and the row art differ.
    list == LIST_POPUP ? setRows(popupPanel, popupRow, count) : setRows(previewPanel, previewRow, count);
}

void LobbyWorldBossBattleManager::drawRankingPreview(bool active) {
    const auto& rankers = record.deck.rankers;
    if (scroll.itemCount != std::ssize(rankers)) setScroll(LIST_PREVIEW);  // the next boss has none yet
    write(previewPanel, OBJECT_RANKERS, amountText(rankers.size()));
    draw(previewPanel, leftAnchor);
    drawKey(rankingKey, leftAnchor, active, [this](int) { doButtonBattleRank(); });

    RowList::draw(scroll, areaOf(previewPanel, leftAnchor), active, [&](int index, Vec2 middle) {
        // The rows share one piece of art, so its texts are replaced before each row is drawn.
        write(previewRow, PREVIEW_RANK, std::to_string(index + 1));
        write(previewRow, PREVIEW_NAME, rankers[index].user->name);
        write(previewRow, PREVIEW_SCORE, amountText(rankers[index].score));
        draw(previewRow, middle);
    });
}

Vec2 LobbyWorldBossBattleManager::placeDeckPanel() {
    // On a narrow screen the panel shrinks to 0.9 and shifts. The caller must hold a KSDrawGuard,
    // or the smaller size would last beyond its own drawing.
    if (!graphics->isNarrow) return rightAnchor;
    graphics->setAniSize(0.9f);
    return rightAnchor + scaled(narrowDeckShift);
}

void LobbyWorldBossBattleManager::drawDeckPanel(bool active) {
    const KSDrawGuard guard(*graphics);
    const Vec2 pos = placeDeckPanel();
    // Draws the back alone from the panel's frame; the power and the deck are then put at the
    // places that the same frame gives for them.
    graphics->drawAniOneObj(mainAni, pos, deckPanel.row, deckPanel.frame, OBJECT_DECK_BACK, nullptr);
    drawPower(record.deck.getTotalPower(), EDITOR_FRAME, EDITOR_OBJECT,
              placeOf(deckPanel, OBJECT_POWER, pos));
    drawDeck(record.deck, deckPanel, OBJECT_DECK, pos, iconSize, iconSize);

    const bool canFight = viewsCurrentBoss() && !record.bossCleared;
    // Set after the deck is drawn, so that only the two keys turn grey. They also stop reacting,
    // since canFight goes into their active flag.
    if (!canFight) graphics->setAniShader(AniShader::Gray);
    drawKey(deckKey, pos, active && canFight, [this](int) { doButtonBattleReadyNext(); });
    write(startKey, OBJECT_TRIES, triesText(ACCOUNT_WORLD_BOSS_LEFT, ACCOUNT_WORLD_BOSS_MAX));
    drawKey(startKey, pos, active && canFight, [this](int) { doBattleStart(); });
}

void LobbyWorldBossBattleManager::drawClearRewards(Vec2 pos, bool active) {
    const std::vector<Reward>& rewards = record.bosses[viewedBoss].rewards;
    const float step = areaOf(rewardItem, pos).width;
    draw(rewardPanel, pos);

    Vec2 place = placeOf(rewardPanel, OBJECT_FIRST_REWARD, pos);
    // The place from the panel is the middle of the row: four items with a step of 100 begin 150
    // to its left.
    place.x -= step * (std::ssize(rewards) - 1) / 2;
    for (const Reward& reward : rewards) {
        write(rewardItem, OBJECT_AMOUNT, "x" + amountText(reward.amount));
        // The callback keeps a copy of the code, since it runs after this loop has ended.
        drawKey(rewardItem, place, active,
                [code = reward.code](int) { lobby().doButtonShowSmallItemInfo(code); });
        lobby().drawItemIcon(place, reward.code, 0.75f, true);
        place.x += step;
    }
}

// ---- The ranking ----

void LobbyWorldBossBattleManager::drawKeysBeneathPopup() {
    const KSDrawGuard guard(*graphics);
    const Vec2 pos = placeDeckPanel();
    // Plain pictures instead of keys, so the screen looks much the same behind the ranking but
    // nothing there can be tapped.
    draw(deckKey, pos);
    write(startKey, OBJECT_TRIES, triesText(ACCOUNT_WORLD_BOSS_LEFT, ACCOUNT_WORLD_BOSS_MAX));
    account->get(ACCOUNT_WORLD_BOSS_LEFT) > 0 ? draw(startKey, pos) : drawGrey(startKey, pos);
}

void LobbyWorldBossBattleManager::drawWorldBossRakingInfo() {
    const auto& rankers = record.deck.rankers;
    // The number may have changed while the popup is open: openNextBoss, earlier in this frame,
    // can empty the list.
    if (scroll.itemCount != std::ssize(rankers)) setScroll(LIST_POPUP);

    const KSDrawGuard guard(*graphics);
    const Vec2 centre = graphics->screenCentre;
    const auto close = [this](int) { doButtonBack(); };
    graphics->setAniSize(popupScale);
    // The opacity follows the popup's growth but is held at 1 if the scale goes beyond it.
    graphics->setAlphaF(std::min(popupScale, 1.0f));
    draw(popupPanel, centre);
    // Works only once the popup is fully shown. In this substate doButtonBack merely hides the
    // popup and doesn't leave the screen.
    drawKey(closeKey, centre, popupShown, close);
    graphics->setBackButtonAction(close, popupShown);

    // The player's own row stands apart from the list. Its distance is multiplied by the scale, so
    // that it stays in place on the panel while that grows.
    const Vec2 own = centre - scaled({0, ownRowRise * popupScale});
    // The stored rank counts from 0: the best player has 0 and is shown as 1.
    drawRankRow(own, record.rank + 1, account->nickname, record.totalDamage);
    drawDeck(record.deck, popupRanker, RANKER_DECK, own, 0.55f, 0.55f);

    RowList::draw(scroll, areaOf(popupPanel, centre), popupShown, [&](int index, Vec2 middle) {
        const ClientUserInfo& user = *rankers[index].user;
        drawRankRow(middle, index + 1, user.name, rankers[index].score);
        // The end is included, so one icon more than members is drawn, in consecutive objects from
        // RANKER_DECK on.
        for (int slot = 0; slot <= NormalBattleInfo::members; ++slot) {
            lobby().drawPlayerIcon(placeOf(popupRanker, RANKER_DECK + slot, middle), user.member(slot), 0.5f,
                                   true, false, false);
        }
    });
}

void LobbyWorldBossBattleManager::drawRankRow(Vec2 middle, int rank, const std::string& name,
                                              uint64_t damage) {
    draw(popupRow, middle);
    write(popupRanker, RANKER_NAME, name);
    write(popupRanker, RANKER_DAMAGE, amountText(damage) + graphics->getStrData(TEXT_POINTS));
    draw(popupRanker, middle);
    // A rank of 0 or less gets no mark; the row is then drawn with name and damage alone.
    if (rank > 0) drawRankMark(mainAni, middle - scaled({rankMarkShift * popupScale, 0}), rank);
}
