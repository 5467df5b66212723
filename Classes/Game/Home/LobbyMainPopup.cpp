/*
 * Carries a building's popup from the press to its end. doButtonBuilding selects the building and
 * opens the canvas, procBuildingPopup draws it, and endBuildingPopup clears the selection once the
 * canvas reports that it is done. The frame is common to all buildings, and the record's workState
 * picks the gauge or the costs and keys within it. Names and stat texts are built in advance by
 * setBuidingInfo, while the level, costs, time and held materials are read anew at every drawing.
 * A popup linked from elsewhere waits in linkedBuilding until the open one is gone.
 */
#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Home/BaseWork.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "platform/services/Log.h"

// The popup of a building: what it does, what its next level brings, and the key that fits its state.

namespace {

// "mode".
enum PopupArt {
    ROW_PRODUCE_EFFECT = 34,
    ROW_POPUP = 99,

    FRAME_PANEL = 0,
    FRAME_TEXTS = 1,
    OBJECT_NAME = 0,
    OBJECT_DESCRIPTION = 1,
    FRAME_UPGRADE = 2,  // or finish
    FRAME_PRODUCE = 3,
    FRAME_FINISH_NOW = 4,
    FRAME_CLOSE = 5,
    FRAME_PICTURE = 6,
    FRAME_STATS = 7,
    OBJECT_LEVEL = 0,
    OBJECT_NEXT_LEVEL = 1,
    OBJECT_FIRST_STAT = 2,
    OBJECT_LEVEL_ARROW = 14,
    FRAME_COSTS = 8,
    OBJECT_TIME = 6,
    OBJECT_COST1 = 7,
    OBJECT_COST2 = 8,
    FRAME_GAUGE = 9,
    FRAME_GAUGE_FILL = 10,
    FRAME_TIME_LEFT = 11,
    FRAME_UPGRADE_PRODUCER = 12,
    FRAME_MATERIALS = 13,
    OBJECT_HELD1 = 4,
    OBJECT_HELD2 = 5,
    OBJECT_CAPTION = 3,  // of the keys and the gauge
};

// The objects of a stat's line.
enum StatObject { STAT_LABEL = 0, STAT_ARROW = 1, STAT_CURRENT = 2, STAT_NEXT = 3, STAT_OBJECTS = 4 };

constexpr int rowUpgradeEffect = 66;  // of "command"

enum Text {
    TEXT_UPGRADE = 17,
    TEXT_UPGRADE_OVER = 229,
    TEXT_PRODUCING = 701,
    TEXT_MAX_LEVEL = 702,
    TEXT_UPGRADING = 708,
};

constexpr float effectSpeed = 1.5f;
constexpr float descriptionWidth = 1250;  // / aniScale, since the size of the font scales it twice
constexpr int guidedStages = 5;           // of the first chapter

std::string withCommas(int amount) { return KSUtil::addComma(std::to_string(amount)); }

// Holding exactly the cost is enough: with 1200 to pay, 1199 held gives the first colour and 1200
// the second. A cost of 0 is written plain, without a colour.
std::string costText(int cost, int held) {
    if (cost == 0) return "0";
    return (held < cost ? "<cff2727>" : "<c1975ff>") + withCommas(cost) + "</c>";
}

// A beginner is led from his buildings back to the next stage.
void leadToNextStage() {
    DialogueManager* const dialogue = DialogueManager::Instance();
    if (dialogue->isTutorialRunning()) return;

    ChapterInfo& chapter = UserDataManager::Instance()->normalChapters[0];
    // Stops at the first stage in the state STAGE_OPEN: if 0 and 1 are not in it but 2 is,
    // currentStage becomes 2 and the dialogue starts. If none of the five is, nothing changes.
    for (int stage = 0; stage < guidedStages; ++stage) {
        if (chapter.getSubChapter(stage)->get(STAGE_STATE) != STAGE_OPEN) continue;
        chapter.currentStage = stage;
        return dialogue->init(TUTORIAL_NEXT_STAGE, true);
    }
}

}  // namespace

// ---- Opening and closing ----

