// The opponent's popup, and the two ways into a battle: its start key, and revenge.

#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Heroes/LobbyUnitSelect.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "engine/KSSound.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// "mode".
enum OpponentArt {
    ROW_PANELS = 2,
    FRAME_DECKS = 1,
    FRAME_DECK_KEY = 10,
    FRAME_RIGHT_HALF = 32,
    FRAME_AUTO_KEY = 34,
    FRAME_START_KEY = 35,
    FRAME_TEXTS = 36,
};
// Three runs with one object for each slot: slot 2 uses object 2 for the opponent, 8 for the
// player's own fighter and 14 for his mark.
enum DecksObject { OBJECT_FIRST_ENEMY = 0, OBJECT_FIRST_OWN = 6, OBJECT_FIRST_MARK = 12 };
enum TextsObject { OBJECT_NAME = 10, OBJECT_ENEMY_POWER = 12, OBJECT_OWN_POWER = 13 };

enum GeneralText {
    TEXT_NO_LEADER = 180,
    TEXT_MEMBER_USED_UP = 718,
    TEXT_NO_TICKETS = 722,
    TEXT_STORES_FULL = 873,
};

constexpr int material1Store = 600202;
constexpr int material2Store = 600201;
constexpr int guideFace = 0;
constexpr int guideQuest = 26;

constexpr float speedIn = 8.4f;
constexpr float speedOut = 12;
constexpr float secondsToBattle = 0.2f;
constexpr Vec2 newUnitShift{50, -30};

NetworkManager& network() { return *NetworkManager::Instance(); }

// The result is false in every case, so a check can end in "condition || refuse(text)" and explain
// itself only when it fails.
bool refuse(GeneralText reason) {
    PopupManager::tell(reason);
    return false;
}

// Every fighter gets the time of his last use, but only heroes have their uses counted. It runs
// when the battle starts and not when the key is pressed, so a refused request costs nobody a use.
void countUses(const NormalBattleInfo& deck) {
    for (PlayerInfo* const fighter : deck.fighters()) {
        fighter->campLastUse = app::FTGetNow();
        if (fighter->get(PLAYER_KIND) == KIND_HERO) ++fighter->campUses;
    }
}

}  // namespace

// ---- The search ----

void LobbyCampBattleManager::doButtonFindEnemy() {
    network().SendCampBattleSearchRequest();
    network().setPostAction(LobbyManager::actionOf(&LobbyCampBattleManager::doNetFindEnemyOk));
}

void LobbyCampBattleManager::doNetFindEnemyOk() {
    openPopup(SHOWS_OPPONENT);
    // The order makes the halves slide in from outside: their targets go off the screen, their
    // positions jump there at once, and only then does showCenterMenu aim them at the centre.
    // Without the jump they would start from wherever they were last.
    parkHalves();
    leftHalf.x = leftHalf.target;
    rightHalf.x = rightHalf.target;
    showCenterMenu();
}

void LobbyCampBattleManager::doButtonReSearch() {
    // The price is taken before anything is sent; if the gold cannot be taken, there is no
    // request.
    if (!account->addGold(-account->campBattle.searchPrice, true)) return;
    network().SendCampBattleReSearchRequest();
    // If only the reply was lost, another one is there already.
    network().setPostAction(nullptr, LobbyManager::actionOf(&LobbyCampBattleManager::doButtonFindEnemy));
}

// ---- His popup ----

void LobbyCampBattleManager::showCenterMenu() {
    leftHalf.target = rightHalf.target = graphics->screenCentre.x;
    slideSpeed = speedIn;
    KSSound::Instance()->playEffect("5014.mp3");
    lobby().setFace(guideFace, false);
    lobby().setFaceScene(LobbyManager::FACE_ENTER);
}

void LobbyCampBattleManager::parkHalves() {
    // On a screen 1000 wide the left half leaves for -500 and the right one for 2000. These are
    // only targets; drawBattleOpponents does the moving.
    leftHalf.target = -graphics->screenWidth / 2;
    rightHalf.target = 2 * graphics->screenWidth;
    slideSpeed = speedOut;
}

void LobbyCampBattleManager::hideCenterMenu() {
    parkHalves();
    doButtonHideOpponents();
    lobby().setFaceScene(LobbyManager::FACE_LEAVE);
}

void LobbyCampBattleManager::hideCenterMenu_MoveUnitSel() {
    hideCenterMenu();
    // The deck screen is not opened yet. procOpponents does that once the popup has closed, and
    // this flag tells it so.
    leavesForDeck = true;
}

