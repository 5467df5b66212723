/*
 * Lists the skills of a record, draws a row for each with its level-up keys, and asks the server
 * to raise one. listSkills gathers pointers into the owner's own skills, and both the rows and the
 * button callbacks work on them, so they have to be forgotten before those records go. A press
 * reaches doButtonSkillLevelUp, which notes the skill in levelledSkill and sends the request. The
 * reply's action, doNetSkillLevelUpOk, then starts the burst on that skill's row and renews the
 * owner's stats and power. In the skill tutorial the same end is reached without a request.
 */
#include <utility>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/text/TextFormat.h"
#include "net/NetworkManager.h"

namespace {

enum Text { TEXT_AS_HIGH_AS_OWNER = 245, TEXT_OPENS_AT_LEVEL = 687, TEXT_OPENS_AT_EVOLUTION = 688 };
enum GuideQuest { GUIDE_HERO_SKILL = 5, GUIDE_UNIT_SKILL = 8 };

// "mode".
enum SkillArt {
    ROW_BURST = 61,
    ROW_SKILLS = 70,
    FRAME_TAB = 0,  // its area is the list's window
    FRAME_GOLD_SHOP = 12,

    // Of one row of the list.
    FRAME_ACTIVE_BAR = 1,
    FRAME_PASSIVE_BAR = 2,
    FRAME_LOCKED_BAR = 3,
    FRAME_TEXTS = 5,
    OBJECT_ICON = 0,
    OBJECT_NAME = 1,
    OBJECT_LEVEL = 2,
    OBJECT_CONDITION = 3,
    FRAME_LEVELUP = 6,
    OBJECT_PRICE = 1,
    FRAME_SECOND_LEVELUP = 13,
    FRAME_AT_MOST = 4,
    FRAME_SECOND_AT_MOST = 14,
    FRAME_INFO = 7,
};

constexpr float iconSize = 0.66f;

std::string conditionText(const SkillInfo& skill) {
    const KSGraphics& texts = *KSGraphics::Instance();
    // The same column is a level for heroes and an evolution for other records: 30 is put into a
    // hero's text as "Lv.30" and into a unit's as plain 30.
    const int value = skill.get(SKILL_UNLOCK_VALUE);
    if (skill.owner->get(PLAYER_KIND) != KIND_HERO)
        return formatText(texts.getStrData(TEXT_OPENS_AT_EVOLUTION), {value});
    return formatText(texts.getStrData(TEXT_OPENS_AT_LEVEL), {"Lv." + std::to_string(value)});
}

// One test decides the bar, the text, the keys and whether the info popup may level up, so these
// agree with one another.
bool mayRise(const SkillInfo& skill) { return skill.canUse() && skill.owner->get(PLAYER_OWNED); }

void requestLevelUp(const SkillInfo& skill, bool second) {
    const PlayerInfo& owner = *skill.owner;
    // The place is found by the skill's address, so the reference has to point into owner.skills
    // itself; a copy would give a meaningless number. If activeSkills were 3, place 4 would be
    // sent as not active, number 1.
    const int place = static_cast<int>(&skill - owner.skills.data());
    const auto send = owner.get(PLAYER_KIND) == KIND_HERO ? &NetworkManager::SendHeroSkillLevelUpRequest
                                                          : &NetworkManager::SendUnitSkillLevelUpRequest;
    (NetworkManager::Instance()->*send)(owner.uid, place < PlayerInfo::activeSkills,
                                        place % PlayerInfo::activeSkills, second);
}

}  // namespace

// ---- The list ----

void LobbyHeroManager::listSkills(PlayerInfo& owner) {
    listedSkills.clear();
    for (SkillInfo& skill : owner.skills) {
        // An id of zero or less marks an empty place, which gets no row.
        if (skill.get(SKILL_ID) <= 0) continue;
        skill.checkCanUpgrade();
        listedSkills.push_back(&skill);
    }
    tabRows.restart();
}

void LobbyHeroManager::clearSkillEffect() {
    skillBurstShown = false;
    // The ticker goes back to its start as well, so that the next burst does not begin halfway
    // through.
    skillBurstTicker.reset(1);
}

void LobbyHeroManager::forgetSkillsAndCostumes() {
    // Cleared along with the list because it points into the same records; a reply that comes
    // later finds null and does nothing.
    levelledSkill = nullptr;
    listedSkills.clear();
    forgetCostumeGear();
}

void LobbyHeroManager::drawSkill(bool enabled) {
    graphics->drawAniOneFrameCenter(mainAni, ROW_SKILLS, FRAME_TAB, nullptr);
    // The height of the active bar serves for rows of all kinds, so the passive and locked bars
    // have to fit it.
    tabRows.draw(graphics->placedArea(mainAni, ROW_SKILLS, FRAME_TAB, graphics->screenCentre),
                 graphics->getAreaH(mainAni, ROW_SKILLS, FRAME_ACTIVE_BAR, 0), listedSkills.size(), enabled,
                 [&](size_t row, Vec2 pos) { drawOneSkill(*listedSkills[row], pos, enabled); });
    graphics->drawButton(
        mainAni, ROW_SKILLS, FRAME_GOLD_SHOP, FRAME_GOLD_SHOP, graphics->screenCentre,
        [](int) { doButtonGoCoinShop(); }, enabled);
}

