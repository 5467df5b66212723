#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Game/Data/PlayerInfo.h"
#include "Classes/Game/Heroes/Burst.h"
#include "Classes/Game/Heroes/GearCostumeInfo.h"
#include "Classes/Game/Heroes/GearList.h"
#include "Classes/Game/Heroes/GearPreview.h"
#include "Classes/Game/Heroes/GearSlots.h"
#include "Classes/Game/Heroes/LobbyRoster.h"
#include "Classes/Game/Heroes/TabRows.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSBUTTON.h"

// The screen of the heroes: their gear, levels, skills and costumes. The screen of the units
// borrows its power values, its detail panel, its popups and its skill rows.
class LobbyHeroManager : public LobbyRoster {
public:
    static constexpr eLobbyState lobbyState = LOBBY_HEROES;

    enum Tab {
        TAB_GEAR = 0,
        TAB_LEVELUP = 1,
        TAB_SKILLS = 2,
        TAB_COSTUMES = 3,
        TAB_SUMMON = 4,  // from here on of a hero who isn't owned
        TAB_LOCKED_SKILLS = 5,
        TAB_LOCKED_COSTUMES = 6,
    };
    enum State {
        STATE_NORMAL = 0,
        STATE_SUMMON = 1,
        STATE_GEAR_UPGRADE = 6,
        STATE_INVEN_EXTEND = 7,
        STATE_ARRANGE = 8,
        STATE_LEVELUP_INFO = 10,
    };
    enum Popup {
        POPUP_NONE = 0,
        POPUP_GEAR_UPGRADE = 1,  // on the gear tab
        POPUP_COSTUME = 1,       // on the costume tabs
        POPUP_COSTUME_GEAR = 2,
    };

    LobbyHeroManager();

    void init() override;
    void forgetRecords() override;

    void setHeroInfo(PlayerInfo* hero) { showRecord(hero); }
    void headerBackButton() override;

    // ---- Power, now and a level higher ----
    void setTotalPower(const PlayerInfo* record);

    PlayerInfo previewRecord;
    int currentPower = 0;
    int nextPower = 0;

    // ---- All stats of a record, alone or beside those of its next level ----
    void doButtonShowHeroDetailInfo(const PlayerInfo* record);
    void doButtonHideHeroDetailInfo() { detailShown = false; }
    void drawHeroDetailInfo(const PlayerInfo* record, bool enabled);
    void setHeroLevelupInfo(const PlayerInfo* record);
    void drawHeroLevelupInfo(LobbyRoster& screen);  // of its selected record

    bool detailShown = false;

    // ---- The popup that tells how a stat has changed ----
    void doShowUpgradeStatInfo(int value, int delta);  // the power
    void doShowGearLevelUpStatInfo(int type, int value, int delta);
    void drawUpgradeStatInfo();
    void hideUpgradeStatInfo() { statChange.stop(); }
    static std::string getBuffTypeAddValue(int type, int value);

    // ---- Gear ----
    ItemInfo* selectedGear = nullptr;  // of the main panel, and the target of an upgrade
    ItemInfo* comparedGear = nullptr;
    int enchantResult = 0;  // levels that the gear has gained, 0 when it failed
    bool gearInfoShown = false;
    bool comparedGearShown = false;
    bool sellMode = false;

    void openGearTab();                         // no upgrade, nothing selected, and the list of all kinds
    void forgetGear();                          // every pointer to gear, and the list
    void forgetGearItem(const ItemInfo* gear);  // one that leaves the inventory
    void setScrollForGear(int filter, const ItemInfo* slotGear);  // which narrows the list to its slot
    ItemInfo* getGear(int position) const { return gearList.gearAt(position); }  // null for a stone
    int getGearCount() const { return gearList.count(); }                        // stones too
    void drawGear(bool enabled);
    void doButtonGearTap(int filter) { setScrollForGear(filter, nullptr); }
    void doButtonSelectGearItem(int position);
    void doButtonHeroGear(int slot);
    void doButtonShowArrange();
    void doButtonSetArrange(int arrangement);  // -1 keeps it
    void drawArrange(bool enabled);
    void doButtonGoGearShop();

    // ---- Gear: its panels, and equipping ----
    void drawGearInfo(ItemInfo* gear, bool mainPanel, bool enabled);
    void doButtonShowGearInfo(ItemInfo* gear);  // a piece of a costume
    void doButtonCloseGearInfo(bool mainPanel);
    void doButtonOneGearAddToHero(ItemInfo* gear);  // or takes it off
    void doButtonAutoGear();

