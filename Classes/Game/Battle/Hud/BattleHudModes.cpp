// The HUDs of the hero battle, of Warigari and of the infinity mode, and what the modes share.

#include <algorithm>
#include <cstdio>
#include <ranges>
#include <tuple>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Battle/Hud/HeroUiRows.h"
#include "Classes/Game/Lobby/GameIcons.h"
#include "engine/KSMath.h"

using Battle::scaled;

namespace {

// Objects of the run panel that mark where its numbers go.
enum RunObject { OBJECT_STREAK = 4, OBJECT_COINS = 5, OBJECT_RUN_VALUE = 6 };
enum CardArt { FRAME_CARD_MARKS = 0, FRAME_FIRST_CARD = 1, OBJECT_CARD_LEVEL = 0, OBJECT_CARD_FULL = 1 };
enum OpponentArt {
    FRAME_OPPONENT = 0,
    FRAME_OPPONENT_BAR = 1,
    FRAME_OPPONENT_NAME = 2,
    OBJECT_OPPONENT_LEVEL = 1,
    OBJECT_OPPONENT_NAME = 2,
};
enum WaveArt {
    FRAME_WAVES = 0,
    FRAME_LATER_WAVES = 1,
    FRAME_GOLD = 2,
    OBJECT_FIRST_MARK = 3,
    // These show a wave's number.
    OBJECT_CURRENT_NUMBER = 4,
    OBJECT_ENDING_NUMBER = 4,
    OBJECT_ENDED_NUMBER = 8,
    OBJECT_PASSED_NUMBER = 2,
    OBJECT_COUNTER_NUMBER = 11,
    PICTURE_FIRST_LARGE_NUMBER = 25,  // the small ones are the set's first
};
// A wave's mark plays its change once, then rests in a looping picture. The step is kept in the
// wave's record.
enum MarkStep { MARK_CHANGES = 0, MARK_RESTS = 1 };
enum FloorArt { FRAME_TRACK = 0, FRAME_MARKER = 1, FRAME_TRACK_ENDS = 2, OBJECT_FLOOR_NUMBER = 2 };

constexpr int highlight = 0x64ffff;

// The share of the unit's current HP, without the trailing that easeLife adds.
float lifeOf(const Player& unit) { return Battle::share(unit.get(PLAYER_HP), unit.get(PLAYER_MAXHP)); }

}  // namespace

// ---- Shared ----

void BattleHud::drawModeClock(float x) {
    constexpr int timeObject = 2;
    const float seconds = std::max(Battle::stage().timeLeft, 0.0f);
    const int whole = static_cast<int>(seconds);
    char text[40];
    // For 75.5 seconds this writes 01:15:50. snprintf cuts the text at the size of the buffer.
    std::snprintf(text, sizeof text, "%02d:%02d:%02d", whole / 60, whole % 60,
                  static_cast<int>(seconds * 100) % 100);
    graphics->setObjStr(heroUiAni, HERO_UI_CLOCK, 0, timeObject, text);
    drawModeFrame({x, headerY}, HERO_UI_CLOCK, 0);
}

// The offset moves just the speed button. The hero battle uses it to set the button lower.
void BattleHud::drawPauseAndSpeed(float speedOffset) {
    drawAni(gameUiAni, graphics->screenWidth, headerY, UI_ROW_PAUSE_BUTTON, &hudTicker[TICKER_PAUSE_BUTTON]);
    drawFrame({0, headerY + speedOffset}, UI_ROW_SPEED_BUTTON, speedLevel);
}

void BattleHud::drawModeFrame(Vec2 place, int row, int frame) {
    graphics->drawAniOneFrame(heroUiAni, place, row, frame, nullptr);
}

// areaFrame gives the area that the share is measured on, and barFrame is the picture cut to it.
// The clip is lifted again, so callers can go on drawing.
void BattleHud::drawModeBar(Vec2 place, int row, int areaFrame, int barFrame, float share) {
    graphics->setGaugeClip(heroUiAni, row, areaFrame, place, share);
    drawModeFrame(place, row, barFrame);
    graphics->reSetClip();
}

