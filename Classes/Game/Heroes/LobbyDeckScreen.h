#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/Game/Heroes/ModeDeck.h"
#include "Classes/Game/Lobby/ArtScreen.h"
#include "Classes/Game/Lobby/LobbyState.h"

// A screen on which a deck is changed. It lies over the lobby of the deck's battle: panels about
// one record slide in from the left, a list of records from the right. Whoever leaves it waits
// until they have slid out again.
class LobbyDeckScreen : public ArtScreen {
public:
    enum SubState { IDLE = 0, LEAVING = 2 };

    void setState(int) override {}
    void paint() override;

    void doButtonShowSkillInfo(int skill);

    // The opener sets these before it switches here.
    eDeckMode deckMode = DECK_MODE_CAMPAIGN;
    eGuildBossDeck guildBossDeck = GUILD_BOSS_FIRST_DECK;

protected:
    enum Destination { TO_LOBBY, TO_HEROES, TO_UNITS, TO_COMMANDER };
    static constexpr float secondsToLeave = 0.3f;

    explicit LobbyDeckScreen(float slideOutSpeed);

    // ---- What each screen has of its own ----
    virtual void setScorll() = 0;        // fills the list and lays it out
    virtual void setUnitInfoText() = 0;  // of the shown record
    virtual void drawPanels(Vec2 pos, bool active) = 0;
    virtual void drawList(Vec2 pos, bool active) = 0;
    virtual std::string title() const = 0;
    virtual void doButtonBack() = 0;
    virtual void move(Destination where) = 0;  // to another screen than the lobby

    ModeDeck mode() const { return {deckMode, guildBossDeck}; }

    // ---- Coming and going ----
    void open();
    void leave(Destination where, float seconds = secondsToLeave);
    void leaveForLobby(float seconds = secondsToLeave);
    void moveTo(eLobbyState screen);  // whose way back leads here
    void moveHeroManager(PlayerInfo* hero);
    void saveDeck(bool isComplete, std::function<void()> then);  // or tells that it isn't complete

    // ---- The record of the panels ----
    void show(PlayerInfo* record);  // null changes nothing
    PlayerInfo* shown() const;      // null when there is none
    void drawInfoTexts(Art art, int firstObject, Vec2 pos);
    void drawSkills(Art places, Vec2 pos, float size, bool active);
    virtual void drawEmptySkill(Vec2 pos, float size, bool active) = 0;
    int deployCost(const PlayerInfo& record) const;
    bool ownsBuilding(int code) const;
    int production(int building) const;

    // ---- The list: its window is the area of a frame ----
    virtual PlayerInfo* entryAt(int entry) const;  // null outside the list
    int entryOf(const PlayerInfo* record) const;   // -1 when it isn't listed
    void setRows(Art window, int count, float height);
    void scrollTo(float position);

    void addIconButton(Vec2 pos, float size, ButtonAction action, bool active, SCROLL* list = nullptr);

    std::vector<std::string> infoTexts;

private:
    void keepRecordShown();
    void procLeaving();

    const float speedOut;  // parts of the way, a second
    float slide = 1;       // of the panels: 0 in their places, 1 off the screen
    Destination destination = TO_LOBBY;
    int shownCode = 0;  // outlasts the records, which a new login replaces
};
