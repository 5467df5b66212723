"""The guilds: their members, missions and bosses, and how the client gets them."""

import enum
from collections import Counter
from dataclasses import dataclass, field

from clock import MINUTE
from design import GOLD, JEWELS, MATERIAL_1, MATERIAL_2, find, number, rows
from fields import Fields
from ids import new_guild
from records import PLAYERS, Player, add_player

SKILLS = 9
SUPPORT_MONEY = (GOLD, JEWELS, MATERIAL_1, MATERIAL_2)
FIRST_MISSION = 10300001  # missions are told by how far their id is from it


class Role(enum.IntEnum):
    MEMBER = 0
    SUB_MASTER = 3
    MASTER = 4


class BossState(enum.IntEnum):
    SUPPORT = 0  # is gathered, until the boss comes
    OVER = 1
    BATTLE = 2


@dataclass
class Member:
    player: Player
    role: int = Role.MEMBER  # or one of the ranks between those that have a name
    contribution: int = 0
    is_present: bool = False  # today
    battles: int = 0  # today
    damage: int = 0
    points: int = 0  # of the support
    supports: Counter = field(default_factory=Counter)  # by what was given
    decks: list[int] = field(default_factory=lambda: [0] * 12)  # two for the boss


@dataclass
class Boss:
    level: int
    since: int
    state: BossState = BossState.SUPPORT
    value: int = 0  # of the support, then of its health

    def design(self) -> dict:
        return find("guild_boss", {0: self.level})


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
    day: int = 0  # that the members' counts are of
    boss: Boss = field(init=False)
    id: int = field(default_factory=new_guild)

    def __post_init__(self) -> None:
        self.boss = Boss(1, self.founded)

    def start_day(self, day: int) -> None:
        if self.day == day:
            return
        self.day = day
        for member in self.members:
            member.is_present, member.battles = False, 0
            member.supports.clear()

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

    def replace_boss(self, now: int) -> None:
        """A beaten one by a stronger one."""
        if self.boss.state != BossState.OVER:
            return
        self.boss = Boss(min(self.boss.level + 1, len(rows("guild_boss"))), now)
        for member in self.members:
            member.damage = member.points = 0


def first_guilds(now: int) -> dict[int, Guild]:
    """One is open to all, one lets in who applies, and one never answers."""
    guilds = [
        Guild("새벽 원정대", 1, 1, now, members_of(PLAYERS[:5])),
        Guild("철벽 방어선", 2, 0, now, members_of(PLAYERS[5:8]), needs_approval=True),
        Guild("폐허 상인회", 3, 2, now, members_of(PLAYERS[8:]), needs_approval=True, approves=False),
    ]
    guilds[0].chat.append((PLAYERS[1].user, now - 5 * MINUTE, "오늘 보스 같이 잡아요!"))
    return {guild.id: guild for guild in guilds}


def members_of(players: list[Player]) -> list[Member]:
    return [Member(player, Role.MEMBER if i else Role.MASTER, 100 - 10 * i) for i, player in enumerate(players)]


def add_listed(message: Fields, guild: Guild) -> None:
    message.u64(guild.id).text(guild.name).u8(guild.symbol, guild.edge, guild.level)
    message.u8(guild.needs_approval, len(guild.members))


def add_member(message: Fields, member: Member, now: int) -> None:
    message.u8(member.role).u32(member.contribution)
    add_player(message, member.player)
    message.flag(member.is_present, False).u64(now)  # not online, and the last login
    message.u8(member.battles).u64(member.damage).i16(member.points)
    message.u16(*[member.supports[money] for money in SUPPORT_MONEY]).u64(*member.decks)
    message.u8(member.supports.total()).u64(now)


def add_boss(message: Fields, boss: Boss) -> None:
    message.u8(boss.level, boss.state).u64(boss.value, boss.since)


def add_guild(message: Fields, guild: Guild, now: int) -> None:
    message.u64(guild.id).text(guild.name).u8(guild.symbol, guild.edge).text(guild.notice)
    message.u8(guild.level).u32(guild.experience).u8(guild.needs_approval, guild.join_level).u64(guild.founded)
    message.u8(len(guild.members))
    for member in guild.members:
        add_member(message, member, now)
    message.u8(len(guild.waiters))
    for player in guild.waiters:
        add_player(message, player)
        message.u64(now)

    message.u8(len(guild.missions))
    for mission, done in guild.missions.items():
        message.i16(mission).u32(done.total()).u8(len(done))
        for user, power in done.items():
            message.u64(user).u32(power)
    message.u8(len(guild.away)).u64(*guild.away)
    message.u8(*[0] * SKILLS)  # none yet
    add_boss(message, guild.boss)

    message.u8(len(guild.chat))
    for user, time, text in guild.chat:
        message.u64(user, time).text(text)
    message.u8(0)  # no history
