"""The home base: upgrades, what it produces, and who comes to it."""

from account import SHORTAGES, Account, hashed
from belongings import Building, Quest, Work, owned
from clock import HOUR, MINUTE
from design import GOLD, JEWELS, MATERIAL_1, MATERIAL_2, MINUTES, Amounts, number, numbers, row_of, rows
from fields import Fields, Request, success
from messages import RequestId
from results import Refused, Result
from session import Session
from world import INVASIONS
from stock import Kind, renew

HEADQUARTERS = 6001
LOW_HEADQUARTERS = "본부보다 높은 레벨이 될 수 없습니다.\n먼저 본부를 업그레이드하세요."
UPGRADE_REWARD = 500  # gold, times the new level
INVASION_REWARD = 20  # jewels

# Of each table the first column of the costs, and the one with the most levels.
TABLES = {"base_unit": (2, None), "armor_car": (2, 5), "upgrade_base": (1, 4), "gold_storage": (1, 5)}
PRODUCTS = {600001: MATERIAL_2, 600002: MATERIAL_2, 600003: MATERIAL_2} | dict.fromkeys(
    range(600101, 600104), MATERIAL_1
)


def costs_of_level(part: Building) -> Amounts:
    """Three lists side by side: items, how many, and how many more with each level."""
    for table, (first, most_column) in TABLES.items():
        for design in rows(table):
            if number(design, 1) != part.code:
                continue
            if most_column and part.level >= number(design, most_column):
                raise Refused(Result.AT_MOST)
            lists = (numbers(design, column) for column in range(first, first + 3))
            return [(code, amount + (part.level - 1) * growth) for code, amount, growth in zip(*lists)]
    raise Refused(Result.NOT_THERE)


def gold_of_level(part: Building) -> Amounts:
    return [cost for cost in costs_of_level(part) if cost[0] == GOLD]


def start_upgrade(session: Session, request: Request) -> Fields:
    """The gold has to be there, but is taken at the end: only those replies tell the client of it."""
    account = session.account
    part = owned(account.base, request.u64())
    headquarters = next(other for other in account.base if other.code == HEADQUARTERS)
    if part.work:
        raise Refused(Result.NOT_READY)
    if part is not headquarters and part.level >= headquarters.level:
        raise Refused(Result.EXPLAINED, LOW_HEADQUARTERS)

    costs = dict(costs_of_level(part))
    if account.items[GOLD] < costs.get(GOLD, 0):
        raise Refused(SHORTAGES[GOLD])
    account.pay(cost for cost in costs.items() if cost[0] not in (MINUTES, GOLD))
    part.work, part.until = Work.UPGRADE, session.now() + costs.get(MINUTES, 0) * MINUTE
    return success().u32(account.items[MATERIAL_1], account.items[MATERIAL_2]).u64(part.until)


def start_production(session: Session, request: Request) -> Fields:
    part = owned(session.account.base, request.u64())
    if part.work or part.code not in PRODUCTS:
        raise Refused(Result.NOT_READY)
    part.work, part.until = Work.PRODUCTION, session.now() + HOUR
    return success().u64(part.until)


def read_part(session: Session, request: Request, work: Work) -> Building:
    part = owned(session.account.base, request.u64())
    if part.work != work:
        raise Refused(Result.NOT_READY)
    return part


def check_over(session: Session, part: Building) -> None:
    if session.now() < part.until:
        raise Refused(Result.NOT_READY)


def pay_rest(session: Session, part: Building, besides: Amounts) -> None:
    """Five jewels for each ten minutes that are left."""
    account = session.account
    if account.today.finishes >= account.vip_limit(3):
        raise Refused(Result.NO_TRIES)
    account.pay([(JEWELS, 5 * -(-max(part.until - session.now(), 0) // (10 * MINUTE))), *besides])
    account.today.finishes += 1


def finish_upgrade(session: Session, request: Request) -> Fields:
    part = read_part(session, request, Work.UPGRADE)
    check_over(session, part)
    session.account.pay(gold_of_level(part))
    complete(session.account, part)
    return success().u64(part.uid).u32(session.account.items[GOLD])


def finish_upgrade_now(session: Session, request: Request) -> Fields:
    account = session.account
    part = read_part(session, request, Work.UPGRADE)
    pay_rest(session, part, gold_of_level(part))
    complete(account, part)
    return success().u32(account.items[JEWELS], account.items[GOLD]).u8(account.today.finishes)


def complete(account: Account, part: Building) -> None:
    account.items[GOLD] += raise_level(part)


def raise_level(part: Building) -> int:
    """Returns the gold that it brings."""
    part.level += 1
    part.work, part.until = Work.NONE, 0
    return UPGRADE_REWARD * part.level


def harvest(session: Session, request: Request) -> Fields:
    part = read_part(session, request, Work.PRODUCTION)
    check_over(session, part)
    return add_harvest(success().u64(part.uid), session, part)


def harvest_now(session: Session, request: Request) -> Fields:
    account = session.account
    part = read_part(session, request, Work.PRODUCTION)
    pay_rest(session, part, [])
    return add_harvest(success().u8(account.today.finishes).u32(account.items[JEWELS]), session, part)


def take_product(account: Account, part: Building) -> None:
    design = row_of("gold_storage", part.code)
    account.items[PRODUCTS[part.code]] += number(design, 7) + (part.level - 1) * number(design, 8)
    part.work, part.until = Work.NONE, 0


def add_harvest(reply: Fields, session: Session, part: Building) -> Fields:
    """Each opens the supply shop for a while."""
    account = session.account
    take_product(account, part)
    session.go_on_with(Quest.HARVEST)
    reply.u32(account.items[MATERIAL_1], account.items[MATERIAL_2])
    return reply.flag(renew(account.shops, Kind.SUPPLY, session.now()))


def repel_invasion(session: Session, request: Request) -> Fields:
    account = session.account
    if account.today.invasions >= INVASIONS:
        raise Refused(Result.NO_TRIES)
    account.today.invasions += 1
    account.items[JEWELS] += INVASION_REWARD
    left = INVASIONS - session.world.invasions_over(account)
    return success().u32(account.items[JEWELS]).u8(left).u64(session.now())


def change_face(session: Session, request: Request) -> Fields:
    session.account.face = request.u8()
    return success()


def set_push_switches(session: Session, request: Request) -> Fields:
    """Nothing answers this request."""
    session.account.push_switches = request.u32()
    return Fields()


def name_guest(session: Session, request: Request) -> Fields:
    """A guest gets a login of his own."""
    accounts, account = session.world.accounts, session.account
    market, id, password = request.u8(), request.text(), request.text()
    if not id or id in accounts:
        raise Refused(Result.THERE_ALREADY)
    session.world.accounts = {id if other is account else key: other for key, other in accounts.items()}
    account.market, account.password = market, hashed(id, password)
    return success()


ANSWERS = {
    RequestId.ObjectUpgrade: start_upgrade,
    RequestId.ObjectUpgradeFinish: finish_upgrade,
    RequestId.ObjectUpgradeFinishDirectly: finish_upgrade_now,
    RequestId.ObjectProduce: start_production,
    RequestId.ObjectHarvest: harvest,
    RequestId.ObjectHarvestDirectly: harvest_now,
    RequestId.LobbyEventComplete: repel_invasion,
    RequestId.ChangeFace: change_face,
    RequestId.UpdatePushOption: set_push_switches,
    RequestId.ChangeGuestAccount: name_guest,
}
