"""The sample's login and game server, for playing and testing on this machine.

    sample/server/server.py [--time SECONDS] [--patch FOLDER] [--accounts FILE] [--calm]

--time is the Unix time that it gives out, otherwise the real one; with it, chance is the
same in each run. The files of the patch folder are offered to clients and served over
HTTP; without it there are none. With --calm clients hear that the day's invasions are
over, and nobody attacks a camp, so that neither gets in the way of a test or a script by
chance.
Accounts and guilds live as long as the server, unless it has a file for them (SQLite).
Each change is in that file before a client hears of it, so the server can be killed at
any moment. A new file takes over the players of an "accounts.json" beside it.
Several games can play at once, each with another account: a login ends the account's
older game. The players of a guild hear at once what one of them changes there.

Its first line names the port of the game, the port of the downloads and the download
login, such as "40001 40002 user:password". Then it takes orders from its standard
input, a line each. When one is carried out it answers with a line, "ok" and what was
asked for, or "error" and the reason. It ends with that input.

    received           the ids of the requests since this was last asked
    send ID [COUNT]    sends a message without fields, COUNT times in one write
    close              closes all connections
    known KIND NAME    whoever signs in has an account already, with this nickname: that of a
                       "beginner", as a registration gives it, or an "advanced" one of level 12
    forget             forgets the accounts with their guilds, and all that was ordered for them
    time SECONDS       gives out this Unix time from now on; clients hear at once what it changes
    chance SEED        starts its chance from this number
    invasions          ends the calm
    luck PERCENT       so many enchantments of gear succeed from now on
    missions PERCENT   and so many missions of the camp; at first the power of the team decides

These set the progress of every account, also of those that register later. A client
sees it at its next login.

    level LEVEL [EXPERIENCE]    with the buildings of that level, and no fighter above it
    fighters LEVEL              all heroes and units have this level, at most the account's
    cleared CHAPTER STAGE       just the stages up to this one are won, with all stars and no
                                star reward taken. Both count from 1, and a chapter's elite
                                stages follow its normal ones; "cleared 1 0" is none at all.
                                Before 1-20 the third hero hasn't joined yet
    item ID AMOUNT              owns so much of an item or of money, such as 300001 for gold
    expansions COUNT            has enlarged the room for gear so often
    boss HEALTH                 the world boss has so much left
    repelled                    one more attack on the camp, which has held out
    camps COUNT                 has fought and won so many camp battles today
    tutorials BITS              just these and 5 are done: 0 for no other, 0x1ff for tutorials 0 to 8

These make things go wrong.

    result ID CODE [TEXT]    answers the next request ID with this result alone
    close-after ID           closes the connection instead of answering the next request ID
    lose-reply ID            likewise, but only when that request is carried out
    ignore ID                never answers the next request ID, and stays connected
    close-before-hello       closes the next connection at once
    bad-hello                announces 129 bytes in the next hello
    bad-marker               sends the next message with a wrong marker
    damage SEED              spoils most of the game's replies and notices, by this chance
    silence                  sends nothing, not even hellos
    normal                   ends all of these
"""

import argparse
import asyncio
import contextlib
import os
import random
import secrets
import signal
import struct
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).parent.parent / "packer"))

import progress
from answers import ANSWERS
from answers.guild import go_offline
from connection import Connection, Faults
from damage import Damage
from downloads import Downloads
from fields import Fields, MessageError, Request
from messages import Message, RequestId, reply_of
from repeats import Repeats
from results import Refused, Result
from session import Session
from storage import Storage, StorageError
from world import ACCOUNT_KINDS, World

WITHOUT_USER = {
    RequestId.AliveAnswer,
    RequestId.CheckVersion,
    RequestId.CheckRegister,
    RequestId.Register,
    RequestId.Login,
    RequestId.MigrateIn,
    RequestId.ReLogin,
    RequestId.BillingInfo,
}


