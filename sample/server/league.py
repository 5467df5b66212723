"""The leagues of the hero battles: who stands where in them, and what a rank earns in a week."""

from account import Account
from belongings import DeckKind, Deed, Mail
from clock import DAY
from design import BATTLE_COINS, amounts, number, rows
from fields import Fields
from records import PLAYERS, Player, add_player, player_of

LEAGUE_NAMES = "브론즈", "실버", "골드", "플래티넘", "다이아"
LEAGUES = len(LEAGUE_NAMES)
SCORE_OF_LEAGUE = 2000  # each begins so much higher
SCORE_OF_WIN = 100
COINS_OF_WIN = 20

WEEK = 7  # days; they begin on Mondays, as the first day of all did


def league_of(account: Account) -> int:
    return min(account.league_score // SCORE_OF_LEAGUE, LEAGUES - 1)


def rivals_in(league: int) -> list[tuple[int, Player]]:
    """The others with their scores, the best first."""
    best = (league + 1) * SCORE_OF_LEAGUE - 50
    return [(best - 130 * place, player) for place, player in enumerate(PLAYERS[league:])]


def rank_in(league: int, account: Account) -> int:
    return sum(score > account.league_score for score, _ in rivals_in(league))


def add_league(reply: Fields, account: Account, league: int) -> Fields:
    """Its best, with the account if its client shows it there."""
    rankers = rivals_in(league)
    if league == account.league_shown:
        own = player_of(account, DeckKind.HERO_BATTLE)
        rankers.insert(rank_in(league, account), (account.league_score, own))
    reply.u8(len(rankers))
    for score, player in rankers:
        add_player(reply.u32(score), player)
    return reply


def end_run(account: Account) -> None:
    """Of battles against one opponent after another. Each that was won counts."""
    account.items[BATTLE_COINS] += account.heroes_beaten * COINS_OF_WIN
    account.league_score += account.heroes_beaten * SCORE_OF_WIN
    account.heroes_beaten = 0


def pay_rank(account: Account, last_day: int, now: int) -> None:
    """By mail, once a week has ended since the account's last day. Who has never fought there has no rank."""
    if last_day // WEEK >= now // DAY // WEEK or not account.deeds[Deed.HERO_BATTLE_STARTED]:
        return
    league = league_of(account)
    rank = rank_in(league, account) + 1
    band = next(row for row in rows("infinity_rank_reward") if rank <= number(row, 0))
    text = f"지난주 {LEAGUE_NAMES[league]} 리그에서 {rank}위를 했습니다."
    account.mails.append(Mail("영웅 전투 순위 보상", text, amounts(band, 2 * league, 2 * league + 1), now))
