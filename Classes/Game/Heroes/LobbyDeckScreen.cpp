/*
 * Carries the frame that the deck screens share: sliding in and out, the record in the panels and
 * the list. paint moves the slide, draws the battle's lobby and then the screen's own parts over
 * it, and at the end lets procLeaving switch screens once the time set by leave is over. The
 * derived screens supply the contents through the virtual methods. The record is remembered by its
 * code, so that it can be found again after the records themselves were replaced.
 */
#include "Classes/Game/Heroes/LobbyDeckScreen.h"

#include <algorithm>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

constexpr int textDeckIncomplete = 180;

constexpr float speedIn = 8.4f;

// How the next screen comes out of the dark.
constexpr float startDim = 0.5f;
constexpr float undimSpeed = 4;

// Lengths of the layout, x aniScale.
constexpr float iconSide = 104;

}  // namespace

LobbyDeckScreen::LobbyDeckScreen(float slideOutSpeed) : ArtScreen("mode"), speedOut(slideOutSpeed) {}

// ---- The frame ----

void LobbyDeckScreen::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    const bool stays = subState == IDLE;
    // While the panels slide out the keys are off, so another press can't change the destination.
    const bool active = stays && !NetworkManager::Instance()->isWaiting();
    // A share of the way that is left: with 8.4 and a frame of 0.05 seconds it is 0.42, and slide
    // goes from 1 to 0.58. Without the limit of 1, a long frame would throw the panels past their
    // goal.
    const float step = std::min((stays ? speedIn : speedOut) * graphics->frameTime, 1.0f);
    slide += ((stays ? 0 : 1) - slide) * step;
    const Vec2 shift{slide * graphics->screenWidth, 0};
    keepRecordShown();

    mode().drawLobby();
    // Comes after the lobby beneath and before this screen's own buttons, so that only the latter
    // count.
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(active, true, [this](int) { doButtonBack(); });
    drawPanels(graphics->screenCentre - shift, active);
    drawList(graphics->screenCentre + shift, active);
    lobby->drawLobbyHeader(true, title());

    // Stays last, since it may switch to another screen.
    procLeaving();
}

void LobbyDeckScreen::addIconButton(Vec2 pos, float size, ButtonAction action, bool active, SCROLL* list) {
    // pos is the centre, but the button wants its corner. With size 1 and an aniScale of 2 the
    // side is 208, so the corner lies 104 to the left and above.
    const float side = iconSide * size * graphics->aniScale;
    graphics->drawEmptyButton(pos.x - side / 2, pos.y - side / 2, side, side, std::move(action), active,
                              list);
}

// ---- Coming and going ----

void LobbyDeckScreen::open() {
    state = 0;
    subState = IDLE;
    slide = 1;
    selection = 0;
    shownCode = 0;
    infoTexts.clear();
    resetTicker();
    graphics->resetScrollVelocity();
    // Comes last, or the lines above would undo a selection or record that the derived screen sets
    // while it fills its list.
    setScorll();
}

// Only notes where to go. The switch waits for procLeaving, so the panels have time to slide out.
void LobbyDeckScreen::leave(Destination where, float seconds) {
    destination = where;
    subState = LEAVING;
    stateTimer = seconds;
}

void LobbyDeckScreen::leaveForLobby(float seconds) {
    leave(TO_LOBBY, seconds);
    mode().undimLobby();
}

void LobbyDeckScreen::procLeaving() {
    stateTimer -= graphics->frameTime;
    if (subState != LEAVING || stateTimer >= 0) return;
    if (destination == TO_LOBBY) return mode().returnToLobby();
    move(destination);
}

void LobbyDeckScreen::moveTo(eLobbyState screen) {
    LobbyManager* const lobby = LobbyManager::Instance();
    mode().hideLobby();
    lobby->setState(screen, true);
    // currentScreen is the new screen only after setState, so the fade has to be set here.
    lobby->currentScreen->resetFade(FADE_DIM, startDim);
    lobby->currentScreen->setFade(FADE_UNDIM, 0, undimSpeed);
}

void LobbyDeckScreen::moveHeroManager(PlayerInfo* hero) {
    moveTo(LOBBY_HEROES);
    // Follows the switch, because LobbyHeroManager::init picks a hero by itself and would replace
    // this one if it ran later.
    if (hero) LobbyManager::Instance()->screen<LobbyHeroManager>()->setHeroInfo(hero);
}

void LobbyDeckScreen::saveDeck(bool isComplete, std::function<void()> then) {
    // An incomplete deck isn't saved, and then is dropped without being called.
    if (!isComplete) return PopupManager::tell(textDeckIncomplete);
    mode().save(std::move(then));
}

