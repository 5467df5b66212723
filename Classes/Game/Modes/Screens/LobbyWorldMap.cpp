/*
 * Shows the chapters as a scrolling row of cards and, when one has not been shown as new yet,
 * plays its opening over them. init sets up the list and picks the state; after that paint drives
 * everything, as the draw methods move subState on when an animation ends, a tap comes or the
 * server answers. An opening goes from the card's unveiling to a banner that waits for a tap, then
 * either ends or goes through the request for a hero first. The chapter in ACCOUNT_CHAPTER ties
 * these steps together, and endOpenEvent is where all the ways through an opening meet.
 */
#include "Classes/Game/Modes/Screens/LobbyWorldMap.h"

#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Modes/Screens/Campaign.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

// "worldmap".
enum CardArt {
    ROW_OPEN = 0,
    FRAME_OPEN = 0,
    FRAME_OPEN_PRESSED = 1,
    OBJECT_OPEN_DESCRIPTION = 3,
    OBJECT_OPEN_NAME = 4,
    ROW_LIGHT = 1,

    ROW_LOCKED = 2,
    FRAME_LOCKED = 2,
    OBJECT_LOCKED_DESCRIPTION = 10,
    OBJECT_LOCKED_NAME = 11,

    // Name and description have objects 10 and 11 the other way round than in the locked row, so
    // the two pairs can't be merged.
    ROW_NEW = 3,
    OBJECT_NEW_NAME = 10,
    OBJECT_NEW_DESCRIPTION = 11,

    ROW_PICTURES = 4,
};

// "common_mainmenu".
enum BackgroundArt { ROW_BACKGROUND = 1, FRAME_BACKGROUND = 1 };

// "msg_levelup".
enum BannerArt { ROW_BANNER_TEXT = 20, OBJECT_BANNER_TEXT = 0, ROW_BANNER_ENTERS = 21, ROW_BANNER = 22 };

// The first step of both sequences has to be 0, because setState starts them by setting subState
// to 0.
enum OpeningStep { OPENING_CARD = 0, OPENING_BANNER_ENTERS = 1, OPENING_BANNER = 2 };
enum NewHeroStep { NEW_HERO_ASK = 0, NEW_HERO_WAITING = 1, NEW_HERO_SUMMON = 2 };

// The chapter that brings a hero, and his place in the account's list.
constexpr int heroChapter = 1;
// Counted from 0 like heroChapter: entry 2 needs a list of at least three heroes.
constexpr size_t heroEntry = 2;

constexpr float bannerDim = 0.5f;

// Lengths of the list, x aniScale.
constexpr float cardWidth = 400;
constexpr float cardGap = 70;
constexpr float listMargin = 300;

}  // namespace

LobbyWorldMap::LobbyWorldMap()
    : account(UserDataManager::Instance()), mainMenuAni(graphics->findAnimation("common_mainmenu")) {
    mainAni = graphics->findAnimation("worldmap");
}

void LobbyWorldMap::setState(int newState) {
    state = newState;
    subState = 0;
    resetTicker();
}

void LobbyWorldMap::init() {
    // The normal state and the scroll come first, because startOpenEvent replaces the state and
    // moves the scroll to the new chapter.
    setState(WORLD_MAP_NORMAL);
    setScorll();
    account->eliteMode = false;
    graphics->setScrollMenuPos(scroll, account->get(ACCOUNT_CHAPTER));

    const auto& chapters = account->normalChapters;
    // The first chapter not yet shown wins, one for each init. With chapters 0 and 1 shown and 2
    // not, the iterators are 2 apart and chapter 2 opens.
    const auto unseen = std::ranges::find(chapters, false, &ChapterInfo::newChapterShown);
    if (unseen != chapters.end()) startOpenEvent(static_cast<int>(unseen - chapters.begin()));
}

void LobbyWorldMap::setScorll() {
    const auto length = [this](float units) { return static_cast<int>(units * graphics->aniScale); };
    // Left edge of the first card when its middle is at the screen's centre: with aniScale 1 and a
    // centre at 640, 640 - 200 = 440.
    const int start = static_cast<int>(graphics->screenCentre.x) - length(cardWidth / 2);
    // The list ends with its last card in the middle, as it starts with its first.
    const int window = length(cardWidth) + 2 * length(cardGap);
    graphics->setScroll(scroll, UserDataManager::chapters, start, length(cardWidth), length(cardGap),
                        length(listMargin), window, SCROLL::flingDivisor * graphics->aniScale, false, 1);
    // The window is just one card and its gaps wide, 400 + 2 * 70 = 540 at aniScale 1, so the clip
    // is set to the whole screen for the neighbouring cards.
    scroll.clip = {0, 0, graphics->screenWidth, graphics->screenHeight};
    graphics->setScrollRect(0, 0, graphics->screenWidth, graphics->screenHeight);
}

