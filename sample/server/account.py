"""An account and the message that gives it to the client, whole, at the login."""

import functools
import pathlib
import secrets
from dataclasses import dataclass, field

from fields import Fields
from tables import read_table

TABLES = pathlib.Path(__file__).parent.parent / "content/tables"
CHAPTERS = 10
MAIN_QUESTS = 19
COUNTERS = 23
CAMP_MISSIONS = 10
MARKETS_WITH_COUPON_SWITCH = (1, 4)
DECKS_WITHOUT_LEADER = (1, 2)


@dataclass
class Hero:
    uid: int
    code: int


@dataclass
class Unit:
    uid: int
    code: int
    evolution: int
    skills: int  # how many it has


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
    level: int = 1
    experience: int = 0
    stamina: int = 60
    finished_tutorials: int = 0xFFFFFFFF  # a bit for each
    chapters: list[Chapter] = field(default_factory=lambda: first_chapters())
    heroes: list[Hero] = field(default_factory=lambda: first_heroes())
    units: list[Unit] = field(default_factory=lambda: first_units())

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


@functools.cache
def rows(table: str) -> list[dict]:
    """The rows of one of the client's tables. One that the sample lacks has none."""
    path = TABLES / f"{table}.csv"
    return read_table(path)[1] if path.exists() else []


def number(row: dict, column: int) -> int:
    return row.get(("number", column), 0)


def first_chapters() -> list[Chapter]:
    """The first five stages are won, each with all stars."""
    won = min(5, len(rows("chapter0")))
    return [Chapter(won - 1, (1 << 3 * won) - 1), *(Chapter() for _ in range(CHAPTERS - 1))]


def first_heroes() -> list[Hero]:
    owned = [row for row in rows("hero") if number(row, 33) > 0 and number(row, 34) != 0]
    return [Hero(100 + i, number(row, 1)) for i, row in enumerate(owned)]


def first_units() -> list[Unit]:
    trained = [row for row in rows("unit") if number(row, 5) != 0 and number(row, 35) >= 0]
    return [
        Unit(200 + i, number(row, 1), number(row, 6), sum(number(row, column) > 0 for column in range(28, 32)))
        for i, row in enumerate(trained[:5])
    ]


def account_message(account: Account, now: int) -> Fields:
    """The client reads it without marks or lengths: each field has to be in its place."""
    message = Fields()
    add_owner(message, account)
    add_shops(message)
    add_progress(message, account, now)
    add_belongings(message, account)
    add_decks(message, account)
    add_quests(message)
    add_daily_play(message)
    add_events(message)
    add_guild_and_switches(message)
    message.text(account.session_key, "").u64(now)
    if account.market in MARKETS_WITH_COUPON_SWITCH:
        message.flag(True)
    return message


def add_owner(message: Fields, account: Account) -> None:
    message.u64(account.user).u8(0).text("").u32(0, 0).text(account.nickname).flag(False).u32(0).u8(0)
    message.text("", "", "", "", "")  # the device

    message.u32(account.gold, account.jewels)
    message.u32(0, 0, 0)  # battle, world-boss and guild coins
    message.u32(0, 0)  # materials 300010 and 300011
    message.u32(0)  # mileage
    message.u8(account.level).u32(account.experience)


def add_shops(message: Fields) -> None:
    message.u64(0).u8(0)  # last free summoning of a unit
    message.u64(0).u8(0)  # and of gear
    message.u64(0).u8(0, 0)  # the supply shop has one more value before its count of goods
    for _ in range(4):
        message.u64(0).u8(0)


def add_progress(message: Fields, account: Account, now: int) -> None:
    message.u8(0).i16(0)  # VIP level and experience
    message.u8(0).u64(0)  # upgrades finished at once today
    message.i16(account.stamina, 0).u64(now)
    message.u32(account.finished_tutorials)

    for chapter in account.chapters:
        message.i8(chapter.last_won).u64(chapter.stars, chapter.elite_stars)
    message.u64(0, 0)  # star rewards taken
    for chapter in range(CHAPTERS):
        for stage in rows(f"chapter{chapter}") + rows(f"chapter{chapter}_elite"):
            message.u8(0, 0)  # plays and resets today


def add_belongings(message: Fields, account: Account) -> None:
    message.u64(0)
    message.u8(0)  # items
    message.u8(0)  # extensions of the gear store
    message.u8(0)  # gear

    message.u8(len(account.heroes))
    for hero in account.heroes:
        message.u64(hero.uid).u32(hero.code).u8(1).u32(0)  # level and experience
        message.u8(1, 1, 1, 1, 1, 1)  # skill levels
        message.u64(0, 0, 0, 0, 0, 0, 0, 0)  # gear worn
        message.u8(0).u64(0).u8(0).u64(0)  # uses in camp and infinity battles

    message.u8(len(account.units))
    for unit in account.units:
        message.u64(unit.uid).u32(unit.code).u8(1).u32(0)  # level and experience
        message.u8(0, 0, unit.evolution)  # after grade and enchantment
        message.u8(*[1] * unit.skills)
        message.u64(0, 0)  # last use in camp and infinity battles

    base = [6001, *range(20001, 20008)]
    message.u8(len(base))
    for uid, code in enumerate(base, 300):
        message.u64(uid).u32(code).u8(1).u8(0).u64(0)  # level, no work going on


def add_decks(message: Fields, account: Account) -> None:
    leader = account.heroes[0].uid if account.heroes else 0
    for deck in range(7):
        message.u8(deck)
        if deck not in DECKS_WITHOUT_LEADER:
            message.u64(leader)
        message.u8(0, 0, 0, 0, 0)  # members

    message.u8(0).u64(0).u8(0, 0)  # camp battles today
    message.u8(0).text("")
    message.u64(0, 0, 0)  # barricades
    message.u8(0)  # camp battles of the past


def add_quests(message: Fields) -> None:
    message.u64(0).u32(0)  # daily rewards taken
    for quest in rows("daily_quest"):
        message.u8(0)
    message.i8(*[0] * MAIN_QUESTS)
    message.u32(*[0] * COUNTERS)
    message.i16(0).u32(0)  # for guild quests
    message.i16(0, 0)  # mails


def add_daily_play(message: Fields) -> None:
    """The day of the last play and the plays on it, mode by mode."""
    message.u64(0).u8(0)  # hero battle
    message.u64(0).u8(0)
    message.u64(0).u8(0)  # world boss
    message.u64(0).u8(0, 0)  # boss dungeon
    message.u64(0).u8(0).u64(0)  # attendance: days, and the last one
    message.u64(0).u8(0, 0)  # Warigari
    for _ in range(CAMP_MISSIONS):
        message.u8(0, 0)
    message.u8(0)  # camp missions under way


def add_events(message: Fields) -> None:
    message.i16(0)  # the account's own events
    message.u8(0)  # no monthly ticket
    for _ in range(2):
        message.u8(0, 0).flag(False)  # rewards taken for chapters, then for levels
    message.u8(0)  # no roulette
    message.u8(0)
    message.u8(0, 100).u64(0)  # infinity battle: level, health in percent


def add_guild_and_switches(message: Fields) -> None:
    message.u64(0, 0)  # no guild
    message.u8(0).u64(0)  # lobby invasions today
    message.u8(0)  # event rewards taken
    message.u8(32).flag(False)  # all guide quests are done
    message.u32(0x7FF)  # push messages of every kind
    message.u8(0, 0)  # single push events
