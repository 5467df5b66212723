/*
 * Lets the player choose one owned hero as the leader of the current mode's deck. The mode decides
 * which deck is meant; where there is none, the screen just shows the heroes. In Warigari a tap on
 * an entry already sets the hero, whereas the other modes need the choose key, which runs its
 * checks and may ask before it changes the deck. Going back saves the deck first in those modes,
 * and the other ways out lead to the hero manager or to the base's storage.
 */
#include "Classes/Game/Heroes/LobbyHeroSelect.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/Grades.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyCommanderManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/LobbyCampMissionManager.h"
#include "Classes/Game/Modes/Screens/LobbyWarigariBattleManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

// "mode".
enum HeroArt { FRAME_HEAD = 5, FRAME_HERO_TEXTS = 1, OBJECT_GRADE = 0, OBJECT_LEVEL = 1, OBJECT_POWER = 2 };

// "raid".
enum WarigariArt { ROW_WARIGARI = 7, FRAME_START = 5, FRAME_START_PRESSED = 6 };

enum GeneralText {
    TEXT_CAMPAIGN = 90,
    TEXT_HERO_MANAGER = 94,
    TEXT_MEMBER_TO_LEADER = 192,
    TEXT_CAMP_BATTLE = 253,
    TEXT_BOSS_DUNGEON = 254,
    TEXT_WARIGARI = 496,
    TEXT_ON_MISSION = 641,
    TEXT_STORAGE_TOO_SMALL = 664,
};

constexpr int leaderTutorial = 16;
constexpr int storageEntry = 1;  // of the buildings in the base's management
constexpr float gradeFontSize = 0.4f;
constexpr float gradeWidth = 90;

}  // namespace

LobbyHeroSelect::LobbyHeroSelect()
    : LobbySingleSelect({.headFrame = FRAME_HEAD,
                         .rowHeight = 128,
                         .iconSize = 1.05f,
                         .figureSize = 1,
                         .skillSize = 1.1f}) {}

// Null stands for a mode without a leader to choose, and the keys, the equip button and the back
// button test for it.
NormalBattleInfo* LobbyHeroSelect::deck() const {
    switch (deckMode) {
        case DECK_MODE_CAMPAIGN:
        case DECK_MODE_BOSS_DUNGEON:
        case DECK_MODE_CAMP_BATTLE:
        case DECK_MODE_WARIGARI: return mode().deck();
        default: return nullptr;
    }
}

// ---- The list ----

void LobbyHeroSelect::init() {
    resetFade(FADE_UNDIM, 1);
    open();
    // Starts at the present leader. entryOf gives -1 when there is none, which becomes the first
    // entry.
    selectEntry(std::max(entryOf(chosen()), 0));
    scrollToSelection();
}

void LobbyHeroSelect::setScorll() {
    account->displayList.clear();
    for (int i = 0; i < std::ssize(account->heroes); ++i) {
        // The list holds codes rather than pointers: the hero at index 4 is entered as
        // firstHeroEntry + 4.
        if (account->heroes[i]->get(PLAYER_OWNED))
            account->displayList.push_back(UserDataManager::firstHeroEntry + i);
    }
    account->arrangeHeroList();
    // One position per entry, made after the list is complete, because drawEntryTexts indexes it
    // by entry without a check.
    marquees.assign(account->displayList.size(), 0);
    setRowsOfList();
}

const PlayerInfo* LobbyHeroSelect::chosen() const { return deck() ? deck()->getLeader() : nullptr; }

void LobbyHeroSelect::doButtonHeroSelect(int entry) {
    selectEntry(entry);
    // Taking effect at once is what lets this mode do without the choose key and without saving in
    // doButtonBack.
    if (deckMode == DECK_MODE_WARIGARI && entryAt(entry)) ModeDeck::setWarigariHero(entryAt(entry));
}

// ---- The leader ----

void LobbyHeroSelect::doButtonEquip() {
    PlayerInfo* const hero = entryAt(selection);
    if (!hero) return;
    // Without a deck the button does no more than let the hero play his effect.
    if (!deck()) return hero->playEffect();
    if (LobbyCampMissionManager::isPlayerInMission(hero)) return PopupManager::tell(TEXT_ON_MISSION);
    // The same button dismisses a hero who already leads. This comes before the storage check, so
    // he can be taken out even when the storage is too small for him.
    if (deck()->isInHeroSlot(hero)) return deck()->removeSlot(hero);
    if (!checkStorage(*hero)) return;

    // A hero who is a plain member would leave his place, so the player is asked first. The leader
    // tutorial goes ahead without the question.
    if (!deck()->isInSlot(hero) || DialogueManager::Instance()->isTutorialRunning(leaderTutorial))
        return doButtonRemoveFromUnitSlotAndEquip();
    PopupManager::ask(TEXT_MEMBER_TO_LEADER,
                      LobbyManager::actionOf(&LobbyHeroSelect::doButtonRemoveFromUnitSlotAndEquip));
}

bool LobbyHeroSelect::checkStorage(const PlayerInfo& hero) {
    if (deckMode == DECK_MODE_WARIGARI || !ownsBuilding(BUILDING_COST)) return true;
    // A storage that just equals the cost is enough: 100 suffices for a hero who costs 100. Below
    // that the popup opens and false stops the caller.
    if (production(BUILDING_STORAGE) >= deployCost(hero)) return true;

    PopupManager::ask(formatText(graphics->getStrData(TEXT_STORAGE_TOO_SMALL), {hero.text, hero.text}),
                      LobbyManager::actionOf(&LobbyHeroSelect::doButtonMoveCommandCenter));
    PopupManager::Instance()->setCaptions("YES", "NO");
    return false;
}

