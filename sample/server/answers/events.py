"""Events, coupons and the roulette."""

import random

from belongings import Mail
from clock import DAY, month_of
from design import ALL_MONEY, GOLD, JEWELS, STAMINA, amounts, number, row_at, rows
from events import (
    COUPONS,
    EVENT_MONEY,
    EVENTS,
    HYPER_QUEST,
    HYPER_QUEST_GOALS,
    HYPER_QUEST_PAGE,
    PUSH_EVENTS,
    REWARD_TABLES,
    ROULETTE,
    SPINS_A_DAY,
    EventKind,
    Goal,
    add_event,
    find_event,
    steps_offered,
)
from fields import Fields, Request, success
from messages import RequestId
from records import add_mails
from results import Refused, Result
from rewards import Rewards
from session import Session

MONTH_DAYS = 28  # on the board of attendance


def list_events(session: Session, request: Request) -> Fields:
    reply = Fields().i16(len(EVENTS))
    for event in EVENTS:
        add_event(reply, event, session.now())
    return reply


def take_present(session: Session, request: Request) -> Fields:
    """Day by day, in their order."""
    account, event = session.account, find_event(request.u32(), (EventKind.PRESENT,))
    day = request.u32()
    if day != account.events[event.id] or day >= steps_offered(event, account):
        raise Refused(Result.NOT_READY)
    account.events[event.id] += 1
    rewards = Rewards(session, event.rewards[day]).money(*EVENT_MONEY).experience().items().buildings()
    rewards.reply.u8(0)  # no heroes
    return rewards.end()


def take_step(session: Session, request: Request) -> Fields:
    """A reward for a level or a chapter. Each kind comes in its order."""
    account = session.account
    event, step, is_special = request.u8(), request.u8(), request.flag()
    if event >= len(REWARD_TABLES):
        raise Refused(Result.NOT_THERE)
    design, taken = row_at(REWARD_TABLES[event], step), account.reward_steps[event]
    is_next = step == (taken.special if is_special else taken.normal)
    if not is_next or not is_reached(session, event, step) or (is_special and not taken.bought):
        raise Refused(Result.NOT_READY)

    if is_special:
        taken.special += 1
    else:
        taken.normal += 1
    column = 4 if is_special else 1
    return Rewards(session, amounts(design, column, column + 1)).money(GOLD, JEWELS).items().end()


