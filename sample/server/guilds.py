"""The guilds: their members, missions and bosses."""

import enum
from collections import Counter
from dataclasses import dataclass, field

from clock import DAY, HOUR, MINUTE
from design import find, number, rows
from ids import new_guild
from records import PLAYERS, Player, someone

# Those that fill the lists: name, level and number of members.
MORE_GUILDS = [
    ("잿빛 늑대단", 4, 12),
    ("강철 독수리", 5, 30),
    ("방역 특공대", 3, 9),
    ("맨주먹 연합", 2, 6),
    ("불꽃 수비대", 3, 14),
    ("항구의 등불", 1, 3),
    ("새벽 저격수", 2, 7),
    ("번개 배달부", 1, 2),
    ("해골 기병대", 4, 18),
]
FIRST_STRANGER = 201  # the user id of their first member
NAME_STARTS = ["푸른", "검은", "외로운", "날쌘", "녹슨", "용감한", "졸린", "배고픈", "하얀", "늙은", "작은"]
NAME_ENDS = ["늑대", "망치", "까마귀", "사냥꾼", "방패", "여우", "보초", "나침반", "곰", "등대"]

# How long ago the sample's own players were here, by their user id; 0 for those who still are.
ABSENCES = [3 * DAY, 2 * HOUR, 0, 9 * DAY, 0, 20 * MINUTE, DAY + HOUR]
LAST_SAMPLE_USER = 1000


class Role(enum.IntEnum):
    MEMBER = 0
    SUB_COMMANDER = 1
    COMMANDER = 2
    SUB_MASTER = 3
    MASTER = 4


class BossState(enum.IntEnum):
    SUPPORT = 0  # is gathered, until the boss comes
    OVER = 1
    BATTLE = 2


class BossChange(enum.IntEnum):
    """What a notice tells of the boss."""

    BOSS = 1
    VALUE = 2
    OVER = 3
    NEW = 4
    BATTLE_ENDED = 5


@dataclass
class Member:
    player: Player
    role: int = Role.MEMBER
    contribution: int = 0
    damage: int = 0
    points: int = 0  # of the support
    supports: Counter = field(default_factory=Counter)  # of the boss, by what was given
    decks: list[int] = field(default_factory=lambda: [0] * 12)  # two for the boss
    offline_since: int = 0  # of those with an account; 0 while they play


@dataclass
class Boss:
    level: int
    since: int  # when its state began
    state: BossState = BossState.SUPPORT
    value: int = 0  # of the support, then of its health

    def design(self) -> dict:
        return find("guild_boss", {0: self.level})

    def full_health(self) -> int:
        return number(self.design(), 3) * 10_000


@dataclass
class Guild:
    name: str
    symbol: int
    edge: int
    founded: int
    members: list[Member]
    waiters: list[Player] = field(default_factory=list)
    needs_approval: bool = False
    approves: bool = True  # whoever applies
    notice: str = "환영합니다!"
    join_level: int = 1
    level: int = 1
    experience: int = 0
    missions: dict[int, Counter] = field(default_factory=dict)  # what each member has done for them
    away: list[int] = field(default_factory=list)  # units on missions
    chat: list[tuple[int, int, str]] = field(default_factory=list)  # who, when and what
    day: int = 0  # that its units are away on
    boss: Boss = field(init=False)
    id: int = field(default_factory=new_guild)

    def __post_init__(self) -> None:
        self.boss = Boss(1, self.founded)

    def start_day(self, day: int) -> None:
        if self.day != day:
            self.day = day
            self.away.clear()

    def add_experience(self, amount: int) -> bool:
        """Whether it has reached a new level, which has missions of its own."""
        self.experience += amount
        needed = number(find("guild_level", {0: self.level}), 1)
        if not needed or self.experience < needed:
            return False
        self.experience -= needed
        self.level += 1
        self.missions.clear()
        self.away.clear()
        return True

    def has_lost(self, now: int) -> bool:
        """It has a day to beat its boss."""
        return self.boss.state == BossState.BATTLE and now >= self.boss.since + DAY

    def replace_boss(self, now: int) -> bool:
        """A beaten one by a stronger one, on the next day, and at once one that has held out."""
        is_beaten = self.boss.state == BossState.OVER
        if not self.has_lost(now) and not (is_beaten and self.boss.since // DAY < now // DAY):
            return False
        self.boss = Boss(min(self.boss.level + is_beaten, len(rows("guild_boss"))), now)
        for member in self.members:
            member.damage = member.points = 0
            member.supports.clear()
        return True


def first_guilds(now: int) -> dict[int, Guild]:
    """One is open to all, one lets in who applies, and one never answers. More follow them. Their ids stay."""
    guilds = [
        Guild("새벽 원정대", 1, 1, now, members_of(PLAYERS[:5]), id=1),
        Guild("철벽 방어선", 2, 0, now, members_of(PLAYERS[5:8]), needs_approval=True, id=2),
        Guild("폐허 상인회", 3, 2, now, members_of(PLAYERS[8:]), needs_approval=True, approves=False, id=3),
    ]
    user = FIRST_STRANGER
    for id, (name, level, size) in enumerate(MORE_GUILDS, len(guilds) + 1):
        members = members_of([stranger(user + n) for n in range(size)])
        guilds.append(Guild(name, id, (id - 1) % 8, now, members, needs_approval=id % 3 == 0, level=level, id=id))
        user += size
    guilds[0].chat.append((PLAYERS[1].user, now - 5 * MINUTE, "오늘 보스 같이 잡아요!"))
    return {guild.id: guild for guild in guilds}


def stranger(user: int) -> Player:
    return someone(user, NAME_STARTS[user % len(NAME_STARTS)] + NAME_ENDS[user % len(NAME_ENDS)])


def members_of(players: list[Player]) -> list[Member]:
    """One of each role from the master down. Who has given most has nothing to do with it."""
    return [
        Member(player, max(Role.MASTER - i, Role.MEMBER), 40 + player.user * 70 % 300)
        for i, player in enumerate(players)
    ]


def has_account(player: Player) -> bool:
    return player.user > LAST_SAMPLE_USER


def last_seen(member: Member, now: int) -> int:
    """0 for those who are online."""
    if has_account(member.player):
        return member.offline_since
    absence = ABSENCES[member.player.user % len(ABSENCES)]
    return absence and now - absence
