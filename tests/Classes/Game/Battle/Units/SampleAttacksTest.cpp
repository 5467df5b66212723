/*
 * Puts units from the design tables on the field and checks that each attack they have does
 * something useful at a given distance, side and lane. expectUse does the work: it clears the
 * field, adds the unit, leaves it a single attack, places an opponent and an injured ally, and
 * plays until there is harm, healing, a buff or a new unit. An attack without an area ends the
 * case without a check, so the tests can try the same five numbers on each unit. The last two
 * tests use the same helpers for particular heroes.
 */
#include "Classes/Game/Battle/Units/UnitSetup.h"
#include "Classes/Game/Data/DesignTables.h"
#include "tests/fixtures/KindTest.h"

// The sample's figures on their own sets: rows, areas, shots and skills have to fit together.
class SampleAttacks : public KindTest {
protected:
    static constexpr int attacks = 5;
    static constexpr float middle = 700;

    // With all its skills open, and standing still.
    Player* add(int id, bool enemySide, float x) {
        // The kind of the id decides which function of units adds it; whatever is neither hero,
        // soldier, base unit nor vehicle is added as an enemy.
        Player* unit = nullptr;
        if (DesignTables::getDataKind(id) == KIND_HERO) {
            PlayerInfo record;
            UnitSetup::fillHeroRecord(record, id, 30);
            unit = units->addHero(record, Vec2{x, 500}, true, enemySide);
        } else if (DesignTables::getDataKind(id) == KIND_UNIT) {
            unit = units->addArmy(id, 1, Vec2{x, 500}, enemySide, 4);
        } else if (DesignTables::getDataKind(id) == KIND_BASE_UNIT) {
            unit = units->addBarricade(id, 1, enemySide);
        } else if (DesignTables::getDataKind(id) == KIND_VEHICLE) {
            addHeroDummy(x);
            unit = units->mainHero = units->addVehicle(id, 1);
            unit->invisible = false;
            unit->autoAdvance = true;
        } else {
            unit = addEnemy(id, x);
            // addEnemy isn't told a side, so it is set afterwards. That way a zombie can also
            // fight for the player, facing right.
            UnitSetup::setSide(*unit, enemySide, UnitSetup::Drawn::FacingLeft);
        }
        unit->setMotion(MOTION_WALK);
        // Barricades and vehicles are added without a position, so it is set here for all kinds.
        // Without speed the unit keeps the distance that the test has chosen.
        unit->pos = {x, 500};
        unit->moveSpeed = 0;
        return toughen(unit);
    }

    // It uses this attack now, and no other.
    static void allowOnly(Player& unit, int attack) {
        dummy(&unit);
        // The attack is ready now, but its next use is 100 s away, far longer than a case lasts.
        // The attack number is added to the first timer here and to the first area in expectUse,
        // so both enums have to list the attacks in the same order.
        unit.setDelay(UNIT_TIMER_ATTACK1 + attack, 100, true);
        unit.setDelayLeft(UNIT_TIMER_ATTACK1 + attack, 0);
    }

    void clearField() {
        // Places in this list can be empty. Units are only marked here, so calDrawOrder has to
        // come after the loop.
        for (const auto& unit : units->units) {
            if (unit) unit->removed = true;
        }
        battle->effects->removeAll();
        battle->bullets->removeAll();
        units->calDrawOrder();
    }

    static bool isBuffed(const Player& unit) { return std::ranges::any_of(unit.buffSlots, &Buff::active); }

    // With an opponent at this share of its range and so far below it on the ground, and an injured ally
    // behind it.
    void expectUse(int id, bool enemySide, int attack, float share, float below = 0) {
        SCOPED_TRACE(testing::Message() << id << (enemySide ? " to the left" : " to the right") << ", attack "
                                        << attack << " at " << share << ", " << below << " below");
        clearField();
        Player& unit = *add(id, enemySide, middle);
        const _HitRectF* const range = unit.getRect(unit.areas[AREA_ATTACK_1 + attack]);
        if (!range) return;

        allowOnly(unit, attack);
        // The reach is the edge of the area farther from the unit. With x = -50 and a width of 300
        // the edges are 50 and 250 away, so the reach is 250; at scale 1 and a share of 0.1 the
        // opponent stands at 725, or at 675 for a unit facing left.
        const float reach = std::max(std::abs(range->x), std::abs(range->x + range->width));
        Player& opponent =
            *dummy(add(soldier, !enemySide, middle + (enemySide ? -reach : reach) * unit.unitScale * share));
        opponent.pos.y += below;
        Player& ally = *dummy(add(soldier, enemySide, middle + (enemySide ? 60 : -60)));
        const int injured = ally.get(PLAYER_HP) / 2;
        ally.set(PLAYER_HP, injured);
        play(1);

        // Counted after the first frame, so that only units which appear later pass as brought by
        // the attack.
        const int count = units->unitCount();
        const auto isHarmed = [&] { return opponent.hpPercent() < 100; };
        const auto hasWorked = [&] {
            return isHarmed() || ally.get(PLAYER_HP) > injured || isBuffed(unit) ||
                   units->unitCount() > count;
        };
        EXPECT_TRUE(playUntil(hasWorked, 4));
        // Helping the ally is optional, harming it is not allowed. A buff on the opponent is
        // accepted only together with damage.
        EXPECT_GE(ally.get(PLAYER_HP), injured);
        EXPECT_TRUE(isHarmed() || !isBuffed(opponent));
    }
};

