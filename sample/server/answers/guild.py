"""The guild. What changes there comes as a notice, to the player as to the others."""

import enum
from collections import Counter

from account import Account
from belongings import Mail, Unit, owned
from design import FIRST_MONEY, GOLD, GUILD_COINS, JEWELS, MATERIAL_1, MATERIAL_2, amounts, find, number, row_of
from fields import LONGEST_TEXT, Fields, Request, success
from guild_message import FIRST_MISSION, add_boss, add_guild, add_listed, add_member
from guilds import Boss, BossChange, BossState, Guild, Member, Role, has_account
from messages import Notice, RequestId
from records import PLAYERS, add_player, player_of
from results import Refused, Result
from session import Session, tell

PRICE = 100_000  # gold, for a guild of one's own
NO_WAIT = 0  # the time of a change after which others can follow at once
MOST_MEMBERS = 30
GUILDS_ON_PAGE = 10
CONTRIBUTION = 20  # for each presence, support and battle
LONGEST_CHAT = 30  # lines; more long ones would not fit into a message with the guild

ATTACK_BUFFS = {0: "PATT", 1: "RATT", 2: "MATT"}  # by the unit's way to attack

SUPPORTS = 10  # a day
JEWEL_SUPPORT = 30, 200  # what it costs, and the points
GOLD_SUPPORT = 10_000, 100

BOSS_BATTLES = 3  # a day
COINS_OF_BATTLE = 20
EMPTY_DECKS = "부대에 영웅이나 유닛을\n하나 이상 편성해 주세요."
MOST_TOLD_DAMAGE = 2**32 - 1


class Change(enum.IntEnum):
    MEMBER_CAME = 100
    MEMBER_WENT = 101
    MEMBER_JOINED = 102
    WAITER_GONE = 103
    WAITER_CAME = 104
    WAITER_APPROVED = 105
    MEMBER_LEFT = 106
    ROLE = 107
    MASTER = 108
    JOIN_TYPE = 110
    JOIN_LEVEL = 111
    PRESENCE = 112
    SUPPORT = 113
    BOSS_BATTLE = 114
    NOTICE = 115


def read_text(request: Request) -> str:
    """One that can go on to other clients."""
    text = request.text()
    if len(text.encode()) > LONGEST_TEXT:
        raise Refused(Result.TOO_LONG)
    return text


# ---- Without a guild ----


def read_name(request: Request) -> str:
    name = read_text(request)
    if not name.strip():
        raise Refused(Result.GUILD_NAME)
    return name


def check_name(session: Session, request: Request) -> Fields:
    return success().flag(is_taken(session, read_name(request)))


def is_taken(session: Session, name: str) -> bool:
    return any(guild.name == name for guild in session.world.guilds.values())


def create(session: Session, request: Request) -> Fields:
    account, now = session.account, session.now()
    name, symbol, edge = read_name(request), request.u8(), request.u8()
    check_free(account)
    if is_taken(session, name):
        raise Refused(Result.THERE_ALREADY)

    account.pay([(GOLD, PRICE)])
    master = Member(player_of(account), Role.MASTER)
    guild = Guild(name, symbol, edge, now, [master], waiters=PLAYERS[:4], approves=False)
    session.world.guilds[guild.id] = guild
    enter(session, account, guild)
    reply = success().u32(account.items[GOLD]).u64(NO_WAIT)
    add_guild(reply, guild, session.world)
    return reply


def check_free(account: Account) -> None:
    if account.guild:
        raise Refused(Result.IN_A_GUILD)


def enter(session: Session, account: Account, guild: Guild) -> None:
    for id in list(account.applications):
        withdraw(session, account, id)
    account.guild, account.guild_loss = guild.id, None


def withdraw(session: Session, account: Account, id: int) -> None:
    """The application to this guild, if there is one."""
    if account.applications.pop(id, None) is None:
        return
    guild = session.world.guilds[id]
    guild.waiters = [waiter for waiter in guild.waiters if waiter.user != account.user]
    change(session.players_of(guild), Change.WAITER_GONE).u64(account.user)


def list_guilds(session: Session, request: Request) -> Fields:
    """The client finds the last page by asking for the one after it."""
    page = request.u8()
    guilds = list(session.world.guilds.values())[page * GUILDS_ON_PAGE :][:GUILDS_ON_PAGE]
    if page and not guilds:
        raise Refused(Result.NOT_THERE)
    reply = success().u8(len(guilds))
    for guild in guilds:
        add_listed(reply, guild)
    return reply


