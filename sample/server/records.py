"""How records stand in messages: those of the account, and other players."""

from dataclasses import dataclass, field

from account import Account, trained_units
from belongings import Building, DeckKind, Gear, Hero, Mail, Unit
from design import number, row_of, rows
from fields import Fields

MOST_MAILS = 200
SKILLS_OF_UNITS = range(28, 32)  # columns; 0 where a unit has none


def add_gear(message: Fields, piece: Gear) -> None:
    message.u64(piece.uid).u32(piece.code).u8(piece.level).u32(piece.experience).u8(piece.enchantment)


def add_hero(message: Fields, hero: Hero) -> None:
    message.u64(hero.uid).u32(hero.code).u8(hero.level).u32(hero.experience)
    message.u8(*hero.skills).u64(*hero.gear)
    for uses in (hero.camp_uses, hero.infinity_uses):
        message.u8(uses.count).u64(uses.last)


def add_unit(message: Fields, unit: Unit) -> None:
    message.u64(unit.uid).u32(unit.code).u8(unit.level).u32(unit.experience)
    message.u8(unit.grade, unit.enchantment, unit.evolution)
    row = row_of("unit", unit.code)
    message.u8(*[level for level, column in zip(unit.skills, SKILLS_OF_UNITS) if number(row, column) > 0])
    message.u64(unit.camp_uses.last, unit.infinity_uses.last)


def add_buildings(message: Fields, buildings: list[Building]) -> None:
    message.u8(len(buildings))
    for part in buildings:
        message.u64(part.uid).u32(part.code).u8(part.level, part.work).u64(part.until)


def add_mail(message: Fields, mail: Mail) -> None:
    message.u64(mail.uid).text(mail.title, mail.text).u8(len(mail.rewards))
    for reward in mail.rewards:
        message.u32(*reward)
    message.flag(not mail.rewards).u64(mail.time)  # received, if there is nothing to receive


def add_mails(message: Fields, mails: list[Mail]) -> Fields:
    """The newest ones. More wouldn't fit into a message; they follow when these are taken."""
    told = mails[-MOST_MAILS:]
    message.i16(len(told))
    for mail in told:
        add_mail(message, mail)
    return message


# ---- Other players ----


@dataclass
class Player:
    user: int
    name: str
    level: int
    deck: list[Hero | Unit]  # the leader first
    worn: list[Gear] = field(default_factory=list)  # by its heroes


def someone(user: int, name: str) -> Player:
    """Each with other heroes and units, some stronger than the others."""
    level = 5 + 2 * (user % 10)
    heroes, units = rows("hero"), trained_units()
    deck = [Hero(number(heroes[user % len(heroes)], 1), level, uid=10 * user)]
    for i in range(5):
        row = units[(user + i) % len(units)]
        deck.append(Unit(number(row, 1), level, uid=10 * user + 1 + i, evolution=number(row, 6)))
    return Player(user, name, level, deck)


NAMES = ["떠돌이", "새벽별", "강철주먹", "들고양이", "마지막총알", "붉은여우", "야간순찰", "폐허왕", "조용한비", "철벽"]
PLAYERS = [someone(101 + i, name) for i, name in enumerate(NAMES)]


def player_of(account: Account, kind: DeckKind = DeckKind.CAMPAIGN) -> Player:
    """With that deck, as it fights."""
    deck = account.fighters_of(kind)
    slots = {uid for fighter in deck if isinstance(fighter, Hero) for uid in fighter.gear}
    worn = [piece for piece in account.gear if piece.uid in slots]
    return Player(account.user, account.nickname, account.level, deck, worn)


def add_player(message: Fields, player: Player) -> None:
    worn = {piece.uid: piece for piece in player.worn}
    message.u64(player.user).u8(0).text(player.name).u8(player.level, 0, 0)
    message.u8(len(player.deck))
    for fighter in player.deck:
        is_hero = isinstance(fighter, Hero)
        message.flag(is_hero).u64(fighter.uid).u32(fighter.code).u8(fighter.level).u32(*[0] * 7)
        if is_hero:
            message.u8(*fighter.skills)
            for uid in fighter.gear:
                add_worn(message, worn.get(uid))
        else:
            message.u8(fighter.grade, fighter.enchantment, fighter.evolution)
            message.u8(2, *fighter.skills[:2]).u8(2, *fighter.skills[2:])


def add_worn(message: Fields, piece: Gear | None) -> None:
    message.flag(piece is not None)
    if piece:
        message.u64(piece.uid).u32(piece.code).u8(piece.level, piece.enchantment)


def add_camp(message: Fields, player: Player, towers: int = 2) -> None:
    """A player whose camp is attacked: the levels of its buildings, and where the towers stand."""
    add_player(message, player)
    buildings = [number(row, 1) for table in ("base_unit", "upgrade_base") for row in rows(table)]
    message.u8(len(buildings))
    for code in buildings:
        message.u32(code).u8(max(player.level // 3, 1))
    standing = (6004, 6005)[:towers]
    message.u8(len(standing)).u32(*standing)
