/*
 * Draws guild emblems as an edge with a symbol over it, and runs the page on which the player
 * picks both parts, names a guild and founds it. startCreation resets the choices and opens the
 * edge tab; drawMenuCampCreate then draws the form, the tabs and the grid of choices, and gives
 * the buttons their actions. chosenEdge, chosenSymbol, newName and nameChecked carry the state
 * between them. The founding request goes out only after a name check has been answered for the
 * very name that is now in newName.
 */
#include "Classes/Game/Guild/Records/GuildInfo.h"
#include "Classes/Game/Guild/Screens/LobbyGuildManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RowList.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/PlainText.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

// Emblems, and the page on which a guild is founded.

namespace {

enum Text { TEXT_UNCHECKED = 737, TEXT_NAME_TAKEN = 738, TEXT_NAME_FREE = 739, TEXT_NO_EMBLEM = 743 };

// In ROW_CREATION.
enum CreationArt {
    OBJECT_NAME_SHADOW = 3,
    OBJECT_NAME = 11,
    OBJECT_EMBLEM = 12,
    FRAME_CHECK_NAME = 2,
    FRAME_CREATE = 3,
    FRAME_CHOICES = 4,    // its area is their window
    FRAME_FIRST_TAB = 5,  // two for each: plain, and current
    FRAME_CHOICE = 9,
    OBJECT_CHOICE_TEXT = 1,
};

constexpr int choicesInRow = 4;

// In units of the art.
constexpr float rowHeight = 185;
constexpr float pictureAboveCentre = 10;

KSAnimationInfo* emblemAni() { return KSGraphics::Instance()->findAnimation("common_ui"); }

}  // namespace

// ---- Emblems ----

void LobbyGuildManager::drawCampIcon(Vec2 pos, int edge, int symbol, float scale) {
    KSGraphics* const graphics = KSGraphics::Instance();
    // The edge goes first so that the symbol lies over it. Either may be none, which leaves that
    // part out; drawChoice uses this to show one part alone. The size goes back to 1 at the end,
    // as it would otherwise hold for what is drawn next.
    graphics->setAniSize(scale);
    if (edge != none) graphics->drawAniOneFrame(emblemAni(), pos, COMMON_ROW_EMBLEM_EDGES, edge, nullptr);
    if (symbol != none)
        graphics->drawAniOneFrame(emblemAni(), pos, COMMON_ROW_EMBLEM_SYMBOLS, symbol, nullptr);
    graphics->setAniSize(1);
}

void LobbyGuildManager::drawCampIcon(Vec2 pos, const GuildInfo& guild, float scale) {
    drawCampIcon(pos, guild.edge, guild.symbol, scale);
}

// ---- The page ----

void LobbyGuildManager::startCreation() {
    setState(CREATION);
    // The preview has an edge from the start but no symbol, so doButtonCampCreate refuses until a
    // symbol is chosen.
    chosenSymbol = none;
    chosenEdge = 0;
    addEditBox(BOX_NAME);
    setCampCreateInTap(TAB_EDGES);
}

void LobbyGuildManager::setCampCreateInTap(int newTab) {
    if (newTab == tab) return;
    tab = newTab;
    setScrollCreateCamp();
}

int LobbyGuildManager::choiceCount() const {
    // The frames in the art row of the current tab are the choices, so the art alone decides their
    // number. Without the animation or the row there are 0 and the grid is empty.
    const KSAnimationInfo* const ani = emblemAni();
    const KSSubAnimation* const row =
        ani ? ani->row(tab == TAB_SYMBOLS ? COMMON_ROW_EMBLEM_SYMBOLS : COMMON_ROW_EMBLEM_EDGES) : nullptr;
    return row ? static_cast<int>(row->frames.size()) : 0;
}

void LobbyGuildManager::setScrollCreateCamp() {
    const Rect window = graphics->placedArea(guildAni, ROW_CREATION, FRAME_CHOICES, graphics->screenCentre);
    // Rounds up, so that a last row that is not full still counts: 9 choices make (9 + 3) / 4 = 3
    // rows.
    graphics->setScroll(scroll, window, (choiceCount() + choicesInRow - 1) / choicesInRow,
                        rowHeight * graphics->aniScale);
}

