"""How strong a fighter is, by the same sum and the same tables as on the client's screens."""

from collections import Counter

from belongings import Gear, Hero, Unit
from design import find, number, row_of

UNCHANGED = 10_000  # a ratio that leaves a value as it is
# What counts, by the keywords of the tables, with its column for a hero and for a unit.
COLUMNS = {"MAXHP": (14, 18), "DEF": (15, 19), "ATT": (16, 20)}
ATTACKS = ("PATT", "RATT", "MATT")  # melee, ranged and magic: each helps only its own kind
JEWELLERY = 2  # a type of gear

Bonus = tuple[str, int]  # a keyword, and its value


def power_of(fighter: Hero | Unit, gear: list[Gear]) -> int:
    """In what it wears of this gear."""
    is_hero = isinstance(fighter, Hero)
    row = row_of("hero" if is_hero else "unit", fighter.code)
    own_attack = ATTACKS[number(row, 7 if is_hero else 11)]
    percents = [number(row, 13 if is_hero else 17) * (fighter.level - 1)] + ([] if is_hero else bonuses(fighter, row))

    stats = {}
    for keyword, columns in COLUMNS.items():
        value = number(row, columns[not is_hero])
        stats[keyword] = value + sum((value * percent + 50) // 100 for percent in percents)
    for keyword, ratio in passive_skills(fighter, row):
        scale(stats, "ATT" if keyword == own_attack else keyword, ratio)

    if is_hero:
        options = Counter()
        for piece in gear:
            if piece.uid in fighter.gear:
                for keyword, value in options_of(piece):
                    options[keyword] += value - (0 if keyword in ("IATT", "IDEF") else UNCHANGED)
        for keyword in ("MAXHP", "ATT", "DEF"):
            scale(stats, keyword, UNCHANGED + options[keyword])
        scale(stats, "ATT", UNCHANGED + options[own_attack])
        stats["ATT"] += options["IATT"]
        stats["DEF"] += options["IDEF"]
    return stats["ATT"] + stats["DEF"] + stats["MAXHP"] // 5


def scale(stats: dict[str, int], keyword: str, ratio: int) -> None:
    if keyword in stats:
        stats[keyword] = stats[keyword] * ratio // UNCHANGED


def bonuses(unit: Unit, row: dict) -> list[int]:
    """Of its enchantment and its evolution, in percent."""
    enchantment = find("unit_enchant", {0: number(row, 5), 1: unit.grade, 4: unit.enchantment})
    return [number(enchantment, 2), number(find("unit_evolution", {0: unit.evolution, 1: unit.code}), 2)]


def passive_skills(fighter: Hero | Unit, row: dict) -> list[Bonus]:
    """What those that are open do to their owner."""
    is_hero = isinstance(fighter, Hero)
    reached = fighter.level if is_hero else fighter.evolution
    codes = [number(row, column) for column in ((25, 26, 27) if is_hero else (30, 31))]
    found = []
    for code, level in zip(codes, fighter.skills[3 if is_hero else 2 :]):
        skill = row_of("passive_skill", code) if code > 0 else {}
        if skill and number(skill, 4) <= reached and number(skill, 11) == 0:
            found.append((skill[("text", 0)], number(skill, 12) + number(skill, 13) * (level - 1)))
    return found


def options_of(piece: Gear) -> list[Bonus]:
    row = row_of("hero_gear", piece.code)
    value, type = number(row, 10), number(row, 6)
    rate = number(find("gear_enchant", {0: number(row, 9), 1: type, 2: piece.enchantment}), 4)
    value += number(row, 11) * (piece.level - 1) + (rate * 100 if type == JEWELLERY else rate * value // 100)
    more = [(row.get(("text", 1 + i), ""), number(row, 14 + 2 * i)) for i in range(4)]
    return [(row[("text", 0)], value), *(option for option in more if option[0])]
