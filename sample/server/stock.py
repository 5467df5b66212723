"""The shops whose goods the server chooses, each good sold once."""

import enum
from dataclasses import dataclass, field

from clock import HOUR, MINUTE
from design import BATTLE_COINS, FIRST_MONEY, GOLD, GUILD_COINS, JEWELS, MATERIAL_1, MATERIAL_2, WORLD_BOSS_COINS
from fields import Fields

EVENT_TIME = 30 * MINUTE  # that the goods of the two events are there


class Kind(enum.IntEnum):
    SUPPLY = 0
    BATTLE_COINS = 1
    WORLD_BOSS = 2
    JEWEL_EVENT = 3
    GUILD = 4


@dataclass
class Goods:
    code: int
    amount: int
    currency: int
    price: int


@dataclass
class Shop:
    goods: list[Goods]
    since: int
    sold: set[int] = field(default_factory=set)


GOODS = {
    Kind.SUPPLY: [
        Goods(69001, 10, GOLD, 3000),
        Goods(67001, 5, GOLD, 5000),
        Goods(60013, 10, JEWELS, 50),
        Goods(MATERIAL_1, 200, GOLD, 4000),
        Goods(MATERIAL_2, 200, GOLD, 4000),
        Goods(69002, 5, GOLD, 7000),
        Goods(67002, 5, GOLD, 5000),
        Goods(60014, 5, JEWELS, 30),
        Goods(69011, 3, GOLD, 9000),
        Goods(66020, 10, JEWELS, 200),
        Goods(69019, 1, JEWELS, 150),
    ],
    Kind.BATTLE_COINS: [
        Goods(69003, 5, BATTLE_COINS, 300),
        Goods(66041, 10, BATTLE_COINS, 1000),
        Goods(67003, 5, BATTLE_COINS, 150),
        Goods(60041, 5, BATTLE_COINS, 200),
        Goods(69049, 1, BATTLE_COINS, 3000),
    ],
    Kind.WORLD_BOSS: [
        Goods(69057, 1, WORLD_BOSS_COINS, 400),
        Goods(69013, 3, WORLD_BOSS_COINS, 200),
        Goods(69012, 3, WORLD_BOSS_COINS, 200),
        Goods(69020, 1, WORLD_BOSS_COINS, 1500),
    ],
    Kind.JEWEL_EVENT: [Goods(69049, 1, JEWELS, 900), Goods(69050, 1, JEWELS, 900), Goods(69047, 1, JEWELS, 1500)],
    Kind.GUILD: [
        Goods(60057, 10, GUILD_COINS, 500),
        Goods(67004, 5, GUILD_COINS, 150),
        Goods(69004, 2, GUILD_COINS, 400),
        Goods(66057, 10, GUILD_COINS, 2000),
    ],
}


def open_shop(kind: Kind, now: int) -> Shop:
    return Shop(GOODS[kind], now)


def renew(shops: dict[Kind, Shop], kind: Kind, now: int) -> bool:
    """Whether there are new goods: the time of the old ones is over."""
    time = EVENT_TIME if kind in (Kind.SUPPLY, Kind.JEWEL_EVENT) else 6 * HOUR
    if now < shops[kind].since + time:
        return False
    shops[kind] = open_shop(kind, now)
    return True


def add_shop(message: Fields, shop: Shop) -> None:
    message.u64(shop.since)
    add_goods(message, shop)


def add_goods(message: Fields, shop: Shop) -> None:
    message.u8(len(shop.goods))
    for i, goods in enumerate(shop.goods):
        message.u32(goods.code).u16(goods.amount).u8(goods.currency - FIRST_MONEY).u32(goods.price).flag(i in shop.sold)