// ---- The record of the panels ----

void LobbyDeckScreen::show(PlayerInfo* record) {
    if (!record) return;
    // The code and the lobby's hero are set together, since shown() wants them to agree, and
    // before the texts, which are about the shown record.
    shownCode = record->get(PLAYER_ID);
    LobbyManager::Instance()->setHeroInfo(record);
    setUnitInfoText();
}

PlayerInfo* LobbyDeckScreen::shown() const {
    PlayerInfo* const record = LobbyManager::Instance()->selectedHero;
    return record && record->get(PLAYER_ID) == shownCode ? record : nullptr;
}

// A new login replaces the records, and a unit that is won in the shop shows itself. The list
// has changed after both.
void LobbyDeckScreen::keepRecordShown() {
    const LobbyManager* const lobby = LobbyManager::Instance();
    if (shownCode == 0 || shown() || lobby->state != lobby->screenState()) return;

    // setScorll lays the list out anew, so the position is kept over it and then fitted to the new
    // range.
    const float position = scroll.target;
    setScorll();
    scrollTo(position);
    // The code is cleared first. If neither search finds the record, show changes nothing, the
    // code stays 0 and the search isn't repeated with each frame.
    const int code = std::exchange(shownCode, 0);
    PlayerInfo* const vehicle = account->findVehicle(code);
    show(vehicle ? vehicle : account->findPlayer(code));
    if (const int entry = entryOf(shown()); entry >= 0) selection = entry;
}

void LobbyDeckScreen::drawInfoTexts(Art art, int firstObject, Vec2 pos) {
    for (int i = 0; i < std::ssize(infoTexts); ++i) write(art, firstObject + i, infoTexts[i]);
    draw(art, pos);
}

void LobbyDeckScreen::drawSkills(Art places, Vec2 pos, float size, bool active) {
    const PlayerInfo* const record = shown();
    // The count comes from the type alone, so it holds even when record is null.
    constexpr int count = std::tuple_size_v<decltype(record->skills)>;
    for (int i = 0; i < count; ++i) {
        const Vec2 place = placeOf(places, i, pos);
        if (!record || record->skills[i].isEmpty()) {
            drawEmptySkill(place, size, active);
            continue;
        }
        const KSDrawGuard guard(*graphics);
        // A locked skill is grey, but its button still opens the info. The guard ends with each
        // pass, so the grey doesn't reach the next skill.
        if (!record->skills[i].get(SKILL_UNLOCKED)) graphics->setAniShader(AniShader::Gray);
        LobbyManager::Instance()->drawSkillIcon(place, &record->skills[i], size, true, true);
        addIconButton(place, size, [this, i](int) { doButtonShowSkillInfo(i); }, active);
    }
}

void LobbyDeckScreen::doButtonShowSkillInfo(int skill) {
    if (PlayerInfo* const record = shown())
        LobbyManager::Instance()->initSkillInfo(&record->skills.at(skill), nullptr);
}

bool LobbyDeckScreen::ownsBuilding(int code) const {
    const PlayerInfo* const building = account->findBase(code);
    return building && building->get(PLAYER_OWNED);
}

int LobbyDeckScreen::production(int building) const {
    const PlayerInfo* const record = account->findBase(building);
    return record ? record->get(PLAYER_PRODUCTION) : 0;
}

int LobbyDeckScreen::deployCost(const PlayerInfo& record) const {
    const int64_t cost = record.get(PLAYER_COST);
    // The building's production counts in ten-thousandths: a cost of 300 with 9000 becomes 270.
    // The product is formed in 64 bits, and the division cuts the fraction off.
    return static_cast<int>(ownsBuilding(BUILDING_COST) ? cost * production(BUILDING_COST) / 10000 : cost);
}

// ---- The list ----

PlayerInfo* LobbyDeckScreen::entryAt(int entry) const { return account->getPlayerInList(entry); }

int LobbyDeckScreen::entryOf(const PlayerInfo* record) const {
    for (int entry = 0; record && entry < std::ssize(account->displayList); ++entry) {
        if (entryAt(entry) == record) return entry;
    }
    return -1;
}

void LobbyDeckScreen::setRows(Art window, int count, float height) {
    graphics->setScroll(scroll, {.height = areaOf(window).height}, count, scaled(height));
}

void LobbyDeckScreen::scrollTo(float position) {
    // Positions run from -range up to 0: with a range of 500, -620 becomes -500 and 40 becomes 0.
    // Setting the other two fields as well makes the list jump there instead of gliding.
    scroll.target = std::clamp(position, static_cast<float>(-scroll.range), 0.0f);
    scroll.displayed = scroll.lastTarget = scroll.target;
}
