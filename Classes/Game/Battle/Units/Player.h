#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <optional>
#include <span>
#include <string>

#include "Classes/Game/Battle/FrameValues.h"
#include "Classes/Game/Battle/Units/Buff.h"
#include "Classes/Game/Battle/Units/DelayInfo.h"
#include "Classes/Game/Battle/Units/UnitId.h"
#include "Classes/Game/Battle/tagATTACKINFO.h"
#include "Classes/Game/Data/PlayerInfo.h"
#include "engine/drawing/KSGraphics.h"

class Bullet;
class FX;

// Their order matters: much is refused from a certain motion on.
enum eMotion {
    MOTION_NONE = -1,  // an answer of canAttack: nothing new
    MOTION_IDLE = 0,
    MOTION_WALK = 1,
    MOTION_TO_BUS = 2,  // heroes in automatic play
    MOTION_TO_RESCUE = 3,
    MOTION_ATTACK_1 = 4,
    MOTION_ATTACK_2 = 5,
    MOTION_COMBO = 6,
    MOTION_PARASITE = 7,
    MOTION_STUN = 8,
    MOTION_DOWN = 9,
    MOTION_DIE = 10,
    MOTION_AFTER_DEATH = 11,
    MOTION_SKILL_1 = 12,
    MOTION_SKILL_2 = 13,
    MOTION_SKILL_3 = 14,
    MOTION_GEN = 15,  // it appears
    MOTION_GEN_UNDERGROUND = 16,
    MOTION_GEN_AIRBORNE = 17,
    MOTION_GEN_ON_SCREEN = 18,
    MOTION_TAKEN = 19,  // carried by another unit
    MOTION_GET_OFF = 20,
    MOTION_VEHICLE_ARRIVES = 21,
    MOTION_BOARD = 22,
    MOTION_VEHICLE_STARTS = 23,
    MOTION_VEHICLE_WAITS = 24,
    MOTION_BOSS_GEN = 25,
    MOTION_VICTORY = 26,
    MOTION_REMOVE = 27,
    MOTION_OFF_SCREEN = 28,  // a hero who waits for his entrance
};

// The motionPhase of an attack.
enum eAttackPhase { PHASE_NONE = -1, PHASE_WIND_UP = 0, PHASE_STRIKE = 1, PHASE_RECOVERY = 2 };

// Those of a death, and of an entrance over the screen's glass.
enum eDeathPhase { DEATH_FALLS = 0, DEATH_FADES = 1 };
enum eGenOnScreenPhase { GEN_ON_SCREEN_STARTS = 0, GEN_ON_SCREEN_WAITS = 1, GEN_ON_SCREEN_LANDED = 2 };

// How an army unit is built, its PLAYER_SUBTYPE. Any other number is one of the zombies
// that fight for the player.
enum eUnitType { UNIT_TYPE_HERO = 0, UNIT_TYPE_SOLDIER = 1 };

// What its countdowns are for.
enum eUnitTimer {
    UNIT_TIMER_STUN = 0,
    UNIT_TIMER_ATTACK1 = 2,  // two attacks and three skills can be used again
    UNIT_TIMER_ATTACK2 = 3,
    UNIT_TIMER_SKILL1 = 4,
    UNIT_TIMER_SKILL2 = 5,
    UNIT_TIMER_SKILL3 = 6,
    UNIT_TIMERS = 7,
};

// Each holds the hits of one row of the unit's set.
enum eAttackSlot {
    SLOT_NONE = -1,
    SLOT_ATTACK_1 = 0,
    SLOT_ATTACK_2 = 1,
    SLOT_COMBO = 2,
    SLOT_SKILL = 3,  // these three for each of the three skills
    SLOT_SKILL_WIND_UP = 6,
    SLOT_SKILL_RECOVERY = 9,
    SLOT_ATTACK_1_WIND_UP = 12,
    SLOT_ATTACK_2_WIND_UP = 13,
    SLOT_COMBO_WIND_UP = 14,
    ATTACK_SLOTS = 15,
};

// The frames of "game_ui"'s minimap row.
enum eMapDot { DOT_HERO = 2, DOT_ENEMY = 3, DOT_ALLY = 4, DOT_BOSS = 5, DOT_PROTECTED = 6, DOT_CIVILIAN = 7 };

