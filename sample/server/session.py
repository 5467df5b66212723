"""What the answers to requests work on."""

import json
from dataclasses import dataclass, field
from pathlib import Path

from account import Account
from belongings import SUPPLIES, Deed, Mail, Quest, Today
from clock import DAY, game_time
from connection import Connection
from design import Amounts, number, row_at
from fields import Fields
from guilds import Guild, first_guilds
from messages import Notice
from records import add_mail


@dataclass
class World:
    """What all connections share."""

    fixed_time: int | None = None
    patch_folder: Path | None = None
    accounts_file: Path | None = None
    port: int = 0
    download_port: int = 0
    accounts: dict[str, Account] = field(default_factory=dict)
    guilds: dict[int, Guild] = field(init=False)

    def __post_init__(self) -> None:
        self.guilds = first_guilds(self.now())
        if self.accounts_file and self.accounts_file.exists():
            for names in json.loads(self.accounts_file.read_text()):
                self.add_account(*names)

    def add_account(self, id: str, password: str, nickname: str, market: int) -> None:
        self.accounts[id] = Account(1001 + len(self.accounts), password, nickname, market, self.now())

    def save_accounts(self) -> None:
        """Only who is registered. What they own starts anew with the next server."""
        if not self.accounts_file:
            return
        names = [(id, account.password, account.nickname, account.market) for id, account in self.accounts.items()]
        unfinished = self.accounts_file.with_suffix(".new")
        unfinished.write_text(json.dumps(names))
        unfinished.replace(self.accounts_file)

    def now(self) -> int:
        return game_time(self.fixed_time)


@dataclass
class Session:
    """One connection, and who plays on it once that is known."""

    world: World
    connection: Connection
    account: Account | None = None
    notices: list[tuple[int, Fields]] = field(default_factory=list)  # that follow the reply

    def now(self) -> int:
        return self.world.now()

    def notify(self, notice: Notice, fields: Fields) -> None:
        self.notices.append((notice, fields))

    def send_mail(self, title: str, text: str, rewards: Amounts) -> None:
        mail = Mail(title, text, rewards, self.now())
        self.account.mails.append(mail)
        message = Fields()
        add_mail(message, mail)
        self.notify(Notice.MAIL_ARRIVED, message)

    def count(self, deed: Deed, quest: Quest | None = None) -> None:
        """Towards the goals of the whole game, and those of a quest of the day."""
        self.account.deeds[deed] += 1
        if quest:
            self.go_on_with(quest)

    def go_on_with(self, quest: Quest) -> None:
        progress = self.account.today.quests
        if progress[quest] < number(row_at("daily_quest", quest - 1), 1):
            progress[quest] += 1
            self.notify(Notice.DAILY_QUEST, Fields().flag(False).u8(quest, progress[quest]))

    def start_day(self) -> None:
        """What the day allows is there again."""
        day = self.now() // DAY
        if self.account.today.day == day:
            return
        self.account.today = Today(day)
        if self.account.guild:
            self.world.guilds[self.account.guild].start_day()
        for quest in SUPPLIES:
            self.notify(Notice.DAILY_QUEST, Fields().flag(True).u64(self.now()).u8(quest, 1))
