// How a camp was fought, the attacks on the player's own, and the ranking.

#include <cstdlib>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Home/LobbyMain.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Lobby/RankMark.h"
#include "Classes/Game/Lobby/RowList.h"
#include "Classes/Game/Modes/Screens/LobbyCampBattleManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "net/NetworkManager.h"

namespace {

using Art = ModeLobby::Art;

constexpr Art resultWindow{25, 5};
constexpr Art resultTexts{25, 6};
constexpr Art resultCloseKey{25, 11};
constexpr Art winnerMark{25, 12};
constexpr Art loserMark{25, 13};
// Each side is just a set of object numbers, so one lambda can draw both. firstMember starts a
// run: the leader takes that object and the members take the ones after it. The player's own run
// begins at 4 and has to end before the opponent's begins at 10.
struct ResultSide {  // objects of the texts' frame
    int name;
    int power;
    int firstMember;
    int grade;
    int level;
    int mark;
};
constexpr ResultSide ownSide{.name = 0, .power = 2, .firstMember = 4, .grade = 16, .level = 18, .mark = 20};
constexpr ResultSide enemySide{
    .name = 1, .power = 3, .firstMember = 10, .grade = 17, .level = 19, .mark = 21};
enum GainObject { OBJECT_MATERIAL1 = 24, OBJECT_MATERIAL2 = 25, OBJECT_GOLD = 27 };

constexpr Art historyWindow{26, 0};
constexpr Art historyCloseKey{26, 1};
constexpr Art attackRow{26, 2};
constexpr Art attackTexts{26, 4};
constexpr Art repelledMark{26, 5};
constexpr Art plunderedMark{26, 6};
constexpr Art revengeKey{26, 7};
enum AttackObject { OBJECT_ATTACKER = 0, OBJECT_LOSS1 = 1, OBJECT_LOSS2 = 2, OBJECT_TIME = 3 };

constexpr Art rankingWindow{25, 7};
constexpr Art rankingCloseKey{25, 8};
constexpr Art rankerRow{25, 0};
constexpr Art rankerDeck{25, 3};
enum RankerObject { OBJECT_RANK = 1, OBJECT_RANKER = 2, OBJECT_FIRST_VALUE = 3, OBJECT_FIRST_MEMBER = 5 };

constexpr float memberSize = 0.45f;
constexpr float listInset = 5;

// Else the popup lies over the camps.
bool isOverHome() { return lobby().screenState() == LOBBY_HOME; }

// The split also yields the year and the seconds, which are dropped. Month and day come first and
// all parts have two digits, so five past nine on 7 March reads "03/07 09:05".
std::string timeText(_FILETIME time) {
    app::TimeInfo at;
    app::FTSeperate(time, at.year, at.month, at.day, at.hour, at.minute, at.second);
    return app::Format("%02d/%02d %02d:%02d", at.month, at.day, at.hour, at.minute);
}

}  // namespace

// ---- What they share ----

void LobbyCampBattleManager::openPopup(SubState popup) {
    popupCanvas.openPopup();
    popupCanvas.selection = 0;
    // This has to be set before setScroll, which looks at subState to decide which list gets its
    // rows.
    subState = popup;
    setScroll();
}

// This only starts the closing. subState stays as it is until closesPopup or procOpponents finds
// the popup gone, so the popup is still drawn on its way out.
void LobbyCampBattleManager::doButtonHideOpponents() { popupCanvas.hidePopup(0, true); }

// The draw methods of the popups ask this first. Once the closing is over it puts the map back in
// charge, and the caller must then return without drawing.
bool LobbyCampBattleManager::closesPopup() {
    if (!popupCanvas.getPopupScale()) return false;
    subState = SHOWS_MAP;
    return true;
}

void LobbyCampBattleManager::drawCloseKey(Art key) {
    // The key and the device's back button share one action, so both ways out run through the same
    // closing.
    const auto hide = [this](int) { doButtonHideOpponents(); };
    drawKey(key, graphics->screenCentre, true, hide);
    graphics->setBackButtonAction(hide);
}