// A unit on the battlefield: a hero, an army unit, a zombie, a building or an item. It is
// simulated while it is drawn: each motion plays rows of its set, fires the hits that their
// frames carry and chooses the next motion at a row's end. Its stats have the slots of the
// record that it was made from. Its set, and any row or area of that, may be missing.
class Player : public Stat, public DelayInfo {
public:
    Player();
    virtual ~Player() = default;

    virtual void init(const PlayerInfo& record, KSAnimationInfo* set, Vec2 position);
    void setAnimation(KSAnimationInfo* set);  // with its areas
    void setStatFactors();                    // after a change of speeds or resistances

    // ---- A frame: all units' prePaint, then their paint, then their postPaint ----
    virtual void prePaint() {}
    virtual void paint();
    virtual void postPaint() {}

    // Does nothing while the motion is locked or animations are paused.
    virtual void setMotion(int newMotion);

    int id() const { return get(PLAYER_ID); }
    int kind() const { return get(PLAYER_KIND); }  // eDataKind
    bool isHero() const { return kind() == KIND_HERO; }
    bool isMainHero() const;
    bool isDying() const { return motion == MOTION_DIE; }
    int hpPercent() const;  // whole ones, never below 0
    bool isSetNamed(std::string_view name) const { return ani && ani->name == name; }
    float setScale() const { return ani ? ani->scale : 1; }  // at which its set was loaded

    // ---- Areas, mirrored as the unit is; null for none ----
    const _HitRectF* getRect(const AREAINFO* area) const;
    const _HitRectF* getHitRect() const { return getRect(areas[AREA_BODY]); }
    const _HitRectF* getHitRectByIdx(const KSAnimationInfo* set, int row, int frame, int index) const;
    // Whether the other's body lies in this unit's rectangle, along x. Never its own.
    bool reaches(const _HitRectF* rect, const Player& other) const;
    // Whether its own body lies in a rectangle that is placed somewhere, along x.
    bool liesIn(const _HitRectF& rect, Vec2 origin, float scale) const;
    Vec2 randomBodyPoint() const;  // on the map
    // Whether x lies strictly within this unit's body, unscaled.
    bool spans(float x) const;
    void showHitRect();
    void showAttackRect1();
    void showAttackRect2();

    // ---- Choosing and timing attacks ----
    int canAttack();  // the motion to start; may set the target
    int canEtcAttack(int attack);
    bool canMoveForAttack() const;
    bool canHit() const { return motion != MOTION_DIE && motion != MOTION_TAKEN; }
    bool isOutOfReach() const { return isHero() && motion > MOTION_DOWN; }  // he dies or casts
    void setAttackInfo(int slot, int row);
    void resetAttackInfo(int slot);  // restarts its cooldown too
    void resetDelayMotion(int attack);
    // It uses an open skill by itself whenever that has cooled down; else the timer stands.
    void setSkillTimer(int index, const SkillInfo* skill, bool byItself);
    // Fires the slot's next hit when it is due on the ticker that plays aniIndex.
    bool checkHit(int slot, SkillInfo* skill) { return checkHit(slot, skill, ticker); }
    bool checkHit(int slot, SkillInfo* skill, const KSTicker& clock);

    // ---- Hits and damage ----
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
    int64_t fullHp() const { return get(PLAYER_HP) + hpReserve; }  // a guild's boss may outgrow its stat
    void setFullHp(int64_t hp);
    void stealLife(int damageDealt);                     // the share that it absorbs
    // What an area of this eHitKind does besides damage, unless immunity or a shield holds.
    void knockDown(int hitKind, int distance = 0);

    // ---- Knockback: a time of -1 is that of the current row ----
    int getKnockBack(const Player* victim) const;
    float getKnockBackLen(float distance) const;
    void setKnockBack(float distance, float seconds);
    void setKnockBackForced(float distance, float seconds);
    void resetKnockBack();

    // Sums of increases over 10000, or over 1, as one factor.
    static float getPercentStatInc(int a, int b);
    static float getPercentStatInc(float a, float b);
    static float getPercentStatIncInt(std::initializer_list<int> values);
    static float getPercentStatIncfloat(std::initializer_list<float> values);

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

    // ---- Movement, along x only ----
    virtual void setMove();
    virtual void checkBackMove();
    bool setPos(float x);  // true when something stopped it
    bool setAddPos(float dx) { return setPos(pos.x + dx); }
    void setScreenPos();
    bool isOnScreen() const { return screenPos.x > 0 && screenPos.x < graphics->screenWidth; }

