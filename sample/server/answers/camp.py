"""The camp: battles for other players' camps, and errands that take fighters away."""

import random
from dataclasses import replace

from account import Account
from answers.stages import read_deck
from belongings import Attack, DeckKind, Deed, Fighter, Mission, mission_id, owned
from clock import DAY, HOUR, MINUTE, date_of
from design import CAMP_BATTLES, GOLD, JEWELS, MATERIAL_1, MATERIAL_2, STAMINA, amounts, find, number, row_of
from fields import Fields, Request, success
from messages import RequestId
from power import power_of
from records import PLAYERS, add_camp
from results import Refused, Result
from rewards import Rewards
from session import Session

SEARCH_PRICE = 500  # gold, for another opponent
PLUNDER = [(GOLD, 1500), (JEWELS, 5), (MATERIAL_1, 40), (MATERIAL_2, 40)]
CAMP_BONUS = 3  # a column of the day's bonus items
MILESTONE_BONUS = {6: 6, 10: 9}  # those of so many victories

CAMP_CONTENT = 130000  # whose level opens the camp to battles
RAID_CHANCE = 50  # percent, on a day
LEAST_HOLD, MOST_HOLD = 70, 95  # percent, that the camp holds out
TOWER_STRENGTH = 10  # percent, that each adds to its defenders
RAID_LOSS = 5  # percent, of each material, to a raid that succeeds
MOST_ATTACKS = 15  # that the client keeps


# ---- Battles ----


def enter(session: Session, request: Request) -> Fields:
    today = session.account.today
    return success().u32(0, 0).u8(CAMP_BATTLES - today.camp_battles, today.camps_won)


def change_defence(session: Session, request: Request) -> Fields:
    if request.u8() != DeckKind.CAMP:
        raise Refused(Result.NOT_THERE)
    session.account.decks[DeckKind.CAMP] = read_deck(session, request, True)
    return success()


def place_towers(session: Session, request: Request) -> Fields:
    account = session.account
    uids = [request.u64() for _ in range(3)]
    account.towers = [owned(account.base, uid).uid if uid else 0 for uid in uids]
    return success()


def add_opponent(reply: Fields, account: Account) -> None:
    """The day's first camps are weaker than their owners: each has more defenders than the last."""
    player, camp = PLAYERS[account.opponent], account.today.camp_battles
    level = min(player.level, 1 + 2 * camp)
    deck = [replace(fighter, level=level) for fighter in player.deck[: 2 + camp]]
    add_camp(reply, replace(player, level=level, deck=deck), towers=camp)


def search(session: Session, request: Request) -> Fields:
    reply = success()
    add_opponent(reply, session.account)
    return reply.u32(SEARCH_PRICE)


def search_again(session: Session, request: Request) -> Fields:
    account = session.account
    account.pay([(GOLD, SEARCH_PRICE)])
    account.opponent = (account.opponent + 1) % len(PLAYERS)
    reply = success()
    add_opponent(reply, account)
    return reply.u32(account.items[GOLD], SEARCH_PRICE)


def start(session: Session, request: Request) -> Fields:
    reply = attack(session, read_attackers(session, request), session.account.opponent)
    session.count(Deed.CAMP_BATTLE_STARTED)
    return reply


def revenge(session: Session, request: Request) -> Fields:
    """On somebody who has plundered the player's camp, once for each time."""
    account = session.account
    attackers, user, _value, index = read_attackers(session, request), request.u64(), request.u32(), request.u8()
    raid = account.attacks[index] if index < len(account.attacks) else None
    if not raid or raid.user != user or raid.repelled:
        raise Refused(Result.NOT_THERE)
    reply = attack(session, attackers, next(i for i, player in enumerate(PLAYERS) if player.user == user))
    del account.attacks[index]
    return reply


def read_attackers(session: Session, request: Request) -> list[Fighter]:
    account = session.account
    leader = owned(account.heroes, request.u64())
    return [leader] + [owned(account.heroes + account.units, request.u64()) for _ in range(request.u8())]


def attack(session: Session, attackers: list[Fighter], opponent: int) -> Fields:
    account = session.account
    if account.today.camp_battles >= CAMP_BATTLES:
        raise Refused(Result.NO_TRIES)
    account.opponent = opponent
    reply = success()
    add_opponent(reply, account)
    account.today.camp_battles += 1
    for fighter in attackers:
        fighter.camp_uses.add(session.now(), DAY)
    return reply.u8(CAMP_BATTLES - account.today.camp_battles)


def end(session: Session, request: Request) -> Fields:
    account, lost = session.account, request.flag()
    account.opponent = (account.opponent + 1) % len(PLAYERS)
    if lost:
        return success().u8(1)

    account.today.camps_won = min(account.today.camps_won + 1, CAMP_BATTLES)
    session.count(Deed.CAMP_BATTLE_WON)
    rewards = Rewards(session, PLUNDER + bonus_items(session), success().u8(0, account.today.camps_won))
    for code in (GOLD, JEWELS, MATERIAL_1, MATERIAL_2):
        rewards.reply.u32(rewards.take(code), account.items[code])
    rewards.items().reply.flag(False)  # no mail
    return rewards.end()


