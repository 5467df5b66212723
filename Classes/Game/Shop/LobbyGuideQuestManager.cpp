/*
 * Slides a panel with the account's current guide quest in from the right, then either claims its
 * reward or takes the player to where the quest is done. init() sets where the panel starts and
 * rests, paint() moves it on, and subState decides what lies on top and whether the keys answer. A
 * claim goes out as a request, its reply opens the reward canvas, and closing that brings the
 * panel back or, after the last quest, sends it away. leadTo() picks the way by quest number: some
 * ways close the panel at once, others let it slide out and leave the rest to the home base.
 */
#include "Classes/Game/Shop/LobbyGuideQuestManager.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Heroes/LobbyUnitManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

namespace {

// "lobby".
enum PanelArt {
    // Objects are numbered within their frame: the reward and its amount are looked up in
    // FRAME_PANEL, title and description in FRAME_TEXTS.
    ROW_PANEL = 51,
    FRAME_PANEL = 0,
    OBJECT_REWARD = 9,
    OBJECT_AMOUNT = 12,
    FRAME_GO = 1,
    FRAME_CLAIM = 2,
    FRAME_CLOSE = 3,
    FRAME_TEXTS = 4,
    OBJECT_TITLE = 0,
    OBJECT_DESC = 1,
};

constexpr int guideFace = 1;
constexpr float slideSpeed = 10;  // parts of the way, a second
// Belongs together with slideSpeed: what is left of the way shrinks to about e^-7, a thousandth,
// in 0.7 s. A slower slide needs a longer time here, or close() cuts it off.
constexpr float secondsToClose = 0.7f;
constexpr float rewardSize = 0.65f;

// Lengths of the layout, x aniScale.
constexpr float beyondScreen = 300;
constexpr float restingX = 50;
constexpr float descWidth = 470;
constexpr Size digitCell{13, 50};

// Each the first of three.
enum Producer { FIRST_FARM = 600001, FIRST_STEELWORKS = 600101 };
constexpr int producersOfKind = 3;

// Counted from 0.
constexpr int lastGuidedChapter = 5;
constexpr int middleStage = 9;
constexpr int lastStage = 19;

// At a width of 1280 and an aniScale of 1 this is 1580, so the panel's position lies well past the
// right edge.
float outside(const KSGraphics& graphics) { return graphics.screenWidth + beyondScreen * graphics.aniScale; }

// Chapter and stage both count from 0 and have to exist in the account.
int stageState(int chapter, int stage) {
    return UserDataManager::Instance()->normalChapters[chapter].getSubChapter(stage)->get(STAGE_STATE);
}

// Null stands for a code without a record as well as for a building that isn't owned, so callers
// need only one test.
const PlayerInfo* ownedBuilding(int code) {
    const PlayerInfo* const record = UserDataManager::Instance()->findPlayer(code);
    return record && record->get(PLAYER_OWNED) != 0 ? record : nullptr;
}

bool hasBadge(const PlayerInfo& unit, int tab) {
    switch (tab) {
        case LobbyUnitManager::TAB_LEVELUP: return unit.levelUpBadge;
        case LobbyUnitManager::TAB_SKILLS: return unit.skillBadge;
        case LobbyUnitManager::TAB_ENCHANT: return unit.enchantBadge;
        // TAB_EVOLUTION ends up here, and so would a tab added later without a case of its own.
        default: return unit.evolutionBadge;
    }
}

// The pointer is dereferenced at once, so this may be called only while the lobby has its home
// screen.
LobbyMain& home() { return *LobbyManager::Instance()->screen<LobbyMain>(); }

}  // namespace

LobbyGuideQuestManager::LobbyGuideQuestManager() : account(UserDataManager::Instance()) {
    mainAni = graphics->findAnimation("lobby");
}

void LobbyGuideQuestManager::init() {
    openPopup();
    LobbyManager::Instance()->setFace(guideFace, true);
    LobbyManager::Instance()->setFaceScene(LobbyManager::FACE_ENTER);
    panelX = outside(*graphics);
    targetX = restingX * graphics->aniScale;
}

// ---- The panel ----

void LobbyGuideQuestManager::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->paintScreenBeneath();
    graphics->reSetClip();
    graphics->resetButton();
    drawFade();

    // Each frame covers a share of what is left, so the panel starts fast and slows down: a frame
    // of 0.02 s covers 0.02 * 10, a fifth.
    panelX += (targetX - panelX) * graphics->frameTime * slideSpeed;
    drawPanel();
    lobby->drawFace();

    // The panel is still drawn under the canvas, but its keys are off in this state.
    if (subState == STATE_REWARDS) return lobby->drawRewadCanvas();
    if (subState == STATE_CLOSING && procTimer()) close();
}

