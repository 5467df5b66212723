#pragma once

#include <functional>

#include "Classes/Game/Lobby/ArtScreen.h"
#include "engine/drawing/KSGraphics.h"

// A window over the current screen, with tabs and a list that scrolls. All of it is one row of
// "mode", whose frame 0 is the window and has the list's area. It takes touches in sub-state 0 only.
class ListOverlay : public ArtScreen {
public:
    void init() override;
    void paint() override;

    virtual void setScroll(int newTab) = 0;  // fills the list and lays it out
    virtual void doButtonHide();

    int tab = 0;

protected:
    explicit ListOverlay(int artRow) : ArtScreen("mode"), art(artRow) {}

    virtual void drawWindow() = 0;  // over frame 0, at the popup's size
    virtual void drawAbove() = 0;   // what the sub-state shows
    virtual void close();

    bool isActive() const { return subState == 0; }
    void drawKey(int frame, int pressedFrame, std::function<void()> action, bool badge = false);
    void drawCloseKey(int frame, int pressedFrame);  // and the phone's back key

    void layOutList(int rows, int rowFrame);  // as high as that frame's area; it starts at its top
    void resizeList(int rows, int rowFrame);  // likewise, but it stays where it is
    // Those that show, each with its middle.
    void drawRows(const std::function<void(int row, Vec2 pos)>& drawRow);

    const int art;

private:
    KSGraphics::DragArea formerDragArea;  // of the screen beneath
};