void LobbyMain::doButtonBuilding(int code) {
    tagBUILDINGINFO* const building = findBuilding(code);
    if (!building || !building->record())
        return platform::logAssertion("Classes/Game/LobbyMain", __func__, __LINE__);

    buildingSoundPlay(code);
    // Has to be set before setBuidingInfo and selectedRecord are called below, as both work on the
    // selected building.
    selectedBuilding = building;
    // Shifted by one because 0 means that no popup is open, so the building with index 0 gives
    // state 1.
    state = building->index + 1;
    popupCanvas.openPopup();
    // Drops an effect that was still under way when the last popup closed, or it would go on over
    // this building's picture.
    startPopupEffect(PopupEffect::None);
    setBuidingInfo(nullptr);
    KSSound::Instance()->playEffect(selectedRecord()->workState == WORK_UPGRADING ? "5026.mp3" : "5025.mp3");
}

// Null stands for the selected building's record. The texts are a snapshot, so this has to be
// called again when the record changes, or the stats would lag behind the level, which is read
// live.
void LobbyMain::setBuidingInfo(const PlayerInfo* record) {
    if (!record) record = selectedRecord();
    if (record) popupTexts = BuildingTexts(*record);
}

// Leaves state and selectedBuilding alone: drawing still needs them while the popup closes, and
// endBuildingPopup clears them afterwards.
void LobbyMain::doHideBuildingPopup() { popupCanvas.hidePopup(-1, true); }

// Just notes the code, and procBuildingPopup opens the popup later. A second link made before then
// replaces the first.
void LobbyMain::doLinkBuildingPopup(int code) {
    if (isBuildingPopupOpen()) doHideBuildingPopup();
    linkedBuilding = code;
}

// What lies over a tutorial's button would cover it for good: a linked popup, a shop or a question.
void LobbyMain::procBuildingPopup() {
    if (isBuildingPopupOpen()) {
        // Without a record nothing is drawn, but the check below still runs, so the popup can come
        // to its end.
        if (selectedRecord()) drawBuildingPopup(popupCanvas.popupShown);
        if (popupCanvas.getPopupScale()) endBuildingPopup();
    } else if (linkedBuilding >= 0) {
        // The link is used up before the tutorial is asked about, so a popup refused now does not
        // turn up later.
        const int code = std::exchange(linkedBuilding, -1);
        if (!DialogueManager::Instance()->isTutorialRunning()) doButtonBuilding(code);
    } else if (leadsOn && !graphics->areButtonsHeld()) {
        // Cleared first, so that closing a popup leads on once at most.
        leadsOn = false;
        leadToNextStage();
    }
}

void LobbyMain::endBuildingPopup() {
    // The record is found through selectedBuilding, so this must come before the selection is
    // cleared. A building thus stops being new when its popup closes, not when it opens.
    if (PlayerInfo* const record = selectedRecord()) record->isNew = false;
    state = 0;
    selectedBuilding = nullptr;
    // With a linked popup still to come the player is not led on yet; that waits until the last
    // popup of the chain has closed.
    leadsOn = linkedBuilding < 0;
}

// ---- The frame ----

// Tutorials know the buttons by their order: close, then the building's keys from the left.
void LobbyMain::drawBuildingPopup(bool active) {
    // Requires a selected building with a record; procBuildingPopup checks that before it calls.
    const PlayerInfo& record = *selectedRecord();
    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();

    graphics->drawAniOneFrameCenter(modeAni, ROW_POPUP, FRAME_PANEL, nullptr);
    drawPopupButton(FRAME_CLOSE, [this] { doHideBuildingPopup(); }, active, false);
    // A tutorial waits for one of the buttons.
    graphics->setBackButtonAction([this](int) { doHideBuildingPopup(); }, active && !graphics->tutorialMode);
    graphics->drawAniOneObjStrCenter(modeAni, ROW_POPUP, FRAME_TEXTS, OBJECT_NAME, popupTexts.name, nullptr);
    graphics->fntSetLineWidth(descriptionWidth / graphics->aniScale);
    graphics->drawAniOneObjStrCenter(modeAni, ROW_POPUP, FRAME_TEXTS, OBJECT_DESCRIPTION,
                                     popupTexts.description, nullptr);
    drawPopupStats(record);
    drawBuildingPicture(*selectedBuilding, getPopupBuildingsPosition());

    switch (record.workState) {
        case WORK_UPGRADING: drawPopupUpgrading(record, active); break;
        case WORK_PRODUCING: drawPopupProducing(record, active); break;
        case WORK_IDLE: drawPopupIdle(record, active); break;
    }

    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_MATERIALS, OBJECT_HELD1,
                        withCommas(account->get(ACCOUNT_MATERIAL1)));
    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_MATERIALS, OBJECT_HELD2,
                        withCommas(account->get(ACCOUNT_MATERIAL2)));
    graphics->drawAniOneFrameCenter(modeAni, ROW_POPUP, FRAME_MATERIALS, nullptr);
    // Comes last so that the effect lies over the picture and the texts.
    drawPopupEffect();
}

