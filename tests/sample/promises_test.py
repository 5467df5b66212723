"""What the sample hands out has a use, and what it asks for can be done."""

import itertools
import sys
import unittest
from collections import defaultdict
from functools import partial
from pathlib import Path

sys.path += [str(Path(__file__).parents[2] / "sample" / folder) for folder in ("server", "packer")]

import advanced
import events
from account import Account
from answers.base import finish_upgrade
from answers.events import MONTH_DAYS, attend
from answers.fighters import GRADE_STONE
from answers.quests import goal_progress
from answers.shops import (
    GEAR_BOXES,
    GEAR_TICKET,
    GOLD_BOX,
    UNIT_TICKET,
    buy_gold,
    buy_goods,
    buy_stamina,
    draw_items,
    draw_ten,
    list_goods,
)
from answers.store import buy_jewels
from belongings import Quest, Work
from clock import HOUR
from design import CHAPTERS, GOLD, JEWELS, TABLES, amounts, number, numbers, rows
from fields import Fields, Request
from session import Session
from stock import EVENT_TIME, GOODS, Kind
from tables import read_table, read_texts
from world import World

COSTS = "unit unit_evolution unit_enchant gear_enchant base_unit upgrade_base gold_storage armor_car".split()
HIDDEN_GOALS = {13, 14}  # the game never lists them
FIRST_STAGE = 170101  # of all places; an elite one has 1 more in front of its chapter
MOST_PLACES = 20  # that the game lists of an item
CHASE = 6  # a stage's mode
KILLS = 3  # what a star can ask for
# How the quests call the battles that a level opens.
BATTLES = {100000: "영웅 전투", 110000: "보스 던전", 125000: "월드 보스", 130000: "캠프 전투", 195000: "무한 전투"}


def items_in(table: str) -> set[int]:
    """The items among all that its columns name."""
    content = read_table(TABLES / f"{table}.csv")
    cells = [str(row.get(column, "")) for column in content.links for row in content.rows]
    named = {int(value) for cell in cells for value in cell.split("|") if value.isdecimal()}
    return named & {number(row, 1) for row in rows("extra_item")}


def stage_gifts() -> dict[int, dict[int, float]]:
    """The stages that give an item, and how much of it on average, 0 if only the first time."""
    gifts = defaultdict(dict)
    for chapter, is_elite in itertools.product(range(CHAPTERS), (False, True)):
        for stage, row in enumerate(rows(f"chapter{chapter}{'_elite' * is_elite}_reward")):
            place = FIRST_STAGE + 10000 * is_elite + 100 * chapter + stage
            if number(row, 48):
                gifts[number(row, 45)][place] = number(row, 46) * is_elite
            for column in range(5, 45, 5):
                code, most, least, is_given = (number(row, column + i) for i in range(4))
                if is_given:
                    gifts[code][place] = gifts[code].get(place, 0) + ((max(most - 1, least) + least) / 2 if least else most)
    return gifts


