"""What the hero battles' runs and ranks bring."""

import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from account import hashed
from answers.battles import end_hero_battle, enter_league
from answers.login import log_in
from design import BATTLE_COINS
from fields import Fields, Request
from session import Session
from world import World

MONDAY = 1767571200


class LeagueTest(unittest.TestCase):
    def setUp(self) -> None:
        self.world = World(fixed_time=MONDAY)
        self.world.add_account("own", hashed("own", "secret"), "", 0)
        self.account = self.world.accounts["own"]
        self.game = Session(self.world, None, self.account)

    def win(self, waves: int) -> None:
        for _ in range(waves):
            end_hero_battle(self.game, Request(bytes(11)))

    def test_rank_and_ranking_are_of_one_league(self) -> None:
        self.account.league_score = 1950
        enter_league(self.game, Request(bytes(2)))
        for _run in range(2):
            self.win(waves=1)
            report = Request(end_hero_battle(self.game, Request(bytes(10) + b"\1")).data)
            _over, rank, score = report.u8(), report.u32(), report.u32()
            _coins, _has_ranking, _rankers = report.u32(), report.flag(), report.u8()
            self.assertEqual((0, score, self.account.user), (rank, report.u32(), report.u64()))
        entered = Request(enter_league(self.game, Request(bytes(2))).data)
        self.assertEqual((1, 9), (entered.u8(), entered.u32()))

    def test_won_waves_count_when_the_app_has_ended_in_the_run(self) -> None:
        self.win(waves=3)
        login = Request(Fields().u16(0).u8(0).text("own", "secret").data)
        log_in(self.game, login)
        self.assertEqual(3, self.account.heroes_beaten, "a game that has only lost its copy goes on")
        for _again in range(2):
            login.at = 2
            log_in(Session(self.world, None), login)
            self.assertEqual((300, 60), (self.account.league_score, self.account.items[BATTLE_COINS]))


if __name__ == "__main__":
    unittest.main()
