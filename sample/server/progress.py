"""The orders that set how far an account has come. Each checks its numbers when it is given, and
returns the change, which can wait for an account that isn't there yet."""

from typing import Callable

from account import STORY_HERO, Account, buildings_of_level
from belongings import Attack, Building, Chapter
from clock import MINUTE
from design import ALL_MONEY, CAMP_BATTLES, CHAPTERS, MOST_EXPANSIONS, MOST_STAMINA, STAMINA, number, row_of, rows
from records import PLAYERS

MOST_AMOUNT = 1_000_000_000  # leaves room for gains in the client's 31 bits

Change = Callable[[Account], None]


def level(reached: int, experience: int = 0) -> Change:
    levels = rows("account_level")
    check("level", reached, 1, len(levels))
    check("experience", experience, 0, number(levels[reached - 1], 1) - 1)
    opened = [code for each in range(1, reached + 1) for code in buildings_of_level(each)]
    closed = [code for each in range(reached + 1, len(levels) + 1) for code in buildings_of_level(each)]

    def change(account: Account) -> None:
        account.level, account.experience = reached, experience
        kept = {part.code: part for part in account.base if part.code not in closed}
        account.base = [*kept.values(), *(Building(code) for code in opened if code not in kept)]
        account.towers = [uid for uid in account.towers if any(part.uid == uid for part in account.base)]
        for fighter in account.heroes + account.units:
            if fighter.level > reached:
                fighter.level, fighter.experience = reached, 0

    return change


def fighters(reached: int) -> Change:
    check("level", reached, 1, len(rows("account_level")))

    def change(account: Account) -> None:
        for fighter in account.heroes + account.units:
            fighter.level, fighter.experience = min(reached, account.level), 0

    return change


def cleared(chapter: int, stages: int) -> Change:
    check("chapter", chapter, 1, CHAPTERS)
    check("stage", stages, 0, len(rows(f"chapter{chapter - 1}") + rows(f"chapter{chapter - 1}_elite")))
    won = [len(rows(f"chapter{earlier}")) for earlier in range(chapter - 1)] + [stages]

    def change(account: Account) -> None:
        account.chapters, account.star_rewards = [Chapter() for _ in range(CHAPTERS)], [0, 0]
        for index, count in enumerate(won):
            for stage in range(count):
                account.win(index, stage, [1, 1, 1])
        if not account.has_won(number(row_of("hero", STORY_HERO), 31)):
            account.dismiss(STORY_HERO)

    return change


def item(code: int, amount: int) -> Change:
    if code not in ALL_MONEY and all(number(row, 1) != code for row in rows("extra_item")):
        raise ValueError(f"there is no item {code}")
    check("amount", amount, 0, MOST_STAMINA if code == STAMINA else MOST_AMOUNT)

    def change(account: Account) -> None:
        account.items[code] = amount

    return change


def expansions(count: int) -> Change:
    check("count", count, 0, MOST_EXPANSIONS)

    def change(account: Account) -> None:
        account.gear_expansions = count

    return change


def boss_health(health: int) -> Change:
    check("health", health, 1, MOST_AMOUNT)

    def change(account: Account) -> None:
        boss = account.boss
        boss.damage_of_others = max(boss.full_health() - boss.damage - health, 0)

    return change


def repelled() -> Change:
    def change(account: Account) -> None:
        attacker = PLAYERS[len(account.attacks) % len(PLAYERS)]
        time = max([account.joined - 60 * MINUTE] + [attack.time for attack in account.attacks]) + MINUTE
        account.attacks.append(Attack(time, attacker.user, attacker.name, (0, 0), repelled=True))

    return change


def camp_battles(count: int) -> Change:
    check("count", count, 0, CAMP_BATTLES)

    def change(account: Account) -> None:
        account.today.camp_battles = account.today.camps_won = count

    return change


def tutorials(bits: int) -> Change:
    check("bits", bits, 0, 0xFFFFFFFF)

    def change(account: Account) -> None:
        account.finished_tutorials = bits

    return change


def check(what: str, value: int, least: int, most: int) -> None:
    if not least <= value <= most:
        raise ValueError(f"the {what} must be from {least} to {most}")
