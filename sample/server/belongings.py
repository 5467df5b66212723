"""What an account owns and has done, record by record."""

import enum
from collections import Counter
from dataclasses import dataclass, field
from typing import TypeVar

from design import Amounts, find, number, row_at
from ids import new_uid
from results import Refused, Result

GEAR_SLOTS = 8
MOST_USES = 5  # of a hero; the client lets him rest at just this count


class Deed(enum.IntEnum):
    """What is counted over the account's life, by its place in the account's message."""

    STAGE_STARTED = 0
    STAGE_WON = 1
    ELITE_STAGE_STARTED = 2
    ELITE_STAGE_WON = 3
    UNIT_ENCHANTED = 6
    UNIT_EVOLVED = 7
    GEAR_ENCHANTED = 8
    GEAR_RAISED = 9
    DUNGEON_STARTED = 10
    DUNGEON_WON = 11
    WORLD_BOSS = 12
    CAMP_BATTLE_STARTED = 13
    CAMP_BATTLE_WON = 14
    HERO_BATTLE_STARTED = 17
    HERO_BATTLE_ENDED = 18
    ZOMBIES = 19
    ELITE_ZOMBIES = 20


class Quest(enum.IntEnum):
    """What is to do each day, by the rows of "daily_quest"."""

    MORNING_SUPPLY = 1
    EVENING_SUPPLY = 2
    STAGES = 3
    GEAR_ENCHANTMENTS = 4
    PURCHASE = 5
    SUMMONS = 6
    UNIT_ENCHANTMENT = 7
    TRAINING = 8
    ZOMBIES = 9
    HARVEST = 10
    ALL_OTHERS = 11


SUPPLIES = (Quest.MORNING_SUPPLY, Quest.EVENING_SUPPLY)  # nothing is to do for them


@dataclass
class Owned:
    code: int
    level: int = 1
    uid: int = field(default_factory=new_uid)


class Work(enum.IntEnum):
    NONE = 0
    UPGRADE = 1
    PRODUCTION = 2


@dataclass
class Building(Owned):
    """A part of the base, or a vehicle."""

    work: Work = Work.NONE
    until: int = 0


@dataclass
class Gear(Owned):
    experience: int = 0
    enchantment: int = 0


@dataclass
class Uses:
    """Of a fighter, in a kind of battle that takes him only so often in a period."""

    count: int = 0  # in the period of the last
    last: int = 0

    def add(self, now: int, period: int) -> None:
        self.count = min(self.count + 1, MOST_USES) if self.last // period == now // period else 1
        self.last = now


@dataclass
class Fighter(Owned):
    experience: int = 0
    camp_uses: Uses = field(default_factory=Uses)
    infinity_uses: Uses = field(default_factory=Uses)


@dataclass
class Hero(Fighter):
    skills: list[int] = field(default_factory=lambda: [1] * 6)  # their levels, three active ones first
    gear: list[int] = field(default_factory=lambda: [0] * GEAR_SLOTS)  # uids


@dataclass
class Unit(Fighter):
    grade: int = 0
    enchantment: int = 0
    evolution: int = 1
    skills: list[int] = field(default_factory=lambda: [1] * 4)  # two active ones first


class DeckKind(enum.IntEnum):
    """What a deck is for. An account has more, which the server only keeps."""

    CAMPAIGN = 0
    HERO_BATTLE = 1  # heroes only, and no leader
    CAMP = 4
    WORLD_BOSS = 5
    INFINITY = 6


@dataclass
class Deck:
    leader: int = 0
    members: list[tuple[int, int] | None] = field(default_factory=lambda: [None] * 5)  # 1 for a unit, and its uid

    def uids(self) -> list[int]:
        """The leader first."""
        return [uid for uid in (self.leader, *(member[1] for member in self.members if member)) if uid]


@dataclass
class Chapter:
    """How far it is won. Stages count on from the normal ones into the elite ones."""

    last_won: int = -1
    stars: list[int] = field(default_factory=lambda: [0, 0])  # three bits a stage, of the normal and the elite ones


@dataclass
class Mail:
    title: str
    text: str
    rewards: Amounts
    time: int
    uid: int = field(default_factory=new_uid)


@dataclass
class Mission:
    """One of the camp's places: how far its chain is done, and who is away."""

    steps: int = 0
    times: int = 0  # that the current one is done
    members: list[tuple[int, bool]] = field(default_factory=list)  # uids, and whether it's a hero
    until: int = 0


@dataclass
class RewardSteps:
    """Of the rewards for chapters or levels, how many are taken."""

    normal: int = 0
    special: int = 0
    bought: bool = False  # what the special ones need


@dataclass
class WorldBoss:
    """All players fight it together."""

    index: int
    seen: int = 0  # the last time; what the others have done to it since then is still to come
    damage: int = 0  # by the account
    damage_of_others: int = 55_000  # who have found it first
    is_rewarded: bool = False
    day: int = 0  # of the reward

    def full_health(self) -> int:
        return number(row_at("share_boss", self.index), 2) * 1_000_000

    def health(self) -> int:
        return max(self.full_health() - self.damage - self.damage_of_others, 0)


@dataclass
class Attack:
    """On the camp, which lost both materials unless it held out."""

    time: int
    user: int
    name: str
    losses: tuple[int, int]
    repelled: bool = False


@dataclass
class Today:
    """What can be done only so often in a day."""

    day: int
    plays: Counter = field(default_factory=Counter)  # of each stage
    resets: Counter = field(default_factory=Counter)
    finishes: int = 0  # of works, at once
    hero_battles: int = 0
    world_bosses: int = 0
    dungeons: int = 0
    dungeon_stage: int = 0  # the highest that is open
    dungeon_day: int = 0  # whose stages these are; another's after midnight, until the player sees the new ones
    warigari: int = 0
    camp_battles: int = 0
    camps_won: int = 0
    has_entered: bool = False  # the game, by a whole login
    is_heard: bool = False  # by the client, so that a lost connection hasn't kept its news
    spins: int = 0  # of the roulette
    invasions: int = 0
    is_present: bool = False  # in a guild
    guild_battles: int = 0  # with its boss
    guild_supports: int = 0  # of its boss
    quests: Counter = field(default_factory=lambda: Counter(dict.fromkeys(SUPPLIES, 1)))  # progress
    quests_taken: set[int] = field(default_factory=set)

    def __post_init__(self) -> None:
        self.dungeon_day = self.dungeon_day or self.day


def mission_id(place: int, mission: Mission) -> int:
    """The one that a place of the camp has come to, 0 after its last."""
    id = place + 1
    for _ in range(mission.steps):
        id = number(find("camp_mission", {0: id}), 2)
    return id


Record = TypeVar("Record", bound=Owned | Mail)


def owned(records: list[Record], uid: int) -> Record:
    for record in records:
        if record.uid == uid:
            return record
    raise Refused(Result.NOT_THERE)
