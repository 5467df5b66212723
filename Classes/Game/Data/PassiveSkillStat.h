#pragma once

class BuffInfo;
class Stat;

// Puts one buff of a passive skill on the stats of a unit or a record: a share of the
// base value, so that of several of one type the last one decides.
void calPassiveSkillStat(const BuffInfo& buff, Stat& stats);