void LobbyHeroSelect::doButtonRemoveFromUnitSlotAndEquip() {
    // This may run later as the popup's answer, so the hero is read from the selection again. The
    // deck is not tested here; doButtonEquip has done so.
    PlayerInfo* const hero = entryAt(selection);
    if (!hero) return;
    // He leaves his old place first, so that he does not stand in the deck both as a member and as
    // its leader.
    deck()->removeSlot(hero);
    deck()->setLeader(hero);
    hero->playEffect();
}

// ---- Drawing ----

void LobbyHeroSelect::drawKeys(Vec2 pos, bool active) {
    if (!deck()) return;

    if (deckMode == DECK_MODE_WARIGARI) {
        drawStartKey(keyPlace(LEFT_KEY, pos), active);
    } else {
        drawKey(
            deck()->isInHeroSlot(shown()) ? FRAME_CHOSEN_KEY : FRAME_CHOOSE_KEY, keyPlace(LEFT_KEY, pos),
            [this](int) { doButtonEquip(); }, active);
    }
    setCaption(TEXT_HERO_MANAGER);
    drawKey(
        FRAME_PLAIN_KEY, keyPlace(RIGHT_KEY, pos), [this](int) { doButtonMoveHeroManager(); }, active,
        account->badges.hero);
}

// The lobby's own key, moved from its place there.
void LobbyHeroSelect::drawStartKey(Vec2 place, bool active) {
    KSAnimationInfo* const art = graphics->findAnimation("raid");
    // The area is measured with the art placed at the origin, so its middle is the key's own
    // offset. An area from 400 with a width of 200 has its middle at 500; to bring that to 300 the
    // art is drawn at -200.
    const Rect key = graphics->placedArea(art, ROW_WARIGARI, FRAME_START, {});
    graphics->drawButton(
        art, ROW_WARIGARI, FRAME_START, FRAME_START_PRESSED,
        place - Vec2{key.x + key.width / 2, key.y + key.height / 2},
        [](int) { LobbyManager::Instance()->screen<LobbyWarigariBattleManager>()->doButtonBattleStart(); },
        active);
}

void LobbyHeroSelect::drawEntryTexts(int entry, const PlayerInfo& hero, Vec2 pos) {
    drawRecordTexts(hero, pos, marquees[entry]);
}

void LobbyHeroSelect::drawRecordTexts(const PlayerInfo& record, Vec2 pos, float& marquee) {
    // A static method has no screen to take its painter and art from, so it fetches both itself.
    KSGraphics& painter = *KSGraphics::Instance();
    KSAnimationInfo* const art = painter.findAnimation("mode");
    painter.setObjStr(art, ROW_ENTRIES, FRAME_HERO_TEXTS, OBJECT_LEVEL, levelText(record));
    painter.setObjStr(art, ROW_ENTRIES, FRAME_HERO_TEXTS, OBJECT_POWER,
                      KSUtil::shortNumber(record.getPower()));
    painter.drawAniOneFrame(art, pos, ROW_ENTRIES, FRAME_HERO_TEXTS, nullptr);

    // Colour and font size are changed for the grade alone; the guard keeps them from the next
    // entry.
    const KSDrawGuard guard(painter);
    const int grade = record.get(PLAYER_GRADE);
    const Vec2 place = painter.getObjPos(art, ROW_ENTRIES, FRAME_HERO_TEXTS, OBJECT_GRADE, &pos);
    painter.setColor(Grades::getGradeColor(grade));
    painter.fntSetSize(gradeFontSize);
    // The marquee is passed by reference because the scroll position has to last from one frame to
    // the next; the caller keeps one for each entry.
    painter.drawMovingString(place.x, place.y, gradeWidth * painter.aniScale, Grades::getGradeTitle(grade),
                             marquee, ALIGN_CENTER);
}

std::string LobbyHeroSelect::title() const {
    switch (deckMode) {
        case DECK_MODE_CAMPAIGN: return graphics->getStrData(TEXT_CAMPAIGN);
        case DECK_MODE_BOSS_DUNGEON: return graphics->getStrData(TEXT_BOSS_DUNGEON);
        case DECK_MODE_CAMP_BATTLE: return graphics->getStrData(TEXT_CAMP_BATTLE);
        case DECK_MODE_WARIGARI: return graphics->getStrData(TEXT_WARIGARI);
        default: return "";
    }
}

// ---- Leaving ----

void LobbyHeroSelect::doButtonBack() {
    // There is nothing to save without a deck, and Warigari's hero was set when he was tapped.
    if (!deck() || deckMode == DECK_MODE_WARIGARI) return doButtonHeaderBack();
    // Leaving is handed over as an action for saveDeck instead of being done here.
    saveDeck(chosen() || mode().isCampOffence(),
             LobbyManager::actionOf(&LobbyHeroSelect::doButtonHeaderBack));
}

void LobbyHeroSelect::move(Destination where) {
    if (where == TO_COMMANDER) return moveCommandCenter();
    moveHeroManager(entryAt(selection));
}

void LobbyHeroSelect::moveCommandCenter() {
    moveTo(LOBBY_COMMANDER);
    auto* const commander = LobbyManager::Instance()->screen<LobbyCommanderManager>();
    commander->doButtonMode(LobbyCommanderManager::MODE_BUILDINGS);
    // Comes last, since the position belongs to the list of buildings that doButtonMode has just
    // opened.
    graphics->setScrollMenuPos(commander->scroll, storageEntry);
}
