"""The leagues of the hero battles: who stands where in them."""

from account import Account
from belongings import DeckKind
from design import BATTLE_COINS
from fields import Fields
from records import PLAYERS, Player, add_player, player_of

LEAGUES = 5
SCORE_OF_LEAGUE = 2000  # each begins so much higher
SCORE_OF_WIN = 100
COINS_OF_WIN = 20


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
