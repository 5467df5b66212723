// Three popups over the frozen battle, on the lobby's canvas.

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/Battle.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/ui/PopupManager.h"

namespace {

// Of the set "popup".
enum PopupRow { ROW_QUESTION = 0, ROW_NEW_ZOMBIE = 5, ROW_TIP = 6 };
// The numbers count within a row, so FRAME_FRONT and FRAME_CLOSE can both be 2. A frame means
// something only together with the row it is drawn from.
enum PopupFrame {
    FRAME_BACK = 0,
    FRAME_ANYWHERE = 1,  // of a new zombie
    FRAME_FRONT = 2,
    FRAME_FIRST_BAR = 3,
    FRAME_CLOSE = 2,  // of a question; each key is followed by its pressed look
    FRAME_YES = 4,
    FRAME_NO = 6,
};
enum PopupObject { OBJECT_BAR_BACK = 0, OBJECT_BAR_FILL = 1, OBJECT_FIGURE = 13 };

enum ZombieColumn { COLUMN_SCALE = 3, COLUMN_COSTUME = 6 };

constexpr int textEndAutoRepeat = 676;
constexpr float offScreen = -500;

KSGraphics& painter() { return *KSGraphics::Instance(); }
KSAnimationInfo* art() { return PopupManager::Instance()->mainAni; }

void hide(int /*button*/) { lobby().doButtonHideInfo(); }

void drawCloseArea() {
    painter().drawButton(art(), ROW_NEW_ZOMBIE, FRAME_ANYWHERE, FRAME_ANYWHERE, painter().screenCentre, hide);
}

// Draws one gauge as an empty back with a clipped fill over it: 2500 shows a quarter of the fill.
// The clip must be reset before returning, or whatever is drawn next would be cut as well.
void drawBar(int frame, int per10000) {
    painter().drawAniOneObjCenter(art(), ROW_NEW_ZOMBIE, frame, OBJECT_BAR_BACK, nullptr);
    painter().setGaugeClip(art(), ROW_NEW_ZOMBIE, frame, painter().screenCentre,
                           static_cast<float>(per10000) / 10000);
    painter().drawAniOneObjCenter(art(), ROW_NEW_ZOMBIE, frame, OBJECT_BAR_FILL, nullptr);
    painter().reSetClip();
}

void drawFigure(const GameManager::NewZombie& zombie) {
    const Vec2 place = painter().getObjPos(art(), ROW_NEW_ZOMBIE, FRAME_BACK, OBJECT_FIGURE);
    const KSDrawGuard guard(painter());
    painter().setAniCostume(DesignTables::getData(zombie.id, COLUMN_COSTUME));
    // It multiplies the size already in force instead of replacing it. A table value of 8000 with
    // a zombie.scale of 1 gives 0.8 * 1.5 = 1.2 times that size.
    painter().draw.size *=
        static_cast<float>(DesignTables::getData(zombie.id, COLUMN_SCALE)) / 10000 * 1.5f * zombie.scale;
    painter().drawAni(Battle::hud().newZombieAni, place, 0, &Battle::hud().newZombieTicker);
}

}  // namespace

// ---- What there is to show ----

void GameManager::checkNewZomibe() {
    std::vector<int>& found = account().newZombies;
    // Cleared before the type is looked at, so any battle but a BATTLE_STAGE leaves the account
    // with an empty list, not with the finds of the one before.
    found.clear();
    if (stage.type != BATTLE_STAGE) return;

    const KSExcel introductions("new_zombie_info_" + graphics->language());
    const auto lookAt = [&](const EnemyGroup& group) {
        for (int i = 0; i < group.count; ++i) {
            const int id = group.entries[i].id;
            // The same id may stand in several groups, and the count keeps it from being listed
            // twice.
            if (account().checkNewZombie(introductions, id) && !std::ranges::count(found, id))
                found.push_back(id);
        }
    };
    for (const StageInfo::PlacedGroup& placed : stage.placedGroups) lookAt(placed.group);
    for (const StageInfo::Generator& generator : stage.generators) {
        // A generator that is inactive now is passed over, even if something such as endEntrance()
        // switches it on later.
        if (generator.active) lookAt(generator.group);
    }
}

void GameManager::checkShowTip() {
    showTip = false;
    tipPicture = -1;
}

// ---- Opening and closing ----

