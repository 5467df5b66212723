#pragma once

#include <cstdint>
#include <string>

#include "Classes/Game/Battle/StageInfo.h"
#include "Classes/Game/Heroes/ModeDeck.h"
#include "Classes/Game/Lobby/ArtScreen.h"

// What the lobbies of the battle modes have in common: art from their mainAni, mostly the
// set "raid", a deck with the way to its editor, a scrolling list, and the way into the battle.
// After a battle each is a new object, so what must last belongs into the mode's record.
class ModeLobby : public ArtScreen {
protected:
    ModeLobby() : ArtScreen("raid") {}

    // ---- Ways out ----
    // It has a leader, and a member in the slots up to this one. Tells the player when it hasn't.
    static bool checkDeck(const NormalBattleInfo& deck, int lastSlot);
    void editDeck(eDeckMode mode, float dim = 0.9f, float dimSpeed = 4);
    // For init: the way back from the deck may have led through other screens, or home.
    void undim() { setFade(FADE_UNDIM, 0, 4); }
    // To where the player came from, or home while the hero battle's tutorial waits there.
    static void leaveLobby();
    void setOpenField(eBattleType type, int map) const;  // the stage of a mode without bases
    void enterBattle();  // releases all screens and sets: whoever draws returns at once

    // ---- Drawing ----
    static std::string amountText(uint64_t amount);      // by thousands, and in short when it is long
    static std::string fullAmountText(uint64_t amount);  // never in short
    std::string triesText(int left, int most) const;     // of two eAccountStat
    Vec2 leftEdge() const;                               // at the height of the centre

    void drawLock(Vec2 pos, float size);
    // The leader at this object of the frame, the members at the next ones.
    void drawDeck(const NormalBattleInfo& deck, Art art, int object, Vec2 pos, float leaderSize, float size);
    // With the text that the deck editor has for it: an object in a frame of "mode" row 2.
    void drawPower(int power, int editorFrame, int editorObject, Vec2 place);
    void drawHeader(int title);  // a general text

    // ---- The list: its window and the height of its rows are the areas of two frames ----
    void setRows(Art window, Art row, int count, float gap = 0);
    void setRows(SCROLL& list, float windowHeight, float rowHeight, int count, float gap = 0);
};