Vec2 LobbyMain::getPopupBuildingsPosition() const {
    return graphics->getObjPos(modeAni, ROW_POPUP, FRAME_PICTURE, 0) +
           selectedBuilding->popupShift() * graphics->aniScale;
}

// popupTexts keeps the last building's stats after closing, so without a selection the count has
// to be 0.
int LobbyMain::getStatActiveLineNum() const {
    return selectedBuilding ? static_cast<int>(popupTexts.stats.size()) : 0;
}

void LobbyMain::drawPopupStats(const PlayerInfo& record) {
    const auto draw = [this](int object, const std::string& text) {
        graphics->drawAniOneObjStrCenter(modeAni, ROW_POPUP, FRAME_STATS, object, text, nullptr);
    };
    // Leaves out the arrow together with the value, at the highest level or when a stat has no
    // next text.
    const auto drawNext = [&](int arrow, int object, const std::string& text) {
        if (record.isMaxLevel() || text.empty()) return;
        graphics->drawAniOneObjCenter(modeAni, ROW_POPUP, FRAME_STATS, arrow, nullptr);
        draw(object, text);
    };

    const int level = record.get(PLAYER_LEVEL);
    draw(OBJECT_LEVEL, "Lv." + std::to_string(level));
    drawNext(OBJECT_LEVEL_ARROW, OBJECT_NEXT_LEVEL, "Lv." + std::to_string(level + 1));
    for (int line = 0; line < getStatActiveLineNum(); ++line) {
        const BuildingTexts::Stat& stat = popupTexts.stats[line];
        const int first = OBJECT_FIRST_STAT + line * STAT_OBJECTS;
        draw(first + STAT_LABEL, stat.label);
        draw(first + STAT_CURRENT, stat.current);
        drawNext(first + STAT_ARROW, first + STAT_NEXT, stat.next);
    }
}

// Wraps an action without arguments into the form with an int that drawButton takes. The action is
// moved into the button, as the parameter ends with this call.
void LobbyMain::drawPopupButton(int frame, std::function<void()> action, bool active, bool badge) {
    graphics->drawButton(
        modeAni, ROW_POPUP, frame, frame, graphics->screenCentre,
        [action = std::move(action)](int) { action(); }, active, nullptr, badge);
}

// ---- At work ----

void LobbyMain::drawPopupUpgrading(const PlayerInfo& record, bool active) {
    // Goes by the time left, not by upgradeFinished as the list at the edge does, so the key to
    // finish appears as soon as the time is up.
    if (BaseWork::secondsLeft(record) > 0) {
        drawPopupGauge(record, TEXT_UPGRADING);
        return drawFinishNowButton(record, active);
    }
    drawPopupGauge(record, TEXT_UPGRADE_OVER);
    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_UPGRADE, OBJECT_CAPTION,
                        graphics->getStrData(TEXT_UPGRADE_OVER));
    drawPopupButton(FRAME_UPGRADE, [this] { doButtonFinishUpgrade(); }, active, true);
}

// What is ready is harvested on the map, but a tutorial waits for the key here.
void LobbyMain::drawPopupProducing(const PlayerInfo& record, bool active) {
    // The popup is closed from within its own drawing: the gauge and the key are left out, while
    // the caller still draws the materials and the effect.
    if (BaseWork::secondsLeft(record) <= 0 && !DialogueManager::Instance()->isTutorialRunning(TUTORIAL_BASE))
        return doHideBuildingPopup();
    drawPopupGauge(record, TEXT_PRODUCING);
    drawFinishNowButton(record, active);
}

