/*
 * Empties a shown reward and, once its code is set, looks up its name.
 */
#include "Classes/Game/Data/SubChapterReward.h"

#include "Classes/Game/Data/DesignTables.h"

void SubChapterReward::reset() {
    code = -1;
    amount = 0;
    bonus = false;
    ticker.reset(-1);
}

void SubChapterReward::calBaseStat() { name = DesignTables::getName(code); }