void BattleHud::drawLargeNumber(Vec2 place, int value, float size, int align) {
    constexpr int digitsRow = 21;
    // Keeps the size from reaching whatever the caller draws next.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    graphics->drawNumber(place.x, place.y, value, align, Battle::findOrLoad("ui_ani"), digitsRow, -1, -1);
}

// Draws the panel with its life bar and returns the place of object 0, where the caller puts the
// member's icon.
Vec2 BattleHud::drawMemberPanel(int index, float life) {
    const Vec2 place = {80 + scaled(120.0f * index), graphics->screenHeight + footerY};
    drawModeFrame(place, HERO_UI_MEMBER, MEMBER_PANEL);
    drawModeBar(place, HERO_UI_MEMBER, MEMBER_PANEL, MEMBER_PANEL_BAR, life);
    return graphics->getObjPos(heroUiAni, HERO_UI_MEMBER, MEMBER_PANEL, 0, &place);
}

// Each call moves hpLag one step towards hpShown, so it belongs in a frame just once per unit.
float BattleHud::easeLife(Player& unit) {
    Battle::ease(unit.hpLag, unit.hpShown, 3);
    return Battle::share(unit.hpLag, unit.hpMax);
}

// Skips summoned units, which may carry the id looked for, as well as removed and dying ones.
// Returns null when none is left, and callers have to test for that.
const Player* BattleHud::findLivingUnit(int id) {
    const auto side = Battle::units().heroes();
    const auto found = std::ranges::find_if(side, [id](const Player* unit) {
        return unit->id() == id && !unit->isSummoned() && !unit->removed && !unit->isDying();
    });
    return found == side.end() ? nullptr : *found;
}

void BattleHud::drawMainHeroGauge() {
    if (Player* const hero = Battle::units().mainHero) hero->drawHP();
}

// ---- The hero battle ----

void BattleHud::drawHeroModeGameUI() {
    drawPauseAndSpeed(scaled(70));
    drawRunNumbers();
    drawPlayedCards();
    drawModeClock(graphics->screenCentre.x);
    drawOpponentTeam();
    drawNewZombieAndTipButton();

    for (int index = 0; index < HeroBattleInfo::teamSize; ++index) {
        Player* const hero = heroPanel[index].hero;
        // A panel without a hero is still drawn, with an empty bar, so the others keep their
        // places.
        const Vec2 iconPlace = drawMemberPanel(index, hero ? easeLife(*hero) : 0);
        GameIcons::drawPlayerIcon(iconPlace, hero, 1, true);
    }
}

void BattleHud::drawRunNumbers() {
    const HeroBattleInfo::Run& run = account().heroBattle.run;
    const Vec2 corner = {0, headerY};
    // The numbers are not part of the art. They are drawn over it, at the places its objects mark.
    const auto placeOf = [&](RunObject object) {
        return graphics->getObjPos(heroUiAni, HERO_UI_RUN, 0, object, &corner);
    };
    drawModeFrame(corner, HERO_UI_RUN, 0);
    drawLargeNumber(placeOf(OBJECT_RUN_VALUE), run.runValue, 0.5f, ALIGN_RIGHT | ALIGN_VCENTER);

    // Set up after the first number, so the highlight colours just the streak and the coins.
    const KSDrawGuard guard(*graphics);
    graphics->setAniColor(highlight);
    drawLargeNumber(placeOf(OBJECT_STREAK), run.streak, 1, ALIGN_CENTER);
    drawLargeNumber(placeOf(OBJECT_COINS), run.coins, 0.5f, ALIGN_RIGHT | ALIGN_VCENTER);
}

