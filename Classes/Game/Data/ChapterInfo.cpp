#include "Classes/Game/Data/ChapterInfo.h"

void ChapterInfo::setStarCount() {
    int stars = 0;
    for (const SubChapterInfo& stage : stages) {
        for (int star = 0; star < 3; ++star) stars += stage.get(STAGE_STAR + star) != 0;
    }
    set(CHAPTER_STARS, stars);
}

SubChapterInfo* ChapterInfo::getSubChapter(int stage) {
    return stage >= 0 && stage < maxStages ? &stages[stage] : nullptr;
}
