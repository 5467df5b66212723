/*
 * Spends experience items on the selected record and animates what they bring. A tap, the repeat
 * of a held key and the automatic button all end in send(), and the reply, through
 * doNetLevelupOk(), adds the experience and removes the items. The drawing then finds the record
 * ahead of the gauge and lets it catch up level by level. Holds, gauge and effects advance by the
 * frame time inside drawLevelup(), so they stand still while the tab isn't drawn. Spending and
 * drawing need a selected record.
 */
#include "Classes/Game/Heroes/LevelupTab.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <utility>
#include <vector>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Heroes/RosterArt.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

using roster::numberText;

// "mode".
enum TabArt {
    ROW_TAB = 71,
    ROW_GAUGE_BURST = 89,

    FRAME_BACK = 0,
    FRAME_GAUGE = 1,
    FRAME_TEXTS = 2,
    FRAME_ITEM_TEXTS = 3,
    OBJECT_HELD = 2,
    OBJECT_ITEM_EXP = 3,
    FRAME_ITEM_KEY = 4,
    FRAME_NO_ITEM = 5,
    FRAME_BOX = 6,
    FRAME_COMPARE = 7,
    FRAME_AUTO = 8,
    FRAME_USED = 9,
    OBJECT_USED = 1,
};

enum Text { TEXT_LEVEL_LIMIT = 243, TEXT_TO_NEXT_LEVEL = 678, TEXT_NO_ITEM = 690 };
enum GuideQuest { QUEST_HERO_LEVEL = 4, QUEST_UNIT_LEVEL = 7 };

constexpr int expColumn = 5;
constexpr int mostOfOneItem = std::numeric_limits<int16_t>::max();  // that a request can name

constexpr float repeatSeconds = 0.3f;
constexpr float gaugeEasing = 10;  // parts of the way, a second
constexpr float gaugeArrival = 0.1f;
constexpr float useEffectSeconds = 2;
constexpr float useBurstSize = 1.2f;
constexpr float itemSize = 0.88f;

// Lengths of the layout.
constexpr Vec2 badgeShift{42, -42};
constexpr float usedTextHeight = 20;
constexpr float usedTextRise = 30;  // a second

// Items are counted from 0 on this tab, while the account and the tables know them by firstItem +
// item: item 2 is 69003.
int heldOf(int item) { return UserDataManager::Instance()->getItemAmount(LevelupTab::firstItem + item); }

int expOf(int item) { return DesignTables::getData(LevelupTab::firstItem + item, expColumn); }

int spanOf(const PlayerInfo& record) { return PlayerInfo::getTotalExp(record.get(PLAYER_LEVEL)); }

LobbyHeroManager& heroScreen() { return *LobbyManager::Instance()->screen<LobbyHeroManager>(); }

// The small items first. The last one may give more than it takes to reach the account's level.
LevelupTab::ItemCounts itemsToLimit(const PlayerInfo& record) {
    LevelupTab::ItemCounts counts{};
    // All counts stay zero for a record at its limit, and send() drops such a list without a
    // request.
    if (record.isLevelUpLimit()) return counts;

    // Starts below zero by what the current level already has, then adds the full span of each
    // level up to the account's. With 30 gained at level 4, spans of 100 and 120 and an account at
    // level 6, 190 is missing.
    int64_t missing = -record.get(PLAYER_EXP);
    for (int level = record.get(PLAYER_LEVEL); level < UserDataManager::Instance()->get(ACCOUNT_LEVEL);
         ++level)
        missing += PlayerInfo::getTotalExp(level);
    for (int item = 0; item < LevelupTab::items && missing > 0; ++item) {
        const int64_t each = expOf(item);
        // An item that gives nothing would divide by zero below.
        if (each <= 0) continue;
        // Rounds up: 190 missing at 50 apiece takes 4 items, which leaves -10 and ends the loop.
        // With only 3 held, 40 is left for the next item.
        counts[item] =
            static_cast<int>(std::min<int64_t>({(missing + each - 1) / each, heldOf(item), mostOfOneItem}));
        missing -= counts[item] * each;
    }
    return counts;
}

}  // namespace

