// The upgrade popup's enchant and grade-up.

#include <array>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Battle/GameManager.h"
#include "Classes/Game/Data/DesignTables.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Heroes/GearArt.h"
#include "Classes/Game/Heroes/LobbyHeroManager.h"
#include "Classes/Game/Lobby/CommonUiRows.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "engine/drawing/KSGraphics.h"
#include "net/NetworkManager.h"

using namespace GearArt;

namespace {

enum EnchantText { TEXT_NO_MATERIAL = 374, TEXT_NORMAL_STONE = 679, TEXT_PROTECTED_STONE = 680 };

// Of ROW_ENCHANT. Those in the plural have a frame for each choice of stone.
enum EnchantFrame {
    // The choice is added to the first frame of a group: the protected stone, choice 1, has frames
    // 2, 4 and 6. The values of EnchantChoice therefore have to match the order of the frames.
    FRAME_ENCHANT = 0,
    FRAME_STONES = 1,
    FRAME_CHOOSE_KEYS = 3,
    FRAME_ENCHANT_KEYS = 5,
    FRAME_MAXIMUM = 7,
    FRAME_NO_STONE = 8,
    FRAME_GRADE = 10,
    FRAME_GRADE_KEY = 11,
};
enum StoneObject { OBJECT_STONE = 1, OBJECT_STONE_LABEL = 2, OBJECT_STONE_NAME = 3 };

// Of ROW_ENCHANT_RESULT.
enum ResultArt { FRAME_RESULT = 2, FRAME_RESULT_KEY = 3, OBJECT_LEVEL_BEFORE = 1, OBJECT_LEVEL_AFTER = 2 };

constexpr int objectCaptionLevel = 0;  // of both captions

// Of ROW_GRADING.
enum GradingObject { OBJECT_USED = 0, OBJECT_OLD = 1, OBJECT_NEW = 2 };

// Of ROW_UPGRADING: where the target ends up.
constexpr int upgradedObject = 7;

// The sub-state while an enchant plays.
enum EnchantStep { STEP_UPGRADING = 0, STEP_SUCCESS, STEP_SUCCESS_SHOWN, STEP_FAILURE, STEP_FAILURE_SHOWN };
// Indexed by the sub-state, so the rows must stay in the order of EnchantStep.
constexpr std::array stepRows = {ROW_UPGRADING, ROW_SUCCESS, ROW_SUCCESS_LOOP, ROW_FAILURE, ROW_FAILURE_LOOP};

// For gear of type 0; those for the other types follow each.
constexpr int firstNormalStone = 69011;
// Leaves room for three types: type 2 gives 69013 and 69016. A type of 3 would turn the normal
// stone into the first protected one.
constexpr int firstProtectedStone = 69014;

constexpr int nextGradeColumn = 8;   // of "hero_gear"
constexpr int gradePriceColumn = 3;  // of "gear_grade"
constexpr int enchantQuest = 15;
constexpr int gradeQuest = 22;

// Returns a reference into the gear, so the result mustn't outlive it.
const UpgradeItems& costsOf(const ItemInfo& gear, int choice) {
    return choice == LobbyHeroManager::ENCHANT_PROTECTED ? gear.protectedEnchant : gear.enchant;
}

int gradePrice(const ItemInfo& gear) {
    return DesignTables::table(TABLE_GEAR_GRADE).getInt(gear.get(GEAR_GRADE), gradePriceColumn);
}

std::string enchantText(const ItemInfo& gear) { return "+" + std::to_string(gear.get(GEAR_ENCHANT)); }

int captionRow(int enchantResult) {
    return enchantResult > 0 ? COMMON_ROW_ENCHANT_SUCCESS : COMMON_ROW_ENCHANT_FAILURE;
}

}  // namespace

// ---- Enchant: the stone ----

