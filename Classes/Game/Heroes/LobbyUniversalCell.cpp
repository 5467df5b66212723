/*
 * Runs a popup in which cells are set against the material that the selected record still lacks.
 * init takes a snapshot of the cells owned and of the target, and the keys then only raise chosen,
 * which checkExchangeButtonsWork turns into the three flags that paint hands to the keys. Anything
 * that changes chosen, held, required or cellsOwned has to call it again, or the keys show an old
 * state. The gauges and shownAmount merely trail behind these numbers, a little with each paint.
 */
#include "Classes/Game/Heroes/LobbyUniversalCell.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

constexpr int cellItem = 68006;
constexpr int lastEvolution = 6;
// Stands for both held and required at the last evolution, so only their equality matters.
constexpr int fullGauge = 100;

enum Text {
    TEXT_HERO_TITLE = 649,
    TEXT_UNIT_TITLE = 650,
    TEXT_HELD = 651,
    TEXT_RESULT_TITLE = 652,
    TEXT_RESULT = 653,
};

// "mode".
enum CellArt {
    // Rows, frames and objects are numbered separately, so values repeat: objects 20 and 21 lie on
    // the panel, objects 0 to 4 on the frame of texts.
    ROW_CELLS = 68,
    FRAME_PANEL = 0,
    OBJECT_CELL = 20,
    OBJECT_MATERIAL = 21,
    FRAME_CLOSE = 1,
    FRAME_CLOSE_PRESSED = 2,
    FRAME_TEXTS = 3,
    OBJECT_STEP = 0,
    OBJECT_NEXT_STEP = 1,
    OBJECT_HELD = 2,
    OBJECT_OWNED = 3,
    OBJECT_TITLE = 4,
    FRAME_GAUGE = 4,
    FRAME_ADD_ONE = 5,
    FRAME_ADD_TEN = 6,
    FRAME_CONFIRM = 7,
    FRAME_AMOUNT = 8,
};

constexpr float iconSize = 1.5f;
constexpr float gaugeRises = 5;  // parts of its way, a second
constexpr float gaugeFalls = 10;

}  // namespace

LobbyUniversalCell::LobbyUniversalCell() : titleText(TEXT_UNIT_TITLE) {
    mainAni = graphics->findAnimation("mode");
}

void LobbyUniversalCell::init() {
    openPopup();
    cellsOwned = UserDataManager::Instance()->getItemAmount(cellItem);
    takeTarget();
    chosen = shownAmount = 0;
    heldGauge = previewGauge = {};
    // Has to come last, since it reads the cells, the target and the choice set above.
    checkExchangeButtonsWork();
}

void LobbyUniversalCell::takeTarget() {
    // Cleared first, because a missing record or material leaves them as they are. With required
    // at 0 no cell can be added, and the gauges stay empty.
    targetItem = required = held = evolution = 0;
    const PlayerInfo* const record = LobbyManager::Instance()->selectedHero;
    if (!record) return;

    if (record->get(PLAYER_KIND) == KIND_HERO) titleText = TEXT_HERO_TITLE;
    if (record->get(PLAYER_KIND) == KIND_UNIT) titleText = TEXT_UNIT_TITLE;
    evolution = record->get(PLAYER_EVOLUTION);
    if (const UpgradeItem* const material = LobbyUnitManager::firstEvolutionMaterial(*record)) {
        targetItem = material->itemId;
        required = material->required;
        held = material->held();
    }
    // Equal numbers switch off both adding keys and fill the gauge.
    if (evolution >= lastEvolution) held = required = fullGauge;
}

// ---- The choice ----

void LobbyUniversalCell::checkExchangeButtonsWork() {
    const int left = cellsOwned - chosen;
    canConfirm = chosen > 0;
    // With 12 of 30 held and 10 chosen, 22 < 30 still leaves room. Adding ten needs ten cells in
    // hand, even where fewer would complete the material.
    canAddOne = chosen + held < required && left > 0;
    canAddTen = canAddOne && left >= 10;
}

void LobbyUniversalCell::doExchangeAdd(int cells) {
    // Cuts off what is beyond the need: 12 of 30 held and 10 chosen, ten more give min(20, 18) =
    // 18. The cells owned aren't compared here; the flags of the keys do that.
    chosen = std::min(chosen + cells, required - held);
    checkExchangeButtonsWork();
}

void LobbyUniversalCell::doNetExchangeOk() {
    PopupManager::tell(formatText(graphics->getStrData(TEXT_RESULT), {chosen}));
    PopupManager::Instance()->setTitle(graphics->getStrData(TEXT_RESULT_TITLE));
    doButtonHide();
}