void LobbyMain::drawPopupGauge(const PlayerInfo& record, int title) {
    const double left = BaseWork::secondsLeft(record);
    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_GAUGE, OBJECT_CAPTION, graphics->getStrData(title));
    graphics->drawAniOneFrameCenter(modeAni, ROW_POPUP, FRAME_GAUGE, nullptr);
    // Once the time is up the share is set to 1, so the bar is full whatever shareDone would give.
    // The clip must be lifted right after the fill, or it would cut off what is drawn next.
    graphics->setGaugeClip(modeAni, ROW_POPUP, FRAME_GAUGE_FILL, graphics->screenCentre,
                           left > 0 ? BaseWork::shareDone(record) : 1);
    graphics->drawAniOneFrameCenter(modeAni, ROW_POPUP, FRAME_GAUGE_FILL, nullptr);
    graphics->reSetClip();
    if (left <= 0) return;
    graphics->drawAniOneObjStrCenter(modeAni, ROW_POPUP, FRAME_TIME_LEFT, 0,
                                     KSUtil::TimeToString(static_cast<int64_t>(left), true, true), nullptr);
}

void LobbyMain::drawFinishNowButton(const PlayerInfo& record, bool active) {
    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_FINISH_NOW, OBJECT_CAPTION,
                        std::to_string(BaseWork::finishNowPrice(record)));
    drawPopupButton(FRAME_FINISH_NOW, [this] { doShowFinishUpgradeNow(); }, active, false);
}

// ---- At rest ----

void LobbyMain::drawPopupIdle(const PlayerInfo& record, bool active) {
    // A producer shows two keys side by side, so its upgrade key has a frame of its own. At the
    // highest level the upgrade key goes, but a producer keeps the one to produce.
    const bool produces = isProducer(record.get(PLAYER_ID));
    drawPopupCosts(record);
    if (!record.isMaxLevel()) {
        const int frame = produces ? FRAME_UPGRADE_PRODUCER : FRAME_UPGRADE;
        graphics->setObjStr(modeAni, ROW_POPUP, frame, OBJECT_CAPTION, graphics->getStrData(TEXT_UPGRADE));
        drawPopupButton(frame, [this] { doButtonUpgradeStart(); }, active, record.upgradeBadge);
    }
    if (produces)
        drawPopupButton(FRAME_PRODUCE, actionOn(*selectedBuilding, &LobbyMain::doButtonProduceStart), active,
                        true);
}

// At the highest level BaseWork is not asked about a next upgrade: both costs become a plain 0 and
// a text takes the place of the time.
void LobbyMain::drawPopupCosts(const PlayerInfo& record) {
    const bool rises = !record.isMaxLevel();
    const auto setCost = [&](int object, int material, int held) {
        graphics->setObjStr(modeAni, ROW_POPUP, FRAME_COSTS, object,
                            costText(rises ? BaseWork::costOf(record, material) : 0, account->get(held)));
    };
    graphics->setObjStr(modeAni, ROW_POPUP, FRAME_COSTS, OBJECT_TIME,
                        rises ? KSUtil::TimeToString(BaseWork::secondsToUpgrade(record), true, true)
                              : graphics->getStrData(TEXT_MAX_LEVEL));
    setCost(OBJECT_COST1, ITEM_MATERIAL1, ACCOUNT_MATERIAL1);
    setCost(OBJECT_COST2, ITEM_MATERIAL2, ACCOUNT_MATERIAL2);
    graphics->drawAniOneFrameCenter(modeAni, ROW_POPUP, FRAME_COSTS, nullptr);
}

// ---- Over the picture ----

void LobbyMain::startPopupEffect(PopupEffect effect) {
    popupEffect = effect;
    popupEffectTicker.reset(1);
    popupEffectTicker.setSpeed(effectSpeed);
}

void LobbyMain::drawPopupEffect() {
    if (popupEffect == PopupEffect::None) return;

    const bool isUpgrade = popupEffect == PopupEffect::Upgrade;
    // Until drawAni reports the end, each drawing leaves here. What follows therefore runs once
    // per effect, and the list of upgrades is rewound after an upgrade's effect but not after a
    // production's.
    if (!drawAni(isUpgrade ? commandAni : modeAni, getPopupBuildingsPosition(),
                 isUpgrade ? rowUpgradeEffect : ROW_PRODUCE_EFFECT, &popupEffectTicker))
        return;

    popupEffect = PopupEffect::None;
    popupEffectTicker.stopParticle();
    if (isUpgrade) upgradeList.rewind();
}