def search(session: Session, request: Request) -> Fields:
    text = request.text()
    found = [guild for guild in session.world.guilds.values() if text in guild.name]
    reply = success().u16(len(found))
    for guild in found:
        add_listed(reply, guild)
    return reply


def join(session: Session, request: Request) -> Fields:
    account, guild = session.account, find_guild(session, request)
    check_free(account)
    if account.level < guild.join_level:
        raise Refused(Result.LOCKED)
    check_room(guild)
    if not guild.needs_approval:
        reply = success().u8(0)
        add_joined(reply, session, guild)
        return reply

    withdraw(session, account, guild.id)
    account.applications[guild.id] = session.now()
    guild.waiters.append(player_of(account))
    news = change(session.players_of(guild), Change.WAITER_CAME)
    add_player(news, guild.waiters[-1])
    news.u64(session.now())
    reply = success().u8(1)
    add_listed(reply, guild)
    return reply.u64(session.now())


def find_guild(session: Session, request: Request) -> Guild:
    guild = session.world.guilds.get(request.u64())
    if not guild:
        raise Refused(Result.NOT_THERE)
    return guild


def check_room(guild: Guild) -> None:
    if len(guild.members) >= MOST_MEMBERS:
        raise Refused(Result.GUILD_FULL)


def add_joined(message: Fields, session: Session, guild: Guild) -> None:
    guild.members.append(Member(player_of(session.account)))
    add_member(change(session.players_of(guild), Change.MEMBER_JOINED), guild.members[-1], session.world)
    enter(session, session.account, guild)
    add_guild(message, guild, session.world)


def list_applications(session: Session, request: Request) -> Fields:
    """The client asks after each new one, and a guild of the sample's that lets everybody in does so then."""
    guilds, applications = session.world.guilds, session.account.applications
    reply = success().u8(len(applications))
    for id, time in applications.items():
        add_listed(reply, guilds[id])
        reply.u64(time)

    if approving := [id for id in applications if guilds[id].approves]:
        approval = Fields()
        add_joined(approval, session, guilds[approving[0]])
        session.notify(Notice.GUILD_APPROVAL, approval.u64(NO_WAIT))
    return reply


def cancel_application(session: Session, request: Request) -> Fields:
    withdraw(session, session.account, request.u64())
    return success()


# ---- Members and settings ----


def come_online(session: Session, guild: Guild) -> None:
    """The others see the player as he is now."""
    member = find_member(guild, session.account.user)
    member.player, member.offline_since = player_of(session.account), 0
    add_player(change(session.fellows(), Change.MEMBER_CAME).u64(session.account.user).flag(True), member.player)


def go_offline(session: Session) -> None:
    if not session.account:
        return
    session.account.last_seen = session.now()
    if guild := session.guild():
        find_member(guild, session.account.user).offline_since = session.now()
        change(session.fellows(), Change.MEMBER_WENT).u64(session.account.user)


def own_guild(session: Session, request: Request) -> tuple[Guild, Member]:
    """The one that the request names, and the player in it."""
    session.account.check_guild(request.u64())
    guild = session.world.guilds[session.account.guild]
    return guild, find_member(guild, session.account.user)


def find_member(guild: Guild, user: int) -> Member:
    for member in guild.members:
        if member.player.user == user:
            return member
    raise Refused(Result.NOT_THERE)


def led_guild(session: Session, request: Request) -> Guild:
    guild, member = own_guild(session, request)
    if member.role < Role.SUB_MASTER:
        raise Refused(Result.NO_RIGHTS)
    return guild


def other_member(session: Session, guild: Guild, request: Request) -> Member:
    member = find_member(guild, request.u64())
    if member.player.user == session.account.user:
        raise Refused(Result.NO_RIGHTS)
    return member


def change(players: list[Session], kind: Change) -> Fields:
    """A notice for these, whose fields the caller adds."""
    fields = Fields().u16(kind)
    tell(players, Notice.GUILD_CHANGE, fields)
    return fields


def approve(session: Session, request: Request) -> Fields:
    guild, user = led_guild(session, request), request.u64()
    player = next((waiter for waiter in guild.waiters if waiter.user == user), None)
    if not player:
        raise Refused(Result.NOT_THERE)
    check_room(guild)
    guild.waiters = [waiter for waiter in guild.waiters if waiter is not player]
    account = session.world.account_of(player.user)
    is_away = account and not session.games_of(account)
    guild.members.append(Member(player, offline_since=(account.last_seen or session.now()) if is_away else 0))
    reply = success()
    add_member(reply, guild.members[-1], session.world)
    add_member(change(session.fellows(), Change.WAITER_APPROVED), guild.members[-1], session.world)
    if account:
        enter(session, account, guild)
        approval = Fields()
        add_guild(approval, guild, session.world)
        tell(session.games_of(account), Notice.GUILD_APPROVAL, approval.u64(NO_WAIT))
    return reply


