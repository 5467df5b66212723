"""What a game hears of a day that began while its connection was lost."""

import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

from clock import DAY, SECOND
from fields import Fields, Request
from messages import Notice, RequestId
from server import answers_to
from session import Session
from world import World


class ReconnectTest(unittest.TestCase):
    def setUp(self) -> None:
        self.world = World(fixed_time=0)
        self.world.add_account("own", "", "", 0)
        self.account = self.world.accounts["own"]

    def hears_of_day(self) -> bool:
        request = Fields().u16(RequestId.ReLogin).u64(self.account.user).text(self.account.session_key)
        messages = answers_to(Session(self.world, None), Request(request.data))
        return Notice.DAILY_QUEST in [id for id, _ in messages]

    def test_a_day_is_told_until_the_client_has_heard_of_it(self) -> None:
        lost = Session(self.world, None, self.account)
        self.world.fixed_time += DAY // SECOND
        lost.pass_time()
        self.assertTrue(self.hears_of_day())
        self.assertTrue(self.hears_of_day(), "the first answer may be lost, too")

        answers_to(lost, Request(Fields().u16(RequestId.MailRefresh).u64(self.account.user).data))
        self.assertFalse(self.hears_of_day())


if __name__ == "__main__":
    unittest.main()