void LobbyGuideQuestManager::drawPanel() {
    const UserDataManager::GuideQuest& quest = account->guideQuest;
    const float scale = graphics->aniScale;
    const Vec2 pos{panelX, graphics->screenCentre.y};
    const KSDrawGuard guard(*graphics);
    graphics->drawAniOneFrame(mainAni, pos, ROW_PANEL, FRAME_PANEL, nullptr);
    graphics->drawAniOneObjStr(mainAni, pos, ROW_PANEL, FRAME_TEXTS, OBJECT_TITLE, quest.name, nullptr);
    graphics->fntSetLineWidth(descWidth * scale);
    graphics->drawAniOneObjStr(mainAni, pos, ROW_PANEL, FRAME_TEXTS, OBJECT_DESC, quest.description, nullptr);

    const Vec2 icon = graphics->getObjPos(mainAni, ROW_PANEL, FRAME_PANEL, OBJECT_REWARD, &pos);
    const Vec2 amount = graphics->getObjPos(mainAni, ROW_PANEL, FRAME_PANEL, OBJECT_AMOUNT, &pos);
    LobbyManager::Instance()->drawItemIcon(icon, quest.reward.code, rewardSize, true);
    // Centred on the icon's x, with only the height taken from the amount's own object.
    graphics->drawNumber(icon.x, amount.y, quest.reward.amount, ALIGN_CENTER,
                         GameManager::Instance()->mainAni, COMMON_ROW_DIGITS,
                         static_cast<int>(digitCell.width * scale),
                         static_cast<int>(digitCell.height * scale));

    // Keys answer only while the panel is simply shown. A second press during the slide would
    // otherwise start the closing timer again.
    const bool active = subState == STATE_SHOWN;
    const int key = account->guideQuestPending ? FRAME_CLAIM : FRAME_GO;
    const auto hide = [this](int) { doButtonHide(); };
    graphics->drawButton(mainAni, ROW_PANEL, FRAME_CLOSE, FRAME_CLOSE, pos, hide, active);
    graphics->setBackButtonAction(hide, active);
    graphics->drawButton(mainAni, ROW_PANEL, key, key, pos, [this](int) { doButtonQuestAction(); }, active);
}

void LobbyGuideQuestManager::doButtonHide() {
    // Only starts the slide: paint() goes on drawing the panel and calls close() when the timer is
    // up.
    subState = STATE_CLOSING;
    targetX = outside(*graphics);
    LobbyManager::Instance()->setFaceScene(LobbyManager::FACE_LEAVE);
    setTimer(secondsToClose);
}

void LobbyGuideQuestManager::close() {
    // init() doesn't set subState itself, so a closing state left behind here would be met at the
    // next opening.
    subState = STATE_SHOWN;
    LobbyManager::Instance()->releaseFaceAni();
    LobbyManager::Instance()->closeOverlay();
}

// ---- The reward ----

void LobbyGuideQuestManager::doButtonQuestAction() {
    if (!account->guideQuestPending) {
        graphics->resetButton();
        return leadTo(account->guideQuestIndex);
    }
    NetworkManager* const network = NetworkManager::Instance();
    network->SendGuildQuestRecvRewardRequest(account->guideQuestIndex);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuideQuestManager::doNetQuestRewardOk));
}

// The reply has moved on to the next quest.
void LobbyGuideQuestManager::doNetQuestRewardOk() {
    subState = STATE_REWARDS;
    LobbyManager::Instance()->setRewardCanvas();
    LobbyManager::Instance()->rewardCloseAction = [this] { doButtonRewardConfifm(); };
}

void LobbyGuideQuestManager::doButtonRewardConfifm() {
    subState = STATE_SHOWN;
    // Asked only now, when the reply has already moved the account on, so it is the next quest
    // that counts. With none left the panel slides out.
    if (account->isMaxGuideQuest()) doButtonHide();
}

// ---- The ways to a quest's place ----

// The cases are the ids of "guide_quest".
void LobbyGuideQuestManager::leadTo(int quest) {
    switch (quest) {
        // Stage 6 is the seventh, as stages count from 0.
        case 1: enterOpenStage(0, 6); break;
        case 2: harvest(FIRST_STEELWORKS); break;
        case 3: harvest(FIRST_FARM); break;
        case 4: enterHeroes(LobbyHeroManager::TAB_LEVELUP); break;
        case 5: enterHeroes(LobbyHeroManager::TAB_SKILLS); break;
        case 6: selectBuilding(home().firstUpgradableBuilding()); break;
        case 7: enterUnits(LobbyUnitManager::TAB_LEVELUP); break;
        case 8: enterUnits(LobbyUnitManager::TAB_SKILLS); break;
        case 9: enterUnits(LobbyUnitManager::TAB_ENCHANT); break;
        case 10: enterLatestTargetStage(); break;
        case 16: enterOpenStage(0, 15); break;
        case 17: {
            const int chapter = account->get(ACCOUNT_CHAPTER);
            // Goes back to the stage last chosen in the current chapter, without asking whether it
            // is open.
            enterStage(chapter, account->normalChapters.at(chapter).currentStage, false);
            break;
        }
        case 20: selectFreeProducer(); break;
        case 23:
        case 24:
        case 25:
            // Without a guild nothing happens and the panel stays.
            if (account->guild.id != 0) leadByHomeMenu(quest);
            break;
        case 27: enterUnits(LobbyUnitManager::TAB_EVOLUTION); break;
        case 28: enterEliteStages(); break;
        default:
            // Quests without a case of their own go by the home menu, unless the number is below 1
            // or the guide quests are finished.
            if (quest >= 1 && !account->isMaxGuideQuest()) leadByHomeMenu(quest);
    }
}

