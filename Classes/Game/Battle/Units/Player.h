#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "Classes/Game/Battle/Units/UnitAttack.h"
#include "Classes/Game/Battle/Units/UnitId.h"
#include "Classes/Game/Battle/Units/UnitStates.h"
#include "Classes/Game/Battle/tagATTACKINFO.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/drawing/KSGraphics.h"

class Bullet;
class FX;

// The frames of "game_ui"'s minimap row.
enum eMapDot { DOT_HERO = 2, DOT_ENEMY = 3, DOT_ALLY = 4, DOT_BOSS = 5, DOT_PROTECTED = 6, DOT_CIVILIAN = 7 };

// A unit on the battlefield: a hero, an army unit, a zombie, a building or an item. It is
// simulated while it is drawn: each motion plays rows of its set, fires the hits that their
// frames carry and chooses the next motion at a row's end. Its stats have the slots of the
// record that it was made from. Its set, and any row or area of that, may be missing.
//
// The same topics come in the same order for the battle, for the kinds and for the unit
// itself. Each has its file: Player.cpp, PlayerDrawing.cpp, PlayerMotions.cpp and so on.
class Player : public Stat, public DelayInfo {
public:
    Player();
    virtual ~Player() = default;

    // ---- Set-up ----
    virtual void init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position);
    void setAnimation(KSAnimationInfo* set);  // with its areas
    void setStatFactors();                    // after a change of speeds or resistances
    // It uses an open skill by itself whenever that has cooled down; else the timer stands.
    void setSkillTimer(int index, const SkillInfo* skill, bool byItself);

    int id() const { return get(PLAYER_ID); }
    int kind() const { return get(PLAYER_KIND); }  // eDataKind
    bool isHero() const { return kind() == KIND_HERO; }
    bool isMainHero() const;
    bool spawnedOnEnemySide() const { return enemySide != isConfused(); }
    bool isSummoned() const { return summoned || lifeTime > 0; }  // for a time, which may be over

    std::array<SkillInfo, 6> skills;  // three active ones, three passive
    float lifeTime = 0;               // seconds left of a summoned unit
    bool enemySide = false;
    bool neutral = false;     // on neither side
    bool guardMode = false;   // a guard stage placed it, or a gate set it free
    bool captionOff = false;  // its skills aren't announced
    bool removed = false;     // the unit manager takes it off the field

    // ---- Drawing: all units' prePaint, then their paint, then their postPaint ----
    virtual void prePaint() {}
    virtual void paint();
    virtual void postPaint() {}
    bool isSetNamed(std::string_view name) const { return ani && ani->name == name; }
    float setScale() const { return ani ? ani->scale : 1; }  // at which its set was loaded

    KSAnimationInfo* ani = nullptr;
    int aniIndex = 0;  // the row being drawn
    float aniSpeed = 0;
    float unitScale = 1;
    bool facingFlipped = false;
    KSTicker ticker;
    KSTicker secondTicker;

    // ---- Areas, mirrored as the unit is; null for none ----
    const _HitRectF* getRect(const AREAINFO* area) const;
    const _HitRectF* getHitRect() const { return getRect(areas[AREA_BODY]); }
    const _HitRectF* getHitRectByIdx(const KSAnimationInfo* set, int row, int frame, int index) const;
    // Whether the other's body lies in this unit's rectangle, along x. Never its own.
    bool reaches(const _HitRectF* rect, const Player& other) const;
    // Whether its own body lies in a rectangle that is placed somewhere, along x.
    bool liesIn(const _HitRectF& rect, Vec2 origin, float scale) const;
    bool spans(float x) const;     // strictly, with its body unscaled
    Vec2 randomBodyPoint() const;  // on the map
    void showHitRect() const;      // these three as a red strip, for debugging
    void showAttackRect1() const;
    void showAttackRect2() const;

    std::array<const AREAINFO*, UNIT_AREAS> areas{};  // without a range it lacks that attack

    // ---- Motions ----
    virtual void setMotion(int newMotion);  // refused while it is locked or animations are paused
    bool isDying() const { return motion == MOTION_DIE; }
    void drawMotionTaken(Vec2 place);  // by whoever carries it

    int motion = MOTION_IDLE;
    int motionPhase = 0;  // every setMotion starts it anew
    int motionRepeat = 0;
    int nextMotion = MOTION_NONE;
    bool canChangeMotion = true;
    bool autoAdvance = false;  // walks on by itself

    // ---- Movement, along x only ----
    virtual void setMove();
    virtual void checkBackMove();
    bool setPos(float x);  // true when something stopped it
    bool setAddPos(float dx) { return setPos(pos.x + dx); }
    void setScreenPos();
    bool isOnScreen() const { return screenPos.x > 0 && screenPos.x < graphics->screenWidth; }
    Vec2 gaugePos() const;  // on the screen, over its head

    Vec2 pos;  // on the map
    Vec2 screenPos;
    float savedY = 0;  // while a motion moves it up or down
    float moveSpeed = 0;
    bool retreating = false;   // walks backwards
    bool turnsToHero = false;  // when he has passed it
    float turnTimer = 0;

    // ---- Targeting: which attack comes, and when its hits are due ----
    int canAttack();  // the motion to start; may set the target
    int canEtcAttack(int attack);
    bool canMoveForAttack() const;
    bool canHit() const { return motion != MOTION_DIE && motion != MOTION_TAKEN; }
    bool isOutOfReach() const { return isHero() && motion > MOTION_DOWN; }  // he dies or casts
    void setAttackInfo(int slot, int row);
    void resetAttackInfo(int slot);  // restarts its cooldown too
    void resetDelayMotion(int attack);
    // Fires the slot's next hit when it is due on the ticker that plays aniIndex.
    bool checkHit(int slot, SkillInfo* skill) { return checkHit(slot, skill, ticker); }
    bool checkHit(int slot, SkillInfo* skill, const KSTicker& clock);

    Player* target = nullptr;
    bool invisible = false;      // to other units
    bool shotDirection = false;  // set: it is drawn facing left, its shots fly the other way

    // ---- Hits ----
    struct Damage {
        int amount = 0;
        bool critical = false;
        bool miss = false;
    };
    tagDAMAGEINFO getDamage(const SkillInfo* skill) const;     // of the current hit frame
    Damage getTotalDamage(const tagDAMAGEINFO& attack) const;  // that this unit takes
    float getDef() const;
    void setHit(Player* victim, SkillInfo* skill);
    bool addDamage(int change);                          // below 0 it hurts; true when no HP are left
    void showDamage(int change, bool critical = false);  // the number over the unit
    void heal(int amount, float effectSeconds);          // with its number and the shared effect
    void stealLife(int damageDealt);                     // the share that it absorbs
    int hpPercent() const;                               // whole ones, never below 0
    int64_t fullHp() const { return get(PLAYER_HP) + hpReserve; }  // a guild's boss may outgrow its stat
    void setFullHp(int64_t hp);
    // Sums of increases over 10000, or over 1, as one factor.
    static float getPercentStatInc(int a, int b);
    static float getPercentStatInc(float a, float b);
    static float getPercentStatIncInt(std::initializer_list<int> values);
    static float getPercentStatIncfloat(std::initializer_list<float> values);

    tagDAMAGEINFO damageInfo;  // of its last hit frame
    int lastDamage = 0;        // that it took
    bool wasHit = false;
    bool removing = false;  // can't be hurt
    float reflectRatio = 0;
    float absorbRatio = 0;
    float selfStunChance = 0;
    std::array<float, 3> classDamageFactor{1, 1, 1};  // by the attack's type

    // ---- Knockback: a time of -1 is that of the current row ----
    int getKnockBack(const Player* victim) const;
    float getKnockBackLen(float distance) const;
    void setKnockBack(float distance, float seconds);
    void setKnockBackForced(float distance, float seconds);
    void resetKnockBack();
    // What an area of this eHitKind does besides damage, unless immunity or a shield holds.
    void knockDown(int hitKind, int distance = 0);

    bool knockable = false;
    bool knockDirection = false;  // set: hits push it toward the map's right end
    bool knockActive = false;
    float knockTime = 0;
    float knockTargetX = 0;
    float knockSpeed = 0;

    // ---- Buffs ----
    void initBuff();
    void addBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage);
    void addBuff(int type, int value, int durationMs, bool withIcon);  // one that always takes
    // On this unit, or on the attacker when it is meant for its owner.
    void applyBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage, Player* attacker);
    void applyBuff(const SkillInfo& skill, const tagDAMAGEINFO* damage, Player* attacker);
    bool hasBuff(int type) const;
    bool getShieldBuffLive() const;
    bool isConfused() const { return confused; }
    bool isFrozen() const;

    std::array<Buff, 5> buffSlots;
    std::array<float, BUFF_TYPES> buffFactor{};
    // Those of its passive skills, which wait for their occasion.
    std::array<const BuffInfo*, 8> hitBuffs{};
    std::array<const BuffInfo*, 4> killBuffs{};
    std::array<const BuffInfo*, 3> lowHpBuffs{};
    const BuffInfo* rebirthBuff = nullptr;

    // ---- Gauges: its HP, its dot on the minimap, what shows over its head ----
    void initHPGauge();  // after a change of its maximum or of its role
    virtual void drawHP();
    virtual void drawMapPos();
    Vec2 getMsgPos(bool useAnchor) const;
    void drawProtectedMark();
    void showEmoticon(int row);  // only the main hero does

    float hpShown = 0;
    float hpLag = 0;  // eases toward hpShown
    float hpMax = 0;
    bool hpBarShown = false;
    bool bossGauge = false;
    bool minimapMarked = false;  // the player has to protect it

    // ---- Of the leading hero, who may be a plain unit ----
    float comboGauge = 0;  // each attack fills it, time drains it
    float comboShown = 0;
    float comboMax = 3;
    float comboTimer = 0;
    float comboTime = 2;  // seconds for a third of the gauge
    int comboCount = 0;
    float retreatTime = 0;    // seconds that he still walks back
    bool turnedBack = false;  // afterwards he looks the other way
    int footstep = 0;