void LobbyWorldMap::paint() {
    LobbyManager* const lobby = LobbyManager::Instance();
    graphics->resetButton();
    lobby->drawLobbyHeaderButton(state == WORLD_MAP_NORMAL, true);
    graphics->drawAniOneFrameCenter(mainMenuAni, ROW_BACKGROUND, FRAME_BACKGROUND, nullptr);
    drawChapters();
    Campaign::drawHeader();
    if (state != WORLD_MAP_OPENING) lobby->drawEventStageIncExpIncGold();
    // What is drawn after the fade lies above it: the banner and the summoning stay bright while
    // cards and header are dimmed.
    drawFade();

    if (state == WORLD_MAP_OPENING) drawOpenEvent();
    if (state == WORLD_MAP_NEW_HERO) drawOpenHero();
}

// ---- The cards ----

void LobbyWorldMap::drawChapters() {
    const bool unveils = state == WORLD_MAP_OPENING && subState == OPENING_CARD;
    graphics->getScrollPosX(scroll, state == WORLD_MAP_NORMAL);
    for (int chapter = 0; chapter < UserDataManager::chapters; ++chapter) {
        const Vec2 pos{static_cast<float>(graphics->getScrollMenuPos(scroll, chapter)),
                       graphics->screenCentre.y};
        // Asked before CHAPTER_OPEN, because the chapter being unveiled may already count as open
        // and would then get its plain card.
        if (unveils && chapter == account->get(ACCOUNT_CHAPTER)) {
            drawNewCard(chapter, pos);
        } else if (account->normalChapters[chapter].get(CHAPTER_OPEN)) {
            drawOpenCard(chapter, pos);
        } else {
            drawLockedCard(chapter, pos);
        }
    }
}

// Cards of one kind share a row of the animation, so the texts must be set again right before each
// card is drawn, or it would show those of the card before it.
void LobbyWorldMap::setCardTexts(int chapter, int row, int nameObject, int descriptionObject) {
    const ChapterInfo& info = account->normalChapters[chapter];
    graphics->setObjStrAllFrame(mainAni, row, nameObject, info.name);
    graphics->setObjStrAllFrame(mainAni, row, descriptionObject, info.description);
}

void LobbyWorldMap::drawOpenCard(int chapter, Vec2 pos) {
    // The picture's frame number is the chapter itself, so the row needs a frame for each chapter,
    // in their order.
    graphics->drawAniOneFrame(mainAni, pos, ROW_PICTURES, chapter, nullptr);
    setCardTexts(chapter, ROW_OPEN, OBJECT_OPEN_NAME, OBJECT_OPEN_DESCRIPTION);
    graphics->drawAni(mainAni, pos, ROW_LIGHT, &tickers[chapter]);
    drawCardButton(chapter, pos, ROW_OPEN, FRAME_OPEN, FRAME_OPEN_PRESSED);
}

void LobbyWorldMap::drawLockedCard(int chapter, Vec2 pos) {
    setCardTexts(chapter, ROW_LOCKED, OBJECT_LOCKED_NAME, OBJECT_LOCKED_DESCRIPTION);
    // While a chapter opens, the locked cards run their animation and are no buttons. Otherwise
    // they are buttons with the same frame for both looks, so a press shows nothing.
    if (state == WORLD_MAP_OPENING) {
        graphics->drawAni(mainAni, pos, ROW_LOCKED, &tickers[chapter]);
    } else {
        drawCardButton(chapter, pos, ROW_LOCKED, FRAME_LOCKED, FRAME_LOCKED);
    }
}

void LobbyWorldMap::drawCardButton(int chapter, Vec2 pos, int row, int frame, int pressedFrame) {
    // The callback keeps its own copy of chapter, as the loop in drawChapters has moved on by the
    // time of a press.
    graphics->drawButton(
        mainAni, row, frame, pressedFrame, pos, [this, chapter](int) { doButtonSelectChapter(chapter); },
        state == WORLD_MAP_NORMAL, &scroll);
}

void LobbyWorldMap::doButtonSelectChapter(int chapter) {
    // Presses on cards beyond the last released chapter end here.
    if (chapter > account->lastReleasedChapter) return;

    // Saves only when something changes. Since init has turned eliteMode off, choosing the current
    // chapter again still saves if its eliteChoice is on.
    if (chapter != account->get(ACCOUNT_CHAPTER) || account->eliteMode != account->eliteChoice[chapter]) {
        account->set(ACCOUNT_CHAPTER, chapter);
        account->eliteMode = account->eliteChoice[chapter];
        account->saveForNet();
    }
    LobbyManager* const lobby = LobbyManager::Instance();
    lobby->setState(LOBBY_STAGE_SELECT, true);
    // Set after the switch, when currentScreen is the stage selection and no longer this map.
    lobby->currentScreen->returnState = LOBBY_HOME;
}

// ---- A new chapter ----