void LobbyHeroManager::setGearEnchantItemInfo() {
    // The index in this list is the choice, so the normal stone is added first and the protected
    // one second. Gear of type 1 gets 69012 and 69015, with one of each needed.
    enchantStones.items.clear();
    if (!selectedGear) return;
    for (const int first : {firstNormalStone, firstProtectedStone})
        enchantStones.add(first + selectedGear->get(GEAR_TYPE), 1);
}

// Finds the stone among the costs of the choice, passing over those of another kind, such as gold.
// The choice is kept even when the account has no such stone; chosenStone is then empty and the
// popup shows that one is missing. The stack is copied, so the popup holds no pointer into the
// account, but the copy must be renewed after a payment.
void LobbyHeroManager::doButtonSelectGearEnchantItem(int choice) {
    chosenStone.reset();
    if (!selectedGear) return;

    for (const UpgradeItem& cost : costsOf(*selectedGear, choice).items) {
        if (DesignTables::getDataKind(cost.itemId) != KIND_EXTRA_ITEM) continue;
        if (const EtcItemInfo* const stack = UserDataManager::Instance()->findItem(cost.itemId))
            chosenStone = *stack;
        enchantChoice = choice;
    }
}

void LobbyHeroManager::drawGearUpgradeEnchant(bool enabled) {
    const bool atMaximum = selectedGear->get(GEAR_ENCHANT) >= selectedGear->get(GEAR_MAX_ENCHANT);
    drawUpgradeIcons(ROW_ENCHANT, FRAME_ENCHANT);
    for (int choice = 0; choice < std::ssize(enchantStones.items); ++choice)
        drawEnchantStone(choice, atMaximum, enabled);

    // While the upgrade plays, the stones stay visible but no key is offered, so a second enchant
    // can't be started from here.
    if (state == STATE_GEAR_UPGRADE) return;
    // The maximum takes precedence over a missing stone, since no stone would help then.
    if (atMaximum || !chosenStone) {
        const int frame = atMaximum ? FRAME_MAXIMUM : FRAME_NO_STONE;
        return graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, frame, nullptr);
    }
    const int key = FRAME_ENCHANT_KEYS + enchantChoice;
    setGearPrice(ROW_ENCHANT, key, costsOf(*selectedGear, enchantChoice).goldCost());
    drawGearKey(ROW_ENCHANT, key, [this] { doButtonGearEnchant(); }, enabled);
}

void LobbyHeroManager::drawEnchantStone(int choice, bool atMaximum, bool enabled) {
    const UpgradeItem& stone = enchantStones.items[choice];
    const int frame = FRAME_STONES + choice;
    const int label = choice == ENCHANT_PROTECTED ? TEXT_PROTECTED_STONE : TEXT_NORMAL_STONE;
    graphics->setObjStr(mainAni, ROW_ENCHANT, frame, OBJECT_STONE_LABEL, graphics->getStrData(label));
    graphics->setObjStr(mainAni, ROW_ENCHANT, frame, OBJECT_STONE_NAME, DesignTables::getName(stone.itemId));
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT, frame, nullptr);

    // Set after the stone's own frame is drawn, so that keeps its colours and the icon turns grey.
    // The guard puts the drawing state back at the end of the method.
    const KSDrawGuard guard(*graphics);
    if (atMaximum) graphics->setAniShader(AniShader::Gray);
    LobbyManager::Instance()->drawMaterialItem(graphics->getObjPos(mainAni, ROW_ENCHANT, frame, OBJECT_STONE),
                                               &stone, 1, true, true, false);
    drawGearKey(
        ROW_ENCHANT, FRAME_CHOOSE_KEYS + choice, [this, choice] { doButtonSelectGearEnchantItem(choice); },
        enabled);
}

// ---- Enchant: doing it ----

void LobbyHeroManager::doButtonGearEnchant() {
    if (!selectedGear) return;
    // The tutorial sends no request and makes up a success of one level, then goes the same way as
    // a reply.
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_GEAR)) {
        enchantResult = 1;
        return doNetGearEnchantOk();
    }

    NetworkManager* const network = NetworkManager::Instance();
    network->SendGearEnchantRequest(selectedGear->uid, enchantChoice == ENCHANT_PROTECTED);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doNetGearEnchantOk));
}

