#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Classes/Game/Data/SkillInfo.h"
#include "Classes/Game/Data/SubChapterReward.h"
#include "Classes/Game/Data/UpgradeItem.h"
#include "Classes/Game/Dialogue/SpeakerFace.h"
#include "Classes/Game/Lobby/GameIcons.h"
#include "Classes/Game/Lobby/LobbyMessages.h"
#include "Classes/Game/Lobby/LobbyState.h"
#include "engine/ui/KSBUTTON.h"
#include "engine/ui/KSUICanvas.h"

class EventInfo;
class NetworkManagerBase;
class PlayerInfo;
struct GuildRecord;

namespace platform {
class WebView;
}

// The top-level screen outside battles. Its state says which screen shows, and what lies
// over it. It owns these screens, and gives them what they share: the top bar, message
// lines, the chat panel, icons, and popups about items and rewards.
class LobbyManager : public KSUICanvas, public GameIcons {
public:
    static LobbyManager* Instance();
    ~LobbyManager() override;

    // ---- Screens ----

    // Makes the state's screen the current one and starts it. With keepPrev its back button
    // leads to where the player comes from.
    void setState(int newState, bool keepPrev);
    void paint() override;
    // A screen hears of all fingers, also of those on what lies over it.
    void touchPressEvent(float x, float y, int touchId) override;
    void touchReleaseEvent(float x, float y, int touchId) override;
    void touchMoveEvent(float x, float y, int touchId) override;

    // By its class. All are null while the lobby loads and in battle, and on the title all
    // but the title.
    template <class Screen>
    Screen* screen() const {
        return static_cast<Screen*>(screens[Screen::lobbyState].get());
    }
    template <class Screen>
    Screen& makeScreen() {
        screens[Screen::lobbyState] = std::make_unique<Screen>();
        screens[Screen::lobbyState]->returnState = LOBBY_HOME;
        return *screen<Screen>();
    }

    // For a reply or a popup, which may outlast the screen: it does nothing once that is gone.
    template <class Screen, class... Params, class... Args>
    static std::function<void()> actionOf(void (Screen::*operation)(Params...), Args... args) {
        return [=] {
            if (Screen* const target = Instance()->screen<Screen>()) (target->*operation)(args...);
        };
    }

    // Puts an overlay or popup over the current screen, which stays. Closing it shows again
    // what was there before, another overlay perhaps.
    void openOverlay(int overlay);
    void closeOverlay();
    int overlayReturnState() const;      // where closeOverlay() leads
    int screenState() const;             // beneath all overlays
    bool isUncovered(int screen) const;  // by overlays and by messages
    void paintScreenBeneath();           // without its buttons
    void paintScreen(int screen);        // any other, likewise
    void resumeScreen(int screen);       // makes it the current one as it stands, without its start

    // Lets go of all screens and animation sets. The screens stay in memory up to the next
    // frame, since one of them is mostly at work just then.
    void release() override;
    void releaseLobbyRes();  // before a battle or the title
    void deleteReleasedScreens();
    // All that points into the account's lists, before these are emptied.
    void forgetRecords();
    // After a login past the title, which has made them anew.
    void takeNewRecords();

    // ---- Loading ----
    void drawLoading();     // in the middle of the screen
    void drawNetLoading();  // the sign that a request waits for its reply
    // A picture with two tips and a bar, while the lobby or a battle loads.
    void loadLoadingScreen();
    void drawLoadingScreen(int step, int steps);
    void freeLoadingScreen();

    // ---- Top bar ----
    void drawLobbyHeader(bool showTitle, std::string_view title);
    // Its back button and the phone's key lead to the screen's return state unless an action is given.
    void drawLobbyHeaderButton(bool active, bool showBack, ButtonAction backAction = nullptr);
    enum HeaderButton {
        HEADER_BACK = 0,
        HEADER_STAMINA = 1,
        HEADER_GOLD = 2,
        HEADER_JEWEL = 3,
        HEADER_UNUSED = 4,
        HEADER_OPTIONS = 5,
    };
    void doButtonHeader(int button);