void GameManager::openPopup(eBattleState popup) {
    setState(popup);
    lobby().popupCanvas.openPopup();
}

// tipPicture must be set by now: a 3 loads "tip3". The set belongs to this popup until dropTip()
// frees it.
void GameManager::openTip() {
    openPopup(BATTLE_TIP);
    tipAni = Battle::findOrLoad("tip" + std::to_string(tipPicture));
}

// Each popup asks this at the end of its frame. Despite its name, getPopupScale() serves as a yes
// or no here: zero keeps the popup up, anything else ends it. The state then goes back to
// BATTLE_RUNNING and the caller does its own cleaning up.
bool GameManager::closesPopup() {
    if (!lobby().popupCanvas.getPopupScale()) return false;

    setState(BATTLE_RUNNING);
    return true;
}

void GameManager::dropTip() {
    showTip = false;
    graphics->setButtonRectPos(InGameUI::BUTTON_TIP, offScreen, 0);
    // The exchange empties tipAni first, so no pointer to the freed set stays behind.
    graphics->freeAniData(std::exchange(tipAni, nullptr), false);
}

void GameManager::doButtonAutoPlayRelease() {
    lobby().doButtonHideInfo();
    // The key can be pressed again while the popup closes.
    if (std::exchange(lobby().autoRepeat, false)) Battle::hud().setAutoHero();
}

// ---- Drawing ----

void GameManager::drawGameShowNewZombie() {
    drawFrozenScene();
    const KSDrawGuard guard(*graphics);
    lobby().popupCanvas.startPopup();
    drawCloseArea();
    graphics->drawAniOneFrameCenter(art(), ROW_NEW_ZOMBIE, FRAME_BACK, nullptr);
    // Bar 0 lies in frame 3, bar 1 in frame 4 and so on. A further bar needs a further frame in
    // the row.
    for (int i = 0; i < std::ssize(newZombie.bars); ++i) drawBar(FRAME_FIRST_BAR + i, newZombie.bars[i]);
    drawFigure(newZombie);
    // Drawn last, since it has to lie over the bars and the figure.
    graphics->drawAniOneFrameCenter(art(), ROW_NEW_ZOMBIE, FRAME_FRONT, nullptr);
    if (!closesPopup()) return;

    graphics->setButtonRectPos(InGameUI::BUTTON_NEW_ZOMBIE, offScreen, 0);
    // Saved only when the popup has closed, so a battle left while it is open doesn't count the
    // zombie as seen.
    account().saveNewZombie(newZombie.id);
}

void GameManager::drawGameShowTip() {
    drawFrozenScene();
    const KSDrawGuard guard(*graphics);
    lobby().popupCanvas.startPopup();
    drawCloseArea();
    graphics->drawAniOneFrameCenter(art(), ROW_TIP, FRAME_BACK, nullptr);
    graphics->drawAniOneFrameCenter(tipAni, 0, 0, nullptr);
    if (!closesPopup()) return;

    // This frees tipAni, so it has to come after the picture's last drawing above.
    dropTip();
    account().saveBattleTip(tipId);
}

void GameManager::drawGameAutoReleasePopup() {
    drawFrozenScene();
    const KSDrawGuard guard(*graphics);
    lobby().popupCanvas.startPopup();
    const Vec2 centre = graphics->screenCentre;
    graphics->drawAniOneFrameCenter(art(), ROW_QUESTION, FRAME_BACK, nullptr);
    graphics->setColor(0xFFFFFF);
    // The text takes part in the popup's scale, or it would keep its full size while the panel
    // grows and shrinks.
    graphics->fntSetSize(0.5f * lobby().popupCanvas.popupScale);
    graphics->drawString(centre.x, centre.y, graphics->getStrData(textEndAutoRepeat), ALIGN_CENTER);

    const auto drawKey = [&](PopupFrame frame, ButtonAction action) {
        graphics->drawButton(art(), ROW_QUESTION, frame, frame + 1, centre, std::move(action));
    };
    drawKey(FRAME_CLOSE, hide);
    drawKey(FRAME_YES, [this](int) { doButtonAutoPlayRelease(); });
    drawKey(FRAME_NO, hide);
    // The tip's button and picture go whichever key was pressed, but unlike in drawGameShowTip()
    // no tip is saved.
    if (closesPopup()) dropTip();
}