LevelupTab::LevelupTab(LobbyRoster& owner, eDataKind recordKind)
    : screen(owner), graphics(KSGraphics::Instance()), kind(recordKind) {}

// Must not be called while nothing is selected; expGaugeSkip() checks for that before it comes
// here.
PlayerInfo& LevelupTab::record() const { return *screen.selectedRecord; }

bool LevelupTab::hasBadge(const PlayerInfo& record) {
    // The flag stands in the loop's condition, so a record without it gets no badge whatever is
    // held.
    for (int item = 0; record.levelUpBadge && item < items; ++item) {
        if (heldOf(item) > 0) return true;
    }
    return false;
}

void LevelupTab::reset() {
    endHold();
    heldItemBurst.stop();
    initLevelupItemUseEffect();
    expGaugeSkip();
}

void LevelupTab::expGaugeSkip() {
    gaugeBurst.stop();
    portraitBurst.stop();
    if (!screen.selectedRecord) return;

    // The record keeps a copy of the gauge's level, value and span, which is set along with the
    // tab's own.
    gauge.level = record().gaugeLevel = record().get(PLAYER_LEVEL);
    gauge.value = gauge.target = record().gaugeValue = static_cast<float>(record().getExp());
    gauge.span = record().gaugeSpan = static_cast<float>(spanOf(record()));
}

void LevelupTab::setLevelUpInfo() {
    expGaugeSkip();
    gauge.value = 0;
}

// ---- Spending items ----

void LevelupTab::doButtonLevelup(int item, bool hold) {
    // The items leave the account only with the reply, so a second request before it could spend
    // the same ones again.
    if (NetworkManager::Instance()->isWaiting()) return;

    LobbyManager* const lobby = LobbyManager::Instance();
    if (heldOf(item) == 0) {
        const std::string& name = DesignTables::getName(firstItem + item);
        if (kind == KIND_HERO) lobby->setMessage(formatText(graphics->getStrData(TEXT_NO_ITEM), {name}), 0);
        return;
    }
    // Letting go of a held key is no further tap.
    if (!hold && heldItem != noItem) return;

    // Set even if the limit stops the request below, so that letting go of the key stays quiet
    // there too.
    if (hold) heldItem = item;
    if (record().isLevelUpLimit()) {
        // The first repeat at the limit sets limitTold and shows the message; later ones find it
        // set and stay silent until endHold() clears it. A tap doesn't touch the flag and is told
        // each time.
        const bool isTold = hold && std::exchange(limitTold, true);
        if (!isTold) lobby->setMessage(graphics->getStrData(TEXT_LEVEL_LIMIT), 0);
        return;
    }
    ItemCounts counts{};
    counts[item] = 1;
    send(counts, false);
}

void LevelupTab::doButtonLevelupAuto() {
    if (NetworkManager::Instance()->isWaiting()) return;
    send(itemsToLimit(record()), true);
}

void LevelupTab::send(const ItemCounts& counts, bool automatic) {
    std::vector<UsedItem> used;
    // A count above zero needs a stack in the account, because its uid is read straight from the
    // one found. Both callers look at the amount held first.
    for (int item = 0; item < items; ++item) {
        if (counts[item] > 0)
            used.push_back({UserDataManager::Instance()->findItem(firstItem + item)->uid, counts[item]});
    }
    if (used.empty()) return;

    NetworkManager* const network = NetworkManager::Instance();
    const bool isHero = kind == KIND_HERO;
    if (isHero) {
        network->SendHeroLevelUpRequest(record().uid, used);
    } else {
        network->SendUnitLevelUpRequest(record().uid, used);
    }
    // The reply may outlast both the screen and the record.
    const auto ok = [isHero, code = record().get(PLAYER_ID), counts, automatic] {
        const LobbyManager* const lobby = LobbyManager::Instance();
        LobbyRoster* owner = lobby->screen<LobbyUnitManager>();
        if (isHero) owner = lobby->screen<LobbyHeroManager>();
        if (owner) owner->levelup.doNetLevelupOk(code, counts, automatic);
    };
    network->setPostAction(ok);
}

