#pragma once

#include <string>
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Lobby/ArtScreen.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/ui/PopupManager.h"

// A screen behind the guild's main one, on which members work together: for its missions, or
// against its boss. Each has a row of "guild". Notices replace and delete the guild's records at
// any time, so nothing here keeps one beyond a frame.
class GuildTaskScreen : public ArtScreen {
public:
    enum SubState { IDLE = 0, REWARDS = 1 };

    void paint() override;
    virtual void drawMain(bool active) = 0;
    void doButtonBack();

protected:
    explicit GuildTaskScreen(int artRow);

    // Tells the player why the screen has nothing more to offer, and leads back. For each active
    // frame: it waits until nothing lies over the screen.
    void sendAway(int text, int toldState);

    bool startButtons(bool active);  // with those of the top bar; false when none may be pressed
    void drawHeader(int title);      // a general text; the fade and the rewards lie over it

    // ---- Frames of the screen's row ----
    void write(int frame, int object, const std::string& text) {
        ArtScreen::write({row, frame}, object, text);
    }
    void draw(int frame, Vec2 pos) { ArtScreen::draw({row, frame}, pos); }
    void drawObject(int frame, int object, Vec2 pos);
    void drawGrey(int frame, Vec2 pos) { ArtScreen::drawGrey({row, frame}, pos); }
    void drawKey(int frame, Vec2 pos, bool active, ButtonAction action, SCROLL* list = nullptr) {
        ArtScreen::drawKey({row, frame}, pos, active, std::move(action), list);
    }
    Vec2 placeOf(int frame, int object, Vec2 pos) const {
        return ArtScreen::placeOf({row, frame}, object, pos);
    }
    Rect areaOf(int frame, Vec2 pos = {}) const { return ArtScreen::areaOf({row, frame}, pos); }

    // ---- The boss ----
    std::string bossTitle() const;
    static std::string leftToday(int used, int most);

    LobbyManager* const lobby;
    GuildInfo& guild;
    const int row;
};
