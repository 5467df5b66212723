"""A client can't tell a lost request from a lost reply, and asks again on its next connection."""

from dataclasses import dataclass
from typing import Callable

from fields import Request, success
from messages import REQUESTS, Message
from session import Session

# What a client repeats: the starts and ends of battles, the reports of deeds, and decks. In play
# something else comes between two that are alike.
BATTLES = {28, 29, 83, 84, 85, 86, 88, 89, 91, 92, 97, 98, 99, 109, 110, 114, 115, 152, 154, 155, 156}
REPEATED = BATTLES | {80, 165} | {27, 94, 107, 151}
# What a client may ask on its own before it repeats one: purchases, and the opponent of a camp battle.
ASKED_BEFORE = {74, 95, 121, 123, 125}


@dataclass
class Answered:
    session: Session
    request: bytes
    messages: list[Message]


class Repeats:
    """Gives such a request its former answer, so that stamina is paid and a reward is given once."""

    def __init__(self, carry_out: Callable[[Session, Request], list[Message]]) -> None:
        self.carry_out = carry_out
        self.last: dict[int, Answered] = {}  # by user, until that one asks for something else

    def take_last(self, session: Session, request: Request) -> Answered | None:
        """What this request may repeat. Whatever its answer, nothing repeats that any more."""
        if request.id in ASKED_BEFORE or not session.account:
            return None
        return self.last.pop(session.account.user, None)

    def answers_to(self, session: Session, request: Request) -> list[Message]:
        """For a request that names its user."""
        last = self.take_last(session, request)
        is_repeat = last and last.session is not session and last.request == request.body
        messages = last.messages if is_repeat else self.carry_out(session, request)
        if request.id in REPEATED and has_succeeded(request, messages):
            self.last[session.account.user] = Answered(session, request.body, messages)
        return messages


def has_succeeded(request: Request, messages: list[Message]) -> bool:
    _name, reply_id = REQUESTS[request.id]
    return dict(messages)[reply_id].data.startswith(success().data)