    // ---- Gear: the upgrade popup ----
    void doButtonOneGearLevelup(bool mainPanel);
    void doButtonOneGearEnchant(bool mainPanel);
    void doButtonOneGearGradeup(bool mainPanel);
    void doButtonGearUpgradeTap(int kind) { setScrollGearUpgrade(kind); }
    void doButtonCloseGearUpgrade();
    void drawDoGearUpgrade();  // the animation of the upgrade's kind
    static int getLevelupExpOneMaterial(const ItemInfo* gear);
    static int getLevelupCostOneMaterial(const ItemInfo* gear);
    bool isAddedMaterial(const ItemInfo* gear) const { return materials.holds(gear); }
    void doButtonAutoAddMaterial();
    void doButtonGearLevelup();
    enum EnchantChoice { ENCHANT_NORMAL = 0, ENCHANT_PROTECTED = 1 };
    void doButtonSelectGearEnchantItem(int choice);
    void doButtonGearEnchant();
    void doButtonEnchantResultHide();
    void doButtonGearGradeup();

    // ---- Gear: selling it, and more room for it ----
    void doButtonSelectedGearSell();  // sale mode on or off
    void doButtonGearSellClose();
    void doButtonGearSell();
    void doButtonOneGearSell(ItemInfo* gear);
    void drawGearSell();
    void doButtonExtendInven() { doShowGearInvenExtend(); }
    void doShowGearInvenExtend();
    void doButtonGearInvenExtendOk();
    void doButtonGearInvenExtendCancel() { extendPopup.hidePopup(0, true); }
    void drawGearInvenExtend();

    // ---- Skills, those of a unit as well ----
    void setScrollForSkill() { listSkills(*selectedRecord); }
    void listSkills(PlayerInfo& owner);
    void drawSkill(bool enabled);
    void clearSkillEffect();
    // The server decides how far the second of a row's two keys raises it.
    void doButtonSkillLevelUp(SkillInfo* skill, bool second);
    void doButtonShowSkillInfo(SkillInfo* skill);
    static void doButtonGoCoinShop();
    void forgetSkillsAndCostumes();  // every pointer into the account

    SkillInfo* levelledSkill = nullptr;  // of the last request

    // ---- Costumes: they come with the gear that is worn, so their tab only informs ----
    void setScrollForCostume();
    void drawCostume(bool enabled);
    void doButtonCostumeInfo(const GearCostumeInfo* costume);
    void drawGearSetInfo();
    void doButtonCloseGearSetInfo();
    void forgetCostumeGear() { searchedGearCount.reset(); }

    std::vector<std::unique_ptr<GearCostumeInfo>> costumes;
    bool costumeInfoShown = false;

    // ---- Summoning a hero who isn't owned ----
    void setSummonHeroInfo();
    void drawSummon(bool enabled);
    void doButtonSummon();
    void drawUnlock();

private:
    // ---- Gear ----
    void rebuildGearList() { setScrollForGear(gearQuery.filter, nullptr); }
    void buildGearList();
    void scrollToGear(const ItemInfo* gear);
    void setGearInvenInfo();
    bool isUpgrading(int kind) const;
    void drawGearList(bool enabled);
    void drawGearEntry(int position, Vec2 place);
    void drawGearEntryButton(int position, Vec2 place, bool enabled);
    void drawGearKeys(bool enabled);
    void drawGearInfoKeys(ItemInfo* gear, Vec2 panel, bool mainPanel, bool enabled);
    void drawGearKey(int row, int frame, std::function<void()> action, bool enabled, bool badge = false);
    // For a reply or a popup: it does nothing once the screen or the gear is gone.
    std::function<void()> actionOn(ItemInfo* gear, void (LobbyHeroManager::*operation)(ItemInfo*));
    void doNetOneGearAddToHeroOk(ItemInfo* gear);
    void doNetAutoGearOk();
    void showGearChange(int costumeBefore, int powerBefore);

    GearList gearList;
    GearList::Query gearQuery;
    SCROLL gearScroll;
    std::string gearCountText;
    std::vector<ItemInfo*> awaitedGear;  // what the open question or request is about

