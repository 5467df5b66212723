"""What all connections share, and which of it is kept for the next server."""

import json
from dataclasses import dataclass, field
from pathlib import Path
from typing import Callable

import ids
from account import Account
from advanced import advanced_account
from belongings import Today
from clock import DAY, game_time
from guilds import Guild, first_guilds, has_account
from plain import from_plain
from progress import Change
from records import Player
from storage import Storage, damaged

INVASIONS = 10  # of a home base, a day

AccountKind = Callable[[int, str, str, int, int], Account]
ACCOUNT_KINDS: dict[str, AccountKind] = {"beginner": Account, "advanced": advanced_account}


@dataclass
class World:
    fixed_time: int | None = None
    patch_folder: Path | None = None
    storage: Storage | None = None
    port: int = 0
    download_port: int = 0
    calm: bool = False  # neither an invasion nor an attack on a camp comes by chance
    enchant_luck: int = 70  # of gear, in percent
    mission_luck: int | None = None  # of the camp's missions, likewise; by the team's power without an order
    accounts: dict[str, Account] = field(default_factory=dict)
    guilds: dict[int, Guild] = field(default_factory=dict)
    progress: list[Change] = field(default_factory=list)  # ordered so far, for those who register later
    known: tuple[AccountKind, str] | None = None  # what whoever signs in has already, and his nickname

    def __post_init__(self) -> None:
        if self.storage and self.storage.stored:
            self.load()
            return
        self.guilds = first_guilds(self.now())
        if self.storage:
            self.take_over(self.storage.path.with_name("accounts.json"))
            self.save()

    def now(self) -> int:
        return game_time(self.fixed_time)

    def add_account(self, id: str, password: str, nickname: str, market: int, kind: AccountKind = Account) -> None:
        self.accounts[id] = kind(ids.new_user(), password, nickname, market, self.now())
        self.accounts[id].has_stage_orders = True
        for change in self.progress:
            change(self.accounts[id])

    def set_progress(self, change: Change) -> None:
        self.progress.append(change)
        for account in self.accounts.values():
            change(account)

    def account_of(self, user: int) -> Account | None:
        return next((account for account in self.accounts.values() if account.user == user), None)

    def accounts_in(self, guild: Guild) -> list[Account]:
        return [account for account in self.accounts.values() if account.guild == guild.id]

    def today_of(self, player: Player) -> Today:
        """The sample's own players do nothing."""
        account, day = self.account_of(player.user), self.now() // DAY
        return account.today if account and account.today.day == day else Today(day)

    def invasions_over(self, account: Account) -> int:
        """Of today, as its client is told: that one throws the dice for those that are left."""
        return INVASIONS if self.calm else account.today.invasions

    def forget(self) -> None:
        for account in self.accounts.values():
            account.guild = 0  # whoever still plays it has nothing to do with the new ones
            account.applications.clear()
        self.accounts.clear()
        self.guilds = first_guilds(self.now())
        self.progress.clear()
        self.known = None

    # ---- The file ----

    def load(self) -> None:
        ids.LAST.update(self.storage.load("ids", str, int))  # first: the default of a new field may take one
        self.accounts = self.storage.load("accounts", str, Account)
        for account in self.accounts.values():
            account.open_buildings()  # the levels may open more than when it was kept
            account.take_stage_orders(self.now())
        self.guilds = self.storage.load("guilds", int, Guild)
        for boss in [guild.boss for guild in self.guilds.values()]:
            boss.value = min(boss.value, boss.full_health())  # it may have had more when it was kept
        for member in [member for guild in self.guilds.values() for member in guild.members]:
            if has_account(member.player):
                member.offline_since = member.offline_since or self.now()  # nobody plays yet

    def save(self) -> None:
        """All of it, so that no answer has to tell what it has changed."""
        if self.storage:
            self.storage.save(ids=ids.LAST, accounts=self.accounts, guilds=self.guilds)

    def take_over(self, former: Path) -> None:
        """Servers used to keep only who is registered, in this file."""
        if not former.exists() or former == self.storage.path:
            return
        try:
            registered = from_plain(list[tuple[str, str, str, int]], json.loads(former.read_bytes()))
        except (ValueError, OSError) as error:
            raise damaged(former, error) from error
        for names in registered:
            self.add_account(*names, advanced_account)
