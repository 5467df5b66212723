#include "Classes/Game/Data/EventInfo.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/FileTime.h"
#include "engine/KSGraphics.h"
#include "engine/TextFormat.h"

namespace {

enum Text { TEXT_QUEST_FULFILLED = 227, TEXT_GOLD_EVENT = 666, TEXT_EXP_EVENT = 667 };

// What the event adds, and the hours of the day in which it does.
std::string eventLine(const EventInfo* event, int text) {
    if (!event) return "";

    const int share = event->triggers.empty() ? 0 : event->triggers.front().id;
    std::string line = formatText(KSGraphics::Instance()->getStrData(text), {share});
    for (const EventInfo::Window& window : event->windows) {
        line += app::Format(" (%02d:%02d~%02d:%02d)", window.startHour, window.startMinute, window.endHour,
                            window.endMinute);
    }
    return line;
}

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
    questMessages.push_back(std::move(message));
}

void LobbyManager::setBroadCastMessage(std::unique_ptr<BROADCAST_MSG> message) {
    broadcasts.push_back(std::move(message));
}

void LobbyManager::drawMessage() {}

void LobbyManager::drawQuestMessage() {}

void LobbyManager::drawBroadCasttMessage() {}

void LobbyManager::setEventIncExp(const EventInfo* event) {
    expEvent = event;
    expEventLine.text = eventLine(event, TEXT_EXP_EVENT);
}

void LobbyManager::setEventIncGold(const EventInfo* event) {
    goldEvent = event;
    goldEventLine.text = eventLine(event, TEXT_GOLD_EVENT);
}
