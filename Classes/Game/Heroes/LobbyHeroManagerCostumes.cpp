/*
 * Lists the costumes of the selected hero and previews one of them on his figure.
 * setScrollForCostume() builds the list and has to run for a newly selected record, since the
 * costumes are made from it. drawCostume() then matches their pieces to the account's gear when
 * needed and draws the visible rows. A tap on a row stores a plain pointer in shownCostume, which
 * drawGearSetInfo() reads until the preview closes. The list owns the costumes, so a rebuild has
 * to drop that pointer with them.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

// "mode".
enum CostumeArt {
    ROW_COSTUMES = 98,
    FRAME_POPUP = 0,
    OBJECT_FIGURE = 1,
    OBJECT_POPUP_PIECES = 2,  // the middle of their row
    OBJECT_POPUP_TITLE = 9,
    OBJECT_DESCRIPTION = 10,
    FRAME_CLOSE = 1,
    FRAME_TAB = 2,  // its area is the list's window

    // Of one row of the list.
    FRAME_BAR = 3,
    FRAME_WORN_BAR = 4,
    FRAME_TEXTS = 5,
    OBJECT_PORTRAIT = 0,
    OBJECT_FIRST_PIECE = 1,
    OBJECT_TITLE = 2,

    // Of a piece, at the size of an icon.
    FRAME_PIECE = 6,
    FRAME_OWNED = 7,
    FRAME_EQUIPPED = 8,
};

constexpr float portraitSize = 0.9f;
constexpr float rowPieceSize = 0.4f;
constexpr float popupPieceSize = 0.65f;
constexpr float figureSize = 1.8f;
constexpr int wideHero = 2;  // his figure reaches far to the right

// x aniScale.
constexpr float rowPieceWidth = 50;
constexpr float popupPieceWidth = 70;
constexpr float wideHeroShift = 40;

}  // namespace

// ---- The list ----

void LobbyHeroManager::setScrollForCostume() {
    costumes.clear();
    // It points into the list just cleared, so it would dangle if it stayed.
    shownCostume = nullptr;
    forgetCostumeGear();
    for (int row = 0; row < DesignTables::table(TABLE_HERO_COSTUME).rowCount(); ++row) {
        if (GearCostumeInfo::isListed(*selectedRecord, row))
            costumes.push_back(std::make_unique<GearCostumeInfo>(*selectedRecord, row));
    }
    tabRows.restart();
    popupIndex = POPUP_NONE;
}

// Repeats the search when the number of pieces in the account differs from that of the last
// search, so most frames stop at the comparison. A swap that leaves the number equal, say one sold
// and one won at 40, goes unnoticed unless forgetCostumeGear() is called.
void LobbyHeroManager::findCostumeGear() {
    const size_t gearCount = UserDataManager::Instance()->gear.size();
    if (searchedGearCount == gearCount) return;
    searchedGearCount = gearCount;
    for (const auto& costume : costumes) costume->findOwnedPieces();
}

void LobbyHeroManager::drawCostume(bool enabled) {
    findCostumeGear();
    graphics->drawAniOneFrameCenter(mainAni, ROW_COSTUMES, FRAME_TAB, nullptr);
    tabRows.draw(graphics->placedArea(mainAni, ROW_COSTUMES, FRAME_TAB, graphics->screenCentre),
                 graphics->getAreaH(mainAni, ROW_COSTUMES, FRAME_BAR, 0), costumes.size(), enabled,
                 [&](size_t row, Vec2 pos) { drawOneCostume(*costumes[row], pos, enabled); });
}

void LobbyHeroManager::drawOneCostume(GearCostumeInfo& costume, Vec2 pos, bool enabled) {
    const auto placeOf = [&](int object) {
        return graphics->getObjPos(mainAni, ROW_COSTUMES, FRAME_TEXTS, object, &pos);
    };
    LobbyManager* const lobby = LobbyManager::Instance();
    // The action keeps a reference to the costume, which lives on the heap and stays valid until
    // setScrollForCostume() clears the list.
    graphics->drawEmptyButton(
        mainAni, ROW_COSTUMES, FRAME_BAR, pos, [this, &costume](int) { doButtonCostumeInfo(&costume); },
        enabled, &tabRows.scroll);
    drawOneCostumeBar(costume.costume, pos);
    graphics->drawAniOneObjStr(mainAni, pos, ROW_COSTUMES, FRAME_TEXTS, OBJECT_TITLE, costume.title, nullptr);
    lobby->drawPlayerIcon(placeOf(OBJECT_PORTRAIT), &costume.portrait, portraitSize, false, false, false);

    Vec2 place = placeOf(OBJECT_FIRST_PIECE);
    // Taken before setAniSize(), so the distance follows the size of the row and not the smaller
    // size of the icons.
    const float width = rowPieceWidth * graphics->aniScale * graphics->draw.size;
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(graphics->draw.size * rowPieceSize);
    for (const GearCostumeInfo::Piece& piece : costume.pieces) {
        // Code 0 is an unused place. Skipping it before the step to the right leaves no gap in the
        // row.
        if (piece.code == 0) continue;
        drawCostumePiece(piece, place);
        // Captures a copy of the piece, as the loop's reference is gone by the time of the tap. An
        // owned piece opens its gear panel, any other a small info by its code.
        const auto showPiece = [this, lobby, piece](int) {
            piece.owned ? doButtonShowGearInfo(piece.owned) : lobby->doButtonShowSmallItemInfo(piece.code);
        };
        graphics->drawEmptyButton(mainAni, ROW_COSTUMES, FRAME_PIECE, place, showPiece, enabled,
                                  &tabRows.scroll);
        place.x += width;
    }
}

void LobbyHeroManager::drawOneCostumeBar(int costume, Vec2 pos) {
    const bool worn = selectedRecord->get(PLAYER_COSTUME) == costume;
    graphics->drawAniOneFrame(mainAni, pos, ROW_COSTUMES, worn ? FRAME_WORN_BAR : FRAME_BAR, nullptr);
}

void LobbyHeroManager::drawCostumePiece(const GearCostumeInfo::Piece& piece, Vec2 pos) {
    LobbyManager::Instance()->drawGearItem(pos, piece.code, 1, true);
    graphics->drawAniOneFrame(mainAni, pos, ROW_COSTUMES, piece.owned ? FRAME_OWNED : FRAME_PIECE, nullptr);
    // Any wearer counts here, not just the selected hero.
    if (piece.owned && piece.owned->wearer)
        graphics->drawAniOneFrame(mainAni, pos, ROW_COSTUMES, FRAME_EQUIPPED, nullptr);
}

// ---- The hero in one of them, in place of the info panel ----

void LobbyHeroManager::doButtonCostumeInfo(const GearCostumeInfo* costume) {
    if (gearInfoShown) doButtonCloseGearInfo(true);  // a piece's panel, which has the same place
    shownCostume = costume;
    // Has the same value as POPUP_GEAR_UPGRADE, so popupIndex can be understood only together with
    // the tab.
    popupIndex = POPUP_COSTUME;
    costumeInfoShown = true;
    resetTicker();
    LobbyManager::Instance()->setPlayerAni(LobbyManager::FIGURE_ATTACK);
}

void LobbyHeroManager::doButtonCloseGearSetInfo() {
    popupIndex = POPUP_NONE;
    costumeInfoShown = false;
    LobbyManager::Instance()->setPlayerAni(LobbyManager::FIGURE_ATTACK);
}

void LobbyHeroManager::drawGearSetInfo() {
    // The list can be rebuilt while the preview is open, which leaves no costume to show.
    if (!shownCostume) return doButtonCloseGearSetInfo();
    graphics->setObjStr(mainAni, ROW_COSTUMES, FRAME_POPUP, OBJECT_POPUP_TITLE, shownCostume->title);
    graphics->setObjStr(mainAni, ROW_COSTUMES, FRAME_POPUP, OBJECT_DESCRIPTION, shownCostume->description);
    graphics->drawAniOneFrameCenter(mainAni, ROW_COSTUMES, FRAME_POPUP, nullptr);

    Vec2 figure = graphics->getObjPos(mainAni, ROW_COSTUMES, FRAME_POPUP, OBJECT_FIGURE);
    if (selectedRecord->get(PLAYER_ID) == wideHero)
        figure.x -= wideHeroShift * graphics->aniScale * graphics->draw.size;
    // The costume is passed explicitly, so the figure wears the previewed one and not what the
    // record has on.
    LobbyManager::Instance()->drawHeroAni(figure, figureSize * graphics->draw.size, nullptr,
                                          shownCostume->costume);

    drawGearSetPieces();
    graphics->drawButton(mainAni, ROW_COSTUMES, FRAME_CLOSE, FRAME_CLOSE, graphics->screenCentre,
                         [this](int) { doButtonCloseGearSetInfo(); });
}

void LobbyHeroManager::drawGearSetPieces() {
    const auto& pieces = shownCostume->pieces;
    const auto count = std::ranges::count_if(pieces, [](const auto& piece) { return piece.code != 0; });
    const float width = popupPieceWidth * graphics->aniScale * graphics->draw.size;
    Vec2 place = graphics->getObjPos(mainAni, ROW_COSTUMES, FRAME_POPUP, OBJECT_POPUP_PIECES);
    // Centres the row: 4 pieces at a width of 70 begin 105 to the left and stand at -105, -35, 35
    // and 105. The count is signed, so 0 pieces do no harm: the place moves, but nothing is drawn.
    place.x -= (count - 1) * width / 2;

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(graphics->draw.size * popupPieceSize);
    for (const GearCostumeInfo::Piece& piece : pieces) {
        if (piece.code == 0) continue;
        drawCostumePiece(piece, place);
        place.x += width;
    }
}
