/*
 * Shows a hero who is not owned yet, with the stage that opens him, and carries out his summoning.
 * setSummonHeroInfo works out the condition once per selection, and drawSummon reads the result in
 * each frame. The key sends a request, and doNetSummonOk opens the hero, selects him on the screen
 * and hands him to the lobby's summon animation, which drawUnlock plays until it ends.
 */
#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

constexpr int openingStageColumn = 31;  // of "hero", 0 for none
constexpr float lineWidth = 850;        // at the font's own size

enum Text { TEXT_CLEAR_STAGE = 684, TEXT_CLEAR_ELITE_STAGE = 685, TEXT_READY = 686 };

// "mode".
enum SummonArt {
    ROW_SUMMON = 73,
    FRAME_TAB = 0,
    FRAME_KEY = 16,
    FRAME_TEXTS = 17,
    OBJECT_NAME = 0,
    OBJECT_DESCRIPTION = 1,
    OBJECT_CONDITION = 2,
};

std::string stageText(int stage) {
    // The part above the last four digits tells the kind of stage, and the rest is chapter and
    // stage: 10203 gives 2 and 3.
    const bool elite = stage / 10000 == firstEliteStage / 10000;
    return formatText(KSGraphics::Instance()->getStrData(elite ? TEXT_CLEAR_ELITE_STAGE : TEXT_CLEAR_STAGE),
                      {stage % 10000 / 100, stage % 100});
}

}  // namespace

void LobbyHeroManager::setSummonHeroInfo() {
    const int stage = DesignTables::getData(selectedRecord->get(PLAYER_ID), openingStageColumn);
    // Zero means that no stage opens the hero. It does not count as cleared, so he gets a blank
    // condition and no key.
    openingStageCleared = stage != 0 && UserDataManager::Instance()->isChapterStageClear(stage);
    summonCondition = openingStageCleared ? graphics->getStrData(TEXT_READY)
                      : stage != 0        ? stageText(stage)
                                          : " ";
}

void LobbyHeroManager::drawSummon(bool enabled) {
    graphics->drawAniOneFrameCenter(mainAni, ROW_SUMMON, FRAME_TAB, nullptr);
    LobbyManager::Instance()->screen<LobbyUnitManager>()->drawBox();
    {
        const KSDrawGuard guard(*graphics);
        graphics->fntSetLineWidth(lineWidth / layoutScale());  // it shrinks with the font once more
        graphics->setObjStr(mainAni, ROW_SUMMON, FRAME_TEXTS, OBJECT_NAME, selectedRecord->text);
        graphics->setObjStr(mainAni, ROW_SUMMON, FRAME_TEXTS, OBJECT_DESCRIPTION,
                            DesignTables::getDesc(selectedRecord->get(PLAYER_ID)));
        graphics->setObjStr(mainAni, ROW_SUMMON, FRAME_TEXTS, OBJECT_CONDITION, summonCondition);
        graphics->drawAniOneFrameCenter(mainAni, ROW_SUMMON, FRAME_TEXTS, nullptr);
    }
    if (!openingStageCleared) return;
    graphics->drawButton(
        mainAni, ROW_SUMMON, FRAME_KEY, FRAME_KEY, graphics->screenCentre, [this](int) { doButtonSummon(); },
        enabled);
}

void LobbyHeroManager::doButtonSummon() {
    if (!selectedRecord || !selectedRecord->canOpen()) return;

    NetworkManager* const network = NetworkManager::Instance();
    // The code is kept instead of the record, so that doNetSummonOk can look the hero up anew
    // among the account's records.
    summonedCode = selectedRecord->get(PLAYER_ID);
    network->SendHeroOpenRequest(summonedCode, !openingStageCleared);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetSummonOk));
}

void LobbyHeroManager::doNetSummonOk() {
    PlayerInfo* const hero = UserDataManager::Instance()->findHero(summonedCode);
    if (!hero) return;

    setState(STATE_SUMMON);
    // Has to come before showOpenedRecord, which picks the tab by whether the record is owned.
    hero->doOpen(false);  // the reply has brought the jewels that are left
    showOpenedRecord(hero);
    LobbyManager::Instance()->setSummonCanvas(hero);
}

void LobbyHeroManager::drawUnlock() {
    // The state goes back to normal when the lobby reports that its animation is over, which
    // enables the screen's buttons again.
    if (LobbyManager::Instance()->drawSummon()) setState(STATE_NORMAL);
}