// It counts as seen from its first frame on.
void LobbyWorldMap::startOpenEvent(int chapter) {
    ChapterInfo& info = account->normalChapters[chapter];
    setState(WORLD_MAP_OPENING);
    openingTicker.reset(1);
    info.newChapterShown = true;
    // drawChapters finds the card to unveil by this value, and the end of the opening decides by
    // it whether a hero or his tutorial is due.
    account->set(ACCOUNT_CHAPTER, chapter);
    graphics->setScrollMenuPos(scroll, chapter);
    account->saveForNet();

    // Kept until endOpenEvent frees it, also while the hero is being asked for. Chapter 1 is
    // announced as "Chapter 2", as players count from 1.
    bannerAni = graphics->loadAniData("msg_levelup", graphics->aniScale, true, false, true);
    graphics->setObjStrAllFrame(bannerAni, ROW_BANNER_TEXT, OBJECT_BANNER_TEXT,
                                "Chapter " + std::to_string(chapter + 1) + "   " + info.name);
}

void LobbyWorldMap::drawNewCard(int chapter, Vec2 pos) {
    graphics->drawAniOneFrame(mainAni, pos, ROW_PICTURES, chapter, nullptr);
    setCardTexts(chapter, ROW_NEW, OBJECT_NEW_NAME, OBJECT_NEW_DESCRIPTION);
    // drawAni is true once the row has run to its end; until then the card is drawn again with
    // each paint.
    if (!drawAni(mainAni, pos, ROW_NEW, &openingTicker)) return;

    // drawOpenEvent comes later in the same paint, so the banner starts without an empty frame.
    // From the next paint on the card is drawn as an ordinary one.
    subState = OPENING_BANNER_ENTERS;
    openingTicker.reset(1);
    setFade(FADE_DIM, bannerDim, 1);
}

void LobbyWorldMap::drawOpenEvent() {
    if (subState == OPENING_BANNER_ENTERS) {
        if (!drawAni(bannerAni, graphics->screenCentre, ROW_BANNER_ENTERS, &openingTicker)) return;
        subState = OPENING_BANNER;
        // The banner now stays until the tap, so the result of drawAni is ignored below. The
        // button exists only in this step, so a tap can't cut the entrance short.
        openingTicker.reset(-1);
    } else if (subState == OPENING_BANNER) {
        drawAni(bannerAni, graphics->screenCentre, ROW_BANNER, &openingTicker);
        graphics->drawEmptyButton(0, 0, graphics->screenWidth, graphics->screenHeight,
                                  [this](int) { doButtonOpenEvent(); });
    }
}

void LobbyWorldMap::doButtonOpenEvent() {
    // The size is checked before the entry is read, as the list may be shorter. A hero already
    // owned is not asked for again.
    const bool bringsHero = account->get(ACCOUNT_CHAPTER) == heroChapter &&
                            account->heroes.size() > heroEntry &&
                            !account->heroes[heroEntry]->get(PLAYER_OWNED);
    setFade(FADE_UNDIM, 0, 1);
    if (bringsHero) {
        setState(WORLD_MAP_NEW_HERO);
    } else {
        endOpenEvent();
    }
}

void LobbyWorldMap::endOpenEvent() {
    LobbyManager* const lobby = LobbyManager::Instance();
    // With the state back to normal, paint no longer calls drawOpenHero, which could otherwise end
    // the opening a second time.
    setState(WORLD_MAP_NORMAL);
    graphics->freeAniData(bannerAni, false);
    bannerAni = nullptr;

    // The third hero's tutorial goes first; a pending one then stays noted in the lobby.
    if (account->get(ACCOUNT_CHAPTER) == heroChapter && !account->getTutorialFinish(TUTORIAL_THIRD_HERO)) {
        DialogueManager::Instance()->init(TUTORIAL_THIRD_HERO, true);
    } else if (lobby->pendingTutorial != TUTORIAL_NONE) {
        lobby->setState(LOBBY_HOME, true);  // it starts the tutorial that is due
        // Cleared after the switch, since the home screen must still find it there.
        lobby->pendingTutorial = TUTORIAL_NONE;
    }
}

// After a refusal the opening ends without him. The offer of a shop, which may come in place of its
// message, calls nobody back.
void LobbyWorldMap::drawOpenHero() {
    if (subState == NEW_HERO_SUMMON && LobbyManager::Instance()->drawSummon()) return endOpenEvent();

    NetworkManager* const network = NetworkManager::Instance();
    // Answered means that no request is under way and no popup is left open, so the player can
    // read a message before the opening ends.
    const bool isAnswered = !network->isWaiting() && !PopupManager::Instance()->isVisible();
    if (subState == NEW_HERO_WAITING && isAnswered) return endOpenEvent();
    if (subState != NEW_HERO_ASK) return;

    // The step moves on before the request is sent, so that the next paint doesn't send another.
    subState = NEW_HERO_WAITING;
    network->SendHeroOpenRequest(account->heroes[heroEntry]->get(PLAYER_ID), false);
    network->setPostAction(LobbyManager::actionOf(&LobbyWorldMap::doNetOpenHeroOk),
                           LobbyManager::actionOf(&LobbyWorldMap::endOpenEvent));
}

void LobbyWorldMap::doNetOpenHeroOk() {
    LobbyManager::Instance()->setSummonCanvas(account->heroes[heroEntry].get());
    // Leaves the waiting step. This has to happen before a paint finds the network idle, or
    // drawOpenHero would end the opening without the summoning.
    subState = NEW_HERO_SUMMON;
}