// The reply's totals aren't read, so stone and gold are paid here.
void LobbyHeroManager::doNetGearEnchantOk() {
    // The gear may have been forgotten between request and reply, which leaves nothing to change.
    if (!selectedGear) return;

    startGearAnimation(1);
    resetMaterial();
    // The copy has to be made before the gear changes, as drawEnchantResult() shows the level
    // before and after.
    gearBefore.paste(*selectedGear);
    const bool isProtected = enchantChoice == ENCHANT_PROTECTED;
    if (enchantResult > 0) {
        selectedGear->doEnchant(enchantResult, isProtected, true);
        UserDataManager::Instance()->doGuideQuestComplete(enchantQuest);
    } else {
        selectedGear->doEnchantDown(isProtected, true);
    }
    // Written after the change, so the caption shows the level that was reached.
    graphics->setObjStrAllFrame(GameManager::Instance()->mainAni, captionRow(enchantResult),
                                objectCaptionLevel, enchantText(*selectedGear));
    enchantResultTicker.reset(1);
    enchantCaptionTicker.reset(1);

    // The payment has changed the stock, so the stones and the copied stack are read again. When
    // the last stone was used, chosenStone ends up empty and the key gives way to the missing
    // stone's frame.
    setGearEnchantItemInfo();
    doButtonSelectGearEnchantItem(enchantChoice);
    recalculateWearers();
}

// Runs the steps by subState: 0, 1, 2 after a success and 0, 3, 4 after a failure. A shown step
// repeats its row and offers the result until doButtonEnchantResultHide() ends the animation.
void LobbyHeroManager::drawDoGearEnchantLevleup() {
    if (subState == STEP_UPGRADING) {
        if (playGearUpgrading()) subState = enchantResult > 0 ? STEP_SUCCESS : STEP_FAILURE;
    } else if (subState == STEP_SUCCESS_SHOWN || subState == STEP_FAILURE_SHOWN) {
        drawAni(mainAni, graphics->screenCentre, stepRows[subState], &enchantResultTicker);
        drawEnchantResult();
    } else if (drawAni(mainAni, graphics->screenCentre, stepRows.at(subState), &enchantResultTicker)) {
        // Relies on the shown step following directly on its success or failure in EnchantStep.
        ++subState;
        enchantResultTicker.reset(-1);
    }

    // The caption comes with the changed gear.
    if (drawAnimatedGear(ROW_UPGRADING, upgradedObject, selectedGear)) {
        drawAni(GameManager::Instance()->mainAni, graphics->screenCentre, captionRow(enchantResult),
                &enchantCaptionTicker);
    }
}

void LobbyHeroManager::drawEnchantResult() {
    const auto setLevel = [this](int object, const ItemInfo& gear) {
        graphics->setObjStr(mainAni, ROW_ENCHANT_RESULT, FRAME_RESULT, object, enchantText(gear));
    };
    setLevel(OBJECT_LEVEL_BEFORE, gearBefore);
    setLevel(OBJECT_LEVEL_AFTER, *selectedGear);
    graphics->drawAniOneFrameCenter(mainAni, ROW_ENCHANT_RESULT, FRAME_RESULT, nullptr);
    drawGearKey(ROW_ENCHANT_RESULT, FRAME_RESULT_KEY, [this] { doButtonEnchantResultHide(); }, true);
    // The back button does the same as the key, so both ways out end the animation and report the
    // changed stats.
    graphics->setBackButtonAction([this](int) { doButtonEnchantResultHide(); });
}

void LobbyHeroManager::doButtonEnchantResultHide() {
    endGearAnimation();
    enchantResultTicker.reset(-1);
    // The result can outlast the gear, and without it there is no stat to compare.
    if (selectedGear) showGearOptionChange();
}

// ---- Grade-up ----