class Server:
    def __init__(self, world: World) -> None:
        self.world = world
        self.faults = Faults()
        self.repeats = Repeats(answers_to)
        self.sessions: list[Session] = []
        self.received: list[int] = []

    async def serve(self, reader: asyncio.StreamReader, writer: asyncio.StreamWriter) -> None:
        connection = Connection(reader, writer, self.faults)
        session = Session(self.world, connection, sessions=self.sessions)
        self.sessions.append(session)
        clock = asyncio.create_task(self.watch_clock(session))
        try:
            if not self.faults.happens("close-before-hello"):
                connection.greet()
                await self.answer_all(session)
        except MessageError as error:
            print(f"The sample server closes a connection: {error}", file=sys.stderr)
        finally:
            clock.cancel()
            self.sessions.remove(session)
            go_offline(session)
            await self.deliver(session, [])
            await connection.close()

    async def answer_all(self, session: Session) -> None:
        while request := await session.connection.receive():
            self.received.append(request.id)
            if request.id in self.faults.closing:
                self.faults.closing.remove(request.id)
                return
            await self.answer(session, request)

    async def answer(self, session: Session, request: Request) -> None:
        if request.id not in list(RequestId):
            raise MessageError(f"there is no request {request.id}")
        if request.id not in WITHOUT_USER and not (session.account and request.u64() == session.account.user):
            raise MessageError(f"request {request.id} names a user that hasn't logged in here")

        if self.faults.happens(f"ignore {request.id}"):
            return

        answer = answers_to if request.id in WITHOUT_USER else self.repeats.answers_to
        if fault := self.faults.results.pop(request.id, None):
            self.repeats.take_last(session, request)
            messages = session.take_messages(*reply_of(request, fault))
        else:
            messages = answer(session, request)
        is_lost = self.faults.happens(f"lose-reply {request.id}")
        await self.deliver(session, [] if is_lost else messages)
        if is_lost:
            await session.connection.close()

    async def watch_clock(self, session: Session) -> None:
        """A client hears of each point of stamina and of a new day without asking."""
        while True:
            await asyncio.sleep(1)
            await self.tell_time(session)

    async def tell_time(self, session: Session) -> None:
        if not session.account or session.connection.is_closing():
            return
        session.pass_time()
        if session.recover_stamina():
            session.tell_stamina()
        if messages := session.take_messages():
            await self.deliver(session, messages)

    async def deliver(self, session: Session, messages: list[Message]) -> None:
        """With what the others hear of it. Nothing is told before it is stored."""
        self.save()
        self.send(session, messages)
        for other in self.sessions:
            self.send(other, other.take_messages())
        await session.connection.flush()

    def send(self, session: Session, messages: list[Message]) -> None:
        if self.faults.damage:
            messages = self.faults.damage.done_to(messages)
        session.connection.send(messages)

    def save(self) -> None:
        """A server that can't would play on with what the next one doesn't know."""
        try:
            self.world.save()
        except StorageError as error:
            print(f"The sample server ends: {error}", file=sys.stderr, flush=True)
            os._exit(1)  # an orderly end would wait for the thread that reads the orders

    async def obey(self, order: str) -> str:
        match order.split():
            case ["received"]:
                ids, self.received = self.received, []
                return " ".join(map(str, ids))
            case ["send", id, *count]:
                for session in list(self.sessions):
                    session.connection.send([(int(id, 0), Fields())] * (int(count[0]) if count else 1))
            case ["close"]:
                for session in list(self.sessions):
                    await session.connection.close()
            case ["time", seconds]:
                self.world.fixed_time = int(seconds)
                for session in list(self.sessions):
                    await self.tell_time(session)
            case ["chance", seed]:
                random.seed(int(seed))
            case ["invasions"]:
                self.world.calm = False
            case ["luck", percent]:
                self.world.enchant_luck = int(percent)
            case ["missions", percent]:
                self.world.mission_luck = int(percent)
            case ["known", kind, nickname] if kind in ACCOUNT_KINDS:
                self.world.known = ACCOUNT_KINDS[kind], nickname
            case ["forget"]:
                self.world.forget()
            case ["level", level, *experience] if len(experience) <= 1:
                self.world.set_progress(progress.level(int(level), *map(int, experience)))
            case ["cleared", chapter, stage]:
                self.world.set_progress(progress.cleared(int(chapter), int(stage)))
            case ["item", id, amount]:
                self.world.set_progress(progress.item(int(id), int(amount)))
            case ["expansions", count]:
                self.world.set_progress(progress.expansions(int(count)))
            case ["boss", health]:
                self.world.set_progress(progress.boss_health(int(health)))
            case ["repelled"]:
                self.world.set_progress(progress.repelled())
            case ["fighters", level]:
                self.world.set_progress(progress.fighters(int(level)))
            case ["camps", count]:
                self.world.set_progress(progress.camp_battles(int(count)))
            case ["tutorials", bits]:
                self.world.set_progress(progress.tutorials(int(bits, 0)))
            case ["result", id, code, *text]:
                reply = Fields().u16(int(code))
                self.faults.results[int(id)] = reply.text(" ".join(text)) if text else reply
            case ["close-after", id]:
                self.faults.closing.add(int(id))
            case ["lose-reply" | "ignore" as fault, id]:
                self.faults.next.add(f"{fault} {int(id)}")
            case ["close-before-hello" | "bad-hello" | "bad-marker" as fault]:
                self.faults.next.add(fault)
            case ["damage", seed]:
                self.faults.damage = Damage(int(seed))
            case ["silence"]:
                self.faults.silence = True
            case ["normal"]:
                self.faults.end()
            case _:
                raise ValueError("there is no such order")
        self.save()
        return ""


