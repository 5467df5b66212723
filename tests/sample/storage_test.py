"""What no client can see of the sample server's file: other versions of its classes, and a kill while it writes."""

import os
import signal
import sys
import tempfile
import unittest
from collections import Counter
from dataclasses import dataclass, field
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from belongings import Hero, Unit, Work
from fields import success
from guilds import BossState
from storage import Storage
from world import World


class StorageTest(unittest.TestCase):
    def setUp(self) -> None:
        self.path = Path(self.enterContext(tempfile.TemporaryDirectory())) / "accounts.db"

    def test_the_world_comes_back_as_it_was(self) -> None:
        world = World(storage=Storage(self.path))
        for id in ("b", "a"):
            world.add_account(id, "", "닉네임", 0)
        account = world.accounts["a"]
        account.purchases = {"paid": success().u32(5), "open": None}
        account.today.plays[1, 2] = 3
        account.coupons.add("X")
        del world.guilds[2]
        world.save()
        world.storage.database.close()

        next = World(storage=Storage(self.path))
        self.assertEqual(list(next.accounts.items()), list(world.accounts.items()))
        self.assertEqual(next.guilds, world.guilds)

    def test_victories_from_before_they_brought_orders_are_made_up_for_once(self) -> None:
        world = World(storage=Storage(self.path))
        for id in ("before", "after"):
            world.add_account(id, "", "닉네임", 0)
            world.accounts[id].win(0, 8, [1, 1, 1])
        world.accounts["before"].has_stage_orders = False
        for _ in range(2):
            world.save()
            world.storage.database.close()
            world = World(storage=Storage(self.path))
            mails = {id: [mail.rewards for mail in account.mails[1:]] for id, account in world.accounts.items()}
            self.assertEqual({"before": [[(66015, 10), (66017, 10)]], "after": []}, mails)

    def test_a_guild_boss_has_no_more_health_than_its_clients_give_it(self) -> None:
        world = World(storage=Storage(self.path))
        boss = world.guilds[1].boss
        boss.state, boss.value = BossState.BATTLE, 970_000
        world.save()
        world.storage.database.close()
        self.assertEqual(100_000, World(storage=Storage(self.path)).guilds[1].boss.value)

    def test_a_class_can_gain_and_lose_fields(self) -> None:
        @dataclass
        class Before:
            names: list[str]
            dropped: int = 1

        @dataclass
        class After:
            names: list[str]
            work: Work = Work.UPGRADE
            fighters: dict[tuple[int, int], Hero | Unit | None] = field(default_factory=dict)
            letters: Counter = field(init=False)

            def __post_init__(self) -> None:
                self.letters = Counter(self.names)
                self.names.append("welcome")  # for a new one alone

        storage = Storage(self.path)
        storage.save(things={1: Before(["a"])})
        thing = storage.load("things", int, After)[1]
        self.assertEqual(vars(thing), {"names": ["a"], "work": Work.UPGRADE, "fighters": {}, "letters": {"a": 1}})

        thing.fighters = {(0, 1): Unit(5), (0, 2): Hero(5), (0, 3): None}
        storage.save(things={1: thing})
        self.assertEqual(storage.load("things", int, After), {1: thing})

    def test_a_kill_amid_a_save_leaves_the_one_before(self) -> None:
        before = {key: "old" * 9000 for key in range(4)}
        if (child := os.fork()) == 0:
            try:
                storage = Storage(self.path)
                storage.save(things=before)
                storage.database.execute("PRAGMA cache_size = 1")  # so that half of it is in the file
                storage.database.set_trace_callback(lambda sql: sql == "COMMIT" and signal.raise_signal(signal.SIGKILL))
                storage.save(things={key: "new" * 9999 for key in range(1, 5)})
            finally:
                os._exit(1)
        self.assertEqual(os.waitpid(child, 0)[1], signal.SIGKILL)
        self.assertIn(b"newnew", self.path.read_bytes())
        self.assertEqual(Storage(self.path).load("things", int, str), before)


if __name__ == "__main__":
    unittest.main()