    // ---- Overlays and other ways ----
    void doShowShop();
    void doShowEvent(int tab, bool loginPopup);  // a tab counts in the account's eventPopups
    static constexpr int hyperQuestTab = -1;
    void doShowPackageGoods();
    void doShowWeekAttendance();
    void doShowInven();
    void doButtonUniversalCell();
    void doShowMail();
    void doShowQuest();
    enum FooterButton { FOOTER_HEROES, FOOTER_BASE, FOOTER_QUESTS, FOOTER_INVENTORY, FOOTER_MAIL };
    void doButtonFooter(int button);
    void doShowGuideQuest();
    void doShowCampMission();
    void doShowOption(int tab);

    static constexpr int shopsOpenAfter = 5;  // a stage of the first chapter
    bool areShopsOpen() const;
    bool checkShopsOpen();                           // tells the player when they aren't yet
    void tellWhenItOpens(int dialogue, int number);  // whose first line has a place for it

    // These ask the server for the shop's list first.
    void doShowChargeStamina();
    void doShowChargeCoin();
    void doShowGearShop();
    void doShowUnitShop();
    void doShowJewelShop();

    void doButtonGoStage(int place);  // where the shown material is found
    void focusCurrentStage();         // from the chapter's map on to that stage's own screen

    // Where a guide quest sends the player. The screen that it ends on clears it.
    static constexpr int noMove = -1;
    int guideQuestMove = noMove;

    // ---- The hero or unit of the info panels ----
    void setHeroInfo(PlayerInfo* record);  // becomes selectedHero; null changes nothing
    void releaseHeroInfo();
    enum FigureAction { FIGURE_IDLE = 0, FIGURE_ATTACK = 4, FIGURE_CHEER = 26 };
    void setPlayerAni(int action);
    // Without a ticker it plays on its own; costume -1 is the one that the record wears.
    void drawHeroAni(Vec2 pos, float scale, KSTicker* ticker = nullptr, int costume = -1);

    struct StatTexts {  // each with its bonus behind it
        std::string hp;
        std::string attack;
        std::string defence;
        std::string critical;
        std::string dodge;
    };
    StatTexts heroStatTexts;
    KSAnimationInfo* heroInfoAni = nullptr;

    // ---- Units in the order of the lists ----
    // Into the account's display list from this entry on: the members of the mode's deck, other
    // owned units, locked ones. Mode -1 stands for all decks, class 0 for all. Returns their number.
    int setUnitSort(int deckMode, int start, bool excludeLocked, int unitClass);
    static bool mayFight(const PlayerInfo& unit, int deckMode);
    static PlayerInfo* getUnlockableFirstPlayerInfo();      // heroes before units; null for none
    static std::string getPrice(const std::string& price);  // the store's, with its currency

    // ---- A new hero or unit shows itself, in the lobby or over a battle's result ----
    void setSummonCanvas(PlayerInfo* record);  // it becomes selectedHero
    bool drawSummon();                         // in each frame from then on, until it answers true
    void doButtonSummonCanvas();

    // ---- Lines over the screens ----
    void setMessage(std::string text, int type);
    void setQuestMessage(const std::string& title, eQuestMessage kind);  // of one that is fulfilled
    void setBroadCastMessage(std::unique_ptr<BROADCAST_MSG> message);
    void resetMessage() { messages.clear(); }
    void resetQuestMessage() { questMessages.clear(); }
    void resetBroadCastMessage() { broadcasts.clear(); }
    void drawMessage();
    void drawQuestMessage();
    void drawBroadCasttMessage();  // in battle as well
    // The events that raise what stages give, announced on a line of their own. Null: none.
    void setEventIncExp(const EventInfo* event);
    void setEventIncGold(const EventInfo* event);
    void drawEventStageIncExpIncGold();

    // ---- The guild's chat panel, at the right edge of its main screen ----
    void chatInit();
    void drawChat(bool active);
    void chatEditBoxProc();  // the text box is there only while the panel is open
    void setScrollChat();    // after a change of the lines
    void doButtonChatOn();
    void doButtonChatHide();
    void doButtonChatSend();

    // ---- Web pages ----
    void WebViewOpen(const std::string& url, float w, float h);
    void WebViewFileOpen(const std::string& path, float w, float h);
    void WebViewOpen(const std::string& url);  // over all but a strip at the bottom
    void WebViewClose();

