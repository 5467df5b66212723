"""A client can't tell a lost request from a lost reply, and asks again on its next connection."""

from dataclasses import dataclass
from typing import Callable

from fields import Fields, Request, success
from session import Session

# The starts and ends of battles: none follows itself in play.
CARRIED_OUT_ONCE = {28, 29, 83, 84, 91, 92, 109, 110, 114, 115, 155, 156}


@dataclass
class Answered:
    session: Session
    request: bytes
    reply: Fields


class Repeats:
    """Gives such a request its former reply, so that stamina is paid and a reward is given once."""

    def __init__(self, carry_out: Callable[[Session, Request], Fields]) -> None:
        self.carry_out = carry_out
        self.last: dict[int, Answered] = {}  # by user, until that one asks for something else

    def reply_to(self, session: Session, request: Request) -> Fields:
        """For a request that names its user."""
        last = self.last.pop(session.account.user, None)
        is_repeat = last and last.session is not session and last.request == request.body
        reply = last.reply if is_repeat else self.carry_out(session, request)
        if request.id in CARRIED_OUT_ONCE and reply.data.startswith(success().data):
            self.last[session.account.user] = Answered(session, request.body, reply)
        return reply
