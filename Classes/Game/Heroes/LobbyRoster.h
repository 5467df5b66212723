#pragma once

#include <functional>
#include <span>

#include "Classes/Game/Heroes/LevelupTab.h"
#include "engine/ui/KSUICanvas.h"

class PlayerInfo;

// What the screens of the heroes and of the army units share: the account's display list as
// a strip or a grid, the record selected in it, and a row of tabs that work on that record.
// The list is the base's scroll and is dragged in the second scroll rectangle; the first is
// left to the list of a tab.
class LobbyRoster : public KSUICanvas {
public:
    enum LIST { LIST_NONE = -1, LIST_STRIP = 0, LIST_GRID = 1 };
    static constexpr int noTab = -1;
    static constexpr int ownedTabs = 4;  // those of a record that isn't owned follow them

    void setState(int newState) override;

    void doButtonTap(int key);  // counted from the left, whether the record is owned or not
    void doButtonChangeListType(int type) { setScroll(type); }
    // Sorts the list anew, since the record's place has changed, and shows it on its first tab.
    void showOpenedRecord(PlayerInfo* record);
    // All that points into the account's lists, before these are emptied.
    virtual void forgetRecords();

    PlayerInfo* selectedRecord = nullptr;  // null only from a new login to the next frame
    int tab = noTab;
    int listType = LIST_NONE;
    LevelupTab levelup;

protected:
    // A tab's key. The frame after this one is its selected look.
    struct TabKey {
        int row;
        int frame;
        bool badge;
    };

    explicit LobbyRoster(const LevelupTab::Rules& rules);

    virtual void fillList() = 0;
    virtual void setSelectedInfo() = 0;  // the lobby shows another record
    virtual void leaveTab() = 0;
    virtual void enterTab() = 0;

    void setScroll(int type);  // another type than the present one fills the list anew
    void setScrollForTap(int newTab);
    void reapplyTab();
    bool isOwned() const;
    void selectEntry(int entry);
    void showRecord(const PlayerInfo* record);  // nothing for one that isn't listed
    // The lobby may have shown or loaded something else since the last frame. False without a record.
    bool keepRecordShown();

    void drawTabKeys(std::span<const TabKey> keys, bool enabled);
    void drawList(bool enabled, bool newMarks);

private:
    void showSelection();
    void drawEntry(int entry, Vec2 position, bool enabled, bool newMark);
};