    // ---- The speaker's face at a side of the screen ----
    enum FaceScene { FACE_ENTER = 1, FACE_LEAVE = 2, FACE_MOVING = 3, FACE_RESTING = 4 };
    void setFace(int id, bool fromLeft);
    void setFaceScene(int scene);
    void drawFace();
    void releaseFaceAni();

    // ---- Names and descriptions ----
    static const std::string& getItemName(int code);
    static std::string getItemDesc(int code, int level);
    static std::string getItemGetStageInfo(int place);
    static const std::string& getBuffName(int type);

    // ---- Info popups: they and those of the battle open and close on one canvas ----
    KSUICanvas popupCanvas;

    void doButtonShowSmallItemInfo(int code);  // in battle as well
    void drawSmallItemInfo();
    void doHideSmallItemInfo();
    void doButtonShowMetarialItemInfo(const UpgradeItem* material);
    void initSkillInfo(SkillInfo* skill, std::function<void()> levelUp);  // null: only to look at
    void doButtonSkillLevelup();
    void doButtonHideInfo();

    // ---- What is left of the day's allowances, and a tip ----
    static constexpr int playCountResetPrice = 10;  // jewels
    void doShowResetStagePlayCount();               // of the current stage
    void doButtonResetStagePlayCount();
    void doShowResetFinishCount();
    void doShowTip(int tip);

    // ---- The month's attendance board, which collects today's reward by itself ----
    void doShowAttendance();

    // ---- Rewards, shown one by one ----
    void resetReward();
    SubChapterReward* addReward(int code, int amount, uint64_t uid);
    // Into the account. What is money comes with the server's new totals instead.
    void doGiveReward(int code, uint64_t uid, int amount);
    // The popup is drawn by the screen that opens it, up to its closing action.
    void setRewardCanvas();
    void drawRewadCanvas();
    void doButtonNextProcReward();
    void doShowSweepBattle();  // those of the current stage, won again without a battle

    std::vector<std::unique_ptr<SubChapterReward>> rewardQueue;
    std::function<void()> rewardCloseAction;    // set after setRewardCanvas()
    PlayerInfo* pendingSummonRecord = nullptr;  // a new hero, shown after the rewards
    bool elevenPull = false;

    // ---- The same rewards as cards out of a chest, after setRewardCanvas() ----
    void drawChestRewardCanvas();  // it covers the whole screen
    void doButtonChestReward();
    bool chestHoldsGear = false;  // else the pieces of units; the opener sets it

    // ---- The account rises: popups over a screen or over a battle's result, and its gauge ----
    void doShowAccountLevelup();  // goes on to the contents that the level has opened
    void doShowAccountOpenContents();
    bool showAccountProgress();  // whichever of the two is due; false for neither
    void drawAccountLevelup(bool drawBeneath);
    void drawAccountOpenContents(bool drawBeneath);
    float procResultAccountInfo();  // moves the gauge on; returns what its level needs
    float procAccountGauge();       // likewise; returns how full it is, 0 to 1
    void drawResultAccountInfo();   // in the lobby only

    // Each runs once, in place of the way back.
    std::function<void()> levelUpCloseAction;
    std::function<void()> openContentsCloseAction;

    KSUICanvas* currentScreen = nullptr;       // gets the touches; null while the lobby loads
    PlayerInfo* selectedHero = nullptr;        // the hero or unit of the info panels
    std::optional<UpgradeItem> shownMaterial;  // by the popup that tells where it is found

    // ---- Battles that start again by themselves ----
    void restartRepeatCountdown();
    void darkenForRepeat();
    // Over the darkened screen, with its key. It stands still under a message. True once it has run out.
    bool drawRepeatCountdown(ButtonAction cancel);
    void askToStopRepeat(std::function<void()> stop);

    bool autoRepeat = false;
    float autoRepeatCountdown = 0;         // seconds before the next one
    bool autoRepeatArmed = false;          // it counts down before a battle
    bool autoRepeatArmedInBattle = false;  // and after a victory

    // ---- What a battle leaves to the lobby ----
    bool newChapter = false;          // opened by the stage just won
    int pendingTutorial = -1;         // due in the lobby
    bool focusStageOnReturn = false;  // the player goes on to the next stage

