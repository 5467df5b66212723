"""The message that gives a client its whole account at the login."""

from account import CHAPTERS, Account, number, rows
from fields import Fields

MINUTE = 60 * 10_000_000  # of the server's time
MAIN_QUESTS = 19
COUNTERS = 23
CAMP_MISSIONS = 10
MARKETS_WITH_COUPON_SWITCH = (1, 4)
HERO_BATTLE = 1  # a deck of heroes only
DECKS_WITHOUT_LEADER = (HERO_BATTLE, 2)

# Code, number, currency (300000 + this) and price.
SUPPLY_GOODS = [(69001, 10, 1, 3000), (67001, 5, 1, 5000), (60013, 10, 2, 50)]
JEWEL_EVENT_GOODS = [(69049, 1, 2, 900), (69050, 1, 2, 900)]
BATTLE_COIN_GOODS = [(69003, 5, 3, 300), (66041, 10, 3, 1000)]
WORLD_BOSS_GOODS = [(69056, 1, 5, 400), (69013, 3, 5, 200)]
GUILD_GOODS = [(68006, 5, 6, 500)]

# What the account has done so far.
DONE = {0: 40, 1: 25, 2: 5, 3: 3, 6: 4, 8: 2, 11: 1, 12: 1, 14: 1, 18: 2, 19: 1200, 20: 90}

FULFILLED_QUESTS = [3, 4]  # of the day

MAILS = [
    ("환영합니다!", "지휘관님을 기다리고 있었습니다.", [(300002, 100), (69002, 10)]),
    ("안내", "새로운 챕터가 곧 열립니다.", []),
]


def account_message(account: Account, now: int) -> Fields:
    """The client reads it without marks or lengths: each field has to be in its place."""
    message = Fields()
    add_owner(message, account)
    add_shops(message, now)
    add_progress(message, account, now)
    add_belongings(message, account)
    add_decks(message, account, now)
    add_quests(message, now)
    add_daily_play(message, account, now)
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
    message.u32(500, 500, 500)  # battle, world-boss and guild coins
    message.u32(1000, 1000)  # materials 300010 and 300011
    message.u32(6000)  # mileage
    message.u8(account.level).u32(account.experience)


def add_shops(message: Fields, now: int) -> None:
    message.u64(0).u8(0)  # last free summoning of a unit
    message.u64(0).u8(0)  # and of gear
    message.u64(now).u8(0)  # the supply shop has one more value before its goods
    add_goods(message, SUPPLY_GOODS)
    for goods in (JEWEL_EVENT_GOODS, BATTLE_COIN_GOODS, WORLD_BOSS_GOODS, GUILD_GOODS):
        message.u64(now)
        add_goods(message, goods)


def add_goods(message: Fields, goods: list[tuple[int, int, int, int]]) -> None:
    message.u8(len(goods))
    for code, amount, currency, price in goods:
        message.u32(code).u16(amount).u8(currency).u32(price).flag(False)  # not sold out


def add_progress(message: Fields, account: Account, now: int) -> None:
    message.u8(1).i16(50)  # VIP level and experience
    message.u8(0).u64(0)  # upgrades finished at once today
    message.i16(account.stamina, 0).u64(now)
    message.u32(account.finished_tutorials)

    for chapter in account.chapters:
        message.i8(chapter.last_won).u64(chapter.stars, chapter.elite_stars)
    message.u64(0b011, 0)  # star rewards taken
    for chapter in range(CHAPTERS):
        for stage in rows(f"chapter{chapter}") + rows(f"chapter{chapter}_elite"):
            message.u8(0, 0)  # plays and resets today


