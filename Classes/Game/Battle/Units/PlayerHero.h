#pragma once

#include <array>

#include "Classes/Game/Battle/Units/Player.h"

// A hero, a unit or zombie built like one, or the player's vehicle. It is played by hand or
// plays by itself, has three skills and a combo attack, looks after those whom the stage
// has it escort, and boards the vehicle.
class PlayerHero : public Player {
public:
    void prePaint() override;
    void paint() override;
    void postPaint() override;
    void setMove() override;
    void checkBackMove() override;

    bool doSkill(int index);  // false when he is busy or lacks it

    // Three active skills, then three passive ones, among his own; null for none.
    std::array<SkillInfo*, 6> skillTable{};
    int currentSkill = 0;
    float driveInX = 0;  // a vehicle: where it stops

private:
    static constexpr float footstepInterval = 0.2f;  // seconds

    // The steps of the tutorial that teaches skills and the vehicle.
    static constexpr int battleTutorial = 2;
    enum TutorialStep { STEP_USE_SKILL = 11, STEP_BOARD = 29 };

    // ---- A frame ----
    void playFrameEvents(KSAnimationInfo* set, int row, int frame) override;
    void startMotion(int chosen) override;
    bool hasHeroRows() const override { return true; }
    void drainCombo();
    void drawHeroMarker(int row, KSTicker& clock);
    void drawCaption();
    bool isTutorialAt(TutorialStep step) const;

    // ---- Motions ----
    void leaveMotion() override;
    void drawMotion() override;
    void drawMotionWalk() override;
    void drawMotionGen() override;
    void drawMotionVictory() override;
    void drawMotionDie() override;
    void drawMotionRemove() override;
    void drawMotionGetOff() override;
    int walkRow() const;
    void lookAhead();
    void procFootsteps();
    void procRetreat();

    // ---- Attacks and skills ----
    void drawMotionAttack_1() override;
    void drawMotionAttack_2() override;
    void drawMotionAttack_3();
    void drawPlainAttack(int row, int slot);
    void spendCombo();
    void announceSkill();
    void drawSkill();
    int drawSkillDefault(int repeat);  // returns the phase that has just ended
    void drawSkillDefaultDummy() { drawSkillDefault(1); }
    void drawSkill2004();
    void drawSkill2005();
    int drawSkillPhases();

    // ---- Escort, in automatic play: each gives the goal, and sends him there when it is far ----
    const Player* busGuardProc();
    const Player* rescueModeProc();
    bool isEscorting() const;
    void followGoal(const Player& goal, float distance, int walk);
    void drawMotionComeCloseBus();
    void drawMotionCitizenRescue();
    void walkToGoal(float distance);

    // ---- The vehicle ----
    void drawMotionGenVehicle();
    void drawMotionVehicleReady();
    void drawMotionRideVehicle();
    void drawMotionVehicleReadyOk();
    void dropRider();

    KSTicker underMarkerTicker;
    KSTicker overMarkerTicker;
    float footstepTimer = footstepInterval;
    bool captionOn = false;
    KSTicker captionTicker;
    bool channelling = false;            // he keeps up a skill
    float channelTime = 0;               // seconds left of that
    const Player* escortGoal = nullptr;  // of this frame only
    float escortWait = 0;                // seconds until he follows it again
};