void LobbyCampBattleManager::drawMember(const ClientUserInfo& user, int index, Vec2 pos, float size) {
    PlayerInfo* const member = user.member(index);
    // A slot may have no record, or a record without an id; in both cases its place stays empty.
    if (member && member->get(PLAYER_ID) > 0) lobby().drawPlayerIcon(pos, member, size, true, false, false);
}

void LobbyCampBattleManager::drawMembers(const ClientUserInfo& user, Art art, int object, Vec2 pos,
                                         float leaderSize) {
    // The bound is inclusive because index 0 is the leader and the members follow from 1. The
    // frame therefore needs members + 1 objects in a row, starting at object.
    for (int index = 0; index <= NormalBattleInfo::members; ++index)
        drawMember(user, index, placeOf(art, object + index, pos), index == 0 ? leaderSize : memberSize);
}

void LobbyCampBattleManager::setScroll() {
    const CampBattleInfo& record = account->campBattle;
    // The number of rows is fixed when the popup opens. The lists can change while it is up, for
    // instance when a revenge removes an attack, so the row callbacks compare their row with the
    // current size.
    if (subState == SHOWS_HISTORY) setRows(historyWindow, attackRow, static_cast<int>(record.history.size()));
    if (subState == SHOWS_RANKING) setRows(rankingWindow, rankerRow, static_cast<int>(record.rankers.size()));
}

Rect LobbyCampBattleManager::listWindow(Art popup) const {
    // The inset grows with the panel, so the list keeps its place inside the frame at any screen
    // size.
    return areaOf(popup, graphics->screenCentre + Vec2{0, listInset * graphics->panelScale()});
}

// ---- A camp's battle ----

void LobbyCampBattleManager::doButtonSelectStageResult(int camp) {
    // The popup reads the log anew in each frame, so the camp has to be kept for as long as it is
    // open.
    resultCamp = camp;
    openPopup(SHOWS_RESULT);
}

void LobbyCampBattleManager::drawBattleResult() {
    if (closesPopup()) return;

    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();
    const Vec2 centre = graphics->screenCentre;
    const CampBattleInfo::BATTLESTAGELOG& log = account->campBattle.logs[resultCamp];
    draw(resultWindow, centre);
    drawCloseKey(resultCloseKey);

    const auto drawSide = [&](const ResultSide& side, const ClientUserInfo& deck, const std::string& name,
                              int level, int grade, bool won) {
        write(resultTexts, side.name, name);
        write(resultTexts, side.level, "Lv." + std::to_string(level));
        write(resultTexts, side.power, powerText(deck.totalPower));
        lobby().drawGradeIcon(placeOf(resultTexts, side.grade, centre), grade, 1);
        drawMembers(deck, resultTexts, side.firstMember, centre, 0.5f);
        draw(won ? winnerMark : loserMark, placeOf(resultTexts, side.mark, centre));
    };
    // Only the deck comes from the log here: name, level and grade are the account's present ones
    // and may have risen since the battle. log.won is seen from the player's side, so the opponent
    // gets its opposite and exactly one of the two is marked as the winner.
    drawSide(ownSide, log.ownDeck, account->nickname, account->get(ACCOUNT_LEVEL),
             account->get(ACCOUNT_GRADE), log.won);
    drawSide(enemySide, log.opponent, log.opponent.name, log.opponent.level, log.opponent.grade, !log.won);
    write(resultTexts, OBJECT_MATERIAL1, amountText(log.material1));
    write(resultTexts, OBJECT_MATERIAL2, amountText(log.material2));
    write(resultTexts, OBJECT_GOLD, amountText(log.gold));
    draw(resultTexts, centre);
}

// ---- The attacks on the player's camp ----

void LobbyCampBattleManager::doButtonHistory() { openPopup(SHOWS_HISTORY); }