TEST_F(SampleAttacks, EachWorksInBothDirectionsFromCloseByToTheEndOfItsRange) {
    const int heroes[] = {1, 2, 3, 4, 5, 6, 7, 8};
    const int army[] = {1013, 1014, 1015, 1016, 1017, 1019, 1020, 1033, 1042, 1044, 1045, 1050, 1057, 1058};
    const int zombies[] = {10001, 10003, 10026, 10027, 10052, 10055, 10073,
                           11001, 11002, 11004, 11006, 11007, 13004};
    // The lists differ in length, so they are handled as spans. These own nothing, which is why
    // the arrays above are named variables that outlive the loop. It makes 35 ids * 5 attacks * 2
    // sides * 2 distances = 700 cases.
    for (const std::span<const int> ids :
         std::initializer_list<std::span<const int>>{heroes, army, zombies}) {
        for (const int id : ids) {
            for (int attack = 0; attack < attacks; ++attack) {
                for (const bool enemySide : {false, true}) {
                    for (const float share : {0.1f, 1.0f}) expectUse(id, enemySide, attack, share);
                }
            }
        }
    }
}

// They don't step aside for whoever bites them, from this share of their range on and from any lane.
TEST_F(SampleAttacks, TowersAndMachinesHitEvenThoseAtTheirFeet) {
    const struct {
        std::vector<int> ids;
        float nearest;
        float farthestLane;
    } cases[] = {
        {{OBJECT_BASE_TOWER1, OBJECT_BASE_TOWER2}, 0.05f, 125},
        {{OBJECT_TURRET}, 0.1f, 125},
        {{4001, 4002, 4003}, 0.05f, 65},
        {{11002, 11011, 11020, 12001, 16001}, 0.05f, 65},
    };
    for (const auto& c : cases) {
        for (const int id : c.ids) {
            const bool enemySide = DesignTables::getDataKind(id) == KIND_ZOMBIE;
            for (int attack = 0; attack < attacks; ++attack) {
                // For the towers this means shares of 0.05, 0.15, 0.5 and 1, each in the lanes
                // 375, 500 and 625.
                for (const float share : {c.nearest, 0.1f + c.nearest, 0.5f, 1.0f}) {
                    for (const float lane : {-c.farthestLane, 0.0f, c.farthestLane})
                        expectUse(id, enemySide, attack, share, lane);
                }
            }
        }
    }
}

TEST_F(SampleAttacks, TheBoxerBringsHisCloneAndTheEngineerHerWall) {
    for (const auto& [hero, brought, count] : {std::array{7, 7, 2}, {8, int{OBJECT_HERO_WALL}, 1}}) {
        clearField();
        allowOnly(*add(hero, false, middle), 2);
        addZombieDummy(middle + 100);
        playSeconds(2);
        // The count takes in the hero himself: the boxer and his clone share the id 7 and make 2,
        // while the wall has an id of its own and makes 1.
        EXPECT_EQ(countOf(brought), count) << hero;
    }
}

TEST_F(SampleAttacks, TheFinishersOfThoseWhoShootSetOffTheirPassiveSkills) {
    for (const auto& [id, buff] :
         {std::pair{2, BUFF_ATT_FLAME}, {3, BUFF_ATT_FREEZE}, {5, BUFF_ATT_POISON}}) {
        clearField();
        Player& hero = *add(id, false, middle);
        for (const int skill : {0, 1, 2}) hero.setSkillTimer(skill, nullptr, false);
        // The passive skill is the last in the list. Its chance is raised so that the result
        // doesn't hang on luck, and the full gauge makes the finisher due.
        hero.skills.back().buffs[0].set(BUFF_STAT_CHANCE, 10000);
        hero.comboGauge = hero.comboMax;
        const Player& zombie = *addZombieDummy(middle + 250);
        EXPECT_TRUE(playUntil([&] { return zombie.hasBuff(buff); }, 2)) << id;
    }
}
