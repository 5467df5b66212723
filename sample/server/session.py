"""What the answers to requests work on."""

from dataclasses import dataclass, field

from account import Account
from belongings import SUPPLIES, Deed, Mail, Quest, Today
from clock import DAY
from connection import Connection
from design import STAMINA, Amounts, number, row_at
from events import add_event_uses, add_roulette, has_ticket, pay_ticket
from fields import Fields
from guild_message import guild_message
from guilds import BossChange, Guild
from league import pay_rank
from messages import Message, Notice
from records import MOST_MAILS, add_mail
from world import World


@dataclass(eq=False)
class Session:
    """One connection, and who plays on it once that is known."""

    world: World
    connection: Connection
    account: Account | None = None
    news: list[Message] = field(default_factory=list)  # go before the reply, whose totals are newer
    notices: list[Message] = field(default_factory=list)  # follow it
    sessions: list["Session"] = field(default_factory=list)  # all that the server has, this one too

    def now(self) -> int:
        return self.world.now()

    def guild(self) -> Guild | None:
        return self.world.guilds.get(self.account.guild)

    def notify(self, notice: Notice, fields: Fields) -> None:
        self.notices.append((notice, fields))

    # ---- Others who play at the moment ----

    def play(self, account: Account) -> None:
        """From now on nobody else does: an older game of the account ends."""
        for older in self.games_of(account):
            if older is not self:
                older.account = None
                older.connection.send([(Notice.LOGGED_OFF, Fields())])
        self.account = account

    def games_of(self, account: Account | None) -> list["Session"]:
        """The one where it plays, if it does."""
        return [game for game in self.sessions if account and game.account is account]

    def players_of(self, guild: Guild) -> list["Session"]:
        return [player for player in self.sessions if player.account and player.account.guild == guild.id]

    def fellows(self) -> list["Session"]:
        """The others of the player's own guild."""
        return [player for player in self.players_of(self.guild()) if player is not self]

    # ---- Messages ----

    def take_messages(self, *reply: Message) -> list[Message]:
        """All that the client hears now, in its order."""
        messages = [*self.news, *reply, *self.notices]
        self.news, self.notices = [], []
        return messages

    def send_mail(self, title: str, text: str, rewards: Amounts) -> None:
        self.account.mails.append(Mail(title, text, rewards, self.now()))
        self.tell_last_mail()

    def tell_last_mail(self) -> None:
        self.notices.append(arrival_of(self.account.mails[-1]))

    def tell_mails(self) -> None:
        """The client takes only those that it lacks."""
        self.notices += map(arrival_of, self.account.mails[-MOST_MAILS:])

    def count(self, deed: Deed, quest: Quest | None = None) -> None:
        """Towards the goals of the whole game, and those of a quest of the day."""
        self.account.deeds[deed] += 1
        if quest:
            self.go_on_with(quest)

    def go_on_with(self, quest: Quest, times: int = 1) -> None:
        progress, goal = self.account.today.quests, number(row_at("daily_quest", quest - 1), 1)
        if times and progress[quest] < goal:
            progress[quest] = min(progress[quest] + times, goal)
            self.notify(Notice.DAILY_QUEST, Fields().flag(False).u8(quest, progress[quest]))

    # ---- What comes with time. It follows from stored times, so also while no server runs ----

    def pass_time(self) -> None:
        """Up to now, with news of what that has changed."""
        guild = self.guild()
        if guild and guild.has_lost(self.now()):
            defeat = Notice.GUILD_BOSS, Fields().u8(BossChange.OVER).u64(0)
            self.news.append(defeat)
            tell(self.fellows(), *defeat)
        mails = len(self.account.mails)
        is_new_day = self.start_day()
        if is_new_day:
            self.tell_new_day()
            self.news += map(arrival_of, self.account.mails[mails:])
        if guild and (self.replace_boss(guild) or is_new_day):
            self.news.append((Notice.GUILD, guild_message(guild, self.world)))

    def replace_boss(self, guild: Guild) -> bool:
        """The player gets the whole guild after it, the others just the new boss."""
        if not guild.replace_boss(self.now()):
            return False
        for account in self.world.accounts_in(guild):
            account.today.guild_battles = account.today.guild_supports = 0
        boss = guild.boss
        tell(self.fellows(), Notice.GUILD_BOSS, Fields().u8(BossChange.NEW, boss.level).u64(boss.since))
        return True

    def start_day(self) -> bool:
        """Whether it's a new one: what the day allows is there again."""
        day, before = self.now() // DAY, self.account.today
        if guild := self.guild():
            guild.start_day(day)
        if before.day == day:
            return False
        self.account.today = Today(day, dungeon_stage=before.dungeon_stage, dungeon_day=before.dungeon_day)
        self.account.presents_offered += 1
        if has_ticket(self.account, self.now()):
            pay_ticket(self.account, self.now())
        pay_rank(self.account, before.day, self.now())
        return True

    def tell_new_day(self) -> None:
        """The first notice wipes the quests of the day before."""
        first, second = SUPPLIES
        self.news += [
            (Notice.DAILY_QUEST, Fields().flag(True).u64(self.now()).u8(first, 1)),
            (Notice.DAILY_QUEST, Fields().flag(False).u8(second, 1)),
            (Notice.EVENT_USES, add_event_uses(Fields(), self.account, self.now())),
            (Notice.ROULETTE, add_roulette(Fields(), self.account)),
        ]

    def recover_stamina(self) -> bool:
        return self.account is not None and self.account.recover_stamina(self.now())

    def tell_stamina(self) -> None:
        self.notify(Notice.STAMINA, Fields().u32(self.account.items[STAMINA]))


def arrival_of(mail: Mail) -> Message:
    message = Fields()
    add_mail(message, mail)
    return Notice.MAIL_ARRIVED, message


def tell(players: list[Session], notice: Notice, fields: Fields) -> None:
    for player in players:
        player.notify(notice, fields)
