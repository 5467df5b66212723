/*
 * Runs many kinds of units through the whole range of motions without an animation, to show that
 * their code copes with missing art and hands the shared draw settings back. A new unit is spawned
 * for each motion, so that none inherits the state of the one before.
 */
#include "tests/fixtures/KindTest.h"

using KindsWithoutArtTest = KindTest;

TEST_F(KindsWithoutArtTest, EachPassesThroughEveryMotionAndLeavesTheDrawSettingsAlone) {
    const auto tryOut = [this](const std::function<Player*()>& spawn) {
        for (int motion = MOTION_IDLE; motion <= MOTION_REMOVE; ++motion) {
            // An earlier motion may have decided the battle, which would change what the next unit
            // does.
            battle->setState(BATTLE_RUNNING);
            Player* const unit = spawn();
            unit->setAnimation(nullptr);
            unit->setMotion(motion);
            play(12);

            const KSDrawSettings& draw = graphics->draw;
            EXPECT_TRUE(draw.size == 1 && !draw.flip && draw.costume == 0 && draw.colorF.a == 1) << motion;
            units->calDrawOrder();
            // The field is emptied, spawned units included, before the next motion starts.
            for (Player* other : units->all()) other->removed = true;
            units->calDrawOrder();
        }
    };

    for (const int id :
         std::initializer_list<int>{ZOMBIE_TRAIN, 11002, ZOMBIE_TRUCK, ZOMBIE_GUILD_BOSS, OBJECT_ZOMBIE_GATE,
                                    OBJECT_EVENT_GATE, ZOMBIE_DROP_STONE, ZOMBIE_INFECTED1}) {
        SCOPED_TRACE(id);
        tryOut([&] { return addEnemy(id, 600); });
    }
    for (const int id :
         {OBJECT_OWN_BASE, OBJECT_ZOMBIE_BASE, OBJECT_ZOMBIE_WALL, OBJECT_HERO_WALL, OBJECT_ELECTRIC_ZONE,
          OBJECT_GAS_ZONE, OBJECT_TURRET, OBJECT_ARTILLERY, OBJECT_RESCUE_BOOTH}) {
        SCOPED_TRACE(id);
        tryOut([&] { return addObject(id, 600); });
    }
    for (const int id : {UNIT_BUS1, UNIT_CIVILIAN1, UNIT_COP}) {
        SCOPED_TRACE(id);
        tryOut([&] { return units->addGuardModePlayer(KIND_UNIT, id, 600); });
    }
}