void LobbyHeroManager::chooseGradeMaterial(int position) {
    // A grade-up takes one material, either a stone or a piece of gear. Both picks are dropped
    // first, so a new tap replaces the old one whichever kind it was.
    materials.clear();
    chosenStone.reset();
    if (const EtcItemInfo* const stone = gearList.stoneAt(position)) chosenStone = *stone;
    if (ItemInfo* const gear = getGear(position)) materials.add(gear);
}

void LobbyHeroManager::drawGearUpgradeGradeup(bool enabled) {
    drawUpgradeIcons(ROW_ENCHANT, FRAME_GRADE);
    // Gear of grade 4 can still be raised; from grade 5 on there is neither a price nor a key.
    if (selectedGear->get(GEAR_GRADE) > lastRaisedGrade) return;

    setGearPrice(ROW_ENCHANT, FRAME_GRADE_KEY, gradePrice(*selectedGear));
    drawGearKey(ROW_ENCHANT, FRAME_GRADE_KEY, [this] { doButtonGearGradeup(); }, enabled);
}

void LobbyHeroManager::doButtonGearGradeup() {
    if (!selectedGear) return;
    if (DialogueManager::Instance()->isTutorialRunning(TUTORIAL_GEAR_GRADE)) return doGearGradeUpOk();
    // Also ensures that materials.last() below has a piece to return when no stone is chosen.
    if (!chosenStone && materials.isEmpty())
        return LobbyManager::Instance()->setMessage(graphics->getStrData(TEXT_NO_MATERIAL), 0);

    UserDataManager* const account = UserDataManager::Instance();
    if (account->get(ACCOUNT_GOLD) < gradePrice(*selectedGear)) return account->showCoinErrorMsg();

    NetworkManager* const network = NetworkManager::Instance();
    // The flag tells whether the uid that follows belongs to a stone or to a piece of gear.
    network->SendGearGradeUpRequest(selectedGear->uid, chosenStone.has_value(),
                                    chosenStone ? chosenStone->uid : materials.last()->uid);
    network->setPostAction(LobbyManager::actionOf(&LobbyHeroManager::doGearGradeUpOk));
}

// The material stays up to the end of the animation, which shows it.
void LobbyHeroManager::doGearGradeUpOk() {
    if (!selectedGear) return;

    // Keeps the old piece for the animation, which shows it beside the new one.
    gearBefore.paste(*selectedGear);
    // The table row of the present id names the id of the next grade. The level starts again at 1,
    // and the base stats are calculated last because id and level must be final by then.
    selectedGear->set(GEAR_ID, DesignTables::getData(selectedGear->get(GEAR_ID), nextGradeColumn));
    selectedGear->set(GEAR_LEVEL, 1);
    selectedGear->calBaseStat();

    startGearAnimation(0.8f);
    recalculateWearers();
    UserDataManager::Instance()->doGuideQuestComplete(gradeQuest);
}

void LobbyHeroManager::drawDoGearGradeup() {
    // The gear is drawn in the last frame of the animation as well, before the material is used up
    // and the popup closes.
    const bool ended = drawAni(mainAni, graphics->screenCentre, ROW_GRADING, &gearUpgradeTicker);
    drawAnimatedGear(ROW_GRADING, OBJECT_USED, nullptr);
    drawAnimatedGear(ROW_GRADING, OBJECT_OLD, &gearBefore);
    drawAnimatedGear(ROW_GRADING, OBJECT_NEW, selectedGear);
    if (!ended) return;

    UserDataManager* const account = UserDataManager::Instance();
    // The stone is optional, as gear may have been used instead or, in the tutorial, nothing
    // chosen. The material is used up before checkUpgrade(), so that it sees the account without
    // it, and before the popup closes.
    if (chosenStone) account->removeItem(chosenStone->get(ETC_ITEM_ID), 1);
    materials.discard();
    account->checkUpgrade();
    endGearAnimation();
    doButtonCloseGearUpgrade();
}
