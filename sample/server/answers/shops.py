"""What is bought with the game's own money: summons, goods, gold and stamina."""

import random
from functools import partial

from account import Account
from belongings import Gear, Quest
from clock import DAY
from design import (
    FIRST_MONEY,
    GOLD,
    JEWELS,
    MATERIAL_1,
    MATERIAL_2,
    MOST_STAMINA,
    STAMINA,
    Amounts,
    amounts,
    number,
    numbers,
    row_at,
    row_of,
    rows,
)
from fields import Fields, Request, success
from messages import RequestId
from results import Refused, Result
from rewards import Rewards
from session import Session
from stock import Kind, add_shop, open_shop, renew

# By the kind of summons: ten at once, one, and one for gold, which is free twice a day.
SUMMONS = [(JEWELS, 2700), (JEWELS, 300), (GOLD, 20_000)]
GOLD_SUMMONS = 2
PULLS_OF_TEN = 11

# What one gets, and the jewels for it.
GOLD_OFFERS = [(20_000, 20), (55_000, 50), (115_000, 100), (360_000, 300), (1_250_000, 1000)]
STAMINA_OFFERS = [(30, 20), (60, 40), (120, 70), (180, 100), (240, 130), (300, 150)]

SHOP_RESET_PRICE = 20  # jewels
MATERIALS = (MATERIAL_1, MATERIAL_2)

COMMON_GRADES = (1, 1, 1, 3)  # of summoned gear
UNIT_TICKET, GEAR_TICKET, GOLD_BOX = 69049, 69050, 69051
GEAR_BOXES = {69019: (3,), 69020: (5,), 69047: (5,), 69048: (5,)}  # the grades in them
GOLD_IN_BOX = 1000
MOST_AT_ONCE = 10  # tickets and boxes, but for the gold


# ---- Summons ----


def summon_prices(session: Session, request: Request) -> Fields:
    reply = Fields().u8(len(SUMMONS))
    for currency, price in SUMMONS:
        reply.u32(currency, price).u16(0).flag(False)  # no discount
    return reply


def pay_summons(account: Account, request: Request, last_free: int, now: int) -> tuple[int, int]:
    """How many there are, and the time of the last free ones."""
    kind, is_free = request.u8(), request.flag()
    if kind >= len(SUMMONS):
        raise Refused(Result.NOT_THERE)
    if is_free:
        if kind != GOLD_SUMMONS or last_free // (DAY // 2) == now // (DAY // 2):
            raise Refused(Result.NO_TRIES)
        return 1, now
    account.pay([SUMMONS[kind]])
    return 1 if kind else PULLS_OF_TEN, last_free


def draw_items(account: Account, pulls: int) -> Amounts:
    """Cells for the account's units, and orders with which the next one joins."""
    orders = [code for row in account.summoned_units()[:1] for code in numbers(row, 2)]
    return draw(cells_for({unit.code for unit in account.units}) + orders, pulls)


def draw_ten(account: Account) -> Amounts:
    """Each time one more unit joins, while one is to be had. Its orders come first, which the client shows as the bonus."""
    joining = account.summoned_units()[:1]
    bonus = [cost for row in joining for cost in amounts(row, 2, 3)]
    fighting = {unit.code for unit in account.units} | {number(row, 1) for row in joining}
    return bonus + draw(cells_for(fighting), PULLS_OF_TEN - len(bonus))


def cells_for(units: set[int]) -> list[int]:
    """With which they evolve."""
    return sorted({code for row in rows("unit_evolution") if number(row, 1) in units for code in numbers(row, 1)})


def draw(codes: list[int], pulls: int) -> Amounts:
    return [(random.choice(codes), random.randint(3, 10)) for _ in range(pulls)]


def draw_gear(pulls: int, grades: tuple[int, ...]) -> list[Gear]:
    pieces = {grade: [number(row, 1) for row in rows("hero_gear") if number(row, 9) == grade] for grade in grades}
    return [Gear(random.choice(pieces[random.choice(grades)])) for _ in range(pulls)]