// The cards stand in a row at fixed places. One with level 0 is grey and has neither level nor
// full mark.
void BattleHud::drawPlayedCards() {
    const auto& cards = account().heroBattle.cards;
    for (int index = 0; index < std::ssize(cards); ++index) {
        const HeroBattleInfo::BuffCard& card = cards[index];
        const Vec2 place = {scaled(90.0f * index + 80), headerY + scaled(160)};
        const KSDrawGuard guard(*graphics);
        if (card.level == 0) {
            graphics->setAniShader(AniShader::Gray);
        } else {
            // The full mark comes in addition to the level's text, not instead of it.
            if (card.level >= card.cap)
                graphics->drawAniOneObj(heroUiAni, place, HERO_UI_CARDS, FRAME_CARD_MARKS, OBJECT_CARD_FULL,
                                        nullptr);
            graphics->drawAniOneObjStr(heroUiAni, place, HERO_UI_CARDS, FRAME_CARD_MARKS, OBJECT_CARD_LEVEL,
                                       HeroBattleInfo::percentText(card.level), nullptr);
        }
        // Each card has a frame of its own after the marks, so the card at index 2 uses frame 3.
        drawModeFrame(place, HERO_UI_CARDS, FRAME_FIRST_CARD + index);
    }
}

// From the right edge inward, and his name after them.
void BattleHud::drawOpponentTeam() {
    constexpr float size = 0.8f;
    const HeroBattleInfo& record = account().heroBattle;
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);

    Vec2 place = {graphics->screenWidth - scaled(50) * size, headerY};
    // The two lists can differ in length, and first(count) must not go past the end of the units.
    // With 3 members and 2 units, 2 are drawn.
    const size_t count = std::min(record.opponent.members.size(), record.opponentUnits.size());
    for (Player* const unit : std::span(record.opponentUnits).first(count)) {
        drawModeFrame(place, HERO_UI_OPPONENT, FRAME_OPPONENT);
        if (unit) {
            // Called for its step alone. The bar below takes the true HP from lifeOf.
            easeLife(*unit);
            drawModeBar(place, HERO_UI_OPPONENT, FRAME_OPPONENT, FRAME_OPPONENT_BAR, lifeOf(*unit));
            GameIcons::drawPlayerIcon(
                graphics->getObjPos(heroUiAni, HERO_UI_OPPONENT, FRAME_OPPONENT, 0, &place), unit, 0.9f,
                true);
        }
        // Also moves on for a missing unit, which keeps its empty frame. After the loop this is
        // the next free place to the left, where the name goes.
        place.x -= scaled(120) * size;
    }

    graphics->setObjStr(heroUiAni, HERO_UI_OPPONENT, FRAME_OPPONENT_NAME, OBJECT_OPPONENT_LEVEL,
                        "Lv." + std::to_string(record.opponent.level));
    graphics->setObjStr(heroUiAni, HERO_UI_OPPONENT, FRAME_OPPONENT_NAME, OBJECT_OPPONENT_NAME,
                        record.opponent.name);
    drawModeFrame(place, HERO_UI_OPPONENT, FRAME_OPPONENT_NAME);
}

// ---- Warigari ----

void BattleHud::drawWarigariModeGameUI() {
    // The record is taken as changeable because drawing plays its ticker on.
    WarigariBattleInfo& record = account().warigari;
    const Vec2 top = {graphics->screenCentre.x, headerY};
    const int waves = static_cast<int>(record.waves.size());
    drawModeFrame(top, HERO_UI_WAVES, FRAME_WAVES);
    for (int wave = 0; wave < waves; ++wave)
        drawWaveMark(
            wave, graphics->getObjPos(heroUiAni, HERO_UI_WAVES, FRAME_WAVES, OBJECT_FIRST_MARK + wave, &top));

    // The picture is swapped in the art itself, so this has to come before the draw. The index is
    // held at the last wave: with 5 waves and waveIndex at 5, it is 4 and the picture 29.
    graphics->changeImageOneAnimationByObjIdx(
        heroUiAni, HERO_UI_WAVE_COUNTER, OBJECT_COUNTER_NUMBER,
        PICTURE_FIRST_LARGE_NUMBER + std::min(record.waveIndex, waves - 1));
    drawAni(heroUiAni, top, HERO_UI_WAVE_COUNTER, &record.ticker);

    drawMainHeroGauge();
    drawPauseAndSpeed();
    drawCollectedGold();
    // No units are deployed in this mode, so an empty bar fills the place of the buttons. It comes
    // before the skills, which are drawn over it.
    drawEmptyDeployBar();
    drawHeroSkillUI();
    drawHeroComboGauge({graphics->screenCentre.x, graphics->screenHeight});
}

