"""The battle modes: hero battles, the bosses, the dungeon, Warigari and infinity."""

from account import Account
from belongings import DeckKind, Deed, Hero, Today, WorldBoss
from clock import DAY, HOUR
from design import BATTLE_COINS, GOLD, JEWELS, WORLD_BOSS_COINS, amounts, number, row_at, rows
from fields import Fields, Request, success
from league import COINS_OF_WIN, LEAGUES, SCORE_OF_WIN, add_league, end_run, league_of, rank_in
from messages import Notice, RequestId
from records import PLAYERS, Player, add_player, player_of
from results import Refused, Result
from rewards import Rewards
from session import Session

# Columns of "vip_level" with the entries a day.
WORLD_BOSS, HERO_BATTLE, WARIGARI, DUNGEON = 5, 6, 7, 8

SHARES = range(len(PLAYERS), 0, -1)  # of what the others do to the world boss, the best first
OTHERS_NEED = 5 * DAY  # to beat it without the player
DAMAGE_OF_COIN = 1000
MOST_COINS = 200
BOSS_DAY_STARTS = 5 * HOUR // 2

INFINITY_PERIOD = 8 * HOUR  # after which all fighters can go again

DUNGEON_STAGES = 6  # a day


def check_tries(used: int, most: int) -> None:
    if used >= most:
        raise Refused(Result.NO_TRIES)


# ---- Hero battles: one opponent after another until the run is over ----


def list_rankers(session: Session, request: Request) -> Fields:
    league = request.u8()
    if league >= LEAGUES:
        raise Refused(Result.NOT_THERE)
    return add_league(success(), session.account, league)


def enter_league(session: Session, request: Request) -> Fields:
    account = session.account
    league = account.league_shown = league_of(account)
    reply = success().u8(league).u32(rank_in(league, account), account.league_score).u8(0).flag(True)
    add_league(reply, account, league)
    return reply.u8(account.vip_limit(HERO_BATTLE) - account.today.hero_battles)


def start_hero_battle(session: Session, request: Request) -> Fields:
    account = session.account
    check_tries(account.today.hero_battles, account.vip_limit(HERO_BATTLE))
    account.today.hero_battles += 1
    account.heroes_beaten = 0
    session.count(Deed.HERO_BATTLE_STARTED)
    reply = success()
    add_player(reply, opponent(account))
    return reply.u8(account.vip_limit(HERO_BATTLE) - account.today.hero_battles)


def opponent(account: Account) -> Player:
    """The next is stronger, and only his heroes fight: at first two, as a newcomer has."""
    player = PLAYERS[account.heroes_beaten % len(PLAYERS)]
    level = min(player.level, 3 + 2 * account.heroes_beaten)
    heroes = [Hero(number(row, 1), level) for row in rows("hero")[: min(2 + account.heroes_beaten, 4)]]
    return Player(player.user, player.name, level, heroes)


def end_hero_battle(session: Session, request: Request) -> Fields:
    account = session.account
    _value, is_over = request.u64(), request.flag()
    if is_over:
        return report_run(session)
    account.heroes_beaten += 1
    session.count(Deed.HERO_BATTLE_ENDED)
    wins = account.heroes_beaten
    reply = success().u8(0).flag(False).u16(wins)
    return reply.u32((wins + 1) * COINS_OF_WIN, 0, 0, wins * COINS_OF_WIN, wins * SCORE_OF_WIN)


def report_run(session: Session) -> Fields:
    account = session.account
    end_run(account)
    rank = rank_in(account.league_shown, account)
    reply = success().u8(1).u32(rank, account.league_score, account.items[BATTLE_COINS])
    return add_league(reply.flag(True), account, account.league_shown)


def go_on_in_run(session: Session, request: Request) -> Fields:
    reply = success()
    add_player(reply, opponent(session.account))
    return reply


def stop_run(session: Session, request: Request) -> Fields:
    account = session.account
    end_run(account)
    rank = rank_in(account.league_shown, account)
    return success().u16(0).u32(account.league_score, rank, account.items[BATTLE_COINS])


# ---- Bosses that all players fight together. The first kind has given way to the second ----


