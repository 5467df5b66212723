#pragma once

#include <array>
#include <string>

#include "Classes/Game/Data/DataKind.h"
#include "Classes/Game/Heroes/Burst.h"

class LobbyRoster;
class PlayerInfo;

// The tab on which a screen's selected hero or unit is given experience items: one for a tap,
// one after the other while the key is held, or as many as it can take. The server is told
// which were spent, and the client adds their experience itself once it has agreed.
class LevelupTab {
public:
    static constexpr int items = 5;
    static constexpr int firstItem = 69001;
    using ItemCounts = std::array<int, items>;

    LevelupTab(LobbyRoster& owner, eDataKind recordKind);

    static bool hasBadge(const PlayerInfo& record);

    void reset();  // for another tab or record: the gauge skips, and all effects and a hold end
    void drawLevelup(bool enabled);

    void doButtonLevelup(int item, bool hold);
    void doButtonLevelupAuto();

    // ---- The gauge, which the info panel shows too ----
    void expGaugeSkip();    // to what the record has
    void setLevelUpInfo();  // it fills up to that from nothing
    int shownLevel() const { return gauge.level; }
    float shownShare() const { return gauge.span > 0 ? gauge.value / gauge.span : 0; }
    std::string expText(int decimals) const;
    void drawPortraitBurst(Vec2 position);  // for a while after each new level

private:
    static constexpr int noItem = -1;

    struct Gauge {
        int level = 0;
        float value = 0;
        float span = 0;
        float target = 0;
    };
    struct UseEffect {
        int amount = 0;  // 0: none shows
        float seconds = 0;
        KSTicker ticker;
    };

    PlayerInfo& record() const;
    void send(const ItemCounts& counts, bool automatic);
    void doNetLevelupOk(int recordCode, const ItemCounts& counts, bool automatic);

    void drawTexts();
    void drawItem(int item, bool enabled);
    Vec2 itemPosition(int item) const;
    void procHold(int item, const KSBUTTON& button);
    void endHold();
    void drawLevelupGauge();
    void procLevel();
    void initLevelupItemUseEffect() { setLevelupItemUserEffect({}); }
    void setLevelupItemUserEffect(const ItemCounts& counts);
    void drawLevelupItemUseEffect();

    LobbyRoster& screen;
    KSGraphics* graphics;
    const eDataKind kind;

    Gauge gauge;
    Burst gaugeBurst;
    Burst portraitBurst;
    Burst heldItemBurst;  // of units only
    std::array<UseEffect, items> useEffects;

    int pressedItem = noItem;
    int heldItem = noItem;  // pressed for so long that it repeats
    float holdSeconds = 0;
    bool limitTold = false;  // during this hold
};
