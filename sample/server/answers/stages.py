"""The campaign: decks, stages and their rewards."""

import random

from belongings import Deck, DeckKind, Deed, Gear, Quest, owned
from design import (
    EXPERIENCE,
    GOLD,
    JEWELS,
    STAMINA,
    SWEEP_TICKET,
    Amounts,
    amounts,
    find,
    number,
    row_at,
    rows,
)
from fields import Fields, Request, success
from messages import RequestId
from results import Refused, Result
from rewards import Rewards
from session import Session

MOST_ZOMBIES = 1000  # in one battle
RANDOM_GEAR = 900001  # rewards from here on name a row of its table
RESET_PRICE = 10  # jewels


class Stage:
    """One that a request names. The elite stages of a chapter count on from its normal ones."""

    def __init__(self, session: Session, request: Request) -> None:
        self.account = session.account
        self.chapter, self.index = request.u8(), request.u8()
        if not number(row_at("chapter_info", self.chapter), 1):
            raise Refused(Result.LOCKED)

        normal_stages = len(rows(f"chapter{self.chapter}"))
        self.is_elite = self.index >= normal_stages
        self.table = f"chapter{self.chapter}" + ("_elite" if self.is_elite else "")
        self.row = self.index - normal_stages if self.is_elite else self.index
        self.design = row_at(self.table, self.row)
        last_won = self.account.chapters[self.chapter].last_won
        self.is_new = self.index > last_won
        if self.index > last_won + 1:
            raise Refused(Result.LOCKED)

    def plays(self) -> int:
        return self.account.today.plays[self.chapter, self.index]

    def start(self, times: int, costs: Amounts) -> None:
        if self.plays() + times > number(self.design, 9):
            raise Refused(Result.NO_TRIES)
        self.account.pay([(STAMINA, times * number(self.design, 8)), *costs])
        self.account.today.plays[self.chapter, self.index] += times

    def rewards(self) -> Amounts:
        """Drawn anew each time."""
        design = row_at(f"{self.table}_reward", self.row)
        drawn = [(GOLD, number(design, 2)), (EXPERIENCE, number(design, 49))]
        for column in range(5, 45, 5):
            code, most, least, is_given = (number(design, column + i) for i in range(4))
            if is_given and code < RANDOM_GEAR:
                drawn.append((code, random.randrange(least, max(most, least + 1)) if least else most))
        if (self.is_new or self.is_elite) and number(design, 48):
            drawn.append((number(design, 45), number(design, 46)))
        return drawn

    def gear(self, times: int) -> list[Gear]:
        """Likewise, as far as there is room for it."""
        design = row_at(f"{self.table}_reward", self.row)
        if number(design, 35) < RANDOM_GEAR or not number(design, 38):
            return []
        pieces = find("gear_random_table", {0: number(design, 35)})
        count = min(times, self.account.room_for_gear())
        return [Gear(number(pieces, random.choice((2, 3, 4)))) for _ in range(count)]

    def train_deck(self, times: int) -> None:
        experience = times * number(row_at("chapter_info", self.chapter), 11 if self.is_elite else 10)
        for fighter in self.account.fighters_of(DeckKind.CAMPAIGN):
            self.account.train(fighter, experience)


def read_deck(session: Session, request: Request, has_leader: bool) -> Deck:
    """With fighters of the account."""
    account = session.account
    deck = Deck(request.u64() if has_leader else 0)
    if deck.leader:
        owned(account.heroes, deck.leader)
    for place in range(len(deck.members)):
        if request.flag():
            deck.members[place] = kind, uid = request.u8(), request.u64()
            owned(account.units if kind else account.heroes, uid)
    return deck


def change_deck(session: Session, request: Request) -> Fields:
    kind = request.u8()
    if kind not in session.account.decks:
        raise Refused(Result.NOT_THERE)
    session.account.decks[kind] = read_deck(session, request, kind != DeckKind.HERO_BATTLE)
    return success()


def start(session: Session, request: Request) -> Fields:
    stage = Stage(session, request)
    request.u8()
    deck = read_deck(session, request, True)
    stage.start(1, [])
    session.account.decks[DeckKind.CAMPAIGN] = deck
    session.count(Deed.ELITE_STAGE_STARTED if stage.is_elite else Deed.STAGE_STARTED)
    return success().u32(session.account.items[STAMINA]).u8(stage.plays())