    std::vector<std::unique_ptr<GAME_MSG>> messages;
    std::vector<std::unique_ptr<GAME_MSG>> questMessages;
    std::vector<std::unique_ptr<BROADCAST_MSG>> broadcasts;
    const EventInfo* expEvent = nullptr;
    const EventInfo* goldEvent = nullptr;
    BROADCAST_MSG expEventLine;
    BROADCAST_MSG goldEventLine;
    float eventLineTimer = 0;
    int eventLinePhase = 0;

    std::string chatText;          // being typed
    Vec2 chatTarget;               // where the panel's left edge goes
    bool faceSoundPlayed = false;  // once for each visit of the stages

    // ---- What the shops for jewels, gold and stamina offer ----
    struct ChargeOffer {
        int price = 0;  // in jewels; what jewels cost, the store says
        int amount = 0;
        int bonus = 0;
    };
    using ChargeOffers = std::array<ChargeOffer, 6>;
    ChargeOffers jewelOffers;
    ChargeOffers goldOffers;
    ChargeOffers staminaOffers;

private:
    LobbyManager();
    void start();

    // ---- Screens ----
    std::array<std::unique_ptr<KSUICanvas>, LOBBY_STATES> screens;
    std::vector<std::unique_ptr<KSUICanvas>> releasedScreens;
    std::vector<int> statesBeneath;  // the state under each open overlay, the screen's own first

    template <class... Screens>
    void makeScreens() {
        (makeScreen<Screens>(), ...);
    }
    void enterScreen(int newState, bool keepPrev);
    void startScreen(int newState, int from);
    void doShowEvents();
    void paintState();
    void freeLobbyAnimations();

    // ---- Loading ----
    void drawStateLoading();
    void procLoadingStep();
    KSAnimationInfo* loadSet(const std::string& name);
    void chooseLoadingTips();
    void loadTopBar();
    void finishLoading();
    void enterAfterLoading(int wanted);

    KSAnimationInfo* loadingAni = nullptr;
    KSAnimationInfo* loadingSceneAni = nullptr;
    std::array<std::string, 2> loadingTips;
    KSTicker loadingTicker;
    KSTicker netLoadingTicker;

    // ---- Animation sets of the whole lobby ----
    KSAnimationInfo* mainMenuAni = nullptr;

    // ---- Top bar ----
    std::array<KSTicker, 5> headerTickers;
    KSTicker titleTicker;

    // ---- Overlays and other ways ----
    void showOverlay(int overlay);
    void requestShop(void (NetworkManagerBase::*request)(), int tab);
    void doNetShowShopOk(int tab);

    // ---- The hero or unit of the info panels ----
    void poseFigure(float size, int costume);
    void drawFigureAttack(Vec2 pos, KSTicker& ticker);
    void drawFigureCheer(Vec2 pos, KSTicker& ticker);

    int playerAni = FIGURE_IDLE;
    int playerAniStep = 0;
    KSTicker heroAniTicker;

    // ---- A new hero or unit shows itself ----
    void drawSummonIntro();
    void drawSummonShown();
    bool drawSummonLeaving();
    void drawSummonFigure(Vec2 pos);
    void drawSummonStars();
    void showSummoned();
    void dismissSummoned();
    void releaseSummoned();

    KSUICanvas summonCanvas;
    std::array<KSTicker, 8> summonStarTickers;
    Vec2 summonPos;
    bool summonSkipped = false;

    // ---- The guild's chat panel ----
    KSAnimationInfo* guildAni() const;
    void startChat();
    void drawChatInput();
    void drawChatList(bool active);
    void drawChatLine(const GuildRecord& line, Vec2 place);

    const _HitRectF* chatListArea = nullptr;  // null until the panel is drawn for the first time
    Vec2 chatPos;
    std::string chatPrompt;  // in place of a text
    bool chatOpen = false;

    // ---- Web pages ----
    void addWebView(const std::string& address, Size size, float aboveCentre);
    platform::WebView* webView = nullptr;  // the layer owns it

    // ---- The speaker's face ----
    float faceOutside() const;
    void startFace();
    SpeakerFace face;
    bool faceVisible = false;
    bool faceFromLeft = false;
    int faceScene = 0;
    float facePos = 0;  // from the left edge
    float faceTarget = 0;
    float faceSpeed = 0;