// All five marks share their rows, so each puts its number in first.
void BattleHud::drawWaveMark(int index, Vec2 place) {
    WarigariBattleInfo& record = account().warigari;
    // A wave still to come has a plain mark, with its index as the object. It returns before the
    // shared rows are touched.
    if (index > record.waveIndex)
        return graphics->drawAniOneObj(heroUiAni, place, HERO_UI_WAVES, FRAME_LATER_WAVES, index, nullptr);

    // Takes the wave's index as the picture, so index 0 uses the first picture of the set.
    const auto number = [&](eHeroUiRow row, WaveArt object) {
        graphics->changeImageOneAnimationByObjIdx(heroUiAni, row, object, index);
    };
    number(HERO_UI_WAVE_CURRENT, OBJECT_CURRENT_NUMBER);
    number(HERO_UI_WAVE_ENDS, OBJECT_ENDING_NUMBER);
    number(HERO_UI_WAVE_ENDS, OBJECT_ENDED_NUMBER);
    number(HERO_UI_WAVE_PASSED, OBJECT_PASSED_NUMBER);

    WarigariBattleInfo::Wave& wave = record.waves[index];
    // The same step means different rows: the current wave's mark comes and then stays, while an
    // earlier one ends and then stays as passed.
    const bool isCurrent = index == record.waveIndex;
    if (wave.markStep == MARK_RESTS) {
        drawAni(heroUiAni, place, isCurrent ? HERO_UI_WAVE_CURRENT : HERO_UI_WAVE_PASSED, &wave.ticker);
    } else if (drawAni(heroUiAni, place, isCurrent ? HERO_UI_WAVE_COMES : HERO_UI_WAVE_ENDS, &wave.ticker)) {
        wave.ticker.reset(-1);
        wave.markStep = MARK_RESTS;
    }
}

void BattleHud::drawCollectedGold() {
    // The shown amount and the progress of its count live in the record, so the count goes on from
    // frame to frame. Both are handed in and replaced together by what comes back.
    WarigariBattleInfo& record = account().warigari;
    std::tie(record.shownGold, record.goldCountProgress) =
        KSMath::Constant({record.shownGold, record.goldCountProgress}, record.goldCountStart,
                         static_cast<float>(record.deck.get(DECK_GOLD)), graphics->frameTime);
    drawModeFrame({graphics->screenWidth, headerY}, HERO_UI_WAVES, FRAME_GOLD);
    drawLargeNumber({graphics->screenWidth - scaled(100), headerY + scaled(55)},
                    static_cast<int>(record.shownGold), 0.75f, ALIGN_RIGHT | ALIGN_VCENTER);
}

// Draws the bar with all its slots empty, whatever the deck holds. No button state is read or
// changed.
void BattleHud::drawEmptyDeployBar() {
    constexpr int specialFrame = 3;
    drawFrame({0, graphics->screenHeight + footerY}, UI_ROW_DEPLOY_BAR, 0);
    for (int slot = 0; slot < deckSlots; ++slot)
        drawFrame(deployPlace(slot, footerY), UI_ROW_DEPLOY_SLOT, SLOT_EMPTY);
    drawFrame(deployPlace(BUTTON_SPECIAL, footerY), UI_ROW_DEPLOY_BAR, specialFrame);
}

// ---- The infinity mode ----

