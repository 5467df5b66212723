#pragma once

#include <string>
#include <string_view>

#include "engine/ui/KSBUTTON.h"
#include "engine/ui/KSUICanvas.h"

class UserDataManager;

// What most screens of the lobby draw with: frames of one set, their mainAni. A new screen needs a
// state in LobbyState.h, too, its own lobbyState, and a place among LobbyManagerLoading's screens.
class ArtScreen : public KSUICanvas {
public:
    struct Art {
        int row;
        int frame;
    };

protected:
    explicit ArtScreen(std::string_view set);

    float scaled(float length) const;
    Vec2 scaled(Vec2 way) const;

    void write(Art art, int object, const std::string& text);  // for its next draw
    void draw(Art art, Vec2 pos, KSTicker* ticker = nullptr);
    void drawGrey(Art art, Vec2 pos);
    void drawKey(Art art, Vec2 pos, bool active, ButtonAction action, SCROLL* list = nullptr);
    void drawShadow();  // along the screen's edges
    Vec2 placeOf(Art art, int object, Vec2 pos) const;
    Rect areaOf(Art art, Vec2 pos = {}) const;

    UserDataManager* const account;
    KSAnimationInfo* const modeAni;
};
