"""What the player gets, as the replies tell it: in blocks, of which each reply has its own."""

from collections import Counter
from typing import Iterable

from belongings import Building, Gear
from design import EXPERIENCE, GOLD, STAMINA, Amounts
from fields import Fields, success
from records import add_buildings, add_gear
from session import Session


class Rewards:
    """Each call writes a block and gives the account what stands in it."""

    def __init__(self, session: Session, rewards: Iterable[tuple[int, int]], reply: Fields | None = None) -> None:
        self.session, self.account = session, session.account
        self.reply = success() if reply is None else reply
        self.opened: list[Building] = []  # by a new level
        self.left = Counter()
        for code, amount in rewards:
            self.left[code] += amount

    def take(self, code: int) -> int:
        """Gives money or experience without a block, and returns how much it was."""
        gain = self.left.pop(code, 0)
        if code == EXPERIENCE:
            self.opened += self.account.add_experience(gain)
        else:
            self.account.items[code] += gain
        return gain

    def money(self, *codes: int) -> "Rewards":
        for code in codes:
            write = self.reply.u16 if code == STAMINA else self.reply.u32
            if gain := self.take(code):
                write(gain, self.account.items[code])
            else:
                write(0)
        return self

    def totals(self, *codes: int) -> "Rewards":
        for code in codes:
            self.take(code)
            self.reply.u32(self.account.items[code])
        return self

    def experience(self, with_stamina: bool = False) -> "Rewards":
        gain = self.take(EXPERIENCE)
        self.reply.u32(gain)
        if gain:
            self.reply.u8(self.account.level).u32(self.account.experience)
            if with_stamina:
                self.reply.u16(self.account.items[STAMINA])
        return self

    def items(self, shown: Amounts = ()) -> "Rewards":
        """Money that stands elsewhere in the reply can be shown among them."""
        given = [(code, self.left.pop(code)) for code in list(self.left) if code < GOLD]
        self.account.items.update(dict(given))
        self.reply.u8(len(given) + len(shown))
        for code, amount in given:
            self.reply.u32(code).u64(code).u32(amount)
        for code, amount in shown:
            self.reply.u32(code).u64(0).u32(amount)
        return self

    def gear(self, pieces: list[Gear] = ()) -> "Rewards":
        self.account.gear += pieces
        self.reply.u8(len(pieces))
        for piece in pieces:
            add_gear(self.reply, piece)
        return self

    def buildings(self) -> "Rewards":
        add_buildings(self.reply, self.opened)
        return self

    def end(self) -> Fields:
        """What the reply had no block for comes by mail."""
        if self.left:
            self.session.send_mail("보상", "남은 보상을 보내 드립니다.", list(self.left.items()))
        return self.reply
