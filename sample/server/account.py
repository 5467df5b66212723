"""An account: what it owns, and how far it has played. A new one is a beginner's."""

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
    DeckKind,
    Gear,
    Hero,
    Mail,
    Mission,
    RewardSteps,
    Today,
    Unit,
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
    amounts,
    number,
    numbers,
    row_at,
    rows,
)
from fields import Fields
from messages import Notice
from results import Refused, Result

DECKS = 7
STORY_HERO = 3  # joins when the second chapter opens
STAMINA_TIME = 5 * MINUTE  # for one point

FIRST_ITEMS = {GOLD: 10_000, MATERIAL_1: 300, MATERIAL_2: 300, STAMINA: 60}
FIRST_UNITS = (1013, 1014)
WELCOME = "환영합니다!", "지휘관님을 기다리고 있었습니다.", [(JEWELS, 100), (69002, 10)]
LATE_ORDERS = "소집 명령서", "이미 승리한 스테이지의 명령서를 보내 드립니다."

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


def new_session_key() -> str:
    return secrets.token_hex(16)


@dataclass
class Account:
    user: int
    password: str  # hashed
    nickname: str
    market: int = 0
    joined: int = 0  # when it was registered
    ticket: tuple[int, int] | None = None  # shows the game server that it has logged in
    session_key: str = field(default_factory=new_session_key)
    former_session_key: str = ""  # holds until the client has shown that it has the new one
    face: int = 0
    push_switches: int = 0x7FF  # a bit for each kind of message

    level: int = 1
    experience: int = 0
    vip_level: int = 0
    items: Counter = field(default_factory=lambda: Counter(FIRST_ITEMS))  # money too
    stamina_since: int = 0  # when the wait for the next point began; 0 while none is missing
    mileage: int = 0
    finished_tutorials: int = 0  # a bit for each

    chapters: list[Chapter] = field(default_factory=lambda: [Chapter() for _ in range(CHAPTERS)])
    star_rewards: list[int] = field(default_factory=lambda: [0, 0])  # taken, three bits a chapter
    deeds: Counter = field(default_factory=Counter)
    has_stage_orders: bool = False  # all that its victories bring; not so in a file from before they did

    heroes: list[Hero] = field(default_factory=lambda: [Hero(code) for code in first_heroes()])
    units: list[Unit] = field(default_factory=lambda: [Unit(code) for code in FIRST_UNITS])
    gear: list[Gear] = field(default_factory=list)
    gear_expansions: int = 0
    base: list[Building] = field(default_factory=lambda: [Building(code) for code in buildings_of_level(1)])
    towers: list[int] = field(default_factory=list)
    decks: dict[int, Deck] = field(init=False)

    free_unit_summons: int = 0  # the last time
    free_gear_summons: int = 0
    shops: dict[stock.Kind, stock.Shop] = field(init=False)
    purchases: dict[str, Fields | None] = field(default_factory=dict)  # the reply to each payload

    mails: list[Mail] = field(init=False)
    missions: list[Mission] = field(default_factory=lambda: [Mission() for _ in range(10)])
    goals_reached: Counter = field(default_factory=Counter)  # steps of the main quests
    guide_quest: int = 0
    guide_quest_done: bool = False
    days_attended: int = 0
    last_attendance: int = 0
    events: Counter = field(default_factory=Counter)  # how often each was used
    reward_steps: list[RewardSteps] = field(default_factory=lambda: [RewardSteps(), RewardSteps()])
    presents_offered: int = 1  # of the seven; each day of a visit adds one
    ticket_until: int = 0  # the first day without the monthly ticket
    hyper_goals: int = 0  # a bit for each whose reward is taken
    coupons: set[str] = field(default_factory=set)
    push_events: set[int] = field(default_factory=set)  # taken

    attacks: list[Attack] = field(default_factory=list)
    opponent: int = 0  # whose camp comes next
    highest_warigari: int = 0
    league_score: int = 0
    league_shown: int = 0  # that the client takes for the account's: it hears of a higher one when it next enters
    heroes_beaten: int = 0  # in the current run of hero battles
    boss: WorldBoss = field(default_factory=lambda: WorldBoss(0))
    infinity_level: int = 0
    infinity_health: int = 100  # of the enemies there, in percent
    last_seen: int = 0  # when it last stopped playing
    guild: int = 0
    guild_loss: Notice | None = None  # how the last one was lost, if others did it
    applications: dict[int, int] = field(default_factory=dict)  # to guilds, and when
    guild_missions: int = 0
    today: Today = field(init=False)

    def __post_init__(self) -> None:
        self.today = Today(self.joined // DAY)
        self.recover_stamina(self.joined)
        self.mails = [Mail(*WELCOME, self.joined)]
        self.last_attendance = self.joined - DAY
        self.shops = {kind: stock.open_shop(kind, self.joined) for kind in stock.Kind}
        leader = self.heroes[0].uid
        units = [(1, unit.uid) for unit in self.units]
        self.decks = {kind: Deck(leader, five(units)) for kind in range(DECKS)}
        self.decks[DeckKind.HERO_BATTLE].members = five([(0, hero.uid) for hero in self.heroes])
        self.decks[DeckKind.CAMPAIGN].members = five(units[:1])  # a tutorial adds the other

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

    def units_to_join(self) -> list[dict]:
        """Those that it lacks and can get, each for its orders."""
        there = {unit.code for unit in self.units}
        return [row for row in rows("unit") if number(row, 1) not in there and numbers(row, 2)]

    def summoned_units(self) -> list[dict]:
        """Those of them whose orders are still missing, and that no first victory will bring."""
        to_win = [row for i, chapter in enumerate(self.chapters) for row in rows(f"chapter{i}_reward")[chapter.last_won + 1 :]]
        coming = {number(row, 45) for row in to_win if number(row, 48)}
        orders = [(row, amounts(row, 2, 3)) for row in self.units_to_join()]
        return [row for row, costs in orders if any(self.items[code] < count and code not in coming for code, count in costs)]

    def take_stage_orders(self, now: int) -> None:
        """By mail, and only once: those of first victories from before the stages gave any."""
        if self.has_stage_orders:
            return
        self.has_stage_orders = True
        won = [row for i, chapter in enumerate(self.chapters) for row in rows(f"chapter{i}_reward")[: chapter.last_won + 1]]
        given = {number(row, 45) for row in won if number(row, 48)}
        orders = [order for row in self.units_to_join() for order in amounts(row, 2, 3) if order[0] in given]
        if orders:
            self.mails.append(Mail(*LATE_ORDERS, orders, now))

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

    def room_for_gear(self) -> int:
        return max(50 + 5 * self.gear_expansions - len(self.gear), 0)

    def renew_session_key(self, key: str) -> bool:
        """Whether it is the session's. A client whose reply was lost asks again with the former one."""
        if key == self.session_key:
            self.former_session_key, self.session_key = key, new_session_key()
        return key != "" and key == self.former_session_key

    def end_session(self) -> None:
        """No client can take it up again."""
        self.former_session_key, self.session_key = "", new_session_key()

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
        return self.open_buildings()

    def open_buildings(self) -> list[Building]:
        """What the levels so far bring, except for what is there."""
        there = {part.code for part in self.base}
        codes = [code for level in range(1, self.level + 1) for code in buildings_of_level(level)]
        opened = [Building(code) for code in codes if code not in there]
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


def hashed(id: str, password: str) -> str:
    """What is kept of a password."""
    return hashlib.scrypt(password.encode(), salt=id.encode(), n=4096, r=8, p=1).hex()


def five(members: list[tuple[int, int]]) -> list[tuple[int, int] | None]:
    """The places of a deck."""
    return (members + [None] * 5)[:5]


def first_heroes() -> list[int]:
    return [number(row, 1) for row in rows("hero") if number(row, 33) > 0 and number(row, 34) != 0]


def trained_units() -> list[dict]:
    return [row for row in rows("unit") if number(row, 5) != 0 and number(row, 35) >= 0]


def buildings_of_level(level: int) -> list[int]:
    """And its vehicles. A level opens battles and chapters too."""
    tables = "base_unit", "upgrade_base", "gold_storage", "armor_car"
    buildings = {number(row, 1) for table in tables for row in rows(table)}
    return [code for code in numbers(row_at("account_level", level - 1), 1) if code in buildings]
