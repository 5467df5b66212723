#pragma once

#include <initializer_list>
#include <string>

#include "Classes/Game/Heroes/LevelupTab.h"
#include "engine/ui/KSUICanvas.h"

class LobbyHeroManager;
class PlayerInfo;

// What the screens of the heroes and of the army units share: the account's display list as
// a strip or a grid, the record selected in it with its info panel, and a row of tabs that work
// on that record. The list is the base's scroll and is dragged in the second scroll rectangle;
// the first is left to the list of a tab.
class LobbyRoster : public KSUICanvas {
public:
    enum LIST { LIST_NONE = -1, LIST_STRIP = 0, LIST_GRID = 1 };
    static constexpr int noTab = -1;
    static constexpr int ownedTabs = 4;  // those of a record that isn't owned follow them

    void setState(int newState) override;
    void paint() override;

    virtual void headerBackButton();
    void doButtonTap(int key);  // counted from the left, whether the record is owned or not
    void doButtonChangeListType(int type) { setScroll(type); }
    void doButtonShowLevelupInfo();
    void doButtonHideLevelupInfo();
    void scrollTo(float position);  // at once, and no further than the list reaches
    // Sorts the list anew, since the record's place has changed, and shows it on its first tab.
    void showOpenedRecord(PlayerInfo* record);
    // All that points into the account's lists, before these are emptied.
    virtual void forgetRecords();

    // The art is laid out for 1280x720, and paint() draws it at the animation size that fits
    // the screen. Lengths of the layout are multiplied by layoutScale().
    static float fittingSize();
    static float layoutScale();
    // Area 0 of a frame of "mode" as paint() places it, also when asked at another time.
    Rect windowOf(int row, int frame) const;

    PlayerInfo* selectedRecord = nullptr;  // null only from a new login to the next frame
    int tab = noTab;
    int listType = LIST_NONE;
    LevelupTab levelup;

protected:
    LobbyRoster(eDataKind recordKind, int titleText, int levelupInfoState);

    // ---- What differs between the screens ----
    virtual void fillList() = 0;
    virtual int countAvailable() const = 0;  // of the list's records
    virtual void setSelectedInfo() = 0;      // another record is selected, its tab not yet opened
    virtual void enterTab() = 0;
    virtual void drawMain(bool enabled) = 0;  // between the background and the top bar
    virtual void drawState() = 0;             // over all
    virtual void procGuideQuestMove() = 0;

    static LobbyHeroManager& heroScreen();

    // ---- Selection and tabs ----
    void start(PlayerInfo* record);  // on the first tab; without a record the list's first
    void setScroll(int type);        // another type than the present one fills the list anew
    void setScrollForTap(int newTab);
    bool isOwned() const;
    void selectEntry(int entry);
    void showRecord(const PlayerInfo* record);  // nothing for one that isn't listed

    // ---- Drawing ----
    // A key for each badge. A key's frame is followed by that of its selected look.
    void drawTabKeys(int row, int firstFrame, std::initializer_list<bool> badges, bool enabled);
    void drawList(bool enabled);
    void drawInfoBack();
    void drawFigure(Vec2 position, float size);
    void drawInfoFront(bool enabled);  // level, experience, class and the key to all stats
    void drawPortraitBurst(float shift);

private:
    bool keepRecordShown();  // false when there is none
    void restart();
    void refillList(int type);
    int entryOf(const PlayerInfo* record) const;  // -1 when it isn't listed
    void showEntry(int entry);
    void scrollToSelection();
    void drawEntry(PlayerInfo& record, Vec2 position);

    const eDataKind kind;
    const int title;
    const int comparingState;
    std::string listTitle;  // with how many are owned
    int forgottenCode = 0;  // of the record that was selected up to a new login
};
