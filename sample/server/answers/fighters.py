"""Heroes, army units and the gear of heroes."""

import random

from account import Account
from belongings import Deed, Gear, Hero, Quest, Unit, owned
from design import GOLD, JEWELS, MOST_EXPANSIONS, Amounts, amounts, find, number, row_of
from fields import Fields, Request, success
from messages import RequestId
from records import SKILLS_OF_UNITS, add_hero, add_unit
from results import Refused, Result
from session import Session

SKILLS_OF_HEROES = range(22, 28)  # columns of their skills
ROOM_PRICE = 50  # jewels for five more places
GRADE_STONE = 5  # a type of item


# ---- Heroes and units ----


def free_hero(session: Session, request: Request) -> Fields:
    account, code, for_jewels = session.account, request.u32(), request.flag()
    design = row_of("hero", code)
    if any(hero.code == code for hero in account.heroes):
        raise Refused(Result.THERE_ALREADY)
    stage = number(design, 31)
    if not stage or not (for_jewels or account.has_won(stage)):
        raise Refused(Result.NOT_READY)

    if not account.has_won(stage):
        account.pay([(JEWELS, number(design, 32))])
    account.heroes.append(Hero(code))
    reply = success().u32(account.items[JEWELS])
    add_hero(reply, account.heroes[-1])
    return reply


def free_unit(session: Session, request: Request) -> Fields:
    account, code = session.account, request.u32()
    design = row_of("unit", code)
    if any(unit.code == code for unit in account.units):
        raise Refused(Result.THERE_ALREADY)
    if not (costs := amounts(design, 2, 3)):
        raise Refused(Result.NOT_READY)

    account.pay(costs)
    account.units.append(Unit(code, evolution=number(design, 6)))
    reply = success()
    add_unit(reply, account.units[-1])
    return reply


def train(session: Session, request: Request) -> Fields:
    account = session.account
    fighter = owned(account.heroes + account.units, request.u64())
    used = [(request.u64(), request.u16()) for _ in range(request.u8())]  # an item's uid is its id
    experience = sum(count * number(row_of("extra_item", code), 5) for code, count in used)
    level = fighter.level
    account.pay(used)
    account.train(fighter, experience)
    if fighter.level > level:
        session.go_on_with(Quest.TRAINING)
    return success().u8(fighter.level).u32(fighter.experience)


def raise_skill(session: Session, request: Request) -> Fields:
    account = session.account
    fighter = owned(account.heroes + account.units, request.u64())
    is_active, index, all_the_way = request.flag(), request.u8(), request.flag()
    columns = SKILLS_OF_HEROES if isinstance(fighter, Hero) else SKILLS_OF_UNITS
    of_a_kind = len(columns) // 2
    if index >= of_a_kind:
        raise Refused(Result.NOT_THERE)

    place = index if is_active else of_a_kind + index
    design = row_of("hero" if isinstance(fighter, Hero) else "unit", fighter.code)
    skill = row_of("active_skill" if is_active else "passive_skill", number(design, columns[place]))
    first, highest = fighter.skills[place], min(fighter.level, number(skill, 4 if is_active else 7))
    if first >= highest:
        raise Refused(Result.AT_MOST)
    gold = 6 if is_active else 5  # its column; the growth stands behind it
    for level in range(first, highest if all_the_way else first + 1):
        price = number(skill, gold) + (level - 1) * number(skill, gold + 1)
        if level > first and price > account.items[GOLD]:
            break
        account.pay([(GOLD, price)])
        fighter.skills[place] += 1
    return success().u32(account.items[GOLD]).u8(fighter.skills[place])


def enchant_unit(session: Session, request: Request) -> Fields:
    unit = owned(session.account.units, request.u64())
    kind = number(row_of("unit", unit.code), 5)
    step = find("unit_enchant", {0: kind, 1: unit.grade, 4: unit.enchantment})
    pay_for_step(session.account, amounts(step, 1, 2))
    if number(step, 3):
        unit.grade, unit.enchantment = unit.grade + 1, 0
    else:
        unit.enchantment += 1
    session.count(Deed.UNIT_ENCHANTED, Quest.UNIT_ENCHANTMENT)
    return success().u32(session.account.items[GOLD]).u8(unit.grade, unit.enchantment)


def evolve_unit(session: Session, request: Request) -> Fields:
    unit = owned(session.account.units, request.u64())
    pay_for_step(session.account, evolution_costs(unit))
    unit.evolution += 1
    session.count(Deed.UNIT_EVOLVED)
    return success().u32(session.account.items[GOLD]).u8(unit.evolution)


def evolution_costs(unit: Unit) -> Amounts:
    return amounts(find("unit_evolution", {0: unit.evolution, 1: unit.code}), 1, 2)


def pay_for_step(account: Account, costs: Amounts) -> None:
    """The last one costs nothing, since there is no next."""
    if not costs:
        raise Refused(Result.AT_MOST)
    account.pay(costs)


# ---- Gear ----


def change_gear(session: Session, request: Request) -> Fields:
    account = session.account
    hero = owned(account.heroes, request.u64())
    changes = [(request.u8(), request.u64()) for _ in range(request.u8())]
    for slot, uid in changes:
        if uid and number(row_of("hero_gear", owned(account.gear, uid).code), 5) != slot or slot >= len(hero.gear):
            raise Refused(Result.NOT_THERE)
    for slot, uid in changes:
        for wearer in account.heroes:
            wearer.gear = [0 if worn == uid else worn for worn in wearer.gear]
        hero.gear[slot] = uid
    return success()