def summon_units(session: Session, request: Request) -> Fields:
    account = session.account
    pulls, free = pay_summons(account, request, account.free_unit_summons, session.now())
    account.free_unit_summons = free
    drawn = draw_ten(account) if pulls == PULLS_OF_TEN else draw_items(account, pulls)
    reply = success().u32(account.items[GOLD], account.items[JEWELS]).u64(free)
    add_shown(reply, drawn)
    session.go_on_with(Quest.SUMMONS)
    return Rewards(session, drawn, reply).items().end()


def add_shown(reply: Fields, drawn: Amounts) -> None:
    """One by one, while the bag gets them together."""
    reply.u8(len(drawn))
    for reward in drawn:
        reply.u32(*reward)


def summon_gear(session: Session, request: Request) -> Fields:
    account = session.account
    check_room(account, 1)
    pulls, free = pay_summons(account, request, account.free_gear_summons, session.now())
    account.free_gear_summons = free
    session.go_on_with(Quest.SUMMONS)
    reply = success().u32(account.items[GOLD], account.items[JEWELS]).u64(free)
    return Rewards(session, [], reply).gear(draw_gear(pulls, COMMON_GRADES)).end()


def check_room(account: Account, pieces: int) -> None:
    if pieces > account.room_for_gear():
        raise Refused(Result.NO_ROOM)


def use_item(session: Session, request: Request) -> Fields:
    """Tickets and boxes. The gold of one comes by mail."""
    account, code, count = session.account, request.u32(), request.u16()
    if count > MOST_AT_ONCE and code != GOLD_BOX:
        raise Refused(Result.NOT_READY)
    gear, items = [], []
    if code == UNIT_TICKET:
        items = draw_items(account, PULLS_OF_TEN * count)
    elif code == GEAR_TICKET:
        gear = draw_gear(PULLS_OF_TEN * count, COMMON_GRADES)
    elif code in GEAR_BOXES:
        gear = draw_gear(count, GEAR_BOXES[code])
    elif code == GOLD_BOX:
        items = [(GOLD, GOLD_IN_BOX * count)]
    else:
        raise Refused(Result.NOT_THERE)
    check_room(account, len(gear))
    account.pay([(code, count)])

    rewards = Rewards(session, items).gear(gear)
    add_shown(rewards.reply, items)
    rewards.items().reply.u32(account.items[STAMINA])
    return rewards.end()


# ---- Goods ----


def sell_item(session: Session, request: Request) -> Fields:
    account, code, count = session.account, request.u64(), request.u16()
    price = number(row_of("extra_item", code), 7)
    if not price:
        raise Refused(Result.NOT_READY)
    account.pay([(code, count)])
    account.items[GOLD] += count * price
    return success().u32(account.items[GOLD])


def list_goods(kind: Kind, session: Session, request: Request) -> Fields:
    shops = session.account.shops
    renew(shops, kind, session.now())
    reply = Fields().flag(True)
    add_shop(reply, shops[kind])
    return reply


def buy_goods(kind: Kind, session: Session, request: Request) -> Fields:
    account, shop = session.account, session.account.shops[kind]
    if kind == Kind.GUILD:
        account.check_guild(request.u64())
    index = request.u8()
    if index >= len(shop.goods):
        raise Refused(Result.NOT_THERE)
    if index in shop.sold:
        raise Refused(Result.THERE_ALREADY)

    goods = shop.goods[index]
    account.pay([(goods.currency, goods.price)])
    account.items[goods.code] += goods.amount
    shop.sold.add(index)
    session.go_on_with(Quest.PURCHASE)
    reply = success().u8(goods.currency - FIRST_MONEY).u32(account.items[goods.currency])
    if goods.code in MATERIALS:
        return reply.u8(1 + MATERIALS.index(goods.code)).u32(account.items[goods.code])
    return reply.u8(3).u32(goods.code).u64(goods.code).u32(goods.amount)


