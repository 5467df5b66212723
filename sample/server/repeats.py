"""A client can't tell a lost request from a lost reply, and asks again on its next connection."""

from dataclasses import dataclass
from typing import Callable

from fields import Request, success
from messages import Message, RequestId
from session import Session

# What a client repeats, as its mustArrive() says. In play something else comes between two that are alike.
REPEATED = {
    RequestId.StageStart,
    RequestId.StageEnd,
    RequestId.MuhanWarBattleStart,
    RequestId.MuhanWarBattleEnd,
    RequestId.MuhanWarBattleContinue,
    RequestId.MuhanWarBattleStop,
    RequestId.WorldBossBattleStart,
    RequestId.WorldBossBattleEnd,
    RequestId.BossDungeonBattleStart,
    RequestId.BossDungeonBattleEnd,
    RequestId.CampBattleStart,
    RequestId.CampBattleEnd,
    RequestId.CampBattleRevenge,
    RequestId.WariGariBattleStart,
    RequestId.WariGariBattleEnd,
    RequestId.ShareBossBattleStart,
    RequestId.ShareBossBattleEnd,
    RequestId.GuildBossBattleStart,
    RequestId.GuildBossBattleEnd,
    RequestId.SubwayStart,
    RequestId.SubwayEnd,
    RequestId.UpdateTutorialFlag,
    RequestId.GuideQuestComplete,
    RequestId.DeckChanged,
    RequestId.CampBattleDeckChanged,
    RequestId.GuildBossDeckChanged,
    RequestId.CampBattlBaseUnitDeckChanged,
}
# What a client may ask on its own before it repeats one: purchases, and the opponent of a camp battle.
ASKED_BEFORE = {
    RequestId.ChargeJewel,
    RequestId.CampBattleSearch,
    RequestId.EventBuyShop,
    RequestId.BuyMonthlyTicket,
    RequestId.BuyRewardEvent,
}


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
    return dict(messages)[RequestId(request.id).reply].data.startswith(success().data)
