#pragma once

#include "Classes/Game/Heroes/LobbyDeckScreen.h"

// The deck editor of all battle modes: a record's info, the deck's slots, and the heroes and army
// units that may fill them, by class. Every way out saves the deck first.
class LobbyUnitSelect : public LobbyDeckScreen {
public:
    static constexpr eLobbyState lobbyState = LOBBY_UNIT_SELECT;
    static constexpr int allClasses = 0;

    LobbyUnitSelect();
    void init() override;
    void paint() override;

    // ---- Editing ----
    void doButtonList(int entry);
    void doButtonDeck(int place);  // of the panel, from 0
    void doButtonListTap(int tab);

    // ---- Leaving ----
    enum Manager { HERO_MANAGER = 0, UNIT_MANAGER = 1 };
    void doButtonBack() override;
    void doButtonMoveManagerDeckChange(int manager);

    // ---- Beneath an icon, in the battles' lobbies too: whether the record may still fight ----
    void drawCampBattleInfo(PlayerInfo* record, Vec2 pos);
    void drawInfinityBattleInfo(PlayerInfo* record, Vec2 pos);

    int selectedSlot = 0;  // a place of the panel
    int classTab = allClasses;

private:
    // The slots that a mode offers, and their panel.
    struct Layout {
        int frame;
        int powerObject;
        int firstSlot;  // the deck's slot at place 0
        int places;
        float firstSize;  // of the icon at place 0
        float size;
        bool setsLeaderApart;  // heroes only lead there, and units only follow
    };
    const Layout& layout() const;
    PlayerInfo* recordAt(int place) const;

    // ---- The list and the shown record ----
    void setScorll() override;
    void setSlotUnitInfo();
    void setUnitInfoText() override;
    bool selectEntryOf(const PlayerInfo* record);  // false, and nothing changes, when it isn't listed

    // ---- Drawing ----
    void drawPanels(Vec2 pos, bool active) override;
    void drawInfo(Vec2 pos, bool active);
    void drawEmptySkill(Vec2 pos, float size, bool active) override;
    void drawDeck(Vec2 pos, bool active);
    void drawSlot(int place, Vec2 pos, float size);
    void drawList(Vec2 pos, bool active) override;
    void drawRow(int row, Vec2 middle, bool active);
    void drawEntry(int entry, Vec2 pos, bool active);
    bool drawUseLimit(PlayerInfo* record, Vec2 pos);  // false in a mode without one
    void drawUsesLeft(const PlayerInfo& record, bool mayFight, int uses, Vec2 pos);
    std::string title() const override;

    // ---- The deck's rules ----
    void doEquipInList(int entry);
    int chooseSlot(const PlayerInfo& record);
    void selectEmptyPlace(int from);
    bool isDeckComplete(const NormalBattleInfo& deck) const;
    void updateSlot(void (LobbyUnitSelect::*then)());

    // ---- Leaving, with the deck saved ----
    void doButtonPrev();
    void doButtonMoveHeroManager() { leave(TO_HEROES); }
    void doButtonMoveUnitManager() { leave(TO_UNITS); }
    void move(Destination where) override;
    void moveUnitManager(PlayerInfo* unit);

    int heroEntries = 0;  // the list starts with them, in rows of their own
};