    void openGearUpgrade(int kind, bool mainPanel);
    void setScrollGearUpgrade(int kind);
    void resetMaterial();
    void drawGearUpgrade(bool enabled);
    void drawUpgradeIcons(int row, int frame);
    void drawMaterial(Vec2 place, float size);
    void setGearPrice(int row, int frame, int gold);
    void startGearAnimation(float dim);
    void endGearAnimation();
    bool playGearUpgrading();
    bool drawAnimatedGear(int row, int object, const ItemInfo* gear);
    void recalculateWearers();
    void showGearOptionChange();
    void addMaterial(ItemInfo* gear);
    void removeMaterial(const ItemInfo* gear);
    void doNetGearLevelupOk();
    void drawGearUpgradeLevelup(bool enabled);
    void drawGearGauge();
    void drawDoGearLevelup();
    void setGearEnchantItemInfo();
    void doNetGearEnchantOk();
    void drawGearUpgradeEnchant(bool enabled);
    void drawEnchantStone(int choice, bool atMaximum, bool enabled);
    void drawDoGearEnchantLevleup();
    void drawEnchantResult();
    void chooseGradeMaterial(int position);
    void doGearGradeUpOk();
    void drawGearUpgradeGradeup(bool enabled);
    void drawDoGearGradeup();

    static constexpr int lastRaisedGrade = 4;
    int upgradeKind = GEAR_UPGRADE_NONE;
    GearSlots materials;                     // of a sale, a level-up or a grade-up
    std::optional<EtcItemInfo> chosenStone;  // of an enchant or a grade-up
    GearPreview gearPreview;
    ItemInfo gearBefore;  // the target before its last upgrade
    UpgradeItems enchantStones;
    int enchantChoice = ENCHANT_NORMAL;
    Burst gearBurst;  // over the gauge
    KSTicker gearUpgradeTicker;
    KSTicker enchantResultTicker;
    KSTicker enchantCaptionTicker;

    void toggleForSale(ItemInfo* gear);
    void doNetGearSell();
    void doNetGearSellOk();
    void doNetOneGearSell(ItemInfo* gear);
    void doNetOneGearSellOk(ItemInfo* gear);
    void finishSale();
    void doNetGearInvenExtendOk();

    static constexpr int largestGearInven = 100;
    KSUICanvas extendPopup;

    // ---- Frame ----
    void fillList() override;
    int countAvailable() const override;
    void setSelectedInfo() override;
    void enterTab() override;
    bool isCostumeTab() const { return tab == TAB_COSTUMES || tab == TAB_LOCKED_COSTUMES; }
    void drawMain(bool enabled) override;
    void drawTab(bool enabled);
    void drawState() override;
    void procGuideQuestMove() override;

    // ---- Info panel ----
    void drawHeroInfo(bool enabled);
    void drawGearSlot(int slot, bool enabled);
    void startEquipEffect(int slot) { equipBursts.at(slot).start(); }
    void clearEquipEffects();

    std::array<Burst, ItemInfo::slots> equipBursts;

    // ---- Stats ----
    void setHeroDetailInfo(const PlayerInfo* record);
    void layOutStats(const PlayerInfo& record, const Rect& window);
    Vec2 startStatWindow(bool enabled);  // clips to it, and returns where the lines begin
    void showStatChange(int delta, const std::string& stat, const std::string& value,
                        const std::string& change);

    SCROLL statScroll;  // of the detail panel or the comparison
    Burst statChange;
    int statChangeRow = 0;

    // ---- Skills ----
    void drawOneSkill(SkillInfo& skill, Vec2 pos, bool enabled);
    void drawOneSkillBar(const SkillInfo& skill, Vec2 pos);
    void drawSkillKeys(SkillInfo& skill, Vec2 pos, bool enabled);
    void doNetSkillLevelUpOk();

    TabRows tabRows;  // the skills or the costumes
    std::vector<SkillInfo*> listedSkills;
    bool skillBurstShown = false;
    KSTicker skillBurstTicker;

    // ---- Costumes ----
    void findCostumeGear();
    void drawOneCostume(GearCostumeInfo& costume, Vec2 pos, bool enabled);
    void drawOneCostumeBar(int costume, Vec2 pos);
    void drawCostumePiece(const GearCostumeInfo::Piece& piece, Vec2 pos);
    void drawGearSetPieces();

    const GearCostumeInfo* shownCostume = nullptr;
    std::optional<size_t> searchedGearCount;  // the account's, when the costumes' pieces were found

    // ---- Summoning ----
    void doNetSummonOk();

    bool openingStageCleared = false;
    std::string summonCondition;
    int summonedCode = 0;  // of the last request
};
