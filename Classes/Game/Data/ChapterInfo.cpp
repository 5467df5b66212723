/*
 * Counts the stars earned in each stage and stores their sum in the chapter, which must be counted
 * again when a stage changes.
 */
#include "Classes/Game/Data/ChapterInfo.h"

int SubChapterInfo::starCount() const {
    int earned = 0;
    for (int star = 0; star < stars; ++star) earned += get(STAGE_STAR + star) != 0;
    return earned;
}

void ChapterInfo::setStarCount() {
    int stars = 0;
    for (const SubChapterInfo& stage : stages) stars += stage.starCount();
    set(CHAPTER_STARS, stars);
}

SubChapterInfo* ChapterInfo::getSubChapter(int stage) {
    return stage >= 0 && stage < maxStages ? &stages[stage] : nullptr;
}