def add_belongings(message: Fields, account: Account) -> None:
    message.u64(0)
    message.u8(len(account.items))
    for uid, (code, amount) in enumerate(account.items.items(), 1):
        message.u32(code).u64(uid).u32(amount)
    message.u8(1)  # extensions of the gear store
    gear = account.gear()
    message.u8(len(gear))
    for piece in gear:
        message.u64(piece.uid).u32(piece.code).u8(piece.level).u32(0).u8(piece.enchantment)  # 0 experience

    message.u8(len(account.heroes))
    for hero in account.heroes:
        message.u64(hero.uid).u32(hero.code).u8(hero.level).u32(0)  # experience
        message.u8(2, 1, 1, 1, 1, 1)  # skill levels
        message.u64(*[piece.uid if piece else 0 for piece in hero.gear])
        message.u8(0).u64(0).u8(0).u64(0)  # uses in camp and infinity battles

    message.u8(len(account.units))
    for unit in account.units:
        message.u64(unit.uid).u32(unit.code).u8(unit.level).u32(0)  # experience
        message.u8(0, 1, unit.evolution)  # after grade and enchantment
        message.u8(*[1] * unit.skills)
        message.u64(0, 0)  # last use in camp and infinity battles

    message.u8(len(account.base))
    for owned in account.base:
        message.u64(owned.uid).u32(owned.code).u8(owned.level).u8(0).u64(0)  # no work going on


def add_decks(message: Fields, account: Account, now: int) -> None:
    leader, *others = account.heroes
    for deck in range(7):
        message.u8(deck)
        if deck not in DECKS_WITHOUT_LEADER:
            message.u64(leader.uid)
        members = [leader, *others] if deck == HERO_BATTLE else account.units
        for place in range(5):
            if place < len(members):
                message.u8(1).flag(deck != HERO_BATTLE).u64(members[place].uid)
            else:
                message.u8(0)

    message.u8(1).u64(now).u8(1, 0)  # camp battles today, and the grade
    message.u8(0).text("")
    towers = [owned.uid for owned in account.base if owned.code in (6004, 6005)]
    message.u64(*towers, *[0] * (3 - len(towers)))
    message.u8(1)  # an attack on the camp: who, what it brought, and what was lost
    message.u64(now - 90 * MINUTE).u64(2).u32(0).text("떠돌이").u8(1).u32(20, 30)


def add_quests(message: Fields, now: int) -> None:
    message.u64(now).u32(1 << FULFILLED_QUESTS[0])  # the daily rewards taken
    for i, quest in enumerate(rows("daily_quest")):
        message.u8(number(quest, 1) if i in FULFILLED_QUESTS else 0)
    message.i8(*[1] * 3, *[0] * (MAIN_QUESTS - 3))  # steps done
    message.u32(*[DONE.get(i, 0) for i in range(COUNTERS)])
    message.i16(0).u32(0)  # for guild quests

    message.i16(len(MAILS))
    for uid, (title, text, rewards) in enumerate(MAILS, 1):
        message.u64(uid).text(title, text).u8(len(rewards))
        for reward in rewards:
            message.u32(*reward)
        message.flag(False).u64(now)  # not read yet
    message.i16(0)


def add_daily_play(message: Fields, account: Account, now: int) -> None:
    """The day of the last play and the plays on it, mode by mode."""
    message.u64(now).u8(1)  # hero battle
    message.u64(0).u8(0)
    message.u64(now).u8(1)  # world boss
    message.u64(now).u8(0, 0)  # boss dungeon
    message.u64(now).u8(3).u64(now - 24 * 60 * MINUTE)  # attendance: days, and the last one
    message.u64(now).u8(0, 2)  # Warigari, and its highest stage

    message.u8(1, 1)  # the first chain of camp missions has gone one step
    for _ in range(CAMP_MISSIONS - 1):
        message.u8(0, 0)
    message.u8(1)  # the second mission is under way, with one unit
    message.i16(1).u64(account.units[-1].uid).flag(False).u64(0, 0).u64(now + 30 * MINUTE)


def add_events(message: Fields) -> None:
    message.i16(0)  # the account's own events
    message.u8(0)  # no monthly ticket
    for _ in range(2):
        message.u8(0, 0).flag(False)  # rewards taken for chapters, then for levels
    message.u8(0)  # no roulette
    message.u8(0)
    message.u8(4, 100).u64(0)  # infinity battle: level, health in percent


def add_guild_and_switches(message: Fields) -> None:
    message.u64(0, 0)  # no guild
    message.u8(0).u64(0)  # lobby invasions today
    message.u8(0)  # event rewards taken
    message.u8(4).flag(False)  # the guide quest, which isn't fulfilled
    message.u32(0x7FF)  # push messages of every kind
    message.u8(0, 0)  # single push events