    // ---- Gauge, minimap and emoticons ----
    void initHPGauge();  // after a change of its maximum or of its role
    virtual void drawHP();
    virtual void drawMapPos();
    Vec2 getMsgPos(bool useAnchor) const;
    Vec2 gaugePos() const;       // on the screen
    void drawProtectedMark();    // there
    void showEmoticon(int row);  // only the main hero does
    void drawMotionTaken(Vec2 place);

    // ---- State ----
    int motion = MOTION_IDLE;
    int aniIndex = 0;     // the row being drawn
    int motionPhase = 0;  // every setMotion starts it anew
    int motionRepeat = 0;
    int nextMotion = MOTION_NONE;
    Player* target = nullptr;
    Vec2 pos;  // on the map
    Vec2 screenPos;
    float savedY = 0;    // while a motion moves it up or down
    float lifeTime = 0;  // seconds left of a summoned unit
    float turnTimer = 0;

    bool canChangeMotion = true;
    bool autoAdvance = false;  // walks on by itself
    bool facingFlipped = false;
    bool turnsToHero = false;
    bool enemySide = false;
    bool neutral = false;  // on neither side
    bool knockable = false;
    bool knockDirection = false;  // set: hits push it toward the map's right end
    bool shotDirection = false;   // set: it is drawn facing left, its shots fly the other way
    bool removed = false;         // the unit manager takes it off the field
    bool removing = false;        // can't be hurt
    bool invisible = false;       // to other units
    bool wasHit = false;
    bool retreating = false;     // walks backwards
    bool minimapMarked = false;  // the player has to protect it
    bool guardMode = false;      // a guard stage placed it
    bool captionOff = false;     // its skills aren't announced
    bool spawnedOnEnemySide() const { return enemySide != isConfused(); }

    // ---- What its stats give ----
    float unitScale = 1;
    float moveSpeed = 0;
    float aniSpeed = 0;
    float reflectRatio = 0;
    float absorbRatio = 0;
    float selfStunChance = 0;
    std::array<float, 3> classDamageFactor{1, 1, 1};  // by the attack's type

    // ---- Its set ----
    KSAnimationInfo* ani = nullptr;
    std::array<const AREAINFO*, UNIT_AREAS> areas{};  // without a range it lacks that attack
    KSTicker ticker;
    KSTicker secondTicker;
    KSTicker thirdTicker;  // marks over it

    // ---- Skills, and the buffs of passive ones that wait for their occasion ----
    std::array<SkillInfo, 6> skills;  // three active ones, three passive
    std::array<const BuffInfo*, 8> hitBuffs{};
    std::array<const BuffInfo*, 4> killBuffs{};
    std::array<const BuffInfo*, 3> lowHpBuffs{};
    const BuffInfo* rebirthBuff = nullptr;
    std::array<Buff, 5> buffSlots;
    std::array<float, BUFF_TYPES> buffFactor{};
    tagDAMAGEINFO damageInfo;  // of its last hit frame
    int lastDamage = 0;        // that it took

    bool knockActive = false;
    float knockTime = 0;
    float knockTargetX = 0;
    float knockSpeed = 0;

    // ---- HP gauge: hpLag eases toward hpShown ----
    float hpShown = 0;
    float hpLag = 0;
    float hpMax = 0;
    bool hpBarShown = false;
    bool bossGauge = false;
    Vec2 gaugeOffset;

    // ---- Heroes: each attack fills the combo gauge, time drains it ----
    float comboGauge = 0;
    float comboShown = 0;
    float comboMax = 3;
    float comboTimer = 0;
    float comboTime = 2;  // seconds for a third of the gauge
    int comboCount = 0;

    // The player walks them back, and afterwards they look the other way.
    bool turnedBack = false;
    float retreatTime = 0;  // seconds left
    int footstep = 0;

protected:
    // ---- For the kinds' own paint ----
    void setCooldowns();  // those of its record, all to be waited for
    void procFrame();  // setScreenPos, procPlayer and procBuff
    void procPlayer();
    void procBuff();
    void preDrawBuff();
    void postDrawBuff();
    void procMainTainTime();
    void drawEmoticon();
    void drawBuffText();

    // Draws the unit, or one of its layers, at this size on the zoomed map, in its costume
    // and with the looks of its buffs. The draw settings are as before afterwards.
    template <class Draw>
    void drawBody(float scale, bool mirrored, Draw draw) {
        const KSDrawGuard guard(*graphics);
        preDrawBuff();
        setLook(scale, mirrored);
        draw();
        graphics->setAniCostume(0);
        postDrawBuff();
    }
    void setLook(float scale, bool mirrored);

