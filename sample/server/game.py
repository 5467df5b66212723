"""The game server's answers. The user id in front of a request is read already."""

import secrets

from account_message import account_message
from fields import SUCCESS, Fields, MessageError, Request
from session import Session

WRONG_SESSION = 0
FAILED = 120
PRODUCTS = [*(f"jewel.{i}" for i in range(1, 7)), "ticket.month", "package.chapter", "package.level"]


def migrate_in(session: Session, request: Request) -> Fields:
    """The client comes from the login. This reply has no code that could refuse it."""
    ticket = request.u64(), request.u64()
    session.account = next((a for a in session.world.accounts.values() if a.ticket == ticket), None)
    if not session.account:
        raise MessageError("it moves here without a login")
    return account_message(session.account, session.world.now())


def log_in_again(session: Session, request: Request) -> Fields:
    user, key = request.u64(), request.text()
    account = next((a for a in session.world.accounts.values() if a.user == user), None)
    if not account or account.session_key != key:
        return Fields().u16(WRONG_SESSION)
    session.account = account
    account.session_key = secrets.token_hex(16)
    return Fields().u16(SUCCESS).text(account.session_key)


def acknowledge(session: Session, request: Request) -> Fields:
    return Fields().u16(SUCCESS)


def refuse(session: Session, request: Request) -> Fields:
    """The client says so and changes nothing."""
    return Fields().u16(FAILED)


def no_goods(session: Session, request: Request) -> Fields:
    return Fields().u8(0)


def closed_shop(session: Session, request: Request) -> Fields:
    return Fields().flag(False)


def supply_shop(session: Session, request: Request) -> Fields:
    return Fields().flag(False).u8(0)


def events(session: Session, request: Request) -> Fields:
    return Fields().i16(0)


def hyper_quests(session: Session, request: Request) -> Fields:
    return Fields().u16(0)


def products(session: Session, request: Request) -> Fields:
    reply = Fields().flag(False).u8(len(PRODUCTS))
    for i, product in enumerate(PRODUCTS, 1):
        reply.text(product, str(1100 * i))
    return reply


def start_stage(session: Session, request: Request) -> Fields:
    plays_today = 1
    return Fields().u16(SUCCESS).u32(session.account.stamina).u8(plays_today)


def end_stage(session: Session, request: Request) -> Fields:
    account = session.account
    chapter, stage, lost = request.u8(), request.u8(), request.u8() == 1
    if lost:
        return Fields().u16(SUCCESS).u8(1).u32(account.jewels)

    _flag, _value = request.u8(), request.u32()
    stars = [request.u8() for _ in range(3)]
    gold = 100
    account.gold += gold
    reply = Fields().u16(SUCCESS).u8(0).u64(account.win(chapter, stage, stars))
    reply.u32(gold, 0, account.gold, account.jewels)  # the second is a bonus
    reply.u32(0, 0).u8(account.level).u32(account.experience)  # experience gained, and a bonus
    return reply.u32(account.stamina).u8(0, 0, 0)  # no items, gear or base objects


def finish_tutorial(session: Session, request: Request) -> Fields:
    tutorial = request.u8()
    session.account.finished_tutorials |= 1 << tutorial & 0xFFFFFFFF
    reply = Fields().u16(SUCCESS).u8(tutorial)
    if tutorial == 1:
        reply.u32(0, 0).u64(0)  # both materials
    if tutorial in (7, 8):
        reply.u64(400 + tutorial).u32(0).u8(1).u32(0).u8(0)  # a piece of gear, which the client knows
    return reply


ANSWERS = {
    26: migrate_in,
    106: log_in_again,
    28: start_stage,
    29: end_stage,
    80: finish_tutorial,
    118: events,
    161: products,
    163: hyper_quests,
    56: supply_shop,
    **dict.fromkeys([58, 60, 62, 66], closed_shop),
    **dict.fromkeys([52, 54, 69, 71, 73, 100], no_goods),
    **dict.fromkeys([27, 34, 91, 94, 107, 117, 120, 122, 124, 136, *range(139, 146)], acknowledge),
    **dict.fromkeys([147, 148, 151, 154, 159, 165, 169], acknowledge),
}