def bonus_items(session: Session) -> list[tuple[int, int]]:
    today = find("camp_battle_bonus", {0: date_of(session.now()).day})
    columns = CAMP_BONUS, MILESTONE_BONUS.get(session.account.today.camps_won)
    return [(number(today, column), 1) for column in columns if column]


def list_rankers(session: Session, request: Request) -> Fields:
    reply = Fields().u8(len(PLAYERS))
    for rank, player in enumerate(PLAYERS):
        reply.u32(4200 - 170 * rank).i16(100 - 5 * rank, 10 + 3 * rank)  # score, victories, defeats
        add_camp(reply, player)
    return reply


# ---- Attacks on the own camp ----


def be_raided(session: Session) -> None:
    """At the day's first login it may have happened. The client opens with the report if the camp held out."""
    account = session.account
    is_first, account.today.has_entered = not account.today.has_entered, True
    is_open = account.level >= number(row_of("content_open", CAMP_CONTENT), 2)
    if session.world.calm or not (is_first and is_open) or random.randrange(100) >= RAID_CHANCE:
        return

    attacker = random.choice([player for player in PLAYERS if player.level <= account.level])
    defence = total_power(account, account.fighters_of(DeckKind.CAMP))
    with_towers = 100 + TOWER_STRENGTH * sum(uid > 0 for uid in account.towers)
    chance = defence * with_towers // total_power(account, attacker.deck)
    repelled = random.randrange(100) < min(max(chance, LEAST_HOLD), MOST_HOLD)
    materials = MATERIAL_1, MATERIAL_2
    losses = (0, 0) if repelled else tuple(account.items[code] * RAID_LOSS // 100 for code in materials)
    account.items.subtract(dict(zip(materials, losses)))

    time = max(account.last_seen, session.now() - HOUR)
    account.attacks.append(Attack(time, attacker.user, attacker.name, losses, repelled))
    del account.attacks[:-MOST_ATTACKS]


def total_power(account: Account, fighters: list[Fighter]) -> int:
    return sum(power_of(fighter, account.gear) for fighter in fighters)


# ---- Errands ----


def read_mission(session: Session, request: Request) -> tuple[Mission, dict]:
    """It goes by the id of what the place has come to."""
    id = request.u16() + 1
    for place, mission in enumerate(session.account.missions):
        if mission_id(place, mission) == id:
            return mission, find("camp_mission", {0: id})
    raise Refused(Result.NOT_THERE)


def start_mission(session: Session, request: Request) -> Fields:
    account = session.account
    mission, design = read_mission(session, request)
    members = [(request.flag(), request.u64()) for _ in range(request.u8())]
    away = [uid for other in account.missions for uid, _is_hero in other.members]
    if mission.members or len(members) != number(design, 7) or account.level < number(design, 1):
        raise Refused(Result.NOT_READY)
    for is_hero, uid in members:
        if owned(account.heroes if is_hero else account.units, uid).uid in away:
            raise Refused(Result.NOT_READY)
        away.append(uid)

    mission.members = [(uid, is_hero) for is_hero, uid in members]
    mission.until = session.now() + number(design, 6) * MINUTE
    return success().u64(mission.until)


def end_mission(session: Session, request: Request) -> Fields:
    """After a few successes the next errand follows, and after the last the first one again."""
    account = session.account
    mission, design = read_mission(session, request)
    if not mission.members or session.now() < mission.until:
        raise Refused(Result.NOT_READY)
    team = [owned(account.heroes if is_hero else account.units, uid) for uid, is_hero in mission.members]
    luck = session.world.mission_luck
    if luck is None:  # then as the client shows it
        luck = 100 * total_power(account, team) // number(design, 8)
    mission.members = []
    if random.randrange(100) >= luck:
        return success().flag(False)

    mission.times += 1
    if mission.times == number(design, 5):
        is_last = number(design, 2) <= len(account.missions)
        mission.steps, mission.times = 0 if is_last else mission.steps + 1, 0

    reply = success().flag(True).u16(number(design, 0)).u8(mission.steps, mission.times)
    rewards = Rewards(session, amounts(design, 2, 3), reply).money(GOLD, JEWELS).experience().money(STAMINA)
    return rewards.items().buildings().end()


ANSWERS = {
    RequestId.EnterCampBattle: enter,
    RequestId.CampBattleDeckChanged: change_defence,
    RequestId.CampBattleSearch: search,
    RequestId.CampBattleReSearch: search_again,
    RequestId.CampBattleStart: start,
    RequestId.CampBattleEnd: end,
    RequestId.CampBattleRevenge: revenge,
    RequestId.CampBattleRanker: list_rankers,
    RequestId.CampBattlBaseUnitDeckChanged: place_towers,
    RequestId.CampMissionStart: start_mission,
    RequestId.CampMissionEnd: end_mission,
}
