/*
 * Shows the short texts that pass over the lobby: brief messages, fulfilled quests, broadcasts and
 * the lines of running events. The first three have queues: a setter puts an entry at the end, and
 * a draw method, called once a frame, shows it and removes it when it is over. An entry carries
 * its own phase, timer and ticker, so it is a small state machine that goes on where the last
 * frame left it. The event lines are not queued; two fixed ones share one timer.
 */
#include <algorithm>

#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/FileTime.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/AppText.h"
#include "engine/text/TextFormat.h"
#include "engine/ui/PopupManager.h"

namespace {

enum Text {
    TEXT_QUEST_FULFILLED = 227,
    TEXT_DAILY_QUEST = 367,
    TEXT_MAIN_QUEST = 368,
    TEXT_GOLD_EVENT = 666,
    TEXT_EXP_EVENT = 667,
};

// In "popup".
enum MessageArt { ROW_MESSAGE = 2, OBJECT_MESSAGE = 1 };
// In "common_mainmenu".
enum QuestArt { ROW_QUEST_OPENING = 24, ROW_QUEST = 25, OBJECT_QUEST = 4, OBJECT_QUEST_TITLE = 10 };
// In "worldmap", a frame for each of the two events.
constexpr int rowEventLine = 36;

enum MessagePhase { MESSAGE_FADE_IN, MESSAGE_HOLD, MESSAGE_FADE_OUT };
enum QuestPhase { QUEST_OPENING, QUEST_HOLD, QUEST_FADE_OUT };
enum BroadcastPhase { BROADCAST_START, BROADCAST_SCROLL, BROADCAST_FADE_OUT, BROADCAST_WAIT };
enum NoticePhase { NOTICE_DUE, NOTICE_OPENING, NOTICE_SCROLL, NOTICE_CLOSING, NOTICE_WAIT };

enum EventLine { EVENT_LINE_GOLD = 0, EVENT_LINE_EXP = 1 };
constexpr float eventLineSeconds = 6;

// For a text that passes by in a single line.
void setPassingText(KSGraphics* graphics, float fontSize) {
    graphics->setColor(0xffffff);
    graphics->fntSetSize(fontSize);
    graphics->fntSetLineWidth(2 * graphics->screenWidth);
}

// Returns how opaque the message is, less than nothing once it is over.
float procMessage(GAME_MSG& message, float seconds) {
    // A new message is expected at phase 0 with a timer of 0. The timer climbs to 1 in a third of
    // a second, holds for half a second and falls again in a third. Each change of phase sets it
    // to 1, which is where both the hold and the fade begin.
    switch (message.phase) {
        case MESSAGE_FADE_IN:
            message.timer += 3 * seconds;
            if (message.timer <= 1) return message.timer;
            break;
        case MESSAGE_HOLD:
            message.timer -= 2 * seconds;
            if (message.timer >= 0) return 1;
            break;
        default: return message.timer -= 3 * seconds;
    }
    ++message.phase;
    message.timer = 1;
    return 1;
}

// ---- Broadcasts ----

// Whether the line comes once more after a while.
bool repeats(BROADCAST_MSG& line, int waiting) {
    // Call it when a showing has ended, since it uses one up. With repeatsLeft at 2 the line is
    // shown three times: the ends of the first and second take the count to 1 and 0, the end of
    // the third finds 0 and returns false.
    if (!line.repeat || line.repeatsLeft == 0) return false;
    --line.repeatsLeft;
    line.phase = waiting;
    line.timer = static_cast<float>(line.interval);
    return true;
}

void play(BROADCAST_MSG& line, NoticePhase phase) {
    line.phase = phase;
    line.ticker.reset(1);
}

// A broadcast of the system fades away when its text has passed. Returns whether it is over.
bool drawSystemLine(KSGraphics* graphics, BROADCAST_MSG& line) {
    // The start only prepares and draws nothing; the text shows from the next frame. The wait
    // leads back to it, so a repeated line begins afresh.
    switch (line.phase) {
        case BROADCAST_START:
            line.phase = BROADCAST_SCROLL;
            line.timer = 3;
            line.scroll = 0;
            line.ticker.reset(-1);
            return false;
        case BROADCAST_WAIT:
            line.timer -= graphics->frameTime;
            if (line.timer < 0) line.phase = BROADCAST_START;
            return false;
        case BROADCAST_FADE_OUT:
            line.timer -= graphics->frameTime;
            graphics->setAlphaF(line.timer);
            break;
    }

    const float scale = graphics->aniScale;
    const Vec2 anchor{graphics->screenCentre.x, 60 * scale};
    graphics->drawAni(GameManager::Instance()->mainAni, anchor, COMMON_ROW_BROADCAST, &line.ticker);
    const bool hasPassed = graphics->drawMovingString(anchor.x - 200 * scale, anchor.y + 40 * scale,
                                                      400 * scale, line.text, line.scroll, ALIGN_VCENTER);
    // The text stays for 3 seconds at least, and longer if it has not passed by then. While
    // fading, the same timer is the alpha, so the line ends when it goes below 0.
    line.timer -= graphics->rawFrameTime;
    if (line.timer >= 0) return false;
    if (line.phase == BROADCAST_FADE_OUT) return !repeats(line, BROADCAST_WAIT);

    if (hasPassed) {
        line.phase = BROADCAST_FADE_OUT;
        line.timer = 1;
    }
    return false;
}

// A notice waits for its time, and opens and closes a box. Returns whether it is over.
bool drawNotice(KSGraphics* graphics, BROADCAST_MSG& line) {
    KSAnimationInfo* const art = GameManager::Instance()->mainAni;
    const float scale = graphics->aniScale;
    const Vec2 anchor{110 * scale, 60 * scale};
    switch (line.phase) {
        case NOTICE_DUE:
            // A notice that isn't due yet stays at the head of the queue and holds up the
            // broadcasts behind it.
            if (app::CompareFileTime(app::FTGetNow(), line.start) > 0) play(line, NOTICE_OPENING);
            return false;
        case NOTICE_OPENING:
            if (!graphics->drawAni(art, anchor, COMMON_ROW_NOTICE, &line.ticker)) return false;
            line.phase = NOTICE_SCROLL;
            line.timer = 5;
            line.scroll = 0;
            return false;
        case NOTICE_SCROLL: {
            graphics->drawAni(art, anchor, COMMON_ROW_NOTICE, &line.ticker);
            const bool hasPassed =
                graphics->drawMovingString(anchor.x + 40 * scale, anchor.y + 40 * scale, 410 * scale,
                                           line.text, line.scroll, ALIGN_VCENTER);
            line.timer -= graphics->rawFrameTime;
            if (line.timer < 0 && hasPassed) play(line, NOTICE_CLOSING);
            return false;
        }
        case NOTICE_CLOSING:
            // The order matters: repeats counts down, so it may run only when the closing
            // animation has ended, not on each of its frames.
            return graphics->drawAni(art, anchor, COMMON_ROW_NOTICE_CLOSING, &line.ticker) &&
                   !repeats(line, NOTICE_WAIT);
        default:
            // The wait for a repeat goes straight to the opening; the start time is not checked
            // again.
            line.timer -= graphics->rawFrameTime;
            if (line.timer < 0) play(line, NOTICE_OPENING);
            return false;
    }
}

// ---- Events ----

// What the event adds, and the hours of the day in which it does.
std::string eventLine(const EventInfo* event, int text) {
    if (!event) return "";

    const int share = event->triggers.empty() ? 0 : event->triggers.front().id;
    std::string line = formatText(KSGraphics::Instance()->getStrData(text), {share});
    for (const EventInfo::Window& window : event->windows) {
        // A window from 9:00 to 18:30 is added as " (09:00~18:30)".
        line += app::Format(" (%02d:%02d~%02d:%02d)", window.startHour, window.startMinute, window.endHour,
                            window.endMinute);
    }
    return line;
}

bool isRunning(const EventInfo* event) { return event && event->active == 2; }

}  // namespace

