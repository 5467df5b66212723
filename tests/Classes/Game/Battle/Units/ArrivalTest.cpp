/*
 * Brings units onto the field in six ways, for either side where the way allows it, and checks
 * that exactly one arrives and stands between the two bases. Effects, spawning hits, a dying
 * zombie and a stage enemy with a companion are the sources. Whoever brought the newcomer is
 * marked as removed or leaves by itself, so that only the newcomer is counted.
 */
#include <functional>

#include "tests/fixtures/CombatTest.h"

// Those who come onto the field beside or instead of another unit.
class ArrivalTest : public CombatTest {
protected:
    // The unit comes out of the effect, so time runs until no effect is left.
    void hatch(float x, bool forPlayer) {
        set.name = "zombie_63";
        FX& egg = *battle->effects->addFX(FX_NORMAL, &set, 11, FX::playOnce, {x, 500}, 1);
        egg.hitsOwnSide = !forPlayer;
        egg.flip = forPlayer;
        playUntil([this] { return effectCount() == 0; });
    }
    // An id of 0 leaves the choice of the newcomer to the set's name, as the two hero ways do. The
    // bringer is dropped at the end by calDrawOrder, or two units would be counted.
    void bring(float x, bool forPlayer, int attackType, int id = 0) {
        letHit(attackType).props[FRAME_SPAWN_ID] = id;
        Player& unit = addUnit(x, !forPlayer);
        unit.set(PLAYER_KIND, KIND_HERO);
        unit.set(PLAYER_LEVEL, 1);
        unit.facingFlipped = !forPlayer;
        SkillInfo skill = skillOf({});
        skill.set(SKILL_ID, 2019);
        strike(unit, &skill);
        unit.removed = true;
        units->calDrawOrder();
    }
};

TEST_F(ArrivalTest, BothSidesCanMeetWhoeverComesBesideAnother) {
    const std::function<void(float x, bool forPlayer)> ways[] = {
        [&](float x, bool) {
            units->addStageEnemy(10134, Vec2{x, 500})->removed = true;
            units->calDrawOrder();
        },
        [&](float, bool) {  // he walks on to the map's end before he turns
            Player* const infected = units->addStageEnemy(ZOMBIE_INFECTED1, Vec2{0, 500});
            infected->setMotion(MOTION_DIE);
            playUntil([&] { return !isOnField(infected); });
        },
        [&](float x, bool forPlayer) { hatch(x, forPlayer); },
        [&](float x, bool forPlayer) { bring(x, forPlayer, ATTACK_SPAWN, forPlayer ? 1013 : 10001); },
        [&](float x, bool forPlayer) {
            set.name = "hero7";
            bring(x, forPlayer, ATTACK_CLONE);
        },
        [&](float x, bool forPlayer) {
            set.name = "hero10";
            bring(x, forPlayer, ATTACK_SPAWN);
        },
    };
    map->mapWidth = 1400;  // all in view
    const Player& ownBase = *units->addBarricade(OBJECT_OWN_BASE, 1, false);
    const Player& otherBase = *units->addBarricade(OBJECT_OWN_BASE, 1, true);
    // The inner edges of both bases, between which a unit can be met.
    const float left = ownBase.pos.x + ownBase.getHitRect()->x + ownBase.getHitRect()->width;
    const float right = otherBase.pos.x + otherBase.getHitRect()->x;

    for (const auto& come : ways) {
        const auto way = &come - ways;
        for (const bool forPlayer : {false, true}) {
            // One step from the opponent's base is the hardest place: a newcomer put 150 ahead of
            // its bringer would land behind that edge.
            come(forPlayer ? right - 1 : left + 1, forPlayer);
            int arrived = 0;
            for (const auto& unit : units->units) {
                if (!unit || unit->neutral || unit->kind() == KIND_BASE_UNIT) continue;
                EXPECT_GE(unit->pos.x, left) << way;
                EXPECT_LE(unit->pos.x, right) << way;
                // Clears the field for the next way, since the count starts again at zero.
                unit->removed = true;
                ++arrived;
            }
            EXPECT_EQ(arrived, 1) << way;
            units->calDrawOrder();
        }
    }
}