def is_reached(session: Session, event: int, step: int) -> bool:
    """For chapters each has two steps, the first for half of it."""
    if REWARD_TABLES[event] == "levelup_reward":
        return session.account.level >= number(row_at("levelup_reward", step), 0)
    chapter, is_whole = divmod(step, 2)
    stages = len(rows(f"chapter{chapter}"))
    return session.account.chapters[chapter].last_won >= (stages if is_whole else stages // 2) - 1


def buy_in_chain(session: Session, request: Request) -> Fields:
    """Each purchase brings jewels, and the rest by mail."""
    event, step = find_event(request.u32(), (EventKind.CHAIN,)), request.u8()
    account = session.account
    if step != account.events[event.id]:
        raise Refused(Result.NOT_READY)
    design = row_at("chain_paid", step)
    account.events[event.id] += 1
    jewels, others = [(number(design, column), number(design, column + 1)) for column in (6, 9)]
    account.mails.append(Mail(event.title, "함께 드리는 선물입니다.", [others], session.now()))

    reply = add_mails(success(), account.mails).i16(0)
    return Rewards(session, [jewels], reply).money(JEWELS).end()


def spin(session: Session, request: Request) -> Fields:
    account = session.account
    if account.today.spins >= SPINS_A_DAY:
        raise Refused(Result.NO_TRIES)
    account.today.spins += 1
    slot = random.randrange(len(ROULETTE))
    reply = success().u8(slot).u16(SPINS_A_DAY - account.today.spins)
    return Rewards(session, ROULETTE[slot], reply).money(GOLD, JEWELS, STAMINA).items().end()


def attend(session: Session, request: Request) -> Fields:
    """Once a day; the months differ. A full board brings their bonus too."""
    account, now = session.account, session.now()
    if account.last_attendance // DAY == now // DAY:
        raise Refused(Result.THERE_ALREADY)
    month = row_at("attendance_event", month_of(now) - 1)
    days_before = account.days_attended % MONTH_DAYS
    column = 2 + 3 * days_before
    account.days_attended, account.last_attendance = days_before + 1, now
    if account.days_attended == MONTH_DAYS:
        session.send_mail("이달의 보너스", "한 달 동안 빠짐없이 출석하셨습니다.", amounts(month, 1, 2))
    reply = success().u8(account.days_attended).u64(now)
    reward = number(month, column), number(month, column + 1)
    return Rewards(session, [reward], reply).totals(GOLD, JEWELS).items().end()


def use_coupon(session: Session, request: Request) -> Fields:
    account, code = session.account, request.text().upper()
    if code not in COUPONS:
        raise Refused(Result.EXPLAINED, "없는 쿠폰 번호입니다.")
    if code in account.coupons:
        raise Refused(Result.EXPLAINED, "이미 사용한 쿠폰입니다.")
    account.coupons.add(code)
    return Rewards(session, COUPONS[code]).money(*ALL_MONEY).experience().items().gear().buildings().end()


def list_hyper_quests(session: Session, request: Request) -> Fields:
    reply = Fields().u16(1).u32(HYPER_QUEST).text("부대 모집").u8(HYPER_QUEST_PAGE)
    reply.u8(len(HYPER_QUEST_GOALS))
    for kind, unit, step, rewards in HYPER_QUEST_GOALS:
        reply.u8(kind).u32(unit, step).u8(len(rewards))
        for reward in rewards:
            reply.u32(*reward)
    return reply.u64(0)


def take_hyper_reward(session: Session, request: Request) -> Fields:
    account, event, index = session.account, request.u32(), request.u8()
    if event != HYPER_QUEST or index >= len(HYPER_QUEST_GOALS):
        raise Refused(Result.NOT_THERE)
    if account.hyper_goals >> index & 1:
        raise Refused(Result.THERE_ALREADY)
    kind, code, step, rewards = HYPER_QUEST_GOALS[index]
    others = (1 << len(HYPER_QUEST_GOALS)) - 1 & ~(1 << index)
    is_met = {
        Goal.ALL_OTHERS: account.hyper_goals & others == others,
        Goal.OWNS_UNIT: any(unit.code == code for unit in account.units),
        Goal.UNIT_EVOLUTION: any(unit.code == code and unit.evolution >= step for unit in account.units),
    }
    if not is_met[kind]:
        raise Refused(Result.NOT_READY)
    account.hyper_goals |= 1 << index
    return Rewards(session, rewards, success().u32(event)).money(*ALL_MONEY).items().end()


def take_push_reward(session: Session, request: Request) -> Fields:
    taken, event = session.account.push_events, request.u32()
    if event not in PUSH_EVENTS:
        raise Refused(Result.NOT_THERE)
    if event in taken:
        raise Refused(Result.THERE_ALREADY)
    taken.add(event)
    return Rewards(session, PUSH_EVENTS[event]).money(*ALL_MONEY).items().end()


ANSWERS = {
    RequestId.PresentEvent: attend,
    RequestId.GetEventInfo: list_events,
    RequestId.EventRecvReward: take_present,
    RequestId.RewardEventRecvReward: take_step,
    RequestId.BuyChainPayShop: buy_in_chain,
    RequestId.RunRoulette: spin,
    RequestId.CouponRecvReward: use_coupon,
    RequestId.GetHyperQuestInfo: list_hyper_quests,
    RequestId.HyperQuestRecvReward: take_hyper_reward,
    RequestId.PushEventRecvReward: take_push_reward,
}