void LobbyManager::setMessage(std::string text, int type) {
    auto message = std::make_unique<GAME_MSG>();
    message->text = std::move(text);
    message->type = type;
    messages.push_back(std::move(message));
}

void LobbyManager::setQuestMessage(const std::string& title, eQuestMessage kind) {
    auto message = std::make_unique<GAME_MSG>();
    message->text = title + " " + graphics->getStrData(TEXT_QUEST_FULFILLED);
    message->type = kind;
    // Set for the opening animation, which has to end once for drawQuestMessage to go on to the
    // hold.
    message->ticker.reset(1);
    message->ticker.setSpeed(2);
    questMessages.push_back(std::move(message));
}

void LobbyManager::setBroadCastMessage(std::unique_ptr<BROADCAST_MSG> message) {
    broadcasts.push_back(std::move(message));
}

void LobbyManager::drawMessage() {
    const KSDrawGuard guard(*graphics);
    KSAnimationInfo* const art = PopupManager::Instance()->mainAni;
    // Fading messages are drawn together with the first one that isn't fading; those behind it
    // have not begun.
    for (auto next = messages.begin(); next != messages.end();) {
        GAME_MSG& message = **next;
        // The one after it comes while this one goes.
        const bool isLast = message.phase != MESSAGE_FADE_OUT;
        // isLast was taken before this call, which may move the message into its fade; its
        // successor then starts with the next frame. After the erase below the reference is dead,
        // so nothing later may use message.
        const float alpha = procMessage(message, graphics->frameTime);
        graphics->setAlphaF(alpha);
        graphics->setObjStr(art, ROW_MESSAGE, 0, OBJECT_MESSAGE, message.text);
        graphics->drawAniOneFrame(art, graphics->screenCentre - Vec2{0, message.rise}, ROW_MESSAGE, 0,
                                  &message.ticker);
        message.rise += 0.5f * graphics->aniScale;
        next = alpha < 0 ? messages.erase(next) : next + 1;
        if (isLast) return;
    }
}