void LobbyGuildManager::drawMenuCampCreate(bool active) {
    const KSDrawGuard guard(*graphics);
    fadePageIn();
    for (const int object : {OBJECT_NAME_SHADOW, OBJECT_NAME})
        graphics->setObjStr(guildAni, ROW_CREATION, FRAME_CREATION_FORM, object,
                            plainText(newName, longestName));
    graphics->drawAniOneFrameCenter(guildAni, ROW_CREATION, FRAME_CREATION_FORM, nullptr);
    drawCampIcon(graphics->getObjPos(guildAni, ROW_CREATION, FRAME_CREATION_FORM, OBJECT_EMBLEM), chosenEdge,
                 chosenSymbol, 1);
    drawKey(ROW_CREATION, FRAME_CHECK_NAME, active, [this] { doButtonDuplicateName(); });
    drawKey(ROW_CREATION, FRAME_CREATE, active, [this] { doButtonCampCreate(); });

    graphics->drawAniOneFrameCenter(guildAni, ROW_CREATION, FRAME_CHOICES, nullptr);
    for (const int each : {TAB_EDGES, TAB_SYMBOLS}) {
        const int frame = FRAME_FIRST_TAB + 2 * each + (each == tab ? 1 : 0);
        drawKey(ROW_CREATION, frame, active, [this, each] { setCampCreateInTap(each); });
    }

    const float width = scroll.clip.width / choicesInRow;
    RowList::draw(scroll, scroll.clip, active, [&](int row, Vec2 centre) {
        Vec2 pos{scroll.clip.x + width / 2, centre.y};
        // Cuts the last row short: of 9 choices, row 2 starts at 8 and ends at min(12, 9) = 9, so
        // it draws one.
        const int end = std::min((row + 1) * choicesInRow, choiceCount());
        for (int choice = row * choicesInRow; choice < end; ++choice, pos.x += width)
            drawChoice(choice, pos, active);
    });
}

void LobbyGuildManager::drawChoice(int choice, Vec2 pos, bool active) {
    const bool isSymbol = tab == TAB_SYMBOLS;
    graphics->setObjStr(guildAni, ROW_CREATION, FRAME_CHOICE, OBJECT_CHOICE_TEXT,
                        (isSymbol ? "Simbol " : "Edge ") + std::to_string(choice + 1));
    const auto choose = [this, choice](int) { doButtonCampSimbolAndFlag(choice); };
    graphics->drawButton(guildAni, ROW_CREATION, FRAME_CHOICE, FRAME_CHOICE, pos, choose, active, &scroll);
    drawCampIcon({pos.x, pos.y - pictureAboveCentre * graphics->aniScale}, isSymbol ? none : choice,
                 isSymbol ? choice : none, 1);
}

void LobbyGuildManager::doButtonCampSimbolAndFlag(int choice) {
    (tab == TAB_SYMBOLS ? chosenSymbol : chosenEdge) = choice;
}

// ---- The name, and the founding ----

void LobbyGuildManager::setNewName(const std::string& name) {
    // A check holds for one spelling only, so a changed name has to be checked again; setting the
    // same name keeps the result.
    if (name != newName) nameChecked = false;
    newName = name;
}

void LobbyGuildManager::doButtonDuplicateName() {
    if (newName.empty() || newName == promptOf(BOX_NAME)) return;
    NetworkManager* const network = NetworkManager::Instance();
    network->SendCheckGuildNameExistRequest(newName);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::doNetDuplicateOk, newName));
}

// The player may have typed on in the meantime.
void LobbyGuildManager::doNetDuplicateOk(std::string checkedName) {
    // The popup reports on checkedName, while nameChecked also needs newName to be unchanged.
    // After a change the popup can say that the name is free, and doButtonCampCreate still asks
    // for a check.
    nameChecked = !nameExists && checkedName == newName;
    PopupManager::tell(nameExists ? TEXT_NAME_TAKEN : TEXT_NAME_FREE);
}

void LobbyGuildManager::doButtonCampCreate() {
    if (!checkGuildActionTime()) return;
    if (chosenSymbol == none || chosenEdge == none) return PopupManager::tell(TEXT_NO_EMBLEM);
    if (!nameChecked) return PopupManager::tell(TEXT_UNCHECKED);

    NetworkManager* const network = NetworkManager::Instance();
    // The request takes the symbol before the edge, the other way round from drawCampIcon.
    network->SendCreateGuildRequest(newName, chosenSymbol, chosenEdge);
    network->setPostAction(LobbyManager::actionOf(&LobbyGuildManager::doNetCampCreateOk));
}

void LobbyGuildManager::doNetCampCreateOk() { enterGuild(); }