def take_experience(rewards: Rewards) -> int:
    """A new level fills the stamina, which carries a beginner through his first chapter."""
    account, level = rewards.account, rewards.account.level
    experience = rewards.take(EXPERIENCE)
    if account.level > level:
        account.items[STAMINA] = max(account.items[STAMINA], account.most_stamina())
    return experience


def end(session: Session, request: Request) -> Fields:
    account = session.account
    stage, lost = Stage(session, request), request.u8() == 1
    if lost:
        return success().u8(1).u32(account.items[JEWELS])

    drawn = stage.rewards()
    _flag, zombies = request.u8(), min(request.u32(), MOST_ZOMBIES)
    stars = account.win(stage.chapter, stage.index, [request.u8() for _ in range(3)])
    account.deeds[Deed.ELITE_ZOMBIES if stage.is_elite else Deed.ZOMBIES] += zombies
    session.count(Deed.ELITE_STAGE_WON if stage.is_elite else Deed.STAGE_WON, Quest.STAGES)
    session.go_on_with(Quest.ZOMBIES, zombies)

    rewards = Rewards(session, drawn, success().u8(0).u64(stars))
    gold, jewels, experience = rewards.take(GOLD), rewards.take(JEWELS), take_experience(rewards)
    stage.train_deck(1)  # up to the account's new level, as the client does
    rewards.reply.u32(gold, 0, account.items[GOLD], account.items[JEWELS], experience, 0)  # 0: bonuses
    rewards.reply.u8(account.level).u32(account.experience, account.items[STAMINA])
    return rewards.items([(JEWELS, jewels)] if jewels else []).gear(stage.gear(1)).buildings().end()


def sweep(session: Session, request: Request) -> Fields:
    """Wins a stage again without a battle."""
    account = session.account
    stage, times = Stage(session, request), request.u8()
    if stage.is_new or not times:
        raise Refused(Result.NOT_READY)
    stage.start(times, [(SWEEP_TICKET, times)])
    stage.train_deck(times)

    rewards = Rewards(session, [reward for _ in range(times) for reward in stage.rewards()])
    gold, experience = rewards.take(GOLD), take_experience(rewards)
    rewards.reply.u32(account.items[STAMINA], account.items[SWEEP_TICKET]).u8(stage.plays())
    rewards.reply.u32(gold, 0, account.items[GOLD], experience, 0)  # 0: bonuses
    rewards.reply.u8(account.level).u32(account.experience, account.items[STAMINA])
    rewards.items().gear(stage.gear(times)).buildings().reply.u8(0, 0)
    return rewards.end()


def reset_plays(session: Session, request: Request) -> Fields:
    stage, today = Stage(session, request), session.account.today
    key = stage.chapter, stage.index
    if today.resets[key] >= session.account.vip_limit(2):
        raise Refused(Result.NO_TRIES)
    session.account.pay([(JEWELS, RESET_PRICE)])
    today.resets[key] += 1
    today.plays[key] = 0
    return success().u32(session.account.items[JEWELS]).u8(today.resets[key])


def take_star_reward(session: Session, request: Request) -> Fields:
    account = session.account
    chapter, reward, is_elite = request.u8(), request.u8(), request.flag()
    design = row_at("chapter_info", chapter)
    if reward >= 3:
        raise Refused(Result.NOT_THERE)
    if account.chapters[chapter].stars[is_elite].bit_count() < number(design, (7 if is_elite else 4) + reward):
        raise Refused(Result.FEW_STARS)
    bit = 1 << 3 * chapter + reward
    if account.star_rewards[is_elite] & bit:
        raise Refused(Result.THERE_ALREADY)

    account.star_rewards[is_elite] |= bit
    column = (10 if is_elite else 1) + 3 * reward
    return Rewards(session, amounts(design, column, column + 1)).money(GOLD, JEWELS).items().end()


ANSWERS = {
    RequestId.DeckChanged: change_deck,
    RequestId.StageStart: start,
    RequestId.StageEnd: end,
    RequestId.StageAutoClear: sweep,
    RequestId.RecvChapterStarReward: take_star_reward,
    RequestId.StageClearReset: reset_plays,
}
