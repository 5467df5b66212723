/*
 * Works out what the lobby marks with a badge and which rewards can be claimed. checkUpgrade
 * clears the badges, and its steps then raise them again from the records, quests, missions and
 * events. The steps also write to what they look at: a mission that has run out becomes done, and
 * events and goals note whether they can be claimed. The badge for new units stands apart, as
 * checkNewObject refreshes it.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManagerBase.h"

void UserDataManagerBase::checkUpgrade() {
    // This goes before the checks, so that they judge the account as the new day leaves it.
    startNewDay();
    canBattleContents(CONTENT_CAMP_BATTLE);  // brings its tickets

    // No step below works this flag out, so it is carried over the reset; otherwise a new unit
    // would lose its badge here.
    const bool newUnit = badges.newUnit;
    badges = {};
    badges.newUnit = newUnit;
    checkRecords();
    checkBases();
    badges.mail = std::ranges::any_of(mails, [](const auto& mail) { return !mail->received; });
    badges.item = std::ranges::any_of(items, &EtcItemInfo::isUsable);
    checkDailyQuests();
    checkMainQuests();
    checkCampMissions();
    checkRewardEvents();
    checkHyperQuests();
}

void UserDataManagerBase::checkNewObject() {
    badges.newUnit = std::ranges::any_of(units, [](const auto& unit) {
        return unit->get(PLAYER_KIND) == KIND_UNIT && unit->get(PLAYER_OWNED) != 0 && unit->isNew;
    });
}

// Gear first: heroes show what theirs can do.
void UserDataManagerBase::checkRecords() {
    for (const auto& item : gear) item->checkCanUpgrade();
    // The check stands to the right of |=, so it runs for every hero even when the badge is
    // already up. A search that stops at the first hit would leave the later records unchecked.
    for (const auto& hero : heroes) badges.hero |= hero->checkCanUpgrade();
    for (const auto& unit : units) {
        // Base units are in this list too: they are checked like the others but don't raise the
        // badge of the army units.
        const bool canUpgrade = unit->checkCanUpgrade();
        if (unit->get(PLAYER_KIND) == KIND_UNIT) badges.unit |= canUpgrade;
    }
    badges.upgrade = badges.hero || badges.unit;
}

void UserDataManagerBase::checkBases() {
    const auto isFinished = [this](const auto& record) {
        // Exactly 0 seconds left still counts as running; only a remainder below 0 is finished.
        return record->upgrading && getRemainUpgradeTime(record.get()) < 0;
    };
    for (const auto& building : bases) building->checkCanUpgrade();
    for (const auto& storage : goldStorages) storage->checkCanUpgrade();
    badges.buildingFinished = std::ranges::any_of(bases, isFinished);
    badges.baseUnitFinished = std::ranges::any_of(units, [&](const auto& unit) {
        return unit->get(PLAYER_KIND) == KIND_BASE_UNIT && isFinished(unit);
    });
    badges.finished = badges.buildingFinished || badges.baseUnitFinished;
}

void UserDataManagerBase::checkDailyQuests() {
    for (size_t i = 0; i < dailyQuests.size(); i++) {
        // Also beyond the target, where the reward can still be taken.
        const bool isReached = dailyQuests[i].progress >= dailyQuests[i].target;
        if (isReached && !isDailyRewardTaken(i)) badges.dailyQuest = true;
    }
}

void UserDataManagerBase::checkMainQuests() {
    bool announced = false;
    for (MainQuestInfo& quest : mainQuests) {
        if (!checkClearMainQuest(quest)) continue;
        badges.mainQuest = true;
        // A quest that was announced earlier still raises the badge, but it is neither announced
        // nor reported a second time.
        if (quest.announced) continue;

        announceMainQuest(quest);
        requestAchievements(quest.number, quest.step + 1);
        announced = true;
    }
    // One save covers all the quests announced in this pass, and without any there is none.
    if (announced) saveForNet();
}

void UserDataManagerBase::checkCampMissions() {
    for (CampMissionInfo& mission : campMissions) {
        if (mission.id == 0) continue;
        // This comes before the badge tests, so a mission that runs out now is shown as done in
        // the same pass.
        if (mission.state == CAMP_MISSION_RUNNING && mission.getRemaineTime() < 1)
            mission.state = CAMP_MISSION_DONE;

        if (mission.state == CAMP_MISSION_DONE) badges.campMissionDone = true;
        if (mission.state == CAMP_MISSION_IDLE && get(ACCOUNT_LEVEL) >= mission.requiredLevel)
            badges.campMissionReady |= mission.checkCanStart();
    }
}

// ---- Events ----

void UserDataManagerBase::checkRewardEvents() {
    for (const auto& event : events) {
        auto* const rewards = dynamic_cast<RewardEventInfo*>(event.get());
        if (!rewards) continue;
        // The claimed value serves as the index of the step to test: at 3, the fourth step is
        // looked at. The special row counts only once it has been bought.
        rewards->claimable =
            isRewardStepReached(*rewards, rewards->normalClaimed) ||
            (rewards->specialBought && isRewardStepReached(*rewards, rewards->specialClaimed));
    }
}

bool UserDataManagerBase::isRewardStepReached(const RewardEventInfo& event, int step) {
    // When all steps are claimed the index equals the size, and nothing is left to reach.
    if (step >= static_cast<int>(event.rowIds.size())) return false;
    if (event.type == EVENT_LEVEL_UP) return get(ACCOUNT_LEVEL) >= event.rowIds[step];

    // Two for each chapter: half of it and all of it.
    const int chapter = step / 2;
    // Keeps the index within normalChapters: with 10 chapters, steps 0 to 19 have one.
    if (chapter >= chapters) return false;
    const int stages = normalChapters[chapter].get(CHAPTER_STAGES);
    // In a chapter of 10 stages, step 4 looks at index 4 of chapter 2, its fifth stage, and step 5
    // at index 9, its last.
    const SubChapterInfo* const last =
        normalChapters[chapter].getSubChapter((step % 2 == 0 ? stages / 2 : stages) - 1);
    return last && last->get(STAGE_STATE) == STAGE_CLEARED;
}

void UserDataManagerBase::checkHyperQuests() {
    for (HyperQuestEventInfo& event : hyperQuests) {
        const ClaimedBits* const record = findClaimedBits(event.id);
        const ClaimedBits claimed = record ? *record : ClaimedBits();
        // The event outlives this pass, so its flag is cleared here; the badge was cleared by
        // checkUpgrade.
        event.ready = false;
        for (size_t i = 0; i < event.goals.size(); i++) {
            if (claimed.has(i)) continue;
            HyperQuestEventInfo::Goal& goal = event.goals[i];
            goal.met = isGoalMet(event, i, claimed);
            badges.hyperQuest |= goal.met;
            // A goal of type ALL_OTHERS raises the lobby's badge but leaves the event's own flag
            // alone.
            if (goal.type != HyperQuestEventInfo::ALL_OTHERS) event.ready |= goal.met;
        }
    }
}

bool UserDataManagerBase::isGoalMet(const HyperQuestEventInfo& event, size_t index,
                                    const ClaimedBits& claimed) {
    const HyperQuestEventInfo::Goal& goal = event.goals[index];
    // The other goals must be claimed, not just met. Of four goals with this one at index 3, bits
    // 0, 1 and 2 have to be set.
    if (goal.type == HyperQuestEventInfo::ALL_OTHERS) {
        for (size_t i = 0; i < event.goals.size(); i++) {
            if (i != index && !claimed.has(i)) return false;
        }
        return true;
    }

    const bool isHero = goal.type == HyperQuestEventInfo::HERO_COSTUME;
    const PlayerInfo* const record = isHero ? findHero(goal.code) : findUnit(goal.code);
    // The lists also hold records that the player doesn't own, so finding one isn't enough.
    if (!record || record->get(PLAYER_OWNED) == 0) return false;
    switch (goal.type) {
        case HyperQuestEventInfo::OWNS_UNIT: return true;
        case HyperQuestEventInfo::UNIT_EVOLUTION: return record->get(PLAYER_EVOLUTION) >= goal.value;
        case HyperQuestEventInfo::HERO_COSTUME: return record->get(PLAYER_COSTUME) == goal.value;
        default: return false;
    }
}
