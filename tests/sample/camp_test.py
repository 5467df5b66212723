"""What happens to a camp while its owner is away: attacks, and errands."""

import random
import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

import progress
from account import hashed
from advanced import advanced_account
from answers.camp import be_raided, end_mission, revenge, start_mission
from belongings import Attack, mission_id
from design import MATERIAL_1
from fields import Fields, Request
from messages import RequestId
from power import power_of
from server import answers_to
from session import Session
from world import World

# Of the advanced account's fighters, as the client lists them.
POWERS = {1: 1083, 2: 977, 3: 929, 1013: 254, 1014: 221, 1015: 401, 1016: 196, 1017: 258, 1019: 416}


class CampTest(unittest.TestCase):
    def setUp(self) -> None:
        random.seed(1)
        self.world = World(fixed_time=0)
        self.account = advanced_account(1, "", "", 0, self.world.now())
        self.session = Session(self.world, None, self.account)

    def test_a_fighter_is_as_strong_as_the_client_shows_him(self) -> None:
        fighters = self.account.heroes + self.account.units
        self.assertEqual(POWERS, {fighter.code: power_of(fighter, self.account.gear) for fighter in fighters})

    def test_a_camp_that_can_fight_is_attacked_now_and_then_and_mostly_holds_out(self) -> None:
        self.assertEqual([], self.raids_of(days=20))
        progress.level(13)(self.account)
        raids = self.raids_of(days=100)
        self.assertTrue(30 < len(raids) < 70)
        self.assertTrue(len(raids) / 2 < sum(raid.repelled for raid in raids) < len(raids))

    def raids_of(self, days: int) -> list[Attack]:
        """With two logins a day."""
        raids = []
        for _ in range(days):
            self.world.fixed_time += 24 * 3600
            self.session.start_day()
            before, self.account.attacks = self.account.items[MATERIAL_1], []
            be_raided(self.session)
            be_raided(self.session)
            raids += self.account.attacks
            for raid in self.account.attacks:
                self.assertEqual(before - raid.losses[0], self.account.items[MATERIAL_1])
                self.assertEqual(raid.repelled, raid.losses == (0, 0))
        return raids

    def test_a_game_that_asks_for_its_account_anew_has_not_been_away(self) -> None:
        progress.level(13)(self.account)
        self.account.password = hashed("own", "")
        self.world.accounts["own"], self.account.attacks = self.account, []
        for _ in range(20):
            self.world.fixed_time += 24 * 3600
            answers_to(self.session, Request(Fields().u16(RequestId.Login).u8(0).text("own").text("").data))
            answers_to(self.session, Request(Fields().u16(RequestId.MigrateIn).u64(*self.account.ticket).data))
        self.assertEqual([], self.account.attacks)

    def test_revenge_is_taken_for_the_attack_that_was_chosen(self) -> None:
        raider = self.account.attacks[0].user
        first, second = (Attack(time, raider, "", (1, 1)) for time in (1, 2))
        self.account.attacks = [first, second]
        attack = Fields().u16(0).u64(self.account.heroes[0].uid).u8(0).u64(raider).u32(0).u8(1)
        revenge(self.session, Request(attack.data))
        self.assertEqual([first], self.account.attacks)

    def send(self, level: int) -> bool:
        """Whether a hero of this level succeeds with the last errand of the first chain."""
        hero, mission = self.account.heroes[0], self.account.missions[0]
        hero.level, mission.steps, mission.times = level, 2, 2
        errand = Fields().u16(0, mission_id(0, mission) - 1)
        members = Fields().u8(1).flag(True).u64(hero.uid)
        start_mission(self.session, Request(errand.data + members.data))
        self.world.fixed_time += 24 * 3600
        _code, is_success, *_rewards = end_mission(self.session, Request(errand.data)).split()
        return bool(is_success[0])

    def test_errands_succeed_by_the_power_that_is_sent_and_begin_again_after_the_last(self) -> None:
        progress.level(30)(self.account)
        self.assertTrue(40 < sum(self.send(level=1) for _ in range(100)) < 80)
        self.assertTrue(self.send(level=30))
        mission = self.account.missions[0]
        self.assertEqual((1, 0, 0), (mission_id(0, mission), mission.steps, mission.times))


if __name__ == "__main__":
    unittest.main()