void LobbyCampBattleManager::procOpponents() {
    const bool hasClosed = popupCanvas.getPopupScale();
    // The popup is drawn in its closing frame too, but its keys work only while the opponent is
    // being shown. During STARTS_BATTLE they are dead, so the start cannot be pressed twice.
    drawBattleOpponents(subState == SHOWS_OPPONENT && !hasClosed);
    // The start closes the popup as well, but its ticket is paid: only the timer counts then.
    if (subState == STARTS_BATTLE) {
        if (popupCanvas.procTimer()) startBattle();
        return;
    }
    if (!hasClosed) return;
    // The flag is cleared as it is read; otherwise the next ordinary closing would lead to the
    // deck as well.
    if (std::exchange(leavesForDeck, false)) return doButtonOffenceDeck();

    lobby().releaseFaceAni();
    subState = SHOWS_MAP;
}

void LobbyCampBattleManager::drawBattleOpponents(bool active) {
    const auto slide = [this](Half& half) {
        // Each frame covers a share of the distance that is left, so a half starts fast and
        // settles gently. At speed 8.4 and 60 frames a second the share is 0.14: with 500 to go it
        // moves 70, then about 60.
        half.x += (half.target - half.x) * slideSpeed * graphics->frameTime;
        return Vec2{half.x, graphics->screenCentre.y};
    };
    const Vec2 left = slide(leftHalf);
    popupCanvas.drawFade();
    graphics->resetButton();
    drawBothDecks(left);
    graphics->drawAniOneFrame(modeAni, slide(rightHalf), ROW_PANELS, FRAME_RIGHT_HALF, nullptr);
    drawTitle();
    lobby().drawFace();
    drawOpponentKeys(left, active);
    lobby().drawLobbyHeaderButton(active, true, [this](int) { hideCenterMenu(); });
}

void LobbyCampBattleManager::drawBothDecks(Vec2 pos) {
    const CampBattleInfo& record = account->campBattle;
    // Without an opponent there is nothing to compare, so neither the decks nor the texts are
    // drawn.
    if (!record.opponent) return;
    const ClientUserInfo& opponent = *record.opponent;

    graphics->drawAniOneFrame(modeAni, pos, ROW_PANELS, FRAME_DECKS, nullptr);
    for (int slot = DECK_LEADER; slot <= NormalBattleInfo::members; ++slot) {
        const auto place = [&](DecksObject first) {
            return graphics->getObjPos(modeAni, ROW_PANELS, FRAME_DECKS, first + slot, &pos);
        };
        const float size = slot == DECK_LEADER ? 1.3f : 1;
        PlayerInfo* const own = record.deck.getSlot(slot);
        drawMember(opponent, slot, place(OBJECT_FIRST_ENEMY), size);
        lobby().drawPlayerIcon(place(OBJECT_FIRST_OWN), own, size, true, false, false);
        lobby().screen<LobbyUnitSelect>()->drawCampBattleInfo(own, place(OBJECT_FIRST_MARK));
    }

    const auto drawText = [&](TextsObject object, const std::string& text) {
        graphics->drawAniOneObjStr(modeAni, pos, ROW_PANELS, FRAME_TEXTS, object, text, nullptr);
    };
    drawText(OBJECT_NAME, "Lv." + std::to_string(opponent.level) + "   " + opponent.name);
    drawText(OBJECT_ENEMY_POWER, powerText(opponent.totalPower));
    drawText(OBJECT_OWN_POWER, powerText(record.deck.totalPower));
}

void LobbyCampBattleManager::drawOpponentKeys(Vec2 pos, bool active) {
    const auto drawPanelKey = [&](OpponentArt frame, void (LobbyCampBattleManager::*action)()) {
        graphics->drawButton(modeAni, ROW_PANELS, frame, frame, pos, active,
                             [this, action](int) { (this->*action)(); });
    };
    drawPanelKey(FRAME_DECK_KEY, &LobbyCampBattleManager::hideCenterMenu_MoveUnitSel);
    drawPanelKey(FRAME_AUTO_KEY, &LobbyCampBattleManager::doButtonAutoSetDeck);
    drawPanelKey(FRAME_START_KEY, &LobbyCampBattleManager::doButtonGameStart);
    if (!account->badges.newUnit) return;

    // The badge hangs on an object of the deck key's frame, not on a fixed place, and so slides
    // along with the left half.
    const Vec2 key = graphics->getObjPos(modeAni, ROW_PANELS, FRAME_DECK_KEY, 0, &pos);
    drawAni(GameManager::Instance()->mainAni, key + scaled(newUnitShift), COMMON_ROW_NEW,
            &tickers[TICKER_NEW_UNIT]);
}

