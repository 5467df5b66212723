#pragma once

#include "Classes/Game/Heroes/LobbyDeckScreen.h"

// A deck screen that fills a single slot: a large panel about the selected record with two keys
// beneath it, and a row for each candidate.
class LobbySingleSelect : public LobbyDeckScreen {
public:
    void setUnitInfoText() override;

protected:
    struct Look {
        int headFrame;  // above the list
        float rowHeight;
        float iconSize;
        float figureSize;
        float skillSize;
    };
    // "mode".
    enum RowArt { ROW_ENTRIES = 9 };
    enum KeyArt { ROW_KEYS = 11, FRAME_PLAIN_KEY = 0, FRAME_CHOOSE_KEY = 2, FRAME_CHOSEN_KEY = 4 };
    enum KeySide { LEFT_KEY, RIGHT_KEY };

    explicit LobbySingleSelect(const Look& screenLook);

    virtual const PlayerInfo* chosen() const = 0;  // the one in the deck's slot
    virtual void doButtonList(int entry) = 0;
    virtual void drawKeys(Vec2 pos, bool active) = 0;
    virtual void drawEntryTexts(int entry, const PlayerInfo& record, Vec2 pos) = 0;

    void setRowsOfList();
    void selectEntry(int entry);  // and shows it; nothing outside the list
    void scrollToSelection();

    static std::string levelText(const PlayerInfo& record);
    Vec2 keyPlace(KeySide side, Vec2 pos) const;
    // The frame after this one is its pressed look.
    void drawKey(int frame, Vec2 place, ButtonAction action, bool active, bool badge = false);
    void setCaption(int text);  // of the plain key, until the next one

private:
    void drawPanels(Vec2 pos, bool active) override;
    void drawFigure(const PlayerInfo& record, Vec2 pos);
    void drawEmptySkill(Vec2 pos, float size, bool active) override;
    void drawList(Vec2 pos, bool active) override;
    void drawEntry(int entry, Vec2 pos, bool active);

    const Look look;
    KSAnimationInfo* const menuAni;
};