void LevelupTab::doNetLevelupOk(int recordCode, const ItemCounts& counts, bool automatic) {
    UserDataManager* const account = UserDataManager::Instance();
    // The record is looked up by its id, as another one may be selected by the time the reply
    // comes.
    PlayerInfo* const trained = account->findPlayer(recordCode);
    if (!trained) return;

    int levels = 0;
    for (int item = 0; item < items; ++item) {
        if (counts[item] == 0) continue;
        // Levels are summed over all the items, so one reply reports the guide quest once at most,
        // however many levels it brought.
        levels += trained->doAddLevelUpExp(counts[item] * expOf(item));
        account->removeItem(firstItem + item, counts[item]);
    }
    trained->calBaseStat(1);
    account->checkUpgrade();

    // A key that is still held waits a full interval from the reply before it asks for the next
    // item.
    holdSeconds = 0;
    if (automatic) setLevelupItemUserEffect(counts);
    if (kind == KIND_UNIT && heldItem != noItem) heldItemBurst.start();
    if (levels > 0) account->doGuideQuestComplete(kind == KIND_HERO ? QUEST_HERO_LEVEL : QUEST_UNIT_LEVEL);
}

// Gets the key of each held item in every frame that draws one. A press shorter than repeatSeconds
// never sets heldItem and so remains a tap.
void LevelupTab::procHold(int item, const KSBUTTON& button) {
    if (button.state == ButtonState::Normal) {
        // The other keys are in the normal state while one is pressed, so a key may end only its
        // own hold.
        if (item == pressedItem) endHold();
        return;
    }

    // Moving to another key drops the time gathered on the last one, and lets the limit be told
    // again.
    if (item != pressedItem) endHold();
    pressedItem = item;
    holdSeconds += graphics->frameTime;
    if (holdSeconds < repeatSeconds) return;

    holdSeconds = 0;
    doButtonLevelup(item, true);
}

void LevelupTab::endHold() {
    pressedItem = heldItem = noItem;
    holdSeconds = 0;
    limitTold = false;
}

// ---- Drawing ----

void LevelupTab::drawLevelup(bool enabled) {
    KSAnimationInfo* const ani = screen.mainAni;
    const Vec2 centre = graphics->screenCentre;

    graphics->drawAniOneFrameCenter(ani, ROW_TAB, FRAME_BACK, nullptr);
    graphics->drawAniOneFrameCenter(ani, ROW_TAB, FRAME_BOX, nullptr);
    drawLevelupGauge();
    drawTexts();
    graphics->drawButton(
        ani, ROW_TAB, FRAME_COMPARE, FRAME_COMPARE, centre, [this](int) { screen.doButtonShowLevelupInfo(); },
        enabled);
    for (int item = 0; item < items; ++item) drawItem(item, enabled);

    const Rect bar = graphics->placedArea(ani, ROW_TAB, FRAME_GAUGE, centre);
    gaugeBurst.draw(ani, {bar.x + bar.width / 2, bar.y + bar.height / 2}, ROW_GAUGE_BURST);
    // Comes after the gauge and the texts, so a full gauge is seen for a frame before the next
    // level starts from empty.
    procLevel();

    graphics->drawButton(
        ani, ROW_TAB, FRAME_AUTO, FRAME_AUTO, centre, [this](int) { doButtonLevelupAuto(); }, enabled);
    drawLevelupItemUseEffect();
}

