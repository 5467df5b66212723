"""Quests: those of the day, the goals of the whole game, and the guide's."""

from account import Account
from belongings import Deed, Quest
from design import ALL_MONEY, GOLD, JEWELS, STAMINA, amounts, number, row_at, row_of, rows
from fields import Fields, Request, success
from messages import RequestId
from results import Refused, Result
from rewards import Rewards
from session import Session


def take_daily_rewards(session: Session, request: Request) -> Fields:
    """Of one quest or, with 0, of all that wait."""
    account, wanted = session.account, request.u8()
    today = account.today
    waiting = [quest for quest in Quest if is_fulfilled(account, quest) and quest not in today.quests_taken]
    taken = [quest for quest in waiting if wanted in (0, quest)]
    if not taken:
        raise Refused(Result.NOT_READY)

    today.quests_taken.update(taken)
    reply = success().u32(0).u8(len(taken), *taken)
    brought = [reward for quest in taken for reward in amounts(row_at("daily_quest", quest - 1), 1, 2)]
    rewards = Rewards(session, brought, reply).money(GOLD, JEWELS, STAMINA)
    return rewards.experience(with_stamina=True).buildings().end()


def is_fulfilled(account: Account, quest: Quest) -> bool:
    today = account.today
    if quest == Quest.ALL_OTHERS:
        return len(today.quests_taken) >= number(row_at("daily_quest", quest - 1), 1)
    return today.quests[quest] >= number(row_at("daily_quest", quest - 1), 1)


# ---- Goals of the whole game: each has a few steps ----


def goal_progress(account: Account) -> dict[int, int]:
    """By the goals' types. The others can't be told here, and stay open."""
    counted = {
        1: Deed.STAGE_WON,
        2: Deed.ELITE_STAGE_WON,
        5: Deed.DUNGEON_WON,
        6: Deed.UNIT_EVOLVED,
        8: Deed.UNIT_ENCHANTED,
        9: Deed.GEAR_ENCHANTED,
        10: Deed.GEAR_RAISED,
        11: Deed.WORLD_BOSS,
        12: Deed.CAMP_BATTLE_WON,
        17: Deed.ELITE_ZOMBIES,
        18: Deed.HERO_BATTLE_ENDED,
    }
    return {goal: account.deeds[deed] for goal, deed in counted.items()} | {
        3: account.level,
        4: sum(unit.level - 1 for unit in account.units),
        7: len(account.units),
        15: account.guild_missions,
        19: account.gear_expansions,
    }


def jewels_for(account: Account, goal: int) -> int:
    """For its next step, 0 when that isn't reached yet."""
    steps = [row for row in rows("main_quest") if number(row, 5) == goal]
    done = account.goals_reached[goal]
    if done >= len(steps):
        return 0
    step = steps[done]
    is_reached = goal_progress(account).get(goal, 0) >= number(step, 8) and account.level >= number(step, 2)
    return number(step, 9) if is_reached else 0


def reach_goal(session: Session, request: Request) -> Fields:
    account, goal, done = session.account, request.u8(), request.u8()
    jewels = jewels_for(account, goal)
    if not jewels or done != account.goals_reached[goal]:
        raise Refused(Result.NOT_READY)
    account.goals_reached[goal] += 1
    account.items[JEWELS] += jewels
    return success().u32(jewels, account.items[JEWELS])


def reach_all_goals(session: Session, request: Request) -> Fields:
    """A step of each."""
    account = session.account
    reached = {goal: jewels for goal in goal_progress(account) if (jewels := jewels_for(account, goal))}
    account.goals_reached.update(reached.keys())
    account.items[JEWELS] += sum(reached.values())
    reply = success().u8(len(reached))
    for goal in reached:
        reply.u8(goal, account.goals_reached[goal])
    return reply.u32(sum(reached.values()), account.items[JEWELS])


# ---- The guide, one quest after another ----


def finish_guide_quest(session: Session, request: Request) -> Fields:
    account, quest = session.account, request.u8()
    if quest != account.guide_quest:
        raise Refused(Result.NOT_READY)
    account.guide_quest_done = True
    return success()


def take_guide_reward(session: Session, request: Request) -> Fields:
    account, quest = session.account, request.u8()
    if quest != account.guide_quest or not account.guide_quest_done:
        raise Refused(Result.NOT_READY)
    design = row_of("guide_quest", quest)
    account.guide_quest, account.guide_quest_done = quest + 1, False
    reward = number(design, 5), number(design, 6)
    return Rewards(session, [reward]).money(*ALL_MONEY).items().end()


ANSWERS = {
    RequestId.RecvDailyQuestReward: take_daily_rewards,
    RequestId.AchievementComplete: reach_goal,
    RequestId.AchievementCompleteAll: reach_all_goals,
    RequestId.GuideQuestComplete: finish_guide_quest,
    RequestId.GuildQuestRecvReward: take_guide_reward,
}