def leave(session: Session, request: Request) -> Fields:
    guild, member = own_guild(session, request)
    if member.role == Role.MASTER:
        raise Refused(Result.NO_RIGHTS)
    guild.members.remove(member)
    change(session.fellows(), Change.MEMBER_LEFT).u64(session.account.user)
    session.account.guild = 0
    return success().u64(NO_WAIT)


def dismiss(session: Session, request: Request) -> Fields:
    guild, member = own_guild(session, request)
    if member.role != Role.MASTER:
        raise Refused(Result.NO_RIGHTS)
    del session.world.guilds[guild.id]
    session.account.guild = 0
    for account in session.world.accounts.values():
        account.applications.pop(guild.id, None)
        if account.guild == guild.id:
            lose_guild(session, account, Notice.GUILD_DISMISSED)
    return success()


def lose_guild(session: Session, account: Account, loss: Notice) -> None:
    account.guild, account.guild_loss = 0, loss
    for game in session.games_of(account):
        tell_loss(game)


def tell_loss(session: Session) -> None:
    """Again whenever a lost connection is back: what was told before may not have arrived."""
    if session.account.guild_loss:
        session.notify(session.account.guild_loss, Fields().u64(NO_WAIT))


def fire(session: Session, request: Request) -> Fields:
    guild = led_guild(session, request)
    member = other_member(session, guild, request)
    if member.role == Role.MASTER:
        raise Refused(Result.NO_RIGHTS)
    guild.members.remove(member)
    if account := session.world.account_of(member.player.user):
        lose_guild(session, account, Notice.GUILD_FIRED)
    change(session.players_of(guild), Change.MEMBER_LEFT).u64(member.player.user)
    return success()


def change_role(session: Session, request: Request) -> Fields:
    """Nobody raises another to his own role, nor lowers an equal."""
    guild, own = own_guild(session, request)
    member, role = other_member(session, guild, request), request.u8()
    if max(member.role, role) >= own.role:
        raise Refused(Result.NO_RIGHTS)
    member.role = role
    change(session.players_of(guild), Change.ROLE).u64(member.player.user).u8(role)
    return success()


def hand_over(session: Session, request: Request) -> Fields:
    guild, master = own_guild(session, request)
    heir = other_member(session, guild, request)
    if master.role != Role.MASTER:
        raise Refused(Result.NO_RIGHTS)
    master.role, heir.role = Role.MEMBER, Role.MASTER
    change(session.players_of(guild), Change.MASTER).u64(heir.player.user)
    return success()


def change_join_type(session: Session, request: Request) -> Fields:
    guild = led_guild(session, request)
    guild.needs_approval = request.flag()
    change(session.players_of(guild), Change.JOIN_TYPE).u8(guild.needs_approval)
    return success()


def change_join_level(session: Session, request: Request) -> Fields:
    guild = led_guild(session, request)
    guild.join_level = request.u8()
    change(session.players_of(guild), Change.JOIN_LEVEL).u8(guild.join_level)
    return success()


def change_notice(session: Session, request: Request) -> Fields:
    guild = led_guild(session, request)
    guild.notice = read_text(request)
    change(session.players_of(guild), Change.NOTICE).text(guild.notice)
    return success()


def chat(session: Session, request: Request) -> Fields:
    guild, member = own_guild(session, request)
    line = member.player.user, session.now(), read_text(request)
    guild.chat = guild.chat[1 - LONGEST_CHAT :] + [line]
    tell(session.players_of(guild), Notice.GUILD_CHAT, Fields().u64(*line[:2]).text(line[2]))
    return success()


def be_present(session: Session, request: Request) -> Fields:
    guild, member = own_guild(session, request)
    today = session.account.today
    if today.is_present:
        raise Refused(Result.THERE_ALREADY)
    today.is_present = True
    member.contribution += CONTRIBUTION
    present = sum(session.world.today_of(other.player).is_present for other in guild.members)
    change(session.players_of(guild), Change.PRESENCE).u64(member.player.user).u8(present).u32(member.contribution)
    return success()


# ---- Missions ----