std::string LevelupTab::expText(int decimals) const {
    const auto number = kind == KIND_HERO ? numberText : roster::shortNumberText;
    const int exp = record().get(PLAYER_EXP);
    const int span = spanOf(record());
    // 50 of 200 without decimals ends in (25%). The factor is a double, which keeps the product
    // from overflowing and the division from cutting the fraction. The span must not be zero.
    return number(exp) + "/" + number(span) + app::Format("(%.*f%%)", decimals, exp * 100.0 / span);
}

void LevelupTab::drawTexts() {
    const int missing = spanOf(record()) - record().get(PLAYER_EXP);
    // The place in this array is the object's number in the frame, so the order has to match the
    // artwork. The levels come from the gauge and climb with it, while the experience is the
    // record's and jumps at once.
    const std::string texts[] = {
        app::Format("%02d", gauge.level),
        app::Format("%02d", gauge.level + 1),
        numberText(heroScreen().currentPower),
        numberText(heroScreen().nextPower),
        expText(0),
        kind == KIND_HERO ? graphics->getStrData(TEXT_TO_NEXT_LEVEL) + " " + numberText(missing) + " EXP"
                          : record().text,
    };
    for (int object = 0; object < std::ssize(texts); ++object)
        graphics->setObjStr(screen.mainAni, ROW_TAB, FRAME_TEXTS, object, texts[object]);
    graphics->drawAniOneFrameCenter(screen.mainAni, ROW_TAB, FRAME_TEXTS, nullptr);
}

Vec2 LevelupTab::itemPosition(int item) const {
    const Rect box = graphics->placedArea(screen.mainAni, ROW_TAB, FRAME_BOX, graphics->screenCentre);
    // Centres each item in one of five equal columns: in a box at x 100 that is 500 wide, item 0
    // stands at 150 and item 4 at 550.
    return {box.x + box.width * (item + 0.5f) / items, box.y + box.height / 2};
}

void LevelupTab::drawItem(int item, bool enabled) {
    KSAnimationInfo* const ani = screen.mainAni;
    const Vec2 position = itemPosition(item);
    const int held = heldOf(item);

    if (held == 0) {
        graphics->drawAniOneFrame(ani, position, ROW_TAB, FRAME_NO_ITEM, nullptr);
        // The last one may have been spent during the hold. Without a key its release would not
        // reach procHold(), so the hold has to end here.
        if (item == pressedItem) endHold();
    } else {
        // There is none while a reply is due, which doesn't end a hold.
        const KSBUTTON* const button = graphics->drawButton(
            ani, ROW_TAB, FRAME_ITEM_KEY, FRAME_ITEM_KEY, position,
            [this, item](int) { doButtonLevelup(item, false); }, enabled);
        if (button) procHold(item, *button);
    }

    {
        const KSDrawGuard guard(*graphics);
        if (held == 0) graphics->setAniShader(AniShader::Gray);
        const UpgradeItem material{firstItem + item, 1};
        LobbyManager::Instance()->drawMaterialItem(position, &material, itemSize, false, false, false);
    }
    KSAnimationInfo* const common = GameManager::Instance()->mainAni;
    // The same condition as in hasBadge(), so an item shows a badge exactly when it is a reason
    // for the tab's.
    if (held > 0 && record().levelUpBadge)
        graphics->drawAniOneFrame(common, position + badgeShift * screen.layoutScale(), COMMON_ROW_BADGE, 0,
                                  nullptr);

    // One frame serves all the items, so its texts are set anew right before each drawing.
    graphics->setObjStr(ani, ROW_TAB, FRAME_ITEM_TEXTS, OBJECT_HELD, numberText(held));
    graphics->setObjStr(ani, ROW_TAB, FRAME_ITEM_TEXTS, OBJECT_ITEM_EXP, "+" + std::to_string(expOf(item)));
    graphics->drawAniOneFrame(ani, position, ROW_TAB, FRAME_ITEM_TEXTS, nullptr);
    if (item == heldItem) heldItemBurst.draw(common, position, COMMON_ROW_BURST);
}

