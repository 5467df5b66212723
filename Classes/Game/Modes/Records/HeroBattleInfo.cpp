/*
 * Holds the figures of a hero battle run: the cards' steps and caps, and the deck's stats before
 * cards. resetInfo takes the cards back to level 0 and reads their values again.
 */
#include "Classes/Game/Modes/Records/HeroBattleInfo.h"

#include "engine/files/KSExcel.h"
#include "engine/text/AppText.h"
#include "engine/text/KSUtil.h"
#include "platform/services/Settings.h"

HeroBattleInfo::HeroBattleInfo()
    : league(KSUtil::StringToInt(platform::Settings::Instance().getString("HEROBATTLELEGUETYPE", "0"))) {}

void HeroBattleInfo::setBuffCard() {
    constexpr int capColumn = 5;

    const KSExcel table("infinity_mode_buff");
    for (int row = 0; row < static_cast<int>(cards.size()); ++row) {
        // Each card has its step in a column of its own, card 0 in column 1 and card 3 in column
        // 4, while the cap is in column 5 for all. 500 in the table is 0.05.
        cards[row].increment = table.getInt(row, row + 1) / 10000.0f;
        cards[row].cap = table.getInt(row, capColumn) / 10000.0f;
    }
}

void HeroBattleInfo::resetInfo() {
    for (BuffCard& card : cards) card.level = 0;
    setBuffCard();
    waveBonus = false;
}

std::string HeroBattleInfo::percentText(float share) { return app::Format("%.2f%%", share * 100); }

void HeroBattleInfo::setDefaultHeroStat() {
    for (size_t i = 0; i < baseStats.size(); ++i) {
        const PlayerInfo* const record = deck.getSlot(static_cast<int>(i) + 1);
        // An empty slot keeps the stats it had.
        if (!record) continue;
        baseStats[i] = {record->get(PLAYER_ATT), record->get(PLAYER_MIN_ATT), record->get(PLAYER_DEF),
                        record->get(PLAYER_CRI), record->get(PLAYER_DODGE)};
    }
}