def expand_gear_room(session: Session, request: Request) -> Fields:
    account = session.account
    if account.gear_expansions >= MOST_EXPANSIONS:
        raise Refused(Result.AT_MOST)
    account.pay([(JEWELS, ROOM_PRICE)])
    account.gear_expansions += 1
    return success().u32(account.items[JEWELS])


def read_material(account: Account, request: Request) -> list[Gear]:
    """Gear that goes: each piece once, and none that is worn."""
    uids = [request.u64() for _ in range(request.u8())]
    if len(set(uids)) < len(uids) or any(uid in hero.gear for uid in uids for hero in account.heroes):
        raise Refused(Result.NOT_READY)
    return [owned(account.gear, uid) for uid in uids]


def sell_gear(session: Session, request: Request) -> Fields:
    account = session.account
    sold = read_material(account, request)
    gold = sum(number(row_of("hero_gear", piece.code), 22) for piece in sold)
    account.gear = [piece for piece in account.gear if piece not in sold]
    account.items[GOLD] += gold
    return success().u32(gold, account.items[GOLD])


def raise_gear(session: Session, request: Request) -> Fields:
    """Other pieces feed it."""
    account = session.account
    piece = owned(account.gear, request.u64())
    food = read_material(account, request)
    if piece in food:
        raise Refused(Result.NOT_READY)

    gold = experience = 0
    for eaten in food:
        grade = number(row_of("hero_gear", eaten.code), 9)
        gold += (grade + 1) * (250 + 10 * (eaten.level - 1))
        experience += food_value(eaten)
    account.pay([(GOLD, gold)])
    account.gear = [other for other in account.gear if other not in food]
    feed(piece, experience)
    return success().u32(account.items[GOLD]).u8(piece.level).u32(piece.experience)


def food_value(piece: Gear) -> int:
    grade = number(row_of("hero_gear", piece.code), 9)
    return 350 * (5 * grade**2 + grade + 1) + 25 * (grade + 1) ** 2 * (piece.level - 1)


def experience_of_level(piece: Gear) -> int:
    grade = number(row_of("hero_gear", piece.code), 9)
    return (grade + 1) ** 2 * 50 * (piece.level - 1) + grade**2 * 3000 + 300


def feed(piece: Gear, experience: int) -> None:
    """The surplus is spent on levels beyond the last, which are then cut off: the client counts so."""
    most = number(row_of("hero_gear", piece.code), 12)
    piece.experience += experience
    while piece.experience >= (needed := experience_of_level(piece)):
        piece.experience -= needed
        piece.level += 1
    piece.level = min(piece.level, most)


def enchant_gear(session: Session, request: Request) -> Fields:
    """It can fail, which costs a step without protection."""
    account = session.account
    piece, is_protected = owned(account.gear, request.u64()), request.flag()
    pay_for_step(account, gear_enchant_costs(piece, is_protected))
    gained = int(random.randrange(100) < session.world.enchant_luck)
    if gained:
        piece.enchantment += 1
    elif not is_protected:
        piece.enchantment = max(piece.enchantment - 1, 0)
    session.count(Deed.GEAR_ENCHANTED, Quest.GEAR_ENCHANTMENTS)
    return success().u32(account.items[GOLD], 0).u8(gained, piece.enchantment)


def gear_enchant_costs(piece: Gear, is_protected: bool) -> Amounts:
    design = row_of("hero_gear", piece.code)
    step = find("gear_enchant", {0: number(design, 9), 1: number(design, 6), 2: piece.enchantment})
    return amounts(step, 4, 5) if is_protected else amounts(step, 1, 2)


def raise_grade(session: Session, request: Request) -> Fields:
    """With a stone or with another piece."""
    account = session.account
    piece, is_stone = owned(account.gear, request.u64()), request.flag()
    design = row_of("hero_gear", piece.code)
    if not number(design, 8):
        raise Refused(Result.AT_MOST)
    grade, material = number(design, 9), request.u64()
    price = GOLD, number(find("gear_grade", {0: grade}), 3)

    if is_stone:
        stone = find("extra_item", {1: material, 3: grade, 4: GRADE_STONE})
        account.pay([price, (number(stone, 1), 1)])
    else:
        other = owned(account.gear, material)
        if other is piece or any(material in hero.gear for hero in account.heroes):
            raise Refused(Result.NOT_READY)
        account.pay([price])
        account.gear.remove(other)
    piece.code, piece.level = number(design, 8), 1
    session.count(Deed.GEAR_RAISED)
    return success().u32(account.items[GOLD])


ANSWERS = {
    RequestId.HeroOpen: free_hero,
    RequestId.HeroLevelUp: train,
    RequestId.HeroSkillLevelUp: raise_skill,
    RequestId.HeroGearChange: change_gear,
    RequestId.GearInvenExpand: expand_gear_room,
    RequestId.SellGear: sell_gear,
    RequestId.GearLevelUp: raise_gear,
    RequestId.GearEnchant: enchant_gear,
    RequestId.GearGradeUp: raise_grade,
    RequestId.UnitOpen: free_unit,
    RequestId.UnitLevelUp: train,
    RequestId.UnitSkillLevelUp: raise_skill,
    RequestId.UnitEnchant: enchant_unit,
    RequestId.UnitEvolution: evolve_unit,
}
