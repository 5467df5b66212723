/*
 * Keeps the progress through the normal and elite chapters, which lie in two parallel arrays with
 * the same index. setChapterDataForNet rebuilds one chapter from the cleared count and star bits
 * already held in the manager, then takes the play counts from the packet. setNextStage moves the
 * current chapter on after a stage and saves. eliteMode picks the set for the methods on the
 * current chapter, the stars and the star rewards. Chapters, stages and stars count from 0 here,
 * unlike the stage codes.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/files/KSExcel.h"
#include "net/transport/BInPacket.h"

namespace {

constexpr int starsPerStage = 3;

// Stage codes are 17CCSS for normal and 18CCSS for elite stages, both counted from 1.
enum StageCode { CODE_NORMAL = 17, CODE_ELITE = 18 };

// The shift binds before the &. The bit must be 0 to 63, so one word has room for 21 stages of
// three stars.
bool isBitSet(uint64_t bits, int bit) { return bits >> bit & 1; }

// Overwrites a cleared state as well, so a stage has to be opened before the clears are marked,
// not after.
void openStage(ChapterInfo& chapter, int stage) {
    chapter.getSubChapter(stage)->set(STAGE_STATE, STAGE_OPEN);
}

// A null stage counts as not cleared, so isChapterStageClear checks only the chapter's range
// itself.
bool isStageCleared(ChapterInfo& chapter, int stage) {
    const SubChapterInfo* const info = chapter.getSubChapter(stage);
    return info && info->get(STAGE_STATE) == STAGE_CLEARED;
}

bool isChapterCleared(ChapterInfo& chapter) {
    return isStageCleared(chapter, chapter.get(CHAPTER_STAGES) - 1);
}

// The first stages are cleared with their stars, the one after them is open.
void setClearedStages(ChapterInfo& chapter, int cleared, uint64_t stars) {
    const int stages = chapter.get(CHAPTER_STAGES);
    for (int stage = 0; stage < std::min(cleared, stages); stage++) {
        SubChapterInfo& info = *chapter.getSubChapter(stage);
        info.set(STAGE_STATE, STAGE_CLEARED);
        for (int star = 0; star < starsPerStage; star++)
            info.set(STAGE_STAR + star, isBitSet(stars, stage * starsPerStage + star));
    }
    // With nothing cleared, stage 0 is left as it is: whether it opens depends on the chapter
    // before, which only the caller knows.
    if (cleared > 0 && cleared < stages) openStage(chapter, cleared);
    chapter.setStarCount();
}

void readPlays(BInPacket& packet, ChapterInfo& chapter, int rows) {
    for (int row = 0; row < rows; row++) {
        const int plays = packet.Get<uint8_t>();
        const int resets = packet.Get<uint8_t>();
        // Both bytes are taken before a surplus row is skipped, or the rows and chapters after it
        // would be read from the wrong place.
        if (row >= ChapterInfo::maxStages) continue;
        chapter.getSubChapter(row)->set(STAGE_PLAYS, plays);
        chapter.getSubChapter(row)->set(STAGE_RESETS, resets);
    }
}

}  // namespace

// ---- The current chapter ----

ChapterInfo* UserDataManagerBase::getNowChapter() {
    return &(eliteMode ? eliteChapters : normalChapters)[get(ACCOUNT_CHAPTER)];
}

SubChapterInfo* UserDataManagerBase::getNowSubChapter() {
    ChapterInfo* const chapter = getNowChapter();
    return chapter->getSubChapter(chapter->currentStage);
}

// ---- Progress ----

bool UserDataManagerBase::isChapterStageClear(int code) {
    // 170305 gives kind 17, chapter 2 and stage 4.
    const int kind = code / 10000;
    const int chapter = code / 100 % 100 - 1;
    const int stage = code % 100 - 1;
    if ((kind != CODE_NORMAL && kind != CODE_ELITE) || chapter < 0 || chapter >= chapters) return false;

    // Both sets of a chapter open with the normal one.
    return normalChapters[chapter].get(CHAPTER_OPEN) &&
           isStageCleared((kind == CODE_ELITE ? eliteChapters : normalChapters)[chapter], stage);
}

bool UserDataManagerBase::GetStageClearGrade(int chapter, int stage, int star) const {
    const Stars& words = stars[chapter];
    // Star 1 of stage 4 is bit 4 * 3 + 1 = 13 of the chapter's word.
    return isBitSet(eliteMode ? words.elite : words.normal, stage * starsPerStage + star);
}

bool UserDataManagerBase::IsRecvChapterStarReward(int chapter, int reward) const {
    return isBitSet(eliteMode ? starRewards.elite : starRewards.normal,
                    chapter * ChapterInfo::starRewards + reward);
}

void UserDataManagerBase::setChapterStarReward(int chapter, int reward, bool taken) {
    uint64_t& word = eliteMode ? starRewards.elite : starRewards.normal;
    // One word holds the rewards of all chapters, so the 1 must be 64 bits wide before it is
    // shifted.
    const uint64_t bit = uint64_t{1} << (chapter * ChapterInfo::starRewards + reward);
    word = taken ? word | bit : word & ~bit;
}

// Returns the table's full row count, not the capped one: the packet has a pair of bytes for every
// row.
int UserDataManagerBase::setStageCount(int index, bool elite) {
    const int rows = KSExcel("chapter" + std::to_string(index) + (elite ? "_elite" : "")).rowCount();
    const int stages = std::min(rows, ChapterInfo::maxStages);
    ChapterInfo& chapter = (elite ? eliteChapters : normalChapters)[index];
    chapter.set(CHAPTER_STAGES, stages);
    chapter.set(CHAPTER_MAX_STARS, stages * starsPerStage);
    return rows;
}

// Chapters must be set in rising order, with lastCleared and stars filled before: each looks at
// the chapter before it and may open the one after it.
void UserDataManagerBase::setChapterDataForNet(BInPacket& packet, int index) {
    ChapterInfo& normal = normalChapters[index];
    ChapterInfo& elite = eliteChapters[index];
    const int normalRows = setStageCount(index, false);
    const int eliteRows = setStageCount(index, true);
    const int cleared = lastCleared[index] + 1;

    if (index == 0) normal.set(CHAPTER_OPEN, 1);
    if (index == 0 || isChapterCleared(normalChapters[index - 1])) openStage(normal, 0);
    setClearedStages(normal, cleared, stars[index].normal);
    if (isChapterCleared(normal)) {
        openStage(elite, 0);
        if (index + 1 < chapters) normalChapters[index + 1].set(CHAPTER_OPEN, 1);
        // The count runs on from the normal stages into the elite ones. With 10 normal rows and
        // lastCleared at 11, cleared is 12, so two elite stages are cleared and the third is open.
        setClearedStages(elite, cleared - normalRows, stars[index].elite);
    }

    readPlays(packet, normal, normalRows);
    readPlays(packet, elite, eliteRows);
}

// Only a first clear changes progress; a replay just resets the flags and saves. The last elite
// stage opens nothing further.
void UserDataManagerBase::setNextStage() {
    ChapterInfo& chapter = *getNowChapter();
    SubChapterInfo* const stage = getNowSubChapter();
    LobbyManager::Instance()->newChapter = false;
    firstClear = stage && stage->get(STAGE_STATE) != STAGE_CLEARED;
    if (firstClear) {
        stage->set(STAGE_STATE, STAGE_CLEARED);
        chapter.setStarCount();
        if (chapter.currentStage + 1 < chapter.get(CHAPTER_STAGES)) {
            openStage(chapter, ++chapter.currentStage);
        } else if (!eliteMode) {
            openAfterChapter(get(ACCOUNT_CHAPTER));
        }
    }
    saveForNet();
}

// The chapter's elite set opens even for the last released chapter; only the step to the next
// normal chapter stops there.
void UserDataManagerBase::openAfterChapter(int index) {
    openStage(eliteChapters[index], 0);
    if (index >= lastReleasedChapter) return;

    ChapterInfo& next = normalChapters[index + 1];
    next.set(CHAPTER_OPEN, 1);
    next.currentStage = 0;
    next.newChapterShown = false;
    openStage(next, 0);
    LobbyManager::Instance()->newChapter = true;
}