void LobbyManager::drawQuestMessage() {
    // In a battle it waits for its art.
    if (questMessages.empty() || !mainMenuAni) return;

    const KSDrawGuard guard(*graphics);
    // One quest at a time. It opens for as long as its animation runs, holds for 1.5 seconds (3 at
    // a rate of 2) and fades in a quarter of a second (1 at a rate of 4).
    GAME_MSG& quest = *questMessages.front();
    if (quest.phase == QUEST_HOLD) quest.timer -= 2 * graphics->rawFrameTime;
    if (quest.phase == QUEST_FADE_OUT) {
        quest.timer -= 4 * graphics->rawFrameTime;
        graphics->setAlphaF(quest.timer);
    }

    const int row = quest.phase == QUEST_OPENING ? ROW_QUEST_OPENING : ROW_QUEST;
    const Text title = quest.type == MESSAGE_DAILY_QUEST ? TEXT_DAILY_QUEST : TEXT_MAIN_QUEST;
    graphics->setObjStrAllFrame(mainMenuAni, row, OBJECT_QUEST_TITLE, graphics->getStrData(title));
    graphics->setObjStrAllFrame(mainMenuAni, row, OBJECT_QUEST, quest.text);
    graphics->setAniSize(0.9f);
    const Vec2 position = graphics->screenCentre - Vec2{0, 170 * graphics->aniScale};
    const bool hasPlayed = graphics->drawAni(mainMenuAni, position, row, &quest.ticker);

    if (quest.phase == QUEST_OPENING) {
        if (!hasPlayed) return;
        quest.phase = QUEST_HOLD;
        quest.timer = 3;
        quest.ticker.reset(-1);
    } else if (quest.timer < 0) {
        if (quest.phase == QUEST_FADE_OUT) {
            // quest refers to the erased entry, so the method has to leave at once.
            questMessages.erase(questMessages.begin());
            return;
        }
        quest.phase = QUEST_FADE_OUT;
        quest.timer = 1;
    }
}

void LobbyManager::drawBroadCasttMessage() {
    if (broadcasts.empty()) return;

    const KSDrawGuard guard(*graphics);
    graphics->setAniSize(1);
    setPassingText(graphics, 0.5f);
    // A repeating broadcast keeps its place at the front while it waits, so the next one comes
    // after its last showing.
    BROADCAST_MSG& line = *broadcasts.front();
    const bool isOver =
        line.type == BROADCAST_NOTICE ? drawNotice(graphics, line) : drawSystemLine(graphics, line);
    if (isOver) broadcasts.erase(broadcasts.begin());
}

// The text is put together once, here, while the event itself is looked at each time the line is
// drawn. The pointer is not owned: the event must outlive it, or be replaced by null.
void LobbyManager::setEventIncExp(const EventInfo* event) {
    expEvent = event;
    expEventLine.text = eventLine(event, TEXT_EXP_EVENT);
}

void LobbyManager::setEventIncGold(const EventInfo* event) {
    goldEvent = event;
    goldEventLine.text = eventLine(event, TEXT_GOLD_EVENT);
}

// The two take turns, beginning with the gold.
void LobbyManager::drawEventStageIncExpIncGold() {
    eventLineTimer += graphics->frameTime;
    if (!isRunning(expEvent)) eventLinePhase = EVENT_LINE_GOLD;  // it may have ended in its turn
    const bool isGold = eventLinePhase == EVENT_LINE_GOLD;
    if (!isRunning(isGold ? goldEvent : expEvent)) return;

    const KSDrawGuard guard(*graphics);
    setPassingText(graphics, 0.35f);
    // Fades in during the first second and out during the last: 0.5 at half a second, 0.25 at
    // 5.75. In between the value lies above 1.
    graphics->setAlphaF(std::min(eventLineTimer, eventLineSeconds - eventLineTimer));
    graphics->setAniSize(0.7f);
    const float scale = graphics->aniScale;
    const bool onMap = screenState() == LOBBY_WORLD_MAP;
    const Vec2 anchor{graphics->screenWidth - (onMap ? 10 : 340) * scale, (onMap ? 100 : 105) * scale};
    BROADCAST_MSG& line = isGold ? goldEventLine : expEventLine;
    // The phase doubles as the frame number, so the values of EventLine must match the frames of
    // this row.
    graphics->drawAniOneFrame(graphics->findAnimation("worldmap"), anchor, rowEventLine, eventLinePhase,
                              nullptr);
    graphics->drawMovingString(anchor.x - 220 * scale, anchor.y, 215 * scale, line.text, line.scroll,
                               ALIGN_VCENTER);

    if (eventLineTimer <= eventLineSeconds) return;
    eventLineTimer = 0;
    // If the experience event isn't running, the next frame turns this back to gold.
    eventLinePhase = isGold ? EVENT_LINE_EXP : EVENT_LINE_GOLD;
}
