"""How a client gets a guild."""

from design import GOLD, JEWELS, MATERIAL_1, MATERIAL_2, find, number
from fields import Fields, success
from guilds import Boss, Guild, Member, last_seen
from records import add_player
from world import World

SKILLS = 9
SUPPORT_MONEY = (GOLD, JEWELS, MATERIAL_1, MATERIAL_2)
FIRST_MISSION = 10300001  # missions are told by how far their id is from it


def add_listed(message: Fields, guild: Guild) -> None:
    message.u64(guild.id).text(guild.name).u8(guild.symbol, guild.edge, guild.level)
    message.u8(guild.needs_approval, len(guild.members))


def add_member(message: Fields, member: Member, world: World) -> None:
    now, today = world.now(), world.today_of(member.player)
    message.u8(member.role).u32(member.contribution)
    add_player(message, member.player)
    seen = last_seen(member, now)
    message.flag(today.is_present, not seen).u64(seen or now)
    message.u8(today.guild_battles).u64(member.damage).i16(member.points)
    message.u16(*[member.supports[money] for money in SUPPORT_MONEY]).u64(*member.decks)
    message.u8(today.guild_supports).u64(now)


def add_boss(message: Fields, boss: Boss) -> None:
    message.u8(boss.level, boss.state).u64(boss.value, boss.since)


def guild_message(guild: Guild, world: World) -> Fields:
    """The notice with all of it."""
    message = success()
    add_guild(message, guild, world)
    return message


def add_guild(message: Fields, guild: Guild, world: World) -> None:
    message.u64(guild.id).text(guild.name).u8(guild.symbol, guild.edge).text(guild.notice)
    message.u8(guild.level).u32(guild.experience).u8(guild.needs_approval, guild.join_level).u64(guild.founded)
    message.u8(len(guild.members))
    for member in guild.members:
        add_member(message, member, world)
    message.u8(len(guild.waiters))
    for player in guild.waiters:
        add_player(message, player)
        message.u64(world.now())

    message.u8(len(guild.missions))
    for mission, done in guild.missions.items():
        # The client takes one for finished only above its goal.
        is_finished = done.total() >= number(find("guild_mission", {0: FIRST_MISSION + mission}), 3)
        message.i16(mission).u32(done.total() + is_finished).u8(len(done))
        for user, power in done.items():
            message.u64(user).u32(power)
    message.u8(len(guild.away)).u64(*guild.away)
    message.u8(*[0] * SKILLS)  # none is raised
    add_boss(message, guild.boss)

    message.u8(len(guild.chat))
    for user, time, text in guild.chat:
        message.u64(user, time).text(text)
    message.u8(0)  # no history
