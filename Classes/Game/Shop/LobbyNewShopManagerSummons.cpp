/*
 * Sells unit and gear summons, from the texts on the cards to the opened chest. A press asks for
 * the price first, unless the gold summon is free, and summon() then sends the request. The reply
 * ends in doNetChestOpenOk, which sets the chest state, in which the shop itself isn't drawn, and
 * closing the chest leads back to the shop. During the evolution tutorial the gold unit summon
 * skips the server and takes a fixed reward into the same chest.
 */
#include <algorithm>

#include "Classes/Game/Account/UserDataManager.h"
#include "Classes/Game/Dialogue/DialogueManager.h"
#include "Classes/Game/Dialogue/Taught.h"
#include "Classes/Game/Lobby/LobbyManager.h"
#include "Classes/Game/Sdk/AdbrixAnalytics.h"
#include "Classes/Game/Shop/LobbyNewShopManager.h"
#include "engine/drawing/KSGraphics.h"
#include "engine/text/KSUtil.h"
#include "engine/ui/PopupManager.h"
#include "net/NetworkManager.h"

namespace {

enum CardObject { OBJECT_PRICE = 5, OBJECT_COUNTDOWN = 8 };

enum GeneralText { TEXT_FREE = 432, TEXT_NO_ROOM_FOR_GEAR = 848 };

enum GuideQuest { QUEST_UNIT_SUMMON = 11, QUEST_GEAR_SUMMON = 12 };

// A summon of ten is counted as eleven pieces when room for gear is checked.
constexpr int pullsOfTen = 11;
// Given on the spot by doButtonBuyUnitSummonPopup during the tutorial, without a request.
constexpr Reward tutorialPull{Taught::evolutionCell, 10};

eTimer freeTimerOf(int summonTab) { return summonTab == SHOP_TAB_UNIT ? TIMER_UNIT_CHEST : TIMER_GEAR_CHEST; }

// Only the gold summon tells free from paid; for the other kinds isFree has no effect. A summon of
// ten units gives "UNIT SUMMON 10".
std::string activityOf(int summonTab, int kind, bool isFree) {
    const std::string name = summonTab == SHOP_TAB_UNIT ? "UNIT SUMMON " : "GEAR SUMMON ";
    if (kind == SUMMON_FOR_GOLD) return name + (isFree ? "GOLD FREE" : "GOLD ");
    return name + (kind == SUMMON_TEN ? "10" : "1");
}

}  // namespace

bool LobbyNewShopManager::isFreeSummon(int summonTab, int kind) {
    // Kinds paid otherwise are never free, and for them the timer isn't looked at.
    return kind == SUMMON_FOR_GOLD && UserDataManager::Instance()->canFreeChest(freeTimerOf(summonTab));
}

ButtonAction LobbyNewShopManager::fillSummon(int kind, const Card& card) {
    const bool ofUnits = tab == SHOP_TAB_UNIT;
    if (isFreeSummon(tab, kind)) {
        // A free summon shows the same word in place of both the price and the countdown.
        for (const int object : {OBJECT_PRICE, OBJECT_COUNTDOWN})
            setCardText(card, object, graphics->getStrData(TEXT_FREE));
    } else {
        const int price = (ofUnits ? unitSummons : gearSummons)[kind].price;
        setCardText(card, OBJECT_PRICE, KSUtil::addComma(std::to_string(price)));
        // Only the gold summon has a free timer, so only its card gets a countdown.
        if (kind == SUMMON_FOR_GOLD) {
            const int64_t left = UserDataManager::Instance()->getRemainTime(freeTimerOf(tab));
            // A timer that has already run out would give a negative time, so it is shown as zero.
            setCardText(card, OBJECT_COUNTDOWN, KSUtil::TimeToString2(std::max<int64_t>(left, 0)));
        }
    }
    return [=, this](int) { ofUnits ? doButtonBuyUnitSummonPopup(kind) : doButtonBuyGearSummonPopup(kind); };
}

// ---- Buying ----