    // With the sounds, effects and camera moves of a frame that has just begun. True at the
    // row's end.
    bool drawAni(KSAnimationInfo* set, Vec2 place, int row, KSTicker& clock, bool visible = true);
    virtual void playFrameEvents(KSAnimationInfo* set, int row, int frame);
    // A row of its own set where it stands; it becomes aniIndex.
    bool drawRow(int row) { return drawRow(row, ticker); }
    bool drawRow(int row, KSTicker& clock);
    bool drawLoop(int row);                           // even on a ticker that was set to play once
    void setPhase(int phase);                         // the main ticker starts again, to play once
    bool drawFadingRow(int row, float strength = 1);  // by fadeAlpha; true once that has run out
    // The effect of one of the frame's two effect values, null for none.
    class FX* addFrameEffect(KSAnimationInfo* set, int row, int frame, eFrameValue value);

    // ---- Attacks: a wind-up, a strike that may repeat, a recovery ----
    struct AttackPhase {
        int row = 0;
        int slot = SLOT_NONE;  // whose hits it fires
    };
    using AttackPhases = std::array<AttackPhase, 3>;
    static AttackPhases phasesAround(int strikeRow, int slot);  // only the strike hits
    // Plays the current phase, and returns it at its end, else PHASE_NONE. The strike follows
    // the wind-up and itself: the caller says when the recovery comes, and what after that.
    int drawAttack(const AttackPhases& phases, SkillInfo* skill);
    // True at the row's end, unless a hit has thrown the unit itself out of its motion.
    bool drawHitRow(int row, int slot, SkillInfo* skill) { return drawHitRow(row, slot, skill, ticker); }
    bool drawHitRow(int row, int slot, SkillInfo* skill, KSTicker& clock);
    void chooseNextMotion();  // after a strike: it recovers unless it strikes again

    // ---- Motions ----
    virtual void startMotion(int chosen) { setMotion(chosen); }  // an answer of canAttack
    virtual bool hasHeroRows() const { return isHero(); }
    int restingMotion() const { return autoAdvance ? MOTION_WALK : MOTION_IDLE; }
    void endLockedMotion(int next);           // a unit that was killed meanwhile dies now
    void retreatFromFront(float bodyWidths);  // while it is nearer to the other side than this
    virtual void drawMotion();                // the current one
    virtual void drawMotionIdle();
    virtual void drawMotionWalk();
    virtual void drawMotionAttack_1();
    virtual void drawMotionAttack_2();
    virtual void drawMotionParasiteAttack();
    virtual void drawMotionStun();
    virtual void drawMotionDown();
    virtual void drawMotionDie();
    virtual void drawMotionSkill_1();
    virtual void drawMotionSkill_2();
    virtual void drawMotionSkill_3() {}
    virtual void drawMotionGen();
    virtual void drawMotionGenUnderGround();
    virtual void drawMotionGenAirGenAirborne();
    virtual void drawMotionGenOnScreen();
    virtual void drawMotionGetOff();
    virtual void drawMotionBossGen();
    virtual void drawMotionVictory();
    virtual void drawMotionRemove();
    void drawCheer(int firstRow, int loopingRow);

    // The units of its own side and of the other, itself perhaps among them.
    std::span<Player* const> allies() const;
    std::span<Player* const> opponents() const;
    int attackRow(int slot) const { return attackInfo[slot].row; }
    SkillInfo* attackSkill(int attack);  // 0 Attack_1, 1 Attack_2, 2 Skill_1; null for none
    SkillInfo* skillAt(int index) { return skills[index].isEmpty() ? nullptr : &skills[index]; }
    float walkStep() const;              // of this frame, along x
    float walkStep(int stepLength) const;

    // A pie that runs out, with the seconds left.
    void drawCountdown(Vec2 centre, float left, float total, float radius);
    void drawSmallBar();
    void drawMapDot(eMapDot dot);
    // Rows of "common_hero" at its feet, in a colour.
    void drawMarker(int row, KSTicker& clock, int rgb);

