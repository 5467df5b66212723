"""What real money buys. The client asks first, gets a payload for the store, and shows
the server its receipt. It does that again when it hasn't heard whether it worked."""

import secrets
from typing import Callable

from belongings import RewardSteps
from clock import DAY
from design import JEWELS
from events import (
    EVENT_MONEY,
    PRODUCTS,
    REWARD_TABLES,
    TICKET_DAYS,
    Event,
    EventKind,
    add_event_use,
    find_event,
    has_ticket,
    pay_ticket,
)
from fields import Fields, Request, success
from messages import RequestId
from records import add_mail
from results import Refused, Result
from rewards import Rewards
from session import Session
from stock import EVENT_TIME, Kind, renew

# How many, and a bonus.
JEWEL_OFFERS = [(100, 0), (300, 15), (500, 40), (1000, 100), (3000, 450), (5000, 1000)]
SPECIAL_JEWELS = 200  # at once, with the special rewards
BOUGHT_ALREADY = "이미 구매한 상품입니다."


def products(session: Session, request: Request) -> Fields:
    reply = Fields().flag(False).u8(len(PRODUCTS))
    for product, price in PRODUCTS:
        reply.text(product, str(price))
    return reply


def jewel_offers(session: Session, request: Request) -> Fields:
    reply = Fields().u8(len(JEWEL_OFFERS))
    for (jewels, bonus), (_product, price) in zip(JEWEL_OFFERS, PRODUCTS):
        reply.u32(jewels, bonus).flag(False, False).u32(price)
    return reply


def payload(session: Session, request: Request) -> Fields:
    text = secrets.token_hex(16)
    session.account.purchases[text] = None
    return success().text(text)


def grant(session: Session, request: Request, give: Callable[[], Fields]) -> Fields:
    """A payload brings its goods once, and the same reply each time."""
    purchases = session.account.purchases
    text, _receipt, _signature = request.text(), request.text(), request.text()
    if text not in purchases:
        raise Refused(Result.FAILED)
    if not purchases[text]:
        purchases[text] = give()
    return purchases[text]


def buy_jewels(session: Session, request: Request) -> Fields:
    account, index = session.account, request.u8()
    if index >= len(JEWEL_OFFERS):
        raise Refused(Result.NOT_THERE)

    def give() -> Fields:
        jewels, bonus = JEWEL_OFFERS[index]
        account.items[JEWELS] += jewels + bonus
        account.mileage += jewels
        is_open = renew(account.shops, Kind.JEWEL_EVENT, session.now())
        if is_open:
            account.shops[Kind.JEWEL_EVENT].since += EVENT_TIME  # the client promises them for twice as long
        return success().u32(account.items[JEWELS]).u8(0).u32(0, account.mileage).flag(is_open)

    return grant(session, request, give)


# ---- Packages ----


def find_package(id: int) -> Event:
    return find_event(id, (EventKind.PACKAGE, EventKind.SHOP))


def check_package(session: Session, request: Request) -> Fields:
    """Only here it can be sold out: whoever has paid gets the goods."""
    event = find_package(request.u32())
    most = event.extra.get("MAXCOUNT", 1 if event.kind == EventKind.PACKAGE else 0)
    if most and session.account.events[event.id] >= most:
        raise Refused(Result.EXPLAINED, BOUGHT_ALREADY)
    return success()


def buy_package(session: Session, request: Request) -> Fields:
    account, id = session.account, request.u32()

    def give() -> Fields:
        event = find_package(id)
        account.events[id] += 1
        reply = success()
        add_event_use(reply, event, account, session.now())
        rewards = Rewards(session, event.rewards[0], reply)
        return rewards.money(*EVENT_MONEY).experience().items().buildings().end()

    return grant(session, request, give)


# ---- The monthly ticket, and the special rewards for levels and chapters ----


def check_ticket(session: Session, request: Request) -> Fields:
    if has_ticket(session.account, session.now()):
        raise Refused(Result.EXPLAINED, BOUGHT_ALREADY)
    return success()


def buy_ticket(session: Session, request: Request) -> Fields:
    account = session.account

    def give() -> Fields:
        account.ticket_until = max(account.ticket_until, session.now() // DAY) + TICKET_DAYS
        pay_ticket(account, session.now())
        reply = success()
        add_mail(reply, account.mails[-1])
        return reply

    return grant(session, request, give)


def check_special_rewards(session: Session, request: Request) -> Fields:
    if reward_steps(session, request).bought:
        raise Refused(Result.EXPLAINED, BOUGHT_ALREADY)
    return success()


def buy_special_rewards(session: Session, request: Request) -> Fields:
    account, steps = session.account, reward_steps(session, request)

    def give() -> Fields:
        steps.bought = True
        account.items[JEWELS] += SPECIAL_JEWELS
        return success().u32(account.items[JEWELS])

    return grant(session, request, give)


def reward_steps(session: Session, request: Request) -> RewardSteps:
    event = request.u8()
    if event >= len(REWARD_TABLES):
        raise Refused(Result.NOT_THERE)
    return session.account.reward_steps[event]


ANSWERS = {
    RequestId.JewelShopInfo: jewel_offers,
    RequestId.ChargeJewel: buy_jewels,
    RequestId.EventBuyShopCheck: check_package,
    RequestId.EventBuyShop: buy_package,
    RequestId.BuyMonthlyTicketCheck: check_ticket,
    RequestId.BuyMonthlyTicket: buy_ticket,
    RequestId.BuyRewardEventCheck: check_special_rewards,
    RequestId.BuyRewardEvent: buy_special_rewards,
    RequestId.Payload: payload,
    RequestId.BillingInfo: products,
}
