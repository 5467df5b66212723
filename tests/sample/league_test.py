"""What the hero battles' runs and ranks bring."""

import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from answers.battles import end_hero_battle, enter_league
from fields import Request
from session import Session
from world import World

MONDAY = 1767571200


class LeagueTest(unittest.TestCase):
    def setUp(self) -> None:
        self.world = World(fixed_time=MONDAY)
        self.world.add_account("own", "", "", 0)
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


if __name__ == "__main__":
    unittest.main()
