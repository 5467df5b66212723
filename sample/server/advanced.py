"""An account that has come a good way already, so that there is something to see and to try."""

from collections import Counter

from account import STORY_HERO, Account, buildings_of_level, first_heroes, trained_units
from belongings import Attack, Building, Chapter, DeckKind, Gear, Hero, Mail, Mission, Quest, Unit, Work
from clock import MINUTE
from design import (
    BATTLE_COINS,
    CHAPTERS,
    GOLD,
    GUILD_COINS,
    JEWELS,
    MATERIAL_1,
    MATERIAL_2,
    STAMINA,
    WORLD_BOSS_COINS,
    number,
    rows,
)

LEVEL = 12

ITEMS = {
    GOLD: 1_000_000,
    JEWELS: 10_000,
    STAMINA: 60,
    BATTLE_COINS: 500,
    WORLD_BOSS_COINS: 500,
    GUILD_COINS: 500,
    MATERIAL_1: 1000,
    MATERIAL_2: 1000,
    60013: 50,  # cells, for evolving units
    60014: 20,
    66020: 20,  # frees another unit
    67001: 40,
    67002: 40,
    69001: 50,  # experience
    69002: 20,
    69003: 5,
    69004: 2,
    69005: 1,
    69011: 10,  # stones for gear
    69012: 10,
    69013: 10,
    69014: 3,  # protected ones
    69015: 3,
    69016: 3,
    69055: 1,  # raises the first grade
    69019: 12,  # boxes of gear
    69049: 1,  # tickets for units and for gear
    69050: 1,
    69051: 12,  # boxes of gold
}

# Code and level.
UNWORN_GEAR = [
    (703201, 1),  # a new weapon
    *[(703102, 30)] * 2,  # these can be made one of the next grade
    *[(code, 1) for code in (703103, 703105, 703106)],  # a costume for the first hero
    *[(code, 1) for code in (701101, 701104, 701201, 701204, 701301)] * 2,  # feed a weapon to its last level
    (701103, 1),
    (701207, 1),
]

TOWERS = (6004, 6005, 6008)

# What goes on in the base, and the minutes that are left of it.
WORK = {
    20005: (Work.UPGRADE, 8),
    600002: (Work.PRODUCTION, 0),
    600101: (Work.PRODUCTION, 35),
    600102: (Work.PRODUCTION, 0),
}

# What the account has done so far.
DEEDS = {0: 40, 1: 25, 2: 5, 3: 3, 6: 4, 8: 2, 11: 1, 12: 1, 14: 1, 18: 2, 19: 1200, 20: 90}

# Steps of the main quests whose rewards are taken. Two wait: those for stages and for the gear's room.
GOALS = {1: 1, 2: 1, 3: 2, 4: 2, 7: 1, 8: 1}

QUESTS = {Quest.GEAR_ENCHANTMENTS: 2, Quest.PURCHASE: 1}  # both are fulfilled

MORE_MAILS = [
    ("안내", "새로운 챕터가 곧 열립니다.", []),
    ("보급 도착", "후방에서 보급품을 보냈습니다.", [(GOLD, 5000), (STAMINA, 20), (67001, 5)]),
    ("정찰대의 선물", "폐허에서 찾은 물건입니다.", [(69001, 5)]),
]


def advanced_account(user: int, password: str, nickname: str, market: int, now: int) -> Account:
    account = Account(
        user,
        password,
        nickname,
        market,
        now,
        level=LEVEL,
        experience=100,
        vip_level=1,
        items=Counter(ITEMS),
        mileage=6000,
        finished_tutorials=0xFFFFFFFF,
        chapters=chapters(),
        star_rewards=[0b011, 0],
        deeds=Counter(DEEDS),
        heroes=[Hero(code, 10) for code in [*first_heroes(), STORY_HERO]],
        units=[Unit(number(row, 1), 8, evolution=number(row, 6)) for row in trained_units()[:6]],
        gear=[Gear(*piece) for piece in UNWORN_GEAR],
        gear_expansions=1,
        base=base(now),
        goals_reached=Counter(GOALS),
        guide_quest=4,
        days_attended=3,
        presents_offered=3,
        attacks=[Attack(now - 90 * MINUTE, 101, "떠돌이", (20, 30))],
        highest_warigari=2,
        league_score=3500,
        infinity_level=4,
    )
    account.today.quests_taken.add(Quest.GEAR_ENCHANTMENTS)
    account.today.quests.update(QUESTS)
    for hero in account.heroes:
        dress(account, hero)
    account.mails += [Mail(*mail, now) for mail in MORE_MAILS]
    account.missions[:2] = Mission(1, 1), Mission(0, 0, [(account.units[-1].uid, False)], now + 30 * MINUTE)
    account.towers = [part.uid for part in account.base if part.code in TOWERS]
    account.decks[DeckKind.CAMPAIGN].members = [(1, unit.uid) for unit in account.units[:5]]
    return account


def dress(account: Account, hero: Hero) -> None:
    """In gear of the first grade."""
    for row in rows("hero_gear"):
        if number(row, 3) == hero.code and number(row, 9) == 1:
            piece = Gear(number(row, 1), 5, enchantment=1)
            account.gear.append(piece)
            hero.gear[number(row, 5)] = piece.uid


def chapters() -> list[Chapter]:
    """The first chapter is won with all stars, and then three stages each of its elite
    stages and of the next chapter."""
    stages = len(rows("chapter0"))
    three_stages = (1 << 3 * 3) - 1
    first = Chapter(stages + 2, [(1 << 3 * stages) - 1, three_stages])
    return [first, Chapter(2, [three_stages, 0])] + [Chapter() for _ in range(CHAPTERS - 2)]


def base(now: int) -> list[Building]:
    """What the levels up to the account's have opened, the older the higher."""
    parts = []
    for level in range(1, LEVEL + 1):
        parts += [Building(code, 1 + (LEVEL - level) // 3) for code in buildings_of_level(level)]
    for part in parts:
        if part.code in WORK:
            part.work, minutes = WORK[part.code]
            part.until = now + minutes * MINUTE
    return parts