def zombies_to_come(stage: dict) -> int:
    """At most, in the groups that come again and again until the time is up."""
    sizes = {number(row, 0): sum(number(row, column) for column in range(2, 11, 2)) for row in rows("enemy_group")}
    if number(stage, 2) == CHASE:  # each call for help brings one of the groups
        chase = rows("chase_mission")[number(stage, 4) - 1]
        return sum(sizes[number(stage, 34 + 5 * number(chase, column))] for column in range(9, 26, 4))

    come, end = 0, number(stage, 7)
    for column in range(38, 88, 5):
        first, group, pause, interval, rounds = (number(stage, column + i) for i in range(5))
        if first:
            starts = range(first, end, pause + (sizes[group] - 1) * interval)[: rounds or None]
            come += sum(min(sizes[group], (end - start) // interval + 1) for start in starts)
    return come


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

    def test_a_stage_brings_as_many_zombies_as_a_star_asks_for(self) -> None:
        for chapter, elite in itertools.product(range(CHAPTERS), ("", "_elite")):
            for place, stage in enumerate(rows(f"chapter{chapter}{elite}"), start=1):
                wanted = [number(stage, column + 1) for column in (11, 13, 15) if number(stage, column) == KILLS]
                with self.subTest(chapter=f"{chapter + 1}{elite}", place=place):
                    self.assertLessEqual(max(wanted, default=0), zombies_to_come(stage))

    def test_the_quests_of_a_day_wait_for_no_level(self) -> None:
        texts = read_texts(TABLES.parent / "texts" / "string_etc_kr.txt")
        opened_later = [BATTLES[number(row, 1)] for row in rows("content_open") if number(row, 1) in BATTLES]
        goals = [texts[number(row, 3)] for row in rows("daily_quest")]
        self.assertEqual([], [goal for goal in goals if any(battle in goal for battle in opened_later)])

    def test_an_item_names_the_stages_that_give_most_of_it(self) -> None:
        gifts = stage_gifts()
        for row in rows("extra_item"):
            given = gifts[number(row, 1)]
            listed = {place for place in numbers(row, 1) if place >= FIRST_STAGE}
            with self.subTest("correct the stages in extra_item.csv", item=number(row, 1)):
                self.assertEqual(set(), listed - given.keys())
                if left := given.keys() - listed:
                    self.assertEqual(MOST_PLACES, len(numbers(row, 1)))
                    self.assertLessEqual(max(given[place] for place in left), min(given[place] for place in listed))

    def test_summons_bring_what_fights_for_the_player_and_nothing_that_a_stage_will_give(self) -> None:
        account = Account(1, "", "")
        own = {unit.code for unit in account.units}
        cells = {code: number(row, 1) for row in rows("unit_evolution") for code in numbers(row, 1)}
        bonus, *others = draw_ten(account)
        (joining,) = [row for row in account.units_to_join() if amounts(row, 2, 3) == [bonus]]
        self.assertNotIn(bonus[0], {number(row, 45) for i in range(CHAPTERS) for row in rows(f"chapter{i}_reward")})
        self.assertLessEqual({cells[code] for code, _ in others}, own | {number(joining, 1)})
        self.assertEqual({bonus[0]}, {code for code, _ in draw_items(account, 500) if cells.get(code) not in own})

    def test_whatever_the_shop_sells_counts_as_the_days_purchase(self) -> None:
        for buy in (buy_gold, buy_stamina, partial(buy_goods, Kind.SUPPLY)):
            account = Account(1, "", "")
            account.items[JEWELS] = 100
            buy(Session(World(), None, account), Request(bytes(3)))  # the first that is there
            self.assertEqual(1, account.today.quests[Quest.PURCHASE], buy)

    def test_jewels_open_their_shop_for_the_hour_that_the_client_promises(self) -> None:
        world = World(fixed_time=0)
        account = Account(1, "", "", purchases={"payload": None})
        session = Session(world, None, account)
        buy_jewels(session, Request(Fields().u16(0).u8(0).text("payload", "", "").data))
        end = world.now() + HOUR
        for minutes in (0, 31, 59):
            world.fixed_time = 60 * minutes
            goods = Request(bytes(1) + list_goods(Kind.JEWEL_EVENT, session, Request(bytes(2))).data)
            self.assertEqual(end, goods.u64() + EVENT_TIME, minutes)

    def test_every_upgrade_pays_the_gold_that_the_client_shows_flying(self) -> None:
        account = advanced.advanced_account(1, "", "", 0, 0)
        for part in account.base:
            part.work, before = Work.UPGRADE, account.items[GOLD]
            finish_upgrade(Session(World(), None, account), Request(bytes(2) + part.uid.to_bytes(8, "little")))
            self.assertGreater(account.items[GOLD], before, part.code)

    def test_the_last_day_of_attendance_brings_the_months_bonus(self) -> None:
        account = Account(1, "", "", days_attended=MONTH_DAYS - 1)
        attend(Session(World(), None, account), Request(bytes(2)))
        self.assertIn(account.mails[-1].rewards, [amounts(row, 1, 2) for row in rows("attendance_event")])


if __name__ == "__main__":
    unittest.main()