    KSGraphics* const graphics = KSGraphics::Instance();
    float fadeAlpha = 1;
    float attackCheckTimer = 0.5f;  // to its next search for a target
    int hitFrame = 0;
    bool stunPending = false;  // Down ends in Stun
    float hitFlash = 1;
    float hpBarTimer = 0;
    float hpLagDelay = 0;
    const _HitRectF* gaugeRect = nullptr;

private:
    // ---- Frame and motions ----
    void chooseRandomAttack();
    void checkTurn();
    void leaveMotion();
    void enterMotion();
    void startAttack(int windUpSlot);
    void startDying();
    bool isSummoned() const { return summoned || lifeTime > 0; }
    void leaveRemains();
    void dropItem();
    void endAttack(int next, eUnitId bomber);
    void leapAtOpponent();
    void drawSkillOfSlots(int index, SkillInfo* skill);
    void jumpOnHost();
    void drawBite();
    void drawDescent(int fallRow, int landingRow);
    void drawDive();
    void strikeGround(int frame);
    void flyOverScreen();
    void showRect(const AREAINFO* area);

    bool summoned = false;      // also once its time is over
    bool deathPending = false;  // it was killed while its motion was locked

    // ---- Movement ----
    bool isBlocked(float x);
    void keepWithinArena();
    void checkEdges(bool movesLeft);
    bool canChangePos(const Player* blocker, float x);
    bool canChangePosCheckHero(const Player* unit, float x);

    // ---- Gauge and emoticons ----
    bool hasRightPanel() const;
    void initBossGauge();
    void easeTrailingBar();
    void drawLeftPortrait(Vec2 offset, float size);
    void drawHeroPanel();
    void drawBasePanel();
    void drawRightPanel();
    void drawBossFrame();
    void drawBossBar();
    std::optional<Vec2> minimapPos() const;
    void drawMapFace(int faceRow, eMapDot dot);
    void drawEdgeArrow(int faceRow, float faceSize);

    KSTicker arrowTicker;
    KSTicker bossGaugeTicker;
    KSTicker emoticonTicker;
    bool emoticonOn = false;
    int emoticonId = 0;
    float emoticonTimer = 0;

    // ---- Attack timing ----
    // Some bosses choose among several rows for one of their attacks.
    struct RandomAttack {
        int motion = MOTION_NONE;
        int count = 0;
        std::array<int, 3> rows{};
    };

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

    // ---- What each attack type does ----
    struct Hit {
        int value(eFrameValue which) const { return frame.props[which]; }
        int type() const { return value(FRAME_ATTACK_TYPE); }
        int targets() const { return value(FRAME_TARGETS) != 0 ? value(FRAME_TARGETS) : 999; }
        float effectScale() const { return value(FRAME_EFFECT_SCALE) / 10000.0f; }

        int slot;
        const FRAMEINFO& frame;
        const _HitRectF& rect;  // its first area
        SkillInfo* skill;       // never an empty one
    };
    // What a spawning attack has still to bring.
    struct SpawnRun {
        int frame = 0;  // of the hit that started it
        int left = 0;
        float timer = 0;
        float interval = 0;
        int id = 0;
        int level = 0;
        float offset = 0;  // of the stretch where they appear
        float width = 0;
        float lifeTime = 0;
        bool enemySide = false;
    };

    void doTYPE_ATT_NORMAL(const Hit& hit);
    void doTYPE_ATT_ADD_BULLET(const Hit& hit);
    void doTYPE_ATT_ADD_EFFECT(const Hit& hit);
    void doTYPE_ATT_ADD_PLAYER(const Hit& hit);
    void doTYPE_ATT_GEN(const Hit& hit);
    void doTYPE_ATT_ENEMY_MOVE(const Hit& hit);
    void doTYPE_ATT_ENEMY_FORCED_MOVE(const Hit& hit);
    void doTYPE_ATT_ENEMY_TARGET_ANI_ATTACK(const Hit& hit);
    void execute(const Hit& hit);
    void gainCombo();
    void explode(const Hit& hit);
    void healTarget(const Hit& hit);
    FX* addHitEffect(const Hit& hit, Vec2 place);  // the frame's, as this unit's own
    void addTargetEffect(const Hit& hit, const _HitRectF& range);
    void fireBullet(const Hit& hit, const _HitRectF& muzzle, const _HitRectF* range);
    void launch(Bullet& bullet, int degrees) const;
    Vec2 aimWithin(const _HitRectF& range) const;
    void bombard(const Hit& hit, Vec2 place);
    void raiseWall(const Hit& hit);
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
};