protected:
    static constexpr float searchInterval = 0.5f;  // seconds between two looks for a target

    // ---- Set-up ----
    void setCooldowns();                 // those of its record, all to be waited for
    SkillInfo* attackSkill(int attack);  // 0 Attack_1, 1 Attack_2, 2 Skill_1; null for none
    SkillInfo* skillAt(int index) { return skills[index].isEmpty() ? nullptr : &skills[index]; }
    // The units of its own side and of the other, itself perhaps among them.
    std::span<Player* const> allies() const;
    std::span<Player* const> opponents() const;

    // ---- Drawing: the steps of paint, for a kind that has its own ----
    void procFrame();  // setScreenPos, procPlayer and procBuff
    void procPlayer();
    void procBuff();
    // The unit, or one of its layers, at this size on the zoomed map, in its costume and
    // with the looks of its buffs. The draw settings are as before afterwards.
    template <class Draw>
    void drawBody(float scale, bool mirrored, Draw draw);
    void setLook(float scale, bool mirrored);
    void procMainTainTime();
    void drawEmoticon();
    void drawBuffText();

    // With the sounds, effects and camera moves of a frame that has just begun. True at the
    // row's end.
    bool drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker& clock, bool visible = true);
    virtual void playFrameEvents(KSAnimationInfo* set, int row, int frame);
    FX* addFrameEffect(KSAnimationInfo* set, int row, int frame, eFrameValue value);  // null for none
    // A row of its own set where it stands; it becomes aniIndex.
    bool drawRow(int row) { return drawRow(row, ticker); }
    bool drawRow(int row, KSTicker& clock);
    bool drawLoop(int row);                              // even on a ticker that was set to play once
    bool drawFadingRow(int row, float strength = 1);     // by fadeAlpha; true once that has run out
    void drawMarker(int row, KSTicker& clock, int rgb);  // of "common_hero", at its feet

    KSGraphics* const graphics = KSGraphics::Instance();
    float fadeAlpha = 1;

    // ---- Motions ----
    virtual void startMotion(int chosen) { setMotion(chosen); }  // an answer of canAttack
    virtual void leaveMotion();                                  // undoes what only the motion's end would
    void endLockedMotion(int next);                              // a unit that was killed meanwhile dies now
    void setPhase(int phase);                                    // the main ticker starts again, to play once
    int restingMotion() const { return autoAdvance ? MOTION_WALK : MOTION_IDLE; }
    virtual bool hasHeroRows() const { return isHero(); }

    virtual void drawMotion();  // the current one
    virtual void drawMotionIdle();
    virtual void drawMotionWalk();
    virtual void drawMotionStun();
    virtual void drawMotionDown();
    virtual void drawMotionDie();
    virtual void drawMotionVictory();
    virtual void drawMotionRemove();
    void drawCheer(int firstRow, int loopingRow);

    virtual void drawMotionGen();
    virtual void drawMotionGenUnderGround();
    virtual void drawMotionGenAirGenAirborne();
    virtual void drawMotionGenOnScreen();
    virtual void drawMotionGetOff();
    virtual void drawMotionBossGen();

    virtual void drawMotionAttack_1();
    virtual void drawMotionAttack_2();
    virtual void drawMotionParasiteAttack();
    virtual void drawMotionSkill_1();
    virtual void drawMotionSkill_2();
    virtual void drawMotionSkill_3() {}
    // Plays the current phase, and returns it at its end, else PHASE_NONE. The strike follows
    // the wind-up and itself: the caller says when the recovery comes, and what after that.
    int drawAttack(const AttackPhases& phases, SkillInfo* skill);
    // True at the row's end, unless a hit has thrown the unit itself out of its motion.
    bool drawHitRow(int row, int slot, SkillInfo* skill) { return drawHitRow(row, slot, skill, ticker); }
    bool drawHitRow(int row, int slot, SkillInfo* skill, KSTicker& clock);
    void chooseNextMotion();  // after a strike: it recovers unless it strikes again

    // ---- Movement ----
    float walkStep() const;  // of this frame, along x
    float walkStep(int stepLength) const;
    void retreatFromFront(float bodyWidths);  // while it is nearer to the other side than this

    // ---- Targeting ----
    int attackRow(int slot) const { return attackInfo[slot].row; }

    float attackCheckTimer = searchInterval;
    int hitFrame = 0;

    // ---- Gauges ----
    void drawSmallBar();
    void drawMapDot(eMapDot dot);
    void drawCountdown(Vec2 centre, float left, float total, float radius);  // a pie with the seconds left

    KSTicker thirdTicker;  // of the marks at gaugePos

