/*
 * Gives the battle modes' lobbies their shared steps: checking and editing a deck, leaving,
 * preparing a stage and entering the battle, and drawing decks, power and lists. A mode's screen
 * calls these from its own init, paint and buttons. Positions come from objects and areas in the
 * art, so the layout follows the animation data and not numbers in the code.
 */
#include "Classes/Game/Modes/Screens/ModeLobby.h"

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "app/GameCanvas.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"

namespace {

enum GeneralText { TEXT_DECK_INCOMPLETE = 180, TEXT_POWER = 375 };

constexpr int rowDecks = 2;  // of "mode"
constexpr int rowLock = 16;  // of "lobby"
constexpr float openFieldWidth = 2000;

}  // namespace

// ---- Ways out ----

bool ModeLobby::checkDeck(const NormalBattleInfo& deck, int lastSlot) {
    // The player is told right here, so a caller just has to stop on false.
    if (deck.getLeader() && deck.hasMember(lastSlot)) return true;
    PopupManager::tell(TEXT_DECK_INCOMPLETE);
    return false;
}

void ModeLobby::editDeck(eDeckMode mode, float dim, float dimSpeed) {
    // Set before the switch, so that the editor opens with the right deck. The fade stays on until
    // undim is called.
    lobby().screen<LobbyUnitSelect>()->deckMode = mode;
    lobby().setState(LOBBY_UNIT_SELECT, true);
    setFade(FADE_DIM, dim, dimSpeed);
}

void ModeLobby::leaveLobby() {
    const UserDataManager& player = *UserDataManager::Instance();
    if (player.getBattleContentsOpen(CONTENT_HERO_BATTLE) && !player.getTutorialFinish(TUTORIAL_HERO_BATTLE))
        return lobby().setState(LOBBY_HOME, true);
    lobby().doButtonHeader(LobbyManager::HEADER_BACK);
}

void ModeLobby::setOpenField(eBattleType type, int map) const {
    account->heroBattle.resetInfo();
    account->heroBattle.setDefaultHeroStat();

    StageInfo& stage = GameManager::Instance()->stage;
    // The reset must come before the fields below, or it would wipe them. The map's number is
    // stored in 8 bits and has to stay within 127.
    stage.reset();
    stage.type = type;
    stage.mode = STAGE_MODE_NONE;
    stage.map = static_cast<int8_t>(map);
    stage.mapWidth = scaled(openFieldWidth);
}

void ModeLobby::enterBattle() {
    if (graphics->tutorialMode) DialogueManager::Instance()->release();
    GameCanvas::Instance()->setGameState(GameState::Battle);
    // Comes last because it releases the screens, this one included: no member may be used after
    // it.
    lobby().releaseLobbyRes();
}

// ---- Drawing ----

std::string ModeLobby::amountText(uint64_t amount) { return KSUtil::shortNumber(amount); }

std::string ModeLobby::fullAmountText(uint64_t amount) { return KSUtil::addComma(amount, false, 0); }

std::string ModeLobby::triesText(int left, int most) const {
    // Both arguments are indices of account values, not amounts: values of 3 and 5 give "3/5".
    return std::to_string(account->get(left)) + "/" + std::to_string(account->get(most));
}

Vec2 ModeLobby::leftEdge() const { return {0, graphics->screenCentre.y}; }

void ModeLobby::drawLock(Vec2 pos, float size) {
    // Holds the drawing settings for this method, so that the size set here doesn't carry over to
    // what is drawn next.
    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(size);
    graphics->drawAniOneFrame(graphics->findAnimation("lobby"), pos, rowLock, 0, nullptr);
}

void ModeLobby::drawDeck(const NormalBattleInfo& deck, Art art, int object, Vec2 pos, float leaderSize,
                         float size) {
    // The slot is added to the object's number, so the frame needs its objects in the order of the
    // slots, up to and including the last member.
    for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot) {
        lobby().drawPlayerIcon(placeOf(art, object + slot, pos), deck.getSlot(slot),
                               slot == DECK_LEADER ? leaderSize : size, true, false, false);
    }
}

void ModeLobby::drawPower(int power, int editorFrame, int editorObject, Vec2 place) {
    // The object has its own offset within the editor's frame, which is taken off so that the text
    // lands on place. If place.x is 100 and the object would come out at 130, the shift is 30, the
    // origin 70, and the text is drawn at 100.
    const Vec2 shift = graphics->getObjPos(modeAni, rowDecks, editorFrame, editorObject, &place) - place;
    const Vec2 origin = place - shift;
    graphics->drawAniOneObjStr(modeAni, origin, rowDecks, editorFrame, editorObject,
                               graphics->getStrData(TEXT_POWER) + " " + amountText(power), nullptr);
}

void ModeLobby::drawHeader(int title) {
    drawShadow();
    lobby().drawLobbyHeader(true, graphics->getStrData(title));
}

// ---- The list ----

void ModeLobby::setRows(Art window, Art row, int count, float gap) {
    setRows(scroll, areaOf(window, {}).height, areaOf(row, {}).height, count, gap);
}

void ModeLobby::setRows(SCROLL& list, float windowHeight, float rowHeight, int count, float gap) {
    // Only the window's height is given, as the list runs downwards; its other fields keep their
    // defaults.
    graphics->setScroll(list, {.height = windowHeight}, count, rowHeight, gap);
}