void BattleHud::drawInfinityModeGameUI() {
    drawModeClock(graphics->screenCentre.x);
    drawPenalties();
    drawFloorProgress();

    for (int index = 0; index < deckSlots; ++index) {
        // The deck counts its slots from 1, the panels from 0.
        PlayerInfo* const member = account().infinity.deck.getSlot(index + 1);
        // Looked up anew in each frame, so a unit that dies or is removed is no longer found and
        // its panel turns grey.
        const Player* const unit = member ? findLivingUnit(member->get(PLAYER_ID)) : nullptr;
        const float life = unit ? lifeOf(*unit) : 0;
        const KSDrawGuard guard(*graphics);
        // Set before both the panel and the icon, as drawMemberPanel runs as an argument of the
        // icon's call. A missing unit has life 0 and is grey too.
        if (life == 0) graphics->setAniShader(AniShader::Gray);
        GameIcons::drawPlayerIcon(drawMemberPanel(index, life), member, 1, true, false, false);
    }

    drawMainHeroGauge();
    drawPauseAndSpeed();
    drawHeroSkillUI();
    drawHeroComboGauge({graphics->screenCentre.x, graphics->screenHeight});
}

// Closed up to the right.
void BattleHud::drawPenalties() {
    const auto* const floor = account().infinity.currentLevel();
    if (!floor) return;

    const Vec2 origin = {graphics->screenWidth - scaled(130), headerY - scaled(10)};
    // Counts down from the number of entries, and just the real penalties use up a place. With
    // four entries, the second of them empty, the fourth gets place 3, the third 2 and the first
    // 1, and place 0 at the left stays free.
    int place = static_cast<int>(floor->buffs.size());
    for (const BuffInfo& penalty : floor->buffs | std::views::reverse) {
        if (penalty.get(BUFF_STAT_TYPE) != BUFF_NONE) drawPenalty(penalty, --place, origin);
    }
}

void BattleHud::drawPenalty(const BuffInfo& penalty, int place, Vec2 origin) {
    constexpr int penaltiesFrame = 4;
    constexpr int objectsEach = 3;  // the icon's place is the first, the text the last
    // Place 2 starts at object 6, which marks its icon, and its text is object 8.
    const int object = objectsEach * place;
    drawFrame(objectPlace(origin, UI_ROW_NEXT_FLOOR, penaltiesFrame, object), UI_ROW_PENALTY_ICONS,
              penalty.getPanaltyIcon());
    // The value is measured against noChange in hundredths of a percent, so a value 1500 below it
    // reads 15%.
    const int percent = (BuffInfo::noChange - penalty.get(BUFF_STAT_VALUE)) / 100;
    graphics->drawAniOneObjStr(gameUiAni, origin, UI_ROW_NEXT_FLOOR, penaltiesFrame, object + objectsEach - 1,
                               std::to_string(percent) + "%", nullptr);
}

void BattleHud::drawFloorProgress() {
    const InfinityBattleInfo& record = account().infinity;
    // levelIndex counts from 0, the floor shown from 1.
    const int floor = record.levelIndex + 1;
    const Vec2 place = {graphics->screenCentre.x, headerY + scaled(115)};
    Vec2 marker = place;
    if (const _HitRectF* const track =
            graphics->getHitRect(gameUiAni, UI_ROW_FLOORS, FRAME_TRACK_ENDS, 0, false))
        marker.x += track->x + track->width * Battle::share(floor, record.levels.size());

    drawFrame(place, UI_ROW_FLOORS, FRAME_TRACK);
    // Drawn between the track and its ends, so the ends lie over the marker when it gets there.
    drawFrame(marker, UI_ROW_FLOORS, FRAME_MARKER);
    drawFrame(place, UI_ROW_FLOORS, FRAME_TRACK_ENDS);
    // Placed by the marker, not by the track, so the number travels with it.
    drawLargeNumber(objectPlace(marker, UI_ROW_FLOORS, FRAME_MARKER, OBJECT_FLOOR_NUMBER), floor, 0.4f,
                    ALIGN_CENTER);
}
