"""The way in: from the version check to the account, and back after a lost connection."""

import secrets

from account import hashed
from account_message import account_message
from answers.camp import be_raided
from answers.guild import come_online, read_text, tell_loss
from downloads import patch_files
from fields import Fields, MessageError, Request, success
from guild_message import guild_message
from league import end_run
from messages import Notice, RequestId
from session import Session

WRONG_SESSION = 0
WRONG_PASSWORD = 1


def check_version(session: Session, request: Request) -> Fields:
    world = session.world
    files = {name: path.stat() for name, path in patch_files(world.patch_folder).items()}
    # A file's version is the time of its last change, so that an edited one is fetched again.
    versions = {name: int(file.st_mtime) for name, file in files.items()}
    reply = success().text("1.0.0").u32(len(files))
    if files:
        reply.text(f"http://127.0.0.1:{world.download_port}").u32(max(versions.values()))
    for name, file in files.items():
        reply.u32(versions[name]).text(f"/live1/{versions[name]}/{name}").u32(file.st_size).text("")
    return reply.text("")  # no notice


def check_register(session: Session, request: Request) -> Fields:
    _market, id = request.u8(), request.text()
    return success().flag(id in session.world.accounts or session.world.known is not None)


def register(session: Session, request: Request) -> Fields:
    market, id, password, nickname = request.u8(), request.text(), request.text(), read_text(request)
    if id in session.world.accounts:
        return Fields().u16(WRONG_PASSWORD).text("")
    session.world.add_account(id, hashed(id, password), nickname, market)
    return success()


def log_in(session: Session, request: Request) -> Fields:
    market, id, password = request.u8(), request.text(), request.text()
    if session.world.known and id not in session.world.accounts:
        kind, nickname = session.world.known
        session.world.add_account(id, hashed(id, password), nickname, market, kind)
    account = session.world.accounts.get(id)
    if not account or account.password != hashed(id, password):
        return Fields().u16(WRONG_PASSWORD)
    account.market = market
    if session.account is not account:  # a game that only asks for its account anew may still have to come back
        account.end_session()
        end_run(account)
    else:
        account.today.has_entered = True  # it hasn't been away, even if the day began in the meantime
    account.ticket = secrets.randbits(64), secrets.randbits(64)
    return success().u64(*account.ticket).text("127.0.0.1").u16(session.world.port)


def enter_game(session: Session, request: Request) -> Fields:
    """The client comes from the login. This reply has no code that could refuse it."""
    ticket = request.u64(), request.u64()
    account = next((a for a in session.world.accounts.values() if a.ticket == ticket), None)
    if not account:
        raise MessageError("it moves here without a login")
    session.play(account)
    session.start_day()
    be_raided(session)
    session.recover_stamina()
    if guild := session.guild():
        come_online(session, guild)
        session.replace_boss(guild)
        session.notify(Notice.GUILD, guild_message(guild, session.world))
    return account_message(account, session.now(), session.world.invasions_over(account))


def log_in_again(session: Session, request: Request) -> Fields:
    user, key = request.u64(), request.text()
    account = session.world.account_of(user)
    if not account or not account.renew_session_key(key):
        return Fields().u16(WRONG_SESSION)
    session.play(account)
    if guild := session.guild():
        come_online(session, guild)
        session.notify(Notice.GUILD, guild_message(guild, session.world))  # others may have changed it since
    else:
        tell_loss(session)
    session.recover_stamina()
    session.tell_stamina()
    session.tell_mails()
    if not account.today.is_heard:
        session.tell_new_day()
    return success().text(account.session_key)


ANSWERS = {
    RequestId.CheckVersion: check_version,
    RequestId.CheckRegister: check_register,
    RequestId.Register: register,
    RequestId.Login: log_in,
    RequestId.MigrateIn: enter_game,
    RequestId.ReLogin: log_in_again,
}