def answers_to(session: Session, request: Request) -> list[Message]:
    """The reply, if the request has one, among the notices that come with it."""
    if session.account:
        session.account.today.is_heard = True  # or the client wouldn't ask
        session.pass_time()
    has_recovered = session.recover_stamina()
    try:
        if request.id not in ANSWERS:
            raise Refused(Result.FAILED)
        reply = ANSWERS[request.id](session, request)
    except Refused as refusal:
        reply = Fields().u16(refusal.result)
        if refusal.text:
            reply.text(refusal.text)
    # Once more, since the wait for what the request has spent starts now.
    if session.recover_stamina() or has_recovered:
        session.tell_stamina()
    return session.take_messages(*reply_of(request, reply))


async def main() -> None:
    # Whoever starts it reads its standard output, and so why it doesn't start.
    with contextlib.redirect_stderr(sys.stdout):
        parser = argparse.ArgumentParser()
        parser.add_argument("--time", type=int)
        parser.add_argument("--patch", type=Path)
        parser.add_argument("--accounts", type=Path)
        parser.add_argument("--calm", action="store_true")
        options = parser.parse_args()
        if options.patch and not options.patch.is_dir():
            parser.error(f"there is no folder {options.patch}")
        random.seed(options.time)
        try:
            world = World(options.time, options.patch, options.accounts and Storage(options.accounts))
        except StorageError as error:
            parser.exit(1, f"{error}\n")

    world.calm = options.calm
    download_login = f"sample:{secrets.token_hex(8)}"
    server = Server(world)
    games = await asyncio.start_server(server.serve, "127.0.0.1", 0)
    downloads = await asyncio.start_server(Downloads(options.patch, download_login).serve, "127.0.0.1", 0)
    world.port = games.sockets[0].getsockname()[1]
    world.download_port = downloads.sockets[0].getsockname()[1]
    print(world.port, world.download_port, download_login, flush=True)

    while order := await asyncio.to_thread(sys.stdin.readline):
        try:
            answer = f"ok {await server.obey(order)}"
        except (ValueError, LookupError, OverflowError, struct.error) as error:
            answer = f"error: {error}"
        print(answer, flush=True)


if __name__ == "__main__":
    signal.signal(signal.SIGINT, signal.SIG_DFL)  # Ctrl-C ends it at once
    asyncio.run(main())