void LobbyHeroManager::drawOneSkill(SkillInfo& skill, Vec2 pos, bool enabled) {
    const auto drawText = [&](int object, const std::string& text) {
        graphics->drawAniOneObjStr(mainAni, pos, ROW_SKILLS, FRAME_TEXTS, object, text, nullptr);
    };
    drawOneSkillBar(skill, pos);
    drawText(OBJECT_NAME, DesignTables::getName(skill.get(SKILL_ID)));
    if (mayRise(skill)) {
        drawText(OBJECT_LEVEL, "Lv." + std::to_string(skill.get(SKILL_LEVEL)));
        drawSkillKeys(skill, pos, enabled);
    } else {
        drawText(OBJECT_CONDITION, conditionText(skill));
    }
    // The callback refers to the skill in its owner rather than to the row, so refilling the list
    // does not turn it to another skill.
    graphics->drawButton(
        mainAni, ROW_SKILLS, FRAME_INFO, FRAME_INFO, pos,
        [this, &skill](int) { doButtonShowSkillInfo(&skill); }, enabled, &tabRows.scroll);

    const Vec2 icon = graphics->getObjPos(mainAni, ROW_SKILLS, FRAME_TEXTS, OBJECT_ICON, &pos);
    {
        // The scope ends before the burst is drawn, which keeps the grey of a locked skill to its
        // icon.
        const KSDrawGuard guard(*graphics);
        if (!skill.canUse()) graphics->setAniShader(AniShader::Gray);
        LobbyManager::Instance()->drawSkillIcon(icon, &skill, iconSize, true, false);
    }
    // Runs on the row of the skill that was raised, and clears itself once drawAni reports the
    // end.
    if (skillBurstShown && &skill == levelledSkill && drawAni(mainAni, icon, ROW_BURST, &skillBurstTicker))
        clearSkillEffect();
}

void LobbyHeroManager::drawOneSkillBar(const SkillInfo& skill, Vec2 pos) {
    const int openBar = skill.get(SKILL_CLASS) == KIND_ACTIVE_SKILL ? FRAME_ACTIVE_BAR : FRAME_PASSIVE_BAR;
    graphics->drawAniOneFrame(mainAni, pos, ROW_SKILLS, mayRise(skill) ? openBar : FRAME_LOCKED_BAR, nullptr);
}

void LobbyHeroManager::drawSkillKeys(SkillInfo& skill, Vec2 pos, bool enabled) {
    if (skill.isMaxLevel()) {
        for (const int frame : {FRAME_AT_MOST, FRAME_SECOND_AT_MOST})
            graphics->drawAniOneFrame(mainAni, pos, ROW_SKILLS, frame, nullptr);
        return;
    }

    const KSDrawGuard guard(*graphics);
    // A grey key can still be pressed; doButtonSkillLevelUp then decides whether to show a message
    // or do nothing.
    if (!skill.upgradeBadge) graphics->setAniShader(AniShader::Gray);
    graphics->setObjStr(mainAni, ROW_SKILLS, FRAME_LEVELUP, OBJECT_PRICE,
                        KSUtil::addComma(std::to_string(skill.getLevelupCost())));
    for (const int frame : {FRAME_LEVELUP, FRAME_SECOND_LEVELUP}) {
        const bool second = frame == FRAME_SECOND_LEVELUP;
        graphics->drawButton(
            mainAni, ROW_SKILLS, frame, frame, pos,
            [this, &skill, second](int) { doButtonSkillLevelUp(&skill, second); }, enabled, &tabRows.scroll,
            skill.upgradeBadge);
    }
}

// ---- Its buttons ----

void LobbyHeroManager::doButtonGoCoinShop() { LobbyManager::Instance()->doShowChargeCoin(); }

void LobbyHeroManager::doButtonShowSkillInfo(SkillInfo* skill) {
    // Stays empty for a skill that may not rise, so the popup gets no action to call.
    std::function<void()> levelUp;
    if (mayRise(*skill)) levelUp = [this, skill] { doButtonSkillLevelUp(skill, false); };
    LobbyManager::Instance()->initSkillInfo(skill, std::move(levelUp));
}

void LobbyHeroManager::doButtonSkillLevelUp(SkillInfo* skill, bool second) {
    NetworkManager* const network = NetworkManager::Instance();
    // A second press before the reply would replace levelledSkill, and the burst would appear on
    // the wrong skill.
    if (network->isWaiting()) return;

    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_SKILL)) {
        // What the reply would do.
        levelledSkill = skill;
        skill->add(SKILL_LEVEL, 1);
        skill->calBaseStat();
        return doNetSkillLevelUpOk();
    }
    // A skill may not pass its owner's level: with an owner at level 10, a skill at 9 goes on to
    // the next test, but one at 10 ends with the message.
    if (skill->get(SKILL_LEVEL) >= skill->owner->get(PLAYER_LEVEL))
        return LobbyManager::Instance()->setMessage(graphics->getStrData(TEXT_AS_HIGH_AS_OWNER), 0);
    if (!skill->canLevelup()) return;

    levelledSkill = skill;
    requestLevelUp(*skill, second);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetSkillLevelUpOk));
}

void LobbyHeroManager::doNetSkillLevelUpOk() {
    if (!levelledSkill) return;
    skillBurstShown = true;
    skillBurstTicker.reset(1);

    PlayerInfo* const owner = levelledSkill->owner;
    // The owner is recalculated first, because setTotalPower reads the power from the record as it
    // stands.
    owner->calBaseStat(1);
    setTotalPower(owner);
    UserDataManager* const account = UserDataManager::Instance();
    account->doGuideQuestComplete(owner->get(PLAYER_KIND) == KIND_HERO ? GUIDE_HERO_SKILL : GUIDE_UNIT_SKILL);
    account->checkUpgrade();
}
