"""The message that gives a client its whole account at the login."""

from account import Account
from belongings import mission_id
from clock import DAY
from design import BATTLE_COINS, GOLD, GUILD_COINS, JEWELS, MATERIAL_1, MATERIAL_2, STAMINA, WORLD_BOSS_COINS, rows
from events import HYPER_QUEST, PUSH_EVENTS, TICKET_DAYS, add_event_uses, add_roulette, has_ticket
from fields import Fields
from records import add_buildings, add_gear, add_hero, add_mails, add_unit
from stock import Kind, add_goods, add_shop

MAIN_QUESTS = 19
COUNTERS = 23
MARKETS_WITH_COUPON_SWITCH = (1, 4)
DECKS_WITHOUT_LEADER = (1, 2)
MOST_TOWERS = 3
SUPPORT_BUILDINGS = 1 << 5  # no tutorial leads to them: they are open to whoever can manage the base


def account_message(account: Account, now: int, invasions_over: int) -> Fields:
    """The client reads it without marks or lengths: each field has to be in its place."""
    message = Fields()
    add_owner(message, account)
    add_shops(message, account)
    add_progress(message, account, now)
    add_belongings(message, account)
    add_decks(message, account, now)
    add_quests(message, account, now)
    add_daily_play(message, account, now)
    add_events(message, account, now)
    add_guild_and_switches(message, account, now, invasions_over)
    message.text(account.session_key, "").u64(now)
    if account.market in MARKETS_WITH_COUPON_SWITCH:
        message.flag(True)
    return message


def add_owner(message: Fields, account: Account) -> None:
    message.u64(account.user).u8(account.face).text("").u32(0, 0).text(account.nickname).flag(False).u32(0).u8(0)
    message.text("", "", "", "", "")  # the device
    for money in (GOLD, JEWELS, BATTLE_COINS, WORLD_BOSS_COINS, GUILD_COINS, MATERIAL_1, MATERIAL_2):
        message.u32(account.items[money])
    message.u32(account.mileage).u8(account.level).u32(account.experience)


def add_shops(message: Fields, account: Account) -> None:
    for summons in (account.free_unit_summons, account.free_gear_summons):
        message.u64(summons).u8(0)
    supplies = account.shops[Kind.SUPPLY]
    message.u64(supplies.since).u8(0)  # it alone has one more value before its goods
    add_goods(message, supplies)
    for kind in (Kind.JEWEL_EVENT, Kind.BATTLE_COINS, Kind.WORLD_BOSS, Kind.GUILD):
        add_shop(message, account.shops[kind])


def add_progress(message: Fields, account: Account, now: int) -> None:
    message.u8(account.vip_level).i16(50)  # and its experience
    message.u8(account.today.finishes).u64(0)
    message.i16(account.items[STAMINA], 0).u64(account.stamina_since or now)
    message.u32(account.finished_tutorials | SUPPORT_BUILDINGS)

    for chapter in account.chapters:
        message.i8(chapter.last_won).u64(*chapter.stars)
    message.u64(*account.star_rewards)
    for chapter in range(len(account.chapters)):
        for stage in range(len(rows(f"chapter{chapter}") + rows(f"chapter{chapter}_elite"))):
            message.u8(account.today.plays[chapter, stage], account.today.resets[chapter, stage])


def add_belongings(message: Fields, account: Account) -> None:
    message.u64(0)
    bag = account.bag()
    message.u8(len(bag))
    for code, amount in bag.items():
        message.u32(code).u64(code).u32(amount)
    message.u8(account.gear_expansions, len(account.gear))
    for piece in account.gear:
        add_gear(message, piece)

    message.u8(len(account.heroes))
    for hero in account.heroes:
        add_hero(message, hero)
    message.u8(len(account.units))
    for unit in account.units:
        add_unit(message, unit)
    add_buildings(message, account.base)


def add_decks(message: Fields, account: Account, now: int) -> None:
    for kind, deck in sorted(account.decks.items()):
        message.u8(kind)
        if kind not in DECKS_WITHOUT_LEADER:
            message.u64(deck.leader)
        for member in deck.members:
            message.flag(member is not None)
            if member:
                message.u8(member[0]).u64(member[1])

    message.u8(account.today.camp_battles).u64(now).u8(account.today.camps_won, 0)
    message.u8(0).text("")
    message.u64(*account.towers, *[0] * (MOST_TOWERS - len(account.towers)))
    message.u8(len(account.attacks))  # on the camp: who, what it brought, and what was lost
    for attack in account.attacks:
        message.u64(attack.time, attack.user).u32(0).text(attack.name).flag(not attack.repelled)
        if not attack.repelled:
            message.u32(*attack.losses)


def add_quests(message: Fields, account: Account, now: int) -> None:
    today = account.today
    message.u64(now).u32(sum(1 << quest - 1 for quest in today.quests_taken))
    message.u8(*[today.quests[quest] for quest in range(1, len(rows("daily_quest")) + 1)])
    message.i8(*[account.goals_reached[quest] for quest in range(1, MAIN_QUESTS + 1)])
    message.u32(*[account.deeds[i] for i in range(COUNTERS)])
    message.i16(0).u32(account.guild_missions)

    add_mails(message, account.mails).i16(0)


def add_daily_play(message: Fields, account: Account, now: int) -> None:
    """The day of the last play and the plays on it, mode by mode."""
    today = account.today
    message.u64(now).u8(today.hero_battles)
    message.u64(0).u8(0)
    message.u64(now).u8(today.world_bosses)
    message.u64(now).u8(today.dungeons, 0)
    message.u64(now).u8(account.days_attended).u64(account.last_attendance)
    message.u64(now).u8(today.warigari, account.highest_warigari)

    for mission in account.missions:
        message.u8(mission.steps, mission.times)
    running = [(i, mission) for i, mission in enumerate(account.missions) if mission.members]
    message.u8(len(running))
    for i, mission in running:
        message.i16(mission_id(i, mission) - 1)
        for uid, is_hero in mission.members:
            message.u64(uid).flag(is_hero)
        message.u64(*[0] * (3 - len(mission.members)), mission.until)


def add_events(message: Fields, account: Account, now: int) -> None:
    add_event_uses(message, account, now)
    message.flag(has_ticket(account, now))
    if has_ticket(account, now):
        message.u8(0).u64((account.ticket_until - TICKET_DAYS) * DAY)  # its first day
    for taken in account.reward_steps:
        message.u8(taken.normal, taken.special).flag(taken.bought)
    add_roulette(message.flag(True), account)
    message.u8(0)  # guild presents
    message.u8(account.infinity_level, account.infinity_health).u64(0)


def add_guild_and_switches(message: Fields, account: Account, now: int, invasions_over: int) -> None:
    message.u64(account.guild, 0)
    message.u8(invasions_over).u64(now)
    message.u8(1).u32(HYPER_QUEST, account.hyper_goals)
    message.u8(account.guide_quest).flag(account.guide_quest_done)
    message.u32(account.push_switches)

    taken = [event for event in PUSH_EVENTS if event in account.push_events]
    message.u8(len(taken))
    for event in taken:
        message.u32(event).u64(now)
    waiting = [event for event in PUSH_EVENTS if event not in account.push_events]
    message.u8(len(waiting)).u32(*waiting)
