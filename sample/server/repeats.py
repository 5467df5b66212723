"""A client can't tell a lost request from a lost reply, and asks again on its next connection."""

from dataclasses import dataclass
from typing import Callable

from fields import Fields, Request, success
from messages import Notice
from session import Session

# The starts and ends of battles, and a tutorial's report: none follows itself in play.
CARRIED_OUT_ONCE = {28, 29, 80, 83, 84, 91, 92, 97, 98, 99, 109, 110, 114, 115, 155, 156}
# What a client asks on its own before it repeats one: the opponent of a camp battle.
ASKED_BETWEEN = {95}
# What the login in between doesn't tell.
TOLD_AGAIN = {Notice.WORLD_BOSS_HEALTH}


@dataclass
class Answered:
    session: Session
    request: bytes
    reply: Fields
    notices: list[tuple[int, Fields]]


class Repeats:
    """Gives such a request its former reply, so that stamina is paid and a reward is given once."""

    def __init__(self, carry_out: Callable[[Session, Request], Fields]) -> None:
        self.carry_out = carry_out
        self.last: dict[int, Answered] = {}  # by user, until that one asks for something else

    def reply_to(self, session: Session, request: Request) -> Fields:
        """For a request that names its user."""
        if request.id in ASKED_BETWEEN:
            return self.carry_out(session, request)
        last = self.last.pop(session.account.user, None)
        is_repeat = last and last.session is not session and last.request == request.body
        if is_repeat:
            session.notices += last.notices
        reply = last.reply if is_repeat else self.carry_out(session, request)
        if request.id in CARRIED_OUT_ONCE and reply.data.startswith(success().data):
            notices = [notice for notice in session.notices if notice[0] in TOLD_AGAIN]
            self.last[session.account.user] = Answered(session, request.body, reply, notices)
        return reply