    // ---- Info popups ----
    void reopenInfoPopup();
    void initShowItemInfo(const UpgradeItem* material);
    void drawItemInfo();
    void drawPlaces(KSAnimationInfo* ani);
    void drawSkillInfo();
    void drawSkillLevelup(KSAnimationInfo* ani);
    void setNextSkill();

    int shownItem = -1;
    float nameMarquee = 0;  // how far its long texts have scrolled
    float descMarquee = 0;
    SkillInfo* shownSkill = nullptr;
    SkillInfo nextSkill;  // the shown one, a level higher
    std::function<void()> skillLevelUp;
    bool skillRisen = false;
    KSTicker skillRisenTicker;

    // ---- What is left of the day's allowances, and a tip ----
    void drawResetStagePlayCount();
    void drawResetOffer(KSAnimationInfo* ani);
    void doNetResetStagePlayCountOK();
    void drawResetFinishCount();
    void drawShowTip();

    KSAnimationInfo* tipAni = nullptr;

    // ---- The account rises ----
    void openAccountPopup(int lobbyState, int battleState);
    void closeAccountPopup(std::function<void()>& closeAction);
    void startDueTutorial();
    bool skipsAccountPopup() const;
    bool takesTapAnywhere();
    void startLevelup();
    void drawLevelupMarks();
    void setContentPage();
    void drawContentPage();
    void drawContentHero(int row, int frame, int object, int heroRow);
    void turnContentPage();

    KSAnimationInfo* msgAni = nullptr;
    KSAnimationInfo* contentHeroAni = nullptr;
    KSTicker contentHeroTicker;

    // ---- The attendance board ----
    void drawAttendance();
    void drawAttendanceDay(KSAnimationInfo* ani, int day);
    void drawAttendanceBonus(KSAnimationInfo* ani, int bonus);
    void procAttendanceCollect();
    void doButtonGetAttendanceReward();
    void doNetGetAttendaceReward();
    void doButtonAttendanceRewardPopupDone();

    bool attendanceRequested = false;       // since the board has opened
    std::vector<float> attendanceMarquees;  // of the days' names, then of the bonuses'

    // ---- Rewards ----
    void startRewardPage();
    void drawRewardPage();
    void drawRewardSlot(Vec2 pos, int slot, SubChapterReward& reward);
    void drawRewardEffects(Vec2 pos, int slot, SubChapterReward& reward);
    void drawRewardButton();
    void finishRewards();
    void drawSweepBattle();
    void drawSweeping();
    void drawSweepResult();
    void drawSweepSlot(Vec2 pos, int slot, SubChapterReward& reward);
    void finishSweep();
    int rewardsOnPage() const;
    PlayerInfo* findCompletedUnit(int firstReward, int count) const;
    void doButtonOpenUnitInChestReward(PlayerInfo* unit);
    void doNetOpenUnitInChestReward(PlayerInfo* record, bool consume);

    static constexpr int summonStep = 4;  // of rewardCanvas: a unit that the rewards have freed shows itself
    KSUICanvas rewardCanvas;
    int rewardPage = 0;
    float rewardSize = 1;           // of the whole page: it jumps when a reward lands
    std::vector<int> refusedUnits;  // which the server didn't unlock

    // ---- The chest ----
    struct ChestCard {
        enum Side { CLOSED, OPENING, OPEN };
        Side side = CLOSED;
        KSTicker ticker;
    };
    int chestCardCount() const;
    bool isBonusCard(int card) const;
    int chestCardGrade(int card) const;
    void resetChestCards(int plays);
    void drawChestStep();
    void drawChestCards();
    void turnChestCard(int card, Vec2 pos);
    void drawItemCard(const SubChapterReward& reward, Vec2 pos, int grade);
    void drawChestCard(int card, Vec2 pos);
    void drawGearCard(const SubChapterReward& reward, Vec2 pos, int grade);
    void drawPiecesCard(const SubChapterReward& reward, Vec2 pos, int grade);
    void closeChest();

    std::array<ChestCard, 11> chestCards;
    KSTicker bonusOpeningTicker;
    KSTicker bonusGlowTicker;
};

inline LobbyManager& lobby() { return *LobbyManager::Instance(); }
