"""What a guild's members can do to each other, and what it knows of those who are away."""

import sys
import unittest
from pathlib import Path
from typing import Callable

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from answers.guild import (
    BOSS_BATTLES,
    SUPPORTS,
    approve,
    be_present,
    change_role,
    end_boss,
    fire,
    go_offline,
    join,
    leave,
    start_boss,
    support,
)
from answers.login import enter_game
from clock import HOUR
from design import JEWELS
from fields import Fields, Request
from guilds import BossState, Member, Role, last_seen
from records import player_of
from results import Refused
from session import Session
from world import World

# By the own role: the new roles that the keys offer for members of roles 0 to 4.
OFFERED = {
    Role.MEMBER: [[], [], [], [], []],
    Role.SUB_COMMANDER: [[], [], [], [], []],
    Role.COMMANDER: [[1], [0], [], [], []],
    Role.SUB_MASTER: [[1], [0, 2], [1], [], []],
    Role.MASTER: [[1], [0, 2], [1, 3], [2], []],
}
FIRED_BY = {Role.SUB_MASTER: [0, 1, 2, 3], Role.MASTER: [0, 1, 2, 3]}


class GuildTest(unittest.TestCase):
    def setUp(self) -> None:
        self.world = World(fixed_time=0)
        self.guild = self.world.guilds[1]
        for id in ("own", "other"):
            self.world.add_account(id, "", "", 0)
        self.own, self.other = self.world.accounts.values()
        self.own.guild = self.guild.id
        self.take_in(Role.MASTER)

    def take_in(self, *roles: Role) -> None:
        """The own account and, with a second role, the other."""
        players = player_of(self.own), player_of(self.other)
        self.guild.members = [Member(player, role) for player, role in zip(players, roles)]

    def can(self, answer: Callable, *fields: int) -> bool:
        """To the other."""
        request = Fields().u16(0).u64(self.guild.id, self.other.user).u8(*fields)
        try:
            answer(Session(self.world, None, self.own), Request(request.data))
        except Refused:
            return False
        return True

    def test_a_role_may_do_what_its_keys_offer(self) -> None:
        for own, offered in OFFERED.items():
            for other in Role:
                with self.subTest(own=own, other=other):
                    allowed = []
                    for role in (other - 1, other + 1):
                        self.take_in(own, other)
                        if role in range(5) and self.can(change_role, role):
                            allowed.append(role)
                    self.assertEqual(offered[other], allowed)

                    self.take_in(own, other)
                    self.assertEqual(other in FIRED_BY.get(own, []), self.can(fire))

    def test_who_is_let_in_while_away_was_last_seen_when_he_left(self) -> None:
        self.guild.waiters = [player_of(self.other)]
        go_offline(Session(self.world, None, self.other))
        left, self.world.fixed_time = self.world.now(), 3600
        self.assertTrue(self.can(approve))
        self.assertEqual(left, last_seen(self.guild.members[-1], left + HOUR))

    def test_who_joins_again_has_had_what_a_day_allows(self) -> None:
        self.take_in(Role.MEMBER)
        self.own.items[JEWELS] = 1_000_000
        for answer, state, times in (
            (be_present, BossState.SUPPORT, 1),
            (support, BossState.SUPPORT, SUPPORTS),
            (start_boss, BossState.BATTLE, BOSS_BATTLES),
        ):
            for day in range(2):
                with self.subTest(answer=answer.__name__, day=day):
                    allowed = 0
                    for _ in range(times + 1):
                        self.guild.boss.state = state
                        self.guild.members[-1].decks[0] = 1
                        allowed += self.can(answer)
                        self.assertTrue(self.can(leave) and self.can(join))
                    self.assertEqual(times, allowed)
                self.world.fixed_time += 24 * 3600
                Session(self.world, None, self.own).start_day()

    def test_the_next_boss_comes_on_the_day_after_a_victory(self) -> None:
        self.take_in(Role.MEMBER)
        game = Session(self.world, None, self.own)
        self.own.ticket = 1, 2
        ticket = Fields().u16(0).u64(*self.own.ticket)
        for plays_on in (True, False):
            with self.subTest(plays_on=plays_on):
                boss = self.guild.boss
                boss.state, boss.value, boss.since = BossState.BATTLE, 1, self.world.now()
                self.world.fixed_time += 23 * 3600  # past a midnight
                self.assertTrue(self.can(end_boss))
                for level in (boss.level, boss.level + 1):
                    game.pass_time() if plays_on else enter_game(game, Request(ticket.data))
                    self.assertEqual(level, self.guild.boss.level)
                    self.world.fixed_time += 24 * 3600


if __name__ == "__main__":
    unittest.main()