void LevelupTab::drawLevelupGauge() {
    gauge.target = std::clamp(gauge.target, 0.0f, gauge.span);
    // Covers a share of the remaining way, a sixth at 60 frames a second. The cap at 1 lets a long
    // frame land on the target instead of beyond it.
    gauge.value += (gauge.target - gauge.value) * std::min(1.0f, graphics->frameTime * gaugeEasing);
    // Easing alone would only come closer and closer, so the last bit is skipped.
    if (std::abs(gauge.target - gauge.value) <= gaugeArrival) gauge.value = gauge.target;

    graphics->setGaugeClip(screen.mainAni, ROW_TAB, FRAME_GAUGE, graphics->screenCentre, shownShare());
    graphics->drawAniOneFrameCenter(screen.mainAni, ROW_TAB, FRAME_GAUGE, nullptr);
    graphics->reSetClip();
}

// The gauge fills once for each level gained. The first time tells the whole gain in power.
void LevelupTab::procLevel() {
    // Once the level is right, the target is read from the record in each frame, so experience
    // that brings no level moves the gauge too.
    if (gauge.level >= record().get(PLAYER_LEVEL)) {
        gauge.target = static_cast<float>(record().get(PLAYER_EXP));
        gauge.span = static_cast<float>(spanOf(record()));
        return;
    }
    gauge.target = gauge.span;
    // Rounding counts 99.6 of 100 as full, which spares the slow end of the easing.
    if (std::round(gauge.value) < std::round(gauge.span)) return;

    // Value and target are left out and so become 0: the gauge starts the new level empty.
    gauge = {.level = gauge.level + 1, .span = static_cast<float>(spanOf(record()))};
    gaugeBurst.start();
    portraitBurst.start();
    const int power = record().getPower();
    // The gain is measured against the power that the hero screen still holds, so this has to
    // precede setTotalPower().
    heroScreen().doShowUpgradeStatInfo(power, power - heroScreen().currentPower);
    heroScreen().setTotalPower(&record());
}

// ---- Effects ----

void LevelupTab::drawPortraitBurst(Vec2 position) {
    portraitBurst.draw(screen.mainAni, position, roster::ROW_LEVEL_BURST);
}

// An amount of 0 switches an effect off, so empty counts clear them all, which is how reset() uses
// this.
void LevelupTab::setLevelupItemUserEffect(const ItemCounts& counts) {
    for (int item = 0; item < items; ++item) {
        useEffects[item].amount = counts[item];
        useEffects[item].seconds = 0;
        useEffects[item].ticker.reset(-1);
    }
}

void LevelupTab::drawLevelupItemUseEffect() {
    for (int item = 0; item < items; ++item) {
        UseEffect& effect = useEffects[item];
        effect.seconds += graphics->frameTime;
        if (effect.seconds >= useEffectSeconds) effect.amount = 0;
        if (effect.amount == 0) continue;

        const Vec2 position = itemPosition(item);
        {
            const KSDrawGuard guard(*graphics);
            graphics->draw.size *= useBurstSize;
            graphics->drawAni(GameManager::Instance()->mainAni, position, COMMON_ROW_BURST, &effect.ticker);
        }
        // The text starts 20 above the item and rises by 30 a second, so it is near 80 when the
        // effect ends after two seconds, all times the layout's scale.
        const float height = (usedTextHeight + effect.seconds * usedTextRise) * screen.layoutScale();
        graphics->setObjStr(screen.mainAni, ROW_TAB, FRAME_USED, OBJECT_USED,
                            "-" + numberText(effect.amount));
        graphics->drawAniOneFrame(screen.mainAni, position - Vec2{0, height}, ROW_TAB, FRAME_USED, nullptr);
    }
}