def rival_damages(boss: WorldBoss) -> list[int]:
    return [boss.damage_of_others * share // sum(SHARES) for share in SHARES]


def boss_rank(account: Account) -> int:
    return sum(damage > account.boss.damage for damage in rival_damages(account.boss))


def add_boss_ranking(reply: Fields, account: Account) -> Fields:
    """The best, with the account if it is one of them."""
    rankers = list(zip(rival_damages(account.boss), PLAYERS))
    if account.boss.damage:
        rankers.insert(boss_rank(account), (account.boss.damage, player_of(account, DeckKind.WORLD_BOSS)))
    reply.u8(len(PLAYERS))
    for damage, player in rankers[: len(PLAYERS)]:
        add_player(reply.u32(damage), player)
    return reply


def enter_world_boss(session: Session, request: Request) -> Fields:
    account = session.account
    reply = success().u32(boss_rank(account), account.boss.damage).u8(1)
    return add_boss_ranking(reply, account).u8(tries_left(account))


def tries_left(account: Account) -> int:
    return account.vip_limit(WORLD_BOSS) - account.today.world_bosses


def start_world_boss(session: Session, request: Request) -> Fields:
    use_try(session)
    return success().u8(tries_left(session.account))


def use_try(session: Session) -> None:
    today = session.account.today
    check_tries(today.world_bosses, session.account.vip_limit(WORLD_BOSS))
    today.world_bosses += 1
    session.count(Deed.WORLD_BOSS)


def end_world_boss(session: Session, request: Request) -> Fields:
    damage, _coins = hurt_boss(session, request.u32())
    return success().u32(damage, boss_rank(session.account), session.account.items[WORLD_BOSS_COINS])


def hurt_boss(session: Session, damage: int) -> tuple[int, int]:
    """The damage that it could still take, and the coins for that."""
    account, boss = session.account, session.account.boss
    damage = min(damage, boss.health())
    coins = min(damage // DAMAGE_OF_COIN, MOST_COINS)
    boss.damage += damage
    account.items[WORLD_BOSS_COINS] += coins
    return damage, coins


def boss_day(session: Session) -> int:
    return (session.now() - BOSS_DAY_STARTS) // DAY


def current_boss(session: Session) -> WorldBoss:
    """As the others have left it. The day after its reward there is another."""
    account, now = session.account, session.now()
    if account.boss.is_rewarded and account.boss.day != boss_day(session):
        account.boss = WorldBoss((account.boss.index + 1) % len(rows("share_boss")))
    boss = account.boss
    time_away = max(now - (boss.seen or now), 0)
    boss.damage_of_others += min(boss.full_health() * time_away // OTHERS_NEED, boss.health())
    boss.seen = now
    return boss


def enter_boss(session: Session, request: Request) -> Fields:
    account, boss = session.account, current_boss(session)
    reply = success().u32(boss_rank(account), boss.damage).u8(boss.index).u64(boss.health())
    reply.flag(boss.health() == 0, boss.is_rewarded).u8(1)
    return add_boss_ranking(reply, account).u8(tries_left(account))


def start_boss(session: Session, request: Request) -> Fields:
    if current_boss(session).health() == 0:
        raise Refused(Result.NOT_READY)
    use_try(session)
    return success().u64(session.account.boss.health()).u8(tries_left(session.account))


def end_boss(session: Session, request: Request) -> Fields:
    """The player may have left it without a scratch."""
    damage, coins = hurt_boss(session, request.u32())
    session.notify(Notice.WORLD_BOSS_HEALTH, Fields().u64(session.account.boss.health()))
    reply = success().u32(damage)
    if not damage:
        return reply
    return reply.u32(boss_rank(session.account), coins, session.account.items[WORLD_BOSS_COINS])


def take_boss_reward(session: Session, request: Request) -> Fields:
    boss = session.account.boss
    if boss.health() > 0 or boss.is_rewarded:
        raise Refused(Result.NOT_READY)
    boss.is_rewarded, boss.day = True, boss_day(session)
    rewards = Rewards(session, amounts(row_at("share_boss", boss.index), 1, 2)).money(JEWELS)
    rewards.reply.u32(0)  # no stamina
    return rewards.items().end()


def leave_boss(session: Session, request: Request) -> Fields:
    return success()


# ---- The boss dungeon: six stages, with another boss each day of the week ----


def enter_dungeon(session: Session, request: Request) -> Fields:
    today = session.account.today
    if today.dungeon_day != today.day:
        today.dungeon_day, today.dungeon_stage = today.day, 0
    reply = success().flag(True).u8(today.dungeon_stage, DUNGEON_STAGES)  # the deck may be changed
    for stage in range(DUNGEON_STAGES):
        reply.u32(first_dungeon_stage(today) + stage, *dungeon_reward(today, stage))
    return reply


def dungeon_reward(today: Today, stage: int) -> tuple[int, int]:
    row = row_at("boss_dungeon_reward", today.dungeon_day % 7 * DUNGEON_STAGES + stage)
    return number(row, 3), number(row, 4)


def first_dungeon_stage(today: Today) -> int:
    return 10 * (today.dungeon_day % 7)  # the first day of all was a Monday


def read_dungeon_stage(session: Session, request: Request) -> int:
    account = session.account
    stage = request.u32() - first_dungeon_stage(account.today)
    if not 0 <= stage <= account.today.dungeon_stage:
        raise Refused(Result.LOCKED)
    check_tries(account.today.dungeons, account.vip_limit(DUNGEON))
    return stage


def start_dungeon(session: Session, request: Request) -> Fields:
    read_dungeon_stage(session, request)
    session.count(Deed.DUNGEON_STARTED)
    return success()


def end_dungeon(session: Session, request: Request) -> Fields:
    today = session.account.today
    stage, result = read_dungeon_stage(session, request), request.u8()
    today.dungeons += 1
    if result:
        return success().u8(1)

    today.dungeon_stage = min(max(today.dungeon_stage, stage + 1), DUNGEON_STAGES - 1)
    session.count(Deed.DUNGEON_WON)
    rewards = Rewards(session, [dungeon_reward(today, stage)], success().u8(0))
    return rewards.totals(GOLD, JEWELS).items().end()


# ---- Warigari and infinity ----


def enter_warigari(session: Session, request: Request) -> Fields:
    return success().u8(session.account.highest_warigari, warigari_left(session.account)).u64(session.now())


def warigari_left(account: Account) -> int:
    return account.vip_limit(WARIGARI) - account.today.warigari


def start_warigari(session: Session, request: Request) -> Fields:
    account, stage = session.account, request.u8()
    if stage > account.highest_warigari:
        raise Refused(Result.LOCKED)
    check_tries(account.today.warigari, account.vip_limit(WARIGARI))
    account.today.warigari += 1
    return success().u8(warigari_left(account)).u64(session.now())


def end_warigari(session: Session, request: Request) -> Fields:
    """The gold is what fell in the battle."""
    account, stage = session.account, request.u8()
    design = row_at("human_guard", stage)
    _leader, lost, gold = request.u64(), request.flag(), request.u32()
    account.items[GOLD] += min(gold, number(design, 6))
    if not lost:
        highest = min(stage + 1, len(rows("human_guard")) - 1)
        account.highest_warigari = max(account.highest_warigari, highest)
    return success().u8(stage).u32(account.items[GOLD]).u8(account.highest_warigari)


def start_infinity(session: Session, request: Request) -> Fields:
    """A run is one use of its fighters, however many levels it takes."""
    level, goes_on = request.u8(), request.flag()
    if level > session.account.infinity_level:
        raise Refused(Result.LOCKED)
    fighters = session.account.fighters_of(DeckKind.INFINITY)
    if not goes_on:
        for fighter in fighters:
            fighter.infinity_uses.add(session.now(), INFINITY_PERIOD)
    return success().u8(0).u64(session.now()).u8(fighters[0].infinity_uses.count if fighters else 0)


def end_infinity(session: Session, request: Request) -> Fields:
    """What is left of the enemies waits for the next deck."""
    account, level = session.account, request.u8()
    lost, health = request.flag(), request.u8()
    if level != account.infinity_level:
        raise Refused(Result.NOT_READY)
    if lost:
        account.infinity_health = health
        return success().u8(1)
    rewards = amounts(row_at("subway", level), 1, 2)
    account.infinity_level, account.infinity_health = min(level + 1, len(rows("subway")) - 1), 100
    return Rewards(session, rewards, success().u8(0)).totals(GOLD, JEWELS).items().end()


ANSWERS = {
    RequestId.GetMuhanWarLeagueTopRankers: list_rankers,
    RequestId.EnterMuhanWar: enter_league,
    RequestId.MuhanWarBattleStart: start_hero_battle,
    RequestId.MuhanWarBattleEnd: end_hero_battle,
    RequestId.MuhanWarBattleContinue: go_on_in_run,
    RequestId.MuhanWarBattleStop: stop_run,
    RequestId.EnterWorldBoss: enter_world_boss,
    RequestId.WorldBossBattleStart: start_world_boss,
    RequestId.WorldBossBattleEnd: end_world_boss,
    RequestId.EnterBossDungeon: enter_dungeon,
    RequestId.BossDungeonBattleStart: start_dungeon,
    RequestId.BossDungeonBattleEnd: end_dungeon,
    RequestId.EnterWariGari: enter_warigari,
    RequestId.WariGariBattleStart: start_warigari,
    RequestId.WariGariBattleEnd: end_warigari,
    RequestId.EnterShareBoss: enter_boss,
    RequestId.ShareBossBattleStart: start_boss,
    RequestId.ShareBossBattleEnd: end_boss,
    RequestId.ShareBossRecvClearReward: take_boss_reward,
    RequestId.LeaveShareBoss: leave_boss,
    RequestId.SubwayStart: start_infinity,
    RequestId.SubwayEnd: end_infinity,
}
