"""The sample's login and game server, for playing and testing on this machine.

    sample/server/server.py [--time SECONDS] [--patch FOLDER] [--accounts FILE]

--time is the Unix time that it gives out, otherwise the real one. The files of the
patch folder are offered to clients and served over HTTP; without it there are none.
Accounts live as long as the server. With a file for them the next server knows who is
registered, though what they own starts anew.

Its first line names the port of the game, the port of the downloads and the download
login, such as "40001 40002 user:password". Then it takes orders from its standard
input, a line each. When one is carried out it answers with a line, "ok" and what was
asked for, or "error" and the reason. It ends with that input.

    received           the ids of the requests since this was last asked
    send ID [COUNT]    sends a message without fields, COUNT times in one write
    close              closes all connections
    forget             forgets the accounts
    time SECONDS       gives out this Unix time from now on

    result ID CODE [TEXT]    answers the next request ID with this result alone
    close-after ID           closes the connection instead of answering the next request ID
    close-before-hello       closes the next connection at once
    bad-hello                announces 129 bytes in the next hello
    bad-marker               sends the next message with a wrong marker
    pieces                   sends hellos and messages in pieces
    silence                  sends nothing, not even hellos
    normal                   ends all of these
"""

import argparse
import asyncio
import contextlib
import secrets
import signal
import sys
from pathlib import Path

sys.path.append(str(Path(__file__).parent.parent / "packer"))

from answers import ANSWERS
from connection import Connection, Faults
from design import STAMINA
from downloads import Downloads
from fields import Fields, MessageError, Request
from messages import REQUESTS, Notice
from results import Refused, Result
from session import Session, World

SECONDS_OF_STAMINA = 300  # for one point
WITHOUT_USER = {17, 20, 21, 22, 23, 26, 106, 161}


class Server:
    def __init__(self, world: World) -> None:
        self.world = world
        self.faults = Faults()
        self.connections: list[Connection] = []
        self.received: list[int] = []

    async def serve(self, reader: asyncio.StreamReader, writer: asyncio.StreamWriter) -> None:
        connection = Connection(reader, writer, self.faults)
        session = Session(self.world, connection)
        self.connections.append(connection)
        recovery = asyncio.create_task(recover(session))
        try:
            if not self.faults.happens("close-before-hello"):
                await connection.greet()
                await self.answer_all(session)
        except MessageError as error:
            print(f"The sample server closes a connection: {error}", file=sys.stderr)
        finally:
            recovery.cancel()
            self.connections.remove(connection)
            await connection.close()

    async def answer_all(self, session: Session) -> None:
        while request := await session.connection.receive():
            self.received.append(request.id)
            if request.id in self.faults.closing:
                self.faults.closing.remove(request.id)
                return
            await self.answer(session, request)

    async def answer(self, session: Session, request: Request) -> None:
        if request.id not in REQUESTS:
            raise MessageError(f"there is no request {request.id}")
        if request.id not in WITHOUT_USER and not (session.account and request.u64() == session.account.user):
            raise MessageError(f"request {request.id} names a user that hasn't logged in here")

        _name, reply_id = REQUESTS[request.id]
        reply = self.faults.results.pop(request.id, None) or reply_to(session, request)
        if reply_id:
            await session.connection.send(reply_id, reply)
        while session.notices:
            await session.connection.send(*session.notices.pop(0))

    async def obey(self, order: str) -> str:
        match order.split():
            case ["received"]:
                ids, self.received = self.received, []
                return " ".join(map(str, ids))
            case ["send", id, *count]:
                for connection in list(self.connections):
                    await connection.send(int(id, 0), Fields(), int(count[0]) if count else 1)
            case ["close"]:
                for connection in list(self.connections):
                    await connection.close()
            case ["time", seconds]:
                self.world.fixed_time = int(seconds)
            case ["forget"]:
                self.world.accounts.clear()
                self.world.save_accounts()
            case ["result", id, code, *text]:
                reply = Fields().u16(int(code))
                self.faults.results[int(id)] = reply.text(" ".join(text)) if text else reply
            case ["close-after", id]:
                self.faults.closing.add(int(id))
            case ["close-before-hello" | "bad-hello" | "bad-marker" as fault]:
                self.faults.next.add(fault)
            case ["pieces"]:
                self.faults.pieces = True
            case ["silence"]:
                self.faults.silence = True
            case ["normal"]:
                self.faults.end()
            case _:
                raise ValueError("there is no such order")
        return ""


def reply_to(session: Session, request: Request) -> Fields:
    if session.account:
        session.start_day()
    try:
        if request.id in ANSWERS:
            return ANSWERS[request.id](session, request)
        raise Refused(Result.FAILED)
    except Refused as refusal:
        return Fields().u16(refusal.result)


async def recover(session: Session) -> None:
    """The client waits for each point of stamina."""
    while True:
        await asyncio.sleep(SECONDS_OF_STAMINA)
        account = session.account
        if account and account.items[STAMINA] < account.most_stamina():
            account.items[STAMINA] += 1
            await session.connection.send(Notice.STAMINA, Fields().u32(account.items[STAMINA]))


async def main() -> None:
    # Whoever starts it reads its standard output, and so why it doesn't start.
    with contextlib.redirect_stderr(sys.stdout):
        parser = argparse.ArgumentParser()
        parser.add_argument("--time", type=int)
        parser.add_argument("--patch", type=Path)
        parser.add_argument("--accounts", type=Path)
        options = parser.parse_args()
        if options.patch and not options.patch.is_dir():
            parser.error(f"there is no folder {options.patch}")

    world = World(options.time, options.patch, options.accounts)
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
        except (ValueError, LookupError) as error:
            answer = f"error: {error}"
        print(answer, flush=True)


if __name__ == "__main__":
    signal.signal(signal.SIGINT, signal.SIG_DFL)  # Ctrl-C ends it at once
    asyncio.run(main())