void LobbyNewShopManager::doButtonBuyUnitSummonPopup(int kind) {
    // Tested before the free summon, so the tutorial gives its fixed reward whether or not the
    // timer has run out.
    if (kind == SUMMON_FOR_GOLD && DialogueManager::Instance()->isTutorialRunning(TUTORIAL_EVOLUTION)) {
        LobbyManager::Instance()->resetReward();
        // Added twice on purpose: here for the chest to show, and below to the account, since no
        // reply will credit it.
        LobbyManager::Instance()->addReward(tutorialPull.code, tutorialPull.amount, 0);
        UserDataManager::Instance()->addItem(tutorialPull.code, tutorialPull.amount, 0);
        // Goes on as if a reply had come, which also completes the guide quest.
        return doNetChestOpenOk(SHOP_UNIT_CHEST);
    }
    // There is no price to agree to, so the question is left out.
    if (isFreeSummon(SHOP_TAB_UNIT, kind)) return doButtonBuyUnitSummon(kind);
    askToBuy(unitSummons[kind].currency, unitSummons[kind].price,
             LobbyManager::actionOf(&LobbyNewShopManager::doButtonBuyUnitSummon, kind));
}

void LobbyNewShopManager::doButtonBuyGearSummonPopup(int kind) {
    if (isFreeSummon(SHOP_TAB_GEAR, kind)) return doButtonBuyGearSummon(kind);
    askToBuy(gearSummons[kind].currency, gearSummons[kind].price,
             LobbyManager::actionOf(&LobbyNewShopManager::doButtonBuyGearSummon, kind));
}

void LobbyNewShopManager::doButtonBuyUnitSummon(int kind) { summon(SHOP_TAB_UNIT, kind); }

void LobbyNewShopManager::doButtonBuyGearSummon(int kind) {
    const UserDataManager& account = *UserDataManager::Instance();
    const int pulls = kind == SUMMON_TEN ? pullsOfTen : 1;
    // Checked here because the free and the paid way both pass through. With room for 100 and 89
    // pieces held, a summon of ten just fits at 100; with 90 held it is refused before anything is
    // sent.
    if (account.getMaxGearInven() < std::ssize(account.gear) + pulls)
        return PopupManager::tell(TEXT_NO_ROOM_FOR_GEAR);
    summon(SHOP_TAB_GEAR, kind);
}

void LobbyNewShopManager::summon(int summonTab, int kind) {
    const bool ofUnits = summonTab == SHOP_TAB_UNIT;
    // Worked out again when sending, since the timer may have run out while the question was open.
    // The report and the request use the same answer.
    const bool isFree = isFreeSummon(summonTab, kind);
    AdbrixAnalytics::Instance()->retention(activityOf(summonTab, kind, isFree));

    NetworkManager* const network = NetworkManager::Instance();
    const auto way = static_cast<eSummonKind>(kind);
    ofUnits ? network->SendCellShopBuyRequest(way, isFree) : network->SendGearShopBuyRequest(way, isFree);
    // The state changes only with the reply. An error has its own action, which puts the shop back
    // to idle.
    network->setPostAction(LobbyManager::actionOf(&LobbyNewShopManager::doNetChestOpenOk,
                                                  ofUnits ? SHOP_UNIT_CHEST : SHOP_GEAR_CHEST),
                           LobbyManager::actionOf(&LobbyNewShopManager::doNetChestOpenError));
}

// ---- The chest ----

void LobbyNewShopManager::doNetChestOpenOk(eShopPopup chest) {
    UserDataManager& account = *UserDataManager::Instance();
    LobbyManager& lobby = *LobbyManager::Instance();
    // From the next paint on, only the chest is drawn. The rewards must be in the lobby by now,
    // because setRewardCanvas prepares them below.
    subState = chest;
    account.doGuideQuestComplete(chest == SHOP_UNIT_CHEST ? QUEST_UNIT_SUMMON : QUEST_GEAR_SUMMON);
    lobby.setRewardCanvas();
    lobby.rewardCloseAction = LobbyManager::actionOf(&LobbyNewShopManager::doButtonRewardOk);
    lobby.chestHoldsGear = chest == SHOP_GEAR_CHEST;
    account.checkUpgrade();
}

void LobbyNewShopManager::doButtonRewardOk() {
    subState = SHOP_IDLE;
    UserDataManager::Instance()->checkUpgrade();
}