def start_mission(session: Session, request: Request) -> Fields:
    account = session.account
    guild, member = own_guild(session, request)
    mission = request.u32()
    design = find("guild_mission", {0: FIRST_MISSION + mission, 2: guild.level})
    units = [owned(account.units, request.u64()) for _ in range(request.u8())]
    uids = {unit.uid for unit in units}
    if not units or len(uids) < len(units) or not uids.isdisjoint(guild.away):
        raise Refused(Result.NOT_READY)

    done, goal = guild.missions.setdefault(mission, Counter()), number(design, 3)
    if done.total() >= goal:
        raise Refused(Result.AT_MOST)
    power = min(sum(power_of(unit) for unit in units), goal - done.total())
    done[account.user] += power
    guild.away += uids
    member.contribution += power // 100
    account.guild_missions += 1
    account.items[GUILD_COINS] += power * number(design, 5) // goal
    is_new_level = guild.add_experience(power)
    news = Fields().u64(account.user).u32(mission, power, member.contribution)
    tell(session.players_of(guild), Notice.GUILD_MISSION, news.u8(guild.level).u32(guild.experience).flag(is_new_level))
    return success().u32(account.items[GUILD_COINS])


def power_of(unit: Unit) -> int:
    """Just as the client shows it."""
    design = row_of("unit", unit.code)
    percents = [number(design, 17) * (unit.level - 1)]
    if unit_class := number(design, 5):
        percents.append(number(find("unit_enchant", {0: unit_class, 1: unit.grade, 4: unit.enchantment}), 2))
        percents.append(number(find("unit_evolution", {0: max(unit.evolution, 1), 1: unit.code}), 2))

    def grown(column: int, *buffs: str) -> int:
        plain = number(design, column)
        return with_passives(unit, plain + sum((plain * percent + 50) // 100 for percent in percents), buffs)

    own_attack = ATTACK_BUFFS.get(number(design, 11), "ATT")
    return grown(18, "MAXHP") // 5 + grown(19, "DEF") + grown(20, "ATT", own_attack)


def with_passives(unit: Unit, base: int, buffs: tuple[str, ...]) -> int:
    """A stat that these buffs raise. Each starts from the whole multiples of its base."""
    design, value = row_of("unit", unit.code), base
    for column, level in zip((30, 31), unit.skills[2:]):
        if not base or number(design, column) <= 0:
            continue
        skill = row_of("passive_skill", number(design, column))
        if number(skill, 4) > unit.evolution:
            continue
        for text, target in enumerate((11, 17)):
            if skill.get(("text", text)) in buffs and number(skill, target) == 0:
                share = number(skill, target + 1) + number(skill, target + 2) * (level - 1)
                value = base * max(value // base, 1) * share // 10_000
    return value


# ---- The boss ----


def list_supports(session: Session, request: Request) -> Fields:
    return success().u32(*JEWEL_SUPPORT).u8(GOLD - FIRST_MONEY).u32(*GOLD_SUPPORT)


def support(session: Session, request: Request) -> Fields:
    account = session.account
    guild, member = own_guild(session, request)
    money, (price, points) = (JEWELS, JEWEL_SUPPORT) if request.flag() else (GOLD, GOLD_SUPPORT)
    if guild.boss.state != BossState.SUPPORT:
        raise Refused(Result.NOT_READY)
    if account.today.guild_supports >= SUPPORTS:
        raise Refused(Result.NO_TRIES)

    account.pay([(money, price)])
    member.supports[money] += 1
    account.today.guild_supports += 1
    member.points += points
    member.contribution += CONTRIBUTION
    news = change(session.players_of(guild), Change.SUPPORT).u64(account.user)
    news.u8(money - FIRST_MONEY).u32(1, points, CONTRIBUTION)
    gather(session, guild, points)
    reply = success().u32(*[account.items[code] for code in (GOLD, JEWELS, MATERIAL_1, MATERIAL_2)])
    return reply.u8(0).u64(session.now())


def gather(session: Session, guild: Guild, points: int) -> None:
    """With enough support the boss comes."""
    boss = guild.boss
    boss.value += points
    if boss.value < number(boss.design(), 1):
        return tell(session.players_of(guild), Notice.GUILD_BOSS, Fields().u8(BossChange.VALUE).u32(boss.value))
    boss.state, boss.value, boss.since = BossState.BATTLE, boss.full_health(), session.now()
    news = Fields().u8(BossChange.BOSS)
    add_boss(news, boss)
    tell(session.players_of(guild), Notice.GUILD_BOSS, news)


def change_boss_deck(session: Session, request: Request) -> Fields:
    """One of the two or, as 3, both."""
    _guild, member = own_guild(session, request)
    deck = request.u8()
    if deck not in (1, 2, 3):
        raise Refused(Result.NOT_THERE)
    first, last = (0 if deck != 2 else 6), (6 if deck == 1 else 12)
    member.decks[first:last] = [request.u64() for _ in range(first, last)]
    return success()


def start_boss(session: Session, request: Request) -> Fields:
    account = session.account
    guild, member = own_guild(session, request)
    if guild.boss.state != BossState.BATTLE:
        raise Refused(Result.NOT_READY)
    if account.today.guild_battles >= BOSS_BATTLES:
        raise Refused(Result.NO_TRIES)
    if not any(member.decks):
        raise Refused(Result.EXPLAINED, EMPTY_DECKS)
    account.today.guild_battles += 1
    member.contribution += CONTRIBUTION
    change(session.players_of(guild), Change.BOSS_BATTLE).u64(account.user).u32(member.contribution)
    account.items[GUILD_COINS] += COINS_OF_BATTLE
    return success().u32(account.items[GUILD_COINS])


def hurt_boss(session: Session, request: Request) -> Fields:
    """Others fight too. Nothing answers this request but the notices."""
    guild, member = own_guild(session, request)
    boss, damage = guild.boss, request.u32()
    fellow = next((other for other in guild.members if not has_account(other.player)), None)
    if boss.state != BossState.BATTLE:
        return Fields()

    hits = [(member, damage)] + ([(fellow, damage // 2)] if fellow else [])
    news = Fields().u8(len(hits))
    for fighter, hit in hits:
        strike(boss, fighter, hit)
        news.u64(fighter.player.user).u32(hit)
    tell(session.players_of(guild), Notice.GUILD_BOSS_DAMAGE, news)
    tell(session.players_of(guild), Notice.GUILD_BOSS, Fields().u8(BossChange.VALUE).u32(boss.value))
    if boss.value == 0:
        beat_boss(session, guild)
    return Fields()


def strike(boss: Boss, fighter: Member, damage: int) -> None:
    fighter.damage += damage
    boss.value = max(boss.value - damage, 0)


def beat_boss(session: Session, guild: Guild) -> None:
    boss = guild.boss
    boss.state, boss.since = BossState.OVER, session.now()
    tell(session.players_of(guild), Notice.GUILD_BOSS, Fields().u8(BossChange.OVER).u64(session.now()))  # 0: lost
    design = boss.design()
    money = [(number(design, column), number(design, column + 1)) for column in (5, 8)]
    mail = "길드 보스", "보스를 물리쳤습니다!", money + amounts(design, 1, 2)
    for account in session.world.accounts_in(guild):
        account.mails.append(Mail(*mail, session.now()))
    for player in (session, *session.fellows()):
        player.tell_last_mail()


def end_boss(session: Session, request: Request) -> Fields:
    """It brings the damage since the last report, which may be the last blow."""
    guild, member = own_guild(session, request)
    boss, damage = guild.boss, request.u32()
    is_fought = boss.state == BossState.BATTLE
    if is_fought:
        strike(boss, member, damage)
    news = Fields().u8(BossChange.BATTLE_ENDED).u64(member.player.user)
    news.u32(0, min(member.damage, MOST_TOLD_DAMAGE)).u64(boss.value)
    tell(session.players_of(guild), Notice.GUILD_BOSS, news)
    if is_fought and boss.value == 0:
        beat_boss(session, guild)
    return success()


ANSWERS = {
    RequestId.CheckGuildNameExist: check_name,
    RequestId.CreateGuild: create,
    RequestId.GuildList: list_guilds,
    RequestId.SearchGuild: search,
    RequestId.JoinGuild: join,
    RequestId.GuildWaiterInfo: list_applications,
    RequestId.CancelGuildWaiter: cancel_application,
    RequestId.ApproveGuildWaiter: approve,
    RequestId.WithDrawGuild: leave,
    RequestId.FireGuildMember: fire,
    RequestId.ChangeGuildRole: change_role,
    RequestId.EntrustMaster: hand_over,
    RequestId.DismissGuild: dismiss,
    RequestId.ChangeGuildJoinType: change_join_type,
    RequestId.ChangeGuildJoinLevelLimit: change_join_level,
    RequestId.UpdateNotice: change_notice,
    RequestId.GuildMissionStart: start_mission,
    RequestId.GuildChat: chat,
    RequestId.GuildPresence: be_present,
    RequestId.GuildBossSupportInfo: list_supports,
    RequestId.GuildBossSupport: support,
    RequestId.GuildBossDeckChanged: change_boss_deck,
    RequestId.GuildBossBattleStart: start_boss,
    RequestId.GuildBossBattleUpdateHP: hurt_boss,
    RequestId.GuildBossBattleEnd: end_boss,
}
