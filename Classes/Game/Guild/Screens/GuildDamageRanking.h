#pragma once

class GuildBossInfo;

// Who has hurt the guild's boss how much: fifteen members down the screen's left edge from
// this y on, the others down the right one. For the boss's screen and for the battle.
// Its rows are as large as the drawing size.
void drawGuildDamageRanking(const GuildBossInfo& boss, float top);
