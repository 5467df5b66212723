"""What is on offer beside the game itself, and what it brings."""

import enum
import json
from dataclasses import dataclass, field

from account import Account
from belongings import Mail
from clock import DAY
from design import BATTLE_COINS, GOLD, GUILD_COINS, JEWELS, STAMINA, WORLD_BOSS_COINS, Amounts
from fields import Fields
from results import Refused, Result


class EventKind(enum.IntEnum):
    PRESENT = 2  # one each day
    PACKAGE = 3
    CHAIN = 9  # of purchases
    SHOP = 13


@dataclass
class Event:
    id: int
    kind: EventKind
    title: str
    rewards: list[Amounts]  # of each step
    extra: dict = field(default_factory=dict)


def in_main_shop(product: int, card: int) -> dict:
    """A package on the first tab, drawn from the set "store"."""
    return {"IAP_CODE": product, "SPECIAL": 0, "ANI_ID": 32, "BUTTON_ID": card}


PRESENTS = [[(GOLD, 2000 * day), (JEWELS, 10 * day)] for day in range(1, 8)]

# ANI_ID is a row of the set "event", BUTTON_ID a frame of "event_banner".
START_PACKAGE = {"IAP_CODE": 9, "ANI_ID": 1, "BUTTON_ID": 5}
SPECIAL_PACKAGE = {"IAP_CODE": 11, "SPECIAL": 1, "MAXCOUNT": 1, "ANI_ID": 4}

EVENTS = [
    Event(101, EventKind.PRESENT, "7일 선물", PRESENTS, {"ANI_ID": 2, "BUTTON_ID": 1}),
    Event(102, EventKind.PACKAGE, "시작 패키지", [[(JEWELS, 300), (69003, 10)]], START_PACKAGE),
    Event(103, EventKind.SHOP, "골드 패키지", [[(GOLD, 100_000), (STAMINA, 60)]], in_main_shop(10, 0)),
    Event(104, EventKind.SHOP, "특별 패키지", [[(JEWELS, 1000), (69050, 1)]], SPECIAL_PACKAGE),
    Event(105, EventKind.CHAIN, "연속 구매", [], {"ANI_ID": 3, "BUTTON_ID": 6}),
    Event(110, EventKind.SHOP, "보급 패키지", [[(JEWELS, 500), (STAMINA, 120)]], in_main_shop(12, 1)),
]

EVENT_MONEY = (GOLD, JEWELS, BATTLE_COINS, WORLD_BOSS_COINS, GUILD_COINS, STAMINA)  # that events bring

REWARD_TABLES = ("chapter_clear_reward", "levelup_reward")  # whose steps bring something

# What the store sells, in the order of the client's numbers, and the price in won.
PRODUCTS = [
    *((f"jewel.{i}", 1100 * i) for i in range(1, 7)),
    ("ticket.month", 7700),
    ("package.chapter", 8800),
    ("package.level", 9900),
    ("package.start", 1100),
    ("package.gold", 5500),
    ("package.special", 33000),
    ("package.supply", 6600),
]

ROULETTE = [[(GOLD, 3000)], [(JEWELS, 10)], [(STAMINA, 20)], [(69001, 5)], [(JEWELS, 50)], [(69003, 3)]]
SPINS_A_DAY = 3

TICKET_DAYS = 30
TICKET_JEWELS = 100  # on each of them

COUPONS = {"HARROWLINE": [(JEWELS, 100), (69002, 5), (STAMINA, 30)]}

PUSH_EVENTS = {1: [(JEWELS, 10)]}


class Goal(enum.IntEnum):
    ALL_OTHERS = 0
    OWNS_UNIT = 1
    UNIT_EVOLUTION = 2


HYPER_QUEST = 201
HYPER_QUEST_PAGE = 5  # its row of the client's art
# Kind, the unit, the step, and what it brings.
HYPER_QUEST_GOALS = [
    (Goal.OWNS_UNIT, 1013, 0, [(GOLD, 5000)]),
    (Goal.UNIT_EVOLUTION, 1013, 2, [(60013, 20)]),
    (Goal.ALL_OTHERS, 0, 0, [(JEWELS, 100)]),
]


def find_event(id: int, kinds: tuple[EventKind, ...]) -> Event:
    for event in EVENTS:
        if event.id == id and event.kind in kinds:
            return event
    raise Refused(Result.NOT_THERE)


def used_events(account: Account) -> list[Event]:
    """Those that the account has a record of. A present needs one from the start."""
    return [event for event in EVENTS if event.kind == EventKind.PRESENT or event.id in account.events]


def steps_offered(event: Event, account: Account) -> int:
    steps = len(event.rewards)
    return min(steps, account.presents_offered) if event.kind == EventKind.PRESENT else steps


def add_event_use(message: Fields, event: Event, account: Account, now: int) -> None:
    message.u64(event.id).u32(event.id).u16(account.events[event.id], steps_offered(event, account)).u64(now)


def add_event_uses(message: Fields, account: Account, now: int) -> Fields:
    used = used_events(account)
    message.i16(len(used))
    for event in used:
        add_event_use(message, event, account, now)
    return message


def add_roulette(message: Fields, account: Account) -> Fields:
    return message.u32(0).u16(SPINS_A_DAY - account.today.spins).u8(*range(1, len(ROULETTE) + 1))


def has_ticket(account: Account, now: int) -> bool:
    return now // DAY < account.ticket_until


def pay_ticket(account: Account, now: int) -> None:
    account.mails.append(Mail("월간 보급권", "오늘의 보석입니다.", [(JEWELS, TICKET_JEWELS)], now))


def add_event(message: Fields, event: Event, now: int) -> None:
    is_shown = event.kind != EventKind.CHAIN  # whose page has no button to buy with
    message.u32(event.id).u8(1, 2 if is_shown else 0)  # active, and in the lists
    message.u64(now - now % DAY, now - now % DAY + 30 * DAY)
    message.u8(0, 0)  # no conditions, and all day long
    message.text(event.title, json.dumps(event.extra)).u8(event.kind)
    message.u8(len(event.rewards))
    for step, rewards in enumerate(event.rewards):
        message.u32(step).u8(len(rewards))
        for reward in rewards:
            message.u32(*reward)
