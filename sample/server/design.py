"""The design tables that the client has too: prices, ids and rewards have no other place."""

import functools
import pathlib

from results import Refused, Result
from tables import read_table

TABLES = pathlib.Path(__file__).parent.parent / "content/tables"

FIRST_MONEY = 300000  # currencies are told by how far they are from it
GOLD, JEWELS, BATTLE_COINS, EXPERIENCE, WORLD_BOSS_COINS, GUILD_COINS = range(300001, 300007)
MINUTES = 300008  # how long an upgrade takes; it stands among the costs
STAMINA, MATERIAL_1, MATERIAL_2 = range(300009, 300012)
ALL_MONEY = (GOLD, JEWELS, BATTLE_COINS, WORLD_BOSS_COINS, GUILD_COINS, MATERIAL_1, MATERIAL_2, STAMINA)
SWEEP_TICKET = 69018

CHAPTERS = 10
CAMP_BATTLES = 10  # a day
MOST_STAMINA = 9999
MOST_EXPANSIONS = 10  # of the room for gear

Amounts = list[tuple[int, int]]  # of items or money, by their ids


@functools.cache
def rows(table: str) -> list[dict]:
    """One that the sample lacks has none."""
    path = TABLES / f"{table}.csv"
    return read_table(path).rows if path.exists() else []


def find(table: str, columns: dict[int, int]) -> dict:
    """The row with these numbers. What a request names may not be there."""
    wanted = [(("number", column), value) for column, value in columns.items()]
    for row in rows(table):
        if all(row.get(column, 0) == value for column, value in wanted):
            return row
    raise Refused(Result.NOT_THERE)


def row_of(table: str, id: int) -> dict:
    return find(table, {1: id})


def row_at(table: str, index: int) -> dict:
    if not 0 <= index < len(rows(table)):
        raise Refused(Result.NOT_THERE)
    return rows(table)[index]


def number(row: dict, column: int) -> int:
    return row.get(("number", column), 0)


def numbers(row: dict, column: int) -> list[int]:
    """A cell that holds a list."""
    return [int(value) for value in row.get(("text", column), "").split("|") if value]


def amounts(row: dict, items: int, counts: int) -> Amounts:
    """Two cells side by side, with the ids and how many of each."""
    return list(zip(numbers(row, items), numbers(row, counts)))
