"""An account: what it owns, and how far it has played. A new one has come a good way
already, so that there is something to see and to try."""

import hashlib
import secrets
from collections import Counter
from dataclasses import dataclass, field
from typing import Iterable

import stock
from belongings import (
    Attack,
    Building,
    Chapter,
    Deck,
    Gear,
    Hero,
    Mail,
    Mission,
    Quest,
    RewardSteps,
    Today,
    Unit,
    Work,
    WorldBoss,
    owned,
)
from clock import DAY, MINUTE
from design import (
    BATTLE_COINS,
    CHAPTERS,
    GOLD,
    GUILD_COINS,
    JEWELS,
    MATERIAL_1,
    MATERIAL_2,
    STAMINA,
    SWEEP_TICKET,
    WORLD_BOSS_COINS,
    number,
    numbers,
    row_at,
    rows,
)
from fields import Fields
from results import Refused, Result

DECKS = 7
HERO_BATTLE = 1  # a deck of heroes only
STORY_HERO = 3  # joins when the second chapter opens
STAMINA_TIME = 5 * MINUTE  # for one point

SHORTAGES = {
    SWEEP_TICKET: Result.FEW_SWEEP_TICKETS,
    GUILD_COINS: Result.FEW_GUILD_COINS,
    MATERIAL_1: Result.FEW_MATERIAL_1,
    MATERIAL_2: Result.FEW_MATERIAL_2,
    WORLD_BOSS_COINS: Result.FEW_WORLD_BOSS_COINS,
    STAMINA: Result.LITTLE_STAMINA,
    GOLD: Result.LITTLE_GOLD,
    JEWELS: Result.FEW_JEWELS,
    BATTLE_COINS: Result.FEW_BATTLE_COINS,
}


