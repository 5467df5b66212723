"""What the sample hands out has a use, and what it asks for can be done."""

import sys
import unittest
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

import advanced
import events
from account import Account
from answers.events import MONTH_DAYS, attend
from answers.fighters import GRADE_STONE
from answers.quests import goal_progress
from answers.shops import GEAR_BOXES, GEAR_TICKET, GOLD_BOX, UNIT_TICKET
from belongings import Quest
from design import TABLES, amounts, number, rows
from fields import Request
from session import Session
from stock import GOODS
from tables import read_table
from world import World

COSTS = "unit unit_evolution unit_enchant gear_enchant base_unit upgrade_base gold_storage armor_car".split()
HIDDEN_GOALS = {13, 14}  # the game never lists them


def items_in(table: str) -> set[int]:
    """The items among all that its columns name."""
    content = read_table(TABLES / f"{table}.csv")
    cells = [str(row.get(column, "")) for column in content.links for row in content.rows]
    named = {int(value) for cell in cells for value in cell.split("|") if value.isdecimal()}
    return named & {number(row, 1) for row in rows("extra_item")}


class PromisesTest(unittest.TestCase):
    def test_every_item_that_can_be_had_has_a_use(self) -> None:
        tables = {path.stem for path in TABLES.glob("*.csv")} - {"extra_item", *COSTS}
        had = {table: items_in(table) for table in tables} | {
            "shops": {goods.code for shop in GOODS.values() for goods in shop},
            "events": {code for event in events.EVENTS for step in event.rewards for code, _ in step},
            "advanced": set(advanced.ITEMS),
        }
        raised = {number(row, 9) for row in rows("hero_gear") if number(row, 8)}
        used = {UNIT_TICKET, GEAR_TICKET, GOLD_BOX, *GEAR_BOXES}.union(*map(items_in, COSTS))
        for row in rows("extra_item"):
            if number(row, 5) or (number(row, 4) == GRADE_STONE and number(row, 3) in raised):
                used.add(number(row, 1))
        items = {number(row, 1) for row in rows("extra_item")}
        self.assertEqual({}, {source: left for source, codes in had.items() if (left := codes & items - used)})

    def test_every_quest_can_be_fulfilled(self) -> None:
        self.assertEqual(len(Quest), len(rows("daily_quest")))
        self.assertEqual(len(Quest) - 1, number(rows("daily_quest")[Quest.ALL_OTHERS - 1], 1))

        counted = goal_progress(Account(1, "", "")).keys() | HIDDEN_GOALS
        reached = [row for row in rows("main_quest") if number(row, 2) <= len(rows("account_level"))]
        self.assertEqual(set(), {number(row, 5) for row in reached} - counted)

    def test_the_last_day_of_attendance_brings_the_months_bonus(self) -> None:
        account = Account(1, "", "", days_attended=MONTH_DAYS - 1)
        attend(Session(World(), None, account), Request(bytes(2)))
        self.assertIn(account.mails[-1].rewards, [amounts(row, 1, 2) for row in rows("attendance_event")])


if __name__ == "__main__":
    unittest.main()
