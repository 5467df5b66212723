"""The way in: from the version check to the address of the game server."""

import secrets

from account import Account
from downloads import patch_files
from fields import SUCCESS, Fields, Request
from session import Session

WRONG_PASSWORD = 1
DATA_VERSION = 1


def check_version(session: Session, request: Request) -> Fields:
    world = session.world
    files = patch_files(world.patch_folder)
    reply = Fields().u16(SUCCESS).text("1.0.0").u32(len(files))
    if files:
        reply.text(f"http://127.0.0.1:{world.download_port}").u32(DATA_VERSION)
    for name, path in files.items():
        reply.u32(DATA_VERSION).text(f"/live1/{DATA_VERSION}/{name}").u32(path.stat().st_size).text("")
    return reply.text("")  # no notice


def check_register(session: Session, request: Request) -> Fields:
    _market, id = request.u8(), request.text()
    return Fields().u16(SUCCESS).flag(id in session.world.accounts)


def register(session: Session, request: Request) -> Fields:
    market, id, password, nickname = request.u8(), request.text(), request.text(), request.text()
    accounts = session.world.accounts
    if id in accounts:
        return Fields().u16(WRONG_PASSWORD).text("")
    accounts[id] = Account(1001 + len(accounts), password, nickname, market)
    return Fields().u16(SUCCESS)


def log_in(session: Session, request: Request) -> Fields:
    market, id, password = request.u8(), request.text(), request.text()
    account = session.world.accounts.get(id)
    if not account or account.password != password:
        return Fields().u16(WRONG_PASSWORD)
    account.market = market
    account.ticket = secrets.randbits(64), secrets.randbits(64)
    return Fields().u16(SUCCESS).u64(*account.ticket).text("127.0.0.1").u16(session.world.port)


ANSWERS = {
    20: check_version,
    21: check_register,
    22: register,
    23: log_in,
}