private:
    // ---- Motions ----
    void enterMotion();
    void startAttack(int windUpSlot);
    void startDying();
    void leaveRemains();
    void drawDescent(int fallRow, int landingRow);
    void drawDive();
    void strikeGround(int frame);
    void flyOverScreen();
    void endAttack(int next, eUnitId bomber);
    void drawSkillOfSlots(int index, SkillInfo* skill);
    void jumpOnHost();
    void drawBite();

    bool summoned = false;
    bool deathPending = false;  // it was killed while its motion was locked
    bool stunPending = false;   // Down ends in Stun

    // ---- Movement ----
    void checkTurn();
    bool isBlocked(float x);
    bool canChangePos(const Player* blocker, float x);
    bool canChangePosCheckHero(const Player* unit, float x);

    // ---- Targeting ----
    void setRandomAttack();
    bool procAttackInfo(int slot, const KSTicker& clock) { return attackInfo[slot].countDown(clock); }
    Player* findTarget(int attack, const _HitRectF* range) const;
    Player* findOpponent(const _HitRectF* range) const;  // the first that can be hit
    Player* findPatient(const _HitRectF* range) const;   // of the healer
    bool canReach(const _HitRectF* range, const Player& other) const {
        return other.canHit() && reaches(range, other);
    }
    bool mayAttack(const Player& other) const;
    void followAllies();
    int waitForCooldown();

    std::array<tagATTACKINFO, ATTACK_SLOTS> attackInfo;
    RandomAttack randomAttack;

    // ---- Attacks: what a hit of each type does ----
    void execute(const FrameHit& hit);
    void doTYPE_ATT_NORMAL(const FrameHit& hit);
    void doTYPE_ATT_ADD_BULLET(const FrameHit& hit);
    void doTYPE_ATT_ADD_EFFECT(const FrameHit& hit);
    void doTYPE_ATT_ADD_PLAYER(const FrameHit& hit);
    void doTYPE_ATT_GEN(const FrameHit& hit);
    void doTYPE_ATT_ENEMY_MOVE(const FrameHit& hit);
    void doTYPE_ATT_ENEMY_FORCED_MOVE(const FrameHit& hit);
    void doTYPE_ATT_ENEMY_TARGET_ANI_ATTACK(const FrameHit& hit);
    void gainCombo();
    void explode(const FrameHit& hit);
    void healTarget(const FrameHit& hit);
    FX* addHitEffect(const FrameHit& hit, Vec2 place);  // the frame's, as this unit's own
    void addTargetEffect(const FrameHit& hit, const _HitRectF& range);
    void fireBullet(const FrameHit& hit, const _HitRectF& muzzle, const _HitRectF* range);
    void launch(Bullet& bullet, int degrees) const;
    Vec2 aimWithin(const _HitRectF& range) const;
    void bombard(const FrameHit& hit, Vec2 place);
    void raiseWall(const FrameHit& hit);
    void doScheduleGen(const SpawnRun& run);
    void procSpawns();  // those that are due; from procPlayer
    void clearSpawns() { spawnRuns = {}; }

    std::array<SpawnRun, 8> spawnRuns;

    // ---- Hits ----
    bool dodges() const;
    bool revive();
    void fall(int knockBack);  // killed by a blow
    void applyLowHpBuffs();
    void applyHitBuffs(Player& victim, const SkillInfo* skill);
    void takeBacklash(const Player& victim, int knockBack);
    void changeHp(int change);
    void reportHpLoss();
    void heal(int amount, float effectSeconds, int effectRow);
    std::optional<float> rowSeconds() const;  // nothing for a still one
    float knockedX(float distance) const { return pos.x + (knockDirection ? distance : -distance); }
    void startKnockBack(float targetX, float seconds);

    int64_t hpReserve = 0;
    bool lowHpApplied = false;
    float hitFlash = 1;

    // ---- Buffs ----
    void applyBuffToMyTeam(const SkillInfo* skill, const _HitRectF& rect);
    bool resists(int type) const;
    void stun(int milliseconds);
    Buff* findBuffSlot(int type);
    bool setBuff(const BuffInfo& buff, const tagDAMAGEINFO* damage);  // true when it took a new slot
    void startBuff(Buff& slot, int value);
    void tickBuff(Buff& slot);
    void expireBuff(Buff& slot);
    void freeBuff(Buff& slot);
    void setConfused(bool on);
    void setBuffedSpeed();
    void addEndEffect(const Buff& slot);
    float shieldScale() const { return isHero() ? 2 * unitScale : unitScale; }
    void preDrawBuff();
    void postDrawBuff();
    void drawShield(Buff& slot);
    void drawIce(Buff& slot);
    void drawBomb(const Buff& slot, Vec2 place);
    void drawBuffIcon(Buff& slot, Vec2 place);
    void showBuffText(const BuffInfo& buff);

    bool confused = false;
    std::optional<bool> pauseBeforeFreeze;  // while it is drawn frozen
    std::string buffText;
    bool buffTextOn = false;
    bool buffTextIsLoss = false;
    float buffTextTimer = 0;

    // ---- Gauges ----
    void initBossGauge();
    void easeTrailingBar();
    void drawHeroPanel();
    void drawRightPanel();
    void drawBossFrame();
    void drawBossBar();

    const _HitRectF* gaugeRect = nullptr;
    Vec2 gaugeOffset;
    float hpBarTimer = 0;  // seconds that its small bar still shows
    float hpLagDelay = 0;
    KSTicker bossGaugeTicker;
    KSTicker arrowTicker;
    bool emoticonOn = false;
    int emoticonId = 0;
    float emoticonTimer = 0;
    KSTicker emoticonTicker;
};

template <class Draw>
void Player::drawBody(float scale, bool mirrored, Draw draw) {
    const KSDrawGuard guard(*graphics);
    preDrawBuff();
    setLook(scale, mirrored);
    draw();
    graphics->setAniCostume(0);
    postDrawBuff();
}