void LobbyCampBattleManager::doButtonAutoSetDeck() { account->setAutoCampBattleDeck(); }

// ---- Checks ----

bool LobbyCampBattleManager::hasRoomForPlunder() const {
    const auto hasRoom = [this](eAccountStat material, int code) {
        const PlayerInfo* const store = account->findGoldStorge(code);
        // The store's production value serves as the limit here. The amount must lie below it, so
        // 1000 of 1000 counts as full, and so does a material whose store is not found.
        return store && account->get(material) < store->get(PLAYER_PRODUCTION);
    };
    return hasRoom(ACCOUNT_MATERIAL1, material1Store) && hasRoom(ACCOUNT_MATERIAL2, material2Store);
}

bool LobbyCampBattleManager::checkTickets() const { return tickets() > 0 || refuse(TEXT_NO_TICKETS); }

// The checks run in a fixed order and stop at the first that fails, so the player sees one reason
// at a time. Both the start and a revenge have to pass them.
bool LobbyCampBattleManager::checkAttack() const {
    const NormalBattleInfo& deck = account->campBattle.deck;
    if (!checkTickets()) return false;
    if (!deck.getLeader()) return refuse(TEXT_NO_LEADER);
    return std::ranges::all_of(deck.fighters(), &PlayerInfo::checkUseCampBattle) ||
           refuse(TEXT_MEMBER_USED_UP);
}

// ---- Into the battle ----

void LobbyCampBattleManager::doButtonGameStart() {
    // Full stores are a question and no refusal. Either way the path leads through
    // doButtonGameStartOk, which makes the real checks after the player has answered.
    if (hasRoomForPlunder()) return doButtonGameStartOk();
    PopupManager::ask(TEXT_STORES_FULL, LobbyManager::actionOf(&LobbyCampBattleManager::doButtonGameStartOk));
}

void LobbyCampBattleManager::doButtonGameStartOk() {
    if (!checkAttack()) return;
    network().SendCampBattleStartRequest(account->campBattle.deck);
    network().setPostAction(LobbyManager::actionOf(&LobbyCampBattleManager::doNetGameStartOk),
                            LobbyManager::actionOf(&LobbyCampBattleManager::doNetGameStartFail));
}

void LobbyCampBattleManager::doNetGameStartOk() {
    popupCanvas.setTimer(secondsToBattle);
    hideCenterMenu();
    // This comes after hideCenterMenu, which starts the same closing as a cancel would. The state
    // is what makes procOpponents wait for the 0.2 seconds of the timer and start the battle
    // instead of returning to the map.
    subState = STARTS_BATTLE;
    account->doGuideQuestComplete(guideQuest);
}

// That opponent may be gone.
void LobbyCampBattleManager::doNetGameStartFail() { doButtonFindEnemy(); }

void LobbyCampBattleManager::doButtonRevenge(const CampBattleHistory& attack, int index) {
    if (!checkAttack()) return;
    network().SendCampBattleRevengeRequest(account->campBattle.deck, attack, index);
    // The index travels with the action, because the reply has to remove just this attack from the
    // history.
    network().setPostAction(LobbyManager::actionOf(&LobbyCampBattleManager::doNetRevengeOk, index));
}

void LobbyCampBattleManager::doNetRevengeOk(int index) {
    auto& history = account->campBattle.history;
    // The history may have changed while the request was under way, so the index is tested again.
    // Erasing moves the later attacks down by one.
    if (index >= 0 && index < std::ssize(history)) history.erase(history.begin() + index);
    startBattle();
}

// With the opponent of the server's reply, who need not be the one that was shown.
void LobbyCampBattleManager::startBattle() {
    CampBattleInfo& record = account->campBattle;
    record.setInfo();
    record.currentLog = currentCamp;

    CampBattleInfo::BATTLESTAGELOG& log = record.logs[currentCamp];
    // The camp's log is used again for each battle, so what the last one left has to go before the
    // new values are filled in.
    log.reset();
    log.state = CampBattleInfo::LOG_FOUGHT;
    // The log keeps both decks for itself, so the result popup can show them after the player has
    // changed his deck or another opponent has been found.
    if (record.opponent) record.opponent->copyTo(log.opponent);
    record.deck.copyTo(log.ownDeck);
    countUses(record.deck);
    // Saved before the battle is entered, with the camp already marked as fought, so the entry
    // does not depend on how the battle ends.
    record.saveBattleLog();
    enterBattle();
}