@dataclass
class Account:
    user: int
    password: str  # hashed
    nickname: str
    market: int = 0
    joined: int = 0  # when it was registered
    ticket: tuple[int, int] | None = None  # shows the game server that it has logged in
    session_key: str = field(default_factory=lambda: secrets.token_hex(16))
    face: int = 0
    push_switches: int = 0x7FF  # a bit for each kind of message

    level: int = 12
    experience: int = 100
    vip_level: int = 1
    items: Counter = field(default_factory=lambda: Counter(FIRST_ITEMS))  # money too
    stamina_since: int = 0  # when the wait for the next point began; 0 while none is missing
    mileage: int = 6000
    finished_tutorials: int = 0xFFFFFFFF  # a bit for each

    chapters: list[Chapter] = field(default_factory=lambda: first_chapters())
    star_rewards: list[int] = field(default_factory=lambda: [0b011, 0])  # taken, three bits a chapter
    deeds: Counter = field(default_factory=lambda: Counter(FIRST_DEEDS))

    heroes: list[Hero] = field(default_factory=lambda: first_heroes())
    units: list[Unit] = field(default_factory=lambda: first_units())
    gear: list[Gear] = field(default_factory=lambda: [Gear(*piece) for piece in UNWORN_GEAR])
    gear_expansions: int = 1
    base: list[Building] = field(default_factory=lambda: first_base())
    towers: list[int] = field(init=False)
    decks: dict[int, Deck] = field(init=False)

    free_unit_summons: int = 0  # the last time
    free_gear_summons: int = 0
    shops: dict[stock.Kind, stock.Shop] = field(init=False)
    purchases: dict[str, Fields | None] = field(default_factory=dict)  # the reply to each payload

    mails: list[Mail] = field(init=False)
    missions: list[Mission] = field(default_factory=lambda: [Mission(1, 1)] + [Mission() for _ in range(9)])
    goals_reached: Counter = field(default_factory=lambda: Counter(FIRST_GOALS))  # steps of the main quests
    guide_quest: int = 4
    guide_quest_done: bool = False
    days_attended: int = 3
    last_attendance: int = 0
    events: Counter = field(default_factory=Counter)  # how often each was used
    reward_steps: list[RewardSteps] = field(default_factory=lambda: [RewardSteps(), RewardSteps()])
    presents_offered: int = 3  # of the seven; each day of a visit adds one
    ticket_until: int = 0  # the first day without the monthly ticket
    hyper_goals: int = 0  # a bit for each whose reward is taken
    coupons: set[str] = field(default_factory=set)
    push_events: set[int] = field(default_factory=set)  # taken

    attacks: list[Attack] = field(init=False)
    opponent: int = 0  # whose camp comes next
    highest_warigari: int = 2
    league_score: int = 3500
    heroes_beaten: int = 0  # in the current run of hero battles
    boss: WorldBoss = field(default_factory=lambda: WorldBoss(0))
    infinity_level: int = 4
    infinity_health: int = 100  # of the enemies there, in percent
    guild: int = 0
    applications: dict[int, int] = field(default_factory=dict)  # to guilds, and when
    guild_missions: int = 0
    today: Today = field(init=False)

    def __post_init__(self) -> None:
        self.today = Today(self.joined // DAY, quests_taken={Quest.GEAR_ENCHANTMENTS})
        self.recover_stamina(self.joined)
        self.today.quests.update(FIRST_QUESTS)
        for hero in self.heroes:
            self.dress(hero)
        self.mails = [Mail(*mail, self.joined) for mail in FIRST_MAILS]
        self.missions[1] = Mission(0, 0, [(self.units[-1].uid, False)], self.joined + 30 * MINUTE)
        self.attacks = [Attack(self.joined - 90 * MINUTE, 101, "떠돌이", (20, 30))]
        self.last_attendance = self.joined - DAY
        self.shops = {kind: stock.open_shop(kind, self.joined) for kind in stock.Kind}
        for part in self.base:
            if part.code in FIRST_WORK:
                part.work, minutes = FIRST_WORK[part.code]
                part.until = self.joined + minutes * MINUTE
        self.towers = [part.uid for part in self.base if part.code in FIRST_TOWERS]
        leader = self.heroes[0].uid
        units = [(1, unit.uid) for unit in self.units[:5]]
        self.decks = {kind: Deck(leader, list(units)) for kind in range(DECKS)}
        heroes = [(0, hero.uid) for hero in self.heroes[:5]]
        self.decks[HERO_BATTLE].members = heroes + [None] * (5 - len(heroes))

    def dress(self, hero: Hero) -> None:
        """In gear of the first grade."""
        for row in rows("hero_gear"):
            if number(row, 3) == hero.code and number(row, 9) == 1:
                piece = Gear(number(row, 1), 5, enchantment=1)
                self.gear.append(piece)
                hero.gear[number(row, 5)] = piece.uid

    def dismiss(self, code: int) -> None:
        """A hero, if the account has him. His gear stays, and the first hero leads in his place."""
        gone = {hero.uid for hero in self.heroes if hero.code == code}
        self.heroes = [hero for hero in self.heroes if hero.uid not in gone]
        for deck in self.decks.values():
            deck.members = [None if member and member[1] in gone else member for member in deck.members]
            if deck.leader in gone:
                deck.leader = self.heroes[0].uid

    def fighters_of(self, deck: int) -> list[Hero | Unit]:
        return [owned(self.heroes + self.units, uid) for uid in dict.fromkeys(self.decks[deck].uids())]

    # ---- Items and money ----

    def pay(self, costs: Iterable[tuple[int, int]]) -> None:
        """All of it or, with a refusal, nothing."""
        total = Counter()
        for code, amount in costs:
            total[code] += amount
        for code, amount in total.items():
            if self.items[code] < amount:
                raise Refused(SHORTAGES.get(code, Result.FEW_ITEMS))
        self.items.subtract(total)

    def bag(self) -> dict[int, int]:
        """The items without the money. One kind is one stack, and its id the uid as well."""
        return {code: amount for code, amount in self.items.items() if code < GOLD and amount > 0}

    def check_guild(self, guild: int) -> None:
        if not guild or guild != self.guild:
            raise Refused(Result.NO_GUILD)

    def recover_stamina(self, now: int) -> bool:
        """Whether the time up to now has brought some."""
        if not 0 < self.stamina_since <= now:
            self.stamina_since = now
        missing = max(self.most_stamina() - self.items[STAMINA], 0)
        points = min((now - self.stamina_since) // STAMINA_TIME, missing)
        self.items[STAMINA] += points
        self.stamina_since = self.stamina_since + points * STAMINA_TIME if points < missing else 0
        return points > 0

    # ---- Levels ----

    def add_experience(self, amount: int) -> list[Building]:
        """What a new level opens. However much it is, it's one level at most: the client counts so."""
        self.experience += amount
        needed = number(rows("account_level")[self.level - 1], 1)
        if self.experience < needed or self.level == len(rows("account_level")):
            return []
        self.experience -= needed
        self.level += 1
        opened = [Building(code) for code in buildings_of_level(self.level)]
        self.base += opened
        return opened

    def most_stamina(self) -> int:
        return number(rows("account_level")[self.level - 1], 2)

    def vip_limit(self, column: int) -> int:
        """How often a day, by a column of "vip_level"."""
        return number(rows("vip_level")[self.vip_level], column)

    def train(self, fighter: Hero | Unit, amount: int) -> None:
        """No fighter outgrows the account."""
        if fighter.level >= self.level:
            return
        fighter.experience += amount
        while fighter.level < self.level and fighter.experience >= (needed := 7 * (fighter.level - 1) ** 2 + 6):
            fighter.experience -= needed
            fighter.level += 1
        if fighter.level == self.level:
            fighter.experience = 0

    # ---- Stages ----

    def win(self, number: int, stage: int, stars: list[int]) -> int:
        """The stars of the chapter after a won stage, those of the normal or the elite stages."""
        chapter = self.chapters[number]
        chapter.last_won = max(chapter.last_won, stage)
        normal_stages = len(rows(f"chapter{number}"))
        is_elite = stage >= normal_stages
        first_star = 3 * (stage - normal_stages * is_elite)
        chapter.stars[is_elite] |= sum(1 << first_star + i for i, star in enumerate(stars) if star)
        return chapter.stars[is_elite]

    def has_won(self, code: int) -> bool:
        """A stage by its id: 17CCSS, an elite one 18CCSS."""
        kind, chapter, stage = code // 10000, code // 100 % 100 - 1, code % 100 - 1
        if kind == 18:
            stage += len(rows(f"chapter{chapter}"))
        return 0 <= chapter < CHAPTERS and self.chapters[chapter].last_won >= stage


FIRST_ITEMS = {
    GOLD: 1_000_000,
    JEWELS: 10_000,
    STAMINA: 60,
    BATTLE_COINS: 500,
    WORLD_BOSS_COINS: 500,
    GUILD_COINS: 500,
    MATERIAL_1: 1000,
    MATERIAL_2: 1000,
    60013: 50,  # cells, for evolving units
    60014: 20,
    66020: 20,  # frees another unit
    67001: 40,
    67002: 40,
    68006: 30,  # stand in for any cell
    69001: 50,  # experience
    69002: 20,
    69003: 5,
    69004: 2,
    69005: 1,
    69011: 10,  # stones for gear
    69012: 10,
    69013: 10,
    69014: 3,  # protected ones
    69015: 3,
    69016: 3,
    69055: 1,  # raises the first grade
    SWEEP_TICKET: 30,
    69019: 12,  # boxes of gear
    69049: 1,  # tickets for units and for gear
    69050: 1,
    69051: 12,  # boxes of gold
}

# Code and level.
UNWORN_GEAR = [
    (703201, 1),  # a new weapon
    *[(703102, 30)] * 2,  # these can be made one of the next grade
    *[(code, 1) for code in (703103, 703105, 703106)],  # a costume for the first hero
    *[(code, 1) for code in (701101, 701104, 701201, 701204, 701301)] * 2,  # feed a weapon to its last level
    (701103, 1),
    (701207, 1),
]

FIRST_TOWERS = (6004, 6005, 6008)

# What goes on in the base, and the minutes that are left of it.
FIRST_WORK = {
    20005: (Work.UPGRADE, 8),
    600002: (Work.PRODUCTION, 0),
    600101: (Work.PRODUCTION, 35),
    600102: (Work.PRODUCTION, 0),
}

# What the account has done so far.
FIRST_DEEDS = {0: 40, 1: 25, 2: 5, 3: 3, 6: 4, 8: 2, 11: 1, 12: 1, 14: 1, 18: 2, 19: 1200, 20: 90}

# Steps of the main quests whose rewards are taken. Two wait: those for stages and for the gear's room.
FIRST_GOALS = {1: 1, 2: 1, 3: 2, 4: 2, 7: 1, 8: 1}

FIRST_QUESTS = {Quest.GEAR_ENCHANTMENTS: 2, Quest.HERO_BATTLE: 1}  # both are fulfilled

FIRST_MAILS = [
    ("환영합니다!", "지휘관님을 기다리고 있었습니다.", [(JEWELS, 100), (69002, 10)]),
    ("안내", "새로운 챕터가 곧 열립니다.", []),
    ("보급 도착", "후방에서 보급품을 보냈습니다.", [(GOLD, 5000), (STAMINA, 20), (67001, 5)]),
    ("정찰대의 선물", "폐허에서 찾은 물건입니다.", [(69001, 5)]),
]


def hashed(id: str, password: str) -> str:
    """What is kept of a password."""
    return hashlib.scrypt(password.encode(), salt=id.encode(), n=4096, r=8, p=1).hex()


def first_chapters() -> list[Chapter]:
    """The first chapter is won with all stars, and then three stages each of its elite
    stages and of the next chapter."""
    stages = len(rows("chapter0"))
    three_stages = (1 << 3 * 3) - 1
    first = Chapter(stages + 2, [(1 << 3 * stages) - 1, three_stages])
    return [first, Chapter(2, [three_stages, 0])] + [Chapter() for _ in range(CHAPTERS - 2)]


def first_heroes() -> list[Hero]:
    from_start = [number(row, 1) for row in rows("hero") if number(row, 33) > 0 and number(row, 34) != 0]
    return [Hero(code, 10) for code in [*from_start, STORY_HERO]]


def first_units() -> list[Unit]:
    return [Unit(number(row, 1), 8, evolution=number(row, 6)) for row in trained_units()[:6]]


def trained_units() -> list[dict]:
    return [row for row in rows("unit") if number(row, 5) != 0 and number(row, 35) >= 0]


def first_base() -> list[Building]:
    """Two vehicles, and what the levels up to the account's have opened, the older the higher."""
    base = [Building(4001, 3), Building(4002, 1)]
    for level in range(1, Account.level + 1):
        base += [Building(code, 1 + (Account.level - level) // 3) for code in buildings_of_level(level)]
    return base


def buildings_of_level(level: int) -> list[int]:
    """A level opens battles and chapters too."""
    buildings = {number(row, 1) for table in ("base_unit", "upgrade_base", "gold_storage") for row in rows(table)}
    return [code for code in numbers(row_at("account_level", level - 1), 1) if code in buildings]