def reset_goods(kind: Kind, session: Session, request: Request) -> Fields:
    account = session.account
    if kind == Kind.GUILD:
        account.check_guild(request.u64())
    account.pay([(JEWELS, SHOP_RESET_PRICE)])
    account.shops[kind] = open_shop(kind, session.now())
    reply = success().u32(account.items[JEWELS])
    add_shop(reply, account.shops[kind])
    return reply


# ---- Gold, stamina and mileage ----


def list_offers(offers: list[tuple[int, int]], session: Session, request: Request) -> Fields:
    reply = Fields().u8(len(offers))
    for offer in offers:
        reply.u32(*offer)
    return reply


def take_offer(session: Session, currency: int, offers: list[tuple[int, int]], index: int) -> None:
    if index >= len(offers):
        raise Refused(Result.NOT_THERE)
    amount, jewels = offers[index]
    session.account.pay([(JEWELS, jewels)])
    session.account.items[currency] += amount
    session.go_on_with(Quest.PURCHASE)


def buy_gold(session: Session, request: Request) -> Fields:
    take_offer(session, GOLD, GOLD_OFFERS, request.u8())
    return success().u32(session.account.items[GOLD], session.account.items[JEWELS])


def buy_stamina(session: Session, request: Request) -> Fields:
    if session.account.items[STAMINA] > MOST_STAMINA:
        raise Refused(Result.AT_MOST)
    take_offer(session, STAMINA, STAMINA_OFFERS, request.u8())
    return success().u32(session.account.items[STAMINA], session.account.items[JEWELS])


def use_mileage(session: Session, request: Request) -> Fields:
    """One of a grade's five rewards, for its points."""
    account, design, index = session.account, row_at("mileage", request.u8()), request.u8()
    choices = amounts(design, 1, 2)
    if index >= len(choices):
        raise Refused(Result.NOT_THERE)
    if account.mileage < number(design, 0):
        raise Refused(Result.EXPLAINED, "마일리지가 부족합니다.")
    account.mileage -= number(design, 0)
    code, amount = choices[index]
    account.items[code] += amount
    return success().u32(account.mileage, code).u64(code).u32(amount)


ANSWERS = {
    RequestId.SellItem: sell_item,
    RequestId.CellShopInfo: summon_prices,
    RequestId.CellShopBuy: summon_units,
    RequestId.GearShopInfo: summon_prices,
    RequestId.GearShopBuy: summon_gear,
    RequestId.SupplyShopInfo: partial(list_goods, Kind.SUPPLY),
    RequestId.SupplyShopBuy: partial(buy_goods, Kind.SUPPLY),
    RequestId.JewelEventShopInfo: partial(list_goods, Kind.JEWEL_EVENT),
    RequestId.JewelEventShopBuy: partial(buy_goods, Kind.JEWEL_EVENT),
    RequestId.BattleCoinShopInfo: partial(list_goods, Kind.BATTLE_COINS),
    RequestId.BattleCoinShopBuy: partial(buy_goods, Kind.BATTLE_COINS),
    RequestId.WorldBossShopInfo: partial(list_goods, Kind.WORLD_BOSS),
    RequestId.WorldBossShopBuy: partial(buy_goods, Kind.WORLD_BOSS),
    RequestId.BattleCoinShopReset: partial(reset_goods, Kind.BATTLE_COINS),
    RequestId.WorldBossShopReset: partial(reset_goods, Kind.WORLD_BOSS),
    RequestId.GuildShopInfo: partial(list_goods, Kind.GUILD),
    RequestId.GuildShopBuy: partial(buy_goods, Kind.GUILD),
    RequestId.GuildShopReset: partial(reset_goods, Kind.GUILD),
    RequestId.ChargeGoldShopInfo: partial(list_offers, GOLD_OFFERS),
    RequestId.ChargeGold: buy_gold,
    RequestId.ChargeStaminaShopInfo: partial(list_offers, STAMINA_OFFERS),
    RequestId.ChargeStamina: buy_stamina,
    RequestId.UseSummonTicket: use_item,
    RequestId.UseJewelMileage: use_mileage,
}
