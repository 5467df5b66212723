"""What the hero battles' runs and ranks bring."""

import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from account import hashed
from answers.battles import end_hero_battle, enter_league
from answers.login import log_in
from belongings import Deed
from clock import DAY
from design import BATTLE_COINS, GOLD, JEWELS
from fields import Fields, Request
from messages import Notice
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

    def mails_after(self, days: int) -> list[str]:
        """That an open game is told of, and no other."""
        known = len(self.account.mails)
        self.world.fixed_time += days * DAY // 10_000_000
        self.game.pass_time()
        told = [id for id, _ in self.game.take_messages()].count(Notice.MAIL_ARRIVED)
        new = self.account.mails[known:]
        self.assertEqual(told, len(new))
        return [mail.title for mail in new]

    def test_each_week_pays_the_rank_that_it_ends_with(self) -> None:
        reward = "영웅 전투 순위 보상"
        self.assertEqual([], self.mails_after(days=7), "without a battle there is no rank")
        self.account.deeds[Deed.HERO_BATTLE_STARTED] = 1
        self.assertEqual([], self.mails_after(days=6))
        self.assertEqual([reward], self.mails_after(days=1))
        self.account.ticket_until = self.world.now() // DAY + 30
        self.assertCountEqual([reward, "월간 보급권"], self.mails_after(days=21))

        for score, rewards in {
            0: [(JEWELS, 30), (GOLD, 6000)],  # the eleventh
            1999: [(JEWELS, 100), (GOLD, 20_000), (69004, 1)],
            2000: [(JEWELS, 100), (GOLD, 20_000)],  # the tenth of the next league
            99_999: [(JEWELS, 500), (GOLD, 100_000), (69004, 5)],
        }.items():
            self.account.league_score = score
            self.mails_after(days=7)
            self.assertIn(rewards, [mail.rewards for mail in self.account.mails[-2:]], score)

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