// ---- Drawing ----

void LobbyUniversalCell::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    {
        const KSDrawGuard guard(*graphics);
        startPopup();
        drawWindow();
        drawProgress();
        drawKey(FRAME_ADD_ONE, canAddOne, [this](int) { doExchangeAdd(1); });
        drawKey(FRAME_ADD_TEN, canAddTen, [this](int) { doExchangeAdd(10); });
        drawKey(FRAME_CONFIRM, canConfirm, [this](int) { doSendExchange(); });
    }
    if (getPopupScale()) lobby->closeOverlay();
}

void LobbyUniversalCell::drawWindow() {
    LobbyManager* const lobby = LobbyManager::Instance();
    const ButtonAction hide = [this](int) { doButtonHide(); };
    graphics->drawAniOneFrameCenter(mainAni, ROW_CELLS, FRAME_PANEL, nullptr);
    graphics->drawButton(mainAni, ROW_CELLS, FRAME_CLOSE, FRAME_CLOSE_PRESSED, graphics->screenCentre, hide);
    graphics->setBackButtonAction(hide);
    for (const auto& [object, item] : {std::pair{OBJECT_CELL, cellItem}, {OBJECT_MATERIAL, targetItem}})
        lobby->drawItemIcon(graphics->getObjPos(mainAni, ROW_CELLS, FRAME_PANEL, object), item, iconSize,
                            true);

    const std::string heldFormat = graphics->getStrData(TEXT_HELD);
    // Held is read from the account, because the member held is only a filler at the last
    // evolution. The next step stops there too: 3 leads to 4, but 6 shows 6 twice.
    const std::pair<int, std::string> texts[] = {
        {OBJECT_STEP, "x" + std::to_string(evolution)},
        {OBJECT_NEXT_STEP, "x" + std::to_string(std::min(evolution + 1, lastEvolution))},
        {OBJECT_HELD, formatText(heldFormat, {UserDataManager::Instance()->getItemAmount(targetItem)})},
        {OBJECT_OWNED, formatText(heldFormat, {cellsOwned})},
        {OBJECT_TITLE, graphics->getStrData(titleText)},
    };
    for (const auto& [object, text] : texts)
        graphics->setObjStr(mainAni, ROW_CELLS, FRAME_TEXTS, object, text);
    graphics->drawAniOneFrameCenter(mainAni, ROW_CELLS, FRAME_TEXTS, nullptr);
}

void LobbyUniversalCell::drawProgress() {
    // One cell a paint, so the number runs up to a choice of ten instead of jumping.
    if (shownAmount < chosen) ++shownAmount;
    // The preview goes first and the grey gauge of the held pieces covers its beginning, which
    // leaves the chosen part in colour.
    drawCellGauge(previewGauge, held + chosen);

    std::string amount = "MAX";
    if (evolution < lastEvolution) {
        const KSDrawGuard guard(*graphics);
        graphics->setAniShader(AniShader::Gray);
        drawCellGauge(heldGauge, held);
        amount = std::to_string(held + shownAmount) + "/" + std::to_string(required);
    }
    graphics->drawAniOneObjStrCenter(mainAni, ROW_CELLS, FRAME_AMOUNT, 0, amount, nullptr);
}

void LobbyUniversalCell::drawCellGauge(tagGAUGE& gauge, int value) {
    const float target = std::clamp(value, 0, required);
    const float speed = gauge.shown > target ? gaugeFalls : gaugeRises;
    // Goes a share of the remaining way: at 0.02 seconds and speed 5 that is a tenth, so from 0
    // towards 30 it reaches 3, then 5.7. The limit of 1 keeps a long frame from overshooting.
    gauge.shown += (target - gauge.shown) * std::min(graphics->frameTime * speed, 1.0f);
    // Also keeps the division below from a required of 0, for which the target is 0 and the gauge
    // never leaves it.
    if (gauge.shown <= 0) return;

    graphics->setGaugeClip(mainAni, ROW_CELLS, FRAME_GAUGE, graphics->screenCentre, gauge.shown / required);
    graphics->drawAniOneFrameCenter(mainAni, ROW_CELLS, FRAME_GAUGE, nullptr);
    graphics->reSetClip();
}

void LobbyUniversalCell::drawKey(int frame, bool active, ButtonAction action) {
    const KSDrawGuard guard(*graphics);
    if (!active) graphics->setAniShader(AniShader::Gray);
    graphics->drawButton(mainAni, ROW_CELLS, frame, frame, graphics->screenCentre, std::move(action), active);
}
