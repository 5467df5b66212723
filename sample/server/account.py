"""An account: what it owns, and how far it has played. A new one has come a good way
already, so that there is something to see and to try."""

import functools
import itertools
import pathlib
import secrets
from dataclasses import dataclass, field

from tables import read_table

TABLES = pathlib.Path(__file__).parent.parent / "content/tables"
CHAPTERS = 10
GEAR_SLOTS = 8

uids = itertools.count(1000)  # for all that any account owns


@functools.cache
def rows(table: str) -> list[dict]:
    """The rows of one of the client's tables. One that the sample lacks has none."""
    path = TABLES / f"{table}.csv"
    return read_table(path).rows if path.exists() else []


def number(row: dict, column: int) -> int:
    return row.get(("number", column), 0)


def numbers(row: dict, column: int) -> list[int]:
    """A cell that holds a list."""
    return [int(value) for value in row.get(("text", column), "").split("|") if value]


@dataclass
class Owned:
    code: int
    level: int = 1
    uid: int = field(default_factory=uids.__next__)


@dataclass
class Gear(Owned):
    enchantment: int = 0


@dataclass
class Hero(Owned):
    gear: list[Gear | None] = field(default_factory=lambda: [None] * GEAR_SLOTS)


@dataclass
class Unit(Owned):
    evolution: int = 1
    skills: int = 0  # how many it has


@dataclass
class Chapter:
    """How far it is won. Stages count on from the normal ones into the elite ones."""

    last_won: int = -1
    stars: int = 0  # three bits a stage
    elite_stars: int = 0


@dataclass
class Account:
    user: int
    password: str
    nickname: str
    market: int = 0
    ticket: tuple[int, int] = (0, 0)  # shows the game server that it has logged in
    session_key: str = field(default_factory=lambda: secrets.token_hex(16))

    gold: int = 1_000_000
    jewels: int = 10_000
    level: int = 12
    experience: int = 100
    stamina: int = 60
    finished_tutorials: int = 0xFFFFFFFF  # a bit for each

    chapters: list[Chapter] = field(default_factory=lambda: first_chapters())
    items: dict[int, int] = field(default_factory=lambda: dict(FIRST_ITEMS))
    heroes: list[Hero] = field(default_factory=lambda: first_heroes())
    unworn_gear: list[Gear] = field(default_factory=lambda: [Gear(*piece) for piece in UNWORN_GEAR])
    units: list[Unit] = field(default_factory=lambda: first_units())
    base: list[Owned] = field(default_factory=lambda: first_base())

    def gear(self) -> list[Gear]:
        return self.unworn_gear + [piece for hero in self.heroes for piece in hero.gear if piece]

    def win(self, number: int, stage: int, stars: list[int]) -> int:
        """The stars of the chapter after a won stage, those of the normal or the elite stages."""
        chapter = self.chapters[number]
        chapter.last_won = max(chapter.last_won, stage)
        bits = sum(1 << i for i, star in enumerate(stars) if star)
        normal_stages = len(rows(f"chapter{number}"))
        if stage < normal_stages:
            chapter.stars |= bits << 3 * stage
            return chapter.stars
        chapter.elite_stars |= bits << 3 * (stage - normal_stages)
        return chapter.elite_stars


FIRST_ITEMS = {
    60013: 50,  # cells, for evolving units
    60014: 20,
    66017: 10,  # frees another unit
    67001: 40,
    67002: 40,
    69001: 50,  # experience
    69002: 20,
    69011: 10,  # stones for gear
    69012: 10,
    69018: 30,  # sweep tickets
    69049: 1,
}

# Code and level: a new weapon, and two pieces that can be made one of the next grade.
UNWORN_GEAR = [(703201, 1), (703102, 30), (703102, 30)]


def first_chapters() -> list[Chapter]:
    """The first chapter is won with all stars, and then three stages each of its elite
    stages and of the next chapter."""
    stages = len(rows("chapter0"))
    three_stages = (1 << 3 * 3) - 1
    first = Chapter(stages + 2, (1 << 3 * stages) - 1, three_stages)
    return [first, Chapter(2, three_stages)] + [Chapter() for _ in range(CHAPTERS - 2)]


def first_heroes() -> list[Hero]:
    """Each wears the gear of the first grade."""
    heroes = [Hero(number(row, 1), 10) for row in rows("hero") if number(row, 33) > 0 and number(row, 34) != 0]
    for hero in heroes:
        for row in rows("hero_gear"):
            if number(row, 3) == hero.code and number(row, 9) == 1:
                hero.gear[number(row, 5)] = Gear(number(row, 1), 5, enchantment=1)
    return heroes


def first_units() -> list[Unit]:
    trained = [row for row in rows("unit") if number(row, 5) != 0 and number(row, 35) >= 0]
    return [
        Unit(number(row, 1), 8, evolution=number(row, 6), skills=sum(number(row, i) > 0 for i in range(28, 32)))
        for row in trained[:6]
    ]


def first_base() -> list[Owned]:
    """A vehicle, and the buildings that the levels up to the account's have opened."""
    buildings = {number(row, 1) for table in ("base_unit", "upgrade_base", "gold_storage") for row in rows(table)}
    opened = [code for row in rows("account_level")[: Account.level] for code in numbers(row, 1)]
    return [Owned(4001, 3)] + [Owned(code, 3) for code in opened if code in buildings]
