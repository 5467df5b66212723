/*
 * Records finished tutorials as bits of one number and decides which tutorial is due next.
 * checkTutorial drives the rest: it ticks off what the player has already done, looks for the
 * first tutorial due, then opens its dialogue or leaves its number with the lobby. The ticking off
 * has to come first, because the search reads the same bits. Progress is judged by the first
 * normal chapter, the contents opened and the player's own units and buildings.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"

namespace {

constexpr int practiceStages = 5;

// 14 to 17 and 24 to 29 never run: they count as done.
constexpr uint32_t unusedTutorials = 0b1111 << 14 | 0b111111 << 24;

// In the order in which they are due, with what must have happened before.
struct Condition {
    eTutorial tutorial;
    int clearedStage = 0;  // of the first chapter, from 1
    int openContent = 0;
};
// A zero in either field means that there is no such condition, so the first two entries are due
// until they are done. Moving a row changes which tutorial wins when several are due.
constexpr Condition conditions[] = {
    {TUTORIAL_EVENTS},
    {TUTORIAL_BASE},
    {TUTORIAL_SKILL, 1},
    {TUTORIAL_GEAR, 2},
    {TUTORIAL_ENCHANT, 3},
    {TUTORIAL_HEADQUARTERS, 4},
    {TUTORIAL_GEAR_GRADE, 5},
    {TUTORIAL_EVOLUTION, 5},
    {TUTORIAL_HERO_BATTLE, 0, CONTENT_HERO_BATTLE},
    {TUTORIAL_INFINITY, 0, CONTENT_INFINITY},
    {TUTORIAL_BOSS_DUNGEON, 0, CONTENT_BOSS_DUNGEON},
    {TUTORIAL_WORLD_BOSS, 0, CONTENT_WORLD_BOSS},
};

// Looks at the first record alone. An empty list gives 0, which counts neither as trained (above
// 1) nor as ready for the lesson (exactly 1).
int levelOfFirstSkill(const std::vector<std::unique_ptr<PlayerInfo>>& records) {
    return records.empty() ? 0 : records[0]->skills[0].get(SKILL_LEVEL);
}

bool isWorkingProducer(const std::unique_ptr<PlayerInfo>& record) {
    return isProducer(record->get(PLAYER_ID)) &&
           (record->workState != WORK_IDLE || record->get(PLAYER_LEVEL) > 1);
}

}  // namespace

void UserDataManagerBase::setTutorialFinish(int tutorial, bool done) {
    const uint32_t bit = uint32_t{1} << tutorial % 32;
    tutorials = done ? tutorials | bit : tutorials & ~bit;
}

bool UserDataManagerBase::getTutorialFinish(int tutorial) const {
    // The unused bits are merged in on reading and are not stored. Tutorial 15, for example, reads
    // as done even while its own bit is 0.
    return (tutorials | unusedTutorials) >> tutorial % 32 & 1;
}

// With start the due tutorial begins at once; without it, its number is just left for the lobby,
// and elite mode suppresses the check altogether.
void UserDataManagerBase::checkTutorial(bool start) {
    DialogueManager* const dialogue = DialogueManager::Instance();
    if (KSGraphics::Instance()->tutorialMode || dialogue->isDialogueRunning() || (!start && eliteMode))
        return;

    finishDoneTutorials();
    const int due = findDueTutorial();
    if (due == TUTORIAL_NONE) return;
    if (!start) {
        LobbyManager::Instance()->pendingTutorial = due;
        return;
    }
    if (due == TUTORIAL_BASE) {
        stageDeck.removeSlot(stageDeck.getSlot(1));
        eliteChoice[0] = false;
    }
    dialogue->init(due, true);
}

// The player may have done by himself what a tutorial would show.
void UserDataManagerBase::finishDoneTutorials() {
    const PlayerInfo* const enchanted = findUnit(Taught::enchantedUnit);
    const PlayerInfo* const evolved = findUnit(Taught::evolvedUnit);
    // The stage asked for here is the one in the conditions table; the two have to be changed
    // together, or a tutorial could be ticked off before it is due.
    if (isFirstChapterStageClear(3) && enchanted && enchanted->get(PLAYER_ENCHANT) > 0)
        setTutorialFinish(TUTORIAL_ENCHANT, true);
    if (isFirstChapterStageClear(5) && evolved && evolved->get(PLAYER_EVOLUTION) != 1)
        setTutorialFinish(TUTORIAL_EVOLUTION, true);
    if (std::ranges::any_of(goldStorages, isWorkingProducer)) setTutorialFinish(TUTORIAL_BASE, true);
    if (levelOfFirstSkill(heroes) > 1 || levelOfFirstSkill(units) > 1)
        setTutorialFinish(TUTORIAL_SKILL, true);
    const PlayerInfo* const headquarters = findPlayer(OBJECT_OWN_BASE);
    if (headquarters && (headquarters->isMaxLevel() || headquarters->upgrading))  // no key starts an upgrade
        setTutorialFinish(TUTORIAL_HEADQUARTERS, true);
}

int UserDataManagerBase::findDueTutorial() {
    // The first unfinished entry whose conditions hold decides the result. With stage 3 cleared,
    // an unfinished TUTORIAL_SKILL is returned before TUTORIAL_ENCHANT is looked at.
    for (const Condition& condition : conditions) {
        const bool isDue =
            !getTutorialFinish(condition.tutorial) &&
            (condition.clearedStage == 0 || isFirstChapterStageClear(condition.clearedStage)) &&
            (condition.openContent == 0 || getBattleContentsOpen(condition.openContent));
        // One that can't start yet holds up those behind it.
        if (isDue) return canStartTutorial(condition.tutorial) ? condition.tutorial : TUTORIAL_NONE;
    }

    // Reached when nothing in the table is due. The first open stage among the first five becomes
    // the chapter's current stage, a side effect that happens even if the caller merely notes the
    // tutorial for later.
    if (getTutorialFinish(TUTORIAL_NEXT_STAGE)) return TUTORIAL_NONE;
    ChapterInfo& chapter = normalChapters[0];
    for (int stage = 0; stage < practiceStages; stage++) {
        if (chapter.getSubChapter(stage)->get(STAGE_STATE) != STAGE_OPEN) continue;
        chapter.currentStage = stage;
        return TUTORIAL_NEXT_STAGE;
    }
    return TUTORIAL_NONE;
}

bool UserDataManagerBase::canStartTutorial(eTutorial tutorial) {
    const PlayerInfo* const enchanted = findUnit(Taught::enchantedUnit);
    const PlayerInfo* const evolved = findUnit(Taught::evolvedUnit);
    switch (tutorial) {
        // Both first skills must still be at level 1. If either is higher, finishDoneTutorials has
        // already ticked this one off; if either list is empty, the tutorial waits.
        case TUTORIAL_SKILL: return levelOfFirstSkill(heroes) == 1 && levelOfFirstSkill(units) == 1;
        case TUTORIAL_ENCHANT: return enchanted && enchanted->get(PLAYER_ENCHANT) == 0;
        case TUTORIAL_EVOLUTION:
            // Evolving costs gold, so the lesson waits until the account can pay for it.
            return evolved && evolved->get(PLAYER_EVOLUTION) == 1 &&
                   get(ACCOUNT_GOLD) >= evolved->getEvolutionCost();
        default: return true;
    }
}

// Takes the stage number from 1, while subchapters are counted from 0: stage 3 is subchapter 2.
bool UserDataManagerBase::isFirstChapterStageClear(int number) {
    return normalChapters[0].getSubChapter(number - 1)->get(STAGE_STATE) == STAGE_CLEARED;
}