// The home base presses the button, once the panel has left.
void LobbyGuideQuestManager::leadByHomeMenu(int quest) {
    LobbyManager::Instance()->guideQuestMove = quest;
    doButtonHide();
}

bool LobbyGuideQuestManager::enterOpenStage(int chapter, int stage) {
    if (stageState(chapter, stage) == STAGE_LOCKED) return false;
    enterStage(chapter, stage, false);
    return true;
}

void LobbyGuideQuestManager::enterStage(int chapter, int stage, bool elite) {
    // Mode and chapter come before getNowChapter(), which is given neither and goes by what the
    // account holds. The other way round, the stage would be noted in the chapter that was current
    // before.
    account->eliteMode = elite;
    account->set(ACCOUNT_CHAPTER, chapter);
    account->getNowChapter()->currentStage = stage;
    close();
    LobbyManager::Instance()->setState(LOBBY_STAGE_SELECT, true);
    LobbyManager::Instance()->focusCurrentStage();
}

// A chapter has a target to destroy in its middle and at its end.
void LobbyGuideQuestManager::enterLatestTargetStage() {
    for (int chapter = lastGuidedChapter; chapter >= 0; --chapter) {
        // The later target is tried first. With chapter 2 open up to stage 12, chapters 5 to 3
        // fail, stage 19 of chapter 2 fails, and stage 9 of it is entered.
        if (enterOpenStage(chapter, lastStage) || enterOpenStage(chapter, middleStage)) return;
    }
}

void LobbyGuideQuestManager::enterEliteStages() {
    // Elite stages are entered only once the first chapter's last normal stage is cleared; until
    // then the panel stays.
    if (stageState(0, lastStage) != STAGE_CLEARED) return;
    account->eliteChoice[0] = true;
    enterStage(0, 0, true);
}

void LobbyGuideQuestManager::enterHeroes(int tab) {
    close();
    // The state is changed before the screen is asked for, since the tab has to be tapped on the
    // new screen.
    LobbyManager::Instance()->setState(LOBBY_HEROES, true);
    LobbyManager::Instance()->screen<LobbyHeroManager>()->doButtonTap(tab);
}

void LobbyGuideQuestManager::enterUnits(int tab) {
    close();
    LobbyManager::Instance()->setState(LOBBY_UNITS, true);
    auto* const units = LobbyManager::Instance()->screen<LobbyUnitManager>();
    units->doButtonTap(tab);
    // Null marks the end of the list. The first owned unit with a badge for this tab is opened;
    // without one the player is left at the tab itself.
    for (int entry = 0; const PlayerInfo* const unit = account->getPlayerInList(entry); ++entry) {
        if (unit->get(PLAYER_OWNED) != 0 && unit->get(PLAYER_KIND) == KIND_UNIT && hasBadge(*unit, tab))
            return units->doButtonUnitList(entry);
    }
}

void LobbyGuideQuestManager::harvest(int firstProducer) {
    // Takes the first of the three that is owned and has finished, so for FIRST_FARM the codes
    // 600001 to 600003 are tried in turn.
    for (int code = firstProducer; code < firstProducer + producersOfKind; ++code) {
        const PlayerInfo* const producer = ownedBuilding(code);
        if (!producer || !producer->productionFinished) continue;
        close();
        return home().doButtonHarvestType(code);
    }
    // Nothing is ready, so the player is at least shown the first building of the kind.
    selectBuilding(firstProducer);
}

void LobbyGuideQuestManager::selectFreeProducer() {
    // The order is the preference: the first one that is owned, not being upgraded and without a
    // waiting harvest wins.
    for (const int code : {600001, 600002, 600003, 600103, 600102, 600101}) {
        const PlayerInfo* const producer = ownedBuilding(code);
        if (producer && producer->workState != WORK_UPGRADING && !producer->productionFinished)
            return selectBuilding(code);
    }
    close();
}

// The home base is beneath the panel, and isn't started anew.
void LobbyGuideQuestManager::selectBuilding(int code) {
    close();
    // The code may stand for no owned building, as when none was found to upgrade; then the panel
    // just closes.
    if (ownedBuilding(code)) home().doButtonBuilding(code);
}