void LobbyCampBattleManager::drawHistory(bool active) {
    if (closesPopup()) {
        // This popup can also be opened over the home screen, which then has to be told that the
        // report is over.
        if (isOverHome()) lobby().screen<LobbyMain>()->endDefenceReport();
        return;
    }

    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();
    // The last entry is shown first. With three attacks newest is 2, so row 0 shows entry 2 and
    // row 2 shows entry 0. An empty history gives -1, and no row passes the test below.
    const int newest = static_cast<int>(account->campBattle.history.size()) - 1;
    draw(historyWindow, graphics->screenCentre);
    drawCloseKey(historyCloseKey);
    RowList::draw(scroll, listWindow(historyWindow), active, [&](int row, Vec2 pos) {
        if (row <= newest) drawAttack(newest - row, pos, active);
    });
}

void LobbyCampBattleManager::drawAttack(int index, Vec2 pos, bool active) {
    const CampBattleHistory& attack = account->campBattle.history[index];
    draw(attackRow, pos);
    write(attackTexts, OBJECT_ATTACKER, attack.name);
    write(attackTexts, OBJECT_LOSS1, amountText(attack.gain1));
    write(attackTexts, OBJECT_LOSS2, amountText(attack.gain2));
    write(attackTexts, OBJECT_TIME, timeText(attack.time));
    draw(attackTexts, pos);
    // won speaks of the attacker: if he won, the player was plundered.
    draw(attack.won ? plunderedMark : repelledMark, pos);
    // Only a lost defence can be avenged, and not from the home screen.
    if (!attack.won || isOverHome()) return;

    graphics->drawButton(
        mainAni, revengeKey.row, revengeKey.frame, revengeKey.frame, pos,
        [this, attack, index](int) { doButtonRevenge(attack, index); }, active, &scroll);
}

// ---- The ranking ----

void LobbyCampBattleManager::doButtonRanking() {
    NetworkManager& network = *NetworkManager::Instance();
    network.SendCampBattleRankerReuqest();
    // The popup waits for the reply, so that setScroll counts the rankers that have just arrived.
    network.setPostAction(LobbyManager::actionOf(&LobbyCampBattleManager::doNetGetRankingOk));
}

void LobbyCampBattleManager::doNetGetRankingOk() { openPopup(SHOWS_RANKING); }

void LobbyCampBattleManager::drawRanking() {
    if (closesPopup()) return;

    const KSDrawGuard guard(*graphics);
    popupCanvas.startPopup();
    draw(rankingWindow, graphics->screenCentre);
    drawCloseKey(rankingCloseKey);
    RowList::draw(scroll, listWindow(rankingWindow), true, [this](int row, Vec2 pos) {
        if (row < std::ssize(account->campBattle.rankers)) drawRanker(row, pos);
    });
}

void LobbyCampBattleManager::drawRanker(int index, Vec2 pos) {
    const CampBattleRankerInfo& ranker = account->campBattle.rankers[index];
    // These fill objects 3, 4 and 5 of the row's frame. OBJECT_FIRST_MEMBER is 5 as well, but it
    // belongs to rankerDeck, so the two do not collide.
    const int64_t values[] = {ranker.rank, ranker.value1, ranker.value2};
    int object = OBJECT_FIRST_VALUE;
    for (const int64_t value : values)
        write(rankerRow, object++, (value < 0 ? "-" : "") + amountText(std::abs(value)));
    write(rankerRow, OBJECT_RANKER, ranker.user.name);
    draw(rankerRow, pos);
    // The mark follows the position in the list, so the first row gets 1; ranker.rank is only
    // written as a number.
    drawRankMark(raidAni, placeOf(rankerRow, OBJECT_RANK, pos), index + 1);
    draw(rankerDeck, pos);
    drawMembers(ranker.user, rankerDeck, OBJECT_FIRST_MEMBER, pos, 0.55f);
}
