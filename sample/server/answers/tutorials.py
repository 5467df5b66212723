"""The tutorials. The client plays them through without the server, which repeats what one has
done when it is reported, and only the first time."""

import contextlib
from typing import TypeVar

from account import Account
from answers.base import HEADQUARTERS, costs_of_level, raise_level, take_product
from answers.fighters import evolution_costs, experience_of_level, feed, food_value, gear_enchant_costs
from belongings import Deed, Gear, Owned
from design import GOLD, MATERIAL_1, MATERIAL_2, MINUTES, number, row_of
from fields import Fields, Request, success
from messages import RequestId
from records import add_gear
from results import Refused, Result
from session import Session

BASE, SKILLS, ENCHANT, UPGRADE, EVOLUTION, GEAR, GEAR_GRADE = 1, 2, 3, 4, 6, 7, 8

PRODUCER = 600101
EVOLVED_UNIT, ENCHANTED_UNIT = 1013, 1014
CELL, CELLS = 60013, 40  # ten from the summons, the others as a gift
WEAPON, STONE, GOLD_FOR_GEAR = 701101, 69011, 1250
GRADE_WEAPON, GOLD_FOR_GRADE = 703101, 15_000

Record = TypeVar("Record", bound=Owned)


def finish_tutorial(session: Session, request: Request) -> Fields:
    account, tutorial = session.account, request.u8()
    bit = 1 << tutorial & 0xFFFFFFFF
    is_new = not account.finished_tutorials & bit
    reply = success().u8(tutorial)
    if tutorial in GIFTS:
        if not is_new:
            raise Refused(Result.THERE_ALREADY)
        add_gear(reply, GIFTS[tutorial](account))  # the client has made it, and learns its uid
    elif is_new and tutorial in LESSONS:
        # What can't be done here, the client couldn't do either. It is over all the same.
        with contextlib.suppress(Refused):
            LESSONS[tutorial](session)
    account.finished_tutorials |= bit
    if tutorial == BASE:
        reply.u32(account.items[MATERIAL_1], account.items[MATERIAL_2]).u64(0)
    return reply


def with_code(records: list[Record], code: int) -> Record:
    for record in records:
        if record.code == code:
            return record
    raise Refused(Result.NOT_THERE)


def harvest(session: Session) -> None:
    take_product(session.account, with_code(session.account.base, PRODUCER))


def raise_skills(session: Session) -> None:
    for fighter in session.account.heroes[0], with_code(session.account.units, EVOLVED_UNIT):
        fighter.skills[0] += 1


def enchant_unit(session: Session) -> None:
    """The tutorial has given what that costs."""
    with_code(session.account.units, ENCHANTED_UNIT).enchantment += 1
    session.count(Deed.UNIT_ENCHANTED)


def raise_headquarters(session: Session) -> None:
    """It is free for a player who can't pay the whole price. The reply has no place for its gold."""
    account = session.account
    part = with_code(account.base, HEADQUARTERS)
    price = [cost for cost in costs_of_level(part) if cost[0] != MINUTES]
    with contextlib.suppress(Refused):
        account.pay(price)
    session.send_mail("보상", "본부를 업그레이드한 보상입니다.", [(GOLD, raise_level(part))])


def evolve_unit(session: Session) -> None:
    account = session.account
    unit = with_code(account.units, EVOLVED_UNIT)
    account.items[CELL] += CELLS
    account.pay(evolution_costs(unit))
    unit.evolution += 1
    session.count(Deed.UNIT_EVOLVED)


def give_weapon(account: Account) -> Gear:
    """Found halfway to its second level, then worn, fed with its twin and enchanted."""
    piece = Gear(WEAPON)
    feed(piece, experience_of_level(piece) // 2 + food_value(Gear(WEAPON)))
    account.items.update({GOLD: GOLD_FOR_GEAR, STONE: 1})
    account.pay(gear_enchant_costs(piece, False))
    piece.enchantment = 1
    account.deeds[Deed.GEAR_ENCHANTED] += 1
    account.gear.append(piece)
    design = row_of("hero_gear", WEAPON)
    with_code(account.heroes, number(design, 3)).gear[number(design, 5)] = piece.uid
    return piece


def give_raised_weapon(account: Account) -> Gear:
    account.items[GOLD] += GOLD_FOR_GRADE
    account.gear.append(Gear(number(row_of("hero_gear", GRADE_WEAPON), 8)))
    account.deeds[Deed.GEAR_RAISED] += 1
    return account.gear[-1]


LESSONS = {
    BASE: harvest,
    SKILLS: raise_skills,
    ENCHANT: enchant_unit,
    UPGRADE: raise_headquarters,
    EVOLUTION: evolve_unit,
}
GIFTS = {GEAR: give_weapon, GEAR_GRADE: give_raised_weapon}

ANSWERS = {RequestId.UpdateTutorialFlag: finish_tutorial}
